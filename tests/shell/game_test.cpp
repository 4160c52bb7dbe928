/*
 * Checks how Game starts, runs and ends its modules. Each module adds its letter to one shared
 * text, with + for a start and - for an end, so a single comparison shows which modules ran and in
 * what order. Tick() clears that text first; tests that look at starts and ends clear it
 * themselves.
 */
#include "client/shell/game.h"

#include <gmock/gmock.h>

#include <functional>

#include "client/core/manager_bodies.h"
#include "engine/base/log.h"

namespace client {
namespace {

std::string ran;  // the names of the modules called, in order

// The letter is a template argument, so each class has its own mark; Self makes each a singleton
// of its own.
template <class Self, char name>
class Module : public ModuleManager<Self> {
 public:
  void Start() override { ran += "+", ran += name; }
  void Destroy() override {
    ran += "-", ran += name;
    // Runs after the mark is written, so an end that throws still shows up in `ran`.
    if (atEnd) atEnd();
  }
  void Tick(float) override {
    ran += name;
    if (then) then();
  }
  void Update() override { ran += name; }

  std::function<void()> then, atEnd;
};
class A : public Module<A, 'a'> {};
class B : public Module<B, 'b'> {};
class C : public Module<C, 'c'> {};
class D : public Module<D, 'd'> {};
class DerivedA : public A {};

class GameTest : public testing::Test {
 protected:
  GameTest() {
    engine::Log::setSink([this](const engine::Log::Line& line) { lines.push_back(line.text); });
    Register<A>();
    Register<B>();
    Register<C>();
  }
  ~GameTest() override {
    // The singletons go while the sink is still set, so their last lines have a place to go. The
    // sink holds `this` and must be removed before `lines` is destroyed.
    Singletons::ForgetAll();
    engine::Log::setSink({});
  }

  template <class M>
  void Register() {
    game->RegisterModuleAndRun(M::Instance());
  }
  std::string Tick() {
    ran.clear();
    game->Tick(0.1f);
    return ran;
  }

  std::vector<std::string> lines;
  Ref<Game> game = Game::Instance();
};

TEST_F(GameTest, RunsModulesInTheOrderOfTheirSlots) {
  EXPECT_EQ(Tick(), "abc");
  ran.clear();
  game->UnRegisterModule(B::Instance());
  // The second call finds nothing and must not end b again.
  game->UnRegisterModule(B::Instance());
  Register<D>();
  // A module that is registered already is started again but keeps its one slot.
  Register<A>();
  EXPECT_EQ(ran, "-b+d+a");
  EXPECT_EQ(Tick(), "acd");
}

TEST_F(GameTest, InsertsAheadOfAnotherWhichMovesToTheEnd) {
  ran.clear();
  // Only d is started; b keeps running and merely moves to the end.
  game->RegisterModuleInsert(D::Instance(), B::Instance());
  EXPECT_EQ(ran, "+d");
  EXPECT_EQ(Tick(), "adcb");
  game->UnRegisterModule(C::Instance());
  // The module named second goes last again, but c doesn't take the place that d had: d ran
  // second, while c now runs third.
  game->RegisterModuleInsert(C::Instance(), D::Instance());
  EXPECT_EQ(Tick(), "abcd");
}

TEST_F(GameTest, TheWorldOpensAsOftenAsThePlayerLikes) {
  game->UnRegisterModule(A::Instance());
  for (int i = 0; i < 33000; ++i) {  // more often than there are slots for modules
    game->RegisterModuleInsert(D::Instance(), C::Instance());
    game->UnRegisterModule(D::Instance());
  }
  game->RegisterModuleInsert(D::Instance(), C::Instance());
  EXPECT_EQ(Tick(), "bdc");
}

TEST_F(GameTest, LogsAFailingModuleAndGoesOn) {
  // The braces test that the message is not taken for a format. The module keeps its slot, so it
  // fails once in each Tick and still gets its Update.
  A::Instance()->then = [] { throw std::runtime_error("out of {0}"); };
  EXPECT_EQ(Tick(), "abc");
  EXPECT_EQ(Tick(), "abc");
  auto named = testing::EndsWith("A: std::runtime_error: out of {0}");
  EXPECT_THAT(lines, testing::ElementsAre(named, named));
  ran.clear();
  game->Update();
  EXPECT_EQ(ran, "abc");
}

TEST_F(GameTest, ModulesMayComeAndGoDuringAPass) {
  // d joins at the end during the pass and is reached in that same pass. In the second pass it is
  // started again but runs only once.
  C::Instance()->then = [&] { Register<D>(); };
  EXPECT_EQ(Tick(), "abc+dd");
  A::Instance()->then = [&] { game->UnRegisterModule(A::Instance()); };
  EXPECT_EQ(Tick(), "a-ac+dd");  // b moved into the slot that was running
}

TEST_F(GameTest, KnowsModulesByTheirExactClass) {
  EXPECT_TRUE(game->IsRegisterModule(ClassRef::Of<A>()));
  EXPECT_FALSE(game->IsRegisterModule(ClassRef::Of<D>()));
  game->UnRegisterModule(A::Instance());
  // The derived module takes A's place, yet a question for A is answered with no.
  game->RegisterModuleAndRun(New<DerivedA>());
  EXPECT_FALSE(game->IsRegisterModule(ClassRef::Of<A>()));
}

TEST_F(GameTest, ForgetsAModuleAlsoWhenItsEndFails) {
  B::Instance()->atEnd = [] { throw std::runtime_error("no end"); };
  game->UnRegisterModule(B::Instance());
  EXPECT_THAT(lines, testing::ElementsAre(testing::HasSubstr("no end")));
  EXPECT_EQ(Tick(), "ac");
}

TEST_F(GameTest, DestroyEndsAllFromTheLast) {
  Ref<A> old = A::Instance();
  // b's end throws, but a must still get its own.
  B::Instance()->atEnd = [] { throw std::runtime_error("no end"); };
  ran.clear();
  game->Destroy();
  EXPECT_EQ(ran, "-c-b-a");
  EXPECT_THAT(lines, testing::ElementsAre(testing::HasSubstr("no end")));
  EXPECT_TRUE(game->bInPIE());
  // `old` keeps the first A alive, so a new one can't have the same address by chance.
  EXPECT_NE(A::Instance(), old);
}

}  // namespace
}  // namespace client
