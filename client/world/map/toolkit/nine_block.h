#pragma once
#include <vector>

#include "client/scene/view_port.h"
#include "client/world/map/toolkit/block.h"
#include "engine/base/describe.h"

namespace client {

// A window of three by three blocks, each as large as the view, that follows the view. When the
// view's centre leaves the middle block, the window moves on by one: blocks that stay in it keep
// their actors.
class NineBlock : public Object {
 public:
  DEFINE_NESTED_ENUM(BlockType, Center, Top, Bottom, Left, LeftTop, LeftBottom, Right, RightTop,
                     RightBottom)

  void InitRect(ViewPort curViewPort);
  void CheckUpdateRect(ViewPort curViewPort);
  engine::Vec2 GetBlockCenter(BlockType blockType, engine::Vec2 center, engine::Vec2 size) const;
  // Blocks that overlap the rectangle; the others are appended to the second list. What leaves the
  // window is its owner's to destroy.
  std::vector<Ref<Block>> GetOverLapBlock(engine::Rect rect,
                                          std::vector<Ref<Block>>& otherBlocks) const;
  void SetNineBlockHeight(float height);
  void Tick(float deltaTime);
  void Destroy();

  Ref<Block> Center = New<Block>("Center"), Left = New<Block>("Left"), Right = New<Block>("Right");
  Ref<Block> Top = New<Block>("Top"), Bottom = New<Block>("Bottom");
  Ref<Block> LeftTop = New<Block>("LeftTop"), RightTop = New<Block>("RightTop");
  Ref<Block> LeftBottom = New<Block>("LeftBottom"), RightBottom = New<Block>("RightBottom");
  BlockType _changeType = BlockType::Center;  // direction in which the window moved last
  BOOST_DESCRIBE_CLASS(NineBlock, (Object),
                       (Center, Left, Right, Top, Bottom, LeftTop, RightTop, LeftBottom,
                        RightBottom, _changeType),
                       (), ())

 private:
  std::vector<Ref<Block>> All() const;
  void Shift(BlockType to, engine::Vec2 size);
};

}  // namespace client
