#pragma once
#include <functional>
#include <string>

#include "engine/base/json.h"

namespace engine {

// Finds misspelled names in hand-written files: calls `read`, which takes stored fields out of
// `in`, then logs each reference that leads nowhere and each member that no field has. Without a
// source nothing is watched, which saves time.
void namingUnread(const JsonValue& in, const std::string& source,
                  const std::function<void()>& read);
// The source whose fields are watched for misspelled names just now, or nothing. Whoever finds
// something else wrong in it can name it.
std::string watchedSource();

namespace detail {

// Notes that a record has looked for one of its fields, and found this member or none.
void noteRead(const JsonValue& record, const JsonValue* member);
// Logs that a stored reference has a name which leads to nothing of the kind that it wants.
void noteLost(const std::string& name, const JsonPlace& place);

}  // namespace detail
}  // namespace engine
