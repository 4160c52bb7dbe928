// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/shell/device/game_battery.h"
#include "client/shell/fsm/fsm_check_res.h"
#include "client/shell/fsm/fsm_login.h"
#include "client/shell/fsm/fsm_manager.h"
#include "client/shell/fsm/fsm_update_res.h"
#include "client/shell/game_fps.h"
#include "client/shell/net/game_time_manager.h"
#include "client/shell/net/net_channel.h"
#include "client/shell/net/net_manager.h"
#include "client/shell/net/net_model.h"
#include "client/shell/net/net_socket.h"
#include "client/shell/sdk/bvsdk.h"
#include "client/shell/sdk/push_manager.h"
#include "client/shell/sdk/sdk_manager.h"
#include "client/shell/sdk/yim_sdk_manager.h"
#include "client/shell/update_res_loading.h"
#include "client/ui/widgets/ubutton.h"
#include "client/ui/widgets/uslider.h"
#include "engine/ui/text.h"

LUA_FIELD(client::Vorn::Fsm::FsmCheckRes, _serverVer, serverVer_);
LUA_FIELD(client::Vorn::Fsm::FsmCheckRes, nextToDownloadGameversion, nextToDownloadGameversion_);
LUA_FIELD(client::Vorn::Fsm::FsmLogin, bInit, init_);
LUA_FIELD(client::Vorn::Fsm::FsmManager, _states, states_);
LUA_FIELD(client::Vorn::Fsm::FsmManager, _runState, runState_);
LUA_FIELD(client::Vorn::Fsm::FsmUpdateRes, remoteCdnUrl, remoteCdnUrl_);
LUA_FIELD(client::Vorn::Fsm::FsmUpdateRes, remoteResVersion, remoteResVersion_);
LUA_FIELD(client::Vorn::Fsm::FsmUpdateRes, bUpdateRes, updateRes_);
LUA_FIELD(client::Vorn::Fsm::FsmUpdateRes, nextToDownloadPatchManifest,
          nextToDownloadPatchManifest_);
LUA_FIELD(client::Vorn::Fsm::FsmUpdateRes, nextGetDownloadFile, nextGetDownloadFile_);
LUA_FIELD(client::Vorn::Fsm::FsmUpdateRes, nextToDownloadFile, nextToDownloadFile_);

LUA_FIELD(client::UpdateResLoading, _slider, slider_);
LUA_FIELD(client::UpdateResLoading, _tips, tips_);
LUA_FIELD(client::UpdateResLoading, _progress, progress_);
LUA_FIELD(client::UpdateResLoading, _btn, btn_);
LUA_FIELD(client::UpdateResLoading, _lastTime, lastTime_);
LUA_FIELD(client::UpdateResLoading, _lastSize, lastSize_);
LUA_FIELD(client::UpdateResLoading, _lastSpeed, lastSpeed_);
LUA_FIELD(client::UpdateResLoading, _thirdSpeed, thirdSpeed_);

LUA_FIELD(client::GameBattery, _isStart, isStart_);
LUA_FIELD(client::GameBattery, _IdleTimeDeadLine, idleTimeDeadLine_);
LUA_FIELD(client::GameBattery, _curLowBatteryReason, curLowBatteryReason_);
LUA_FIELD(client::GameBattery, _enterIdleLowBatteryModeHandler, enterIdleLowBatteryModeHandler_);
LUA_FIELD(client::GameBattery, _exitLowBatteryModeHandler, exitLowBatteryModeHandler_);
LUA_FIELD(client::GameBattery, _enterUseLowBatteryModeHandler, enterUseLowBatteryModeHandler_);

LUA_FIELD(client::GameFPS, _lastInterval, lastInterval_);
LUA_FIELD(client::GameFPS, _frames, frames_);
LUA_FIELD(client::GameFPS, _fps, fps_);
LUA_FIELD(client::GameFPS, _isAnalysis, isAnalysis_);
LUA_FIELD(client::GameFPS, _fpsState, fpsState_);
LUA_FIELD(client::GameFPS, _analysisDelay, analysisDelay_);
LUA_FIELD(client::GameFPS, _curDeviceOverloadFps, curDeviceOverloadFps_);
LUA_FIELD(client::GameFPS, _lastTotalFps, lastTotalFps_);
LUA_FIELD(client::GameFPS, _lastAnalysisTime, lastAnalysisTime_);
LUA_FIELD(client::GameFPS, _lowFpsTimes, lowFpsTimes_);

LUA_FIELD(client::GameTimeManager, _getServerTimeHandler, getServerTimeHandler_);
LUA_FIELD(client::GameTimeManager, _getFormatUtcServerTimeHandler, getFormatUtcServerTimeHandler_);
LUA_FIELD(client::GameTimeManager, _getNetWorkDelayHandler, getNetWorkDelayHandler_);
LUA_FIELD(client::NetManager, _MainServer, mainServer_);
LUA_FIELD(client::NetManager, _networkReachability, networkReachability_);
LUA_FIELD(client::NetModel, _state, state_);
LUA_FIELD(client::NetModel, _mainChanel, mainChanel_);

LUA_FIELD(client::BVSDK, _isLogin, isLogin_);
LUA_FIELD(client::BVSDK, _fcmToken, fcmToken_);
LUA_FIELD(client::PushManager, _pusher, pusher_);
LUA_FIELD(client::SDKBase, _playerUid, playerUid_);
LUA_FIELD(client::SDKManager, _isInited, isInited_);
LUA_FIELD(client::SDKManager, _canVibrate, canVibrate_);
LUA_FIELD(client::SDKManager, _goListener, goListener_);
LUA_FIELD(client::YIMSDKManager, m_Init, init_);
LUA_FIELD(client::YIMSDKManager, m_Uid, uid_);
LUA_FIELD(client::YIMSDKManager, _serverGroup, serverGroup_);
LUA_FIELD(client::YIMSDKManager, _loggedIn, loggedIn_);
