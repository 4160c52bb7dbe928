#pragma once
#include <string>
#include <utility>
#include <vector>

#include "client/core/object.h"
#include "engine/assets.h"
#include "engine/scene.h"

namespace client::Vorn::Res {

class AssetProviderBase;

enum class EAssetStates { None = 0, Loading = 1, Checking = 2, Success = 3, Fail = 4 };
BOOST_DESCRIBE_ENUM(EAssetStates, None, Loading, Checking, Success, Fail)

// The caller's view of one asset load. Everybody who loads the same asset sees the same handle.
class AssetOperationHandle : public Object {
 public:
  using Callback = Delegate<void(Ref<AssetOperationHandle>)>;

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

  // Called once when the load is done; at once when it already is.
  void AddCompleted(const Callback& callback);
  void RemoveCompleted(const Callback& callback);

  // The names of every asset in the handle's bundle, and all those of one kind.
  template <class T>
  std::pair<std::vector<std::string>, std::vector<Ref<T>>> GetAllBundleAssets() const {
    Ref<engine::Bundle> bundle = LoadedBundle();
    if (!bundle) return {};
    return {bundle->names(), bundle->loadAll<T>()};
  }
  BOOST_DESCRIBE_CLASS(AssetOperationHandle, (Object), (), (), ())

 private:
  Ref<engine::Bundle> LoadedBundle() const;

  const Ref<AssetProviderBase> _provider;
};

}  // namespace client::Vorn::Res
