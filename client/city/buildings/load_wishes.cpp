/*
 * Keeps waiting actions in the order of asking, one per name; Next hands out the oldest and needs
 * a list that isn't empty.
 */
#include "client/city/buildings/load_wishes.h"

namespace client {

void LoadWishes::Add(const std::string& what, const Delegate<void()>& act) {
  Forget(what);
  wishes_.push_back({what, act});
}

void LoadWishes::Forget(const std::string& what) {
  std::erase_if(wishes_, [&](const Wish& wish) { return wish.what == what; });
}

Delegate<void()> LoadWishes::Next() {
  Delegate<void()> next = wishes_.front().act;
  wishes_.erase(wishes_.begin());
  return next;
}

}  // namespace client
