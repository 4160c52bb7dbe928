// What stands at a castle beside its city: a model in its place, effects, and skills.
#include "client/city/layout/city_building_builder.h"
#include "tests/castles/castle_fixture.h"

namespace client {
namespace {

using engine::Color;

// Checks what appears at one castle, which is spawned anew for each test. Models load over some
// frames after they are asked for, so much here turns on what becomes of a request before its
// model arrives. Show asks for a model in place of the city, IsSeen tells whether a model can be
// seen, and Value reads the shader values set on it. The tests ask, let frames pass and look.
class CastleModelsTest : public CastleTest {
 protected:
  const std::string keep = "models/prefabs/keep", mill = "models/prefabs/mill",
                    fire = "models/prefabs/fire";

  void Show(const std::string& path, const std::string& color = "FFFFFF", bool visible = true) {
    castle->SetReplaceModelVisible(path, color, visible, 1, 90);
  }
  bool IsSeen(const std::string& model) const {
    // A model may exist and yet be hidden, either because it or something above it is inactive, or
    // because it lies on another layer than 0.
    Ref<engine::Transform> found = Shown(castle, model);
    return found && found->object()->activeInHierarchy() && found->object()->layer() == 0;
  }
  Color Value(const char* name) const {
    engine::ShaderValues values;
    Shown(castle, "keep")->object()->get<engine::Renderer>()->getBlock(values);
    return values.get<Color>(name);
  }

  Ref<LCastle> castle = Spawn(1, {500, 0, 500});
};

TEST_F(CastleModelsTest, AModelStandsForTheCity) {
  Show("");
  Show(keep, "FF0000");
  EXPECT_FALSE(Shown(castle, "keep"));
  frames(5);
  // The weak reference tells whether the same model stays. A new color or angle on the same path
  // changes it in place; another path has destroyed it once the next model is there.
  Weak<engine::Transform> first = Shown(castle, "keep");
  EXPECT_TRUE(IsSeen("keep"));
  EXPECT_EQ(first->localEulerAngles(), Vec3(0, 90, 0));
  EXPECT_EQ(Value("_BaseColor"), Color(1, 0, 0, 1));
  Show(keep, "00FF00");
  EXPECT_EQ(Shown(castle, "keep"), first);
  EXPECT_EQ(Value("_BaseColor"), Color(0, 1, 0, 1));
  castle->SetReplaceModelVisible(keep, "00FF00", true, 1, 30);
  EXPECT_NEAR(first->localEulerAngles().y, 30, 0.01f);
  Show(keep, "", false);
  EXPECT_FALSE(IsSeen("keep"));
  Show(keep);
  EXPECT_TRUE(IsSeen("keep"));
  Show(mill);
  frames(5);
  EXPECT_FALSE(first);
  EXPECT_TRUE(IsSeen("mill"));
}

TEST_F(CastleModelsTest, TheCityHidesEachTimeThatAModelShows) {
  Ref<engine::Transform> city = castle->rootTrans->child(0);
  // The second visit finds the model already loaded, so the city must hide on this shorter way
  // too. Hiding the model doesn't bring the city back; SetCityBuildingVisible does.
  for (int visit = 0; visit < 2; ++visit) {
    Show(keep);
    frames(5);
    EXPECT_FALSE(city->object()->active()) << visit;
    Show(keep, "FFFFFF", false);
    EXPECT_FALSE(city->object()->active()) << visit;
    castle->SetCityBuildingVisible(true);
    EXPECT_TRUE(city->object()->active()) << visit;
  }
}

TEST_F(CastleModelsTest, TheFormerModelStaysAsItIsUntilTheNextHasCome) {
  Show(keep);
  castle->PlayCastleEffect(fire, 1);
  frames(5);
  Vec3 size = Shown(castle, "keep")->localScale();
  castle->SetReplaceModelVisible(mill, "FF0000", true, 3, 0);
  ASSERT_TRUE(IsSeen("keep"));
  EXPECT_EQ(Shown(castle, "keep")->localScale(), size);
  EXPECT_TRUE(IsSeen("fire"));
  // The castle grows with the rising camera.
  castle->SetReplaceModelScale(2 * castle->ReplaceModelScale() / 3);
  // The wish for mill has already set the scale to 3, so two thirds of it are 2, which is twice
  // the size that keep came with.
  EXPECT_EQ(Shown(castle, "keep")->localScale(), size * 2);
  // Works the scale out again, back to the 3 that was asked for; mill must arrive with that and
  // not with 2.
  castle->ScaleReplaceCastleByUid();
  frames(5);
  EXPECT_EQ(Shown(castle, "mill")->localScale(), size * 3);
}

TEST_F(CastleModelsTest, OnlyTheLatestModelArrives) {
  Show(keep);
  Show(mill);
  Show(keep);
  frames(5);
  EXPECT_TRUE(IsSeen("keep"));
  EXPECT_FALSE(Shown(castle, "mill"));
  // Mill is hidden while it still loads, so its arrival must not show it; a later wish to show it
  // must still work.
  Show(mill);
  Show(mill, "FFFFFF", false);
  frames(5);
  EXPECT_FALSE(IsSeen("mill"));
  Show(mill);
  frames(5);
  EXPECT_TRUE(IsSeen("mill"));
}

TEST_F(CastleModelsTest, ItsRimGlowsInTurns) {
  Show(keep);
  frames(5);
  castle->SetReplaceModelFilterEffect(true, Color(1, 0, 0, 1));
  for (float green : {0.5f, 0.0f, 0.5f, 1.0f}) {
    // 25 steps of 0.02 make half a second. Green goes from white's 1 to red's 0 and back in 2
    // seconds, so the halves read 0.5, 0, 0.5 and 1.
    engine.steps(25, 0.02);
    EXPECT_NEAR(engine::toLinear(Value("_FresnelColor")).g, green, 0.05f);
  }
  engine.steps(50, 0.02);
  castle->SetReplaceModelFilterEffect(false, Color(1, 0, 0, 1));
  engine.step(0.5);
  EXPECT_EQ(Value("_FresnelColor"), Color::white);
}

TEST_F(CastleModelsTest, AnEffectPlaysOnceUntilItIsStopped) {
  castle->PlayCastleEffect(fire, 2, {1, 0, 0}, engine::Quat::identity);
  castle->PlayCastleEffect(fire, 3);  // an effect is asked for before the model has come
  frames(5);
  EXPECT_EQ(Shown(castle, "fire")->localScale(), Vec3::one * 3);
  castle->StopCastleEffect(fire);
  EXPECT_FALSE(IsSeen("fire"));
  castle->PlayCastleEffect(fire, 2);
  EXPECT_TRUE(IsSeen("fire"));
  EXPECT_EQ(Shown(castle, "fire")->localScale(), Vec3::one * 2);
}

TEST_F(CastleModelsTest, AnEffectThatEndsBeforeItsModelComesNeverShows) {
  castle->PlayCastleEffect(mill, 1);
  castle->StopCastleEffect(mill);
  castle->TransferCastle(fire);
  castle->TransferEndCastle(fire);
  frames(5);
  EXPECT_FALSE(Shown(castle, "mill") || Shown(castle, "fire"));
  // Having been stopped before must not bar the same effects from a new start.
  castle->PlayCastleEffect(mill, 1);
  castle->TransferCastle(fire);
  frames(5);
  EXPECT_TRUE(IsSeen("mill") && IsSeen("fire"));
}

TEST_F(CastleModelsTest, WhatACastleWearsBurnsOnItsModelToo) {
  castle->PlayCastleEffect(fire, 1);
  Show(keep);
  frames(5);
  EXPECT_TRUE(IsSeen("fire"));
  Show(keep, "FFFFFF", false);
  EXPECT_FALSE(IsSeen("fire"));
}

TEST_F(CastleModelsTest, AHiddenCastleShowsWhenItLeavesForAnotherPlace) {
  castle->SetCastleVisible(false);
  frames(2);
  EXPECT_FALSE(castle->rootTrans->object()->active());
  castle->TransferCastle(fire);
  frames(5);
  EXPECT_TRUE(IsSeen("fire"));
  castle->TransferEndCastle(fire);
  EXPECT_FALSE(IsSeen("fire"));
  EXPECT_TRUE(castle->isShowing());
}

TEST_F(CastleModelsTest, AHiddenCastlePerformsItsTransferOnceItIsSeen) {
  Run(R"(
    performed = 0
    Client.Replace(Client.BaseSkillActionMgr, "PlayModelSkill", function(self)
      if self:object():activeInHierarchy() then performed = performed + 1 end
    end)
  )");
  castle->TransferCastle(fire);
  frames(5);
  // The component comes after the first transfer, so counting begins with the next one. From the
  // second round on the castle is hidden before the transfer begins, and must be active again when
  // the skill plays, or the replacement doesn't count it.
  Shown(castle, "fire")->object()->add<ParticleSkillActionMgr>();
  for (int count = 1; count <= 3; ++count) {
    castle->TransferEndCastle(fire);
    castle->SetCastleVisible(count == 1);
    frames(2);
    castle->TransferCastle(fire);
    frames(5);
    EXPECT_EQ(Global<int>("performed"), count);
  }
}

TEST_F(CastleModelsTest, ShowingAndHidingWaitsForAFrameAndTheLastWishCounts) {
  std::vector<Ref<LCastle>> all;
  for (int64_t uid = 2; uid <= 5; ++uid) all.push_back(Spawn(uid, {500, 0, 500}));
  frames(5);
  auto shown = [&] {
    return std::ranges::count_if(
        all, [](const Ref<LCastle>& one) { return one->rootTrans->object()->active(); });
  };
  EXPECT_EQ(shown(), 4);
  for (const auto& one : all) one->SetCastleVisible(false);
  EXPECT_EQ(shown(), 4);
  // Hidden and shown again within one frame, this castle stays active; the other three don't.
  all[0]->SetCastleVisible(true);
  frames();
  EXPECT_EQ(shown(), 1);
}

}  // namespace
}  // namespace client
