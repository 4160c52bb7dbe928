#pragma once
#include <map>

#include "client/battle/soldiers/tracks/track_job.h"
#include "client/core/collections/ordered_map.h"
#include "client/core/manager_base.h"

namespace client {

// The footprints that marching soldiers leave, while the quality allows any. The
// armies' module starts this manager, gives it its frames and ends it.
class TrackManager : public ManagerBase<TrackManager> {
 public:
  void Start();
  void Tick(float deltaTime) override;
  void Update() override;
  void Destroy() override;
  void OnGameQualityChange();

  // Which footprints a kind of soldier leaves, and every how many seconds.
  TrackType GetTrackTypeBySoldierType(int soldierType);
  float GetSpwanTrackDelay(int soldierType);
  // Leaves a footprint; `type` is a TrackType.
  void SpwanTrack(int type, engine::Vec3 position, engine::Quat rotation);
  void ChangeGlobalScale(float scale);
  void ClearAll();
  BOOST_DESCRIBE_CLASS(TrackManager, (ManagerBase<TrackManager>), (), (), ())

 private:
  bool isStart_ = false;
  OrderedMap<TrackType, Ref<TrackJob>> tracks_;
  // What the rules say of each kind of soldier, asked once.
  std::map<int, float> spwanDelays_;
  std::map<int, TrackType> soldierTrackTypes_;
  Delegate<bool(int trackType)> isTrackAvailable_;
};

}  // namespace client
