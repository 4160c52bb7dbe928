/*
 * Keeps weak references to the animations, in lists by base level, and passes orders on to them.
 * Play, Stop and OnLODChanged first note in playsFrom_ from which level on animations play, and
 * then go through the lists with Each. Register compares a newcomer with the same mark, so it
 * needs no order of its own.
 */
#include "client/scene/animate_lod/animate_lod_manager.h"

#include "client/core/manager_bodies.h"
#include "engine/base/log.h"

namespace client::Vorn::AnimateLOD {

void AnimateLodManager::Register(int lod, const Ref<AbstractAnimateLOD>& abstractAnimate) {
  LUA_METHOD(Register, lod, abstractAnimate);
  animations_[lod].emplace_back(abstractAnimate);
  // After OnLODChanged(3), a newcomer of level 4 plays at once, while one of level 2 is told
  // nothing.
  if (lod >= playsFrom_) abstractAnimate->Play(lod);
}

void AnimateLodManager::UnRegister(int lod, const Ref<AbstractAnimateLOD>& abstractAnimate) {
  LUA_METHOD(UnRegister, lod, abstractAnimate);
  if (Animations* animations = animations_.find(lod)) std::erase(*animations, abstractAnimate);
}

// Calls `action` for all animations. They may come and go meanwhile, and one that fails
// doesn't keep the others from their turn.
template <class Action>
void AnimateLodManager::Each(Action action) {
  for (auto& [level, animations] : animations_) {
    // Walks a copy, since a change to the list itself would invalidate the loop's iterators.
    for (const auto& animation : Animations(animations)) {
      engine::guarded("AnimateLodManager", [&] {
        // An animation that has died since the copy was made gives an empty reference and is
        // passed over.
        if (Ref<AbstractAnimateLOD> alive = animation) action(*alive, level);
      });
    }
  }
}

void AnimateLodManager::Play() {
  LUA_METHOD(Play);
  // With the lowest possible number, newcomers of any level pass the test in Register.
  playsFrom_ = std::numeric_limits<int>::min();
  Each([](AbstractAnimateLOD& animation, int level) { animation.Play(level); });
}

void AnimateLodManager::Stop() {
  LUA_METHOD(Stop);
  playsFrom_ = never;
  Each([](AbstractAnimateLOD& animation, int level) { animation.Stop(level); });
}

void AnimateLodManager::OnLODChanged(int lod) {
  LUA_METHOD(OnLODChanged, lod);
  playsFrom_ = lod;
  Each([&](AbstractAnimateLOD& animation, int level) {
    // With a lod of 3, level 2 stops while 3 and 4 play. The animations get the new lod here, not
    // their base level as in Play and Stop.
    level < lod ? animation.Stop(lod) : animation.Play(lod);
  });
}

void AnimateLodManager::Destroy() {
  LUA_METHOD(Destroy);
  playsFrom_ = never;
  animations_.clear();
}

}  // namespace client::Vorn::AnimateLOD

// Creates the base templates' members in this file, from the bodies in manager_bodies.h.
template class client::ManagerBase<client::Vorn::AnimateLOD::AnimateLodManager>;
template class client::ModuleManager<client::Vorn::AnimateLOD::AnimateLodManager>;
