/*
 * Reads a colour from hex digits after # or from a name. Both ways build one number with red in
 * the highest byte and alpha in the lowest, which fromBytes splits into channels. Text that fits
 * neither gives none.
 */
#include "engine/math/color_text.h"

#include <array>
#include <string>
#include <utility>

namespace engine {
namespace {

// The numbers have no alpha; readColor adds it. Names must be lower case here, since the text is
// lowered before it is compared.
constexpr std::array<std::pair<std::string_view, uint32_t>, 22> names{{
    {"aqua", 0x00ffff},   {"black", 0x000000},     {"blue", 0x0000ff},    {"brown", 0xa52a2a},
    {"cyan", 0x00ffff},   {"darkblue", 0x0000a0},  {"fuchsia", 0xff00ff}, {"green", 0x008000},
    {"grey", 0x808080},   {"lightblue", 0xadd8e6}, {"lime", 0x00ff00},    {"magenta", 0xff00ff},
    {"maroon", 0x800000}, {"navy", 0x000080},      {"olive", 0x808000},   {"orange", 0xffa500},
    {"purple", 0x800080}, {"red", 0xff0000},       {"silver", 0xc0c0c0},  {"teal", 0x008080},
    {"white", 0xffffff},  {"yellow", 0xffff00},
}};

std::optional<uint32_t> digit(char letter) {
  if (letter >= '0' && letter <= '9') return letter - '0';
  letter |= 0x20;  // makes the letter lower case
  if (letter >= 'a' && letter <= 'f') return letter - 'a' + 10;
  return std::nullopt;
}

Color fromBytes(uint32_t color) {
  auto channel = [&](int shift) { return static_cast<uint8_t>(color >> shift); };
  return toColor({channel(24), channel(16), channel(8), channel(0)});
}

std::optional<Color> fromDigits(std::string_view digits) {
  // In short forms such as #RGB each digit counts twice.
  bool isShort = digits.size() == 3 || digits.size() == 4;
  if (!isShort && digits.size() != 6 && digits.size() != 8) return std::nullopt;
  uint32_t color = 0;
  for (char letter : digits) {
    std::optional<uint32_t> value = digit(letter);
    if (!value) return std::nullopt;
    // Times 17 doubles a digit: 0xf becomes 0xff and 8 becomes 0x88, so #f80 reads as #ff8800.
    color = isShort ? color << 8 | *value * 17 : color << 4 | *value;
  }
  // Of the allowed lengths, 4 and 8 include alpha; 3 and 6 get an opaque 0xff.
  bool hasAlpha = digits.size() % 4 == 0;
  return fromBytes(hasAlpha ? color : color << 8 | 0xff);
}

}  // namespace

std::optional<Color> readColor(std::string_view text) {
  if (text.starts_with('#')) return fromDigits(text.substr(1));
  std::string lower(text);
  for (char& letter : lower) {
    // Setting this bit in other characters could change them, so the range is checked first.
    if (letter >= 'A' && letter <= 'Z') letter |= 0x20;
  }
  for (const auto& [name, color] : names) {
    if (name == lower) return fromBytes(color << 8 | 0xff);
  }
  return std::nullopt;
}

}  // namespace engine
