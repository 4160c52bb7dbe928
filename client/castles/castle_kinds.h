#pragma once
#include <algorithm>
#include <array>

#include "client/castles/castle_manager.h"

// The kinds of castles (`LCastle::CastleType`) are the rules' own. These differ in more than looks.
namespace client::CastleKinds {

constexpr int newCity = 165;  // city of a player who has no land yet

constexpr bool ShowsThroughFog(int kind) { return kind >= 150 && kind <= 158; }
// Whether other castles and armies stay off the ground of a castle of this kind.
constexpr bool KeepsGround(int kind) { return kind != 150; }
// Whether the large model that stands for a castle of this kind from high above grows less than
// others.
constexpr bool GrowsLess(int kind) { return kind >= 151 && kind <= 153; }
// Whether the place of a castle of this kind depends on whose land that is, too.
constexpr bool NeedsLand(int kind) {
  constexpr std::array all{newCity, 166, CastleManager::PlayersCity, 305, 306, 307};
  return std::ranges::find(all, kind) != all.end();
}

}  // namespace client::CastleKinds
