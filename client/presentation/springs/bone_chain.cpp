#include "client/presentation/springs/bone_chain.h"

#include <algorithm>

namespace client {

using engine::Quat;
using engine::Transform;
using engine::Vec3;

namespace {

// The scale in the world of an object whose parent has this one; 0 if its own isn't the same on all
// axes.
float Below(float scale, const Transform& object) {
  Vec3 own = object.localScale();
  return own.x == own.y && own.y == own.z ? scale * own.x : 0;
}

float EvenScaleOf(const Transform& object) {
  Ref<Transform> above = object.parent();
  return Below(above ? EvenScaleOf(*above) : 1, object);
}

}  // namespace

BoneChain::BoneChain(HeadInfo& head, std::span<Particle> particles,
                     std::span<const Ref<Transform>> bones)
    : head_(head), particles_(particles) {
  for (size_t i = 0; i < particles.size(); ++i) {
    int parent = particles[i].ParentIndex;
    // A bone that was moved out of the chain belongs to somebody else.
    bool isHere =
        bones[i] && (parent < 0 || (bones_[parent] && bones[i]->isChildOf(bones[parent])));
    bones_[i] = isHere ? bones[i].get() : nullptr;
  }
}

void BoneChain::InitTransforms() const {
  for (const Particle& particle : particles_) {
    Transform* bone = bones_[particle.Index];
    if (!bone) continue;
    bone->setLocalPosition(particle.InitLocalPosition);
    bone->setLocalRotation(particle.InitLocalRotation);
  }
}

void BoneChain::Swing(int steps, std::span<const ColliderShape* const> colliders) {
  ApplyRootPos();
  PrepareParticles();
  if (std::exchange(head_.IsPlacedAnew, false)) HangStill();
  steps > 0 ? TakeSteps(steps, colliders) : SkipUpdateParticles();
  ApplyParticles();
  WriteBones();
}

// Takes the steps of a frame. They share the way that the object has gone since the
// last step, so that the chain swings alike at any frame rate.
void BoneChain::TakeSteps(int steps, std::span<const ColliderShape* const> colliders) {
  Vec3 skipped = std::exchange(head_.SkippedMove, {});
  for (Particle& particle : particles_.subspan(1)) {
    particle.TmpPrevWorldPosition -= skipped;
    particle.TmpWorldPosition -= skipped;
  }
  Vec3 move = (head_.ObjectMove + skipped) / static_cast<float>(steps);
  for (int left = steps; left-- > 0;) {
    UpdateParticles1(move, move * static_cast<float>(left));
    UpdateParticles2(colliders);
  }
}

// Works out the force of this frame. The part of gravity that the root's pose already
// shows is left out.
void BoneChain::ApplyRootPos() {
  Vec3 shown = bones_[0]->directionToWorld(head_.LocalGravity);
  float share = std::max(dot(shown, head_.GravityNormalize), 0.f);
  head_.FinalForce =
      (head_.Gravity - head_.GravityNormalize * share + head_.Force) * head_.ObjectScale;
}

// Reads the animated pose.
void BoneChain::PrepareParticles() {
  for (Particle& particle : particles_) {
    if (const Transform* bone = bones_[particle.Index]) ReadPose(particle, *bone);
    if (particle.ParentIndex < 0) continue;
    float above = scales_[particle.ParentIndex];
    if (above != 0) particle.ParentScale = Vec3::one * above;  // the model may have grown
    Rest& rest = rests_[particle.Index];
    rest.offset = FromParent(particle);
    rest.length = particle.IsEndBone ? length(rest.offset)
                                     : distance(particle.WorldPosition,
                                                particles_[particle.ParentIndex].WorldPosition);
  }
}

// Puts the particles into the animated pose, without any swing.
void BoneChain::HangStill() {
  head_.ObjectMove = head_.SkippedMove = {};
  for (Particle& particle : particles_) {
    if (particle.IsEndBone) {
      particle.WorldPosition =
          particles_[particle.ParentIndex].WorldPosition + rests_[particle.Index].offset;
    }
    particle.TmpWorldPosition = particle.TmpPrevWorldPosition = particle.WorldPosition;
  }
}

void BoneChain::ReadPose(Particle& particle, const Transform& bone) {
  particle.LocalPosition = bone.localPosition();
  particle.LocalRotation = bone.localRotation();
  float above = particle.ParentIndex < 0 ? 0 : scales_[particle.ParentIndex];
  if (above != 0) {
    const Particle& parent = particles_[particle.ParentIndex];
    particle.WorldPosition =
        parent.WorldPosition + parent.WorldRotation * (particle.LocalPosition * above);
    particle.WorldRotation = parent.WorldRotation * particle.LocalRotation;
  } else {
    particle.WorldPosition = bone.position();
    particle.WorldRotation = bone.rotation();
  }
  scales_[particle.Index] = particle.ParentIndex < 0 ? EvenScaleOf(bone) : Below(above, bone);
}

Vec3 BoneChain::FromParent(const Particle& particle) const {
  const Vec3& local = particle.IsEndBone ? particle.EndOffset : particle.LocalPosition;
  return particles_[particle.ParentIndex].WorldRotation * scaled(local, particle.ParentScale);
}

// The first half of a chain's step: speed and forces. The chain's object has moved by `move`, and
// has `ahead` still before it.
void BoneChain::UpdateParticles1(const Vec3& move, const Vec3& ahead) {
  for (Particle& particle : particles_) {
    Vec3 before = particle.TmpPrevWorldPosition;
    particle.TmpPrevWorldPosition = particle.TmpWorldPosition;
    if (particle.ParentIndex < 0) {
      particle.TmpWorldPosition = particle.WorldPosition - ahead;
      continue;
    }
    Vec3 speed = particle.TmpWorldPosition - before;
    Vec3 along = move * particle.Inert;
    float damping = particle.Damping;
    if (std::exchange(particle.IsCollide, false)) {
      damping = std::min(damping + particle.Friction, 1.f);
    }
    particle.TmpPrevWorldPosition += along;
    particle.TmpWorldPosition += speed * (1 - damping) + head_.FinalForce + along;
  }
}

// The second half of a step: the shape of the chain, colliders, and lengths.
void BoneChain::UpdateParticles2(std::span<const ColliderShape* const> colliders) {
  for (Particle& particle : particles_.subspan(1)) {
    Vec3 rest = particles_[particle.ParentIndex].TmpWorldPosition + rests_[particle.Index].offset;
    particle.TmpWorldPosition += (rest - particle.TmpWorldPosition) * particle.Elasticity;
    Limit(particle);
    float radius = particle.Radius * head_.ObjectScale;
    for (const ColliderShape* collider : colliders) {
      if (collider->Collide(particle.TmpWorldPosition, radius)) particle.IsCollide = true;
    }
    KeepLength(particle);
  }
}

// Moves the particles along with the object in a frame without a step.
void BoneChain::SkipUpdateParticles() {
  head_.SkippedMove += head_.ObjectMove;
  for (Particle& particle : particles_) {
    if (particle.ParentIndex < 0) {
      particle.TmpPrevWorldPosition = particle.TmpWorldPosition;
      particle.TmpWorldPosition = particle.WorldPosition;
      continue;
    }
    particle.TmpPrevWorldPosition += head_.ObjectMove;
    particle.TmpWorldPosition += head_.ObjectMove;
    Limit(particle);
    KeepLength(particle);
  }
}

// Keeps a particle near the animated pose; the stiffer it is, the nearer.
void BoneChain::Limit(Particle& particle) const {
  float stiffness = 1 + (particle.Stiffness - 1) * head_.Weight;
  if (stiffness <= 0) return;
  const Rest& rest = rests_[particle.Index];
  Vec3 place = particles_[particle.ParentIndex].TmpWorldPosition + rest.offset;
  Vec3 way = place - particle.TmpWorldPosition;
  float far = length(way), farthest = std::max(rest.length * (1 - stiffness) * 2, 0.f);
  if (far > farthest) particle.TmpWorldPosition += way * ((far - farthest) / far);
}

void BoneChain::KeepLength(Particle& particle) const {
  Vec3 back = particles_[particle.ParentIndex].TmpWorldPosition - particle.TmpWorldPosition;
  float far = length(back);
  if (far > 0) particle.TmpWorldPosition += back * ((far - rests_[particle.Index].length) / far);
}

// Turns the bones after their particles.
void BoneChain::ApplyParticles() {
  for (Particle& particle : particles_.subspan(1)) {
    Particle& parent = particles_[particle.ParentIndex];
    if (parent.ChildCount <= 1) {  // bones with several children keep their animated rotation
      Vec3 way = particle.TmpWorldPosition - parent.TmpWorldPosition;
      parent.WorldRotation = fromTo(FromParent(particle), way) * parent.WorldRotation;
      particle.WorldRotation = parent.WorldRotation * particle.LocalRotation;
    }
    particle.WorldPosition = particle.TmpWorldPosition;
  }
}

void BoneChain::WriteBones() const {
  std::array<Quat, most> turns;  // the bones' rotations as they were written
  for (const Particle& particle : particles_) {
    int index = particle.Index, above = particle.ParentIndex;
    Transform* bone = bones_[index];
    if (!bone) continue;
    bool turned = particle.ChildCount <= 1 && index + 1 < std::ssize(particles_);
    if (above < 0 || scales_[above] == 0) {
      if (above >= 0) bone->setPosition(particle.WorldPosition);
      if (turned) bone->setRotation(particle.WorldRotation);
      turns[index] = bone->rotation();
      continue;
    }
    Quat back = inverse(turns[above]);
    Vec3 way = particle.WorldPosition - particles_[above].WorldPosition;
    bone->setLocalPosition(back * way / scales_[above]);
    if (turned) bone->setLocalRotation(back * particle.WorldRotation);
    turns[index] = turned ? particle.WorldRotation : turns[above] * particle.LocalRotation;
  }
}

}  // namespace client
