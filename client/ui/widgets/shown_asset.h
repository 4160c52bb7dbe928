#pragma once
#include <functional>
#include <string>

#include "client/core/object.h"

namespace engine {
class Component;
class Entity;
}  // namespace engine

namespace client::Vorn {

namespace Res {
class AssetReference;
}

namespace UI {

// Keeps what a control shows. That stays until the next one has arrived, however slow it is.
class ShownAsset {
 public:
  ~ShownAsset() { Release(); }

  // Shows an asset, and tells whether it did: otherwise the one before stays.
  using Show = std::function<bool(const Ref<engine::Entity>& asset)>;
  // Only what was asked for last is shown. The owner holds this object.
  void Load(engine::Component& owner, const std::string& path, const Show& show);
  // Of what still loads.
  void Cancel();
  void Release();

 private:
  void Settle();

  Ref<Res::AssetReference> shown_, next_;
  int request_ = 0;
  bool arrived_ = false, taken_ = false;  // the next one
};

}  // namespace UI
}  // namespace client::Vorn
