/*
 * Checks which effects and sounds go with an army as it marches, fights, hides, dies or is seen
 * from afar, and how the stored tables are read. The fixture replaces the methods that show
 * effects and play sounds with Lua functions that only keep notes. effects() and sounds() let one
 * frame pass, have Look() turn the notes into sorted text and return it for comparison. The notes
 * on effects don't tell armies apart, so the tests keep to one army at a time. Kinds of soldiers
 * are set with stand() before ready() makes the army.
 */
#include "client/battle/armies/arm_effect_manager.h"
#include "tests/battle/army_test.h"

namespace client {
namespace {

using testing::HasSubstr;
using testing::Not;
using Type = SoldierType;

// What goes with armies. Effects are noted as "dust", "far" and "fight" with the kind of soldier, sounds as
// "war" and "march" with the role.
class ArmyLooksTest : public ArmyTest {
 protected:
  ArmyLooksTest() {
    ArmEffectManager::Instance()->armMovePath = "dust";
    armies->_lodModelPath("far");
    // Effects are a set, so showing one twice leaves a single entry. Sounds are counted: a second
    // "march7" would read "march7*2" and fail the comparison, and a sound leaves the list only
    // when it was released as often as it was started. The lists are sorted as text, hence
    // "march12" before "march7" and "dust" before "far" and "fight1". Look() puts them into the
    // globals that the helpers read.
    Run(R"(
      local shown, sounds = {}, {}
      hasSource = true
      local function Note(class, name, note) Client.Replace(Client[class], name, note) end
      Note("ArmEffectManager", "ShowArmEffect", function(_, uid, kind, path) shown[path] = 1 end)
      Note("ArmEffectManager", "Reveive", function(_, uid, path) shown[path] = nil end)
      Note("ArmEffectManager", "ReveiveAll", function() shown = {} end)
      Note("ArmEffectManager", "ShowArmFightEffect", function(_, kind) shown["fight" .. kind] = 1 end)
      Note("ArmEffectManager", "HideArmFightEffect", function(_, kind) shown["fight" .. kind] = nil end)
      Note("SkillConfigManager", "GetRoleAttackSound", function(_, role) return "war" .. role end)
      Note("SkillConfigManager", "GetRoleRunSound", function(_, role) return "march" .. role end)
      Note("EffectAudioManager", "SpwanPersistentEffectAudio", function(_, group, path)
        sounds[path] = (sounds[path] or 0) + 1
        local sound = Client.EffectAudioActor()
        sound.ResPath = path
        if hasSource then sound.ArmyAudioSource = Client.AudioSourceActor() end
        return sound
      end)
      Note("EffectAudioManager", "ReleasePersistentEffectAudio", function(_, sound)
        local left = sounds[sound.ResPath] - 1
        sounds[sound.ResPath] = left > 0 and left or nil
      end)
      local function List(names)
        local list = {}
        for name, times in pairs(names) do list[#list + 1] = times > 1 and name .. "*" .. times or name end
        table.sort(list)
        return table.concat(list, " ")
      end
      function Look() effects, heard = List(shown), List(sounds) end
    )");
  }

  // The army's effects that show, counted from the next frame on.
  std::string effects() {
    // What a call changes may show only with the next frame, so the notes are read after it.
    frames(1);
    Run("Look()");
    return Global("effects");
  }
  std::string sounds() {
    frames(1);
    Run("Look()");
    return Global("heard");
  }
  // Lets the first formation show these kinds of soldiers, each of a role of its own.
  void stand(const std::vector<Type>& types) {
    FormationNewData& formation = tables->_formationData[1][0][0];
    formation.PositionParams = points(static_cast<int>(types.size()));
    for (size_t i = 0; i < types.size(); ++i) {
      PositionData& soldier = formation.PositionParams[i].soldierData;
      soldier.TypeId = static_cast<int>(types[i]);
      soldier.RoleId = types[i] == Type::Infantry ? footman : rider;
    }
  }
  void march(int64_t uid) { armies->MoveArmy(uid, {{0, 0}, {90, 0}}, 1, 10000, 90000); }

  // Armies are silent until this manager is made.
  Ref<EffectAudioManager> audio = EffectAudioManager::Instance();
};

// The first row is the plain case. A flying soldier, a monster without a fight or a view from band
// 7 each suppress the dust, while a fight lets a monster raise it.
TEST_F(ArmyLooksTest, WhoMarchesOnTheGroundRaisesDust) {
  struct Case {
    Type soldier;
    ArmType army;
    bool fights;
    int band;
    bool raisesDust;
  };
  for (const Case& one : {
           Case{Type::Infantry, ArmType::HUMEN, false, 4, true},
           {Type::Fly, ArmType::HUMEN, false, 4, false},
           {Type::Infantry, ArmType::MONSTER, false, 4, false},
           {Type::Infantry, ArmType::MONSTER, true, 4, true},
           {Type::Infantry, ArmType::HUMEN, false, 7, false},
       }) {
    stand({one.soldier});
    look(one.band);
    ready(1, {}, 1, 10, one.army);
    if (one.fights) fights->SpawnFight(1, true, 2, true);
    // Standing raises no dust, not even in a fight. Other effects such as "fight1" may be listed,
    // so only the dust is looked for.
    EXPECT_THAT(effects(), Not(HasSubstr("dust")));
    march(1);
    // The list is sorted, so dust comes first if it is there at all.
    EXPECT_EQ(effects().starts_with("dust"), one.raisesDust) << one.band;
    armies->StopArmy(1, {0, 0}, 1);
    EXPECT_THAT(effects(), Not(HasSubstr("dust")));
    armies->DeleteArmAtOnce(1);
  }
}

TEST_F(ArmyLooksTest, OneModelStandsForAFarArmyThatMayBeSeen) {
  Ref<LArm> army = ready(1);
  // Changing isFoggy alone isn't enough here: CheckShowArmAndHud() makes the army look at it
  // again. The lambda holds on to the first army, so it is no longer used once that one is
  // deleted.
  auto seen = [&](bool isFoggy) {
    Run(isFoggy ? "isFoggy = true" : "isFoggy = false");
    army->CheckShowArmAndHud();
    return effects();
  };
  EXPECT_EQ(effects(), "");
  look(7);
  frames(1);
  EXPECT_EQ(effects(), "far");
  EXPECT_EQ(seen(true), "");
  EXPECT_EQ(seen(false), "far");
  look(4);
  frames(1);
  EXPECT_EQ(effects(), "");
  EXPECT_EQ(seen(true), "");
  // The fog came while the army was near and had no model. Zooming out must heed it then, and
  // lifting it must bring up the model that was held back.
  look(7);
  frames(1);
  EXPECT_EQ(effects(), "");  // the army stands in the fog
  EXPECT_EQ(seen(false), "far");
  armies->GetRArmy(1)->SetStealth();
  EXPECT_EQ(effects(), "");
  armies->DeleteArmAtOnce(1);
  // The new army has the same uid and is made in band 7, yet it isn't hidden: the stealth of the
  // old one doesn't pass on to it.
  ready(1);
  EXPECT_EQ(effects(), "far");
  armies->PlayAllSoldierDeath(1);
  frames(1);
  EXPECT_EQ(effects(), "");
}

// It doesn't matter whether the army marches into a fight before the player's eyes, or he comes
// later.
TEST_F(ArmyLooksTest, WhateverHidesAnArmyHidesAllThatGoesWithIt) {
  Ref<LArm> army = ready(1);
  fights->SpawnFight(1, true, 2, true);
  march(1);
  // Here the fog reaches the army through the manager and not through the army itself.
  auto hide = [&](bool isFoggy) {
    Run(isFoggy ? "isFoggy = true" : "isFoggy = false");
    armies->ResigionFog({}, !isFoggy);
  };
  auto isTouchable = [&] {
    return armies->GetRArmy(1)->Target()->object()->get<engine::BoxCollider>()->enabled();
  };
  // The army marches and fights at once. Near by, that gives both effects but only the sound of
  // marching; from afar the model replaces them and nothing is heard. The third round returns to
  // band 4, so what was dropped in band 7 has to come back.
  for (auto [band, shown, heard] :
       {std::tuple(4, "dust fight1", "march7"), {7, "far", ""}, {4, "dust fight1", "march7"}}) {
    look(band);
    arrive();
    EXPECT_EQ(effects(), shown);
    EXPECT_EQ(sounds(), heard);
    hide(true);
    EXPECT_EQ(effects() + sounds(), "");
    EXPECT_FALSE(isTouchable());
    hide(false);
    EXPECT_EQ(effects(), shown);
    EXPECT_TRUE(isTouchable());
    // Stealth is tried after the fog has lifted, so each of the two has to hide and restore
    // everything by itself.
    armies->GetRArmy(1)->SetStealth();
    EXPECT_EQ(effects() + sounds(), "");
    armies->GetRArmy(1)->SetUnStealth();
    EXPECT_EQ(effects(), shown);
    EXPECT_EQ(sounds(), heard);
  }
  // The last round left the army in plain view with effects and sound, so it is the death that
  // ends them.
  armies->PlayAllSoldierDeath(1);
  EXPECT_EQ(effects() + sounds(), "");
}

TEST_F(ArmyLooksTest, AMarkStandsOverAFight) {
  // There are three types of soldiers, but exactly one mark is expected. A mark for another kind
  // would appear as a further word.
  stand({Type::Truck, Type::Zombie, Type::Infantry});
  ready(1, {}, 1, 3);
  fights->SpawnFight(1, true, 2, true);
  EXPECT_EQ(effects(), "fight1");
  fights->DeleteFight(1);
  EXPECT_EQ(effects(), "");
  fights->SpawnFight(1, true, 2, true);
  // The army goes while its fight is still on, without DeleteFight(), and the same uid is used
  // again at once.
  armies->DeleteArmAtOnce(1);
  ready(1, {}, 1, 3);
  fights->SpawnFight(1, true, 2, true);  // the next army wears the effect of a fight, too
  EXPECT_EQ(effects(), "fight1");
}

TEST_F(ArmyLooksTest, EachRoleIsHeardOnce) {
  using Stage = GameDefine::ArmRState;
  struct Case {
    Stage stage;
    const char* heard;
  };
  // Four soldiers have two roles: truck and armor share 12, the two footmen share 7. Each role is
  // heard once, so no "*2" may appear.
  stand({Type::Truck, Type::Infantry, Type::Infantry, Type::Armor});
  ready(1, {}, 1, 80);
  Ref<RArm> view = armies->GetRArmy(1);
  const char *all = "march12 march7", *war = "war12 war7";
  // The rows are one chain on the same army, so each also checks that the sounds of the stage
  // before have ended. In FightMove the riders both march and fight, while the footmen only march.
  for (const Case& one : {
           Case{Stage::IDLE, ""},
           {Stage::WALK, all},
           {Stage::IN_FIGHT, war},
           {Stage::FightMove, "march12 march7 war12"},  // foot soldiers that walk don't fight
           {Stage::IN_FIGHT, war},
           {Stage::IDLETrun, ""},
           {Stage::WALK, all},
       }) {
    view->ChangeStage(one.stage);
    EXPECT_EQ(sounds(), one.heard) << static_cast<int>(one.stage);
  }
  // The stage remains WALK. The sounds end with the soldiers and return with InitSoldier(),
  // without another change of stage.
  armies->DeleteArmSoldier(1);
  EXPECT_EQ(sounds(), "");
  view->InitSoldier();
  EXPECT_EQ(sounds(), all);
  armies->isWorldStage = false;  // the player builds in his city
  view->InitSoldier();
  EXPECT_EQ(sounds(), "");
  armies->isWorldStage = true;
  // Back in the world a frame is enough to bring the sounds back; InitSoldier() isn't called
  // again.
  EXPECT_EQ(sounds(), all);
  // The last footman takes "march7" with him, while "march12" goes on for the truck although the
  // armor that shared it is gone.
  armies->UpdateArmyBlood(1, 76);  // one truck of the army is left
  EXPECT_EQ(sounds(), "march12");
  // From here on a sound comes without its audio source. The replaced method counts it before
  // handing it over, so an empty list means that no such sound is kept.
  Run("hasSource = false");
  for (Stage stage : {Stage::IDLE, Stage::WALK, Stage::IN_FIGHT}) {
    view->ChangeStage(stage);
    EXPECT_EQ(sounds(), "");
  }
}

TEST_F(ArmyLooksTest, StoredTablesTellHowArmiesStandAndMove) {
  // Returns how often the callback ran within five frames. It has to be 1, whether both files load
  // or both are missing.
  auto load = [this] {
    int told = 0;
    tables->Destroy();
    tables->Init({tables, [&] { ++told; }});
    frames(5);
    return told;
  };
  engine.expectError("解析不成功Asset/FormationNewConfig");
  engine.expectError("解析不成功：Asset/RoleGameData");
  EXPECT_EQ(load(), 1);  // both files of settings are missing
  frames(100);           // after a while the missing files are forgotten
  // ID 1 occurs twice in both lists, and groups 2 and 4 share the type "a". The checks below
  // settle what happens to such duplicates.
  Write("Works/Resources/Asset/FormationNewConfig.asset", R"({"class": "FormationNewConfig",
    "_formationData": [{"ID": 1, "count": 0}, {"ID": 1, "count": 9, "selectOutSize": 2}],
    "_formationGroupData": [
      {"ID": 1, "clickSound": ["first"]}, {"ID": 1, "clickSound": ["second"]},
      {"ID": 2, "formatType": 2, "formatRoleType": "a"}, {"ID": 3, "formatType": 2, "formatRoleType": "b"},
      {"ID": 4, "formatType": 2, "formatRoleType": "a"}]})");
  Write("Works/Resources/Asset/RoleGameData.asset", R"({"class": "RoleGameDatas", "roleAnimRat": [
    {"roleId": 7, "animType": [0, 14], "animRat": [0, 2]}, {"roleId": 8, "animType": [0, 14], "animRat": [1, 1]},
    {"roleId": 9, "animType": [0, 14], "animRat": [0, 0]}, {"roleId": 9, "animType": [], "animRat": []}]})");
  EXPECT_EQ(load(), 1);
  EXPECT_EQ(load(), 1);  // the next visit to the world loads the tables again
  // Entries with the same ID are both kept here. Two loads still give 2 and not 4, so the second
  // load replaces what the first one read.
  EXPECT_EQ(tables->_formationData[1][0].size(), 2u);
  // Among groups with the same ID the first one wins.
  EXPECT_EQ(tables->GetStandGroup(1)->clickSound, std::vector<std::string>{"first"});
  // "a" finds group 2 and not the later 4. "c" is in no group and falls back to 2, the first with
  // formatType 2.
  for (auto [key, group] : {std::pair("a", 2), {"b", 3}, {"c", 2}}) {
    EXPECT_EQ(tables->GetDeathStandGroup(key)->ID, group);
  }
  std::map<std::pair<int, AnimType>, int> played;
  for (int i = 0; i < 100; ++i) {
    for (int role : {7, 8, 9, 10}) ++played[{role, tables->GetAnimByRole(role, AnimType::Idle)}];
  }
  // Role 7 mixes both animations; the split isn't fixed, so the bound of 20 in 100 is loose. Role
  // 8 with equal ratios, role 9 with zeros and role 10, which isn't in the file, play Idle every
  // time. The extra parentheses keep the comma inside the braces from splitting the macro's
  // arguments.
  EXPECT_GT((played[{7, AnimType::IdleB}]), 20);
  EXPECT_GT((played[{7, AnimType::Idle}]), 20);
  for (int role : {8, 9, 10}) EXPECT_EQ((played[{role, AnimType::Idle}]), 100) << role;
}

}  // namespace
}  // namespace client
