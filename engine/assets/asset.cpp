#include "engine/assets/asset.h"

#include <charconv>

#include "engine/assets/hand_written.h"
#include "engine/base/log.h"
#include "engine/base/unread_members.h"

namespace engine {
namespace {

// Takes the member at a place such as "heroes[2].name" out of a JSON text, or the whole list when the
// place is one of its items. False when there is no such member.
bool takeOut(JsonValue& file, std::string_view place) {
  while (place.ends_with(']')) place = place.substr(0, place.rfind('['));
  JsonValue* record = &file;
  for (;;) {
    const size_t end = place.find_first_of(".[");
    auto member = record->IsObject() ? record->FindMember(std::string(place.substr(0, end)).c_str())
                                     : JsonValue::MemberIterator();
    if (!record->IsObject() || member == record->MemberEnd()) return false;
    if (end == place.npos) return record->EraseMember(member), true;
    record = &member->value;
    place = place.substr(end);
    while (place.starts_with('[')) {
      rapidjson::SizeType index = 0;
      std::from_chars(place.data() + 1, place.data() + place.size(), index);
      if (!record->IsArray() || index >= record->Size()) return false;
      record = &(*record)[index];
      place = place.substr(place.find(']') + 1);
    }
    if (place.starts_with('.')) place = place.substr(1);
  }
}

}  // namespace

REGISTER_TYPE(TextAsset);

size_t Asset::memorySize() const { return Entity::memorySize() + fileSize_; }

// A value that can't be read costs only itself: it is told, and its field keeps the default.
void Asset::read(JsonDocument file) {
  const Type& type = Type::mustFind(typeid(*this));
  for (bool isWhole = true;; isWhole = false) {
    try {
      namingUnread(
          file, handWritten(home_, source_), [&] { type.read(file, *this, {}); }, !isWhole);
      return;
    } catch (const BadJson& failure) {
      const std::string_view fault = failure.what();
      if (!takeOut(file, fault.substr(0, fault.find(": ")))) throw;
      Log::errorOnce(source_ + ": " + failure.what());
      // What was read of a list before its fault goes, too.
      type.copy(*type.make(), *this, [](const Ref<Object>& same) { return same; });
    }
  }
}

}  // namespace engine
