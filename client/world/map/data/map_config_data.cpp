/*
 * Counts the holders of one block and loads its two assets for the first of them. Each arrival
 * lowers a shared counter, and at zero the waiting holders are called. Destroy puts the record
 * back to its unloaded state.
 */
#include "client/world/map/data/map_config_data.h"

#include "client/assets/awaited_assets.h"
#include "engine/base/log.h"

namespace client {

bool MapConfigData::IsDataReady() const { LUA_GET(IsDataReady, Data && QuadTree); }
int MapConfigData::RefCount() const { LUA_GET(RefCount, refCount_); }

void MapConfigData::Take(const std::string& prefix, const Ready& callBack) {
  LUA_METHOD(Take, prefix, callBack);
  ++refCount_;
  bool isLoaded = MapDataAR && underWay_ == 0;
  // After a failed load the holder is called now and also stays listed for a later arrival.
  if (!isLoaded || !IsDataReady()) CallBack.push_back(callBack);
  if (!MapDataAR) Load(prefix);
  if (isLoaded) callBack(Ref<MapConfigData>(this));
}

void MapConfigData::Load(const std::string& prefix) {
  LUA_METHOD(Load, prefix);
  underWay_ = 2;
  auto load = [&](const char* kind, auto& asset) {
    using Kind = typename std::remove_reference_t<decltype(asset)>::Target;
    return LoadAwaited("Asset/" + prefix + kind + std::to_string(Id),
                       {this, [this, &asset](const Ref<engine::Entity>& loaded) {
                          asset = refCast<Kind>(loaded);
                          // An asset that comes after an earlier failure finds the counter at 0
                          // already, and so goes straight on to Arrived.
                          if (underWay_ > 0) --underWay_;
                          if (underWay_ == 0) Arrived();
                        }});
  };
  MapDataAR = load("MapData", Data);
  MapQuadTreeAR = load("MapQuadTree", QuadTree);
  // If that happened inside a load call, Destroy ran before the returned handle was stored, so it
  // has to run again to release it.
  if (refCount_ == 0) Destroy();  // one who was called has given the data back
}

void MapConfigData::Arrived() {
  LUA_METHOD(Arrived);
  // What is missing may still be downloaded. Then all hear again.
  const std::vector holders = IsDataReady() ? std::exchange(CallBack, {}) : CallBack;
  // Walks a separate list, because a holder who gives the block back can clear CallBack through
  // Destroy.
  for (const Ready& callBack : holders) {
    engine::guarded("map data", [&] { callBack(Ref<MapConfigData>(this)); });
  }
}

bool MapConfigData::GiveBack() {
  LUA_METHOD(GiveBack);
  if (refCount_ > 0) --refCount_;
  return refCount_ == 0;
}

void MapConfigData::Destroy() {
  LUA_METHOD(Destroy);
  CallBack.clear();
  if (QuadTree) QuadTree->Destroy();
  Data = none;
  QuadTree = none;
  for (Ref<Vorn::Res::AssetReference>* asset : {&MapDataAR, &MapQuadTreeAR}) {
    if (*asset) std::exchange(*asset, none)->Release();
  }
  Id = -1;
  refCount_ = 0;
}

}  // namespace client
