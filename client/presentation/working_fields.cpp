// Private fields of models, effects and sounds that the rules know by name.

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

// Ties the names that Lua code uses to fields of the presentation classes, with one group of lines
// for each class. The single form takes the name and the C++ member separately, so a member can be
// renamed here without touching the scripts. The list forms take just one word for each field, so
// that word has to serve both sides. Names count exactly as spelled: changing one, even its letter
// case or a leading underscore, cuts off the scripts that use it.
LUA_FIELD(client::AssetAudio, refCount, refCount_);
LUA_FIELDS(client::AssetAudio, clip, assetPath, userCallback);

LUA_FIELD(client::AssetMixer, _mixer, mixer_);

LUA_FIELD(client::AudioListenerManager, _root, root_);
LUA_FIELD(client::AudioListenerManager, _curCam, camera_);

LUA_FIELDS(client::AudioManager, root, clipAssets, audioSourceWrappers, auidoMixers);

// The wrapper is nested in AudioManager, so the class must be given with its outer name. Lua sees
// Source with a capital, though the member is source_.
LUA_FIELD(client::AudioManager::AudioSourceWrapper, Source, source_);
LUA_BARE_FIELDS(client::AudioManager::AudioSourceWrapper, changeTask, playFinishCb,
                isListenerAuidoState, playOneShotPath);
LUA_FIELD(client::AudioManager::AudioSourceWrapper, _volume, volume_);

LUA_FIELDS(client::AudioSourceActor, audioSrcDic, srcAudioSource, parent, name, localPosition);

LUA_FIELD(client::BakeRoleController, RoleID, roleID_);
// Name and member have nothing in common here: spriteBakerAnimController reaches player_. Search
// for both words before changing either.
LUA_FIELD(client::BakeRoleController, spriteBakerAnimController, player_);
LUA_BARE_FIELDS(client::BakeRoleController, currPlayType, currChildPlayType, currTime,
                timeChangeAnim, effectHub, isPosValid, enmyPos, target, offect, enmyUid, enmyIsArm,
                armScale, isUpandDownPart, diedTweener, transparentTweener, isRandomAnim,
                unloadAction, transparentCallback, modelUID, isMyself);
LUA_FIELD(client::BakeRoleController, _currAnimSpeed, currAnimSpeed_);

LUA_FIELDS(client::BatchPSData, particles, maxPsCount, psrMode, isValidate, isBatchPsPlaying);

LUA_FIELDS(client::DynamicBoneJobManager, dynamicBoneList, colliderList, boneLoadingQueue,
           boneRemoveQueue, colliderLoadingQueue, colliderRemoveQueue);

LUA_FIELD(client::EffectAudioActor, _audioClip, audioClip_);
// The member ArmyAudioSource has no trailing underscore, unlike the one above, and Lua knows it
// only as _audioSourceActor.
LUA_FIELD(client::EffectAudioActor, _audioSourceActor, ArmyAudioSource);

LUA_FIELDS(client::EffectAudioManager, audioTileSize, root);
LUA_FIELD(client::EffectAudioManager, _tileAudioSource, TileAudioSource);
// From here to the end of the group the names are longer than the members: _persistentAudioDic
// reaches persistent_, for example, and _audioMixerGroupDic reaches mixerPaths_.
LUA_FIELD(client::EffectAudioManager, _persistentAudioDic, persistent_);
LUA_FIELD(client::EffectAudioManager, _persistentAudioWaitList, persistentWaiting_);
LUA_FIELD(client::EffectAudioManager, _persistentAudioSource, persistentSources_);
LUA_FIELD(client::EffectAudioManager, _audioMixerGroupDic, mixerPaths_);

LUA_BARE_FIELDS(client::EffectMngr, hubDataSet, eftDataSet, hubInstList, eftInstList, actorList,
                jobs, actorPool, lastTight, currSoundTime, currSoundCount);
LUA_FIELDS(client::EffectMngr, curEffectLevel, curEffectQuality, curEffectLvCount,
           curWorldEffectFreq);
// This name ends in _Lock and the next one in _lock. Lua names are case-sensitive, so the two
// endings must not be made alike.
LUA_FIELD(client::EffectMngr, _curEffectLvCount_Lock, curEffectLvCountLock_);
LUA_FIELD(client::EffectMngr, _curWorldEffectFreq_lock, curWorldEffectFreqLock_);
LUA_FIELD(client::EffectMngr, _getEffectCountByLevelHandler, getEffectCountByLevel_);
LUA_FIELD(client::EffectMngr, _getWorldEffectSpwanFreqHandler, getWorldEffectSpawnFreq_);
// The member's name gives no hint of the Lua name, so a search for lastSpawns_ alone misses the
// scripts that use this field.
LUA_FIELD(client::EffectMngr, _effectActorCacheRecoder, lastSpawns_);

// The shadow manager below has a field of the same name. Each binding belongs to its own class, so
// both are needed.
LUA_FIELD(client::InstanceDrawManager, _drawDatas, drawDatas_);

LUA_FIELD(client::InstanceShadowManager, _drawDatas, drawDatas_);

LUA_FIELD(client::ParticleAudioSource, curRunTask, curRunTask_);
LUA_FIELD(client::ParticleAudioSource, _runSpeed, runSpeed_);

LUA_FIELDS(client::ParticleBatchManager, batchPs, root, isStart, availableHeight, isValidate);

LUA_FIELDS(client::SpriteBakerAnimController, currSelectType, curAnimParam, shareMaterial,
           transparentMat, normalColor, normalFresnelPower, normalFresnel, curPointShadowAlpha,
           isCustomUseBakeShadow);
LUA_BARE_FIELDS(client::SpriteBakerAnimController, animSpeed, upDown, matrix4X4);
// _renderMat reaches shareMaterial_, and the next line ties _curShadowAlpha to curAlpha_, a
// different field from curPointShadowAlpha in the list above.
LUA_FIELD(client::SpriteBakerAnimController, _renderMat, shareMaterial_);
LUA_FIELD(client::SpriteBakerAnimController, _curShadowAlpha, curAlpha_);
LUA_FIELD(client::SpriteBakerAnimController, bSelect, select_);
LUA_FIELD(client::SpriteBakerAnimController, bTimeEffect, timeEffect_);

LUA_FIELDS(client::TelmToolkit::TelmGFXPlayer, isPlay, lastSetPlayQuality);
