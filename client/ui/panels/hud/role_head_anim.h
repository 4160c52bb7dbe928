#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/motion/animator.h"
#include "engine/scene/component.h"

namespace client {

class RoleHeadAnimItem;

// One step of an animation of a head icon; several steps belong together.
struct AnimItem {
  float dealyTime = 0;  // seconds before the step starts
  float showTime = 0;   // seconds that the step lasts
  int animType = 0;     // the kind of the step, one of RoleHeadAnim::RoleHeadType
  std::string path;     // the name of an animator's state, or a resource below "models/prefabs/"
};
BOOST_DESCRIBE_STRUCT(AnimItem, (), (dealyTime, showTime, animType, path))

struct HeadAnim {
  std::vector<AnimItem> list;
};
BOOST_DESCRIBE_STRUCT(HeadAnim, (), (list))

// The head icon of an army that fights. It swings out of the army's plate, away from the main
// enemy, on a line that is drawn from the plate, and turns aside from the heads of other fights.
//
// Lengths are in units of the user interface. Ends of the head's way count from the plate's parent.
class RoleHeadAnim : public engine::Component {
 public:
  // What a step does: plays an animation of the head, shows an effect on the head, or one on the
  // army.
  DEFINE_NESTED_ENUM(RoleHeadType, PlayAnim, ShowEffect, ShowArmEffect)

  RoleHeadAnim();

  // The icon moves only between `Init` and `OnDestroyObj`. All players' heads rest where the one
  // that was set up last does.
  void Init();
  void OnDestroyObj();

  // A fight (role_head_anim_fight.cpp). Without a tween the head jumps to its first place.
  void ToFight(int64_t myId, bool isTween, bool isArm);
  void FightEnd();
  void Receive();  // stops the icon, which keeps its level among the others
  // Lays the head where it rests from now on, also after its fights; a monster's head rests in the
  // middle of its plate.
  void ToUserInitPos();
  void ToMonsterInitPos();
  void SetIsTapArmy(bool isTap);
  engine::Vec3 GetHeadPos() const;  // the head's place in the world
  int GetAvoidLevel() const;
  // Whether another icon of this level has to keep away from a place, since this icon holds it.
  bool IsCheckToMove(engine::Vec3 pos, int moveLevel) const;

  // Animations of the icon (role_head_anim.cpp). An attack with n skills plays the first n
  // sequences.
  void PlayAttack(int skillNum);
  void PlayArmEffect(int skillNum);  // shows effects on an army; nothing for others
  void PlayLock();
  void PlayRceiveAttack();
  void AddEffect(const std::vector<AnimItem>& items);
  void ReceiveAnim();  // ends all running steps

  // Called by the steps of an animation.
  void PlayAnim(const std::string& path);
  void ShowArmEffect(const std::string& path, float time);
  void RemoveStep(const Ref<RoleHeadAnimItem>& step);

  int attackPlayStar = 0;
  std::vector<HeadAnim> attackPlayAnimList;
  int lockPlayStar = 0;
  HeadAnim lockPlayAnim;
  int receiveAttackPlayStar = 0;
  HeadAnim receiveAttackPlayAnim;
  int attackArmPlayStar = 0;
  std::vector<HeadAnim> attackArmPlayStarAnimList;
  Weak<engine::Transform> effectParent;
  int fightLength = 230;  // the distance from the plate to the head
  Weak<engine::Transform> lineTrans;
  Weak<engine::Transform> headTrans;
  Weak<engine::Transform> headTransFollow1;  // an object that goes where the head goes
  // The icons of the skills, and their places: beside a head on the right, on the left, and on the
  // left of an army that is tapped.
  Weak<engine::Transform> skillTrans;
  std::vector<engine::Vec3> skillTransPos;
  BOOST_DESCRIBE_CLASS(RoleHeadAnim, (engine::Component),
                       (attackPlayStar, attackPlayAnimList, lockPlayStar, lockPlayAnim,
                        receiveAttackPlayStar, receiveAttackPlayAnim, attackArmPlayStar,
                        attackArmPlayStarAnimList, effectParent, fightLength, lineTrans, headTrans,
                        headTransFollow1, skillTrans, skillTransPos),
                       (), ())

 protected:
  void update() override;
  void onDestroy() override;

 private:
  void TickSteps();

  void MoveHead();
  engine::Vec2 GetEndDir();
  void CheckMovePos(engine::Vec2 dir);
  engine::Vec3 DirToWorldPostion(engine::Vec2 dir) const;
  void ChangeSkillIconPos();
  void SetHeadPos(engine::Vec3 pos);
  engine::Vec3 RestPos() const;
  void Rest(bool isMonster);
  void DrawLine(engine::Vec3 to, engine::Quat rotation);
  void RushLineSize();

  static inline engine::Vec3 initPos_;  // the place where players' heads rest, below their plate

  bool isInit_ = false;
  std::vector<Ref<RoleHeadAnimItem>> animList_;  // the steps that run now
  Weak<engine::Animator> animator_;

  int64_t myId_ = 0;
  bool isArm_ = false, isMonster_ = false;
  bool isFight_ = false, isMoveBack_ = false;
  bool isFindOther_ = false;   // whether the enemy's direction is known
  bool isTweenStart_ = false;  // whether the head glides, and doesn't jump
  bool isTapArmy_ = false;
  int avoidLevel_ = -1;  // the icon's level among the others, given in its first fight
  int moveAngle_ = 0;    // degrees by which the head turns aside
  engine::Vec2 endPos_;
  int tickCount_ = 0;    // frames since a resting head was last laid to its place
  float tickSpace_ = 0;  // frames since the last look at other heads, at 30 a second
};

}  // namespace client
