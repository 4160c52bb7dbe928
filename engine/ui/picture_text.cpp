/*
 * Measures text and draws it as one quad for each character, with pictures from a font. Lines are
 * split and measured anew on each call, and both extent() and addCharacters() build on that
 * result. All widths come from advance(), so measuring and drawing agree.
 */
#include <algorithm>

#include "engine/ui/text.h"
#include "engine/ui/text_flow.h"

namespace engine {

REGISTER_TYPE(PictureText);

// Glyph measures are for the font's own size and are scaled to the wanted one. A character that
// the font lacks gets an estimated width, so that text can be measured even without a font.
float PictureText::advance(char32_t code) const {
  const FontGlyph* glyph = font_ ? font_->find(code) : nullptr;
  return glyph ? glyph->advance * divide(fontSize_, font_->size, 1)
               : textWidth(code) * fontSize_ / 2;
}

// The returned views point into text_, so they hold only until the text changes.
std::vector<std::pair<std::string_view, float>> PictureText::lines() const {
  std::vector<std::pair<std::string_view, float>> lines;
  if (text_.empty()) return lines;
  flow(text_, false, noLimit, [&](const TextLine& line) {
    std::string_view text = std::string_view(text_).substr(line.begin, line.end - line.begin);
    float width = 0;
    TextReader reader(text, false, [](std::string_view) {});
    while (reader.read()) width += advance(reader.code());
    lines.emplace_back(text, width);
  });
  return lines;
}

Vec2 PictureText::extent() const {
  Vec2 extent;
  for (const auto& [line, width] : lines()) {
    extent.x = std::max(extent.x, width);
    extent.y += fontSize_ * lineHeight;
  }
  return extent;
}

void PictureText::addCharacters(VertexHelper& mesh, float gap) const {
  if (!font_) return;
  const Vec2 offset = roundingOffset();
  if (offset != Vec2()) gap = 0;
  Rect inside = pixelRect();
  auto all = lines();
  // Column and row are 0, 1 or 2, and half of that is the part of the spare room that goes before
  // the text. A line of 80 in a width of 200 starts at 60 when centered.
  int column = static_cast<int>(align_) % 3, row = static_cast<int>(align_) / 3;
  float height = fontSize_ * lineHeight;
  float top = inside.top() - (inside.height - all.size() * height) * row / 2;
  float scale = divide(fontSize_, font_->size, 1);
  Color32 tone = toColor32(color());
  for (const auto& [line, width] : all) {
    float at = inside.x + (inside.width - width) * column / 2;
    float gaps = 0;
    TextReader reader(line, false, [](std::string_view) {});
    while (reader.read()) {
      const FontGlyph* glyph = font_->find(reader.code());
      Vec2 size{advance(reader.code()), height};
      // A character without a picture is blank.
      if (!font_->glyphs.empty()) size = glyph ? glyph->size * scale : Vec2();
      // The gap adds up along the line: with a gap of 2 the third character is shifted by 6.
      Vec2 from = Vec2{at + (gaps += gap), top - height} + offset;
      if (glyph) from += glyph->offset * scale;
      Rect uv = glyph ? glyph->uv : Rect{0, 0, 1, 1};
      mesh.addQuad(from, from + size, tone, {uv.x, uv.y}, {uv.right(), uv.top()});
      at += advance(reader.code());
    }
    top -= height * lineSpacing_;
  }
}

Vec2 PictureText::roundingOffset() const {
  Rect rect = place().rect();
  int column = static_cast<int>(align_) % 3, row = static_cast<int>(align_) / 3;
  // Centered text has no corner of its own and takes the left or upper edge.
  Vec2 corner{column == 2 ? rect.right() : rect.x, row == 2 ? rect.y : rect.top()};
  return pixelPoint(corner) - corner;
}

}  // namespace engine
