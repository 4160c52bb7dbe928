#include "client/scene/worn.h"

#include "client/assets/awaited_assets.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

// Whether this model is worn already. One that had come and is gone has to be loaded again.
bool Worn::IsWorn(const std::string& path) const {
  return isWorn_ && path == path_ && (now_.model || !hasCome_);
}

bool Worn::IsComing() const { return isWorn_ && !hasCome_ && now_.asset; }

void Worn::Look::Drop() {
  asset.Release();
  if (auto gone = std::exchange(model, none)) engine::destroy(Ref<engine::SceneObject>(gone));
}

void Worn::Begin(const std::string& path, const Ref<engine::Transform>& parent, Object* owner,
                 const Delegate<void()>& begins) {
  if (path == path_ && now_.model) {
    isWorn_ = true;
    now_.model->setActive(true);
    return begins();
  }
  if (isWorn_ && now_.model) {
    former_.Drop();
    std::swap(former_, now_);
  } else {
    now_.Drop();
  }
  isWorn_ = true;
  hasCome_ = false;
  path_ = path;
  Weak<engine::Transform> below = parent;
  LoadNowOrInTurn(now_.asset, path, owner, [=, this](const Ref<engine::Entity>& loaded) {
    auto model = refCast<engine::Template>(loaded);
    if (loaded && !model) TellOtherKind(*loaded, typeid(engine::Template));
    if (!model) return false;  // the model comes later if it is still downloaded
    hasCome_ = true;
    former_.Drop();
    if (below.identity() && !below) return false;
    now_.model = engine::copy(model, below ? below->object() : none);
    begins();  // the callback may end this object
    return true;
  });
}

void Worn::Hide() {
  if (!now_.model) return TakeOff();
  isWorn_ = false;
  now_.model->setActive(false);
}

void Worn::TakeOff() {
  isWorn_ = hasCome_ = false;
  path_.clear();
  now_.Drop();
  former_.Drop();
}

}  // namespace client
