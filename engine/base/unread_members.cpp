#include "engine/base/unread_members.h"

#include <cstring>
#include <unordered_set>

#include "engine/base/log.h"

namespace engine {
namespace {

// The JSON records that were read, and the members that a field has taken.
using Seen = std::unordered_set<const JsonValue*>;

struct Watch;
thread_local Watch* watching = nullptr;

struct Watch {
  Watch(Seen& seen, const std::string& source, bool isBroken)
      : seen(seen), source(source), isBroken(isBroken), before(std::exchange(watching, this)) {}
  ~Watch() { watching = before; }
  Seen& seen;
  const std::string& source;
  const bool isBroken;
  Watch* const before;
  int lost = 0;
  bool isToldOf = false;  // the asset that is being looked for can't be read
};

// The class of a file or component and whether it is enabled are read before its fields, so no
// field takes them.
bool isReadBefore(const JsonPlace& member) {
  const std::string path = member.text();
  return path == "class" || path == "enabled";
}

void tell(const JsonValue& in, const Seen& seen, const std::string& source,
          const JsonPlace& place) {
  if (in.IsArray()) {
    for (rapidjson::SizeType i = 0; i < in.Size(); ++i) {
      tell(in[i], seen, source, place.item(static_cast<int>(i)));
    }
  }
  if (!in.IsObject()) return;
  const bool wasRead = seen.contains(&in);
  for (const auto& [name, value] : in.GetObject()) {
    JsonPlace member = place.member({name.GetString(), name.GetStringLength()});
    if (wasRead && !seen.contains(&value) && !isReadBefore(member)) {
      const bool isSecond = &in.FindMember(name)->value != &value;
      Log::errorOnce(source +
                     (isSecond ? ": only the first one counts of two fields called "
                               : ": no field is called ") +
                     member.text());
    } else {
      tell(value, seen, source, member);
    }
  }
}

}  // namespace

void namingUnread(const JsonValue& in, const std::string& source, const std::function<void()>& read,
                  bool isBroken) {
  if (source.empty()) return read();
  Seen seen = {&in};
  {
    Watch watch(seen, source, isBroken);
    read();
  }
  tell(in, seen, source, {});
}

std::string watchedSource() { return watching ? watching->source : ""; }

void detail::noteRead(const JsonValue& record, const JsonValue* member) {
  if (!watching) return;
  watching->isToldOf = false;
  watching->seen.insert(&record);
  if (member) watching->seen.insert(member);
}

void detail::noteNumber(double value, const JsonPlace& place) {
  constexpr double brightest =
      16;  // white is 1, and what glows has hardly more than some times that
  if (!watching || value <= brightest || !place.outer) return;
  const bool isOfColor = place.name.size() == 1 && std::strchr("rgba", place.name.front());
  if (isOfColor) noteFault("colours go from 0 to 1, not to 255", *place.outer);
}

bool detail::isByHand() { return watching != nullptr; }
int detail::lostNames() { return watching ? watching->lost : 0; }
bool detail::isWhole(int lost) { return watching && !watching->isBroken && watching->lost == lost; }

void detail::noteUnreadable() {
  if (watching) watching->isToldOf = true;
}

void detail::noteFault(const std::string& fault, const JsonPlace& place) {
  if (!watching || fault.empty()) return;
  const std::string where = place.text();
  Log::errorOnce(watching->source + ": " + (where.empty() ? "" : where + ": ") + fault);
}

void detail::noteLimit(const JsonValue& in, const Limit* limit, const JsonPlace& place) {
  if (watching && limit && in.IsNumber()) noteFault(limit->faultOf(in.GetDouble()), place);
}

void detail::noteLost(const std::string& name, const JsonPlace& place) {
  if (!watching) return;
  ++watching->lost;
  if (std::exchange(watching->isToldOf, false)) return;
  Log::errorOnce(watching->source + ": " + place.text() + " is called " + name +
                 ", but nothing that fits has this name");
}

}  // namespace engine
