#pragma once
#include <utility>

namespace engine {

// Gives a variable another value until the end of the block.
template <class T>
struct Meanwhile {
  Meanwhile(T& variable, T value)
      : variable(variable), before(std::exchange(variable, std::move(value))) {}
  ~Meanwhile() { variable = std::move(before); }
  Meanwhile(const Meanwhile&) = delete;

  T& variable;
  T before;
};

}  // namespace engine
