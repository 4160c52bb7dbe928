// Armies and castles on the sample's content, led in any order by rules that err.
#include "client/battle/armies/actor_select_effect_manager.h"
#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/lfight.h"
#include "client/battle/soldiers/soldier_manager.h"
#include "tests/play_fixture.h"

namespace client {
namespace {

using testing::IsEmpty;
using Ids = std::vector<int>;

// Holds the random orders, the checks and the way out of the world that the tests below share. The
// directed tests lead one or two armies through a scene, while the last test draws its orders from
// the play methods. Each test ends with leave(), which also looks for what the world has left
// behind.
class ArmiesPlay : public PlayTest {
 protected:
  // The replaced OnGameQualityChange does nothing but set listens, by which leave() finds out
  // whether an ArmManager still hears the event.
  ArmiesPlay() {
    exploreWorld();
    // Every role is heard while it fights and walks.
    Run(R"(
      Client.Replace(Client.ArmManager, "OnGameQualityChange", function() listens = true end)
      Client.Replace(Client.SkillConfigManager, "GetRoleAttackSound", function() return "audio/sword" end)
      Client.Replace(Client.SkillConfigManager, "GetRoleRunSound", function() return "audio/march" end)
    )");
    // Whenever the rules hear of something, they order armies about at once, or fail.
    auto& hear = LuaManager::Instance()->FunHandleSpecialEvent;
    // The capture keeps a copy of the former handler, since hear itself is overwritten here and
    // would call itself without end. The former handler runs first, so the rules have had their
    // say before an order or an error follows. Orders given here may raise further events and so
    // come back into this function.
    hear = [this, hear = hear](int id, const Args& values) {
      hear(id, values);
      if (!isPlaying) return;
      if (chance(10)) playArmies();
      if (chance(20)) playFights();
      if (chance(50)) throw engine::Error("A rule fails");
    };
  }

  static constexpr int armyCount = 5, castleCount = 2;
  static constexpr int ofOwnRoles = 50, unknown = 77;  // numbers of groups
  // The Lua scripts below write this place as 2400, so both must change together.
  const Vec3 middle{2400, 0, 2400};

  bool isPlaying = false;  // whether the world is ready

  // These ids don't fit into 32 bits. The first one is 5368709121, which would be cut to
  // 1073741825, so an id that passes through an int anywhere no longer finds its army.
  int64_t army() { return (int64_t{5} << 30) + 1 + number(armyCount); }
  // The ids run on from 2001 without a gap, and restAll() counts on that.
  int64_t castle() { return 2001 + number(castleCount); }
  int64_t unit(bool isArmy) { return isArmy ? army() : castle(); }
  // Everything is placed within about 20 units of the middle, so that armies and castles often
  // meet and overlap.
  Vec3 ground() {
    return middle +
           Vec3(static_cast<float>(number(40) - 20), 0, static_cast<float>(number(40) - 20));
  }
  Vec2 point() {
    Vec3 there = ground();
    return {there.x, there.z};
  }
  float speed() { return 1.0f + static_cast<float>(number(10)); }
  int men() { return number(60); }
  // The unknown group is asked for on purpose, and its error is expected at the end of the random
  // play. The group ofOwnRoles exists only after visitsWorld() has added it to the table.
  int group() {
    if (chance(30)) return unknown;
    return chance(4) ? ofOwnRoles : 1 + number(3);
  }
  Ids some(int from) {  // the last role has no model
    // The list may be empty, and may name the same role twice, as each entry is drawn by itself.
    Ids all(number(3));
    for (int& one : all) one = from + number(5);
    return all;
  }
  ArmType kind() { return static_cast<ArmType>(1 + number(6)); }

  // The army is drawn without a look at whether it exists. So orders also reach armies that were
  // never sent or are already gone, and an army may be sent again while it stands. An order with
  // several case labels comes up more often than the others.
  void playArmies() {
    int64_t uid = army();
    switch (number(20)) {
      case 0:
      case 1:
      case 2:
        return facade->SpwanArmy(uid, group(), men(), number(20), kind(), ground(), chance(2),
                                 {0, 1}, chance(6), some(1), chance(3) ? 101 : -1, some(1), some(1),
                                 some(5));
      case 3:
        return facade->SpwanArmyByFormat(uid, group(), men(), number(20), kind(), ground(),
                                         chance(2), {1, 0}, chance(6));
      case 4:
        return facade->SpwanGatherArmy(uid, group(), men(), number(20), ground(), chance(2), {1, 0},
                                       chance(6), some(1), some(1), some(5), some(1), -1);
      case 5: return facade->DeleteArmy(uid, chance(2));
      case 6:
        if (chance(10)) ArmManager::Instance()->DeletaAllArm();
        return;
      case 7:
      case 8:
      case 9: {
        // The way may have no point or just one. The start is never later than the server's time,
        // so a march may have begun before it is ordered.
        std::vector<Vec2> way(number(5));
        for (Vec2& one : way) one = point();
        double now = LuaManager::Instance()->CallLuaFloatFunc("GetServerTime");
        return ArmManager::Instance()->MoveArmy(uid, way, speed(), now - number(5000),
                                                number(5000));
      }
      case 10: return ArmManager::Instance()->StopArmy(uid, point(), speed());
      case 11: return ArmManager::Instance()->ArmyJumpToPos(uid, point());
      case 12: return facade->SetArmyPos(uid, point(), {0, 1}, speed());
      case 13:
      case 14: return ArmManager::Instance()->UpdateArmyBlood(uid, men());
      case 15:
        return facade->UpdateArm(uid, group(), men(), number(20), some(1), -1, some(1), some(1),
                                 some(5));
      case 16:
        return ArmManager::Instance()->ChangeToDeathStatue(uid, "fallen", some(1), some(1), some(5),
                                                           some(1));
      case 17: return chance(2) ? facade->SetArmStealth(uid) : facade->SetArmUnStealth(uid);
      case 18: return ArmManager::Instance()->DeleteArmSoldier(uid);
      default: return playLooks(uid);
    }
  }
  // Orders that change how armies look or how they are shown. The last four name no army, so uid
  // plays no part in them.
  void playLooks(int64_t uid) {
    switch (number(7)) {
      case 0: return facade->PlayArmyAnmi(uid, number(7));
      case 1: return chance(2) ? facade->SetArmyToAlert(uid) : facade->SetArmyToWalk(uid);
      case 2: return facade->SelectArmy(uid, 1);
      case 3: return ArmManager::Instance()->SetToSimple(chance(2));
      case 4: return ArmManager::Instance()->SetArmScale(1 + static_cast<float>(number(3)));
      case 5: return facade->SetCityWorldModel(!chance(4));
      default: facade->ShowCastleCollider(chance(2));
    }
  }

  void playFights() {
    // Each flag is drawn first and the id is made to match it, so a castle's id is never passed
    // off as an army's. The two sides are drawn apart, so a unit may be told to fight itself, and
    // a castle may be the one that attacks.
    bool isArmy = !chance(3), isEnemyArmy = !chance(3);
    int64_t uid = unit(isArmy), enemy = unit(isEnemyArmy);
    switch (number(6)) {
      case 0:
      case 1:
      case 2: return facade->SpwanFight(uid, isArmy, enemy, isEnemyArmy);
      case 3: return facade->DeleteFight(uid);
      case 4: return FightManager::Instance()->PlayCityEffect(uid, chance(2), 1 + number(4), 0);
      default:
        // The second entry has the enemy 0, an id that unit() never gives.
        return FightManager::Instance()->SetCityEffectData(
            uid, {{"", "", "y", enemy}, {"gun", "gun", "x", 0}});
    }
  }

  // Effects share few models, so that each model is often wanted again, and marks go from one
  // bearer to the next.
  void playEffects() {
    int64_t uid = army();
    Vec3 up{0, 1, 0};
    const std::string dust = "models/effects/exhaust", goal = "models/prefabs/army_goal",
                      line = "models/prefabs/army_line", flame = "models/effects/beam";
    // The values run from -1 to 2, so effects are also asked for with no time and with a negative
    // one.
    float seconds = static_cast<float>(number(4)) - 1;
    switch (number(8)) {
      case 0: return facade->ShowCommonEffect(uid, flame, 1, seconds, 90);
      case 1: return facade->ShowEnmyEffect(uid, "models/prefabs/fight_infantry", 1, seconds);
      case 2: return facade->ShowArmLineEffect(uid, line, 1, unit(chance(2)), seconds, up, up);
      case 3: return facade->ShowArmPreEffect(uid, goal);
      case 4: return facade->SetNotMoveEffect(uid, "models/effects/muzzle", seconds, point());
      case 5: return facade->SetMoveEffect(uid, chance(2) ? dust : "models/effects/blow");
      default: {
        // The number drawn below must stay within the size of this list, so change both together.
        // The effect may never have been shown on this army.
        const std::string paths[] = {dust, goal, line, flame, "models/effects/muzzle"};
        return ArmEffectManager::Instance()->Reveive(uid, paths[number(5)], chance(2));
      }
    }
  }
  void playMarks() {
    // No unit has the id -1. The mark is drawn apart from the unit, so a castle may get the mark
    // of an army.
    int64_t uid = chance(10) ? -1 : unit(chance(2));
    SelectType type{1 + number(20)};
    std::string mark = chance(2) ? "models/prefabs/mark_castle" : "models/prefabs/mark_army";
    switch (number(9)) {
      case 0: return ActorSelectEffectManager::Instance()->ShowTimeBackEffect(uid, type, mark, 2);
      case 1:
        return ActorSelectEffectManager::Instance()->ShowTerrainEffect(type, mark, ground(), 0, 2,
                                                                       0.2f);
      case 2: return ActorSelectEffectManager::Instance()->PlayTweenByType(type, 0, 0, 0, 0, 0);
      case 3: return facade->HideTerrainEffect();
      case 4: return ActorSelectEffectManager::Instance()->CloseArmSlelectEffect(uid);
      case 5: return ActorSelectEffectManager::Instance()->CloseAll();
      default: return facade->ShowSlelectEffect(uid, type, mark, 2);
    }
  }

  // A castle may be built again while it still stands, and then at another place, or be deleted
  // when there is none.
  void playCastles() {
    int64_t uid = castle();
    if (chance(2)) return facade->DeleteCastle(uid);
    facade->SpawnCastle(uid, 1, ground(), chance(2), 101, none, 1, 1, 10);
  }

  void playCamera() {
    // The second value runs from 8 to 197, which takes in the 28, 40, 120 and 150 that the other
    // scenes use.
    facade->MoveCameraToPosImmediate(ground(), 8 + static_cast<float>(number(190)));
  }

  // All armies stand where they are. Men that an army has won since then come when nobody looks.
  void restAll() {
    // isPlaying must be false by now. Otherwise the handler of the rules could send or delete
    // armies while the loop below walks over them. Fights of castles are ended here by their ids,
    // as the loop meets only armies.
    for (int i = 0; i < castleCount; ++i) facade->DeleteFight(2001 + i);
    for (const auto& [uid, army] : ArmManager::Instance()->GetAllLarm()) {
      Vec3 place = army->GetCurPosition();
      facade->DeleteFight(uid);
      // Each army is stopped at the place where it is now, so that it has no way left to go.
      ArmManager::Instance()->StopArmy(uid, {place.x, place.z}, 1);
      facade->SetArmUnStealth(uid);
    }
    facade->MoveCameraToPosImmediate(middle, 120);  // an army that was never seen has no size yet
    frames(100);
    // This is 300 units aside, far from the 20 or so units around the middle in which the random
    // orders place armies.
    facade->MoveCameraToPosImmediate(middle + Vec3(300, 0, 0), 40);
    frames(100);
  }

  // An army that fights knows whom, and what shows it does, too.
  void checkFights() {
    // A failed ASSERT leaves only this method, so the caller has to ask HasFailure() before it
    // goes on.
    for (const auto& [uid, army] : ArmManager::Instance()->GetAllLarm()) {
      Ref<LFight> fight;
      bool isInFight = FightManager::Instance()->GetFight(uid, fight);
      // The army's own flag and the list of the FightManager are kept apart, and must agree after
      // any order.
      ASSERT_EQ(army->isInFighting, isInFight);
      Ref<RArm> view = ArmManager::Instance()->GetRArmy(uid);
      ASSERT_EQ(view->_lArm(), army);
      for (const Ref<RArmGroup>& group : *view->GetArmGroup()) {
        int64_t enemy = group->GetTargetEnemyUid();
        // fight is set only when the army is in one, so isInFight has to be asked first. Without a
        // fight a group may still hold an old target, which is let pass below.
        bool isKnown =
            isInFight && (enemy == fight->mainEnemyUid || fight->GetEnemyList()->contains(enemy));
        ASSERT_TRUE(isKnown || !isInFight) << enemy;
      }
    }
  }

  bool visitsWorld() override {
    if (!PlayTest::visitsWorld()) return false;
    auto& groups = ArmConfigManager::Instance()->_formationGroupData;
    // The table is asked at each visit, so the group is added again if the table has been loaded
    // anew. It is a copy of group 2, changed only in the three fields below, and at() throws if
    // there is no group 2.
    if (!groups.contains(ofOwnRoles)) {
      FormationGroupData& group = groups[ofOwnRoles] = groups.at(2);
      group.ID = ofOwnRoles;
      group.formatType = 1;
      group.fightEndTurn = true;
    }
    return true;
  }
  void leave() {
    // Comes first, so that events which are raised while the world closes bring no new orders.
    isPlaying = false;
    leaveWorld();
    EXPECT_FALSE(ArmManager::InstanceIfAlive());
    EXPECT_FALSE(FightManager::InstanceIfAlive());
    EXPECT_FALSE(SoldierManager::InstanceIfAlive());
    // If an ArmManager were still subscribed, the event would call the function replaced in the
    // constructor and set listens again.
    Run("listens = false");
    EventManager::Instance()->PostMessage(EEventType::GameQualityChangeEvent);
    EXPECT_FALSE(Global<bool>("listens"));
    // Objects that are only marked for destruction could still be found by name, so they have to
    // go before the search.
    engine::finishDestroying();
    for (const char* left : {"RArm", "FightRoot", "SoldierBodyCachedRoot", "AudioSourceRoot",
                             "ArmEffect", "SelectEffect", "selectType"}) {
      EXPECT_FALSE(engine::findObject(left, engine::Finding::AlsoHidden)) << left;
    }
  }
};

TEST_F(ArmiesPlay, TheWorldIsLeftWhileAnArmyMarchesInItsFight) {
  // Models load at once, so the counted frames below needn't allow for loading.
  engine.finishAll = true;
  enterWorld();
  facade->MoveCameraToPosImmediate(middle, 40);
  for (int64_t uid : {1, 2}) {
    facade->SpwanArmyByFormat(uid, 1, 60, 0, ArmType::HUMEN, middle + Vec3(uid * 6.0f, 0, 0), true,
                              {1, 0}, false);
  }
  frames(40);
  facade->SpwanFight(1, true, 2, true);
  Run(R"(
    local place, server = Client.engine.Vec2(2400, 2400), NetSystem.GetServerTime()
    Client.BigWorldManager.Instance:MoveArmy(1, { place, place + Client.engine.Vec2(0, 90) }, 2, server, 100)
  )");
  // Makes sure that the army really marches before the world is closed, as the test would prove
  // nothing otherwise.
  ASSERT_GT(ArmManager::Instance()->GetArmy(1)->Speed, 0);
  frames(10);
  Run("Client.TaskManager.CreateTask(World.Close)");  // closes the world in the middle of a frame
  // Gives the task its turn, so that the world has been closed from within a frame before leave()
  // comes.
  frames(3);
  leave();
}

TEST_F(ArmiesPlay, AnArmyThatIsMetOnItsMarchGoesNoFurther) {
  engine.finishAll = true;
  enterWorld();
  for (int64_t uid : {1, 2}) {
    // Army 1 stands at x 2410 as the player's own, and army 2 at 2420 as another's. The march of
    // army 2 to 2300 leads past army 1.
    facade->SpwanArmyByFormat(uid, 1, 60, 0, ArmType::HUMEN, middle + Vec3(uid * 10.0f, 0, 0),
                              uid == 1, {1, 0}, false);
  }
  Run(R"(
    Armies.March(2, Client.engine.Vec2(2300, 2400))
    Armies.Attack(1, 2, true)
  )");
  frames(200);
  EXPECT_TRUE(FightManager::Instance()->IsInFight(1));
  // They start 10 units apart, so the second army must have come nearer. Had it marched on to its
  // goal, it would be 110 units from where army 1 began.
  EXPECT_LT(engine::distance(facade->GetArmyPos(1), facade->GetArmyPos(2)), 10);
  leave();
}

TEST_F(ArmiesPlay, AnArmyStopsWhenTheCastleThatItFightsHasGone) {
  engine.finishAll = true;
  enterWorld();
  facade->SpwanArmyByFormat(1, 1, 60, 0, ArmType::HUMEN, middle, true, {1, 0}, false);
  auto build = [this] { facade->SpawnCastle(2001, 1, middle, false, 101, none, 1, 1, 10); };
  build();
  Run("Armies.Fight(1, true, 2001, false)");
  // The castle goes and comes back under the same id with no frame between, and the fight must
  // outlast that. Only the second time, when nothing is built in its place, may the fight end.
  facade->DeleteCastle(2001);
  build();  // the rules are told of the new castle, too
  frames(110);
  EXPECT_TRUE(FightManager::Instance()->IsInFight(1));
  facade->DeleteCastle(2001);
  frames(110);
  EXPECT_FALSE(FightManager::Instance()->IsInFight(1));
  leave();
}

TEST_F(ArmiesPlay, AnArmyThatIsToldBetweenTwoVisitsHasItsMen) {
  engine.finishAll = true;
  enterWorld();
  leaveWorld();
  // No world is open at this moment, so the army is known before there is anything to show it in.
  // The next visit has to give it its men.
  facade->SpwanArmyByFormat(1, 1, 60, 0, ArmType::HUMEN, middle, true, {1, 0}, false);
  enterWorld();
  facade->MoveCameraToPosImmediate(middle, 40);
  frames(40);
  EXPECT_GT(ArmManager::Instance()->GetRArmy(1)->GetArmGroup()->size(), 0);
  leave();
}

TEST_F(ArmiesPlay, AQuickSwipeSendsOnlyAnArmyOfThePlayersOwn) {
  engine.finishAll = true;
  enterWorld();
  facade->MoveCameraToPosImmediate(middle, 28);
  for (bool isOwn : {true, false}) {
    // The same id serves both rounds, so the army is deleted at the end of each one.
    facade->SpwanArmyByFormat(1, 1, 60, 0, ArmType::HUMEN, middle, isOwn, {1, 0}, false);
    frames(20);
    int finger = engine::Input::press(facade->GetArmyClientScreenPos(1));
    frames(2);
    // The finger makes a single move and is lifted a frame later, so the army has to be sent by
    // the swipe alone and not by a long drag.
    engine::Input::move(finger, {1700, 540});
    frame();
    engine::Input::lift(finger);
    frames(3);
    // The same swipe over an army of somebody else must leave it standing with no speed.
    EXPECT_EQ(ArmManager::Instance()->GetArmy(1)->Speed > 0, isOwn);
    facade->DeleteArmy(1, true);
  }
  leave();
}

TEST_F(ArmiesPlay, AFlagStandsForAnArmyAlsoAboveTheBandsOfTheTableOfScales) {
  // Each of the four bands gets the scale 1, so that no band changes the size of an army.
  Run("function CaculateArmScale() return { 1, 1, 1, 1 } end");
  engine.finishAll = true;
  enterWorld();
  facade->SpwanArmyByFormat(1, 1, 60, 0, ArmType::HUMEN, middle, true, {1, 0}, false);
  facade->MoveCameraToPosImmediate(middle, 150);
  frames(40);
  // Exactly one flag is asked for, so neither a missing nor a second one passes.
  EXPECT_EQ(drawn()["army_far(Clone)"], 1);
  leave();
}

TEST_F(ArmiesPlay, TheLineToAGoalEndsWithTheDragWhereverThatEnds) {
  engine.finishAll = true;
  enterWorld();
  facade->MoveCameraToPosImmediate(middle, 40);
  // Each ending gets the finger that drags and the place on the screen where the army was touched.
  // The endings with a second finger and with the deleted army leave the first finger down.
  const std::pair<const char*, std::function<void(int finger, Vec2 army)>> ends[] = {
      {"on the ground", [](int finger, Vec2) { engine::Input::lift(finger); }},
      {"back on the army",
       [this](int finger, Vec2 army) {
         engine::Input::move(finger, army);
         frames(5);
         engine::Input::lift(finger);
       }},
      {"beside a second finger",
       [](int, Vec2) {
         engine::Input::press({300, 300});
       }},
      {"with the army", [this](int, Vec2) { facade->DeleteArmy(1, true); }},
  };
  for (const auto& [where, end] : ends) {
    SCOPED_TRACE(where);
    facade->SpwanArmyByFormat(1, 1, 60, 0, ArmType::HUMEN, middle, true, {1, 0}, false);
    frames(20);
    Vec2 army = facade->GetArmyClientScreenPos(1);
    int finger = engine::Input::press(army);
    frames(2);
    engine::Input::move(finger, army + Vec2(300, 100));
    frames(10);
    // The line has to be there before the ending, or its absence afterwards would tell nothing.
    EXPECT_EQ(drawn().count("line"), 1);
    end(finger, army);
    frames(20);  // the finger's line stays until the line of a march has faded in
    // Clears the line of the march, not that of the finger.
    facade->ClearPath(1, MarchLineType::SelfMarchLine);
    frames(1);
    EXPECT_EQ(drawn().count("line"), 0);
    // Lifts the fingers that an ending has left down, so that the next round begins without them.
    engine::Input::cancelAll();
    facade->DeleteArmy(1, true);
    frames(3);
  }
  leave();
}

// Whether the rules do something within the call that tells them, or a frame later, comes to the
// same.
TEST_F(ArmiesPlay, TheAnswerOfTheRulesStands) {
  engine.finishAll = true;
  enterWorld();
  facade->MoveCameraToPosImmediate(middle, 40);
  frames(20);
  // Answer() puts an empty handler in its place before it acts, so events raised by its own orders
  // don't set it off again. When isAtOnce is false it keeps the values of the event and acts in a
  // task a frame later. Play() runs as a task since it waits for frames, and sets result only at
  // its very end. Drag() reaches the second army at step 15 of 40 and then shifts the finger by 1
  // to and fro, so that it keeps moving there.
  Run(R"(
    local Vec2, Vec3, Input = Client.engine.Vec2, Client.engine.Vec3, Client.engine.Input
    map = Client.BigWorldManager.Instance
    function Send(uid, x, isOwn)
      local kind = isOwn and Client.ArmType.HUMEN or Client.ArmType.MONSTER
      map:SpwanArmyByFormat(uid, 1, 60, 0, kind, Vec3(2400 + x, 0, 2400), isOwn, Vec2(1, 0), false)
    end
    function Hear(event, answer) World.events[Client.LuaEventKey[event]] = answer end
    function Answer(event, answer)   -- once, and at once or a frame later
      Hear(event, function(...)
        Hear(event, function() end)
        if isAtOnce then return answer(...) end
        local values = { ... }
        Client.TaskManager.CreateTask(function() Game.Frames(1) answer(table.unpack(values)) end)
      end)
    end
    function HearMarks() Hear("ArmySelect", function(uid, isOn) mark = isOn and uid or 0 end) end
    function Drag()   -- the first army onto the second one
      local from, to = map:GetArmyClientScreenPos(1), map:GetArmyClientScreenPos(2)
      local finger = Input.press(from)
      for i = 1, 40 do
        Game.Frames(1)
        Input.move(finger, from + (to - from) * math.min(1, i / 15) + Vec2(i % 2, 0))
      end
      Input.lift(finger)
    end
    function Play(play)
      result = nil
      Client.TaskManager.CreateTask(function()
        mark = 0
        Send(1, -6, true)
        Send(2, 6, false)
        Game.Frames(20)
        play()
        Game.Frames(9)
        local armies = (map:IsExistArmy(1) and "1 " or "") .. (map:IsExistArmy(2) and "2 " or "")
        for uid = 1, 2 do map:DeleteArmy(uid, true) end
        Game.Frames(9)
        result = armies .. "mark " .. mark
      end)
    end
  )");
  // Each play comes with the result it must give, the armies that stand at the end and the last
  // mark. In the third play the mark is 7 if army 1 is gone when the rules hear of it, and 8 if
  // the new one is already there. In the last play mark 0 means that the army taken back is no
  // longer selected.
  const std::pair<const char*, const char*> plays[] = {
      {"2 mark 0", R"(   -- both armies go, and the second one comes back
        Answer("TapHeroArmy", function() Send(2, 8, true) end)
        map:DeleteArmy(1, false)
        map:DeleteArmy(2, false)
      )"},
      {"1 2 mark 0", R"(   -- the first one goes, and comes back in the same frame
        map:DeleteArmy(1, false)
        if not map:IsExistArmy(1) then Send(1, -8, true) end
      )"},
      {"1 2 mark 7", R"(   -- the rules hear that the former one has gone before the new one comes
        Hear("TapHeroArmy", function(uid)
          Hear("TapHeroArmy", function() end)
          mark = map:IsExistArmy(uid) and 8 or 7
        end)
        map:DeleteArmy(1, false)
        Send(1, -8, true)
      )"},
      {"2 mark 0", R"(   -- the first one is taken back while it is dragged
        HearMarks()
        Answer("ShowLongDragLegionTips", function() map:DeleteArmy(1, true) end)
        Drag()
      )"},
  };
  for (const auto& [end, play] : plays) {
    // Both ways of answering are held against the same result.
    for (const char* isAtOnce : {"true", "false"}) {
      SCOPED_TRACE(std::string(play) + isAtOnce);
      Run(std::string("isAtOnce = ") + isAtOnce + " Play(function()" + play + "end)");
      // The longest play takes 20 frames, 40 for the drag and twice 9, which makes 78, so result
      // is set by then.
      frames(100);
      EXPECT_EQ(Global("result"), end);
    }
  }
  leave();
}

// For a longer play set ARMIES_FRAMES=100000, for another one ARMIES_SEED=2.
TEST_F(ArmiesPlay, AnyArmyMayDoAnythingAtAnyMoment) {
  // The seed settles the random choices, so a failed play can be run again with the same settings.
  random.seed(setting("ARMIES_SEED", 1));
  for (int i = setting("ARMIES_FRAMES", 150); i-- > 0;) {
    engine.finishAll = chance(2);  // models come at once or late
    // The world may be left between any two frames, with marches, fights and effects under way,
    // and visitsWorld() then has to bring it back.
    if (chance(200)) leave();
    // The handler of the rules gives orders only while this is true, so none fall into the time
    // when the world loads.
    isPlaying = visitsWorld();
    if (isPlaying) {
      playArmies();
      playArmies();
      if (chance(3)) playFights();
      playEffects();
      playMarks();
      if (chance(20)) playCastles();
      if (chance(10)) playCamera();
      // The finger is aimed at a unit that may not exist.
      playFingers(chance(2) ? facade->GetArmyClientWorldPos(army())
                            : facade->GetCastleWoldPos(castle()));
      // Looks before the next frame, so flags and targets must agree as soon as the orders return
      // and not only after an update.
      checkFights();
      if (HasFailure()) return;
    }
    frame();
  }
  // From here on nothing may happen by chance. Fingers are dropped, models load at once and the
  // handler is silenced before restAll() walks over the armies.
  engine::Input::reset();
  engine.finishAll = true;
  isPlaying = false;
  enterWorld();
  restAll();
  // Armies have to rest before this, since one that still marched or fought would not look the
  // same after a trip.
  expectSameAfterTrips(middle, 40);
  leave();
  // Gives models that are let go late the time to be released before they are counted.
  frames(100);
  for (const char* folder :
       {"models/prefabs/role_", "models/effects", "models/prefabs/mark_", "models/prefabs/army_"}) {
    EXPECT_THAT(held(folder), IsEmpty());
  }
  // Tables and models lack what rules ask for, and some armies have no men.
  for (const char* text : {"A rule fails", "缺少阵型id 77", "models/prefabs/role_5",
                           "the model of soldier 5 is missing", "Soldier 动作没有", "最大血量="}) {
    // Which of these errors come up depends on the seed and the number of frames, so only those
    // that were really logged are declared as expected.
    if (engine.logged(text)) engine.expectError(text);
  }
}

}  // namespace
}  // namespace client
