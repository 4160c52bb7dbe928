// What the managers of a level's objects have in common, to be included by their source files.
#pragma once
#include "client/shooter/layout/map_info.h"

namespace client::Vorn::ShootingGame {

template <class T>
using DynamicObjects = Ref<LiveList<Ref<T>>>;

template <class T, class Key = int MapDynamicObject::*>
Ref<T> FirstWithId(const DynamicObjects<T>& objects, int id, Key key = &MapDynamicObject::id) {
  for (const Ref<T>& object : *objects) {
    if ((*object).*key == id) return object;
  }
  return none;
}

// Sets one switch of all objects with the id, and marks those that change.
template <class T>
void SwitchById(const DynamicObjects<T>& objects, int id, bool MapDynamicObject::*which, bool on) {
  for (const Ref<T>& object : *objects) {
    if (object->id != id || (*object).*which == on) continue;
    (*object).*which = on;
    object->isDirty = true;
  }
}

}  // namespace client::Vorn::ShootingGame
