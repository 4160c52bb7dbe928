#pragma once
#include "client/shooter/content/base_buff_obj.h"
#include "client/ui/widgets/uimage.h"

namespace client::Vorn::ShootingGame {

// A mark above its bearer's hit points that grows with each hit, and bursts when it is full.
class BuffSabrene : public BaseBuffObj {
 public:
  void DoStart() override;
  void UpdateStack(int add) override;
  void DoDestroy() override;

  int configDamagePer = 0, configFixedDamage = 0;  // by the skill that gives it
  Weak<UI::UImage> image;
  BOOST_DESCRIBE_CLASS(BuffSabrene, (BaseBuffObj), (configDamagePer, configFixedDamage, image), (),
                       ())

 private:
  Ref<UI::UImage> PlaceOfMark() const;  // above the hit points that the rules show now
  void HideMark();
};

}  // namespace client::Vorn::ShootingGame
