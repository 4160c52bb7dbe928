#include "client/world/territory/map_area_line_manager.h"

#include <algorithm>

#include "client/core/game_define.h"
#include "client/core/lua_data_interface.h"
#include "client/core/manager_bodies.h"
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
  ModuleManager::Start();
  AreaLineTools::Init();
  tilingScale_ = GameDefine::AllianceAreaLineTilingScale;
  Ref<LuaManager> rules = LuaManager::Instance();
  areaLineLodId_ = rules->CallLuaIntFunc("GlobalConfig.GetAreaLineLodTab");
  areaLineHideLodId_ = rules->CallLuaIntFunc("GlobalConfig.GetAreaLineInvisibleLod");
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

bool MapAreaLineManager::OnMaterialLoaded(const Ref<engine::Material>& loaded) {
  LUA_METHOD(OnMaterialLoaded, loaded);
  lineMat_ = loaded;
  SetLineFactors();
  return lineMat_ != none;
}

void MapAreaLineManager::Destroy() {
  LUA_METHOD(Destroy);
  AreaLineTools::Clear();
  EventManager::Instance()->RemoveListener(EEventType::LodChange,
                                           {this, &MapAreaLineManager::OnLodChange});
  mapAreaLineDic_.clear();
  filterLines_.clear();
  materialAsset_.Release();
  lineMat_ = none;
  wholeMesh_ = preivewMesh_ = none;
  isMeshDirty_ = isContainPreivewLine_ = false;
  lastDeltaTime_ = 0;
  ModuleManager::Destroy();
}

void MapAreaLineManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!isWanted_ || !isVisible_ || !wholeMesh_) return;
  if (isMeshDirty_ && lastDeltaTime_ >= CHECK_TIME) RefreshMesh();
  lastDeltaTime_ += deltaTime;
  if (!lineMat_) return;
  bool isNear = GetCurAreaLineEnum() == AreaLineEnum::Circle;
  DrawAt(wholeMesh_, isNear ? 0 : GameDefine::AllianceAreaLineLodWorldHeight, lineMat_);
  if (isContainPreivewLine_) {
    DrawAt(preivewMesh_, GameDefine::PREIVEW_ALLIANCE_LINE_HEIGHT, lineMat_);
  }
}

void MapAreaLineManager::RefreshMesh() {
  LUA_METHOD(RefreshMesh);
  isMeshDirty_ = false;
  Clear(*wholeMesh_);
  for (auto& [id, line] : mapAreaLineDic_) {
    if (!line.meshData.isReady) continue;
    line.meshData.beginIndex = static_cast<int>(wholeMesh_->vertices.size());
    Append(*wholeMesh_, line.meshData);
  }
}

void MapAreaLineManager::SetMeshDirty() {
  LUA_METHOD(SetMeshDirty);
  isMeshDirty_ = true;
}

MapAreaLineManager::MapAreaLineData* MapAreaLineManager::Find(int id) {
  auto found = mapAreaLineDic_.find(id);
  return found == mapAreaLineDic_.end() ? nullptr : &found->second;
}

void MapAreaLineManager::SpawnAreaLine(int id, const std::vector<int>& tileId, Color color,
                                       MapAreaLineEnum mAlEnum, bool isPreivew) {
  LUA_METHOD(SpawnAreaLine, id, tileId, color, mAlEnum, isPreivew);
  DeleteAreaLine(id);
  if (!isFilterOn_) {
    filterLines_.insert(id);
    color.a = 0;
  }
  mapAreaLineDic_[id] = {color, mAlEnum, tileId, isPreivew, 0, {}};
  if (isPreivew) isContainPreivewLine_ = true;
  MakeAllianceAreaLine(id, GetCurAreaLineEnum());
}

void MapAreaLineManager::DeleteAreaLine(int id) {
  LUA_METHOD(DeleteAreaLine, id);
  if (MapAreaLineData* line = Find(id)) {
    if (line->isPreivew) isContainPreivewLine_ = false;
    mapAreaLineDic_.erase(id);
    filterLines_.erase(id);
  }
  SetMeshDirty();
}

void MapAreaLineManager::MakeAllianceAreaLine(int id, AreaLineEnum areaLineEnum) {
  LUA_METHOD(MakeAllianceAreaLine, id, areaLineEnum);
  MapAreaLineData& line = mapAreaLineDic_.at(id);
  if (line.mALEnum == MapAreaLineEnum::Broken) areaLineEnum = AreaLineEnum::Circle;
  float span = areaLineEnum == AreaLineEnum::Circle ? GameDefine::AllianceAreaLineSpan
                                                    : GameDefine::AllianceAreaLineSpan_Lod;
  int request = line.request = ++requests_;
  AreaLineTools::MakeAllianceAreaLine(
      areaLineEnum, line.mALEnum, line.tileIds, tilingScale_, span, line.color,
      {this, [this, id, request, areaLineEnum](const LineMesh& mesh, float) {
         OnLineMade(id, request, areaLineEnum, mesh);
       }});
}

void MapAreaLineManager::OnLineMade(int id, int request, AreaLineEnum madeAs,
                                    const LineMesh& mesh) {
  LUA_METHOD(OnLineMade, id, request, madeAs, mesh);
  MapAreaLineData* line = Find(id);
  if (!line || line->request != request) return;
  static_cast<LineMesh&>(line->meshData) = mesh;
  line->meshData.beginIndex = -1;
  line->meshData.isReady = true;
  bool isNear = GetCurAreaLineEnum() == AreaLineEnum::Circle;
  if (line->mALEnum == MapAreaLineEnum::Broken_Solid) {
    if (!isNear && madeAs == AreaLineEnum::Circle) {
      MakeAllianceAreaLine(id, AreaLineEnum::Angle);  // this one serves meanwhile
    } else if (isNear) {
      SetBrokenSolidProperty(id, true);
    }
  }
  if (line->isPreivew) {
    MakePreivewLine(*line);
  } else {
    SetMeshDirty();
  }
  // The line may have changed its colour since the band was asked for.
  if (line->mALEnum == MapAreaLineEnum::Broken) {
    SetAreaLineVisible(id, GetCurAreaBrokenLineVisible());
  } else {
    UpdateAreaLine(id, line->color);
  }
}

void MapAreaLineManager::MakePreivewLine(const MapAreaLineData& line) {
  LUA_METHOD(MakePreivewLine, line);
  if (!preivewMesh_) return;
  Clear(*preivewMesh_);
  Append(*preivewMesh_, line.meshData);
}

void MapAreaLineManager::UpdateAreaLine(int id, Color color) {
  LUA_METHOD(UpdateAreaLine, id, color);
  MapAreaLineData* line = Find(id);
  if (!line) return;
  bool isTooFar = line->mALEnum == MapAreaLineEnum::Broken && !GetCurAreaBrokenLineVisible();
  if (!isFilterOn_ || isTooFar) color.a = 0;
  line->color = color;
  MeshData& mesh = line->meshData;
  std::ranges::fill(mesh.LineColor, color);
  if (line->isPreivew && preivewMesh_) std::ranges::fill(preivewMesh_->colors, color);
  if (mesh.beginIndex < 0 || !wholeMesh_) return;
  std::fill_n(wholeMesh_->colors.begin() + mesh.beginIndex, mesh.LineColor.size(), color);
}

void MapAreaLineManager::SetAreaLineVisible(int id, bool isVisible) {
  LUA_METHOD(SetAreaLineVisible, id, isVisible);
  MapAreaLineData* line = Find(id);
  if (!line) return;
  Color color = line->color;
  color.a = isVisible;
  UpdateAreaLine(id, color);
}

void MapAreaLineManager::SetBrokenSolidProperty(int id, bool isBroken) {
  LUA_METHOD(SetBrokenSolidProperty, id, isBroken);
  MapAreaLineData* line = Find(id);
  if (!line) return;
  MeshData& mesh = line->meshData;
  for (size_t i = 0; i < mesh.UVs.size(); ++i) {
    mesh.UVs[i].w = isBroken;
    if (mesh.beginIndex >= 0 && wholeMesh_) wholeMesh_->uv[mesh.beginIndex + i].w = isBroken;
  }
}

std::vector<int> MapAreaLineManager::GetAllLines(bool includeInvisible) const {
  LUA_METHOD(GetAllLines, includeInvisible);
  std::vector<int> lines;
  for (const auto& [id, line] : mapAreaLineDic_) {
    if (includeInvisible || line.color.a >= 0.999f) lines.push_back(id);
  }
  return lines;
}

void MapAreaLineManager::SetFilterState(bool isOn) {
  LUA_METHOD(SetFilterState, isOn);
  if (!isOn && !isFilterOn_) return;  // it knows already which lines come back
  isFilterOn_ = isOn;
  if (!isOn) {
    std::vector<int> visible = GetAllLines(false);
    filterLines_ = {visible.begin(), visible.end()};
    for (int id : visible) SetAreaLineVisible(id, false);
    return;
  }
  for (auto& [id, line] : mapAreaLineDic_) {
    if (line.mALEnum == MapAreaLineEnum::Broken) {
      SetAreaLineVisible(id, GetCurAreaBrokenLineVisible());
    } else if (filterLines_.contains(id)) {
      SetAreaLineVisible(id, true);
    }
  }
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
  if (!isVisible_) return;
  auto take = [this](const std::map<int, float>& factors, float& factor) {
    if (auto found = factors.find(curLod_); found != factors.end()) factor = found->second;
  };
  take(lodFactor_, lastLodFactor_);
  take(solidLodFactor_, lastSolidLodFactor_);
  AreaLineEnum style = GetCurAreaLineEnum();
  if (std::exchange(lastAreaLineEnum_, style) != style) SwitchLineStyle(style);
  SetLineFactors();
}

void MapAreaLineManager::SwitchLineStyle(AreaLineEnum style) {
  LUA_METHOD(SwitchLineStyle, style);
  if (style == AreaLineEnum::Circle) {
    lastLodFactor_ = GameDefine::DefaultLodFactor;
    lastSolidLodFactor_ = GameDefine::DefaultSolideFactor;
  }
  for (auto& [id, line] : mapAreaLineDic_) {
    if (line.mALEnum == MapAreaLineEnum::Broken) {
      SetAreaLineVisible(id, GetCurAreaBrokenLineVisible());
    } else if (line.mALEnum == MapAreaLineEnum::Solid || line.meshData.isReady) {
      MakeAllianceAreaLine(id, style);
    }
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
