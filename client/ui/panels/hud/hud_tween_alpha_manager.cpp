/*
 * Fades many elements, whose state lives in their `HudComponentData`. A change of level runs
 * through the list to `Follow`; the element's `StartFade` and `Switch` then lead back into the
 * manager's `ShowTween` and `SetObjShow`. Fades start at once, while switching objects on or off
 * is queued with `ActionSequenceManager` under the element's `Uid`.
 */
#include "client/ui/panels/hud/hud_tween_alpha_manager.h"

#include <algorithm>

#include "client/core/actions/action_sequence_manager.h"
#include "client/core/engine_object_extensions.h"
#include "client/scene/lod/lod_manager.h"

namespace client {
namespace {

// One counter serves all managers, since `Uid` is also the key of an element's queued action.
int nextUid = 0;

}  // namespace

HudComponentData::HudComponentData() : Uid(++nextUid) { LUA_CONSTRUCTOR(HudComponentData); }

void HudComponentData::StartFade(TweenAlphaEnum state) {
  LUA_METHOD(StartFade, state);
  // When the manager is gone no fade starts, and the state stays unchanged.
  if (manager) manager->ShowTween(state, Ref(this));
}

void HudComponentData::Switch(bool show) {
  LUA_METHOD(Switch, show);
  if (manager) manager->SetObjShow(Ref(this), show);
}

HudTweenAlphaManager::HudTweenAlphaManager() {
  LUA_CONSTRUCTOR(HudTweenAlphaManager);
  // Room for the first 256 elements without moving the list; more may still enter.
  hudComponentData_.reserve(256);
}

void HudTweenAlphaManager::wake() {
  LUA_METHOD(wake);
  EventManager::Instance()->AddListener(EEventType::LodChange,
                                        {this, &HudTweenAlphaManager::OnLodChange});
  // Elements that came before the panel was ever seen follow the present level now.
  for (size_t i = 0; i < hudComponentData_.size(); ++i) {
    TestCurLod(Ref<HudComponentData>(hudComponentData_[i]));
  }
}

Ref<HudComponentData> HudTweenAlphaManager::Enter(const Ref<engine::Transform>& root,
                                                  const Ref<engine::Graphic>& graphic,
                                                  const Ref<engine::CanvasGroup>& group,
                                                  int downLevel, int upLevel) {
  LUA_METHOD(Enter, root, graphic, group, downLevel, upLevel);
  Ref<HudComponentData> data = New<HudComponentData>();
  data->manager = Ref(this);
  data->root = root;
  data->graphic = graphic;
  data->group = group;
  data->downLevel = downLevel;
  data->upLevel = upLevel;
  hudComponentData_.push_back(data);
  // All fields have to be set by now: `Begin` switches the element off through `manager` and
  // `root`, and the test of the level needs the band.
  SetInitAlpha(data);
  return data;
}

void HudTweenAlphaManager::Exit(const Ref<HudComponentData>& data) {
  LUA_METHOD(Exit, data);
  auto found = std::find(hudComponentData_.begin(), hudComponentData_.end(), data);
  if (found == hudComponentData_.end()) return;
  // The last element takes the free place, which avoids shifting the others but changes the order
  // of the list.
  std::swap(*found, hudComponentData_.back());
  hudComponentData_.pop_back();
  data->Stop();
  auto actions = ActionSequenceManager::InstanceIfAlive();
  // A switch that still waits is taken back, or it would change the object after the element has
  // left.
  if (actions) actions->RemoveAction(ActionSeqEnum::HUDComponent, data->Uid);
}

void HudTweenAlphaManager::OnLodChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnLodChange, message);
  int lodId = refCast<LodIdChange>(message)->lodId;
  // The loop goes by index, since the rules may let elements go meanwhile.
  for (size_t i = 0; i < hudComponentData_.size(); ++i) {
    // The new `Ref` keeps the element alive during the call, even if it is taken out of the list
    // meanwhile.
    SetCurrLod(lodId, Ref<HudComponentData>(hudComponentData_[i]));
  }
}

void HudTweenAlphaManager::OnCameraLodChange(int lodLevel, const Ref<HudComponentData>& data) {
  LUA_METHOD(OnCameraLodChange, lodLevel, data);
  SetCurrLod(lodLevel, data);
}

void HudTweenAlphaManager::SetShowHUDLevel(int down, int up, const Ref<HudComponentData>& data) {
  LUA_METHOD(SetShowHUDLevel, down, up, data);
  data->downLevel = down;
  data->upLevel = up;
  // The new band takes effect right away, without waiting for the next change of level.
  TestCurLod(data);
}

void HudTweenAlphaManager::SetInitAlpha(const Ref<HudComponentData>& data) {
  LUA_METHOD(SetInitAlpha, data);
  // `Begin` puts the state to HIDE, from which the test fades the element in if the present level
  // lies in its band.
  data->Begin();
  TestCurLod(data);
}

void HudTweenAlphaManager::TestCurLod(const Ref<HudComponentData>& data) {
  LUA_METHOD(TestCurLod, data);
  if (std::optional<LodData> band = LodManager::Instance()->GetCurLod()) SetCurrLod(band->Id, data);
}

void HudTweenAlphaManager::SetCurrLod(int lodLevel, const Ref<HudComponentData>& data) {
  LUA_METHOD(SetCurrLod, lodLevel, data);
  data->Follow(lodLevel);
}

void HudTweenAlphaManager::ShowTween(TweenAlphaEnum state, const Ref<HudComponentData>& data) {
  LUA_METHOD(ShowTween, state, data);
  data->Fade(state);
}

void HudTweenAlphaManager::SetObjShow(const Ref<HudComponentData>& data, bool show) {
  LUA_METHOD(SetObjShow, data, show);
  // `isShow` is what was last asked for, which the object may not have reached yet while its
  // action waits.
  if (data->isShow == show) return;
  data->isShow = show;
  Ref<ActionSequenceManager> actions = ActionSequenceManager::Instance();
  // At most one switch waits for an element: if it is shown and then hidden before the first
  // action ran, only the hiding remains.
  actions->RemoveAction(ActionSeqEnum::HUDComponent, data->Uid);
  actions->AppendAction(
      ActionSeqEnum::HUDComponent, data->Uid,
      {data, [root = data->root, show] { EngineObjectExtensions::SetUIActive(root, show); }});
}

REGISTER_TYPE(HudTweenAlphaManager);

}  // namespace client
