#pragma once
#include "client/scene/lactor.h"

namespace client {

// A sign that the rules put on the world map. While it is being placed, the player drags it to
// where it shall stand.
class LMark : public LActor {
 public:
  void Disable() override;
  bool OnTouchBegin() override;
  // While the player drags the mark to the screen's edge, the camera moves along.
  bool OnTouchDrag(float deltaTime) override;

  // Takes a colour like "#RRGGBB". Anything else changes nothing.
  void ChangeColor(const std::string& colorStr);

  int64_t Uid = 0;
  int TabId = 0;  // tab and kind are the rules' own, and come back with the mark's events
  int MarkType = 0;
  bool bPlacing = false;  // the player places the mark, and fingers reach it
  BOOST_DESCRIBE_CLASS(LMark, (LActor), (Uid, TabId, MarkType, bPlacing), (), ())

 private:
  engine::Vec3 lastDragingPos_;  // the ground under the finger; zero for none
};

}  // namespace client
