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

// What a mark on the world map means. Numbers between the named ones belong to the ranges below,
// too.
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
// Selections are marks of which only one shows at a time.
constexpr bool IsSelection(SelectType type) {
  return IsBetween(type, SelectType::FrientArm, SelectType::LongPass);
}
// Rings lie around an army and fit its size.
constexpr bool IsRing(SelectType type) { return type <= SelectType::ArmSelect; }
// Marks of castles open and close with clips.
constexpr bool IsCastleMark(SelectType type) {
  return IsBetween(type, SelectType::AttackCastle, SelectType{14});
}
constexpr bool ClosesItself(SelectType type) { return type > SelectType::LongPass; }

// A mark of one type. While it shows it stands under what it marks, otherwise hidden under the
// manager's root. Its model comes late, and anew after it went together with what it marked.
class SelectEffect : public Object {
 public:
  SelectEffect();

  void Load();
  void TakeModel(const std::string& model);  // takes a model in place of the present one
  void SetParent(const Ref<engine::Transform>& parent);
  void SetPos(engine::Vec3 position);  // sets the mark's place in the world
  void SetTargetId(int64_t uid);       // the army or castle that is marked; a ring fits that army
  bool Marks(int64_t uid) const;
  void HideWithArmy();
  void Show(float scale);
  // Shows the mark. If its model has a tween of its size, the tween runs as told here.
  void Show(float start, float end, float duration, const Delegate<void()>& finish,
            engine::Ease ease, engine::Repeat loopType, int loopCount);
  void PlayTweenScale(float start, float end, float duration, const Delegate<void()>& finish,
                      engine::Ease ease, engine::Repeat loopType, int loopCount);
  void ShowAutoClose();
  void Tick();
  void SetCircleColor();
  bool IsShowing(const Ref<engine::Transform>& parent) const;

  void Hide();       // ends the mark; castle marks play their closing clip first
  void SetUIHide();  // hides the mark at once
  void CloseTime();  // stops the timers that would hide the mark
  void Destroy();

  SelectType type = SelectType::Human;
  std::string path;  // path of the mark's model
  BOOST_DESCRIBE_CLASS(SelectEffect, (Object), (type, path), (), ())

 private:
  bool LoadVBack(const Ref<engine::Template>& asset);
  void DropModel();
  void ShowAnew(float scale);
  void Begin();
  void SetTween(float start, float end, float duration, const Delegate<void()>& finish,
                engine::Ease ease, engine::Repeat loopType, int loopCount);

  HeldAsset asset_;
  Weak<engine::Transform> root_;  // the parent of the model
  Weak<TweenToScale> tween_;      // the model's own tween of its size, if it has one
  // How the tween is to run, and whether it is to play, told before the model has come.
  std::function<void(TweenToScale&)> settings_;
  bool playsTween_ = false;
  // How the tween runs by itself, as the model was made.
  std::function<void(TweenToScale&)> ownSettings_;
  Weak<engine::ClipPlayer> animation_;
  float scaleMax_ = 1;  // the scale with which the mark was shown last
  int64_t targetId_ = -1;
  std::optional<float> fitted_;    // the army's radius that the ring fits at present
  Ref<engine::Tween> closeTween_;  // the time until the mark closes itself
  int closeTimeID_ = -1;           // the timer until the closing clip is over
};

}  // namespace client
