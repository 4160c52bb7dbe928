#pragma once
#include <string>
#include <unordered_map>

#include "client/core/object.h"
#include "engine/base/describe.h"

namespace client::Vorn::ShootingGame {

class BaseBuffObj;
class BaseSkillObj;

// Loads the effect or sound that a field of a skill or buff names. The field's name tells which it
// is: `effectId1`, `configPrefabPath1`, `audioPath1`; others are left alone.
void PrepareField(std::string_view name, int value);
void PrepareField(std::string_view name, const std::string& value);

// The classes of skills, or of buffs, by their key. Each class enters itself in its own source
// file:
//
//   const Skills::Entry<SkillTower> tower(ESkillClassType::Tower);
template <class Base>
class ClassTable {
 public:
  template <class T>
  struct Entry {
    template <class Key>
    explicit Entry(Key key) {
      Kinds()[static_cast<int>(key)] = {[] { return Ref<Base>(New<T>()); }, &PrepareFields<T>};
    }
  };

  static bool Contains(int key) { return Kinds().contains(key); }
  // Makes a skill or buff of the class; none for an unknown key.
  static Ref<Base> Make(int key) {
    auto found = Kinds().find(key);
    return found == Kinds().end() ? none : found->second.make();
  }
  // Loads the effects and sounds of a class. It makes an object to look at, so call it only once in
  // a level.
  static void Prepare(int key) {
    auto found = Kinds().find(key);
    if (found != Kinds().end()) found->second.prepare();
  }

 private:
  struct Kind {
    Ref<Base> (*make)();
    void (*prepare)();
  };
  static auto& Kinds() {
    static std::unordered_map<int, Kind> kinds;
    return kinds;
  }
  template <class T>
  static void PrepareFields() {
    engine::forEachField(*New<T>(), [](std::string_view name, const auto& value) {
      using Value = std::decay_t<decltype(value)>;
      if constexpr (std::is_same_v<Value, int> || std::is_same_v<Value, std::string>)
        PrepareField(name, value);
    });
  }
};
using Skills = ClassTable<BaseSkillObj>;
using Buffs = ClassTable<BaseBuffObj>;

}  // namespace client::Vorn::ShootingGame
