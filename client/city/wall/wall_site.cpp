#include "client/assets/res_manager.h"
#include "client/city/wall/wall_actor.h"
#include "client/core/logger.h"
#include "client/render/renderers/render_entity.h"
#include "engine/scene/scene_object.h"

// The wall as a building site: another shader lets it rise, and its gate or towers get a coloured rim.

namespace client {

using engine::Renderer;
using engine::SceneObject;
using engine::Shader;

namespace {

float meshHeight(const Ref<Renderer>& renderer) {
  Ref<engine::Mesh> mesh;
  if (auto skinned = refCast<engine::SkinnedRenderer>(renderer)) mesh = skinned->mesh;
  if (auto plain = refCast<engine::MeshRenderer>(renderer)) mesh = plain->mesh;
  if (mesh) return 2 * mesh->bounds().extents.y;
  Logger::LogError("no find mesh in building " + renderer->name());
  return 0;
}

void showRim(const std::vector<Weak<Renderer>>& renderers, bool isShown, engine::Color color) {
  for (Ref<Renderer> renderer : renderers) {
    if (!renderer) continue;
    engine::ShaderValues values;
    renderer->getBlock(values);
    values.set("_Fresnel", isShown ? 1 : 0);
    values.set("_FresnelColor", color);
    values.set("_FresnelPower", 4.f);
    renderer->setBlock(values);
  }
}

void showSites(const std::vector<Weak<SceneObject>>& sites, bool isShown) {
  for (Ref<SceneObject> site : sites) {
    if (site) site->setActive(isShown);
  }
}

}  // namespace

void WallActor::ChangeBuildingShader(const std::string& shaderName, float leftTime, float timeCd,
                                     bool bShowBuildingProcess) {
  LUA_METHOD(ChangeBuildingShader, shaderName, leftTime, timeCd, bShowBuildingProcess);
  builtTime_ = timeCd - leftTime;
  buildTime_ = timeCd;
  showsProgress_ = bShowBuildingProcess;
  if (isSite_) return;
  waitingShader_ = shaderName;
  ChangeRenderShader();
}

void WallActor::ChangeRenderShader() {
  LUA_METHOD(ChangeRenderShader);
  if (waitingShader_.empty() || !model_ || !model_->copy) return;
  auto arrived = [this, name = waitingShader_](const Ref<Shader>& shader) {
    if (waitingShader_ != name) return;  // no longer wanted
    waitingShader_.clear();
    if (shader) BecomeSite(shader);
  };
  ResManager::Instance()->AsynLoadShader(waitingShader_, {this, arrived});
}

void WallActor::BecomeSite(const Ref<Shader>& shader) {
  LUA_METHOD(BecomeSite, shader);
  isSite_ = true;
  for (Face& face : faces_) {
    if (!face.renderer) continue;
    face.look->ChangeRenderShader(shader, true);
    face.look->ChangeRenderQueue(true);
    face.height = meshHeight(face.renderer);
  }
  ShowProgress();
}

void WallActor::ResetBuildingUpState() {
  LUA_METHOD(ResetBuildingUpState);
  waitingShader_.clear();
  showsProgress_ = false;
  if (!std::exchange(isSite_, false)) return;
  for (const Face& face : faces_) {
    face.look->ChangeRenderShader(none, false);
    face.look->ChangeRenderQueue(false);
  }
}

void WallActor::TickSite(float deltaTime) {
  LUA_METHOD(TickSite, deltaTime);
  builtTime_ += deltaTime;
  if (!isSite_) return;
  ShowProgress();
  if (builtTime_ >= buildTime_) showsProgress_ = false;
}

void WallActor::ShowProgress() {
  LUA_METHOD(ShowProgress);
  float progress = showsProgress_ ? engine::clamp01(engine::divide(builtTime_, buildTime_, 1)) : 1;
  for (const Face& face : faces_) {
    Ref<Renderer> renderer = face.renderer;
    if (!renderer) continue;
    engine::ShaderValues values;
    renderer->getBlock(values);
    values.set("_ModelHeight", face.height * renderer->place().lossyScale().y);
    values.set("_Progress", progress);
    renderer->setBlock(values);
  }
}

void WallActor::SetWallUptColorState(bool isShow, engine::Color color) {
  LUA_METHOD(SetWallUptColorState, isShow, color);
  showRim(gateRenderers_, isShow, color);
  showSites(gateSites_, isShow);
}
void WallActor::SetTurretUptColorState(bool isShow, engine::Color color) {
  LUA_METHOD(SetTurretUptColorState, isShow, color);
  showRim(towerRenderers_, isShow, color);
  showSites(towerSites_, isShow);
}

}  // namespace client
