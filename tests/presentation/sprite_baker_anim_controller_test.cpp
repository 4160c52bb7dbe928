/*
 * Checks a player that leaves the animation to the shader: playing a clip comes down to a few
 * values on the model's renderers, which the tests read back. Init begins a role's use of the
 * model and Disable ends it; several tests run the pair again to see that nothing of the former
 * role remains. Fading and shadows are checked in the same way, through materials, active objects
 * and values.
 */
#include "client/presentation/baked/sprite_baker_anim_controller.h"

#include "engine/frame/time.h"
#include "tests/presentation/baked_test.h"

namespace client {
namespace {

using engine::Vec4;
using testing::ElementsAre;

class SpriteBakerAnimControllerTest : public BakedTest {
 protected:
  static std::vector<float> vectorOf(const Model& model, const char* name) {
    auto value = model.value<Vec4>(name);
    return {value.x, value.y, value.z, value.w};
  }
  static bool fades(const Model& model) {
    return model.renderer->sharedMaterial()->queue() == 3000;
  }
};

TEST_F(SpriteBakerAnimControllerTest, AClipIsAFewValuesForTheShader) {
  Model model = make();
  model.player->Init();
  engine.step(2);
  EXPECT_TRUE(model.player->Play(AnimType::Attack, 15, 3, AnimLayer::Layer0));
  for (const auto& renderer : {model.renderer, model.blob}) {
    // The 15 sets the clip's beginning half a second back, so it is already under way when it
    // starts. The speed of 3 arrives as 6, twice as much, just as Attack's 1 arrives as 2 in the
    // test of split models.
    EXPECT_EQ(valueOf(renderer, "_BeginTime"), engine::Time::now() - 0.5f);
    EXPECT_EQ(valueOf<int>(renderer, "_StartFrame"), 100);
    EXPECT_EQ(valueOf<int>(renderer, "_FrameCount"), 45);
    EXPECT_EQ(valueOf(renderer, "_Speed"), 6);
  }
  // SetSpeed writes its value as it is, without that factor of 2.
  model.player->SetSpeed(4, AnimLayer::Layer1);
  EXPECT_EQ(model.value("_Speed"), 4);
  EXPECT_EQ(model.player->GetPlayTime(AnimType::Attack), 3);
  EXPECT_EQ(model.player->GetPlayTime(AnimType::Walk), 0);
  EXPECT_EQ(model.player->GetSpeed(AnimType::Walk), 1);
}

TEST_F(SpriteBakerAnimControllerTest, WhatPlaysAlreadyIsNotPlayedAgain) {
  Model model = make();
  SpriteBakerAnimController& player = *model.player;
  player.Init();
  EXPECT_TRUE(player.Play(AnimType::Idle, 0, 1, AnimLayer::Layer0));
  engine.step(1);
  EXPECT_FALSE(player.Play(AnimType::Idle, 0, 1, AnimLayer::Layer0));
  // A refused Play must leave the values alone: a restart would have set the time to 1.
  EXPECT_EQ(model.value("_BeginTime"), 0);
  EXPECT_TRUE(player.Play(AnimType::Run, 0, 1, AnimLayer::Layer1));
  EXPECT_FALSE(player.Play(AnimType::Run, 0, 1, AnimLayer::Layer1));
  EXPECT_TRUE(player.Play(AnimType::Run, 0, 1, AnimLayer::Layer2));
  // A missing clip is refused without a line in the log.
  EXPECT_FALSE(player.Play(AnimType::FollowAttack, 0, 1, AnimLayer::Layer0));

  engine.expectError("role 动作没有None重新导出");
  auto above = engine::createObject("role");
  model.root->transform()->setParent(above->transform());
  EXPECT_FALSE(player.Play(AnimType::None, 0, 1, AnimLayer::Layer0));
  EXPECT_FALSE(player.Play(AnimType::None, 0, 1, AnimLayer::Layer0));
}

TEST_F(SpriteBakerAnimControllerTest, TheTwoPartsOfASplitModelPlayApart) {
  material->setKeyword("_UPDOWN_ANIM_ON", true);
  Model model = make();
  model.player->Init();
  model.player->Play(AnimType::Run, 0, 1, AnimLayer::Layer0);
  engine.step(1);
  model.player->Play(AnimType::Attack, 0, 1, AnimLayer::Layer2);
  // Each vector holds both parts side by side: the starts 60 and 100, then the frame counts 40 and
  // 45; in the next one the begin times 0 and 1, then the speeds 1 and 2.
  EXPECT_THAT(vectorOf(model, "_UpdownBeginParam1"), ElementsAre(60, 100, 40, 45));
  EXPECT_THAT(vectorOf(model, "_UpdownBeginParam2"), ElementsAre(0, 1, 1, 2));
  model.player->Rotate(engine::angleAxis(90, engine::Vec3::up));
  engine::Vec3 turned = transformPoint(model.value<engine::Mat4>("_JointMatrix"), {0, 0, 1});
  EXPECT_NEAR(turned.x, 1, 1e-5);
  model.player->SetSpeed(5, AnimLayer::Layer1);
  EXPECT_THAT(vectorOf(model, "_Speed"), ElementsAre(0, 5, 2, 0));

  // Idle already plays on one part when the role ends. The next role must get it on both parts all
  // the same, so what was playing has to be forgotten in between, and the turn as well.
  model.player->Play(AnimType::Idle, 0, 1, AnimLayer::Layer1);
  model.player->Disable();  // the next role rests, and looks ahead
  model.player->Init();
  model.player->CrossPlay(AnimType::Idle, 0, 0);
  EXPECT_THAT(vectorOf(model, "_UpdownBeginParam1"), ElementsAre(0, 0, 60, 60));
  EXPECT_EQ(model.value<engine::Mat4>("_JointMatrix"), engine::Mat4::identity);
}

TEST_F(SpriteBakerAnimControllerTest, AllModelsOfAMaterialFadeWithOneCopyOfIt) {
  Model first = make(), second = make();
  for (const Model& model : {first, second}) {
    model.player->Init();
    model.player->RepareAlpha();
    model.player->SetAlpha(0.5f);
  }
  // A weak reference, so the test itself doesn't keep the copy alive and can see it go at the end.
  Weak<engine::Material> copy = first.renderer->sharedMaterial();
  EXPECT_EQ(copy, second.renderer->sharedMaterial());
  Model other = make();
  // Another material object with an equal name must lead to another copy: copies go by the object
  // and not by its name.
  other.renderer->setSharedMaterial(New<engine::Material>(material));
  // A material of the same name from another folder.
  other.renderer->sharedMaterial()->setName(material->name());
  other.player->Init();
  other.player->RepareAlpha();
  EXPECT_TRUE(fades(other));
  EXPECT_NE(copy, other.renderer->sharedMaterial());
  EXPECT_TRUE(fades(first));
  EXPECT_EQ(copy->get<int>("_SrcBlend"), 5);
  EXPECT_EQ(first.value("_AlphaScale"), 0.5f);
  first.player->Play(AnimType::Run, 0, 1, AnimLayer::Layer0);
  EXPECT_EQ(first.value("_AlphaScale"), 0.5f);
  first.player->ResetAlpha();
  EXPECT_EQ(first.renderer->sharedMaterial(), material);

  // The first model gave up the copy with ResetAlpha, so its end must not take the copy from the
  // second one. Both variables are cleared further down because the renderers they hold could keep
  // the material alive.
  engine::destroyNow(first.root);
  engine.step();
  EXPECT_TRUE(fades(second));
  engine::destroyNow(second.root);
  first = second = {};
  engine.step();
  EXPECT_FALSE(copy);
}

TEST_F(SpriteBakerAnimControllerTest, SelectionAndBulletTimeOutlastClipsButNotTheRole) {
  Model model = make();
  SpriteBakerAnimController& player = *model.player;
  player.Init();
  player.Play(AnimType::Idle, 0, 1, AnimLayer::Layer0);
  EXPECT_EQ(model.value("_GlobalDarknessEnabled"), 1);
  player.SetSelectEffect(true);
  player.SetBulletTimeEffect(true);
  player.Play(AnimType::Run, 0, 1, AnimLayer::Layer0);
  EXPECT_EQ(model.value<int>("_Fresnel"), 1);
  EXPECT_EQ(model.value("_FresnelPower"), 4);
  EXPECT_EQ(model.value<engine::Color>("_FresnelColor").r, 2);
  EXPECT_EQ(model.value("_GlobalDarknessEnabled"), 0);
  player.Disable();
  player.Init();
  EXPECT_EQ(model.value<int>("_Fresnel"), 0);
  EXPECT_EQ(model.value<engine::Color>("_FresnelColor").r, 1);
  EXPECT_EQ(model.value("_GlobalDarknessEnabled"), 1);
}

TEST_F(SpriteBakerAnimControllerTest, QualityLockAndRoleChooseTheShadow) {
  Model model = make();
  model.player->renderquque = 5;
  model.player->Init();
  // Names whatever is shown, so both shadows at once give "shapeblob" and neither gives an empty
  // string; both mistakes fail the comparisons.
  auto shown = [&] {
    std::string both = model.shadow->object()->active() ? "shape" : "";
    return both + (model.blob->object()->active() ? "blob" : "");
  };
  EXPECT_EQ(shown(), "blob");
  quality->SetAnimBakeShadowAvailable(true);
  EXPECT_EQ(shown(), "shape");
  EXPECT_EQ(material->queue(), 2105);
  EXPECT_EQ(shadowMaterial->queue(), 2805);
  // The lock outranks the quality while it lasts, and the role's own choice lasts until the next
  // role.
  quality->LockPointShadow();
  EXPECT_EQ(shown(), "blob");
  quality->CancelLockPointShadow();
  EXPECT_EQ(shown(), "shape");
  model.player->SetCustomBakeShadow(false);
  EXPECT_EQ(shown(), "blob");
  model.player->Disable();
  model.player->Init();  // the player serves another role
  EXPECT_EQ(shown(), "shape");
}

// These modules place and scale armies late in the frame.
struct LateModules : GameFrames {
  // Moves the model late in the step, so a shadow that was placed earlier would trail behind. The
  // test sets model before it steps, because it is used here unchecked.
  void follow() override { model->setPosition(place); }

  Weak<engine::Transform> model;
  engine::Vec3 place;
};

TEST_F(SpriteBakerAnimControllerTest, TheSimpleShadowStaysOnTheGroundAndFadesWithHeight) {
  auto modules = engine::createObject("Frames")->add<LateModules>();
  Model model = make();
  model.player->Init();
  modules->model = model.root->transform();
  // Alpha falls by a fifth for each unit of height: 1 - 2.5 / 5 = 0.5 and 1 - 6 / 5 = -0.2, which
  // isn't cut off at 0.
  for (auto [height, alpha] : {std::pair{2.5f, 0.5f}, {6.f, -0.2f}, {0.f, 1.f}}) {
    modules->place = {3, height, 4};
    engine.step();
    engine::Vec3 place = model.blob->transform()->position();
    EXPECT_NEAR(place.y, 0.02f, 1e-5);
    EXPECT_EQ(place.x, 3);
    EXPECT_NEAR(valueOf(model.blob, "_AlphaScale"), alpha, 1e-6);
  }
  modules->place = {0, 2.5f, 0};
  engine.step();
  model.player->SetAlpha(0.5f);
  // The model's alpha and that of the height multiply: 0.5 * 0.5 = 0.25.
  EXPECT_EQ(valueOf(model.blob, "_AlphaScale"), 0.25f);
}

TEST_F(SpriteBakerAnimControllerTest, AModelThatLacksPartsSaysSoAndPlaysOn) {
  Model bare = make(false);
  bare.player->Init();
  EXPECT_TRUE(bare.player->Play(AnimType::Run, 0, 1, AnimLayer::Layer0));
  quality->SetAnimBakeShadowAvailable(true);
  bare.player->SetAlpha(1);
  engine.step();

  Model round = make();
  engine::destroyNow(round.shadow->object());
  round.player->Init();
  // The round shadow is the only one that this model has.
  EXPECT_TRUE(round.blob->object()->active());

  Model colourless = make();
  colourless.renderer->setSharedMaterial(none);
  engine.expectError("初始化 模型材质空");
  engine.expectError("动画材质丢失本物体不为空本物体父物体不为空role");
  colourless.player->Init();
  colourless.player->RepareAlpha();

  Model unseen = make();
  // Without a renderer the calls log what is lacking and return, and Play still accepts the clip.
  engine::destroyNow(unseen.renderer);
  engine.expectError("__InitRenderParams _meshRenderer == null");
  engine.expectError("动画 _meshRenderer 丢失");
  engine.expectError("Rotate 动画 _meshRenderer 丢失");
  unseen.player->Init();
  unseen.player->RepareAlpha();
  unseen.player->Rotate({});
  EXPECT_TRUE(unseen.player->Play(AnimType::Run, 0, 1, AnimLayer::Layer0));
}

}  // namespace
}  // namespace client
