/*
 * Checks how a HeldAsset brings a loaded asset to its owner and how many references it leaves
 * behind in the asset system. A pooled Tower owns the holder and notes each delivery in heard,
 * while Owners writes the loaders' reference counts as a text such as a1b2. A test starts a load,
 * steps frames where the delivery is deferred, and compares these two texts.
 */
#include "client/assets/held_asset.h"

#include "client/assets/asset_reference.h"
#include "client/assets/awaited_assets.h"
#include "client/assets/res_manager.h"
#include "engine/assets/template.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

class Tower : public Object {
 public:
  bool OnText(const Ref<engine::TextAsset>& text) {
    heard += text ? text->name() : "none";
    // The exchange empties then before the call. An action that loads again comes back into this
    // method, and would otherwise run itself once more.
    if (auto act = std::exchange(then, nullptr)) act();
    return static_cast<bool>(text);
  }
  HeldAsset held;
  std::string heard;
  std::function<void()> then;  // what the owner does while it is told of its asset
};

class HeldAssetTest : public ClientTest {
 protected:
  HeldAssetTest() {
    StartResourceMode();
    for (const char* name : {"a", "b"}) Write(std::string("resources/") + name + ".txt", "x");
    Write("resources/look.asset", R"({"class": "PipelineAsset"})");
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) engine.step(0.1);
  }
  // How many owners each asset has.
  static std::string Owners() {
    std::string text;
    for (const auto& loader : Vorn::Res::AssetSystem::GetAllLoaders()) {
      // A loader can still be listed after its last reference is gone, so a count of zero is no
      // owner.
      if (loader->RefCount == 0) continue;
      text += loader->diskAssetInfo->ManifestPath + std::to_string(loader->RefCount);
    }
    return text;
  }

  Ref<Tower> tower = New<Tower>();
};

TEST_F(HeldAssetTest, TheOwnerHearsOnceWhatCameAndGivesItBackWithItself) {
  engine.expectError("The asset look is a PipelineAsset, not a TextAsset");
  engine.expectError("Failed to load asset object : lost : lost");
  for (auto [path, heard] : {std::pair("lost", "none"), {"look", "none"}, {"a", "a"}}) {
    tower->heard.clear();
    tower->held.Load(path, tower.get(), &Tower::OnText);
    Frames(6);
    EXPECT_EQ(tower->heard, heard) << path;
    EXPECT_EQ(static_cast<bool>(tower->held), tower->heard == "a") << path;
  }
  EXPECT_EQ(Owners(), "a1");
  EXPECT_TRUE(tower->held.LoadNow<engine::TextAsset>("b"));
  EXPECT_EQ(Owners(), "b1");
  EXPECT_FALSE(tower->held.LoadNow<engine::TextAsset>("look"));
  EXPECT_EQ(Owners(), "");
  tower->held.LoadNow<engine::TextAsset>("b");
  tower = none;
  EXPECT_EQ(Owners(), "");
}

TEST_F(HeldAssetTest, ThePooledOwnersNextLifeHearsNothingOfTheLast) {
  // The owner goes back to its pool in any frame up to the delivery.
  for (int frames = 0; frames < 4; ++frames) {
    tower->heard.clear();
    tower->held.Load("a", tower.get(), &Tower::OnText);
    Frames(frames);
    // With few frames the release comes before the delivery, with more after it. Both are right,
    // but a must never be heard once the holder was released.
    bool hasCome = !tower->heard.empty();
    tower->held.Release();
    tower->held.Load("b", tower.get(), &Tower::OnText);
    Frames(6);
    EXPECT_EQ(tower->heard, hasCome ? "ab" : "b") << frames;
    EXPECT_EQ(Owners(), "b1") << frames;
    tower->held.Release();
    Frames(60);
  }
}

// What is loaded already comes inside the call.
TEST_F(HeldAssetTest, TheOwnerMayDoAnythingWhileItIsTold) {
  // These two hold a and b for the whole test, so both stay in memory and each contributes one to
  // the counts below.
  HeldAsset keepsLoaded, andThis;
  keepsLoaded.LoadNow<engine::TextAsset>("a");
  andThis.LoadNow<engine::TextAsset>("b");
  auto load = [&](const char* path) { tower->held.LoadUnpaced(path, tower.get(), &Tower::OnText); };
  tower->then = [&] { load("b"); };
  load("a");
  EXPECT_EQ(tower->heard, "ab");
  // The reference to a was given up during its own delivery: a1 is keepsLoaded, b2 is andThis and
  // the tower.
  EXPECT_EQ(Owners(), "a1b2");

  tower->then = [&] { tower->held.Release(); };
  load("a");
  EXPECT_FALSE(tower->held);
  EXPECT_EQ(Owners(), "a1b1");

  HeldAsset heir;
  // The reference moves along with the holder, so a2 below counts keepsLoaded and heir.
  tower->then = [&] { heir = std::move(tower->held); };
  load("a");
  EXPECT_TRUE(heir);
  EXPECT_EQ(Owners(), "a2b1");

  engine.expectError("fails");
  tower->then = [] { throw std::runtime_error("fails"); };
  load("b");
  EXPECT_EQ(Owners(), "a2b2");

  tower->then = [&] { tower = none; };
  // The tower drops the last reference to itself inside its own callback. Its b from the step
  // before and the one just loaded must both go, which leaves b1.
  load("b");
  EXPECT_EQ(Owners(), "a2b1");
}

TEST_F(HeldAssetTest, WhatIsInMemoryComesAtOnceTenTimesAFrame) {
  std::array<HeldAsset, 12> shown;
  int come = 0;
  auto show = [&](HeldAsset& held) {
    LoadNowOrInTurn(held, "a", tower.get(), [&](const Ref<engine::Entity>&) { return ++come > 0; });
  };
  show(shown[0]);
  EXPECT_EQ(come, 0);
  Frames(6);
  EXPECT_EQ(come, 1);
  // The first load made a resident, so ten of these twelve come inside the call, 1 + 10 = 11, and
  // the other two in the next frame, 13.
  for (HeldAsset& held : shown) show(held);
  EXPECT_EQ(come, 11);
  Frames(1);
  EXPECT_EQ(come, 13);
  EXPECT_EQ(Owners(), "a12");
}

}  // namespace
}  // namespace client
