/*
 * Checks numbers against a range, answering with a readable complaint, or against an enum's
 * values, where flags may be combined.
 */
#include "engine/base/describe.h"

#include <algorithm>
#include <bit>

namespace engine {
namespace {

std::string shortly(double number) {
  std::string text = std::to_string(number);
  // The decimal point stops the erasing, so 100.000000 becomes "100." and then "100", not "1".
  text.erase(text.find_last_not_of('0') + 1);
  if (text.ends_with('.')) text.pop_back();
  return text;
}

}  // namespace

std::string Limit::faultOf(double number) const {
  // NaN fails both comparisons, so it is a fault too.
  if (number >= lowest && number <= highest) return "";
  const bool hasEnd = highest < std::numeric_limits<double>::infinity();
  // As text, aboveZero would shrink to 0, so it needs its own wording.
  return shortly(number) + " isn't " +
         (lowest == aboveZero ? "above 0"
          : hasEnd            ? "from " + shortly(lowest) + " to " + shortly(highest)
                              : shortly(lowest) + " or more");
}

// Flags are single bits, and names for several of them. Values without a gap are no flags.
bool meansOne(int64_t number, const std::vector<int64_t>& values) {
  if (values.empty() || std::ranges::count(values, number)) return true;
  int64_t all = 0, single = 0;
  for (int64_t value : values) {
    all |= value;
    if (std::has_single_bit(static_cast<uint64_t>(value))) single |= value;
  }
  const auto [lowest, highest] = std::ranges::minmax(values);
  // 0, 1, 2 span only 2 for three values, so 3 is refused; 1, 2, 4 span 3, so 3 passes as 1 | 2,
  // while 8 fails.
  const bool hasGap = highest - lowest >= std::ssize(values);
  return hasGap && all == single && (number & ~all) == 0;
}

}  // namespace engine
