/*
 * Finds out for each group of an army which others lie ahead of it, and in which direction it lags
 * behind its place. InitDataBuf copies places and lags out of the groups, so StartJob works on
 * these copies alone and fills the results, where an index stands for the group's position in the
 * list. With fewer than two groups the results stay zero.
 */
#include "client/battle/armies/rarm_jobs_light.h"

namespace client {

using engine::Vec3;

LUA_EXPOSE(RArmJobsLight::Caculate, IsFacingBurst);

bool RArmJobsLight::Caculate::IsFacingBurst(Vec3 pos, Vec3 dir, Vec3 target, float cosine) {
  return cosine <= engine::dot(dir, engine::normalized(target - pos));
}

void RArmJobsLight::InitDataBuf(const Ref<LiveList<Ref<RArmGroup>>>& groups, Vec3 armMoveDir) {
  LUA_METHOD(InitDataBuf, groups, armMoveDir);
  FiniDataBuf();
  direction_ = armMoveDir;
  for (const Ref<RArmGroup>& group : *groups) {
    ++count_;
    places_.push_back(group->GetCurrPos());
    lags_.push_back(group->GetMidDir());
  }
  lagDirections_.resize(count_);
  results_.resize(count_);
}

void RArmJobsLight::StartJob() {
  LUA_METHOD(StartJob);
  if (count_ < 2) return;
  for (int i = 0; i < count_; ++i) {
    uint32_t ahead = 0;
    for (int j = 0; j < count_; ++j) {
      bool isAhead = j != i && Caculate::IsFacingBurst(places_[i], direction_, places_[j],
                                                       Caculate::FACING_COSINE_VAL);
      // In a column led by group 0, group 1 gets 1 and group 2 gets 3, which is bits 0 and 1. The
      // remainder is taken before the shift and keeps it within 32 bits.
      if (isAhead) ahead |= 1u << j % 32;
    }
    results_[i] = static_cast<int>(ahead);
    lagDirections_[i] = engine::normalized(lags_[i]);
  }
}

void RArmJobsLight::AfterJob() {
  LUA_METHOD(AfterJob);
  if (count_ > 1) SetAllGroupData();
}
void RArmJobsLight::SetAllGroupData() { LUA_METHOD(SetAllGroupData); }

void RArmJobsLight::Destroy() {
  LUA_METHOD(Destroy);
  FiniDataBuf();
}
void RArmJobsLight::FiniDataBuf() {
  LUA_METHOD(FiniDataBuf);
  count_ = 0;
  for (auto* list : {&places_, &lags_, &lagDirections_}) list->clear();
  results_.clear();
}

}  // namespace client
