#pragma once
#include <functional>
#include <optional>
#include <string>

#include "client/assets/held_asset.h"
#include "client/core/object.h"
#include "engine/assets/template.h"
#include "engine/motion/animation.h"
#include "engine/motion/tween.h"
#include "engine/scene/transform.h"

namespace client {

class TweenToScale;

// What a mark on the world map means. Values without a name belong to the ranges below, too.
enum class SelectType {
  Human = 1,
  OtherStart = 2,
  FrientArm = 3,
  AttackArm = 4,
  UnionArm = 5,
  ArmSelect = 8,
  AttackCastle = 9,
  FriendCastle = 10,
  UnionCastle = 11,
  OtherEnd = 15,
  LongPass = 16,
  TimeClose = 17,
  Attack = 18,
  Enter = 19,
  PressTerrain = 20
};
BOOST_DESCRIBE_ENUM(SelectType, Human, OtherStart, FrientArm, AttackArm, UnionArm, ArmSelect,
                    AttackCastle, FriendCastle, UnionCastle, OtherEnd, LongPass, TimeClose, Attack,
                    Enter, PressTerrain)

constexpr bool IsBetween(SelectType type, SelectType first, SelectType last) {
  return first <= type && type <= last;
}
// Only one of these shows at a time.
constexpr bool IsSelection(SelectType type) {
  return IsBetween(type, SelectType::FrientArm, SelectType::LongPass);
}
// They lie around an army and fit it.
constexpr bool IsRing(SelectType type) { return type <= SelectType::ArmSelect; }
// They open and close by clips.
constexpr bool IsCastleMark(SelectType type) {
  return IsBetween(type, SelectType::AttackCastle, SelectType{14});
}
constexpr bool ClosesItself(SelectType type) { return type > SelectType::LongPass; }

// A mark of one type. It stands under what it marks, and hidden under the manager's root in between. Its
// model comes late, and anew when it has gone with what it stood under.
class SelectEffect : public Object {
 public:
  SelectEffect();

  void Load();
  void TakeModel(const std::string& model);  // in place of the present one
  void SetParent(const Ref<engine::Transform>& parent);
  void SetPos(engine::Vec3 position);  // in the world
  void SetTargetId(int64_t uid);       // what it marks; a ring fits that army
  bool Marks(int64_t uid) const;
  void HideWithArmy();
  void Show(float scale);
  // With the size's way for models that have a tween of it.
  void Show(float start, float end, float duration, const Delegate<void()>& finish,
            engine::Ease ease, engine::Repeat loopType, int loopCount);
  void PlayTweenScale(float start, float end, float duration, const Delegate<void()>& finish,
                      engine::Ease ease, engine::Repeat loopType, int loopCount);
  void ShowAutoClose();
  void Tick();
  void SetCircleColor();
  bool IsShowing(const Ref<engine::Transform>& parent) const;

  void Hide();       // castle marks play their end first
  void SetUIHide();  // at once
  void CloseTime();  // it stays
  void Destroy();

  SelectType type = SelectType::Human;
  std::string path;  // of its model
  BOOST_DESCRIBE_CLASS(SelectEffect, (Object), (type, path), (), ())

 private:
  bool LoadVBack(const Ref<engine::Template>& asset);
  void DropModel();
  void ShowAnew(float scale);
  void Begin();
  void SetTween(float start, float end, float duration, const Delegate<void()>& finish,
                engine::Ease ease, engine::Repeat loopType, int loopCount);

  HeldAsset asset_;
  Weak<engine::Transform> root_;                    // the model is below it
  Weak<TweenToScale> tween_;                        // the model's own, if it has one
  std::function<void(TweenToScale&)> settings_;     // of the tween, told before the model has come,
  bool playsTween_ = false;                         // and whether it then plays
  std::function<void(TweenToScale&)> ownSettings_;  // those that the model brought
  Weak<engine::ClipPlayer> animation_;
  float scaleMax_ = 1;  // as shown last
  int64_t targetId_ = -1;
  std::optional<float> fitted_;    // the radius of the army that a ring fits
  Ref<engine::Tween> closeTween_;  // until it closes itself
  int closeTimeID_ = -1;           // the timer until its closing clip is over
};

}  // namespace client
