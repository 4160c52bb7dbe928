#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/assets/asset.h"
#include "engine/math/math.h"

namespace client {

// What a skill of a card does, and when: stored data that the rules read. Paths name effects,
// sounds and bullets, bind points are objects of the unit's model, durations are in seconds.

struct CardEffectData {
  std::string effectPath, bindPoint;
  engine::Vec3 offset;  // way from the bind point
  float scale = 1;
  float duration = 0;
  std::string audioPath;
};
BOOST_DESCRIBE_STRUCT(CardEffectData, (),
                      (effectPath, bindPoint, offset, scale, duration, audioPath))

struct CardHitData {
  int hidAnimation = 0;  // how the unit is hit; 1: just so, 2: knocked into the air
  std::string effectPath, bindPoint;
  engine::Vec3 offset;
  float scale = 1;
  float duration = 0;
  float damageRatio = 1;
  std::string audioPath;
  std::vector<CardEffectData> effectList;
  bool bKeyPoint = false;  // what follows the skill begins here
};
BOOST_DESCRIBE_STRUCT(CardHitData, (),
                      (hidAnimation, effectPath, bindPoint, offset, scale, duration, damageRatio,
                       audioPath, effectList, bKeyPoint))

struct CardBulletData {
  std::string bulletPath;
  int bulletMoveAction = 1;  // how the bullet flies; 1: straight, 2: in an arc, 3: as a laser
  float speed = 0;
  std::string sendPoint;  // the bind point from which the bullet flies
  engine::Vec3 sendOffset;
  float scale = 1;
  std::string param;  // further data between "|"
};
BOOST_DESCRIBE_STRUCT(CardBulletData, (),
                      (bulletPath, bulletMoveAction, speed, sendPoint, sendOffset, scale, param))

// Base of all actions of a skill.
class CardSkillActionDataBase : public engine::Record {
 public:
  virtual std::vector<std::string> GetResPathList() const;

  float actionTime = 0;  // seconds from the start of the skill
  int actionType = 0;    // number of the action's kind
  BOOST_DESCRIBE_CLASS(CardSkillActionDataBase, (engine::Record), (actionTime, actionType), (), ())
};

class CardActionDataBeHit : public CardSkillActionDataBase {
 public:
  CardActionDataBeHit();

  CardHitData hitData;
  BOOST_DESCRIBE_CLASS(CardActionDataBeHit, (CardSkillActionDataBase), (hitData), (), ())
};

class CardActionDataBullet : public CardSkillActionDataBase {
 public:
  CardActionDataBullet();

  CardBulletData bulletData;
  std::string sendAudioPath, sendEffect;
  CardHitData hitData;
  BOOST_DESCRIBE_CLASS(CardActionDataBullet, (CardSkillActionDataBase),
                       (bulletData, sendAudioPath, sendEffect, hitData), (), ())
};

class CardActionDataBulletSector : public CardSkillActionDataBase {
 public:
  CardActionDataBulletSector();

  float radius = 0, angle = 0;  // size of the sector; the angle is in degrees
  int bulletNum = 0;
  CardBulletData bulletData;
  std::string sendAudioPath, sendEffect;
  CardHitData hitData;
  BOOST_DESCRIBE_CLASS(CardActionDataBulletSector, (CardSkillActionDataBase),
                       (radius, angle, bulletNum, bulletData, sendAudioPath, sendEffect, hitData),
                       (), ())
};

class CardActionDataCamera : public CardSkillActionDataBase {
 public:
  CardActionDataCamera();

  float duration = 0;
  float strength = 0;                        // strength of the shake, up to 1
  engine::Vec3 vibrato = engine::Vec3::one;  // range of the shake
  BOOST_DESCRIBE_CLASS(CardActionDataCamera, (CardSkillActionDataBase),
                       (duration, strength, vibrato), (), ())
};

class CardActionDataPlayAudio : public CardSkillActionDataBase {
 public:
  CardActionDataPlayAudio();

  std::string audioPath;
  float duration = 0;
  BOOST_DESCRIBE_CLASS(CardActionDataPlayAudio, (CardSkillActionDataBase), (audioPath, duration),
                       (), ())
};

class CardActionDataTriggerEvent : public CardSkillActionDataBase {
 public:
  CardActionDataTriggerEvent();

  int index = 0;  // number of the event
  std::string param;
  BOOST_DESCRIBE_CLASS(CardActionDataTriggerEvent, (CardSkillActionDataBase), (index, param), (),
                       ())
};

class CardActionDataMove : public CardSkillActionDataBase {
 public:
  CardActionDataMove();

  float duration = 0;
  BOOST_DESCRIBE_CLASS(CardActionDataMove, (CardSkillActionDataBase), (duration), (), ())
};

class CardActionDataMoveBack : public CardSkillActionDataBase {
 public:
  CardActionDataMoveBack();

  float duration = 0;
  BOOST_DESCRIBE_CLASS(CardActionDataMoveBack, (CardSkillActionDataBase), (duration), (), ())
};

class CardActionDataSingleBullet : public CardSkillActionDataBase {
 public:
  CardActionDataSingleBullet();

  CardBulletData bulletData;
  std::string sendAudioPath, sendEffect;
  CardHitData hitData;
  BOOST_DESCRIBE_CLASS(CardActionDataSingleBullet, (CardSkillActionDataBase),
                       (bulletData, sendAudioPath, sendEffect, hitData), (), ())
};

class CardActionDataEffect : public CardSkillActionDataBase {
 public:
  CardActionDataEffect();

  std::string effectPath;
  // Where the effect plays; 1: at the acting unit, 2: at its target, 3: amid the formation, 4: amid
  // its side, 5: amid the other one.
  int effectPos = 0;
  std::string effectBindPoint;
  float effectScale = 1;
  float effectDuration = 0;
  std::string param;  // further data between "|"
  BOOST_DESCRIBE_CLASS(CardActionDataEffect, (CardSkillActionDataBase),
                       (effectPath, effectPos, effectBindPoint, effectScale, effectDuration, param),
                       (), ())
};

class CardSkillActionConfig : public engine::Record {
 public:
  std::vector<Ref<CardSkillActionDataBase>> actionList;
  BOOST_DESCRIBE_CLASS(CardSkillActionConfig, (engine::Record), (actionList), (), ())
};

}  // namespace client
