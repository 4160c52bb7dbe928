// What goes with armies: dust, marks over fights, lines, far models.
#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/effects/arm_effect_base.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/assets/builtin.h"
#include "engine/graphics/renderer.h"
#include "tests/battle/army_test.h"

namespace client {
namespace {

using Type = ArmEffectType;

// Armies 1 and 2 stand 20 units apart along z and away from the origin, so a test can tell an
// effect at army 1 from one that was never placed, and a line between the two is 20 long.
class ArmyEffectsTest : public ArmyTest {
 protected:
  ArmyEffectsTest() {
    WriteModel("dust", R"({"class": "MeshRenderer", "sharedMaterials": ["roles/skin"]})");
    WriteModel("line", R"({"class": "LineRenderer"})");
    // The two clips last 1 and 0.5 seconds. At ten frames a second they make up most of the 12 and
    // 7 frames in which a goal closes in the table below.
    WriteModel("goal", R"({"class": "ClipPlayer", "clips": [
      {"name": "a_ui_armSelMove_end", "clip": "fx/second"}, {"name": "a_ui_armSelMove_fade", "clip": "fx/half"}]})");
    Write("resources/fx/second.asset", R"({"class": "AnimationClip", "length": 1})");
    Write("resources/fx/half.asset", R"({"class": "AnimationClip", "length": 0.5})");
    for (char name = '1'; name <= '9'; ++name) {
      WriteModel(std::string(1, name), R"({"class": "MeshRenderer"})");
    }
    // Lets the engine list the folders' files anew.
    for (const auto& files : engine::Builtin::folders()) files->unload(false);
    ready(1, {10, 0, 0});
    ready(2, {10, 0, 20});
  }
  // The component is JSON text that goes into the list as it stands, so it has to be well formed
  // by itself.
  void WriteModel(const std::string& name, const std::string& component) {
    Write("resources/fx/" + name + ".asset",
          R"({"class": "Template", "name": ")" + name + R"(", "components": [)" + component + "]}");
  }

  // All copies that were ever made of a model.
  std::vector<Ref<engine::SceneObject>> made() const {
    // Pending destructions are carried out first, else an object that is about to go could still
    // be counted.
    engine::finishDestroying();
    return effects->ArmRoot()->children();
  }
  // A pooled model remains a child of the root when its effect ends and is only switched off, so
  // just the active ones count.
  int shown() const {
    int count = 0;
    for (const auto& model : made()) count += model->active();
    return count;
  }
  // Frames of a tenth of a second until nothing shows.
  int framesUntilGone() {
    int count = 0;
    // The limit ends the loop for effects that stay. A result of 100 therefore means that
    // something still shows and isn't a duration.
    for (; shown() > 0 && count < 100; ++count) frames(1);
    return count;
  }

  Ref<ArmEffectManager> effects = ArmEffectManager::Instance();
  Ref<BigWorldManager> world = BigWorldManager::Instance();
};

// The first value differs in sense by kind: 0.95 ends a common effect after about 11 frames but
// leaves an enemy mark standing, and for MoveEffect 1.0 lengthens the closing from 7 frames to 12.
TEST_F(ArmyEffectsTest, EachKindEndsInItsOwnTime) {
  struct Case {
    Type type;
    std::string path;
    Args values;
    int lasts, closes, closesAtOnce;  // in frames; 100 means that the effect stays
  } cases[] = {
      {Type::Common, "fx/1", {}, 100, 2, 2},
      {Type::Common, "fx/2", {0.95f, 90.0f}, 11, 2, 2},
      {Type::MoveEffect, "fx/3", {}, 100, 7, 2},
      {Type::MoveEffect, "fx/4", {1.0f}, 100, 12, 2},
      {Type::EnmyEffect, "fx/5", {0.95f}, 100, 2, 2},
      {Type::LineEffect, "fx/line", {int64_t{2}, 0.95f, Vec3(), Vec3()}, 11, 2, 2},
      {Type::ArmLodObj, "fx/6", {}, 100, 2, 2},
      {Type::ArmPreObj, "fx/goal", {}, 100, 12, 7},
      {Type::ArmPreObj, "fx/7", {}, 100, 2, 2},  // this effect's model has no clips
      {Type::NotFollowPos, "fx/8", {0.95f}, 11, 2, 2},
      {Type::NotFollowPos, "fx/9", {}, 100, 2, 2},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.path);
    size_t before = made().size();
    auto show = [&] {
      effects->ShowArmEffect(1, one.type, one.path, 1, one.values);
      arrive();
      EXPECT_EQ(shown(), 1);
    };
    show();
    EXPECT_NEAR(framesUntilGone(), one.lasts, 1);
    if (one.lasts == 100) {
      // Effects with a time of their own have ended by now, so only those that stay are told to
      // close.
      effects->Reveive(1, one.path, false);
      EXPECT_NEAR(framesUntilGone(), one.closes, 1);
    }
    show();  // the pooled effect shows again, with the same model
    // Six frames are fewer than the 11 of the shortest lives in the table, so each effect still
    // shows when it is closed at once.
    frames(6);
    effects->Reveive(1, one.path, true);
    EXPECT_NEAR(framesUntilGone(), one.closesAtOnce, 1);
    // Two showings have added a single model, so the second one reused it.
    EXPECT_EQ(made().size(), before + 1);
  }
}

TEST_F(ArmyEffectsTest, AnEffectIsTurnedAnewForEachUse) {
  // After 90 the same model is asked for 0, so a turn that was skipped for zero would leave the
  // old 90 degrees behind.
  for (float degrees : {90.0f, 0.0f, 45.0f}) {
    world->ShowCommonEffect(1, "fx/1", 1, 0.5f, degrees);
    arrive();
    ASSERT_EQ(made().size(), 1);
    EXPECT_NEAR(made()[0]->transform()->eulerAngles().y, degrees, 0.01f);
    framesUntilGone();
  }
}

TEST_F(ArmyEffectsTest, AGoalIsSmallWhileItsArmyHasNoMen) {
  look(7);
  frames(2);
  world->ShowArmPreEffect(1, "fx/goal");
  arrive();
  EXPECT_EQ(made()[0]->transform()->localScale(), Vec3::one * 0.5f);
  // No new request follows: the effect that already shows has to grow from half to full size by
  // itself.
  look(4);
  frames(3);
  EXPECT_EQ(made()[0]->transform()->localScale(), Vec3::one);
}

TEST_F(ArmyEffectsTest, WhatGoesBeforeItsModelComesNeverShows) {
  char model = '0';
  for (Type type : {Type::Common, Type::MoveEffect, Type::ArmPreObj, Type::NotFollowPos}) {
    for (int framesUntilLoaded : {0, 2}) {  // the model comes while the effect ends, or afterwards
      // Four kinds with two delays use up the models 1 to 8, one for each round, so no round finds
      // a model that an earlier one has loaded.
      std::string path = std::string("fx/") + ++model;
      engine.finishAll = false;
      effects->ShowArmEffect(1, type, path, 1, {});
      effects->Reveive(1, path, false);
      frames(framesUntilLoaded);
      engine.finishAll = true;
      for (int i = 0; i < 20; ++i) {
        frames(1);
        EXPECT_EQ(shown(), 0) << path;
      }
      // The ended request must leave nothing behind that hides the model from the next army that
      // asks for the same path.
      effects->ShowArmEffect(2, type, path, 1, {});
      arrive();
      EXPECT_EQ(shown(), 1) << path;
      effects->ReveiveImmediately(2, path);
      frames(2);
    }
  }
}

TEST_F(ArmyEffectsTest, AnEffectThatIsWantedAgainAsItEndsHasAWholeLife) {
  for (bool isClosed : {false, true}) {
    // This first showing loads the model, so the requests in the loop below show at once, without
    // arrive().
    world->ShowCommonEffect(1, "fx/1", 1, 0.95f, 0);
    arrive();
    framesUntilGone();
    for (int frame = 0; frame < 40; ++frame) {
      // A life of 0.95 seconds is about ten frames, so each request comes just as the effect ends.
      // The frame number also serves as the angle, 0, 10, 20 and 30, which tells a new request
      // from the one before.
      if (frame % 10 == 0) {
        if (isClosed) ArmEffectManager::Instance()->Reveive(1, "fx/1", false);
        world->ShowCommonEffect(1, "fx/1", 1, 0.95f, frame);
        EXPECT_NEAR(made()[0]->transform()->eulerAngles().y, frame, 0.01f);
      }
      frames(1);
      EXPECT_EQ(shown(), 1) << frame;
    }
    framesUntilGone();
  }
}

TEST_F(ArmyEffectsTest, AnEffectThatIsWantedAgainStays) {
  effects->ShowArmEffect(1, Type::MoveEffect, "fx/dust", 1, {});
  frames(8);
  // The second call finds the effect already ended and must not disturb the request that follows.
  for (int i = 0; i < 2; ++i) effects->ReveiveImmediately(1, "fx/dust");
  effects->ShowArmEffect(1, Type::MoveEffect, "fx/dust", 1, {});
  frames(5);
  EXPECT_EQ(shown(), 1);

  auto alpha = [&] {
    auto renderer = made()[0]->get<engine::Renderer>();
    return renderer->material()->get<engine::Color>("_TintColor").a;
  };
  EXPECT_FLOAT_EQ(alpha(), 0.5f);
  effects->Reveive(1, "fx/dust", false);
  frames(3);
  EXPECT_LT(alpha(), 0.5f);
  // The dust is wanted again three frames into a fade of about seven. Twenty frames are more than
  // the rest of it, so a fade that went on would show in the alpha.
  effects->ShowArmEffect(1, Type::MoveEffect, "fx/dust", 1, {});
  frames(20);
  EXPECT_FLOAT_EQ(alpha(), 0.5f);
}

TEST_F(ArmyEffectsTest, DustThatRisesAgainIsSeenAlthoughItsModelCameInBetween) {
  engine.finishAll = false;
  effects->ShowArmEffect(1, Type::MoveEffect, "fx/dust", 1, {});
  effects->Reveive(1, "fx/dust", false);
  engine.finishAll = true;
  // Two frames are fewer than the dust needs to close, so the next request meets an effect that is
  // still closing.
  frames(2);
  effects->ShowArmEffect(1, Type::MoveEffect, "fx/dust", 1, {});
  frames(8);
  EXPECT_EQ(shown(), 1);
}

TEST_F(ArmyEffectsTest, OnlyWhatDoesNotFollowOutlivesItsArmy) {
  world->ShowCommonEffect(1, "fx/dust", 1, -1, 0);
  world->SetNotMoveEffect(1, "fx/line", 1, {3, 4});
  arrive();
  EXPECT_EQ(shown(), 2);
  armies->DeleteArmAtOnce(1);
  // Two frames are far less than the ground effect's life of one second, so what has vanished by
  // now went with the army.
  frames(2);
  EXPECT_EQ(shown(), 1);
  EXPECT_EQ(made()[1]->transform()->position(), Vec3(3, 0, 4));
  EXPECT_LT(framesUntilGone(), 12);
  world->ShowCommonEffect(1, "fx/dust", 1, -1, 0);  // army 0 is nobody's
  frames(1);
  EXPECT_EQ(shown(), 0);
}

TEST_F(ArmyEffectsTest, WhatStaysOnTheGroundGoesWhereItIsWantedNext) {
  // The places hold x and z, so {3, 4} becomes (3, 0, 4). An empty place stands for the army's
  // own, here (10, 0, 0).
  for (auto [asked, place] :
       {std::pair(Vec2{3, 4}, Vec3{3, 0, 4}), {{5, 6}, {5, 0, 6}}, {{}, {10, 0, 0}}}) {
    world->SetNotMoveEffect(1, "fx/1", 1, asked);
    arrive();
    ASSERT_EQ(shown(), 1);
    EXPECT_EQ(made()[0]->transform()->position(), place);
  }
}

TEST_F(ArmyEffectsTest, AModelMayServeAnotherKindNext) {
  auto where = [this] {
    arrive();
    std::vector<Vec3> places;
    for (const auto& model : made()) {
      if (model->active()) places.push_back(model->transform()->position());
    }
    return places;
  };
  // The second round makes the change the other way too, from the effect that follows back to the
  // one on the ground. A single place in the list means that the former kind no longer shows.
  for (int round = 0; round < 2; ++round) {
    world->SetNotMoveEffect(1, "fx/1", 100, {3, 4});
    EXPECT_EQ(where(), (std::vector<Vec3>{{3, 0, 4}}));
    world->ShowCommonEffect(1, "fx/1", 1, -1, 45);
    EXPECT_EQ(where(), (std::vector<Vec3>{{10, 0, 0}}));
  }
}

// What armies leave on the ground stays, wherever the player looks meanwhile. Only what befalls an
// army in the fog isn't seen.
TEST_F(ArmyEffectsTest, WhatIsLeftOnTheGroundIsSeenWhenThePlayerComes) {
  // A hidden effect stays active and only changes its layer, so shown() can't tell.
  auto isSeen = [this] { return made().at(0)->layer() != GameDefine::INT_INVISIBLE_LAYER(); };
  Run("isInView = false");
  for (int uid : {1, 2}) armies->GetArmy(uid)->LookAgain();
  frames(2);
  world->SetNotMoveEffect(1, "fx/1", 100, {3, 4});
  arrive();
  EXPECT_TRUE(isSeen());
  // The effect is taken away here so that the next request begins under fog.
  ArmEffectManager::Instance()->Reveive(1, "fx/1", true);
  frames(3);
  Run("isFoggy = true");
  world->SetNotMoveEffect(1, "fx/1", 100, {3, 4});
  arrive();
  EXPECT_FALSE(isSeen());
  Run("isFoggy = false");
  frames(1);
  EXPECT_TRUE(isSeen());
}

TEST_F(ArmyEffectsTest, ALineReachesIntoTheScreenFromAnArmyBesideIt) {
  world->ShowArmLineEffect(1, "fx/line", 1, 2, 100, {}, {});
  arrive();
  for (auto [change, isSeen] : {std::pair("isInView = false", true),
                                {"isFoggy = true", false},
                                {"isFoggy = false", true}}) {
    Run(change);
    armies->GetArmy(1)->LookAgain();
    frames(2);
    EXPECT_EQ(made().at(0)->layer() != GameDefine::INT_INVISIBLE_LAYER(), isSeen) << change;
  }
  Run("isInView = true");  // the army looks a moment later whether it is seen
  frames(1);
  EXPECT_NE(made().at(0)->layer(), GameDefine::INT_INVISIBLE_LAYER());
}

TEST_F(ArmyEffectsTest, MarksAndLinesPointToTheirTarget) {
  auto model = [&](int i) { return made().at(i)->transform(); };
  world->SpwanFight(1, true, 2, true);
  world->ShowEnmyEffect(1, "fx/dust", 1, 3);
  world->ShowArmLineEffect(1, "fx/line", 1, 2, 5, {0, 1, 0}, {0, 2, 0});
  arrive();
  EXPECT_EQ(model(0)->forward(), Vec3(0, 0, -1));
  auto line = model(1)->object()->get<engine::LineRenderer>();
  EXPECT_EQ(model(1)->position(), Vec3(10, 0, 0));
  // The points are relative to army 1, and the inner two lie at a fifth and four fifths of the
  // way. From height 1 to 2 over a length of 20 this gives 1.2 at 4 and 1.8 at 16.
  EXPECT_EQ(line->points, (std::vector<Vec3>{{0, 1, 0}, {0, 1.2f, 4}, {0, 1.8f, 16}, {0, 2, 20}}));
  ready(3, {30, 0, 0});
  world->ShowArmLineEffect(1, "fx/line", 1, 3, 5, {0, 1, 0}, {0, 2, 0});
  frames(1);
  EXPECT_EQ(line->points[3], Vec3(20, 2, 0));
  world->ShowArmLineEffect(1, "fx/line", 1, 2, 5, {0, 1, 0}, {0, 2, 0});
  frames(1);

  armies->DeleteArmAtOnce(2);  // the army's effects stay as they are
  frames(1);
  EXPECT_EQ(model(0)->forward(), Vec3(0, 0, -1));
  EXPECT_EQ(line->points[3], Vec3(0, 2, 20));
  // The end stays at x = 10 in the world. With the army at 15 it is 10 - 15 = -5 from the line's
  // start.
  world->SetArmyPos(1, {15, 0}, {0, 1}, 1);  // the line still ends where the target was
  frames(1);
  EXPECT_EQ(line->points[3], Vec3(-5, 2, 20));
  // The request below names a target but lacks the further values that a line needs, so an error
  // is expected.
  engine.expectError("--->");
  effects->ShowArmEffect(1, Type::LineEffect, "fx/short", 1, {int64_t{2}});
}

}  // namespace
}  // namespace client
