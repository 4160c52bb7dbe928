#pragma once
#include "client/world/fog/fog_simulate_manager.h"
#include "client/world/fog/ilegion_simulate.h"

namespace client {

// Serves the rules while the world doesn't show: changes are kept as the server's, and nothing is
// drawn. Made by BigworldFogManager::CreateOfflineFogManager.
class OfflineFogManager : public Object, public ILegionSimulate {
 public:
  OfflineFogManager(Ref<WorldFogData> fogdata, Ref<FogSimulateManager> simluateMgr);
  void Destroy();

  void CreateScoutTask(int64_t uid, std::vector<engine::Vec2> legionPath, float speed, float radius,
                       float totalTime, float passTime, bool bTemp) override;
  void DelScoutTask(int64_t uid) override;
  void CancelExploreFog(int64_t id) override;
  void ExploreFog(int64_t id, engine::Vec2 fogAreaCenter, engine::Vec2 fogSize) override;
  // Clears the block of that size in which the point lies. Always answers false.
  bool UnCoverNotReachableFog(engine::Vec2i fogVec, int fogscoutArena, int ServerCount) override;
  engine::Vec2i FindNearFogPos(engine::Vec2i serverFogPos,
                               std::vector<engine::RectInt> otherExploreRect) override;
  void SetFogs(std::vector<engine::Vec2i> fogPoses, bool isFog, bool permanents) override;
  BOOST_DESCRIBE_CLASS(OfflineFogManager, (Object), (), (), ())

 private:
  Ref<WorldFogData> worldFogData_;
  Ref<FogSimulateManager> localFogSimualteService_;
};

}  // namespace client
