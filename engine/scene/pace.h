#pragma once
#include "engine/base/entity.h"

namespace engine {

class Component;
class SceneObject;

// How fast time passes for a scene object and all below it: 1 as a rule, 0 while they stand still. Tweens and
// routines keep the pace of their owner or host, animators, clips and particles that of their object. Whoever
// counts seconds in a component of his own takes `deltaOf` in place of the clock's.
void setPace(const Ref<SceneObject>& object, float pace);

// Of a scene object or a component, with what those above it have; 1 for anything else.
float paceOf(const Ref<Entity>& who);
// The seconds of this frame at its pace. Those of a screen, which means of a rectangle and all below it, also pass
// while a menu pauses or slows the game.
float deltaOf(const Ref<Entity>& who);
float deltaOf(const Component& component);

}  // namespace engine
