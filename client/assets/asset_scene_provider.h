#pragma once
#include "client/assets/asset_provider_base.h"

namespace engine {
class SceneOpening;
}

namespace client::Vorn::Res {

// Opens one scene for its loader.
class AssetSceneProvider : public AssetProviderBase {
 public:
  AssetSceneProvider(const Ref<AssetLoaderBase>& owner, const std::string& assetName,
                     bool bAdditive, bool bActive);

  void Update() override;
  Ref<AssetOperationHandle> LoadAssetSync(bool OnlyLoadAb) override;
  void Cancel() override;
  float Progress() const override;
  void Release() override;
  BOOST_DESCRIBE_CLASS(AssetSceneProvider, (AssetProviderBase), (), (), ())

 private:
  bool StartOpening();
  void Opened();

  const bool additive_;  // opens the scene beside the others, not in their place
  const bool active_;    // the scene may activate as soon as it is loaded
  Ref<engine::SceneOpening> asyncOp_;
  int scene_ = 0;
};

}  // namespace client::Vorn::Res
