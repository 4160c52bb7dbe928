#pragma once
#include <string>
#include <vector>

#include "engine/base/bytes.h"
#include "engine/base/describe.h"
#include "engine/base/latest.h"

namespace engine {

// Records what a stand-in for a service was asked for lately. A call is its name and its
// arguments, all as texts.
class Recorder {
 public:
  using Call = std::vector<std::string>;

  std::vector<Call> takeCalls() { return calls_.take(); }

 protected:
  template <class... A>
  const Call& record(const std::string& name, const A&... arguments) {
    return calls_.add({name, word(arguments)...});
  }

 private:
  static std::string word(const std::string& text) { return text; }
  static std::string word(const Bytes& bytes) { return toText(bytes); }
  static std::string word(bool value) { return value ? "true" : "false"; }
  template <class T>
  static std::string word(const T& value) {
    if constexpr (DescribedEnum<T>) {
      return enumName(value);
    } else {
      return std::to_string(value);
    }
  }

  Latest<Call> calls_;
};

}  // namespace engine
