#pragma once
#include <optional>

#include "client/core/object.h"
#include "engine/graphics/camera.h"

namespace client {

class LBuilding;
class LMark;
class OnlyRActor;
class SafeArea;

// Makes one element of the user interface follow one thing in the world, or a place. The further
// away that is from the middle of the view, the more the element is moved and scaled.
class UpdateHUDScreenPos : public engine::Component {
 public:
  UpdateHUDScreenPos();

  // Sets the units of the user interface in a pixel. Until the rules call this, they are those of
  // the panels.
  void SetScaleFactory(float x, float y);

  // Set what the element `trans` follows; only a visible element is placed, at once and in each
  // frame. A building goes before a mark, and so on down to the place, until `ClearData`. While the
  // followed thing is away, the element stays where it is.
  void InitTrackCityBuilding(const Ref<engine::Transform>& UIRoot,
                             const Ref<engine::Transform>& trans, const Ref<LBuilding>& building,
                             engine::Vec3 offsetPos);
  void InitTrackMark(const Ref<engine::Transform>& UIRoot, const Ref<engine::Transform>& trans,
                     const Ref<LMark>& mark, engine::Vec3 offsetPos);
  void InitTrackOnlyRActor(const Ref<engine::Transform>& UIRoot,
                           const Ref<engine::Transform>& trans, const Ref<OnlyRActor>& actor,
                           engine::Vec3 offsetPos);
  void InitTrackPos(const Ref<engine::Transform>& UIRoot, const Ref<engine::Transform>& trans,
                    engine::Vec3 worldPos);
  void ClearData();

  void SetHUDVisible(bool visible);
  void SetLocalScale(float value);

  // How much the element is moved, in pixels, and scaled for each degree between the followed thing
  // and the middle of the view.
  float fixOffsetY = -1.2f, fixOffsetX = -1.2f;
  float scaleUIFix = 0.02f;
  float originScale = 1;
  BOOST_DESCRIBE_CLASS(UpdateHUDScreenPos, (engine::Component),
                       (fixOffsetY, fixOffsetX, scaleUIFix, originScale), (), ())

 protected:
  void follow() override;

 private:
  void Track(const Ref<engine::Transform>& UIRoot, const Ref<engine::Transform>& trans,
             engine::Vec3 offsetPos);
  bool FindTarget();
  void Place(const Ref<engine::Camera>& camera) const;

  Weak<SafeArea> safeArenaRect_;
  Weak<engine::Transform> viewTrans_;
  Weak<LBuilding> trackCityBuilding_;
  Weak<LMark> trackMark_;
  Weak<OnlyRActor> onlyRActor_;
  // The uids tell whether it is still the same building or mark, since actors are used again for
  // others.
  int64_t buildingUid_ = 0, markUid_ = 0;
  // The actor's last hand-back before it was followed, to tell when it is used again.
  float lastHandBack_ = 0;
  bool isThere_ = false;  // whether the building was there the last time
  engine::Vec3 trackWorldPos_;
  engine::Vec3 offsetPos_;  // the element's distance from the followed thing
  bool bUpdate_ = false;
  std::optional<engine::Vec2> scaleFactory_;
};

}  // namespace client
