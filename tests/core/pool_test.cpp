/*
 * Checks the object pools: plain pools, pools by key, actor lists, prefilled record queues and the
 * stock of bare scene objects. Elements are spawned, closed and spawned again, and the tests
 * compare identity, ids and the number of Destroy calls. The references that tests keep let them
 * look at elements after a pool has dropped them. Capacity factor and singletons are shared by all
 * tests, so the fixture resets them at the end of each.
 */
#include <gtest/gtest.h>

#include "client/core/game_define.h"
#include "client/core/lua/lua_state.h"
#include "client/core/pools/actor_pool_key_manager.h"
#include "client/core/pools/life_of.h"
#include "client/core/pools/lpool.h"
#include "client/core/pools/node_object_manager.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/scene/pools/pool_dic_manager.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace client {
namespace {

// Counts the calls rather than setting a flag, so a second Destroy on the same element shows.
struct Tile : IPoolElement {
  void Destroy() override { ++ends; }
  int ends = 0;
};
struct Flag : IPoolElement {
  void Destroy() override {}
};

class Archer : public IPoolElement {
 public:
  void Destroy() override { LUA_METHOD(Destroy); }
  void WhenHit(const Delegate<void()>& listener) {
    LUA_METHOD(WhenHit, listener);
    onHit_.add(listener);
  }
  void Hit() { onHit_(); }

  Delegate<void()> OnDeath;

 private:
  DelegateList<void()> onHit_;
  // Lists the public and the private delegate member, so that code which goes through the
  // described members finds both.
  BOOST_DESCRIBE_CLASS(Archer, (IPoolElement), (OnDeath), (), (onHit_))
};

struct PoolTest : EngineTest {
  ~PoolTest() override {
    PoolBase::capacity_factor = 1;
    Singletons::ForgetAll();
  }
  using Pool = ObjectPoolManager<Tile>;

  static std::vector<Ref<Tile>> Spwan(Pool& pool, int count) {
    std::vector<Ref<Tile>> tiles(count);
    for (Ref<Tile>& tile : tiles) pool.Spwan(tile);
    return tiles;
  }
  // Counts tiles that ended at least once, not the calls of Destroy.
  static int Ended(const std::vector<Ref<Tile>>& tiles) {
    return static_cast<int>(
        std::count_if(tiles.begin(), tiles.end(), [](auto& t) { return t->ends; }));
  }
};

// Spwan returns true for a new element and false for a reused one, which keeps its id. Closing
// second twice must not store it twice, or the next two requests would both get it. The last one
// closed comes out first: second, then first, then a new element with id 2.
TEST_F(PoolTest, ReusesTheLatestElementAndNeverHandsOneOutTwice) {
  auto pool = New<Pool>(20);
  Ref<Tile> first, second, third;
  EXPECT_FALSE(pool->TryOutInstance(first));
  EXPECT_TRUE(pool->Spwan(first));
  EXPECT_TRUE(pool->Spwan(second));
  EXPECT_EQ(first->PoolId, 0);
  EXPECT_EQ(second->PoolId, 1);

  second->Destroy();  // an owner may wrongly destroy an element of the pool
  pool->Close(first);
  pool->Close(second);
  pool->Close(second);
  EXPECT_TRUE(engine.logged("传入已经回收的对象"));

  Ref<Tile> again, other;
  EXPECT_FALSE(pool->Spwan(again));
  EXPECT_EQ(again, second);
  EXPECT_EQ(again->PoolId, 1);
  EXPECT_TRUE(pool->TryOutInstance(other));
  EXPECT_EQ(other, first);
  EXPECT_TRUE(pool->Spwan(third));
  EXPECT_EQ(third->PoolId, 2);
}

TEST_F(PoolTest, AnElementThatComesBackLetsGoOfTheFunctionsOfTheRules) {
  auto pool = New<ObjectPoolManager<Archer>>(20);
  Ref<Archer> archer;
  pool->Spwan(archer);
  int hits = 0;
  archer->WhenHit([&] { ++hits; });
  LuaState lua;
  lua.SetGlobal("archer", archer);
  // Both functions capture the archer that holds them, a cycle across C++ and Lua which the Lua
  // collector can't break alone. With the global cleared, the pool must release the functions when
  // the archer is closed. The C++ listener stays, as hits shows.
  lua.Run(R"(
    local own = archer
    own:WhenHit(function() return own end)
    own.OnDeath = function() return own end
    archer = nil
  )",
          "test");
  pool->Close(archer);
  lua.Collect();
  EXPECT_EQ(LuaState::Stats().functions, 0);
  EXPECT_EQ(LuaState::Stats().userdata, 0);
  archer->Hit();
  EXPECT_EQ(hits, 1);
}

TEST_F(PoolTest, KeepsOneIdleElementMoreThanItsLimitByTheDevicesMemory) {
  // The limit is 20 times the factor, and one more is kept: 21 for 1, one for 0, none for -1. Of
  // 25 closed tiles, 4, 24 and 25 have ended.
  for (auto [factor, kept] : {std::pair(1, 21), {0, 1}, {-1, 0}}) {
    PoolBase::capacity_factor = factor;
    auto pool = New<Pool>(20);
    auto tiles = Spwan(*pool, 25);
    for (auto& tile : tiles) pool->Close(tile);
    EXPECT_EQ(Ended(tiles), 25 - kept) << factor;
  }
}

TEST_F(PoolTest, DropsTheLongestIdleFirst) {
  // A limit of 19 leaves room for all 20 idle tiles, so closing them ends none.
  auto pool = New<Pool>(19);
  auto tiles = Spwan(*pool, 20);
  tiles[0]->DeadLine = IPoolElement::NeverExpires;
  for (int i = 0; i < 20; ++i) {
    // Tiles 0 to 2 are closed before this step and expire earlier than the rest. The check at the
    // deadline of tile 2 includes that moment and ends 1 and 2; tile 0 never expires.
    if (i == 3) engine.step(5);
    pool->Close(tiles[i]);
  }
  pool->CheckDeadLineElement(tiles[2]->DeadLine);
  EXPECT_EQ(Ended(tiles), 2);
  EXPECT_EQ(tiles[0]->ends, 0);

  // Of the 18 idle tiles left, this ends ten, the longest idle first: tile 0 and tiles 3 to 11.
  // NeverExpires protects from the deadline, not from this.
  PoolBase::CollectHalf();
  EXPECT_EQ(Ended(tiles), 12);
  EXPECT_EQ(tiles[0]->ends, 1);
  EXPECT_EQ(tiles[12]->ends, 0);

  auto others = New<Pool>(20);
  auto other = Spwan(*others, 1);
  others->Close(other[0]);
  // Ends the idle tiles of this pool only. Destroying the pool afterwards must not end a tile a
  // second time.
  pool->CloseAllUnused();
  EXPECT_EQ(Ended(tiles), 20);
  EXPECT_EQ(Ended(other), 0);
  pool->Destroy();
  for (auto& tile : tiles) EXPECT_EQ(tile->ends, 1);
}

// Ending the holder destroys its inner pool while the registry is being walked, so the walk must
// cope with pools that vanish. The inner pool ends its idle and its used tile once each.
TEST_F(PoolTest, TheRegistryKnowsLivePoolsOnlyAlsoWhenTheyGoMeanwhile) {
  struct Holder : IPoolElement {
    void Destroy() override { pool->Destroy(); }
    Ref<Pool> pool = New<Pool>(20);
  };
  auto outer = New<ObjectPoolManager<Holder>>(20);
  Ref<Holder> holder;
  outer->Spwan(holder);
  auto tiles = Spwan(*holder->pool, 2);
  holder->pool->Close(tiles[0]);
  // This pool dies at once, so the registry must not keep a dangling entry for it.
  New<Pool>(20);
  outer->Close(holder);

  PoolBase::CollectFull();
  EXPECT_EQ(tiles[0]->ends, 1);
  EXPECT_EQ(tiles[1]->ends, 1);
  // Puts a tile back into the destroyed pool. Its count stays at 1, which shows that the registry
  // no longer reaches that pool.
  holder->pool->PoolPush(tiles[0]);
  PoolBase::CollectFull();
  EXPECT_EQ(tiles[0]->ends, 1);
}

TEST_F(PoolTest, AFailingElementDoesNotKeepTheOthersAlive) {
  struct Broken : Tile {
    void Destroy() override { throw std::runtime_error("stuck"); }
  };
  // Must be announced before Destroy, which reports the exception and goes on to end both the idle
  // and the used tile.
  engine.expectError("stuck");
  auto pool = New<Pool>(20);
  pool->CacheInstance(New<Broken>());
  auto tiles = Spwan(*pool, 2);
  pool->Close(tiles[0]);
  pool->Destroy();
  EXPECT_EQ(Ended(tiles), 2);
}

TEST_F(PoolTest, GivesNewIdsWhenTheyRunOut) {
  struct Old : Pool {
    Old() : Pool(20) {}
    // Puts the counter at its last value, so that the next new element forces new ids.
    void Age() { creatIndex_ = LastId; }
  };
  auto pool = New<Old>();
  auto tiles = Spwan(*pool, 3);
  pool->Close(tiles[0]);
  pool->Age();
  // The first request reuses tile 0, and the second needs a new element when no id is left. The
  // three old tiles then hold 0 to 2 and the newcomer 3, under which the pool can still find it.
  Spwan(*pool, 2);
  std::set<uint64_t> ids;
  for (auto& tile : tiles) ids.insert(tile->PoolId);
  EXPECT_EQ(ids, (std::set<uint64_t>{0, 1, 2}));
  EXPECT_EQ(pool->RemoveInstance(3)->PoolId, 3);
}

// Ids count within a key, so tile in "a" and flag in "b" both have id 0. A move must therefore
// compare the actor itself and not just its id. An unknown key changes nothing, for a move as for
// a close.
TEST_F(PoolTest, KeyedPoolsStandApart) {
  auto pools = New<ActorPoolKeyManager<std::string>>(20);
  Ref<Tile> tile, more;
  Ref<Flag> flag;
  EXPECT_TRUE(pools->Spwan("a", tile));
  EXPECT_TRUE(pools->Spwan("a", more));
  EXPECT_TRUE(pools->Spwan("b", flag));
  EXPECT_EQ(flag->PoolId, 0);

  pools->MoveActorPool("none", more, "a");
  pools->MoveActorPool("a", flag, "c");  // the actor isn't in this pool, though its id is
  EXPECT_EQ(more->PoolId, 1);
  pools->MoveActorPool("a", more, "b");
  EXPECT_EQ(more->PoolId, 1);
  EXPECT_TRUE(more->IsInUse);
  pools->Close("none", tile);
  EXPECT_TRUE(tile->IsInUse);

  pools->Close("b", more);
  Ref<Tile> again;
  // more now belongs to "b", so "a" has to make a new element, while "b" hands out more again.
  EXPECT_TRUE(pools->Spwan("a", again));
  EXPECT_FALSE(pools->Spwan("b", again));
  EXPECT_EQ(again, more);
  pools->Destroy();
  EXPECT_EQ(tile->ends, 1);
  EXPECT_EQ(more->ends, 1);
}

struct Node : Object {
  // Numbers the nodes from 1 and counts how many were made. The totals below hold only while no
  // other test makes nodes.
  int id = ++made;
  static inline int made = 0;
};

struct Sheep : Actor {
  void Tick(float) override { ++ticks; }
  int ticks = 0;
};

// GetPoolElement shows an idle actor without taking it, so the later Spwan still gets the same
// one. Tick reaches the used actors alone. The first argument becomes the actor's id, also on
// reuse: a comes back with id 3.
TEST_F(PoolTest, ActorListsKeepIdleOnesAtTheEnd) {
  auto sheep = New<PoolManager<Sheep>>();
  EXPECT_EQ(sheep->GetPoolElement(), none);
  Ref<Sheep> a, b, c;
  EXPECT_TRUE(sheep->Spwan(1, a));
  EXPECT_TRUE(sheep->Spwan(2, b));
  sheep->Close(a);
  EXPECT_EQ(sheep->GetPoolElement(), a);
  sheep->Tick(0.1f);
  EXPECT_EQ(a->ticks, 0);
  EXPECT_EQ(b->ticks, 1);
  EXPECT_FALSE(sheep->Spwan(3, c));
  EXPECT_EQ(c, a);
  EXPECT_EQ(c->ID(), 3);
  EXPECT_EQ(sheep->GetElement(0), a);
  EXPECT_EQ(sheep->GetElement(2), none);

  auto flocks = New<PoolDicManager<int>>();
  // Here 7 is the key of the list and 1 the actor's id. A key that was never used counts as 0.
  EXPECT_TRUE(flocks->Spwan(1, 7, a));
  flocks->Close(7, a);
  EXPECT_FALSE(flocks->Spwan(2, 7, b));
  EXPECT_EQ(flocks->GetElement<Sheep>(7, 0), b);
  EXPECT_EQ(flocks->GetPoolCount(8), 0);
  flocks->Destroy();
  EXPECT_TRUE(b->IsDestroyed());
}

TEST_F(PoolTest, RecordsComeFromAFilledQueue) {
  using Nodes = Vorn::Anim::LPool<Node>;
  Ref<Node> node = Nodes::Get();
  EXPECT_EQ(Node::made, 400);
  // With the first Get these make 400, so the filled queue is used up exactly and the next Get has
  // to fill it again.
  for (int i = 0; i < 399; ++i) Nodes::Get();
  EXPECT_EQ(Node::made, 400);
  EXPECT_EQ(Nodes::Get()->id, 401);
  Nodes::Release(node);
  EXPECT_EQ(Nodes::Get(), node);
}

TEST_F(PoolTest, BareObjectsComeFromAStockThatFillsItself) {
  Ref<NodeObjectManager> nodes = NodeObjectManager::Instance();
  // Counts the root objects of the active scene. Spawned ones still count, so taking one from the
  // stock leaves the number at 20.
  auto Count = [] { return engine::Scenes::roots(engine::Scenes::active()).size(); };
  nodes->Preload(20);
  auto object = nodes->Spawn();
  EXPECT_EQ(Count(), 20);
  nodes->Spawn();
  EXPECT_EQ(Count(), 100);

  object->setLayer(5);
  object->transform()->setLocalScale({3, 3, 3});
  object->setActive(false);
  nodes->Close(object);
  // A second Close must not store the object twice; the two Spawn calls below would otherwise
  // return the same one.
  nodes->Close(object);
  EXPECT_TRUE(object->active());
  EXPECT_EQ(object->layer(), 0);
  EXPECT_EQ(object->transform()->position(), GameDefine::InvalidatePosition);
  EXPECT_EQ(object->transform()->localScale(), engine::Vec3::one);
  EXPECT_EQ(nodes->Spawn(), object);
  EXPECT_NE(nodes->Spawn(), object);

  // An object with a child or an added component is no longer bare, so Close destroys it instead
  // of storing it. Both are gone after the step.
  engine::createObject("child", object);
  nodes->Close(object);
  auto painted = nodes->Spawn();
  painted->add<engine::MeshRenderer>();
  nodes->Close(painted);
  engine.step();
  EXPECT_EQ(object, none);
  EXPECT_EQ(painted, none);
}

// The pool hands out the same object again, so comparing addresses can't tell its lives apart.
// After the close, the remembered reference is empty and the wrapped delegate does nothing, which
// leaves calls at 1.
TEST_F(PoolTest, WhoRemembersAnElementHasNoneOfItsNextLife) {
  auto pool = New<Pool>(20);
  Ref<Tile> tile = Spwan(*pool, 1)[0];
  LifeOf<Tile> remembered = tile;
  int calls = 0;
  Delegate<void()> told = InThisLife(tile.get(), [&calls] { ++calls; });
  told();
  EXPECT_TRUE(remembered == tile);
  pool->Close(tile);
  EXPECT_EQ(Spwan(*pool, 1)[0], tile);
  told();
  EXPECT_FALSE(remembered);
  EXPECT_EQ(calls, 1);
}

// The script replaces the method that fills the stock with an empty one. Spawn must then return
// none and not take from an empty stock.
TEST_F(PoolTest, AStockThatTheRulesLeaveEmptyHandsOutNothing) {
  LuaState lua;
  lua.Run("Client.Replace(Client.NodeObjectManager, 'ResizePool', function() end)", "test");
  EXPECT_EQ(NodeObjectManager::Instance()->Spawn(), none);
}

TEST_F(PoolTest, ABareObjectThatDiedInTheStockIsReplaced) {
  Ref<NodeObjectManager> nodes = NodeObjectManager::Instance();
  nodes->Preload(30);
  auto object = nodes->Spawn();
  nodes->Close(object);
  // Destroys the object at once while the stock still refers to it. The next Spawn meets the dead
  // entry, logs the error and returns a living object.
  engine::destroyNow(object);
  engine.expectError("NodeObjectManage.Spawn find some nodeobject is null, will renew");
  EXPECT_NE(nodes->Spawn(), none);
}

}  // namespace
}  // namespace client
