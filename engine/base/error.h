#pragma once
#include <stdexcept>
#include <string>
#include <typeindex>

namespace engine {

// Base of every failure that the engine layer reports.
struct Error : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Thrown when something is asked of an object that isn't there, or no longer.
struct NoObject : Error {
  NoObject() : Error("The object is none") {}
  using Error::Error;
};

struct BadJson : Error {
  using Error::Error;
};

// Thrown when things of the main thread are touched from another thread.
struct WrongThread : Error {
  using Error::Error;
};

// An exception as a line for the log: "kind: message".
std::string describe(const std::exception& failure);

// The readable name of a C++ type, as written in the source.
std::string typeName(std::type_index type);
// The readable name of a C++ type without namespaces and outer classes.
std::string bareTypeName(std::type_index type);

}  // namespace engine
