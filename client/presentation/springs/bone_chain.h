#pragma once
#include <span>

#include "client/presentation/springs/collider_info.h"
#include "client/presentation/springs/particle.h"
#include "engine/scene/transform.h"

namespace client {

// The records of one chain in the manager's lists, with the steps that a worker takes it through in each
// frame. No step touches another chain, and parents stand before their children.
struct BoneChain {
  HeadInfo& head;
  std::span<Particle> particles;                  // those in use
  std::span<const Ref<engine::Transform>> bones;  // of the same slots; none for an end particle
  std::span<const int> colliderIndexs;            // -1 for none
  std::span<const ColliderShape> colliders;       // of all chains

  // Back to the rest pose, before clips write theirs.
  void InitTransforms();

  // The force of this frame. What of the gravity the root's pose already shows is left out.
  void ApplyRootPos(const engine::Transform& root);
  // Reads the animated pose.
  void PrepareParticles();
  // Both halves of a step.
  void UpdateParticles1();
  void UpdateParticles2();
  // In a frame without a step they only move along with the object.
  void SkipUpdateParticles();
  // Turns the bones after their particles.
  void ApplyParticles();
  void WriteBones();

 private:
  const Particle& ParentOf(const Particle& particle) const;
  engine::Vec3 FromParent(const Particle& particle) const;
  float RestLength(const Particle& particle) const;
  float StiffnessOf(const Particle& particle) const;
  void LimitWay(Particle& particle, const engine::Vec3& rest) const;
  void KeepLength(Particle& particle) const;
  bool Collide(Particle& particle) const;
  bool HasBone(const Particle& particle) const;
};

}  // namespace client
