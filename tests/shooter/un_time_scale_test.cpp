// Tests of characters that keep their speed while the world around them slows down.
#include "client/shooter/characters/un_time_scale.h"

#include "engine/frame/time.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/animation.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

// A helper of the scout, with a flag that moves by a clip, and flows by its shader.
class UnTimeScaleTest : public LevelTest {
 protected:
  void SetUp() override {
    Begin();
    Know("RoleBaseEnemy", 3020,
         "{ chaType = 8, camp = 1, modelPath = 'models/prefabs/shoot_hero', attributeId = 200, "
         "corpseTime = 2 }");
    helper = Enemy({0, 0, 9}, 3020);
    frames(5);
    auto flag = engine::createObject("flag", helper->transform->object());
    place = flag->transform();
    auto clip = New<engine::AnimationClip>();
    engine::Curve curve;
    curve.keys = {{0, 0, 1, 1}, {1000, 1000, 1, 1}};
    clip->length = 1000;
    clip->tracks = {{"", "position.x", curve}};
    auto player = flag->add<engine::ClipPlayer>();
    player->add("wave", clip);
    player->play("wave");
    player->clip = clip;  // the clip of the player's next life
    cloth->set("_AniSpeed", 1.0f);
    renderer = flag->add<engine::MeshRenderer>();
    renderer->setSharedMaterial(cloth);
    flag->add<AnimUnTimeScale>();
    flag->add<ShaderUnTimeScale>();
  }
  static Ref<engine::Shader> FlowingShader() {
    auto shader = New<engine::Shader>();
    shader->properties = {"_AniSpeed"};
    return shader;
  }
  // How far the flag moves in a second of real time.
  float Moves() {
    frame();
    float before = place->localPosition().x;
    frame();
    return (place->localPosition().x - before) / 0.05f;
  }
  float Flows() const { return renderer->sharedMaterial()->get<float>("_AniSpeed"); }

  Ref<ChaState> helper;
  Ref<engine::Transform> place;
  Ref<engine::MeshRenderer> renderer;
  Ref<engine::Material> cloth = New<engine::Material>(FlowingShader());
};

TEST_F(UnTimeScaleTest, BulletTimeAndPausesChangeNothing) {
  struct Time {
    float scale, moves, flows;
  };
  for (Time now : {Time{1, 1, 1}, {0.2f, 1, 5}, {0, 0, 5}, {0.2f, 1, 5}, {0, 0, 5}, {1, 1, 1}}) {
    engine::Time::setScale(now.scale);
    EXPECT_NEAR(Moves(), now.moves, 0.01f) << now.scale;
    EXPECT_FLOAT_EQ(Flows(), now.flows) << now.scale;
  }
  EXPECT_EQ(cloth->get<float>("_AniSpeed"), 1) << "which other flags wear, too";
}

TEST_F(UnTimeScaleTest, TheNextLifeRunsAtItsOwnTime) {
  for (float next : {1.0f, 0.2f, 0.2f, 1.0f}) {
    helper->Kill(true, false);
    for (int i = 0; i < 1000 && !helper->isFadeToing; ++i) frame();
    ASSERT_TRUE(helper->isFadeToing);
    frames(5);
    engine::Time::setScale(next);
    for (int i = 0; i < 1000 && helper->IsInUse; ++i) frame();
    ASSERT_EQ(Enemy({0, 0, 9}, 3020), helper);
    EXPECT_NEAR(Moves(), 1, 0.01f) << next;
    EXPECT_FLOAT_EQ(Flows(), 1 / next);
  }
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
