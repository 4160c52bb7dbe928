#pragma once
#include <vector>

#include "engine/graphics/render_texture.h"
#include "engine/scene/component.h"

namespace client::Vorn::Rendering {

// Owns the temporary textures that render features keep over frames, so that all can be released at
// once when another pipeline asset takes over. A released texture reads as none wherever it is kept:
// its feature then draws a new one.
class KRenderFeatrueManager : public engine::Component {
 public:
  static Ref<KRenderFeatrueManager> Instance();
  static Ref<KRenderFeatrueManager> InstanceIfAlive();  // for teardown

  void Add(const Ref<engine::RenderTexture>& texture);
  void Release(const Ref<engine::RenderTexture>& texture);
  void CleanUP();
  // For teardown, which may come after the manager's own. None is allowed.
  static void LetGo(const Ref<engine::RenderTexture>& texture);

  // The colours are worked out anew one frame later, under the new asset.
  void ResetRenderSettings();
  BOOST_DESCRIBE_CLASS(KRenderFeatrueManager, (engine::Component), (), (), ())

 protected:
  void wake() override;
  void onDestroy() override;

 private:
  std::vector<Ref<engine::RenderTexture>> textures_;
};

}  // namespace client::Vorn::Rendering
