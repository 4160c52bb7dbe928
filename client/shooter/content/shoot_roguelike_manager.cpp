/*
 * Keeps the hero's level and experience during a run and turns found items into buffs, experience
 * or events. AddExp notices a completed level and queues an event in shootMazeEventList; the level
 * then waits until LevelUp is called. Level tables, special drops and the pick-up range are asked
 * from the rules when first needed and kept. Buffs reach the player through Give, which also
 * merges a buff that hasn't begun yet.
 */
#include "client/shooter/content/shoot_roguelike_manager.h"

#include "client/core/lua_data_interface.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/map_event_show.h"

namespace client::Vorn::ShootingGame {

namespace {

enum MazeEvent { LevelIsFull = 1, ChestIsTaken };

}  // namespace

void ShootRoguelikeManager::DoAwake() { LUA_METHOD(DoAwake); }
void ShootRoguelikeManager::DoUpdate() { LUA_METHOD(DoUpdate); }

// Levels and experience

int ShootRoguelikeManager::CurrLevel() const { LUA_GET(CurrLevel, _currLevel); }
int ShootRoguelikeManager::CurrExp() const { LUA_GET(CurrExp, _currExp); }
// The result can pass 1 while a completed level waits: 120 of 100 points give 1.2. An unknown
// level gives 0.
float ShootRoguelikeManager::CurrExpProgress() {
  LUA_GET(CurrExpProgress);
  auto level = GetLevelInfo(_currLevel);
  return level ? engine::divide(static_cast<float>(_currExp), static_cast<float>(level->exp), 0.0f)
               : 0;
}

std::optional<RoguelikeLevel> ShootRoguelikeManager::GetLevelInfo(int level) {
  LUA_METHOD(GetLevelInfo, level);
  // A failed or empty answer leaves the table empty, so the next call asks again.
  if (_levelConfig.empty()) {
    const std::string question = "GetRoguelikeNewLevelNatvInfo";
    auto levels = LuaManager::Instance()->Ask<std::vector<RoguelikeLevel>>(question);
    if (!levels) {
      if (!lua::NameRead::isDoubted(question))
        engine::Log::errorOnce("找不到levelId：" + std::to_string(level) +
                               " (the rules have no such level of a run)");
      return std::nullopt;
    }
    _levelConfig = std::move(*levels);
  }
  // Levels count from 1 and the table from 0, so level 1 is entry 0. The order of the table
  // decides, not the id in its entries.
  bool isKnown = level >= 1 && level <= static_cast<int>(_levelConfig.size());
  return isKnown ? std::optional(_levelConfig[level - 1]) : std::nullopt;
}

void ShootRoguelikeManager::SendInfoToLua() {
  LUA_METHOD(SendInfoToLua);
  MapEventShow::NotifyExpUpdate(_currLevel, CurrExpProgress());
}
// Sets both values without looking for a completed level; that check is left to the next AddExp.
void ShootRoguelikeManager::SetLevelExp(int level, int exp) {
  LUA_METHOD(SetLevelExp, level, exp);
  _currLevel = level;
  _currExp = exp;
  SendInfoToLua();
}
void ShootRoguelikeManager::AddExp(int addExp) {
  LUA_METHOD(AddExp, addExp);
  _currExp += addExp;
  auto level = GetLevelInfo(_currLevel);
  // The flag lets one completed level queue one event, however much experience follows before
  // LevelUp. With 90 points and 100 needed, adding 30 gives 120 and queues it; 10 more make 130
  // and queue nothing.
  if (level && _currExp >= level->exp && !std::exchange(_pauseLevel, true)) {
    shootMazeEventList->push_back(LevelIsFull);
  }
  SendInfoToLua();
}
void ShootRoguelikeManager::LevelUp() {
  LUA_METHOD(LevelUp);
  // Experience beyond the level carries over: 130 points less 100 leave 30. The old level's cost
  // must be taken off before _currLevel moves on.
  if (auto left = GetLevelInfo(_currLevel)) _currExp -= left->exp;
  _pauseLevel = false;
  ++_currLevel;
  // Adding nothing still checks whether the rest already completes the new level, and sends the
  // new state to the rules.
  AddExp(0);
}

// Items that the player finds

void ShootRoguelikeManager::MazeGetItem(const Ref<ShootItem>& item) {
  LUA_METHOD(MazeGetItem, item);
  switch (item->id) {
    case 4: return Give(400401, 0);
    case 5: return Give(400501, 0);
    case 6: return GetBloodPackage();
    case 7:
    case 8:
    case 9:
    case 10: return AddExp(item->paras);
    case 11: return shootMazeEventList->push_back(ChestIsTaken);
    default: return;
  }
}
void ShootRoguelikeManager::GetBloodPackage() {
  LUA_METHOD(GetBloodPackage);
  Give(400601, 0);
}
void ShootRoguelikeManager::AddBuff(int buffId) {
  LUA_METHOD(AddBuff, buffId);
  Give(buffId, 0);
  // Sends the state again and repeats the check for a completed level, which the form with a stack
  // leaves out.
  AddExp(0);
}
void ShootRoguelikeManager::AddBuff(int buffId, int stack) {
  LUA_METHOD_N(2, AddBuff, buffId, stack);
  Give(buffId, stack);
}
void ShootRoguelikeManager::Give(int buffId, int stack) {
  LUA_METHOD(Give, buffId, stack);
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  if (!player) return;
  auto buff = ShootBuffManager::Instance()->CreateBuffObj(player, buffId);
  // With 0 the buff keeps the stack that CreateBuffObj gave it.
  if (stack > 0) buff->stack = stack;
  const Ref<BaseBuffObj>* held = player->buffs.find(buffId);
  // The same buff is given twice before it begins, as in a pause, so it begins with both stacks.
  if (held && (*held)->justStart) {
    // The limit holds only if maxStack is above 1: with a limit of 5, 3 + 4 becomes 5, but with 1
    // or less the sum of 7 stands.
    int most = buff->buffInfo.maxStack, both = (*held)->stack + buff->stack;
    (*held)->stack = most > 1 ? std::min(both, most) : both;
  } else {
    player->AddBuff(buff);
  }
}

std::optional<std::vector<DropInfo>> ShootRoguelikeManager::GetSpecialDrop() {
  LUA_METHOD(GetSpecialDrop);
  // Without an answer dropList stays unset and the next call asks again. Given two tables, the
  // first two calls return them in order and the third returns nothing.
  if (!dropList)
    dropList = LuaManager::Instance()->Ask<std::vector<std::vector<DropInfo>>>("CheckSpecialDrop");
  if (!dropList || static_cast<size_t>(currDropIdx) >= dropList->size()) return std::nullopt;
  return (*dropList)[currDropIdx++];
}

float ShootRoguelikeManager::GetInitalAbsorbItemRange() {
  LUA_METHOD(GetInitalAbsorbItemRange);
  // Since 0 stands for "not asked yet", an answer of 0 is asked for again at the next call.
  if (_absorbItemRange == 0) {
    _absorbItemRange =
        LuaManager::Instance()->Ask<float>("ShootMazeData.GetInitialAbsorbItemRange").value_or(0);
  }
  return _absorbItemRange;
}

// Statistics of damage

void ShootRoguelikeManager::AddDamageStatistics(int id, int damage) {
  LUA_METHOD(AddDamageStatistics, id, damage);
  int& total = (*damageStatistics)[id];
  // Adds in double because an int sum could overflow: 2,000,000,000 + 500,000,000 is more than an
  // int can hold.
  total = engine::toInt(static_cast<double>(total) + damage);
}
Ref<LiveMap<int, int>> ShootRoguelikeManager::GetDamageStatistics() const {
  LUA_METHOD(GetDamageStatistics);
  return damageStatistics;
}

}  // namespace client::Vorn::ShootingGame

template class client::SceneSingleton<client::Vorn::ShootingGame::ShootRoguelikeManager>;
