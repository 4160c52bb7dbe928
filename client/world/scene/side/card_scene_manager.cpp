/*
 * Sets up the camera and input of a card battle on entering and takes them down on leaving.
 */
#include "client/world/scene/side/card_scene_manager.h"

#include "client/core/actions/action_sequence_manager.h"
#include "client/scene/camera_manager.h"
#include "client/world/scene/side/card_input_manager.h"

namespace client {

void CardSceneManager::OnEnter() {
  LUA_METHOD(OnEnter);
  CameraManager::Instance()->LoadCamera(CamEnum::Card);
  RegisterModuleInsert(CardInputManager::Instance(), CameraManager::Instance());
  RegisterModule(ActionSequenceManager::Instance());
}

void CardSceneManager::OnExit() {
  LUA_METHOD(OnExit);
  CameraManager::Instance()->DeleteCamera(CamEnum::Card);
  // Drops all modules at once, so one added in OnEnter needs no line of its own here.
  UnRegisterAllModule();
}

}  // namespace client
