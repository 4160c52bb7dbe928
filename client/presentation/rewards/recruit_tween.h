#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/graphics/camera.h"
#include "engine/motion/animation.h"
#include "engine/motion/tween.h"

namespace client {

// What appears with the reward on a pedestal, and around its foot: one effect for each slot.
struct RecruitEffect {
  std::vector<Weak<engine::Transform>> pedestals, pedestalCircle;
};
BOOST_DESCRIBE_STRUCT(RecruitEffect, (), (pedestals, pedestalCircle))

// Plays the scene in which heroes are recruited: the camera moves in, beams shine in
// the colour of the best hero, and pedestals come. One hero has one beam, ten have
// three. When recruits follow one another, the later ones skip the beginning.
//
// Whoever waits for a step is called once: when it is over, or before that when the
// scene begins anew or closes.
//
// The lists of beams and lens effects begin with quality 2. A quality or pedestal that
// has no effect shows none.
class RecruitTween : public engine::Component {
 public:
  using Transform = engine::Transform;
  using Transforms = std::vector<Weak<Transform>>;

  void ResetPosition();  // shows the scene as it opens
  void SetContinueRecruit(bool next, bool isTen);
  // Play the scene up to the rewards, and then call back.
  void PlayGetRewardTween(int quality, const Delegate<void()>& finishCb);
  void PlayTenGetRewardTween(int quality1, int quality2, int quality3,
                             const Delegate<void()>& finishCb);
  void ShowOneReward();
  void ShowTenReward();
  Ref<Transform> GetPedestalsByIndex(int index) const;
  void ShowEffectByIndex(int index, int quality, const Delegate<void()>& action);

  void SetCameraVisible(bool show);
  void PlayCameraAnim(const std::string& name);
  // The corners of what the camera sees at a distance: the upper two, from the left,
  // then the lower two.
  std::vector<engine::Vec3> GetCorners(float distance) const;
  void Test();  // shakes the camera

  Weak<engine::Camera> camera;
  Transforms searchBeam;
  Transforms searchBeam1, searchBeam2, searchBeam3;  // the three beams for ten heroes
  Weak<engine::ClipPlayer> camAnim, gfxAnim;
  Weak<Transform> pedestalRoot;
  Transforms pedestals;
  std::vector<RecruitEffect> showEffects;  // effects of each pedestal
  Transforms camEffects;                   // effects on the lens
  bool bContinue = false;                  // whether recruits follow one another
  float edgeDis = 1;                       // the share of the view over which the pedestals stand
  BOOST_DESCRIBE_CLASS(RecruitTween, (engine::Component),
                       (camera, searchBeam, searchBeam1, searchBeam2, searchBeam3, camAnim, gfxAnim,
                        pedestalRoot, pedestals, showEffects, camEffects, bContinue, edgeDis),
                       (), ())

 protected:
  void wake() override;
  void onDestroy() override;

 private:
  void SpreadPedestals();
  float ViewShare() const;
  void ShowPlaceOf(int heroes);
  void HideBeams();
  void HideShowEffects();
  void PlaceCamera(engine::Vec3 place, engine::Vec3 angles, float fieldOfView);
  void PlayIntro();
  void SkipIntro();
  void Run(const Ref<engine::Sequence>& steps, const Delegate<void()>& finishCb);
  void EndAll();

  std::vector<std::pair<Ref<engine::Sequence>, Delegate<void()>>> running_;
  int heroes_ = 1;        // number of heroes for whom the camera stands
  float spreadOver_ = 0;  // the ViewShare for which the pedestals stand
};

}  // namespace client
