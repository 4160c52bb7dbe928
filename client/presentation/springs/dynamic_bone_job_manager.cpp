#include "client/presentation/springs/dynamic_bone_job_manager.h"

#include <algorithm>
#include <cmath>

#include "client/presentation/springs/dynamic_bone_job.h"
#include "engine/base/record.h"
#include "engine/frame/time.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;

namespace {

constexpr int colliderSlots = DynamicBoneJob::MAX_COLLIDER_LIMIT;

Weak<DynamicBoneJobManager> instance;

// Whether a component runs. False for one that is gone.
template <class T>
bool Runs(const Ref<T>& component) {
  return component && component->running();
}

}  // namespace

DynamicBoneJobManager::DynamicBoneJobManager() {
  join(engine::Pass::Update);
  join(engine::Pass::Animation);
  join(engine::Pass::LateUpdate);
  setOrder(-1);  // runs before clips write their poses
}

Ref<DynamicBoneJobManager> DynamicBoneJobManager::Instance() {
  if (!instance) instance = engine::findComponent<DynamicBoneJobManager>();
  if (!instance) {
    instance = engine::createObject("DynamicBoneJobManager")->add<DynamicBoneJobManager>();
  }
  return instance;
}

bool DynamicBoneJobManager::IsDestroyed() { return !instance; }

void DynamicBoneJobManager::wake() {
  Ref<DynamicBoneJobManager> self(this);
  if (!instance) instance = self;
  if (instance == self) engine::keep(object());  // chains may outlive a scene
}

// How chains and colliders come and go.

void DynamicBoneJobManager::OnEnter(const Ref<DynamicBoneJob>& chain) {
  boneLoadingQueue_.push_back(chain);
}

void DynamicBoneJobManager::OnExit(const Ref<DynamicBoneJob>& chain) {
  boneRemoveQueue_.push_back(chain);
  // The chain's bones are back in their rest pose and stay there.
  if (int index = IndexOf(chain); index >= 0) headRootTransforms_[index] = none;
}

void DynamicBoneJobManager::OnEnter(const Ref<DynamicBoneColliderJob>& collider) {
  colliderLoadingQueue_.push_back(collider);
}

void DynamicBoneJobManager::OnExit(const Ref<DynamicBoneColliderJob>& collider) {
  if (int index = IndexOf(collider); index >= 0) colliderRemoveQueue_.push_back(index);
}

int DynamicBoneJobManager::IndexOf(const Ref<DynamicBoneJob>& chain) const {
  auto same = [&](const auto& one) { return one.evenIfGone() == chain.evenIfGone(); };
  auto place = std::ranges::find_if(dynamicBoneList_, same);
  return place == dynamicBoneList_.end() ? -1 : static_cast<int>(place - dynamicBoneList_.begin());
}

int DynamicBoneJobManager::IndexOf(const Ref<DynamicBoneColliderJob>& collider) const {
  if (!collider) return -1;
  int index = collider->colliderInfo.Index;
  bool listed = index >= 0 && index < colliderInfos_.size() && colliderList_[index] == collider;
  return listed ? index : -1;
}

void DynamicBoneJobManager::UpdateQueue() {
  for (const auto& collider : std::exchange(colliderLoadingQueue_, {})) Load(collider);
  for (int index : std::exchange(colliderRemoveQueue_, {})) {
    colliderInfos_[index].Enable = Runs(colliderList_[index].lock());
    if (!colliderList_[index]) FreeColliderSlot(index);
  }
  // A chain that was switched off and on again leaves, too, since it is set up anew.
  for (const auto& chain : std::exchange(boneRemoveQueue_, {})) Remove(chain);
  for (const auto& chain : std::exchange(boneLoadingQueue_, {})) Load(chain);
}

void DynamicBoneJobManager::Load(const Ref<DynamicBoneColliderJob>& collider) {
  if (!collider) return;
  ColliderInfo& info = collider->colliderInfo;
  info.Enable = Runs(collider);
  if (IndexOf(collider) >= 0) {
    colliderInfos_[info.Index] = info;
    return;
  }
  if (freeColliderSlots_.empty()) {
    int count = colliderInfos_.size();
    freeColliderSlots_.insert(count);
    colliderList_.resize(count + 1);
    colliderInfos_.resize(count + 1);
    colliderTransforms_.resize(count + 1);
    colliderShapes_.resize(count + 1);
  }
  info.Index = freeColliderSlots_.extract(freeColliderSlots_.begin()).value();
  colliderList_[info.Index] = collider;
  colliderInfos_[info.Index] = info;
  colliderTransforms_[info.Index] = collider->transform();
}

// Frees the slot of a collider that is gone. Chains that knew it forget the slot, or
// they would take the next collider for it.
void DynamicBoneJobManager::FreeColliderSlot(int index) {
  colliderTransforms_[index] = none;
  std::ranges::replace(colliderIndexs_, index, -1);
  freeColliderSlots_.insert(index);
}

void DynamicBoneJobManager::Load(const Ref<DynamicBoneJob>& chain) {
  if (!Runs(chain) || IndexOf(chain) >= 0) return;
  chain->headInfo.HeadIndex = static_cast<int>(dynamicBoneList_.size());
  dynamicBoneList_.push_back(chain);
  // The chain's root when it was set up.
  headRootTransforms_.add(chain->particleTransformArr[0]);
  for (size_t i = 0; i < colliderSlots; ++i) {
    colliderIndexs_.add(i < chain->Colliders.size() ? IndexOf(chain->Colliders[i]) : -1);
  }
}

// Removes a chain. The last one in the lists takes its place.
void DynamicBoneJobManager::Remove(const Ref<DynamicBoneJob>& chain) {
  if (!Runs(chain)) chain.evenIfGone()->Dispose();
  int index = IndexOf(chain);
  if (index < 0) return;
  dynamicBoneList_[index] = dynamicBoneList_.back();
  dynamicBoneList_.pop_back();
  headRootTransforms_.remove(index);
  colliderIndexs_.remove(index * colliderSlots, colliderSlots);
  if (index == std::ssize(dynamicBoneList_)) return;
  dynamicBoneList_[index].evenIfGone()->headInfo.HeadIndex = index;
}

// What happens to all spring bones in each frame.

void DynamicBoneJobManager::update() { UpdateQueue(); }

void DynamicBoneJobManager::animate() {
  if (dynamicBoneList_.empty()) return;
  auto rest = [this](int index, Transform&) { dynamicBoneList_[index]->InitTransforms(); };
  parallelTransforms(headRootTransforms_, rest).wait();
}

void DynamicBoneJobManager::lateUpdate() {
  if (dynamicBoneList_.empty()) return;
  MoveObjects();
  PlaceColliders();
  int steps = TakeSteps();
  auto swing = [this, steps](int index, Transform&) {
    std::array<const ColliderShape*, colliderSlots> colliders;
    size_t count = 0;
    for (int slot : colliderIndexs_.part(index * colliderSlots, colliderSlots)) {
      if (slot >= 0 && colliderInfos_[slot].Enable) colliders[count++] = &colliderShapes_[slot];
    }
    dynamicBoneList_[index]->Chain().Swing(paused_[index] ? 0 : steps,
                                           std::span(colliders).first(count));
  };
  parallelTransforms(headRootTransforms_, swing).wait();
}

// How many steps are due. After three the rest of the time is forgotten.
int DynamicBoneJobManager::TakeSteps() {
  constexpr int most = 3;
  constexpr float rounding = 1e-5f;  // lets a frame that ends just with a step count it
  if (m_UpdateRate < 1) return 1;
  m_Time += engine::Time::delta();
  int steps = 0;
  for (float step = 1 / m_UpdateRate; m_Time >= step - rounding && steps < most; ++steps)
    m_Time -= step;
  if (steps == most) m_Time = 0;
  return steps;
}

void DynamicBoneJobManager::MoveObjects() {
  constexpr float farthest = 5;  // a longer way in a frame means that the model was put elsewhere
  constexpr float rounding = 1e-3f;  // smaller changes of scale don't count
  paused_.assign(dynamicBoneList_.size(), false);
  for (size_t i = 0; i < dynamicBoneList_.size(); ++i) {
    const Ref<DynamicBoneJob>& chain = dynamicBoneList_[i];
    if (!chain) continue;
    paused_[i] = engine::paceOf(chain) == 0;
    HeadInfo& head = chain->headInfo;
    Ref<Transform> place = chain->transform();
    engine::Vec3 position = place->position();
    head.ObjectMove = position - std::exchange(head.ObjectPrevPosition, position);
    head.IsPlacedAnew |= length(head.ObjectMove) > farthest;
    float scale = std::abs(place->lossyScale().x);
    if (std::abs(scale - head.ObjectScale) <= rounding * scale) continue;
    head.ObjectScale = scale;
    head.IsPlacedAnew = true;
  }
}

void DynamicBoneJobManager::PlaceColliders() {
  for (int i = 0; i < colliderInfos_.size(); ++i) {
    ColliderInfo& info = colliderInfos_[i];
    const Ref<Transform>& bone = colliderTransforms_[i];
    if (!info.Enable || !bone) continue;
    info.WorldPosition = bone->position();
    info.WorldRotation = bone->rotation();
    info.LossyScale = bone->lossyScale();
    colliderShapes_[i] = ColliderShape(info);
  }
}

LUA_EXPOSE(DynamicBoneJobManager);
REGISTER_TYPE(DynamicBoneJobManager);

}  // namespace client
