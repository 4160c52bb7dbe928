// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/world/environment/big_world_light_ctrl.h"
#include "client/world/environment/cloud.h"
#include "client/world/environment/cloud_manager.h"
#include "client/world/environment/enviroment_time_manager.h"
#include "client/world/environment/map_area.h"
#include "client/world/environment/map_area_manager.h"
#include "client/world/environment/rain_manager.h"
#include "client/world/environment/weather_manager.h"

LUA_FIELDS(client::BigWorldLightCtrl, isPlaying, lastTime, lerpIdx, passTotalClipLength);
// The rules find a field by its text, so _playTpe keeps this spelling although the member is
// playType_.
LUA_FIELD(client::BigWorldLightCtrl, _playTpe, playType_);

LUA_FIELDS(client::Cloud, lastTime, tillingOffset, playState, delayTime, curTotalDelay);
LUA_FIELD(client::Cloud, _mpb, block_);
LUA_FIELD(client::Cloud, _mr, renderer_);

LUA_FIELDS(client::CloudManager, cloudPool, cloudParams, isRun, cloudRoot, maxCameraHeight,
           bigWorldCamera, lastCameraHeight, isInit, curCloundCount);
LUA_FIELD(client::CloudManager, _activeCloud, activeClouds_);

LUA_FIELDS(client::EnviromentTimeManager, curTime, nextTime, changeDelay, lastDeltaTime, isChanging,
           isPause, isDelaySetOnce);
LUA_FIELD(client::EnviromentTimeManager, _inital, isInit_);
LUA_FIELD(client::EnviromentTimeManager, _timeFactorDic, factors_);

LUA_FIELD(client::MapArea, nameObj, label_);
LUA_FIELD(client::MapArea, _orignLayer, originLayer_);

LUA_FIELDS(client::MapAreaManager, areaPool, areaDic, nameDic, posDic, root);
LUA_BARE_FIELDS(client::MapAreaManager, map, show);
LUA_FIELD(client::MapAreaManager, init, isInit_);

// Listed without the underscore that ends the members in RainManager, as nearState for nearState_.
// Whoever renames a member there has to follow here.
LUA_BARE_FIELDS(client::RainManager, nearState, farState, lastRainState, rainScreenEffect,
                rainyTask, timeOFineToRainy, pausePlayRainy);
// Written as a pair because the two names differ by more than that last underscore; the same holds
// for bInit and isInit_.
LUA_FIELD(client::RainManager, _getWeatherParams, getWeatherParams_);
LUA_FIELD(client::RainManager, bInit, isInit_);

// What the rules read as _isInit is the flag that Show sets, not a record that Init has run. After
// Show(false) it is false again, though the manager still exists.
LUA_FIELD(client::WeatherManager, _isInit, isShown_);
LUA_FIELD(client::WeatherManager, _isRun, isRun_);
LUA_FIELD(client::WeatherManager, curEum, curEum_);
