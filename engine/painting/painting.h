#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/graphics/picture.h"

namespace engine {

class RenderTexture;
class Sheet;

// Pictures of what the player sees, for people and for tests. Whoever asks for none pays nothing.
class Painting {
 public:
  // Hands over the next picture as soon as it is drawn: within the frame, that of this frame.
  static void next(std::function<void(const Picture&)> then);
  // Writes it into a PNG file.
  static void save(const std::string& file);
  // From now on what the game draws into textures is painted, too: pictures show those that were drawn since then.
  // `next` and `save` begin by themselves.
  static void begin();
  static bool isOn();

  // For the pipeline, which paints as it draws: what to paint on, or none when nobody wants to see it. Without a
  // texture it is the screen.
  static std::shared_ptr<Sheet> sheetOf(const Ref<RenderTexture>& texture);
  // What was painted into a texture, if anything.
  static std::shared_ptr<const Sheet> drawnInto(const Ref<RenderTexture>& texture);
  static void beginFrame();
  static void endFrame();
};

}  // namespace engine
