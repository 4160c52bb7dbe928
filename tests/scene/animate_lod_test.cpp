/*
 * Checks who is told to play or stop when animations come, go or fail during the manager's calls.
 * Flags write each call into one shared string that the tests compare, and a fan moves a real
 * object so that its progress can be read from its position. Animations join when their object
 * becomes active.
 */
#include "client/scene/animate_lod/animate_lod_manager.h"

#include <gtest/gtest.h>

#include "client/scene/animate_lod/fan_animate.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client::Vorn::AnimateLOD {
namespace {

// Outlives a single test, so the fixture clears it.
std::string heard;  // what all animations were told

class Flag : public AbstractAnimateLOD {
 public:
  void Play(int lod) override {
    heard += name() + std::to_string(lod) + " ";
    if (onPlay) onPlay();
  }
  void Stop(int lod) override { heard += "-" + name() + std::to_string(lod) + " "; }
  void Contine() override {}
  void Pause() override {}
  Delegate<void()> onPlay;
};

class AnimateLodTest : public ClientTest {
 protected:
  AnimateLodTest() { heard.clear(); }
  // The object stays inactive until the level is set, because becoming active announces the
  // animation to the manager, which compares its level.
  Ref<Flag> flag(const std::string& name, int level) {
    Ref<engine::SceneObject> object = engine::createObject(name);
    object->setActive(false);
    auto flag = object->add<Flag>();
    flag->baseLOD = level;
    object->setActive(true);
    return flag;
  }
  Ref<AnimateLodManager> animations = AnimateLodManager::Instance();
};

TEST_F(AnimateLodTest, AllAreToldWhateverOneOfThemDoes) {
  Ref<Flag> red = flag("red", 4), blue = flag("blue", 2), green = flag("green", 4);
  red->onPlay = [&] {
    flag("white", 9);
    engine::destroyNow(green->object());
    throw std::runtime_error("torn");
  };
  engine.expectError("torn");
  animations->Play();
  EXPECT_EQ(heard, "red4 white9 blue2 white9 ");  // white came during the call, and was told twice
  heard.clear();
  animations->Stop();
  // Green was destroyed during Play and hears nothing, while red is still told although it threw.
  EXPECT_EQ(heard, "-red4 -blue2 -white9 ");
  red->onPlay = none;
  animations->OnLODChanged(3);
  heard.clear();
  flag("black", 3);
  flag("grey", 2);
  // Of the animations that come later, only those of the present level play.
  EXPECT_EQ(heard, "black3 ");
  animations->Play();
  heard.clear();
  // Play without a level lifts the limit to level 3, so a latecomer of level 1 plays at once.
  flag("brown", 1);
  EXPECT_EQ(heard, "brown1 ");
  animations->Stop();
  heard.clear();
  flag("pink", 9);
  EXPECT_EQ(heard, "");
}

TEST_F(AnimateLodTest, AFanTurnsOnlyWhileItIsToldAndGoesOnFromWhereItStands) {
  Ref<engine::SceneObject> object = engine::createObject("fan");
  object->setActive(false);
  auto clips = object->add<engine::ClipPlayer>();
  clips->clip = New<engine::AnimationClip>();
  clips->clip->loops = true;
  // The curve moves x by 1 in each second, so x reads as the seconds played.
  clips->clip->tracks = {{"", "position.x", {{{0, 0, 1, 1}, {1, 1, 1, 1}}}}};
  object->add<FanAnimate>();
  object->setActive(true);
  auto after = [&](float seconds) {
    engine.step(seconds);
    return object->transform()->position().x;
  };
  EXPECT_EQ(after(0.5f), 0);
  animations->Play();
  EXPECT_FLOAT_EQ(after(0.5f), 0.5f);
  animations->Play();  // the next band has its own animation
  EXPECT_FLOAT_EQ(after(0.125f), 0.625f);
  animations->Stop();
  EXPECT_FLOAT_EQ(after(0.5f), 0.625f);
  object->setActive(false);
  after(0.5f);
  object->setActive(true);
  animations->Play();
  // Neither the stopped nor the inactive time counts: 0.625 + 0.125 = 0.75.
  EXPECT_FLOAT_EQ(after(0.125f), 0.75f);
}

}  // namespace
}  // namespace client::Vorn::AnimateLOD
