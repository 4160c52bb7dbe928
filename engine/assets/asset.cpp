#include "engine/assets/asset.h"

#include "engine/assets/hand_written.h"
#include "engine/base/unread_members.h"

namespace engine {

REGISTER_TYPE(TextAsset);

size_t Asset::memorySize() const { return Entity::memorySize() + fileSize_; }

void Asset::read(JsonDocument file) {
  const Type& type = Type::mustFind(typeid(*this));
  readingEach(file, source_, [&](bool isWhole) {
    // What was read of a list before its fault goes, too.
    if (!isWhole) type.copy(*type.make(), *this, [](const Ref<Object>& same) { return same; });
    namingUnread(
        file, handWritten(home_, source_), [&] { type.read(file, *this, {}); }, !isWhole);
  });
}

}  // namespace engine
