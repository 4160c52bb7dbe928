/*
 * Draws bent lines from an army to a target and ends them after some seconds. TakeValues reads the
 * request, ResLoadBack collects the model's line renderers, and Tick finds both ends anew, draws
 * and counts the time.
 */
#include "client/battle/armies/effects/arm_line_effect.h"

#include "client/battle/armies/effects/effect_target.h"
#include "client/core/logger.h"

namespace client {

using engine::Vec3;

void ArmLineEffect::SetEffectData(int64_t uid, const std::string& path, float scale,
                                  const Args& parms) {
  LUA_METHOD(SetEffectData, uid, path, scale, parms);
  // Reset before the base class runs, which may call Tick at once; old seconds could end the new
  // effect there.
  curTime_ = 0;
  ArmEffectBase::SetEffectData(uid, path, scale, parms);
}

// A line to another target counts its seconds anew.
void ArmLineEffect::TakeValues(const Args& parms) {
  LUA_METHOD(TakeValues, parms);
  if (parms.size() != 4) {
    return Logger::LogError(
        "---> a line from an army takes four values: the target's uid, seconds, and an offset at "
        "each end");
  }
  auto target = parms.Get<int64_t>(0);
  if (std::exchange(target_, target) != target) curTime_ = 0;
  // Forgets the old end, so no line is drawn to a former target's place.
  end_.reset();
  closeTime_ = parms.Get<float>(1);
  mOffset_ = parms.Get<Vec3>(2);
  tarOffset_ = parms.Get<Vec3>(3);
}
void ArmLineEffect::ResLoadBack() {
  LUA_METHOD(ResLoadBack);
  auto lines = effectObject_->object()->allInChildren<engine::LineRenderer>(true);
  lines_.assign(lines.begin(), lines.end());
}

void ArmLineEffect::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ArmEffectBase::Tick(deltaTime);
  if (closeTime_ < 0 || !effectObject_ || lines_.empty()) return;
  Ref<LArm> army = ArmManager::Instance()->GetArmy(armId);
  if (!army) return;
  // If the target's place can't be found, the line keeps its last known end.
  if (auto target = PlaceOfTarget(target_)) end_ = target;
  if (end_) Draw(*end_ - army->GetCurPosition() + tarOffset_);
  curTime_ += deltaTime;
  if (closeTime_ <= curTime_) currStage = ArmEffectStage::WaitReceive;
}

// Draws the lines with two inner points, near which they bend.
void ArmLineEffect::Draw(Vec3 end) {
  LUA_METHOD(Draw, end);
  constexpr float bend = 0.2f;
  // From 0 to 10 the points lie at 0, 2, 8 and 10.
  Vec3 part = (end - mOffset_) * bend;
  for (const Weak<engine::LineRenderer>& line : lines_) {
    if (line) line->points = {mOffset_, mOffset_ + part, end - part, end};
  }
}

}  // namespace client
