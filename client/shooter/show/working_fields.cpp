// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/shooter/show/effect_entity.h"
#include "client/shooter/show/ltransform.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_root.h"

LUA_FIELD(client::Vorn::ShootingGame::EffectEntity, _particleRenderMaterial,
          particleRenderMaterial_);
LUA_FIELD(client::Vorn::ShootingGame::EffectEntity, _bindTransformCallBack, bindTransformCallBack_);
LUA_FIELD(client::Vorn::ShootingGame::EffectEntity, _fadeTween, fadeTween_);

LUA_FIELD(client::Vorn::ShootingGame::LTransform, _tween, tween_);

LUA_FIELD(client::Vorn::ShootingGame::ShootAudioManager, _audioSourcePool, audioSourcePool_);

LUA_FIELD(client::Vorn::ShootingGame::ShootRoot, groupDic, groupDic_);
LUA_FIELD(client::Vorn::ShootingGame::ShootRoot, viewDic, viewDic_);
LUA_FIELD(client::Vorn::ShootingGame::ShootRoot, obstacleDic, obstacleDic_);
LUA_FIELD(client::Vorn::ShootingGame::ShootRoot, collloderDic, collloderDic_);
LUA_FIELD(client::Vorn::ShootingGame::ShootRoot, enemyDic, enemyDic_);
LUA_FIELD(client::Vorn::ShootingGame::ShootPart, root, root);
LUA_FIELD(client::Vorn::ShootingGame::ShootView, resLoad, resLoad);
