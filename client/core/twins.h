#pragma once
#include <functional>
#include <set>
#include <string>

#include "client/core/text/text_format.h"

namespace client {

// What is wrong with a table in which two entries have the same key: only the first one counts. For
// the slip() of tables (engine/base/record.h).
template <class Entries, class KeyOf>
std::string SlipOfTwins(const Entries& entries, const std::string& kind, KeyOf keyOf) {
  using Key = std::decay_t<std::invoke_result_t<KeyOf, decltype(*entries.begin())>>;
  std::set<Key> known;
  for (const auto& entry : entries) {
    const Key key = std::invoke(keyOf, entry);
    if (!known.insert(key).second)
      return "of two " + kind + " " + ToText(key) + " the first counts";
  }
  return "";
}

}  // namespace client
