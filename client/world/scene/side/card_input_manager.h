#pragma once
#include "client/core/module_manager.h"
#include "client/scene/card_touches.h"

namespace client {

// The fingers in the card scene. Runs ahead of the camera in every frame.
class CardInputManager : public ModuleManager<CardInputManager> {
 public:
  void Tick(float deltaTime) override;
  // The object under a point of the screen, whatever it is. For the world's camera only what lies
  // above the ground plane counts.
  Ref<engine::SceneObject> CheckRayInCardBlock(const Ref<engine::Camera>& camera,
                                               engine::Vec2 screenPos);
  BOOST_DESCRIBE_CLASS(CardInputManager, (ModuleManager<CardInputManager>), (), (), ())

 private:
  CardTouches touches_;
};

}  // namespace client
