#pragma once
#include <vector>

#include "client/core/object.h"
#include "client/presentation/springs/bone_chain.h"
#include "client/presentation/springs/dynamic_bone_collider_job.h"
#include "engine/math/curve.h"
#include "engine/scene/component.h"

namespace client {

// Lets the bones below a root swing. Stands on the model's object. A curve beside a setting
// scales it along the chain. Settings count from the next time that the chain is switched on.
class DynamicBoneJob : public engine::Component {
 public:
  static constexpr int MAX_TRANSFORM_LIMIT = BoneChain::most, MAX_COLLIDER_LIMIT = 16;

  // Puts the bones back, so that a clip may write their poses of this frame.
  void InitTransforms();
  BoneChain Chain();
  // Drops the records of a chain that is off.
  void Dispose();

  Weak<engine::Transform> Root;
  float Damping = 0.1f;
  engine::Curve DampingDistrib;
  float Elasticity = 0.1f;  // how strongly bones are pulled to the animated pose
  engine::Curve ElasticityDistrib;
  float Stiffness = 0.1f;  // how near bones stay to the animated pose
  engine::Curve StiffnessDistrib;
  float Inert = 0;  // share of the model's own movement that bones follow
  engine::Curve InertDistrib;
  float Friction = 0;  // added damping after a collision
  engine::Curve FrictionDistrib;
  float Radius = 0;
  engine::Curve RadiusDistrib;
  // Each of these puts one more particle behind the last bone: the length in multiples
  // of that bone's, the offset in the object's space.
  float EndLength = 0;
  engine::Vec3 EndOffset;
  engine::Vec3 Gravity, Force;                          // forces on the bones, in the world's space
  std::vector<Weak<DynamicBoneColliderJob>> Colliders;  // only the first 16 colliders count
  std::vector<Weak<engine::Transform>> Exclusions;      // child bones that don't swing
  float Weight = 1;                                     // how much the stiffness counts
  BOOST_DESCRIBE_CLASS(DynamicBoneJob, (engine::Component),
                       (Root, Damping, DampingDistrib, Elasticity, ElasticityDistrib, Stiffness,
                        StiffnessDistrib, Inert, InertDistrib, Friction, FrictionDistrib, Radius,
                        RadiusDistrib, EndLength, EndOffset, Gravity, Force, Colliders, Exclusions,
                        Weight),
                       (), ())

  // The bones and particles that swing. An end particle has no bone.
  std::vector<Ref<engine::Transform>> particleTransformArr;
  std::vector<Particle> Particles;
  HeadInfo headInfo;
  int ParticleCount = 0;
  float BoneTotalLength = 0;  // length from the root to the farthest particle

 protected:
  void onEnable() override;
  void onDisable() override;

 private:
  void SetUp();
  void Append(const Ref<engine::Transform>& bone, int parent, float length);
  void AppendEnd(int parent, float length);
  engine::Vec3 EndOffsetOf(const engine::Transform& bone) const;
  bool Store(Particle particle, const Ref<engine::Transform>& bone, int parent, float& length);
  void SetParameters();

  bool isTooLong_ = false;
};

}  // namespace client
