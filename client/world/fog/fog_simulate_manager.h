#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/world/fog/fog_simulate_task.h"

namespace client {

// The player's scouting armies, each with one task. A point that several hold open closes when the
// last one leaves it.
class FogSimulateManager : public IFakeFogManager {
 public:
  // `covertFactor`: the side of a fog point in world units.
  FogSimulateManager(Ref<WorldFogData> fogData, int covertFactor, UpdateFogHandler hander);

  // Gives an army a task, as ILegionSimulate tells. The new task takes over what the army holds
  // open already.
  void CreateScoutTask(int64_t uid, std::vector<engine::Vec2> legionPath, float speed, float radius,
                       float totalTime, float passTime, bool bTemp);
  void DelTask(int64_t uid);
  void LookAgain();  // explores anew after the server has told all fog

  void UpdateFogState(std::vector<engine::Vec2i> fogVec, bool fogState, bool permanents);
  bool CheckFogInTempUnCover(int x, int y) const override;
  std::vector<engine::Vec2i> TempUnCover() const override;
  void FogDataUpdate(int x, int y, bool isFog, bool permanent) override;
  void Destory() override;

  // Tells where changes of the fog go from now on.
  void SetUpdateHander(UpdateFogHandler hander);
  BOOST_DESCRIBE_CLASS(FogSimulateManager, (IFakeFogManager), (), (), ())

 private:
  Ref<WorldFogData> fogData_;
  OrderedMap<int64_t, Ref<FogSimulateTask>> fogTaskDic_;
  OrderedMap<engine::Vec2i, int> tempUnCoverFogRef_;  // how many armies hold a point open
  int worldServerFactor_;
};

}  // namespace client
