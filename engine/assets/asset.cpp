#include "engine/assets/asset.h"

namespace engine {

REGISTER_TYPE(TextAsset);

size_t Asset::memorySize() const { return Entity::memorySize() + fileSize_; }

void Asset::read(JsonDocument file) { Type::mustFind(typeid(*this)).read(file, *this, {}); }

}  // namespace engine
