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

LUA_FIELD(client::BigWorldLightCtrl, _isPlaying, isPlaying_);
LUA_FIELD(client::BigWorldLightCtrl, _lastTime, lastTime_);
LUA_FIELD(client::BigWorldLightCtrl, _lerpIdx, lerpIdx_);
LUA_FIELD(client::BigWorldLightCtrl, _passTotalClipLength, passTotalClipLength_);
LUA_FIELD(client::BigWorldLightCtrl, _playTpe, playType_);

LUA_FIELD(client::Cloud, _lastTime, lastTime_);
LUA_FIELD(client::Cloud, _tillingOffset, tillingOffset_);
LUA_FIELD(client::Cloud, _playState, playState_);
LUA_FIELD(client::Cloud, _delayTime, delayTime_);
LUA_FIELD(client::Cloud, _curTotalDelay, curTotalDelay_);
LUA_FIELD(client::Cloud, _mpb, block_);
LUA_FIELD(client::Cloud, _mr, renderer_);

LUA_FIELD(client::CloudManager, _cloudPool, cloudPool_);
LUA_FIELD(client::CloudManager, _cloudParams, cloudParams_);
LUA_FIELD(client::CloudManager, _isRun, isRun_);
LUA_FIELD(client::CloudManager, _cloudRoot, cloudRoot_);
LUA_FIELD(client::CloudManager, _maxCameraHeight, maxCameraHeight_);
LUA_FIELD(client::CloudManager, _bigWorldCamera, bigWorldCamera_);
LUA_FIELD(client::CloudManager, _lastCameraHeight, lastCameraHeight_);
LUA_FIELD(client::CloudManager, _isInit, isInit_);
LUA_FIELD(client::CloudManager, _curCloundCount, curCloundCount_);
LUA_FIELD(client::CloudManager, _activeCloud, activeClouds_);

LUA_FIELD(client::EnviromentTimeManager, _curTime, curTime_);
LUA_FIELD(client::EnviromentTimeManager, _nextTime, nextTime_);
LUA_FIELD(client::EnviromentTimeManager, _changeDelay, changeDelay_);
LUA_FIELD(client::EnviromentTimeManager, _lastDeltaTime, lastDeltaTime_);
LUA_FIELD(client::EnviromentTimeManager, _isChanging, isChanging_);
LUA_FIELD(client::EnviromentTimeManager, _isPause, isPause_);
LUA_FIELD(client::EnviromentTimeManager, _isDelaySetOnce, isDelaySetOnce_);
LUA_FIELD(client::EnviromentTimeManager, _inital, isInit_);
LUA_FIELD(client::EnviromentTimeManager, _timeFactorDic, factors_);

LUA_FIELD(client::MapArea, nameObj, label_);
LUA_FIELD(client::MapArea, _orignLayer, originLayer_);

LUA_FIELD(client::MapAreaManager, _areaPool, areaPool_);
LUA_FIELD(client::MapAreaManager, _areaDic, areaDic_);
LUA_FIELD(client::MapAreaManager, _nameDic, nameDic_);
LUA_FIELD(client::MapAreaManager, _posDic, posDic_);
LUA_FIELD(client::MapAreaManager, map, map_);
LUA_FIELD(client::MapAreaManager, _root, root_);
LUA_FIELD(client::MapAreaManager, show, show_);
LUA_FIELD(client::MapAreaManager, init, isInit_);

LUA_FIELD(client::RainManager, nearState, nearState_);
LUA_FIELD(client::RainManager, farState, farState_);
LUA_FIELD(client::RainManager, lastRainState, lastRainState_);
LUA_FIELD(client::RainManager, rainScreenEffect, rainScreenEffect_);
LUA_FIELD(client::RainManager, rainyTask, rainyTask_);
LUA_FIELD(client::RainManager, timeOFineToRainy, timeOFineToRainy_);
LUA_FIELD(client::RainManager, _getWeatherParams, getWeatherParams_);
LUA_FIELD(client::RainManager, pausePlayRainy, pausePlayRainy_);
LUA_FIELD(client::RainManager, bInit, isInit_);

LUA_FIELD(client::WeatherManager, _isInit, isShown_);
LUA_FIELD(client::WeatherManager, _isRun, isRun_);
LUA_FIELD(client::WeatherManager, curEum, curEum_);
