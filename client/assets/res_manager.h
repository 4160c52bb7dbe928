#pragma once
#include <deque>
#include <memory>
#include <string>

#include "client/assets/shown_asset.h"
#include "client/core/lua/value.h"
#include "client/core/module_manager.h"
#include "client/core/res_define.h"

namespace engine {
class Asset;
class Entity;
class Shader;
class ShaderVariants;
}  // namespace engine

namespace client {

namespace Vorn::Res {
class AssetOperationHandle;
class AssetReference;
}  // namespace Vorn::Res

// The resource module: the one front through which assets, Lua chunks, shaders and the pipeline
// settings are loaded. It hands over the results of asynchronous loads a few a frame, and every 3
// seconds lets go of assets that nobody uses. References that it returns belong to the caller.
class ResManager : public ModuleManager<ResManager> {
 public:
  using AssetReference = Vorn::Res::AssetReference;
  using AssetOperationHandle = Vorn::Res::AssetOperationHandle;
  using LoadCallback = Delegate<void(Ref<engine::Entity>)>;
  static constexpr int SpwanCountEveryFrame = 10;

  void Start() override;
  void Tick(float deltaTime) override;
  void LateUpdate(float deltaTime) override;
  void Destroy() override;

  // Loads an asset. Where no name is given, a bundle's asset is the one named like the path's file.
  Ref<AssetReference> LoadSync(const std::string& resourcePath,
                               Out<Ref<AssetOperationHandle>> handle, bool useResources,
                               bool OnlyLoadAb);
  Ref<AssetReference> AsyncLoad(const std::string& resourcePath, const LoadCallback& loadCb);
  Ref<AssetReference> AsyncLoadByAssetName(const std::string& abPath, const std::string& assetName,
                                           const LoadCallback& loadCb);
  // Loads an asset and calls back in the frame in which it arrives, however many others do.
  Ref<AssetReference> AsyncLoadAsset(const std::string& resName, const LoadCallback& loadCb);
  // Whether one more loaded asset may be handed over in this frame, ahead of its turn. It counts as
  // one of this frame's few.
  bool TakesTurn();
  // The bytes of a Lua chunk. `luaRef` is made when empty, and emptied when the load fails.
  std::optional<Bytes> LoadLua(Ref<AssetReference>& luaRef, const std::string& abPath,
                               const std::string& chunkName);

  void AsynLoadShader(const std::string& shaderName,
                      const Delegate<void(Ref<engine::Shader>)>& shaderFinish);
  void WarmUpResourceShader(const std::string& resSvcPath);
  void loadAllShader();
  void LoadPipelineAsset(const std::string& assetPath);

  static void Release();
  void ForceReleaseAll();
  void ClearRes();
  bool isResUpdate();
  // Downloads a zip archive and unpacks it beside `filePath`. The rules hear of the end by an event
  // with their number `reqCode`.
  void DownloadZipFileAsync(int reqCode, const std::string& url, const std::string& filePath);
  // Whether the downloads for another quality level are as new as the resources in use.
  bool IsQualityVerMatch(ResDefine::ResQuality targetRes);
  // The application's version; in bundle mode its last part is the version of the resources in use.
  std::string GetApplicationVersion();

  // Called by the engine when a sprite atlas is wanted. It does nothing, since atlases come only
  // with the assets that need them.
  void emptyRequestAtlasFunc(const std::string& tag,
                             const Delegate<void(const Ref<engine::Asset>& atlas)>& callback);

  bool SkipCDN = true;  // content isn't checked against the download servers
  BOOST_DESCRIBE_CLASS(ResManager, (ModuleManager<ResManager>), (SpwanCountEveryFrame, SkipCDN), (),
                       ())

 private:
  struct resInsInfo {
    std::string resName;
    LoadCallback finishCb;
    Ref<engine::Entity> obj;
    Ref<AssetReference> loader;
  };
  using Finished =
      std::function<void(const Ref<AssetReference>&, const Ref<AssetOperationHandle>&)>;
  // A load under way. The callback may hold the reference, so it goes as soon as the load is
  // delivered or cancelled.
  struct Load {
    Ref<AssetReference> reference;
    std::shared_ptr<Finished> finished;
  };

  // A reference whose load calls back even if the caller doesn't keep the reference.
  Ref<AssetReference> MakeReference(const std::string& path, Finished finished);
  void ForgetCancelled();
  Finished Queue(const std::string& path, const LoadCallback& loadCb);
  void DeliverResults();
  void WarmUPAllShader(const std::string& shaderPath, const std::string& ShaderVariantsName);

  Ref<engine::ShaderVariants> resSvc_;  // shader variants, held so that they stay loaded
  std::vector<Load> loading_;           // loads under way
  std::deque<resInsInfo> resQueue_;     // loaded assets that are still to be handed over
  int delivered_ = 0;                   // assets handed over in this frame
  float releaseEscapeTime_ = 0;
  Ref<AssetReference> shaderSVCRef_;
  ShownAsset pipeline_;
};

}  // namespace client
