/*
 * Plays the Java side from answers installed beforehand. callStatic records a call, looks its
 * answer up and runs it, and takeCalls hands the records over. All of this shares one State behind
 * one lock, which Loop::atEnd has emptied.
 */
#include "engine/bridge.h"

#include <map>
#include <mutex>

#include "engine/loop.h"

namespace engine {
namespace {

struct State {
  std::mutex lock;
  std::map<std::pair<std::string, std::string>, Bridge::Answer> answers;
  std::vector<Bridge::Call> calls;
  Ref<JavaObject> activity;
};

State& state() {
  static auto* one = [] {
    auto* made = new State;
    Loop::atEnd([made] {
      std::lock_guard held(made->lock);
      made->answers.clear();
      made->calls.clear();
      made->activity = none;
    });
    return made;
  }();
  return *one;
}

}  // namespace

JavaValue Bridge::callStatic(const std::string& className, const std::string& method,
                             std::vector<JavaValue> arguments) {
  Call call{className, method, std::move(arguments)};
  Answer answer;
  {
    // The lock covers only the recording and the lookup. The answer is copied out and runs
    // unlocked, since one that uses the bridge itself would otherwise block on this mutex.
    std::lock_guard held(state().lock);
    // Recorded before the lookup, so takeCalls also shows calls that throw for want of an answer.
    state().calls.push_back(call);
    auto& answers = state().answers;
    auto found = answers.find({className, method});
    if (found == answers.end()) found = answers.find({className, ""});
    if (found != answers.end()) answer = found->second;
  }
  // An empty function installed for a method ends here too, and keeps the class-wide answer from
  // stepping in.
  if (!answer) throw BridgeError("Nothing on this device answers " + className + "." + method);
  return answer(call);
}

JavaValue Bridge::call(const Ref<JavaObject>& object, const std::string& method,
                       std::vector<JavaValue> arguments) {
  // The answer learns the object's class but not which object was meant.
  return callStatic(object->className, method, std::move(arguments));
}

Ref<JavaObject> Bridge::activity() {
  std::lock_guard held(state().lock);
  return state().activity;
}

void Bridge::setActivity(Ref<JavaObject> activity) {
  std::lock_guard held(state().lock);
  state().activity = std::move(activity);
}

void Bridge::answer(const std::string& className, const std::string& method, Answer answer) {
  std::lock_guard held(state().lock);
  state().answers[{className, method}] = std::move(answer);
}

std::vector<Bridge::Call> Bridge::takeCalls() {
  std::lock_guard held(state().lock);
  return std::exchange(state().calls, {});
}

}  // namespace engine
