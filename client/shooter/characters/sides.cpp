/*
 * Derives the opposing camp from a character's own; IsFoe compares it with the other's.
 */
#include "client/shooter/characters/sides.h"

#include "client/shooter/characters/cha_state.h"

namespace client::Vorn::ShootingGame {

std::optional<ECamp> FoesOf(const Ref<ChaState>& one) {
  ECamp own = one ? one->characterInfo.camp : ECamp::Neutral;
  if (own == ECamp::Neutral) return {};
  return own == ECamp::Our ? ECamp::Enemy : ECamp::Our;
}
bool IsFoe(const Ref<ChaState>& one, const Ref<ChaState>& other) {
  // A neutral or null `one` gives an empty optional, which equals no camp.
  return other && FoesOf(one) == other->characterInfo.camp;
}

}  // namespace client::Vorn::ShootingGame
