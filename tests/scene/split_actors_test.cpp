/*
 * Checks a container that keeps a logic actor and its view together under one integer uid and
 * finds the pair again from the scene object that the view targets. Spawn takes both from their
 * pools, links and enables them and adds them under the uid; the tests then renumber or delete
 * things and look them up.
 */
#include "client/scene/pools/split_actors.h"

#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

class SplitActorsTest : public ClientTest {
 protected:
  Ref<RActor> Spawn(int uid, const std::string& kind) {
    Ref<LActor> logic;
    Ref<RActor> view;
    things.logicPool->Spwan(logic);
    // A true result means that the view still needs an object to stand for it.
    if (things.renderPool->Spwan(kind, view)) {
      view->Target(engine::createObject(kind)->transform());
    }
    view->LogicActor(logic);
    logic->Enable();
    view->Enable();
    things.Add(uid, logic, view, kind);
    return view;
  }
  SplitActors<int, LActor, RActor, std::string> things{"unused"};
};

TEST_F(SplitActorsTest, AThingMovesToAnotherUidWithItsView) {
  Ref<RActor> tower = Spawn(1, "tower"), tree = Spawn(2, "tree");
  Ref<LActor> logic = things.Find(1);
  things.ChangeUid(1, 1);
  things.ChangeUid(7, 2);
  // The tower goes from 1 to 2, and the tree's object gets the container's name for unused things.
  things.ChangeUid(1, 2);  // the tree that has this uid already has to go
  EXPECT_FALSE(things.Find(1));
  EXPECT_EQ(things.Find(2), logic);
  EXPECT_EQ(things.FindView(2), tower);
  EXPECT_EQ(things.Hit(tower->Target()->object())->logic, logic);
  EXPECT_FALSE(things.Hit(tree->Target()->object()));
  EXPECT_FALSE(things.Hit(none));
  EXPECT_EQ(tree->Target()->object()->name(), "unused");
}

TEST_F(SplitActorsTest, WhatIsDeletedWaitsForTheNextOfItsKind) {
  Ref<RActor> tower = Spawn(1, "tower");
  things.Delete(1);
  things.Delete(1);
  Ref<RActor> tree = Spawn(2, "tree");
  EXPECT_NE(tree, tower);
  EXPECT_EQ(things.Hit(tree->Target()->object())->render,
            tree);  // a finger also finds the first actor made after a deletion
  EXPECT_EQ(Spawn(3, "tower"), tower);
}

}  // namespace
}  // namespace client
