#pragma once
#include <string>
#include <unordered_map>

#include "client/core/object.h"
#include "engine/base/describe.h"

namespace client::Vorn::ShootingGame {

class BaseBuffObj;
class BaseSkillObj;

// Loads what a field of this name names, if that is an effect or a sound: `effectId1`, `configPrefabPath1`, `audioPath1`.
void PrepareField(std::string_view name, int value);
void PrepareField(std::string_view name, const std::string& value);

// The classes of skills, or of buffs, by their key. Each enters itself in its own source file:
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
  // None for an unknown key.
  static Ref<Base> Make(int key) {
    auto found = Kinds().find(key);
    return found == Kinds().end() ? none : found->second.make();
  }
  // Loads what its class shows and plays. It makes one to look at, so once in a level will do.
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
