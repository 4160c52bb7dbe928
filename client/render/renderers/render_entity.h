#pragma once
#include <string>

#include "client/render/renderers/telm_quality_feature.h"
#include "engine/graphics/renderer.h"

namespace client {

// Changes how one renderer of a model looks for a while. The changes are made to a material of the
// renderer's own; when none is left, the shared material comes back.
class RenderEntity : public Object {
 public:
  RenderEntity(const Ref<engine::Renderer>& entityRender, int addRenderNum);

  Ref<engine::Renderer> entityRender() const;
  bool IsTelmQualityFeature() const;  // the renderer looks different at each quality level
  void ForceUpdateTelmQualityFeature();

  // Draws the renderer later, by the number given at the start, and without shadows on it.
  void ChangeRenderQueue(bool addFlag);
  void ChangeRenderShader(const Ref<engine::Shader>& shader, bool changeNewShader);
  void EnableKeyWord(const std::string& keyWord, bool active);
  void ResetShareMat();  // gives the shared material back when no change is left

  // Whether the renderer's shadow is drawn in every frame, or once and kept.
  void ChangeRenderShadowPass(bool bDynamic);
  void HideShadow(bool hides);  // takes the renderer's shadow away, or gives back what it had
  void CheckTransparentMat();   // gives the renderer a material that can be half transparent
  BOOST_DESCRIBE_CLASS(RenderEntity, (Object), (), (), ())

 private:
  // Takes shadows away for a while. Those come back that the renderer had then, or that a better
  // quality has brought meanwhile.
  class Shadows {
   public:
    void Take(bool away, bool& has);

   private:
    bool isAway_ = false, had_ = false;
  };

  Weak<engine::Renderer> entityRender_;
  Weak<TelmQualityFeature> telmQualityFeature_;
  int addRenderNum_;
  Shadows cast_, received_;
  Ref<engine::Material> shareMat_, transparentMat_;
  Ref<engine::Shader> defaultShader_;  // the shader to go back to, while another one is on

  bool upRenderQueue_ = false, changeShader_ = false, activeKeyWord_ = false;
};

}  // namespace client
