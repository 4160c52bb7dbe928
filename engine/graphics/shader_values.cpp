/*
 * Turns shader names into small numbers and keeps values in lists sorted by them, so that finding
 * a value is a binary search over ints. The table of names is shared by the whole process and has
 * a lock; the lists of values have none. Setting, unsetting and finding all go through placeOf.
 */
#include "engine/graphics/shader_values.h"

#include <algorithm>
#include <deque>
#include <mutex>
#include <unordered_map>

#include "engine/frame/loop.h"

namespace engine {
namespace {

// The table of names is never torn down: names may be constants of any file.
struct Names {
  // Guards both containers, which must grow together: a name's id is its index in texts.
  std::mutex lock;
  std::unordered_map<std::string, int> ids;
  std::deque<std::string> texts;  // names by id; they never move, so references stay good
};

Names& names() {
  // Made at first use, so names that are built before main find it ready.
  static auto* all = new Names;
  return *all;
}

// Gives the first entry whose id isn't lower. That may be the end or another name, so callers
// compare before they use it.
auto placeOf(auto& entries, ShaderName name) {
  return std::ranges::lower_bound(entries, name.id(), {},
                                  [](const auto& entry) { return entry.name.id(); });
}

std::string counted(size_t count, const char* what) { return std::to_string(count) + " " + what; }

struct Writer {
  std::string operator()(const Ref<Texture>& texture) const {
    return texture ? "texture " + texture->name() : "no texture";
  }
  std::string operator()(const Mat4&) const { return "a matrix"; }
  std::string operator()(const std::vector<float>& list) const {
    return counted(list.size(), "numbers");
  }
  std::string operator()(const std::vector<Vec4>& list) const {
    return counted(list.size(), "vectors");
  }
  std::string operator()(const std::vector<Mat4>& list) const {
    return counted(list.size(), "matrices");
  }
  // Takes the kinds without an overload above: floats, ints, vectors and colours.
  std::string operator()(const auto& plain) const { return toJson(plain); }
};

}  // namespace

ShaderName::ShaderName(const std::string& text) {
  std::lock_guard lock(names().lock);
  // The count of texts is the next free id: the first name gets 0, the second 1. A known name
  // keeps its old id.
  auto [found, isNew] = names().ids.try_emplace(text, static_cast<int>(names().texts.size()));
  if (isNew) names().texts.push_back(text);
  id_ = found->second;
}

const std::string& ShaderName::text() const {
  // Another thread may be adding a name, which changes the deque even though its strings stay in
  // place.
  std::lock_guard lock(names().lock);
  return names().texts[id_];
}

std::string toText(const ShaderValue& value) { return std::visit(Writer(), value); }

std::string ShaderValues::text() const {
  std::string all;
  // The order is that of the ids, so names that were used first come first.
  for (const Entry& entry : values_) {
    if (!all.empty()) all += ", ";
    all += entry.name.text() + " = " + toText(entry.value);
  }
  return all;
}

void ShaderValues::set(ShaderName name, ShaderValue value) {
  auto place = placeOf(values_, name);
  if (place != values_.end() && place->name == name) {
    place->value = std::move(value);
  } else {
    // Inserting at the found place keeps the list sorted.
    values_.insert(place, {name, std::move(value)});
  }
}

void ShaderValues::unset(ShaderName name) {
  auto place = placeOf(values_, name);
  if (place != values_.end() && place->name == name) values_.erase(place);
}

// The pointer holds until the list is next changed.
const ShaderValue* ShaderValues::find(ShaderName name) const {
  auto place = placeOf(values_, name);
  return place != values_.end() && place->name == name ? &place->value : nullptr;
}

void ShaderState::setKeyword(const std::string& keyword, bool on) {
  if (on) {
    keywords_.insert(keyword);
  } else {
    keywords_.erase(keyword);
  }
}

ShaderState& shaderGlobals() {
  static ShaderState& globals = Loop::untilEnd<ShaderState>();
  return globals;
}

}  // namespace engine
