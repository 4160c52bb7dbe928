// Castles come, go, and live again as others.
#include "client/city/layout/city_building_builder.h"
#include "client/core/player_leaves.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "tests/castles/castle_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Takes castles through their life: they spawn, move, block the ground, answer where their cities
// lie, and go. DeleteCastle hides a castle and puts it in a queue, which frames empty a few at a
// time and DeleteCastleImmediate empties at once, with event 9116 for the uid. A castle that has
// gone is kept for a while and may come back under another uid, so nothing of its former life may
// be left on it.
class CastleManagerTest : public CastleTest {
 protected:
  static constexpr Vec3 here{500, 0, 500};
};

TEST_F(CastleManagerTest, DeletedCastlesHideAtOnceAndGoAFewInAFrame) {
  for (int64_t uid = 1; uid <= 8; ++uid) Spawn(uid, here);
  frames(5);
  Ref<LCastle> last = castles->GetLCastle(8);
  // Asking twice must not queue a castle twice: the two frames tell 6 + 3 = 9 times, once for each
  // of the eight castles and once for the unknown uid 99.
  for (int64_t uid = 1; uid <= 8; ++uid) {
    castles->DeleteCastle(uid, false);
    castles->DeleteCastle(uid, false);
  }
  castles->DeleteCastle(99, false);  // no castle ever had this uid
  EXPECT_FALSE(last->isShowing());
  frames();
  EXPECT_EQ(Heard().size(), 6);
  EXPECT_EQ(castles->GetAllCaslte().size(), 2);
  EXPECT_EQ(castles->GetCastleWorldPos(8), here);
  frames();
  EXPECT_THAT(Heard(), ElementsAre("9116 7", "9116 8", "9116 99"));
  EXPECT_FALSE(castles->GetLCastle(8));
  EXPECT_EQ(castles->GetCastleWorldPos(8), Vec3());
  EXPECT_FALSE(castles->IsCastleInGameViewPort(8));
  EXPECT_FALSE(castles->GameViewPortContainsCastle());
}

TEST_F(CastleManagerTest, TheRulesMayTakeACastleAwayAsTheyHearOfItsWall) {
  Spawn(1, here, city)->GetCityBuilder()->cityWall(New<WallActor>());
  // Tick runs in the middle of a frame's work on the castles, so the castle vanishes while the
  // manager is still busy with it.
  Run(R"(Client.Replace(Client.WallActor, "Tick", function()
    Client.CastleManager.Instance:DeleteCastle(1, false)
    Client.CastleManager.Instance:DeleteCastleImmediate()
  end))");
  frames();
  EXPECT_FALSE(castles->GetLCastle(1));
}

// The shadow of a castle lies in a map that is drawn anew only when somebody asks for it.
TEST_F(CastleManagerTest, ACastleForWhichThePoolHasNoPlaceTakesItsShadowAlong) {
  Ref<ShadowMananger> shadows = ShadowMananger::Instance();
  bool& isDrawnAnew = Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params()->immediately;
  // With this factor the pool keeps nothing, so the castle is destroyed instead of kept. The
  // factor holds for all pools and goes back to 1 before the check.
  PoolBase::capacity_factor = -1;
  Spawn(1, here);
  frames(5);
  // Spawning may have asked for a new map already; clearing the flag leaves the deletion as what
  // can set it.
  isDrawnAnew = false;
  castles->DeleteCastle(1, false);
  castles->DeleteCastleImmediate();
  PoolBase::capacity_factor = 1;
  EXPECT_TRUE(isDrawnAnew);
}

TEST_F(CastleManagerTest, ALivingCastleStaysAndOneThatIsToGoComesAnew) {
  Ref<LCastle> castle = Spawn(1, here, city);
  EXPECT_EQ(Spawn(1, {1, 0, 1}, tower), castle);
  EXPECT_EQ(castle->GetCurPosition(), Vec3(1, 0, 1));
  Ref<CityBuildingBuilder> before = castle->GetCityBuilder();
  castles->DeleteCastle(1, false);
  // Castle 1 is hidden and queued here. Spawning its uid again finishes the deletion first, hence
  // the 9116 and the new builder, and the old request must not take the new castle in a later
  // frame.
  castle = Spawn(1, here, city);
  EXPECT_THAT(Heard(), ElementsAre("9116 1"));
  EXPECT_TRUE(castle->isShowing());
  EXPECT_NE(castle->GetCityBuilder(), before);
  // The castle's city moves at once, too, since it may fire in this frame.
  EXPECT_EQ(castle->rootTrans->position(), here);
  frames(5);
  EXPECT_EQ(castles->GetLCastle(1), castle);
  EXPECT_TRUE(castle->rootTrans->object()->active());
}

// Scenery leaves the ground under castles free.
TEST_F(CastleManagerTest, CastlesBlockTheirGroundWhileTheyStandThere) {
  Run(R"(
    calls = ""
    Client.Replace(Client.MapManager, "SetActorBlockFlag", function(_, tile, radius, flag)
      local place = Client.GameUtility.GetTileWorldPos(tile)
      calls = calls .. string.format("%s%d,%d:%d ", flag and "+" or "-", place.x, place.y, radius)
    end)
  )");
  MapManager::Instance();
  MapConfigManager::Instance()->LogicSize = 4;
  MapConfigManager::Instance()->WorldSize = {250, 250};
  MapConfigManager::Instance()->CaslteRadius = 3;
  auto calls = [] {
    auto text = Global("calls");
    Run("calls = ''");
    return text;
  };
  Spawn(1000, {500, 0, 500});
  EXPECT_EQ(calls(), "");  // the rules made this castle themselves
  Spawn(1001, {500, 0, 500});
  // 521 lies in the tile that begins at 520, as tiles are 4 wide here. The last argument sets the
  // radius 20, while the castles around it get the 3 of CaslteRadius.
  castles->SpawnCastle(1002, 1, {521, 0, 500}, false, tower, none, 1, 1, 20);
  Spawn(1003, {600, 0, 500});
  EXPECT_EQ(calls(), "+500,500:3 +520,500:20 +600,500:3 ");
  castles->UpdateCastleBlock({700, 0, 500}, 1003, 8);
  EXPECT_EQ(calls(), "-600,500:3 +700,500:8 ");
  // Freeing the 20 around castle 1002 also clears the ground of 1001 beside it, so 1001, which
  // still stands, blocks its own again. Without that, scenery could come under it.
  for (int64_t uid : {1002, 1003, 1001}) castles->DeleteCastle(uid, false);
  castles->DeleteCastleImmediate();
  EXPECT_EQ(calls(), "-520,500:20 +500,500:3 -700,500:8 -500,500:3 ");
}

// Leaves many traces on one castle, lets it go and spawns another uid, which gets the same objects
// again. A trace that isn't cleared would show up on the second castle.
TEST_F(CastleManagerTest, TheNextCastleKnowsNothingOfTheOneBefore) {
  struct Soldier : Object, ITargetDisAble {
    void TargetDisAble() override { ++told; }
    int told = 0;
  };
  Ref<LCastle> castle = Spawn(1, here, tower, true);
  auto view = castles->GetRCastle(1);
  castle->PlaceCastle();
  castle->SetReplaceModelVisible("models/prefabs/keep", "FFFFFF", true, 1, 0);
  castle->SetReplaceModelFilterEffect(true, engine::Color(1, 0, 0, 1));
  castle->PlayCastleEffect("models/prefabs/fire", 1);
  frames(5);
  // The effect's model still loads.
  castle->PlaySkillEffect(true, "models/prefabs/mill", ParticleSkillType::Enter);
  castle->TransferCastle("models/prefabs/mill");
  castle->SetCityBuildingVisible(false);
  castle->SetMainBuildingCollider(false);
  castle->OnTouchBegin();
  castle->TimeCheckShowLongTouch(true);
  EXPECT_TRUE(Shown(castle, "keep"));
  EXPECT_GT(castle->collisionSize, 0);
  castles->DeleteCastle(1, false);
  castles->DeleteCastleImmediate();
  // Models that were still loading get time to arrive, and must not appear on a castle that has
  // gone.
  frames(5);

  Heard();
  EXPECT_EQ(Spawn(2, {510, 0, 500}), castle);
  EXPECT_EQ(castles->GetRCastle(2), view);
  frames(5);
  for (const char* model : {"keep", "fire", "mill", "castlearena_place"}) {
    EXPECT_FALSE(Shown(castle, model)) << model;
  }
  EXPECT_EQ(castle->collisionSize, 0);
  EXPECT_FALSE(castle->bPlacing() || castle->bTransfer() || castle->bShowReplaceModel);
  // The touch begun in the former life must be forgotten: dragging and lifting without a new
  // beginning tell nothing.
  castle->OnTouchDrag(0.1f);
  castle->OnTouchEnd(WorldRayTarget::Terrian, none, {});
  EXPECT_THAT(Heard(), IsEmpty());
  tap(onScreen({510, 0, 500}));
  EXPECT_THAT(Heard(), ElementsAre("9045 2 yes", "9045 2 no", "9032 102 no 2"));
}

TEST_F(CastleManagerTest, IdleCastlesGoAfterAMinute) {
  Ref<LCastle> castle = Spawn(1, here);
  // A weak reference doesn't keep the root alive, so it shows when the castle is destroyed: still
  // there after 58 seconds, gone after 71.
  Weak<engine::Transform> root = castle->rootTrans;
  castles->DeleteCastle(1, false);
  frames();
  for (int i = 0; i < 58; ++i) {
    engine.step(1);
    castles->Tick(1);
  }
  EXPECT_TRUE(root);
  for (int i = 0; i < 13; ++i) {
    engine.step(1);
    castles->Tick(1);
  }
  EXPECT_FALSE(root);
}

TEST_F(CastleManagerTest, TitlesAndLightsReachAFewCastlesInAFrame) {
  for (int64_t uid = 990; uid <= 1001; ++uid) Spawn(uid, here);
  frames(5);
  Run(R"(
    titles, lights = 0, 0
    Client.Replace(Client.RCastle, "OnReceiveMsg", function(_, message)
      if message == 2 then titles = titles + 1 end
    end)
    Client.Replace(Client.CityBuildingBuilder, "BanBuildingLight", function() lights = lights + 1 end)
  )");
  BigWorldManager::Instance()->RefreshAOIData();
  BigWorldManager::Instance()->BanGameBuildingLight(true);
  EXPECT_TRUE(castles->bBanBuildingLight);
  // Five castles are served at once and five in the next frame. Twelve have spawned, so the third
  // round brings the last two lights but just one title.
  for (int count : {5, 10}) {
    EXPECT_EQ(Global<int>("titles"), count);
    EXPECT_EQ(Global<int>("lights"), count);
    frames();
  }
  frames();
  EXPECT_EQ(Global<int>("titles"), 11);  // the castle 999 has no title
  EXPECT_EQ(Global<int>("lights"), 12);
}

TEST_F(CastleManagerTest, ACastleAnswersWhereItsCityLies) {
  Ref<LCastle> castle = Spawn(1, here, city, true);
  castle->ChangeCastleCitySize(63);
  EXPECT_EQ(castles->GetRCastle(1)->GetBoxSize(), 2);
  Vec3 corner = castle->GetWorldPosByIndex(0), next = castle->GetWorldPosByIndex(1);
  EXPECT_NEAR(next.x - corner.x, GameDefine::CITY_PER_GRIDE_LENGTH, 1e-3f);
  EXPECT_EQ(castle->GetIndexByWorldPos(castle->GetWorldPosByIndex(1400)), 1400);
  std::vector<Vec3> way = castle->GetCityPath(1400, 1402);
  ASSERT_FALSE(way.empty());
  EXPECT_LT(engine::distance(way.back(), castle->GetWorldPosByIndex(1402)), 0.1f);
  EXPECT_THAT(Spawn(2, here)->GetCityPath(1400, 1402), IsEmpty());
  Spawn(3, here, tower, true)->ChangeCastleCitySize(20);  // another castle of the same player
  // Castle 3 has been given the size 20 meanwhile; castle 1 must still come back to the index it
  // started from.
  EXPECT_EQ(castle->GetIndexByWorldPos(castle->GetWorldPosByIndex(120)), 120);

  castle->ChangeCastleCitySize(35);
  Ref<LCastle> neighbour = Spawn(4, here, city);
  EXPECT_EQ(neighbour->GetIndexByWorldPos(neighbour->GetWorldPosByIndex(120)), 120);
  PlayerLeaves::Tell();  // the next player's city begins with the full size
  EXPECT_EQ(GameDefine::CITY_BUILD_SET_LENGTH, GameDefine::CITY_BUILD_MAX_LENGTH);
}

TEST_F(CastleManagerTest, BuildingsOfALargeCityAreWhereTheyShow) {
  Ref<LCastle> castle = castles->SpawnCastle(1, 1, here, true, city, none, 2, 1, 0);
  auto house = New<LCityBuilding>();
  house->worldCityTrans = castle->rootTrans->child(0)->child(0);
  house->buildingSize = {2, 2};
  house->buildingIndex(1400);
  house->UpdateBounds();
  // A row has 55 cells, so 1400 + 55 + 1 is the next cell across the corner. Where it begins is
  // the middle of a house of 2 by 2 cells, also when the castle is drawn at twice the size.
  Vec3 middle = castle->GetWorldPosByIndex(1400 + 55 + 1);
  EXPECT_LT(engine::distance(house->GetCenterWorldPosition(), middle), 1e-3f);
  EXPECT_LT(engine::distance(house->GetDragCenterWorldPosition(), middle), 1e-3f);
}

TEST_F(CastleManagerTest, ACastleBelowAnObjectOfTheRulesIsWhereItStands) {
  Ref<engine::Transform> island = engine::createObject("island")->transform();
  island->setPosition(here);
  Ref<LCastle> castle = castles->SpawnCastle(2000, 1, {2, 0, 1}, false, tower, island, 1, 1, 0);
  // The spawn position counts from the parent, so the world place is the sum, while GetCurPosition
  // keeps the local one.
  EXPECT_EQ(castles->GetCastleWorldPos(2000), here + Vec3(2, 0, 1));
  EXPECT_EQ(castle->GetCastleRect().center(), Vec2(502, 501));
  EXPECT_EQ(castle->GetCurPosition(), Vec3(2, 0, 1));
}

TEST_F(CastleManagerTest, EachCastleIsTurnedAsTheMapWants) {
  Ref<MapConfigManager> config = MapConfigManager::Instance();
  Ref<engine::Transform> island = engine::createObject("island")->transform();
  island->setEulerAngles({0, 90, 0});
  // The reach is half the side of the upright rectangle around a turned square of half side 2,
  // which is 2 * (|cos| + |sin|): 45 degrees give 2.83, and 200 degrees 2 * (0.94 + 0.34) = 2.56.
  for (auto [turn, reach] :
       {std::pair(0.0f, 2.0f), {45.0f, 2.83f}, {135.0f, 2.83f}, {200.0f, 2.56f}}) {
    config->YRotation = turn;
    // Changing between a parent turned by 90 degrees and none shows that the castle's world angle
    // comes from the map alone.
    for (const Ref<engine::Transform>& parent : {island, Ref<engine::Transform>(), island}) {
      Ref<LCastle> castle = castles->SpawnCastle(2000, 1, here, false, tower, parent, 1, 1, 0);
      EXPECT_NEAR(castle->rootTrans->eulerAngles().y, turn, 0.01f);
      EXPECT_NEAR(castle->GetCastleRect().width, 2 * reach, 0.01f);
      EXPECT_NEAR(castle->GetCastleRect().height, 2 * reach, 0.01f);
      castles->DeleteCastle(2000, false);
      castles->DeleteCastleImmediate();
    }
  }
}

TEST_F(CastleManagerTest, ACastleIsInViewAsSoonAsItsEdgeIs) {
  engine::Rect view = CameraManager::Instance()->GetCurViewPort().RectInfo();
  for (float beyond : {1.f, 3.f}) {
    Spawn(1, {view.x + view.width + beyond, 0, view.center().y});  // it reaches 2 to each side
    // Its center is out of view both times. At 1 beyond the edge the near side still reaches 1
    // inside; at 3 it ends 1 outside.
    EXPECT_EQ(castles->IsCastleInGameViewPort(1), beyond < 2);
    EXPECT_FALSE(castles->GameViewPortContainsCastle());  // asks for its place
    castles->DeleteCastle(1, false);
    castles->DeleteCastleImmediate();
  }
}

TEST_F(CastleManagerTest, OnlyCitiesOfPlayersCountAsNearTheCamera) {
  EXPECT_EQ(castles->MinsqrDistanceInViewPort(), -1);
  Vec3 center = GameUtility::ScreenCenterToTerrainPos();
  Spawn(1, center);
  EXPECT_EQ(castles->MinsqrDistanceInViewPort(), -1);
  // The tower in the center didn't count, and -1 means that there is no city. The two cities lie
  // at 9 + 16 = 25 and 81 + 16 = 97, so the nearer one gives the answer.
  Spawn(2, center + Vec3(3, 0, 4), city);
  Spawn(3, center + Vec3(9, 0, 4), city);
  EXPECT_NEAR(castles->MinsqrDistanceInViewPort(), 25, 0.01f);
}

}  // namespace
}  // namespace client
