// What castles do while the camera rises and sinks.
#include "client/city/layout/city_building_builder.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "tests/castles/castle_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Moves the camera to chosen heights and checks how castles answer: the numbered events that the
// scripts hear, the state and gathering percentage that the manager keeps, and the size of models
// shown in place of castles. The constructor sets the limits and routes the camera's band through
// the script variable band. A test then calls Rise, lets frames pass and reads Heard, which also
// empties the list of events.
class CastleHeightsTest : public CastleTest {
 protected:
  // Cities are whole up to 0.1, shrink up to 0.3, and are one building above. From band 4 on, models that
  // stand for castles grow.
  CastleHeightsTest() {
    Run(R"(
      Client.Replace(Client.LodManager, "GetCurLod", function() return band and { Id = band } end)
    )");
    castles->replaceModelLodLv = 4;
    Ref<BuildingManager> buildings = BuildingManager::Instance();
    buildings->MinExpandCityLOD = 0.1f;
    buildings->MaxExpandCityLOD = 0.3f;
    buildings->replaceModelLOD = 0.3f;
  }
};

TEST_F(CastleHeightsTest, TheRulesHearWhenCitiesOpenAndClose) {
  struct Case {
    const char* what;
    std::vector<float> heights;
    const char* band;  // the camera's band at the last height
    Told told;
    int state;
    float gathered;  // 0 while whole cities show, 100 when each is one building
  };
  // Between the limits the percentage is the way from 0.1 to 0.3, so height 0.15 gives 0.05 / 0.2,
  // or 25. Above 0.3 the band picks the state: 4 for bands 2 and 3, 5 for bands 4 and 5, and 6
  // while no band is known.
  const std::vector<Case> cases{
      {"first seen from high up, before bands are known", {0.9f}, "nil", {}, 6, 100},
      {"first seen from high up", {0.9f}, "3", {}, 4, 100},
      {"first seen from where models grow", {0.9f}, "4", {}, 5, 100},
      {"first seen from low", {0.05f}, "0", {"9109", "9110"}, 2, 0},
      {"first seen from the height of whole cities", {0.1f}, "0", {"9109", "9110"}, 2, 0},
      {"first seen in between", {0.15f}, "1", {"9109"}, 3, 25},
      {"first seen from where they begin to open", {0.3f}, "1", {"9109"}, 3, 100},
      {"rises", {0.05f, 0.2f, 0.31f}, "2", {"9109", "9110", "9111", "9112"}, 4, 100},
      {"leaps up", {0.05f, 0.9f}, "5", {"9109", "9110", "9111", "9112"}, 5, 100},
      {"rises and sinks again", {0.05f, 0.2f, 0.05f}, "0", {"9109", "9110", "9111", "9110"}, 2, 0},
      {"stays low", {0.05f, 0.04f, 0.06f}, "0", {"9109", "9110"}, 2, 0},
      {"sinks", {0.9f, 0.25f, 0.15f, 0.05f}, "0", {"9109", "9110"}, 2, 0},
  };
  for (const Case& one : cases) {
    // The manager outlives a case, so its state and percentage go back to where a first look
    // begins; otherwise the case before would decide which events come.
    castles->citylodStates = static_cast<int>(LodChangeStates::LeMax);
    castles->cityExpandProcess = 100;
    Run(std::string("band = ") + one.band);
    for (float height : one.heights) Rise(height);
    EXPECT_EQ(Heard(), one.told) << one.what;
    EXPECT_EQ(castles->GetCastleCityState(), one.state) << one.what;
    EXPECT_NEAR(castles->cityExpandProcess, one.gathered, 1e-3f) << one.what;
  }
  // The rules' limit lies below the height of whole cities.
  BuildingManager::Instance()->MaxExpandCityLOD = 0.06f;
  // Height 0.05 is below both limits, 0.1 and 0.06. The plain formula would give -0.05 / -0.04,
  // more than 100 percent, so being below 0.1 has to count first.
  castles->citylodStates = static_cast<int>(LodChangeStates::LeMax);
  Rise(0.05f);
  EXPECT_EQ(castles->cityExpandProcess, 0);
}

TEST_F(CastleHeightsTest, TheRulesMayMoveTheCameraOnAsTheyHearOfItsWay) {
  Run("band = 3");
  Rise(0.05f);
  Heard();
  auto note = onEvent;
  // The earlier handler still notes the event first, so Heard lists it before those of the nested
  // move. The flag lets the first shrinkCity be answered and no later one.
  onEvent = [&, hasAnswered = false](int id, const Args& values) mutable {
    note(id, values);
    if (id == LuaEventKey::shrinkCity && !std::exchange(hasAnswered, true)) Rise(0.05f);
  };
  Rise(0.9f);
  EXPECT_EQ(Heard(), Told({"9111", "9112", "9109", "9110"}));
  // The nested Rise to 0.05 came after the outer one to 0.9 had begun, so the lower height is the
  // newest and must not be overwritten when the outer call goes on.
  EXPECT_TRUE(castles->WantedLook().isCity);
  EXPECT_EQ(castles->WantedLook().gathered, 0);
}

TEST_F(CastleHeightsTest, AFewCitiesGrowInAFrameAndTheNewestHeightCounts) {
  Run(R"(
    grown, last = {}, 0
    Client.Replace(Client.CityBuildingBuilder, "ExpandCity", function(_, process)
      table.insert(grown, process)
    end)
    function Count() return #grown end
  )");
  auto count = [] { return LuaManager::Instance()->CallLuaFuncAs<int>("Count", {}); };
  std::vector<Ref<LCastle>> all;
  for (int64_t uid = 1; uid <= 12; ++uid) all.push_back(Spawn(uid, {500, 0, 500}));
  frames(5);
  Rise(0.2f);
  EXPECT_EQ(count(), 5);  // the first five cities gather in the same picture
  // Index 7 holds uid 8, which hides, and uid 7 goes. Of twelve cities ten remain in turn: the
  // five that have gathered and five that still wait.
  all[7]->SetCastleVisible(false);
  castles->DeleteCastle(7, false);
  castles->DeleteCastleImmediate();
  // The height changes before the round is over. The five waiting cities take it first, then the
  // first five take it anew, which makes 5 + 5 + 5 calls.
  Rise(0.15f);
  frames();
  EXPECT_EQ(count(), 10);  // the other cities come before these five
  frames(5);
  EXPECT_EQ(count(), 15);
  // A hidden city is passed over, but catches up at the moment it shows, with no frame between. It
  // gets the 25 of height 0.15 and not the 50 of height 0.2.
  all[7]->SetCastleVisible(true);
  EXPECT_EQ(count(), 16);
  Run("last = grown[#grown]");
  EXPECT_NEAR(Global<float>("last"), 25, 1e-3f);
}

TEST_F(CastleHeightsTest, ACityThatWasBuiltOutOfViewGathersWhenItIsSeenFromAbove) {
  Run(R"(Client.Replace(Client.CityBuildingBuilder, "ExpandCity", function(_, process) last = process end))");
  Ref<LCastle> castle = Spawn(7, {500, 0, 500});
  castle->SetCastleVisible(false);
  Rise(0.05f);
  castle->GetCityBuilder()->UpdateExpandCity();
  EXPECT_EQ(Global<float>("last"), 0);
  Rise(0.9f);
  frames(5);
  castle->SetCastleVisible(true);
  frames(5);
  EXPECT_EQ(Global<float>("last"), 100);
}

// In event 9105 the uids before the 0 are hidden castles that are in view, those after it showing
// castles that are out of view. Castles whose showing already fits are not named, as 1 and 4 at
// first. Castles 5 and 6 are skipped while they are placed or transferred.
TEST_F(CastleHeightsTest, TheRulesHearOnceAFrameWhichCastlesCameIntoViewAndLeft) {
  constexpr int seenInFog = 155;
  Vec3 here{500, 0, 500}, away{900, 0, 900}, inFog{522, 0, 500};
  Spawn(1, here);
  Spawn(2, away);
  Spawn(3, inFog);
  Spawn(4, inFog, seenInFog);
  Spawn(5, away)->bPlacing(true);
  Spawn(6, away)->bTransfer(true);
  Spawn(7, away);
  auto look = [this] {
    engine.step(0.02);
    for (int i = 0; i < 2; ++i) {
      EventManager::Instance()->PostMessage(EEventType::CameraViewChange);
    }
    return Heard();
  };
  EXPECT_THAT(look(), ElementsAre("9105 0,2,3,7"));
  for (int64_t uid : {1, 2, 3, 4, 7}) castles->GetLCastle(uid)->SetCastleVisible(false);
  EXPECT_THAT(look(), ElementsAre("9105 4,1,0"));
  castles->GetLCastle(1)->SetCastleVisible(true);
  castles->GetLCastle(4)->SetCastleVisible(true);
  EXPECT_THAT(look(), IsEmpty());
  castles->GetLCastle(2)->ChangeCastlePos({501, 501});
  castles->GetLCastle(1)->ChangeCastlePos({900, 900});
  EXPECT_THAT(look(), ElementsAre("9105 2,0,1"));
}

// The rules of the last login may have asked for the manager at their end.
TEST_F(CastleHeightsTest, TheRulesOfThisVisitTellHowFarCastlesAreSeen) {
  Run(R"(
    Client.Replace(Client.CastleManager, "GetCastleViewHalfSize", nil)
    GlobalConfig = { GetCastleViewHalfSize = function() return 7 end }
  )");
  castles->Start();
  EXPECT_EQ(castles->GetCastleViewHalfSize(tower), 7);
}

TEST_F(CastleHeightsTest, CastlesComeIntoViewAndLeaveItWhileTheCameraRests) {
  castles->Start();
  Ref<LCastle> castle = Spawn(1, {500, 0, 500});
  frames(2);
  Heard();
  struct Case {
    const char* what;
    std::function<void()> change;
    Told told;
  };
  // The cases build on one another: the castle stays at 900, 900 from the first one on. Nobody
  // hides it, so it is named again each time the manager looks anew, except while it is carried or
  // leaving.
  for (const Case& one : std::initializer_list<Case>{
           {"it is put elsewhere",
            [&] {
              castle->ChangeCastlePos({900, 900});
            },
            {"9105 0,1"}},
           {"it is carried", [&] { castle->bPlacing(true); }, {}},
           {"it has a place", [&] { castle->bPlacing(false); }, {"9105 0,1"}},
           {"it leaves", [&] { castle->bTransfer(true); }, {}},
           {"it has left", [&] { castle->bTransfer(false); }, {"9105 0,1"}},
           {"the fog changes",
            [] { BigworldFogManager::Instance()->OnFogChange({}, true); },
            {"9105 0,1"}}}) {
    one.change();
    frames(2);
    EXPECT_EQ(Heard(), one.told) << one.what;
  }
}

TEST_F(CastleHeightsTest, AModelThatStandsForACastleGrowsWithTheHeight) {
  constexpr int growsLess = 152;
  struct Case {
    float height;
    int kind;
    float scale;
  };
  for (const Case& one : {Case{0, tower, 0.7f}, Case{0.3f, tower, 0.7f}, Case{0.65f, tower, 2},
                          Case{1, tower, 2.65f}, Case{1, growsLess, 5.3f / 3}}) {
    castles->curCameraFov = one.height;
    EXPECT_NEAR(castles->GetCurCastleReplaceScale(one.kind), one.scale, 1e-4f) << one.height;
  }
  Ref<LCastle> castle = Spawn(1, {500, 0, 500});
  // The loop left the height at 1, so the scale 2 asked for here becomes 2 * 2.65 = 5.3.
  castle->SetReplaceModelVisible("models/prefabs/keep", "FFFFFF", true, 2, 0);
  frames(5);
  EXPECT_NEAR(Shown(castle, "keep")->localScale().x, 5.3f, 1e-4f);
  Rise(0.65f);
  frames();
  EXPECT_NEAR(Shown(castle, "keep")->localScale().x, 4, 1e-4f);
  castle->SetCastleVisible(false);
  Rise(1);
  // The height changed while the castle was hidden, so showing it must bring the new size at once,
  // without a frame.
  castle->SetCastleVisible(true);
  EXPECT_NEAR(Shown(castle, "keep")->localScale().x, 5.3f, 1e-4f);
}

}  // namespace
}  // namespace client
