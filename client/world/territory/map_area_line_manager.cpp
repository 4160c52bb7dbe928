/*
 * Keeps border lines by id, has AreaLineTools build a band for each, and merges the bands into one
 * mesh that Tick draws. Spawning a line, or a camera change that alters its corners, asks for a
 * band under a new request number, and OnLineMade marks the merged mesh as out of date. Tick
 * merges again once no band is awaited. Colour changes go through Paint, which writes straight
 * into the merged mesh at beginIndex; that place may be used only while isMeshDirty_ is false.
 */
#include "client/world/territory/map_area_line_manager.h"

#include <algorithm>

#include "client/core/game_define.h"
#include "client/core/lua_data_interface.h"
#include "client/core/manager_bodies.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/pipeline/frame_draws.h"

namespace client {

using engine::Color;

namespace {

void Clear(engine::Mesh& mesh) {
  mesh.vertices.clear();
  mesh.uv.clear();
  mesh.triangles.clear();
  mesh.colors.clear();
}

// beginIndex counts vertices but also finds colours and uvs, so each band has to bring as many of
// these as vertices. Its triangles count from 0 and are shifted: with 8 vertices already present,
// corner 2 becomes 10.
void Append(engine::Mesh& mesh, const LineMesh& line) {
  int begin = static_cast<int>(mesh.vertices.size());
  mesh.vertices.insert(mesh.vertices.end(), line.Vertix.begin(), line.Vertix.end());
  mesh.uv.insert(mesh.uv.end(), line.UVs.begin(), line.UVs.end());
  for (int corner : line.Triangles) mesh.triangles.push_back(begin + corner);
  mesh.colors.insert(mesh.colors.end(), line.LineColor.begin(), line.LineColor.end());
}

void DrawAt(const Ref<engine::Mesh>& mesh, float height, const Ref<engine::Material>& material) {
  engine::drawMesh(mesh, engine::moveTurnScale({0, height, 0}, {}, engine::Vec3::one), material);
}

}  // namespace

void MapAreaLineManager::Start() {
  LUA_METHOD(Start);
  AreaLineTools::Init();
  tilingScale_ = GameDefine::AllianceAreaLineTilingScale;
  Ref<LuaManager> rules = LuaManager::Instance();
  areaLineLodId_ = rules->CallLuaIntFunc("GlobalConfig.GetAreaLineLodTab");
  areaLineHideLodId_ = rules->CallLuaIntFunc("GlobalConfig.GetAreaLineInvisibleLod");
  // With a limit of 1, band 1 is still hidden and band 2 is the first that shows.
  isVisible_ = areaLineHideLodId_ < curLod_;
  auto factors = [](const char* name) {
    return LuaDataInterface::CallGlobalLuaFunction<std::map<int, float>>(name);
  };
  lodFactor_ = factors("GetAreaLineLodFactor");
  solidLodFactor_ = factors("GetAreaLineSolidLodFactor");
  wholeMesh_ = New<engine::Mesh>();
  wholeMesh_->setName("area lines");
  preivewMesh_ = New<engine::Mesh>();
  preivewMesh_->setName("preview line");
  RefreshMesh();
  isContainPreivewLine_ = false;
  lastDeltaTime_ = 0;
  EventManager::Instance()->AddListener(EEventType::LodChange,
                                        {this, &MapAreaLineManager::OnLodChange});
  materialAsset_.LoadUnpaced("Models/Materials/AreaLineMaterial", this,
                             &MapAreaLineManager::OnMaterialLoaded);
}

// The camera may change bands before the material has come, so the factors kept until now are set
// here.
bool MapAreaLineManager::OnMaterialLoaded(const Ref<engine::Material>& loaded) {
  LUA_METHOD(OnMaterialLoaded, loaded);
  lineMat_ = loaded;
  SetLineFactors();
  return lineMat_ != none;
}

void MapAreaLineManager::Destroy() {
  LUA_METHOD(Destroy);
  AreaLineTools::Clear();
  materialAsset_.Release();
}

void MapAreaLineManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!isWanted_ || !isVisible_ || !wholeMesh_) return;
  // The time grows only in ticks that get past the line above, so time spent hidden does not
  // count. Merging needs no material, drawing does.
  if (isMeshDirty_ && lastDeltaTime_ >= CHECK_TIME && IsComplete()) RefreshMesh();
  lastDeltaTime_ += deltaTime;
  if (!lineMat_) return;
  bool isNear = GetCurAreaLineEnum() == AreaLineEnum::Circle;
  DrawAt(wholeMesh_, isNear ? 0 : GameDefine::AllianceAreaLineLodWorldHeight, lineMat_);
  if (isContainPreivewLine_) {
    DrawAt(preivewMesh_, GameDefine::PREIVEW_ALLIANCE_LINE_HEIGHT, lineMat_);
  }
}

// Whether all bands have come. Until then the former lines stay as they are, so that all that
// changes at once is seen at once.
bool MapAreaLineManager::IsComplete() const {
  LUA_METHOD(IsComplete);
  return std::ranges::none_of(lines_, [](const auto& line) { return line.second.isAwaited; });
}

void MapAreaLineManager::RefreshMesh() {
  LUA_METHOD(RefreshMesh);
  isMeshDirty_ = isContainPreivewLine_ = false;
  Clear(*wholeMesh_);
  Clear(*preivewMesh_);
  for (auto& [id, line] : lines_) {
    // Has to be read before the append, while the size is still the place of the line's first
    // vertex. Two bands of 12 vertices get 0 and 12.
    line.beginIndex = static_cast<int>(wholeMesh_->vertices.size());
    Append(*wholeMesh_, line.mesh);
    if (!line.isPreview) continue;
    isContainPreivewLine_ = true;
    Append(*preivewMesh_, line.mesh);
  }
}

// Border lines

MapAreaLineManager::Line* MapAreaLineManager::Find(int id) {
  auto found = lines_.find(id);
  return found == lines_.end() ? nullptr : &found->second;
}

// The old entry goes together with its request number, so a band still on its way for it finds no
// match. The merged mesh shows the old line until the next merge.
void MapAreaLineManager::SpawnAreaLine(int id, const std::vector<int>& tileId, Color color,
                                       MapAreaLineEnum mAlEnum, bool isPreivew) {
  LUA_METHOD(SpawnAreaLine, id, tileId, color, mAlEnum, isPreivew);
  DeleteAreaLine(id);
  lines_[id] = {.color = color, .kind = mAlEnum, .cells = tileId, .isPreview = isPreivew};
  MakeAllianceAreaLine(id);
}

void MapAreaLineManager::DeleteAreaLine(int id) {
  LUA_METHOD(DeleteAreaLine, id);
  if (lines_.erase(id) > 0) isMeshDirty_ = true;
}

void MapAreaLineManager::MakeAllianceAreaLine(int id) {
  LUA_METHOD(MakeAllianceAreaLine, id);
  Line& line = lines_.at(id);
  line.style = GetCurAreaLineEnum();
  // Broken lines are built round at any height, which is why OnLodChange need not build them
  // again.
  bool isRound = line.style == AreaLineEnum::Circle || line.kind == MapAreaLineEnum::Broken;
  // Corners take their part of a cell, which may be small.
  float cell = MapConfigManager::Instance()->TerritorySize;
  // A cell 10 wide allows a span of at most 2 with round corners and about 3.3 with sharp ones.
  float span = isRound ? std::min<float>(GameDefine::AllianceAreaLineSpan, cell / 5)
                       : std::min<float>(GameDefine::AllianceAreaLineSpan_Lod, cell / 3);
  // All lines share one counter, so a line spawned again under the same id does not take its
  // forerunner's band. Both fields are set before the call, so that even an answer given at once
  // would match. A line without cells is not waited for.
  int request = line.request = ++requests_;
  line.isAwaited = !line.cells.empty();
  AreaLineTools::MakeAllianceAreaLine(
      isRound ? AreaLineEnum::Circle : AreaLineEnum::Angle, line.kind, line.cells, tilingScale_,
      span, line.color,
      {this, [this, id, request](auto& vertices, auto& triangles, auto& uvs, auto& colors, float) {
         OnLineMade(id, request, {vertices, uvs, triangles, colors});
       }});
}

void MapAreaLineManager::OnLineMade(int id, int request, const LineMesh& mesh) {
  LUA_METHOD(OnLineMade, id, request, mesh);
  Line* line = Find(id);
  // If a line was spawned twice, it may hold request 2 when the band of request 1 arrives. That
  // band is dropped, and the line stays awaited.
  if (!line || line->request != request) return;
  line->isAwaited = false;
  line->mesh = mesh;
  // Set before the two calls below: the new band may differ in length from the merged one, and the
  // flag keeps both from writing into the merged mesh at the old place.
  isMeshDirty_ = true;
  if (line->kind == MapAreaLineEnum::Broken_Solid) {
    SetBrokenSolidProperty(id, line->style == AreaLineEnum::Circle);
  }
  Paint(*line);  // much may have changed since the band was asked for
}

bool MapAreaLineManager::IsVisible(const Line& line) const {
  LUA_METHOD(IsVisible, line);
  bool isTooFar = line.kind == MapAreaLineEnum::Broken && !GetCurAreaBrokenLineVisible();
  return isFilterOn_ && !isTooFar && line.color.a > 0;
}

// line.color keeps the wished colour, and only the meshes get alpha 0, so the line can come back
// later. While any band is awaited, the merged mesh is marked as out of date instead of changed,
// so that the new colour shows together with the new bands.
void MapAreaLineManager::Paint(Line& line) {
  LUA_METHOD(Paint, line);
  Color color = line.color;
  if (!IsVisible(line)) color.a = 0;
  std::ranges::fill(line.mesh.LineColor, color);
  isMeshDirty_ |= !IsComplete();
  if (isMeshDirty_ || !wholeMesh_) return;
  if (line.isPreview) std::ranges::fill(preivewMesh_->colors, color);
  std::fill_n(wholeMesh_->colors.begin() + line.beginIndex, line.mesh.LineColor.size(), color);
}

void MapAreaLineManager::UpdateAreaLine(int id, Color color) {
  LUA_METHOD(UpdateAreaLine, id, color);
  Line* line = Find(id);
  if (!line) return;
  line->color = color;
  Paint(*line);
}

void MapAreaLineManager::SetAreaLineVisible(int id, bool isVisible) {
  LUA_METHOD(SetAreaLineVisible, id, isVisible);
  Line* line = Find(id);
  if (!line) return;
  line->color.a = isVisible;
  Paint(*line);
}

void MapAreaLineManager::SetBrokenSolidProperty(int id, bool isBroken) {
  LUA_METHOD(SetBrokenSolidProperty, id, isBroken);
  Line* line = Find(id);
  if (!line) return;
  for (size_t i = 0; i < line->mesh.UVs.size(); ++i) {
    line->mesh.UVs[i].w = isBroken;
    if (!isMeshDirty_ && wholeMesh_) wholeMesh_->uv[line->beginIndex + i].w = isBroken;
  }
}

std::vector<int> MapAreaLineManager::GetAllLines(bool includeInvisible) const {
  LUA_METHOD(GetAllLines, includeInvisible);
  std::vector<int> ids;
  for (const auto& [id, line] : lines_) {
    if (includeInvisible || IsVisible(line)) ids.push_back(id);
  }
  return ids;
}

// Which lines the player and the rules want to see

void MapAreaLineManager::SetFilterState(bool isOn) {
  LUA_METHOD(SetFilterState, isOn);
  isFilterOn_ = isOn;
  for (auto& [id, line] : lines_) Paint(line);
}

void MapAreaLineManager::SetVisible(bool isVisible) {
  LUA_METHOD(SetVisible, isVisible);
  isWanted_ = isVisible;
}

void MapAreaLineManager::SetLineTiling(float tilingScale) {
  LUA_METHOD(SetLineTiling, tilingScale);
  tilingScale_ = tilingScale;
}

AreaLineEnum MapAreaLineManager::GetCurAreaLineEnum() const {
  LUA_METHOD(GetCurAreaLineEnum);
  return areaLineLodId_ >= curLod_ ? AreaLineEnum::Circle : AreaLineEnum::Angle;
}

bool MapAreaLineManager::GetCurAreaBrokenLineVisible() const {
  LUA_METHOD(GetCurAreaBrokenLineVisible);
  return areaLineLodId_ >= curLod_;
}

void MapAreaLineManager::SetLod(int lodId) {
  LUA_METHOD(SetLod, lodId);
  auto change = New<LodIdChange>();
  change->lodId = lodId;
  OnLodChange(change);
}

void MapAreaLineManager::OnLodChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnLodChange, message);
  auto change = refCast<LodIdChange>(message);
  if (!change || change->lodId == curLod_) return;
  curLod_ = change->lodId;
  isVisible_ = areaLineHideLodId_ < curLod_;
  // Factors and styles stay as they were while lines are hidden. The loop below catches up later,
  // since it compares the style of each line itself.
  if (!isVisible_) return;
  auto take = [this](const std::map<int, float>& factors, float& factor) {
    if (auto found = factors.find(curLod_); found != factors.end()) factor = found->second;
  };
  take(lodFactor_, lastLodFactor_);
  take(solidLodFactor_, lastSolidLodFactor_);
  AreaLineEnum style = GetCurAreaLineEnum();
  // Going from sharp to round, the defaults replace what the tables gave. With a limit of 5, the
  // step from band 6 to 5 takes the defaults, and the step from 5 to 4 goes by the tables again.
  if (std::exchange(lastAreaLineEnum_, style) != style && style == AreaLineEnum::Circle) {
    lastLodFactor_ = GameDefine::DefaultLodFactor;
    lastSolidLodFactor_ = GameDefine::DefaultSolideFactor;
  }
  SetLineFactors();
  for (auto& [id, line] : lines_) {
    if (line.style != style && line.kind != MapAreaLineEnum::Broken) MakeAllianceAreaLine(id);
    Paint(line);
  }
}

void MapAreaLineManager::SetLineFactors() {
  LUA_METHOD(SetLineFactors);
  if (!lineMat_) return;
  lineMat_->set("_w1", lastSolidLodFactor_);
  lineMat_->set("_w2", lastLodFactor_);
}

}  // namespace client

template class client::ManagerBase<client::MapAreaLineManager>;
template class client::ModuleManager<client::MapAreaLineManager>;
