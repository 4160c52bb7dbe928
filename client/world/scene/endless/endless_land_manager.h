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

  // Makes a block. If one with this uid lives already, that is answered, unchanged.
  Ref<LEndlessLandBlock> SpawnEndlessBlock(int uid, int posIndex, engine::Vec3 pos, bool isSelf);
  void DeleteEndlessBlock(int uid);
  bool CheckInEndless() const;  // whether there are blocks

  void SetLegionByUid(int uid, int64_t legionUid);
  void ExchangeBlockLegion(int uid1, int uid2);
  // Whether the player has as many legions as he may.
  bool LegionMax() const;
  void SetLegionNumMax(bool max);

  void ChangeBlockSelect(int uid);  // selects a block; uid 0 selects none
  void SetBlockVisible(bool visible, bool onlyHideEnemy);
  // Empties all blocks and selects none. What shows stays until it changes.
  void ResetAllBlocks();
  // Whether a place lies in a block of the player's own.
  bool CheckPointInBounds(engine::Vec3 pos) const;

  bool OnCast(const Ref<engine::SceneObject>& go, Out<Ref<LActor>> castObj) override;
  // Finds nothing: blocks are found one at a time.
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
