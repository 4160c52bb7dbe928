#pragma once
#include <boost/describe.hpp>
#include <functional>
#include <string>
#include <variant>
#include <vector>

#include "engine/error.h"
#include "engine/object.h"

namespace engine {

// An object on the other side of the bridge.
class JavaObject : public Object {
 public:
  explicit JavaObject(const std::string& className) : className(className) {}
  const std::string className;
  BOOST_DESCRIBE_CLASS(JavaObject, (Object), (), (), ())
};

using JavaValue =
    std::variant<std::monostate, int32_t, int64_t, double, bool, std::string, Ref<JavaObject>>;

struct BridgeError : Error {
  using Error::Error;
};

// The way to the device's Java classes, by their full names. There is no device here: answers are
// installed beforehand, every call is recorded, and one without an answer throws. A static field is
// read like a method without arguments, and the method "new" makes an object.
class Bridge {
 public:
  struct Call {
    std::string className, method;
    std::vector<JavaValue> arguments;
  };
  using Answer = std::function<JavaValue(const Call& call)>;

  static JavaValue callStatic(const std::string& className, const std::string& method,
                              std::vector<JavaValue> arguments = {});
  static JavaValue call(const Ref<JavaObject>& object, const std::string& method,
                        std::vector<JavaValue> arguments = {});
  // A static call with a result of one kind. Java's null is the neutral value; another kind throws.
  template <class T>
  static T ask(const std::string& className, const std::string& method,
               std::vector<JavaValue> arguments = {});

  // The screen that the application runs in. None when there is no device.
  static Ref<JavaObject> activity();
  static void setActivity(Ref<JavaObject> activity);

  // An empty method name answers all methods of the class that have no answer of their own.
  static void answer(const std::string& className, const std::string& method, Answer answer);
  // Answers for many methods, as a JSON text: {"class": {"method": answer}}. An answer is the
  // result, or a list of object, method and text, which Loop::sendText delivers as a device's
  // service would.
  static void answerFrom(const std::string& json);
  static std::vector<Call> takeCalls();
};

template <class T>
T Bridge::ask(const std::string& className, const std::string& method,
              std::vector<JavaValue> arguments) {
  JavaValue result = callStatic(className, method, std::move(arguments));
  if constexpr (!std::is_void_v<T>) {
    if (std::holds_alternative<std::monostate>(result)) return T();
    if (T* fits = std::get_if<T>(&result)) return std::move(*fits);
    throw BridgeError(className + "." + method + " answers with another kind of value");
  }
}

}  // namespace engine
