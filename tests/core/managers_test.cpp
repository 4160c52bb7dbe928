/*
 * Checks how long managers and singletons live: when Instance returns the same object, when it
 * makes a new one, and what remains after an end. Managers and plain singletons are held in a
 * shared registry that outlasts a test, so tests that leave instances behind call
 * Singletons::ForgetAll. Scene singletons live as components on scene objects and need a
 * TestEngine first.
 */
#include <gtest/gtest.h>

#include "client/core/manager_bodies.h"
#include "client/core/scene_singleton_bodies.h"
#include "engine/testing.h"

namespace client {
namespace {

class Bank : public ModuleManager<Bank> {
 public:
  void Destroy() override {
    closed = true;
    ModuleManager<Bank>::Destroy();
  }
  bool closed = false;
};
class Fortress : public ModuleManager<Fortress> {
 public:
  void Destroy() override { throw std::runtime_error("under siege"); }
};
class Well : public ManagerBase<Well> {
 public:
  int EndAndCount() {
    Dispose();
    return buckets;  // noticed by the sanitizer when this object is gone
  }
  int buckets = 7;
};
class Ledger : public Singleton<Ledger> {};

TEST(Managers, AreMadeAnewAfterTheirEnd) {
  // The reference keeps the ended object alive, so closed can still be read and the next instance
  // can't get the same address.
  Ref<Bank> first = Bank::Instance();
  EXPECT_EQ(first, Bank::Instance());
  EXPECT_EQ(first->index(), -1);
  first->End();
  EXPECT_TRUE(first->closed);
  EXPECT_EQ(Bank::InstanceIfAlive(), none);

  Ref<Bank> second = Bank::Instance();
  EXPECT_NE(first, second);
  second->Dispose();
  EXPECT_TRUE(second->closed);
  // This makes a third bank, which gives ForgetAll a living manager to forget beside the ledger.
  EXPECT_NE(Bank::Instance(), second);

  Ref<Ledger> ledger = Ledger::Instance();
  EXPECT_EQ(ledger, Ledger::Instance());
  Singletons::ForgetAll();
  EXPECT_EQ(Bank::InstanceIfAlive(), none);
  EXPECT_NE(ledger, Ledger::Instance());
  Singletons::ForgetAll();
}

// Destroy throws, and End passes the exception on. The instance must still be forgotten, or the
// next call would get the manager that failed halfway.
TEST(Managers, AreForgottenAlsoWhenTheirEndFails) {
  Ref<Fortress> first = Fortress::Instance();
  EXPECT_THROW(first->End(), std::runtime_error);
  EXPECT_EQ(Fortress::InstanceIfAlive(), none);
  EXPECT_NE(Fortress::Instance(), first);
  Singletons::ForgetAll();
}

TEST(Managers, StayUntilTheFrameIsOverWhenTheyEndInsideTheirOwnCall) {
  engine::TestEngine engine;
  // Only a weak reference stays, so the test itself doesn't prolong the object's life. The
  // instance is forgotten at once, but the object lasts until engine.step(), which lets
  // EndAndCount read its member after Dispose.
  Weak<Well> well = Ref<Well>(Well::Instance());
  EXPECT_EQ(Well::Instance()->EndAndCount(), 7);
  EXPECT_EQ(Well::InstanceIfAlive(), none);
  EXPECT_NE(well, none);
  engine.step();
  EXPECT_EQ(well, none);
}

class Fountain : public SceneSingleton<Fountain> {
 public:
  void Init() override { ++inits; }
  void Dispose() override { disposed = true; }
  int inits = 0;
  bool disposed = false;
};
class Lantern : public SceneSingleton<Lantern> {};

class SceneSingletonTest : public testing::Test {
 protected:
  engine::TestEngine engine;
};

TEST_F(SceneSingletonTest, BuildsItselfBelowOneCommonRoot) {
  Ref<Fountain> fountain = Fountain::Instance();
  EXPECT_EQ(fountain, Fountain::Instance());
  EXPECT_EQ(fountain->inits, 1);
  EXPECT_EQ(engine::findObject("Boot/Fountain"), fountain->object());
  Lantern::Instance()->Startup();
  // Fountain and Lantern share the root Boot, so it has two children and not two roots of one
  // child each.
  EXPECT_EQ(engine::findObject("Boot")->children().size(), 2u);

  fountain->DestroySelf();
  // The component has already ended here, so its flag is read through evenIfGone.
  EXPECT_TRUE(fountain.evenIfGone()->disposed);
  EXPECT_NE(Fountain::Instance(), fountain);
}

// Both components were initialized, but the one added first is the instance. Since one was found,
// no Boot object is made.
TEST_F(SceneSingletonTest, TakesTheFirstThatStandsInTheScene) {
  Ref<Fountain> placed = engine::createObject("Square")->add<Fountain>();
  Ref<Fountain> second = engine::createObject("Garden")->add<Fountain>();
  EXPECT_EQ(Fountain::Instance(), placed);
  EXPECT_EQ(second->inits, 1);
  EXPECT_EQ(engine::findObject("Boot"), none);
}

}  // namespace
}  // namespace client
