#pragma once
#include "client/scene/ractor.h"
#include "client/scene/worn.h"
#include "client/world/scene/marks/lmark.h"
#include "engine/scene/physics.h"

namespace client {

// Shows a mark: a sign that grows with the height of the camera, and hides when it comes very low.
// Its target object stands from the beginning; the sign below it has to be loaded.
class RMark : public RActor {
 public:
  void Made() override;
  void Start() override;
  void Enable() override;
  void Disable() override;
  void Destroy() override;
  void Tick(float deltaTime) override;  // fingers reach the mark as soon as it is being placed
  void LogicTransformPositionChange(engine::Vec3 postion) override;
  void WorldTransformPositionChange(engine::Vec3 postion) override;
  void OnReceiveMsg(int message, const Args& ps) override;

  void SetParent(const Ref<engine::Transform>& parent);
  void SetPosition(engine::Vec3 pos);
  virtual void SetTargetName(const std::string& name);
  void SetMarkColor();  // colours the sign again, also what has been loaded since
  void SetMarkColor(engine::Color color);
  void SetMarkScale(float progress);  // sizes the sign by the camera's height, from 0 to 1

  engine::Vec3 GetWorldPos() const;  // zero while the sign isn't there
  engine::Vec3 GetBandPos() const;   // place where the user interface hangs on the sign
  bool IsMarkCanCast() const;
  BOOST_DESCRIBE_CLASS(RMark, (RActor), (), (), ())

 private:
  void TakeSign();
  void SetCollider();
  void ShowHeight();
  float ScaleAt(float percent) const;
  void SetLayer(const std::string& layer);
  void Tell(const Args& more) const;

  Ref<LMark> lMark_;  // the mark that shows; stays until the next one
  Worn sign_;
  Weak<engine::BoxCollider> boxCollider_;
  Weak<engine::Transform> markTrs_;    // place of the sign
  Weak<engine::Transform> trsHeight_;  // part of the sign that grows
  Weak<engine::Transform> trsBandPoint_;
  engine::Color markColor_ = engine::Color::white;
  float progress_ = -1;  // the camera's height, from 0 to 1; -1 until it is told
  bool isHide_ = false;  // the sign hides, since the camera is too low

  // Heights of the camera, in hundredths of the way from its lowest to its highest.
  float hideBelow_ = 5, middle_ = 14, high_ = 36;
  // The sign's scale at the camera's lowest height, at the two heights above, and at the
  // highest one.
  float lowestScale_ = 0.75f, middleScale_ = 1, highScale_ = 2, highestScale_ = 7.5f;
  engine::Vec3 colliderSize_{5, 20, 5}, colliderCenter_{0, 10, 0};
};

}  // namespace client
