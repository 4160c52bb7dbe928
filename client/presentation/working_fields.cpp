// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "client/presentation/baked/instance_draw_manager.h"
#include "client/presentation/baked/instance_shadow_manager.h"
#include "client/presentation/baked/sprite_baker_anim_controller.h"
#include "client/presentation/effects/batch_ps_data.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/effects/particle_batch_manager.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/presentation/sound/asset_audio.h"
#include "client/presentation/sound/asset_mixer.h"
#include "client/presentation/sound/audio_listener_manager.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/presentation/sound/audio_source_actor.h"
#include "client/presentation/sound/audio_source_wrapper.h"
#include "client/presentation/sound/effect_audio_actor.h"
#include "client/presentation/sound/effect_audio_manager.h"
#include "client/presentation/sound/particle_audio_source.h"
#include "client/presentation/springs/dynamic_bone_job_manager.h"

LUA_FIELD(client::AssetAudio, refCount, refCount_);
LUA_FIELD(client::AssetAudio, _clip, clip_);
LUA_FIELD(client::AssetAudio, _assetPath, assetPath_);
LUA_FIELD(client::AssetAudio, _userCallback, userCallback_);

LUA_FIELD(client::AssetMixer, _mixer, mixer_);

LUA_FIELD(client::AudioListenerManager, _root, root_);
LUA_FIELD(client::AudioListenerManager, _curCam, camera_);

LUA_FIELD(client::AudioManager, _root, root_);
LUA_FIELD(client::AudioManager, _clipAssets, clipAssets_);
LUA_FIELD(client::AudioManager, _audioSourceWrappers, audioSourceWrappers_);
LUA_FIELD(client::AudioManager, _auidoMixers, auidoMixers_);

LUA_FIELD(client::AudioManager::AudioSourceWrapper, Source, source_);
LUA_FIELD(client::AudioManager::AudioSourceWrapper, changeTask, changeTask_);
LUA_FIELD(client::AudioManager::AudioSourceWrapper, _volume, volume_);
LUA_FIELD(client::AudioManager::AudioSourceWrapper, playFinishCb, playFinishCb_);
LUA_FIELD(client::AudioManager::AudioSourceWrapper, isListenerAuidoState, isListenerAuidoState_);
LUA_FIELD(client::AudioManager::AudioSourceWrapper, playOneShotPath, playOneShotPath_);

LUA_FIELD(client::AudioSourceActor, _audioSrcDic, audioSrcDic_);
LUA_FIELD(client::AudioSourceActor, _srcAudioSource, srcAudioSource_);
LUA_FIELD(client::AudioSourceActor, _parent, parent_);
LUA_FIELD(client::AudioSourceActor, _name, name_);
LUA_FIELD(client::AudioSourceActor, _localPosition, localPosition_);

LUA_FIELD(client::BakeRoleController, RoleID, roleID_);
LUA_FIELD(client::BakeRoleController, spriteBakerAnimController, player_);
LUA_FIELD(client::BakeRoleController, currPlayType, currPlayType_);
LUA_FIELD(client::BakeRoleController, currChildPlayType, currChildPlayType_);
LUA_FIELD(client::BakeRoleController, currTime, currTime_);
LUA_FIELD(client::BakeRoleController, timeChangeAnim, timeChangeAnim_);
LUA_FIELD(client::BakeRoleController, effectHub, effectHub_);
LUA_FIELD(client::BakeRoleController, isPosValid, isPosValid_);
LUA_FIELD(client::BakeRoleController, enmyPos, enmyPos_);
LUA_FIELD(client::BakeRoleController, target, target_);
LUA_FIELD(client::BakeRoleController, offect, offect_);
LUA_FIELD(client::BakeRoleController, enmyUid, enmyUid_);
LUA_FIELD(client::BakeRoleController, enmyIsArm, enmyIsArm_);
LUA_FIELD(client::BakeRoleController, armScale, armScale_);
LUA_FIELD(client::BakeRoleController, _currAnimSpeed, currAnimSpeed_);
LUA_FIELD(client::BakeRoleController, isUpandDownPart, isUpandDownPart_);
LUA_FIELD(client::BakeRoleController, diedTweener, diedTweener_);
LUA_FIELD(client::BakeRoleController, transparentTweener, transparentTweener_);
LUA_FIELD(client::BakeRoleController, isRandomAnim, isRandomAnim_);
LUA_FIELD(client::BakeRoleController, unloadAction, unloadAction_);
LUA_FIELD(client::BakeRoleController, transparentCallback, transparentCallback_);
LUA_FIELD(client::BakeRoleController, modelUID, modelUID_);
LUA_FIELD(client::BakeRoleController, isMyself, isMyself_);

LUA_FIELD(client::BatchPSData, _particles, particles_);
LUA_FIELD(client::BatchPSData, _maxPsCount, maxPsCount_);
LUA_FIELD(client::BatchPSData, _psrMode, psrMode_);
LUA_FIELD(client::BatchPSData, _isValidate, isValidate_);
LUA_FIELD(client::BatchPSData, _isBatchPsPlaying, isBatchPsPlaying_);

LUA_FIELD(client::DynamicBoneJobManager, _dynamicBoneList, dynamicBoneList_);
LUA_FIELD(client::DynamicBoneJobManager, _colliderList, colliderList_);
LUA_FIELD(client::DynamicBoneJobManager, _boneLoadingQueue, boneLoadingQueue_);
LUA_FIELD(client::DynamicBoneJobManager, _boneRemoveQueue, boneRemoveQueue_);
LUA_FIELD(client::DynamicBoneJobManager, _colliderLoadingQueue, colliderLoadingQueue_);
LUA_FIELD(client::DynamicBoneJobManager, _colliderRemoveQueue, colliderRemoveQueue_);

LUA_FIELD(client::EffectAudioActor, _audioClip, audioClip_);
LUA_FIELD(client::EffectAudioActor, _audioSourceActor, ArmyAudioSource);

LUA_FIELD(client::EffectAudioManager, _audioTileSize, audioTileSize_);
LUA_FIELD(client::EffectAudioManager, _tileAudioSource, TileAudioSource);
LUA_FIELD(client::EffectAudioManager, _root, root_);
LUA_FIELD(client::EffectAudioManager, _persistentAudioDic, persistent_);
LUA_FIELD(client::EffectAudioManager, _persistentAudioWaitList, persistentWaiting_);
LUA_FIELD(client::EffectAudioManager, _persistentAudioSource, persistentSources_);
LUA_FIELD(client::EffectAudioManager, _audioMixerGroupDic, mixerPaths_);

LUA_FIELD(client::EffectMngr, hubDataSet, hubDataSet_);
LUA_FIELD(client::EffectMngr, eftDataSet, eftDataSet_);
LUA_FIELD(client::EffectMngr, hubInstList, hubInstList_);
LUA_FIELD(client::EffectMngr, eftInstList, eftInstList_);
LUA_FIELD(client::EffectMngr, actorList, actorList_);
LUA_FIELD(client::EffectMngr, jobs, jobs_);
LUA_FIELD(client::EffectMngr, actorPool, actorPool_);
LUA_FIELD(client::EffectMngr, lastTight, lastTight_);
LUA_FIELD(client::EffectMngr, _curEffectLevel, curEffectLevel_);
LUA_FIELD(client::EffectMngr, _curEffectQuality, curEffectQuality_);
LUA_FIELD(client::EffectMngr, _curEffectLvCount, curEffectLvCount_);
LUA_FIELD(client::EffectMngr, _curWorldEffectFreq, curWorldEffectFreq_);
LUA_FIELD(client::EffectMngr, _curEffectLvCount_Lock, curEffectLvCountLock_);
LUA_FIELD(client::EffectMngr, _curWorldEffectFreq_lock, curWorldEffectFreqLock_);
LUA_FIELD(client::EffectMngr, currSoundTime, currSoundTime_);
LUA_FIELD(client::EffectMngr, currSoundCount, currSoundCount_);
LUA_FIELD(client::EffectMngr, _getEffectCountByLevelHandler, getEffectCountByLevel_);
LUA_FIELD(client::EffectMngr, _getWorldEffectSpwanFreqHandler, getWorldEffectSpawnFreq_);
LUA_FIELD(client::EffectMngr, _effectActorCacheRecoder, lastSpawns_);

LUA_FIELD(client::InstanceDrawManager, _drawDatas, drawDatas_);

LUA_FIELD(client::InstanceShadowManager, _drawDatas, drawDatas_);

LUA_FIELD(client::ParticleAudioSource, curRunTask, curRunTask_);
LUA_FIELD(client::ParticleAudioSource, _runSpeed, runSpeed_);

LUA_FIELD(client::ParticleBatchManager, _batchPs, batchPs_);
LUA_FIELD(client::ParticleBatchManager, _root, root_);
LUA_FIELD(client::ParticleBatchManager, _isStart, isStart_);
LUA_FIELD(client::ParticleBatchManager, _availableHeight, availableHeight_);
LUA_FIELD(client::ParticleBatchManager, _isValidate, isValidate_);

LUA_FIELD(client::SpriteBakerAnimController, _currSelectType, currSelectType_);
LUA_FIELD(client::SpriteBakerAnimController, animSpeed, animSpeed_);
LUA_FIELD(client::SpriteBakerAnimController, upDown, upDown_);
LUA_FIELD(client::SpriteBakerAnimController, matrix4X4, matrix4X4_);
LUA_FIELD(client::SpriteBakerAnimController, _curAnimParam, curAnimParam_);
LUA_FIELD(client::SpriteBakerAnimController, _shareMaterial, shareMaterial_);
LUA_FIELD(client::SpriteBakerAnimController, _renderMat, shareMaterial_);
LUA_FIELD(client::SpriteBakerAnimController, _transparentMat, transparentMat_);
LUA_FIELD(client::SpriteBakerAnimController, _normalColor, normalColor_);
LUA_FIELD(client::SpriteBakerAnimController, _normalFresnelPower, normalFresnelPower_);
LUA_FIELD(client::SpriteBakerAnimController, _normalFresnel, normalFresnel_);
LUA_FIELD(client::SpriteBakerAnimController, _curPointShadowAlpha, curPointShadowAlpha_);
LUA_FIELD(client::SpriteBakerAnimController, _curShadowAlpha, curAlpha_);
LUA_FIELD(client::SpriteBakerAnimController, _isCustomUseBakeShadow, isCustomUseBakeShadow_);
LUA_FIELD(client::SpriteBakerAnimController, bSelect, select_);
LUA_FIELD(client::SpriteBakerAnimController, bTimeEffect, timeEffect_);

LUA_FIELD(client::TelmToolkit::TelmGFXPlayer, _isPlay, isPlay_);
LUA_FIELD(client::TelmToolkit::TelmGFXPlayer, _lastSetPlayQuality, lastSetPlayQuality_);
