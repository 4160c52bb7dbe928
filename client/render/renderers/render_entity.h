#pragma once
#include <string>

#include "client/render/renderers/telm_quality_feature.h"
#include "engine/graphics/renderer.h"

namespace client {

// Changes how one renderer of a model looks for a while. Each change works on a material of the
// renderer's own; once none is left, the shared one comes back.
class RenderEntity : public Object {
 public:
  RenderEntity(const Ref<engine::Renderer>& entityRender, int addRenderNum);

  Ref<engine::Renderer> entityRender() const;
  bool IsTelmQualityFeature() const;  // it has a look for each quality level
  void ForceUpdateTelmQualityFeature();

  // Draws it later, by the number given at the start, and without shadows on it.
  void ChangeRenderQueue(bool addFlag);
  void ChangeRenderShader(const Ref<engine::Shader>& shader, bool changeNewShader);
  void EnableKeyWord(const std::string& keyWord, bool active);
  void ResetShareMat();  // when no change is left

  // Whether its shadow is drawn in every frame or kept.
  void ChangeRenderShadowPass(bool bDynamic);
  void CheckTransparentMat();  // lets it be half transparent from now on
  BOOST_DESCRIBE_CLASS(RenderEntity, (Object), (), (), ())

 private:
  Weak<engine::Renderer> entityRender_;
  Weak<TelmQualityFeature> telmQualityFeature_;
  int addRenderNum_;
  Ref<engine::Material> shareMat_, transparentMat_;
  Ref<engine::Shader> defaultShader_;  // while another one is on

  bool upRenderQueue_ = false, changeShader_ = false, activeKeyWord_ = false;
};

}  // namespace client
