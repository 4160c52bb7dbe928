/*
 * Runs one timeline at a time as a routine on the owner. PlaySkillByEnum turns a number into a
 * name and the name into a RoleSkill, which is built on first use and kept. Begin then stops the
 * old play and starts YieldAniFinish, which waits for the resources, feeds the elapsed time to the
 * skill and hands over to End. Since a callback may start another play in the middle of this one,
 * StopPlay counts plays_ up, and a changed count tells the older play to leave off. request_ keeps
 * what GoOn needs after the owner was hidden.
 */
#include "client/presentation/timelines/model_skill_player.h"

#include "client/core/slips.h"
#include "client/presentation/timelines/role_skill.h"
#include "client/shooter/characters/shoot_pre_ani_action_mgr.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"
#include "engine/scene/pace.h"

namespace client {

using Vorn::ShootingGame::ShootPreAniActionMgr;

std::string ModelSkillPlayer::slip() const {
  LUA_METHOD(slip);
  if (!config || !config->slip().empty()) return "";  // told of the timelines themselves
  for (const std::string& name : skillValueNames) {
    if (name.empty()) continue;
    const Ref<RoleSkillData> timeline = config->GetSkillData(name);
    if (!timeline) continue;  // the model rests instead
    for (const Ref<skillActionData>& action : timeline->skillActions) {
      if (action->actionType == static_cast<int>(SkillActionType::PlayAnimation) && !animation)
        return "the timeline " + name + " plays no clips, since it has no animation";
    }
  }
  return "";
}

void ModelSkillPlayer::Initilize(const Ref<engine::Component>& owner) {
  LUA_METHOD(Initilize, owner);
  owner_ = owner;
  InitSkillData();
}

void ModelSkillPlayer::InitSkillData() {
  LUA_METHOD(InitSkillData);
  // The map is emptied before the first skill is destroyed, so a lookup made meanwhile builds a
  // new skill and can't disturb this loop.
  for (const auto& [name, skill] : std::exchange(roleSkillDic_, {})) skill->Destory();
}

// Timelines and their numbers.

std::optional<std::string> ModelSkillPlayer::GetSkillTypeValueName(int type) const {
  LUA_METHOD(GetSkillTypeValueName, type);
  if (type < 0 || type >= kinds) return std::nullopt;
  // Two kinds of failure are kept apart: no value for a number outside the range, an empty name
  // for a valid number without a timeline. With three names, 2 gives the third, 5 gives an empty
  // name and 13 gives no value.
  return static_cast<size_t>(type) < skillValueNames.size() ? skillValueNames[type] : "";
}

Ref<RoleSkillData> ModelSkillPlayer::FindSkillDataByName(const std::string& name) const {
  LUA_METHOD(FindSkillDataByName, name);
  return config && !name.empty() ? config->GetSkillData(name) : none;
}

bool ModelSkillPlayer::TryGetRoleSkill(const std::string& name, Out<Ref<RoleSkill>> skill) {
  LUA_METHOD(TryGetRoleSkill, name, skill);
  auto found = roleSkillDic_.find(name);
  if (found != roleSkillDic_.end()) {
    *skill = found->second;
    return true;
  }
  Ref<RoleSkillData> data = FindSkillDataByName(name);
  if (!data) return false;
  auto built = New<RoleSkill>(animation.lock(), owner_.lock(), data);
  // SetRunSpeed reaches only the skills already built, so a new one has to be given the current
  // speed here.
  built->SetRunSpeed(runSpeed);
  roleSkillDic_[name] = built;
  *skill = built;
  return true;
}

// Asking also builds the skill and keeps it, so a later play finds it ready; its resources aren't
// loaded by this.
bool ModelSkillPlayer::IsHaveSkill(int type) {
  LUA_METHOD(IsHaveSkill, type);
  Ref<RoleSkill> skill;
  return TryGetRoleSkill(GetSkillTypeValueName(type).value_or(""), skill);
}

void ModelSkillPlayer::SetRunSpeed(float speed) {
  LUA_METHOD(SetRunSpeed, speed);
  runSpeed = speed;
  for (const auto& [name, skill] : roleSkillDic_) skill->SetRunSpeed(speed);
}

void ModelSkillPlayer::Destory(bool DestroyAll) {
  LUA_METHOD(Destory, DestroyAll);
  // The play is stopped first, so that the routine doesn't go on running actions whose resources
  // are dropped below.
  StopPlay();
  curPlayingSkill_ = none;
  auto skills = roleSkillDic_;  // copied, since the rules may play something meanwhile
  if (DestroyAll) roleSkillDic_.clear();
  for (const auto& [name, skill] : skills) {
    skill->ExitSkill();
    skill->Destory();
  }
}

// How a timeline is played.

void ModelSkillPlayer::PlaySkillByEnum(int type, const FinishCallback& playFinishCb,
                                       const Delegate<void()>& preparePlayCb,
                                       const Delegate<void(float)>& updatePlayCb) {
  LUA_METHOD(PlaySkillByEnum, type, playFinishCb, preparePlayCb, updatePlayCb);
  std::optional<std::string> name = GetSkillTypeValueName(type);
  if (!name)
    TellDoubt("Timelines are numbered from 0 to " + std::to_string(kinds - 1) + ": there is no " +
              std::to_string(type));
  Ref<RoleSkill> skill;
  bool known = name && TryGetRoleSkill(*name, skill);
  if (known && owner_->running()) {
    return Begin(skill, playFinishCb, preparePlayCb, updatePlayCb);
  }
  if (type == 0) return;
  // The same callbacks go along to timeline 0. This recurses once at most, since the line above
  // returns for 0.
  if (name && !known) return PlaySkillByEnum(0, playFinishCb, preparePlayCb, updatePlayCb);
  // Reached when the timeline exists but the owner is off, or when the number is out of range.
  // Nothing will play, so whoever waits is told at once, with the finish callback before the
  // prepare callback.
  playFinishCb(Ref(this));
  preparePlayCb();
}

void ModelSkillPlayer::Begin(const Ref<RoleSkill>& skill, const FinishCallback& finishCb,
                             const Delegate<void()>& preparePlayCb,
                             const Delegate<void(float)>& updatePlayCb) {
  LUA_METHOD(Begin, skill, finishCb, preparePlayCb, updatePlayCb);
  // This must come before request_ is set, because StopPlay clears it.
  StopPlay();
  request_ = {skill, finishCb, preparePlayCb, updatePlayCb};
  playerAtor_ = YieldAniFinish(skill, finishCb, preparePlayCb, updatePlayCb);
  engine::start(*owner_.lock(), playerAtor_);
}

void ModelSkillPlayer::GoOn() {
  LUA_METHOD(GoOn);
  // A copy, since both Begin and End clear request_ while its skill and callbacks are still
  // needed.
  const Request request = request_;
  if (!request.skill || !playerAtor_.ended()) return;
  const Ref<RoleSkill> skill = request.skill;
  // A different current skill means that the routine ended while this one still waited for its
  // resources, so it has shown nothing yet.
  if (curPlayingSkill_ != skill || skill->skillData->bLoop) {
    return Begin(skill, request.finishCb, request.preparePlayCb, request.updatePlayCb);
  }
  const int play = plays_;
  // A timeline that plays once isn't repeated but taken straight to its end, so that its actions
  // reach their final state. The prepare callback follows only if it is still in the request, that
  // is, if it hasn't run before.
  skill->RunSkill(skill->GetDurcation());
  if (request.preparePlayCb) engine::guarded(skill->skillData->name, request.preparePlayCb);
  if (play == plays_) End(skill, request.finishCb);
}

void ModelSkillPlayer::End(const Ref<RoleSkill>& skill, const FinishCallback& finishCb) {
  LUA_METHOD(End, skill, finishCb);
  // Cleared before the callback, which may well begin the next play, as a hero's idling does;
  // clearing afterwards would wipe the new request.
  request_ = {};
  engine::guarded(skill->skillData->name, [&] { finishCb(Ref(this)); });
}

int ModelSkillPlayer::plays() const { LUA_GET(plays, plays_); }

void ModelSkillPlayer::StopPlay() {
  LUA_METHOD(StopPlay);
  // Stopping may come from a callback that the routine itself is running. The new count lets that
  // routine see, once the callback returns, that it has to leave.
  ++plays_;
  request_ = {};
  engine::stop(playerAtor_);
}

engine::Routine ModelSkillPlayer::YieldAniFinish(Ref<RoleSkill> skill, FinishCallback finishCb,
                                                 Delegate<void()> preparePlayCb,
                                                 Delegate<void(float)> updatePlayCb) {
  LUA_ROUTINE(YieldAniFinish, skill, finishCb, preparePlayCb, updatePlayCb);
  const std::string place = skill->skillData->name;  // the timeline's name for the log
  // True when this play has ended, because the rules were told something and play another timeline.
  auto replaced = [this, play = plays_] { return play != plays_; };

  skill->PrePareLoadRes();
  while (!skill->skillResIsOk()) co_await engine::nextFrame();
  // The previous timeline held its pose during the loading and gives way only now. Its exit can
  // reach the rules, hence the check that follows.
  if (curPlayingSkill_) curPlayingSkill_->ExitSkill();
  if (replaced()) co_return;
  curPlayingSkill_ = skill;
  do {
    skill->PlaySkill();
    co_await engine::nextFrame();
    // Time counts only while the model isn't paused, as for its clips and effects. In a
    // level it also slows down with them, as while the player aims.
    const bool isOfLevel = static_cast<bool>(refCast<ShootPreAniActionMgr>(owner_.lock()));
    auto clock = [=] { return isOfLevel ? engine::Time::now() : engine::Time::unscaledNow(); };
    // The clock starts anew in each round, after the first frame, so loading time doesn't count.
    // Time is added up frame by frame, so a change of speed affects only what follows: one second
    // at speed 1 and one at speed 2 make 3 at pace 1, not 4.
    double last = clock(), played = 0;
    auto elapsed = [&] {
      double before = std::exchange(last, clock());
      played += (last - before) * runSpeed * engine::paceOf(owner_.lock());
      return static_cast<float>(played);
    };
    if (preparePlayCb) {
      co_await engine::nextFrame();
      skill->RunSkill(elapsed());
      request_.preparePlayCb = none;  // called once, however often the object is hidden
      // The routine's own copy is emptied as well, so a looping timeline doesn't call it again in
      // the next round.
      engine::guarded(place, std::exchange(preparePlayCb, none));
      if (replaced()) co_return;
    }
    co_await engine::nextFrame();
    for (float now; (now = elapsed()) < skill->GetDurcation();) {
      engine::guarded(place, [&] { updatePlayCb(now); });
      if (replaced()) co_return;
      skill->RunSkill(now);
      co_await engine::nextFrame();
    }
    // The loop above leaves without running the time that reached the duration. With a duration of
    // 1 and frames at 0.98 and 1.01, this run is the one that lets the actions see the end.
    skill->RunSkill(elapsed());
    if (replaced()) co_return;
  } while (skill->skillData->bLoop);
  // A timeline that repeats doesn't get here while bLoop is set, so its finish callback stays
  // uncalled.
  End(skill, finishCb);
}

}  // namespace client
