#pragma once
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math/curve.h"
#include "engine/scene/component.h"

namespace engine {

// How one value of a transform changes over time. The property is "position.x", "rotation.y" in
// degrees, or "scale.z".
struct AnimationTrack {
  std::string path;  // path from the animated object down; "" for the object itself
  std::string property;
  Curve curve;
};
BOOST_DESCRIBE_STRUCT(AnimationTrack, (), (path, property, curve))

// A stored movement of a tree of objects.
class AnimationClip final : public Asset {
 public:
  float length = 1;  // length of the clip in seconds
  bool loops = false;
  std::vector<AnimationTrack> tracks;
  // Tells the author of a hand-written clip which part it doesn't find on the first object that
  // plays it. Bodies of all kinds share the clips of an animator, so nobody asks there.
  void findParts(const Transform& on) const;
  std::string slip() const;
  static constexpr Limit limits[] = {{"length", 0}};
  BOOST_DESCRIBE_CLASS(AnimationClip, (Asset), (length, loops, tracks), (), ())

 private:
  mutable bool hasPlayed_ = false;
};

// Poses an object and what is below it as at a moment of a clip. Only values that have
// a track change.
void showClip(const AnimationClip& clip, const Ref<Transform>& on, float seconds);

// A clip with the name under which a player knows it, and the speed at which it plays.
struct NamedClip {
  std::string name;
  Ref<AnimationClip> clip;
  float speed = 1;
};
BOOST_DESCRIBE_STRUCT(NamedClip, (), (name, clip, speed))

// Plays clips by name on its object and what is below. Stored as:
//   {"class": "ClipPlayer", "clips": [{"name": "open", "clip": "anim/gate_open"}]}
class ClipPlayer final : public Component {
 public:
  ClipPlayer() { join(Pass::Animation); }

  void add(const std::string& name, const Ref<AnimationClip>& clip);
  void remove(const std::string& name);
  std::vector<std::string> names() const;  // names of all clips but the default one
  Ref<AnimationClip> named(const std::string& name) const;  // the clip of this name, or none
  float length(const std::string& name) const;  // length of a clip; 0 when there is none
  void setSpeed(const std::string& name, float speed);
  void setSpeedOfAll(float speed);  // the default clip gets this speed, too

  // Plays a clip in place of what plays. Without a name it is the default clip; false when
  // there is none.
  bool play(const std::string& name = "");
  // Plays a clip when all clips before it have ended.
  void queue(const std::string& name);
  void stop();
  bool isPlaying() const { return !playing_.empty(); }
  // Poses the object as at a moment of a clip, at once.
  void sample(const std::string& name, float seconds);

  Ref<AnimationClip> clip;         // the clip that plays when no name is given
  bool playsAutomatically = true;  // plays the default clip whenever the player is switched on
  BOOST_DESCRIBE_CLASS(ClipPlayer, (Component), (clip, playsAutomatically), (), (clips_))

 protected:
  void onEnable() override;
  void onDisable() override { stop(); }
  void animate() override;

 private:
  NamedClip* find(const std::string& name);

  std::vector<NamedClip> clips_;      // the default clip has an empty name here
  std::vector<std::string> playing_;  // the clip that plays, then those that wait
  float time_ = 0;
};

}  // namespace engine
