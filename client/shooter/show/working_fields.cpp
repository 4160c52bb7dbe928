// Private fields of effects, sounds and level layouts that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/shooter/show/effect_entity.h"
#include "client/shooter/show/ltransform.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_root.h"

// These members carry the same names in the rules as here.
LUA_FIELDS(client::Vorn::ShootingGame::EffectEntity, particleRenderMaterial, bindTransformCallBack,
           fadeTween);

// The rules' name comes first, then the member it reaches.
LUA_FIELD(client::Vorn::ShootingGame::LTransform, _tween, tween_);

LUA_FIELD(client::Vorn::ShootingGame::ShootAudioManager, _audioSourcePool, audioSourcePool_);

// The rules' names lack the trailing underscore of the members.
LUA_BARE_FIELDS(client::Vorn::ShootingGame::ShootRoot, groupDic, viewDic, obstacleDic, collloderDic,
                enemyDic);
// This field and resLoad are missing from their classes' described members, so they are named
// here.
LUA_FIELD(client::Vorn::ShootingGame::ShootPart, root, root);
LUA_FIELD(client::Vorn::ShootingGame::ShootView, resLoad, resLoad);
