/*
 * Keeps waiting soldiers in two maps that mirror each other, turn to soldier and BodyUID to turn,
 * so that both the first and a given soldier are found without a search. Every change must touch
 * both.
 */
#include "client/battle/soldiers/actors/soldier_queue.h"

#include "client/battle/soldiers/actors/soldier.h"

namespace client {

SoldierQueue::SoldierQueue() = default;
SoldierQueue::~SoldierQueue() = default;

void SoldierQueue::Add(const Ref<Soldier>& soldier) {
  // With A at turn 0 and B at 1, adding A again gives him turn 2, and B is first.
  Remove(*soldier);
  turns_[soldier->BodyUID] = turn_;
  soldiers_[turn_++] = {soldier->BodyUID, soldier};
}

void SoldierQueue::Remove(const Soldier& soldier) {
  auto turn = turns_.find(soldier.BodyUID);
  if (turn == turns_.end()) return;
  soldiers_.erase(turn->second);
  turns_.erase(turn);
}

Ref<Soldier> SoldierQueue::Take() {
  if (empty()) return none;
  auto [uid, soldier] = soldiers_.extract(soldiers_.begin()).mapped();
  turns_.erase(uid);
  return soldier;
}

void SoldierQueue::Clear() {
  soldiers_.clear();
  turns_.clear();
}

}  // namespace client
