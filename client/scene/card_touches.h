#pragma once
#include <functional>
#include <optional>

#include "client/core/object.h"
#include "engine/graphics/camera.h"

namespace client {

// What the fingers do where cards are played: the rules hear of touches with the ground
// and the object under them, and a pinch moves the camera. A card belongs to the finger
// that has pressed it, whatever others do.
class CardTouches {
 public:
  // Finds the card under a place of the screen. Each input casts rays of its own.
  using CardUnder = std::function<Ref<engine::SceneObject>(const Ref<engine::Camera>& camera,
                                                           engine::Vec2 place)>;
  // Follows the fingers, and answers whether the camera moves.
  bool Tick(float deltaTime, const CardUnder& cardUnder);

 private:
  void MoveCamera(float deltaTime);
  void Press(const Ref<engine::Camera>& camera, const CardUnder& cardUnder);
  void Follow(const Ref<engine::Camera>& camera, const CardUnder& cardUnder);
  void TellPlace(int event, const Ref<engine::Camera>& camera, const CardUnder& cardUnder);

  std::optional<int> finger_;  // the finger that holds a card
  engine::Vec2 place_;         // the place of that finger
  bool cameraMoves_ = false;
};

}  // namespace client
