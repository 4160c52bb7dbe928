#include "client/battle/armies/rarm_jobs_light.h"

namespace client {

using engine::Vec3;

LUA_EXPOSE(RArmJobsLight::Caculate, IsFacingBurst);

bool RArmJobsLight::Caculate::IsFacingBurst(Vec3 pos, Vec3 dir, Vec3 target, float cosine) {
  return cosine <= engine::dot(dir, engine::normalized(target - pos));
}

void RArmJobsLight::InitDataBuf(const Ref<LiveList<Ref<RArmGroup>>>& groups, Vec3 armMoveDir) {
  LUA_METHOD(InitDataBuf, groups, armMoveDir);
  job_.wait();  // it reads what changes here
  int count = static_cast<int>(groups->size());
  if (std::exchange(count_, count) != count) {
    places_ = engine::NativeArray<Vec3>(count);
    lags_ = engine::NativeArray<Vec3>(count);
    lagDirections_ = engine::NativeArray<Vec3>(count);
    results_ = engine::NativeArray<int>(count);
  }
  direction_ = armMoveDir;
  for (int i = 0; i < count; ++i) {
    places_[i] = (*groups)[i]->GetCurrPos();
    lags_[i] = (*groups)[i]->GetMidDir();
  }
}

void RArmJobsLight::StartJob() {
  LUA_METHOD(StartJob);
  if (count_ < 2) return;
  job_ = engine::parallelFor(count_, 1, [this](int i) {
    uint32_t ahead = 0;
    for (int j = 0; j < count_; ++j) {
      bool isAhead = j != i && Caculate::IsFacingBurst(places_[i], direction_, places_[j],
                                                       Caculate::FACING_COSINE_VAL);
      if (isAhead) ahead |= 1u << j % 32;
    }
    results_[i] = static_cast<int>(ahead);
    lagDirections_[i] = engine::normalized(lags_[i]);
  });
}

void RArmJobsLight::AfterJob() {
  LUA_METHOD(AfterJob);
  job_.wait();
  if (count_ > 1) SetAllGroupData();
}
void RArmJobsLight::SetAllGroupData() { LUA_METHOD(SetAllGroupData); }

void RArmJobsLight::Destroy() {
  LUA_METHOD(Destroy);
  FiniDataBuf();
}
void RArmJobsLight::FiniDataBuf() {
  LUA_METHOD(FiniDataBuf);
  job_.wait();
  count_ = 0;
  for (auto* array : {&places_, &lags_, &lagDirections_}) *array = engine::NativeArray<Vec3>();
  results_ = engine::NativeArray<int>();
}

}  // namespace client
