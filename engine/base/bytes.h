#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

using Bytes = std::vector<uint8_t>;

inline Bytes toBytes(std::string_view text) { return Bytes(text.begin(), text.end()); }
// Reads bytes as text without copying them, so they have to stay as long as the text is used.
inline std::string_view asText(const Bytes& bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
inline std::string toText(const Bytes& bytes) { return std::string(bytes.begin(), bytes.end()); }

}  // namespace engine
