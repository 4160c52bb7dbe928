#pragma once
#include "engine/math/math.h"

namespace client {

// One bone of a chain, or a point behind its last one. The bone parameters are what the chain's curves
// have left of its settings here.
struct Particle {
  int Index = 0, ParentIndex = 0;  // slots in the chain; the root's parent is -1
  float Damping = 0, Elasticity = 0, Stiffness = 0, Inert = 0, Friction = 0, Radius = 0;
  float BoneLength = 0;            // from the root along the chain
  bool IsCollide = false;          // it touched a collider in the last step
  engine::Vec3 EndOffset;          // of an end particle, in its parent's space
  engine::Vec3 InitLocalPosition;  // the rest pose
  engine::Quat InitLocalRotation;
  int ChildCount = 0;          // of the bone
  engine::Vec3 LocalPosition;  // as animated in this frame
  engine::Quat LocalRotation;
  engine::Vec3 TmpWorldPosition, TmpPrevWorldPosition;  // simulated
  engine::Vec3 ParentScale;                             // in the world, at set-up
  engine::Vec3 WorldPosition;  // as animated in this frame, then the result
  engine::Quat WorldRotation;
  bool IsEndBone = false;  // an end particle, without a bone
};

// What all particles of a chain share.
struct HeadInfo {
  int HeadIndex = 0;        // the chain's place in the manager's lists
  engine::Vec3 ObjectMove;  // of the chain's object since the last frame
  engine::Vec3 ObjectPrevPosition;
  engine::Vec3 SkippedMove;  // in the frames since the last step
  bool IsPlacedAnew = true;  // it hangs still, and moves from here on
  float ObjectScale = 0;     // at set-up
  float Weight = 0;
  engine::Vec3 Gravity, GravityNormalize;
  engine::Vec3 LocalGravity;  // in the root's space at set-up
  engine::Vec3 Force;
  engine::Vec3 FinalForce;  // of this frame
};

}  // namespace client
