#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/skill_class_type.h"

namespace client::Vorn::ShootingGame {

// Puts a tower where the player has aimed.
class SkillTower : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    Finish();
    auto characters = CharacterManager::Instance();
    if (characters->GetCharacterConfigById(info->param1).id == 0) return;  // the tower is unknown
    constexpr float heading = -135;
    // Without an aim the tower stands beside its caster, and not amid his enemies.
    engine::Vec3 place = releasePos != engine::Vec3() ? releasePos : PlaceOf(caster);
    auto tower = characters->CreateCharacter(info->param1, 1, place, heading, 1, 2.2f, 1, true, {});
    engine::Vec2i cells = info->TowerCells();
    tower->characterInfo.towerWidth = cells.x;
    tower->characterInfo.towerHeight = cells.y;
  }
  BOOST_DESCRIBE_CLASS(SkillTower, (BaseSkillObj), (), (), ())
};
const Skills::Entry<SkillTower> tower(ESkillClassType::Tower);

}  // namespace client::Vorn::ShootingGame
