/*
 * Creates atlases on demand and recycles the small records they work with. An atlas or page
 * allocates a record, fills it and releases it into a list, from which the next allocation takes
 * it. Images hold references to their atlases too, so an atlas can outlive its entry in the map.
 */
#include "client/ui/widgets/atlas/dynamic_atlas_mgr.h"

#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/ui/widgets/atlas/dynamic_atlas.h"
#include "client/ui/widgets/atlas/dynamic_update_mgr.h"

namespace client::DOvezu {
namespace {

// A reused record still has the values of its last use, so whoever takes one must set what
// matters.
template <class T>
Ref<T> Reuse(std::vector<Ref<T>>& unused) {
  if (unused.empty()) return New<T>();
  Ref<T> record = std::move(unused.back());
  unused.pop_back();
  return record;
}

}  // namespace

// The entry exists, still empty, while the atlas is being constructed. Its first page calls
// DebugLog, which then meets that empty entry.
Ref<DynamicAtlas> DynamicAtlasMgr::GetDynamicAtlas(DynamicAtlasGroup group) {
  LUA_METHOD(GetDynamicAtlas, group);
  Ref<DynamicAtlas>& atlas = dynamicAtlasMap_[group];
  if (!atlas) atlas = New<DynamicAtlas>(group);
  return atlas;
}

void DynamicAtlasMgr::OnDestroy() {
  LUA_METHOD(OnDestroy);
  ClearAllCache();
  dynamicAtlasMap_.clear();
  // Asks for the living instance only, so that none is created just to be destroyed.
  if (auto updates = DynamicUpdateMgr::InstanceIfAlive()) updates->DestroySelf();
}

Ref<SaveTextureData> DynamicAtlasMgr::AllocateSaveTextureData() {
  LUA_METHOD(AllocateSaveTextureData);
  return Reuse(saveTextureDataList_);
}

// The caller must be done with the record, since the next allocation may hand it out again.
// Releasing it twice would give one record to two users.
void DynamicAtlasMgr::ReleaseSaveTextureData(const Ref<SaveTextureData>& data) {
  LUA_METHOD(ReleaseSaveTextureData, data);
  saveTextureDataList_.push_back(data);
}

Ref<GetTextureData> DynamicAtlasMgr::AllocateGetTextureData() {
  LUA_METHOD(AllocateGetTextureData);
  return Reuse(getTextureDataList_);
}

void DynamicAtlasMgr::ReleaseGetTextureData(const Ref<GetTextureData>& data) {
  LUA_METHOD(ReleaseGetTextureData, data);
  data->callback = none;  // the callback may keep a screen alive
  getTextureDataList_.push_back(data);
}

// Sets all four fields, because a reused rectangle still has its old ones.
Ref<IntegerRectangle> DynamicAtlasMgr::AllocateIntegerRectangle(int x, int y, int width,
                                                                int height) {
  LUA_METHOD(AllocateIntegerRectangle, x, y, width, height);
  Ref<IntegerRectangle> rectangle = Reuse(integerRectangleList_);
  rectangle->x = x;
  rectangle->y = y;
  rectangle->width = width;
  rectangle->height = height;
  return rectangle;
}

void DynamicAtlasMgr::ReleaseIntegerRectangle(const Ref<IntegerRectangle>& rectangle) {
  LUA_METHOD(ReleaseIntegerRectangle, rectangle);
  integerRectangleList_.push_back(rectangle);
}

void DynamicAtlasMgr::ClearAllCache() {
  LUA_METHOD(ClearAllCache);
  saveTextureDataList_.clear();
  getTextureDataList_.clear();
  integerRectangleList_.clear();
}

// CreateNewPage calls this before it adds the page, so the new page isn't in the count yet. The
// given size is used only while no atlas is listed.
void DynamicAtlasMgr::DebugLog(int size) {
  LUA_METHOD(DebugLog, size);
  auto line = [](int group, int pages) {
    Logger::LogWarning(" size:" + std::to_string(group) + " 数量:" + std::to_string(pages));
  };
  if (dynamicAtlasMap_.empty()) line(size, 0);
  for (const auto& [group, atlas] : dynamicAtlasMap_) {
    line(static_cast<int>(group), atlas ? atlas->GetAtlasCount() : 0);
  }
}

}  // namespace client::DOvezu

template class client::Singleton<client::DOvezu::DynamicAtlasMgr>;
