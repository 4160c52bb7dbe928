#include "client/scene/worn.h"

#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

// One that had come and is gone is loaded again.
bool Worn::IsWorn(const std::string& path) const {
  return isWorn_ && path == path_ && (model_ || !hasCome_);
}

void Worn::Begin(const std::string& path, const Ref<engine::Transform>& parent, Object* owner,
                 const Delegate<void()>& begins) {
  if (path == path_ && model_) {
    isWorn_ = true;
    model_->setActive(true);
    return begins();
  }
  TakeOff();
  isWorn_ = true;
  path_ = path;
  Weak<engine::Transform> below = parent;
  asset_.Load(path, owner, [this, below, begins](const Ref<engine::Template>& model) {
    if (!model) return true;  // it may still be downloaded
    hasCome_ = true;
    if (!below) return false;
    model_ = engine::copy(model, below->object());
    begins();  // which may end this
    return true;
  });
}

void Worn::Hide() {
  if (!model_) return TakeOff();
  isWorn_ = false;
  model_->setActive(false);
}

void Worn::TakeOff() {
  isWorn_ = hasCome_ = false;
  path_.clear();
  asset_.Release();
  if (auto model = std::exchange(model_, none)) engine::destroy(Ref<engine::SceneObject>(model));
}

}  // namespace client
