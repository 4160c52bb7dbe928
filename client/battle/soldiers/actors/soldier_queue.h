#pragma once
#include <map>
#include <unordered_map>

#include "client/core/object.h"

namespace client {

class Soldier;

// Soldiers who wait for a model, in the order in which they came. There may be thousands of them, of whom a few
// leave in each frame.
struct SoldierQueue {
  SoldierQueue();
  ~SoldierQueue();

  bool empty() const { return soldiers_.empty(); }
  void Add(const Ref<Soldier>& soldier);  // to the end, also when he waits already
  void Remove(const Soldier& soldier);
  Ref<Soldier> Take();  // the first one, or none
  void Clear();

 private:
  std::map<int64_t, std::pair<int, Ref<Soldier>>> soldiers_;  // by turn, with their body's uid
  std::unordered_map<int, int64_t> turns_;                    // by that uid
  int64_t turn_ = 0;
};

}  // namespace client
