#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/assets/asset.h"

namespace engine {

class Mixer;

// The mixer group through which a source's sound goes. Without a mixer the sound is heard as it is.
struct MixerGroup {
  Ref<Mixer> mixer;
  std::string path;

  friend bool operator==(const MixerGroup&, const MixerGroup&) = default;
};
BOOST_DESCRIBE_STRUCT(MixerGroup, (), (mixer, path))

struct MixerLevel {
  std::string group;
  float volume = 1;
  static constexpr Limit limits[] = {{"volume", 0, 1}};
};
BOOST_DESCRIBE_STRUCT(MixerLevel, (), (group, volume))

// A setting of the mixer that tells how loud its groups are; groups that it doesn't name have
// their full volume.
struct MixerSnapshot {
  std::string name;
  std::vector<MixerLevel> levels;
};
BOOST_DESCRIBE_STRUCT(MixerSnapshot, (), (name, levels))

// Groups of sounds, each a path below its parent's, whose volumes change together:
//   {"class": "Mixer", "groups": ["Master", "Master/Music"], "snapshots": [
//      {"name": "Quiet", "levels": [{"group": "Master/Music", "volume": 0.2}]}]}
class Mixer final : public Asset {
 public:
  // The groups whose path holds this text, in the mixer's order.
  std::vector<MixerGroup> find(const std::string& path);

  // Fades all groups to the volumes of a snapshot. False when the mixer has no such snapshot. The
  // fade follows unscaled time.
  bool fadeTo(const std::string& snapshot, float seconds);
  // The snapshot that was asked for last; "" at first.
  const std::string& snapshot() const { return snapshot_; }
  // The volume of a group at this moment, through all groups above it.
  float volume(const std::string& path) const;
  std::string slip() const;

  std::vector<std::string> groups;
  std::vector<MixerSnapshot> snapshots;
  BOOST_DESCRIBE_CLASS(Mixer, (Asset), (groups, snapshots), (), ())

 private:
  using Levels = std::map<std::string, float>;
  float level(const std::string& path) const;

  std::string snapshot_;
  Levels from_, to_;  // volumes of the mixer's groups, by their paths
  float began_ = 0, duration_ = 0;
};

}  // namespace engine
