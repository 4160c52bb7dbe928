#pragma once
#include <array>
#include <span>

#include "client/presentation/springs/collider_info.h"
#include "client/presentation/springs/particle.h"
#include "engine/scene/transform.h"

namespace client {

// The records of one chain in the manager's lists, and what a worker does with them in
// each frame. A worker touches no other chain, and parents stand before their children.
class BoneChain {
 public:
  static constexpr int most = 32;  // the most particles of a chain

  // Both lists hold the slots in use; an end particle has no bone.
  BoneChain(HeadInfo& head, std::span<Particle> particles,
            std::span<const Ref<engine::Transform>> bones);

  // Puts the bones back into the rest pose, before clips write theirs.
  void InitTransforms() const;

  // Lets the chain swing for a frame of so many steps, from the animated pose to the bones.
  void Swing(int steps, std::span<const ColliderShape* const> colliders);

 private:
  // The animated place of a particle, relative to its parent.
  struct Rest {
    engine::Vec3 offset;
    float length = 0;
  };

  void ApplyRootPos();
  void PrepareParticles();
  void HangStill();
  void TakeSteps(int steps, std::span<const ColliderShape* const> colliders);
  void UpdateParticles1(const engine::Vec3& move, const engine::Vec3& ahead);
  void UpdateParticles2(std::span<const ColliderShape* const> colliders);
  void SkipUpdateParticles();
  void ApplyParticles();
  void WriteBones() const;

  void ReadPose(Particle& particle, const engine::Transform& bone);
  engine::Vec3 FromParent(const Particle& particle) const;
  void Limit(Particle& particle) const;
  void KeepLength(Particle& particle) const;

  HeadInfo& head_;
  std::span<Particle> particles_;
  std::array<engine::Transform*, most> bones_;
  std::array<Rest, most> rests_;
  // Each bone's scale in the world, if it is the same along all axes, else 0. Below bones
  // with such a scale a worker reads and writes poses without the matrices of the transforms.
  std::array<float, most> scales_;
};

}  // namespace client
