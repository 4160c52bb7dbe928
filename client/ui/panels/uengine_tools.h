#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace client {

// Tells where an object stands in the tree, as a text such as "Panel/List/Cell".
class UEngineTools {
 public:
  // The names from `rootTrans` down to the object, or from the topmost object when `rootTrans`
  // isn't above it.
  static std::string GetFullPath(const Ref<engine::Transform>& trans,
                                 const Ref<engine::Transform>& rootTrans);
  static std::string GetFullPathInHierarchy(const Ref<engine::Transform>& trans);
  BOOST_DESCRIBE_CLASS(UEngineTools, (), (), (), ())
};

}  // namespace client
