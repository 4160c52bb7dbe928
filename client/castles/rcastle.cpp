#include "client/castles/rcastle.h"

#include <algorithm>

namespace client {

RCastle::RCastle() { LUA_CONSTRUCTOR(RCastle); }

void RCastle::ResignDiableTarget(const Ref<ITargetDisAble>& target) {
  LUA_METHOD(ResignDiableTarget, target);
  targetDisAble_.emplace_back(target);
}

void RCastle::UnResignDiableTarget(const Ref<ITargetDisAble>& target) {
  LUA_METHOD(UnResignDiableTarget, target);
  auto found = std::find(targetDisAble_.begin(), targetDisAble_.end(), target);
  if (found != targetDisAble_.end()) targetDisAble_.erase(found);
}

void RCastle::ExcuteTargetDisAble() {
  LUA_METHOD(ExcuteTargetDisAble);
  for (const auto& target : std::vector(targetDisAble_)) {  // they may leave meanwhile
    if (target) target->TargetDisAble();
  }
}

void RCastle::Disable() {
  LUA_METHOD(Disable);
  RActor::Disable();
  ExcuteTargetDisAble();
  targetDisAble_.clear();
}

}  // namespace client
