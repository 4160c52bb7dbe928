#pragma once
#include "engine/assets/asset.h"
#include "engine/ui/ui.h"

namespace engine {

// How all text is drawn. The game installs one, and may take it away again.
class TextSettings final : public Asset {
 public:
  static Ref<TextSettings> current();
  static void install(const Ref<TextSettings>& settings);
  BOOST_DESCRIBE_CLASS(TextSettings, (Asset), (), (), ())
};

enum class TextAlign {
  TopLeft,
  Top,
  TopRight,
  Left,
  Center,
  Right,
  BottomLeft,
  Bottom,
  BottomRight
};
BOOST_DESCRIBE_ENUM(TextAlign, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom,
                    BottomRight)

// A text in the world, flat on its object's rectangle. The mesh renderer beside it draws it.
class WorldText final : public Component {
 public:
  std::string text;
  float fontSize = 36;
  TextAlign align = TextAlign::TopLeft;
  BOOST_DESCRIBE_CLASS(WorldText, (Component), (text, fontSize, align), (), ())
};

// A text on the screen.
class TextView : public Graphic {
 public:
  std::string text;
  BOOST_DESCRIBE_CLASS(TextView, (Graphic), (text), (), ())
};

}  // namespace engine
