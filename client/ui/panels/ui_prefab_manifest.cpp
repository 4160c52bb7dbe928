/*
 * Brings a panel to life and serves its script. After the panel is enabled, FrameAwake switches
 * its canvases on in batches over several frames; when that and start are both done, in either
 * order, the registered callback runs once. Apart from this, the manifest hands the panel's
 * components to Lua as a table, keeps the panel clear of the screen's cut-outs, and holds its blur
 * and title.
 */
#include "client/ui/panels/ui_prefab_manifest.h"

#include <set>

#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/safe_area.h"
#include "client/ui/panels/uscreen_blur.h"
#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/base/unread_members.h"

namespace client::UI::StaticBindComponent {

// The data names a transform and a component type; this replaces the transform by that component,
// or by null if the object has none.
void UIComponentInfo::afterRead() {
  Ref<engine::Transform> place = refCast<engine::Transform>(objectValue.lock());
  if (place) objectValue = place->object()->component(componentType);
}

// Describes what is wrong with an entry, or answers an empty text. It expects the state before
// afterRead, since objectValue must still be a transform here.
std::string UIComponentInfo::slip() const {
  const std::string part = "the script doesn't get part " + std::to_string(fileId) + ", since ";
  if (fileId == 0) return part + "it has no fileId";
  Ref<engine::Transform> place = refCast<engine::Transform>(objectValue.lock());
  if (!place) return part + "it names no objectValue";
  if (place->object()->component(componentType)) return "";
  return part + (componentType.empty() ? "it names no componentType"
                                       : place->name() + " has no " + componentType);
}

void UIPrefabManifest::wake() {
  LUA_METHOD(wake);
  SafeArea::Changed().add({this, [this] { AlienScreenFixSize(none); }});
  // The listener hears just of later changes, so the present safe area is applied here.
  AlienScreenFixSize(none);
  InitPanelId();
}

// Wakes the panel's canvases. A panel that was switched off before all were awake goes on with the
// rest.
void UIPrefabManifest::onEnable() {
  LUA_METHOD(onEnable);
  if (childrenActive_) return;
  // Stops a routine left from an earlier enabling, so that two don't wake canvases side by side.
  // awakeCanvasCount_ survives, and the new one goes on from there.
  engine::stop(*this, "FrameAwake");
  engine::start(*this, FrameAwake(), "FrameAwake");
}

void UIPrefabManifest::start() {
  LUA_METHOD(start);
  started_ = true;
  TryExcuteLoadPrefabFinish();
}

void UIPrefabManifest::onDestroy() {
  LUA_METHOD(onDestroy);
  KillSequence();
  engine::kill(sequence_);  // the rules have heard of the end, and may have begun another one
  luaDic_ = none;
  // A panel that never got ready tells its waiting callback now.
  if (!started_ || !childrenActive_) engine::guarded("closed panel", startCallback_);
}

void UIPrefabManifest::InitPanelId() {
  LUA_METHOD(InitPanelId);
  // The id may be added just once: a stored 3 and an id of 1200 give 1203, and a second call must
  // not make it 2403.
  if (std::exchange(bInitManifest_, true)) return;
  // The sum is made in 64 bits, since the stored number may be anything.
  PanelId = static_cast<int>(int64_t{PanelId} + id());
}

// Components that the panel hands to its script

LuaTable UIPrefabManifest::UiManifestDic() { LUA_GET(UiManifestDic, toLuaDic()); }

LuaTable UIPrefabManifest::toLuaDic() {
  LUA_METHOD(toLuaDic);
  Ref<LuaManager> lua = LuaManager::Instance();
  // The table is built once and then reused. Without a Lua environment the answer is an empty
  // table reference, and componentInfos stays untouched for a later call.
  if (luaDic_ || !lua->LuaEnvExist()) return luaDic_;
  luaDic_ = lua->CreateNewLuaTable();
  std::set<int64_t> ids;
  // Empties the list, as the table holds the components from now on.
  for (const UIComponentInfo& info : std::exchange(componentInfos, {})) {
    LuaTable entry = lua->CreateNewLuaTable();
    entry.Set("component", info.objectValue);
    entry.Set("fullType", info.componentType);
    luaDic_.Set(info.fileId, entry);
    // A later entry replaces an earlier one with the same id, which is reported. The id 0 stands
    // for none and isn't checked.
    if (info.fileId != 0 && !ids.insert(info.fileId).second) {
      engine::Log::errorOnce("The panel " + name() + " has two parts " +
                             std::to_string(info.fileId) + ": the first is lost");
    }
  }
  return luaDic_;
}

// Waking of the panel's canvases

engine::Routine UIPrefabManifest::FrameAwake() {
  LUA_ROUTINE(FrameAwake);
  constexpr int steps = 5;
  int count = static_cast<int>(childCanvas.size());
  // Rounds up, so that five batches suffice: 12 canvases give 16 / 5 = 3 at once and wake in four
  // batches, and 3 canvases wake one by one.
  int atOnce = (count + steps - 1) / steps;
  co_await engine::nextFrame();
  while (awakeCanvasCount_ < count) {
    int first = awakeCanvasCount_;
    // Reads wakesAllNow_ in each round, so TryFinishAwakeImmediate also shortens a waking that has
    // begun. It takes effect with the next batch, not within the call.
    awakeCanvasCount_ = wakesAllNow_ ? count : std::min(first + atOnce, count);
    for (int i = first; i < awakeCanvasCount_; ++i) {
      if (Ref<engine::SceneObject> canvas = childCanvas.at(i)) canvas->setActive(true);
    }
    if (awakeCanvasCount_ < count) co_await engine::nextFrame();
  }
  // One more frame passes after the last batch before the panel counts as ready.
  co_await engine::nextFrame();
  childrenActive_ = true;
  TryExcuteLoadPrefabFinish();
}

void UIPrefabManifest::RegisterAwakeFinish(const Delegate<void()>& callback) {
  LUA_METHOD(RegisterAwakeFinish, callback);
  // There is room for one callback, and a new one replaces the old. It has to be set before the
  // panel is ready, because start and FrameAwake are what triggers it.
  startCallback_ = callback;
}

void UIPrefabManifest::TryFinishAwakeImmediate() {
  LUA_METHOD(TryFinishAwakeImmediate);
  wakesAllNow_ = true;
}

void UIPrefabManifest::TryExcuteLoadPrefabFinish() {
  LUA_METHOD(TryExcuteLoadPrefabFinish);
  if (!started_ || !childrenActive_ || !startCallback_) return;
  // The list has served its purpose: with childrenActive_ set, onEnable starts no further waking.
  childCanvas.clear();
  // Takes the callback out before calling it, so it can't run twice, and one that it registers
  // itself isn't wiped.
  std::exchange(startCallback_, none)();
}

// Room beside the screen's cut-outs

void UIPrefabManifest::SetAlienScreenOffest(float offleft, float offright) {
  LUA_METHOD(SetAlienScreenOffest, offleft, offright);
  leftInsetOffest = offleft;
  rightInsetOffest = offright;
  AlienScreenFixSize(none);
}

void UIPrefabManifest::AlienScreenFixSize(const Ref<IMessage>& message) {
  LUA_METHOD(AlienScreenFixSize, message);
  Ref<SafeArea> area = SafeArea::Instance;
  float first = leftInset + leftInsetOffest, second = rightInset + rightInsetOffest;
  const bool hasInsets = first > 0 || second > 0;
  // hasInsets_ remembers that insets were applied. When they return to zero, one more pass goes
  // through and takes the old room away.
  if (!area || !area->CheckAlienScreen() || (!hasInsets && !hasInsets_)) return;
  hasInsets_ = hasInsets;
  // `first` belongs to the left side in LandscapeLeft; in other orientations the sides change
  // places.
  if (engine::device().orientation != engine::Orientation::LandscapeLeft) std::swap(first, second);
  const engine::Rect& safe = area->LastSafeArea;
  // Counts just what the safe area doesn't leave free already: an inset of 80 with safe.x 44 gives
  // 36, and with safe.x 100 it gives 0.
  float left = std::max(0.0f, first - safe.x);
  // The bracket is the gap on the right: a width of 2400, safe.x 44 and a safe width of 2312 leave
  // 44, so an inset of 60 gives 16.
  float right = std::max(0.0f, second - (GameSettings::GetScreenWidth() - safe.x - safe.width));
  Ref<engine::Transform> panel = transform();
  // With the anchors stretched from 0 to 1 below, the size is a difference to the parent's width:
  // 36 and 16 make the panel 52 narrower.
  panel->setInset(engine::Transform::Edge::Left, left, -(left + right));
  panel->setAnchorMin({0, panel->anchorMin().y});
  panel->setAnchorMax({1, panel->anchorMax().y});
}

// The blurred picture behind the panel, and the panel's title

void UIPrefabManifest::CaptureScreenBlur(const Delegate<void()>& screenCb) {
  LUA_METHOD(CaptureScreenBlur, screenCb);
  Ref<Vorn::UI::UScreenBlur> blur = screenBlur_;
  // Without a blur there is nothing to wait for, so the callback runs at once.
  blur ? blur->manualReset(screenCb) : screenCb();
}

void UIPrefabManifest::ReleaseScreenBlur() {
  LUA_METHOD(ReleaseScreenBlur);
  if (Ref<Vorn::UI::UScreenBlur> blur = screenBlur_) blur->ReleaseCapture();
}

bool UIPrefabManifest::PanelNeedScreenBlur() const {
  LUA_METHOD(PanelNeedScreenBlur);
  return static_cast<bool>(screenBlur_);
}

Ref<Vorn::UI::UScreenBlur> UIPrefabManifest::ScreenBlur() const {
  LUA_GET(ScreenBlur);
  return screenBlur_;
}
void UIPrefabManifest::ScreenBlur(const Ref<Vorn::UI::UScreenBlur>& value) {
  LUA_SET(ScreenBlur, value);
  screenBlur_ = value;
}

Ref<engine::Transform> UIPrefabManifest::PanelTitleTransform() const {
  LUA_GET(PanelTitleTransform);
  return panelTitleTransform_;
}
void UIPrefabManifest::PanelTitleTransform(const Ref<engine::Transform>& value) {
  LUA_SET(PanelTitleTransform, value);
  panelTitleTransform_ = value;
}

bool UIPrefabManifest::bInitManifest() const { LUA_GET(bInitManifest, bInitManifest_); }

void UIPrefabManifest::Refresh() { LUA_METHOD(Refresh); }

REGISTER_TYPE(UIPrefabManifest);

}  // namespace client::UI::StaticBindComponent
