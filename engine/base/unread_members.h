#pragma once
#include <functional>
#include <string>

#include "engine/base/json.h"

namespace engine {

// Calls `read`, which takes stored fields out of `in`, and names each reference that leads nowhere; then each
// member that no field has. Who wrote the file by hand has misspelled them. Without a source nothing is
// watched, which saves time.
void namingUnread(const JsonValue& in, const std::string& source,
                  const std::function<void()>& read);
// The source that is watched just now, for whoever finds something else wrong in it; else nothing.
std::string watchedSource();

namespace detail {

// A record has looked for one of its fields, and found this member or none.
void noteRead(const JsonValue& record, const JsonValue* member);
// Nothing of this name is of the kind that the reference wants.
void noteLost(const std::string& name, const JsonPlace& place);

}  // namespace detail
}  // namespace engine
