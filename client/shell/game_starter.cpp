/*
 * Brings up logging, outside services, game states and modules in start, passes pause, resume and
 * quit on to the managers, the event listeners and the rules, and ends the modules on quit or
 * destruction. A routine begun in start looks at the screen once a frame until onDestroy stops it.
 * The rules hear of a pause before the preferences are saved, and of a quit before the modules
 * end, so what they store then isn't lost.
 */
#include "client/shell/game_starter.h"

#include "client/assets/patch/patch_manager.h"
#include "client/assets/res_manager.h"
#include "client/core/engine_object_extensions.h"
#include "client/core/event_manager.h"
#include "client/core/logger.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/text/pattern.h"
#include "client/core/threads/loom.h"
#include "client/presentation/sound/audio_listener_manager.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/render/quality/game_quality.h"
#include "client/shell/device/game_battery.h"
#include "client/shell/devtools/remote_debug.h"
#include "client/shell/fsm/fsm_cg_video.h"
#include "client/shell/fsm/fsm_check_res.h"
#include "client/shell/fsm/fsm_game.h"
#include "client/shell/fsm/fsm_invalid_device.h"
#include "client/shell/fsm/fsm_login.h"
#include "client/shell/fsm/fsm_manager.h"
#include "client/shell/fsm/fsm_start.h"
#include "client/shell/fsm/fsm_update_res.h"
#include "client/shell/game.h"
#include "client/shell/game_fps.h"
#include "client/shell/game_settings.h"
#include "client/shell/net/net_manager.h"
#include "client/shell/sdk/bugly_custom_ins.h"
#include "client/shell/sdk/push_manager.h"
#include "client/shell/sdk/sdk_manager.h"
#include "client/shell/sdk/tap_sdk_manager.h"
#include "client/shell/sdk/yim_sdk_manager.h"
#include "client/ui/widgets/text_setting_loader.h"
#include "client/ui/widgets/ubuiltin_material.h"
#include "client/world/scene/big_world_input_manager.h"
#include "engine/base/record.h"
#include "engine/base/turn.h"
#include "engine/device/device.h"
#include "engine/device/prefs.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Orientation;

namespace {

// Tells the rules before the game goes on to store or end anything: they may store something, too.
void TellRulesNow(int event, const Args& values) {
  engine::OwnTurn now;
  TellRules(event, values);
}

}  // namespace

GameStarter::GameStarter() { LUA_CONSTRUCTOR(GameStarter); }

void GameStarter::start() {
  LUA_METHOD(start);
  // The pointer is weak, so it doesn't keep the component alive by itself.
  Instance = Weak<GameStarter>(this);
  engine::keep(object());
  // The logger comes first so that the steps after it can log.
  Logger::InitLogger();
  // An outside service that can't start doesn't keep the others from starting, here and below.
  engine::guarded("Crash reports", [] { BuglyCustomIns::instance()->InitBugly(); });
  EngineObjectExtensions::InitUICustomSet();
  SDKManager::Instance()->Init();
  TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_SDK_INIT);
  engine::guarded("Notifications", [] { PushManager::Instance()->Start(); });
  InitFsmAndRun();
  Loom::Initialize();
  GameQuality::Instance()->Init();
  engine::start(*this, CheckDeviceOrientation(), "CheckDeviceOrientation");
  object()->add<GameFPS>();
}

void GameStarter::InitFsmAndRun() {
  LUA_METHOD(InitFsmAndRun);
  using namespace Vorn::Fsm;
  Ref<FsmManager> states = FsmManager::Instance();
  states->AddState(New<FsmStart>());
  states->AddState(New<FsmCGVideo>());
  states->AddState(New<FsmLogin>());
  states->AddState(New<FsmCheckRes>());
  states->AddState(New<FsmUpdateRes>());
  states->AddState(New<FsmGame>());
  states->AddState(New<FsmInvalidDevice>());
  // The states are all added before one of them is named as the default and before the manager is
  // registered as a module below.
  states->SetDefaultState(static_cast<int>(EFsmStateType::Start));

  Ref<Game> game = Game::Instance();
  game->RegisterModuleAndRun(ResManager::Instance());
  game->RegisterModuleAndRun(states);
  game->RegisterModuleAndRun(AudioManager::Instance());
  game->RegisterModuleAndRun(AudioListenerManager::Instance());
  ResManager::Instance()->SkipCDN = SkipCDN;
}

void GameStarter::onPause(bool paused) {
  LUA_METHOD(onPause, paused);
  PushManager::Instance()->OnApplicationPause(paused);
  BigWorldInputManager::Instance()->OnApplicationPause(paused);
  if (!paused) GameSettings::OnAppResume();
  EventManager::Instance()->PostMessage(paused ? EEventType::OnAppPaused : EEventType::OnAppResume,
                                        none);
  // The native listeners have heard of the pause by now. The rules follow, but still ahead of the
  // save below, which thus includes what they store.
  TellRulesNow(LuaEventKey::OnAppPause, {paused});
  NetManager::Instance()->PrintSocketState();
  if (paused) {
    using namespace Vorn::Fsm;
    const bool plays =
        FsmManager::Instance()->RunStateType() == static_cast<int>(EFsmStateType::Game);
    // Only a pause during play vouches for the installed version. One during the start, the login
    // or the resource update says nothing about whether it works.
    if (plays) Vorn::Res::Patch::PatchManager::Instance()->VersionWorks();
    engine::Prefs::save();  // phones end a game in the background without a word
    // Remote debugging listens only while the game is in front: it stops here and starts again on
    // resume.
    RemoteDebug::Instance()->Stop();
  } else {
    RemoteDebug::Instance()->StartListen();
  }
}

void GameStarter::onQuit() {
  LUA_METHOD(onQuit);
  // The reverse of onPause: here the rules hear first, then the native listeners. Both must come
  // before EndModules, which ends the rules as well.
  TellRulesNow(LuaEventKey::OnAppQuit, {});
  EventManager::Instance()->PostMessage(EEventType::OnAppQuit, none);
  EndModules();
}

void GameStarter::onDestroy() {
  LUA_METHOD(onDestroy);
  // The routine never returns by itself, so it's stopped by the name that start gave it.
  engine::stop(*this, "CheckDeviceOrientation");
  Vorn::UI::UBuiltinMaterial::UnLoadBuiltinMaterials();
  TextSettingLoader::Destroy();
  // onQuit calls this too, so EndModules has to bear a second call when the component is destroyed
  // after a quit.
  EndModules();
  YIMSDKManager::GetInstance()->LoginOut();
}

// Ends all modules. The rules are among them, so the power saving that they have begun
// is taken back first.
void GameStarter::EndModules() {
  LUA_METHOD(EndModules);
  // InstanceIfAlive keeps a battery manager from being made only to be ended.
  if (Ref<GameBattery> battery = GameBattery::InstanceIfAlive()) battery->ExitLowBatteryMode();
  Game::Instance()->Destroy();
}

// Keeps the screen in landscape. A screen that changes its size, as when it is
// unfolded, counts as turned: whoever has fitted something to it does so anew.
engine::Routine GameStarter::CheckDeviceOrientation() {
  LUA_ROUTINE(CheckDeviceOrientation);
  const engine::Device& device = engine::device();
  // The pair holds copies, so nowRoom keeps the former values while `device` shows the present
  // ones. A change of the size or of the safe area alone makes the pairs differ.
  auto room = [&device] { return std::pair(device.screen, device.safeArea); };
  // The first look is taken before the loop, so that a screen which starts in landscape doesn't
  // count as turned.
  nowOrientation = static_cast<int>(device.orientation);
  auto nowRoom = room();
  while (true) {
    Orientation seen = device.orientation;
    if (seen != Orientation::LandscapeLeft && seen != Orientation::LandscapeRight) {
      // nowOrientation stays as it was, so the event waits until landscape is seen. A start in
      // portrait is set to LandscapeLeft here, and the next look finds that it differs from the
      // noted portrait and posts the change. A screen that was LandscapeLeft before, with the same
      // room, posts nothing.
      engine::device().orientation = Orientation::LandscapeLeft;
      GameSettings::SetRotation();
    } else if (static_cast<int>(seen) != nowOrientation || room() != nowRoom) {
      nowOrientation = static_cast<int>(seen);
      nowRoom = room();
      EventManager::Instance()->PostMessage(EEventType::OnOrientationChange, none);
    }
    co_await engine::nextFrame();
  }
}

bool GameStarter::IsMatch(const std::string& inputStr, const std::string& patternStr,
                          bool ifIgnoreCase, bool ifValidateWhiteSpace) {
  LUA_STATIC(GameStarter, IsMatch, inputStr, patternStr, ifIgnoreCase, ifValidateWhiteSpace);
  static const Pattern blank("\\s*");
  // The blank pattern also matches an empty text. So "" and "  " fail whatever the pattern is,
  // even ".*", unless the caller lets white space count.
  if (!ifValidateWhiteSpace && blank.MatchesWhole(inputStr)) return false;
  return Pattern(patternStr, ifIgnoreCase ? Pattern::AnyCase : Pattern::Exact).Matches(inputStr);
}

bool GameStarter::IsChineseCharacter(const std::string& input) {
  LUA_STATIC(GameStarter, IsChineseCharacter, input);
  // The anchors demand that every character lies between U+4E00 and U+9FA5: one Latin letter among
  // them gives false, and so does an empty text, which IsMatch turns away. Ideographs outside this
  // range, such as U+3400, don't count either.
  return IsMatch(input, "^[\u4e00-\u9fa5]+$");
}

REGISTER_TYPE(GameStarter);

}  // namespace client
