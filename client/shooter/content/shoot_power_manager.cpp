/*
 * Keeps the power points and the drops that lie in the scene. SpawnDropObj takes a drop from the
 * pool of its model and lists it in _powerList; DoUpdate moves the listed drops until they reach
 * the player and come back through ReceiveDrop. Changes made by the methods here run through
 * SetPowerPoint, which limits the points and tells MapEventShow.
 */
#include "client/shooter/content/shoot_power_manager.h"

#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "engine/base/log.h"
#include "engine/math/random.h"
#include "engine/scene/navigation.h"

namespace client::Vorn::ShootingGame {

using engine::Random;
using engine::Vec3;

void ShootPowerManager::DoAwake() {
  LUA_METHOD(DoAwake);
  SetPowerPoint(50);
}
void ShootPowerManager::Dispose() {
  LUA_METHOD(Dispose);
  for (const auto& power : std::exchange(_powerList, {})) power->Destroy();
  dropPool_->Destroy();
}

// Moves the drops, from the last one to the first, since one that is taken leaves the list.
void ShootPowerManager::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  for (size_t i = _powerList.size(); i-- > 0;) {
    // One update may take several drops off the list, so the index is checked against the present
    // size.
    if (i >= _powerList.size()) continue;
    Ref<ShootPower> power = _powerList[i];
    engine::guarded("drop", [&] { power->DoUpdate(deltaTime); });
  }
}

// Power points

int ShootPowerManager::PowerPoint() const { LUA_GET(PowerPoint, _curPoint); }
int ShootPowerManager::MaxPowerPoint() const { LUA_GET(MaxPowerPoint, _MaxNum); }
void ShootPowerManager::SetPowerPoint(int point) {
  LUA_METHOD(SetPowerPoint, point);
  // The inner max keeps the upper bound from falling below 0, as std::clamp requires. With a
  // maximum of 100, 90 + 30 ends at 100 and 20 - 50 at 0.
  _curPoint = std::clamp(point, 0, std::max(0, MaxPowerPoint()));
  MapEventShow::NotifyPowerPoint(
      _curPoint, engine::divide(static_cast<float>(_curPoint), MaxPowerPoint(), 0.0f));
}
void ShootPowerManager::ChangePowerPoint(int point) {
  LUA_METHOD(ChangePowerPoint, point);
  SetPowerPoint(_curPoint + point);
}

// Drops that enemies leave behind

void ShootPowerManager::SpawnMuchObjs(int itemId, Vec3 originPos) {
  LUA_METHOD(SpawnMuchObjs, itemId, originPos);
  Ref<ShootItem> item = MapEventManager::Instance()->GetItemConfig(itemId);
  if (item->id != 0) SpawnDropObj(item, originPos);  // nobody knows what an unknown one looks like
}

Ref<ShootPower> ShootPowerManager::SpawnDropObj(const Ref<ShootItem>& item, Vec3 originPos) {
  LUA_METHOD(SpawnDropObj, item, originPos);
  Ref<ShootPower> power;
  bool isNew = dropPool_->Spwan(item->model, power);
  Vec3 place = GetDropRandomPos(originPos, 2);
  // SetData has to come before Start or Enable, since Enable needs the model path and the place.
  power->SetData(transform(), {originPos.x, 0.2f, originPos.z}, {place.x, 0.1f, place.z}, item);
  _powerList.push_back(power);
  if (isNew) {
    power->Start();
  } else {
    power->Enable();
  }
  return power;
}

Vec3 ShootPowerManager::GetDropRandomPos(Vec3 center, float range) {
  LUA_METHOD(GetDropRandomPos, center, range);
  // The count gives drops of the same moment different seeds: at 1.5 s, a count of 3 makes
  // 15,000,003.
  ++_createNum;
  Random::restart(_createNum +
                  static_cast<uint64_t>(double{ShootGameManager::Instance()->LevelTime()} * 1e7));
  auto ground = engine::Navigation::nearest(center + Random::insideUnitSphere() * range, 2);
  return ground ? *ground : center;
}

void ShootPowerManager::ReceiveDrop(const Ref<ShootPower>& power) {
  LUA_METHOD(ReceiveDrop, power);
  // The argument may refer to the list's own element, so this copy keeps the drop alive through
  // the erase.
  Ref<ShootPower> taken = power;
  std::erase(_powerList, taken);
  taken->Disable();
  dropPool_->Close(taken->modelPath, taken);
}

void ShootPowerManager::PickupAll() {
  LUA_METHOD(PickupAll);
  for (const auto& power : _powerList) {
    int id = power->shootItem->id;
    // These are the ids that MazeGetItem turns into experience. The drops are merely marked here
    // and leave the list when they arrive.
    if (id >= 7 && id <= 10) power->StartPickUp();
  }
}

}  // namespace client::Vorn::ShootingGame

template class client::SceneSingleton<client::Vorn::ShootingGame::ShootPowerManager>;
