#pragma once
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/class_table.h"

namespace client::Vorn::ShootingGame {

// A buff that the player has gathered in the maze. It has its arguments under the names by which
// the rules know them. Most maze buffs make no sound of their own.
class MazeBuff : public BaseBuffObj {
 public:
  void DoStart() override;
  void ReadArgs() override;

  int data1 = 0, data2 = 0, data3 = 0, data4 = 0, data5 = 0;
  BOOST_DESCRIBE_CLASS(MazeBuff, (BaseBuffObj), (data1, data2, data3, data4, data5), (), ())
};

}  // namespace client::Vorn::ShootingGame
