#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/presentation/baked/soldier_draw_data.h"

namespace client {

// What the managers of instanced models and of their shadows have in common: groups by tag, each of which
// is drawn at once.
struct InstanceGroups {
  using Group = Ref<SoldierDrawData>;

  // Adds a copy, if the group doesn't hold it yet.
  static void Register(const Group& group, int key, const Ref<engine::Transform>& transform,
                       const Ref<engine::PropertyBlock>& block, bool isNeedConvert);
  // The last one takes its group along.
  void Unregister(const std::string& tag, int key, bool isNeedConvert);
  void SetDirty(const std::string& tag, int key);
  void ConvertAll(const std::string& tag);
  void Draw() const;

  OrderedMap<std::string, Group> byTag;
};

}  // namespace client
