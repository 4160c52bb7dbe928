// Beginning and end of the fog, and the mask that shaders read.
#include "client/world/fog/bigworld_fog_manager.h"

#include <algorithm>

#include "client/core/logger.h"
#include "client/core/lua/guarded_listener.h"
#include "client/core/manager_bodies.h"
#include "client/core/player_leaves.h"
#include "client/core/threads/loom.h"
#include "client/render/quality/render_pipe_line_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/fog/fog_effects.h"
#include "client/world/fog/fog_mask.h"
#include "client/world/fog/fog_picture.h"
#include "client/world/fog/fog_simulate_manager.h"
#include "client/world/fog/offline_fog_manager.h"
#include "client/world/fog/union_fake_fog_manager.h"
#include "client/world/fog/world_fog_data.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "engine/frame/debug.h"

namespace client {

using engine::Vec2;
using engine::Vec2i;

// Mask, picture and effects live as long as the manager, so even calls before Init find them. The
// holder of open fog is made only in Init.
BigworldFogManager::BigworldFogManager()
    : mask_(std::make_unique<FogMask>()),
      picture_(New<FogPicture>()),
      effects_(std::make_unique<FogEffects>()) {
  LUA_CONSTRUCTOR(BigworldFogManager);
}
// Stands here because unique_ptr needs the complete FogMask and FogEffects to delete them.
BigworldFogManager::~BigworldFogManager() = default;

// Beginning and end of the fog

void BigworldFogManager::Init() {
  LUA_METHOD(Init);
  if (isInit_) return;
  config_ = FogConfig::Read();
  grid_ = FogGrid::Measure(config_.scale);
  picture_->ShowMask(false);
  // Made anew by each Init, since Stop has ended the one before.
  unionFogManager_ = New<UnionFakeFogManager>(UpdateFogHandler(this, &BigworldFogManager::SetFogs));
  // Raised before the stored calls run, because those that start the fog call Init again and must
  // find it done.
  isInit_ = true;
  // The list is emptied before its calls are made. WaitsForFog then finds nothing waiting and lets
  // the stored changes through; otherwise they would only store themselves again.
  std::exchange(toldEarly_, {})();
}

// Fog that is told while there is no world begins with the next one.
bool BigworldFogManager::WaitsForWorld(const Delegate<void()>& start) {
  LUA_METHOD(WaitsForWorld, start);
  // A world without width counts as none.
  if (MapConfigManager::Instance()->WorldSize.x > 0) return false;
  toldEarly_.add(start);
  return true;
}
// Lets a change of the fog wait for the world, as the fog that it changes does. False when neither
// has to.
bool BigworldFogManager::WaitsForFog(const Delegate<void()>& change) {
  LUA_METHOD(WaitsForFog, change);
  // Only a waiting start makes a change wait. With none stored the change goes on, and the
  // caller's own checks decide.
  if (toldEarly_.empty()) return false;
  toldEarly_.add(change);
  return true;
}

void BigworldFogManager::Run() {
  LUA_METHOD(Run);
  if (WaitsForWorld({this, &BigworldFogManager::Run})) return;
  Init();
  // Init may just have played a stored Run that started the fog. Leaving here also keeps runs_ as
  // it is, so digging under way isn't broken off by a needless second start.
  if (isRun_) return;
  ++runs_;
  isDisabled_ = false;
  Ref<EventManager> events = EventManager::Instance();
  events->AddListener(EEventType::CameraPreviewChange,
                      {this, &BigworldFogManager::OnPreviewChanged});
  Ref<RenderPipeLineManager> pipeline = RenderPipeLineManager::Instance();
  pipeline->InitRenderPipelineAsset();  // the fog may be told before the world has begun
  pipeline->SetDepthRender(true);

  // Raised before the end of this method, since CheckMaskVisible does nothing while it is false.
  isRun_ = true;
  effects_->Start(config_, {this, &BigworldFogManager::OnCoverDone});
  mask_->Start(grid_);
  // Follows the start of the mask, so that shaders get the texture of this run.
  ResetGlobalTexture();
  picture_->Start(config_);
  // RunWithFogBytes and RunWithFogData fill this before they call Run, and a new object would drop
  // what they loaded.
  if (!worldFogData_) worldFogData_ = New<WorldFogData>();
  localFogSimualteService_ = New<FogSimulateManager>(
      worldFogData_, grid_.cell, UpdateFogHandler(this, &BigworldFogManager::SetFogs));
  OnPreviewChanged(none);
  picture_->ShowMask(true);
  // Forgets the last band, so that the check below judges the camera's present height afresh, even
  // if its band is the same as before.
  maskBand_ = noBand;
  CheckMaskVisible();
}

void BigworldFogManager::Stop() {
  LUA_METHOD(Stop);
  // Requests that wait for a world are dropped even if the fog never ran; the next Init would play
  // them otherwise.
  toldEarly_ = {};
  if (!isRun_) return;
  // Both flags fall, so the next Run reads the settings and measures the grid again, which another
  // world may need.
  isRun_ = isInit_ = false;
  if (auto events = EventManager::InstanceIfAlive()) {
    events->RemoveListener(EEventType::CameraPreviewChange,
                           {this, &BigworldFogManager::OnPreviewChanged});
  }
  if (auto pipeline = RenderPipeLineManager::InstanceIfAlive()) pipeline->SetDepthRender(false);

  effects_->Stop();
  if (localFogSimualteService_) localFogSimualteService_->Destory();
  unionFogManager_->Destory();

  mask_->Stop();
  ResetGlobalTexture();
  lastUncoverFog_.clear();
  isThreadProcessing_ = false;
  // The end of the fog changes the whole world, and the next Tick tells it. That works although
  // isInit_ is false, because Tick asks for isInit_ only afterwards.
  hasNewFog_ = true;
  dirtyData_ = {};
  isNeedToUpdateViewLandBake_ = false;
  picture_->Stop();
}

void BigworldFogManager::Destroy() {
  LUA_METHOD(Destroy);
  Stop();
  isInit_ = false;  // Stop leaves this alone if the fog never ran
  picture_->Destroy();
}

void BigworldFogManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Vec2 world = MapConfigManager::Instance()->WoldRealSize();
  // The order of the two tests matters: without a world the flag isn't touched, and the change is
  // told once there is one.
  if (world.x > 0 && std::exchange(hasNewFog_, false)) {
    engine::guarded("OnFogChange", [&] { OnFogChange({0, 0, world.x, world.y}, true); });
  }
  if (!isInit_) return;
  CheckMaskVisible();
  effects_->TickCovers(deltaTime);  // covers first, since those that end bring fog into the picture
  DirtyData due;
  // The clock stands still while a fill waits to be submitted, so no upload comes in between.
  if (dirtyData_.IsDirty && !isThreadProcessing_) {
    dirtyData_.LastDetalTime += deltaTime;
    // A TotalTime of 0 is due in the first frame that takes any time. With 0.1 and frames of 0.04
    // it is the third, at 0.12.
    if (dirtyData_.LastDetalTime > dirtyData_.TotalTime) {
      due = std::exchange(dirtyData_, {});  // changes from here on wait for the next turn
      UpLoadTextureBuffer();
      PlayFogsUncover();
    }
  }
  effects_->Tick(deltaTime);
  due.CallBack();  // whoever waits for the new fog may end it
}

void BigworldFogManager::CloseAllUnused() {
  LUA_METHOD(CloseAllUnused);
  effects_->CloseAllUnused();
}

// Fog as the server tells it

void BigworldFogManager::RunWithFogBytes(Bytes byteArray, int arena, std::vector<Vec2> worldPos) {
  LUA_METHOD(RunWithFogBytes, byteArray, arena, worldPos);
  if (WaitsForWorld({this, [=, this] { RunWithFogBytes(byteArray, arena, worldPos); }})) return;
  Init();
  size_t length = byteArray.size(), begin = grid_.stateBytes;
  Bytes states(begin);
  // The bytes begin with the states of the blocks, and words of 64 bits follow. If there are too
  // few even for the states, these stay 0 and the loop below finds no words.
  if (length >= begin) std::copy_n(byteArray.begin(), begin, states.begin());
  std::vector<uint64_t> words;
  for (size_t at = begin; at < length; at += sizeof(uint64_t)) {
    uint64_t word = 0;
    size_t count = std::min(length - at, sizeof word);
    // The lowest byte comes first, whatever the machine's own order, so the bytes 01 02 begin the
    // word 0x0201.
    for (size_t i = 0; i < count; ++i) word |= uint64_t{byteArray[at + i]} << 8 * i;
    // Only whole words are kept. Twenty bytes after the states give two words, and the last four
    // are logged and left out.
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
  // Loaded before Run, which keeps this object and hands it to the scouts' service.
  worldFogData_->loadSyncData(states, words);
  Run();
  // Has to come before UpdateFogData, whose fill asks HeldOpen which points stay clear.
  FillTempFogData(arena, worldPos);
  UpdateFogData(worldFogData_->Fogbitmap());
}

void BigworldFogManager::RunWithFogData(Bytes NetBlockStates, std::vector<uint64_t> NetBitMap) {
  LUA_METHOD(RunWithFogData, NetBlockStates, NetBitMap);
  if (WaitsForWorld({this, [=, this] { RunWithFogData(NetBlockStates, NetBitMap); }})) return;
  Init();
  if (!worldFogData_) worldFogData_ = New<WorldFogData>();
  worldFogData_->loadSyncData(NetBlockStates, NetBitMap);
  Run();
  UpdateFogData(worldFogData_->Fogbitmap());
}

void BigworldFogManager::RunWithAllFog() {
  LUA_METHOD(RunWithAllFog);
  if (WaitsForWorld({this, &BigworldFogManager::RunWithAllFog})) return;
  // The grid has to be measured before its stateBytes can size the array below.
  Init();
  // In bits this is 01 01 01 01, a pair for each of four blocks. No bitmap goes with it, so the
  // states alone make everything fog.
  constexpr uint8_t fourFoggedBlocks = 0x55;
  RunWithFogData(Bytes(grid_.stateBytes, fourFoggedBlocks), {});
}

void BigworldFogManager::TestServerData() {
  LUA_METHOD(TestServerData);
  if (worldFogData_) UpdateFogData(worldFogData_->Fogbitmap());
}

// Mask that shaders read

void BigworldFogManager::UpdateFogData(std::vector<uint64_t> fogData) {
  LUA_METHOD(UpdateFogData, fogData);
  if (!mask_->IsRunning()) return;
  // One bit for each point, so 512 by 512 points need 4096 words. Any other count hides the fog
  // and leaves the mask as it was.
  size_t words = static_cast<size_t>(grid_.serverSize.x) * grid_.serverSize.y / 64;
  bool isKnown = fogData.size() == words;
  picture_->ShowFog(isKnown);
  if (!isKnown) return Logger::LogError("BigworldFogManager.UpdateFogData data lenght is errro");
  isThreadProcessing_ = true;
  std::vector<Vec2i> cleared = mask_->Fill(std::move(fogData), HeldOpen());
  // Only collected here; Tick plays them after the upload. They are appended because earlier
  // points may still be waiting.
  lastUncoverFog_.insert(lastUncoverFog_.end(), cleared.begin(), cleared.end());
  Loom::Initialize();
  Loom::QueueOnMainThread({this, &BigworldFogManager::MainThreadSubmitFogData});
}

std::vector<Vec2i> BigworldFogManager::HeldOpen() const {
  LUA_METHOD(HeldOpen);
  std::vector<Vec2i> points = unionFogManager_->TempUnCover();
  // CreateOfflineFogManager may have taken the service away.
  if (!localFogSimualteService_) return points;
  std::vector<Vec2i> scouted = localFogSimualteService_->TempUnCover();
  points.insert(points.end(), scouted.begin(), scouted.end());
  return points;
}

void BigworldFogManager::MainThreadSubmitFogData() {
  LUA_METHOD(MainThreadSubmitFogData);
  // Queued work can still arrive after Stop, and must not ask for an upload then.
  if (!isRun_) return;
  isThreadProcessing_ = false;
  isNeedToUpdateViewLandBake_ = true;
  if (localFogSimualteService_) localFogSimualteService_->LookAgain();
  SetColorBufferDirty(none, false, true);
  // A fill can touch any cell, so the change is told for the whole world and not for an area as in
  // SetFogs.
  hasNewFog_ = true;
}

bool BigworldFogManager::SetRenderMaskColor(int colIdx, int colIdy, bool isFog) {
  LUA_METHOD(SetRenderMaskColor, colIdx, colIdy, isFog);
  // A texel that already has this value changes nothing, so nobody has to be told.
  if (!mask_->Set({colIdx, colIdy}, isFog)) return false;
  hasNewFog_ = true;
  return true;
}

bool BigworldFogManager::SetFog(int clientFogLogicX, int clientFogLogicY, bool isFog) {
  LUA_METHOD(SetFog, clientFogLogicX, clientFogLogicY, isFog);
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
  if (isReraster) {  // the request waits for the next frame
    return Loom::QueueOnMainThread({this, [this] { SetColorBufferDirty(none, false, false); }});
  }
  // After this line a request is pending in any case, its own or an earlier one, and the callback
  // joins it.
  SetColorBufferDirty(config_.updateDelay);
  if (callback) dirtyData_.CallBack.add(lua::guardedListener(callback));
  // Shortens the wait for everyone who has joined the pending request.
  if (isNextFrameFire) dirtyData_.TotalTime = 0;
}

void BigworldFogManager::SetColorBufferDirty(float delay) {
  LUA_METHOD_N(2, SetColorBufferDirty, delay);
  // Later requests join the first and don't move it. With a delay of 0.5, one made at 0.4 seconds
  // is still served at about 0.5.
  if (dirtyData_.IsDirty) return;
  dirtyData_.IsDirty = true;
  dirtyData_.LastDetalTime = 0;
  dirtyData_.TotalTime = delay;
}

void BigworldFogManager::UpLoadTextureBuffer() {
  LUA_METHOD(UpLoadTextureBuffer);
  if (!mask_->IsRunning()) return;
  // Comes first, so that the later steps down to the bake work with the new mask.
  mask_->Upload();
  picture_->FollowWorld();
  UpdateSoftMask();
  // Lowering the flag here lets one bake serve all changes since the last upload.
  if (std::exchange(isNeedToUpdateViewLandBake_, false)) {
    Vorn::Rendering::KBigWorldLandBakeRenderFeature::Bake();
  }
}

void BigworldFogManager::ClearFogData() {
  LUA_METHOD(ClearFogData);
  if (WaitsForFog({this, [=, this] { ClearFogData(); }})) return;
  // Drops a pending upload together with its callbacks, which are then not called.
  dirtyData_ = {};
  effects_->HideAll();
  if (!mask_->IsRunning()) return;
  mask_->Clear();
  // Baked directly, since the pending upload that would have done it was dropped above.
  Vorn::Rendering::KBigWorldLandBakeRenderFeature::Bake();
  hasNewFog_ = true;
  UpdateSoftMask();
}

// How the fog shows

void BigworldFogManager::DisableFog() {
  LUA_METHOD(DisableFog);
  if (WaitsForFog({this, [=, this] { DisableFog(); }})) return;
  // As long as this is set, CheckMaskVisible can't bring the mask back when the camera enters
  // another band.
  isDisabled_ = true;
  picture_->ShowMask(false);
}

void BigworldFogManager::RecoveryFog() {
  LUA_METHOD(RecoveryFog);
  if (WaitsForFog({this, [=, this] { RecoveryFog(); }})) return;
  isDisabled_ = false;
  // Fog that doesn't run only loses the flag; the next Run shows the mask.
  if (!isRun_) return;
  ResetGlobalTexture();
  picture_->ShowMask(true);
  maskBand_ = noBand;
  CheckMaskVisible();
}

void BigworldFogManager::ResetGlobalTexture() {
  LUA_METHOD(ResetGlobalTexture);
  engine::shaderGlobals().set("_FogMaskTex", Ref<engine::Texture>(mask_->Texture()));
}

void BigworldFogManager::SetFogMaskParams() {
  LUA_METHOD(SetFogMaskParams);
  picture_->ReadMaskHeights();
  if (isRun_) OnPreviewChanged(none);
}

void BigworldFogManager::UpdateSoftMask() {
  LUA_METHOD(UpdateSoftMask);
  picture_->DrawSoftEdge();
}

// The message isn't read, so Run and SetFogMaskParams may pass none.
void BigworldFogManager::OnPreviewChanged(const Ref<IMessage>& message) {
  LUA_METHOD(OnPreviewChanged, message);
  picture_->Place(config_.height);
}

// Shows or hides the mask once for each band of heights that the camera enters.
void BigworldFogManager::CheckMaskVisible() {
  LUA_METHOD(CheckMaskVisible);
  std::optional<LodData> band = LodManager::Instance()->GetCurLod();
  if (!isRun_ || isDisabled_ || !band || band->Id < 0) return;
  // The exchange notes the new band and yields the old one, so the rest runs only on a change of
  // band.
  if (std::exchange(maskBand_, band->Id) == band->Id) return;
  // With a maskBand of 2, bands 0 to 2 hide the mask and band 3 shows it.
  bool isVisible = band->Id > config_.maskBand;
  if (isVisible != picture_->IsMaskOn()) picture_->ShowMask(isVisible);
}

void BigworldFogManager::OnDrawGizmos() {
  LUA_METHOD(OnDrawGizmos);
  constexpr float height = 12;
  constexpr engine::Color yellow{1, 0.92f, 0.016f, 1};
  Vec2 world = MapConfigManager::Instance()->WoldRealSize();
  // Cells need one line more than their number, to close the last one.
  for (int i = 0; i <= grid_.side; ++i) {
    auto at = static_cast<float>(i * grid_.cell);
    engine::DebugDisplay::line({{at, height, 0}, {at, height, world.y}, yellow});
    engine::DebugDisplay::line({{0, height, at}, {world.x, height, at}, yellow});
  }
  if (mask_->Texture()) engine::DebugDisplay::picture(mask_->Texture(), {0, 0, 480, 480});
}

// Fog that is held open

void BigworldFogManager::CommitPosArenaFogChange(int arena, std::vector<Vec2> worldPos,
                                                 bool permanent) {
  LUA_METHOD(CommitPosArenaFogChange, arena, worldPos, permanent);
  auto later = [=, this] { CommitPosArenaFogChange(arena, worldPos, permanent); };
  if (WaitsForFog({this, later})) return;
  // Who hears of the change may start the fog anew.
  Ref<UnionFakeFogManager> holder = unionFogManager_;
  if (holder) holder->ChangePosArenaFogData(arena, worldPos, permanent);
}

void BigworldFogManager::FillTempFogData(int arena, std::vector<Vec2> tempData) {
  LUA_METHOD(FillTempFogData, arena, tempData);
  if (unionFogManager_) unionFogManager_->FillTempFogData(arena, tempData);
}

// x and y count without the margin, as SetFogs passes them.
bool BigworldFogManager::IsInTempFogData(int x, int y) const {
  LUA_METHOD(IsInTempFogData, x, y);
  return (unionFogManager_ && unionFogManager_->CheckFogInTempUnCover(x, y)) ||
         (localFogSimualteService_ && localFogSimualteService_->CheckFogInTempUnCover(x, y));
}

Ref<OfflineFogManager> BigworldFogManager::CreateOfflineFogManager() {
  LUA_METHOD(CreateOfflineFogManager);
  // The service changes hands: this manager has none until the next Run, and Stop no longer ends
  // it. The fog data is shared by both.
  return New<OfflineFogManager>(worldFogData_, std::exchange(localFogSimualteService_, none));
}

// Sizes of the fog's grids

float BigworldFogManager::GetUnCoverFogProcess() const {
  LUA_METHOD(GetUnCoverFogProcess);
  return mask_->ClearShare();
}

Vec2i BigworldFogManager::FogSize() const { LUA_GET(FogSize, grid_.size); }
Vec2i BigworldFogManager::ServerFogOffset() const { LUA_GET(ServerFogOffset, grid_.margin); }

std::vector<engine::Color32> BigworldFogManager::GetColors(int startX, int startY,
                                                           int fogSize) const {
  LUA_METHOD(GetColors, startX, startY, fogSize);
  std::vector<engine::Color32> colors;
  Ref<engine::ByteTexture> texture = mask_->Texture();
  // Without a texture the result is empty. Rows follow one another, so with a fogSize of 4 the
  // point (1, 2) stands at index 9.
  for (int y = 0; texture && y < fogSize; ++y) {
    for (int x = 0; x < fogSize; ++x) {
      uint8_t texel = texture->at(startX + x, startY + y);
      colors.push_back({texel, texel, texel, texel});
    }
  }
  return colors;
}

Vec2i BigworldFogManager::ServerToClientFogIndex(Vec2i serverFogPos) const {
  LUA_METHOD(ServerToClientFogIndex, serverFogPos);
  // With a margin of 4, the server's point (0, 0) is texel (4, 4).
  return serverFogPos + grid_.margin;
}
Vec2i BigworldFogManager::ServerToClientFogIndex(int x, int y) const {
  LUA_METHOD_N(2, ServerToClientFogIndex, x, y);
  return ServerToClientFogIndex({x, y});
}

int BigworldFogManager::FogPointCountPerSide() const { LUA_GET(FogPointCountPerSide, grid_.side); }
int BigworldFogManager::FogPointCount() const { LUA_GET(FogPointCount, grid_.points); }
int BigworldFogManager::FogBlockSize() const { LUA_GET(FogBlockSize, FogGrid::blockSize); }
int BigworldFogManager::FogBlockCountPerSide() const {
  LUA_GET(FogBlockCountPerSide);
  return grid_.blockSide;
}
int BigworldFogManager::FogTransBitMapCount() const { LUA_GET(FogTransBitMapCount, grid_.blocks); }
int BigworldFogManager::FogBlockStateCount() const {
  LUA_GET(FogBlockStateCount);
  return grid_.stateBytes;
}

const PlayerLeaves fog("fog", [] {
  // Asks for a living manager, so that none is made merely to be stopped.
  if (Ref<BigworldFogManager> fog = BigworldFogManager::InstanceIfAlive()) fog->Stop();
});

}  // namespace client

template class client::ManagerBase<client::BigworldFogManager>;
template class client::ModuleManager<client::BigworldFogManager>;
