/*
 * Casting creates the tower character named by the skill's param1 and gives it its size in cells,
 * all in the starting call.
 */
#include "client/shooter/content/skill_tower.h"

#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/skill_class_type.h"

namespace client::Vorn::ShootingGame {

namespace {

const ClassTable<BaseSkillObj>::Entry<SkillTower> entry(ESkillClassType::Tower);

}  // namespace

int SkillTower::Cells(float size) {
  LUA_STATIC(SkillTower, Cells, size);
  // A size of 0 or less still gives 1, so a tower takes up at least one cell each way.
  return std::max(1, engine::toInt(size));
}

void SkillTower::DoStart() {
  LUA_METHOD(DoStart);
  BaseSkillObj::DoStart();
  // Finishing comes before the check below, so a skill with an unknown tower still ends, just
  // without creating anything.
  Finish();
  auto characters = CharacterManager::Instance();
  if (characters->GetCharacterConfigById(info->param1).id == 0) return;  // unknown
  constexpr float heading = -135;
  // Without an aim it stands beside its user, and not amid whom he fights.
  engine::Vec3 place = releasePos != engine::Vec3() ? releasePos : PlaceOf(caster);
  auto tower = characters->CreateCharacter(info->param1, 1, place, heading, 1, 2.2f, 1, true, {});
  tower->characterInfo.towerWidth = Cells(info->releaseParam1);
  tower->characterInfo.towerHeight = Cells(info->releaseParam2);
}

}  // namespace client::Vorn::ShootingGame
