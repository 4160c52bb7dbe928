// Castles and their cities on the sample's content, led in any order by rules that err, while the camera rises
// and sinks, and the world is left and entered.
#include "client/castles/castle_manager.h"
#include "client/castles/city_worker_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/core/lua_event_manager.h"
#include "tests/play_fixture.h"

namespace client {
namespace {

using testing::IsEmpty;

// Each frame of the long test picks random orders for castles, cities, workers, camera and
// fingers, then check() compares the manager's books. The numbers come from one seeded source, so
// a run can be repeated.
class CastlesPlay : public PlayTest {
 protected:
  CastlesPlay() {
    exploreWorld();
    // Whenever the rules hear of something, they order castles about at once, or fail.
    auto& hear = LuaManager::Instance()->FunHandleSpecialEvent;
    // The capture copies the former handler before the new one replaces it. It runs first, so the
    // fixture still hears the event; calling the member instead would call this function again
    // without end.
    hear = [this, hear = hear](int id, const Args& values) {
      hear(id, values);
      // Orders given here can cause events that lead back here. Depths 0 to 3 pass, so at most
      // four answers nest, and while isPlaying is false the rules neither order nor fail.
      if (!isPlaying || depth > 3) return;
      ++depth;
      if (chance(10)) playCastles();
      if (chance(20)) playCities();
      --depth;
      if (chance(50)) throw engine::Error("A rule fails");
    };
  }

  static constexpr int castleCount = 6;
  const Vec3 middle{480, 0, 480};

  // Mostly 2001 to 2006, so that orders often meet the same castles; 999 stands apart from that
  // row.
  int64_t castle() { return chance(20) ? 999 : 2001 + number(castleCount); }
  // Offsets run from -20 to 19, which keeps x and z between 460 and 499, close enough for castles
  // to crowd each other.
  Vec3 ground() {
    return middle +
           Vec3(static_cast<float>(number(40) - 20), 0, static_cast<float>(number(40) - 20));
  }
  int cell() { return number(55 * 55); }
  std::string model() {
    const char* models[] = {"watchtower", "keep_lod1", "banner", "forge_sparks", "missing"};
    // The last name has no model and is reached only through the rarer range of 5. The error it
    // logs is accepted at the end of the long test.
    return std::string("models/prefabs/") + models[number(chance(10) ? 5 : 4)];
  }

  void playCastles() {
    int64_t uid = castle();
    // Kind 101 stands twice in the list, so it is drawn twice as often as any other.
    constexpr int kinds[] = {101, 101, 102, 150, 155};
    // Spawning comes before the lookup, so a castle may also be spawned under a number that is
    // already in use.
    if (chance(4)) {
      facade->SpawnCastle(uid, 1, ground(), chance(2), kinds[number(5)], none, 1, 1,
                          static_cast<float>(number(3) * 10));
      return;
    }
    Ref<LCastle> one = CastleManager::Instance()->GetLCastle(uid);
    // A castle that doesn't exist is deleted too, which the facade must bear.
    if (!one || chance(12)) return facade->DeleteCastle(uid);
    Vec3 there = ground();
    switch (number(18)) {
      case 0: return one->SetCastleVisible(chance(2));
      case 1: return one->SetReplaceModelVisible(model(), "FF8000", chance(2), 1, 0);
      case 2: return one->SetReplaceModelFilterEffect(chance(2), engine::Color(1, 0, 0, 1));
      case 3: return one->PlayCastleEffect(model(), 1);
      case 4: return one->StopCastleEffect(model());
      case 5: return one->PlaySkillEffect(chance(2), model(), ParticleSkillType::Enter);
      case 6: return chance(2) ? one->TransferCastle(model()) : one->TransferEndCastle(model());
      case 7: return one->SetCityBuildingVisible(chance(2));
      case 8: return one->ChangeCastlePos({there.x, there.z});
      case 9: return facade->UpdateCastleBlock(uid, there, static_cast<float>(number(20)));
      case 10:
      case 11: return one->PlaceCastle();
      case 12: return chance(2) ? one->RefreshPlaceCastle() : one->UpdatePlacingVaild();
      case 13: return facade->ShowCastleCollider(chance(2));
      case 14: return facade->BanGameBuildingLight(chance(2));
      case 15: return facade->RefreshAOIData();
      case 16: return facade->SetLongResult(uid, chance(2));
      default: CastleManager::Instance()->SetBuildingHit(uid);
    }
  }

  void playCities() {
    Ref<LCastle> one = CastleManager::Instance()->GetLCastle(castle());
    Ref<CityBuildingBuilder> city = one ? one->GetCityBuilder() : none;
    if (!city) return;
    // Castle 2003 gives 200301 to 200308, while its main building takes 200300. Houses and workers
    // of different castles therefore don't share numbers.
    int64_t uid = one->CastleId * 100 + 1 + number(8);
    switch (number(12)) {
      case 0:
        city->SpawnMainBuilding(55, one->CastleId * 100, 1, 1, {4, 4}, 25 * 55 + 25, true, true,
                                false);
        return;
      case 1:
      case 2:
      case 3:
        city->SpawnBuilding(uid, 1, 2 + number(2), {2, 2}, cell(), 10, chance(3), true, false);
        return;
      case 4: return city->DelBuilding(uid);
      case 5: return city->CreateCityWall(true, 4, uid + 50, 1, uid + 60, 1, none);
      case 6: return city->DeleteCityWall();
      case 7: return one->ChangeCastleCitySize(35 + 10 * number(3));
      case 8: return one->RefreshCityGrid(35 + 10 * number(3));
      default: break;
    }
    if (auto people = one->GetCityWorkerManager()) playWorkers(*people, uid);
  }
  void playWorkers(CityWorkerManager& people, int64_t uid) {
    switch (number(6)) {
      case 0:
      case 1:
        people.SpawnCityRole(uid, 1, "", cell(), 1 + number(4), 4, Vec3::one, 0, {}, 0);
        return people.SetWorkerActive(uid, true);
      case 2:
      case 3:
        // The worker's arrival changes cities again, so houses and workers may come and go while
        // the manager is still busy with his last step.
        people.workerMoveAction(
            uid, cell(), [this] { playCities(); }, {}, -1);
        return;
      case 4: return people.PlayDrill(uid, none);
      default: people.DeleteCityRole(uid);
    }
  }

  void playCamera() {
    // Heights reach from 8 to 27, or from 8 to 197 for the wide range, so that the camera often
    // stays low over the cities and at times rises far above them.
    float height = 8 + static_cast<float>(number(chance(2) ? 20 : 190));
    switch (number(8)) {
      case 0: return facade->MoveCameraToPosImmediate(ground(), height);
      case 1:
      case 2: return facade->MoveCameraToHeight(height, none, none);
      case 3: return facade->MoveCameraToWorldPos(ground(), none, none, chance(2));
      case 4: return chance(4) ? facade->ChangeEditorModel(chance(2), chance(2)) : void();
      default: break;
    }
  }

  // A point for the finger: a castle, or a house of its city.
  Vec3 aim() {
    Ref<LCastle> one = CastleManager::Instance()->GetLCastle(castle());
    if (!one) return ground();
    // Each house has a chance to be the finger's aim; if none is picked, or the city is empty, the
    // castle itself is.
    for (const auto& [uid, house] : *one->GetCityBuilder()->GetBuildingData()) {
      if (chance(4)) return house->GetCurPosition();
    }
    return one->GetCurPosition();
  }

  // Models that show a castle belong to it alone.
  void check() {
    Ref<CastleManager> castles = CastleManager::Instance();
    for (const auto& [uid, one] : castles->GetAllCaslte()) {
      ASSERT_EQ(one->CastleId, uid);
      // The number, the castle, its view and its root must agree. A failed ASSERT only leaves this
      // method, which is why the long test asks HasFailure() afterwards.
      Ref<RCastle> view = castles->GetRCastle(uid);
      ASSERT_EQ(view->LogicActor(), one);
      ASSERT_EQ(view->Target(), one->rootTrans.lock());
      ASSERT_TRUE(one->GetCityBuilder());
    }
  }

  void leave() {
    // Must come first: events told while the world is torn down would otherwise order new castles
    // into it.
    isPlaying = false;
    leaveWorld();
    EXPECT_FALSE(CastleManager::InstanceIfAlive());
    engine::finishDestroying();
    for (const char* left : {"RCastle", "UnUserCastlePool"}) {
      EXPECT_FALSE(engine::findObject(left, engine::Finding::AlsoHidden)) << left;
    }
  }

  bool isPlaying = false;  // whether the world is ready
  int depth = 0;           // how deep rules answer each other
};

TEST_F(CastlesPlay, ACastleIsTappedThoughTheLastVisitEndedInTheMiddleOfPassesOverAll) {
  auto enter = [this](int castles) {
    enterWorld();
    facade->MoveCameraToPosImmediate(middle, 20);
    for (int i = 0; i < castles; ++i) {
      facade->SpawnCastle(2001 + i, 1, middle + Vec3(12.0f * i, 0, 0), false, 102, none, 1, 1, 10);
    }
    frames(10);
  };
  enter(20);
  // These three calls concern all 20 castles, and only one frame follows before the world is left.
  // Whatever they remember of their progress must not disturb the next visit, which has just 2
  // castles.
  facade->RefreshAOIData();
  facade->BanGameBuildingLight(true);
  facade->ShowCastleCollider(true);
  facade->MoveCameraToPosImmediate(middle, 190);
  frame();
  leave();

  std::vector<int64_t> tapped;
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args& values) {
    // The third value of the event is the castle's number. Castle 2001 stands in the middle and
    // 2002 is 12 away, so the tap must name 2001 alone.
    if (id == LuaEventKey::ClickCastle) tapped.push_back(values.Get<int64_t>(2));
  };
  enter(2);
  int finger = engine::Input::press(facade->ConvertWorldPosToScreenPos(middle));
  frames(3);
  engine::Input::lift(finger);
  frames(3);
  EXPECT_THAT(tapped, testing::ElementsAre(2001));
  leave();
}

// For a longer play set CASTLES_FRAMES=100000, for another one CASTLES_SEED=2.
TEST_F(CastlesPlay, AnyCastleMayComeGoAndMoveAtAnyMoment) {
  random.seed(setting("CASTLES_SEED", 1));
  for (int i = setting("CASTLES_FRAMES", 400); i-- > 0;) {
    engine.finishAll = chance(2);  // models come at once or late
    if (chance(200)) leave();
    // Until the world is ready, frames pass without orders, and the rules stay quiet as well.
    isPlaying = visitsWorld();
    if (isPlaying) {
      playCastles();
      playCastles();
      playCities();
      playCamera();
      playFingers(aim());
      check();
      if (HasFailure()) return;
    }
    frame();
  }
  // From here on nothing is random: fingers are gone, models come at once, and the rules neither
  // order nor fail, so the world can settle before it is compared.
  engine::Input::reset();
  engine.finishAll = true;
  isPlaying = false;
  enterWorld();
  facade->ChangeEditorModel(false, false);
  facade->SetCameraActive(true, true);  // lets the rules decide whether the camera moves
  // Rules that have failed catch up as the camera rises, and as castles come into view.
  for (auto [aside, height] : {std::pair{0, 120}, {300, 20}}) {
    facade->MoveCameraToPosImmediate(middle + Vec3(aside, 0, 0), height);
    frames(20);
  }
  expectSameAfterTrips(middle, 20);
  leave();
  // Models may be given back some time after the world is left, so frames pass before the test
  // asks who still holds them.
  frames(100);
  for (const char* model : {"watchtower", "keep_lod1", "banner", "forge_sparks", "castlearena"}) {
    EXPECT_THAT(held(std::string("models/prefabs/") + model), IsEmpty());
  }
  for (const char* text : {"A rule fails", "models/prefabs/missing", "动作没有"}) {
    // A random run need not reach each of these errors, so only those that were really logged are
    // expected.
    if (engine.logged(text)) engine.expectError(text);
  }
}

}  // namespace
}  // namespace client
