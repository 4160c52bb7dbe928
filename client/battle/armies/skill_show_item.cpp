/*
 * Shows one entry of a skill: a model, a marked area, a shake or a sound. ResetData sets the
 * times, and each Tick then moves the clock and takes the item from waiting to showing to its end,
 * where the owning skill gives it back. The model is loaded when showing begins and may come
 * later, so both ToShowStage and OnLoaded put it in place and start it. Disable keeps the model
 * and its object, so that a pooled item can show the same path again without a new load.
 */
#include "client/battle/armies/skill_show_item.h"

#include "client/battle/armies/effects/hide_with_army.h"
#include "client/battle/armies/indicator.h"
#include "client/battle/armies/rskill.h"
#include "client/battle/armies/skill_manager.h"
#include "client/core/logger.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/presentation/sound/effect_audio_manager.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec3;

// Does nothing yet: showing begins with `ResetData`.
void SkillShowItem::Start() { LUA_METHOD(Start); }

void SkillShowItem::ResetData(int64_t uid, const Ref<SkillDataItem>& item, int areaType,
                              const std::vector<float>& area) {
  LUA_METHOD(ResetData, uid, item, areaType, area);
  useUid = uid;
  dataItem = item;
  this->areaType = areaType;
  areaShowData = area;
  currTime = 0;
  startTime = item->delayTime;
  endTime = item->delayTime + item->applyTime;
  ToInitStage();
}

void SkillShowItem::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // The bound lies between the -1 that Disable and Destroy set and the 0 of ResetData.
  if (currTime < -0.5f) return;  // nothing to show has been set
  Actor::Tick(deltaTime);
  currTime += deltaTime;
  RushStage();
}

// Takes at most one step in a tick. An entry from 0.5 to 2.5 seconds that meets a tick of 3
// seconds is still shown, and ends on the tick after, so a slow frame never skips an entry.
void SkillShowItem::RushStage() {
  LUA_METHOD(RushStage);
  switch (static_cast<ShowStage>(curState)) {
    case ShowStage::Init:
    case ShowStage::Dealy: return currTime > startTime ? ToShowStage() : ToDealyStage();
    case ShowStage::Showing: return currTime > endTime ? ToEndStage() : UpdateShowingPos(false);
    default: return;
  }
}

void SkillShowItem::ToStage(ShowStage stage) {
  LUA_METHOD(ToStage, stage);
  curState = static_cast<int>(stage);
}
void SkillShowItem::ToInitStage() {
  LUA_METHOD(ToInitStage);
  ToStage(ShowStage::Init);
}
void SkillShowItem::ToDealyStage() {
  LUA_METHOD(ToDealyStage);
  ToStage(ShowStage::Dealy);
}
// The order matters. LoadRes comes first because it makes the object that the later steps switch
// on and place. Should the model come within that call, OnLoaded finds the stage not yet at
// Showing and leaves the start to the lines below, so nothing starts twice. RushShowIng comes
// last, since a shake moves on to the end stage at once, which must not be overwritten.
void SkillShowItem::ToShowStage() {
  LUA_METHOD(ToShowStage);
  LoadRes();
  ToStage(ShowStage::Showing);
  SetTargetShow(true);
  UpdateShowingPos(true);
  RushShowIng();
}
void SkillShowItem::ToEndStage() {
  LUA_METHOD(ToEndStage);
  ToStage(ShowStage::End);
}
bool SkillShowItem::IsEndStage() const {
  LUA_METHOD(IsEndStage);
  return curState == static_cast<int>(ShowStage::End);
}

// Makes the item ready for its pool. dataItem stays, because the pool still asks for its path, and
// the clock at -1 stops Tick until the next ResetData.
void SkillShowItem::Disable() {
  LUA_METHOD(Disable);
  Actor::Disable();
  SetTargetShow(false);
  ResetPlace();
  skill = none;
  currTime = -1;
}

// Puts the model back as it was made, since other skills show the same model elsewhere,
// and turned otherwise.
void SkillShowItem::ResetPlace() {
  LUA_METHOD(ResetPlace);
  constexpr Vec3 outside{-1000, 0, 0};
  if (showTrans) {
    showTrans->setPosition(outside);
    showTrans->setRotation(engine::Quat::identity);
    // Undoes hiding by fog or stealth, which would otherwise pass to the next skill that gets this
    // item.
    Hide(showTrans->object(), false);
  }
  if (effectTrans) {
    effectTrans->setLocalPosition({});
    // ShowAttackArea turns the model for a sector, so it gets back the rotation that it was loaded
    // with.
    effectTrans->setLocalRotation(ownRotation_);
  }
}

// Unlike Disable, this gives up the model as well. Its copy hangs below showTrans and goes with
// it, and without dataItem the item has no path any more.
void SkillShowItem::Destroy() {
  LUA_METHOD(Destroy);
  Actor::Destroy();
  model_.Release();
  if (showTrans) engine::destroy(showTrans->object());
  dataItem = none;
  currTime = -1;
}

// The model of what a skill shows.

void SkillShowItem::LoadRes() {
  LUA_METHOD(LoadRes);
  // A path without a slash means that there is no model. showTrans then stays unset in a new item,
  // and placing does nothing, but a shake still works.
  if (model_ || dataItem->objPath.find('/') == std::string::npos) return;
  if (!showTrans) {
    showTrans = engine::createObject("skillEffect")->transform();
    SetParent(SkillManager::Instance()->GetRoot());
  }
  model_.Load(dataItem->objPath, this, &SkillShowItem::OnLoaded);
}

// Also resets place and scale, so the object starts in the middle of its new parent at its plain
// size.
void SkillShowItem::SetParent(const Ref<engine::Transform>& parent) {
  LUA_METHOD(SetParent, parent);
  if (!showTrans) return;
  showTrans->setParent(parent, false);
  showTrans->setLocalPosition({});
  showTrans->setLocalScale(Vec3::one);
}

bool SkillShowItem::OnLoaded(const Ref<engine::Template>& model) {
  LUA_METHOD(OnLoaded, model);
  if (!model) Logger::LogWarning("not find effect path= {0}", {dataItem->objPath});
  if (!model || !showTrans) return true;  // a missing model isn't loaded again
  Hide(showTrans->object(), false);       // the whole model shows until fog or stealth hides it
  effectTrans = engine::copy(model, showTrans->object())->transform();
  effectTrans->setLocalPosition({});
  effectTrans->setLocalScale(Vec3::one);
  ownRotation_ = effectTrans->localRotation();
  gfxPlayer = effectTrans->object()->get<TelmToolkit::TelmGFXPlayer>();
  if (gfxPlayer) gfxPlayer->Init();
  // The model is hidden if its parent is.
  Hide(effectTrans->object(), showTrans->object()->layer() == GameDefine::INT_INVISIBLE_LAYER());
  // A model that comes while the item doesn't show just waits for ToShowStage. A shake has reached
  // its end stage by then, so a late model can't shake the camera again.
  if (curState != static_cast<int>(ShowStage::Showing)) return true;
  SetTargetShow(true);
  UpdateShowingPos(true);
  if (dataItem->eventId != SkillShow::Sound) RushShowIng();  // the sound plays already
  return true;
}

// Before the model has come there is no gfxPlayer, and just the parent object is switched.
void SkillShowItem::SetTargetShow(bool show) {
  LUA_METHOD(SetTargetShow, show);
  if (showTrans) showTrans->object()->setActive(show);
  if (!gfxPlayer) return;
  show ? gfxPlayer->Play() : gfxPlayer->Stop();
}

// This is the key under which the pool keeps the item, so it must be the path that the item was
// fetched with.
std::string SkillShowItem::GetAseetName() const {
  LUA_METHOD(GetAseetName);
  return dataItem ? dataItem->objPath : "";
}

// What happens while something shows.

void SkillShowItem::RushShowIng() {
  // Starts what the entry does. It runs when showing begins and once more if the model comes
  // later, so the cases for effects and areas do nothing yet without a model.
  LUA_METHOD(RushShowIng);
  switch (dataItem->eventId) {
    case SkillShow::Effect:
      // The offset is local to showTrans, so it turns along when the effect is turned to the other
      // side.
      if (effectTrans) effectTrans->setLocalPosition(dataItem->offect);
      return;
    case SkillShow::Area:
    case SkillShow::OtherArea: return ShowAttackArea();
    case SkillShow::Shake:
      // A shake uses the x of its offset as its strength. The camera keeps the time from here on,
      // so the item can end at once.
      SkillManager::Instance()->ShakeCamera(dataItem->applyTime, dataItem->offect.x);
      return ToEndStage();
    case SkillShow::Sound:
      if (dataItem->soundPath.empty()) return;
      return EffectAudioManager::Instance()->SpwanEffectAudio(
          AudioGroup::War, dataItem->soundPath, false, 0, skill->GetShowPos(dataItem));
    default: return;
  }
}

// `force` is set when showing begins or the model has just come, and the calls from each tick
// leave it off. Between these, only an entry that follows its unit is moved, turned and checked
// again for fog and stealth.
void SkillShowItem::UpdateShowingPos(bool force) {
  LUA_METHOD(UpdateShowingPos, force);
  // Holds the skill until the end of this method, even if a call below makes the item drop its own
  // link.
  Ref<RSkill> cast = skill;
  if (!showTrans || !cast) return;
  switch (dataItem->eventId) {
    case SkillShow::Effect:
    case SkillShow::Sound:
      if (!force && !dataItem->isFollowMove) return;
      showTrans->setPosition(dataItem->isFollowMove ? cast->GetFollowPos(dataItem)
                                                    : cast->GetShowPos(dataItem));
      Hide(showTrans->object(), cast->IsHidden(dataItem->applyObj));
      if (dataItem->applyObj == SkillAnchor::Area) return;
      // Has to come after the move, since the direction is taken from the new place.
      showTrans->lookAt(cast->GetFacedPos(dataItem));
      return;
    case SkillShow::Area:
    case SkillShow::OtherArea: {
      // Marked ground is placed once and stays there. Only a sector with an aim point is turned to
      // it, as a circle has no direction.
      if (!force) return;
      Vec3 place = cast->GetShowPos(dataItem);
      showTrans->setPosition(place);
      auto aim = LSkill::AimPoint(areaType, areaShowData);
      if (aim && areaType == LSkill::Sector) showTrans->lookAt({aim->x, place.y + 0.2f, aim->z});
      return;
    }
    default: return;
  }
}

// Gives the marked ground its shape and colour. Too few values leave it as its model has it.
void SkillShowItem::ShowAttackArea() {
  LUA_METHOD(ShowAttackArea);
  constexpr float whole = 360, quarter = 90;  // degrees of a whole and of a quarter turn
  constexpr float innerOfSector = 2;
  Ref<Indicator> area = effectTrans ? effectTrans->object()->inChildren<Indicator>() : none;
  // Before the model has come there is no Indicator, and OnLoaded leads here again.
  if (!area) return;
  const std::vector<float>& values = areaShowData;
  if (areaType == LSkill::Circle && values.size() >= 3) {
    area->SetShape(values[2], 0, whole);
  } else if (areaType == LSkill::Sector && values.size() >= 6) {
    // values[5] is half the sector's angle. With 30 the sector is 60 degrees wide and turned by
    // -60, which brings the middle of a shape that begins at the x axis onto the z axis, the one
    // that lookAt points at the aim.
    effectTrans->setLocalEulerAngles({0, values[5] - quarter, 0});
    area->SetShape(values[4], innerOfSector, 2 * values[5]);
  } else {
    return;
  }
  // Reached only by areas that got a shape. The colour comes from the rules, who may end the skill
  // in this call, so nothing that needs the skill should follow it.
  area->SetColor(skill->GetRelationColor());
}

}  // namespace client
