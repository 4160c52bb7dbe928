#pragma once
#include <optional>

#include "client/shooter/characters/character_info.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// Whom a character fights. The player's side and the enemies fight each other; a neutral one fights
// nobody, and nobody fights it. Both questions ask for the sides of this moment: characters may
// change theirs.
std::optional<ECamp> FoesOf(const Ref<ChaState>& one);
bool IsFoe(const Ref<ChaState>& one, const Ref<ChaState>& other);

}  // namespace client::Vorn::ShootingGame
