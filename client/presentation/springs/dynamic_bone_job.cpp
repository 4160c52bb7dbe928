/*
 * Builds the particles of a spring bone chain from the transforms below Root and hands the chain
 * to DynamicBoneJobManager. Enabling starts from empty slots, walks the bones, and then spreads
 * the settings along the chain, which needs the total length found on the walk. Particles and
 * transforms share their slot numbers, and BoneChain relies on that when it reads and writes the
 * bones.
 */
#include "client/presentation/springs/dynamic_bone_job.h"

#include <algorithm>
#include <cmath>

#include "client/presentation/springs/dynamic_bone_job_manager.h"
#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Transform;
using engine::Vec3;

namespace {

bool IsZero(const Vec3& v) { return v.x == 0 && v.y == 0 && v.z == 0; }

}  // namespace

BoneChain DynamicBoneJob::Chain() {
  // Only slots in use are passed on. BoneChain has room for BoneChain::most particles, so
  // MAX_TRANSFORM_LIMIT must not be greater.
  return BoneChain(headInfo, std::span(Particles).first(ParticleCount),
                   std::span(particleTransformArr).first(ParticleCount));
}

void DynamicBoneJob::InitTransforms() { Chain().InitTransforms(); }

void DynamicBoneJob::Dispose() {
  Particles = {};
  particleTransformArr = {};
  ParticleCount = 0;
}

void DynamicBoneJob::onEnable() {
  Particles.assign(MAX_TRANSFORM_LIMIT, {});
  particleTransformArr.assign(MAX_TRANSFORM_LIMIT, none);
  headInfo = {};
  ParticleCount = 0;
  // Without a root the job still enters the manager, with no particles.
  if (Root) SetUp();
  DynamicBoneJobManager::Instance()->OnEnter(Ref<DynamicBoneJob>(this));
}

void DynamicBoneJob::onDisable() {
  // The bones return to their rest pose even when the manager is already gone.
  InitTransforms();
  if (DynamicBoneJobManager::IsDestroyed()) return;
  DynamicBoneJobManager::Instance()->OnExit(Ref<DynamicBoneJob>(this));
}

void DynamicBoneJob::SetUp() {
  headInfo.ObjectPrevPosition = transform()->position();
  headInfo.ObjectScale = std::abs(transform()->lossyScale().x);
  headInfo.Weight = Weight;
  headInfo.Gravity = Gravity;
  headInfo.GravityNormalize = normalized(Gravity);
  // Gravity is kept in the root's space as the root stands now. While the root keeps this
  // rotation, BoneChain finds all of gravity already shown in the pose and adds none, so the chain
  // doesn't sag at rest.
  headInfo.LocalGravity = Root->directionToLocal(Gravity);
  headInfo.Force = Force;
  BoneTotalLength = 0;
  isTooLong_ = false;
  Append(Root, -1, 0);
  if (isTooLong_) {
    engine::Log::error("Of the chain \"" + Root->name() + "\" only the first " +
                       std::to_string(MAX_TRANSFORM_LIMIT) + " particles swing");
  }
  SetParameters();
}

// Adds a bone and all below it, depth first, so that parents stand before their children.
void DynamicBoneJob::Append(const Ref<Transform>& bone, int parent, float length) {
  Particle particle;
  particle.InitLocalPosition = particle.LocalPosition = bone->localPosition();
  particle.InitLocalRotation = particle.LocalRotation = bone->localRotation();
  particle.TmpWorldPosition = particle.WorldPosition = bone->position();
  particle.WorldRotation = bone->rotation();
  if (Ref<Transform> above = bone->parent()) particle.ParentScale = above->lossyScale();
  particle.ChildCount = bone->childCount();
  // Store raises ParticleCount, so the slot is noted first; the children need it as their parent's
  // number.
  int slot = ParticleCount;
  // Store adds this bone's distance to length, and the children get the sum by value, so each
  // branch counts its own way from the root. When the slots are full, everything below this bone
  // is left out as well.
  if (!Store(particle, bone, parent, length)) return;

  bool hasEnd = EndLength > 0 || !IsZero(EndOffset);
  for (int i = 0; i < particle.ChildCount; ++i) {
    Ref<Transform> child = bone->child(i);
    if (!std::ranges::count(Exclusions, Weak<Transform>(child))) {
      Append(child, slot, length);
    } else if (hasEnd) {
      // An excluded child is skipped with all below it, and an end particle takes its place.
      // ChildCount still counts it.
      AppendEnd(slot, length);
    }
  }
  if (particle.ChildCount == 0 && hasEnd) AppendEnd(slot, length);
}

void DynamicBoneJob::AppendEnd(int parent, float length) {
  const Transform& bone = *particleTransformArr[parent];
  Particle particle;
  particle.IsEndBone = true;
  particle.EndOffset = EndOffsetOf(bone);
  particle.TmpWorldPosition = bone.toWorld(particle.EndOffset);
  particle.ParentScale = bone.lossyScale();
  Store(particle, none, parent, length);
}

Vec3 DynamicBoneJob::EndOffsetOf(const Transform& bone) const {
  if (EndLength <= 0) {
    // EndOffset is given in the directions of the job's object, so it is turned into the world and
    // then into the bone's space.
    return bone.toLocal(bone.position() + transform()->directionToWorld(EndOffset));
  }
  Ref<Transform> above = bone.parent();
  if (!above) return {EndLength, 0, 0};
  // The parent's position mirrored at the bone carries the last segment on. With the parent at
  // height 0 and an unturned, unscaled bone at height 1, the mirrored point is at 2, and an
  // EndLength of 0.5 gives an offset of 0.5 upwards.
  return bone.toLocal(bone.position() * 2 - above->position()) * EndLength;
}

// Puts a particle into the next slot, if there is one, and adds its distance from its
// parent to the length.
bool DynamicBoneJob::Store(Particle particle, const Ref<Transform>& bone, int parent,
                           float& length) {
  if (ParticleCount == MAX_TRANSFORM_LIMIT) {
    isTooLong_ = true;
    return false;
  }
  particle.Index = ParticleCount++;
  particle.ParentIndex = parent;
  particle.TmpPrevWorldPosition = particle.TmpWorldPosition;
  if (parent >= 0) {
    // The parent is a real bone here, since end particles get no children.
    length += distance(particleTransformArr[parent]->position(), particle.TmpWorldPosition);
    particle.BoneLength = length;
    BoneTotalLength = std::max(BoneTotalLength, length);
  }
  Particles[particle.Index] = particle;
  particleTransformArr[particle.Index] = bone;
  return true;
}

void DynamicBoneJob::SetParameters() {
  for (int i = 0; i < ParticleCount; ++i) {
    Particle& particle = Particles[i];
    auto here = [&](float value, const engine::Curve& curve) {
      // A chain without length would divide by zero, and a curve without keys has nothing to say;
      // both leave the plain value.
      if (BoneTotalLength <= 0 || curve.keys.empty()) return value;
      // Halfway along the chain the curve is read at 0.5: if it gives 0.5 there, a damping of 0.2
      // becomes 0.1.
      return value * curve.evaluate(particle.BoneLength / BoneTotalLength);
    };
    particle.Damping = engine::clamp01(here(Damping, DampingDistrib));
    particle.Elasticity = engine::clamp01(here(Elasticity, ElasticityDistrib));
    particle.Stiffness = engine::clamp01(here(Stiffness, StiffnessDistrib));
    particle.Inert = engine::clamp01(here(Inert, InertDistrib));
    particle.Friction = engine::clamp01(here(Friction, FrictionDistrib));
    particle.Radius = std::max(here(Radius, RadiusDistrib), 0.f);
  }
}

LUA_EXPOSE(DynamicBoneJob);
REGISTER_TYPE(DynamicBoneJob);

}  // namespace client
