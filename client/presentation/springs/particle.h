#pragma once
#include "engine/math/math.h"

namespace client {

// One bone of a chain, or a point behind its last one. The settings are the chain's,
// already scaled by its curves.
struct Particle {
  int Index = 0, ParentIndex = 0;  // slots in the chain; -1 as the root's parent
  float Damping = 0, Elasticity = 0, Stiffness = 0, Inert = 0, Friction = 0, Radius = 0;
  float BoneLength = 0;            // way from the root along the chain
  bool IsCollide = false;          // whether the particle touched a collider in the last step
  engine::Vec3 EndOffset;          // way from the parent to an end particle, in the parent's space
  engine::Vec3 InitLocalPosition;  // local position and rotation in the rest pose
  engine::Quat InitLocalRotation;
  int ChildCount = 0;          // how many children the bone has
  engine::Vec3 LocalPosition;  // local position and rotation as animated in this frame
  engine::Quat LocalRotation;
  engine::Vec3 TmpWorldPosition, TmpPrevWorldPosition;  // simulated places, now and one step ago
  engine::Vec3 ParentScale;                             // the parent's scale in the world at set-up
  engine::Vec3 WorldPosition;  // the particle's place as animated in this frame, then the result
  engine::Quat WorldRotation;
  bool IsEndBone = false;  // an end particle, which has no bone
};

// What all particles of a chain share.
struct HeadInfo {
  int HeadIndex = 0;        // the chain's place in the manager's lists
  engine::Vec3 ObjectMove;  // movement of the chain's object since the last frame
  engine::Vec3 ObjectPrevPosition;
  engine::Vec3 SkippedMove;  // movement in the frames since the last step
  bool IsPlacedAnew = true;  // the chain hangs still now, and swings from here on
  float ObjectScale = 0;     // the object's scale at set-up
  float Weight = 0;
  engine::Vec3 Gravity, GravityNormalize;
  engine::Vec3 LocalGravity;  // gravity in the root's space at set-up
  engine::Vec3 Force;
  engine::Vec3 FinalForce;  // the force of this frame
};

}  // namespace client
