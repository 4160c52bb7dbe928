// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/shooter/controls/universal_button.h"
#include "client/shooter/level/shoot_game_manager.h"

// The second argument is the name that the rules use, so it must keep its spelling even when the
// C++ member is renamed.
LUA_FIELD(client::Vorn::ShootingGame::ShootGameManager, _ShootCamera, shootCamera_);
LUA_FIELD(client::Vorn::ShootingGame::UniversalButton, _scaleDownTween, scaleDownTween_);
LUA_FIELD(client::Vorn::ShootingGame::UniversalButton, cachedSkillCanceller, cachedSkillCanceller_);
