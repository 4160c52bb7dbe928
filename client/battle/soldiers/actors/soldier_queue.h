#pragma once
#include <map>
#include <unordered_map>

#include "client/core/object.h"

namespace client {

class Soldier;

// Soldiers who wait for a model, in the order in which they came. There may be
// thousands of them, of whom a few leave in each frame.
struct SoldierQueue {
  SoldierQueue();
  ~SoldierQueue();

  bool empty() const { return soldiers_.empty(); }
  void Add(const Ref<Soldier>& soldier);  // puts a soldier at the end, also when he waits already
  void Remove(const Soldier& soldier);
  Ref<Soldier> Take();  // the first soldier, or none
  void Clear();

 private:
  // Soldiers by turn, with their BodyUID.
  std::map<int64_t, std::pair<int, Ref<Soldier>>> soldiers_;
  std::unordered_map<int, int64_t> turns_;  // the soldiers' turns, by BodyUID
  int64_t turn_ = 0;
};

}  // namespace client
