/*
 * Places the elements that follow things in the world, once in each frame. `LateUpdate` refreshes
 * the safe area and the size, works out one view and ticks the registered groups, which share that
 * view through `CurView`. The size comes from height bands that Lua gives in `Start`; `GetScale`
 * picks the value for the camera's height. A separate table holds the head icons of fighting
 * armies, which `CheckMove` asks whether a place is taken.
 */
#include "client/ui/panels/hud/hud_manager.h"

#include <limits>

#include "client/core/lua_data_interface.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "client/scene/camera_messages.h"
#include "client/scene/lod/detail_camera.h"
#include "client/shell/game.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/hud/role_head_anim.h"
#include "client/ui/panels/safe_area.h"
#include "client/ui/panels/screen_fit.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/endless/endless_land_manager.h"
#include "engine/graphics/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Vec2;

LUA_EXPOSE(HudManager::ScaleStruct);

void HudManager::Start() {
  LUA_METHOD(Start);
  EventManager::Instance()->AddListener(EEventType::OnCameraLodChange,
                                        {this, &HudManager::OnCameraLodChange});
  auto scales = LuaManager::Instance()->Ask<std::vector<ScaleStruct>>("GetHeightScale");
  // Without an answer the bands stay empty, `GetScale` returns early and the size remains 1.
  if (scales) scaleArrer_ = *scales;
  LuaDataInterface::Judge(scaleArrer_, "GetHeightScale");
  auto isUnseen = [](const auto& row) { return row.scale_init == 0 && row.scale_end == 0; };
  // The test for emptiness is needed because `all_of` is true for an empty list.
  if (!scaleArrer_.empty() && std::ranges::all_of(scaleArrer_, isUnseen))
    TellSetting("GetHeightScale: nobody sees plates of the scale 0");
}

void HudManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  // Once `SetScaleFactory` has been called, the area of its root counts instead of the shared one.
  // Where there is none, the last corner is kept.
  if (Ref<SafeArea> area = isScaleTold_ ? safeArenaRect_ : SafeArea::Instance) {
    lastSafeRect_ = {area->LastSafeArea.x, area->LastSafeArea.y};
  }
  // This has to come before `CurView`, which copies the size into the view.
  if (std::optional<NearHeight> near = HeightFromNear()) GetScale(near->height);
  view_ = CurView();
  for (const auto& [index, group] : aliveFollow_) {
    engine::guarded("HudManager", [&] { group->Tick(deltaTime); });
  }
  // Later callers get a view worked out from the camera as it is then, not the one of this frame's
  // loop.
  view_.reset();
}

void HudManager::Destroy() {
  LUA_METHOD(Destroy);
  aliveFollow_.clear();
  followPool_->Destroy();
  aliveFightObj_.clear();
}

// Groups of elements that follow one thing

Ref<UpdateHUDScreenPosGroup> HudManager::GetHUDFollow() {
  LUA_METHOD(GetHUDFollow);
  Ref<UpdateHUDScreenPosGroup> group;
  followPool_->Spwan(group);
  // A group gets a new index at each handing out, so an index kept from an earlier use can't
  // unregister it by mistake.
  group->Index = findIndex_++;
  return group;
}

void HudManager::RegisterHUDFollow(const Ref<UpdateHUDScreenPosGroup>& group) {
  LUA_METHOD(RegisterHUDFollow, group);
  // Elements follow wherever there is a camera, also before the world runs this module.
  if (index() < 0) Game::Instance()->RegisterModuleAndRun(Ref(this));
  // The first registration stays in force; the second is reported and dropped.
  if (aliveFollow_.contains(group->Index)) {
    return engine::Log::error("已经注册 id=" + std::to_string(group->Index) +
                              " (this group of plates is known already)");
  }
  aliveFollow_[group->Index] = group;
}
void HudManager::UnRegisterHUDFollow(int64_t index) {
  LUA_METHOD(UnRegisterHUDFollow, index);
  aliveFollow_.erase(index);
}

std::optional<HudView> HudManager::CurView() const {
  LUA_METHOD(CurView);
  if (view_) return view_;
  Ref<engine::Camera> camera = BigWorldManager::Instance()->GetCurMainCamera();
  if (!camera) return std::nullopt;
  HudView view;
  // The product takes a point of the world first into the camera's space and then through the
  // projection.
  view.picture = camera->projectionMatrix() * camera->viewMatrix();
  view.scale = GetHUDScale();
  // With a fitted screen the size is the fixed one of the design, and the origin isn't moved by
  // the safe area.
  if (ScreenFit::IsNeedAdjust) {
    view.size = {ScreenFit::DevelopWidth, ScreenFit::DevelopHeigh};
    return view;
  }
  // Turns pixels into units, in proportion to the camera's part of the screen. At a scale of 0.5
  // and a viewport width of 1, 1920 pixels become 960 units, and a safe area that begins at pixel
  // 60 puts the origin at -30.
  Vec2 unitsInAPixel =
      scaled(isScaleTold_ ? Vec2{scale_factory_x, scale_factory_y} : SafeArea::Scale(),
             camera->viewport.size());
  view.size = scaled(GameSettings::ScreenSize(), unitsInAPixel);
  view.origin = -scaled(GetLastSafeArenaRect(), unitsInAPixel);
  return view;
}

// Size of the elements

void HudManager::SetScaleFactory(const Ref<engine::Transform>& UIRoot, float x, float y) {
  LUA_METHOD(SetScaleFactory, UIRoot, x, y);
  // This flag also makes `LateUpdate` read `safeArenaRect_`, so a null root leaves the corner at
  // its last value.
  isScaleTold_ = true;
  scale_factory_x = x;
  scale_factory_y = y;
  safeArenaRect_ = UIRoot ? UIRoot->object()->get<SafeArea>() : none;
}

Vec2 HudManager::GetLastSafeArenaRect() const {
  LUA_METHOD(GetLastSafeArenaRect);
  return lastSafeRect_;
}

void HudManager::OnCameraLodChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnCameraLodChange, message);
  GetScale(refCast<LodChangeMessage>(message)->cameraHeight);
}

void HudManager::GetScale(float height) {
  LUA_METHOD(GetScale, height);
  // The same height gives the same size, so the bands are searched again only after a change. A
  // height outside all bands leaves the size as it was.
  if (scaleArrer_.empty() || height == lastCameraHeight_) return;
  lastCameraHeight_ = height;
  // When several bands hold at this height, the last one counts.
  for (const ScaleStruct& band : scaleArrer_) {
    auto low = static_cast<float>(band.camera_low), high = static_cast<float>(band.camera_high);
    // A band without an upper height has no end.
    if (high == 0) high = std::numeric_limits<float>::infinity();
    if (height <= low || height >= high) continue;
    // In a band from 100 to 300 with scales 1 to 0.5, height 200 lies halfway and gives 0.75. In a
    // band without end the division by infinity gives 0, so the size is `scale_init` throughout.
    hudScale_ =
        engine::lerpUnclamped(band.scale_init, band.scale_end, (height - low) / (high - low));
  }
}

float HudManager::GetHUDScale() const {
  LUA_METHOD(GetHUDScale);
  constexpr float overEndlessLand = 0.72f;
  // The fixed size merely covers `hudScale_`, which `GetScale` keeps up to date and which counts
  // again after leaving the endless land.
  return EndlessLandManager::Instance()->CheckInEndless() ? overEndlessLand : hudScale_;
}

// Head icons of armies that fight

void HudManager::ResignAnim(const Ref<RoleHeadAnim>& anim, int& level) {
  LUA_METHOD(ResignAnim, anim, level);
  aliveFightObj_[anim->id()] = anim;
  // A level that isn't negative is kept, so an icon has the same rank in later fights. The first
  // one given is 1.
  if (level < 0) level = ++headID_;
}

void HudManager::UnResignAnim(int hash) {
  LUA_METHOD(UnResignAnim, hash);
  aliveFightObj_.erase(hash);
}

bool HudManager::CheckMove(const Ref<RoleHeadAnim>& anim, engine::Vec3 pos) const {
  LUA_METHOD(CheckMove, anim, pos);
  for (const auto& [hash, watched] : aliveFightObj_) {
    // The table doesn't keep icons alive: one that is gone gives null here and is passed over.
    Ref<RoleHeadAnim> other = watched;
    bool isSeen = other && other != anim && other->running();
    if (isSeen && other->IsCheckToMove(pos, anim->GetAvoidLevel())) return true;
  }
  return false;
}

}  // namespace client

// These instantiate the base templates for this class here, with all their members.
template class client::ManagerBase<client::HudManager>;
template class client::ModuleManager<client::HudManager>;
