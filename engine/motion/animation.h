#pragma once
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math/curve.h"
#include "engine/scene/component.h"

namespace engine {

// One value of one object over time. The property is that of the transform: "position.x", "rotation.y"
// in degrees, "scale.z".
struct AnimationTrack {
  std::string path;  // from the animated object down; "" for itself
  std::string property;
  Curve curve;
};
BOOST_DESCRIBE_STRUCT(AnimationTrack, (), (path, property, curve))

// How a tree of objects moves.
class AnimationClip final : public Asset {
 public:
  float length = 1;  // seconds
  bool loops = false;
  std::vector<AnimationTrack> tracks;
  BOOST_DESCRIBE_CLASS(AnimationClip, (Asset), (length, loops, tracks), (), ())
};

// Shows a moment of a clip on an object and what is below. Poses change only where it has a track.
void showClip(const AnimationClip& clip, const Ref<Transform>& on, float seconds);

// Under which name a player knows a clip, and how fast it plays it.
struct NamedClip {
  std::string name;
  Ref<AnimationClip> clip;
  float speed = 1;
};
BOOST_DESCRIBE_STRUCT(NamedClip, (), (name, clip, speed))

// Plays clips by name on its object and what is below. Stored:
//   {"class": "ClipPlayer", "clips": [{"name": "open", "clip": "anim/gate_open"}]}
class ClipPlayer final : public Component {
 public:
  ClipPlayer() { join(Pass::Animation); }

  void add(const std::string& name, const Ref<AnimationClip>& clip);
  void remove(const std::string& name);
  std::vector<std::string> names() const;                   // without the default one
  Ref<AnimationClip> named(const std::string& name) const;  // none when there is no such clip
  float length(const std::string& name) const;              // 0 when there is no such clip
  void setSpeed(const std::string& name, float speed);
  void setSpeedOfAll(float speed);  // the default one's, too

  // Stops what plays. Without a name it is the default clip; false when there is none.
  bool play(const std::string& name = "");
  // Plays when those before it have ended.
  void queue(const std::string& name);
  void stop();
  bool isPlaying() const { return !playing_.empty(); }
  // Shows a moment of a clip at once.
  void sample(const std::string& name, float seconds);

  Ref<AnimationClip> clip;         // the default one
  bool playsAutomatically = true;  // also whenever it is switched on again
  BOOST_DESCRIBE_CLASS(ClipPlayer, (Component), (clip, playsAutomatically), (), (clips_))

 protected:
  void onEnable() override;
  void onDisable() override { stop(); }
  void animate() override;

 private:
  NamedClip* find(const std::string& name);

  std::vector<NamedClip> clips_;      // the default one has no name
  std::vector<std::string> playing_;  // the first one, then those that wait
  float time_ = 0;
};

}  // namespace engine
