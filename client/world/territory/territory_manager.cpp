/*
 * Collects what the rules tell of blocks, colours and the player's alliance, and turns it into
 * border lines on the world map with the help of workers. Changes pile up in `news_` and a few
 * flags until `Update` gets the lock on the shared work; it then takes the last result, hands the
 * changes over and starts a worker. Nothing is handed over before `OnMapLoad` has measured the map
 * and `InitBlocks` has run. Queries read the land under the same lock, so they see a new block
 * only after a worker has worked it in.
 */
#include "client/world/territory/territory_manager.h"

#include <cmath>

#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/player_leaves.h"
#include "client/core/threads/loom.h"
#include "client/scene/camera_manager.h"
#include "client/scene/view_port.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/territory/map_area_line_manager.h"
#include "client/world/territory/territory_square.h"
#include "client/world/territory/territory_work.h"
#include "engine/base/log.h"

namespace client {

using engine::Vec2;
using engine::Vec2i;

LUA_EXPOSE(TerritoryManager::TerritoryBlock);
LUA_EXPOSE(TerritoryManager::EAreaValidType);

namespace {

// Keeps centres within the 16 bits that a block stores for each coordinate: 65535 passes, while
// 65536 would wrap to 0 in the casts of `CreateBlock`. This is not a test against the map's size.
bool HasKey(int x, int z) { return 0 <= x && x <= UINT16_MAX && 0 <= z && z <= UINT16_MAX; }

}  // namespace

TerritoryManager::TerritoryManager()
    : work_(std::make_shared<Locked<TerritoryWork>>()),
      news_(std::make_unique<TerritoryNews>()),
      square_(New<TerritorySquare>()) {
  LUA_CONSTRUCTOR(TerritoryManager);
}
// Defined here because the header only declares TerritoryNews, and the unique_ptr needs the
// complete type to delete it.
TerritoryManager::~TerritoryManager() = default;

// The world and its frames

void TerritoryManager::OnMapLoad() {
  LUA_METHOD(OnMapLoad);
  MapAreaLineManager::Instance()->SetFilterState(isFilterOn_);  // each world has lines of its own
  if (paramsInit_) return;
  Vec2 size = MapConfigManager::Instance()->TerritoryMapSize;
  auto cells = [](float count) { return std::max(0, engine::toInt(engine::roundEven(count))); };
  mapSize_ = {cells(size.x), cells(size.y)};
  scale_ = MapConfigManager::Instance()->TerritorySize;
  // `paramsInit_` stays false here, so `Update`, `CreateBlock` and `DelBlock` keep returning
  // early, and the next `OnMapLoad` measures again.
  if (scale_ <= 0) return engine::Log::error("Territory scale is 0");
  work_->Use()->land = TerritoryLand(mapSize_);
  paramsInit_ = true;
}

void TerritoryManager::OnMapUnload() {
  LUA_METHOD(OnMapUnload);
  if (hasTempBorder_) DelTempBlock(true);  // nobody places the new block any more
  ClearObjData();
  DeleteLines(ForgetLines());
}

void TerritoryManager::OnGameUnload() {
  LUA_METHOD(OnGameUnload);
  EventManager::Instance()->RemoveListener(EEventType::CameraPreviewChange,
                                           {this, &TerritoryManager::UpdateViewMap});
  ClearObjData();
  isFilterOn_ = true;
}

void TerritoryManager::Update() {
  LUA_METHOD(Update);
  if (!paramsInit_ || !allBlocksInit_) return;
  bool isDue = needCalBlocks_ || viewChange_ || areColorsNew_;
  std::optional<TerritoryFound> found;
  {
    // The lock ends with this scope. `Show` may run rules, and these may call queries that take
    // the same lock.
    auto work = work_->TryUse();
    // The flags are still set at this point, so nothing that was due is lost.
    if (!work) return;  // a worker uses the land: the next frame tries again
    found = work->TakeFound();
    if (isDue) HandOver(*work);
  }
  // The worker holds its own share of the work and no pointer to the manager, so the work lives
  // until the worker ends.
  if (isDue) Loom::RunAsync([work = work_] { work->Use()->Run(); });
  if (found) Show(*found);
}

// Expects the caller to hold the lock. News and flags add up, because an earlier hand-over may not
// have been worked off yet: if the land was due last frame and only colours are new now, a plain
// assignment would drop the land. The new block, the alliance and the view are states, of which
// just the latest counts.
void TerritoryManager::HandOver(TerritoryWork& work) {
  LUA_METHOD(HandOver, work);
  work.news.Append(std::exchange(*news_, {}));
  work.isLandDue |= std::exchange(needCalBlocks_, false);
  work.areColorsNew |= std::exchange(areColorsNew_, false);
  work.newBlock.reset();
  if (hasTempBorder_) work.newBlock = tempBlock_;
  work.unionUid = unionUid_;
  work.view = lastView_;
  viewChange_ = false;
}

// Shows what a worker has found. Rules that hear of it may leave the world.
void TerritoryManager::Show(const TerritoryFound& found) {
  LUA_METHOD(Show, found);
  // `ForgetLines` raises `visit_`, so a different number later on means that the remaining results
  // belong to lines already forgotten.
  int visit = visit_;
  DeleteLines(found.lines.gone);
  for (const auto& [group, border] : found.lines.drawn) {
    if (visit != visit_) return;
    bool isPreview = group == TerritoryLand::newBlockGroup;
    MapAreaLineManager::Instance()->SpawnAreaLine(group, border.cells, ColorOf(border.colorIndex),
                                                  border.type, isPreview);
  }
  for (auto [group, colorIndex] : found.colors) {
    MapAreaLineManager::Instance()->UpdateAreaLine(group, ColorOf(colorIndex));
  }
  // A count of 0 is told as well; only a missing count is not.
  if (visit != visit_ || !found.inactive) return;
  TellRules(LuaEventKey::TerritoryBlockCalEnd, {*found.inactive});
}

// Blocks

void TerritoryManager::InitData(const std::vector<engine::Color>& colors) {
  LUA_METHOD(InitData, colors);
  if (std::exchange(allColors_, colors) != colors) areColorsNew_ = true;
  EventManager::Instance()->AddListener(EEventType::CameraPreviewChange,
                                        {this, &TerritoryManager::UpdateViewMap});
}

void TerritoryManager::InitBlocks(std::vector<TerritoryBlock> doneBlocks,
                                  std::vector<TerritoryBlock> buildBlocks) {
  LUA_METHOD(InitBlocks, doneBlocks, buildBlocks);
  if (!doneBlocks.empty() || !buildBlocks.empty()) needCalBlocks_ = true;
  news_->Append({{}, std::move(doneBlocks), std::move(buildBlocks)});
  // Must come before `UpdateViewMap`, which returns while this is false. Camera moves until now
  // were ignored, so the first view is fetched here.
  allBlocksInit_ = true;
  UpdateViewMap(none);
}

void TerritoryManager::CreateBlock(int64_t unionUid, int x, int z, uint8_t size, uint8_t colorIndex,
                                   uint32_t version, bool isStarter) {
  LUA_METHOD(CreateBlock, unionUid, x, z, size, colorIndex, version, isStarter);
  if (!paramsInit_ || !HasKey(x, z)) return;
  news_->Add({.unionUid = unionUid,
              .centerX = static_cast<uint16_t>(x),
              .centerZ = static_cast<uint16_t>(z),
              .size = size,
              .colorIndex = colorIndex,
              .version = version,
              .isStarter = isStarter});
  needCalBlocks_ = true;
}

void TerritoryManager::CreateBlockByWorldPos(int64_t unionUid, float worldX, float worldZ,
                                             uint8_t size, uint8_t colorIndex, uint32_t version,
                                             bool isStarter) {
  LUA_METHOD(CreateBlockByWorldPos, unionUid, worldX, worldZ, size, colorIndex, version, isStarter);
  Vec2i cell = CellPos(worldX, worldZ);
  CreateBlock(unionUid, cell.x, cell.y, size, colorIndex, version, isStarter);
}

void TerritoryManager::DelBlock(int x, int z) {
  LUA_METHOD(DelBlock, x, z);
  if (!paramsInit_ || !HasKey(x, z)) return;
  news_->Delete(x, z);
  needCalBlocks_ = true;
}

void TerritoryManager::DelBlockByWorldPos(float worldX, float worldZ) {
  LUA_METHOD(DelBlockByWorldPos, worldX, worldZ);
  Vec2i cell = CellPos(worldX, worldZ);
  DelBlock(cell.x, cell.y);
}

void TerritoryManager::ClearData() {
  LUA_METHOD(ClearData);
  if (!paramsInit_) return;
  // The numbers of the lines are read before the work that holds them is replaced. The lines
  // themselves go last, when all state is reset, as rules may run then.
  std::set<int> lines = ForgetLines();
  *work_->Use() = TerritoryWork(mapSize_);
  *news_ = {};
  needCalBlocks_ = allBlocksInit_ = false;
  tempBlock_ = {};
  hasTempBorder_ = isTempBlockCanBuild_ = isTempActive_ = isVerdictTold_ = false;
  version_ = 0;
  unionUid_ = 0;
  leagueUnionUid_.clear();
  DeleteLines(lines);
}

void TerritoryManager::SetVersion(int version) {
  LUA_METHOD(SetVersion, version);
  version_ = version;
}

int TerritoryManager::GetVersion() const {
  LUA_METHOD(GetVersion);
  return version_;
}

void TerritoryManager::SetPlayerData(int64_t unionUid, int serverId) {
  LUA_METHOD(SetPlayerData, unionUid, serverId);
  // The new alliance is stored even when the blocks are still to come; `HandOver` passes it on
  // later.
  if (std::exchange(unionUid_, unionUid) == unionUid || !allBlocksInit_) return;
  needCalBlocks_ = true;  // the rules hear how much of that alliance's land is cut off
}

void TerritoryManager::UnionJoinLeague(const std::vector<int64_t>& unionUid) {
  LUA_METHOD(UnionJoinLeague, unionUid);
  leagueUnionUid_.insert(unionUid.begin(), unionUid.end());
}

void TerritoryManager::ClearLeagueData() {
  LUA_METHOD(ClearLeagueData);
  leagueUnionUid_.clear();
}

int64_t TerritoryManager::GetBlockUnionUid(float worldX, float worldZ) {
  LUA_METHOD(GetBlockUnionUid, worldX, worldZ);
  return work_->Use()->land.At(CellPos(worldX, worldZ)).unionUid;
}

int64_t TerritoryManager::GetActiveBlockUnionUid(float worldX, float worldZ) {
  LUA_METHOD(GetActiveBlockUnionUid, worldX, worldZ);
  // The lock needs a name here: `block` refers into the land and is read in later statements.
  auto work = work_->Use();
  const TerritoryBlock& block = work->land.At(CellPos(worldX, worldZ));
  return block.isActive ? block.unionUid : 0;
}

std::vector<int64_t> TerritoryManager::GetConnectUnion(float worldX, float worldZ, int size) {
  LUA_METHOD(GetConnectUnion, worldX, worldZ, size);
  return work_->Use()->land.NeighboursOf(CellPos(worldX, worldZ));
}

Vec2i TerritoryManager::CellPos(float worldX, float worldZ) const {
  LUA_METHOD(CellPos, worldX, worldZ);
  auto cell = [this](float place) {
    // Rounds down, not towards zero: at scale 3, 7.5 gives cell 2 and -0.1 gives cell -1, not 0.
    // The clamp keeps far places within int, and its ends, -1 and 65536, both fail `HasKey`.
    float cell = std::floor(engine::divide(place, scale_, -1));
    return engine::toInt(std::clamp(cell, -1.f, UINT16_MAX + 1.f));
  };
  return {cell(worldX), cell(worldZ)};
}

Vec2 TerritoryManager::CellCenter(Vec2i cell) const {
  LUA_METHOD(CellCenter, cell);
  return Vec2{cell.x + 0.5f, cell.y + 0.5f} * scale_;
}

// Borders of the territories

engine::Color TerritoryManager::ColorOf(int colorIndex) const {
  LUA_METHOD(ColorOf, colorIndex);
  int count = static_cast<int>(allColors_.size());
  bool isKnown = 0 <= colorIndex && colorIndex < count;
  // An unknown index takes the colour of inactive land, third from the end: index 7 of 10 colours.
  // With fewer than three colours the result is negative and a default colour is returned.
  if (!isKnown) colorIndex = count - 3;
  return colorIndex < 0 ? engine::Color() : allColors_[colorIndex];
}

// Follows the camera, cell by cell.
void TerritoryManager::UpdateViewMap(const Ref<IMessage>& msg) {
  LUA_METHOD(UpdateViewMap, msg);
  if (scale_ <= 0 || !allBlocksInit_) return;
  ViewPort port = CameraManager::Instance()->GetPreviewPort();
  if (port.Size.x <= 0) return;  // there is no camera yet
  Vec2 min = port.Min() / scale_, max = port.Max() / scale_;
  int left = std::max(0, engine::toInt(std::floor(min.x)));
  int bottom = std::max(0, engine::toInt(std::floor(min.y)));
  int right = std::min(mapSize_.x - 1, engine::toInt(std::ceil(max.x)));
  int top = std::min(mapSize_.y - 1, engine::toInt(std::ceil(max.y)));
  // Both edges count: a port from 2.4 to 5.1 cells gives left 2, right 6 and width 5. A port
  // wholly beyond the map would give a negative width, hence the 0.
  engine::RectInt view{left, bottom, std::max(0, right - left + 1), std::max(0, top - bottom + 1)};
  // Moves within the same cells leave the view equal and start no worker.
  if (std::exchange(lastView_, view) != view) viewChange_ = true;
}

void TerritoryManager::ChangeUnionFlagColor(int64_t unionUid, uint8_t colorIndex) {
  LUA_METHOD(ChangeUnionFlagColor, unionUid, colorIndex);
  // Blocks of the alliance may still wait in `news_` or be with the workers already, so both are
  // recoloured.
  news_->Recolor(unionUid, colorIndex);
  const std::vector<int> lines = work_->Use()->Recolor(unionUid, colorIndex);
  for (int group : lines) {
    MapAreaLineManager::Instance()->UpdateAreaLine(group, ColorOf(colorIndex));
  }
}

void TerritoryManager::SetFilterState(bool isOn) {
  LUA_METHOD(SetFilterState, isOn);
  isFilterOn_ = isOn;
  MapAreaLineManager::Instance()->SetFilterState(isOn);
}

// Forgets all lines, and answers which there are. The next look of the camera draws them anew.
std::set<int> TerritoryManager::ForgetLines() {
  LUA_METHOD(ForgetLines);
  ++visit_;
  viewChange_ = false;
  // An empty view differs from the next real one, so the lines are drawn again even if the camera
  // hasn't moved.
  lastView_ = {};
  auto work = work_->Use();
  work->view = {};
  return work->borders.Forget();
}

// Deletes lines without the lock on the workers' land, as rules may stand in here.
void TerritoryManager::DeleteLines(const std::set<int>& groups) {
  LUA_METHOD(DeleteLines, groups);
  // At shutdown the line manager may be gone already, and must not be created anew just to delete
  // lines.
  Ref<MapAreaLineManager> lines = MapAreaLineManager::InstanceIfAlive();
  if (!lines) return;
  for (int group : groups) lines->DeleteAreaLine(group);
}

const PlayerLeaves territories("territories", [] {
  Ref<TerritoryManager> land = TerritoryManager::Instance();
  // `ClearData` leaves the filter and `AreaValidType` as they are, so the next two steps reset
  // them for the next player.
  land->ClearData();
  land->OnGameUnload();
  land->AreaValidType = TerritoryManager::EAreaValidType::InUnion;
});

}  // namespace client

template class client::Singleton<client::TerritoryManager>;
