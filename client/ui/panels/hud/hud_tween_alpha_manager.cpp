#include "client/ui/panels/hud/hud_tween_alpha_manager.h"

#include <algorithm>

#include "client/core/actions/action_sequence_manager.h"
#include "client/core/engine_object_extensions.h"
#include "client/scene/lod/lod_manager.h"
#include "engine/base/record.h"

namespace client {
namespace {

int nextUid = 0;

}  // namespace

HudComponentData::HudComponentData() : Uid(++nextUid) { LUA_CONSTRUCTOR(HudComponentData); }

HudTweenAlphaManager::HudTweenAlphaManager() {
  LUA_CONSTRUCTOR(HudTweenAlphaManager);
  hudComponentData_.reserve(256);
}

void HudTweenAlphaManager::wake() {
  LUA_METHOD(wake);
  EventManager::Instance()->AddListener(EEventType::LodChange,
                                        {this, &HudTweenAlphaManager::OnLodChange});
}

void HudTweenAlphaManager::onDestroy() {
  LUA_METHOD(onDestroy);
  EventManager::Instance()->RemoveListener(EEventType::LodChange,
                                           {this, &HudTweenAlphaManager::OnLodChange});
}

Ref<HudComponentData> HudTweenAlphaManager::Enter(const Ref<engine::Transform>& root,
                                                  const Ref<engine::Graphic>& graphic,
                                                  const Ref<engine::CanvasGroup>& group,
                                                  int downLevel, int upLevel) {
  LUA_METHOD(Enter, root, graphic, group, downLevel, upLevel);
  Ref<HudComponentData> data = New<HudComponentData>();
  data->root = root;
  data->graphic = graphic;
  data->group = group;
  data->downLevel = downLevel;
  data->upLevel = upLevel;
  hudComponentData_.push_back(data);
  SetInitAlpha(data);
  return data;
}

void HudTweenAlphaManager::Exit(const Ref<HudComponentData>& data) {
  LUA_METHOD(Exit, data);
  auto found = std::find(hudComponentData_.begin(), hudComponentData_.end(), data);
  if (found == hudComponentData_.end()) return;
  std::swap(*found, hudComponentData_.back());
  hudComponentData_.pop_back();
  kill(std::exchange(data->currTweener, none));
  ActionSequenceManager::Instance()->RemoveAction(ActionSeqEnum::HUDComponent, data->Uid);
}

void HudTweenAlphaManager::OnLodChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnLodChange, message);
  int lodId = refCast<LodIdChange>(message)->lodId;
  // The rules may let elements go meanwhile.
  for (size_t i = 0; i < hudComponentData_.size(); ++i) {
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
  TestCurLod(data);
}

void HudTweenAlphaManager::SetInitAlpha(const Ref<HudComponentData>& data) {
  LUA_METHOD(SetInitAlpha, data);
  kill(std::exchange(data->currTweener, none));
  SetHudAlpha(data->graphic, data->group, 0);
  SetObjShow(data, false);
  data->currStatue = TweenAlphaEnum::HIDE;
  TestCurLod(data);
}

void HudTweenAlphaManager::TestCurLod(const Ref<HudComponentData>& data) {
  LUA_METHOD(TestCurLod, data);
  if (std::optional<LodData> band = LodManager::Instance()->GetCurLod()) SetCurrLod(band->Id, data);
}

void HudTweenAlphaManager::SetCurrLod(int lodLevel, const Ref<HudComponentData>& data) {
  LUA_METHOD(SetCurrLod, lodLevel, data);
  bool show = data->downLevel <= lodLevel && lodLevel <= data->upLevel;
  if (show == IsShowing(data->currStatue)) return;
  ShowTween(show ? TweenAlphaEnum::ShowTween : TweenAlphaEnum::HIDETween, data);
}

void HudTweenAlphaManager::ShowTween(TweenAlphaEnum state, const Ref<HudComponentData>& data) {
  LUA_METHOD(ShowTween, state, data);
  kill(data->currTweener);
  bool show = IsShowing(state);
  if (show) SetObjShow(data, true);
  data->currStatue = state;
  data->currTweener = FadeHud(data->graphic, data->group, show);
  if (!data->currTweener) return;
  data->currTweener->onComplete({this, [this, watched = Weak<HudComponentData>(data), show] {
                                   // The rules may have given it back, and let go of it.
                                   if (Ref<HudComponentData> one = watched) EndTween(one, show);
                                 }});
}

void HudTweenAlphaManager::EndTween(const Ref<HudComponentData>& data, bool show) {
  LUA_METHOD(EndTween, data, show);
  data->currTweener = none;
  data->currStatue = show ? TweenAlphaEnum::Show : TweenAlphaEnum::HIDE;
  if (!show) SetObjShow(data, false);
}

void HudTweenAlphaManager::SetObjShow(const Ref<HudComponentData>& data, bool show) {
  LUA_METHOD(SetObjShow, data, show);
  if (data->isShow == show) return;
  data->isShow = show;
  Ref<ActionSequenceManager> actions = ActionSequenceManager::Instance();
  actions->RemoveAction(ActionSeqEnum::HUDComponent, data->Uid);
  actions->AppendAction(
      ActionSeqEnum::HUDComponent, data->Uid,
      {data, [root = data->root, show] { EngineObjectExtensions::SetUIActive(root, show); }});
}

REGISTER_TYPE(HudTweenAlphaManager);

}  // namespace client
