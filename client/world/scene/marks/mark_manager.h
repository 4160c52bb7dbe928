#pragma once
#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "client/scene/pools/split_actors.h"
#include "client/world/scene/ievent_cast_handler.h"
#include "client/world/scene/marks/rmark.h"

namespace client {

// Owns the marks on the world map.
class MarkManager : public ModuleManager<MarkManager>, public IEventCastHandler {
 public:
  void Made() override;
  void Tick(float deltaTime) override;
  void Update() override;
  void Destroy() override;

  // Makes a mark. If one with this uid lives already, that is answered, unchanged.
  Ref<LMark> SpawnMark(int64_t uid, int tabId, engine::Vec2 pos, int markType, bool isPlaceState);
  void DeleteMark(int64_t uid);
  // Places of the sign, and of what hangs on it; zero until the sign has been loaded.
  engine::Vec3 GetMarkWorldPos(int64_t uid) const;
  engine::Vec3 GetMarkBandPos(int64_t uid) const;
  void OnCameraLodChange(const Ref<IMessage>& msg);
  OrderedMap<int64_t, Ref<RMark>> _aliveRMarks() const;

  // Fingers reach marks that are being placed.
  bool OnCast(const Ref<engine::SceneObject>& go, Out<Ref<LActor>> castLMark) override;
  bool OnCastArrar(const std::vector<Ref<engine::SceneObject>>& go,
                   std::vector<Ref<LActor>>& outActorList, Out<int> index, engine::Vec3 worldPos,
                   bool bRayCastAll) override;
  BOOST_DESCRIBE_CLASS(MarkManager, (ModuleManager<MarkManager>, IEventCastHandler), (), (), ())

 private:
  void ScaleMarks(float progress);

  SplitActors<int64_t, LMark, RMark> marks_{"Unused Mark"};
  Weak<engine::Transform> root_;
  float curFov_ = -1;  // the camera's height, from 0 to 1; -1 until it is told
};

}  // namespace client
