/*
 * Checks how long objects live, and how references and callbacks behave once an object is gone. A
 * Thing reports its end through a counter that belongs to the test, and can be marked gone while
 * references to it remain. The later tests bind callbacks to a Thing or to a lambda, and change a
 * list of them while it runs.
 */
#include "engine/base/object.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/callback.h"

using namespace engine;

namespace {

struct Greeter {
  virtual ~Greeter() = default;
  virtual int Greet() = 0;
};

struct Thing : Object, Greeter {
  explicit Thing(int* ended = nullptr) : ended(ended), self(this) {}
  ~Thing() override {
    if (ended) ++*ended;
  }
  void Made() override { made = true; }
  int Greet() override { return 7; }
  void Count(int by) { total += by; }
  void Destroy() { markGone(); }

  int* ended;
  Weak<Thing> self;
  bool made = false;
  int total = 0;
};

}  // namespace

TEST(Object, LivesAsLongAsItsLastRef) {
  int ended = 0;
  Weak<Thing> watcher;
  {
    Ref<Thing> thing = New<Thing>(&ended);
    EXPECT_TRUE(thing->made);
    EXPECT_TRUE(thing->self == thing);
    watcher = thing;
    Ref<Greeter> greeter = thing;  // an interface outside Object keeps it too
    thing = none;
    EXPECT_EQ(greeter->Greet(), 7);
    EXPECT_TRUE(watcher);
  }
  EXPECT_EQ(ended, 1);
  EXPECT_TRUE(watcher == none);
  EXPECT_THROW(watcher->Greet(), NoObject);
}

TEST(Object, ReadsAsNoneOnceDestroyed) {
  Ref<Thing> thing = New<Thing>();
  Ref<Thing> other = New<Thing>();
  Weak<Thing> watcher = thing;
  thing->Destroy();
  other->Destroy();
  EXPECT_FALSE(thing);
  EXPECT_FALSE(watcher);
  EXPECT_EQ(thing, none);
  // Two different objects compare as equal here, because both are gone and so both read as none.
  EXPECT_EQ(thing, other);
  EXPECT_THROW(thing->Greet(), NoObject);
  EXPECT_EQ(refCast<Greeter>(thing), none);
}

TEST(Object, IsFreedOnTheMainThreadWhenAWorkerLetsGoLast) {
  int ended = 0;
  Ref<Thing> thing = New<Thing>(&ended);
  // The reference is moved, so the worker holds the last one, and the lambda is mutable so that it
  // can clear it. The join ends the worker before the counter is read.
  std::thread([last = std::move(thing)]() mutable { last = none; }).join();
  EXPECT_EQ(ended, 0);
  sweepWorkerLeftovers();
  EXPECT_EQ(ended, 1);
}

TEST(Callback, KnowsItsOwnerAndItsEquals) {
  Ref<Thing> thing = New<Thing>();
  Callback<void(int)> first(thing, &Thing::Count);
  Callback<void(int)> again(thing, &Thing::Count);
  Callback<void(int)> lambda([](int) {});
  Callback<void(int)> copy = lambda;
  EXPECT_TRUE(first == again);
  EXPECT_TRUE(lambda == copy);
  EXPECT_FALSE(first == lambda);
  // Equality follows copies, not code: another lambda with the same body is another callback.
  EXPECT_FALSE(lambda == Callback<void(int)>([](int) {}));
  first(3);
  EXPECT_EQ(thing->total, 3);

  Callback<int()> answer(thing.get(), [] { return 5; });
  EXPECT_EQ(answer(), 5);
  // Neither callback keeps its owner alive. Once it is gone, a call does nothing, and one with a
  // result gives 0 instead of 5.
  thing = none;
  EXPECT_FALSE(first);
  first(3);
  EXPECT_EQ(answer(), 0);
}

TEST(CallbackList, ToleratesChangesWhileItRuns) {
  CallbackList<void()> list;
  std::string log;
  Callback<void()> late([&] { log += "late "; });
  Callback<void()> removed([&] { log += "removed "; });
  list.add([&] {
    log += "first ";
    list.remove(removed);
    list.add(late);
  });
  list.add(removed);
  list();
  EXPECT_EQ(log, "first ");
  // The first run has already added this one. Taking it out before adding it again makes sure that
  // it is heard once in the second run, whose own add comes too late for that round.
  list.remove(late);
  list.add(late);
  list();
  EXPECT_EQ(log, "first first late ");
}
