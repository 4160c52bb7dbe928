#pragma once
#include <boost/describe.hpp>
#include <functional>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/object.h"
#include "engine/math/math.h"

namespace engine {

// A Java object of the device, of which only the class is known here.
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
// installed beforehand, every call is recorded, and a call without an answer throws. A static field
// is read like a method without arguments, and the method "new" makes an object.
class Bridge {
 public:
  struct Call {
    std::string className, method;
    std::vector<JavaValue> arguments;
  };
  using Answer = std::function<JavaValue(const Call& call)>;

  static JavaValue callStatic(const std::string& className, const std::string& method,
                              std::vector<JavaValue> arguments = {});
  // Calls a Java method whose result has this type. Java's null gives the neutral value, numbers
  // convert into each other, and any other result throws.
  template <class T>
  static T ask(const std::string& className, const std::string& method,
               std::vector<JavaValue> arguments = {});
  template <class T>
  static T ask(const Ref<JavaObject>& object, const std::string& method,
               std::vector<JavaValue> arguments = {}) {
    return ask<T>(object->className, method, std::move(arguments));
  }

  // The Java object of the screen that the application runs in. None when there is no device.
  static Ref<JavaObject> activity();
  static void setActivity(Ref<JavaObject> activity);

  // Installs the answer to a Java method. An empty method name answers all methods of the class
  // that have no answer of their own.
  static void answer(const std::string& className, const std::string& method, Answer answer);
  // Installs answers to many Java methods from a JSON text: {"class": {"method": answer}}. An
  // answer is the result, or a list of object, method and text, which Loop::sendText delivers as a
  // device's service would.
  static void answerFrom(const std::string& json);
  static std::vector<Call> takeCalls();  // the latest recorded calls, which are then forgotten
};

template <class T>
T Bridge::ask(const std::string& className, const std::string& method,
              std::vector<JavaValue> arguments) {
  auto fit = [&](auto& given) -> T {
    using Given = std::remove_reference_t<decltype(given)>;
    constexpr bool numbers = std::is_arithmetic_v<T> && std::is_arithmetic_v<Given> &&
                             !std::is_same_v<T, bool> && !std::is_same_v<Given, bool>;
    if constexpr (std::is_void_v<T> || std::is_same_v<Given, std::monostate>) {
      return T();
    } else if constexpr (std::is_same_v<T, Given>) {
      return std::move(given);
    } else if constexpr (numbers && std::is_same_v<Given, double>) {
      return detail::cut<T>(given);
    } else if constexpr (numbers) {
      return static_cast<T>(given);
    } else {
      throw BridgeError(className + "." + method + " answers with another kind of value");
    }
  };
  JavaValue result = callStatic(className, method, std::move(arguments));
  return std::visit(fit, result);
}

}  // namespace engine
