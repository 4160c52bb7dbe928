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

  // Who listens is called once when the load is done; at once when it already is.
  class CompletedEvent : public Object {
   public:
    explicit CompletedEvent(const Ref<AssetProviderBase>& provider);
    void Add(const Callback& callback);
    void Remove(const Callback& callback);
    BOOST_DESCRIBE_CLASS(CompletedEvent, (Object), (), (), ())

   private:
    const Ref<AssetProviderBase> provider_;
  };

  explicit AssetOperationHandle(const Ref<AssetProviderBase>& provider);

  // False once the loader behind the handle was destroyed: all answers are neutral then.
  bool IsValid() const;
  EAssetStates States() const;
  float Progress() const;
  bool IsDone() const;
  bool IsAssetVaild() const;
  Ref<engine::Entity> AssetObject() const;
  // A new copy of a scene object template; none for every other asset.
  Ref<engine::SceneObject> InstantiateObject() const;

  Ref<CompletedEvent> Completed() const;

  // The names of every asset in the handle's bundle, and all assets of one kind.
  BundleAssets GetAllBundleAssets(const ClassRef& kind) const;
  BOOST_DESCRIBE_CLASS(AssetOperationHandle, (Object), (), (), ())

 private:
  const Ref<AssetProviderBase> provider_;
};

}  // namespace client::Vorn::Res
