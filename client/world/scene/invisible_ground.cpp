/*
 * Makes an object that outlives its scene and carries a trigger box on the terrain layer; size and
 * place are left to the caller.
 */
#include "client/world/scene/invisible_ground.h"

#include "client/core/game_define.h"
#include "engine/scene/scene.h"

namespace client {

Ref<engine::BoxCollider> InvisibleGround(const std::string& name) {
  Ref<engine::SceneObject> ground = engine::createKept(name);
  // A negative layer number is raised to 0.
  ground->setLayer(std::max(0, engine::Layers::number(GameDefine::TERRIAN_LAYER)));
  Ref<engine::BoxCollider> box = ground->add<engine::BoxCollider>();
  box->trigger = true;
  return box;
}

}  // namespace client
