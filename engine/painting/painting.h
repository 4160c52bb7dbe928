#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/graphics/picture.h"

namespace engine {

class RenderTexture;
class Sheet;

// Makes pictures of what the player sees, for people and for tests. When nobody asks for one, this
// costs nothing.
class Painting {
 public:
  // Hands over the next picture as soon as it is drawn. When asked within a frame, that is the
  // picture of this frame.
  static void next(std::function<void(const Picture&)> then);
  // Writes the next picture into a PNG file.
  static void save(const std::string& file);
  // From now on, paints also what the game draws into textures: pictures can only show textures
  // that were drawn since then. `next` and `save` begin this by themselves.
  static void begin();
  static bool isOn();

  // For the pipeline: the sheet on which to paint what is drawn into a texture, or onto the screen
  // when there is no texture. None when nobody wants to see it.
  static std::shared_ptr<Sheet> sheetOf(const Ref<RenderTexture>& texture);
  // What was painted into a texture, or none.
  static std::shared_ptr<const Sheet> drawnInto(const Ref<RenderTexture>& texture);
  static void beginFrame();
  static void endFrame();
};

}  // namespace engine
