#include "engine/assets/asset.h"

#include "engine/assets/hand_written.h"
#include "engine/base/unread_members.h"

namespace engine {

REGISTER_TYPE(TextAsset);

size_t Asset::memorySize() const { return Entity::memorySize() + fileSize_; }

void Asset::read(JsonDocument file) {
  namingUnread(file, handWritten(home_, source_),
               [&] { Type::mustFind(typeid(*this)).read(file, *this, {}); });
}

}  // namespace engine
