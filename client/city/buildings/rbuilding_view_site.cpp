/*
 * Runs the look of a building site: another shader on matching parts, the height it has reached,
 * and the colour at the rim. ChangeBuildingUpAction stores the wish, ShowSite gets the shader, and
 * from then on each tick shows the progress until ResetBuildingUpState ends it. Model and shader
 * may both come late, so the wish for the shader waits for a model, and sitesEnded_ tells a late
 * shader from a current one.
 */
#include "client/assets/res_manager.h"
#include "client/city/buildings/build_manifest.h"
#include "client/city/buildings/rbuilding_view.h"
#include "engine/graphics/shader.h"

namespace client {

using engine::Renderer;

// Shader of the building site

void RBuildingView::ChangeRenderShader(const std::string& srcShaderName,
                                       const std::string& shaderName,
                                       const Delegate<void()>& finishCb) {
  LUA_METHOD(ChangeRenderShader, srcShaderName, shaderName, finishCb);
  auto again = [=, this] { ChangeRenderShader(srcShaderName, shaderName, finishCb); };
  // ResetDefaultShader erases the waiting wish by this same name, so the two must match.
  if (!HasModel()) return WhenLoaded("shader", {this, again});
  auto arrived = [=, this, before = sitesEnded_](const Ref<engine::Shader>& shader) {
    // If the count was 3 at the request and the site has ended since, it is 4 now; the late shader
    // then changes no part and finishCb isn't called.
    if (before != sitesEnded_) return;
    if (!HasModel()) return WhenLoaded("shader", {this, again});  // another model is on its way
    for (const auto& part : parts_.looks) {
      Ref<Renderer> renderer = part->entityRender();
      Ref<engine::Material> material = renderer ? renderer->sharedMaterial() : none;
      if (!material || !material->shader() || material->shader()->name() != srcShaderName) continue;
      part->ChangeRenderShader(shader, true);
    }
    // Set before the callback, and even if no part had the source shader, so that ticks show the
    // progress and ShowSite doesn't load the shader again.
    shaderReplaced_ = true;
    finishCb();
  };
  ResManager::Instance()->AsynLoadShader(shaderName, {this, arrived});
}

void RBuildingView::ResetDefaultShader() {
  LUA_METHOD(ResetDefaultShader);
  wishes_.erase("shader");
  // Counted before the check below, because a shader may still be loading while none has been
  // replaced yet.
  ++sitesEnded_;
  if (!std::exchange(shaderReplaced_, false)) return;
  for (const auto& part : parts_.looks) part->ChangeRenderShader(none, false);
}

// Progress of the building site

void RBuildingView::ChangeBuildingUpAction(const std::string& srcShaderName,
                                           const std::string& shaderName, float leftTime,
                                           float timeCd, bool bShowBuildingProcess, bool forward) {
  LUA_METHOD(ChangeBuildingUpAction, srcShaderName, shaderName, leftTime, timeCd,
             bShowBuildingProcess, forward);
  site_.Begin(leftTime, timeCd, bShowBuildingProcess);
  look_.site = {srcShaderName, shaderName, forward};
  ShowSite();
}

void RBuildingView::ShowSite() {
  LUA_METHOD(ShowSite);
  if (!look_.site || !HasModel()) return;
  // A new progress on a site that already has its shader needs only its start values.
  if (shaderReplaced_) return BeginProgress();
  auto replaced = [this] {
    BeginProgress();
    ChangeRenderQueue(true);
  };
  ChangeRenderShader(look_.site->srcShader, look_.site->shader, {this, replaced});
}

void RBuildingView::BeginProgress() {
  LUA_METHOD(BeginProgress);
  if (!look_.site) return;
  if (!site_.isRising()) ShowProgress();
  parts_.Set("_VertexMotion", look_.site->forward ? 0.f : 1.f);
}

void RBuildingView::ShowProgress() {
  LUA_METHOD(ShowProgress);
  float height = manifest_ ? manifest_->PrefabSize.y : 0;
  parts_.ForEach([&](Renderer& renderer) { site_.Show(renderer, height); });
}

// The height of a finished site changes, too, while the city grows and with a new model.
void RBuildingView::UpdateBuildingProcess(float deltaTime) {
  LUA_METHOD(UpdateBuildingProcess, deltaTime);
  if (look_.site && shaderReplaced_) ShowProgress();
}

void RBuildingView::ResetBuildingUpState() {
  LUA_METHOD(ResetBuildingUpState);
  site_.End();
  look_.site.reset();
  // The shader has to go before the queue is lowered: ChangeRenderQueue(false) does nothing while
  // shaderReplaced_ is set, and the building would stay raised.
  ResetDefaultShader();
  ChangeRenderQueue(false);
}

// Colour at the rim of the building

void RBuildingView::BeginBuildUpColor(engine::Color color) {
  LUA_METHOD(BeginBuildUpColor, color);
  // Kept during a flash as well, where ShowRim returns early; the colour then shows once the flash
  // is over.
  look_.rim = color;
  ShowRim();
}

void RBuildingView::ResetBuildUpColor() {
  LUA_METHOD(ResetBuildUpColor);
  look_.rim.reset();
  ShowRim();
}

// The flash of a hit hides the colour at the building's rim.
void RBuildingView::ShowRim() {
  LUA_METHOD(ShowRim);
  if (flash_.isOn()) return;
  look_.rim ? parts_.ShowRim(*look_.rim) : parts_.HideRim();
}

}  // namespace client
