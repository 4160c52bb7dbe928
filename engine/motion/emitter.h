#pragma once
#include <boost/describe.hpp>
#include <cstdint>
#include <vector>

#include "engine/base/describe.h"
#include "engine/math/random.h"
#include "engine/scene/component.h"

namespace engine {

struct Particle {
  Vec3 position = {};
  Vec3 velocity = {};
  Vec3 angles = {};  // how the particle is turned, in degrees
  float size = 1;
  Color color = Color::white;
  float age = 0, lifetime = 0;  // how long the particle has lived and may live, in seconds
};
BOOST_DESCRIBE_STRUCT(Particle, (), (position, velocity, angles, size, color, age, lifetime))

// Lets a steady stream of particles fly off its object's front; the object's
// ParticleRenderer draws them.
class Emitter final : public Component {
 public:
  // Whether positions of particles are measured from the object or in the world.
  DEFINE_NESTED_ENUM(Space, Local, World, Custom)
  // What happens to particles that no camera sees. Here they all move on, whatever is set.
  DEFINE_NESTED_ENUM(Culling, Automatic, PauseAndCatchUp, Pause, AlwaysSimulate)

  Emitter();

  // Control the emitter with those below its object, or alone.
  void play(bool children = true);
  // Flying particles end their life, unless cleared.
  void stop(bool children = true, bool clear = false);
  void pause(bool children = true);
  void clear(bool children = true);
  // Moves the particles on by this many seconds at once and pauses, in steps of equal length or
  // in a single one.
  void simulate(float seconds, bool children = true, bool restart = true, bool fixedSteps = true);

  // True until the last particle has gone.
  bool isPlaying() const { return state_ == State::Playing; }
  bool isPaused() const { return state_ == State::Paused; }
  float time() const { return time_; }
  void setTime(float seconds) { time_ = seconds; }

  int count() const { return static_cast<int>(particles_.size()); }
  // Copies particles into the array, as many as fit, and answers how many these are.
  int read(std::vector<Particle>& into) const;
  // Replaces all particles by the first ones of the array.
  void write(const std::vector<Particle>& from, int count);
  // Holds all particles; the emitter's place while there are none.
  Box worldBox() const;

  bool playsOnWake = true;  // plays whenever the emitter is switched on
  bool loop = true;
  float duration = 5;  // length of a round in seconds
  float speed = 1;     // speed of the whole simulation
  int most = 1000;
  Space space = Space::Local;
  Culling culling = Culling::Automatic;
  float rate = 10;  // how many new particles come in a second
  float lifetime = 5, startSpeed = 5, startSize = 1;
  Color startColor = Color::white;
  float spread = 25;  // how far particles stray off the front, in degrees
  int64_t seed = 0;   // equal seeds give equal directions at every start; 0 gives new ones
  static constexpr Limit limits[] = {
      {"duration", 0},         {"speed", 0}, {"most", 1}, {"rate", 0}, {"lifetime", aboveZero},
      {"startSize", aboveZero}};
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
  void emitFor(float seconds);
  void emit();
  void measure();

  State state_ = State::Stopped;
  float time_ = 0;  // time since the start, or since the last round
  float due_ = 0;   // particles that are due, with a fraction
  RandomStream random_{1};
  std::vector<Particle> particles_;
  Box reach_;  // holds the middles of all particles, wherever they are measured from
  float largest_ = 0;
};

}  // namespace engine
