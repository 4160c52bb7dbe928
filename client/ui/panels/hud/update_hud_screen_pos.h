#pragma once
#include <optional>

#include "client/core/object.h"
#include "engine/graphics/camera.h"

namespace client {

class LBuilding;
class LMark;
class OnlyRActor;
class SafeArea;

// Makes one element of the user interface follow one thing in the world, or a place. The further that is
// from the middle of the view, the more the element is moved and scaled.
class UpdateHUDScreenPos : public engine::Component {
 public:
  UpdateHUDScreenPos();

  // Units of the user interface in a pixel. Without a word from the rules they are those of the panels.
  void SetScaleFactory(float x, float y);

  // What `trans` follows; only a visible one is placed, at once and in each frame. A building goes before a
  // mark, and so on down to the place, until ClearData. While what it follows is away, it stays where it is.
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

  // For each degree between what it follows and the middle of the view: pixels, and share of its size.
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
  // Actors come back as those of other buildings and marks, or as other people.
  int64_t buildingUid_ = 0, markUid_ = 0;
  float lastHandBack_ = 0;  // of the actor, before it was followed
  bool isThere_ = false;    // the building was, the last time
  engine::Vec3 trackWorldPos_;
  engine::Vec3 offsetPos_;  // from a target
  bool bUpdate_ = false;
  std::optional<engine::Vec2> scaleFactory_;
};

}  // namespace client
