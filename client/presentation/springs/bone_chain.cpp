#include "client/presentation/springs/bone_chain.h"

#include <algorithm>

namespace client {

using engine::Quat;
using engine::Transform;
using engine::Vec3;

const Particle& BoneChain::ParentOf(const Particle& particle) const {
  return particles[particle.ParentIndex];
}

// Where the animated pose has it, seen from its parent.
Vec3 BoneChain::FromParent(const Particle& particle) const {
  const Vec3& local = particle.IsEndBone ? particle.EndOffset : particle.LocalPosition;
  return ParentOf(particle).WorldRotation * scaled(local, particle.ParentScale);
}

float BoneChain::RestLength(const Particle& particle) const {
  if (particle.IsEndBone) return length(FromParent(particle));
  return distance(particle.WorldPosition, ParentOf(particle).WorldPosition);
}

float BoneChain::StiffnessOf(const Particle& particle) const {
  return 1 + (particle.Stiffness - 1) * head.Weight;
}

// A bone that was moved out of the chain, or whose parent was, belongs to somebody else.
bool BoneChain::HasBone(const Particle& particle) const {
  const Ref<Transform>& bone = bones[particle.Index];
  return bone && (particle.ParentIndex < 0 || bone->isChildOf(bones[particle.ParentIndex]));
}

void BoneChain::InitTransforms() {
  for (const Particle& particle : particles) {
    if (!HasBone(particle)) continue;
    Transform& bone = *bones[particle.Index];
    bone.setLocalPosition(particle.InitLocalPosition);
    bone.setLocalRotation(particle.InitLocalRotation);
  }
}

void BoneChain::ApplyRootPos(const Transform& root) {
  Vec3 shown = transformDirection(root.localToWorld(), head.LocalGravity);
  float share = std::max(dot(shown, head.GravityNormalize), 0.f);
  head.FinalForce = (head.Gravity - head.GravityNormalize * share + head.Force) * head.ObjectScale;
}

void BoneChain::PrepareParticles() {
  for (Particle& particle : particles) {
    if (!HasBone(particle)) continue;
    const Transform& bone = *bones[particle.Index];
    particle.WorldPosition = bone.position();
    particle.WorldRotation = bone.rotation();
    particle.LocalPosition = bone.localPosition();
    particle.LocalRotation = bone.localRotation();
  }
}

void BoneChain::UpdateParticles1() {
  for (Particle& particle : particles) {
    Vec3 before = particle.TmpPrevWorldPosition;
    particle.TmpPrevWorldPosition = particle.TmpWorldPosition;
    if (particle.ParentIndex < 0) {
      particle.TmpWorldPosition = particle.WorldPosition;
      continue;
    }
    Vec3 speed = particle.TmpWorldPosition - before;
    Vec3 along = head.ObjectMove * particle.Inert;
    float damping = particle.Damping;
    if (std::exchange(particle.IsCollide, false)) {
      damping = std::min(damping + particle.Friction, 1.f);
    }
    particle.TmpPrevWorldPosition += along;
    particle.TmpWorldPosition += speed * (1 - damping) + head.FinalForce + along;
  }
}

void BoneChain::UpdateParticles2() {
  for (Particle& particle : particles.subspan(1)) {
    if (StiffnessOf(particle) > 0 || particle.Elasticity > 0) {
      Vec3 rest = ParentOf(particle).TmpWorldPosition + FromParent(particle);
      particle.TmpWorldPosition += (rest - particle.TmpWorldPosition) * particle.Elasticity;
      LimitWay(particle, rest);
    }
    if (Collide(particle)) particle.IsCollide = true;
    KeepLength(particle);
  }
}

void BoneChain::SkipUpdateParticles() {
  for (Particle& particle : particles) {
    if (particle.ParentIndex < 0) {
      particle.TmpPrevWorldPosition = particle.TmpWorldPosition;
      particle.TmpWorldPosition = particle.WorldPosition;
      continue;
    }
    particle.TmpPrevWorldPosition += head.ObjectMove;
    particle.TmpWorldPosition += head.ObjectMove;
    LimitWay(particle, ParentOf(particle).TmpWorldPosition + FromParent(particle));
    KeepLength(particle);
  }
}

// The stiffer, the nearer it stays to the animated pose.
void BoneChain::LimitWay(Particle& particle, const Vec3& rest) const {
  float stiffness = StiffnessOf(particle);
  if (stiffness <= 0) return;
  Vec3 way = rest - particle.TmpWorldPosition;
  float far = length(way), farthest = std::max(RestLength(particle) * (1 - stiffness) * 2, 0.f);
  if (far > farthest) particle.TmpWorldPosition += way * ((far - farthest) / far);
}

bool BoneChain::Collide(Particle& particle) const {
  bool touched = false;
  float radius = particle.Radius * head.ObjectScale;
  for (int index : colliderIndexs) {
    if (index >= 0) touched |= colliders[index].Collide(particle.TmpWorldPosition, radius);
  }
  return touched;
}

void BoneChain::KeepLength(Particle& particle) const {
  Vec3 back = ParentOf(particle).TmpWorldPosition - particle.TmpWorldPosition;
  float far = length(back);
  if (far > 0) particle.TmpWorldPosition += back * ((far - RestLength(particle)) / far);
}

void BoneChain::ApplyParticles() {
  for (Particle& particle : particles.subspan(1)) {
    Particle& parent = particles[particle.ParentIndex];
    if (parent.ChildCount <= 1) {  // others keep their animated turn
      Vec3 way = particle.TmpWorldPosition - parent.TmpWorldPosition;
      parent.WorldRotation = fromTo(FromParent(particle), way) * parent.WorldRotation;
      particle.WorldRotation = parent.WorldRotation * particle.LocalRotation;
    }
    particle.WorldPosition = particle.TmpWorldPosition;
  }
}

void BoneChain::WriteBones() {
  for (const Particle& particle : particles) {
    if (!HasBone(particle)) continue;
    Transform& bone = *bones[particle.Index];
    if (particle.ParentIndex >= 0) bone.setPosition(particle.WorldPosition);
    bool isLast = &particle == &particles.back();
    if (!isLast && particle.ChildCount <= 1) bone.setRotation(particle.WorldRotation);
  }
}

}  // namespace client
