#include <gtest/gtest.h>

#include <map>

#include "client/core/collections/dictionary_ext.h"
#include "client/core/collections/fast_list.h"
#include "client/core/collections/indexed_set.h"
#include "client/core/collections/listeners.h"
#include "client/core/collections/ordered_map.h"
#include "tests/engine_fixture.h"

namespace client::com::VORN::FastGeneric {
namespace {

class FastListTest : public testing::Test {
 protected:
  // The slots in order: a name for each element, "." for an empty one.
  std::string Slots() {
    std::string text;
    for (int i = 0; i < list->ArrayCount(); ++i) {
      Ref<IndexObj> element = list->Item(i);
      EXPECT_EQ(element ? element->index() : i, i);
      text += !element ? '.' : element == a ? 'a' : element == b ? 'b' : element == c ? 'c' : 'd';
    }
    return text;
  }
  void Add(std::initializer_list<Ref<IndexObj>> elements) {
    for (const Ref<IndexObj>& element : elements) list->Add(element);
  }

  Ref<FastList<IndexObj>> list = New<FastList<IndexObj>>(2);
  Ref<IndexObj> a = New<IndexObj>(), b = New<IndexObj>(), c = New<IndexObj>(), d = New<IndexObj>();
};

TEST_F(FastListTest, FillsTheOldestEmptySlotUnlessForcedToTheEnd) {
  Add({a, b, c, a});
  EXPECT_EQ(list->Count(), 3);
  list->Remove(b);
  list->Remove(a);
  EXPECT_FALSE(list->Contains(b));
  list->Add(d);
  EXPECT_EQ(Slots(), ".dc");
  list->Add(a, true);
  EXPECT_EQ(Slots(), ".dca");
  EXPECT_EQ(list->Item(-1), none);
  EXPECT_EQ(list->Item(4), none);
}

TEST_F(FastListTest, TightMovesElementsTogetherAndKeepsTheSlots) {
  Add({a, b, c, d});
  list->Remove(c);
  list->Remove(a);
  list->Tight();
  EXPECT_EQ(Slots(), "bd..");
  Add({a, c});
  EXPECT_EQ(Slots(), "bdac");

  list->Remove(c);
  list->Remove(a);
  list->Tight();  // no item moves, so slot 3 is still the oldest
  list->Add(a);
  EXPECT_EQ(Slots(), "bd.a");
}

TEST_F(FastListTest, RefusesToRemoveWhatItDoesNotHold) {
  auto other = New<FastList<IndexObj>>(0);
  other->Add(a);
  list->Add(b);
  EXPECT_THROW(list->Remove(a), std::out_of_range);
  EXPECT_THROW(list->Remove(c), std::out_of_range);
  EXPECT_EQ(Slots(), "b");
  EXPECT_EQ(a->index(), 0);
}

TEST_F(FastListTest, ClearLeavesTheElementsTheirNumbers) {
  list->Add(a);
  list->Clear();
  list->Add(a);
  EXPECT_EQ(Slots(), "");
  EXPECT_TRUE(list->Contains(a));
  a->index(-1);
  list->Add(a);
  EXPECT_EQ(Slots(), "a");
}

TEST_F(FastListTest, ElementsComeAndGoWhileTheyAreCalled) {
  CheckedEngine engine;
  Add({a, b, c});
  std::string called;
  engine.expectError("IndexObj: std::runtime_error: a fails");
  list->ForEach([&](IndexObj& one) {
    called += std::to_string(one.index());
    if (&one != a.get()) return;
    list->Remove(b);
    list->Add(d, true);
    throw std::runtime_error("a fails");
  });
  EXPECT_EQ(called, "023");
  list->ForEach([&](IndexObj&) { list = none; });  // the list's owner goes during the walk
}

class Listener : public Object {
 public:
  std::function<void()> act = [] {};
};

TEST(Listeners, MayComeAndGoWhileTheyAreTold) {
  CheckedEngine engine;
  Listeners<Listener> listeners;
  std::string told;
  std::vector<Ref<Listener>> all;
  for (char name : {'a', 'b', 'c', 'd', 'e'}) {
    all.push_back(New<Listener>());
    all.back()->act = [&told, name] { told += name; };
    if (name != 'e') listeners.Add(all.back());
  }
  auto tell = [&] {
    told.clear();
    listeners.Tell([](Listener& one) { one.act(); });
    return told;
  };
  listeners.Add(all[3]);
  EXPECT_EQ(tell(), "abcdd");
  listeners.Remove(all[3]);
  all[0]->act = [&] {
    told += 'a';
    listeners.Remove(all[0]);
    listeners.Remove(all[1]);
    all[2] = none;  // this listener dies without having left the list
    listeners.Add(all[4]);
    throw std::runtime_error("a fails");
  };
  engine.expectError("a fails");
  EXPECT_EQ(tell(), "ad");
  EXPECT_EQ(tell(), "de");
  all[3]->act = [&] { listeners.Clear(); };
  EXPECT_EQ(tell(), "");
  EXPECT_EQ(tell(), "");
}

TEST(IndexedSet, RemovesByMovingTheLastIntoTheGap) {
  auto set = New<IndexedSet<std::string>>();
  for (const char* item : {"a", "b", "c"}) set->Add(item);
  EXPECT_FALSE(set->AddUnique("b"));
  EXPECT_THROW(set->Add("b"), std::invalid_argument);
  EXPECT_TRUE(set->Remove("a"));
  EXPECT_FALSE(set->Remove("a"));
  EXPECT_EQ(set->IndexOf("c"), 0);
  EXPECT_EQ(set->IndexOf("b"), 1);

  set->SetItem(1, "x");
  EXPECT_FALSE(set->Contains("b"));
  EXPECT_EQ(set->IndexOf("x"), 1);
  EXPECT_THROW(set->SetItem(0, "x"), std::invalid_argument);
  set->RemoveAt(1);
  EXPECT_EQ(set->Count(), 1);
  EXPECT_THROW(set->RemoveAt(1), std::out_of_range);
  EXPECT_THROW(set->Insert(0, "y"), std::logic_error);
}

TEST(DictionaryExt, AddsOnlyMissingKeys) {
  OrderedMap<int, std::string> target{{2, "old"}};
  DictionaryExt::AddRange(target, std::map<int, std::string>{{1, "new"}, {2, "new"}});
  std::string text;
  for (const auto& [key, value] : target) text += std::to_string(key) + value + " ";
  EXPECT_EQ(text, "2old 1new ");
}

}  // namespace
}  // namespace client::com::VORN::FastGeneric
