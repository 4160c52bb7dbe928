#include "engine/device/prefs.h"

#include <rapidjson/document.h>
#include <rapidjson/writer.h>

#include <filesystem>
#include <map>
#include <optional>
#include <variant>

#include "engine/base/file.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

struct Store {
  fs::path file;
  std::map<std::string, std::variant<int, float, std::string>> values;
  bool changed = false;
  // Nothing is written before the file was read: the player's earlier values would be lost.
  bool isRead = false;
  double nextCopy = 0;  // when the former file is due again
};

// A phone that dies may leave the latest file empty or damaged. So there is a former one, a minute old
// at most, for which the game has waited until the disk had it.
std::string formerOf(const Store& store) { return store.file.string() + ".former"; }

std::optional<Store>& open() {
  static auto* one = [] {
    Loop::atEnd([] {
      Prefs::save();
      open().reset();
    });
    return new std::optional<Store>;
  }();
  return *one;
}

// Reads stored preferences. False when anything in the text can't come from `written`; what can be
// read counts all the same.
bool readValues(const std::string& text, Store& store) {
  rapidjson::Document json;
  // The parser works without recursion: a damaged text may be nested deeper than the
  // stack can hold.
  json.Parse<rapidjson::kParseNanAndInfFlag | rapidjson::kParseIterativeFlag>(text.data(),
                                                                              text.size());
  if (json.HasParseError() || !json.IsObject()) return false;
  bool whole = true;
  for (const auto& member : json.GetObject()) {
    std::string key(member.name.GetString(), member.name.GetStringLength());
    const auto& value = member.value;
    // What was set before the file could be read is newer.
    if (value.IsInt()) {
      store.values.try_emplace(key, value.GetInt());
    } else if (value.IsDouble()) {
      store.values.try_emplace(key, static_cast<float>(value.GetDouble()));
    } else if (value.IsString()) {
      store.values.try_emplace(key, std::string(value.GetString(), value.GetStringLength()));
    } else {
      whole = false;
    }
  }
  return whole;
}

void read(Store& store) {
  const std::string file = store.file.string(), damaged = file + ".damaged";
  const size_t known = store.values.size();
  const std::optional<Bytes> stored = readFile(file);
  const bool isWhole = stored && readValues(toText(*stored), store);
  if (stored && !isWhole) {
    Log::error("The preferences are damaged, and are now " + damaged +
               "; what can be read of them stays, or else those of a minute before count");
    guarded("Preferences", [&] { fs::rename(file, damaged); });
  }
  // Beside others that could be read, the former ones would bring back what was removed.
  if (!isWhole && store.values.size() == known) {
    readValues(toText(readFile(formerOf(store)).value_or(Bytes())), store);
  }
  store.isRead = true;
  store.changed |= !isWhole && !store.values.empty();
}

std::string written(const Store& store) {
  using Buffer = rapidjson::StringBuffer;
  Buffer buffer;
  rapidjson::Writer<Buffer, rapidjson::UTF8<>, rapidjson::UTF8<>, rapidjson::CrtAllocator,
                    rapidjson::kWriteNanAndInfFlag>
      writer(buffer);
  auto write = [&](const auto& value) {
    using Kind = std::decay_t<decltype(value)>;
    if constexpr (std::is_same_v<Kind, int>) {
      writer.Int(value);
    } else if constexpr (std::is_same_v<Kind, float>) {
      writer.Double(value);
    } else {
      writer.String(value.data(), value.size());
    }
  };
  writer.StartObject();
  for (const auto& [key, value] : store.values) {
    writer.Key(key.data(), key.size());
    std::visit(write, value);
  }
  writer.EndObject();
  return buffer.GetString();
}

Store& store() {
  if (!open()) {
    open().emplace().file = fs::path(device().persistentFolder) / "prefs.json";
    guarded("Preferences", [] { read(*open()); });
  }
  return *open();
}

template <class T>
T get(const std::string& key, const T& otherwise) {
  auto found = store().values.find(key);
  if (found == store().values.end()) return otherwise;
  const T* value = std::get_if<T>(&found->second);
  return value ? *value : otherwise;
}

template <class T>
void set(const std::string& key, const T& value) {
  store().values[key] = value;
  store().changed = true;
}

}  // namespace

int Prefs::getInt(const std::string& key, int otherwise) { return get(key, otherwise); }
float Prefs::getFloat(const std::string& key, float otherwise) { return get(key, otherwise); }
std::string Prefs::getText(const std::string& key, const std::string& otherwise) {
  return get(key, otherwise);
}
bool Prefs::has(const std::string& key) { return store().values.contains(key); }

void Prefs::setInt(const std::string& key, int value) { set(key, value); }
void Prefs::setFloat(const std::string& key, float value) { set(key, value); }
void Prefs::setText(const std::string& key, const std::string& value) { set(key, value); }

void Prefs::remove(const std::string& key) {
  if (store().values.erase(key) > 0) store().changed = true;
}

void Prefs::removeAll() {
  store().values.clear();
  store().changed = store().isRead = true;
}

void Prefs::save() {
  if (!open() || !open()->changed) return;
  guarded("Preferences", [] {
    Store& store = *open();
    if (!store.isRead) read(store);
    const std::string text = written(store);
    writeFile(store.file, text);
    store.changed = false;
    if (Time::realNow() < store.nextCopy) return;
    store.nextCopy = Time::realNow() + 60;
    writeFile(formerOf(store), text, true);
  });
}

}  // namespace engine
