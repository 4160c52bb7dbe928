#pragma once
#include <functional>
#include <string>

#include "engine/base/record.h"

namespace engine {

// Finds misspelled names in hand-written files: calls `read`, which takes stored fields out of
// `in`, then logs each reference that leads nowhere and each member that no field has. Without a
// source nothing is watched, which saves time. With `isBroken` the author has heard that something
// around the record is missing, so nobody judges how it fits there, nor what it names. Answers
// whether all parts were read: false when a member with records or a list is misspelled.
bool namingUnread(const JsonValue& in, const std::string& source, const std::function<void()>& read,
                  bool isBroken = false);
// The source whose fields are watched for misspelled names just now, or nothing. Whoever finds
// something else wrong in it can name it.
std::string watchedSource();

// Reads a counted record from a hand-written JSON text, and logs each member that no field has.
template <class T>
Ref<T> fromHandWritten(std::string_view text, const std::string& source) {
  const JsonDocument json = parseJson(text);
  Ref<T> record;
  namingUnread(json, source, [&] { detail::readValue(json, record, {}); });
  return record;
}

namespace detail {

// Notes that a record has looked for one of its fields, and found this member or none.
void noteRead(const JsonValue& record, const JsonValue* member);
// Logs a number that can only belong to a colour of 0 to 255, once for each colour.
void noteNumber(double value, const JsonPlace& place);
// Notes that an asset couldn't be read, which was told, so that nobody names the references to it.
void noteUnreadable();
// Logs that a stored reference has a name which leads to nothing of the kind that it wants.
void noteLost(const std::string& name, const JsonPlace& place);

}  // namespace detail
}  // namespace engine
