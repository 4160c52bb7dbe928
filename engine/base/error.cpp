#include "engine/base/error.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <typeinfo>

namespace engine {

std::string typeName(std::type_index type) {
  int status = 0;
  std::unique_ptr<char, decltype(&std::free)> readable(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), &std::free);
  return status == 0 ? readable.get() : type.name();
}

std::string bareTypeName(std::type_index type) {
  std::string name = typeName(type);
  return name.substr(name.rfind(':') + 1);  // a name without any colon stays whole
}

std::string describe(const std::exception& failure) {
  return typeName(typeid(failure)) + ": " + failure.what();
}

}  // namespace engine
