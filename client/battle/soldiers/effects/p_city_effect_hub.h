#pragma once
#include <optional>

#include "client/battle/armies/build_fight_data.h"
#include "client/battle/soldiers/actors/target_listeners.h"
#include "client/battle/soldiers/effects/p_effect_hub.h"
#include "engine/base/describe.h"

namespace client {

class LCityBuilding;
class Soldier;

namespace Parallal {

// Fires back from a building of an attacked castle: at one soldier of the army, as long as
// he lives, then at another. Other nodes of the castle's model turn to the army meanwhile.
class PCityEffectHub : public PEffectHub, public ITargetDisAble, public ITargetPosChange {
 public:
  DEFINE_NESTED_ENUM(PlayStage, Playing, WaitFindObj, Stop)

  explicit PCityEffectHub(const Ref<HubDataPtr>& dataptr);

  // Sets whose fight it is: the uid of the attacked castle, its enemy, and the castle
  // that owns the building.
  void InitEnmyUid(int64_t uid, int64_t enmyUid, int64_t haveObjUid);
  void InitBuildPlayData(const BuildFightData& data);
  void ChangeMainEnemy(int64_t uid);
  void PlayAnim();  // firing begins as soon as the building's node is there
  // Whether it is to fire from the main building of a castle that has none.
  bool LacksKeep() const;
  void TickFightCity();
  void CheckToPlayAnim();

  // The enemy at which the building fires.
  void FindEnmySolider();
  void SetEnumPos();
  engine::Vec3 GetEnmyPos() const override;
  void TargetDisAble() override;
  void TargetPosChange(engine::Vec3 pos) override;

  // Nodes of this name, all or only the first: below the node that fires, or without
  // `root` in the castle's whole model.
  std::vector<Ref<engine::Transform>> GetTrans(const Ref<engine::Transform>& root,
                                               const std::string& name, bool isAll) const;

  void Disable() override;
  void Destroy() override;

  PlayStage playStage = PlayStage::Stop;
  BOOST_DESCRIBE_CLASS(PCityEffectHub, (PEffectHub, ITargetDisAble, ITargetPosChange), (playStage),
                       (), ())

 private:
  void DetachSoldier();
  void ClearData();
  void FindHang();
  bool HasNode() const;
  void LoseNode();
  void SearchAnew();
  Ref<LCityBuilding> Keep() const;
  Ref<engine::Transform> MainBuilding() const;
  void SetHangTran(const Ref<engine::Transform>& node);
  void InitDir();
  void TurnX(const Ref<engine::Transform>& node, float off) const;
  void TurnY(const Ref<engine::Transform>& node, engine::Vec3 army) const;
  void TurnZ(const Ref<engine::Transform>& node, float off) const;

  std::optional<BuildFightData> buildData_;
  int64_t uid_ = 0, enmyUid_ = 0, haveObjUid_ = 0;
  const Ref<TransAgent> parentAgent_ = New<TransAgent>();  // stands where the firing node does
  Weak<engine::Transform> hangTrans_;
  struct TurnNode {
    Weak<engine::Transform> node;
    engine::Quat rest;  // the rotation before and after the fight
  };
  std::vector<TurnNode> turnTrans_;
  engine::Vec3 initQua_;  // degrees of the first turning node before the fight
  float nextSearch_ = 0;  // game time of the next search for the node
  int findTick_ = 0;      // ticks since the latest search, for the rules
  Ref<Soldier> enmyObj_;
};

}  // namespace Parallal
}  // namespace client
