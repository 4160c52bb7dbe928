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

// The armies on the world map, by their uids. The rules make and lead them; what names an unknown uid does
// nothing. Only a few armies begin to show in a frame.
class ArmManager : public ModuleManager<ArmManager>, public IEventCastHandler {
 public:
  void Made() override;
  void Start() override;
  void Tick(float deltaTime) override;
  void Update() override;
  void LateUpdate(float deltaTime) override;  // shows what rules and camera have changed
  void Destroy() override;

  // Registry (arm_manager.cpp). A uid that lives already answers its army, unchanged. An army consists of the
  // given roles, or of what its group of formations says. Directions lie on the ground.
  Ref<LArm> SpwanArm(int64_t uid, engine::Vec3 pos, ArmType type, int formatGroupId, int allCount,
                     int lostSoldier, bool isMySelf, engine::Vec2 dir, bool isStealth,
                     const std::vector<int>& heroData, int weaponID,
                     const std::vector<int>& roleIds, const std::vector<int>& roleTypes,
                     const std::vector<int>& roleCounts);
  Ref<LArm> SpwanArmByForamt(int64_t uid, engine::Vec3 pos, ArmType type, int formatGroupId,
                             int allCount, int lostSoldier, bool isMySelf, engine::Vec2 dir,
                             bool isStealth);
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
  void DeleteArm(int64_t uid);  // before the next picture
  void DeleteArmAtOnce(int64_t uid);
  void DeletaAllArm();
  void DestroyAllArm();

  Ref<LArm> GetArmy(int64_t uid) const;
  Ref<RArm> GetRArmy(int64_t uid) const;              // what shows it
  engine::Vec3 GetArmPos(int64_t uid) const;          // zero without an army
  OrderedMap<int64_t, Ref<LArm>> GetAllLarm() const;  // the player's own first
  bool IsArmShowHud(int64_t uid) const;
  Ref<engine::Transform> GetArmRoot() const;
  Ref<RArmGroup> GetRarmGroup();
  void ReceiveRarmGroup(const Ref<RArmGroup>& group);
  bool IsShowAudio() const;                      // battles are heard
  bool IsBuildStage() const;                     // the player builds
  engine::Vec3 GetPosWithId(int standId) const;  // a point of the grid on which soldiers stand
  void DebugShowArmyDetail(const std::string& uid) const;

  // How closely armies show, by the bands of camera heights (arm_levels.cpp).
  void Init();
  Format GetArmCurrForamtLevel(ArmType type) const;
  int GetDisbaleLodLevel() const;  // the band from which players' armies show no soldiers
  void SetArmScale(float scale);
  void SetToSimple(bool isSimple);
  float GetSoliderShowTime() const;  // seconds in which soldiers appear and disappear
  float GetSoliderHideTime() const;
  engine::Color GetLodModelColor(bool isMyself) const;
  std::string _lodModelPath() const;  // of the models that stand for far armies
  void _lodModelPath(const std::string& path);
  float lodScale() const;  // of these
  bool IsArmInCamera(const engine::Rect& rect) const;
  void RushScale(LodChangeBehaviourEnum kind, const Ref<ActionReslut>& result);
  void OnLodChange(LodChangeBehaviourEnum kind, const Ref<ActionReslut>& result);
  void OnCameraLodChange(const Ref<IMessage>& msg);
  void OnCameraViewChange(const Ref<IMessage>& msg);
  void ResigionFog(engine::Rect rect, bool isOpen);

  // Fingers, and the ground that armies keep free of castles (arm_touch.cpp).
  bool GetIsCanDrag(int64_t uid, bool isArm);  // the rules tell; also of castles
  bool OnCast(const Ref<engine::SceneObject>& go, Out<Ref<LActor>> army) override;
  bool OnCastByPos(engine::Vec3 worldPos, Out<Ref<LActor>> army) const;
  bool OnCastArrar(const std::vector<Ref<engine::SceneObject>>& go,
                   std::vector<Ref<LActor>>& outActorList, Out<int> index, engine::Vec3 worldPos,
                   bool bRayCastAll) override;
  void EnterArmyCollisionModel(bool enter);
  std::tuple<bool, int, std::string> GetPlaceArmArena(int castleType, int tabId);
  // True when no army is in its way. Each shows whether it is.
  bool CheckIntersectWithCastle(engine::Vec3 castlePos, float castleSize);
  bool CheckIntersectWithCastle(const Ref<LArm>& army, engine::Vec3 castlePos, float castleSize);

  bool isWorldStage = true;          // otherwise the player builds
  bool bPlaceFortressModel = false;  // the player looks for a place for a castle
  bool isSimple = false;             // soldiers stand as the simplest list says
  int defautArmLayer = 0;            // on which armies are drawn
  float soldierScale = 1;
  // By uid: the player's own armies, those of others, and what shows them.
  OrderedMap<int64_t, Ref<LArm>> _aliveMyLArm, _aliveLArm;
  OrderedMap<int64_t, Ref<RArm>> _aliveRArm;
  BOOST_DESCRIBE_CLASS(ArmManager, (ModuleManager<ArmManager>, IEventCastHandler),
                       (isWorldStage, bPlaceFortressModel, isSimple, defautArmLayer, soldierScale,
                        _aliveMyLArm, _aliveLArm, _aliveRArm),
                       (), ())

 private:
  void ScaleFarModels(float progress);

  // What an army consists of.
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
  // One that fails costs only itself, and each may go on the way.
  template <class Armies, class Act>
  static void ForEach(const Armies& armies, Act act) {
    for (const auto& [uid, army] : armies) {
      engine::guarded("ArmManager", [&] { act(*Ref(army)); });
    }
  }
  // The player's own first.
  template <class Act>
  void ForArmies(Act act) const {
    ForEach(_aliveMyLArm, act);
    ForEach(_aliveLArm, act);
  }

  Weak<engine::Transform> root_;
  Ref<ObjectPoolManager<LArm>> lArmPool_;
  Ref<ActorPoolKeyManager<ArmType>> armPool_;
  Ref<ObjectPoolManager<RArmGroup>> armGroupPool_;
  std::set<int64_t> deleteHash_;               // that go before the next picture
  OrderedMap<int64_t, Ref<RArm>> delayRArms_;  // that are to show

  std::map<ArmType, Format> typeFormat_;
  int currLod_ = -1;                          // the band; -1 before the first
  int farOfPlayers_ = 0, farOfMonsters_ = 0;  // from these bands on they show no soldiers
  int formationLodest_ = 0, formationLod_ = 0;
  std::string lodModelPath_;
  float soldierShowTime_ = 0, soldierHideTime_ = 0, lodScale_ = 0;
  std::vector<int> scaleActions_, levelActions_;  // our numbers at LodManager, by band
  Delegate<void(bool)> simpleModeFun_;
  // Since the last frame
  bool hasNewScale_ = false, hasNewLevel_ = false, hasNewView_ = false;
  bool isShowAudio_ = true;  // as of the last frame

  Delegate<bool(int64_t uid, bool isArm)> isCanDrag_;
  std::map<int, std::vector<int>> arenas_;  // by kind: what the rules say of its ground
};

}  // namespace client
