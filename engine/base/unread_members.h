#pragma once
#include <functional>
#include <string>

#include "engine/base/json.h"

namespace engine {

// Calls `read`, which takes stored fields out of `in`, and then names each member that no field has: whoever
// wrote the file by hand has misspelled it. Without a source nothing is watched, which saves time.
void namingUnread(const JsonValue& in, const std::string& source,
                  const std::function<void()>& read);

namespace detail {

// A record has looked for one of its fields, and found this member or none.
void noteRead(const JsonValue& record, const JsonValue* member);

}  // namespace detail
}  // namespace engine
