#pragma once
#include <cstdint>

#include "client/core/text/utf16.h"

namespace client {

// A hash of a text's 16-bit units. Stored manifests and the content-delivery network rely on every
// bit of it.
inline int32_t StringHash(std::string_view text) {
  uint32_t accumulators[2] = {5381, 5381};
  int turn = 0;
  for (char16_t unit : ToUtf16(text)) {
    if (unit == 0) break;
    accumulators[turn] = accumulators[turn] * 33 ^ unit;
    turn ^= 1;
  }
  return static_cast<int32_t>(accumulators[0] + accumulators[1] * 1566083941);
}

}  // namespace client
