#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/scene_singleton.h"

namespace client::DOvezu {

// Copies into atlases that wait for their frame: one texture in each.
class DynamicUpdateMgr : public SceneSingleton<DynamicUpdateMgr> {
 public:
  using Action = Delegate<void()>;

  DynamicUpdateMgr();
  void AddAction(const std::string& texName, const Action& action);
  void RemoveAction(const std::string& texName, const Action& action);
  BOOST_DESCRIBE_CLASS(DynamicUpdateMgr, (SceneSingleton<DynamicUpdateMgr>), (), (), ())

 protected:
  void update() override;

 private:
  OrderedMap<std::string, std::vector<Action>> renderTextureActions_;  // by name in lower case
};

}  // namespace client::DOvezu
