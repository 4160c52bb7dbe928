#pragma once
#include <vector>

#include "client/core/event_manager.h"
#include "client/ui/panels/hud/hud_fade.h"

namespace client {

class HudTweenAlphaManager;

// One element that HudTweenAlphaManager shows and hides.
class HudComponentData : public Object, public HudFade {
 public:
  HudComponentData();

  Weak<HudTweenAlphaManager> manager;
  Weak<engine::Transform> root;
  const int Uid;  // the element's number, which no other one has
  BOOST_DESCRIBE_CLASS(HudComponentData, (Object, HudFade), (manager, root, Uid), (), ())

 private:
  engine::Object& Self() override { return *this; }
  void StartFade(TweenAlphaEnum state) override;
  void Switch(bool show) override;
};

// Shows many elements of the HUD, each in its band of the camera's levels of detail, and fades them
// in and out. When many change at once, they are switched a few in each frame.
class HudTweenAlphaManager : public engine::Component, public HudFadeStates {
 public:
  HudTweenAlphaManager();

  Ref<HudComponentData> Enter(const Ref<engine::Transform>& root,
                              const Ref<engine::Graphic>& graphic,
                              const Ref<engine::CanvasGroup>& group, int downLevel, int upLevel);
  void Exit(const Ref<HudComponentData>& data);  // forgets the element, which stays as it is
  void OnCameraLodChange(int lodLevel, const Ref<HudComponentData>& data);
  void SetShowHUDLevel(int down, int up, const Ref<HudComponentData>& data);

  void SetInitAlpha(const Ref<HudComponentData>& data);
  void SetCurrLod(int lodLevel, const Ref<HudComponentData>& data);
  // Fades an element in or out, as `state` tells.
  void ShowTween(TweenAlphaEnum state, const Ref<HudComponentData>& data);
  void SetObjShow(const Ref<HudComponentData>& data, bool show);
  BOOST_DESCRIBE_CLASS(HudTweenAlphaManager, (engine::Component, HudFadeStates), (), (), ())

 protected:
  void wake() override;

 private:
  void OnLodChange(const Ref<IMessage>& message);
  void TestCurLod(const Ref<HudComponentData>& data);

  std::vector<Ref<HudComponentData>> hudComponentData_;
};

}  // namespace client
