#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/base/json.h"

namespace engine {

class Component;
class Transform;

// Stored fields may name assets that are still to be downloaded, and read as none until then. What was read with
// such a name gets the asset when a bundle brings it, however long it has stood by then.

// What a name means that leads to a place in a tree: the object there, or its first component that fits.
Ref<Object> findAt(const Transform& place, Fits fits);

// Notes the names that are looked for in vain while it stands.
class MissingNames {
 public:
  explicit MissingNames(UseReferences::Find find);
  std::vector<std::string> take() { return std::exchange(names_, {}); }

 private:
  std::vector<std::string> names_;
  const UseReferences use_;
};

// Calls it once, when a bundle has one of these. Without names never.
void whenBrought(std::vector<std::string> names, std::function<void()> call);
// A bundle was opened, which has assets of some names.
void tellBrought(const std::function<bool(const std::string& name)>& has);

// The component was read from these fields, and lacks assets of these names. What the game has set since stays.
void awaitAssets(const Ref<Component>& component, const JsonValue& fields,
                 std::vector<std::string> names);
// A copy lacks what its original does.
void awaitSameAssets(const Ref<Component>& copy, const Ref<Component>& original);

}  // namespace engine
