#pragma once
#include "client/ui/widgets/lists/cell_calls.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::UI {

// One cell of a carousel. Its animation "scroll" gives its look at each place of the view.
class Cell : public engine::Component {
 public:
  struct AnimatorHash {
    static int Scroll();
  };

  void ToBindLuaTable(const CallLua_trans_obj& bind);
  void UpdateContent(int itemData);
  // From 0 to 1 across the view. In the middle it tells the rules that it is selected.
  void UpdatePosition(float position);

  virtual bool IsVisible() const;
  virtual void SetVisible(bool visible);

  Weak<engine::Animator> animator;
  int Index = -1;  // the item that it shows, from 0
  CellRules rules;
  BOOST_DESCRIBE_CLASS(Cell, (engine::Component), (animator), (), (rules))

 protected:
  void onEnable() override;
  void onDestroy() override;

 private:
  int currIndex_ = 0;  // what the rules know the item by
  float currentPosition_ = 0;
};

}  // namespace client::Vorn::UI
