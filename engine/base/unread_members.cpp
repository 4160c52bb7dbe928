#include "engine/base/unread_members.h"

#include <algorithm>
#include <cstring>
#include <unordered_set>
#include <vector>

#include "engine/base/log.h"

namespace engine {
namespace {

// The JSON records that were read, and the members that a field has taken.
using Seen = std::unordered_set<const JsonValue*>;

struct Watch;
thread_local Watch* watching = nullptr;

// Whether a place lies within another one, or is the same.
bool isWithin(const std::string& place, const std::string& outer) {
  return outer.empty() || (place.starts_with(outer) && (place.size() == outer.size() ||
                                                        std::strchr(".[", place[outer.size()])));
}

struct Watch {
  Watch(const JsonValue& in, const std::string& source, bool isBroken)
      : seen{&in}, source(source), isBroken(isBroken), before(std::exchange(watching, this)) {}
  ~Watch() {
    watching = before;
    for (const auto& [place, fault] : faults) {
      auto isOfIt = [&](const std::string& member) { return isWithin(member, place); };
      if (std::ranges::none_of(unread, isOfIt))
        Log::errorOnce(source + ": " + (place.empty() ? "" : place + ": ") + fault);
    }
  }
  Seen seen;
  const std::string& source;
  const bool isBroken;
  Watch* const before;
  int lost = 0;
  bool isToldOf = false;            // the asset that is being looked for can't be read
  std::vector<std::string> unread;  // the places of misspelled members
  bool hasAllParts = true;          // none of them holds records or a list
  // What is wrong at a place. It waits until the record is read, since what only follows from a
  // misspelled member of it isn't told.
  std::vector<std::pair<std::string, std::string>> faults;
};

// The class of a file or component and whether it is enabled are read before its fields, so no
// field takes them.
bool isReadBefore(const JsonPlace& member) {
  const std::string path = member.text();
  return path == "class" || path == "enabled";
}

void tellUnread(const JsonValue& in, Watch& watch, const JsonPlace& place) {
  if (in.IsArray()) {
    for (rapidjson::SizeType i = 0; i < in.Size(); ++i) {
      tellUnread(in[i], watch, place.item(static_cast<int>(i)));
    }
  }
  if (!in.IsObject()) return;
  const bool wasRead = watch.seen.contains(&in);
  for (const auto& [name, value] : in.GetObject()) {
    JsonPlace member = place.member({name.GetString(), name.GetStringLength()});
    if (wasRead && !watch.seen.contains(&value) && !isReadBefore(member)) {
      const bool isSecond = &in.FindMember(name)->value != &value;
      watch.unread.push_back(member.text());
      watch.hasAllParts &= !value.IsObject() && !value.IsArray();
      Log::errorOnce(watch.source +
                     (isSecond ? ": only the first one counts of two fields called "
                               : ": no field is called ") +
                     member.text());
    } else {
      tellUnread(value, watch, member);
    }
  }
}

}  // namespace

bool namingUnread(const JsonValue& in, const std::string& source, const std::function<void()>& read,
                  bool isBroken) {
  if (source.empty()) return read(), true;
  Watch watch(in, source, isBroken);
  read();
  tellUnread(in, watch, {});
  return watch.hasAllParts;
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
  if (watching && !fault.empty()) watching->faults.emplace_back(place.text(), fault);
}

void detail::noteLimit(const JsonValue& in, const Limit* limit, const JsonPlace& place) {
  if (!watching || !limit) return;
  if (in.IsNumber()) noteFault(limit->faultOf(in.GetDouble()), place);
  if (!in.IsObject()) return;
  for (const auto& [side, length] : in.GetObject()) {
    noteLimit(length, limit, place.member({side.GetString(), side.GetStringLength()}));
  }
}

void detail::noteLost(const std::string& name, const JsonPlace& place) {
  if (!watching) return;
  ++watching->lost;
  if (std::exchange(watching->isToldOf, false) || watching->isBroken) return;
  Log::errorOnce(watching->source + ": " + place.text() + " is called " + name +
                 ", but nothing that fits has this name");
}

}  // namespace engine
