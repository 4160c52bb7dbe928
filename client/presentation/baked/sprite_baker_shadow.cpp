// The shadows of baked models.
#include "client/core/game_define.h"
#include "client/presentation/baked/sprite_baker_anim_controller.h"
#include "client/presentation/effects/telm_props_block.h"
#include "client/render/quality/game_quality.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/scene/scene_object.h"

namespace client {
namespace {

// Chooses between the baked and the simple shadow of a model and keeps the simple one at ground
// height. FindShadows looks both up and listens for style events if both exist. UpdateShadowStyle
// then activates the chosen one and points shadowRenderer_ at its renderer, to which ShowShadow
// hands the values. While the simple shadow is in use, follow turns the model's height into
// curPointShadowAlpha_.
constexpr int bakedShadowQueue = 2800;
constexpr float rounding = 1e-4f;  // error of a height that is kept relative to the parent

}  // namespace

void SpriteBakerAnimController::FindShadows() {
  LUA_METHOD(FindShadows);
  bakeShadow_ = place_->find(GameDefine::AnimBakeShadowName);
  simpleShadow_ = place_->find(GameDefine::PointShadowName);
  if (simpleShadow_) {
    shadowProps_ = simpleShadow_->object()->inChildren<TelmToolkit::TelmPropsBlock>(true);
  }
  // With fewer than two shadows there is nothing to switch between, so such a model doesn't listen
  // for the events.
  if (!bakeShadow_ || !simpleShadow_) return;
  for (EEventType event : {EEventType::ArmShadowStyleChange, EEventType::LockPointShadowEvent,
                           EEventType::CancelLockPointShadowEvent}) {
    EventManager::Instance()->AddListener(event,
                                          {this, &SpriteBakerAnimController::OnShadowStyleChange});
  }
}

void SpriteBakerAnimController::OnShadowStyleChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnShadowStyleChange, message);
  UpdateShadowStyle();
}

void SpriteBakerAnimController::SetCustomBakeShadow(bool isUse) {
  LUA_METHOD(SetCustomBakeShadow, isUse);
  isCustomUseBakeShadow_ = isUse;
  UpdateShadowStyle();
}

bool SpriteBakerAnimController::IsUseBakeShadow() const {
  LUA_METHOD(IsUseBakeShadow);
  // Shoot mode comes first and overrides the custom choice, the quality setting and the lock.
  if (BigWorldManager::Instance()->IsInShootModel()) return true;
  Ref<GameQuality> quality = GameQuality::Instance();
  return isCustomUseBakeShadow_ && quality->IsUseAnimBakeShadow() && !quality->IsLockPointShadow();
}

void SpriteBakerAnimController::UpdateShadowStyle() {
  LUA_METHOD(UpdateShadowStyle);
  // A model that has only the simple shadow keeps it, even where the baked one is asked for.
  bool hasOnlySimple = simpleShadow_ && !bakeShadow_;
  isBakeShadow_ = IsUseBakeShadow() && !hasOnlySimple;
  if (bakeShadow_) bakeShadow_->object()->setActive(isBakeShadow_);
  if (simpleShadow_) simpleShadow_->object()->setActive(!isBakeShadow_);
  const Ref<engine::Transform>& shown = isBakeShadow_ ? bakeShadow_ : simpleShadow_;
  if (shown) shadowRenderer_ = shown->object()->get<engine::MeshRenderer>();
  if (!shadowRenderer_) return;
  // A renderquque of -1 leaves the material's queue alone. Other values are offsets: 5 gives queue
  // 2805. The material is shared, so the new queue holds for whatever else draws with it.
  if (isBakeShadow_ && renderquque != -1) {
    Ref<engine::Material> material = shadowRenderer_->sharedMaterial();
    if (material) material->setQueue(renderquque + bakedShadowQueue);
  }
  if (Ref<TelmToolkit::TelmPropsBlock> props = shadowProps_; props && !isBakeShadow_) {
    props->SetMaterailProperty(shadowBlock_);
  }
  ShowShadow();
}

void SpriteBakerAnimController::UpdatePointShadowAlpha() {
  LUA_METHOD(UpdatePointShadowAlpha);
  // The height fades only the simple shadow, so the baked one needs no new values here.
  if (!isBakeShadow_) ShowShadow();
}

// Keeps the simple shadow on the ground, fainter the higher the model is.
void SpriteBakerAnimController::follow() {
  LUA_METHOD(follow);
  const engine::Transform* below = simpleShadow_.evenIfGone();
  if (isBakeShadow_ || !below) return;
  engine::Vec3 shadow = below->position();
  // Falls linearly with the height: 1 at height 0, 0.5 at half of ARM_POINT_SHADOW_LERP_HEIGHT and
  // 0 at the full one.
  float alpha = 1 - place_.evenIfGone()->position().y / GameDefine::ARM_POINT_SHADOW_LERP_HEIGHT;
  // The height read back can differ a little from the one that was set, so a difference of 0.00005
  // still counts as in place. An exact comparison could set the position again on every call.
  bool isInPlace = std::abs(shadow.y - GameDefine::ARM_POINT_SHADOW_HEIGHT) <= rounding;
  if ((isInPlace && alpha == curPointShadowAlpha_) || !simpleShadow_) return;
  if (!isInPlace) {
    simpleShadow_->setPosition({shadow.x, GameDefine::ARM_POINT_SHADOW_HEIGHT, shadow.z});
  }
  if (alpha == curPointShadowAlpha_) return;
  curPointShadowAlpha_ = alpha;
  UpdatePointShadowAlpha();
}

}  // namespace client
