#pragma once
#include "client/world/fog/ifake_fog_manager.h"
#include "client/world/fog/world_fog_data.h"

namespace client {

// Holds squares around the places of an alliance open, as long as it has them.
class UnionFakeFogManager : public IFakeFogManager {
 public:
  explicit UnionFakeFogManager(UpdateFogHandler hander);

  // Hold squares around places open; `arena` is their side in world units. The first method only
  // remembers the points, for a fill of the mask that follows; the second shows the difference.
  void FillTempFogData(int arena, std::vector<engine::Vec2> tempData);
  void ChangePosArenaFogData(int arena, std::vector<engine::Vec2> newPos, bool permanent);

  bool CheckFogInTempUnCover(int x, int y) const override;
  std::vector<engine::Vec2i> TempUnCover() const override;
  void FogDataUpdate(int x, int y, bool isFog, bool permanent) override;
  void Destory() override;

  Ref<FogPointSet> tempFogData;  // points that are held open; none before the first fill
  BOOST_DESCRIBE_CLASS(UnionFakeFogManager, (IFakeFogManager), (tempFogData), (), ())

 private:
  // The points around the places that the server has under fog.
  Ref<FogPointSet> initTempList(int arena, const std::vector<engine::Vec2>& positions) const;
};

}  // namespace client
