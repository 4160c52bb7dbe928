/*
 * Lays out text on a grid of half font sizes and answers what depends on the layout: sizes, the
 * caret, links and the mesh. The font size is settled first, then lines() breaks and cuts the
 * text, and characters() places each character that shows. Drawing, caret and link search all
 * start from those places, so they agree with each other. Measured sizes are kept between calls,
 * with a negative number for those not known yet, and markVertices drops the fitted font size.
 */
#include "engine/ui/text.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/loop.h"
#include "engine/ui/text_flow.h"

namespace engine {

REGISTER_TYPE(TextSettings);
REGISTER_TYPE(Font);
REGISTER_TYPE(TextView);
REGISTER_TYPE(WorldText);

namespace {

// Returns the slot itself, so that install can assign to it. The slot is held by the loop until
// its end.
Ref<TextSettings>& installed() {
  static auto& settings = Loop::untilEnd<Ref<TextSettings>>();
  return settings;
}

// How many halves of the font size fit into a width.
int halves(float width, float fontSize) {
  float count = width / (fontSize / 2);
  // The small addition saves a half that rounding nearly lost: 9.9995 still counts as 10. Huge
  // counts become noLimit before they are turned into an int.
  return count < noLimit ? toInt(std::max(0.0f, count + 0.001f)) : noLimit;
}

struct Extent {
  int width = 0, lines = 0;
};

Extent extentOf(std::string_view text, bool markup, int limit) {
  Extent extent;
  if (text.empty()) return extent;
  flow(text, markup, limit, [&extent](const TextLine& line) {
    extent.width = std::max(extent.width, line.width);
    ++extent.lines;
  });
  return extent;
}

// Where the first so many characters of a text end, in bytes.
size_t endOf(std::string_view text, bool markup, int characters) {
  // Tags go to the empty callback and don't count as characters. A count beyond the text's length
  // stops at its end.
  TextReader reader(text, markup, [](std::string_view) {});
  while (characters > 0 && reader.read()) --characters;
  return reader.end();
}

// Lines may be wider than their room by this much, since the last digits of a sum are inexact.
constexpr float slack = 0.01f;

}  // namespace

Ref<TextSettings> TextSettings::current() { return installed(); }

void TextSettings::install(const Ref<TextSettings>& settings) { installed() = settings; }

const FontGlyph* Font::find(char32_t code) const {
  // Searches the glyphs one by one. The result points into the font's own list, so it must not
  // outlive that.
  auto found = std::ranges::find(glyphs, static_cast<int>(code), &FontGlyph::code);
  return found == glyphs.end() ? nullptr : &*found;
}

Vec2 measureText(std::string_view text, float fontSize, float width, bool markup) {
  if (!(fontSize > 0)) return {};
  Extent extent = extentOf(text, markup, halves(width, fontSize));
  // Widths are counted in halves of the font size: 7 halves at size 20 are 70 wide.
  return {extent.width * fontSize / 2, extent.lines * fontSize * lineHeight};
}

// Settings of a text

void TextView::setText(const std::string& text) { changeText(text_, text); }

void TextView::setFont(const Ref<Font>& font) {
  if (font_ == font) return;
  font_ = font;
  // This material was made for the earlier font, so it must not stay with the new one.
  ownMaterial_ = none;
  markAll();
}

HorizontalAlign TextView::horizontalAlign() const {
  // An Align holds its row times 3 plus its column, while a HorizontalAlign is one bit for each
  // column: 5 is column 2 and gives 1 << 2, which is 4.
  return static_cast<HorizontalAlign>(1 << static_cast<int>(align_) % 3);
}

void TextView::setHorizontalAlign(HorizontalAlign align) {
  int column = align == HorizontalAlign::Right ? 2 : align == HorizontalAlign::Center ? 1 : 0;
  // Dividing and multiplying by 3 keeps the row: 7 set to Right becomes 6 + 2 = 8.
  setAlign(static_cast<Align>(static_cast<int>(align_) / 3 * 3 + column));
}

void TextView::setFontSizeLimits(float min, float max) {
  changeText(minFontSize_, min);
  changeText(maxFontSize_, max);
}

Ref<Material> TextView::material() const {
  // A material of the text's own comes first, then the one set on the graphic, and the font's only
  // when there is neither.
  if (ownMaterial_) return ownMaterial_;
  Ref<Material> given = Graphic::material();
  return given || !font_ ? given : font_->material;
}

Ref<Material> TextView::ownMaterial() {
  if (ownMaterial_) return ownMaterial_;
  // As there is no own material yet, this finds the shared one. From here on material() answers
  // with the new one.
  Ref<Material> shared = material();
  return ownMaterial_ = shared ? New<Material>(shared) : New<Material>();
}

// A text whose rectangle or content changed has to find its font size anew.
void TextView::markVertices() {
  fitted_ = -1;
  Graphic::markVertices();
}

// Sizes of a text

float TextView::preferredWidth() const {
  // Without a limit only the text's own line breaks end a line. The result includes the margins.
  if (oneLine_ < 0) oneLine_ = preferredSize(text_, noLimit, 0).x;
  return oneLine_;
}

float TextView::preferredHeight() const {
  float width = room().width;
  // The height holds only for the width it was measured at, so another width measures again.
  if (height_ >= 0 && heightAt_ == width) return height_;
  heightAt_ = width;
  float size = layoutFontSize();
  // A text that fits on one line needs no second measuring.
  bool oneLine = oneLine_ >= 0 && oneLine_ <= width + margins_.x + margins_.z + slack &&
                 !text_.empty() && text_.find('\n') == std::string::npos &&
                 text_.find('<') == std::string::npos;
  // The shortcut relies on a one-line width that is already known. Texts with a line break or a
  // '<' are measured in full.
  return height_ = oneLine ? size * lineHeight + margins_.y + margins_.w
                           : preferredSize(text_, width, 0).y;
}

Vec2 TextView::preferredSize(const std::string& text, float width, float) const {
  // The width given is that inside the margins, but the size returned includes them.
  Vec2 size = measureText(text, layoutFontSize(), wraps_ ? width + slack : noLimit, markup_);
  return size + Vec2{margins_.x + margins_.z, margins_.y + margins_.w};
}

Rect TextView::room() const {
  Rect rect = place().rect();
  // The margins are left, top, right and bottom, and y grows upwards, so the bottom one moves the
  // origin.
  return {rect.x + margins_.x, rect.y + margins_.w, rect.width - margins_.x - margins_.z,
          rect.height - margins_.y - margins_.w};
}

float TextView::drawnFontSize() const {
  if (!autoSize_) return fontSize_;
  if (fitted_ >= 0) return fitted_;
  Rect inside = room();
  auto fits = [&](int size) {
    // Without wrapping, lines run on freely here, and the comparison below is what holds them to
    // the room.
    int limit = halves(inside.width + slack, static_cast<float>(size));
    Extent extent = extentOf(text_, markup_, wraps_ ? limit : noLimit);
    return extent.width <= limit && extent.lines * size * lineHeight <= inside.height + slack;
  };
  // A larger font size never takes fewer lines, so the largest one that fits is found by halving.
  int low = toInt(std::ceil(minFontSize_)), high = toInt(maxFontSize_);
  // When the limits leave no whole size between them, or even the smallest doesn't fit, the
  // smallest is taken and the text may overflow. Testing at least 1 keeps a size of 0 out of the
  // division in halves.
  if (low > high || !fits(std::max(low, 1))) return fitted_ = minFontSize_;
  while (low < high) {
    // The middle is rounded up, or the loop would never end: between 10 and 11 it would try 10
    // forever whenever that fits.
    int middle = low + (high - low + 1) / 2;
    fits(middle) ? void(low = middle) : void(high = middle - 1);
  }
  return fitted_ = static_cast<float>(low);
}

// Drawing a text

std::vector<TextLine> TextView::lines(const Rect& room, float size) const {
  std::vector<TextLine> lines;
  if (text_.empty() || !(size > 0)) return lines;
  flow(text_, markup_, wraps_ ? halves(room.width + slack, size) : noLimit,
       [&lines](const TextLine& line) { lines.push_back(line); });
  if (overflow_ != TextOverflow::Overflow) {
    // Only lines that fit with their full height count.
    int most = std::max(0, toInt((room.height + slack) / (size * lineHeight)));
    if (wraps_ && inView_ > 0) {  // the first lines give way to the part in view
      const size_t place = endOf(text_, markup_, inView_);
      auto beyond = std::ranges::upper_bound(lines, place, {}, &TextLine::begin);
      const auto shown = beyond - lines.begin();
      if (shown > most) lines.erase(lines.begin(), beyond - most);
    }
    if (lines.size() > static_cast<size_t>(most)) {
      // This has to be looked up before the cut, while the first hidden line is still there.
      // Blanks alone don't count as more text.
      const bool saysMore = text_.find_first_not_of(" \t\r\n", lines[most].begin) != text_.npos;
      lines.resize(most);
      // The width noLimit is a sign to characters() that text goes on below, which may call for an
      // ellipsis.
      if (most > 0 && saysMore) lines.back().width = noLimit;
    }
  }
  return lines;
}

Vec2 TextView::drawnSize() const {
  Vec2 from{0, 0}, to{0, 0};
  bool any = false;
  for (const TextCharacter& character : characters()) {
    const Rect& at = character.place;
    // The first character sets the box rather than widening one at 0, which would wrongly take in
    // the origin. A text without characters has size 0.
    from = any ? Vec2{std::min(from.x, at.x), std::min(from.y, at.y)} : Vec2{at.x, at.y};
    to = any ? Vec2{std::max(to.x, at.right()), std::max(to.y, at.top())}
             : Vec2{at.right(), at.top()};
    any = true;
  }
  return to - from;
}

namespace {

// Follows the tags that say how characters look, from the beginning of the text on.
class TextStyle {
 public:
  explicit TextStyle(const Color32& color) : colors_{color} {}

  void operator()(std::string_view tag) {
    if (tag.starts_with('#')) return open(tag);
    if (tag.starts_with("color=")) return open(unquoted(tag.substr(6)));
    // The first colour is the text's own and is never taken away, so color() has one to return
    // even after surplus closing tags.
    if (tag == "/color" && colors_.size() > 1) colors_.pop_back();
    if (tag.starts_with("link=")) {
      // A link is known by its place in this list, so two links with the same id stay apart.
      ids.emplace_back(unquoted(tag.substr(5)));
      link = static_cast<int>(ids.size()) - 1;
    }
    if (tag == "/link") link = -1;
  }
  const Color32& color() const { return colors_.back(); }

  int link = -1;
  std::vector<std::string> ids;

 private:
  static std::string_view unquoted(std::string_view text) {
    if (text.size() >= 2 && (text.front() == '"' || text.front() == '\'')) {
      return text.substr(1, text.size() - 2);
    }
    return text;
  }
  static int digit(char letter) {
    if (letter >= '0' && letter <= '9') return letter - '0';
    // Makes capital letters small, as the two differ in this bit alone: 'F' is 0x46 and 'f' 0x66.
    letter |= 0x20;
    return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : -1;
  }
  static Color32 named(std::string_view name, Color32 otherwise) {
    static constexpr std::pair<std::string_view, Color32> known[] = {
        {"red", {255, 0, 0, 255}},      {"green", {0, 128, 0, 255}},
        {"blue", {0, 0, 255, 255}},     {"white", {255, 255, 255, 255}},
        {"black", {0, 0, 0, 255}},      {"yellow", {255, 235, 4, 255}},
        {"orange", {255, 128, 0, 255}}, {"purple", {160, 32, 240, 255}}};
    for (const auto& [text, color] : known) {
      if (text == name) return color;
    }
    return otherwise;
  }
  // Begins a colour: "#ff0000", "#ff0000ff" or a name. What is no colour changes nothing.
  void open(std::string_view text) {
    Color32 color = colors_.back();
    // An unknown name pushes the current colour once more, so that its closing tag has something
    // to remove.
    if (!text.starts_with('#')) return colors_.push_back(named(text, color));
    text.remove_prefix(1);
    uint8_t* parts[] = {&color.r, &color.g, &color.b, &color.a};
    // Takes two digits for each part. "#ff8000" sets red to 255, green to 128 and blue to 0, and
    // leaves the alpha of the colour around it.
    for (size_t i = 0; i < 4 && 2 * i + 1 < text.size(); ++i) {
      int high = digit(text[2 * i]), low = digit(text[2 * i + 1]);
      if (high >= 0 && low >= 0) *parts[i] = static_cast<uint8_t>(high * 16 + low);
    }
    colors_.push_back(color);
  }

  std::vector<Color32> colors_;
};

}  // namespace

int TextView::firstInView() const {
  // Only a single cut line scrolls sideways. Wrapped text gives up whole lines instead, in
  // lines().
  if (wraps_ || overflow_ == TextOverflow::Overflow || inView_ <= 0) return 0;
  std::vector<int> widths;
  TextReader reader(text_, markup_, [](std::string_view) {});
  while (static_cast<int>(widths.size()) < inView_ && reader.read()) {
    widths.push_back(textWidth(reader.code()));
  }
  // Goes back from the part in view for as long as characters fit. With room for 10 halves and six
  // characters of 2 halves each before that point, five fit and the first one is hidden.
  int limit = halves(room().width + slack, drawnFontSize()),
      first = static_cast<int>(widths.size());
  while (first > 0 && limit >= widths[first - 1]) limit -= widths[--first];
  return first;
}

std::vector<TextCharacter> TextView::characters() const {
  std::vector<TextCharacter> characters;
  float size = drawnFontSize();
  Rect inside = room();
  std::vector<TextLine> all = lines(inside, size);
  int column = static_cast<int>(align_) % 3;
  float height = size * lineHeight, half = size / 2, top = topOf(all.size(), size);
  bool cuts = overflow_ != TextOverflow::Overflow;
  int limit = cuts ? halves(inside.width + slack, size) : noLimit;

  TextStyle style(toColor32(color()));
  TextReader reader(text_, markup_, [&](std::string_view tag) { style(tag); });
  bool more = reader.read();
  int index = 0;
  // Hidden characters are read, not jumped over, so that the tags among them still take effect and
  // the index still counts them.
  for (const int hidden = firstInView(); index < hidden; ++index) more = reader.read();
  for (const TextLine& line : all) {
    size_t first = characters.size();
    int at = 0;
    bool isFull = false, goesOnBelow = line.width == noLimit;
    auto put = [&](char32_t code) {
      Color32 color = ignoresColorTags_ ? toColor32(this->color()) : style.color();
      const Rect place{at * half, top - height, textWidth(code) * half, height};
      characters.push_back({code, place, color, style.link, index});
      at += textWidth(code);
    };
    for (; more && reader.begin() < line.end; more = reader.read(), ++index) {
      // Characters between two lines aren't shown, but the loop goes on to count them.
      if (reader.begin() < line.begin) continue;
      const bool hasRoom = at + textWidth(reader.code()) <= limit;
      // Once a character had no room, no later one shows.
      isFull = isFull || !(hasRoom || isBlank(reader.code()));
      // A blank without room is left out and doesn't make the line full, so blanks at a line's end
      // bring no ellipsis.
      if (hasRoom && !isFull) put(reader.code());
    }
    if ((isFull || goesOnBelow) && overflow_ == TextOverflow::Ellipsis) {
      // Takes characters back until two halves are free for the ellipsis.
      while (characters.size() > first && at + 2 > limit) {
        at -= textWidth(characters.back().code);
        characters.pop_back();
      }
      put(U'\u2026');
    }
    // The column decides how much of the free width goes to the left: with 40 free, 0, 20 or 40.
    // Only now is the line's final width known, so its characters are moved afterwards.
    float left = inside.x + (inside.width - at * half) * column / 2;
    for (size_t i = first; i < characters.size(); ++i) characters[i].place.x += left;
    top -= height;
  }
  return characters;
}

float TextView::topOf(size_t lines, float size) const {
  const Rect inside = room();
  const int row = static_cast<int>(align_) / 3;
  // The row shares out the free height in the same way: with 60 free, the text begins 0, 30 or 60
  // below the top.
  return inside.top() - (inside.height - static_cast<float>(lines) * size * lineHeight) * row / 2;
}

std::optional<Rect> TextView::caret() const {
  if (caret_ < 0) return {};
  const float size = drawnFontSize(), height = size * lineHeight, thin = size / 12;
  auto at = [&](float x, float y) { return Rect{x - thin / 2, y, thin, height}; };
  const std::vector<TextCharacter> letters = characters();
  // The caret stands before the character with its index or, if that doesn't show, after the one
  // before it.
  const auto next = std::ranges::find(letters, caret_, &TextCharacter::index);
  if (next != letters.end()) return at(next->place.x, next->place.y);
  const auto before = std::ranges::find(letters, caret_ - 1, &TextCharacter::index);
  if (before != letters.end()) return at(before->place.right(), before->place.y);
  // The line has no letter.
  const Rect inside = room();
  const std::vector<TextLine> all = lines(inside, size);
  const auto beyond =
      std::ranges::upper_bound(all, endOf(text_, markup_, caret_), {}, &TextLine::begin);
  // Counts the lines down to the caret's. At least 1 gives an empty text a caret on its first
  // line.
  const auto lower = static_cast<float>(std::max<ptrdiff_t>(beyond - all.begin(), 1));
  return at(inside.x + inside.width * static_cast<float>(static_cast<int>(align_) % 3) / 2,
            topOf(std::max<size_t>(all.size(), 1), size) - lower * height);
}

int TextView::caretAt(const Vec2& point) const {
  const float size = drawnFontSize(), height = size * lineHeight;
  const std::vector<TextLine> all = lines(room(), size);
  if (all.empty()) return 0;
  const float top = topOf(all.size(), size);
  // Points above or below the text count for the first or the last line.
  const int row = std::clamp(toInt((top - point.y) / height), 0, static_cast<int>(all.size()) - 1);
  int caret = 0;
  TextReader reader(text_, markup_, [](std::string_view) {});
  while (reader.read() && reader.begin() < all[row].begin) ++caret;
  // The caret can't land among characters that are hidden on the left.
  caret = std::max(caret, firstInView());
  for (const TextCharacter& letter : characters()) {
    const Vec2 middle = letter.place.center();
    const bool isInRow = toInt((top - middle.y) / height) == row;
    // A point past a letter's middle puts the caret behind it: for a letter from 10 to 20, 14
    // stays before it and 16 goes after. Letters come in reading order, so the last match counts.
    if (isInRow && middle.x <= point.x) caret = letter.index + 1;
  }
  return caret;
}

void TextView::buildMesh(VertexHelper& mesh) {
  Color32 base = toColor32(color());
  if (auto line = caret()) {
    mesh.addQuad({line->x, line->y}, {line->right(), line->top()}, base, {0, 0}, {1, 1});
  }
  auto tinted = [](const Color32& color, const Color& by) {
    return toColor32(toColor(color) * by);
  };
  for (const TextCharacter& character : characters()) {
    if (isBlank(character.code)) continue;
    const Rect& at = character.place;
    mesh.addQuad({at.x, at.y}, {at.right(), at.top()}, character.color, {0, 0}, {1, 1});
    if (!hasGradient_) continue;
    // The four corners just added, which take the gradient from the bottom left by way of the top
    // to the bottom right.
    auto corners = mesh.vertices().end() - 4;
    const Color32& color = ignoresColorTags_ ? base : character.color;
    corners[0].color = tinted(color, gradient_.bottomLeft);
    corners[1].color = tinted(color, gradient_.topLeft);
    corners[2].color = tinted(color, gradient_.topRight);
    corners[3].color = tinted(color, gradient_.bottomRight);
  }
}

// Links in a text

std::vector<TextLink> TextView::links() const {
  std::vector<TextLink> links;
  TextStyle style(Color32{});
  auto note = [&](std::string_view tag) {
    style(tag);
    // A new id means that a link has just begun. Its entry is added even before any text, so that
    // style.link is a valid index below.
    if (style.ids.size() > links.size()) links.push_back({style.ids.back(), ""});
  };
  TextReader reader(text_, markup_, note);
  while (reader.read()) {
    if (style.link < 0) continue;
    // Takes the bytes of the character alone, so tags inside a link stay out of its text.
    links[style.link].text.append(text_, reader.begin(), reader.end() - reader.begin());
  }
  return links;
}

int TextView::linkAt(const Vec2& point, const Ref<Camera>& camera) const {
  std::optional<Vec2> local = screenToLocal(transform(), point, camera);
  if (!local) return -1;
  for (const TextCharacter& character : characters()) {
    // This index fits the list from links(), since both number the links in the order of their
    // tags.
    if (character.link >= 0 && character.place.contains(*local)) return character.link;
  }
  return -1;
}

}  // namespace engine
