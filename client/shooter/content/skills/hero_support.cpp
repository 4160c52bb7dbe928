// Skills that strengthen the heroes' side.
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/content/buffs/buff_sabrene.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/skill_class_type.h"
#include "client/shooter/content/skill_passive_add_buff.h"
#include "client/shooter/content/skills/performed_skill.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/effect_entity.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

// Lets the hero's attacks mark the enemies that they hit. The skill lasts as long as the hero.
class SkillSabrenePassive : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    // The answer isn't used, since a frame holds nothing else to do: the call alone ties the skill
    // to the hero's life.
    CasterLives();
  }
  void OnHitBefore(const Ref<DamageInfo>& damageInfo) override {
    LUA_METHOD(OnHitBefore, damageInfo);
    Ref<ChaState> target = damageInfo->defender;
    // Damage of another type leaves no mark, and a hit may have no defender, so both are checked
    // before a buff is made.
    if (damageInfo->damageType != EDamageType::Attack || !target) return;
    auto buff = BuffFor(target, info->buffId1, caster);
    // The mark gets its numbers from this skill before AddBuff takes it. That is why GiveBuff,
    // which makes and adds in one go, doesn't fit here. A buff of another class is added as it was
    // made.
    if (auto mark = refCast<BuffSabrene>(buff)) {
      mark->configDamagePer = engine::toInt(info->damagePer);
      mark->configFixedDamage = info->fixedDamage;
    }
    target->AddBuff(buff);
  }
  BOOST_DESCRIBE_CLASS(SkillSabrenePassive, (BaseSkillObj), (), (), ())
};
const Skills::Entry<SkillSabrenePassive> sabrenePassive(ESkillClassType::SabrenePassiveSkill);

// Gives a buff, now and then, when the hero is hurt. The skill lasts as long as the hero.
class SkillKestrovaAI : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    // Despite its name this is the time left until the next buff may come. It runs on below 0,
    // where OnBeHurtBefore lets a buff through.
    timeElapsed -= deltaTime;
    CasterLives();
  }
  void OnBeHurtBefore(const Ref<DamageInfo>& damageInfo) override {
    LUA_METHOD(OnBeHurtBefore, damageInfo);
    if (timeElapsed > 0 || damageInfo->isHeal) return;
    // With a cooldown of 5, hurts in the next 5 seconds bring no buff; the first one after that
    // does, and starts the count again. Healing is turned away above, so it doesn't use up the
    // cooldown.
    timeElapsed = info->cooldown;
    // Without this buff the skill serves its caster alone; with it, the living heroes of his camp.
    if (!caster->HasBuff(104701)) {
      GiveBuff(caster, info->buffId1, caster);
      return;
    }
    for (const auto& hero : Heroes(caster->characterInfo.camp))
      GiveBuff(hero, info->buffId1, caster);
  }
  BOOST_DESCRIBE_CLASS(SkillKestrovaAI, (BaseSkillObj), (), (), ())
};
const Skills::Entry<SkillKestrovaAI> kestrovaAI(ESkillClassType::KestrovaAISkill);

// Gives the hero a buff.
class SkillTamsielActive : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    auto buff = BuffFor(caster, info->buffId1, caster);
    // The duration is changed before AddBuff gets the buff: 5 seconds become 10.
    if (caster->HasBuff(104801)) buff->buffInfo.duration *= 2;
    caster->AddBuff(buff);
    isFinish = true;
  }
  BOOST_DESCRIBE_CLASS(SkillTamsielActive, (BaseSkillObj), (), (), ())
};
const Skills::Entry<SkillTamsielActive> tamsiel(ESkillClassType::TamsielActiveSkill);

// Gives a shield to the weakest hero, or to all.
class SkillBrovikActive : public PerformedSkill<> {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    // The clock moves first, since the At calls below ask whether it has come to their moment.
    Advance(deltaTime);
    if (At(configLogicTime)) {
      if (!CasterLives()) return;
      PlaySound(audioPath1);
      // The first argument of this buff is the factor for the shield. With it the search for the
      // weakest hero falls away.
      if (auto stronger = caster->GetBuffObj(104501)) {
        for (const auto& hero : Heroes(caster->characterInfo.camp)) Shield(hero, stronger->Arg(0));
      } else if (auto hero = Weakest()) {
        GiveBuff(hero, info->buffId1, caster);
      }
    }
    if (At(info->skillAnimDuration)) LetGo();
    // The later of the two moments ends the skill, so that neither step is lost. With an animation
    // of 1 second it ends at 1; with one of 0.2 it ends at 0.3, when the shield has come.
    if (At(std::max(configLogicTime, info->skillAnimDuration))) isFinish = true;
  }

  float configLogicTime = 0.3f;  // moment at which the shield comes
  std::string audioPath1 = "Audio/shoot_role5130_skill1_1";
  BOOST_DESCRIBE_CLASS(SkillBrovikActive, (PerformedSkill), (configLogicTime, audioPath1), (), ())

 private:
  void Shield(const Ref<ChaState>& hero, int factor) const {
    LUA_METHOD(Shield, hero, factor);
    auto buff = BuffFor(hero, info->buffId1, caster);
    // A shield of 100 with a factor of 2 becomes 200. A buff without propInfo has no shield to
    // multiply and is given as it is.
    if (buff->propInfo) buff->propInfo->shield *= factor;
    hero->AddBuff(buff);
  }
  // The hero with the smallest share of life; the player, if others have the same.
  Ref<ChaState> Weakest() const {
    LUA_METHOD(Weakest);
    Ref<ChaState> weakest;
    int least = 0;
    for (const auto& hero : Heroes(caster->characterInfo.camp)) {
      // The share is counted in ten-thousandths: 450 of 600 hit points give 7500. The cast keeps
      // the division from dropping the fraction, and whole numbers let nearly equal shares count
      // as the same.
      int share = engine::toInt(hero->resource->hp /
                                static_cast<float>(hero->property()->HPLimit()) * 10000);
      // If a teammate and the player both stand at 5000, the player wins in either order: he
      // replaces the teammate, but the teammate doesn't replace him.
      bool isWeaker =
          share < least || (share == least && hero->characterInfo.chaType == EChaType::MainPlayer);
      if (weakest && least != 0 && !isWeaker) continue;
      weakest = hero;
      least = share;
    }
    return weakest;
  }
};
const Skills::Entry<SkillBrovikActive> brovik(ESkillClassType::BrovikActiveSkill);

// Skills of teammates that offer their buffs as a passive skill does, but each time that
// somebody uses them.
class SkillEagleAI : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    OfferBuffs(*this);
    // The offer is made within DoStart, so nothing is left to wait for and the skill ends in the
    // call that began it.
    isFinish = true;
  }
  BOOST_DESCRIBE_CLASS(SkillEagleAI, (BaseSkillObj), (), (), ())
};
const Skills::Entry<SkillEagleAI> eagleAI(ESkillClassType::EagleAISkill);

class SkillPalmedaAI : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    PlaySound(audioPath1);
    OfferBuffs(*this);
    isFinish = true;
  }

  std::string audioPath1 = "Audio/shoot_role0200_skill2";
  BOOST_DESCRIBE_CLASS(SkillPalmedaAI, (BaseSkillObj), (audioPath1), (), ())
};
const Skills::Entry<SkillPalmedaAI> palmedaAI(ESkillClassType::PalmedaAISkill);

// Throws a healing to the player when he has lost half of his hit points.
class SkillUlvessaAI : public PerformedSkill<> {
 public:
  bool MeetConditions() override {
    LUA_METHOD(MeetConditions);
    Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
    // Half counts as well: with a limit of 1000 the skill may begin at 500 hit points. The test
    // for a missing player must stay first, since the others read from him.
    return player && !IsFoe(caster, player) &&
           player->resource->hp <= player->property()->HPLimit() / 2 &&
           BaseSkillObj::MeetConditions();
  }
  void DoStart() override {
    LUA_METHOD(DoStart);
    PerformedSkill::DoStart();
    configEffectPath1 = info->resPath1;
    configEffectPath2 = info->resPath2;
    // Both numbers are healing here, though the table keeps them in its damage columns. Heal reads
    // these copies when the throw lands.
    fixedDamage = info->fixedDamage;
    damagePer = info->damagePer;
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    Advance(deltaTime);
    // One frame does the throwing; the others just move the clock. The skill then stays open until
    // Finish is called, by the landing or for want of a player.
    if (!At(configAnimTime1) || !CasterLives()) return;
    Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
    if (!player) return Finish();
    Vec3 from = caster->GetBindPointTRS(configBindPointName)->position(),
         to = player->GetBindPointTRS("Body")->position();
    // A distance of 10 at speed 20 takes 0.5 seconds. The effect's lifetime and its way along the
    // path both use this number.
    float flight = distance(from, to) / configLogicSpeed;
    auto thrown = taken.Effect(Look{configEffectPath1, flight, configBindPointName}.At(from));
    Delegate<void()> lands{this, [this, thrown] {
                             thrown->unUse = true;
                             // The skill may have ended while the thing was in the air, and then
                             // nobody is healed.
                             if (isRunning) Heal();
                           }};
    // The path bends through a middle point raised by 2. Its end is fixed at the throw, but Heal
    // looks up the player anew, so he is healed even if he has moved on.
    thrown->effectLogicTRS->DOPath(Utils::Bezier2Path(from, (from + to) / 2 + Vec3::up * 2, to, 5),
                                   flight, lands);
  }

  // Paths of two effects: what is thrown, and the healing.
  std::string configEffectPath1, configEffectPath2;
  int fixedDamage = 0;  // hit points that the skill heals
  float damagePer = 0;  // share of the player's life healed besides
  float configAnimTime1 = 0.36f, configLogicSpeed = 20;  // moment and speed of the throw
  std::string configBindPointName = "LHand";
  std::string audioPath1 = "Audio/shoot_role0410_skill2";
  BOOST_DESCRIBE_CLASS(SkillUlvessaAI, (PerformedSkill),
                       (configEffectPath1, configEffectPath2, fixedDamage, damagePer,
                        configAnimTime1, configLogicSpeed, configBindPointName, audioPath1),
                       (), ())

 private:
  void Heal() {
    LUA_METHOD(Heal);
    if (Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer()) {
      Look{configEffectPath2, 1.4f}.On(player);
      // With 50 fixed points, a share of 1000 and a limit of 2000, the player gets 50 + 200 = 250.
      player->ModResource(New<ChaResource>(fixedDamage + ShareOf(player, damagePer), 0, 0), false);
      PlaySound(audioPath1);
    }
    Finish();
  }
};
const Skills::Entry<SkillUlvessaAI> ulvessaAI(ESkillClassType::UlvessaAISkill);

}  // namespace client::Vorn::ShootingGame
