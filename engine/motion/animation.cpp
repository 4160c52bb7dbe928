/*
 * Moves the transforms of an object tree along stored curves. ClipPlayer keeps the running clip at
 * the front of playing_ and those that wait behind it, with one time_ for the front. While
 * something plays, animate() moves that time on, has showClip() write the pose, and drops a clip
 * that doesn't loop once it is over. playing_ holds names, which find() looks up afresh, so a clip
 * can be exchanged or removed while it plays. slip() and findParts() look for mistakes in a clip.
 */
#include "engine/motion/animation.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/assets/hand_written.h"
#include "engine/base/log.h"
#include "engine/scene/pace.h"
#include "engine/scene/transform.h"

namespace engine {
namespace {

const std::string defaultClip;  // the default clip's name is empty

void setAxis(Vec3& vector, char axis, float value) {
  (axis == 'x' ? vector.x : axis == 'y' ? vector.y : vector.z) = value;
}

void write(const Ref<Transform>& place, const std::string& property, float value) {
  char axis = property.back();
  if (property.starts_with("position.")) {
    // The whole vector is read first, so the axes that have no track keep their values.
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

std::string AnimationClip::slip() const {
  std::set<std::pair<std::string_view, std::string_view>> moved;
  for (const AnimationTrack& track : tracks) {
    const std::string& property = track.property;
    if (!moved.emplace(track.path, property).second)
      return "two tracks move " + property + " of \"" + track.path + "\"";
    const size_t dot = property.find('.');
    // "position.x" becomes "position" and ".x". Without a dot find() gives npos, for which
    // substr() would throw; min() makes the axis empty instead, and the next test reports it.
    const std::string kind = property.substr(0, dot),
                      axis = property.substr(std::min(dot, property.size()));
    if ((kind != "position" && kind != "rotation" && kind != "scale") ||
        (axis != ".x" && axis != ".y" && axis != ".z"))
      return "nothing moves the property \"" + property + "\" of \"" + track.path + "\"";
    if (track.curve.keys.empty())
      return "the curve of " + property + " of \"" + track.path + "\" has no keys";
    if (!std::ranges::is_sorted(track.curve.keys, {}, &CurveKey::time))
      return "the keys of " + property + " of \"" + track.path + "\" must follow their times";
    if (track.curve.keys.back().time > length)
      return "a key of " + property + " of \"" + track.path + "\" lies beyond the clip's length";
  }
  return "";
}

void AnimationClip::findParts(const Transform& on) const {
  if (std::exchange(hasPlayed_, true) || handWritten(home_, source_).empty()) return;
  // Models that share a clip may lack some of its parts.
  auto isThere = [&](const AnimationTrack& track) {
    return track.path.empty() || on.find(track.path);
  };
  // A track with an empty path counts as found, so tracks[0].path isn't empty in the message.
  if (!tracks.empty() && std::ranges::none_of(tracks, isThere))
    Log::errorOnce(source_ + ": " + on.name() + " has no " + tracks[0].path + " to be moved");
}

// A known name keeps its place in the list, but its speed goes back to 1.
void ClipPlayer::add(const std::string& name, const Ref<AnimationClip>& clip) {
  auto known = std::ranges::find(clips_, name, &NamedClip::name);
  if (known == clips_.end()) known = clips_.insert(known, NamedClip());
  *known = {name, clip};
}

void ClipPlayer::remove(const std::string& name) {
  std::erase_if(clips_, [&](const NamedClip& known) { return known.name == name; });
  // The next clip starts at its beginning.
  if (!playing_.empty() && playing_.front() == name) time_ = 0;
  std::erase(playing_, name);
}

std::vector<std::string> ClipPlayer::names() const {
  std::vector<std::string> names;
  for (const NamedClip& known : clips_) {
    if (known.name != defaultClip) names.push_back(known.name);
  }
  return names;
}

Ref<AnimationClip> ClipPlayer::named(const std::string& name) const {
  auto known = std::ranges::find(clips_, name, &NamedClip::name);
  return known == clips_.end() ? none : known->clip;
}

float ClipPlayer::length(const std::string& name) const {
  Ref<AnimationClip> clip = named(name);
  return clip ? clip->length : 0;
}

void ClipPlayer::setSpeed(const std::string& name, float speed) {
  if (NamedClip* found = find(name)) found->speed = speed;
}

void ClipPlayer::setSpeedOfAll(float speed) {
  // find() adds an entry for the default clip where there is none, so the loop below reaches it
  // even while no clip is set.
  setSpeed(defaultClip, speed);
  for (NamedClip& known : clips_) known.speed = speed;
}

bool ClipPlayer::play(const std::string& name) {
  // What plays ends even when the new name is unknown.
  stop();
  NamedClip* entry = find(name);
  if (!entry) return false;
  playing_ = {name};
  entry->clip->findParts(*transform());
  // The clip's first pose shows in this frame already.
  showClip(*entry->clip, transform(), entry->speed < 0 ? entry->clip->length : 0);
  return true;
}

void ClipPlayer::queue(const std::string& name) {
  // When nothing plays, the next animate() starts the clip.
  if (find(name)) playing_.push_back(name);
}

void ClipPlayer::stop() {
  playing_.clear();
  time_ = 0;
}

void ClipPlayer::sample(const std::string& name, float seconds) {
  if (NamedClip* found = find(name)) showClip(*found->clip, transform(), seconds);
}

void ClipPlayer::onEnable() {
  if (playsAutomatically && clip) play();
}

void ClipPlayer::animate() {
  if (playing_.empty()) return;
  NamedClip* entry = find(playing_.front());
  // The clip is gone, and those that wait are dropped with it.
  if (!entry) return stop();
  const float length = entry->clip->length;
  const bool isBackwards = entry->speed < 0;
  // A time_ of 0 stands for a clip that hasn't begun. One of 2 seconds at speed -1 shows 1.9 after
  // a step of 0.1, and is over at 0 or below.
  if (isBackwards && time_ == 0) time_ = length;  // a clip that runs backwards begins at its end
  time_ += deltaOf(*this) * entry->speed;
  showClip(*entry->clip, transform(), time_);
  // A clip that loops stays at the front, and what is queued waits until remove() takes it away.
  if (entry->clip->loops || (isBackwards ? time_ > 0 : time_ < length)) return;
  playing_.erase(playing_.begin());
  time_ = 0;
}

// Returns null also for a name whose clip is none. The pointer is good only until clips_ grows or
// shrinks.
NamedClip* ClipPlayer::find(const std::string& name) {
  auto known = std::ranges::find(clips_, name, &NamedClip::name);
  if (name == defaultClip) {  // the default clip may have been exchanged since
    if (known == clips_.end()) known = clips_.insert(known, NamedClip());
    known->clip = clip;
  }
  return known != clips_.end() && known->clip ? &*known : nullptr;
}

void showClip(const AnimationClip& clip, const Ref<Transform>& on, float seconds) {
  // In a looping clip of 2 seconds, 4.5 shows the moment 0.5, while -0.5 stays negative in fmod()
  // and becomes 1.5 below. Without a loop, a time beyond the end holds the last moment.
  float time = clip.loops && clip.length > 0 ? std::fmod(seconds, clip.length)
                                             : std::min(seconds, clip.length);
  if (time < 0 && clip.loops) time += clip.length;
  for (const AnimationTrack& track : clip.tracks) {
    Ref<Transform> place = track.path.empty() ? on : on->find(track.path);
    // write() needs a property with at least one character, since it takes the last one as the
    // axis.
    if (place && !track.property.empty()) write(place, track.property, track.curve.evaluate(time));
  }
}

}  // namespace engine
