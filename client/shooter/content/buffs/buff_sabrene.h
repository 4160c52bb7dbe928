#pragma once
#include "client/shooter/content/base_buff_obj.h"
#include "client/ui/widgets/uimage.h"
#include "engine/frame/routine.h"

namespace client::Vorn::ShootingGame {

// A mark above an enemy's life bar that grows with each hit, and bursts when it is full.
class BuffSabrene : public BaseBuffObj {
 public:
  void DoStart() override;
  void UpdateStack(int add) override;
  void DoDestroy() override;

  int configDamagePer = 0, configFixedDamage = 0;  // set by the skill that gives the mark
  int maxStack = 0;
  float configLogicRadius = 1, configEffectTime = 2;  // reach and seconds of the burst
  std::string configPrefabPath1 = "Models/Prefabs/gfx_0440_xhero_skill_bomb2";
  std::string audioPath3 = "Audio/shoot_role0440_skill2_3";
  Weak<UI::UImage> image;
  BOOST_DESCRIBE_CLASS(BuffSabrene, (BaseBuffObj),
                       (configDamagePer, configFixedDamage, maxStack, configLogicRadius,
                        configEffectTime, configPrefabPath1, audioPath3, image),
                       (), ())

 private:
  Ref<UI::UImage> PlaceOfMark() const;  // the place above the life bar that the rules show now
  void ShowMark();
  void HideMark();
  engine::Routine AwaitBar();
};

}  // namespace client::Vorn::ShootingGame
