#include "client/core/event_manager.h"

#include <gtest/gtest.h>

namespace client {
namespace {

constexpr EEventType anEvent = EEventType::OnAppPaused;

class Listener : public Object {
 public:
  Listener(std::string& heard, char name) : heard(heard), name(name) {}

  void Hear(const Ref<IMessage>&) {
    heard += name;
    if (then) then();
  }
  MessageListener Ear() { return {this, &Listener::Hear}; }

  std::function<void()> then;
  std::string& heard;
  char name;
};

class EventManagerTest : public testing::Test {
 protected:
  ~EventManagerTest() override { Singletons::ForgetAll(); }

  std::string Post() {
    heard.clear();
    bus->PostMessage(anEvent);
    return heard;
  }

  std::string heard;
  Ref<EventManager> bus = EventManager::Instance();
  Ref<Listener> a = New<Listener>(heard, 'a');
  Ref<Listener> b = New<Listener>(heard, 'b');
  Ref<Listener> c = New<Listener>(heard, 'c');
};

TEST_F(EventManagerTest, CallsEachListenerOnceInOrder) {
  for (const Ref<Listener>& one : {a, b, a, c}) bus->AddListener(anEvent, one->Ear());
  EXPECT_EQ(Post(), "abc");
  bus->RemoveListener(anEvent, b->Ear());
  bus->RemoveListener(anEvent, b->Ear());
  bus->RemoveListener(EEventType::OnAppQuit, a->Ear());
  EXPECT_EQ(Post(), "ac");
  a = none;
  EXPECT_EQ(Post(), "c");
  bus->ClearListeners();
  EXPECT_EQ(Post(), "");
}

TEST_F(EventManagerTest, ListenersMayComeAndGoDuringAPost) {
  for (const Ref<Listener>& one : {a, b}) bus->AddListener(anEvent, one->Ear());
  a->then = [&] { bus->RemoveListener(anEvent, a->Ear()); };
  EXPECT_EQ(Post(), "a");
  b->then = [&] { bus->AddListener(anEvent, c->Ear()); };
  EXPECT_EQ(Post(), "bc");
  b->then = [&] { bus->ClearListeners(); };
  EXPECT_EQ(Post(), "b");
}

TEST_F(EventManagerTest, WhoeverStillHasToComeIsCalledThoughOthersGo) {
  auto d = New<Listener>(heard, 'd');
  for (const Ref<Listener>& one : {a, b, c, d}) bus->AddListener(anEvent, one->Ear());
  a->then = [&] { bus->RemoveListener(anEvent, b->Ear()); };
  EXPECT_EQ(Post(), "acd");
  a->then = [&] {
    for (const Ref<Listener>& one : {a, c}) bus->RemoveListener(anEvent, one->Ear());
    bus->AddListener(anEvent, b->Ear());
  };
  EXPECT_EQ(Post(), "ab");  // the place of the one that removed itself costs the next its turn
  EXPECT_EQ(Post(), "db");
}

TEST_F(EventManagerTest, ForgetsListenersWithTheirOwners) {
  auto held = std::make_shared<int>();
  bus->AddListener(anEvent, a->Ear());
  for (int i = 0; i < 1000; ++i) {
    auto owner = New<Listener>(heard, 'x');
    bus->AddListener(anEvent, owner->Ear());
    bus->AddListener(anEvent, {owner, [held](const Ref<IMessage>&) {}});
  }
  bus->AddListener(anEvent, b->Ear());
  EXPECT_LT(held.use_count(), 10);
  EXPECT_EQ(Post(), "ab");
}

TEST_F(EventManagerTest, FailureEndsThePostAndReachesThePoster) {
  for (const Ref<Listener>& one : {a, b}) bus->AddListener(anEvent, one->Ear());
  a->then = [] { throw std::runtime_error("no"); };
  EXPECT_THROW(Post(), std::runtime_error);
  EXPECT_EQ(heard, "a");
}

}  // namespace
}  // namespace client
