/*
 * Tests the order and lifetime of listeners on the client's message bus. A listener adds its
 * letter to one shared string when it hears the message, so the text that Post returns shows who
 * was called and in which order. A listener can also run a function while it hears, which lets a
 * test change the list or throw in the middle of a post.
 */
#include "client/core/event_manager.h"

#include <gtest/gtest.h>

#include "tests/engine_fixture.h"

namespace client {
namespace {

constexpr EEventType anEvent = EEventType::OnAppPaused;

class Listener : public Object {
 public:
  Listener(std::string& heard, char name) : heard(heard), name(name) {}

  void Hear(const Ref<IMessage>&) {
    // The letter is written before the function runs, so a listener that throws still shows in the
    // text.
    heard += name;
    if (then) then();
  }
  MessageListener Ear() { return {this, &Listener::Hear}; }

  std::function<void()> then;
  std::string& heard;
  char name;
};

class EventManagerTest : public EngineTest {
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
  Ref<Listener> d = New<Listener>(heard, 'd');
};

TEST_F(EventManagerTest, CallsEachListenerOnceInOrder) {
  // The second a adds nothing: it keeps its first place and is called once.
  for (const Ref<Listener>& one : {a, b, a, c}) bus->AddListener(anEvent, one->Ear());
  EXPECT_EQ(Post(), "abc");
  bus->RemoveListener(anEvent, b->Ear());
  bus->RemoveListener(anEvent, b->Ear());
  bus->RemoveListener(EEventType::OnAppQuit, a->Ear());
  EXPECT_EQ(Post(), "ac");
  // The bus does not keep a listener alive, so dropping the last reference to a is enough to
  // silence it.
  a = none;
  EXPECT_EQ(Post(), "c");
  bus->ClearListeners();
  EXPECT_EQ(Post(), "");
}

TEST_F(EventManagerTest, ListenersMayComeAndGoDuringAPost) {
  auto remove = [&](const Ref<Listener>& one) { bus->RemoveListener(anEvent, one->Ear()); };
  auto add = [&](const Ref<Listener>& one) { bus->AddListener(anEvent, one->Ear()); };
  struct {
    std::function<void()> asBHears;
    // The text of the post during which b acts, then that of the next one. Removing c before its
    // turn gives "ab" at once, and d, added during the post, is still reached by it.
    std::string now, later;
  } cases[] = {
      {[&] { remove(b); }, "abc", "ac"},
      {[&] { remove(a); }, "abc", "bc"},
      {[&] { remove(c); }, "ab", "ab"},
      {[&] { add(d); }, "abcd", "abcd"},
      {[&] { remove(b), add(b); }, "abc", "abc"},
      {[&] { remove(a), remove(c), add(c); }, "abc", "bc"},
      {[&] { bus->ClearListeners(); }, "ab", ""},
  };
  for (auto& [asBHears, now, later] : cases) {
    bus->ClearListeners();
    for (const Ref<Listener>& one : {a, b, c}) add(one);
    b->then = asBHears;
    EXPECT_EQ(Post(), now);
    b->then = nullptr;
    EXPECT_EQ(Post(), later);
  }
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
  // The owners of 2000 entries die in the loop; a count below 10 shows that adding alone clears
  // such entries out, without a post.
  EXPECT_LT(held.use_count(), 10);
  EXPECT_EQ(Post(), "ab");
}

TEST_F(EventManagerTest, AFailingListenerCostsOnlyItself) {
  for (const Ref<Listener>& one : {a, b}) bus->AddListener(anEvent, one->Ear());
  a->then = [] { throw std::runtime_error("no"); };
  engine.expectError("listener of OnAppPaused");
  EXPECT_EQ(Post(), "ab");
}

}  // namespace
}  // namespace client
