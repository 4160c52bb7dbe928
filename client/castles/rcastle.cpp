/*
 * Turns the messages and moves of a castle's logic side into what stands in the scene. Made builds
 * the root and the city's nodes, Enable binds them to an LCastle, and Disable strips them for the
 * next one. In between, messages reach OnReceiveMsg: some change a field such as reach_ or
 * isTouchable_, from which Show works out the picture, some go to a method for one wish, and those
 * about selection and long presses go on to the rules with the castle's id. Showing and hiding
 * wait in a queue under the id of the root object, so the root must exist for them to wait.
 */
#include "client/castles/rcastle.h"

#include "client/battle/armies/actor_select_effect_manager.h"
#include "client/castles/castle_manager.h"
#include "client/castles/lcastle.h"
#include "client/core/actions/action_sequence_manager.h"
#include "client/core/game_define.h"
#include "client/core/lua_event_manager.h"
#include "client/core/pools/node_object_manager.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/world/map/data/map_config_manager.h"

namespace client {

using engine::Transform;
using engine::Vec3;
using Msg = GameDefine::MapMsg;

namespace {

constexpr float untoldReach = 0.5f;  // how far fingers hit a castle, until the rules tell it

Ref<Transform> Spawn(const Ref<Transform>& parent, Vec3 place) {
  Ref<Transform> made = NodeObjectManager::Instance()->Spawn()->transform();
  made->setParent(parent, false);
  // Set after the parent, because the place counts from it.
  made->setLocalPosition(place);
  return made;
}

}  // namespace

void RCastle::Made() {
  LUA_METHOD(Made);
  RActor::Made();
  StandInParent();
}

void RCastle::StandInParent() {
  LUA_METHOD(StandInParent);
  // A root that is still there is just hung below the new parent, and the city's nodes stay under
  // it. Otherwise three nested nodes are made: root, city, and buildings at their offset.
  if (Target()) {
    Target()->setParent(Parent, false);
  } else {
    Target(Spawn(Parent, Vec3()));
    cityRoot_ = Spawn(Target(), Vec3());
    buildsRoot_ = Spawn(cityRoot_, GameDefine::CITY_ROOT_OFFSET());
  }
  transAgent->eulerAngles({0, MapConfigManager::Instance()->YRotation, 0});
}

void RCastle::Enable() {
  LUA_METHOD(Enable);
  lCastle_ = refCast<LCastle>(LogicActor());
  // Without a castle or a root nothing is set up.
  if (!lCastle_ || !Target()) return;
  Target()->object()->setName("castle_" + std::to_string(lCastle_->CastleId));
  lCastle_->rootTrans = Target();
  transAgent->localScale(Vec3::one * lCastle_->cityScale);
  RActor::Enable();
  // Makes the builders below the node for buildings. It must come before Show, which works on a
  // city that has them.
  lCastle_->InitModuleManager(buildsRoot_);
  // The new builder has just read the same wish in InitModuleManager, so the city counts as told.
  // look_ alone then gives up the ground.
  look_ = cityLook_ = CastleManager::Instance()->WantedLook();
  look_.showsGround = false;  // the castle has no place yet
  showsCity_ = isTouchable_ = true;
  reach_ = untoldReach;
  // The collider sits on the root and outlives Disable, so it is added just once for a root.
  if (!castleBc_) castleBc_ = Target()->object()->add<engine::SphereCollider>();
  castleBc_->trigger = true;
  // Comes last, as it works from the fields set above.
  Show();
}

// Whatever the view has loaded goes now: the next castle that gets it begins with nothing.
void RCastle::Disable() {
  LUA_METHOD(Disable);
  if (!IsEnable()) return;
  if (auto marks = ActorSelectEffectManager::InstanceIfAlive(); marks && lCastle_) {
    marks->ReceiveFrom(lCastle_->CastleId, Target());
  }
  RActor::Disable();
  // Undoes the cityScale that Enable has set, since the root may serve another castle.
  transAgent->localScale(Vec3::one);
  standIn_.TakeOff();
  standIn_.glows = isPlaced_ = false;
  effects_.Clear();
  keptGround_.TakeOff();
  ground_ = Ground::None;
  // Whoever aimed at the castle hears of it after its models and effects have gone.
  ExcuteTargetDisAble();
}

void RCastle::Destroy() {
  LUA_METHOD(Destroy);
  if (auto queue = ActionSequenceManager::InstanceIfAlive(); queue && Target()) {
    // A waiting show or hide holds a pointer to this actor and would run after its end. It goes
    // before RActor::Destroy, while the root can still give the id.
    queue->RemoveAction(ActionSeqEnum::RCastle, Target()->object()->id());
  }
  RActor::Destroy();
  ShadowMananger::StillSceneChanged();
  // From now on OnReceiveMsg stops after the base class and CastleType answers 0.
  lCastle_ = none;
}

// The base class sees each message first. The values in `ps` are read by position, so sender and
// case must agree on their order.
void RCastle::OnReceiveMsg(int message, const Args& ps) {
  LUA_METHOD(OnReceiveMsg, message, ps);
  RActor::OnReceiveMsg(message, ps);
  if (!lCastle_) return;
  int64_t uid = lCastle_->CastleId;
  switch (static_cast<Msg>(message)) {
    case Msg::VISIBLE_CASTLE:
      SetVisible(ps.Get<bool>(0));
      // A castle that is hidden needs no more; the rest brings one that comes back up to date.
      if (!ps.Get<bool>(0)) break;
      wasHidden_ = true;
      Follow(CastleManager::Instance()->WantedLook());  // hidden castles don't follow the camera
      break;
    case Msg::SELECT_CASTLE:
      Tell(LuaEventKey::CastleSelect,
           {uid, ps.Get<bool>(0), lCastle_->CastleType, ps.Get<int64_t>(1)});
      break;
    case Msg::ENABLE_CASTLE_COLLIDER:
      // Kept as a field and applied by Show, so that later changes work out the collider with the
      // same wish.
      isTouchable_ = ps.Get<bool>(0);
      Show();
      break;
    case Msg::COLLISIONVAILD: ShowCollisionState(ps.Get<bool>(0)); break;
    case Msg::SETBOXCOLLISIONSIZE:
      reach_ = ps.Get<float>(0);
      Show();
      break;
    case Msg::SHOWPLACECOLLIDER: ShowCastlePlaceArena(ps.Get<bool>(0)); break;
    case Msg::SHOWARENACOLLIDER: ShowCastleCollisionArena(ps.Get<bool>(0)); break;
    case Msg::SELECT_SELF_Long: Tell(LuaEventKey::LongPressCastle, {uid, ps.Get<bool>(0)}); break;
    case Msg::SHOWREPLACEMODEL:
      PlaceReplaceModel(ps.Get<std::string>(0), ps.Get<engine::Color>(1), ps.Get<bool>(2),
                        ps.Get<float>(3), ps.Get<float>(4));
      break;
    case Msg::CITYBUILDVISIBLE: SetBuildingVisible(ps.Get<bool>(0)); break;
    case Msg::REPLACEMODELSCALE: ScaleReplaceModel(ps.Get<float>(0)); break;
    // One message makes two events with opposite values. A long press on one's own castle sends
    // false, so the second event carries true; EndDrag sends true and turns both around.
    case Msg::Set_CanDelete:
      Tell(LuaEventKey::SetCastleUnDelete, {uid, ps.Get<bool>(0)});
      Tell(LuaEventKey::SetCastleShowArm, {uid, !ps.Get<bool>(0)});
      break;
    case Msg::CONTROLCASTLEEFFECT:
      // The first value chooses between start and stop. To stop, the path alone is read.
      if (!ps.Get<bool>(0)) return StopPlayEffect(ps.Get<std::string>(1));
      PlayCastleEffect(ps.Get<std::string>(1), ps.Get<float>(2), ps.Get<Vec3>(3),
                       ps.Get<engine::Quat>(4));
      break;
    case Msg::PLAYSKILLEFFECT:
      if (!ps.Get<bool>(0)) return StopSkillEffect(ps.Get<std::string>(1));
      PlaySkillEffect(ps.Get<std::string>(1), ps.Get<ParticleSkillType>(2));
      break;
    case Msg::CITY_FILTER_EFFECT_SHOW:
      SetShowFilterEffect(ps.Get<bool>(0), ps.Get<engine::Color>(1));
      break;
    default: break;
  }
}

void RCastle::Tell(int event, const Args& values) const {
  LUA_METHOD(Tell, event, values);
  TellRules(event, values);
}

void RCastle::LogicTransformPositionChange(Vec3 postion) {
  LUA_METHOD(LogicTransformPositionChange, postion);
  // Compared before the new place is written, or no move would be noticed. Those who aim at the
  // castle are told just when it really moves, while Show runs either way.
  bool moves = transAgent->localPosition() != postion;
  transAgent->localPosition(postion);
  Update();  // armies that aim at the castle ask where it is
  if (moves) ExcuteTargetDisAble();
  Show();
}
// Does the same as LogicTransformPositionChange, but compares and sets the place in world
// coordinates.
void RCastle::WorldTransformPositionChange(Vec3 postion) {
  LUA_METHOD(WorldTransformPositionChange, postion);
  bool moves = transAgent->position() != postion;
  transAgent->position(postion);
  Update();
  if (moves) ExcuteTargetDisAble();
  Show();
}

// Shows or hides the castle in one of the next frames. Only the latest wish waits.
void RCastle::SetVisible(bool isVisible) {
  LUA_METHOD(SetVisible, isVisible);
  // isVisible_ holds the latest wish, not what is on screen, so asking twice for the same adds
  // nothing to the queue.
  if (isVisible == isVisible_) return;
  isVisible_ = isVisible;
  auto queue = ActionSequenceManager::InstanceIfAlive();
  // Without a queue or a root to name the entry, the change happens at once.
  if (!queue || !Target()) return RActor::SetVisible(isVisible);
  int id = Target()->object()->id();
  // Takes away the older wish before the new one waits. If a castle is to show and then to hide
  // before its turn comes, just the hiding runs.
  queue->RemoveAction(ActionSeqEnum::RCastle, id);
  queue->AppendAction(ActionSeqEnum::RCastle, id,
                      {this, isVisible ? &RCastle::SequenceShow : &RCastle::SequenceHide});
}
void RCastle::SequenceShow() {
  LUA_METHOD(SequenceShow);
  RActor::SetVisible(true);
  Show();  // effects have waited for the castle to show
}
void RCastle::SequenceHide() {
  LUA_METHOD(SequenceHide);
  RActor::SetVisible(false);
  // The shadows of things that stand still are told after the castle has gone from view.
  ShadowMananger::StillSceneChanged();
}

int RCastle::CastleType() const { LUA_GET(CastleType, lCastle_ ? lCastle_->CastleType : 0); }

float RCastle::GetBoxSize() const {
  LUA_METHOD(GetBoxSize);
  // Before Enable has added the collider the answer is 0.
  return castleBc_ ? castleBc_->radius : 0;
}

void RCastle::ResignDiableTarget(const Ref<ITargetDisAble>& target) {
  LUA_METHOD(ResignDiableTarget, target);
  targetDisAble_.Add(target);
}
void RCastle::UnResignDiableTarget(const Ref<ITargetDisAble>& target) {
  LUA_METHOD(UnResignDiableTarget, target);
  targetDisAble_.Remove(target);
}
// Tells those who aim at the castle that it no longer stands there. Those who still fight it aim
// anew.
void RCastle::ExcuteTargetDisAble() {
  LUA_METHOD(ExcuteTargetDisAble);
  targetDisAble_.Tell([](ITargetDisAble& target) { target.TargetDisAble(); });
  // A registration serves for one telling. Whoever aims at the castle again must register again.
  targetDisAble_.Clear();
}

}  // namespace client
