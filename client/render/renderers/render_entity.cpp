/*
 * Applies temporary changes of queue, shader, keyword and shadows to one renderer. The constructor
 * remembers the shared material first; changes of queue, shader and keyword then go to the
 * renderer's own material, and each sets a flag. ResetShareMat runs after each of these changes
 * and puts the shared material back only once all three flags are off. The shadow flags are
 * handled apart, by Shadows, and a quality feature on the same object may write them too.
 */
#include "client/render/renderers/render_entity.h"

#include "client/scene/camera_manager.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::Material;

RenderEntity::RenderEntity(const Ref<engine::Renderer>& entityRender, int addRenderNum)
    : entityRender_(entityRender), addRenderNum_(addRenderNum) {
  LUA_CONSTRUCTOR(RenderEntity, entityRender, addRenderNum);
  if (!entityRender) return;
  shareMat_ = entityRender->sharedMaterial();
  telmQualityFeature_ = entityRender->object()->get<TelmQualityFeature>();
}

Ref<engine::Renderer> RenderEntity::entityRender() const { LUA_GET(entityRender, entityRender_); }

bool RenderEntity::IsTelmQualityFeature() const {
  LUA_METHOD(IsTelmQualityFeature);
  return static_cast<bool>(telmQualityFeature_);
}

void RenderEntity::ForceUpdateTelmQualityFeature() {
  LUA_METHOD(ForceUpdateTelmQualityFeature);
  if (telmQualityFeature_) telmQualityFeature_->ForeUpdateCurQuality();
}

// The old state is stored only on the first of several hides, so a repeated hide cannot overwrite
// it with false. With has true, Take(true) twice leaves had_ true and has false; Take(false) then
// makes has true again, and a further Take(false) changes nothing.
void RenderEntity::Shadows::Take(bool away, bool& has) {
  if (away && !isAway_) had_ = has;
  has = !away && (has || (isAway_ && had_));
  isAway_ = away;
}

void RenderEntity::ChangeRenderQueue(bool addFlag) {
  LUA_METHOD(ChangeRenderQueue, addFlag);
  Ref<Material> own = entityRender_ ? entityRender_->material() : none;
  if (!own) return;
  // The shift is relative, so calls with true and false must alternate: with addRenderNum_ 10, a
  // queue of 2000 goes to 2010 and back.
  own->setQueue(own->queue() + (addFlag ? addRenderNum_ : -addRenderNum_));
  received_.Take(addFlag, entityRender_->receivesShadows);
  upRenderQueue_ = addFlag;
  ResetShareMat();
}

void RenderEntity::ChangeRenderShader(const Ref<engine::Shader>& shader, bool changeNewShader) {
  LUA_METHOD(ChangeRenderShader, shader, changeNewShader);
  Ref<Material> own = entityRender_ ? entityRender_->material() : none;
  if (!own || (changeNewShader && !shader)) return;
  int queue = own->queue();
  // Stored only while no other shader is on; otherwise a second replacement would become the
  // shader to go back to.
  if (changeNewShader && !changeShader_) defaultShader_ = own->shader();
  Ref<engine::Shader> next = changeNewShader ? shader : defaultShader_;
  if (next) own->setShader(next);
  // Written back after the shader, so a shift made by ChangeRenderQueue outlasts the change.
  own->setQueue(queue);
  changeShader_ = changeNewShader;
  ResetShareMat();
}

void RenderEntity::EnableKeyWord(const std::string& keyWord, bool active) {
  LUA_METHOD(EnableKeyWord, keyWord, active);
  Ref<Material> own = entityRender_ ? entityRender_->material() : none;
  if (!own) return;
  own->setKeyword(keyWord, active);
  activeKeyWord_ = active;
  ResetShareMat();
}

void RenderEntity::ResetShareMat() {
  LUA_METHOD(ResetShareMat);
  if (upRenderQueue_ || changeShader_ || activeKeyWord_) return;
  if (entityRender_ && shareMat_) entityRender_->setSharedMaterial(shareMat_);
}

void RenderEntity::ChangeRenderShadowPass(bool bDynamic) {
  LUA_METHOD(ChangeRenderShadowPass, bDynamic);
  if (!entityRender_) return;
  Ref<CameraManager> cameras = CameraManager::Instance();
  if (bDynamic) {
    cameras->ChangeDynamicShadowPass(entityRender_);
  } else {
    cameras->ChangeStaticShadowPass(entityRender_);
    ForceUpdateTelmQualityFeature();
  }
}

void RenderEntity::HideShadow(bool hides) {
  LUA_METHOD(HideShadow, hides);
  if (!entityRender_) return;
  cast_.Take(hides, entityRender_->castsShadows);
  if (!hides) ForceUpdateTelmQualityFeature();  // the quality may not let it cast any
}

void RenderEntity::CheckTransparentMat() {
  LUA_METHOD(CheckTransparentMat);
  if (transparentMat_ || !entityRender_ || !shareMat_) return;
  constexpr int transparent = 3000, sourceAlpha = 5, oneMinusSourceAlpha = 10;
  transparentMat_ = New<Material>(shareMat_);
  transparentMat_->setQueue(transparent);
  transparentMat_->set("_SrcBlend", sourceAlpha);
  transparentMat_->set("_DstBlend", oneMinusSourceAlpha);
  entityRender_->setSharedMaterial(transparentMat_);
}

}  // namespace client
