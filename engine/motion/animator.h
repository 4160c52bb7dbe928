#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/motion/animation.h"

namespace engine {

// What an animator can show: the states of its layers. Each layer begins with its first state.
class AnimatorController final : public Asset {
 public:
  struct State {
    std::string name;
    Ref<AnimationClip> clip;
    float speed = 1;
  };
  struct Layer {
    std::string name;
    std::vector<State> states;
  };
  std::vector<Layer> layers;
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(AnimatorController, (Asset), (layers), (), ())
};
BOOST_DESCRIBE_STRUCT(AnimatorController::State, (), (name, clip, speed))
BOOST_DESCRIBE_STRUCT(AnimatorController::Layer, (), (name, states))

// Shows one state of each layer on its object and what is below. States and values are known
// by the hash of their name. Where a value changes a state, the object glides into the new pose.
// When the object comes back into the scene, it begins with the first states again.
class Animator : public Component {
 public:
  Animator() { join(Pass::Animation); }

  static int hash(const std::string& name);

  // Plays a state on the first layer that has it, and shows it in this frame. It begins at this
  // share of its clip; below 0 means at the beginning. False when there is no such state.
  bool play(int state, float time = 0);
  // The state that a layer plays, 0 without any, and how much of its clip has run: above 1
  // in later rounds.
  int state(int layer = 0) const;
  float time(int layer = 0) const;

  // How fast the animator plays; at 0 it holds its pose.
  float speed() const { return speed_; }
  void setSpeed(float speed) { speed_ = speed; }

  // Values that the game sets by name. A value that was never set reads 0 or false.
  void setBool(int name, bool value) { values_[name] = value ? 1 : 0; }
  void setInt(int name, int value) { values_[name] = value; }
  void setFloat(int name, float value) { values_[name] = value; }
  bool getBool(int name) const { return value(name) != 0; }
  int getInt(int name) const { return toInt(value(name)); }
  float getFloat(int name) const { return static_cast<float>(value(name)); }
  // Plays the state of this name. When there is none, the name stays set as a value.
  void setTrigger(int name);
  void resetTrigger(int name) { values_.erase(name); }

  Ref<AnimatorController> controller() const { return controller_; }
  // Changes what the animator can show. It begins anew, and all values are forgotten.
  void setController(const Ref<AnimatorController>& controller);
  void afterRead() { restart(); }
  BOOST_DESCRIBE_CLASS(Animator, (Component), (), (), (controller_, speed_))

 protected:
  void onDisable() override;
  void animate() override;

 private:
  struct Playing {
    int state = 0;  // index of the state that the layer plays
    float time = 0;
    bool isNew = true;  // the state hasn't been shown yet
  };
  double value(int name) const;
  const AnimatorController::State* playing(int layer) const;
  void restart();
  bool chooseStates();
  void showStates(float step);

  Ref<AnimatorController> controller_;
  float speed_ = 1;
  std::map<int, double> values_;
  std::vector<Playing> layers_;
  float glide_ = 0;  // seconds until the object has the pose of its states
};

}  // namespace engine
