#pragma once
#include <limits>
#include <map>
#include <optional>
#include <vector>

#include "client/core/collections/live_list.h"
#include "client/core/collections/live_map.h"
#include "client/core/game_define.h"
#include "client/core/module_manager.h"
#include "client/scene/camera_messages.h"
#include "client/scene/lod/lod_change_action.h"
#include "client/scene/lod/map_actor.h"

namespace client {

class MapTreeActor;

// When a LodChangeAction works out its result: as the camera enters a band, moves in it, or leaves
// it.
BOOST_DEFINE_ENUM_CLASS(LodState, Enter, In, Leave)

// Turns the height of the world's camera into a band of detail, and tells every kind of
// actor how it shows there. Beside the bands it follows a finer ladder of height
// points, at which map objects change their model (LodAdapterManager).
class LodManager : public ModuleManager<LodManager> {
 public:
  // The actions of a band in the order of the map's kinds. An entry may be none.
  using Actions = LiveList<Ref<LodChangeAction>>;
  using ActorActions = LiveMap<GameDefine::LodActorType, Ref<LodChangeAction>>;

  void Start() override;
  void Destroy() override;
  void InitalLodActions();
  void FollowCamera();  // called by the camera at the end of its way in a frame

  // The present band. While a dive runs it is the one in which the dive will end.
  std::optional<LodData> GetCurLod() const;
  int GetCurLodID() const;  // id of the band entered last

  // Actions for moving actors: first a band gets its action for a kind, then actors of that
  // kind subscribe. The answer is the subscription's id, 0 when there is no such action.
  void InitScaleAction(int lodId, GameDefine::LodActorType type, float min, float max);
  void InitReplaceAction(int lodId, GameDefine::LodActorType type,
                         const std::string& replacePrefabName);
  int RegisterActionActor(int lodId, GameDefine::LodActorType type, const LodSubscriber& callBack);
  void UnregisterActionActor(int lodId, GameDefine::LodActorType type, int id);

  // Actions for objects of the map.
  void CalLodCurBehavious(const Ref<MapTreeActor>& actor);
  bool IsActorVisible(int mapActorId) const;

  // Changes of the band are ignored, once the first band is known.
  bool IsIgnoreUpdateMessage = false;

  // Actions by band, for kinds of the map and of moving actors, and the places of the
  // map's kinds by id.
  Ref<LiveMap<int, Ref<Actions>>> _lodChangeEvents = New<LiveMap<int, Ref<Actions>>>();
  Ref<LiveMap<int, Ref<ActorActions>>> _actorChangeEvent = New<LiveMap<int, Ref<ActorActions>>>();
  Ref<LiveMap<int, int>> _idIdxDic = New<LiveMap<int, int>>();
  BOOST_DESCRIBE_CLASS(LodManager, (ModuleManager<LodManager>),
                       (IsIgnoreUpdateMessage, _lodChangeEvents, _actorChangeEvent, _idIdxDic), (),
                       ())

 private:
  using Band = std::optional<LodData>;

  bool FindBand();
  void PassBands(float height, bool rises);
  void PassPoints(float height);
  void EnterFirst(const LodData& band);
  void OnChangeLod(const LodData& from, const LodData& to);
  void OnInLod(const LodData& band);
  void TellScenery();
  void UpdateLodShadowOp(const LodData& band);
  void SwitchAnimations(const LodData& band);
  void SendLodChangeEvent(int lodId);

  void OnCameraDive(const Ref<IMessage>& message);
  Band GetLodDataByHeight(float height) const;

  Ref<LodChangeAction> ActionOf(int lodId, GameDefine::LodActorType type) const;
  void RegisterAction(int lodId, GameDefine::LodActorType type, const Ref<LodChangeAction>& action);
  Ref<LodChangeAction> ActionOfKind(int mapActorId, int lodId) const;
  // How a kind shows in a band. When the band has no action for the kind, it shows as
  // the bands below have made it, wherever the camera came from.
  Ref<ActionReslut> LookOfKind(int mapActorId, int lodId) const;

  bool isInit_ = false;
  std::vector<LodData> bands_;
  std::vector<LodResLodData> points_;
  std::vector<int> changingKinds_;  // kinds that change their model at height points
  std::map<GameDefine::LodActorType, Ref<ActionReslut>> actorResults_;

  float lastHeight_ = 0;
  float seenHeight_ = 0;  // the camera's height in the last frame
  Band lastBand_;
  // Results that the scenery hasn't heard yet.
  std::vector<std::pair<Ref<LodChangeAction>, LodState>> reports_;
  int lastLodId_ = 0;
  // The band that was told last. A dive tells of its target, which another mode's camera may be the
  // only one to reach. Each world begins with telling one, since listeners may have stayed from the
  // last world.
  std::optional<int> toldLodId_;
  int lastPoint_ = 0;  // the highest height point below the camera
  int nextSubscription_ = std::numeric_limits<int>::min();
  Ref<LodIdChange> idChange_ = New<LodIdChange>();

  bool isCameraDive_ = false;
  Band diveTarget_;
  bool isLockLodMsg_ = false;  // the rules don't want to hear of bands
};

}  // namespace client
