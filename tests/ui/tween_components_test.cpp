#include <gmock/gmock.h>

#include "client/ui/panels/tweens/transform_tweens.h"
#include "client/ui/panels/tweens/uitween_group_manager.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::Ease;
using testing::ElementsAre;

class TweenComponentTest : public ClientTest {
 protected:
  TweenComponentTest() {
    tween->to = {10, 0, 0};
    tween->duration = 2;
    tween->delay = 1;
    tween->tweenerFinish = [this] { heard.push_back("there"); };
    tween->rewindFinish = [this] { heard.push_back("back"); };
  }
  float after(double seconds) {
    engine.steps(engine::toInt(seconds * 10), 0.1);
    return std::round(object->transform()->localPosition().x);
  }

  Ref<engine::SceneObject> object = engine::createObject("thing");
  Ref<TweenLocalPosition> tween = object->add<TweenLocalPosition>();
  std::vector<std::string> heard;
};

TEST_F(TweenComponentTest, ItGoesThereAfterItsDelayAndBackAtOnce) {
  object->transform()->setLocalPosition({5, 5, 5});
  tween->Play();
  EXPECT_EQ(after(0.9), 0);
  EXPECT_EQ(after(1.1), 5);
  EXPECT_EQ(after(1.5), 10);
  EXPECT_FALSE(tween->isTweenAlive());
  tween->backPlay(false);
  EXPECT_EQ(after(1), 5);
  EXPECT_EQ(after(1.5), 0);
  EXPECT_THAT(heard, ElementsAre("there", "back"));
  EXPECT_EQ(tween->GetCurDirEase(Ease::InQuad, false), Ease::OutQuad);
  EXPECT_EQ(tween->GetCurDirEase(Ease::OutBounce, false), Ease::InBounce);
  EXPECT_EQ(tween->GetCurDirEase(Ease::InOutSine, false), Ease::InOutSine);
  EXPECT_EQ(tween->GetCurDirEase(Ease::OutFlash, false), Ease::InFlash);
}

TEST_F(TweenComponentTest, AnImmediateMoveStopsAfterASecond) {
  tween->delay = 0;
  tween->Restart(true);
  EXPECT_EQ(after(1), 5);
  tween->Stop();
  tween->TryImmediateFinish(1);
  EXPECT_EQ(after(0), 10);
  tween->TryImmediateFinish(0);
  EXPECT_EQ(after(0), 0);
  tween->TryImmediateFinish(0.4f);
  EXPECT_EQ(after(1), 2);
}

TEST_F(TweenComponentTest, ThoseOfAPanelsGroupAreFoundTogether) {
  auto panel = engine::createAsleep("panel");
  auto root = panel->add<UI::StaticBindComponent::UIPrefabManifest>();
  root->PanelId = 100;
  std::vector<Ref<UTween>> group;
  for (int i = 0; i < 2; ++i) {
    group.push_back(engine::createObject("part", panel)->add<TweenLocalPosition>());
    group.back()->TweenGroup = 3;
  }
  engine::wakeTree(panel);
  Ref<UITweenGroupManager> groups = UITweenGroupManager::Instance();
  const int key = 103 + root->id();
  EXPECT_EQ(groups->FindTweensByGroupId(key), group);
  engine::destroy(group[0]->object());
  engine.step();
  EXPECT_THAT(groups->FindTweensByGroupId(key), ElementsAre(group[1]));
}

}  // namespace
}  // namespace client
