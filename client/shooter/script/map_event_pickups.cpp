/*
 * Puts weapons and items on the ground by writing small script events in code. Each thing gets a
 * view to be seen and a collider to be entered. Its event then goes into `allTriggerList`, the
 * list that also holds triggers which the rules add. The steps of an event name view and collider
 * by id, so both must exist before the event is made. Drops of the script come in by group and
 * drop id and pass through `Lay`, while a thrown weapon takes the same way as any other weapon
 * once its flight has ended.
 */
#include "client/assets/awaited_assets.h"
#include "client/core/lua_data_interface.h"
#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/layout/dynamic_collider_manager.h"
#include "client/shooter/layout/dynamic_group_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/layout/dynamic_view_manager.h"
#include "client/shooter/level/game_define.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/motion/tween.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(ShootItem);
using DoType = EMapEventDoType;
using engine::Quat;
using engine::SceneObject;
using engine::Vec3;

namespace {

using Nodes = std::initializer_list<std::pair<DoType, Args>>;

// Builds the trigger, its model and its nodes in one go, with weight 0, no interruption and no
// click sound. `steps` is only a view of a list that dies with the caller's expression, so the
// nodes are made from it here and the list itself isn't kept.
Ref<MapEventTrigger> MakeEvent(int id, EMapEventTriggerType type, const Args& params,
                               EMapEventRunType runs, const std::string& image, bool canRepeat,
                               Nodes steps) {
  std::vector<Ref<MapEventNode>> nodes;
  for (const auto& [what, with] : steps) nodes.push_back(New<MapEventNode>(what, with));
  auto trigger = New<MapEventTrigger>(
      id, type, New<MapEventModel>(nodes, 0, runs, image, false, canRepeat, ""));
  trigger->SetTriggerParams(params);
  return trigger;
}

// Whether the player has won this level before. Then no weapons and items lie around any more.
bool IsPassed(bool ignorePass) {
  // The rules are asked in either case, but `ignorePass` makes the answer false, so the thing is
  // laid even in a level that has been won.
  return LuaManager::Instance()->CallLuaBoolFunc("GetStageIsPass") && !ignorePass;
}

}  // namespace

Ref<ShootItem> MapEventManager::GetItemConfig(int itemId) {
  LUA_METHOD(GetItemConfig, itemId);
  // An id for which the rules give nothing yields a new default item, so callers can read its
  // fields without checking for null.
  auto item = LuaDataInterface::AskOnce(ShootItemConfigDic, "GetShootItemNatvInfo", itemId);
  return item ? item : New<ShootItem>();
}

// Lays a weapon on the ground, which the player takes up with the fire button. While he stands
// there, the rules show where it is, and what it is.

void MapEventManager::LayWeapon(int eventId, int weaponId, Vec3 position, Quat rotation, Vec3 scale,
                                bool ignorePass, bool isMelee) {
  LUA_METHOD(LayWeapon, eventId, weaponId, position, rotation, scale, ignorePass, isMelee);
  if (IsPassed(ignorePass)) return;
  auto weapon = CharacterManager::Instance()->GetWeaponConfigById(weaponId);
  if (weapon->id == 0) return;  // the weapon is unknown
  BulletManager::Instance()->Prepare(weapon);
  auto views = DynamicViewManager::Instance();
  // A melee weapon lies exactly as the caller says. Any other is raised by 0.2, so a place at
  // height 1 shows it at 1.2, and its view gets neither rotation nor scale. Those reach only the
  // collider then.
  auto view = isMelee ? views->CreateNewView(true, weapon->modelPath, position, rotation, scale)
                      : views->CreateNewView(true, position + Vec3{0, 0.2f, 0}, weapon->modelPath);
  // The view stores this callback, so the callback holds the view weakly. A strong reference would
  // make the view keep itself alive.
  view->loadCallBack = {
      this, [this, view = Weak<MapDynamicView>(view)] {
        // The light loads after the weapon's model, and the view or its object may be gone by the
        // time it comes. Both are therefore checked again before the light is copied onto the
        // object.
        Delegate<void(Ref<engine::Entity>)> shine{this, [view](const Ref<engine::Entity>& asset) {
                                                    auto light = refCast<engine::Template>(asset);
                                                    if (light && view && view->gameObj)
                                                      copy(light, view->gameObj);
                                                  }};
        assetReferences.push_back(LoadAwaited("Models/Prefabs/gfx_xweapon_ts_01", shine));
      }};
  auto area = DynamicColliderManager::Instance()->CreateNewCollider(true, position, rotation, scale,
                                                                    Shape(0.5f));
  // The third step differs by kind: a melee weapon lets an effect fly from its place, any other
  // weapon switches its collider off.
  std::pair<DoType, Args> last{DoType::UpdateMapDynamicColliderEnable, {area->id, false}};
  if (isMelee) {
    last = {DoType::EffectFly,
            {"UIShootMain", "Models/Prefabs/gfx_common_nengliang01", position, 1}};
  }
  // `Active` means that entering the collider only offers the event, and the steps wait for the
  // fire button. It can't repeat, so a weapon is taken once.
  allTriggerList->push_back(MakeEvent(eventId, EMapEventTriggerType::ColliderEnter, {area->id, 0},
                                      EMapEventRunType::Active, "STG_BT_shiqu", false,
                                      {{DoType::UpdateMapDynamicViewEnable, {view->id, false}},
                                       {DoType::CollectWeapon, {weaponId}},
                                       last}));
  MapEventShow::ShowWeaponTitle(1, weaponId, view->id);
  // Makes a companion event that runs at once while the event `eventId` is offered. It can't be
  // part of that event, whose steps begin only after the button is pressed. It has an id of its
  // own, and it may repeat, so the display comes back when the player leaves and returns.
  auto whileOffered = [&](Nodes steps) {
    allTriggerList->push_back(MakeEvent(GenerateEventId(), EMapEventTriggerType::MulColliderEnter,
                                        {area->id, 0, eventId}, EMapEventRunType::passive, "", true,
                                        steps));
  };
  whileOffered(
      {{DoType::ShowClickArea, {view->id, Vec3{0, 0.5f, 0}, engine::Vec2{150, 70}, eventId}},
       {DoType::EnterCollider, {1, weaponId}}});
  // A melee weapon thus adds two triggers to the list, and any other weapon three, the last one
  // for its info.
  if (isMelee) return;
  whileOffered({{DoType::ShowWeaponInfo, {view->id, Vec3{0, 3.2f, 0}, Vec3(), eventId, weaponId}}});
}

void MapEventManager::CreateCollectWeaponEvent(int eventId, int weaponId, Vec3 position,
                                               Quat rotation, Vec3 scale, bool ignorePass) {
  LUA_METHOD(CreateCollectWeaponEvent, eventId, weaponId, position, rotation, scale, ignorePass);
  // Callers that don't look at the kind of weapon, such as the landing of a thrown one, still get
  // the light saber laid as a melee weapon.
  if (weaponId == GameDefine::LIGHT_SABER)
    return CreateColletMeleeWeaponEvent(eventId, weaponId, position, rotation, scale, ignorePass);
  LayWeapon(eventId, weaponId, position, rotation, scale, ignorePass, false);
}
void MapEventManager::CreateColletMeleeWeaponEvent(int eventId, int weaponId, Vec3 position,
                                                   Quat rotation, Vec3 scale, bool ignorePass) {
  LUA_METHOD(CreateColletMeleeWeaponEvent, eventId, weaponId, position, rotation, scale,
             ignorePass);
  LayWeapon(eventId, weaponId, position, rotation, scale, ignorePass, true);
}

// Lets a thrown weapon fly out ahead of a character. Its copy lies there until the weapon to take
// up has loaded. If the thrown weapon's own model hasn't loaded yet, nobody sees it fly.
void MapEventManager::CreateCollectWeaponEvent(const Ref<ChaState>& chaState,
                                               const Ref<WeaponObj>& oldWeapon) {
  LUA_METHOD_N(2, CreateCollectWeaponEvent, chaState, oldWeapon);
  if (oldWeapon->WeaponInfo()->modelPath.empty()) return;
  Ref<engine::Transform> model = oldWeapon->weaponTRS;
  // Without a loaded model an empty object flies instead. The flight must take place in any case,
  // because its end is what lays the new weapon.
  Ref<SceneObject> thrown =
      model ? copy(model->object(), object()) : engine::createObject("thrown weapon", object());
  thrown->setActive(true);
  Vec3 from = PlaceOf(chaState), end;
  thrown->transform()->setPosition(model ? model->position() : from);
  // `end` is filled in by this call, from a ray that reaches 2 units ahead of the character. Both
  // the flight and the weapon to take up use it as their goal.
  ShootGameManager::Instance()->mapInfo->GetPosByRay(
      from, from + chaState->transform->forward() * 2, end);
  // The id is read now, so the landing doesn't depend on `oldWeapon` still being there after the
  // flight of 0.3 seconds.
  int weaponId = oldWeapon->WeaponInfo()->id;
  Delegate<void()> land{
      this, [this, weaponId, end, thrown = Weak<SceneObject>(thrown)] {
        // A new id is needed for each throw, since an event that can't repeat wouldn't start a
        // second time. The final `true` lets the weapon land in a level that has been won, too.
        CreateCollectWeaponEvent(GenerateEventId(), weaponId, end, Quat::identity, Vec3::one, true);
        // This starts after the new weapon's view has been requested, so that the wait covers that
        // view. Asked earlier, the manager might report that all is loaded, and the copy would
        // vanish too soon.
        engine::start(*this, [thrown]() -> engine::Routine {
          auto hasCome = [] { return DynamicViewManager::Instance()->PreloadFinish(); };
          co_await hasCome;
          engine::destroy(thrown.lock());
        });
      }};
  engine::moveAlong(thrown->transform(), Utils::Bezier2Path(from, (from + end) / 2, end, 5), 0.3f)
      ->ease(engine::Ease::Linear)
      ->onComplete(land);
}

// Lays an item on the ground, which the player takes by walking over it.

void MapEventManager::CreateCollectItemEvent(int eventId, int itemId, int count, Vec3 position,
                                             Quat rotation, Vec3 scale, bool ignorePass) {
  LUA_METHOD(CreateCollectItemEvent, eventId, itemId, count, position, rotation, scale, ignorePass);
  if (IsPassed(ignorePass)) return;
  constexpr int heals = 1;
  Ref<ShootItem> item = GetItemConfig(itemId);
  ShootAudioManager::Instance()->Prepare(item->itemAudio);
  auto view =
      DynamicViewManager::Instance()->CreateNewView(true, item->model, position, rotation, scale);
  auto area = DynamicColliderManager::Instance()->CreateNewCollider(true, position, rotation, scale,
                                                                    Shape(1.5f));
  // A healing item reacts only while somebody is hurt, so it stays on the ground until it is of
  // use.
  auto type =
      item->type == heals ? EMapEventTriggerType::TriggerHeal : EMapEventTriggerType::ColliderEnter;
  // `passive` starts the event on entering, without the fire button. View and collider are
  // switched off before the things are counted to the player, and the event doesn't repeat.
  allTriggerList->push_back(MakeEvent(eventId, type, {area->id, 0}, EMapEventRunType::passive, "",
                                      false,
                                      {{DoType::UpdateMapDynamicViewEnable, {view->id, false}},
                                       {DoType::UpdateMapDynamicColliderEnable, {area->id, false}},
                                       {DoType::CollectThings, {itemId, count}}}));
}

void MapEventManager::CreateCollectItemEvent(int eventId, int groupId, int dropId) {
  LUA_METHOD_N(2, CreateCollectItemEvent, eventId, groupId, dropId);
  auto group = DynamicGroupManager::Instance()->GetObjGroupById(groupId);
  std::vector<DropInfo> drops = DynamicUnitManager::Instance()->GetDropConfig(dropId);
  // A missing group leaves no place to lay the thing, and an empty list leaves nothing to lay, so
  // no event is made and no id is used up.
  if (!group || drops.empty()) return;
  // The script may drop the same thing once more. The first one has been taken, or still lies
  // there, so this one gets an event of its own.
  bool isUsed = std::ranges::count(completeEventList, eventId);
  for (const auto& one : *allTriggerList) isUsed |= one->eventId == eventId;
  if (isUsed) eventId = GenerateEventId();
  // Only the first entry of the drop is laid, at the place of the group.
  Lay(drops.front(), eventId, group->position, group->rotation, group->scale);
}

// Type 1 is a weapon, 2 an item and 3 a melee weapon; any other type lays nothing. `drop.count`
// matters for items only. All three pass `false` for `ignorePass`, so nothing drops in a level
// that has been won.
void MapEventManager::Lay(const DropInfo& drop, int eventId, Vec3 position, Quat rotation,
                          Vec3 scale) {
  LUA_METHOD(Lay, drop, eventId, position, rotation, scale);
  int id = drop.itemId;
  switch (drop.itemType) {
    case 1: return CreateCollectWeaponEvent(eventId, id, position, rotation, scale, false);
    case 2:
      return CreateCollectItemEvent(eventId, id, drop.count, position, rotation, scale, false);
    case 3: return CreateColletMeleeWeaponEvent(eventId, id, position, rotation, scale, false);
  }
}

}  // namespace client::Vorn::ShootingGame
