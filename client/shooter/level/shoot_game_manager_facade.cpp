/*
 * Answers what the rules ask about a running level and carries out their orders, mostly by handing
 * them to the manager that holds the matter. Orders about the player go through MainPlayer, those
 * about others through a lookup by id. Either may find nobody, so the methods check first and fall
 * back on a neutral answer such as 0, -1 or the origin. The state of a maze's heroes takes the
 * other way: it is written into the level's own info, where ContinueMaze reads it when a level
 * begins.
 */
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_roguelike_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/layout/dynamic_group_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/layout/dynamic_view_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/script/shoot_item.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

// The player's character and his weapons

Ref<ChaState> ShootGameManager::GetPlayer() const {
  LUA_METHOD(GetPlayer);
  return MainPlayer();
}
Ref<ChaState> ShootGameManager::GetChaStatusByID(int id) const {
  LUA_METHOD(GetChaStatusByID, id);
  return CharacterManager::Instance()->GetChaStateById(id);
}
// Leads from the id of one character in the level to the id in his characterInfo. The answer is 0
// when nobody has that id.
int ShootGameManager::GetConfigIDByChaID(int id) const {
  LUA_METHOD(GetConfigIDByChaID, id);
  Ref<ChaState> character = GetChaStatusByID(id);
  return character ? character->characterInfo.id : 0;
}
bool ShootGameManager::SwitchWeapon() {
  LUA_METHOD(SwitchWeapon);
  Ref<ChaState> player = MainPlayer();
  return player && player->SwitchWeapon();
}
// Returns 0 without starting anything when there is no player or he is in the middle of an attack.
float ShootGameManager::StartFillingBullets() {
  LUA_METHOD(StartFillingBullets);
  Ref<ChaState> player = MainPlayer();
  return player && !player->IsAttacking() ? player->StartFillingBullets() : 0;
}
void ShootGameManager::FinishFillingBullets() {
  LUA_METHOD(FinishFillingBullets);
  if (Ref<ChaState> player = MainPlayer()) player->FinishFillingBullets();
}
int ShootGameManager::GetWeaponidByIsCur(bool isCur) const {
  LUA_METHOD(GetWeaponidByIsCur, isCur);
  Ref<ChaState> player = MainPlayer();
  Ref<WeaponObj> weapon = player ? player->GetWeaponInfoByIsCru(isCur) : none;
  return weapon ? weapon->WeaponInfo()->id : -1;
}
// An empty weapon gives 0, so -1 is left to say that there is no player or no such weapon.
int ShootGameManager::GetBulletNumByIsCur(bool isCur) const {
  LUA_METHOD(GetBulletNumByIsCur, isCur);
  Ref<ChaState> player = MainPlayer();
  Ref<WeaponObj> weapon = player ? player->GetWeaponInfoByIsCru(isCur) : none;
  return weapon ? weapon->ammo : -1;
}
void ShootGameManager::KillMainPlayer(bool ignoreResurrection) {
  LUA_METHOD(KillMainPlayer, ignoreResurrection);
  if (Ref<ChaState> player = MainPlayer()) player->Kill(true, ignoreResurrection);
}
void ShootGameManager::MainPlayerResurrection() {
  LUA_METHOD(MainPlayerResurrection);
  Ref<ChaState> player = MainPlayer();
  if (!player) return;
  player->ModResource(New<ChaResource>(99999, 0, 0), false);
  // Adds two seconds to the immunity he still has. Setting it to 2 would cut a longer one short,
  // such as that which Spare gives in a decided level.
  player->immuneTime(player->immuneTime() + 2);
  auto item = New<ShootItem>();
  item->id = 4;
  ShootRoguelikeManager::Instance()->MazeGetItem(item);
}
void ShootGameManager::UpdateHPShow(int chaid, bool show) {
  LUA_METHOD(UpdateHPShow, chaid, show);
  // Goes by the id alone, so it also works for a character who can't be found any more.
  if (!show) return MapEventShow::HpRecover(chaid);
  Ref<ChaState> one = GetChaStatusByID(chaid);
  if (one && !one->IsDead) one->ShowLife(one->resource->hp, true);
}

// Places in the level

Vec3 ShootGameManager::GetWorldPosById(int id) const {
  LUA_METHOD(GetWorldPosById, id);
  auto placeOf = [](const Ref<ChaState>& one) {
    return one && one->transform ? PlaceOf(one) : Vec3();
  };
  // The id itself tells its kind, and each kind is looked up in its own manager. Ids of the
  // remaining kinds are taken as dialog ids of characters. A character who is missing or has no
  // transform gives the origin.
  switch (KindOfId(id)) {
    case EMapDynamicObjType::Enemy: return placeOf(DynamicUnitManager::Instance()->GetUnitById(id));
    case EMapDynamicObjType::View: return DynamicViewManager::Instance()->GetWorldPosById(id);
    case EMapDynamicObjType::Group: return DynamicGroupManager::Instance()->GetWorldPosById(id);
    default: return placeOf(CharacterManager::Instance()->GetChaStateByDialogId(id));
  }
}
Vec3 ShootGameManager::GetWorldPosByChaID(int id) const {
  LUA_METHOD(GetWorldPosByChaID, id);
  Ref<ChaState> one = GetChaStatusByID(id);
  return one && one->transform ? PlaceOf(one) : Vec3();
}
// The origin until the map has been copied into the scene, and again once it is gone, since
// _mapObj is a weak reference.
Vec3 ShootGameManager::GetCurMapPos() const {
  LUA_METHOD(GetCurMapPos);
  return _mapObj ? _mapObj->transform()->position() : Vec3();
}
// SetSceneInfo subtracts this angle from the layout's mapRotaAngle to turn the camera. Without a
// map it is 0.
float ShootGameManager::GetCurMapRotaAngle() const {
  LUA_METHOD(GetCurMapRotaAngle);
  return _mapObj ? _mapObj->transform()->eulerAngles().y : 0;
}

// Tasks and scripts of the level, and what is recorded

int ShootGameManager::GetActiveEvent() const {
  LUA_METHOD(GetActiveEvent);
  Ref<MapEventTrigger> offered = MapEventManager::Instance()->currActiveEventTrigger;
  return offered ? offered->eventId : -1;
}
// True when the saved position differs from the layout's birthplace. It is false until the layout
// has come.
bool ShootGameManager::CheckGuideLevelStart() const {
  LUA_METHOD(CheckGuideLevelStart);
  return mapInfo &&
         ShootLocalDataManager::Instance()->GetHeroPosition() != mapInfo->levelInfo->bornPosition;
}
int ShootGameManager::GetShootWinTimes() const {
  LUA_METHOD(GetShootWinTimes);
  return _currShoot ? _currShoot->shootWinTimes : 0;
}

// Skills and power

Ref<LiveList<Ref<BaseSkillObj>>> ShootGameManager::GetActiveSkillList() const {
  LUA_METHOD(GetActiveSkillList);
  return ShootSkillManager::Instance()->activeSkillList;
}
// Panels allow skills again when they close. That has no effect when the level is over.
void ShootGameManager::ControlReleaseSkill(bool ban) {
  LUA_METHOD(ControlReleaseSkill, ban);
  ShootSkillReleaseManager::Instance()->ControlReleaseSkill(ban || _isEnd);
}

// Settings and statistics

void ShootGameManager::ChangeAutoBattle() {
  LUA_METHOD(ChangeAutoBattle);
  ExitBulletTime();  // ends bullet time, since nobody aims any more
  ShootAIManager::Instance()->ChangeAutoBattle();
}
int ShootGameManager::GetAutoBattleType() const {
  LUA_METHOD(GetAutoBattleType);
  return static_cast<int>(ShootAIManager::Instance()->gameAutoBattleType());
}
int ShootGameManager::GetScore() const {
  LUA_METHOD(GetScore);
  return _score;
}

// Records the heroes first, so the list is up to date at each call. It is none without a level, or
// in a level that isn't part of a maze.
Ref<LiveList<Ref<ShootMazeHeroStatus>>> ShootGameManager::GetHeroStatuses() {
  LUA_METHOD(GetHeroStatuses);
  RecordHeroes();
  return _currShoot ? _currShoot->shootMazeHeroStatuses : none;
}
// Life is kept in ten-thousandths of the hero's limit, which ContinueMaze turns back into points.
// With half his life a hero gets 5000; if he has the healsAtEnd buff with an argument of 2000, he
// gets 7000. From 9000 the same buff leads to 10000, the upper bound. Each call starts from his
// present life, so repeated calls don't add the healing twice.
void ShootGameManager::RecordHeroes() {
  LUA_METHOD(RecordHeroes);
  if (!_currShoot || !_currShoot->shootMazeHeroStatuses) return;
  constexpr int healsAtEnd = 101500;
  auto& statuses = *_currShoot->shootMazeHeroStatuses;
  auto run = ShootRoguelikeManager::Instance();
  // Both lists follow the order of heroIdList, the player first. They may differ in length, so
  // only the pairs that exist are visited.
  for (size_t i = 0; i < std::min(statuses.size(), team_.size()); ++i) {
    ShootMazeHeroStatus& status = *statuses[i];
    if (Ref<ChaState> hero = team_[i]) {  // a hero who has gone stays as he was then
      status.hp = engine::toInt(LifeOf(hero) * 10000);
      if (auto buff = hero->GetBuffObj(healsAtEnd))
        status.hp = std::min(10000, status.hp + buff->Arg(0));
    }
    // Experience and level belong to the run, so each status gets the same values, even that of a
    // hero who has gone. ContinueMaze reads them from the first one only.
    status.exp = run->CurrExp();
    status.hero_lv = run->CurrLevel();
  }
}

}  // namespace client::Vorn::ShootingGame
