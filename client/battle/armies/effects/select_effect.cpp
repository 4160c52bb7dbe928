/*
 * Keeps one mark's root object, loads its model below it, and shows, fits and hides the two
 * together. The root exists as soon as Load has run, while the model comes later through
 * LoadVBack; what callers ask for in between is kept in settings_, playsTween_ and scaleMax_ and
 * applied then. Showing goes through ShowAnew and Begin, which restart the animation. Hiding goes
 * through Hide, which may play a closing clip first, and ends in SetUIHide. Both ways stop pending
 * timers, so an old countdown can't hide a mark that was shown again.
 */
#include "client/battle/armies/effects/select_effect.h"

#include "client/battle/armies/actor_select_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/effects/hide_with_army.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/timers/timer_system.h"
#include "client/ui/panels/tweens/tween_base.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;
using engine::Vec3;

namespace {

constexpr Vec3 aboveGround{0, 0.05f, 0};
const std::string opening = "a_ui_friend1", held = "a_ui_friend2", closing = "a_ui_friend";

// Packs the values by copy into a function, so they can be kept until a tween exists and be
// applied to it later.
std::function<void(TweenToScale&)> Way(float start, float end, float duration,
                                       const Delegate<void()>& finish, engine::Ease ease,
                                       engine::Repeat loopType, int loopCount) {
  return [=](TweenToScale& tween) {
    tween.start = start;
    tween.end = end;
    tween.duration = duration;
    tween.finishCb = finish;
    tween.ease = ease;
    tween.loopType = loopType;
    tween.loopCount = loopCount;
  };
}

}  // namespace

SelectEffect::SelectEffect() { LUA_CONSTRUCTOR(SelectEffect); }

void SelectEffect::Load() {
  LUA_METHOD(Load);
  if (root_) return;
  settings_ = {};  // forgets how to play a model that went with its scene
  playsTween_ = false;
  // The root has to exist before the asset is asked for, because LoadVBack gives up without one.
  root_ = engine::createObject("selectType")->transform();
  asset_.Load(path, this, &SelectEffect::LoadVBack);
}

// An empty or unchanged path keeps the present model. Load still runs then, and brings the model
// back if it went with its scene.
void SelectEffect::TakeModel(const std::string& model) {
  LUA_METHOD(TakeModel, model);
  if (!model.empty() && model != path) {
    DropModel();
    path = model;
  }
  Load();
}

bool SelectEffect::LoadVBack(const Ref<engine::Template>& asset) {
  LUA_METHOD(LoadVBack, asset);
  if (!asset) return true;  // the missing model may still be downloaded
  if (!root_) return false;
  Ref<engine::SceneObject> model = GameUtility::InstanceNodeObject(asset, root_, "")->object();
  tween_ = model->get<TweenToScale>();
  // The tween's own values are saved before any told settings overwrite them; Show(scale) puts
  // them back later.
  if (Ref<TweenToScale> own = tween_) {
    ownSettings_ = Way(own->start, own->end, own->duration, own->finishCb, own->ease, own->loopType,
                       own->loopCount);
  }
  // Settings told while the model was loading are used once and emptied, so they don't return with
  // a later model.
  if (tween_ && settings_) std::exchange(settings_, {})(*tween_.lock());
  animation_ = model->inChildren<engine::ClipPlayer>(true);
  model->setActive(true);
  // If the mark was shown while the model was loading, Begin had no tween or clips to work on
  // then, so it runs again now.
  if (root_->object()->active()) Begin();
  if (std::exchange(playsTween_, false) && tween_) tween_->Play();
  return true;
}

void SelectEffect::SetParent(const Ref<Transform>& parent) {
  LUA_METHOD(SetParent, parent);
  // With the same parent nothing is reset, so a rotation set by Tick or a place set by SetPos
  // stays.
  if (!root_ || root_->parent() == parent) return;
  root_->setParent(parent);
  root_->setRotation(engine::Quat::identity);
  root_->setLocalPosition(aboveGround);
  root_->setLocalScale(Vec3::one);
}
void SelectEffect::SetPos(Vec3 position) {
  LUA_METHOD(SetPos, position);
  if (root_) root_->setPosition(position + aboveGround);
}
void SelectEffect::SetTargetId(int64_t uid) {
  LUA_METHOD(SetTargetId, uid);
  targetId_ = uid;
}
bool SelectEffect::Marks(int64_t uid) const {
  LUA_METHOD(Marks, uid);
  return targetId_ == uid;
}
void SelectEffect::HideWithArmy() {
  LUA_METHOD(HideWithArmy);
  if (root_) client::HideWithArmy(root_->object(), targetId_);
}

// Shows the mark as its model was made, whatever it did the last time. A scale of 0 means 1.
void SelectEffect::Show(float scale) {
  LUA_METHOD(Show, scale);
  // Settings still waiting for a model would otherwise be applied in LoadVBack and override this
  // plain showing.
  settings_ = {};
  if (tween_) ownSettings_(*tween_.lock());
  ShowAnew(scale == 0 ? 1 : scale);
}
void SelectEffect::ShowAnew(float scale) {
  LUA_METHOD(ShowAnew, scale);
  CloseTime();
  playsTween_ = false;
  // Forgetting the fitted radius makes Tick fit the ring again, even if the army's radius is the
  // same as before.
  fitted_.reset();
  scaleMax_ = scale;
  if (root_) Begin();
}

// Begins the model's animation anew by switching it off and on.
void SelectEffect::Begin() {
  LUA_METHOD(Begin);
  // Either the tween or the root carries the size, never both: a scale of 3 on each would show the
  // model at 9.
  bool hasSize = !tween_ && (type == SelectType::Human || IsCastleMark(type));
  if (tween_) tween_->end = scaleMax_;  // the tween grows the model to this scale
  root_->setLocalScale(Vec3::one * (hasSize ? scaleMax_ : 1));
  root_->object()->setActive(false);
  root_->object()->setActive(true);
  if (IsCastleMark(type) && animation_) {
    animation_->play(opening);
    animation_->queue(held);
  }
  // The layer is reset first and the army's fog or stealth applied after it. In the other order
  // the reset would uncover a mark that has just been hidden.
  GameUtility::SetAllLayer(root_->object(), 0);
  HideWithArmy();
}

void SelectEffect::Show(float start, float end, float duration, const Delegate<void()>& finish,
                        engine::Ease ease, engine::Repeat loopType, int loopCount) {
  LUA_METHOD_N(2, Show, start, end, duration, finish, ease, loopType, loopCount);
  SetTween(start, end, duration, finish, ease, loopType, loopCount);
  ShowAnew(end);
}
// Changes only the tween: timers go on, and a hidden mark isn't switched on. Before the model has
// come, the wish to play is remembered for LoadVBack.
void SelectEffect::PlayTweenScale(float start, float end, float duration,
                                  const Delegate<void()>& finish, engine::Ease ease,
                                  engine::Repeat loopType, int loopCount) {
  LUA_METHOD(PlayTweenScale, start, end, duration, finish, ease, loopType, loopCount);
  SetTween(start, end, duration, finish, ease, loopType, loopCount);
  tween_ ? tween_->Play() : void(playsTween_ = true);
}
void SelectEffect::SetTween(float start, float end, float duration, const Delegate<void()>& finish,
                            engine::Ease ease, engine::Repeat loopType, int loopCount) {
  LUA_METHOD(SetTween, start, end, duration, finish, ease, loopType, loopCount);
  // Begin copies scaleMax_ into the tween's end, so it has to match the end told here.
  scaleMax_ = end;
  settings_ = Way(start, end, duration, finish, ease, loopType, loopCount);
  if (tween_) std::exchange(settings_, {})(*tween_.lock());
}

void SelectEffect::ShowAutoClose() {
  LUA_METHOD(ShowAutoClose);
  constexpr float shows = 2;  // seconds until the mark closes itself
  // A second call starts the two seconds anew instead of leaving two countdowns running.
  engine::kill(closeTween_);
  closeTween_ = UIHelper::TweenToDelay(shows, {this, &SelectEffect::Hide});
}

// Fits a ring to its army as soon as soldiers stand, and again when others do who need
// more room, or less.
void SelectEffect::Tick() {
  LUA_METHOD(Tick);
  Ref<RArm> army = IsRing(type) && tween_ ? ArmManager::Instance()->GetRArmy(targetId_) : none;
  if (!army || !root_ || !army->IsShowSoldier() || army->GetArmGroup()->empty()) return;
  Ref<RArmGroup> first = (*army->GetArmGroup())[0];
  float radius = first->GetFormatRadius();
  // An empty fitted_ differs from any radius, so the first fit always plays. After that a radius
  // of 3 followed by 3 does nothing, while 3 followed by 4 plays the tween to 4.
  if (std::exchange(fitted_, radius) == radius) return;
  root_->setForward(first->moveDir);
  SetCircleColor();
  tween_->end = radius;
  tween_->Play();
}

void SelectEffect::SetCircleColor() {
  LUA_METHOD(SetCircleColor);
  using Color = FightManager::FightColor;
  auto ring = root_ ? root_->object()->inChildren<engine::MeshRenderer>(true) : none;
  if (!ring) return;
  // Types other than AttackArm and UnionArm get green.
  Color color = type == SelectType::AttackArm  ? Color::Red
                : type == SelectType::UnionArm ? Color::Blue
                                               : Color::Green;
  ring->setValue("_TinitColor", FightManager::Instance()->GetColor(static_cast<int>(color)));
}

bool SelectEffect::IsShowing(const Ref<Transform>& parent) const {
  LUA_METHOD(IsShowing, parent);
  return root_ && root_->parent() == parent && root_->object()->active();
}

void SelectEffect::Hide() {
  LUA_METHOD(Hide);
  if (closeTimeID_ != -1) return;  // the closing clip plays already
  // A length of 0 stands for a mark without a closing clip to wait for, and such a mark is hidden
  // at once.
  float length = IsCastleMark(type) && animation_ ? animation_->length(closing) : 0;
  if (length <= 0) return SetUIHide();
  animation_->play(closing);
  closeTimeID_ = TimerSystem::Instance()->DelaySeconds(length, {this, &SelectEffect::SetUIHide});
}
void SelectEffect::SetUIHide() {
  LUA_METHOD(SetUIHide);
  CloseTime();
  if (!root_) return;
  // Under the manager's root the mark no longer goes when the object it marked is destroyed.
  SetParent(ActorSelectEffectManager::Instance()->Root());
  root_->object()->setActive(false);
}
void SelectEffect::CloseTime() {
  LUA_METHOD(CloseTime);
  TimerSystem::Instance()->DelTimer(std::exchange(closeTimeID_, -1));
  engine::kill(std::exchange(closeTween_, none));
}

void SelectEffect::DropModel() {
  LUA_METHOD(DropModel);
  if (root_) engine::destroy(root_->object());
  root_ = none;  // forgotten at once, though the object goes only after the frame
  tween_ = none;
  animation_ = none;
}
void SelectEffect::Destroy() {
  LUA_METHOD(Destroy);
  // The timers go first, since they would call Hide or SetUIHide on this mark. The asset is
  // released after the model made from it has been given up.
  CloseTime();
  DropModel();
  asset_.Release();
}

}  // namespace client
