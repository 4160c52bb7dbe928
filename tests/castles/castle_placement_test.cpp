// Where castles may stand, and how the player carries one there.
#include "client/core/threads/task_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "tests/castles/castle_fixture.h"

namespace client {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// Lets the player look for a castle's place and checks which places are free, how the ground is
// colored and what the scripts hear. EnterCastlePlaceModel makes castles show their ground,
// PlaceCastle puts one castle into the player's hand, and CheckVaildArena compares it with the
// others, the fog, blocked ground and the land's rules. Ground sizes are full widths, so a tower's
// 8 and a carried castle's 12 meet at a distance of 4 + 6 = 10. Event 9104 carries the uid and
// whether the place is free.
class CastlePlacementTest : public CastleTest {
 protected:
  using Color = engine::Color;

  // Puts a castle where the player looks for its place, which shows the ground that it needs.
  Ref<LCastle> Place(Vec3 place, int kind = tower) {
    Ref<LCastle> castle = Spawn(1, place, kind);
    castle->PlaceCastle();
    frames(5);
    Heard();
    return castle;
  }
  void ShowGround(bool shows) {
    TaskManager::CreateTask(castles->EnterCastlePlaceModel(shows), none);
    frames(8);
  }
  Color ColorOf(const Ref<LCastle>& castle, const std::string& ground = "castleArena") const {
    engine::ShaderValues values;
    Shown(castle, ground)->object()->get<engine::Renderer>()->getBlock(values);
    return values.get<Color>("_Color");
  }

  const Color red{1, 0, 0, 1};
};

TEST_F(CastlePlacementTest, ACastleFromBeyondTheViewShowsWhileItIsPlaced) {
  Ref<LCastle> castle = Spawn(1, {500, 0, 500});
  castle->SetCastleVisible(false);
  castle->PlaceCastle();
  EXPECT_TRUE(castle->isShowing());
}

TEST_F(CastlePlacementTest, ACastleMayNotStandOnTheGroundOfOthers) {
  struct Case {
    const char* what;
    int otherKind;
    Vec2 away;
    bool isFree;
  };
  // Two circles meet at 6 + 4 = 10, so 9.9 is taken and 10 is free; 7.5, 7.5 is 10.6 away. Against
  // a square both offsets must be below 6 + 2 = 8 to collide: 7.9, 7.9 is taken although it is
  // 11.2 away, and 7.9, 8 is free.
  Ref<LCastle> castle = Place({500, 0, 500});  // the castle needs 12 units of ground
  for (const Case& one : std::initializer_list<Case>{
           {"in a circle", tower, {9.9f, 0}, false},
           {"beside a circle", tower, {10, 0}, true},
           {"in the corner beside a circle", tower, {7.5f, 7.5f}, true},
           {"in a square", barn, {7.9f, 7.9f}, false},
           {"beside a square", barn, {7.9f, 8}, true},
           {"where one without ground stands", city, {0, 0}, true},
       }) {
    Ref<LCastle> other = Spawn(2, {500 + one.away.x, 0, 500 + one.away.y}, one.otherKind);
    ShowGround(true);
    EXPECT_EQ(castles->CheckVaildArena(castle), one.isFree) << one.what;
    if (other->collisionSize > 0) {
      const char* model = one.otherKind == tower ? "castleArena" : "square";
      EXPECT_EQ(ColorOf(other, model), one.isFree ? Color::white : red) << one.what;
    }
    castles->DeleteCastle(2, false);
    castles->DeleteCastleImmediate();
  }
}

TEST_F(CastlePlacementTest, NorInFogNorOnBlockedGroundNorWhereTheLandForbidsIt) {
  Ref<LCastle> castle = Place({500, 0, 500});
  // The castle reaches 6 to each side. From 514 it ends at 520, where fog begins in x and blocked
  // ground in z; from 514.5 it would reach half a unit into them.
  for (auto [place, isFree] : std::vector<std::pair<Vec2, bool>>{{{514, 500}, true},
                                                                 {{514.5f, 500}, false},
                                                                 {{500, 514}, true},
                                                                 {{500, 514.5f}, false}}) {
    castle->ChangeCastlePos(place);
    EXPECT_EQ(castles->CheckVaildArena(castle), isFree) << place.x << ", " << place.y;
  }
  Run(R"(
    asked = ""
    Client.Replace(Client.TerritoryManager, "IsWorldPosValid", function(_, isStarter, _, _, isFree)
      asked = asked .. tostring(isStarter) .. " "
      return false
    end)
  )");
  castle->ChangeCastlePos({500, 500});
  // The land refuses each place here. It isn't asked about a tower, which stays free; it is asked
  // about the other four kinds, and about 165 as a starter.
  for (int kind : {tower, 101, 165, 166, 305}) {
    castle->CastleType = kind;
    EXPECT_EQ(castles->CheckVaildArena(castle), kind == tower) << kind;
  }
  EXPECT_EQ(Global("asked"), "false true false false ");
}

TEST_F(CastlePlacementTest, AFingerCarriesACastleOverFreeAndTakenGround) {
  Ref<LCastle> other = Spawn(2, {512, 0, 500});
  Spawn(3, {500, 0, 480});
  Ref<LCastle> castle = Place({495, 0, 500});
  ShowGround(true);
  castle->SetMainBuildingCollider(true);
  castle->PlaceCastle();
  frames();
  Heard();
  Vec3 camera = place();
  int finger = engine::Input::press(onScreen({495, 0, 500}));
  frames(2);
  auto carry = [&](Vec3 to) {
    engine::Input::move(finger, onScreen(to));
    frames(3);
    return Heard();
  };
  EXPECT_THAT(carry({499, 0, 500}), IsEmpty());
  EXPECT_NEAR(castle->GetCurPosition().x, 499, 0.1f);
  // The other tower stands at 512, so beyond 502 the carried castle is too close. At 505 this is
  // told once and both castles turn red; 506 changes nothing and stays silent.
  EXPECT_THAT(carry({505, 0, 500}), ElementsAre("9104 1 no"));
  EXPECT_EQ(ColorOf(other), red);
  EXPECT_EQ(ColorOf(castle, "castlearena_place"), red);
  EXPECT_THAT(carry({506, 0, 500}), IsEmpty());
  EXPECT_THAT(carry({498, 0, 500}), ElementsAre("9104 1 yes"));
  EXPECT_EQ(ColorOf(other), Color::white);
  EXPECT_THAT(carry({525, 0, 500}),
              // The finger points into the fog, where the castle doesn't follow.
              ElementsAre("9104 1 no"));
  EXPECT_NEAR(castle->GetCurPosition().x, 498, 0.1f);
  EXPECT_THAT(carry({526, 0, 500}), IsEmpty());
  EXPECT_THAT(carry({499, 0, 500}), ElementsAre("9104 1 yes"));
  EXPECT_THAT(carry({525, 0, 500}), ElementsAre("9104 1 no"));
  // The castle has stayed at 499, the last place before the fog, which is free. The answer
  // therefore goes back to yes on letting go, though the finger was over the fog.
  engine::Input::lift(finger);  // the finger lets the castle go on free ground
  frames(2);
  EXPECT_THAT(Heard(), ElementsAre("9104 1 yes"));
  finger = engine::Input::press(onScreen({499, 0, 500}));
  frames(2);
  EXPECT_EQ(place(), camera);

  engine::destroyNow(engine::findObject("VirtualTerrain"));  // the finger points beside the ground
  carry({490, 0, 500});
  EXPECT_NEAR(castle->GetCurPosition().x, 499, 0.1f);
  castles->DeleteCastle(1, false);  // the castle under the finger goes
  castles->DeleteCastleImmediate();
  // The deletion is all that is told: the finger's later moves and its lifting find no castle to
  // carry.
  EXPECT_THAT(carry({500, 0, 500}), ElementsAre("9116 1"));
  engine::Input::lift(finger);
  frames(2);
  EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(CastlePlacementTest, AllCastlesShowTheirGroundWhileThePlayerLooksForAPlace) {
  std::vector<Ref<LCastle>> all;
  for (int64_t uid = 2; uid <= 8; ++uid) all.push_back(Spawn(uid, {500, 0, 500}));
  all[1]->SetCastleVisible(false);
  all[2]->ChangeCastlePos({530, 500});  // the castle's new place lies in the fog
  auto count = [&] {
    return std::ranges::count_if(all, [](const auto& one) { return one->collisionSize == 8; });
  };
  ShowGround(true);
  EXPECT_EQ(count(), 5);
  all[1]->SetCastleVisible(true);
  Ref<LCastle> late = castles->SpawnCastle(2000, 1, {500, 0, 500}, false, 104, none, 1, 1, 0);
  frames(5);
  EXPECT_EQ(count(), 6);
  EXPECT_EQ(late->collisionSize, 12);
  ShowGround(false);
  EXPECT_EQ(count(), 0);
  EXPECT_EQ(late->collisionSize, 0);

  // The player chooses another castle while the models load.
  late = Spawn(20, {500, 0, 500}, barn);
  late->SendMessage(static_cast<int>(GameDefine::MapMsg::SHOWARENACOLLIDER), {true});
  // The wish to hide comes before the square has loaded, so the arriving model must be dropped.
  late->SendMessage(static_cast<int>(GameDefine::MapMsg::SHOWARENACOLLIDER), {false});
  frames(5);
  EXPECT_FALSE(Shown(late, "square"));
  ShowGround(true);
  EXPECT_EQ(late->collisionSize, 4);
  // The three tasks are started without a frame between them; the last one has to win, whatever
  // the earlier ones still do.
  TaskManager::CreateTask(castles->EnterCastlePlaceModel(false), none);
  TaskManager::CreateTask(castles->EnterCastlePlaceModel(true), none);
  TaskManager::CreateTask(castles->EnterCastlePlaceModel(false), none);
  frames(5);
  EXPECT_EQ(count(), 0);
}

TEST_F(CastlePlacementTest, ACastleThatStandsForAsOneModelShowsItsGround) {
  Ref<LCastle> castle = Spawn(2, {500, 0, 500});
  castle->SetReplaceModelVisible("models/prefabs/keep", "FFFFFF", true, 1, 0);
  frames(5);
  ShowGround(true);
  Ref<engine::Transform> ground = Shown(castle, "castleArena");
  ASSERT_TRUE(ground);
  // The city is hidden behind the model, so the ground must not hang below anything that hides
  // with the city.
  EXPECT_TRUE(ground->object()->activeInHierarchy());
  EXPECT_EQ(castle->collisionSize, 8);
}

TEST_F(CastlePlacementTest, GroundShowsAsSoonAsTheFogOverItLifts) {
  castles->Start();
  Ref<LCastle> castle = Spawn(2, {530, 0, 500}, 155);  // a kind that shows through fog
  ShowGround(true);
  EXPECT_EQ(castle->collisionSize, 0);
  Run(R"(
    Client.Replace(Client.BigworldFogManager, "CheckOccFogAtWorldPos#2", function() return false end)
  )");
  // A castle that shows through fog still shows no ground there, hence the 0 before. The fog's
  // change must make the castle look again, as neither it nor the camera moves.
  BigworldFogManager::Instance()->OnFogChange({}, true);
  frames(5);
  EXPECT_EQ(castle->collisionSize, 20);
}

TEST_F(CastlePlacementTest, FingersReachAPlacedCastleAsFarAsBefore) {
  Ref<LCastle> castle = Spawn(1, {500, 0, 500});
  castle->SetCastleBoxColliderSize(2);
  auto reach = [&] { return castles->GetRCastle(1)->GetBoxSize(); };
  for (bool lastOfAll : {false, true}) {  // the castles go in either order
    ShowGround(true);
    castle->PlaceCastle();
    // Half of the 12 units that a carried castle needs. Afterwards the reach must be the 2 set
    // above, in whichever order carrying and showing the ground end.
    EXPECT_EQ(reach(), 6);
    if (!lastOfAll) castle->bPlacing(false);
    ShowGround(false);
    castle->bPlacing(false);
    EXPECT_EQ(reach(), 2);
    EXPECT_EQ(castle->collisionSize, 0);
  }
}

// The ground that a castle keeps free turns with the castle, but doesn't depend on how large that
// is drawn.
TEST_F(CastlePlacementTest, GroundShowsWhereItCounts) {
  Ref<LCastle> castle = castles->SpawnCastle(1, 1, {500, 0, 500}, false, tower, none, 2, 1, 0);
  ShowGround(true);
  EXPECT_EQ(Shown(castle, "castleArena")->lossyScale(), Vec3::one * 8);
  castle->PlaceCastle();
  frames(5);
  EXPECT_EQ(Shown(castle, "castlearena_place")->lossyScale(), Vec3::one * 12);
  // The castle is drawn at twice the size, so its box is 3 in its own measure and 6 in the world.
  EXPECT_EQ(castles->GetRCastle(1)->GetBoxSize() * 2, 6);

  Ref<LCastle> square = Spawn(2, {500, 0, 511}, barn);
  frames(5);
  EXPECT_TRUE(castles->CheckVaildArena(castle));
  // A corner of the turned square points to the castle.
  square->rootTrans->setEulerAngles({0, 45, 0});
  // The offsets are measured along the square's sides. Before the turn the castle was 11 away
  // along one of them, beyond 8; at 45 degrees both offsets are 11 / 1.41 = 7.8, below 8.
  EXPECT_FALSE(castles->CheckVaildArena(castle));
}

TEST_F(CastlePlacementTest, TheRulesHearWhenAPlaceIsTakenMeanwhile) {
  Ref<LCastle> castle = Place({500, 0, 500});
  castle->RefreshPlaceCastle();
  EXPECT_THAT(Heard(), ElementsAre("9104 1 yes"));
  castle->UpdatePlacingVaild();
  // RefreshPlaceCastle has told the answer already; UpdatePlacingVaild stays silent until it
  // changes, as the single no after two calls shows below.
  EXPECT_THAT(Heard(), IsEmpty());
  Spawn(2, {505, 0, 500})->collisionSize = 4;
  castle->UpdatePlacingVaild();
  castle->UpdatePlacingVaild();
  EXPECT_THAT(Heard(), ElementsAre("9104 1 no"));
}

TEST_F(CastlePlacementTest, TheRulesHearWhenAnArmyMarchesByMeanwhile) {
  Place({500, 0, 500});
  Run(R"(
    isFree = false
    Client.Replace(Client.ArmManager, "CheckIntersectWithCastle", function() return isFree end)
  )");
  frames(2);
  EXPECT_THAT(Heard(), ElementsAre("9104 1 no"));
  // The castle doesn't move; the answer is asked for again as frames pass.
  Run("isFree = true");
  frames(2);
  EXPECT_THAT(Heard(), ElementsAre("9104 1 yes"));
}

TEST_F(CastlePlacementTest, TheRulesHearWhenANeighbourComesOrGoesMeanwhile) {
  Place({500, 0, 500});
  ShowGround(true);
  Heard();
  Ref<LCastle> neighbour = Spawn(2, {505, 0, 500});
  frames(5);
  EXPECT_THAT(Heard(), Contains("9104 1 no"));
  EXPECT_EQ(ColorOf(neighbour), red);
  castles->DeleteCastle(2, false);
  frames(5);
  // The deletion tells its own 9116 in these frames, so 9104 is looked for among the events.
  EXPECT_THAT(Heard(), Contains("9104 1 yes"));
}

TEST_F(CastlePlacementTest, NobodyIsInTheWayOfACastleThatIsNoLongerCarried) {
  Ref<LCastle> neighbour = Spawn(2, {505, 0, 500});
  ShowGround(true);
  for (bool hasGone : {false, true}) {
    Ref<LCastle> castle = Place({500, 0, 500});
    EXPECT_EQ(ColorOf(neighbour), red) << hasGone;
    // Carrying ends in two ways, by being put down or by deletion, and either must give the
    // neighbour its white back. In the second round Place finds castle 1 still alive and takes it
    // up again.
    hasGone ? castles->DeleteCastle(1, false) : castle->bPlacing(false);
    frames(2);
    EXPECT_EQ(ColorOf(neighbour), Color::white) << hasGone;
  }
}

}  // namespace
}  // namespace client
