/*
 * Hands ids to the objects of a level layout and keeps, for each kind, a map from an object's hash
 * to its id and a counter for new ones. When a part wakes it finds the ShootRoot, passes in the id
 * it brought with its transform's id as the hash, and stores what comes back; SetConstID goes the
 * same way but imposes the id. Own ties this shared code to the id field of the derived class.
 * Apart from that, a ShootView checks on each update that the copy it shows still matches its
 * template.
 */
#include "client/shooter/show/shoot_root.h"

#include "engine/assets/template.h"
#include "engine/base/record.h"

namespace client::Vorn::ShootingGame {

using engine::SceneObject;
using engine::Vec3;
using Kinds = EMapDynamicObjType;

ShootRoot::ShootRoot() {
  LUA_CONSTRUCTOR(ShootRoot);
  join(engine::Pass::Update);
}

void ShootRoot::update() {
  LUA_METHOD(update);
  // The root is put back at the origin on every update, so a layout is shifted through MovePos,
  // which moves the children instead.
  transform()->setPosition({});
}

// Ids of the level's objects

std::optional<ShootRoot::Kind> ShootRoot::KindOf(int dycType) {
  LUA_METHOD(KindOf, dycType);
  // The result points into this root's own counter and map, so writing through it changes the
  // root, and it must not outlive the root.
  switch (static_cast<Kinds>(dycType)) {
    case Kinds::Group: return Kind{&group_id, &groupDic_};
    case Kinds::View: return Kind{&view_id, &viewDic_};
    case Kinds::Obstacle: return Kind{&obstacle_id, &obstacleDic_};
    case Kinds::Collider: return Kind{&collloder_id, &collloderDic_};
    case Kinds::Enemy: return Kind{&enemy_id, &enemyDic_};
  }
  return std::nullopt;
}

int ShootRoot::GetMaxID(int dyc_type, const std::unordered_map<int, int>& dic) const {
  LUA_METHOD(GetMaxID, dyc_type, dic);
  // Starting from the kind's base gives an empty map its first id: kind 2 with scaParm 1000 yields
  // 2001, and with ids 2001 and 2007 it yields 2008.
  int most = dyc_type * scaParm;
  for (const auto& [hash, id] : dic) most = std::max(most, id);
  return most + 1;
}
void ShootRoot::SetMaxID() {
  LUA_METHOD(SetMaxID);
  for (int type = 1; type <= 5; ++type) {
    // The result is used unchecked, so KindOf has to know every number from 1 to 5.
    Kind kind = *KindOf(type);
    *kind.next = GetMaxID(type, *kind.ids);
  }
}
int ShootRoot::GetParamIDByEnum(int dycType, int hascode, int value) {
  LUA_METHOD(GetParamIDByEnum, dycType, hascode, value);
  auto kind = KindOf(dycType);
  if (!kind) return value;
  // A hash that is already recorded keeps its id, and the value passed in is ignored.
  if (auto known = kind->ids->find(hascode); known != kind->ids->end()) return known->second;
  auto isTaken = [&](int id) {
    return std::ranges::any_of(*kind->ids, [id](const auto& one) { return one.second == id; });
  };
  // The counter starts at 0, so it is first lifted into the kind's range. Ids that objects brought
  // don't advance it, which is why the loop tests each candidate: for kind 3 with 3001 taken, it
  // returns 3002 and leaves the counter at 3003.
  if (value < 1 || isTaken(value)) {
    *kind->next = std::max(*kind->next, dycType * scaParm + 1);
    do {
      value = (*kind->next)++;
    } while (isTaken(value));
  }
  return (*kind->ids)[hascode] = value;
}
int ShootRoot::SetParamIDByEnum(int dycType, int hascode, int value) {
  LUA_METHOD(SetParamIDByEnum, dycType, hascode, value);
  // Replaces whatever id the hash had. An unknown kind records nothing, yet the value is still
  // returned, so SetConstID can store the result either way.
  if (auto kind = KindOf(dycType)) (*kind->ids)[hascode] = value;
  return value;
}

// Changes of the whole layout

Ref<ShootGroup> ShootRoot::CreatGroup(const std::string& name) {
  LUA_METHOD(CreatGroup, name);
  Ref<SceneObject> group = engine::createObject(name.empty() ? "New Game Object" : name, object());
  group->transform()->setPosition({});
  group->transform()->setRotation(engine::Quat::identity);
  return group->add<ShootGroup>();
}
void ShootRoot::MovePos(Vec3 pos) {
  LUA_METHOD(MovePos, pos);
  bornPosition += pos;
  // Only direct children are shifted; deeper objects follow their parents.
  for (const auto& child : object()->children()) {
    child->transform()->setPosition(child->transform()->position() + pos);
  }
}
void ShootRoot::ScaleTran(Vec3 scale) {
  LUA_METHOD(ScaleTran, scale);
  for (const auto& child : object()->children()) {
    Vec3 own = child->transform()->localScale();
    child->transform()->setLocalScale({own.x * scale.x, own.y * scale.y, own.z * scale.z});
  }
}
void ShootRoot::RotateAngle(float angle) { LUA_METHOD(RotateAngle, angle); }

// Objects of the layout

void ShootPart::wake() {
  LUA_METHOD(wake);
  root = engine::findComponent<ShootRoot>();
  auto [kind, id] = Own();
  // The field's present value goes in as the wish and is overwritten with the answer. Without a
  // root the part keeps the id it has.
  if (root) *id = root->GetParamIDByEnum(static_cast<int>(kind), transform()->id(), *id);
}
void ShootPart::SetConstID(int id) {
  LUA_METHOD(SetConstID, id);
  auto [kind, own] = Own();
  *own = root ? root->SetParamIDByEnum(static_cast<int>(kind), transform()->id(), id) : id;
}

void ShootGroup::AddShootByEnum(int dycType) {
  LUA_METHOD(AddShootByEnum, dycType);
  switch (static_cast<Kinds>(dycType)) {
    case Kinds::View: object()->add<ShootView>(); break;
    case Kinds::Obstacle: object()->add<ShootObstacle>(); break;
    case Kinds::Collider: object()->add<ShootCollider>(); break;
    case Kinds::Enemy: object()->add<ShootEnemy>(); break;
    // The object already carries its ShootGroup, so there is nothing to add.
    case Kinds::Group: break;
  }
}
void ShootGroup::DelShootShow() {
  LUA_METHOD(DelShootShow);
  if (auto view = object()->get<ShootView>()) engine::destroyNow(view);
}
void ShootGroup::DelShootObstacle() {
  LUA_METHOD(DelShootObstacle);
  if (auto part = object()->get<ShootObstacle>()) engine::destroyNow(part);
}
void ShootGroup::DelShootCollider() {
  LUA_METHOD(DelShootCollider);
  if (auto part = object()->get<ShootCollider>()) engine::destroyNow(part);
}
void ShootGroup::DelShootEnemy() {
  LUA_METHOD(DelShootEnemy);
  if (auto part = object()->get<ShootEnemy>()) engine::destroyNow(part);
}
void ShootGroup::ClearAllScr() {
  // Removes the components but leaves the object and its ShootGroup in place.
  LUA_METHOD(ClearAllScr);
  DelShootShow();
  DelShootObstacle();
  DelShootCollider();
  DelShootEnemy();
}

ShootView::ShootView() {
  LUA_CONSTRUCTOR(ShootView);
  join(engine::Pass::Update);
}
void ShootView::update() {
  LUA_METHOD(update);
  RefreshPrefabInfo();
}
void ShootView::onDestroy() {
  LUA_METHOD(onDestroy);
  DestoryPre();
}
void ShootView::DestoryPre() {
  LUA_METHOD(DestoryPre);
  if (resLoad) engine::destroyNow(resLoad.lock());
}
void ShootView::RefreshPrefabInfo() {
  LUA_METHOD(RefreshPrefabInfo);
  // Template and copy are compared by name alone. Destroying at once empties the weak resLoad, so
  // the test below makes a new copy in the same update.
  if (!prefab || (resLoad && resLoad->name() != prefab->name())) DestoryPre();
  if (!prefab) return;
  if (!resLoad) {
    resLoad = copy(prefab, object());
    // Later updates recognise the copy by this name; with a different one it would be destroyed
    // and made anew each time.
    resLoad->setName(prefab->name());
  }
  Ref<engine::Transform> place = resLoad->transform();
  place->setLocalPosition({});
  place->setLocalRotation(engine::Quat::identity);
  place->setLocalScale(Vec3::one);
}

void ShootBody::wake() {
  LUA_METHOD(wake);
  // Only a wholly unset size is replaced; one with a single zero side stays as it is.
  if (size == Vec3()) size = Vec3::one;
  if (radius == 0) radius = 1;
  ShootPart::wake();
}

// ShootPart and ShootBody are absent because they leave Own pure and can't be created themselves.
REGISTER_TYPE(ShootRoot);
REGISTER_TYPE(ShootGroup);
REGISTER_TYPE(ShootView);
REGISTER_TYPE(ShootObstacle);
REGISTER_TYPE(ShootCollider);
REGISTER_TYPE(ShootEnemy);

}  // namespace client::Vorn::ShootingGame
