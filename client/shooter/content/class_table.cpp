/*
 * Loads the effects and sounds that fields name, choosing the manager by how the field's name
 * begins, so numbered fields such as effectId2 match too; numbers are effect ids, strings are
 * paths.
 */
#include "client/shooter/content/class_table.h"

#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {

void PrepareField(std::string_view name, int value) {
  if (name.starts_with("effectId") || name.starts_with("configEffectId"))
    ShootEffectManager::Instance()->PrepareByIds({value});
}
void PrepareField(std::string_view name, const std::string& value) {
  if (name.starts_with("audioPath")) ShootAudioManager::Instance()->Prepare(value);
  if (name.starts_with("configPrefabPath")) ShootEffectManager::Instance()->Prepare(value);
}

}  // namespace client::Vorn::ShootingGame
