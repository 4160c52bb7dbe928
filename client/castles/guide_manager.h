#pragma once
#include "client/core/module_manager.h"

namespace client {

// How far the new player's tutorial is. The rules run it; here stands what the client asks
// all the time.
class GuideManager : public ModuleManager<GuideManager> {
 public:
  void Made() override;

  bool NewGuideFinish() const;
  void NewGuideFinish(bool finish);
  // Whether the tutorial's opening animation runs. The rules replace this.
  bool IsNewGuideAnimation() const;
  void SetServerGuideId(int guideid);
  void SetCurGuideId(int guideid);

  // While the tutorial shows its area, the city's grid has no cells there.
  void SetShowBuilderOutArea(bool show);
  bool CheckShowQuad(int x, int y) const;
  DelegateList<void()> OnOutAreaChange;

  static constexpr int _guideAnimationId = 2, _guideBuildingId = 8;
  int _serverGuideId = -1, _curGuideId = -1;  // steps of the tutorial
  BOOST_DESCRIBE_CLASS(GuideManager, (ModuleManager<GuideManager>),
                       (OnOutAreaChange, _guideAnimationId, _guideBuildingId, _serverGuideId,
                        _curGuideId),
                       (), ())

 private:
  bool finishNewGuide_ = false;
  bool showBuilderOutArea_ = false;
  int outAreaIndex_ = 0;  // cell of the area's lowest corner
  int outAreaSize_ = 0;
};

}  // namespace client
