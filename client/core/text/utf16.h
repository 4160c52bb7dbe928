#pragma once
#include <boost/nowide/utf/convert.hpp>
#include <string>
#include <string_view>

namespace client {

// A text in UTF-16. Texts are UTF-8, but some lengths, positions and hashes count 16-bit units.
inline std::u16string ToUtf16(std::string_view text) {
  return boost::nowide::utf::convert_string<char16_t>(text.data(), text.data() + text.size());
}

inline std::string FromUtf16(std::u16string_view text) {
  return boost::nowide::utf::convert_string<char>(text.data(), text.data() + text.size());
}

}  // namespace client
