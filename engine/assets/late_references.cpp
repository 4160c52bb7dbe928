/*
 * Keeps two lists of those who wait for missing assets: wishes, which are plain callbacks, and
 * components that were read while some names led to nothing. MissingNames gathers such names
 * during a read, and whenBrought or awaitAssets puts them on a list. When a bundle opens,
 * tellBrought takes the matching entries off both lists, runs the callbacks and then fills the
 * components. Whoever still lacks something after that is listed anew.
 */
#include "engine/assets/late_references.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace engine {
namespace {

struct Wish {
  std::vector<std::string> names;
  std::function<void()> call;
};
std::vector<Wish>& wishes() {
  static auto& all = Loop::untilEnd<std::vector<Wish>>();
  return all;
}

// The assets that a component lacks, and its stored fields that name them.
struct Lack {
  std::vector<std::string> names;
  JsonDocument members;
};
struct Lacking {
  Weak<Component> component;
  std::shared_ptr<const Lack> lack;  // shared with copies of the component, which lack the same
};
// The key is the component's id, so a component has one entry at most, and a later note replaces
// the earlier one.
std::unordered_map<int, Lacking>& allLacking() {
  static auto& all = Loop::untilEnd<std::unordered_map<int, Lacking>>();
  return all;
}

void note(const Ref<Component>& component, std::shared_ptr<const Lack> lack) {
  auto& all = allLacking();
  // Entries of dead components are swept out only when the table is about to grow, which spreads
  // the cost over many notes.
  bool isFull = all.size() >= all.bucket_count() * all.max_load_factor();
  if (isFull) std::erase_if(all, [](const auto& entry) { return !entry.second.component; });
  all[component->id()] = {component, std::move(lack)};
}

// Searches arrays and objects to any depth for a text that equals one of the names. Member names
// don't count.
bool mentions(const JsonValue& value, const std::vector<std::string>& names) {
  if (value.IsString()) return std::ranges::count(names, value.GetString()) > 0;
  auto inside = [&](const JsonValue& one) { return mentions(one, names); };
  if (value.IsArray()) return std::ranges::any_of(value.GetArray(), inside);
  return value.IsObject() && std::ranges::any_of(value.GetObject(), [&](const auto& member) {
           return inside(member.value);
         });
}

// Copies the members of a JSON object for which the test is true.
template <class Test>
JsonDocument membersWhere(const JsonValue& fields, Test test) {
  JsonDocument members(rapidjson::kObjectType);
  for (const auto& member : fields.GetObject()) {
    if (!test(member)) continue;
    members.AddMember(JsonValue(member.name, members.GetAllocator()),
                      JsonValue(member.value, members.GetAllocator()), members.GetAllocator());
  }
  return members;
}

// Finds what a component's reference means: something in the object tree around it, or
// else an asset.
Ref<Object> find(const Component& component, const std::string& name, Fits fits) {
  // Climbs from the component's own place to the root, so the nearest match wins. A place where
  // nothing fits doesn't end the search.
  for (Ref<Transform> above = component.transform(); above; above = above->parent()) {
    Ref<Transform> place = above->find(name);
    if (Ref<Object> found = place ? findAt(*place, fits) : none) return found;
  }
  return Bundle::findAnywhere(name, fits);
}

JsonDocument written(const Type& type, const Object& object) {
  rapidjson::StringBuffer text;
  JsonWriter out(text);
  out.StartObject();
  type.write(out, object);
  out.EndObject();
  return parseJson({text.GetString(), text.GetSize()});
}

// The component's stored fields that the game hasn't changed since they were read without the
// missing assets.
JsonDocument untouched(const Component& component, const Type& type, const Lack& lack) {
  // Repeats the first read on a fresh object, to learn what the fields held before the game could
  // change them.
  Ref<Object> asRead = type.make();
  {
    UseReferences use([&](const std::string& name, Fits fits) {
      // The missing names must answer none here, though a bundle has brought them by now;
      // otherwise the fresh object would differ from the component in just these fields.
      return std::ranges::count(lack.names, name) > 0 ? none : find(component, name, fits);
    });
    type.read(lack.members, *asRead, {});
  }
  const JsonDocument then = written(type, *asRead), now = written(type, component);
  // If the field for "hero" was read as none and is still none, it is kept and gets the asset. If
  // the game has put something else there, it is left out. A field that isn't written back can't
  // be compared and counts as unchanged.
  return membersWhere(lack.members, [&](const auto& member) {
    auto before = then.FindMember(member.name), present = now.FindMember(member.name);
    return before == then.MemberEnd() || present == now.MemberEnd() ||
           before->value == present->value;
  });
}

void fill(const Ref<Component>& component, const Lack& lack) {
  const Type& type = Type::mustFind(typeid(*component));
  // This has to come before the read below, which changes the very fields that are compared.
  const JsonDocument members = untouched(*component, type, lack);
  MissingNames missing(
      [&](const std::string& name, Fits fits) { return find(*component, name, fits); });
  type.read(members, *component, {});
  // Some names may still be missing; the component then waits again, for these only.
  awaitAssets(component, members, missing.take());
  if (!component->running()) return;
  component->setEnabled(false);  // restarts the component, so that it begins with the new assets
  component->setEnabled(true);
}

}  // namespace

MissingNames::MissingNames(UseReferences::Find find)
    : use_([this, find = std::move(find)](const std::string& name, Fits fits) {
        Ref<Object> found = find(name, fits);
        // The name is noted, but none is still handed on, so the read carries on and can collect
        // further names.
        if (!found) names_.push_back(name);
        return found;
      }) {}

Ref<Object> findAt(const Transform& place, Fits fits) {
  Ref<SceneObject> object = place.object();
  if (fits(*object)) return object;
  for (const Ref<Component>& component : object->components()) {
    if (fits(*component)) return component;
  }
  return none;
}

void whenBrought(std::vector<std::string> names, std::function<void()> call) {
  if (!names.empty()) wishes().push_back({std::move(names), std::move(call)});
}

void tellBrought(const std::function<bool(const std::string& name)>& has) {
  // Matching entries leave the lists before anything is called, since a call may add new wishes or
  // open another bundle while the list is being walked.
  std::vector<Wish> granted;
  std::erase_if(wishes(), [&](Wish& wish) {
    // One name that has come is enough; the callback has to ask again for the others.
    if (std::ranges::none_of(wish.names, has)) return false;
    granted.push_back(std::move(wish));
    return true;
  });
  for (const Wish& wish : granted) guarded(wish.names.front(), wish.call);

  std::vector<Lacking> filled;
  std::erase_if(allLacking(), [&](const auto& entry) {
    const Lacking& one = entry.second;
    // Entries of dead components go as well, whatever their names; the loop below skips them.
    if (one.component && std::ranges::none_of(one.lack->names, has)) return false;
    filled.push_back(one);
    return true;
  });
  for (const Lacking& one : filled) {
    // Filling one component may destroy another, so each is looked at again just before its turn
    // and held while it is filled.
    Ref<Component> component = one.component;
    if (component) guarded(component->name(), [&] { fill(component, *one.lack); });
  }
}

void awaitAssets(const Ref<Component>& component, const JsonValue& fields,
                 std::vector<std::string> names) {
  if (names.empty()) return;
  auto lack = std::make_shared<Lack>();
  // Only fields that mention a missing name are kept, so a later fill leaves all others alone.
  lack->members =
      membersWhere(fields, [&](const auto& member) { return mentions(member.value, names); });
  lack->names = std::move(names);
  note(component, lack);
}

bool awaitsAssets(const Component& component) { return allLacking().contains(component.id()); }

void awaitSameAssets(const Ref<Component>& copy, const Ref<Component>& original) {
  auto found = allLacking().find(original->id());
  // The shared pointer is copied for the call, so it stays valid when note sweeps or enlarges the
  // table.
  if (found != allLacking().end()) note(copy, found->second.lack);
}

}  // namespace engine
