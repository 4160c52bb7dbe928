/*
 * Runs the frames and, when asked, takes the engine down. A step settles the clock and the input
 * first, then calls the game's passes, tweens and routines, draws, and only afterwards changes
 * scenes, delivers mail and completes operations. Other threads hand in functions through the
 * mailbox, which has its own lock; the rest of the state here has none. A quit asked for inside a
 * frame is only noted, and endFrame() carries it out.
 */
#include "engine/frame/loop.h"

#include <chrono>
#include <mutex>
#include <thread>

#include "engine/base/jobs.h"
#include "engine/base/pool_turns.h"
#include "engine/device/device.h"
#include "engine/frame/input.h"
#include "engine/frame/operation.h"
#include "engine/frame/passes.h"
#include "engine/frame/routine.h"
#include "engine/frame/time.h"
#include "engine/math/random.h"
#include "engine/motion/tween.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas_element.h"
#include "engine/ui/pointer.h"

namespace engine {
namespace {

// Held weakly, so listening doesn't keep a component in memory; deliverText() drops the entries
// whose component is gone.
struct Listener {
  Weak<Component> component;
  std::string method;
  Callback<void(const std::string&)> handler;
};

struct LoopState {
  // Also set while pause() delivers mail, so that a quit is put off there too.
  bool insideFrame = false;
  bool quitAsked = false;
  bool quitting = false;
  int64_t fixedSteps = 0;  // fixed steps due since the start, those that were left out included
  std::vector<Listener> listeners;
};
LoopState loopState;

struct Mailbox {
  std::mutex lock;
  std::vector<std::function<void()>> waiting;
};

// The mailbox is never torn down: workers may write while the process ends.
Mailbox& mailbox() {
  static auto* one = new Mailbox;
  return *one;
}

std::vector<std::function<void()>>& endings() {
  static auto* all = new std::vector<std::function<void()>>;
  return *all;
}

void runFixedSteps(double gameSeconds) {
  constexpr int most = 10;
  // A frame that ends on the very moment of a fixed step counts as past it, whatever the sum's
  // last digits say.
  auto due = static_cast<int64_t>(gameSeconds / Time::fixedDelta() + 1e-4);
  // The whole count is stored before the cut to ten. If 5 steps were due before and 25 are now,
  // ten run and the other ten are dropped, not made up later.
  int64_t steps = std::min<int64_t>(due - std::exchange(loopState.fixedSteps, due), most);
  for (; steps > 0; --steps) Passes::run(Pass::FixedStep);
}

void deliverMail() {
  std::vector<std::function<void()>> waiting;
  {
    std::lock_guard lock(mailbox().lock);
    // Swapped out under the lock but called without it, since a letter may post another one, which
    // takes the same lock. That one waits for the next delivery.
    waiting.swap(mailbox().waiting);
  }
  for (const auto& letter : waiting) guarded("between frames", letter);
}

// The first listener that fits and is active takes the text, in the order of listening. If those
// that fit are all inactive, the text is dropped silently; the error is only for a text that no
// listener fits.
void deliverText(const std::string& object, const std::string& method, const std::string& text) {
  // Must come before the loop, which uses each component without asking whether it is still there.
  std::erase_if(loopState.listeners, [](const Listener& listener) { return !listener.component; });
  bool isKnown = false;
  for (const Listener& listener : loopState.listeners) {
    Ref<SceneObject> owner = listener.component->object();
    if (listener.method != method || !owner || owner->name() != object) continue;
    isKnown = true;
    if (!owner->activeInHierarchy()) continue;
    auto handler = listener.handler;  // copied, since the call may change the list
    return handler(text);
  }
  if (!isKnown) Log::error("Nobody takes the message " + method + " for " + object);
}

void endFrame() {
  // Cleared first, or quit() would only note the wish once more.
  loopState.insideFrame = false;
  if (loopState.quitAsked) Loop::quit();
}

double secondsPerFrame() {
  constexpr int usual = 30;
  int rate = device().targetFrameRate;
  return 1.0 / (rate > 0 ? rate : usual);
}

}  // namespace

void Loop::run(double step, const std::function<void(double work)>& afterFrame) {
  using Clock = std::chrono::steady_clock;
  // With a step, a run is repeatable: clocks go by hand, loading is waited for and random numbers
  // start from the same seed. The switches are set both ways, so a run without a step doesn't
  // inherit them.
  Time::setByHand(step > 0);
  Time::setHurried(step > 0);
  AnyOperation::finishAll = step > 0;
  PoolTurns::keep(step > 0);
  if (step > 0) Random::restart(1);
  double last = Time::realNow();
  while (!quitting()) {
    Clock::time_point begin = Clock::now();
    double now = Time::realNow();
    // The game doesn't make up for a break, such as one in the background, in a single frame.
    constexpr double longest = 1.0 / 3;
    // After a break of five seconds the frame lasts a third of a second. `last` still moves on to
    // now, so the rest is forgotten rather than spread over later frames.
    double passed = std::min(now - std::exchange(last, now), longest);
    Loop::step(step > 0 ? step : passed);
    std::chrono::duration<double> work = Clock::now() - begin;
    if (afterFrame) afterFrame(work.count());
    // At 30 frames a second, 10 ms of work leave about 23 ms to sleep. The time that afterFrame
    // takes is not part of the work and comes on top.
    double left = secondsPerFrame() - work.count();
    if (step == 0 && left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(left));
  }
  PoolTurns::keep(false);
}

void Loop::step(double seconds) {
  requireMainThread();
  loopState.insideFrame = true;
  Time::beginFrame(seconds);
  Input::beginFrame();
  Pointers::step();
  runFixedSteps(Time::gameSeconds());
  Passes::run(Pass::Update);
  stepTweens();
  stepRoutines();
  Job::flush();
  Job::finishHeld();
  Passes::run(Pass::Animation);
  Passes::run(Pass::LateUpdate);
  Passes::run(Pass::Follow);
  Passes::startNew();
  finishDestroying();  // destroyed objects are neither laid out nor drawn any more
  CanvasUpdates::step();
  Rendering::drawFrame();
  stepEndOfFrameRoutines();

  Scenes::beginChanges();
  finishDestroying();
  dropKeptForFrame();
  // Follows the last destroying of the frame, so that components that stopped by then leave the
  // lists before the next one.
  Passes::tidy();
  Scenes::finishChanges();

  PoolTurns::finish();
  // Mail comes before the operations, so one that a letter makes ready can still complete between
  // the same two frames.
  deliverMail();
  completeOperations();
  endFrame();
}

void Loop::lowMemory() {
  guarded("low memory", [] { device().onLowMemory(); });
}

void Loop::quit() {
  if (loopState.quitting) return;
  if (loopState.insideFrame) {
    loopState.quitAsked = true;
    return;
  }
  // Set before the callbacks, so that a component that quits again from onQuit returns at once.
  loopState.quitting = true;
  for (const Ref<Component>& component : allComponents<Component>()) {
    if (component) component->call("onQuit", &Component::onQuit);
  }
  Job::finishAll();  // jobs end while what they use is there
  // Dying components may make new objects, which are destroyed along with the rest.
  for (auto roots = detail::allRoots(); !roots.empty(); roots = detail::allRoots()) {
    for (const Ref<SceneObject>& root : roots) destroy(root);
    finishDestroying();
  }
  // Counts down, so that a service is emptied before those that were named earlier, on which it
  // may rest.
  for (size_t i = endings().size(); i-- > 0;) guarded("end of a service", endings()[i]);
  Log::forgetTold();
  Scenes::reset();
  loopState.listeners.clear();
  finishDestroying();
  // The pass lists keep stopped components in memory until they are tidied, and no frame follows
  // that would do it.
  Passes::tidy();
}

bool Loop::quitting() { return loopState.quitting; }

void Loop::pause(bool paused) {
  betweenFrames([paused] {
    for (const Ref<Component>& component : allComponents<Component>()) {
      if (component) component->call("onPause", &Component::onPause, paused);
    }
  });
  // On another thread or inside a frame, the letter stays for the next delivery. Otherwise all
  // waiting mail goes out now, with what was posted earlier coming first.
  if (!onMainThread() || loopState.insideFrame) return;
  loopState.insideFrame = true;  // when a component quits now, the others still hear of the pause
  deliverMail();
  endFrame();
}

void Loop::betweenFrames(std::function<void()> function) {
  std::lock_guard lock(mailbox().lock);
  mailbox().waiting.push_back(std::move(function));
}

void Loop::sendText(const std::string& object, const std::string& method, const std::string& text) {
  // Captures copies of the texts, since the caller's may be gone by the time the letter is read.
  betweenFrames([=] { deliverText(object, method, text); });
}

void Loop::listen(const Ref<Component>& listener, const std::string& method,
                  Callback<void(const std::string& text)> handler) {
  loopState.listeners.push_back({listener, method, std::move(handler)});
}

void Loop::atEnd(std::function<void()> reset) { endings().push_back(std::move(reset)); }

// Lets the loop run again after a quit. The endings stay, because services name theirs only once.
void Loop::restart() {
  loopState = LoopState();
  {
    std::lock_guard lock(mailbox().lock);
    mailbox().waiting.clear();
  }
  Time::reset();
  Input::reset();
}

}  // namespace engine
