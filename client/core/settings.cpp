/*
 * Keeps the installation's settings in one static map and answers lookups from it. Load checks the
 * whole file and builds a new map before that takes the place of the old one, and Set then changes
 * single entries. Both forms of Text search the known names for a similar one when a name is
 * missing; the hint goes into the exception or into the log.
 */
#include "client/core/settings.h"

#include <algorithm>
#include <numeric>
#include <vector>

#include "engine/base/file.h"
#include "engine/base/json.h"
#include "engine/base/log.h"

namespace client {

// Whether one text becomes the other by one or two changes of a letter.
static bool AreAlike(const std::string& a, const std::string& b) {
  constexpr size_t most = 2;
  // How many changes lead from the letters of `a` so far to each beginning of `b`.
  std::vector<size_t> changes(b.size() + 1);
  std::iota(changes.begin(), changes.end(), size_t{0});
  for (size_t i = 0; i < a.size(); ++i) {
    // `before` is the cell up and to the left in the usual table of edit distances, saved because
    // this one row is overwritten in place.
    size_t before = std::exchange(changes[0], i + 1);
    for (size_t j = 0; j < b.size(); ++j) {
      size_t same = before + (a[i] != b[j]);
      before = changes[j + 1];
      // The three ways are to keep or replace a letter, to drop one of `a`, or to add one of `b`.
      // "prot" and "port" are two changes apart.
      changes[j + 1] = std::min({same, before + 1, changes[j] + 1});
    }
  }
  return changes.back() <= most;
}

void Settings::Load(const std::string& file) {
  std::optional<Bytes> text = engine::readFile(file);
  if (!text) throw BadSetting("Can't read the settings file " + file);

  engine::JsonDocument json;
  try {
    json = engine::parseJson(engine::asText(*text));
  } catch (const engine::BadJson& failure) {
    throw BadSetting("The settings file " + file + " is malformed: " + failure.what());
  }
  if (!json.IsObject()) throw BadSetting("The settings file " + file + " must hold a JSON object");

  std::map<std::string, std::string> read;
  for (const auto& setting : json.GetObject()) {
    std::string name = setting.name.GetString();
    if (!setting.value.IsString()) {
      throw BadSetting("Setting \"" + name + "\" in " + file + " must be a text in quotes");
    }
    // A name that stands twice in the file keeps its last value.
    read[name] = {setting.value.GetString(), setting.value.GetStringLength()};
  }
  // An exception above leaves the earlier settings untouched.
  values_ = std::move(read);
}

void Settings::Set(const std::string& name, const std::string& value) { values_[name] = value; }

std::string Settings::Text(const std::string& name) {
  auto found = values_.find(name);
  if (found == values_.end())
    throw BadSetting("The setting \"" + name + "\" is missing" + Misspelled(name));
  return found->second;
}

std::string Settings::Text(const std::string& name, const std::string& otherwise) {
  auto found = values_.find(name);
  if (found != values_.end()) return found->second;
  const std::string misspelled = Misspelled(name);
  if (!misspelled.empty())
    engine::Log::error("The setting \"" + name + "\" is left out" + misspelled);
  return otherwise;
}

// Tells of a setting whose name is nearly this one.
std::string Settings::Misspelled(const std::string& name) {
  for (const auto& [other, value] : values_) {
    // The first similar name in the map's order is told, which need not be the nearest.
    if (AreAlike(name, other)) return "; there is \"" + other + "\"";
  }
  return "";
}

}  // namespace client
