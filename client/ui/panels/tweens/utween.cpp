#include "client/ui/panels/tweens/utween.h"

#include "client/ui/panels/tweens/uitween_group_manager.h"
#include "engine/base/log.h"
#include "engine/base/meanwhile.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::Ease;
using engine::Transform;
using engine::Tween;

namespace {

constexpr float immediately = 1;  // the second at which an immediate play stops

// The ease for the way back: in becomes out and out becomes in, all others are the same both ways.
int Mirrored(int ease) {
  constexpr int in = static_cast<int>(Ease::InSine), lastOut = static_cast<int>(Ease::OutBounce);
  if (ease == static_cast<int>(Ease::InFlash)) return ease + 1;
  if (ease == static_cast<int>(Ease::OutFlash)) return ease - 1;
  if (ease < in || ease > lastOut) return ease;
  constexpr int way[] = {1, -1, 0};
  return ease + way[(ease - in) % 3];
}

}  // namespace

std::string UTween::slip() const {
  LUA_METHOD(slip);
  constexpr float endless = 200;  // what drifts may take two minutes, but milliseconds begin here
  return TweenGroup != 0 && duration >= endless ? "its duration is told in seconds" : "";
}

void UTween::Play() {
  LUA_METHOD(Play);
  if (Ref<Tween> tween = CreateNewTween()) tween->play();
}

void UTween::Stop() {
  LUA_METHOD(Stop);
  bool played = isTweenAlive();
  engine::kill(tweener_);
  if (played) EndPlay(bPlayForward, false);
}

void UTween::backPlay(bool bImmediate) {
  LUA_METHOD(backPlay, bImmediate);
  Ref<Tween> tween = CreateBackNewTween();
  if (!tween) return;
  bImmediate ? tween->goTo(immediately) : tween->play();
}

void UTween::TryImmediateFinish(float process) {
  LUA_METHOD(TryImmediateFinish, process);
  if (isTweenAlive()) {
    Ref<Tween> moved = tweener_;
    moved->goTo(process);
    // A tween that was sent to its end never tells of it by itself, so this does, unless the rules
    // have heard of an end and started another play.
    if (moved == tweener_ && isTweenAlive()) EndPlay(bPlayForward, false);
  } else if (process == 0) {
    setFromState();
  } else if (process == 1) {
    SetToState();
  } else if (Ref<Tween> tween = CreateNewTween()) {
    tween->goTo(process);
  }
}

void UTween::immediatelyFinish() {
  LUA_METHOD(immediatelyFinish);
  TryImmediateFinish(1);
}

void UTween::Restart(bool bImmediate) {
  LUA_METHOD(Restart, bImmediate);
  Ref<Tween> tween = CreateNewTween();
  if (!tween) return;
  if (bImmediate) {
    tween->goTo(immediately);
  } else {
    tween->restart();
    tween->play();
  }
}

void UTween::Pause() {
  LUA_METHOD(Pause);
  if (isTweenAlive()) tweener_->pause();
}

void UTween::TellEnd(bool forward, const Delegate<void()>& callback) {
  LUA_METHOD(TellEnd, forward, callback);
  waiting_[forward].push_back(callback);
}

void UTween::TellNextEnd(bool forward, const Delegate<void()>& callback) {
  LUA_METHOD(TellNextEnd, forward, callback);
  waitingForNext_[forward].push_back(callback);
}

void UTween::PlayInGroup(bool forward) {
  LUA_METHOD(PlayInGroup, forward);
  std::vector<Delegate<void()>> waiting = std::exchange(waitingForNext_[forward], {});
  forward ? Play() : backPlay(false);
  std::ranges::move(waiting, std::back_inserter(waiting_[forward]));
  // The goods of a list leave at once, and whoever heard of the former end may play otherwise.
  if (!IsPlaying() || bPlayForward != forward) EndPlay(forward, false);
}

bool UTween::IsPlaying() const {
  LUA_METHOD(IsPlaying);
  return isTweenAlive();
}

void UTween::EndPlay(bool forward, bool isThere) {
  LUA_METHOD(EndPlay, forward, isThere);
  if (isThere) ended_.push_back(forward ? tweenerFinish : rewindFinish);
  for (auto* waiting : {&waiting_, &waitingForNext_}) {
    std::ranges::move(std::exchange((*waiting)[forward], {}), std::back_inserter(ended_));
  }
  if (!begins_) TellEnded();
}
void UTween::TellEnded() {
  LUA_METHOD(TellEnded);
  for (const auto& callback : std::exchange(ended_, {})) {
    engine::guarded("end of a tween", callback);
  }
}

void UTween::ReBindData() {
  LUA_METHOD(ReBindData);
  setFromState();
  bInitTweener = true;
}

void UTween::ChangeDelay(float changeDelay) {
  LUA_METHOD(ChangeDelay, changeDelay);
  delay = changeDelay;
}

void UTween::ResetUI() {
  LUA_METHOD(ResetUI);
  Stop();
  setFromState();
}

Ref<Tween> UTween::CreateNewTween() {
  LUA_METHOD(CreateNewTween);
  return Create(true);
}

Ref<Tween> UTween::CreateBackNewTween() {
  LUA_METHOD(CreateBackNewTween);
  return Create(false);
}

// Begins a play. Whoever waits for the end of the former one hears of it only then, and may begin
// yet another, which counts.
Ref<Tween> UTween::Create(bool forward) {
  LUA_METHOD(Create, forward);
  Ref<Tween> made;
  {
    engine::Meanwhile beginning(begins_, true);
    Stop();
    forward ? setFromState() : SetToState();
    made = tweener_ = forward ? InitializedTweener() : InitializedBackTweener();
    bPlayForward = forward;
  }
  if (made) {
    made->delay(forward ? delay : 0)->ease(GetCurDirEase(easeType, forward));
    made->loops(loopCount, loopType);
    made->onComplete({this, [this, forward] { EndPlay(forward, true); }});
    made->onStep({this, [this] { onUpdateBack(); }});
    made->pause();
  }
  TellEnded();
  return made && made == tweener_ ? made : none;
}

float UTween::GetDuration() const {
  LUA_METHOD(GetDuration);
  return delay + duration;
}

Ease UTween::GetCurDirEase(Ease forwardEase, bool forward) const {
  LUA_METHOD(GetCurDirEase, forwardEase, forward);
  return forward ? forwardEase : static_cast<Ease>(Mirrored(static_cast<int>(forwardEase)));
}

bool UTween::isTweenAlive() const { LUA_GET(isTweenAlive, tweener_ && tweener_->isActive()); }

Ref<Transform> UTween::TargetTrans() const {
  LUA_GET(TargetTrans);
  Ref<Transform> other = targetTrans;
  return other ? other : transform();
}

void UTween::wake() {
  LUA_METHOD(wake);
  hasWoken_ = true;
  JoinPanel();
  if (bAwakePlay) Play();
}

void UTween::JoinPanel() {
  LUA_METHOD(JoinPanel);
  if (!hasWoken_ || !object()) return;
  int key = 0;
  if (TweenGroup != 0) {
    auto above = object()->inParents<UI::StaticBindComponent::UIPrefabManifest>(true);
    if (above) panelfest = above;
    if (panelfest) {
      panelfest->InitPanelId();  // a panel may wake later than a tween on its own object
      panelId = panelfest->PanelId;
      key = UITweenGroupManager::KeyOf(TweenGroup, panelId);
    }
  }
  if (key == groupKey_) return;
  LeavePanel();
  groupKey_ = key;
  if (key != 0) UITweenGroupManager::Instance()->AddPanelGroupTween(key, Ref(this));
}

void UTween::LeavePanel() {
  LUA_METHOD(LeavePanel);
  Ref<UITweenGroupManager> groups = UITweenGroupManager::InstanceIfAlive();
  if (groups && groupKey_ != 0) groups->RemovePanelGroupTween(groupKey_, Ref(this));
}

void UTween::onDestroy() {
  LUA_METHOD(onDestroy);
  Stop();
  for (bool forward : {false, true}) EndPlay(forward, false);
  LeavePanel();
}

}  // namespace client
