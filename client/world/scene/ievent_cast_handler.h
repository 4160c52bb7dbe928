#pragma once
#include <vector>

#include "client/scene/lactor.h"

namespace engine {
class SceneObject;
}

namespace client {

// Finds the actor that belongs to what a finger's ray has hit.
class IEventCastHandler {
 public:
  virtual ~IEventCastHandler() = default;
  virtual bool OnCast(const Ref<engine::SceneObject>& go, Out<Ref<LActor>> actor) = 0;
  // Finds the actors of all that the ray has hit, in any order. A hit that doesn't count is none in
  // the list. `index` tells which hit is meant.
  virtual bool OnCastArrar(const std::vector<Ref<engine::SceneObject>>& go,
                           std::vector<Ref<LActor>>& outActorList, Out<int> index,
                           engine::Vec3 worldPos, bool bRayCastAll) = 0;
};

}  // namespace client
