/*
 * Emits particles at a steady rate, moves them in straight lines and drops them when their
 * lifetime is over. Play, stop and pause just change the state, on one emitter or on those below
 * its object too; advance does the work for animate and simulate. It ages and moves the particles,
 * removes the old ones, emits new ones and measures the result for worldBox. A stopped emitter
 * still advances, so its particles live out their time, while a paused one stands still.
 */
#include "engine/motion/emitter.h"

#include <algorithm>
#include <cmath>

#include "engine/base/record.h"
#include "engine/frame/time.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace engine {

REGISTER_TYPE(Emitter);

Emitter::Emitter() {
  join(Pass::Animation);
  setOrder(1);  // moves particles after this frame's poses are set
}

template <class Call>
void Emitter::forAll(bool children, Call call) {
  if (!children || !object()) return call(*this);
  for (const Ref<Emitter>& emitter : object()->allInChildren<Emitter>(true)) call(*emitter);
}

void Emitter::play(bool children) {
  forAll(children, [](Emitter& emitter) {
    // A paused emitter goes on with its time, its due fraction and its random stream; a stopped
    // one begins anew.
    if (emitter.state_ == State::Stopped) emitter.restart();
    emitter.state_ = State::Playing;
  });
}

void Emitter::stop(bool children, bool clear) {
  forAll(children, [clear](Emitter& emitter) {
    emitter.state_ = State::Stopped;
    if (clear) emitter.particles_.clear();
  });
}

void Emitter::pause(bool children) {
  forAll(children, [](Emitter& emitter) {
    if (emitter.isPlaying()) emitter.state_ = State::Paused;
  });
}

void Emitter::clear(bool children) {
  forAll(children, [](Emitter& emitter) { emitter.particles_.clear(); });
}

void Emitter::simulate(float seconds, bool children, bool restart, bool fixedSteps) {
  forAll(children, [=](Emitter& emitter) {
    if (restart) {
      emitter.particles_.clear();
      emitter.restart();
    }
    emitter.state_ = State::Playing;
    constexpr float mostSteps = 10000;  // when hours are simulated, steps get longer
    // With a fixed step of 0.02 s, 5 s take 250 steps. Beyond 200 s the step grows: 1000 s run in
    // steps of 0.1 s.
    float step = fixedSteps ? std::max(Time::fixedDelta(), seconds / mostSteps) : seconds;
    for (float left = seconds; left > 0; left -= step) emitter.advance(std::min(step, left));
    emitter.state_ = State::Paused;
  });
}

int Emitter::read(std::vector<Particle>& into) const {
  size_t count = std::min(into.size(), particles_.size());
  std::copy_n(particles_.begin(), count, into.begin());
  return static_cast<int>(count);
}

void Emitter::write(const std::vector<Particle>& from, int count) {
  // A negative count leaves no particles, and one beyond the array is cut to its size.
  size_t kept = std::min<size_t>(std::max(count, 0), from.size());
  particles_.assign(from.begin(), from.begin() + kept);
  measure();
}

void Emitter::measure() {
  if (particles_.empty()) return;
  // Begins at the first particle, since a box begun at zero would take in the origin too.
  reach_ = {particles_.front().position, {}};
  largest_ = 0;
  for (const Particle& particle : particles_) {
    reach_.grow(particle.position);
    largest_ = std::max(largest_, particle.size);
  }
}

Box Emitter::worldBox() const {
  if (particles_.empty()) return {transform()->position(), {}};
  Box box = space == Space::Local ? transformed(transform()->localToWorld(), reach_) : reach_;
  // reach_ holds just the middles, so half the largest size is added on each side.
  box.extents += Vec3::one * (largest_ / 2);
  return box;
}

void Emitter::onEnable() {
  if (playsOnWake) play(false);
}

// Stopping here makes the play in onEnable start a new round rather than resume.
void Emitter::onDisable() { stop(false, true); }

void Emitter::animate() {
  if (state_ != State::Paused) advance(std::max(0.0f, deltaOf(*this) * speed));
}

void Emitter::restart() {
  time_ = due_ = 0;
  random_ = RandomStream(seed ? seed : Random::range(1, INT32_MAX));
}

void Emitter::advance(float seconds) {
  for (Particle& particle : particles_) {
    particle.age += seconds;
    particle.position += particle.velocity * seconds;
  }
  std::erase_if(particles_, [](const Particle& one) { return one.age >= one.lifetime; });
  // New particles come after the move, so they begin at age 0 in the emitter's place and first
  // move in the next step.
  if (state_ == State::Playing) emitFor(seconds);
  measure();
}

void Emitter::emitFor(float seconds) {
  // Without a loop, just the rest of the duration counts: at 4.9 of 5 s, a step of 0.3 s emits for
  // 0.1 s.
  float emitting = loop ? seconds : std::clamp(duration - time_, 0.0f, seconds);
  time_ += seconds;
  if (loop && duration > 0) time_ = std::fmod(time_, duration);
  float coming;
  // The fraction is carried over: at rate 10 and steps of 0.016 s, 0.16 is added each time, and
  // the seventh step gives one particle and keeps 0.12.
  due_ = std::modf(due_ + std::max(0.0f, emitting * rate), &coming);
  // Particles beyond the limit are dropped, not made up for later, as due_ holds just the
  // fraction.
  for (; coming >= 1 && count() < most; --coming) emit();
  if (!loop && time_ >= duration && particles_.empty()) state_ = State::Stopped;
}

void Emitter::emit() {
  // Shifts the front by a point from a ball of radius tan(spread), about 0.47 at 25 degrees. At 0
  // degrees they fly straight ahead.
  Vec3 direction =
      normalized(Vec3::forward + random_.insideUnitSphere() * std::tan(spread * degreesToRadians));
  Particle particle;
  particle.velocity = direction * startSpeed;
  particle.size = startSize;
  particle.color = startColor;
  particle.lifetime = lifetime;
  // World particles take the object's place and rotation once, at birth, so they don't follow it
  // afterwards.
  if (space == Space::World) {
    particle.position = transform()->position();
    particle.velocity = transform()->rotation() * particle.velocity;
  }
  particles_.push_back(particle);
}

}  // namespace engine
