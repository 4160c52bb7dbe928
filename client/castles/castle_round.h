#pragma once
#include "client/castles/lcastle.h"
#include "client/castles/rcastle.h"
#include "client/scene/pools/split_actors.h"

namespace client {

// A visit to all castles that live now, a few in each frame. Those that go meanwhile are left out.
//
//   CastleRound round(castles_);
//   while (Ref<LCastle> castle = round.Next()) {
//     castle->…;
//     if (round.IsFrameFull()) co_await engine::nextFrame();
//   }
class CastleRound {
 public:
  using Castles = SplitActors<int64_t, LCastle, RCastle>;

  explicit CastleRound(const Castles& castles) : castles_(castles) {
    for (const auto& [uid, castle] : castles.alive) uids_.push_back(uid);
  }

  Ref<LCastle> Next() {
    while (next_ < uids_.size()) {
      if (Ref<LCastle> castle = castles_.Find(uids_[next_++])) return castle;
    }
    return none;
  }
  // Called for each castle that cost time.
  bool IsFrameFull() { return ++worked_ % GameDefine::MAX_PROCESS_CASLTE_COUNT_ONEFRAME == 0; }

 private:
  const Castles& castles_;
  std::vector<int64_t> uids_;
  size_t next_ = 0;
  int worked_ = 0;
};

}  // namespace client
