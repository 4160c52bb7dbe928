#include "client/assets/res_manager.h"
#include "client/city/buildings/build_manifest.h"
#include "client/city/buildings/rbuilding_view.h"
#include "engine/graphics/shader.h"

namespace client {

using engine::Renderer;
using engine::ShaderValues;

namespace {

const engine::ShaderName modelHeight = "_ModelHeight", progress = "_Progress",
                         vertexMotion = "_VertexMotion", rim = "_Fresnel",
                         rimColor = "_FresnelColor", rimPower = "_FresnelPower";

}  // namespace

// The shader

void RBuildingView::ChangeRenderShader(const std::string& srcShaderName,
                                       const std::string& shaderName,
                                       const Delegate<void()>& finishCb) {
  LUA_METHOD(ChangeRenderShader, srcShaderName, shaderName, finishCb);
  auto again = [=, this] { ChangeRenderShader(srcShaderName, shaderName, finishCb); };
  if (!model_) return WhenLoaded("shader", {this, again});
  auto arrived = [=, this, before = sitesEnded_](const Ref<engine::Shader>& shader) {
    if (before != sitesEnded_) return;
    if (!model_) return WhenLoaded("shader", {this, again});  // another model is on its way
    for (const Part& part : parts_) {
      Ref<Renderer> renderer = part.look->entityRender();
      Ref<engine::Material> material = renderer ? renderer->sharedMaterial() : none;
      if (!material || !material->shader() || material->shader()->name() != srcShaderName) continue;
      part.look->ChangeRenderShader(shader, true);
    }
    shaderReplaced_ = true;
    finishCb();
  };
  ResManager::Instance()->AsynLoadShader(shaderName, {this, arrived});
}

void RBuildingView::ResetDefaultShader() {
  LUA_METHOD(ResetDefaultShader);
  ForgetWish("shader");
  ++sitesEnded_;
  if (!std::exchange(shaderReplaced_, false)) return;
  for (const Part& part : parts_) part.look->ChangeRenderShader(none, false);
}

// The progress

void RBuildingView::ChangeBuildingUpAction(const std::string& srcShaderName,
                                           const std::string& shaderName, float leftTime,
                                           float timeCd, bool bShowBuildingProcess, bool forward) {
  LUA_METHOD(ChangeBuildingUpAction, srcShaderName, shaderName, leftTime, timeCd,
             bShowBuildingProcess, forward);
  buildTime_ = timeCd;
  builtTime_ = timeCd - leftTime;
  auto begin = [=, this] {
    progressRuns_ = bShowBuildingProcess;
    ShowSite(!bShowBuildingProcess, forward);
  };
  if (shaderReplaced_) return begin();
  auto replaced = [=, this] {
    begin();
    ChangeRenderQueue(true);
  };
  ChangeRenderShader(srcShaderName, shaderName, {this, replaced});
}

void RBuildingView::ShowSite(bool finished, bool forward) {
  LUA_METHOD(ShowSite, finished, forward);
  if (finished) ShowProgress(1);
  ChangeValues(
      [&](Renderer&, ShaderValues& values) { values.set(vertexMotion, forward ? 0.f : 1.f); });
}

void RBuildingView::ShowProgress(float share) {
  LUA_METHOD(ShowProgress, share);
  float height = manifest_ ? manifest_->PrefabSize.y : 0;
  ChangeValues([&](Renderer& renderer, ShaderValues& values) {
    values.set(modelHeight, height * renderer.place().lossyScale().y);
    values.set(progress, share);
  });
}

void RBuildingView::UpdateBuildingProcess(float deltaTime) {
  LUA_METHOD(UpdateBuildingProcess, deltaTime);
  if (!progressRuns_) return;
  builtTime_ += deltaTime;
  ShowProgress(engine::clamp01(engine::divide(builtTime_, buildTime_, 1.f)));
  progressRuns_ = builtTime_ < buildTime_;
}

void RBuildingView::ResetBuildingUpState() {
  LUA_METHOD(ResetBuildingUpState);
  progressRuns_ = false;
  ResetDefaultShader();
  ChangeRenderQueue(false);
}

// A colour at the rim

void RBuildingView::BeginBuildUpColor(engine::Color color) {
  LUA_METHOD(BeginBuildUpColor, color);
  if (!model_) return WhenLoaded("rim", {this, [=, this] { BeginBuildUpColor(color); }});
  ChangeValues([&](Renderer&, ShaderValues& values) {
    values.set(rim, 1);
    values.set(rimColor, color);
    values.set(rimPower, 4);
  });
}

void RBuildingView::ResetBuildUpColor() {
  LUA_METHOD(ResetBuildUpColor);
  ForgetWish("rim");
  ChangeValues([&](Renderer&, ShaderValues& values) { values.set(rim, 0); });
}

}  // namespace client
