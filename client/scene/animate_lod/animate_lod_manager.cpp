#include "client/scene/animate_lod/animate_lod_manager.h"

#include "client/core/manager_bodies.h"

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

void AnimateLodManager::Play() {
  LUA_METHOD(Play);
  for (auto& [level, animations] : animations_) {
    for (const auto& animation : Animations(animations)) {
      if (animation) animation->Play(level);
    }
  }
}

void AnimateLodManager::Stop() {
  LUA_METHOD(Stop);
  for (auto& [level, animations] : animations_) {
    for (const auto& animation : Animations(animations)) {
      if (animation) animation->Stop(level);
    }
  }
}

void AnimateLodManager::OnLODChanged(int lod) {
  LUA_METHOD(OnLODChanged, lod);
  for (auto& [level, animations] : animations_) {
    for (const auto& animation : Animations(animations)) {
      if (animation) level < lod ? animation->Stop(lod) : animation->Play(lod);
    }
  }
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
