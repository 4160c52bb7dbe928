/*
 * Links callers to the running application: it passes switches on to the camera, shadow and frame
 * rate code, answers questions about assets and brightness, measures text in UTF-16 units, and
 * leads back to the first scene. That return has two paths. `BackGameToLogin` starts a task that
 * waits for the loaders and then calls `DestroyAll`, while `FixGameToLogin` tears down at once.
 * Both share `DestroyRunningGame` and finish by changing to the scene "Start".
 */
#include "client/assets/asset_system.h"
#include "client/assets/game_scene_manager.h"
#include "client/assets/patch/patch_manager.h"
#include "client/assets/res_manager.h"
#include "client/core/event_manager.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/text/pattern.h"
#include "client/core/text/ustring.h"
#include "client/core/text/utf16.h"
#include "client/core/threads/loom.h"
#include "client/core/threads/task_manager.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_messages.h"
#include "client/shell/game_settings.h"
#include "client/shell/game_starter.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"

namespace client {

using Vorn::Res::AssetSystem;
using Vorn::Res::EAssetLoadMode;
using Vorn::Res::Patch::PatchManager;

namespace {

engine::Routine EndWhenLoadersRest() {
  while (!AssetSystem::IsAllLoaderDone()) co_await TaskManager::EndFrame;
  // Stays the last step, because it destroys the object of the `TaskManager`, through which
  // `BackGameToLogin` runs this routine.
  GameUtility::DestroyAll();
}

// Destroys the objects that keep the game running. The game's start-up component comes back with
// the first scene.
void DestroyRunningGame(bool worldToo) {
  // The task manager, the loom and the starter may each be missing, for instance when the teardown
  // comes early, so each is tested before its object is destroyed.
  if (auto tasks = TaskManager::singleton()) engine::destroy(tasks->object());
  if (auto loom = engine::findComponent<Loom>()) engine::destroy(loom->object());
  // Only `DestroyAll` asks for this; `FixGameToLogin` leaves the world manager undisposed.
  if (worldToo) BigWorldManager::Instance()->Dispose();
  if (auto starter = GameStarter::Instance.lock()) engine::destroy(starter->object());
  ResManager::Instance()->Destroy();
}

}  // namespace

void GameUtility::ControlAddtiveSceneCamera(bool visible) {
  LUA_STATIC(GameUtility, ControlAddtiveSceneCamera, visible);
  auto message = New<AdditiveSceneCameraVisible>();
  message->visible = visible;
  EventManager::Instance()->PostMessage(EEventType::ControlAdditiveSceneCam, message);
}

void GameUtility::SetShadowProxyEnable(bool enable) {
  LUA_STATIC(GameUtility, SetShadowProxyEnable, enable);
  ShadowMananger::Instance()->EnableShadowLowFrequency(enable);
}

void GameUtility::UpdateProxyShadow() {
  LUA_STATIC(GameUtility, UpdateProxyShadow);
  ShadowMananger::Instance()->ForceUpdateShadowProxy(true);
}

void GameUtility::UseHighFrameRate(bool enable, bool isForce) {
  LUA_STATIC(GameUtility, UseHighFrameRate, enable, isForce);
  GameSettings::UseHighFrameRate(enable, isForce);
}

bool GameUtility::CheckAssetExist(const std::string& assetName, const std::string& postfix) {
  LUA_STATIC(GameUtility, CheckAssetExist, assetName, postfix);
  std::string path = GameDefine::PREFAB_PATH + assetName;
  // Bundles are looked up by lower-case path without the postfix; in other modes the case stays
  // and the postfix is added. "Ui/Box" with ".prefab" is sought as "ui/box" or "Ui/Box.prefab",
  // each after the prefab path.
  return AssetSystem::CheckAssetExist(IsLoadAbModel() ? UString::ToLowerFast(path)
                                                      : path + postfix);
}

bool GameUtility::CheckAssetPathExist(const std::string& assetPath) {
  LUA_STATIC(GameUtility, CheckAssetPathExist, assetPath);
  // Outside bundle mode the answer is true without a look, so it doesn't prove that the asset
  // exists.
  return !IsLoadAbModel() || AssetSystem::CheckAssetExist(UString::ToLowerFast(assetPath));
}

int GameUtility::GetGameResQuality() {
  LUA_STATIC(GameUtility, GetGameResQuality);
  return AssetSystem::ResQuality;
}

bool GameUtility::IsLoadAbModel() {
  LUA_STATIC(GameUtility, IsLoadAbModel);
  return AssetSystem::LoadMode == EAssetLoadMode::BundleMode;
}

void GameUtility::ClearCacheAb() {
  LUA_STATIC(GameUtility, ClearCacheAb);
  PatchManager::Instance()->ClearCache();
}

int GameUtility::GetStringLength(const std::string& value) {
  LUA_STATIC(GameUtility, GetStringLength, value);
  // A character beyond the 16-bit range takes two units, so a letter followed by an emoji of one
  // code point has length 3.
  return static_cast<int>(ToUtf16(value).size());
}

std::string GameUtility::GetSubString(const std::string& content, int startIndex, int length) {
  LUA_STATIC(GameUtility, GetSubString, content, startIndex, length);
  std::u16string units = ToUtf16(content);
  // Added in 64 bits, since a large start plus a length could overflow an int and slip past the
  // check.
  int64_t end = int64_t{startIndex} + length;
  // An empty part at the very end is allowed: of 5 units, start 5 with length 0 gives "", while
  // start 3 with length 3 throws.
  if (startIndex < 0 || length < 0 || end > static_cast<int64_t>(units.size())) {
    throw std::out_of_range("The text has no such part");
  }
  return FromUtf16(units.substr(startIndex, length));
}

bool GameUtility::IsLetterOrDigit(const std::string& str) {
  LUA_STATIC(GameUtility, IsLetterOrDigit, str);
  // Built once, at the first call. It accepts letters and decimal digits of any script; an empty
  // text, a space or an underscore gives false.
  static const Pattern lettersOrDigits("[\\p{L}\\p{Nd}]+");
  return lettersOrDigits.MatchesWhole(str);
}

void GameUtility::BackGameToLogin() {
  LUA_STATIC(GameUtility, BackGameToLogin);
  // Returns without waiting for the loaders; the teardown comes later, from the task.
  TaskManager::CreateTask(WaitAllAssetDone(), none);
}

engine::Routine GameUtility::WaitAllAssetDone() {
  LUA_STATIC(GameUtility, WaitAllAssetDone);
  return EndWhenLoadersRest();
}

void GameUtility::DestroyAll() {
  LUA_STATIC(GameUtility, DestroyAll);
  // Doesn't look at the loaders itself. A caller that needs them at rest goes through
  // `WaitAllAssetDone`.
  DestroyRunningGame(true);
  GameSceneManager::Instance()->ChangeMainScene("Start", true, none);
}

void GameUtility::FixGameToLogin() {
  LUA_STATIC(GameUtility, FixGameToLogin);
  DestroyRunningGame(false);
  AssetSystem::SetClearAbAndDirty();
  GameSceneManager::Instance()->ChangeMainScene("Start", true, none);
}

void GameUtility::ChangeSceneManager(int sceneType) {
  LUA_STATIC(GameUtility, ChangeSceneManager, sceneType);
}

float GameUtility::GetScreenBrightness() {
  LUA_STATIC(GameUtility, GetScreenBrightness);
  const engine::Device& device = engine::device();
  // A value of -1 means that the application has set no brightness of its own, so the system's is
  // scaled down instead: 128 becomes 0.5.
  return device.brightness == -1 ? device.systemBrightness / 256.0f : device.brightness;
}

void GameUtility::SetScreenBrightness(float brightness) {
  LUA_STATIC(GameUtility, SetScreenBrightness, brightness);
  // From here on `GetScreenBrightness` returns this value, until -1 hands the choice back to the
  // system.
  engine::device().brightness = brightness;
}

}  // namespace client
