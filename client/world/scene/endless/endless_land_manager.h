#pragma once
#include "client/core/module_manager.h"
#include "client/scene/pools/split_actors.h"
#include "client/world/scene/endless/rendless_land_block.h"
#include "client/world/scene/ievent_cast_handler.h"

namespace client {

// Owns the blocks of the endless land, one of which may be selected.
class EndlessLandManager : public ModuleManager<EndlessLandManager>, public IEventCastHandler {
 public:
  void Made() override;
  void Destroy() override;

  // A uid that lives already answers its block, unchanged.
  Ref<LEndlessLandBlock> SpawnEndlessBlock(int uid, int posIndex, engine::Vec3 pos, bool isSelf);
  void DeleteEndlessBlock(int uid);
  bool CheckInEndless() const;  // there are blocks

  void SetLegionByUid(int uid, int64_t legionUid);
  void ExchangeBlockLegion(int uid1, int uid2);
  // The player can't have more.
  bool LegionMax() const;
  void SetLegionNumMax(bool max);

  void ChangeBlockSelect(int uid);  // 0 for none
  void SetBlockVisible(bool visible, bool onlyHideEnemy);
  // All are empty and none is selected. What shows stays until it changes.
  void ResetAllBlocks();
  bool CheckPointInBounds(engine::Vec3 pos) const;  // of any block of the player's own

  bool OnCast(const Ref<engine::SceneObject>& go, Out<Ref<LActor>> castObj) override;
  // Never: blocks are found one at a time.
  bool OnCastArrar(const std::vector<Ref<engine::SceneObject>>& go,
                   std::vector<Ref<LActor>>& outActorList, Out<int> index, engine::Vec3 worldPos,
                   bool bRayCastAll) override;
  BOOST_DESCRIBE_CLASS(EndlessLandManager, (ModuleManager<EndlessLandManager>, IEventCastHandler),
                       (), (), ())

 private:
  SplitActors<int, LEndlessLandBlock, REndlessLandBlock> blocks_{"Unused EndlessBlock"};
  Weak<engine::Transform> root_;
  int curSelectBlockUid_ = 0;
  bool legionMax_ = false;
};

}  // namespace client
