#include "engine/motion/animation.h"

#include <cmath>

#include "engine/frame/time.h"
#include "engine/scene/transform.h"

namespace engine {
namespace {

const std::string defaultClip;  // its name

void setAxis(Vec3& vector, char axis, float value) {
  (axis == 'x' ? vector.x : axis == 'y' ? vector.y : vector.z) = value;
}

void write(const Ref<Transform>& place, const std::string& property, float value) {
  char axis = property.back();
  if (property.starts_with("position.")) {
    Vec3 position = place->localPosition();
    setAxis(position, axis, value);
    place->setLocalPosition(position);
  } else if (property.starts_with("rotation.")) {
    Vec3 degrees = place->localEulerAngles();
    setAxis(degrees, axis, value);
    place->setLocalEulerAngles(degrees);
  } else if (property.starts_with("scale.")) {
    Vec3 scale = place->localScale();
    setAxis(scale, axis, value);
    place->setLocalScale(scale);
  }
}

}  // namespace

REGISTER_TYPE(AnimationClip);
REGISTER_TYPE(ClipPlayer);

void ClipPlayer::add(const std::string& name, const Ref<AnimationClip>& clip) {
  clips_[name] = {clip};
}

void ClipPlayer::remove(const std::string& name) {
  clips_.erase(name);
  if (!playing_.empty() && playing_.front() == name) time_ = 0;  // the next one begins
  std::erase(playing_, name);
}

std::vector<std::string> ClipPlayer::names() const {
  std::vector<std::string> names;
  for (const auto& [name, entry] : clips_) {
    if (name != defaultClip) names.push_back(name);
  }
  return names;
}

float ClipPlayer::length(const std::string& name) const {
  auto found = clips_.find(name);
  return found != clips_.end() && found->second.clip ? found->second.clip->length : 0;
}

void ClipPlayer::setSpeed(const std::string& name, float speed) {
  if (Entry* entry = find(name)) entry->speed = speed;
}

bool ClipPlayer::play(const std::string& name) {
  stop();
  if (!find(name)) return false;
  playing_ = {name};
  return true;
}

void ClipPlayer::queue(const std::string& name) {
  if (find(name)) playing_.push_back(name);
}

void ClipPlayer::stop() {
  playing_.clear();
  time_ = 0;
}

void ClipPlayer::sample(const std::string& name, float seconds) {
  if (Entry* entry = find(name)) showClip(*entry->clip, transform(), seconds);
}

void ClipPlayer::onEnable() {
  if (playsAutomatically) play();
}

void ClipPlayer::animate() {
  if (playing_.empty()) return;
  Entry* entry = find(playing_.front());
  if (!entry) return stop();
  time_ += Time::delta() * entry->speed;
  showClip(*entry->clip, transform(), time_);
  if (entry->clip->loops || time_ < entry->clip->length) return;
  playing_.erase(playing_.begin());
  time_ = 0;
}

// The default clip may have been exchanged since.
ClipPlayer::Entry* ClipPlayer::find(const std::string& name) {
  if (name == defaultClip) clips_[name].clip = clip;
  auto found = clips_.find(name);
  return found != clips_.end() && found->second.clip ? &found->second : nullptr;
}

void showClip(const AnimationClip& clip, const Ref<Transform>& on, float seconds) {
  float time = clip.loops && clip.length > 0 ? std::fmod(seconds, clip.length)
                                             : std::min(seconds, clip.length);
  for (const AnimationTrack& track : clip.tracks) {
    Ref<Transform> place = track.path.empty() ? on : on->find(track.path);
    if (place && !track.property.empty()) write(place, track.property, track.curve.evaluate(time));
  }
}

}  // namespace engine
