/*
 * Writes the rendering layers and shadow flags of one quality level to the renderers of an object
 * and its children. Enabling, a quality change and the forced calls all end in UpdateFeature,
 * which skips a level that is already shown unless it is forced. While disabled the component does
 * not listen, so onEnable first catches up with the present level.
 */
#include "client/render/renderers/telm_quality_feature.h"

#include <algorithm>

#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client {

void TelmQualityFeature::onEnable() {
  LUA_METHOD(onEnable);
  UpdateCurQuality(false);
  EventManager::Instance()->AddListener(EEventType::GameQualityChangeEvent,
                                        {this, &TelmQualityFeature::OnQualityChange});
}

void TelmQualityFeature::onDisable() {
  LUA_METHOD(onDisable);
  auto events = EventManager::InstanceIfAlive();
  if (!events) return;
  events->RemoveListener(EEventType::GameQualityChangeEvent,
                         {this, &TelmQualityFeature::OnQualityChange});
}

void TelmQualityFeature::OnQualityChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnQualityChange, message);
  UpdateCurQuality(false);
}

void TelmQualityFeature::UpdateCurQuality(bool isForce) {
  LUA_METHOD(UpdateCurQuality, isForce);
  UpdateFeature(static_cast<int>(GameQuality::Instance()->CurQualityLv()), isForce);
}

void TelmQualityFeature::ForeUpdateCurQuality() {
  LUA_METHOD(ForeUpdateCurQuality);
  UpdateCurQuality(true);
}

void TelmQualityFeature::Refresh() {
  LUA_METHOD(Refresh);
  FindRenderers();
  // Shows level 2 whatever the game's quality is now. It is forced because new renderers may look
  // different even when curQualityLevel_ is already 2.
  UpdateFeature(DefaultQualityLevel, true);
}

void TelmQualityFeature::UpdateFeature(int qualityLevel, bool isForce) {
  LUA_METHOD(UpdateFeature, qualityLevel, isForce);
  auto level = static_cast<QualityLevel>(qualityLevel);
  if (!isForce && level == curQualityLevel_) return;
  if (renderers_.empty()) FindRenderers();
  // Leaves before curQualityLevel_ is set, so a later call for the same level tries again.
  if (renderers_.empty() || level < QualityLevel::Low || level > QualityLevel::Ultimate) return;
  curQualityLevel_ = level;
  for (const Ref<engine::Renderer> renderer : renderers_) {
    if (!renderer) continue;
    // A layer value of 0 becomes 1, so the mask is never empty; 4 stays 4.
    renderer->renderingLayers = static_cast<int>(std::max(1u, RenderLayer[qualityLevel]));
    renderer->castsShadows = CastShadow[qualityLevel];
    renderer->receivesShadows = ReceiveShadow[qualityLevel];
  }
}

void TelmQualityFeature::FindRenderers() {
  LUA_METHOD(FindRenderers);
  auto found = object()->allInChildren<engine::Renderer>(true);
  renderers_.assign(found.begin(), found.end());
}

REGISTER_TYPE(TelmQualityFeature);

}  // namespace client
