/*
 * Runs the life of one drop: it is placed, shown after a short wait, drawn to the player and
 * handed over. SetData fills in item and place, then Enable loads the model or reuses the loaded
 * one. DoUpdate advances two clocks, lain_ for the rest and flown_ for the flight. On arrival the
 * drop goes back to ShootPowerManager, which may hand it out again with new data.
 */
#include "client/shooter/content/shoot_power.h"

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_roguelike_manager.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/level/game_define.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "engine/assets/template.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Vec3;

void ShootPower::SetData(const Ref<engine::Transform>& root, Vec3 origionPos, Vec3 dropPos,
                         const Ref<ShootItem>& item) {
  LUA_METHOD(SetData, root, origionPos, dropPos, item);
  root_ = root;
  originPos_ = origionPos;
  dropPos_ = dropPos;
  shootItem = item;
  modelPath = item->model;
  scale_ = item->scale > 0 ? item->scale : 1;  // the rules may leave the scale out
  showsAtOnce_ = false;
}

void ShootPower::Enable() {
  LUA_METHOD(Enable);
  Actor::Enable();
  if (transform_) {
    DoDropMove();
  } else {
    LoadModel();
  }
}
void ShootPower::Disable() {
  LUA_METHOD(Disable);
  Actor::Disable();
  // SetData doesn't clear this flag, so without this line a reused drop would fly off at once.
  isMoving_ = false;
  if (!transform_) return;
  transform_->object()->setActive(false);
  transform_->setRotation(Quat::identity);
}
void ShootPower::Destroy() {
  LUA_METHOD(Destroy);
  Actor::Destroy();
  isMoving_ = false;
  if (transform_) engine::destroy(transform_->object());
  model_.Release();
}

void ShootPower::LoadModel() {
  LUA_METHOD(LoadModel);
  model_.Load(modelPath, this, &ShootPower::OnModel);
}
bool ShootPower::OnModel(const Ref<engine::Template>& model) {
  LUA_METHOD(OnModel, model);
  if (!model || !root_) return false;
  auto object = copy(model, root_->object());
  transform_ = object->transform();
  object->setActive(false);
  // If the drop was disabled while its model loaded, the copy stays hidden until the next Enable.
  if (IsEnable()) DoDropMove();
  return true;
}

// Puts the drop where it lands. It shows there, and may be taken, a moment later.
void ShootPower::DoDropMove() {
  LUA_METHOD(DoDropMove);
  if (!transform_) return;
  transform_->setLocalPosition(dropPos_);
  transform_->setLocalScale(Vec3::one * scale_);
  lain_ = 0;
  if (showsAtOnce_) transform_->object()->setActive(true);
}
// While the model still loads, the flag is kept for the DoDropMove that OnModel calls. The wait
// before the pick-up starts anew, since lain_ goes back to 0.
void ShootPower::ShowAtOnce() {
  LUA_METHOD(ShowAtOnce);
  showsAtOnce_ = true;
  DoDropMove();
}

void ShootPower::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  if (!transform_) return;
  lain_ += deltaTime;
  if (lain_ >= 0.3f) transform_->object()->setActive(true);
  if (isMoving_) flown_ += deltaTime;
  DoFollowMove();
}

void ShootPower::DoFollowMove() {
  LUA_METHOD(DoFollowMove);
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  if (!transform_ || !player || !player->transform) return;
  Vec3 goal = PlaceOf(player);
  Vec3 place = transform_->position();
  // The range counts from 0.8 s on, half a second after the drop normally shows. PickupAll passes
  // over both conditions by calling StartPickUp itself.
  if (!isMoving_ && lain_ >= 0.8f && distance(place, goal) <= player->property()->AbsorbItemRange())
    StartPickUp();
  if (!isMoving_) return;

  goal.y = 1;
  constexpr float growth = 9;  // each second the drop gets faster by so much in a frame
  // The flight takes real seconds, so the drop flies on in bullet time.
  float seconds = engine::divide(ShootGameManager::Instance()->StepTime(), engine::Time::scale());
  // After 0.5 s of flight the step is 0.5 * 9 = 4.5 for each tuned frame. In the frame in which
  // the range check starts the flight, flown_ is 0, so the drop merely turns.
  float step = flown_ * growth * engine::tunedFrames(seconds);
  if (distance(place, goal) > step) {
    transform_->setRotation(engine::lookRotation(goal - place));
    transform_->setPosition(place + normalized(goal - place) * step);
    return;
  }
  transform_->setPosition(goal);
  PlaySound(GameDefine::SHOOT_POWER_AUDIO);
  // The item is handed out before ReceiveDrop puts the drop back into the pool, where it may get
  // another item.
  ShootRoguelikeManager::Instance()->MazeGetItem(shootItem);
  ShootPowerManager::Instance()->ReceiveDrop(Ref<ShootPower>(this));
}

void ShootPower::StartPickUp() {
  LUA_METHOD(StartPickUp);
  // A second call leaves flown_ alone, so a drop in flight keeps its speed.
  if (std::exchange(isMoving_, true)) return;
  flown_ = 0;
}

}  // namespace client::Vorn::ShootingGame
