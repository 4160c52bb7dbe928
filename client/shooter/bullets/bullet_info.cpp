/*
 * Brings the written values of an attack into agreement, looks for mistakes in them and gathers
 * the effects and sounds the attack needs. Init derives how bullets move and hit from
 * virtualGunType, so it has to run before an attack is used. HasCycles is the base of the checks:
 * slip asks it first, and BulletManager keeps attacks that fail it out of its table. Looks and
 * Sounds add those of the stages to the attack's own, for loading them ahead.
 */
#include "client/shooter/bullets/bullet_info.h"

#include "client/core/twins.h"
#include "client/shooter/characters/cha_state.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(EVirtualGunType);
LUA_EXPOSE(EBulletMoveType);
LUA_EXPOSE(EBulletDamageCalculateType);
LUA_EXPOSE(EBulletScaleType);
LUA_EXPOSE(EBulletDamageType);
namespace {

using Move = EBulletMoveType;
using Hit = EBulletDamageCalculateType;

// The factor grows from a base of 1: a value of 0 leaves damage and width as written, and 10000
// doubles them.
float LaserBonus(const ChaState& character) {
  return 1 + character.property()->laserGunPowerStorageEffectPer / 10000;
}

}  // namespace

// Overwrites the written values in place. Running it again gives the same result, which matters
// because GetBulletInfoById runs it at each lookup.
void BulletInfo::Init() {
  LUA_METHOD(Init);
  // A written 0 or a negative number becomes 1, while 5 stays 5.
  life = std::max(life, 1);
  // Bullets that fly at the same time can't share one effect.
  for (const auto& look : {effectBulletInfo, effectBulletRifleReplaceInfo, effectSmokeInfo})
    look->isSingle = false;
  // Sets both types together and clears the flags for scaling along z. A case that wants
  // scaleZOnCreate must therefore set it after this call.
  auto become = [this](Move move, Hit hit) {
    bulletMoveType = move;
    bulletDamageCalculateType = hit;
    scaleZOnCreate = scaleZOnUpdate = false;
  };
  switch (virtualGunType) {
    case EVirtualGunType::Ray:
      become(Move::None, Hit::Delay);
      scaleType = EBulletScaleType::Ray;
      scaleZOnCreate = true;
      break;
    case EVirtualGunType::Trailing: become(Move::FixedDirection, Hit::Collider); break;
    case EVirtualGunType::RayPenetrate:
      become(Move::None, Hit::Collider);
      scaleType = EBulletScaleType::FullScreen;
      scaleZOnCreate = true;
      break;
    case EVirtualGunType::Lock: become(Move::None, Hit::Delay); break;
    case EVirtualGunType::LockTrack: become(Move::Track, Hit::MoveComplete); break;
    case EVirtualGunType::FrontRange: become(Move::None, Hit::Collider); break;
    case EVirtualGunType::Parabola: become(Move::Parabola, Hit::MoveCompleteCollider); break;
    case EVirtualGunType::PowerStorage:
      become(Move::FixedDirection, Hit::Collider);
      // A lifetime of -1 gives the charging effect no end of its own, as the attack can be charged
      // for a varying time. BulletManager gives the effect back when charging is over.
      effectOnPowerStorage->lifeTime = -1;
      break;
    case EVirtualGunType::MeleeMultistageAttack:
      // The stages, not the attack itself, supply the values while a multistage attack runs, so
      // the types are set on them. The attack's own move and hit types stay as written.
      for (const auto& stage : multistageInfos) {
        stage->virtualGunType = EVirtualGunType::MeleeMultistageAttack;
        stage->bulletMoveType = Move::None;
        stage->bulletDamageCalculateType = Hit::Collider;
      }
  }
}

bool BulletInfo::HasCycles() const {
  LUA_METHOD(HasCycles);
  // Works on the times alone. Init gives stages the multistage kind, too, so calling HasCycles on
  // a stage that has no stages of its own would yield false.
  auto takesTime = [](const BulletInfo& stage) {
    return stage.totalTime + stage.recoverAnimDuration > 0;
  };
  if (virtualGunType != EVirtualGunType::MeleeMultistageAttack) return takesTime(*this);
  // The test for emptiness is needed because all_of is true for an empty list. The attack's own
  // totalTime doesn't count here.
  return !multistageInfos.empty() &&
         std::ranges::all_of(multistageInfos, [&](const auto& stage) { return takesTime(*stage); });
}

// Tells one mistake at a time, the first that applies in the order of the checks below. The stages
// of an attack are examined only for their times, through HasCycles.
std::string BulletInfo::slip() const {
  LUA_METHOD(slip);
  // A trailing bullet without a speed lies in wait where it was fired; these must get somewhere.
  const bool flies =
      virtualGunType == EVirtualGunType::LockTrack || virtualGunType == EVirtualGunType::Parabola;
  // Recovery belongs to the cycle. With a totalTime of 1 and a recovery of 0.5, a shot at 1.4 is
  // accepted and one at 1.6 is late.
  const float cycle = totalTime + recoverAnimDuration;
  const bool isLate =
      std::ranges::any_of(fireTimeList, [&](float moment) { return moment > cycle; });
  // A stage that only moves its attacker fires nothing.
  const bool isSilent = fireTimeList.empty() && moveDistance == 0 &&
                        virtualGunType != EVirtualGunType::MeleeMultistageAttack;
  // Only a Box is tested, and its y may be 0.
  const bool isFlat = shape.shapeType == EShape::Box && (shape.size.x == 0 || shape.size.z == 0);
  return !HasCycles()                ? "it has no stages, or one that takes no time"
         : flies && bulletSpeed == 0 ? "its bullets fly nowhere without a bulletSpeed"
         : isFlat                    ? "its shape is a Box, which needs a size with x and z"
         : isSilent                  ? "it never fires without a fireTimeList"
         : isLate                    ? "a time of its fireTimeList comes after its totalTime"
         : nextStageStartTime > nextStageEndTime
             ? "its nextStageStartTime comes after its nextStageEndTime"
             : "";
}

// Needs a character, since its property supplies the bonus.
float BulletInfo::PowerStorageMaxDamage(const Ref<ChaState>& chaState) const {
  LUA_METHOD(PowerStorageMaxDamage, chaState);
  return powerStorageMaxDamage * LaserBonus(*chaState);
}
float BulletInfo::PowerStorageMaxWidth(const Ref<ChaState>& chaState) const {
  LUA_METHOD(PowerStorageMaxWidth, chaState);
  return powerStorageMaxWidth * LaserBonus(*chaState);
}

// Entries are neither tested for null nor freed of duplicates here, so Prepare and GetDependces
// test each one before they use it.
std::vector<Ref<EffectInfo>> BulletInfo::Looks() const {
  LUA_METHOD(Looks);
  std::vector<Ref<EffectInfo>> looks{
      effectBulletInfo,         effectBulletRifleReplaceInfo, effectOnAnimStart, effectOnAnimStart2,
      effectOnFireInfo,         effectOnMoveComplete,         effectOnHitInfo,   effectSmokeInfo,
      effectOnFireAndDissipate, effectOnPowerStorage};
  for (const auto& stage : multistageInfos) {
    looks.insert(looks.end(),
                 {stage->effectOnAnimStart, stage->effectOnAnimStart2, stage->effectOnHitInfo});
  }
  return looks;
}
std::vector<std::string> BulletInfo::Sounds() const {
  LUA_METHOD(Sounds);
  std::vector<std::string> sounds{audioOnFire,          audioOnAnimStart,
                                  audioOnAnimStartLoop, audioOnPowerStorageLoop,
                                  audioOnMoveComplete,  audioAfterHitRangeDamage};
  for (const auto& stage : multistageInfos) {
    // Asks the stage for its whole list, so stages nested deeper are included as well.
    for (const std::string& sound : stage->Sounds()) sounds.push_back(sound);
  }
  return sounds;
}

// The ids must differ, because OnConfig keeps just the first usable attack of an id and a second
// one could not be looked up.
std::string BulletInfoScriptObj::slip() const {
  LUA_METHOD(slip);
  return SlipOfTwins(gunList, "bullets", &BulletInfo::id);
}
// Looks already covers the stages, so they need no loop here. An effect used by several attacks is
// listed several times.
std::vector<std::string> BulletInfoScriptObj::GetDependces() const {
  LUA_METHOD(GetDependces);
  std::vector<std::string> paths;
  for (const auto& gun : gunList) {
    for (const auto& look : gun->Looks()) {
      if (look && !look->prefabPath.empty()) paths.push_back(look->prefabPath);
    }
  }
  return paths;
}

REGISTER_TYPE(BulletInfoScriptObj);

}  // namespace client::Vorn::ShootingGame
