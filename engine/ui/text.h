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

// A text on the screen.
class TextView : public Graphic {
 public:
  std::string text;
  BOOST_DESCRIBE_CLASS(TextView, (Graphic), (text), (), ())
};

}  // namespace engine
