#pragma once
#include <deque>
#include <map>
#include <vector>

#include "client/castles/lcastle.h"
#include "client/castles/rcastle.h"
#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "client/scene/pools/split_actors.h"
#include "client/world/scene/ievent_cast_handler.h"
#include "engine/frame/interval.h"
#include "engine/frame/routine.h"

namespace client {

// How cities look, by the camera's height: up to `LeMaxExpandCity` the camera is in them, from
// `LeReplaceModel` on each is one model, which grows with the height from `LeScaleReplaceModel` on.
enum class LodChangeStates {
  None = 1,
  LeMinExpandCity = 2,
  LeMaxExpandCity = 3,
  LeReplaceModel = 4,
  LeScaleReplaceModel = 5,
  LeMax = 6
};
BOOST_DESCRIBE_ENUM(LodChangeStates, None, LeMinExpandCity, LeMaxExpandCity, LeReplaceModel,
                    LeScaleReplaceModel, LeMax)

// The castles on the world map, by their uids. Those up to `LocalCastles` are the rules' own:
// nothing on the map gives way to them.
//
// What all castles follow is worked out in `WantedLook`. Those in view show its changes a few in
// each frame, and the others when they come into view. The routines change what it depends on, and
// end when all castles show it.
class CastleManager : public ModuleManager<CastleManager>, public IEventCastHandler {
 public:
  static constexpr int PlayersCity = 101;  // the kind of players' cities
  static constexpr int64_t LocalCastles = 1000;

  // A castle that is to go, and whether another scene shows.
  struct DeleteCastleInfo {
    int64_t Uid = 0;
    bool IsTempScene = false;
  };

  void Made() override;
  void Start() override;
  void Tick(float deltaTime) override;
  void Update() override;
  void Destroy() override;

  // All castles (castle_manager.cpp). If one with this uid lives already, that is
  // answered, unchanged.
  Ref<LCastle> SpawnCastle(int64_t uid, int tid, bool isSelf, int castleType,
                           const Ref<engine::Transform>& parent, float scale, float scaleCollider);
  // Makes a castle at a place in its parent, if it has one. Radius 0 is the usual one.
  Ref<LCastle> SpawnCastle(int64_t castleId, int tabId, engine::Vec3 pos, bool isSelf,
                           int castleType, const Ref<engine::Transform>& parent, float scale,
                           float boxCollider, float visiualRadius);
  // Keeps scenery off the castle's ground.
  void UpdateCastleBlock(engine::Vec3 pos, int64_t castleId, float visiualRadius);
  // Hides a castle at once, and deletes it in one of the next frames. One that goes while another
  // scene shows is kept when that ends.
  void DeleteCastle(int64_t uid, bool tempScene);
  void DeleteCastleImmediate();  // deletes all castles that are to go
  void ClearAllCastle();
  void ClearCachePool();

  Ref<LCastle> GetLCastle(int64_t uid) const;
  Ref<RCastle> GetRCastle(int64_t uid) const;  // the view that shows a castle
  OrderedMap<int64_t, Ref<LCastle>> GetAllCaslte() const;
  engine::Vec3 GetCastleWorldPos(int64_t uid) const;  // the zero vector without a castle
  // How far a castle of this kind reaches in the view, as the rules tell.
  float GetCastleViewHalfSize(int castleType) const;
  bool IsCastleInGameViewPort(int64_t uid) const;
  bool IsCastleInViewPort(int64_t uid) const;
  bool GameViewPortContainsCastle() const;
  // The squared distance from the ground under the screen's centre to the nearest city of a player,
  // or -1 without any.
  float MinsqrDistanceInViewPort() const;
  engine::Routine RefreshCastleTitle();  // shows all titles anew, as the rules have new data
  void SetBuildingHit(int64_t uid);      // the castle's main building flashes

  bool OnCast(const Ref<engine::SceneObject>& go, Out<Ref<LActor>> castActor) override;
  bool OnCastArrar(const std::vector<Ref<engine::SceneObject>>& go,
                   std::vector<Ref<LActor>>& outActorList, Out<int> index, engine::Vec3 worldPos,
                   bool bRayCastAll) override;

  // What castles follow, and who is in view (castle_changes.cpp). The rules hear which castles
  // came and left: at once when the camera has moved, and with the next frame for any other
  // reason to look.
  CastleLook WantedLook() const;
  void OnCameraViewChange(const Ref<IMessage>& msg);
  void LookAtPlaces();  // to be called when a castle has another place, or another fog
  engine::Routine ExpandCastleProcess(float process);
  engine::Routine NotifyBuildingEnterCity(bool enterWorld);
  engine::Routine ScaleReplaceCastle();
  engine::Routine BanCastleLight(bool banLight);  // switches the night lights of all cities
  // While the player looks for a place, all castles show their ground.
  engine::Routine EnterCastlePlaceModel(bool enter);

  // How castles follow the camera's height (castle_heights.cpp)
  int GetCastleCityState() const;  // state of the cities, one of LodChangeStates
  bool IsLowOverCity() const;      // whether the gate and towers of a city can be tapped
  void OnCameraLodChange(const Ref<IMessage>& msg);
  void OnLodChange(const Ref<IMessage>& msg);
  void UpdateCastleExpandProcess(float fov);
  float GetCurCastleReplaceScale(int castleType) const;
  float CalReplaceScale(float rate, float fixOffset) const;

  // Where a castle may stand (castle_placement.cpp)
  // The ground that a castle keeps free: whether it is round, its size, and the model
  // that shows it.
  std::tuple<bool, int, std::string> GetPlaceCastleArena(int castleType, int tabId);
  int GetPlacingCastleArena(int castleType);
  void CacheCastleArenaConf();
  bool CheckVaildArena(const Ref<LCastle>& placing);
  // Whether no castle or army is in the way. Each of them shows whether it is.
  bool IsFreeOfOthers(const Ref<LCastle>& placing, engine::Vec3 place, float size) const;
  void OnCarry(const Ref<LCastle>& castle);  // the player begins to carry a castle, or has ended
  bool CheckCastleColliderIsInFog(engine::Vec2 center, float size) const;

  bool bBanBuildingLight = false;    // the night lights of cities are off
  bool bPlaceFortressModel = false;  // the player looks for a castle's place
  int citylodStates = static_cast<int>(LodChangeStates::LeMax);
  float cityExpandProcess = 100;  // 0: cities show whole, 100: as one building
  float curCameraFov = 0;         // the camera's height, from 0 at its lowest to 1
  // Band of camera heights from which the models of whole castles grow.
  float replaceModelLodLv = 0;
  BOOST_DESCRIBE_CLASS(CastleManager, (ModuleManager<CastleManager>, IEventCastHandler),
                       (PlayersCity, LocalCastles, bBanBuildingLight, bPlaceFortressModel,
                        citylodStates, cityExpandProcess, curCameraFov, replaceModelLodLv),
                       (), ())

 private:
  static constexpr int idleViews = 50;  // unused views that are kept of each kind

  void ProcessDeleteCastle();
  void Remove(DeleteCastleInfo info);
  void FreeTile(const Ref<RCastle>& view);
  void OnFogChange(engine::Rect area, bool isClear);
  void TellWhoCameAndLeft();
  void CheckPlacing();
  void NoteChanges();
  void AllWait();
  void ShowChanges();
  void EnterWorldLook();
  void EnterCities(float fov);

  SplitActors<int64_t, LCastle, RCastle> castles_{"UnUsed Castle", idleViews};
  Weak<engine::Transform> root_;                      // parent of the castles' views
  Weak<engine::Transform> keptRoot_;                  // parent of views that outlive their scene
  OrderedMap<int64_t, DeleteCastleInfo> waitDelete_;  // castles that are to go, by uid
  engine::Interval deadlines_{10};
  Delegate<float(int castleType)> getCastleViewHalfSize_;
  bool hasNewPlaces_ = false;  // a castle may have come into view or left it
  int fogChanges_ = 0;
  Ref<LCastle> carried_;
  int lastViewChange_ = -1;  // frame in which the rules last heard of castles that came or left
  std::deque<int> untold_;   // events of the camera's way that the rules have yet to hear
  CastleLook look_;          // look of all castles but those that wait for their turn
  OrderedMap<int64_t, bool> waitShow_;      // castles that wait for their turn, by uid
  int turnsFrame_ = -1, turnsLeft_ = 0;     // how many castles may still change in this frame
  std::map<int, std::vector<int>> arenas_;  // what the rules say of a castle's ground, by its kind
};

BOOST_DESCRIBE_STRUCT(CastleManager::DeleteCastleInfo, (), (Uid, IsTempScene))

}  // namespace client
