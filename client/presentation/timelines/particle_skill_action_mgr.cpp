/*
 * Plays the entering and leaving timelines of particles through the base class, with the caller's
 * callback for the end.
 */
#include "client/presentation/timelines/particle_skill_action_mgr.h"

#include "engine/base/record.h"

namespace client {

void ParticleSkillActionMgr::PlayEnter(const Delegate<void()>& allPlayFinshCb,
                                       bool finishPlayIdle) {
  LUA_METHOD(PlayEnter, allPlayFinshCb, finishPlayIdle);
  // Always false, whatever the caller passes, so that no idling is asked for after the effect.
  PlayModelSkill(static_cast<int>(ParticleSkillType::Enter), allPlayFinshCb, none, false, none);
}

void ParticleSkillActionMgr::PlayExit(const Delegate<void()>& allPlayFinshCb, bool finishPlayIdle) {
  LUA_METHOD(PlayExit, allPlayFinshCb, finishPlayIdle);
  PlayModelSkill(static_cast<int>(ParticleSkillType::Exit), allPlayFinshCb, none, false, none);
}

REGISTER_TYPE(ParticleSkillActionMgr);

}  // namespace client
