// Run and mask.
#include "client/world/fog/bigworld_fog_manager.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

#include "client/assets/res_manager.h"
#include "client/core/game_define.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/threads/loom.h"
#include "client/render/quality/render_pipe_line_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/fog/big_world_genarate_fog_map_feature_render.h"
#include "client/world/fog/fog_anim_container.h"
#include "client/world/fog/fog_sel_container.h"
#include "client/world/fog/fog_simulate_manager.h"
#include "client/world/fog/offline_fog_manager.h"
#include "client/world/fog/union_fake_fog_manager.h"
#include "client/world/fog/world_fog_data.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "engine/base/log.h"
#include "engine/frame/debug.h"
#include "engine/graphics/byte_texture.h"
#include "engine/graphics/quad.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"

namespace client {

using engine::shaderGlobals;
using engine::toInt;
using engine::Vec2;
using engine::Vec2i;
using engine::Vec4;
using Vorn::Rendering::BigWorldGenarateFogMapFeatureRender;
using Vorn::Rendering::KBigWorldLandBakeRenderFeature;
using Vorn::Res::AssetReference;

namespace {

constexpr const char* maskKeyword = "_MASK_ON";
constexpr uint8_t fogTexel = 255, clearTexel = 0;
constexpr int blockPoints = 8;  // in a row of a word

// The texels of eight points, by their bits. The first point has the lowest bit, and the lowest byte.
static_assert(std::endian::native == std::endian::little);
constexpr std::array<uint64_t, 256> texelsOf = [] {
  std::array<uint64_t, 256> all{};
  for (int bits = 0; bits < 256; ++bits) {
    for (int i = 0; i < blockPoints; ++i) {
      if (bits >> i & 1) all[bits] |= uint64_t{fogTexel} << 8 * i;
    }
  }
  return all;
}();

// Writes up to eight texels and answers what was there.
uint64_t writeTexels(uint8_t* texels, uint64_t now, int count) {
  uint64_t before = 0;
  if (count == blockPoints) {  // of fixed length, which is faster
    std::memcpy(&before, texels, sizeof before);
    if (before != now) std::memcpy(texels, &now, sizeof now);
  } else {
    std::memcpy(&before, texels, count);
    std::memcpy(texels, &now, count);
  }
  return before;
}

Vec2i truncated(Vec2 v) { return {toInt(v.x), toInt(v.y)}; }

int fogLayer() { return std::max(engine::Layers::number(GameDefine::FogLayer), 0); }

void letGo(Ref<AssetReference>& asset) {
  if (Ref<AssetReference> old = std::exchange(asset, none)) old->Release();
}

// Hands a material on and keeps its asset, unless it is missing or nobody takes it any more. The call
// may come inside this one.
template <class Take>
void loadMaterial(BigworldFogManager& owner, const std::string& path, Ref<AssetReference>& kept,
                  Take take) {
  if (path.empty()) return;
  auto refused = std::make_shared<bool>(false);
  auto onLoaded = [refused, &kept, take](Ref<engine::Entity> loaded) {
    *refused = !take(refCast<engine::Material>(loaded));
    if (*refused) letGo(kept);
  };
  kept = ResManager::Instance()->AsyncLoadAsset(path, {&owner, onLoaded});
  if (*refused) letGo(kept);
}

// Lies flat over an area of the ground.
void spreadOut(const Ref<engine::SceneObject>& quad, Vec2 center, Vec2 size, float height) {
  Ref<engine::Transform> place = quad->transform();
  place->setPosition({center.x, height, center.y});
  place->setRotation(engine::fromEuler(90, 0, 0));
  place->setLocalScale({size.x, size.y, 1});
}

}  // namespace

// Life

void BigworldFogManager::Init() {
  LUA_METHOD(Init);
  if (isInit_) return;
  ReadConfig();
  shaderGlobals().setKeyword(maskKeyword, false);
  maskOn_ = false;
  unionFogManager_ = New<UnionFakeFogManager>(UpdateFogHandler(this, &BigworldFogManager::SetFogs));
  MeasureGrids();
  isInit_ = true;
}

void BigworldFogManager::ReadConfig() {
  LUA_METHOD(ReadConfig);
  Ref<LuaManager> rules = LuaManager::Instance();
  auto number = [&](const char* name) {
    return rules->CallLuaFloatFunc(std::string("GlobalConfig.") + name);
  };
  auto text = [&](const char* name) {
    return rules->CallLuaStringFunc(std::string("GlobalConfig.") + name);
  };
  config_.FogBaseLogicScale = number("FogBaseLogicScale");
  config_.UpdateMaskTexDelay = number("FogUpdateTexLength");
  config_.FogHeight = number("FogHeight");
  config_.FogNormalMatPath = text("GetFogMat");
  config_.FogSelectPrefabPath = text("GetFogSelectPrefabPath");
  config_.FogUncoverPrefabPath = text("GetFogUncoverPrefabPath");
  config_.FogCoverPrefabPath = text("GetFogCoverPrefabPath");
  config_.FogUncoverDelay = number("GetFogUncoverAnimDelay");
  config_.FogCoverDelay = number("GetFogCoverAnimDelay");
  config_.UVoffset = rules->CallLuaVector2Func("GlobalConfig.GetFogUVOffset");
  config_.FogBoundGray = number("GetFogBoundGray");
  config_.FogDirtyDelayAfterUncover = number("GetFogDirtyAfterUncover");
  FogAnimContainer::PositionOffset = FogSelContainer::PositionOffset =
      rules->CallLuaVector3Func("GlobalConfig.GetFogAnimPositionOffset");
  maskVisibleLod_ = rules->CallLuaIntFunc("GlobalConfig.MaskVisibleLod");
  fogBlockSize_ = rules->CallLuaIntFunc("GlobalConfig.FogBlockSize");
}

void BigworldFogManager::MeasureGrids() {
  LUA_METHOD(MeasureGrids);
  constexpr float scaleOfOffset = 3;  // tiles to a fog point, whatever the rules say
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  Vec2 client = map->ClientFogMapLogicSize, world = map->WorldSize();
  float scale = config_.FogBaseLogicScale;
  auto points = [&](Vec2 tiles) {
    return truncated({engine::divide(tiles.x, scale), engine::divide(tiles.y, scale)});
  };
  fogWorldSize_ = points(client);
  fogServerDataSize_ = points(world);
  dataOffset_ = {std::max(fogWorldSize_.x - fogServerDataSize_.x, 0) / 2,
                 std::max(fogWorldSize_.y - fogServerDataSize_.y, 0) / 2};
  worldFogBeginLogicPos_ = truncated((client - world) / scaleOfOffset / 2);
  worldFogBeginLogicIndex_ =
      toInt(client.x / scaleOfOffset * static_cast<float>(worldFogBeginLogicPos_.y) +
            static_cast<float>(worldFogBeginLogicPos_.x));

  cellSize_ = toInt(scale) * toInt(map->LogicSize());
  fogPointCountPerSide_ = toInt(engine::divide(world.x, static_cast<float>(toInt(scale))));
  fogPointCount_ = fogPointCountPerSide_ * fogPointCountPerSide_;
  fogBlockCountPerSide_ = engine::divide(fogPointCountPerSide_, fogBlockSize_);
  fogTransBitMapCount_ = fogBlockCountPerSide_ * fogBlockCountPerSide_;
  fogBlockStateCount_ = fogTransBitMapCount_ / 4;
  uncoverFogCount_ = fogPointCount_;
}

void BigworldFogManager::Run() {
  LUA_METHOD(Run);
  Init();
  if (isRun_) return;
  ++runs_;
  if (!root_) {
    root_ = engine::createQuad("FogRoot");
    root_->setLayer(fogLayer());
  }
  root_->setActive(true);

  selectFogContainer_ = SpwanExploreSelContainer();
  auto animations = [&](const char* name, const std::string& path, float delay) {
    auto container = New<FogAnimContainer>(name);
    container->PrefabPath = path;
    container->Height = config_.FogHeight;
    container->Delay = delay;
    return container;
  };
  uncoverFogContainer_ =
      animations("FogAnimActorRoot_Uncover", config_.FogUncoverPrefabPath, config_.FogUncoverDelay);
  coverFogContainer_ =
      animations("FogAnimActorRoot_Cover", config_.FogCoverPrefabPath, config_.FogCoverDelay);
  coverFogContainer_->OnAnimDone = {this, &BigworldFogManager::OnCoverDone};

  Ref<EventManager> events = EventManager::Instance();
  events->AddListener(EEventType::CameraPreviewChange,
                      {this, &BigworldFogManager::OnPreviewChanged});
  events->AddListener(EEventType::LodChange, {this, &BigworldFogManager::OnCameraLodChange});
  RenderPipeLineManager::Instance()->SetDepthRender(true);

  isRun_ = true;  // materials may come at once
  LoadFogMask();
  LoadFogMaterial();
  if (!worldFogData_) worldFogData_ = New<WorldFogData>();
  localFogSimualteService_ = New<FogSimulateManager>(
      worldFogData_, cellSize_, UpdateFogHandler(this, &BigworldFogManager::SetFogs));
  OnPreviewChanged(none);
  ShowMask(true);
  CheckMaskVisible();
}

void BigworldFogManager::LoadFogMaterial() {
  LUA_METHOD(LoadFogMaterial);
  letGo(fogMaterial_);
  loadMaterial(*this, config_.FogNormalMatPath, fogMaterial_, [this](Ref<engine::Material> loaded) {
    if (!isRun_ || !root_) return false;
    auto renderer = root_->get<engine::MeshRenderer>();
    renderer->setSharedMaterial(loaded);
    if (!loaded) return false;
    Ref<MapConfigManager> map = MapConfigManager::Instance();
    Vec2 begin = map->ClientWorldBeginPos();
    ResetGlobalTexture();
    shaderGlobals().set("_UVScale", engine::divide(1.0f, map->ClientFogWorldRealSize.x));
    shaderGlobals().set("_UVOffset", Vec4{config_.UVoffset.x, config_.UVoffset.y, 0, 0});
    shaderGlobals().set("_worldPosOffset", Vec4{-begin.x, -begin.y, 0, 0});
    BigWorldGenarateFogMapFeatureRender::K_Params().fogRender = renderer;
    // From low down the mask may have been hidden meanwhile.
    BigWorldGenarateFogMapFeatureRender::K_Params().enable = maskRoot_ && maskRoot_->active();
    return true;
  });
}

void BigworldFogManager::LoadFogMask() {
  LUA_METHOD(LoadFogMask);
  SetFogMaskParams();
  if (!maskRoot_) {
    maskRoot_ = engine::createQuad("FogMaskRoot");
    engine::keep(maskRoot_);
    maskRoot_->setLayer(fogLayer());
    maskRoot_->get<engine::Collider>()->setEnabled(false);
    auto renderer = maskRoot_->get<engine::MeshRenderer>();
    renderer->castsShadows = renderer->receivesShadows = false;
    renderer->usesLightProbes = renderer->usesReflectionProbes = false;
  }
  maskRoot_->setActive(true);
  ReleaseMaskMaterials();
  loadMaterial(*this, "Models/Materials/GeneralMat_FogMaskDepth", maskMaterial_,
               [this](Ref<engine::Material> loaded) {
                 if (!isRun_ || !loaded || !maskRoot_) return false;
                 loaded->setQueue(1999);  // the last of the opaque ones
                 maskRoot_->get<engine::MeshRenderer>()->setSharedMaterial(loaded);
                 return true;
               });

  mask_.assign(static_cast<size_t>(fogWorldSize_.x) * fogWorldSize_.y, clearTexel);
  fogDataMaskTex_ = New<engine::ByteTexture>(fogWorldSize_);
  fogDataMaskTex_->setName("FogMask");
  ResetGlobalTexture();
  loadMaterial(*this, "Models/Materials/blitsoftfogmask", softMaskMaterial_,
               [this](Ref<engine::Material> loaded) {
                 if (!isRun_ || !loaded) return false;
                 blitSoftMaskMaterial_ = loaded;
                 return true;
               });
}

void BigworldFogManager::ReleaseMaskMaterials() {
  LUA_METHOD(ReleaseMaskMaterials);
  letGo(maskMaterial_);
  letGo(softMaskMaterial_);
  blitSoftMaskMaterial_ = none;
}

void BigworldFogManager::Stop() {
  LUA_METHOD(Stop);
  if (!isRun_) return;
  isRun_ = isInit_ = false;
  if (auto events = EventManager::InstanceIfAlive()) {
    events->RemoveListener(EEventType::CameraPreviewChange,
                           {this, &BigworldFogManager::OnPreviewChanged});
    events->RemoveListener(EEventType::LodChange, {this, &BigworldFogManager::OnCameraLodChange});
  }
  if (auto pipeline = RenderPipeLineManager::InstanceIfAlive()) pipeline->SetDepthRender(false);

  std::exchange(selectFogContainer_, none)->Destroy();
  std::exchange(uncoverFogContainer_, none)->Destroy();
  std::exchange(coverFogContainer_, none)->Destroy();
  for (const auto& [id, mark] : std::exchange(exploreSelContainers_, {})) mark->Destroy();
  if (auto scouts = std::exchange(localFogSimualteService_, none)) scouts->Destory();
  unionFogManager_->Destory();

  mask_.clear();
  fogDataMaskTex_ = none;
  ResetGlobalTexture();
  uncoverFogCount_ = fogPointCount_;
  lastUncoverFog_.clear();
  setFogDatas_.clear();
  covers_.clear();
  isThreadProcessing_ = false;
  dirtyData_ = {};
  isNeedToUpdateViewLandBake_ = false;
  OnFogChange.clear();

  DisableFog();
  if (root_) root_->setActive(false);
  if (maskRoot_) maskRoot_->setActive(false);
  DisableBlitRender();
  engine::release(std::exchange(softMaskTexture_, none));
  ReleaseMaskMaterials();
  BigWorldGenarateFogMapFeatureRender::K_Params() = {};
}

void BigworldFogManager::Destroy() {
  LUA_METHOD(Destroy);
  Stop();
  letGo(fogMaterial_);
  engine::destroy(std::exchange(root_, none).lock());
  engine::destroy(std::exchange(maskRoot_, none).lock());
  ModuleManager::Destroy();
}

void BigworldFogManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!isInit_) return;
  if (dirtyData_.IsDirty && !isThreadProcessing_) {
    dirtyData_.LastDetalTime += deltaTime;
    if (dirtyData_.LastDetalTime > dirtyData_.TotalTime) {
      DirtyData due = std::exchange(dirtyData_, {});  // changes from here on count anew
      UpLoadTextureBuffer();
      due.CallBack();
      PlayFogsUncover();
    }
  }
  if (uncoverFogContainer_) uncoverFogContainer_->Tick(deltaTime);
  if (coverFogContainer_) coverFogContainer_->Tick(deltaTime);
}

void BigworldFogManager::CloseAllUnused() {
  LUA_METHOD(CloseAllUnused);
  if (uncoverFogContainer_) uncoverFogContainer_->CloseAllUnused();
  if (coverFogContainer_) coverFogContainer_->CloseAllUnused();
}

// The server's bytes

void BigworldFogManager::RunWithFogBytes(Bytes byteArray, int arena, std::vector<Vec2> worldPos) {
  LUA_METHOD(RunWithFogBytes, byteArray, arena, worldPos);
  Init();
  size_t length = byteArray.size(), begin = fogBlockStateCount_;
  Bytes states(begin);
  if (length >= begin) std::copy_n(byteArray.begin(), begin, states.begin());
  std::vector<uint64_t> words;
  for (size_t at = begin; at < length; at += sizeof(uint64_t)) {
    uint64_t word = 0;
    size_t count = std::min(length - at, sizeof word);
    for (size_t i = 0; i < count; ++i) word |= uint64_t{byteArray[at + i]} << 8 * i;
    if (count == sizeof word) {
      words.push_back(word);
      continue;
    }
    Logger::LogError(
        "BigWorldFogManager.RunWithFogBytes byteArray.length: {0}  i: {1}  mixBits: {2} arena:{3} "
        "pos:{4}  \n{5}",
        {static_cast<int64_t>(length), static_cast<int64_t>(at), word, arena,
         static_cast<int64_t>(worldPos.size()), "the last word is cut"});
  }
  if (!worldFogData_) worldFogData_ = New<WorldFogData>();
  worldFogData_->loadSyncData(states, words);
  Run();
  FillTempFogData(arena, worldPos);
  UpdateFogData(worldFogData_->Fogbitmap());
}

void BigworldFogManager::RunWithFogData(Bytes NetBlockStates, std::vector<uint64_t> NetBitMap) {
  LUA_METHOD(RunWithFogData, NetBlockStates, NetBitMap);
  Init();
  if (!worldFogData_) worldFogData_ = New<WorldFogData>();
  worldFogData_->loadSyncData(NetBlockStates, NetBitMap);
  Run();
  UpdateFogData(worldFogData_->Fogbitmap());
}

void BigworldFogManager::RunWithAllFog() {
  LUA_METHOD(RunWithAllFog);
  Init();
  constexpr uint8_t fourFoggedBlocks = 0x55;
  RunWithFogData(Bytes(fogBlockStateCount_, fourFoggedBlocks), {});
}

void BigworldFogManager::TestServerData() {
  LUA_METHOD(TestServerData);
  if (worldFogData_) UpdateFogData(worldFogData_->Fogbitmap());
}

// The mask

void BigworldFogManager::UpdateFogData(std::vector<uint64_t> fogData) {
  LUA_METHOD(UpdateFogData, fogData);
  if (mask_.empty()) return;  // it doesn't run
  size_t words = static_cast<size_t>(fogServerDataSize_.x) * fogServerDataSize_.y / 64;
  if (fogData.size() != words) {
    Logger::LogError("BigworldFogManager.UpdateFogData data lenght is errro");
    if (root_) root_->setActive(false);
    return;
  }
  isThreadProcessing_ = true;
  ThreadSetFogs(fogData);
  Loom::Initialize();
  Loom::QueueOnMainThread({this, &BigworldFogManager::MainThreadSubmitFogData});
}

// Eight texels at a time, since most don't change.
void BigworldFogManager::ThreadSetFogs(std::vector<uint64_t> words) {
  LUA_METHOD(ThreadSetFogs, words);
  int blocks = fogBlockCountPerSide_;
  words.resize(std::max<size_t>(words.size(), fogTransBitMapCount_));
  Vec2i begin = dataOffset_;
  Vec2i count{std::min({fogPointCountPerSide_, blocks * blockPoints, fogWorldSize_.x - begin.x}),
              std::min({fogPointCountPerSide_, blocks * blockPoints, fogWorldSize_.y - begin.y})};
  auto holdOpen = [&](const IFakeFogManager& holder) {
    for (Vec2i p : holder.TempUnCover()) {
      if (p.x < 0 || p.y < 0 || p.x >= count.x || p.y >= count.y) continue;
      words[blocks * (p.y / blockPoints) + p.x / blockPoints] &=
          ~(uint64_t{1} << (p.y % blockPoints * blockPoints + p.x % blockPoints));
    }
  };
  holdOpen(*unionFogManager_);
  if (localFogSimualteService_) holdOpen(*localFogSimualteService_);

  uncoverFogCount_ = 0;
  for (int y = 0; y < fogWorldSize_.y; ++y) {
    uint8_t* row = &mask_[static_cast<size_t>(y) * fogWorldSize_.x];
    uint8_t* end = row + fogWorldSize_.x;
    int serverY = y - begin.y;
    if (serverY < 0 || serverY >= count.y) {
      std::fill(row, end, fogTexel);
      continue;
    }
    std::fill(row, row + begin.x, fogTexel);
    std::fill(row + begin.x + count.x, end, fogTexel);
    const uint64_t* word = &words[blocks * (serverY / blockPoints)];
    for (int x = 0; x < count.x; x += blockPoints, ++word) {
      auto bits = static_cast<uint8_t>(*word >> serverY % blockPoints * blockPoints);
      int some = std::min(blockPoints, count.x - x);
      bits = static_cast<uint8_t>(bits & (0xFF >> (blockPoints - some)));
      uncoverFogCount_ += some - std::popcount(bits);
      uint8_t* texels = row + begin.x + x;
      uint64_t now = texelsOf[bits], before = writeTexels(texels, now, some);
      for (uint64_t cleared = before & ~now; cleared != 0;) {
        int place = std::countr_zero(cleared) / 8;
        lastUncoverFog_.push_back({begin.x + x + place, y});
        cleared &= ~(uint64_t{0xFF} << 8 * place);
      }
    }
  }
}

void BigworldFogManager::MainThreadSubmitFogData() {
  LUA_METHOD(MainThreadSubmitFogData);
  if (!isRun_) return;
  isThreadProcessing_ = false;
  for (const FogAddData& one : std::exchange(setFogDatas_, {})) {
    SetFog(one.FogLogicIndex.x, one.FogLogicIndex.y, one.IsFog);
  }
  SetColorBufferDirty(none, false, true);
}

bool BigworldFogManager::SetRenderMaskColor(int colIdx, int colIdy, bool isFog) {
  LUA_METHOD(SetRenderMaskColor, colIdx, colIdy, isFog);
  Vec2i size = fogWorldSize_, margin = dataOffset_;
  if (mask_.empty() || colIdx < 0 || colIdy < 0 || colIdx >= size.x || colIdy >= size.y) {
    return false;
  }
  uint8_t& texel = mask_[colIdx + static_cast<size_t>(colIdy) * size.x];
  uint8_t wanted = isFog ? fogTexel : clearTexel;
  if (texel == wanted) return false;
  texel = wanted;
  bool isServers = colIdx >= margin.x && colIdy >= margin.y && colIdx < size.x - margin.x &&
                   colIdy < size.y - margin.y;
  if (isServers) uncoverFogCount_ += isFog ? -1 : 1;
  return true;
}

bool BigworldFogManager::SetFog(int clientFogLogicX, int clientFogLogicY, bool isFog) {
  LUA_METHOD(SetFog, clientFogLogicX, clientFogLogicY, isFog);
  if (isThreadProcessing_) {
    setFogDatas_.push_back({{clientFogLogicX, clientFogLogicY}, isFog});
    return false;
  }
  if (!SetRenderMaskColor(clientFogLogicX, clientFogLogicY, isFog)) return false;
  UncoverFog({clientFogLogicX, clientFogLogicY});
  return true;
}

void BigworldFogManager::UncoverFog(Vec2i clientFogPos) {
  LUA_METHOD(UncoverFog, clientFogPos);
  lastUncoverFog_.push_back(clientFogPos);
  PlayFogsUncover();
}

void BigworldFogManager::SetColorBufferDirty(Delegate<void()> callback, bool isReraster,
                                             bool isNextFrameFire) {
  LUA_METHOD(SetColorBufferDirty, callback, isReraster, isNextFrameFire);
  if (isReraster) {  // in the next frame
    return Loom::QueueOnMainThread({this, [this] { SetColorBufferDirty(none, false, false); }});
  }
  SetColorBufferDirty(config_.UpdateMaskTexDelay);
  dirtyData_.CallBack.add(callback);
  if (isNextFrameFire) dirtyData_.TotalTime = 0;
}

void BigworldFogManager::SetColorBufferDirty(float delay) {
  LUA_METHOD_N(2, SetColorBufferDirty, delay);
  if (dirtyData_.IsDirty) return;
  dirtyData_.IsDirty = true;
  dirtyData_.LastDetalTime = 0;
  dirtyData_.TotalTime = delay;
}

void BigworldFogManager::UpLoadTextureBuffer() {
  LUA_METHOD(UpLoadTextureBuffer);
  if (!fogDataMaskTex_) return;
  fogDataMaskTex_->fill(mask_);
  EnableBlitRender();
  UpdateSoftMask();
  if (std::exchange(isNeedToUpdateViewLandBake_, false)) KBigWorldLandBakeRenderFeature::Bake();
}

void BigworldFogManager::ClearFogData() {
  LUA_METHOD(ClearFogData);
  dirtyData_ = {};
  covers_.clear();
  if (mask_.empty()) return;
  std::ranges::fill(mask_, clearTexel);
  fogDataMaskTex_->fill(mask_);
  UpdateSoftMask();
  uncoverFogCount_ = fogPointCount_;
  selectFogContainer_->Hide();
  uncoverFogContainer_->HideAll();
  coverFogContainer_->HideAll();
  for (const auto& [id, mark] : exploreSelContainers_) mark->Hide();
}

// What shows

void BigworldFogManager::DisableFog() {
  LUA_METHOD(DisableFog);
  shaderGlobals().setKeyword(maskKeyword, false);
  maskOn_ = false;
}

void BigworldFogManager::RecoveryFog() {
  LUA_METHOD(RecoveryFog);
  if (!isRun_) return;
  ResetGlobalTexture();
  ShowMask(true);
  CheckMaskVisible();
}

void BigworldFogManager::ResetGlobalTexture() {
  LUA_METHOD(ResetGlobalTexture);
  shaderGlobals().set("_FogMaskTex", Ref<engine::Texture>(fogDataMaskTex_));
}

void BigworldFogManager::SetFogMaskParams() {
  LUA_METHOD(SetFogMaskParams);
  std::vector<float> values;
  engine::guarded("QualityConfig.GetFogMaskParams", [&] {  // the fog runs without an answer, too
    if (auto quality = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("QualityConfig")) {
      getFogMaskParams_ = quality.Get<Delegate<std::vector<float>()>>("GetFogMaskParams");
    }
    if (getFogMaskParams_) values = getFogMaskParams_();
  });
  if (values.empty()) return;
  values.resize(5);
  enableDynamicFogMaskHight_ = values[0] > 0;
  fogMaskHightRange_ = {values[1], values[2]};
  cameraHightRange_ = {values[3], values[4]};
}

void BigworldFogManager::OnPreviewChanged(const Ref<IMessage>& message) {
  LUA_METHOD(OnPreviewChanged, message);
  if (!root_ || !maskRoot_) return;
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  Vec2 size = map->ClientFogWorldRealSize, center = map->ClientWorldBeginPos() + size * 0.5f;
  spreadOut(root_, center, size, config_.FogHeight);

  float height = fogMaskHightRange_.x;
  Ref<engine::Camera> camera = CameraManager::Instance()->GetBigWorldCamera();
  if (enableDynamicFogMaskHight_ && camera) {
    float above = camera->transform()->position().y - cameraHightRange_.x;
    height = engine::lerp(fogMaskHightRange_.x, fogMaskHightRange_.y,
                          engine::divide(above, cameraHightRange_.y));
  }
  spreadOut(maskRoot_, center, size, height);
}

void BigworldFogManager::OnCameraLodChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnCameraLodChange, message);
  CheckMaskVisible();
}

void BigworldFogManager::CheckMaskVisible() {
  LUA_METHOD(CheckMaskVisible);
  std::optional<LodData> band = LodManager::Instance()->GetCurLod();
  if (!isRun_ || !band || band->Id < 0) return;
  bool visible = band->Id > maskVisibleLod_;
  if (visible != maskOn_) ShowMask(visible);
}

void BigworldFogManager::ShowMask(bool visible) {
  LUA_METHOD(ShowMask, visible);
  shaderGlobals().setKeyword(maskKeyword, visible);
  if (maskRoot_) maskRoot_->setActive(visible);
  BigWorldGenarateFogMapFeatureRender::K_Params().enable = visible;
  maskOn_ = visible;
}

void BigworldFogManager::OnDrawGizmos() {
  LUA_METHOD(OnDrawGizmos);
  constexpr float height = 12;
  constexpr engine::Color yellow{1, 0.92f, 0.016f, 1};
  Vec2 world = MapConfigManager::Instance()->WoldRealSize();
  for (int i = 0; i <= fogPointCountPerSide_; ++i) {
    auto at = static_cast<float>(i * cellSize_);
    engine::DebugDisplay::line({{at, height, 0}, {at, height, world.y}, yellow});
    engine::DebugDisplay::line({{0, height, at}, {world.x, height, at}, yellow});
  }
  if (fogDataMaskTex_) engine::DebugDisplay::picture(fogDataMaskTex_, {0, 0, 480, 480});
}

// The soft edge

void BigworldFogManager::UpdateSoftMask() {
  LUA_METHOD(UpdateSoftMask);
  beginCameraRendering_ = true;
}

void BigworldFogManager::EnableBlitRender() {
  LUA_METHOD(EnableBlitRender);
  if (enableBlitRenderCount_++ > 0) return;
  engine::Rendering::onBeginCamera().add({this, &BigworldFogManager::Render});
  beginCamera_ = CameraManager::Instance()->GetBigWorldCamera();
}

void BigworldFogManager::DisableBlitRender() {
  LUA_METHOD(DisableBlitRender);
  if (enableBlitRenderCount_ == 0) return;
  engine::Rendering::onBeginCamera().remove({this, &BigworldFogManager::Render});
  enableBlitRenderCount_ = 0;
}

void BigworldFogManager::Render(const Ref<engine::DrawContext>& context,
                                const Ref<engine::Camera>& camera) {
  LUA_METHOD(Render, context, camera);
  if (!beginCameraRendering_ || !maskRoot_ || !camera || beginCamera_ != camera) return;
  if (!softMaskTexture_) {
    engine::Rect pixels = camera->pixelRect();
    softMaskTexture_ =
        engine::RenderTexture::temporary({toInt(pixels.width) >> 2, toInt(pixels.height) >> 2}, 8,
                                         engine::RenderTexture::Format::Red);
    softMaskTexture_->setName("_SoftFogMask");
  }
  if (!maskRoot_->activeInHierarchy() || !blitSoftMaskMaterial_) return;
  auto buffer = New<engine::CommandBuffer>("BlitSoftFogMask");
  buffer->setTarget(softMaskTexture_);
  buffer->setMatrices(camera->viewMatrix(), camera->projectionMatrix());
  buffer->draw(maskRoot_->get<engine::Renderer>(), blitSoftMaskMaterial_);
  buffer->setGlobal("_SoftFogMask", Ref<engine::Texture>(softMaskTexture_));
  context->execute(buffer);
  beginCameraRendering_ = false;
}

// What is held open

void BigworldFogManager::CommitPosArenaFogChange(int arena, std::vector<Vec2> worldPos,
                                                 bool permanent) {
  LUA_METHOD(CommitPosArenaFogChange, arena, worldPos, permanent);
  // Who hears of the change may start the fog anew.
  Ref<UnionFakeFogManager> holder = unionFogManager_;
  if (holder) holder->ChangePosArenaFogData(arena, worldPos, permanent);
}

void BigworldFogManager::FillTempFogData(int arena, std::vector<Vec2> tempData) {
  LUA_METHOD(FillTempFogData, arena, tempData);
  if (unionFogManager_) unionFogManager_->FillTempFogData(arena, tempData);
}

bool BigworldFogManager::IsInTempFogData(int x, int y) const {
  LUA_METHOD(IsInTempFogData, x, y);
  return (unionFogManager_ && unionFogManager_->CheckFogInTempUnCover(x, y)) ||
         (localFogSimualteService_ && localFogSimualteService_->CheckFogInTempUnCover(x, y));
}

Ref<OfflineFogManager> BigworldFogManager::CreateOfflineFogManager() {
  LUA_METHOD(CreateOfflineFogManager);
  return New<OfflineFogManager>(worldFogData_, std::exchange(localFogSimualteService_, none));
}

// Numbers

float BigworldFogManager::GetUnCoverFogProcess() const {
  LUA_METHOD(GetUnCoverFogProcess);
  return engine::divide(static_cast<float>(uncoverFogCount_), static_cast<float>(fogPointCount_));
}

Vec2i BigworldFogManager::FogSize() const {
  LUA_GET(FogSize);
  return fogWorldSize_;
}
Vec2i BigworldFogManager::ServerFogOffset() const {
  LUA_GET(ServerFogOffset);
  return worldFogBeginLogicPos_;
}

std::vector<engine::Color32> BigworldFogManager::GetColors(int startX, int startY,
                                                           int fogSize) const {
  LUA_METHOD(GetColors, startX, startY, fogSize);
  std::vector<engine::Color32> colors;
  for (int y = 0; fogDataMaskTex_ && y < fogSize; ++y) {
    for (int x = 0; x < fogSize; ++x) {
      uint8_t texel = fogDataMaskTex_->at(startX + x, startY + y);
      colors.push_back({texel, texel, texel, texel});
    }
  }
  return colors;
}

Vec2i BigworldFogManager::ServerToClientFogIndex(Vec2i serverFogPos) const {
  LUA_METHOD(ServerToClientFogIndex, serverFogPos);
  return serverFogPos + dataOffset_;
}
Vec2i BigworldFogManager::ServerToClientFogIndex(int x, int y) const {
  LUA_METHOD_N(2, ServerToClientFogIndex, x, y);
  return ServerToClientFogIndex({x, y});
}

int BigworldFogManager::FogPointCountPerSide() const {
  LUA_GET(FogPointCountPerSide);
  return fogPointCountPerSide_;
}
int BigworldFogManager::FogPointCount() const {
  LUA_GET(FogPointCount);
  return fogPointCount_;
}
int BigworldFogManager::FogBlockSize() const {
  LUA_GET(FogBlockSize);
  return fogBlockSize_;
}
int BigworldFogManager::FogBlockCountPerSide() const {
  LUA_GET(FogBlockCountPerSide);
  return fogBlockCountPerSide_;
}
int BigworldFogManager::FogTransBitMapCount() const {
  LUA_GET(FogTransBitMapCount);
  return fogTransBitMapCount_;
}
int BigworldFogManager::FogBlockStateCount() const {
  LUA_GET(FogBlockStateCount);
  return fogBlockStateCount_;
}

}  // namespace client

template class client::ManagerBase<client::BigworldFogManager>;
template class client::ModuleManager<client::BigworldFogManager>;
