#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace client {

// Places in the tree as text, "Panel/List/Cell".
class UEngineTools {
 public:
  // From that root on, or from the topmost object where it isn't above.
  static std::string GetFullPath(const Ref<engine::Transform>& trans,
                                 const Ref<engine::Transform>& rootTrans);
  static std::string GetFullPathInHierarchy(const Ref<engine::Transform>& trans);
  BOOST_DESCRIBE_CLASS(UEngineTools, (), (), (), ())
};

}  // namespace client
