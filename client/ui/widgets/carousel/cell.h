#pragma once
#include "client/ui/widgets/lists/list_cell.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::UI {

// One cell of a carousel. Its animation "scroll" gives its look at each place of the view.
class Cell : public ListCell {
 public:
  struct AnimatorHash {
    static int Scroll();
  };

  // Places the cell, from 0 to 1 across the view. In the middle the cell tells the rules that it is
  // selected.
  void UpdatePosition(float position);

  virtual bool IsVisible() const;
  virtual void SetVisible(bool visible);

  Weak<engine::Animator> animator;
  BOOST_DESCRIBE_CLASS(Cell, (ListCell), (animator), (), ())

 protected:
  void onEnable() override;

 private:
  float currentPosition_ = 0;
};

}  // namespace client::Vorn::UI
