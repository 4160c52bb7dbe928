#include <algorithm>

#include "client/assets/awaited_assets.h"
#include "client/core/slips.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "client/render/renderers/render_entity.h"
#include "client/render/shadows/per_object_shadow_helper.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/unit_anim.h"
#include "client/shooter/level/game_define.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/motion/tween.h"

namespace client::Vorn::ShootingGame {

using engine::Renderer;

namespace {

// Changes the shader values of each renderer that is still there.
template <class Write>
void ForBlocks(const std::vector<Ref<RenderEntity>>& entities,
               const Ref<engine::PropertyBlock>& block, Write write) {
  for (const auto& entity : entities) {
    Ref<Renderer> renderer = entity->entityRender();
    if (!renderer) continue;
    renderer->getBlock(*block);
    write(*block);
    renderer->setBlock(*block);
  }
}

void ShowSelectEffect(ChaState& one) {
  bool on = one._bSelect;
  if (one._unitAnim && one._unitAnim->GetIsBakeRole()) return one._unitAnim->SetSelectEffect(on);
  ForBlocks(one._objRenderes, one._objMPB, [&](engine::PropertyBlock& block) {
    block.set("_Fresnel", on ? 1 : 0);
    block.set("_FresnelColor", on ? one._selectColor : engine::Color::white);
    block.set("_FresnelPower", on ? 4.0f : 1.0f);
  });
}
void ShowTimeEffect(ChaState& one) {
  bool on = one._bTime;
  if (one._unitAnim && one._unitAnim->GetIsBakeRole())
    return one._unitAnim->SetBulletTimeEffect(on);
  float darkness = on ? GameDefine::SINGLE_DARKNESS : 1;
  ForBlocks(one._objRenderes, one._objMPB,
            [&](auto& block) { block.set("_GlobalDarknessEnabled", darkness); });
}

// Orders to a model that is still loading wait, and follow in the same order once it is there. True
// if this one waits.
template <class Call>
bool AwaitsModel(ChaState& character, Call call) {
  if (character.IsSetViewed || !character.IsInUse) return false;
  character.whenViewed = [call, before = character.whenViewed](const Ref<ChaState>& one) {
    before(one);
    if (one->IsSetViewed) call(*one);
  };
  return true;
}

}  // namespace

void ChaState::InitRenderers() {
  LUA_METHOD(InitRenderers);
  _objRenderes.clear();
  TakeRenderers(transform->object());
}
// Registers the renderers of the model, or of a weapon that has come into its hand, and gives them
// the look that the character has now.
void ChaState::TakeRenderers(const Ref<engine::SceneObject>& part) {
  LUA_METHOD(TakeRenderers, part);
  if (!_objMPB) _objMPB = New<engine::PropertyBlock>();
  std::erase_if(_objRenderes, [](const auto& entity) { return !entity->entityRender(); });
  for (const auto& renderer : part->allInChildren<Renderer>()) {
    if (renderer->sharedMaterial()) _objRenderes.push_back(New<RenderEntity>(renderer, 0));
  }
  if (_bSelect) ShowSelectEffect(*this);
  if (_bTime) ShowTimeEffect(*this);
  if (hiders > 0) HideRenderers(part);
  if (!isFadeToing || (_unitAnim && _unitAnim->GetIsBakeRole())) return;
  for (const auto& entity : _objRenderes) {
    entity->CheckTransparentMat();
    Ref<Renderer> renderer = entity->entityRender();
    if (std::exchange(renderer->castsShadows, false)) shadowless_.push_back(renderer);
  }
}

// Hides a character with all that it holds, or takes into its hand meanwhile.
void ChaState::Hide(int by) {
  LUA_METHOD(Hide, by);
  hiders += by;
  if (!transform) return;
  if (hiders > 0) return HideRenderers(transform->object());
  for (const auto& part : std::exchange(hidden_, {})) {
    if (part) part->setEnabled(true);
  }
  CheckTwoGun();  // a second pistol may be a copy of the hidden first one
}
void ChaState::HideRenderers(const Ref<engine::SceneObject>& part) {
  LUA_METHOD(HideRenderers, part);
  for (const auto& one : part->allInChildren<Renderer>(true)) {
    if (!one->enabled() || refCast<engine::ParticleRenderer>(one)) continue;
    one->setEnabled(false);
    hidden_.push_back(one);
  }
}

void ChaState::SetShadowCasting(bool cast) {
  LUA_METHOD(SetShadowCasting, cast);
  if (!IsSetViewed || !transform) return;
  Ref<PerObjectShadowHelper> shadows = PerObjectShadowHelper::Instance();
  if (!cast) {
    if (_shadowDataId >= 1) shadows->UnRegisterSliceData(_shadowDataId);
    _shadowDataId = 0;
    return;
  }
  Ref<engine::SceneObject> root = transform->object();
  if (_shadowDataId != 0 || !IsBorn() || root->inChildren<BakeRoleController>(true)) return;
  if (tempSkinnedRenderList.empty()) {
    for (const auto& skin : root->allInChildren<engine::SkinnedRenderer>(true)) {
      tempSkinnedRenderList.push_back(skin);
    }
  }
  std::vector<Ref<Renderer>> renderers;
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  if (weapon && weapon->weaponTRS) {
    if (auto mesh = weapon->weaponTRS->object()->inChildren<engine::MeshRenderer>(true))
      renderers.push_back(mesh);
  }
  for (const auto& skin : tempSkinnedRenderList) {
    if (skin) renderers.push_back(skin.lock());
  }
  // Only a few characters can have a shadow of their own, so one without renderers takes no place.
  if (!renderers.empty()) shadows->RegisterSliceData(renderers, _shadowDataId, 1);
}

void ChaState::ChangeSelectEffect(bool select) {
  LUA_METHOD(ChangeSelectEffect, select);
  if (std::exchange(_bSelect, select) != select) ShowSelectEffect(*this);
}
void ChaState::ChangeTimeEffect(bool select) {
  LUA_METHOD(ChangeTimeEffect, select);
  if (std::exchange(_bTime, select) != select) ShowTimeEffect(*this);
}
void ChaState::SetAlpha(float alpha) {
  LUA_METHOD(SetAlpha, alpha);
  if (_unitAnim && _unitAnim->GetIsBakeRole()) return;
  ForBlocks(_objRenderes, _objMPB, [&](auto& block) { block.set("_AlphaScale", alpha); });
}

void ChaState::ResetMaterial() {
  LUA_METHOD(ResetMaterial);
  if (_unitAnim && _unitAnim->GetIsBakeRole()) return;
  for (const auto& entity : _objRenderes) {
    if (entity->entityRender()) entity->ResetShareMat();
  }
  for (const auto& renderer : std::exchange(shadowless_, {})) {
    if (renderer) renderer->castsShadows = true;
  }
  SetAlpha(1);
}

void ChaState::FadeTo(float duration, const Delegate<void()>& action) {
  LUA_METHOD(FadeTo, duration, action);
  if (!transform || !IsInUse || !transform->object()->active()) return action();
  faded_.Await(action);  // a second fade ends with the first one, and answers then
  if (std::exchange(isFadeToing, true)) return;
  Delegate<void()> done{this, [this, life = ChaLife(Ref<ChaState>(this))] {
                          if (!life) return;  // the character has begun another life
                          isFadeToing = false;
                          ResetMaterial();
                          // A body may be kept for a while, as in a pause or when the level is
                          // lost, so it is hidden. Whoever lives is seen again.
                          if (IsDead) transform->object()->setActive(false);
                          if (!IsDead && _unitAnim && _unitAnim->GetIsBakeRole())
                            _unitAnim->bakeRoleController->SetAlpha(1);
                          for (const auto& answer : faded_.TakeAll())
                            engine::guarded("end of a fade", answer);
                        }};
  if (_unitAnim && _unitAnim->GetIsBakeRole()) return _unitAnim->ToSetToTransparent(duration, done);
  InitRenderers();  // gives the character materials that can be half transparent
  auto show = [self = ChaLife(Ref<ChaState>(this))](const float& alpha) {
    if (self) self->SetAlpha(alpha);
  };
  engine::tweenTo<float>([] { return 1.0f; }, show, 0, duration)
      ->owner(transform.lock())
      ->onComplete(done);
}

void ChaState::PlayEffect(int effectId, engine::Vec3 offest, const std::string& audioPath) {
  LUA_METHOD(PlayEffect, effectId, offest, audioPath);
  bool waits =
      AwaitsModel(*this, [=](ChaState& one) { one.PlayEffect(effectId, offest, audioPath); });
  if (waits || !IsInUse) return;
  auto effects = ShootEffectManager::Instance();
  if (auto info = effectId > 0 ? effects->GetEffectInfoByConfigId(effectId) : none) {
    effects->CreateEffect(info, Ref<ChaState>(this), offest, transform->rotation(), false);
  }
  ShootAudioManager::Instance()->PlaySound(audioPath, none, true);
}

// Animations of the character

static bool HasState(const Ref<engine::Animator>& animator, const std::string& name) {
  Ref<engine::AnimatorController> controller = animator ? animator->controller() : none;
  return controller && std::ranges::any_of(controller->layers, [&](const auto& layer) {
           return std::ranges::count(layer.states, name, &engine::AnimatorController::State::name);
         });
}

bool ChaState::PlayEventAnim(const std::string& animName, bool b) {
  LUA_METHOD(PlayEventAnim, animName, b);
  if (AwaitsModel(*this, [=](ChaState& one) { one.PlayEventAnim(animName, b); })) return true;
  if (!_unitAnim) return false;
  if (_unitAnim->GetIsBakeRole()) {
    _unitAnim->SetBakeAnimBool(std::atoi(animName.c_str()), b);
  } else {
    // A scene that has halted the battle lets the character perform all the same.
    if (b && ShootGameManager::Instance()->IsPauseBattle()) {
      Rest();
      ResumeAnim();
    }
    _unitAnim->SetAnimatorBool(animName, b);
    // A missing animation is no slip while the character changes weapons: the animator that still
    // loads may have it.
    if (b && !IsSwitchingWeapons && !HasState(_animator, animName))
      TellSlip("The animations of character " + std::to_string(characterInfo.id) + " have no " +
               animName);
  }
  return true;
}

void ChaState::SwitchAnimControll(const std::string& path, const Delegate<void()>& callBack) {
  LUA_METHOD(SwitchAnimControll, path, callBack);
  if (AwaitsModel(*this, [path](ChaState& one) { one.SwitchAnimControll(path, {}); }))
    return callBack();
  if (!IsInUse || !_animator || !_unitAnim || path.empty()) return callBack();
  std::string key = path;
  std::ranges::transform(key, key.begin(), [](unsigned char c) { return std::tolower(c); });
  wantedAnimControll_ = key;
  if (auto known = _aniControllerDict.find(key); known != _aniControllerDict.end()) {
    _unitAnim->SetRuntimeAnimatorController(known->second);
    IsSwitchingWeapons = false;
    return callBack();
  }
  IsSwitchingWeapons = true;
  Delegate<void(Ref<engine::Entity>)> arrived{
      this, [this, key, answer = answers_.Await(callBack),
             life = ChaLife(Ref<ChaState>(this))](const Ref<engine::Entity>& asset) {
        if (!life) return;
        auto controller = refCast<engine::AnimatorController>(asset);
        if (controller) _aniControllerDict[key] = controller;
        // Another animation may be wanted by now. Then this one is answered, but not put on.
        if (key == wantedAnimControll_) {
          if (_unitAnim && controller) _unitAnim->SetRuntimeAnimatorController(controller);
          IsSwitchingWeapons = false;
        }
        answer();
      }};
  assetReferences.push_back(LoadAwaited(key, arrived));
}

void ChaState::ResetAnimControll() {
  LUA_METHOD(ResetAnimControll);
  if (AwaitsModel(*this, [](ChaState& one) { one.ResetAnimControll(); })) return;
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  std::string path = weapon ? weapon->WeaponInfo()->aniControllerPath : "";
  if (!path.empty()) return SwitchAnimControll(path, {});
  wantedAnimControll_.clear();
  IsSwitchingWeapons = false;
  if (_unitAnim) _unitAnim->SetDefaultAnimatorController();
}

void ChaState::PauseAnim() {
  LUA_METHOD(PauseAnim);
  if (AwaitsModel(*this, [](ChaState& one) { one.PauseAnim(); })) return;
  if (_unitAnim) _unitAnim->Pause();
}
void ChaState::ResumeAnim() {
  LUA_METHOD(ResumeAnim);
  if (AwaitsModel(*this, [](ChaState& one) { one.ResumeAnim(); })) return;
  if (_unitAnim) _unitAnim->Resume();
}

}  // namespace client::Vorn::ShootingGame
