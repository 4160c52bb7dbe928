// Private fields of services and devices that the rules know by name.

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

using namespace client;
using namespace client::Vorn::Fsm;

// The second name is the one that the rules use, the third is the member in C++. When a member is
// renamed, change the third and leave the second, or the rules lose the field.
LUA_FIELD(FsmCheckRes, _serverVer, serverVer_);
LUA_FIELD(FsmCheckRes, nextToDownloadGameversion, nextToDownloadGameversion_);
LUA_FIELD(FsmLogin, bInit, init_);
LUA_FIELDS(FsmManager, states, runState);
LUA_BARE_FIELDS(FsmUpdateRes, remoteCdnUrl, remoteResVersion, nextToDownloadPatchManifest,
                nextGetDownloadFile, nextToDownloadFile);
// Spelled out singly because the two names differ by more than an underscore at the end.
LUA_FIELD(FsmUpdateRes, bUpdateRes, updateRes_);

// Here the listed name stands for the member with an underscore after it: slider is slider_.
// Renaming such a member in the header therefore changes what the rules have to ask for. The
// widgets among them are weak references and can be empty.
LUA_FIELDS(UpdateResLoading, slider, tips, progress, btn, lastTime, lastSize, lastSpeed,
           thirdSpeed);

LUA_FIELDS(GameBattery, isStart, curLowBatteryReason, enterIdleLowBatteryModeHandler,
           exitLowBatteryModeHandler, enterUseLowBatteryModeHandler);
LUA_FIELD(GameBattery, _IdleTimeDeadLine, idleTimeDeadLine_);

LUA_FIELDS(GameFPS, lastInterval, frames, fps, isAnalysis, fpsState, analysisDelay,
           curDeviceOverloadFps, lastTotalFps, lastAnalysisTime, lowFpsTimes);

LUA_FIELDS(GameTimeManager, getServerTimeHandler, getFormatUtcServerTimeHandler,
           getNetWorkDelayHandler);
LUA_FIELD(NetManager, _MainServer, mainServer_);
LUA_FIELD(NetManager, _networkReachability, networkReachability_);
LUA_FIELDS(NetModel, state, mainChanel);

LUA_FIELDS(BVSDK, isLogin, fcmToken);
LUA_FIELD(PushManager, _pusher, pusher_);
LUA_FIELD(SDKBase, _playerUid, playerUid_);
LUA_FIELDS(SDKManager, isInited, canVibrate, goListener);
// The rules keep the m_ names, so these two need the form with both names.
LUA_FIELD(YIMSDKManager, m_Init, init_);
LUA_FIELD(YIMSDKManager, m_Uid, uid_);
// loggedIn is the flag that OnLogin and OnLogout set.
LUA_FIELDS(YIMSDKManager, serverGroup, loggedIn);
