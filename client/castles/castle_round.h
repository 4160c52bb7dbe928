#pragma once
#include "client/castles/castle_manager.h"

namespace client {

// A visit to all castles that live now, a few in each frame. Those that go meanwhile are left out.
//
//   Round round(*this);
//   while (Ref<LCastle> castle = round.Next()) {
//     castle->…;
//     if (round.IsFrameFull()) co_await engine::nextFrame();
//   }
class CastleManager::Round {
 public:
  explicit Round(const CastleManager& castles) : castles_(castles) {
    for (const auto& [uid, castle] : castles.castles_.alive) uids_.push_back(uid);
  }

  Ref<LCastle> Next() {
    while (next_ < uids_.size()) {
      if (Ref<LCastle> castle = castles_.castles_.Find(uids_[next_++])) return castle;
    }
    return none;
  }
  // Called for each castle that cost time.
  bool IsFrameFull() { return ++worked_ % GameDefine::MAX_PROCESS_CASLTE_COUNT_ONEFRAME == 0; }

 private:
  const CastleManager& castles_;
  std::vector<int64_t> uids_;
  size_t next_ = 0;
  int worked_ = 0;
};

}  // namespace client
