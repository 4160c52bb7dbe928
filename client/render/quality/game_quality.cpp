/*
 * Picks the quality level at the start, stores the player's choices and leaves the meaning of each
 * level to a Lua function. The start only sets curQLevel_ and starts the asset system; SwitchLevel
 * later runs the level's function and posts the event. Switching to a level other than curQLevel_
 * clears the stored choices. To keep a new choice, a caller therefore passes it to
 * SetCustomSettings first, which also updates curQLevel_, and then calls SwitchLevel.
 */
#include "client/render/quality/game_quality.h"

#include "client/assets/decrypt_services.h"
#include "client/core/event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/pools/pool_base.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/device/device_verify.h"
#include "client/shell/device/game_battery.h"
#include "client/shell/game_starter.h"
#include "engine/assets/assets.h"
#include "engine/device/device.h"

namespace client {
namespace {

// What the player chose. A stored name that this version doesn't know counts as no choice, since
// the start must not fail on it.
template <class E>
E Chosen(const char* key) {
  return engine::enumValue<E>(UPlayerPrefs::GetString(key)).value_or(E::None);
}

// The level that suits the device, or Normal: the start waits for the asset system, which needs a
// level in any case.
QualityLevel LevelOfDevice() {
  auto level = static_cast<QualityLevel>(DeviceVerify::CheckDeviceQuality("", false));
  return level == QualityLevel::None ? QualityLevel::Normal : level;
}

}  // namespace

LUA_EXPOSE(GameQuality::SwitchEnum);

void GameQuality::Init() {
  LUA_METHOD(Init);
  DefaultParam();
}

void GameQuality::DefaultParam() {
  LUA_METHOD(DefaultParam);
  // This replaces the whole structure, so settings that aren't named here go back to their
  // defaults.
  engine::device().quality = {.reflectionProbes = false,
                              .billboardsFaceCamera = false,
                              .uploadBuffer = 32,
                              .uploadBufferStays = true,
                              .uploadTime = 4};
  PoolBase::capacity_factor = DeviceVerify::MemCheck();

  curQLevel_ = GetCustomSettings(GameCustomEnum::GameQuality).As<QualityLevel>();
  // The player's choice wins. The device's level isn't stored, so it is worked out anew at each
  // start without a choice.
  if (curQLevel_ == QualityLevel::None) curQLevel_ = LevelOfDevice();
  SetAssetQuality(GameStarter::Instance->resMode, ResDefine::Default_HD);
}

void GameQuality::SetAssetQuality(Vorn::Res::EAssetLoadMode resMode,
                                  ResDefine::ResQuality resQuality) {
  LUA_METHOD(SetAssetQuality, resMode, resQuality);
  Vorn::Res::AssetSystem::Initialize(ResDefine::DefaultAssetWorkSpace, resMode, resQuality,
                                     New<AssetsDecrypter>());
}

int GameQuality::GetDefaultQuality() const {
  LUA_METHOD(GetDefaultQuality);
  return DeviceVerify::GetDefaultQualityLevel();
}

void GameQuality::SetDefaultQuality() {
  LUA_METHOD(SetDefaultQuality);
  ClearAllLocalQualitySettings();
  // SwitchLevel will see no change of level after this, which is why the choices are cleared
  // explicitly above.
  curQLevel_ = LevelOfDevice();
  SwitchLevel(curQLevel_);
}

void GameQuality::SwitchDefaultQuality() {
  LUA_METHOD(SwitchDefaultQuality);
  SwitchLevel(curQLevel_);
}

void GameQuality::SwitchLevel(QualityLevel level) {
  LUA_METHOD(SwitchLevel, level);
  // The comparison needs the old level, which the functions below overwrite.
  if (level != curQLevel_) ClearAllLocalQualitySettings();
  // Low battery mode ends before the level is applied, so that the level's own settings come last.
  GameBattery::Instance()->ExitLowBatteryMode();
  switch (level) {
    case QualityLevel::Low: SetLowLevel(); break;
    case QualityLevel::Normal: SetNormalLevel(); break;
    case QualityLevel::High: SetHighLevel(); break;
    case QualityLevel::Ultimate: SetUltimateLevel(); break;
    // None, Max and unknown numbers run no level function and leave curQLevel_ as it is, but the
    // event is still posted.
    default: break;
  }
  EventManager::Instance()->PostMessage(EEventType::GameQualityChangeEvent, none);
}

void GameQuality::SwitchLevelInt(int level) {
  LUA_METHOD(SwitchLevelInt, level);
  SwitchLevel(static_cast<QualityLevel>(level));
}

void GameQuality::SetLowLevel() {
  LUA_METHOD(SetLowLevel);
  SetLevel(QualityLevel::Low, "QualityConfig.SetLowLevel");
}

void GameQuality::SetNormalLevel() {
  LUA_METHOD(SetNormalLevel);
  SetLevel(QualityLevel::Normal, "QualityConfig.SetNormalLevel");
}

void GameQuality::SetHighLevel() {
  LUA_METHOD(SetHighLevel);
  SetLevel(QualityLevel::High, "QualityConfig.SetHighLevel");
}

void GameQuality::SetUltimateLevel() {
  LUA_METHOD(SetUltimateLevel);
  SetLevel(QualityLevel::Ultimate, "QualityConfig.SetUltimateLevel");
}

void GameQuality::SetLevel(QualityLevel level, const std::string& luaFunction) {
  LUA_METHOD(SetLevel, level, luaFunction);
  // Stored before the call, so that the Lua function already finds the new level in CurQualityLv.
  // Clearing choices and posting the event are left to SwitchLevel.
  curQLevel_ = level;
  LuaManager::Instance()->CallLuaFunc(luaFunction, {});
}

QualityLevel GameQuality::CurQualityLv() const { LUA_GET(CurQualityLv, curQLevel_); }

Value GameQuality::GetCustomSettings(GameCustomEnum kind) {
  LUA_METHOD(GetCustomSettings, kind);
  switch (kind) {
    case GameCustomEnum::GameQuality: return Chosen<QualityLevel>(CUSTOM_GAME_QUALITY);
    case GameCustomEnum::Bloom: return Chosen<SwitchEnum>(CUSTOM_BLOOM);
    default: return none;
  }
}

void GameQuality::SetCustomSettings(GameCustomEnum kind, const Value& value) {
  LUA_METHOD(SetCustomSettings, kind, value);
  if (kind == GameCustomEnum::Bloom) {
    auto choice = value.As<SwitchEnum>();
    UPlayerPrefs::SetEnum(CUSTOM_BLOOM, choice);
    // The glow changes at once, unlike a level. Only On enables it: None, which stands for no
    // choice, disables it just as Off does.
    SetBloomEnable(choice == SwitchEnum::On);
  } else if (kind == GameCustomEnum::GameQuality) {
    auto level = value.As<QualityLevel>();
    // Clearing has to come before storing, or it would wipe the new choice as well. A change of
    // level also forgets the choice for the glow.
    if (level != curQLevel_) ClearAllLocalQualitySettings();
    curQLevel_ = level;
    UPlayerPrefs::SetEnum(CUSTOM_GAME_QUALITY, level);
  }
}

void GameQuality::SetCustomSettingsInt(GameCustomEnum kind, int value) {
  LUA_METHOD(SetCustomSettingsInt, kind, value);
  SetCustomSettings(kind, value);
}

bool GameQuality::IsBloomCustom() const {
  LUA_GET(IsBloomCustom);
  // Off is a choice, too, so this doesn't tell whether the glow is on.
  return Chosen<SwitchEnum>(CUSTOM_BLOOM) != SwitchEnum::None;
}

void GameQuality::ClearAllLocalQualitySettings() {
  LUA_METHOD(ClearAllLocalQualitySettings);
  // None is written instead of removing the entry; Chosen reads it back as no choice.
  UPlayerPrefs::SetEnum(CUSTOM_GAME_QUALITY, QualityLevel::None);
  UPlayerPrefs::SetEnum(CUSTOM_BLOOM, SwitchEnum::None);
}

void GameQuality::CheckMonoGCCollect() {
  LUA_METHOD(CheckMonoGCCollect);
  // The rules are asked again on each call until they give a limit, which is then kept.
  if (maxMonoUsedSize_ == 0) {
    maxMonoUsedSize_ =
        LuaManager::Instance()->CallLuaIntFunc("GlobalConfig.GetMaxMonoUsedSize", {});
  }
  // Without a limit nothing is unloaded; compared with 0, any heap would be too large.
  if (maxMonoUsedSize_ == 0) return;
  // The shift turns MB into bytes: 512 becomes 536870912. It is done in 64 bits, since 2048 MB
  // would already overflow an int.
  if (engine::heapAbove(int64_t{maxMonoUsedSize_} << 20)) engine::unloadUnused();
}

}  // namespace client

template class client::ManagerBase<client::GameQuality>;
