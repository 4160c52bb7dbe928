#include "client/shell/device/memory_common.h"

#include <algorithm>

#include "client/core/lua_manager.h"
#include "engine/assets/assets.h"
#include "engine/graphics/graphics.h"

namespace client {

MemInfo MemoryCommon::GetUsedByType(const ClassRef& type) const {
  LUA_METHOD(GetUsedByType, type);
  const engine::Type* kind = engine::Type::find(type.Name());
  if (!kind) return {.typeName = type.Name()};
  MemInfo used{.typeName = kind->name};
  for (const Ref<engine::Entity>& entity : engine::liveObjects(*kind)) {
    ++used.totalNum;
    used.totalSize += entity->memorySize();
  }
  return used;
}

int MemoryCommon::ReadableTexture() const {
  LUA_METHOD(ReadableTexture);
  return std::ranges::count_if(
      engine::liveObjects<engine::Texture>(),
      [](const Ref<engine::Texture>& texture) { return texture->readable; });
}

int64_t MemoryCommon::MonoUsedSize() const {
  LUA_METHOD(MonoUsedSize);
  return engine::heapBytes();
}

int64_t MemoryCommon::LuaUsedSize() const {
  LUA_METHOD(LuaUsedSize);
  return LuaManager::Instance()->GetLuaUsedMemorySize();
}

}  // namespace client
