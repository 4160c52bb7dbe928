#pragma once
#include <map>
#include <set>
#include <vector>

#include "client/battle/armies/larm.h"
#include "client/battle/armies/rarm.h"
#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "client/core/pools/actor_pool_key_manager.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/scene/lod/lod_change_action.h"
#include "client/world/scene/ievent_cast_handler.h"

namespace client {

// The armies on the world map, by their uids. The rules make and lead them. Calls with
// an unknown uid do nothing. Only a few armies begin to show in one frame.
class ArmManager : public ModuleManager<ArmManager>, public IEventCastHandler {
 public:
  void Made() override;
  void Start() override;
  void Tick(float deltaTime) override;
  void Update() override;
  void LateUpdate(float deltaTime) override;  // shows what rules and camera have changed
  void Destroy() override;

  // The registry of armies (arm_manager.cpp). Making an army whose uid lives already
  // answers that army, unchanged. An army consists of the given roles, or of what its
  // group of formations says. Directions lie on the ground.
  Ref<LArm> SpwanArm(int64_t uid, engine::Vec3 pos, ArmType type, int formatGroupId, int allCount,
                     int lostSoldier, bool isMySelf, engine::Vec2 dir, bool isStealth,
                     const std::vector<int>& heroData, int weaponID,
                     const std::vector<int>& roleIds, const std::vector<int>& roleTypes,
                     const std::vector<int>& roleCounts);
  Ref<LArm> SpwanArmByForamt(int64_t uid, engine::Vec3 pos, ArmType type, int formatGroupId,
                             int allCount, int lostSoldier, bool isMySelf, engine::Vec2 dir,
                             bool isStealth);
  // The men of each formation. ShareMen answers as many as there are, the other one rounds equal
  // shares up.
  std::vector<int> ShareMen(int formatGroupId, int allCount) const;
  std::vector<int> GetCountArrayByFormat(int formatGroupId, int allCount) const;
  void UpdateArm(int64_t uid, const std::vector<int>& formatID, const std::vector<int>& allCount,
                 int lostCount, int formatGroupId, const std::vector<int>& heroID, int weaponID,
                 const std::vector<int>& roleIds, const std::vector<int>& roleTypes,
                 const std::vector<int>& roleCounts);
  void MoveArmy(int64_t uid, const std::vector<engine::Vec2>& points, float speed, double beginTime,
                double totalTime);
  void StopArmy(int64_t uid, engine::Vec2 point, float speed);
  void ArmyJumpToPos(int64_t uid, engine::Vec2 point);
  void UpdateArmyBlood(int64_t uid, int blood);
  void ChangeToDeathStatue(int64_t uid, const std::string& foramtid,
                           const std::vector<int>& roleIds, const std::vector<int>& roleTypes,
                           const std::vector<int>& roleCounts, const std::vector<int>& heroID);
  void PlayAllSoldierDeath(int64_t uid);
  void DeleteArmSoldier(int64_t uid);
  void SetArmLayer(int64_t uid, int layer);
  void DeleteArm(int64_t uid);  // the army goes before the next picture
  void DeleteArmAtOnce(int64_t uid);
  void DeletaAllArm();
  void DestroyAllArm();

  bool IsThere(int64_t uid) const;  // false for an army that only waits to go
  Ref<LArm> GetArmy(int64_t uid) const;
  Ref<RArm> GetRArmy(int64_t uid) const;  // the view that shows the army
  // The army for an order of the rules, and its view. The rules are told when there never was such
  // an army.
  Ref<LArm> Ordered(int64_t uid) const;
  Ref<RArm> OrderedView(int64_t uid) const;
  engine::Vec3 GetArmPos(int64_t uid) const;          // the army's place, zero for an unknown uid
  OrderedMap<int64_t, Ref<LArm>> GetAllLarm() const;  // all armies, the player's own first
  bool IsArmShowHud(int64_t uid) const;
  Ref<engine::Transform> GetArmRoot() const;
  Ref<RArmGroup> GetRarmGroup();
  void ReceiveRarmGroup(const Ref<RArmGroup>& group);
  bool IsShowAudio() const;                      // whether battles are heard
  bool IsBuildStage() const;                     // whether the player builds in a city
  engine::Vec3 GetPosWithId(int standId) const;  // a point of the grid on which soldiers stand
  void DebugShowArmyDetail(const std::string& uid) const;

  // How closely armies show, by the bands of camera heights (arm_levels.cpp).
  void Init();
  Format GetArmCurrForamtLevel(ArmType type) const;
  int GetDisbaleLodLevel() const;  // the band from which players' armies show no soldiers
  void SetArmScale(float scale);
  void SetToSimple(bool isSimple);
  // The seconds in which soldiers appear, and those in which they disappear.
  float GetSoliderShowTime() const;
  float GetSoliderHideTime() const;
  engine::Color GetLodModelColor(bool isMyself) const;
  // The path of the model that stands for a far army, and the scale of these models.
  std::string _lodModelPath() const;
  void _lodModelPath(const std::string& path);
  float lodScale() const;
  bool IsArmInCamera(const engine::Rect& rect) const;
  void RushScale(LodChangeBehaviourEnum kind, const Ref<ActionReslut>& result);
  void OnLodChange(LodChangeBehaviourEnum kind, const Ref<ActionReslut>& result);
  void OnCameraLodChange(const Ref<IMessage>& msg);
  void OnCameraViewChange(const Ref<IMessage>& msg);
  void ResigionFog(engine::Rect rect, bool isOpen);

  // Fingers on armies, and the ground that armies keep free of castles (arm_touch.cpp).
  // The rules tell whether the player can drag an army or castle.
  bool GetIsCanDrag(int64_t uid, bool isArm);
  bool OnCast(const Ref<engine::SceneObject>& go, Out<Ref<LActor>> army) override;
  bool OnCastByPos(engine::Vec3 worldPos, Out<Ref<LActor>> army) const;
  bool OnCastArrar(const std::vector<Ref<engine::SceneObject>>& go,
                   std::vector<Ref<LActor>>& outActorList, Out<int> index, engine::Vec3 worldPos,
                   bool bRayCastAll) override;
  void EnterArmyCollisionModel(bool enter);
  std::tuple<bool, int, std::string> GetPlaceArmArena(int castleType, int tabId);
  // True when no army is in the way of a castle at this place. Each army shows whether it is.
  bool CheckIntersectWithCastle(engine::Vec3 castlePos, float castleSize);
  bool CheckIntersectWithCastle(const Ref<LArm>& army, engine::Vec3 castlePos, float castleSize);

  bool isWorldStage = true;  // whether the player looks at the world map; false while he builds
  bool bPlaceFortressModel = false;  // the player looks for a place for a castle
  bool isSimple = false;             // soldiers stand as the simplest list of places says
  int defautArmLayer = 0;            // the layer on which armies are drawn
  float soldierScale = 1;
  // All armies by uid: the player's own, those of others, and the views that show them.
  OrderedMap<int64_t, Ref<LArm>> _aliveMyLArm, _aliveLArm;
  OrderedMap<int64_t, Ref<RArm>> _aliveRArm;
  BOOST_DESCRIBE_CLASS(ArmManager, (ModuleManager<ArmManager>, IEventCastHandler),
                       (isWorldStage, bPlaceFortressModel, isSimple, defautArmLayer, soldierScale,
                        _aliveMyLArm, _aliveLArm, _aliveRArm),
                       (), ())

 private:
  void ScaleFarModels(float progress);

  // The formations, soldiers and heroes of which an army consists.
  struct Men;

  Ref<LArm> Spwan(int64_t uid, engine::Vec3 pos, ArmType type, bool isMySelf, engine::Vec2 dir,
                  bool isStealth, const Men& men);
  Ref<RArm> GetNewArm(ArmType type);
  void InnerDeleteArm(int64_t uid);
  void ProcessDelayDelete();
  void ProcessDelaySpawn();
  void CreatCheckPlaceFort(const Ref<LArm>& army) const;
  void UnLoadSceneClearArmy(const Ref<IMessage>& msg);
  void CaculateCurrType();
  void ForgetLevels();
  void CacheCastleArenaConf();
  void OnGameQualityChange(const Ref<IMessage>& msg);
  void ShowAnew();
  // An army that fails doesn't keep the others from their turn, and each may go during its own.
  template <class Armies, class Act>
  static void ForEach(const Armies& armies, Act act) {
    for (const auto& [uid, army] : armies) {
      engine::guarded("ArmManager", [&] { act(*Ref(army)); });
    }
  }
  // Calls `act` for all armies, the player's own first.
  template <class Act>
  void ForArmies(Act act) const {
    ForEach(_aliveMyLArm, act);
    ForEach(_aliveLArm, act);
  }

  Weak<engine::Transform> root_;
  Ref<ObjectPoolManager<LArm>> lArmPool_;
  Ref<ActorPoolKeyManager<ArmType>> armPool_;
  Ref<ObjectPoolManager<RArmGroup>> armGroupPool_;
  std::set<int64_t> deleteHash_;               // armies that go before the next picture
  OrderedMap<int64_t, Ref<RArm>> delayRArms_;  // new armies that don't show yet

  std::map<ArmType, Format> typeFormat_;
  int currLod_ = -1;                          // the band of camera heights, -1 before the first
  int farOfPlayers_ = 0, farOfMonsters_ = 0;  // the bands from which armies show no soldiers
  int formationLodest_ = 0, formationLod_ = 0;
  std::string lodModelPath_;
  float soldierShowTime_ = 0, soldierHideTime_ = 0, lodScale_ = 0;
  std::vector<int> scaleActions_, levelActions_;  // our subscriptions at LodManager, by band
  Delegate<void(bool)> simpleModeFun_;
  // Whether the armies' scale, level of detail or view has changed since the last frame.
  bool hasNewScale_ = false, hasNewLevel_ = false, hasNewView_ = false;
  bool isShowAudio_ = true;  // whether battles were heard in the last frame

  Delegate<bool(int64_t uid, bool isArm)> isCanDrag_;
  // What the rules say of the ground that castles keep free, by the castle's kind.
  std::map<int, std::vector<int>> arenas_;
};

}  // namespace client
