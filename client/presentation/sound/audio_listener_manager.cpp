/*
 * Keeps one AudioListener on an object of its own and moves it to the followed camera's position.
 * Start creates the object; SetFollowCamera and LateUpdate both call Follow, which does nothing
 * until object and camera exist. Both are held weakly, so either may vanish first.
 */
#include "client/presentation/sound/audio_listener_manager.h"

#include "client/core/manager_bodies.h"
#include "engine/media/audio.h"
#include "engine/scene/scene.h"

namespace client {

using engine::AudioListener;

void AudioListenerManager::SetFollowCamera(const Ref<engine::Camera>& camera) {
  LUA_METHOD(SetFollowCamera, camera);
  camera_ = camera;
  if (!camera) return;
  if (auto own = camera->object()->get<AudioListener>()) own->setEnabled(false);
  // Moves at once, without waiting for the next LateUpdate.
  Follow();
}

void AudioListenerManager::Start() {
  LUA_METHOD(Start);
  root_ = engine::createKept("[AudioListenerManager]");
  root_->add<AudioListener>();
}

void AudioListenerManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  Follow();
}

void AudioListenerManager::Follow() {
  LUA_METHOD(Follow);
  if (root_ && camera_) root_->transform()->setPosition(camera_->transform()->position());
}

void AudioListenerManager::Destroy() {
  LUA_METHOD(Destroy);
  engine::destroy(root_.lock());
}

}  // namespace client

template class client::ManagerBase<client::AudioListenerManager>;
template class client::ModuleManager<client::AudioListenerManager>;
