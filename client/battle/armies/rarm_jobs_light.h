#pragma once
#include "client/battle/armies/rarm_group.h"

namespace client {

// Works out which groups of an army lie ahead of which. For developers, who compare how
// fast armies march.
class RArmJobsLight : public Object {
 public:
  static constexpr int MAX_GROUP_PER_ARM = 6;
  static inline bool isUSE_JOBS = false;

  // Tells whether a point lies within 30 degrees of a direction.
  class Caculate {
   public:
    static constexpr float FACING_COSINE_VAL = 0.8660254f;
    static bool IsFacingBurst(engine::Vec3 pos, engine::Vec3 dir, engine::Vec3 target,
                              float cosine);
  };

  // These steps of a frame are called in this order.
  void InitDataBuf(const Ref<LiveList<Ref<RArmGroup>>>& groups, engine::Vec3 armMoveDir);
  void StartJob();
  void AfterJob();
  void Destroy();
  // Called when the groups' work is done; does nothing until the rules replace it.
  void SetAllGroupData();
  void FiniDataBuf();

  // For each group: the groups ahead of it, with one bit for each, and the direction in
  // which it lags.
  const std::vector<int>& resultVec() const { return results_; }
  const std::vector<engine::Vec3>& normalizeVec() const { return lagDirections_; }
  BOOST_DESCRIBE_CLASS(RArmJobsLight, (Object), (MAX_GROUP_PER_ARM, isUSE_JOBS), (), ())

 private:
  int count_ = 0;
  engine::Vec3 direction_;
  std::vector<engine::Vec3> places_, lags_, lagDirections_;
  std::vector<int> results_;
};

}  // namespace client
