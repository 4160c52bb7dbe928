/*
 * Keeps game, unscaled, real and calendar time in one shared set of atomics that any thread can
 * read. beginFrame moves the frame-based clocks on by the given span, scaled for game time and
 * plain for unscaled time. Real time is the system clock less a stored start, or, once time is
 * moved by hand, a sum that grows with frames and advanceReal; calendar time follows the same
 * switch.
 */
#include "engine/frame/time.h"

#include <atomic>
#include <chrono>
#include <ctime>

namespace engine {
namespace {

// A clock that goes on while the device sleeps, which the standard's steady clock
// doesn't on phones.
struct Clock {
  using duration = std::chrono::nanoseconds;
  using rep = duration::rep;
  using time_point = std::chrono::time_point<Clock, duration>;
  static time_point now() {
#ifdef CLOCK_BOOTTIME
    timespec passed{};
    clock_gettime(CLOCK_BOOTTIME, &passed);
    return time_point(std::chrono::seconds(passed.tv_sec) + duration(passed.tv_nsec));
#else
    return time_point(std::chrono::steady_clock::now().time_since_epoch());
#endif
  }
};

struct Clocks {
  std::atomic<int> frame{0};
  std::atomic<double> game{0}, unscaled{0}, levelStart{0};
  std::atomic<float> delta{0}, unscaledDelta{0}, scale{1};
  std::atomic<bool> byHand{false};
  std::atomic<bool> hurried{false};  // the host runs through its frames as fast as it can
  std::atomic<double> real{0};       // the real time when it is moved by hand
  std::atomic<double> calendarStart{0};
  std::atomic<Clock::rep> start{Clock::now().time_since_epoch().count()};
};

Clocks& clocks() {
  static auto* one = new Clocks;
  return *one;
}

double systemSeconds() {
  // Subtracts in whole nanoseconds before the change to double, so that a large clock reading
  // costs no fine steps.
  Clock::duration since = Clock::now().time_since_epoch() - Clock::duration(clocks().start.load());
  return std::chrono::duration<double>(since).count();
}

}  // namespace

float Time::now() { return static_cast<float>(clocks().game); }
float Time::delta() { return clocks().delta; }
float Time::unscaledNow() { return static_cast<float>(clocks().unscaled); }
float Time::unscaledDelta() { return clocks().unscaledDelta; }
float Time::levelNow() { return static_cast<float>(clocks().game - clocks().levelStart); }
int Time::frame() { return clocks().frame; }

double Time::realNow() { return clocks().byHand ? clocks().real.load() : systemSeconds(); }
double Time::outsideNow() { return clocks().hurried ? systemSeconds() : realNow(); }

int64_t Time::calendarNow() {
  if (clocks().byHand) return static_cast<int64_t>(clocks().calendarStart + clocks().real);
  return std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
}
void Time::setCalendar(int64_t seconds) {
  // Takes off the real time so far, because calendarNow adds it back: setting 1000 at real time 40
  // stores 960, and 5 seconds later the answer is 1005.
  clocks().calendarStart = static_cast<double>(seconds) - clocks().real;
}

float Time::scale() { return clocks().scale; }
void Time::setScale(float scale) { clocks().scale = scale > 0 ? scale : 0; }

void Time::setByHand(bool byHand) {
  // Only the change from off to on sets this clock, to the unscaled time; a repeated call keeps
  // what advanceReal has added.
  if (byHand && !clocks().byHand) clocks().real = clocks().unscaled.load();
  clocks().byHand = byHand;
}
void Time::advanceReal(double seconds) { clocks().real = clocks().real + seconds; }

void Time::setHurried(bool hurried) { clocks().hurried = hurried; }

void Time::beginFrame(double seconds) {
  Clocks& c = clocks();
  // The scale is read once, so delta and game time agree even if it changes meanwhile. A frame of
  // 0.02 seconds at scale 0.5 adds 0.01 to game time and 0.02 to unscaled time.
  double scaled = seconds * c.scale;
  c.frame = c.frame + 1;
  c.delta = static_cast<float>(scaled);
  c.unscaledDelta = static_cast<float>(seconds);
  c.game = c.game + scaled;
  c.unscaled = c.unscaled + seconds;
  if (c.byHand) advanceReal(seconds);
}

double Time::gameSeconds() { return clocks().game; }

void Time::restartLevel() { clocks().levelStart = clocks().game.load(); }

void Time::reset() {
  Clocks& c = clocks();
  c.frame = 0;
  c.game = c.unscaled = c.levelStart = c.real = c.calendarStart = 0;
  c.delta = c.unscaledDelta = 0;
  c.scale = 1;
  c.byHand = c.hurried = false;
  c.start = Clock::now().time_since_epoch().count();
}

}  // namespace engine
