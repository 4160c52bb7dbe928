#pragma once
#include <unordered_map>

#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

class BaseBuffObj;
class BaseSkillObj;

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
      Makers()[static_cast<int>(key)] = [] { return Ref<Base>(New<T>()); };
    }
  };

  static bool Contains(int key) { return Makers().contains(key); }
  // None for an unknown key.
  static Ref<Base> Make(int key) {
    auto found = Makers().find(key);
    return found == Makers().end() ? none : found->second();
  }

 private:
  static auto& Makers() {
    static std::unordered_map<int, Ref<Base> (*)()> makers;
    return makers;
  }
};
using Skills = ClassTable<BaseSkillObj>;
using Buffs = ClassTable<BaseBuffObj>;

}  // namespace client::Vorn::ShootingGame
