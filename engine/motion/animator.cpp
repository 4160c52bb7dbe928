/*
 * Picks the states that a controller's layers play, runs their clips and softens each change of
 * state into a short glide. Once a frame, animate lets the values choose states, then moves the
 * times on and applies the clips, and at last pulls the transforms part of the way back to the
 * pose they had before. States and values share one key, the hash of a name, so a value above 0
 * under a state's hash starts that state. The entries in layers_ match the controller's layers by
 * index, which is why a new controller calls for restart.
 */
#include "engine/motion/animator.h"

#include <zlib.h>

#include <algorithm>
#include <set>

#include "engine/scene/pace.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace engine {
namespace {

constexpr float glideTime = 0.1f;

struct Pose {
  explicit Pose(const Ref<Transform>& of)
      : place(of), position(of->localPosition()), rotation(of->localRotation()) {}
  // Lets the place go only a share of its way from this pose to where it is now.
  void holdBack(float share) const {
    place->setLocalPosition(lerp(position, place->localPosition(), share));
    place->setLocalRotation(slerp(rotation, place->localRotation(), share));
  }

  Ref<Transform> place;
  Vec3 position;
  Quat rotation;
};

}  // namespace

REGISTER_TYPE(AnimatorController);
REGISTER_TYPE(Animator);

std::string AnimatorController::slip() const {
  for (const Layer& layer : layers) {
    std::set<std::string> names;
    for (const State& state : layer.states) {
      if (!names.insert(state.name).second)
        return "the layer " + layer.name + " has two states " + state.name +
               ", and never plays the second one";
    }
  }
  return "";
}

// The CRC-32 of the name's bytes, so upper and lower case differ. The cast to int makes about half
// of the hashes negative.
int Animator::hash(const std::string& name) {
  auto bytes = reinterpret_cast<const Bytef*>(name.data());
  return static_cast<int>(crc32(0, bytes, static_cast<uInt>(name.size())));
}

void Animator::setController(const Ref<AnimatorController>& controller) {
  // Setting the same controller again keeps the states, times and values.
  if (controller_ == controller) return;
  controller_ = controller;
  restart();
}

void Animator::restart() {
  values_.clear();
  layers_.assign(controller_ ? controller_->layers.size() : 0, {});
  glide_ = 0;
}

double Animator::value(int name) const {
  auto found = values_.find(name);
  return found == values_.end() ? 0 : found->second;
}

const AnimatorController::State* Animator::playing(int layer) const {
  if (!controller_ || layer < 0 || static_cast<size_t>(layer) >= layers_.size()) return nullptr;
  const auto& states = controller_->layers.at(layer).states;
  size_t place = layers_[layer].state;
  return place < states.size() ? &states[place] : nullptr;
}

int Animator::state(int layer) const {
  const AnimatorController::State* now = playing(layer);
  return now ? hash(now->name) : 0;
}

float Animator::time(int layer) const { return playing(layer) ? layers_[layer].time : 0; }

bool Animator::play(int state, float time) {
  for (size_t layer = 0; layer < layers_.size() && controller_; ++layer) {
    const auto& states = controller_->layers.at(layer).states;
    for (size_t i = 0; i < states.size(); ++i) {
      if (hash(states[i].name) != state) continue;
      // Leaves isNew at true, so the next showStates shows exactly this time before any step is
      // added.
      layers_[layer] = {static_cast<int>(i), std::max(time, 0.0f)};
      return true;
    }
  }
  return false;
}

void Animator::setTrigger(int name) {
  // A played state leaves no value behind, so chooseStates won't end it later for a value that is
  // 0.
  if (!play(name)) values_[name] = 1;
}

void Animator::onDisable() {
  // Switching off just the component keeps the states. The values stay in both cases.
  if (object()->activeInHierarchy()) return;
  std::ranges::fill(layers_, Playing());
  glide_ = 0;
}

void Animator::animate() {
  if (chooseStates()) glide_ = glideTime;
  const float step = deltaOf(*this) * speed_, passed = std::abs(step);
  std::vector<Pose> before;
  // The poses must be taken before showStates writes new ones. In the frame that ends the glide
  // none are taken, so the clips' pose stands as it is and the division below isn't reached.
  if (glide_ > passed) {
    for (const auto& place : object()->allInChildren<Transform>(true)) before.emplace_back(place);
  }
  showStates(step);
  // With steps of 0.025 s the shares are 1/4, 1/3 and 1/2, then the full pose: towards a still
  // pose that is an even glide.
  for (const Pose& pose : before) pose.holdBack(passed / glide_);
  glide_ = std::max(glide_ - passed, 0.0f);
}

// A state whose name was set to true shows as long as that stays true. Answers whether any state
// takes the place of one that was shown.
bool Animator::chooseStates() {
  bool changes = false;
  for (size_t layer = 0; layer < layers_.size() && controller_; ++layer) {
    const int shown = state(static_cast<int>(layer));
    const bool wasSeen = !layers_[layer].isNew;
    // A state begun by play without a value under its name fails the contains test and goes on.
    if (values_.contains(shown) && value(shown) <= 0) layers_[layer] = {};
    for (const auto& one : controller_->layers.at(layer).states) {
      if (hash(one.name) != shown && value(hash(one.name)) > 0) play(hash(one.name));
    }
    // A layer that hasn't been shown yet has no pose to glide from, so its first state appears at
    // once.
    changes |= wasSeen && state(static_cast<int>(layer)) != shown;
  }
  return changes;
}

// Moves all layers on and shows them.
void Animator::showStates(float step) {
  for (size_t layer = 0; layer < layers_.size() && controller_; ++layer) {
    const AnimatorController::State* now = playing(static_cast<int>(layer));
    if (!now || !now->clip) continue;
    float length = now->clip->length;
    // A clip of no length is a single pose, so its time stands still.
    Playing& played = layers_[layer];
    // Time counts in clip lengths: a step of 0.02 s at speed 1 adds 0.01 to a clip of 2 s.
    if (!std::exchange(played.isNew, false)) played.time += divide(step * now->speed, length);
    showClip(*now->clip, transform(), played.time * length);
  }
}

}  // namespace engine
