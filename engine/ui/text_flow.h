#pragma once
#include <cstdint>
#include <limits>
#include <string_view>

namespace engine {

// A line of a text that was broken into lines. Widths count in halves of the font size: a character
// takes one, from U+1100 on two.
struct TextLine {
  size_t begin = 0, end = 0;  // the line's first byte in the text, and the one after its last
  int width = 0;
};

inline constexpr int noLimit = 1 << 30;
inline constexpr float lineHeight = 1.2f;  // height of a line, as a factor of the font size

inline int textWidth(char32_t code) { return code >= 0x1100 ? 2 : 1; }
inline bool isBlank(char32_t code) { return code == ' ' || code == '\t'; }

// Reads a text character by character. Markup is left out: its tags go to `onTag`.
template <class OnTag>
class TextReader {
 public:
  TextReader(std::string_view text, bool markup, OnTag onTag, size_t begin = 0)
      : text_(text), markup_(markup), onTag_(onTag), next_(begin) {}

  // Reads the next character. False at the end of the text.
  bool read() {
    while (next_ < text_.size()) {
      begin_ = next_;
      auto byte = static_cast<uint8_t>(text_[next_]);
      if (byte == '<' && markup_) {
        if (size_t length = tagLength()) {
          std::string_view tag = text_.substr(next_ + 1, length - 2);
          next_ += length;
          if (tag == "br") return code_ = '\n', true;
          onTag_(tag);
          continue;
        }
      }
      if (byte < 0x80) {
        code_ = byte;
        ++next_;
      } else {
        decode(byte);
      }
      return true;
    }
    begin_ = next_;
    return false;
  }
  char32_t code() const { return code_; }
  size_t begin() const { return begin_; }  // the byte at which this character begins
  size_t end() const { return next_; }

 private:
  // The length of the tag that begins here, or 0. Tags are such as "<b>", "</b>" and "<#ff0000>";
  // anything else is text.
  size_t tagLength() const {
    size_t first = next_ + 1;
    if (first < text_.size() && text_[first] == '/') ++first;
    if (first >= text_.size()) return 0;
    char letter = text_[first];
    bool opens =
        (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') || letter == '#';
    size_t end = opens ? text_.find_first_of("<>\n", first) : std::string_view::npos;
    return end != std::string_view::npos && text_[end] == '>' ? end + 1 - next_ : 0;
  }
  void decode(uint8_t first) {
    int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
    code_ = more == 3 ? first & 0x07 : more == 2 ? first & 0x0F : more == 1 ? first & 0x1F : first;
    ++next_;
    for (; more > 0 && next_ < text_.size() && (text_[next_] & 0xC0) == 0x80; --more) {
      code_ = code_ << 6 | (text_[next_++] & 0x3F);
    }
  }

  std::string_view text_;
  bool markup_;
  OnTag onTag_;
  size_t next_, begin_ = 0;
  char32_t code_ = 0;
};

// Breaks a text into lines and calls onLine for each. Lines break at blanks and beside wide
// characters, an overlong word anywhere. Blanks at a break take no room.
template <class OnLine>
void flow(std::string_view text, bool markup, int limit, OnLine onLine) {
  TextReader reader(text, markup, [](std::string_view) {});
  TextLine line;
  struct {
    size_t end, next;
    int width, used;
  } brk{};  // the latest place where the line may end, and where the next one would begin
  bool mayBreak = false, afterBlank = false, afterWide = false;
  auto finish = [&](size_t end, int width, size_t next, int used) {
    onLine(TextLine{line.begin, end, width});
    line.begin = next;
    line.width -= used;
    mayBreak = false;
  };
  while (reader.read()) {
    char32_t code = reader.code();
    if (code == '\n') {
      finish(reader.begin(), line.width, reader.end(), line.width);
      afterBlank = afterWide = false;
      continue;
    }
    if (isBlank(code)) {
      if (!afterBlank) {
        brk.end = reader.begin();
        brk.width = line.width;
      }
      ++line.width;
      brk.next = reader.end();
      brk.used = line.width;
      mayBreak = brk.width > 0;
      afterBlank = true;
      afterWide = false;
      continue;
    }
    int width = textWidth(code);
    bool wide = width > 1;
    if ((wide || afterWide) && line.width > 0 && !afterBlank) {
      brk = {reader.begin(), reader.begin(), line.width, line.width};
      mayBreak = true;
    }
    if (line.width + width > limit && mayBreak) finish(brk.end, brk.width, brk.next, brk.used);
    if (line.width + width > limit && line.width > 0) {
      finish(reader.begin(), line.width, reader.begin(), line.width);
    }
    line.width += width;
    afterBlank = false;
    afterWide = wide;
  }
  onLine(TextLine{line.begin, text.size(), line.width});
}

}  // namespace engine
