/*
 * Keeps the skills that show at the moment. UpdateSkill drops those that aren't worth showing,
 * takes an LSkill and its RSkill from their pools, fills the first and then enables the second.
 * Tick drives every view in alive_, puts those that are over back into the pools and then tells
 * the rules of the gathered buffs. The views fetch their show items here as well, from a third
 * pool that is sorted by model path.
 */
#include "client/battle/armies/skill_manager.h"

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "engine/scene/scene.h"

namespace client {

using LandBake = Vorn::Rendering::KBigWorldLandBakeRenderFeature;

void SkillManager::Start() {
  LUA_METHOD(Start);
  if (root_) return;  // the last visit to the world never ended
  root_ = engine::createKept("SkillRoot")->transform();
}

void SkillManager::UpdateSkill(int64_t uid, int skillId, int areaType,
                               const std::vector<float>& area) {
  LUA_METHOD(UpdateSkill, uid, skillId, areaType, area);
  constexpr size_t mostInSimpleMode = 10;
  Ref<ArmManager> armies = ArmManager::Instance();
  auto band = LodManager::Instance()->GetCurLod();
  // The limit itself is already too far. Without a current band the distance isn't checked.
  if (band && band->Id >= armies->GetDisbaleLodLevel()) return;
  // With ten skills alive an eleventh still begins, and only the twelfth is dropped.
  if (armies->isSimple && alive_.size() > mostInSimpleMode) return;
  Ref<LFight> fight;
  // Asked before anything is taken from the pools, so that this return has nothing to give back.
  if (!FightManager::Instance()->GetFight(uid, fight)) {
    return Logger::LogWarning(
        "释放技能的时候战斗已经结束 (the fight was over before the skill began)");
  }
  Ref<LSkill> skill;
  Ref<RSkill> view;
  SpwanSkill(uid, skill, view);
  skill->UpdataSkillData(skillId, areaType, area);
  const bool hasRadius = areaType == LSkill::Circle || areaType == LSkill::Sector;
  // Only tells of the doubt; the skill goes on.
  if (hasRadius && skill->Reach() <= 0)
    TellDoubt("The area of skill " + std::to_string(skillId) + " has no radius");
  skill->UpdataFightData(fight);
  // Must come last, because Enable shows the skill at once and reads its id, area and both sides
  // of the fight.
  view->Enable();
}

// Ties a pooled skill to a pooled view, in both directions, and enters the view in alive_. The
// pair is still without data, and the caller has to fill the skill before it enables the view.
void SkillManager::SpwanSkill(int64_t id, Out<Ref<LSkill>> skill, Out<Ref<RSkill>> view) {
  LUA_METHOD(SpwanSkill, id, skill, view);
  skillPool_->Spwan(skill);
  viewPool_->Spwan(view);
  (*skill)->SetMessageHandler({*view, &RSkill::OnReceiveMsg});
  (*view)->SetLSkill(*skill);
  alive_.push_back(*view);
}

void SkillManager::DeleteSkill(const Ref<RSkill>& view) {
  LUA_METHOD(DeleteSkill, view);
  // A view that isn't in alive_ was deleted before, and must not go into the pools a second time.
  if (std::erase(alive_, view) == 0) return;
  // Has to be fetched before Disable, which makes the view forget its skill.
  Ref<LSkill> skill = view->GetLSkill();
  view->Disable();
  viewPool_->Close(view);
  skill->Disable();
  skillPool_->Close(skill);
}

Ref<SkillShowItem> SkillManager::GetSkillShowItem(const std::string& path) {
  LUA_METHOD(GetSkillShowItem, path);
  Ref<SkillShowItem> item;
  if (showPool_->Spwan(path, item)) item->Start();
  return item;
}
// The pool's key is read from the item, so the item must still have its dataItem. That is why
// SkillShowItem::Disable leaves it in place.
void SkillManager::ReceiveSkillShowItem(const Ref<SkillShowItem>& item) {
  LUA_METHOD(ReceiveSkillShowItem, item);
  showPool_->Close(item->GetAseetName(), item);
}

Ref<engine::Transform> SkillManager::GetRoot() const {
  LUA_METHOD(GetRoot);
  return root_;
}

int SkillManager::GetRelation(int64_t uid, int64_t targetUid) {
  LUA_METHOD(GetRelation, uid, targetUid);
  // The Lua function is looked up at the first question and then kept.
  if (!relation_) {
    relation_ = LuaManager::Instance()->GetLuaGlobalTable<Delegate<int(int64_t, int64_t)>>(
        "GetSkillRelation");
  }
  return relation_(uid, targetUid);
}

// The pause of the land's baking has its own clock, since a camera that goes never
// tells of the end of its shake.
void SkillManager::ShakeCamera(float seconds, float strength) {
  LUA_METHOD(ShakeCamera, seconds, strength);
  constexpr int vibrato = 10;
  Ref<CameraManager> cameras = CameraManager::Instance();
  Ref<SceneCameraController> camera = cameras->GetCurCameraController();
  if (!camera || !camera->CanShakeCam()) return;
  camera->ShakeCamera(seconds, strength, vibrato, none);
  // Other cameras shake without pausing the land's baking.
  if (cameras->GetCurCameraEnum() != CamEnum::BIGWORLD) return;
  LandBake::AddPauseBakeKey(PauseBakeKey::CameraShake);
  // A new shake replaces the clock of the last one. With shakes of one second at 0 and at 0.5, the
  // old clock would end the pause at 1 although the camera shakes until 1.5.
  engine::kill(bakePause_);
  bakePause_ = engine::sequence()->appendInterval(seconds)->onComplete(
      [] { LandBake::RemovePauseBakeKey(PauseBakeKey::CameraShake); });
}

void SkillManager::UpdateBuff(int64_t uid, int buffId) {
  LUA_METHOD(UpdateBuff, uid, buffId);
  // A later buff of the same unit replaces the earlier one, so the rules hear of the last alone.
  buffs_[uid] = buffId;
}

void SkillManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Goes through a copy, as the rules may end skills meanwhile.
  for (const Ref<RSkill>& skill : std::vector(alive_)) {
    // A view is deleted on the tick after its list ran empty. One that was deleted meanwhile and
    // not used again has an empty list too, and DeleteSkill then finds nothing to do.
    engine::guarded("SkillManager",
                    [&] { skill->IsOver() ? DeleteSkill(skill) : skill->Tick(deltaTime); });
  }
  // Empties buffs_ before the rules are told. A buff that they set in answer waits for the next
  // frame and can't disturb this loop.
  for (const auto& [uid, buff] : std::exchange(buffs_, {})) {
    TellRules(LuaEventKey::PlayBuff, {uid, buff});
  }
}

void SkillManager::Destroy() {
  LUA_METHOD(Destroy);
  viewPool_->Destroy();  // skills that still show give back their models
  skillPool_->Destroy();
  showPool_->Destroy();
  alive_.clear();
  buffs_.clear();
  engine::kill(bakePause_, true);
  // The root goes after the pools, because the show items hang their objects below it.
  if (root_) engine::destroy(root_->object());
}

}  // namespace client

template class client::ManagerBase<client::SkillManager>;
template class client::ModuleManager<client::SkillManager>;
