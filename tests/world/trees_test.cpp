/*
 * Checks how trees, rocks and animals of the map come into being, wait in stock, change with the
 * camera's height and go again. The tests drive one MapTreeManager by hand: bodies are queued and
 * get their turn as frames are stepped, while actors are spawned and deleted directly. Later
 * fixtures build on the first one, adding a manager restarted with a preload factor, or animals
 * that Lua rules hear of through two events. Models load over several frames, so most checks
 * follow a run of a few steps, and errors a test provokes are announced to the engine beforehand.
 */
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/trees/map_anim_tree_actor.h"
#include "tests/world/blocks_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// These are ids in the map actor configuration, as want() looks them up there. The block that
// AnimalsTest writes names the deer by the same 7, so the two must change together.
constexpr int oak = 5, rock = 6, deer = 7;

class TreesTest : public BlocksTest {
 protected:
  // The deer alone is asked for as an animal. The answer of SpwanTree goes to isNew: true when an
  // actor had to be made, false when one came from stock. The tree stays null if the manager gives
  // none.
  Ref<MapTreeActor> spawn(int kind, const std::string& model) {
    Ref<MapTreeActor> tree;
    isNew = trees->SpwanTree(kind, model, kind == deer, tree, false);
    return tree;
  }
  Ref<MapSTreeBody> body(uint32_t hash, Vec2 place) {
    auto one = New<MapSTreeBody>();
    one->GUIDHash = hash;
    one->Position = place;
    return one;
  }
  // The callback holds its own reference to the log, so a turn that comes after the fixture has
  // gone still writes to a living vector. Body 13 is logged before it throws, which lets a test
  // see both that it had its turn and that those behind it still get theirs.
  void enqueue(const Ref<MapSTreeBody>& one) {
    trees->EnqueueSpawnMapActorList(one, [log = log](const Ref<MapSTreeBody>& turn) {
      log->push_back(turn->GUIDHash);
      if (turn->GUIDHash == 13) throw engine::Error("a body without luck");
      return true;
    });
  }

  Ref<MapTreeManager> trees = MapTreeManager::Instance();
  bool isNew = false;
  std::shared_ptr<std::vector<uint32_t>> log = std::make_shared<std::vector<uint32_t>>();
  // Bound to what log points to, so it has to be declared after log: members are initialised in
  // the order of their declaration.
  std::vector<uint32_t>& spawned = *log;
};

// Turns

TEST_F(TreesTest, WhatIsInViewComesFirstAFewAFrame) {
  // The far bodies 1 to 3 are queued before the near ones 11 to 16, so the order of the log can't
  // come from the order of queueing.
  lookFor({100, 100});
  for (uint32_t i = 1; i <= 3; ++i) enqueue(body(i, {1000, 1000}));
  for (uint32_t i = 11; i <= 16; ++i) enqueue(body(i, {100, 100}));
  Ref<MapSTreeBody> gone = body(17, {100, 100});
  enqueue(gone);
  enqueue(gone);
  // Body 17 was queued twice and is taken out once. It must not turn up in the log at all, so one
  // removal has to be enough.
  trees->DequeueSpawnMapActorList(gone);
  engine.expectError("a body without luck");
  std::vector<size_t> counts;
  for (int i = 0; i < 5; ++i) {
    engine.step();
    counts.push_back(spawned.size());
  }
  // Five bodies in view come in the first frame and the sixth in the second, which takes none from
  // afar. Then the far ones come two a frame: 6 + 2 = 8, then the last makes 9. The body that
  // throws uses up one of the five places.
  EXPECT_THAT(counts, ElementsAre(5, 6, 8, 9, 9));
  EXPECT_THAT(spawned, ElementsAre(11, 12, 13, 14, 15, 16, 1, 2, 3));
}

TEST_F(TreesTest, AfterAJumpAllInViewComesAtOnce) {
  lookFor({100, 100});
  look(elsewhere);
  // Bodies 21 to 23 lie where the camera was, 24 to 40 where it is now. That makes 17 in view, far
  // above the five a frame seen without a jump, and all of them must come in one step.
  for (uint32_t i = 21; i <= 40; ++i) enqueue(body(i, i > 23 ? elsewhere : Vec2{100, 100}));
  engine.step();
  EXPECT_EQ(spawned.size(), 17u);
}

TEST_F(TreesTest, TurnsFollowTheCamera) {
  look({100, 100});
  // The 39 bodies at 720, 240 are queued first, and the single one elsewhere last. When the camera
  // then turns to that place, body 140 must overtake, so the distance has to be judged again after
  // queueing.
  for (uint32_t i = 101; i <= 140; ++i) enqueue(body(i, i < 140 ? Vec2{720, 240} : elsewhere));
  look(elsewhere);
  run(8);
  EXPECT_THAT(spawned, testing::Contains(140));
  EXPECT_LT(spawned.size(), 40);  // the near tree came before some of the far ones
}

// A level's things are numbered as those of the world's first block.
TEST_F(TreesTest, WhoLeavesTakesNoTurnOfANamesake) {
  Ref<MapSTreeBody> levels = body(7, {100, 100});
  enqueue(body(7, {100, 100}));
  enqueue(levels);
  // Both bodies carry the hash 7, but one is removed. Removal has to go by the object itself: by
  // hash it would take both and leave the log empty.
  trees->DequeueSpawnMapActorList(levels);
  run(3);
  EXPECT_THAT(spawned, ElementsAre(7));
}

// Stock

TEST_F(TreesTest, WhatLeavesTheViewServesAgainUntilItHasBeenIdleForLong) {
  Ref<MapTreeActor> first = spawn(oak, "oak");
  EXPECT_TRUE(isNew);
  uint64_t id = first->GlobalId;
  // Place, parent and name are changed here so that the checks after DeleteTree can tell whether
  // the stock puts the tree back under its own root and drops the borrowed name.
  first->SetPosition({1, 2, 3}, false);
  first->SetTargetRoot(engine::createObject("elsewhere")->transform());
  first->SetTargetName("the old oak");
  trees->DeleteTree(oak, first);
  EXPECT_FALSE(engine::findObject("the old oak"));
  EXPECT_EQ(first->GetTargetRoot(), engine::findObject("MapTreeManagerRoot")->transform());
  // A rock must not be served with the idle oak. Stock is kept apart by kind, so this one is new
  // while the oak behind it is still there to be reused.
  spawn(rock, "rock");
  EXPECT_TRUE(isNew);
  EXPECT_EQ(spawn(oak, "oak"), first);
  EXPECT_FALSE(isNew);
  EXPECT_EQ(first->GlobalId, id);

  trees->DeleteTree(oak, first);
  // The idle time begins with the DeleteTree just above. A check after 90 steps spares the tree
  // and one after 101 destroys it, so the limit lies between the two.
  engine.steps(90);
  trees->CheckDeadLineActors();
  EXPECT_FALSE(first->IsDestroyed());
  engine.steps(11);
  trees->CheckDeadLineActors();
  EXPECT_TRUE(first->IsDestroyed());
  trees->DeleteTree(oak, first);  // deleting a destroyed tree does no harm
  engine.expectError("MapTreeManager.DeleteTree failed");
  // A kind that the manager has no stock for is reported as an error and not thrown at the caller.
  // The tree handed in is a fresh oak, since the first one is destroyed by now.
  trees->DeleteTree(99, spawn(oak, "oak"));
}

TEST_F(TreesTest, LowMemoryTakesItsOwnStockAlone) {
  // A pool of another type with one idle object stands beside the manager. CloseAllUnused must
  // destroy the idle deer, but neither the oak in use nor what lies in this foreign pool.
  auto others = New<ObjectPoolManager<LMap>>(10);
  Ref<LMap> other;
  others->Spwan(other);
  others->Close(other);
  Ref<MapTreeActor> idle = spawn(deer, "deer"), busy = spawn(oak, "oak");
  trees->DeleteTree(deer, idle);
  trees->CloseAllUnused();
  EXPECT_TRUE(idle->IsDestroyed());
  EXPECT_FALSE(busy->IsDestroyed());
  EXPECT_TRUE(others->HasIdle());
}

TEST_F(TreesTest, TheManagerMayStartAgain) {
  trees->Destroy();
  // Between Destroy and Start a spawn gives a null tree instead of failing, so callers have to
  // check what they get.
  EXPECT_FALSE(spawn(oak, "oak"));
  trees->Start();
  EXPECT_TRUE(spawn(oak, "oak"));
}

class PreloadTest : public TreesTest {
 protected:
  // The base fixture already holds a manager when this body runs. It is ended and fetched again so
  // that its Start comes after the factor has been set.
  PreloadTest() {
    LuaManager::Instance()->LoadString("Config.GetPreloadFactor = 0.5");
    trees->End();
    trees = MapTreeManager::Instance();
    trees->Start();
  }
  // Takes actors until one has to be made, and counts those before it. With two in stock, count
  // goes 0, 1, 2 and the third spawn is new, so the answer is 2. What it takes is not given back,
  // so a second call for the same kind would find the stock empty.
  int stockOf(int kind) {
    int count = -1;
    do ++count, spawn(kind, "");
    while (!isNew);
    return count;
  }
  // Changes the shared configuration in place. The count of kinds to preload is kept beside the
  // entries, so it has to be raised along with the flag. Calling this twice for one kind would
  // count it twice.
  void want(int kind, const std::string& model, float weight) {
    Ref<MapActor> kinds = MapConfigManager::Instance()->GetMapActor();
    Ref<MapActorInfo> info = kinds->GetMapActorInfoById(kind);
    info->PrefabName = model;
    info->IsNeedPreload = true;
    info->PreloadWeight = weight;
    ++kinds->PreloadActorCount;
  }
};

TEST_F(PreloadTest, CommonKindsAreMadeAhead) {
  // With nothing to preload, the callback comes within the call itself. Once kinds are wanted it
  // must wait for their models, as the check after the next call shows.
  trees->PreLoadActors(note("none"));
  EXPECT_THAT(heard, testing::Contains("none"));
  want(oak, "oak", 0.5f);
  want(rock, "rock", 0.4f);
  trees->PreLoadActors(note("ahead"));
  EXPECT_THAT(heard, testing::Not(testing::Contains("ahead")));
  run(10);
  EXPECT_EQ(std::ranges::count(heard, "ahead"), 1);
  trees->PreLoadActors(note("again"));  // the models are loaded already
  run(10);
  EXPECT_EQ(std::ranges::count(heard, "again"), 1);
  // These 200 steps are far more than the idle limit that destroys a returned tree. What was made
  // ahead has to outlast it, or both counts below would be 0.
  engine.steps(200);
  trees->CheckDeadLineActors();
  EXPECT_EQ(stockOf(oak), 10);
  EXPECT_EQ(stockOf(rock), 5);
}

TEST_F(PreloadTest, TheWorldOpensWithoutTheModelsThatItLacks) {
  // One model has a file that is not valid JSON, the other has none written for it. Both failures
  // are reported, and the callback must still come once, or whoever waits for it would never go
  // on.
  Write("Works/Resources/models/prefabs/broken.asset", "{");
  want(oak, "broken", 0);
  want(rock, "nowhere", 0);
  engine.expectError("broken");
  engine.expectError("nowhere");
  trees->PreLoadActors(note("ahead"));
  run(10);
  EXPECT_EQ(std::ranges::count(heard, "ahead"), 1);
}

// Bands

TEST_F(TreesTest, ABandReachesWhatStandsOfAKind) {
  using Kind = LodChangeBehaviourEnum;
  Ref<MapTreeActor> tree = spawn(oak, "oak"), animal = spawn(deer, "deer"), ahead;
  // The last argument asks for a tree made ahead. It is of the same kind as the standing one, but
  // a band must pass it by, as it stands nowhere yet.
  trees->SpwanTree(oak, "oak", false, ahead, true);
  tree->SetTargetName("tree");
  auto result = New<ActionReslut>();
  // Finds the actor's object by giving it a name and looking that up. The caller has to rename the
  // actor afterwards, or the next question would meet two objects called "asked".
  auto scaleOf = [](const Ref<MapTreeActor>& actor) {
    actor->SetTargetName("asked");
    return engine::findObject("asked")->transform()->localScale().x;
  };
  struct {
    Kind kind;
    LodState state;
    bool counts;
  } actions[] = {{Kind::SCALE, LodState::Enter, true},    {Kind::SCALE, LodState::In, true},
                 {Kind::SCALE, LodState::Leave, true},    {Kind::REPLACE, LodState::Enter, true},
                 {Kind::REPLACE, LodState::Leave, true},  {Kind::REPLACE, LodState::In, false},
                 {Kind::VISIBLE, LodState::Enter, false}, {Kind::NONE, LodState::Enter, false}};
  for (const auto& action : actions) {
    float before = scaleOf(tree);
    tree->SetTargetName("tree");
    // A new scale for each row, so that a scale left over from the row before can't pass for one
    // that was just applied. Rows that don't count must leave the tree at its former scale.
    result->Scale += 1;
    for (int kind : {oak, deer}) {
      trees->OnProcesssLodAction(action.kind, action.state, kind, result);
    }
    EXPECT_EQ(scaleOf(tree), action.counts ? result->Scale : before);
    tree->SetTargetName("tree");
  }
  // The same actions went to the deer's kind each time, yet the animal keeps its scale of 1: bands
  // don't scale animals.
  EXPECT_EQ(scaleOf(animal), 1);
  animal->SetTargetName("animal");
  EXPECT_EQ(scaleOf(ahead), 1);
}

// A tree's shadow lies in a map that is drawn anew only when somebody asks for it.
TEST_F(TreesTest, TheirShadowFollowsWhateverTheRulesDoToThem) {
  Ref<ShadowMananger> shadows = ShadowMananger::Instance();
  // A reference to the live flag, not a copy. It is cleared before each change, so each one has to
  // raise it by itself and can't profit from the one before.
  bool& isDrawnAnew = Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params()->immediately;
  Ref<MapTreeActor> tree = spawn(oak, "oak");
  struct {
    const char* what;
    std::function<void()> act;
  } changes[] = {
      {"moved",
       [&] {
         tree->SetPosition({1, 0, 1}, false);
       }},
      {"turned", [&] { tree->SetRotation(engine::angleAxis(90, engine::Vec3::up)); }},
      {"grown with its place",
       [&] {
         tree->SetRootScale({2, 2, 2});
       }},
      {"grown",
       [&] {
         tree->SetLocalScale({2, 2, 2});
       }},
      {"hidden", [&] { tree->SetVisible(false); }},
  };
  for (const auto& change : changes) {
    isDrawnAnew = false;
    change.act();
    EXPECT_TRUE(isDrawnAnew) << change.what;
  }
}

TEST_F(TreesTest, OneThatWasHiddenCatchesUpWithTheBands) {
  Ref<MapTreeActor> tree = spawn(oak, "oak");
  tree->AdjustCurLod();
  run(5);
  ASSERT_EQ(Count("oak"), 1);
  tree->SetVisible(false);
  auto result = New<ActionReslut>();
  result->ReplaceTargetName = "hut";
  result->ReplaceMapActorId = 8;
  spawn(oak, "oak")->Destroy();  // the rules destroy the tree, so no band concerns it any more
  // The band changes while the tree is hidden. Nothing may show at once, but the tree has to
  // remember the hut, and its new place too, for when it becomes visible.
  trees->OnProcesssLodAction(LodChangeBehaviourEnum::REPLACE, LodState::Enter, oak, result);
  tree->SetPosition({30, 0, 40}, false);
  EXPECT_EQ(Count("oak"), 0);
  tree->SetVisible(true);
  run(5);
  EXPECT_EQ(Count("hut"), 1);
  tree->SetTargetName("tree");
  EXPECT_EQ(engine::findObject("MapTreeManagerRoot/tree")->transform()->position(),
            Vec3(30, 0, 40));
  EXPECT_EQ(Count("oak"), 0);
}

TEST_F(TreesTest, NoModelOfItsFormerPlaceShows) {
  Ref<MapTreeActor> tree = spawn(oak, "oak");
  auto wood = New<ActionReslut>();
  wood->ReplaceTargetName = "hut";
  wood->ReplaceMapActorId = 8;
  tree->ProcessLodRet(wood);
  run(5);
  ASSERT_EQ(Count("hut"), 1);
  tree->ProcessLodRet(New<ActionReslut>());  // the oak is on its way
  trees->DeleteTree(oak, tree);
  tree = spawn(oak, "oak");
  tree->SetPosition({30, 0, 40}, false);
  // The tree comes back from stock with two leftovers: the hut it showed and an oak still loading
  // for its former place. It must have no child right now, and exactly one oak after the loads,
  // though an oak was asked for twice.
  tree->ProcessLodRet(New<ActionReslut>());
  tree->SetTargetName("tree");
  EXPECT_EQ(engine::findObject("MapTreeManagerRoot/tree")->transform()->childCount(), 0);
  run(5);
  EXPECT_EQ(Count("oak"), 1);
}

TEST_F(TreesTest, OneThatIsSwitchedOffWhileItLoadsShowsOnceItIsOnAgain) {
  Ref<MapTreeActor> tree = spawn(oak, "oak");
  tree->AdjustCurLod();
  // Makes sure that the model is still on its way. Had it come already, switching the tree off and
  // on would prove nothing about a load in between.
  ASSERT_FALSE(tree->IsResReady());
  tree->Disable();
  tree->Enable();
  run(5);
  EXPECT_EQ(Count("oak"), 1);
}

// After a jump of the camera thousands may go before their model has come.
TEST_F(TreesTest, ThoseThatHaveGoneKeepNobodyWaiting) {
  Model("oak_LOD1");
  for (const auto& files : engine::Builtin::folders()) files->unload(false);  // lists them
  std::vector<Ref<MapTreeActor>> wood;
  for (int i = 0; i < 200; ++i) {
    wood.push_back(spawn(oak, "oak"));
    // Each tree asks for one model and then for that of another level, so up to 400 requests may
    // be waiting when the trees are deleted.
    wood.back()->AdjustCurLod();
    wood.back()->UpdateLodLv(1);  // the camera rises meanwhile
  }
  run(1);
  for (const Ref<MapTreeActor>& tree : wood) trees->DeleteTree(oak, tree);
  bool hasCome = false;
  auto hut =
      ResManager::Instance()->AsyncLoad("models/prefabs/hut", [&](const auto&) { hasCome = true; });
  // Five steps are enough for the hut only if the requests of the deleted trees no longer stand in
  // line before it.
  run(5);
  EXPECT_TRUE(hasCome);
}

// Animals

class AnimalsTest : public TreesTest {
 protected:
  // The deer's model gets a BakeRoleController whose PlayAnim is replaced by a Lua function that
  // writes down the clip numbers. The two events to the rules are caught as well: the first yields
  // the animal and its id, the second the same id, stored as a negative number.
  AnimalsTest() {
    Write("Works/Resources/models/prefabs/deer.asset",
          R"({"class": "Template", "components": [{"class": "BakeRoleController"}]})");
    LuaManager::Instance()->LoadString(R"(
      Clips = ""
      Client.Replace(Client.BakeRoleController, "PlayAnim", function(_, clip)
        Clips = Clips .. tostring(clip) .. " "
      end)
    )");
    Block(0, {{"deer", 240, 240, R"("MapActorIdx": 7)"}});
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      if (id == LuaEventKey::SpwanAnimActorAi) {
        ids.push_back(values.Get<int>(0));
        animal = values.Get<Ref<MapAnimTreeActor>>(1);
        EXPECT_EQ(values.Get<float>(2), 4);
        EXPECT_EQ(values.Get<Vec3>(3), Vec3(240, 0, 240));
      } else if (id == LuaEventKey::DeleteAnimActorAi) {
        ids.push_back(-values.Get<int>(0));
        if (onGone) onGone();
      }
    };
  }

  std::vector<int> ids;  // ids of animals; negative for one that goes
  Ref<MapAnimTreeActor> animal;
  std::function<void()> onGone;
};

TEST_F(AnimalsTest, TheRulesLeadThemAboutInEachOfTheirLives) {
  lookFor({240, 240});
  ASSERT_TRUE(animal);
  animal->PlayWalk();
  animal->SetDir({1, 0, 0});
  animal->SetPosition({241, 0, 240}, false);
  EXPECT_EQ(Global("Clips"), "1 ");
  Ref<engine::Transform> place = animal->target();
  // The object faces against the direction it is given: SetDir with 1, 0, 0 turns its forward to
  // -1, 0, 0.
  EXPECT_EQ(place->forward(), Vec3(-1, 0, 0));
  lookFor(elsewhere);
  ASSERT_EQ(ids.size(), 2);
  EXPECT_EQ(ids[1], -ids[0]);
  lookFor({240, 240});
  // The same transform serves again, since place was fetched before the animal left. Position and
  // direction must be those of a fresh deer, and no walk may be carried over from its former life.
  EXPECT_EQ(place->position(), Vec3(240, 0, 240));
  EXPECT_EQ(place->forward(), Vec3(0, 0, 1));
  EXPECT_EQ(Global("Clips"), "1 ") << "it stands still";
  animal->PlayIdle();
  EXPECT_EQ(Global("Clips"), "1 0 ");
}

TEST_F(AnimalsTest, OneWalksOnAsSoonAsItHasItsModel) {
  Ref<MapTreeActor> actor = spawn(deer, "deer");
  auto walker = refCast<MapAnimTreeActor>(actor);
  walker->SetSpwanPosition({240, 0, 240});
  walker->PlayWalk();
  // The walk is ordered before there is a model to play it. The order has to be kept and given
  // once, after the load.
  EXPECT_EQ(Global("Clips"), "");
  lods->FollowCamera();
  walker->AdjustCurLod();
  run(5);
  EXPECT_EQ(Global("Clips"), "1 ");
}

TEST_F(AnimalsTest, OneGrowsAsTheRulesWant) {
  lookFor({240, 240});
  ASSERT_TRUE(animal);
  animal->SetLocalScale({2, 2, 2});
  // Measured at the child, which is the model, because that is what shows the size.
  EXPECT_EQ(animal->target()->child(0)->lossyScale(), Vec3(2, 2, 2));
}

TEST_F(AnimalsTest, TheRulesNeverLeadOneThatGoesAtOnce) {
  engine::Turn turn;
  Ref<MapTreeActor> actor = spawn(deer, "deer");
  actor->LodUpdateVisible(true);
  // Made visible and deleted within the same turn. The variable animal is set by the spawn event
  // alone, so it stays null if the rules have not been told.
  trees->DeleteTree(deer, actor);
  engine::Turn::Break told;
  EXPECT_FALSE(animal);
}

TEST_F(AnimalsTest, OneThatTheFogHidesComesWhenItLifts) {
  MapConfigManager::Instance()->GetMapActor()->GetMapActorInfoById(deer)->IsFogHide = true;
  LuaManager::Instance()->LoadString(R"(
    isFog = true
    Client.Replace(Client.BigworldFogManager, "CheckOccFogAtWorldPos", function() return isFog end)
  )");
  lookFor({240, 240});
  EXPECT_FALSE(animal);
  // The answer changes before the fog change is announced, because whoever hears of the change
  // asks again and has to get the new answer.
  LuaManager::Instance()->LoadString("isFog = false");
  BigworldFogManager::Instance()->OnFogChange({200, 200, 80, 80}, true);
  run(5);
  ASSERT_TRUE(animal);
  EXPECT_TRUE(animal->LodAvailable());
  EXPECT_EQ(animal->target()->childCount(), 1);
}

// While one deletion is telling the rules, they delete the same animal again and spawn a deer,
// which must be that very animal. When the outer deletion goes on it may not switch off or mark as
// idle what has just been handed out.
TEST_F(AnimalsTest, RulesMayGiveOneBackAndTakeItAgainWhileItGoes) {
  lookFor({240, 240});
  Ref<MapTreeActor> taken;
  onGone = [&] {
    onGone = nullptr;
    trees->DeleteTree(deer, animal);
    taken = spawn(deer, "deer");
  };
  lookFor(elsewhere);
  EXPECT_EQ(taken, animal);
  EXPECT_TRUE(taken->IsEnable());
  EXPECT_TRUE(taken->IsInUse);
}

TEST_F(AnimalsTest, TheRulesHearOfAllThatGoWithTheWorld) {
  lookFor({240, 240});
  // Spawning from within End must yield nothing, or the manager would leave behind a tree that it
  // no longer looks after.
  onGone = [&] { EXPECT_FALSE(spawn(oak, "oak")); };
  trees->End();
  ASSERT_EQ(ids.size(), 2);
  EXPECT_EQ(ids[1], -ids[0]);
}

}  // namespace
}  // namespace client
