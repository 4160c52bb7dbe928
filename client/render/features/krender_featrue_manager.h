#pragma once
#include <vector>

#include "engine/graphics/render_texture.h"
#include "engine/scene/component.h"

namespace client::Vorn::Rendering {

// Owns the temporary textures that render features keep over frames, so that all can be released at
// once when another pipeline asset takes over. A released texture reads as none wherever it is
// kept, and its feature then draws a new one.
class KRenderFeatrueManager : public engine::Component {
 public:
  static Ref<KRenderFeatrueManager> Instance();
  // The manager, if there is one. Objects that end use this, since they must not make a manager.
  static Ref<KRenderFeatrueManager> InstanceIfAlive();

  void Add(const Ref<engine::RenderTexture>& texture);
  void Release(const Ref<engine::RenderTexture>& texture);
  void CleanUP();
  // Releases a texture even when the manager is gone already, as it may be when the game ends.
  // Takes none, too.
  static void LetGo(const Ref<engine::RenderTexture>& texture);

  // After a change of the pipeline asset: the colour grading is worked out anew one frame later.
  void ResetRenderSettings();
  BOOST_DESCRIBE_CLASS(KRenderFeatrueManager, (engine::Component), (), (), ())

 protected:
  void wake() override;
  void onDestroy() override;

 private:
  std::vector<Ref<engine::RenderTexture>> textures_;
};

}  // namespace client::Vorn::Rendering
