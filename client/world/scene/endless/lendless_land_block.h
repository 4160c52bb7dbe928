#pragma once
#include "client/core/game_define.h"
#include "client/scene/lactor.h"

namespace client {

// A square of the endless land, on which one legion may stand. The player drags the legion of an
// own one onto another, whose legion then comes back in exchange.
class LEndlessLandBlock : public LActor {
 public:
  void Init(int uid, int posIndex, engine::Vec3 pos, bool isSelf);
  void Disable() override;
  void Reset();  // empties the block without a word to its view

  int64_t LegionId() const;  // uid of the legion; 0 while the block is empty
  void SetLegionId(int64_t legionUid);
  void ChangeSelect(bool select);
  void SetVisible(bool visible);
  // Whether a point lies in this block; false for another player's block.
  bool CheckPointInBounds(engine::Vec3 pos) const;

  bool OnTouchBegin() override;
  bool OnTouchDrag(float deltaTime) override;
  void OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                  engine::Vec3 clickPoint) override;

  GameDefine::EndlessState State() const;
  bool IsSelf() const;
  int PosIndex() const;  // the block's place, as the rules count
  engine::Vec3 OriginPos() const;
  BOOST_DESCRIBE_CLASS(LEndlessLandBlock, (LActor), (), (), ())

 private:
  void TellView(GameDefine::EndlessMsg message, const Args& values);
  void MoveArmy(engine::Vec3 pos) const;
  void ReturnLegion();
  void Tapped();

  bool isSelected_ = false, isHidden_ = false;
  engine::Vec3 originPos_;
  bool isSelf_ = false;
  int posIndex_ = 0;
  int64_t legionUid_ = 0;
  engine::Vec3 lastDragingPos_;  // the ground under the finger, where the touch began
};

}  // namespace client
