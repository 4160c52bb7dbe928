#include "client/shooter/level/shoot_local_data_manager.h"

#include <algorithm>

#include "client/core/manager_bodies.h"
#include "client/core/uplayer_prefs.h"
#include "client/shooter/level/game_define.h"
#include "client/shooter/level/shoot_game_manager.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

const std::string levelsKey = "SHOOT_LEVELS";  // ends the key of the list of levels with records

// What each level has of its own. Finished tasks aren't among it: their ids are the rules'.
std::vector<std::string> Records() {
  return {GameDefine::SHOOT_SAVEPOSITION,     GameDefine::SHOOT_SAVEEVENT,
          ShootLocalDataManager::beatenNests, ShootLocalDataManager::doneSteps,
          ShootLocalDataManager::loans,       ShootLocalDataManager::openGates,
          ShootLocalDataManager::leftAt};
}

std::vector<int> LevelsOf(const std::string& player) {
  std::vector<int> levels = UPlayerPrefs::GetList<int>(player + levelsKey);
  return levels.empty() ? std::vector{0} : levels;  // there may be records without a list of levels
}

void AddTo(const std::string& key, int id) {
  std::vector<int> list = UPlayerPrefs::GetList<int>(key);
  if (std::ranges::count(list, id)) return;
  list.push_back(id);
  UPlayerPrefs::setList(key, list);
}

int RunningLevel() {
  auto level = ShootGameManager::InstanceIfAlive();
  return level ? level->LevelId : 0;
}

// The key under which a level has one of a player's records. Those of the first level that wrote any
// don't name it.
std::string KeyOf(const std::string& player, const std::string& record, int level) {
  const auto levels = UPlayerPrefs::GetList<int>(player + levelsKey);
  const bool isFirst = level == 0 || levels.empty() || levels.front() == level;
  return player + record + (isFirst ? "" : "_" + std::to_string(level));
}
std::string KeyToRead(const std::string& player, const std::string& record) {
  return KeyOf(player, record, RunningLevel());
}
// Former clients had one progress for all levels. Nobody knows which of them it is about, so all share
// it until it is cleared.
bool IsShared(const std::string& player) {
  return !UPlayerPrefs::HasKey(player + levelsKey) &&
         std::ranges::any_of(Records(), [&](const std::string& record) {
           return UPlayerPrefs::HasKey(player + record);
         });
}
std::string KeyToWrite(const std::string& player, const std::string& record) {
  const int level = RunningLevel();
  if (level != 0 && !IsShared(player)) AddTo(player + levelsKey, level);
  return KeyToRead(player, record);
}

// What these levels have in a record, one after the other.
std::vector<int> ListOf(const std::string& record, const std::string& player,
                        const std::vector<int>& levels) {
  std::vector<int> all;
  for (int level : levels)
    std::ranges::copy(UPlayerPrefs::GetList<int>(KeyOf(player, record, level)),
                      std::back_inserter(all));
  return all;
}

}  // namespace

bool ShootLocalDataManager::CheckNeedSave() const {
  LUA_METHOD(CheckNeedSave);
  return ShootGameManager::Instance()->NeedRecord;
}
bool ShootLocalDataManager::CheckNeedSaveByTaskId(int taskid) const {
  LUA_METHOD(CheckNeedSaveByTaskId, taskid);
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  return map && map->levelInfo->CheckNeedRecordByTaskId(taskid);
}

std::string ShootLocalDataManager::GetPlayerUid() const {
  LUA_METHOD(GetPlayerUid);
  return UPlayerPrefs::GetString("LastLoginUid");
}

void ShootLocalDataManager::SetHeroPosition(Vec3 pos) {
  LUA_METHOD(SetHeroPosition, pos);
  UPlayerPrefs::setList<float>(KeyToWrite(GetPlayerUid(), GameDefine::SHOOT_SAVEPOSITION),
                               {pos.x, pos.y, pos.z});
}
Vec3 ShootLocalDataManager::GetHeroPosition() const {
  LUA_METHOD(GetHeroPosition);
  auto stored =
      UPlayerPrefs::GetList<float>(KeyToRead(GetPlayerUid(), GameDefine::SHOOT_SAVEPOSITION));
  if (stored.size() >= 3) return {stored[0], stored[1], stored[2]};
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  return map ? map->levelInfo->bornPosition : Vec3();
}

void ShootLocalDataManager::SetFinishTaskList(int taskid) {
  LUA_METHOD(SetFinishTaskList, taskid);
  AddTo(GetPlayerUid() + GameDefine::SHOOT_SVAETASK, taskid);
}
std::vector<int> ShootLocalDataManager::GetFinishTaskList() const {
  LUA_METHOD(GetFinishTaskList);
  const std::string player = GetPlayerUid();
  // The last client had a list for each level.
  return ListOf(GameDefine::SHOOT_SVAETASK, player, LevelsOf(player));
}
void ShootLocalDataManager::SetFinishEventList(int eventid) {
  LUA_METHOD(SetFinishEventList, eventid);
  AddTo(KeyToWrite(GetPlayerUid(), GameDefine::SHOOT_SAVEEVENT), eventid);
}
std::vector<int> ShootLocalDataManager::GetFinishEventList() const {
  LUA_METHOD(GetFinishEventList);
  const std::string player = GetPlayerUid();
  // Of the running level, or of all where the player chooses one.
  return ListOf(GameDefine::SHOOT_SAVEEVENT, player,
                RunningLevel() ? std::vector{RunningLevel()} : LevelsOf(player));
}
void ShootLocalDataManager::SetRecord(const std::string& record, const std::vector<int>& ids) {
  LUA_METHOD(SetRecord, record, ids);
  UPlayerPrefs::setList(KeyToWrite(GetPlayerUid(), record), ids);
}
std::vector<int> ShootLocalDataManager::GetRecord(const std::string& record) const {
  LUA_METHOD(GetRecord, record);
  return UPlayerPrefs::GetList<int>(KeyToRead(GetPlayerUid(), record));
}

void ShootLocalDataManager::ClearAllData() {
  LUA_METHOD(ClearAllData);
  const std::string player = GetPlayerUid();
  for (int level : LevelsOf(player)) {
    UPlayerPrefs::remove(KeyOf(player, GameDefine::SHOOT_SVAETASK, level));
    for (const std::string& record : Records()) UPlayerPrefs::remove(KeyOf(player, record, level));
  }
  UPlayerPrefs::remove(player + levelsKey);
}

}  // namespace client::Vorn::ShootingGame

template class client::ManagerBase<client::Vorn::ShootingGame::ShootLocalDataManager>;
template class client::ModuleManager<client::Vorn::ShootingGame::ShootLocalDataManager>;
