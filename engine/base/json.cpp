#include "engine/base/json.h"

#include <rapidjson/error/en.h>

#include <algorithm>
#include <charconv>

namespace engine {
namespace {

thread_local const UseReferences* inForce = nullptr;

std::string lineAndColumn(std::string_view text, size_t offset) {
  std::string_view before = text.substr(0, offset);
  auto line = std::count(before.begin(), before.end(), '\n') + 1;
  size_t start = before.rfind('\n');
  size_t column = start == before.npos ? offset + 1 : offset - start;
  return "line " + std::to_string(line) + ", column " + std::to_string(column);
}

// Whether the text begins with an escaped UTF-16 unit of this kind: the first or the second half
// of a character.
bool beginsWithHalf(std::string_view text, unsigned kind) {
  constexpr size_t size = 6;  // the length of an escaped unit such as "\ud83d"
  if (text.size() < size || !text.starts_with("\\u")) return false;
  uint16_t unit = 0;
  const char* end = text.data() + size;
  return std::from_chars(text.data() + 2, end, unit, 16).ptr == end && (unit & 0xFC00u) == kind;
}

}  // namespace

std::optional<std::string> mendHalfCharacters(std::string_view json) {
  std::optional<std::string> mended;
  for (size_t at = json.find('\\'); at != json.npos; at = json.find('\\', at + 2)) {
    std::string_view rest = json.substr(at);
    bool first = beginsWithHalf(rest, 0xD800);
    if (first && beginsWithHalf(rest.substr(6), 0xDC00)) {
      at += 6;
    } else if (first || beginsWithHalf(rest, 0xDC00)) {
      if (!mended) mended = json;
      mended->replace(at, 6, "\\ufffd");
    }
  }
  return mended;
}

JsonDocument parseJson(std::string_view text) {
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // skips a byte order mark
  std::optional<std::string> mended = mendHalfCharacters(text);
  if (mended) text = *mended;
  JsonDocument document;
  // The parser works without recursion: outside text may be nested deeper than the stack can hold.
  document.Parse<rapidjson::kParseIterativeFlag>(text.data(), text.size());
  if (document.HasParseError()) {
    throw BadJson(lineAndColumn(text, document.GetErrorOffset()) + ": " +
                  rapidjson::GetParseError_En(document.GetParseError()));
  }
  return document;
}

JsonPlace JsonPlace::member(std::string_view name) const { return {this, name, -1, deeper()}; }
JsonPlace JsonPlace::item(int index) const { return {this, {}, index, deeper()}; }

int JsonPlace::deeper() const {
  // Records that hold records of their kind are read by calls within calls, so the
  // depth has a limit.
  if (depth >= 200) fail("nested too deep");
  return depth + 1;
}

std::string JsonPlace::text() const {
  std::string_view written = name.ends_with('_') ? name.substr(0, name.size() - 1) : name;
  if (!outer) return std::string(written);
  std::string before = outer->text();
  if (index >= 0) return before + "[" + std::to_string(index) + "]";
  return before.empty() ? std::string(written) : before + "." + std::string(written);
}

void JsonPlace::fail(const std::string& problem) const {
  std::string place = text();
  throw BadJson(place.empty() ? problem : place + ": " + problem);
}

UseReferences::UseReferences(Find find)
    : find_(std::move(find)), before_(std::exchange(inForce, this)) {}
UseReferences::~UseReferences() { inForce = before_; }

Ref<Object> UseReferences::find(const std::string& name, Fits fits) {
  return inForce ? inForce->find_(name, fits) : none;
}

}  // namespace engine
