#include "client/castles/rcastle.h"

namespace client {

RCastle::RCastle() { LUA_CONSTRUCTOR(RCastle); }

void RCastle::ResignDiableTarget(const Ref<ITargetDisAble>& target) {
  LUA_METHOD(ResignDiableTarget, target);
  targetDisAble_.Add(target);
}

void RCastle::UnResignDiableTarget(const Ref<ITargetDisAble>& target) {
  LUA_METHOD(UnResignDiableTarget, target);
  targetDisAble_.Remove(target);
}

void RCastle::ExcuteTargetDisAble() {
  LUA_METHOD(ExcuteTargetDisAble);
  targetDisAble_.Tell([](ITargetDisAble& target) { target.TargetDisAble(); });
}

void RCastle::Disable() {
  LUA_METHOD(Disable);
  RActor::Disable();
  ExcuteTargetDisAble();
  targetDisAble_.Clear();
}

}  // namespace client
