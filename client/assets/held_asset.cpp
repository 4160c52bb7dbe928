#include "client/assets/held_asset.h"

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_reference.h"
#include "client/assets/awaited_assets.h"
#include "client/assets/res_manager.h"
#include "client/core/collections/listeners.h"
#include "client/core/slips.h"
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/frame/loop.h"

namespace client {

using engine::Entity;
using Vorn::Res::AssetBundleManager;
using Vorn::Res::AssetReference;

namespace {

// A load that found nothing, though the asset can still be downloaded and its owner still wants it.
class Awaited : public Object {
 public:
  virtual void LoadDownloaded() = 0;
};

Listeners<Awaited>& AllAwaited() {
  static auto& all = engine::Loop::untilEnd<Listeners<Awaited>>();
  return all;
}

// A load for a caller who keeps the reference himself. It lives as long as it is under way or waits
// for a download.
class Wish : public Awaited {
 public:
  Wish(const std::string& path, const Delegate<void(Ref<Entity>)>& arrived)
      : path_(path), arrived_(arrived) {}
  ~Wish() override {
    if (late_) late_->Release();  // the owner's reference holds the asset
  }

  Ref<AssetReference> Begin() {
    Ref<AssetReference> reference = Load();
    owners_ = reference;
    return reference;
  }
  void LoadDownloaded() override {
    if (!IsWanted() || IsToDownload(path_)) return;
    if (late_) late_->Release();
    late_ = Load();
  }
  // Until the first load has begun, nobody can have released the reference.
  bool IsWanted() const { return !owners_.identity() || (owners_ && owners_->IsAcitive()); }
  bool IsLate() const { return static_cast<bool>(late_); }

 private:
  Ref<AssetReference> Load();

  const std::string path_;
  const Delegate<void(Ref<Entity>)> arrived_;
  Weak<AssetReference> owners_;
  Ref<AssetReference> late_;
};

// The wishes whose asset is missing and can still be downloaded.
std::vector<Ref<Wish>>& Wishes() {
  static auto& all = engine::Loop::untilEnd<std::vector<Ref<Wish>>>();
  return all;
}

Ref<AssetReference> Wish::Load() {
  return ResManager::Instance()->AsyncLoad(path_,
                                           [wish = Ref<Wish>(this)](const Ref<Entity>& asset) {
                                             if (!wish->IsWanted()) return;
                                             bool isAwaited = !asset && IsToDownload(wish->path_);
                                             if (isAwaited) Wishes().push_back(wish);
                                             wish->arrived_(asset);
                                           });
}

}  // namespace

Ref<AssetReference> LoadAwaited(const std::string& path,
                                const Delegate<void(Ref<Entity>)>& arrived) {
  return New<Wish>(path, arrived)->Begin();
}

bool IsToDownload(const std::string& path) {
  return AssetBundleManager::Instance()->IsToDownload(path);
}

void LoadAwaitedAssets() {
  AllAwaited().Tell([](Awaited& one) { one.LoadDownloaded(); });
  for (const auto& wish : std::exchange(Wishes(), {})) {
    wish->LoadDownloaded();
    if (wish->IsWanted() && !wish->IsLate()) Wishes().push_back(wish);
  }
}

// One load and what it brought. It outlives its `HeldAsset` when an owner dies, or asks again,
// while he is told.
class HeldAsset::Hold : public Awaited {
 public:
  Hold() = default;  // `LoadNow` needs no callback
  Hold(const std::string& path, const Told& told, bool isPaced)
      : path_(path), told_(told), isPaced_(isPaced) {}

  void Load() {
    auto load = isPaced_ ? &ResManager::AsyncLoad : &ResManager::AsyncLoadAsset;
    Keep((*ResManager::Instance().*load)(path_, {this, &Hold::Arrive}));
  }
  void Keep(const Ref<AssetReference>& reference) {
    isOver_ ? reference->Release() : void(reference_ = reference);
  }
  void Arrive(Ref<Entity> asset) {
    bool isUsed = true;  // an owner that fails half-way may use the asset, too
    Told told = asset ? std::exchange(told_, none) : told_;
    engine::guarded("HeldAsset", [&] { isUsed = told(asset); });
    if (isOver_) return;
    isAwaited_ = !asset && IsToDownload(path_);
    if (isAwaited_) return AllAwaited().Add(Ref<Awaited>(this));
    if (!isUsed) Release();
  }
  void LoadDownloaded() override {
    if (IsToDownload(path_)) return;
    StopAwaiting();
    Ref<AssetReference> missing = std::exchange(reference_, none);
    Load();
    if (missing) missing->Release();
  }
  void Release() {
    StopAwaiting();
    isOver_ = true;
    told_ = none;
    if (Ref<AssetReference> reference = std::exchange(reference_, none)) reference->Release();
  }
  bool IsOver() const { return isOver_; }
  const Ref<AssetReference>& Reference() const { return reference_; }
  bool IsActive() const { return !isOver_ && (!reference_ || reference_->IsAcitive()); }

 private:
  void StopAwaiting() {
    if (std::exchange(isAwaited_, false)) AllAwaited().Remove(Ref<Awaited>(this));
  }

  std::string path_;
  Told told_;
  bool isPaced_ = false, isAwaited_ = false;
  Ref<AssetReference> reference_;  // set once the load has begun
  bool isOver_ = false;
};

void TellOtherKind(const Entity& asset, const std::type_info& wanted) {
  TellSlip("The asset " + asset.name() + " is a " + engine::bareTypeName(typeid(asset)) +
           ", not a " + engine::bareTypeName(wanted) +
           (dynamic_cast<const engine::TextAsset*>(&asset)
                ? " (only a file that ends in .asset can be one)"
                : ""));
}

HeldAsset& HeldAsset::operator=(HeldAsset other) noexcept {
  std::swap(hold_, other.hold_);
  return *this;
}

// After `Load` only `hold` is safe to touch: the callback may have destroyed this `HeldAsset`.
void HeldAsset::Start(const std::string& path, const Told& told, bool isPaced) {
  Release();
  auto hold = New<Hold>(path, told, isPaced);
  hold_ = hold;
  hold->Load();
}

Ref<Entity> HeldAsset::LoadAtOnce(const std::string& path) {
  Release();
  hold_ = New<Hold>();
  Ref<Vorn::Res::AssetOperationHandle> handle;
  hold_->Keep(ResManager::Instance()->LoadSync(path, handle, false, false));
  return handle ? handle->AssetObject() : none;
}

void HeldAsset::Release() {
  if (Ref<Hold> hold = std::exchange(hold_, none)) hold->Release();
}

HeldAsset::operator bool() const { return hold_ && !hold_->IsOver(); }

Ref<AssetReference> HeldAsset::Reference() const { return hold_ ? hold_->Reference() : none; }

bool HeldAsset::IsActive() const { return hold_ && hold_->IsActive(); }

}  // namespace client
