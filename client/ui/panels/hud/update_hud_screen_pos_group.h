#pragma once
#include <vector>

#include "client/core/pools/pool_element.h"
#include "engine/math/math.h"

namespace engine {
class Transform;
}

namespace client {

namespace Vorn::UI {
class UText;
}

// Rectangles of the user interface that follow one thing in the world, such as the plates of an
// army. HudManager hands groups out, and moves those that are registered there.
class UpdateHUDScreenPosGroup : public IPoolElement {
 public:
  // What a group follows: an army, a castle or a mark by its uid; the ground under the last tap; or
  // a given place. A group for a buff stays where it is.
  enum class HudType { arm = 1, castle, buff, mark, selectEmpty, followPos };
  BOOST_DESCRIBE_NESTED_ENUM(HudType, arm, castle, buff, mark, selectEmpty, followPos)
  // Where a rectangle hangs: on the screen, to whose lower left corner it has to be anchored, or on
  // the first rectangle of the group, which is placed before it.
  enum class PosType { anchPos = 1, localPos };
  BOOST_DESCRIBE_NESTED_ENUM(PosType, anchPos, localPos)

  // Sets what the group follows; `type` is one of HudType. To be called before `AddTrackPos`.
  void SetUidAndType(int64_t uid, int type);
  // Adds rectangles to the group. `posType` is one of PosType, `offect` the distance from what is
  // followed; for `followPos` it is the place itself.
  void AddTrackPos(int posType, const std::vector<Ref<engine::Transform>>& rect,
                   engine::Vec3 offect);
  // Shows in the text how far the group is from a place.
  void SetDistence(const Ref<Vorn::UI::UText>& text, engine::Vec3 start);
  // Shows or hides the group. Only a visible one moves: at once, then in each frame.
  void SetHUDVisible(bool visible);
  void Tick(float deltaTime);

  // Forgets the group's rectangles, but not what it follows.
  void Clear();
  void Destroy() override;

  int64_t Index = 0;    // the number by which HudManager knows the group
  engine::Vec3 midVe1;  // the place of the thing that the group follows
  BOOST_DESCRIBE_CLASS(UpdateHUDScreenPosGroup, (IPoolElement), (Index, midVe1), (), ())

 private:
  struct Parm {
    std::vector<Weak<engine::Transform>> rect;
    engine::Vec3 offect;
    PosType posType;
    int missing = 0;  // how many rectangles have gone, as logged last
  };

  void FindAnchor();
  void RushEmptyDistence(engine::Vec3 position);

  int64_t uid_ = 0;
  HudType hudType_{};
  std::vector<Parm> rectList_;
  bool bUpdate_ = false;
  Weak<Vorn::UI::UText> distenceText_;
  engine::Vec3 startPos_;
};

}  // namespace client
