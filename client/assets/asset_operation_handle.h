#pragma once
#include <string>
#include <tuple>
#include <vector>

#include "client/core/lua/value.h"
#include "client/core/object.h"

namespace engine {
class Asset;
class Entity;
class SceneObject;
}  // namespace engine

namespace client::Vorn::Res {

class AssetProviderBase;

BOOST_DEFINE_ENUM_CLASS(EAssetStates, None, Loading, Checking, Success, Fail)

// The caller's view of one asset load. Everybody who loads the same asset sees the same handle.
class AssetOperationHandle : public Object {
 public:
  using Callback = Delegate<void(Ref<AssetOperationHandle>)>;
  using BundleAssets = std::tuple<std::vector<std::string>, std::vector<Ref<engine::Asset>>>;

  // Calls each listener once when the load is done, or right away when it already is.
  class CompletedEvent : public Object {
   public:
    explicit CompletedEvent(const Ref<AssetProviderBase>& provider);
    void Add(const Callback& callback);
    void Remove(const Callback& callback);
    bool IsAwaited() const;  // whether somebody hasn't been called yet
    BOOST_DESCRIBE_CLASS(CompletedEvent, (Object), (), (), ())

   private:
    const Ref<AssetProviderBase> provider_;
  };

  explicit AssetOperationHandle(const Ref<AssetProviderBase>& provider);

  // False once the loader behind the handle was destroyed. From then on the handle answers as if
  // nothing was loaded.
  bool IsValid() const;
  EAssetStates States() const;
  float Progress() const;
  bool IsDone() const;
  bool IsAssetVaild() const;
  Ref<engine::Entity> AssetObject() const;
  // A new copy of the loaded scene object template; none when the asset is of another kind.
  Ref<engine::SceneObject> InstantiateObject() const;

  Ref<CompletedEvent> Completed() const;

  // The names of all assets in the handle's bundle, and those assets that are of the given kind.
  BundleAssets GetAllBundleAssets(const ClassRef& kind) const;
  BOOST_DESCRIBE_CLASS(AssetOperationHandle, (Object), (), (), ())

 private:
  const Ref<AssetProviderBase> provider_;
};

}  // namespace client::Vorn::Res
