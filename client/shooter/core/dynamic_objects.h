// What the managers of a level's objects have in common, for their source files.
#pragma once
#include "client/shooter/core/map_info.h"

namespace client::Vorn::ShootingGame {

template <class T>
using DynamicObjects = Ref<LiveList<Ref<T>>>;

template <class T>
Ref<T> FirstWithId(const DynamicObjects<T>& objects, int id) {
  for (const Ref<T>& object : *objects) {
    if (object->id == id) return object;
  }
  return none;
}

// Sets one switch of all objects with the id, and marks whatever changes.
template <class T>
void SwitchById(const DynamicObjects<T>& objects, int id, bool MapDynamicObject::*which, bool on) {
  for (const Ref<T>& object : *objects) {
    if (object->id != id || (*object).*which == on) continue;
    (*object).*which = on;
    object->isDirty = true;
  }
}

// One that comes while the level runs, in a group of its own at its place.
template <class T>
Ref<T> NewInGroup(const Ref<MapDynamicObjectGroup>& group, int id, bool isEnable) {
  Ref<T> object = New<T>();
  object->id = id;
  object->groupId = group->id;
  object->position = group->position;
  object->rotation = group->rotation;
  object->scale = group->scale;
  object->isEnable = isEnable;
  object->isActivie = group->isEnable;
  group->objIdList.push_back(id);
  return object;
}

}  // namespace client::Vorn::ShootingGame
