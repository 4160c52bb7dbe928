#pragma once
#include "engine/base/entity.h"

namespace engine {

class Component;
class SceneObject;

// Sets how fast time passes for a scene object and all below it: 1 as a rule, 0 while they stand
// still. Tweens and routines keep the pace of their owner or host, animators, clips and particles
// that of their object. Whoever counts seconds in a component of his own takes `deltaOf` in place
// of the clock's.
void setPace(const Ref<SceneObject>& object, float pace);

// How fast time passes for a scene object or a component, with the paces of all objects above it; 1
// for anything else.
float paceOf(const Ref<Entity>& who);
// How many seconds this frame lasts for an object or a component, by its pace. For what belongs to
// a screen, which means for a rectangle and all below it, time also passes while a menu pauses or
// slows the game.
float deltaOf(const Ref<Entity>& who);
float deltaOf(const Component& component);

}  // namespace engine
