/*
 * Puts a site shader on the wall's stones and shows the building progress on them, and switches a
 * coloured rim on and off at the gate and the towers. ChangeBuildingShader starts the progress and
 * names the shader, ChangeRenderShader loads it once the model stands, and ShowSite puts it on.
 * TickSite then refreshes the progress until ResetBuildingUpState takes the shader off. The wanted
 * state is kept apart from the model, so ModelArrived can show it on a model that comes later.
 */
#include "client/assets/res_manager.h"
#include "client/city/wall/wall_actor.h"
#include "client/core/logger.h"
#include "engine/scene/scene_object.h"

// The wall as a building site: another shader lets it rise, and its gate or towers get a
// coloured rim.

namespace client {

using engine::Renderer;
using engine::Shader;

namespace {

float MeshHeight(const Ref<Renderer>& renderer) {
  Ref<engine::Mesh> mesh;
  if (auto skinned = refCast<engine::SkinnedRenderer>(renderer)) mesh = skinned->mesh;
  if (auto plain = refCast<engine::MeshRenderer>(renderer)) mesh = plain->mesh;
  // Extents are half the size of the bounds: 1.5 gives a height of 3.
  if (mesh) return 2 * mesh->bounds().extents.y;
  Logger::LogError("no find mesh in building " + renderer->name());
  return 0;
}

}  // namespace

void WallActor::ChangeBuildingShader(const std::string& shaderName, float leftTime, float timeCd,
                                     bool bShowBuildingProcess) {
  LUA_METHOD(ChangeBuildingShader, shaderName, leftTime, timeCd, bShowBuildingProcess);
  site_.Begin(leftTime, timeCd, bShowBuildingProcess);
  // A wall that is already a site keeps its shader, and the call only begins the progress anew.
  if (siteShader_) return;
  waitingShader_ = shaderName;
  ChangeRenderShader();
}

void WallActor::ChangeRenderShader() {
  LUA_METHOD(ChangeRenderShader);
  if (waitingShader_.empty() || !model_ || !model_->copy) return;
  auto arrived = [this, name = waitingShader_](const Ref<Shader>& shader) {
    // ResetBuildingUpState clears the name too, so a shader that arrives after the site has ended
    // is ignored.
    if (waitingShader_ != name) return;  // another shader is wanted by now
    waitingShader_.clear();
    if (shader) BecomeSite(shader);
  };
  ResManager::Instance()->AsynLoadShader(waitingShader_, {this, arrived});
}

void WallActor::BecomeSite(const Ref<Shader>& shader) {
  LUA_METHOD(BecomeSite, shader);
  if (!std::exchange(siteShader_, shader)) ShowSite();
}

void WallActor::ShowSite() {
  LUA_METHOD(ShowSite);
  if (!siteShader_) return;
  for (const auto& stone : stones_.looks) {
    stone->ChangeRenderShader(siteShader_, true);
    stone->ChangeRenderQueue(true);
    if (Ref<Renderer> renderer = stone->entityRender()) {
      // Stored before ShowProgress, which looks heights up by id on each tick; an id without an
      // entry would count as height 0.
      heights_[renderer->id()] = MeshHeight(renderer);
    }
  }
  ShowProgress();
}

void WallActor::ResetBuildingUpState() {
  LUA_METHOD(ResetBuildingUpState);
  waitingShader_.clear();
  site_.End();
  if (!std::exchange(siteShader_, none)) return;
  for (const auto& stone : stones_.looks) {
    stone->ChangeRenderShader(none, false);
    stone->ChangeRenderQueue(false);
  }
}

void WallActor::TickSite(float deltaTime) {
  LUA_METHOD(TickSite, deltaTime);
  if (siteShader_) ShowProgress();
}

void WallActor::ShowProgress() {
  LUA_METHOD(ShowProgress);
  stones_.ForEach([this](Renderer& stone) { site_.Show(stone, heights_[stone.id()]); });
}

void WallActor::SetWallUptColorState(bool isShow, engine::Color color) {
  LUA_METHOD(SetWallUptColorState, isShow, color);
  // The rim is kept even if the model hasn't arrived. There is nothing to colour then, and
  // ModelArrived calls Show again.
  gate_.rim = isShow ? std::optional(color) : std::nullopt;
  gate_.Show();
}
void WallActor::SetTurretUptColorState(bool isShow, engine::Color color) {
  LUA_METHOD(SetTurretUptColorState, isShow, color);
  towers_.rim = isShow ? std::optional(color) : std::nullopt;
  towers_.Show();
}

void WallActor::Section::Show() const {
  rim ? parts.ShowRim(*rim) : parts.HideRim();
  for (Ref<engine::SceneObject> each : builders) {
    if (each) each->setActive(rim.has_value());
  }
}

}  // namespace client
