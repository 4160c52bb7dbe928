/*
 * Gives each kind of skill action its number and registers the types that a stored skill is made
 * of. A config holds its actions by references to their common base, and actionType tells the
 * kinds apart without a cast. The constructors here use the numbers 1 to 10, while a plain base
 * object keeps 0.
 */
#include "client/world/scene/side/card_skill_action_config.h"

namespace client {

// Virtual, so that a kind can name its own paths; the base has none to name.
std::vector<std::string> CardSkillActionDataBase::GetResPathList() const {
  LUA_METHOD(GetResPathList);
  return {};
}

// Each kind of action has its number.

CardActionDataBeHit::CardActionDataBeHit() {
  LUA_CONSTRUCTOR(CardActionDataBeHit);
  // Set in the body, because actionType is a member of the base and can't stand in this class's
  // initializer list.
  actionType = 1;
}
CardActionDataBullet::CardActionDataBullet() {
  LUA_CONSTRUCTOR(CardActionDataBullet);
  actionType = 2;
}
CardActionDataBulletSector::CardActionDataBulletSector() {
  LUA_CONSTRUCTOR(CardActionDataBulletSector);
  actionType = 3;
}
CardActionDataCamera::CardActionDataCamera() {
  LUA_CONSTRUCTOR(CardActionDataCamera);
  actionType = 4;
}
CardActionDataPlayAudio::CardActionDataPlayAudio() {
  LUA_CONSTRUCTOR(CardActionDataPlayAudio);
  actionType = 5;
}
CardActionDataTriggerEvent::CardActionDataTriggerEvent() {
  LUA_CONSTRUCTOR(CardActionDataTriggerEvent);
  actionType = 6;
}
CardActionDataMove::CardActionDataMove() {
  LUA_CONSTRUCTOR(CardActionDataMove);
  actionType = 7;
}
CardActionDataMoveBack::CardActionDataMoveBack() {
  LUA_CONSTRUCTOR(CardActionDataMoveBack);
  actionType = 8;
}
CardActionDataSingleBullet::CardActionDataSingleBullet() {
  LUA_CONSTRUCTOR(CardActionDataSingleBullet);
  actionType = 9;
}
CardActionDataEffect::CardActionDataEffect() {
  LUA_CONSTRUCTOR(CardActionDataEffect);
  actionType = 10;
}

LUA_EXPOSE(CardSkillActionConfig);

// A new kind needs a number of its own above and a line in this list.
REGISTER_TYPE(CardSkillActionDataBase);
REGISTER_TYPE(CardActionDataBeHit);
REGISTER_TYPE(CardActionDataBullet);
REGISTER_TYPE(CardActionDataBulletSector);
REGISTER_TYPE(CardActionDataCamera);
REGISTER_TYPE(CardActionDataPlayAudio);
REGISTER_TYPE(CardActionDataTriggerEvent);
REGISTER_TYPE(CardActionDataMove);
REGISTER_TYPE(CardActionDataMoveBack);
REGISTER_TYPE(CardActionDataSingleBullet);
REGISTER_TYPE(CardActionDataEffect);
REGISTER_TYPE(CardSkillActionConfig);

}  // namespace client
