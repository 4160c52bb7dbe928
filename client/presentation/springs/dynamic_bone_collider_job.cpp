/*
 * Keeps the record of a collider for spring bones and signs it on and off with
 * DynamicBoneJobManager. Waking fills the record with the settings and the pose at that moment;
 * enabling and disabling pass the component itself to the manager.
 */
#include "client/presentation/springs/dynamic_bone_collider_job.h"

#include <algorithm>

#include "client/presentation/springs/dynamic_bone_job_manager.h"
#include "engine/base/record.h"
#include "engine/scene/transform.h"

namespace client {

void DynamicBoneColliderJob::Apply() {
  LUA_METHOD(Apply);
  // Negative sizes become 0 in the settings themselves, not just in the record.
  m_Radius = std::max(m_Radius, 0.f);
  m_Height = std::max(m_Height, 0.f);
  colliderInfo.Direction = static_cast<int>(m_Direction);
  colliderInfo.Center = m_Center;
  colliderInfo.Bound = static_cast<int>(m_Bound);
  colliderInfo.Radius = m_Radius;
  colliderInfo.Height = m_Height;
}

void DynamicBoneColliderJob::wake() {
  Apply();
  colliderInfo.WorldPosition = transform()->position();
  colliderInfo.WorldRotation = transform()->rotation();
  colliderInfo.LossyScale = transform()->lossyScale();
}

void DynamicBoneColliderJob::onEnable() {
  DynamicBoneJobManager::Instance()->OnEnter(Ref<DynamicBoneColliderJob>(this));
}

void DynamicBoneColliderJob::onDisable() {
  // At shutdown the manager can end first, and must not be asked for again.
  if (DynamicBoneJobManager::IsDestroyed()) return;
  DynamicBoneJobManager::Instance()->OnExit(Ref<DynamicBoneColliderJob>(this));
}

// Tells the end once more: a collider that was switched off before its end had told of it too
// early.
void DynamicBoneColliderJob::onDestroy() { onDisable(); }

LUA_EXPOSE(DynamicBoneColliderJob);
REGISTER_TYPE(DynamicBoneColliderJob);

}  // namespace client
