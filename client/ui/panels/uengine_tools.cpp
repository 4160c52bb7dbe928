/*
 * Builds an object's path by climbing from it to the root and putting each parent's name in front.
 */
#include "client/ui/panels/uengine_tools.h"

namespace client {

std::string UEngineTools::GetFullPath(const Ref<engine::Transform>& trans,
                                      const Ref<engine::Transform>& rootTrans) {
  LUA_STATIC(UEngineTools, GetFullPath, trans, rootTrans);
  std::string path = trans->name();
  // For Cell below List below the root Panel, the path grows from "Cell" to "List/Cell" to
  // "Panel/List/Cell", so the root's name is included. When `trans` is the root, its name alone
  // remains.
  for (Ref<engine::Transform> place = trans; place != rootTrans && place->parent();) {
    place = place->parent();
    path = place->name() + "/" + path;
  }
  return path;
}

std::string UEngineTools::GetFullPathInHierarchy(const Ref<engine::Transform>& trans) {
  LUA_STATIC(UEngineTools, GetFullPathInHierarchy, trans);
  return GetFullPath(trans, none);
}

}  // namespace client
