#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/bytes.h"
#include "engine/base/describe.h"

namespace engine {

// What a stand-in was asked for. A call is its name and its arguments, all as texts.
class Recorder {
 public:
  using Call = std::vector<std::string>;

  std::vector<Call> takeCalls() { return std::exchange(calls_, {}); }

 protected:
  template <class... A>
  const Call& record(const std::string& name, const A&... arguments) {
    return calls_.emplace_back(Call{name, word(arguments)...});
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

  std::vector<Call> calls_;
};

}  // namespace engine
