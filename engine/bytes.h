/*
 * Converts between text and raw bytes one for one, so zero bytes survive and no encoding is
 * checked.
 */
#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

using Bytes = std::vector<uint8_t>;

inline Bytes toBytes(std::string_view text) { return Bytes(text.begin(), text.end()); }
inline std::string toText(const Bytes& bytes) { return std::string(bytes.begin(), bytes.end()); }

}  // namespace engine
