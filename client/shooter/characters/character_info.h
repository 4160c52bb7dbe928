#pragma once
#include <string>

#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

enum class EChaType {
  MainPlayer = 1,
  TeamPlayer = 2,
  Tower = 3,
  NormalEnemy = 5,
  EliteEnemy = 6,
  BossEnemy = 7,
  NPC = 8,
  Other = 9
};
BOOST_DESCRIBE_ENUM(EChaType, MainPlayer, TeamPlayer, Tower, NormalEnemy, EliteEnemy, BossEnemy,
                    NPC, Other)

// The side of a character. Nobody looks for neutral ones, and they fight nobody.
BOOST_DEFINE_ENUM_CLASS(ECamp, Enemy, Our, Neutral)

// What the rules tell of a character by its configuration's id. Each character has a copy of its
// own.
struct CharacterInfo {
  int id = 0;
  std::string modelPath;  // path of the model; also names the pool
  std::string name;
  EChaType chaType{};
  int level = 0;
  int armsId = 0;       // weapon of the character, unless it is the main player
  int attributeId = 0;  // id of the attributes at level 1; later ones are for higher levels
  int activeSkillId = 0, skillId1 = 0, skillId2 = 0, skillId3 = 0;
  float corpseTime = 0, burningCorpseTime = 0;  // seconds that the corpse stays
  bool canattackRepel = false;                  // bullets may push it back
  int aiType = 0;                               // an EAIType; 0: none
  int leisure = 0;
  float bodyRadius = 0;
  float searchRadius = 0;  // how far away the character finds targets
  float hitEffectRadius = 0;
  float followInnerDis = 0, followOuterDis = 0, followInnerDis2 = 0, followOuterDis2 = 0;
  int dialogId = 0;  // id by which level scripts know the character
  ECamp camp{};
  int pursuitMax = 0;  // how far a target is followed, if the weapon doesn't say
  int hitEffect = 0, dieEffect = 0, burningDieEffect = 0;
  int rotateAxis = 0;  // axis of a tower's turret: 1 right, 2 forward, others up
  int towerWidth = 0, towerHeight = 0;
  float bornDuration = 0;  // seconds that the birth takes
  int bornEffectId = 0, deathEffectId = 0, burningDeathEffectId = 0;
  float maxLifeTime = 0;    // seconds until the character dies by itself; 0: never
  float moveAnimSpeed = 1;  // speed of the run animation
  float hpUIHeigth = 0, hpUIWidth = 0;
  float bulletDirToTarget = 0;
  std::string bornAudio, deathAudio, roarAudio, burningDeathAudio;
  int subordinateId = 0;  // id of a companion that comes along; 0: none
  bool cannotBeSelected = false;
  bool prioritySearch = false;
  int gender = 0;
  int isZerg = 0;  // 1 if flamethrowers hurt the character more
  float ColliderRadius = 0;
  int rankPoint = 0;  // score for the player who kills the character
  static constexpr engine::Limit limits[] = {
      {"bodyRadius", 0}, {"searchRadius", 0}, {"bornDuration", -1, 100}};
  std::string slip() const { return modelPath.empty() ? "nobody sees it without a modelPath" : ""; }
};
BOOST_DESCRIBE_STRUCT(CharacterInfo, (),
                      (id, modelPath, name, chaType, level, armsId, attributeId, activeSkillId,
                       skillId1, skillId2, skillId3, corpseTime, burningCorpseTime, canattackRepel,
                       aiType, leisure, bodyRadius, searchRadius, hitEffectRadius, followInnerDis,
                       followOuterDis, followInnerDis2, followOuterDis2, dialogId, camp, pursuitMax,
                       hitEffect, dieEffect, burningDieEffect, rotateAxis, towerWidth, towerHeight,
                       bornDuration, bornEffectId, deathEffectId, burningDeathEffectId, maxLifeTime,
                       moveAnimSpeed, hpUIHeigth, hpUIWidth, bulletDirToTarget, bornAudio,
                       deathAudio, roarAudio, burningDeathAudio, subordinateId, cannotBeSelected,
                       prioritySearch, gender, isZerg, ColliderRadius, rankPoint))

}  // namespace client::Vorn::ShootingGame
