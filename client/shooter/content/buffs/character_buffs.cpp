// Buffs that heroes and monsters give, and four common ones that any configuration can choose by
// its type.
#include "client/core/lua/working_field.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/buffs/buff_sabrene.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/show/effect_entity.h"
#include "client/shooter/show/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

Ref<EffectEntity> Show(int effectId, const Ref<ChaState>& bearer) {
  return ShowOn(effectId, bearer, bearer->transform->rotation());
}
// Shows an effect on a buff's bearer until the buff ends. An effect that lasts as long as the buff
// is prolonged, since the buff may be given again.
Ref<EffectEntity> Wear(BaseBuffObj& buff, const Ref<EffectEntity>& effect) {
  float lasts = buff.buffInfo.duration;
  if (effect && lasts > 0 && effect->LifeTime() >= lasts) effect->LifeTime(-1);
  return buff.taken.Effect(effect);
}
int EffectOf(const BaseBuffObj& buff, size_t number) {
  const std::vector<int>& effects = buff.buffInfo.effectId;
  return number < effects.size() ? effects[number] : 0;
}
void Fade(const Weak<UI::UImage>& image, float alpha) {
  engine::Color color = image->color();
  color.a = alpha;
  image->setColor(color);
}

}  // namespace

// An explosion when the buff ends, even by its bearer's death. A bearer who leaves the level takes
// it along. If an enemy has given the buff, the explosion hurts the bearer's own side.
class BuffDeathExplosion : public BaseBuffObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseBuffObj::DoStart();
    if (IsFoe(releaser, caster)) givenAgainst_ = caster->characterInfo.camp;
  }
  void DoDestroy() override {
    LUA_METHOD(DoDestroy);
    Ref<ChaState> bearer = caster;
    if (!bearer || !bearer->_isUse || !bearer->transform) return;
    ShootEffectManager::Instance()->CreateEffect(EffectOf(*this, 0), PlaceOf(bearer),
                                                 bearer->transform->rotation(), false);
    Strike blast{.attacker = bearer,
                 .property = bearer->property(),
                 .fixedDamage = Arg(2),
                 .damagePer = static_cast<float>(Arg(1))};
    blast.Hit(InCircle(givenAgainst_ ? givenAgainst_ : Foes(), PlaceOf(bearer),
                       static_cast<float>(Arg(0))));
  }
  BOOST_DESCRIBE_CLASS(BuffDeathExplosion, (BaseBuffObj), (), (), ())

 private:
  Side givenAgainst_;
};
const Buffs::Entry<BuffDeathExplosion> deathExplosion(EBuffClassType::DeathExplosion);

// Makes enemies near the buff's bearer attack him.
class BuffRidicule : public BaseBuffObj {
 public:
  void ReadArgs() override {
    LUA_METHOD(ReadArgs);
    configLogicBuffId = Arg(1);
  }
  void DoStart() override {
    LUA_METHOD(DoStart);
    Wear(*this, Show(EffectOf(*this, 0), caster));
  }
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    if (!caster->IsBorn()) return;
    float radius = static_cast<float>(Arg(0));
    for (const auto& enemy : InCircle(Foes(), PlaceOf(caster), radius)) {
      if (enemy->HasBuff(configLogicBuffId)) continue;
      GiveBuff(enemy, configLogicBuffId, caster);
      enemy->SetAttackTarget(caster);
      provoked_.push_back(enemy);
    }
    std::erase_if(provoked_, [&](const Ref<ChaState>& enemy) {
      bool isStill = IsFoe(caster, enemy) && distance(PlaceOf(enemy), PlaceOf(caster)) <= radius;
      if (enemy && !isStill) enemy->RemoveBuff(configLogicBuffId, false);
      return !isStill;
    });
  }
  void DoDestroy() override {
    LUA_METHOD(DoDestroy);
    for (const Ref<ChaState> enemy : provoked_) {
      if (enemy) enemy->RemoveBuff(configLogicBuffId, false);
    }
  }

  int configLogicBuffId = 0;  // buff of the enemies that are provoked
  BOOST_DESCRIBE_CLASS(BuffRidicule, (BaseBuffObj), (configLogicBuffId), (), ())

 private:
  std::vector<ChaLife> provoked_;
};
const Buffs::Entry<BuffRidicule> ridicule(EBuffClassType::Ridicule);

// Heals the buff's bearer once, or at each tick.
class BuffRestoreHP : public BaseBuffObj {
 public:
  void ReadArgs() override {
    LUA_METHOD(ReadArgs);
    restoreHPPer = Arg(0);
    restoreHPFixed = Arg(1);
  }
  void DoStart() override {
    LUA_METHOD(DoStart);
    if (buffInfo.tickTime != 0) return;
    isFinish = true;
    if (caster->resource->hp == caster->property()->HPLimit()) return;
    Heal();
    for (int effect : buffInfo.effectId) ShowOn(effect, caster);
  }
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    if (caster->resource->hp < caster->property()->HPLimit()) Heal();
  }

  int restoreHPFixed = 0, restoreHPPer = 0;
  BOOST_DESCRIBE_CLASS(BuffRestoreHP, (BaseBuffObj), (restoreHPFixed, restoreHPPer), (), ())

 private:
  void Heal() {
    LUA_METHOD(Heal);
    int share = ShareOf(caster, restoreHPPer);
    caster->ModResource(New<ChaResource>(restoreHPFixed + share, 0, 0), false);
  }
};
const Buffs::Entry<BuffRestoreHP> restoreHp(EBuffClassType::RestoreHP);

// Hurts the buff's bearer at each tick, even when the giver has gone.
class BuffSustainedDamage : public BaseBuffObj {
 public:
  void ReadArgs() override {
    LUA_METHOD(ReadArgs);
    damagePer = Arg(0);
    fixedDamage = Arg(1);
  }
  void DoStart() override {
    LUA_METHOD(DoStart);
    LookAtGiver();
    for (int id : buffInfo.effectId) {
      auto effect = Show(id, caster);
      if (effect && effect->LifeTime() <= 0) taken.Effect(effect);
    }
  }
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    LookAtGiver();
    Strike burn{.property = givers_,
                .fixedDamage = fixedDamage,
                .damagePer = static_cast<float>(damagePer)};
    burn.Hit(caster);
  }

  int damagePer = 0, fixedDamage = 0;
  BOOST_DESCRIBE_CLASS(BuffSustainedDamage, (BaseBuffObj), (damagePer, fixedDamage), (), ())

 private:
  void LookAtGiver() {
    LUA_METHOD(LookAtGiver);
    if (Ref<ChaState> giver = releaser) givers_ = giver->property();
  }

  Ref<PropertyInfo> givers_;  // the giver's strength when it was last there
};
const Buffs::Entry<BuffSustainedDamage> sustainedDamage(EBuffClassType::SustainedDamage);

// A shield that goes when it is used up.
class BuffBrovikActive : public BaseBuffObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    bool isStronger = caster->HasBuff(104501);
    int number = 0;
    for (int* effect : {&effect1, &effect2, &effect3}) {
      *effect = isStronger ? 351 + number : EffectOf(*this, number);
      ++number;
    }
    Show(effect1, caster);
    if (auto shield = Show(effect2, caster)) effectList.push_back(shield);
  }
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    if (!propInfo || propInfo->shield < 1) isFinish = true;
  }
  void DoDestroy() override {
    LUA_METHOD(DoDestroy);
    PlaySound(audioPath1);
    if (caster) Show(effect3, caster);
  }

  // Effects that show when the shield begins, while it lasts, and when it ends.
  int effect1 = 0, effect2 = 0, effect3 = 0;
  std::string audioPath1 = "Audio/shoot_role5130_skill1_2";
  BOOST_DESCRIBE_CLASS(BuffBrovikActive, (BaseBuffObj), (effect1, effect2, effect3, audioPath1), (),
                       ())
};
const Buffs::Entry<BuffBrovikActive> brovik(EBuffClassType::BrovikActiveBuff);

// The buff's bearer attacks the harder the more enemies are near.
class BuffDurmont : public BaseBuffObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    for (int effect : buffInfo.effectId) {
      if (auto shown = Wear(*this, ShowOn(effect, caster))) effects_.push_back(shown);
    }
  }
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    int count = static_cast<int>(InCircle(Foes(), PlaceOf(caster), configLogicRadius1).size());
    if (count == lastCount) return;
    lastCount = count;
    Init(caster, buffInfo);
    if (propInfo) {
      propInfo->attackLower *= count;
      propInfo->attackUpper *= count;
      propInfo->attackPer *= static_cast<float>(count);
    }
    for (const auto& effect : effects_) effect->SetViewActive(count > 0);
    caster->AttrRecheck();
  }

  float configLogicRadius1 = 3;
  int lastCount = -1;  // enemies within the buff's radius at the last count
  BOOST_DESCRIBE_CLASS(BuffDurmont, (BaseBuffObj), (configLogicRadius1, lastCount), (), ())

 private:
  std::vector<Ref<EffectEntity>> effects_;
};
const Buffs::Entry<BuffDurmont> durmont(EBuffClassType::DurmontBuff);

const Buffs::Entry<BuffSabrene> sabrene(EBuffClassType::SabreneBuff);

void BuffSabrene::DoStart() {
  LUA_METHOD(DoStart);
  maxStack = buffInfo.maxStack;
  UpdateStack(0);
}
// The hit that gives the mark also brings the life bar, which may take some frames to load.
engine::Routine BuffSabrene::AwaitBar() {
  LUA_ROUTINE(AwaitBar);
  while (!image) {
    co_await engine::seconds(0.1f);
    if (!isFinish) ShowMark();
  }
}
void BuffSabrene::UpdateStack(int add) {
  LUA_METHOD(UpdateStack, add);
  if (isFinish) return;  // the mark has burst already
  stack += add;
  if (stack > maxStack) {
    isFinish = true;
    PlaySound(audioPath3);
    Vec3 place = PlaceOf(caster);
    Look{configPrefabPath1, configEffectTime}.At(place);
    Ref<ChaState> giver = releaser;
    Strike blast{.attacker = giver,
                 .property = giver ? giver->property() : none,
                 .fixedDamage = configFixedDamage,
                 .damagePer = static_cast<float>(configDamagePer),
                 .type = EDamageType::Skill};
    return blast.Hit(
        InCircle(giver ? FoesOf(giver) : caster->characterInfo.camp, place, configLogicRadius));
  }
  ShowMark();
  if (add != 0) return;
  auto wait = engine::start(*ShootBuffManager::Instance(), AwaitBar());
  taken.Take([wait] { engine::stop(wait); });
}
void BuffSabrene::ShowMark() {
  LUA_METHOD(ShowMark);
  if (Ref<UI::UImage> place = PlaceOfMark(); place != image.lock()) {
    HideMark();  // somebody else may have that life bar by now
    image = place;
    if (image) Fade(image, 1);
  }
  if (image)
    image->spriteName(stack == maxStack ? "sabrene_end" : "sabrene" + std::to_string(stack));
}
Ref<UI::UImage> BuffSabrene::PlaceOfMark() const {
  LUA_METHOD(PlaceOfMark);
  auto answer = LuaManager::Instance()->CallLuaFunc("CShapeGetHpTrs", {caster->chaId});
  Ref<engine::Transform> bar =
      answer && !answer->empty() ? answer->Get<Ref<engine::Transform>>(0) : none;
  Ref<engine::Transform> top = bar ? bar->find("topShow") : none;
  return top ? top->object()->get<UI::UImage>() : none;
}
void BuffSabrene::DoDestroy() {
  LUA_METHOD(DoDestroy);
  HideMark();
}
void BuffSabrene::HideMark() {
  LUA_METHOD(HideMark);
  if (!image) return;
  image->spriteName("");
  Fade(image, 0);
}

// Now and then a hit by the buff's bearer takes a share of the target's life.
class BuffWelbo : public BaseBuffObj {
 public:
  void DoStart() override { LUA_METHOD(DoStart); }  // starts without a sound
  void ReadArgs() override {
    LUA_METHOD(ReadArgs);
    data1 = Arg(0) / 10000.0f;
    data2 = Arg(1) / 10000.0f;
  }
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    if (data2 == 0) return;
    if (std::trunc(lastTimeElapsed / data2) < std::trunc(timeElapsed / data2)) flag = true;
    lastTimeElapsed = timeElapsed;
  }
  void OnHitAfter(const Ref<DamageInfo>& damageInfo, int& val) override {
    LUA_METHOD(OnHitAfter, damageInfo, val);
    Ref<ChaState> target = damageInfo->defender;
    if (!flag || !target || damageInfo->isHeal) return;
    val += engine::toInt(data1 * target->property()->HPLimit());
    flag = data2 <= 0;
  }

  float data1 = 0, data2 = 0;  // the share of life, and seconds between two such hits
  bool flag = true;            // the next hit takes life
  float lastTimeElapsed = 0;
  BOOST_DESCRIBE_CLASS(BuffWelbo, (BaseBuffObj), (data1, data2, flag, lastTimeElapsed), (), ())
};
const Buffs::Entry<BuffWelbo> welbo(EBuffClassType::WelboBuff);

// The less life the buff's bearer has, the less damage a hit does to him.
class BuffFelgar : public BaseBuffObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    propInfo = New<PropertyInfo>();
    data1 = static_cast<float>(Arg(0));
    data2 = static_cast<float>(Arg(1));
  }
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    float steps = std::trunc(engine::divide(1 - LifeOf(caster), data1 / 10000, 0.0f));
    Init(caster, buffInfo);  // some kinds of buffs get new attributes here
    propInfo->finalDamageReducePer = data2 * steps;
    caster->AttrRecheck();
  }

  float data1 = 0, data2 = 0;  // for each lost share `data1` of life, `data2` less damage
  BOOST_DESCRIBE_CLASS(BuffFelgar, (BaseBuffObj), (data1, data2), (), ())
};
const Buffs::Entry<BuffFelgar> felgar(EBuffClassType::FelgarBuff);

// Shows that the buff's bearer is confused.
class BuffGiantArmorWorm : public BaseBuffObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    for (int effect : buffInfo.effectId) Wear(*this, Show(effect, caster));
    if (!caster->IsMainPlayer()) return;
    taken.Take([] { TellRules("CloseBuffConfusion"); });
    TellRules("ShowBuffConfusion");
  }
  BOOST_DESCRIBE_CLASS(BuffGiantArmorWorm, (BaseBuffObj), (), (), ())
};
const Buffs::Entry<BuffGiantArmorWorm> armorWorm(EBuffClassType::GiantArmorWormBuff);

// Hits by the buff's bearer do more damage from afar. No family of buffs has this class by itself;
// the rules may choose it for one of theirs.
class BuffRadick : public BaseBuffObj {
 public:
  void OnHitBefore(const Ref<DamageInfo>& damageInfo) override {
    LUA_METHOD(OnHitBefore, damageInfo);
    Ref<ChaState> target = damageInfo->defender;
    if (!target) return;
    damageInfo->damagePer += std::min(2000.0f, distance(PlaceOf(caster), PlaceOf(target)) * Arg(0));
  }
  BOOST_DESCRIBE_CLASS(BuffRadick, (BaseBuffObj), (), (), ())
};

}  // namespace client::Vorn::ShootingGame

LUA_FIELD(client::Vorn::ShootingGame::BuffRidicule, chastateList, provoked_);
