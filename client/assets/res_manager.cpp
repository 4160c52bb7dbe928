/*
 * Loads assets, Lua chunks, shaders and the render pipeline, and spreads the callbacks of
 * asynchronous loads over several frames. MakeReference ties a one-shot callback to a new
 * reference and notes the load in `loading_`; for paced loads that callback comes from Queue,
 * which puts the result into `resQueue_`. Tick then drains that queue through DeliverResults,
 * within a budget for each frame that TakesTurn shares through `delivered_`. LateUpdate polls the
 * asset system, drops ended and cancelled loads, and from time to time releases unused assets.
 * Start and Destroy belong together, since one adds the atlas listener that the other removes.
 */
#include "client/assets/res_manager.h"

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_path_helper.h"
#include "client/assets/asset_reference.h"
#include "client/assets/asset_system.h"
#include "client/assets/compression.h"
#include "client/assets/download/web_request_base.h"
#include "client/assets/patch/patch_cache.h"
#include "client/assets/patch/patch_helper.h"
#include "client/core/logger.h"
#include "client/core/lua/lua_state.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/text/json_helper.h"
#include "client/core/text/ustring.h"
#include "client/core/threads/task_manager.h"
#include "client/core/ufile.h"
#include "engine/assets/assets.h"
#include "engine/device/device.h"
#include "engine/graphics/graphics.h"
#include "engine/pipeline/pipeline_asset.h"

namespace client {

using Vorn::Res::AssetBundleManager;
using Vorn::Res::AssetSystem;
using Vorn::Res::EAssetLoadMode;
using Vorn::Res::FileNameOf;
using Vorn::Res::FileNameWithoutExtension;
using Vorn::Res::Patch::PatchHelper;

namespace {

constexpr float releaseInterval = 3;  // seconds between two releases of unused assets

// The bundle of a shader. Shaders of a family lie in a bundle of their own,
// "TelmURPShader/Environment/Land" in "shader/environment", all others in the shared one.
std::string ShaderBundle(const std::string& shaderName) {
  size_t first = shaderName.find('/');
  size_t last = shaderName.rfind('/');
  // `first == last` holds for a name with a single slash, such as "TelmURPShader/Lit", and for one
  // with none, where both are npos. Neither names a family, so both go to the shared bundle.
  if (!shaderName.starts_with("TelmURPShader") || first == last) {
    return ResDefine::ShaderManifestPath;
  }
  // The cut starts at the first slash and stops before the last one, so "/Environment" brings its
  // own separator. Deeper families keep their inner slashes.
  return "shader" + UString::ToLowerFast(shaderName.substr(first, last - first));
}

// The strings are taken by value because the coroutine goes on after its caller has returned, when
// references to the caller's arguments could dangle.
engine::Routine DownloadZip(int reqCode, std::string url, std::string filePath) {
  auto request = New<Vorn::Download::WebGetRequest>(url);
  request->DownLoad();
  auto done = [request] { return request->IsDone(); };
  co_await done;
  bool unpacked = false;
  if (request->HasError()) {
    request->ReportError();
  } else {
    // The closure owns copies of the archive and the path, so the background work doesn't reach
    // into the request. A file already at `filePath` is deleted before unpacking, and the archive
    // goes into that file's folder.
    auto unpack = [archive = *request->GetData(), filePath] {
      UFile::DeleteFile(filePath);
      std::string folder = Vorn::Res::AssetPathHelper::GetDirectory(filePath);
      return Compression::UnzipFile(archive, folder, "", none);
    };
    auto unpacking = engine::inBackground(unpack, [](bool well) { return well; });
    co_await unpacking;
    unpacked = unpacking->result();
  }
  // Success and failure meet here: the request is disposed of and the rules get their event either
  // way. After a download error `unpacked` is still false, so they see a failed download and a
  // failed extraction alike.
  request->Dispose();
  TellRules(LuaEventKey::OnRecWebRequest, {reqCode, unpacked});
}

}  // namespace

void ResManager::Start() {
  LUA_METHOD(Start);
  engine::atlasWanted().add({this, &ResManager::emptyRequestAtlasFunc});
}

// Loaded assets are handed over before the rules' tasks run, so that whoever waits for a model puts
// it in its place before it is seen.
void ResManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  DeliverResults();
}

void ResManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  AssetSystem::UpdatePoll();
  ForgetCancelled();
  releaseEscapeTime_ += deltaTime;
  if (releaseEscapeTime_ >= releaseInterval) {
    Release();
    releaseEscapeTime_ = 0;
  }
}

void ResManager::Destroy() {
  LUA_METHOD(Destroy);
  ClearRes();
  // The same pair of object and method as in Start has to be given, as it is what identifies the
  // listener.
  engine::atlasWanted().remove({this, &ResManager::emptyRequestAtlasFunc});
}

void ResManager::emptyRequestAtlasFunc(
    const std::string& tag, const Delegate<void(const Ref<engine::Asset>& atlas)>& callback) {
  LUA_METHOD(emptyRequestAtlasFunc, tag, callback);
}

// Has no callback and so passes by both `loading_` and the queue: the result is in `handle` when
// the call returns.
Ref<ResManager::AssetReference> ResManager::LoadSync(const std::string& resourcePath,
                                                     Out<Ref<AssetOperationHandle>> handle,
                                                     bool useResources, bool OnlyLoadAb) {
  LUA_METHOD(LoadSync, resourcePath, handle, useResources, OnlyLoadAb);
  auto reference = New<AssetReference>(resourcePath, none);
  handle = reference->LoadAssetSync(FileNameOf(resourcePath), useResources, OnlyLoadAb);
  return reference;
}

Ref<ResManager::AssetReference> ResManager::AsyncLoad(const std::string& resourcePath,
                                                      const LoadCallback& loadCb) {
  LUA_METHOD(AsyncLoad, resourcePath, loadCb);
  // The callback and its reference are tied together before the load starts, so even a load that
  // ended at once would find both in place.
  Ref<AssetReference> reference = MakeReference(resourcePath, Queue(resourcePath, loadCb));
  reference->LoadAssetAsync();
  return reference;
}

Ref<ResManager::AssetReference> ResManager::AsyncLoadByAssetName(const std::string& abPath,
                                                                 const std::string& assetName,
                                                                 const LoadCallback& loadCb) {
  LUA_METHOD(AsyncLoadByAssetName, abPath, assetName, loadCb);
  // The bundle's path only labels the queued result; which asset is taken from the bundle is
  // decided by `assetName` below.
  Ref<AssetReference> reference = MakeReference(abPath, Queue(abPath, loadCb));
  reference->LoadAssetAsync(assetName);
  return reference;
}

Ref<ResManager::AssetReference> ResManager::AsyncLoadAsset(const std::string& resName,
                                                           const LoadCallback& loadCb) {
  LUA_METHOD(AsyncLoadAsset, resName, loadCb);
  // Goes round the queue, so this callback neither waits for a turn nor uses up the frame's
  // budget. If the handle isn't done when the load reports, `loadCb` isn't called at all, since
  // MakeReference calls back only once.
  Ref<AssetReference> reference = MakeReference(resName, [loadCb](auto&, auto& handle) {
    if (handle->IsDone()) loadCb(handle->AssetObject());
  });
  reference->LoadAssetAsync();
  return reference;
}

std::optional<Bytes> ResManager::LoadLua(Ref<AssetReference>& luaRef, const std::string& abPath,
                                         const std::string& chunkName) {
  LUA_METHOD(LoadLua, luaRef, abPath, chunkName);
  // A reference that is passed in is used again, so several chunks can come from one bundle.
  // `abPath` then matters only as the source of the name when `chunkName` is empty.
  if (!luaRef) luaRef = New<AssetReference>(abPath, none);
  std::string name = FileNameOf(chunkName.empty() ? abPath : chunkName);
  Ref<AssetOperationHandle> handle = luaRef->LoadAssetSync(name, false, false);
  if (auto text = refCast<engine::TextAsset>(handle->AssetObject())) return text->bytes();
  Logger::LogError("Load Lua failed" + name);
  // Emptying the caller's reference lets the next call start with a new one instead of the one
  // that failed.
  luaRef->Release();
  luaRef = none;
  return std::nullopt;
}

void ResManager::AsynLoadShader(const std::string& shaderName,
                                const Delegate<void(Ref<engine::Shader>)>& shaderFinish) {
  LUA_METHOD(AsynLoadShader, shaderName, shaderFinish);
  // The Lua call stack is read now, while the asking script is still on it; when the answer comes,
  // the stack belongs to somebody else.
  const std::string road = LuaState::Traceback();
  const std::string missing =
      "There is no shader " + shaderName + (road.empty() ? "" : "\n" + road);
  auto answer = [=](Ref<engine::Shader> shader) {
    // Some shaders ship inside the application, and in no bundle.
    if (!shader) shader = engine::Shader::find(shaderName);
    if (!shader) AssetSystem::TellMissing(shaderName, missing);
    shaderFinish(shader);
  };
  // Without bundles the answer comes inside this call, from the shaders that the engine can find
  // by name.
  if (AssetSystem::LoadMode == EAssetLoadMode::ResourceMode) return answer(none);
  // The shader is handed on before the reference is released. Since the reference isn't returned
  // to the caller, it has to be released here, also when the handle isn't done.
  auto finished = [=](auto& reference, auto& handle) {
    if (handle->IsDone()) answer(refCast<engine::Shader>(handle->AssetObject()));
    reference->Release();
  };
  Ref<AssetReference> reference = MakeReference(ShaderBundle(shaderName), finished);
  // Inside the bundle the shader goes by the last part of its name:
  // "TelmURPShader/Environment/Land" is asked for as "Land".
  reference->LoadAssetAsync(FileNameWithoutExtension(shaderName));
}

void ResManager::WarmUpResourceShader(const std::string& resSvcPath) {
  LUA_METHOD(WarmUpResourceShader, resSvcPath);
  resSvc_ = engine::Builtin::load<engine::ShaderVariants>(resSvcPath);
  if (resSvc_) resSvc_->warmUp();
}

void ResManager::loadAllShader() {
  LUA_METHOD(loadAllShader);
  if (AssetSystem::LoadMode != EAssetLoadMode::BundleMode) return;
  WarmUPAllShader(ResDefine::ShaderManifestPath, "__ab_svc");
}

void ResManager::LoadPipelineAsset(const std::string& assetPath) {
  LUA_METHOD(LoadPipelineAsset, assetPath);
  // ShownAsset acts on the returned value: after false it keeps the former pipeline asset, and the
  // engine's settings are untouched as well. An asset that is none fails the cast too and takes
  // the same way.
  pipeline_.LoadUnpaced(assetPath, this, [](const Ref<engine::Entity>& asset) {
    auto pipeline = refCast<engine::PipelineAsset>(asset);
    if (!pipeline) {
      Logger::LogError("rendx asset 加载错误 {0} (this is no pipeline)", {asset});
      return false;
    }
    engine::PipelineAsset::setGraphics(pipeline);
    engine::PipelineAsset::setQuality(pipeline);
    return true;
  });
}

void ResManager::Release() {
  LUA_STATIC(ResManager, Release);
  AssetSystem::Release();
}

void ResManager::ForceReleaseAll() {
  LUA_METHOD(ForceReleaseAll);
  AssetSystem::ForceReleaseAll();
}

// Lets go of what the module itself holds. Results that still wait in the queue are dropped
// without a call to their callbacks.
void ResManager::ClearRes() {
  LUA_METHOD(ClearRes);
  resSvc_ = none;
  if (shaderSVCRef_) shaderSVCRef_->Release();
  shaderSVCRef_ = none;
  pipeline_.Release();
  resQueue_.clear();
  loading_.clear();
}

bool ResManager::isResUpdate() {
  LUA_METHOD(isResUpdate);
  return AssetSystem::bForceDestoryLoader;
}

std::string ResManager::GetApplicationVersion() {
  LUA_METHOD(GetApplicationVersion);
  std::string version = engine::device().version;
  if (AssetSystem::LoadMode != EAssetLoadMode::BundleMode) return version;
  // Swaps the part after the last dot: "1.4.7" with resource version 52 gives "1.4.52". A version
  // without a dot is kept whole and gets the number appended.
  return UString::Format("{0}.{1}", {version.substr(0, version.rfind('.')),
                                     AssetBundleManager::Instance()->ResourceVersion});
}

void ResManager::DownloadZipFileAsync(int reqCode, const std::string& url,
                                      const std::string& filePath) {
  LUA_METHOD(DownloadZipFileAsync, reqCode, url, filePath);
  TaskManager::CreateTask(DownloadZip(reqCode, url, filePath), none);
}

// A downloaded record for that quality decides alone if there is one, and one that yields no
// object counts as no match. Otherwise the last part of the application's version is compared, so
// "1.4.7" matches resource version 7. Both sides are compared as text, hence "1.4.07" would not
// match.
bool ResManager::IsQualityVerMatch(ResDefine::ResQuality targetRes) {
  LUA_METHOD(IsQualityVerMatch, targetRes);
  const std::string inUse = std::to_string(AssetBundleManager::Instance()->ResourceVersion);
  if (PatchHelper::CheckSandboxCacheFileExist(targetRes)) {
    auto cache = Vorn::Utility::JsonHelper::ObjectFromJson<Vorn::Res::Patch::PatchCache>(
        UFile::ReadFileStr(PatchHelper::GetSandboxCacheFilePath(targetRes)));
    return cache && std::to_string(cache->ResourceVersion) == inUse;
  }
  const std::string version = engine::device().version;
  return version.substr(version.rfind('.') + 1) == inUse;
}

Ref<ResManager::AssetReference> ResManager::MakeReference(const std::string& path,
                                                          Finished finished) {
  LUA_METHOD(MakeReference, path, finished);
  // The callback belongs to the reference, so it knows the reference only weakly; a strong one
  // would make a cycle that keeps both alive. It is filled in below, once the reference exists.
  auto self = std::make_shared<Weak<AssetReference>>();
  // Shared by the callback and the entry in `loading_`, so that either side can empty it for both.
  auto toCall = std::make_shared<Finished>(std::move(finished));
  auto reference = New<AssetReference>(
      path, AssetReference::Callback(this, [=](const Ref<AssetOperationHandle>& handle) {
        Ref<AssetReference> loaded = *self;
        // The function is taken out before it is called, so it runs at most once, and the empty
        // slot tells ForgetCancelled that this load has ended.
        if (Finished finished = std::exchange(*toCall, nullptr)) finished(loaded, handle);
      }));
  *self = reference;
  // This strong reference keeps the load alive when the caller drops the returned one.
  // ForgetCancelled or ClearRes takes it away again.
  loading_.push_back({reference, toCall});
  return reference;
}

// Forgets cancelled loads together with those that ended. All of a frame go at once, since hundreds
// may be under way.
void ResManager::ForgetCancelled() {
  LUA_METHOD(ForgetCancelled);
  std::erase_if(loading_, [](const Load& load) {
    // A load stays only while its callback is still to run and its reference is active. Otherwise
    // the shared slot is emptied, which frees what the callback captured and silences a late
    // result of a cancelled load.
    if (*load.finished && load.reference->IsAcitive()) return false;
    *load.finished = nullptr;
    return true;
  });
}

// Only a valid asset waits for its turn. A failed load has nothing to put into the scene, so its
// caller hears none at once and outside the budget.
ResManager::Finished ResManager::Queue(const std::string& path, const LoadCallback& loadCb) {
  LUA_METHOD(Queue, path, loadCb);
  return [=, this](const Ref<AssetReference>& reference, const Ref<AssetOperationHandle>& handle) {
    if (handle->IsAssetVaild()) {
      resQueue_.push_back({path, loadCb, handle->AssetObject(), reference});
    } else {
      loadCb(none);
    }
  };
}

bool ResManager::TakesTurn() {
  LUA_METHOD(TakesTurn);
  // Nobody may overtake results that already wait, so the queue must be empty. If DeliverResults
  // handed over 7 and emptied it, 3 more may take a turn before the next Tick.
  bool hasRoom = resQueue_.empty() && delivered_ < SpwanCountEveryFrame;
  if (hasRoom) ++delivered_;
  return hasRoom;
}

void ResManager::DeliverResults() {
  LUA_METHOD(DeliverResults);
  delivered_ = 0;
  while (!resQueue_.empty() && delivered_ < SpwanCountEveryFrame) {
    // The entry leaves the queue before its callback runs, because the callback may start loads or
    // clear the queue.
    resInsInfo next = std::move(resQueue_.front());
    resQueue_.pop_front();
    // Entries that are skipped here don't count, so cancelled loads cost the others no turn.
    if (!next.loader || !next.loader->IsAcitive()) continue;  // the asset was let go before it came
    ++delivered_;
    // When `guarded` gives false, the method leaves at once without looking at the queue again;
    // what is left waits for the next Tick.
    if (!engine::guarded(next.resName, [&] { next.finishCb(next.obj); })) return;
  }
}

void ResManager::WarmUPAllShader(const std::string& shaderPath,
                                 const std::string& ShaderVariantsName) {
  LUA_METHOD(WarmUPAllShader, shaderPath, ShaderVariantsName);
  auto reference = New<AssetReference>(shaderPath, none);
  // The member keeps the reference after this call, and with it the hold on the variants' bundle,
  // until ClearRes releases it.
  shaderSVCRef_ = reference;
  Ref<AssetOperationHandle> handle = reference->LoadAssetSync(ShaderVariantsName, false, false);
  if (auto variants = refCast<engine::ShaderVariants>(handle->AssetObject())) variants->warmUp();
}

}  // namespace client

// Instantiates the two base templates for this class here, where the class is complete.
template class client::ManagerBase<client::ResManager>;
template class client::ModuleManager<client::ResManager>;
