// What lies under a point of the screen.
#include <algorithm>

#include "client/castles/castle_manager.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/endless/endless_land_manager.h"
#include "client/world/scene/marks/mark_manager.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Camera;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

namespace {

// For the world's camera only what lies above the ground plane counts.
bool AboveGround(const Ref<Camera>& camera) {
  return camera == CameraManager::Instance()->GetBigWorldCamera();
}

// Looks at a single layer, so objects of other layers can't hide what is sought. Without a camera
// the result is none and `point` keeps the value that the caller gave it.
Ref<SceneObject> Nearest(const Ref<Camera>& camera, Vec2 place, const char* layer, Vec3& point) {
  Ref<SceneObject> object;
  int mask = engine::Layers::bit(engine::Layers::number(layer));
  if (camera) {
    GameUtility::RayLineToScreen(camera, place, object, point, AboveGround(camera), mask);
  }
  return object;
}

// Turns a hit object into the actor that its manager knows for it. The manager is used only if it
// is alive; without an object or a manager, or when OnCast sets no actor, the result is none.
template <class Manager>
Ref<LActor> OwnerOf(const Ref<SceneObject>& object) {
  Ref<LActor> actor;
  Ref<Manager> manager = object ? Manager::InstanceIfAlive() : none;
  if (manager) manager->OnCast(object, actor);
  return actor;
}

// Puts a module at its place and replaces whatever stood there. A module that is in the list
// already isn't moved: one at place 0 that asks for 1 stays at 0. An index past the end, such as 3
// in a list of three, is logged and changes nothing.
template <class Handlers>
void Place(Handlers& handlers, const Ref<IEventCastHandler>& module, int index) {
  if (index < 0 || std::find(handlers.begin(), handlers.end(), module) != handlers.end()) return;
  if (index < std::ssize(handlers)) {
    handlers[index] = module;
    return;
  }
  Logger::LogError("BigWorldInputManager.RegisterEventModule: there is no place " +
                   std::to_string(index));
}

}  // namespace

// The first step that finds something decides the answer. Only the last one, the ground, writes a
// place into `rayPoint`, so with every other target it stays zero.
WorldRayTarget BigWorldInputManager::OnRayToWorld(const Ref<Camera>& camera, Vec2 screenPos,
                                                  std::vector<Ref<LActor>>& targetListActor,
                                                  Out<Vec3> rayPoint, bool canRayFog,
                                                  bool rayCastAll) {
  LUA_METHOD(OnRayToWorld, camera, screenPos, targetListActor, rayPoint, canRayFog, rayCastAll);
  *rayPoint = {};
  // A caller may hand in a list from an earlier touch. Marks and endless land are appended, so old
  // entries would otherwise stand before them.
  targetListActor.clear();
  if (Ref<LActor> mark = CheckRayInMarkActor(camera, screenPos)) {
    targetListActor.push_back(mark);
    return WorldRayTarget::Mark;
  }
  if (Ref<LActor> block = CheckRayInEndlessActor(camera, screenPos)) {
    targetListActor.push_back(block);
    return WorldRayTarget::EndlessActor;
  }
  // Fog ends the search with an empty list, which keeps actors beneath it out of reach. The false
  // makes this a question without a message.
  if (canRayFog && RayFog(camera, screenPos, false)) return WorldRayTarget::Fog;
  // The call fills the caller's list as well as deciding the branch.
  if (RayWorldGameActor(camera, screenPos, rayCastAll, targetListActor)) {
    return WorldRayTarget::WorldActor;
  }
  bool ground = RayToTerrian(camera, screenPos, rayPoint);
  return ground ? WorldRayTarget::Terrian : WorldRayTarget::None;
}

bool BigWorldInputManager::RayFog(const Ref<Camera>& camera, Vec2 screenPos, bool sendMsg) {
  LUA_METHOD(RayFog, camera, screenPos, sendMsg);
  // The fog manager isn't asked in other camera modes, where the answer is false and the search
  // goes on to the actors.
  return CameraManager::Instance()->GetCurCameraEnum() == CamEnum::BIGWORLD &&
         BigworldFogManager::Instance()->CheckRayOccFog(camera, screenPos, sendMsg);
}

Ref<LActor> BigWorldInputManager::CheckRayInMarkActor(const Ref<Camera>& camera, Vec2 screenPos) {
  LUA_METHOD(CheckRayInMarkActor, camera, screenPos);
  Vec3 point;
  return OwnerOf<MarkManager>(Nearest(camera, screenPos, GameDefine::MarkLayer, point));
}

Ref<LActor> BigWorldInputManager::CheckRayInEndlessActor(const Ref<Camera>& camera,
                                                         Vec2 screenPos) {
  LUA_METHOD(CheckRayInEndlessActor, camera, screenPos);
  Vec3 point;
  return OwnerOf<EndlessLandManager>(Nearest(camera, screenPos, GameDefine::EndlessLayer, point));
}

// Unlike the checks for marks and endless land, this returns the object itself and asks no manager
// for an actor.
Ref<SceneObject> BigWorldInputManager::CheckRayInCardBlock(const Ref<Camera>& camera,
                                                           Vec2 screenPos) {
  LUA_METHOD(CheckRayInCardBlock, camera, screenPos);
  Vec3 point;
  return Nearest(camera, screenPos, GameDefine::CardLayer, point);
}

bool BigWorldInputManager::RayToTerrian(const Ref<Camera>& camera, Vec2 screenPos,
                                        Out<Vec3> rayPoint) {
  LUA_METHOD(RayToTerrian, camera, screenPos, rayPoint);
  Vec3 point;
  // The place is copied out even after a miss, so callers have to go by the returned value and not
  // by `rayPoint`.
  bool hit = static_cast<bool>(Nearest(camera, screenPos, GameDefine::TERRIAN_LAYER, point));
  *rayPoint = point;
  return hit;
}

// Collects the objects under the point and lets the registered handlers name the actors. The
// result is the first entry of the list, so a handler's place in its array is also its priority.
Ref<LActor> BigWorldInputManager::RayWorldGameActor(const Ref<Camera>& camera, Vec2 screenPos,
                                                    bool bRayCastAll,
                                                    std::vector<Ref<LActor>>& allRayLActorList) {
  LUA_METHOD(RayWorldGameActor, camera, screenPos, bRayCastAll, allRayLActorList);
  allRayLActorList.clear();
  if (!camera) return none;
  std::vector<Ref<SceneObject>> hits;
  Vec3 ground;
  // The ground is looked up only when no object on the actor layers was hit. The handlers are
  // asked in that case too, and can then go by the place on the ground.
  if (!GameUtility::RayLineToScreenArrar(camera, screenPos, hits, AboveGround(camera),
                                         GameDefine::worldActorLayerMask())) {
    RayToTerrian(camera, screenPos, ground);
  }
  // The lambda is generic because the two arrays differ in length. Without `bRayCastAll` the first
  // handler that claims the touch ends the round; with it each living handler may add its actors.
  auto ask = [&](const auto& handlers) {
    for (const Weak<IEventCastHandler>& handler : handlers) {
      int index = -1;
      // The arrays hold weak references, so a module that has gone leaves an empty place, which is
      // passed over.
      if (!handler) continue;
      bool claims = handler->OnCastArrar(hits, allRayLActorList, index, ground, bRayCastAll);
      if (claims && !bRayCastAll) return;
    }
  };
  if (CastleManager::Instance()->IsLowOverCity()) {
    ask(cityHandlers_);
  } else {
    ask(worldHandlers_);
  }
  return allRayLActorList.empty() ? none : allRayLActorList.front();
}

Ref<SceneObject> BigWorldInputManager::rayWorldNodeObject(Out<Vec3> point) {
  LUA_METHOD(rayWorldNodeObject, point);
  *point = {};
  Ref<Camera> camera = CameraManager::Instance()->GetCurCamera();
  std::vector<Ref<SceneObject>> hits;
  std::vector<Vec3> points;
  // `hits` and `points` belong together by index, and past the check below both can be read at 0.
  bool hit =
      camera && GameUtility::RayLineToScreenArrar(camera, UInput::Instance()->TapPosition(), hits,
                                                  points, GameDefine::noFogLayerMask());
  if (!hit) return none;
  int index = 0;
  // The first handler to claim the touch tells by `index` which hit it means. The actors it names
  // are not needed here and are dropped.
  for (const Weak<IEventCastHandler>& handler : cityHandlers_) {
    std::vector<Ref<LActor>> actors;
    if (handler && handler->OnCastArrar(hits, actors, index, points[0], false)) break;
    // A handler that declines may have changed the index, so the next one starts from 0 again. If
    // nobody claims the touch, the first hit is the answer.
    index = 0;
  }
  // The index comes from a handler and is checked before use. With three hits, 2 picks the last
  // one, while -1 or 3 falls back to the first.
  if (index < 0 || index >= std::ssize(hits)) index = 0;
  *point = points[index];
  return hits[index];
}

// The two lists are independent: places 0 and -1 put a module into the city's list only.
// Registering doesn't keep a module alive, so its owner must.
void BigWorldInputManager::RegisterEventModule(const Ref<IEventCastHandler>& module, int cityIndex,
                                               int worldIndex) {
  LUA_METHOD(RegisterEventModule, module, cityIndex, worldIndex);
  Place(cityHandlers_, module, cityIndex);
  Place(worldHandlers_, module, worldIndex);
}

}  // namespace client
