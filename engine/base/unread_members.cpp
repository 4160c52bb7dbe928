#include "engine/base/unread_members.h"

#include <unordered_set>

#include "engine/base/log.h"

namespace engine {
namespace {

// The records that were read, and the members that a field has taken.
using Seen = std::unordered_set<const JsonValue*>;
thread_local Seen* watching = nullptr;

struct Watch {
  explicit Watch(Seen& seen) : before(std::exchange(watching, &seen)) {}
  ~Watch() { watching = before; }
  Seen* const before;
};

// These tell what is made, before its fields are read.
bool isKnown(std::string_view name) { return name == "class" || name == "enabled"; }

void tell(const JsonValue& in, const Seen& seen, const std::string& source,
          const JsonPlace& place) {
  if (in.IsArray()) {
    for (rapidjson::SizeType i = 0; i < in.Size(); ++i) {
      tell(in[i], seen, source, place.item(static_cast<int>(i)));
    }
  }
  if (!in.IsObject()) return;
  for (const auto& [name, value] : in.GetObject()) {
    JsonPlace member = place.member({name.GetString(), name.GetStringLength()});
    if (seen.contains(&in) && !seen.contains(&value) && !isKnown(member.name)) {
      Log::error(source + ": no field is called " + member.text());
    } else {
      tell(value, seen, source, member);
    }
  }
}

}  // namespace

void namingUnread(const JsonValue& in, const std::string& source,
                  const std::function<void()>& read) {
  if (source.empty()) return read();
  Seen seen = {&in};
  {
    Watch watch(seen);
    read();
  }
  tell(in, seen, source, {});
}

void detail::noteRead(const JsonValue& record, const JsonValue* member) {
  if (!watching) return;
  watching->insert(&record);
  if (member) watching->insert(member);
}

}  // namespace engine
