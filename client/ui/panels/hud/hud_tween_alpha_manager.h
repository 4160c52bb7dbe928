#pragma once
#include <vector>

#include "client/core/event_manager.h"
#include "client/ui/panels/hud/hud_fade.h"

namespace client {

// One element that HudTweenAlphaManager shows and hides.
class HudComponentData : public Object {
 public:
  HudComponentData();

  Weak<engine::Transform> root;
  Weak<engine::Graphic> graphic;
  Weak<engine::CanvasGroup> group;
  Ref<engine::Tween> currTweener;  // the running fade
  int downLevel = 0, upLevel = 0;  // of detail, in which it shows; both count
  bool isShow = false;
  HudFadeState currStatue = HudFadeState::HIDE;
  const int Uid;  // its own
  BOOST_DESCRIBE_CLASS(HudComponentData, (Object),
                       (root, graphic, group, currTweener, downLevel, upLevel, isShow, currStatue,
                        Uid),
                       (), ())
};

// Shows many elements of the HUD, each in its band of the camera's levels of detail, and fades them in
// and out. When many change at once, they are switched a few in each frame.
class HudTweenAlphaManager : public engine::Component {
 public:
  using TweenAlphaEnum = HudFadeState;

  HudTweenAlphaManager();

  Ref<HudComponentData> Enter(const Ref<engine::Transform>& root,
                              const Ref<engine::Graphic>& graphic,
                              const Ref<engine::CanvasGroup>& group, int downLevel, int upLevel);
  void Exit(const Ref<HudComponentData>& data);  // it stays as it is
  void OnCameraLodChange(int lodLevel, const Ref<HudComponentData>& data);
  void SetShowHUDLevel(int down, int up, const Ref<HudComponentData>& data);

  void SetInitAlpha(const Ref<HudComponentData>& data);
  void SetCurrLod(int lodLevel, const Ref<HudComponentData>& data);
  void ShowTween(TweenAlphaEnum state, const Ref<HudComponentData>& data);  // one of the two fades
  void SetObjShow(const Ref<HudComponentData>& data, bool show);
  BOOST_DESCRIBE_CLASS(HudTweenAlphaManager, (engine::Component), (), (), ())

 protected:
  void wake() override;
  void onDestroy() override;

 private:
  void OnLodChange(const Ref<IMessage>& message);
  void TestCurLod(const Ref<HudComponentData>& data);
  void EndTween(const Ref<HudComponentData>& data, bool show);

  std::vector<Ref<HudComponentData>> hudComponentData_;
};

}  // namespace client
