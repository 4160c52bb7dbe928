#include "engine/base/json.h"

#include <rapidjson/error/en.h>

#include <algorithm>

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

}  // namespace

JsonDocument parseJson(std::string_view text) {
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // a byte order mark
  JsonDocument document;
  // Iterative: outside text may be nested deeper than the stack can hold.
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
  // Records that hold records of their kind are read by calls within calls.
  if (depth >= 200) fail("nested too deep");
  return depth + 1;
}

std::string JsonPlace::text() const {
  if (!outer) return std::string(name);
  std::string before = outer->text();
  if (index >= 0) return before + "[" + std::to_string(index) + "]";
  return before.empty() ? std::string(name) : before + "." + std::string(name);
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
