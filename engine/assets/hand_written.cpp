#include "engine/assets/hand_written.h"

#include <charconv>
#include <filesystem>

#include "engine/base/json.h"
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

std::string handWritten(const Ref<Bundle>& home, const std::string& source) {
  return home && std::filesystem::is_directory(home->name()) ? source : "";
}

bool readingStored(const std::string& place, const std::function<void()>& read) {
  bool isFine = true;
  const bool well = guarded(place, [&] {
    try {
      read();
    } catch (const BadJson& failure) {
      isFine = false;
      Log::errorOnce(place + ": " + failure.what());
    }
  });
  if (!well || !isFine) detail::noteUnreadable();
  return well && isFine;
}

void readingEach(JsonValue& file, const std::string& source,
                 const std::function<void(bool isWhole)>& read) {
  for (bool isWhole = true;; isWhole = false) {
    try {
      read(isWhole);
      return;
    } catch (const BadJson& failure) {
      const std::string_view fault = failure.what();
      if (!takeOut(file, fault.substr(0, fault.find(": ")))) throw;
      Log::errorOnce(source + ": " + failure.what());
    }
  }
}

}  // namespace engine
