#pragma once
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/ui/ui.h"

namespace engine {

// Settings for how all text is drawn. The game installs them, and may take them away again.
class TextSettings final : public Asset {
 public:
  static Ref<TextSettings> current();
  static void install(const Ref<TextSettings>& settings);
  BOOST_DESCRIBE_CLASS(TextSettings, (Asset), (), (), ())
};

using TextAlign = Align;
// Where text stands in its line. The numbers are those of stored texts.
enum class HorizontalAlign { Left = 1, Center = 2, Right = 4 };
BOOST_DESCRIBE_ENUM(HorizontalAlign, Left, Center, Right)

// One character of a font whose characters are pictures.
struct FontGlyph {
  int code = 0;
  Rect uv;            // the picture's place in the font's texture
  Vec2 size, offset;  // measures of the picture in pixels of the font's own size
  float advance = 0;
};
BOOST_DESCRIBE_STRUCT(FontGlyph, (), (code, uv, size, offset, advance))

class Font final : public Asset {
 public:
  const FontGlyph* find(char32_t code) const;

  Ref<Material> material;
  Ref<Texture> texture;
  float size = 32;                // font size at which the pictures aren't scaled
  std::vector<FontGlyph> glyphs;  // pictures of the characters, which only picture fonts have
  static constexpr Limit limits[] = {{"size", aboveZero}};
  BOOST_DESCRIBE_CLASS(Font, (Asset), (material, texture, size, glyphs), (), ())
};

// The room that a text takes. All fonts have one measure: a character is half as wide as the font
// size, or as wide as that from U+1100 on, and a line 1.2 times as high. Without a width, lines end
// only where the text says so.
Vec2 measureText(std::string_view text, float fontSize,
                 float width = std::numeric_limits<float>::infinity(), bool markup = true);

// A text in the world, flat on its object's rectangle. The mesh renderer beside it draws it.
class WorldText final : public Component {
 public:
  Vec2 size() const { return measureText(text, fontSize); }

  std::string text;
  float fontSize = 36;
  TextAlign align = TextAlign::TopLeft;
  static constexpr Limit limits[] = {{"fontSize", aboveZero}};
  BOOST_DESCRIBE_CLASS(WorldText, (Component), (text, fontSize, align), (), ())
};

// Colours for the corners of each character of a text.
struct TextGradient {
  Color topLeft = Color::white, topRight = Color::white;
  Color bottomLeft = Color::white, bottomRight = Color::white;

  bool operator==(const TextGradient&) const = default;
};
BOOST_DESCRIBE_STRUCT(TextGradient, (), (topLeft, topRight, bottomLeft, bottomRight))

// A character of a text as it is drawn, with its place.
struct TextCharacter {
  char32_t code = 0;
  Rect place;
  Color32 color;
  int link = -1;
  int index = 0;  // which character of the text it is, without the markup
};

// A link in a text, written as <link="id">the text</link>.
struct TextLink {
  std::string id, text;
};

// What happens to text that has no room.
enum class TextOverflow { Overflow, Ellipsis, Masking, Truncate };
BOOST_DESCRIBE_ENUM(TextOverflow, Overflow, Ellipsis, Masking, Truncate)

struct TextLine;

// A text on the screen. Its mesh is built only when somebody reads it.
class TextView : public Graphic, public LayoutElement {
 public:
  TextView() { buildsWhenRead_ = true; }

  virtual std::string text() const { return text_; }
  virtual void setText(const std::string& text);
  Ref<Font> font() const { return font_; }
  void setFont(const Ref<Font>& font);
  float fontSize() const { return fontSize_; }
  void setFontSize(float size) { changeText(fontSize_, size); }
  Align align() const { return align_; }
  void setAlign(Align align) { changeText(align_, align); }
  HorizontalAlign horizontalAlign() const;
  void setHorizontalAlign(HorizontalAlign align);
  bool wraps() const { return wraps_; }
  void setWraps(bool wraps) { changeText(wraps_, wraps); }
  TextOverflow overflow() const { return overflow_; }
  void setOverflow(TextOverflow overflow) { changeText(overflow_, overflow); }
  // The free room around the text: left, top, right, bottom.
  Vec4 margins() const { return margins_; }
  void setMargins(const Vec4& margins) { changeText(margins_, margins); }
  bool markup() const { return markup_; }
  void setMarkup(bool markup) { changeText(markup_, markup); }

  // Which part of a text shows that is cut and doesn't wrap: its beginning, or the part that ends
  // with this character, if that lies beyond.
  int inView() const { return inView_; }
  void setInView(int character) { changeText(inView_, character); }
  int firstInView() const;  // index of the first character that shows

  // An upright line before this character, where the player writes; below 0 there is none.
  void setCaret(int character) { changeText(caret_, character); }
  std::optional<Rect> caret() const;
  // The character before which a finger at this point of the text's own space puts the line.
  int caretAt(const Vec2& point) const;

  // Whether the text chooses the largest whole font size between the limits at which it fits.
  bool autoSize() const { return autoSize_; }
  void setAutoSize(bool on) { changeText(autoSize_, on); }
  float minFontSize() const { return minFontSize_; }
  float maxFontSize() const { return maxFontSize_; }
  void setFontSizeLimits(float min, float max);
  float drawnFontSize() const;

  bool hasGradient() const { return hasGradient_; }
  void setHasGradient(bool on) { changeText(hasGradient_, on); }
  const TextGradient& gradient() const { return gradient_; }
  void setGradient(const TextGradient& gradient) { changeText(gradient_, gradient); }
  // Whether colour tags in the text are ignored.
  bool ignoresColorTags() const { return ignoresColorTags_; }
  void setIgnoresColorTags(bool on) { changeText(ignoresColorTags_, on); }

  // A copy of the text's material that belongs to it alone, made at the first call.
  Ref<Material> ownMaterial();
  Ref<Material> material() const override;
  Ref<Texture> mainTexture() const override { return font_ ? font_->texture : none; }

  // The width of the text on one line.
  float preferredWidth() const override;
  // The height of the text when it is as wide as its rectangle.
  float preferredHeight() const override;
  Vec2 preferredSize(const std::string& text, float width, float height) const;
  // The size of all characters that are drawn.
  Vec2 drawnSize() const;
  std::vector<TextCharacter> characters() const;

  std::vector<TextLink> links() const;
  // The index of the link under a point of the screen, or -1.
  int linkAt(const Vec2& point, const Ref<Camera>& camera = none) const;

  void markVertices() override;
  static constexpr Limit limits[] = {
      {"fontSize_", aboveZero}, {"minFontSize_", 0}, {"maxFontSize_", aboveZero}};
  BOOST_DESCRIBE_CLASS(TextView, (Graphic), (), (),
                       (text_, font_, fontSize_, align_, wraps_, overflow_, margins_, markup_,
                        autoSize_, minFontSize_, maxFontSize_, hasGradient_, gradient_,
                        ignoresColorTags_))

 protected:
  void buildMesh(VertexHelper& mesh) override;
  // The text without a copy.
  const std::string& ownText() const { return text_; }

 private:
  template <class T>
  void changeText(T& field, const std::type_identity_t<T>& value) {
    if (field == value) return;
    field = value;
    forgetSizes();
    markLayout();
    markVertices();
  }
  void forgetSizes() { oneLine_ = height_ = -1; }
  float layoutFontSize() const { return autoSize_ ? maxFontSize_ : fontSize_; }
  Rect room() const;  // the text's rectangle without the margins
  std::vector<TextLine> lines(const Rect& room, float size) const;
  float topOf(size_t lines, float size) const;  // the upper edge of so many lines

  std::string text_;
  Ref<Font> font_;
  float fontSize_ = 36;
  Align align_ = Align::TopLeft;
  bool wraps_ = true;
  TextOverflow overflow_ = TextOverflow::Overflow;
  Vec4 margins_;
  int inView_ = 0, caret_ = -1;
  bool markup_ = true;
  bool autoSize_ = false;
  float minFontSize_ = 18, maxFontSize_ = 72;
  bool hasGradient_ = false;
  TextGradient gradient_;
  bool ignoresColorTags_ = false;
  Ref<Material> ownMaterial_;
  // Sizes of the text, measured when somebody asks; below 0 until then.
  mutable float oneLine_ = -1, height_ = -1, heightAt_ = 0;
  mutable float fitted_ = -1;
};

// A plain text in a picture font, such as the numbers of a fight. Without a font it draws nothing.
class PictureText : public Graphic, public LayoutElement {
 public:
  std::string text() const { return text_; }
  void setText(const std::string& text) { change(text_, text); }
  Ref<Font> font() const { return font_; }
  void setFont(const Ref<Font>& font) { change(font_, font); }
  float fontSize() const { return fontSize_; }
  void setFontSize(float size) { change(fontSize_, size); }
  Align align() const { return align_; }
  void setAlign(Align align) { change(align_, align); }
  // Space between lines; 1 is the usual height of a line.
  float lineSpacing() const { return lineSpacing_; }
  void setLineSpacing(float spacing) { change(lineSpacing_, spacing); }

  Ref<Texture> mainTexture() const override { return font_ ? font_->texture : none; }
  float preferredWidth() const override { return extent().x; }
  float preferredHeight() const override { return extent().y; }
  static constexpr Limit limits[] = {{"fontSize_", aboveZero}};
  BOOST_DESCRIBE_CLASS(PictureText, (Graphic), (), (),
                       (text_, font_, fontSize_, align_, lineSpacing_))

 protected:
  void buildMesh(VertexHelper& mesh) override { addCharacters(mesh, 0); }
  // Draws the characters with this much more room before each of them. When the text is moved to
  // whole pixels, it gets no more room.
  void addCharacters(VertexHelper& mesh, float gap) const;

 private:
  // How far the text has to be moved, so that its corner on the side of its alignment lies
  // between pixels.
  Vec2 roundingOffset() const;
  Vec2 extent() const;
  // Each line of the text with its width.
  std::vector<std::pair<std::string_view, float>> lines() const;
  float advance(char32_t code) const;

  std::string text_;
  Ref<Font> font_;
  float fontSize_ = 32;
  Align align_ = Align::TopLeft;
  float lineSpacing_ = 1;
};

}  // namespace engine
