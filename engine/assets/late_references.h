#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/base/json.h"

namespace engine {

class Component;
class Transform;

// Stored fields may name assets that are still to be downloaded, and read as none until then.
// What was read with such a name gets the asset when a bundle brings it, however long it has
// stood by then.

// What a reference to a place in an object tree means: the object there, or its first
// component that fits.
Ref<Object> findAt(const Transform& place, Fits fits);

// While this object lives, it notes the names of references that are looked up in vain.
class MissingNames {
 public:
  explicit MissingNames(UseReferences::Find find);
  std::vector<std::string> take() { return std::exchange(names_, {}); }

 private:
  std::vector<std::string> names_;
  const UseReferences use_;
};

// Calls back once, when an opened bundle has an asset of one of these names. Without names never.
void whenBrought(std::vector<std::string> names, std::function<void()> call);
// Gives the assets of a newly opened bundle to whoever waits for them; `has` tells their names.
void tellBrought(const std::function<bool(const std::string& name)>& has);

// The component was read from these stored fields, but assets of these names were missing. When
// they come it gets them, except in fields that the game has changed since.
void awaitAssets(const Ref<Component>& component, const JsonValue& fields,
                 std::vector<std::string> names);
// Whether a component waits for assets.
bool awaitsAssets(const Component& component);
// A copied component waits for the same missing assets as its original.
void awaitSameAssets(const Ref<Component>& copy, const Ref<Component>& original);

}  // namespace engine
