#include "client/core/random_helper.h"

#include <random>

namespace client {
namespace {

std::mt19937& Source() {
  static std::mt19937 source(std::random_device{}());
  return source;
}

}  // namespace

int RandomHelper::Generator::Next(int end) {
  return end > 0 ? std::uniform_int_distribution(0, end - 1)(Source()) : 0;
}

double RandomHelper::Generator::NextDouble() {
  return std::uniform_real_distribution<double>()(Source());
}

}  // namespace client
