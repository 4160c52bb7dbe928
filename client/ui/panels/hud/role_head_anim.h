#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/motion/animator.h"
#include "engine/scene/component.h"

namespace client {

class RoleHeadAnimItem;

// One step of what a head icon plays, and steps that belong together.
struct AnimItem {
  float dealyTime = 0;  // seconds before it starts
  float showTime = 0;   // seconds that it lasts
  int animType = 0;     // one of RoleHeadAnim::RoleHeadType
  std::string path;     // the name of a state, or a resource below "models/prefabs/"
};
BOOST_DESCRIBE_STRUCT(AnimItem, (), (dealyTime, showTime, animType, path))

struct HeadAnim {
  std::vector<AnimItem> list;
};
BOOST_DESCRIBE_STRUCT(HeadAnim, (), (list))

// The head icon of an army that fights. It swings out of the army's plate, away from the main enemy, on a
// line that is drawn from the plate, and turns aside from the heads of other fights.
//
// Lengths are in units of the user interface. Ends of the head's way count from the plate's parent.
class RoleHeadAnim : public engine::Component {
 public:
  // What a step does: plays a state of the head, shows an effect on it, or one on the army.
  DEFINE_NESTED_ENUM(RoleHeadType, PlayAnim, ShowEffect, ShowArmEffect)

  RoleHeadAnim();

  // Nothing moves before this, nor after OnDestroyObj. All players' heads rest where the latest one is.
  void Init();
  void OnDestroyObj();

  // The fight (role_head_anim_fight.cpp). Without a tween the head jumps to its first place.
  void ToFight(int64_t myId, bool isTween, bool isArm);
  void FightEnd();
  void Receive();  // stands still, and keeps its level among the others
  // Rests there from now on, also after its fights: a monster's head in the middle of its plate.
  void ToUserInitPos();
  void ToMonsterInitPos();
  void SetIsTapArmy(bool isTap);
  engine::Vec3 GetHeadPos() const;  // in the world
  int GetAvoidLevel() const;
  // Whether an icon of this level has to keep away from such a place.
  bool IsCheckToMove(engine::Vec3 pos, int moveLevel) const;

  // What it plays (role_head_anim.cpp): an attack with n skills the first n sequences.
  void PlayAttack(int skillNum);
  void PlayArmEffect(int skillNum);  // armies only
  void PlayLock();
  void PlayRceiveAttack();
  void AddEffect(const std::vector<AnimItem>& items);
  void ReceiveAnim();  // ends all steps

  // For the steps.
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
  int fightLength = 230;  // from the plate to the head
  Weak<engine::Transform> lineTrans;
  Weak<engine::Transform> headTrans;
  Weak<engine::Transform> headTransFollow1;  // goes where the head goes
  // The icons of the skills, and where they are: beside a head on the right, on the left, and on the left
  // of an army that is tapped.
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

  static inline engine::Vec3 initPos_;  // where players' heads rest, below their plate

  bool isInit_ = false;
  std::vector<Ref<RoleHeadAnimItem>> animList_;  // the running steps
  Weak<engine::Animator> animator_;

  int64_t myId_ = 0;
  bool isArm_ = false, isMonster_ = false;
  bool isFight_ = false, isMoveBack_ = false;
  bool isFindOther_ = false;   // the enemy's direction is known
  bool isTweenStart_ = false;  // the head glides
  bool isTapArmy_ = false;
  int avoidLevel_ = -1;  // from its first fight on
  int moveAngle_ = 0;    // degrees by which it turns aside
  engine::Vec2 endPos_;
  int tickCount_ = 0;    // frames
  float tickSpace_ = 0;  // and those at 30 a second
};

}  // namespace client
