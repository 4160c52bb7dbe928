#pragma once
#include <boost/describe.hpp>
#include <cstdint>
#include <vector>

#include "engine/base/describe.h"
#include "engine/math/random.h"
#include "engine/scene/component.h"

namespace engine {

struct Particle {
  Vec3 position;
  Vec3 velocity;
  Vec3 angles;  // degrees
  float size = 1;
  Color color = Color::white;
  float age = 0, lifetime = 0;  // seconds
};
BOOST_DESCRIBE_STRUCT(Particle, (), (position, velocity, angles, size, color, age, lifetime))

// Lets particles fly off its object's front, a steady stream of them; its ParticleRenderer draws them.
class Emitter final : public Component {
 public:
  // What positions are measured in.
  DEFINE_NESTED_ENUM(Space, Local, World, Custom)
  // What becomes of those that no camera sees. Here all move on.
  DEFINE_NESTED_ENUM(Culling, Automatic, PauseAndCatchUp, Pause, AlwaysSimulate)

  Emitter();

  // Each with the emitters below its object, or alone.
  void play(bool children = true);
  void stop(bool children = true, bool clear = false);  // what flies ends its life, unless cleared
  void pause(bool children = true);
  void clear(bool children = true);
  // Moves on by this much at once and pauses, in steps of equal length or in a single one.
  void simulate(float seconds, bool children = true, bool restart = true, bool fixedSteps = true);

  bool isPlaying() const { return state_ == State::Playing; }  // until the last particle has gone
  bool isPaused() const { return state_ == State::Paused; }
  float time() const { return time_; }
  void setTime(float seconds) { time_ = seconds; }

  int count() const { return static_cast<int>(particles_.size()); }
  // Fills the array from its begin, as far as it reaches, and answers how many there are in it.
  int read(std::vector<Particle>& into) const;
  // The first ones of the array take the place of all.
  void write(const std::vector<Particle>& from, int count);

  bool playsOnWake = true;  // also whenever it is switched on again
  bool loop = true;
  float duration = 5;  // seconds
  float speed = 1;     // of the whole simulation
  int most = 1000;
  Space space = Space::Local;
  Culling culling = Culling::Automatic;
  float rate = 10;  // particles a second
  float lifetime = 5, startSpeed = 5, startSize = 1;
  Color startColor = Color::white;
  float spread = 25;  // degrees off the front
  int64_t seed = 0;   // the directions are the same at every start; 0: never
  BOOST_DESCRIBE_CLASS(Emitter, (Component),
                       (playsOnWake, loop, duration, speed, most, space, culling, rate, lifetime,
                        startSpeed, startSize, startColor, spread, seed),
                       (), ())

 protected:
  void onEnable() override;
  void onDisable() override;
  void animate() override;

 private:
  enum class State { Stopped, Playing, Paused };

  template <class Call>
  void forAll(bool children, Call call);
  void restart();
  void advance(float seconds);
  void emit();

  State state_ = State::Stopped;
  float time_ = 0;  // since the start, or the last round
  float due_ = 0;   // particles to come, with a fraction
  RandomStream random_{1};
  std::vector<Particle> particles_;
};

}  // namespace engine
