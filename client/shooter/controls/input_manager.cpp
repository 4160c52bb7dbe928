/*
 * Turns the stick and the attack buttons into orders for the main player's character. DoStart()
 * ties the fire button to its handlers, and DoUpdate() reads the stick, turns its direction by the
 * camera and passes it to Move(). The handlers keep the hold flags that DoUpdate() reads, and
 * stick and buttons alike ask ShootAIManager for temporary manual control. The fire button also
 * serves an offered map event.
 */
#include "client/shooter/controls/input_manager.h"

#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/level/game_define.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "engine/frame/frame_rate.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

constexpr float least = 0.01f;  // a smaller part of the stick's way counts as none

}  // namespace

Ref<ChaState> InputManager::chaState() {
  LUA_GET(chaState);
  // Looked up again as long as there is none, so calls made before the player exists do no lasting
  // harm.
  if (!_chaState) _chaState = ShootGameManager::Instance()->MainPlayer();
  return _chaState;
}

void InputManager::DoStart() {
  LUA_METHOD(DoStart);
  Ref<ChaState> player = chaState();
  if (lightSaberAttackButton && player) {  // loads the light sabre for the first stroke
    auto info = CharacterManager::Instance()->GetWeaponConfigById(GameDefine::LIGHT_SABER);
    player->LoadWeaponPrefab(New<WeaponObj>(info, none));
  }
  if (!attackButtons) return;
  attackButtons->SetActiveState(true);
  UniversalButton::IntEvent::Item press{this, &InputManager::OnActivateAttack};
  UniversalButton::IntEvent::Item release{this, &InputManager::OnCancelAttack};
  attackButtons->onPointerDown.remove(press);  // the HUD may begin twice
  attackButtons->onPointerUp.remove(release);
  attackButtons->onPointerDown.add(press);
  attackButtons->onPointerUp.add(release);
}

void InputManager::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  // Asked for again in each frame, so a long hold without stick movement keeps requesting manual
  // control.
  if (IsAttackBtnHold || IsLightSaberAttackBtnHold)
    ShootAIManager::Instance()->ChangeTemporaryManual();
  if (!inputMove || !attackButtons) return;
  // The stick keeps its last directionXZ after the release, so the finger decides whether it
  // counts.
  if (inputMove->isFingerDown()) {
    cachedInput = inputMove->directionXZ;
  } else {
    bool eases = lerpStopping && moveSpeed > 0;
    // The share of the input lost in this frame; 1 stops the hero at once.
    float lost = eases ? engine::approach(moveSpeed * engine::tunedFrame, deltaTime) : 1;
    cachedInput = lerp(cachedInput, Vec3(), lost);
    // Easing alone would only creep towards zero. If each frame lost half, a full push would be
    // 0.0156 after six frames and 0.0078 after the seventh, which becomes 0 here.
    if (length(cachedInput) < least) cachedInput = {};
  }
  Ref<ChaState> player = chaState();
  if (player && (cachedInput.x != 0 || cachedInput.z != 0)) {
    float yaw = -ShootCameraManager::Instance()->GetCameraEulerY();
    // Normalized, so a slight push moves the hero as fast as a full one, also while the input
    // eases out.
    Vec3 way = Turned(normalized(cachedInput), yaw);
    ShootAIManager::Instance()->ChangeTemporaryManual();
    Move(player->IsConfusion() ? -way : way);
  }
  if (!attackImage) return;
  Ref<MapEventTrigger> offered = MapEventManager::Instance()->currActiveEventTrigger;
  std::string image = offered ? offered->model->triggerImagePath : "";
  attackImage->spriteName(image.empty() ? "STG_BT_fire" : image);
}

void InputManager::Move(Vec3 moveDir) {
  LUA_METHOD(Move, moveDir);
  Ref<ChaState> player = chaState();
  if (!player || !player->transform) return;
  float slower = 0;
  Ref<WeaponObj> weapon = player->GetCurrWeaponObj(false);
  if (weapon && (player->IsAttacking() || player->IsFirePose())) {
    Ref<WeaponInfo> info = weapon->WeaponInfo();
    // The hero's place is added because toLocal() takes a point; the result is the way as seen
    // from the hero.
    Vec3 local = player->transform->toLocal(PlaceOf(player) + moveDir);
    bool isForward = local.z > 0;
    // 0 is straight ahead or back and 1 is straight sideways. At 45 degrees ahead it is 0.5, which
    // mixes half of speedDownLeft with half of speedDownFront. The angle has no sign, so both
    // sides share speedDownLeft.
    float aside = angle(local, isForward ? Vec3::forward : -Vec3::forward) / 90;
    slower = aside * info->speedDownLeft +
             (1 - aside) * (isForward ? info->speedDownFront : info->speedDownAfter);
  }
  float speed = player->property()->GetMoveSpeed(slower);
  // A character that can't move isn't turned either.
  if (!player->controlState().canMove) return;
  player->OrderMoveBy(OnGround(moveDir) * speed);
  player->OrderRotateTo(Heading(moveDir));
}

void InputManager::OnActivateAttack(int i) {
  LUA_METHOD(OnActivateAttack, i);
  ShootAIManager::Instance()->ChangeTemporaryManual();
  auto events = MapEventManager::Instance();
  Ref<MapEventTrigger> offered = events->currActiveEventTrigger;
  // An offered map event takes the press instead of the weapon, so the hold flag isn't set.
  if (!offered) {
    IsAttackBtnHold = true;
    return;
  }
  events->RunActiveMapEvent();
  // Uses the trigger fetched before the event ran, since running it may change the current one.
  ShootAudioManager::Instance()->PlaySound(offered->model->clickAudioPath, none, true);
}
void InputManager::OnCancelAttack(int i) {
  LUA_METHOD(OnCancelAttack, i);
  IsAttackBtnHold = false;
  if (Ref<ChaState> player = chaState()) player->CancelAttack(false);
}

void InputManager::OnActivateLightSaberAttack(int i) {
  LUA_METHOD(OnActivateLightSaberAttack, i);
  IsLightSaberAttackBtnHold = true;
  ShootAIManager::Instance()->ChangeTemporaryManual();
  if (Ref<ChaState> player = chaState()) player->SwitchLightsaber(true, true, true);
  MapEventFuns::ClickShootMelee();
}
void InputManager::OnCancelLightSaberAttack(int i) {
  LUA_METHOD(OnCancelLightSaberAttack, i);
  IsLightSaberAttackBtnHold = false;
  ShootAIManager::Instance()->ChangeTemporaryManual();
  if (Ref<ChaState> player = chaState()) player->SwitchLightsaber(false, false, false);
}

}  // namespace client::Vorn::ShootingGame

// Creates the singleton's member code here, from the bodies included above.
template class client::SceneSingleton<client::Vorn::ShootingGame::InputManager>;
