#include "client/shooter/content/skill_passive_add_buff.h"

#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/skill_class_type.h"
#include "client/shooter/level/utils.h"

namespace client::Vorn::ShootingGame {

namespace {

const Skills::Entry<SkillPassiveAddBuff> entry(ESkillClassType::PassiveSkill);

// Whether a buff is for one character alone, who has it from the start, so that nobody who comes
// later may want it.
bool IsPersonal(const BuffInfo& info) {
  return Is(info.targetType, EBuffTargetType::Self) ||
         Is(info.targetType, EBuffTargetType::MainPlayer);
}

}  // namespace

void OfferBuffs(const BaseSkillObj& skill) {
  auto buffs = ShootBuffManager::Instance();
  auto characters = CharacterManager::Instance();
  for (int id : {skill.info->buffId1, skill.info->buffId2, skill.info->buffId3}) {
    if (id == 0) continue;
    auto buff = buffs->CreateBuffObj(id);
    if (buff->isFinish) continue;  // an unknown buff
    buff->releaser = skill.caster;
    if (buff->buffInfo.duration <= 0 && !IsPersonal(buff->buffInfo))
      buffs->CachePassiveSkillBuff(buff);
    // Bystanders are asked, too, since the configuration may mean them.
    for (const auto& side : {characters->ourChars, characters->enemysChars}) {
      for (const auto& one : side) buffs->JudgeAddPassiveBuff(one, buff);
    }
  }
}

void SkillPassiveAddBuff::DoStart() {
  LUA_METHOD(DoStart);
  isFinish = true;
  if (Is(info->skillType, ESkillType::Active)) PlayVoice();
  OfferBuffs(*this);
}

}  // namespace client::Vorn::ShootingGame
