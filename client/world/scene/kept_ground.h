#pragma once
#include "client/scene/worn.h"
#include "engine/math/math.h"

namespace client {

// The ground that a castle or an army keeps free of castles. It is drawn around it while the player
// looks for a place for one, red where it is in the way.
class KeptGround {
 public:
  struct Shape {
    std::string path;  // path of the ground's model; without one nothing shows
    float size = 0;    // width of the ground
    bool isRound = true;
    engine::Color color = engine::Color::white;  // colour as long as the ground isn't in the way
  };

  // Exchanges the ground. The new one begins anew, even if it looks like the old one. If it looks
  // otherwise, the old one stays until the new one's model has come.
  void Change(const Shape& shape) {
    if (shape.path == shape_.path) model_.Hide();
    shape_ = shape;
  }
  // Shows the ground. Its model comes late: the method hears each time that it begins to show.
  template <class Owner, class Begins>
  void Show(const Ref<engine::Transform>& below, Owner* owner, Begins begins) {
    model_.Wear(shape_.path, below, owner, [this, owner, begins] {
      Begin();
      std::invoke(begins, *owner);
    });
  }
  void ShowState(bool isFree);
  void TakeOff() {
    shape_ = {};
    model_.TakeOff();
  }
  Ref<engine::SceneObject> Model() const { return model_.Model(); }
  const Shape& shape() const { return shape_; }

 private:
  void Begin();
  void Paint() const;

  Shape shape_;
  bool isFree_ = true;
  Worn model_;
};
BOOST_DESCRIBE_STRUCT(KeptGround::Shape, (), (path, size, isRound, color))

}  // namespace client
