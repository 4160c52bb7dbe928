#pragma once
#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/core/lua_event_key.h"
#include "client/scene/lod/lod_manager.h"
#include "tests/battle/soldier_test.h"

namespace client {

// Armies on open ground, seen from band 4, in which all soldiers show. Formation 1 has points for 4 soldiers
// of role 7, 2 of them in the bands 2 and 3, and 1 closer by. Group 1 consists of one such formation, group 3
// of three. Group 5 shows the army's own roles: a hero, and 5 men. Group 9 stands for fallen armies.
class ArmyTest : public SoldierTest {
 protected:
  using Vec2 = engine::Vec2;
  using Vec3 = engine::Vec3;
  using State = GameDefine::ArmState;
  static constexpr int center = 6160;  // the middle of the grid on which soldiers stand
  static constexpr int footman = 7, rider = 12, leader = 13;

  ArmyTest() {
    Run(R"(
      band, isFoggy, isInView, serverTime = 4, false, true, 10000
      function GetArmLodChangeLevel() return 6, 7, 8 end
      function FormationLodLevel() return 2, 4 end
      function GlobalConfig.SoldierTypeEffect() return {} end
      function IsCanDrag(uid, isArmy) return not stays end
      function GetPlaceMonsterArenaConfig() return { { 3, 2 }, { 4 } } end
      local function Answer(class, name, answer) Client.Replace(Client[class], name, answer) end
      Answer("LodManager", "GetCurLod", function() return { Id = band } end)
      Answer("CameraManager", "IsRectInViewRect", function() return isInView end)
      Answer("BigworldFogManager", "CheckOccOquareFogAtWorldPos", function() return isFoggy end)
      Answer("BigworldFogManager", "CheckOccFogAtWorldPos#2", function() return isFoggy end)
      Answer("GameTimeManager", "GetServerTime", function() return serverTime end)
    )");
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      heard[id].push_back(values);
    };
    tables->_formationData[1][0] = {formation(1, 0, 4)};
    tables->_formationData[2][0] = {formation(2, 0, 6)};
    tables->_formationData[2][0][0].PositionParams[0].soldierData.TypeId =
        static_cast<int>(SoldierType::Hero);
    addGroup(1, {1});
    addGroup(3, {1, 1, 1});
    addGroup(5, {2}).formatType = 1;
    FormationGroupData& fallen = addGroup(9, {1});
    fallen.formatType = 2;
    tables->_deathFormationData = {fallen};
    Game::Instance()->RegisterModuleAndRun(armies);
    Game::Instance()->RegisterModuleAndRun(fights);
    Game::Instance()->RegisterModuleAndRun(ArmEffectManager::Instance());
    armies->Init();
    look(4);
  }

  static std::vector<PositionNewParam> points(int count) {
    std::vector<PositionNewParam> all(count);
    for (int i = 0; i < count; ++i) {  // soldiers stand a unit apart
      all[i].StandId = center + 10 * i;
      all[i].soldierData = {footman, static_cast<int>(SoldierType::Infantry), 0, 0, 0};
    }
    return all;
  }
  static FormationNewData formation(int id, int fromMen, int soldiers) {
    return {id, 0, fromMen, 0, points(soldiers), points(2), points(1), points(1)};
  }
  FormationGroupData& addGroup(int id, const std::vector<int>& formations) {
    FormationGroupData& group = tables->_formationGroupData[id];
    group.ID = id;
    group.formatDataID = formations;
    for (size_t i = 0; i < formations.size(); ++i) group.pointList.push_back({10.0f * i, 0});
    group.boxColliderSize = {3, 2, 3};
    group.boxColliderLodSize = {4, 2, 4};
    group.boxColliderLodestSize = {5, 0, 5};
    return group;
  }

  // The camera comes to a band of heights.
  void look(int band) {
    Run("band = " + std::to_string(band));
    auto result = New<ActionReslut>();
    result->ReplaceTargetName = std::to_string(band);
    armies->OnLodChange({}, result);
  }

  Ref<LArm> muster(int64_t uid, Vec3 place = {}, int group = 1, int men = 40,
                   ArmType type = ArmType::HUMEN, bool isOwn = false) {
    return armies->SpwanArmByForamt(uid, place, type, group, men, 0, isOwn, {0, 1}, false);
  }
  // An army with all its soldiers and their models.
  Ref<LArm> ready(int64_t uid, Vec3 place = {}, int group = 1, int men = 40,
                  ArmType type = ArmType::HUMEN, bool isOwn = false) {
    Ref<LArm> army = muster(uid, place, group, men, type, isOwn);
    arrive();
    return army;
  }

  // The men for whom each soldier stands, formation by formation.
  std::vector<int> men(int64_t uid) const {
    std::vector<int> all;
    for (const Ref<RArmGroup>& group : *armies->GetRArmy(uid)->GetArmGroup()) {
      for (const Ref<Soldier>& soldier : *group->GetSoldier()) all.push_back(soldier->CurLeftCount);
    }
    return all;
  }
  std::vector<int> roles(int64_t uid) const {
    std::vector<int> all;
    for (const Ref<RArmGroup>& group : *armies->GetRArmy(uid)->GetArmGroup()) {
      for (const Ref<Soldier>& soldier : *group->GetSoldier()) all.push_back(soldier->ID());
    }
    return all;
  }
  // The uids that the formations of an army fight.
  std::vector<int64_t> targets(int64_t uid) const {
    std::vector<int64_t> all;
    for (const Ref<RArmGroup>& group : *armies->GetRArmy(uid)->GetArmGroup()) {
      all.push_back(group->GetTargetEnemyUid());
    }
    return all;
  }
  static State stateOf(const Ref<LArm>& army) { return static_cast<State>(army->GetCurState()); }

  Ref<ArmConfigManager> tables = ArmConfigManager::Instance();
  Ref<ArmManager> armies = ArmManager::Instance();
  Ref<FightManager> fights = FightManager::Instance();
  std::map<int, std::vector<Args>> heard;  // events that the rules got, by id
};

}  // namespace client
