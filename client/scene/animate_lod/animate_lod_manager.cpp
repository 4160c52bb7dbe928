#include "client/scene/animate_lod/animate_lod_manager.h"

#include "client/core/manager_bodies.h"
#include "engine/base/log.h"

namespace client::Vorn::AnimateLOD {

void AnimateLodManager::Register(int lod, const Ref<AbstractAnimateLOD>& abstractAnimate) {
  LUA_METHOD(Register, lod, abstractAnimate);
  animations_[lod].emplace_back(abstractAnimate);
  if (curLod_ >= lod) abstractAnimate->Play(curLod_);
}

void AnimateLodManager::UnRegister(int lod, const Ref<AbstractAnimateLOD>& abstractAnimate) {
  LUA_METHOD(UnRegister, lod, abstractAnimate);
  if (Animations* animations = animations_.find(lod)) std::erase(*animations, abstractAnimate);
}

// They may come and go meanwhile, and one that fails costs only itself.
template <class Action>
void AnimateLodManager::Each(Action action) {
  for (auto& [level, animations] : animations_) {
    for (const auto& animation : Animations(animations)) {
      engine::guarded("AnimateLodManager", [&] {
        if (Ref<AbstractAnimateLOD> alive = animation) action(*alive, level);
      });
    }
  }
}

void AnimateLodManager::Play() {
  LUA_METHOD(Play);
  Each([](AbstractAnimateLOD& animation, int level) { animation.Play(level); });
}

void AnimateLodManager::Stop() {
  LUA_METHOD(Stop);
  Each([](AbstractAnimateLOD& animation, int level) { animation.Stop(level); });
}

void AnimateLodManager::OnLODChanged(int lod) {
  LUA_METHOD(OnLODChanged, lod);
  Each([&](AbstractAnimateLOD& animation, int level) {
    level < lod ? animation.Stop(lod) : animation.Play(lod);
  });
  curLod_ = lod;
}

void AnimateLodManager::Destroy() {
  LUA_METHOD(Destroy);
  ModuleManager::Destroy();
  curLod_ = -1;
  animations_.clear();
}

}  // namespace client::Vorn::AnimateLOD

template class client::ManagerBase<client::Vorn::AnimateLOD::AnimateLodManager>;
template class client::ModuleManager<client::Vorn::AnimateLOD::AnimateLodManager>;
