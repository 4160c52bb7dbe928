/*
 * Gives groups of sounds a volume that can change over time. A fade stores only its two ends, when
 * it began and how long it takes; level() computes the present value whenever it is asked, so
 * nothing runs per frame. volume() multiplies these levels down a path.
 */
#include "engine/media/mixer.h"

#include <algorithm>

#include "engine/frame/time.h"
#include "engine/math/math.h"

namespace engine {

REGISTER_TYPE(Mixer);

std::vector<MixerGroup> Mixer::find(const std::string& path) {
  std::vector<MixerGroup> found;
  for (const std::string& group : groups) {
    if (group.find(path) != std::string::npos) found.push_back({Ref<Mixer>(this), group});
  }
  return found;
}

std::string Mixer::slip() const {
  for (const MixerSnapshot& snapshot : snapshots) {
    for (const MixerLevel& level : snapshot.levels) {
      if (!std::ranges::count(groups, level.group))
        return "its snapshot " + snapshot.name + " changes a group that it lacks: " + level.group;
    }
  }
  return "";
}

// Before the first snapshot all groups are at full volume, and the snapshot "" leads back there.
bool Mixer::fadeTo(const std::string& snapshot, float seconds) {
  auto wanted = std::ranges::find(snapshots, snapshot, &MixerSnapshot::name);
  bool isKnown = wanted != snapshots.end();
  if (!isKnown && !snapshot.empty()) return false;
  // Starting from the volumes of this moment, a fade that interrupts another one goes on without a
  // jump. level() still reads from_ here, hence the separate map.
  Levels now;
  for (const std::string& group : groups) now[group] = level(group);
  from_ = std::move(now);
  to_.clear();
  if (isKnown) {
    for (const MixerLevel& level : wanted->levels) to_[level.group] = level.volume;
  }
  snapshot_ = snapshot;
  began_ = Time::unscaledNow();
  duration_ = seconds;
  return true;
}

float Mixer::volume(const std::string& path) const {
  float volume = 1;
  for (size_t end = 0; end != std::string::npos;) {
    // "Master/Music" multiplies the levels of "Master" and "Master/Music". The last find() gives
    // npos, with which substr() takes the whole path.
    end = path.find('/', end + 1);
    volume *= level(path.substr(0, end));
  }
  return volume;
}

float Mixer::level(const std::string& path) const {
  auto in = [&](const Levels& levels) {
    auto found = levels.find(path);
    return found == levels.end() ? 1 : found->second;
  };
  float passed = Time::unscaledNow() - began_;
  // A duration of 0 takes the second branch, so nothing is divided by 0.
  return passed < duration_ ? lerp(in(from_), in(to_), passed / duration_) : in(to_);
}

}  // namespace engine
