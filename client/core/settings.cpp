#include "client/core/settings.h"

#include "engine/base/file.h"
#include "engine/base/json.h"

namespace client {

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
    read[name] = {setting.value.GetString(), setting.value.GetStringLength()};
  }
  values_ = std::move(read);
}

void Settings::Set(const std::string& name, const std::string& value) { values_[name] = value; }

std::string Settings::Text(const std::string& name) {
  auto found = values_.find(name);
  if (found == values_.end()) throw BadSetting("The setting \"" + name + "\" is missing");
  return found->second;
}

std::string Settings::Text(const std::string& name, const std::string& otherwise) {
  auto found = values_.find(name);
  return found == values_.end() ? otherwise : found->second;
}

}  // namespace client
