#pragma once
#include "client/core/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace client::Vorn::ShootingGame {

class UniversalButton;

// The place where a finger drops a skill that it was aiming. It shows while one of the skill
// buttons is held.
class SkillCanceller : public engine::Component {
 public:
  SkillCanceller();
  virtual void Start();
  virtual void Update();
  virtual void UpdateColor();

  std::vector<Weak<UniversalButton>> associateBtns;
  bool isAnyFingerDown = false;
  std::vector<Weak<engine::Image>> imgs;
  std::vector<Weak<engine::TextView>> texts;
  engine::Color colorActive = engine::Color::white, colorPressed;
  int state = 0;  // phase of the canceller: 2 while a finger is over it
  Weak<engine::Image> img;
  BOOST_DESCRIBE_CLASS(SkillCanceller, (engine::Component),
                       (associateBtns, isAnyFingerDown, imgs, texts, colorActive, colorPressed,
                        state, img),
                       (), ())

 protected:
  void start() override {
    LUA_METHOD(start);
    Start();
  }
  void update() override {
    LUA_METHOD(update);
    Update();
  }
};

}  // namespace client::Vorn::ShootingGame
