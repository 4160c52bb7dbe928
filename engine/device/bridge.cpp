/*
 * Answers calls to Java classes from a table of functions keyed by class and method name. Answers
 * enter it one at a time through answer, or in bulk through answerFrom, which turns JSON values
 * into such functions. callStatic records the call, looks its answer up and runs it. The table,
 * the recorded calls and the activity share one state behind one mutex, and the end of the loop
 * empties them.
 */
#include "engine/device/bridge.h"

#include <map>
#include <mutex>

#include "engine/base/json.h"
#include "engine/base/latest.h"
#include "engine/frame/loop.h"

namespace engine {
namespace {

struct State {
  std::mutex lock;
  std::map<std::pair<std::string, std::string>, Bridge::Answer> answers;
  Latest<Bridge::Call> calls;
  Ref<JavaObject> activity;
};

State& state() {
  // The state itself is never deleted, so its mutex stays valid after the end has cleared the
  // contents.
  static auto* one = [] {
    auto* made = new State;
    Loop::atEnd([made] {
      std::lock_guard held(made->lock);
      made->answers.clear();
      made->calls.take();
      made->activity = none;
    });
    return made;
  }();
  return *one;
}

JavaValue toJava(const JsonValue& value, const JsonPlace& place) {
  if (value.IsNull()) return {};
  if (value.IsBool()) return value.GetBool();
  // The narrowest whole type comes first: 5 becomes an int32_t, 3000000000 an int64_t and 2.5 a
  // double.
  if (value.IsInt()) return value.GetInt();
  if (value.IsInt64()) return value.GetInt64();
  if (value.IsNumber()) return value.GetDouble();
  if (value.IsString()) return std::string(value.GetString(), value.GetStringLength());
  place.fail("not a value that Java knows");
}

Bridge::Answer toAnswer(const JsonValue& value, const JsonPlace& place) {
  if (!value.IsArray()) {
    return [result = toJava(value, place)](const Bridge::Call&) { return result; };
  }
  std::vector<std::string> texts;
  for (const JsonValue& text : value.GetArray()) {
    if (text.IsString()) texts.push_back(text.GetString());
  }
  // Both counts matter: a list of three texts and a number has three texts but four elements, and
  // fails.
  if (texts.size() != 3 || value.Size() != 3) place.fail("not the three texts of a message");
  return [texts](const Bridge::Call&) {
    Loop::sendText(texts[0], texts[1], texts[2]);
    return JavaValue();
  };
}

}  // namespace

JavaValue Bridge::callStatic(const std::string& className, const std::string& method,
                             std::vector<JavaValue> arguments) {
  Call call{className, method, std::move(arguments)};
  Answer answer;
  {
    std::lock_guard held(state().lock);
    // Recorded before the lookup, so a call that nothing answers is listed too.
    state().calls.add(call);
    auto& answers = state().answers;
    auto found = answers.find({className, method});
    // A method's own answer wins over the one for its whole class.
    if (found == answers.end()) found = answers.find({className, ""});
    if (found != answers.end()) answer = found->second;
  }
  if (!answer) throw BridgeError("Nothing on this device answers " + className + "." + method);
  // Runs on a copy and after the lock is released, since an answer that used the bridge again
  // would otherwise block on the mutex.
  return answer(call);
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

void Bridge::answerFrom(const std::string& json) {
  JsonDocument classes = parseJson(json);
  JsonPlace top;
  if (!classes.IsObject()) top.fail("not an object of classes");
  for (const auto& java : classes.GetObject()) {
    JsonPlace classPlace = top.member(java.name.GetString());
    if (!java.value.IsObject()) classPlace.fail("not an object of methods");
    for (const auto& method : java.value.GetObject()) {
      // Each answer takes the lock by itself, and those installed before a failing entry stay.
      answer(java.name.GetString(), method.name.GetString(),
             toAnswer(method.value, classPlace.member(method.name.GetString())));
    }
  }
}

std::vector<Bridge::Call> Bridge::takeCalls() {
  std::lock_guard held(state().lock);
  return state().calls.take();
}

}  // namespace engine
