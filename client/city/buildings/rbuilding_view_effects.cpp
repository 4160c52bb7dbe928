#include "client/assets/res_manager.h"
#include "client/battle/soldiers/timelines/motion_actor_skill_acton_mgr.h"
#include "client/city/buildings/rbuilding_view.h"
#include "client/core/game_utility/game_utility.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Renderer;
using engine::SceneObject;
using engine::Template;
using engine::Vec3;
using TelmToolkit::TelmGFXPlayer;
using SkillManagerRef = Ref<MotionActorSkillActonMgr>;

namespace {

void RefreshShadow() { ShadowMananger::Instance()->ForceUpdateShadowProxy(true); }

}  // namespace

// Assets that hang on an object of their own. It stays until the building goes.

// False when the path has its object already.
bool RBuildingView::Hold(const std::string& path, const Shown& shown) {
  LUA_METHOD(Hold, path, shown);
  if (holders_.contains(path)) return false;
  holders_[path].object = GameUtility::CreatePrimitiveLocalObj(path, modelRoot_);
  auto arrived = [=, this](const Ref<engine::Entity>& loaded) {
    HangUp(path, refCast<Template>(loaded), shown);
  };
  Ref<Vorn::Res::AssetReference> load = ResManager::Instance()->AsyncLoad(path, {this, arrived});
  Holder* holder = holders_.find(path);
  if (holder && !holder->failed) {
    holder->load = load;
  } else {
    load->Release();
  }
  return true;
}

void RBuildingView::HangUp(const std::string& path, const Ref<Template>& prefab,
                           const Shown& shown) {
  LUA_METHOD(HangUp, path, prefab, shown);
  Holder* holder = holders_.find(path);
  if (!holder) return;
  if (!prefab || !bInit || !holder->object) {
    holder->failed = true;
    if (auto load = std::exchange(holder->load, none)) load->Release();
    return;
  }
  Ref<SceneObject> copy = engine::copy(prefab, holder->object.lock());
  copy->transform()->setLocalRotation(engine::Quat::identity);
  shown(copy);
}

void RBuildingView::DropHolders() {
  LUA_METHOD(DropHolders);
  for (auto& [path, holder] : std::exchange(holders_, {})) {
    if (holder.object) engine::destroy(holder.object.lock());
    if (holder.load) holder.load->Release();
  }
  gfxMeshRender_.clear();
}

// Effects

void RBuildingView::PlayBuildingEffect(const std::string& effectPath, Vec3 scale, Vec3 offset) {
  LUA_METHOD(PlayBuildingEffect, effectPath, scale, offset);
  if (!bInit) {  // the world still sees its other model
    auto play = [=, this] { PlayBuildingEffect(effectPath, scale, offset); };
    return WhenLoaded("effect " + effectPath, {this, play});
  }
  auto shown = [=, this](const Ref<SceneObject>& effect) {
    effect->transform()->setLocalPosition(ToCenter() + offset);
    effect->transform()->setLocalScale(scale);
    if (auto player = effect->inChildren<TelmGFXPlayer>(true)) player->Init();
    if (effect->parent()->active()) PlayEffect(effect);  // else it was stopped while it loaded
    AddEffectRenderers(effect);
  };
  if (Hold(effectPath, {this, shown})) return;
  Ref<SceneObject> holder = holders_.find(effectPath)->object;
  if (!holder) return;
  holder->setActive(true);
  PlayEffect(holder);
}

void RBuildingView::PlayEffect(const Ref<SceneObject>& holder) {
  LUA_METHOD(PlayEffect, holder);
  auto player = holder->inChildren<TelmGFXPlayer>(true);
  if (player) player->Play(EffectMngr::Instance()->TelmEffectQuality(), false);
}

// Those that are drawn like the building follow it over all others.
void RBuildingView::AddEffectRenderers(const Ref<SceneObject>& effect) {
  LUA_METHOD(AddEffectRenderers, effect);
  for (const Ref<Renderer>& renderer : effect->allInChildren<Renderer>(true)) {
    Ref<engine::Material> material = renderer->sharedMaterial();
    if (!material) continue;
    CameraManager::Instance()->ChangeStaticShadowPass(renderer);
    std::string shader = material->shader() ? material->shader()->name() : "";
    if (shader.find("PBR") == std::string::npos && shader.find("GFX") == std::string::npos)
      continue;
    gfxMeshRender_.push_back(New<RenderEntity>(renderer, overOthers));
    if (queueRaised_) gfxMeshRender_.back()->ChangeRenderQueue(true);
  }
}

void RBuildingView::StopPlayEffect(const std::string& effectPath) {
  LUA_METHOD(StopPlayEffect, effectPath);
  ForgetWish("effect " + effectPath);
  const Holder* holder = holders_.find(effectPath);
  if (!holder || !holder->object) return;
  if (auto player = holder->object->inChildren<TelmGFXPlayer>(true)) player->Stop();
  holder->object->setActive(false);
}

// Scaffolds and the like

void RBuildingView::SetBuildStaging(bool isShow, const std::string& path, float scale,
                                    bool isShowAnim, int skillIndex) {
  LUA_METHOD(SetBuildStaging, isShow, path, scale, isShowAnim, skillIndex);
  if (!bInit) return;
  if (!isShow) return HideStaging(path, isShowAnim, skillIndex);
  auto act = [=, this](const Ref<SceneObject>& staging) {
    auto actions = staging->inChildren<MotionActorSkillActonMgr>(true);
    if (actions) PlaySkillAction(actions, skillIndex, RefreshShadow);
  };
  auto shown = [=, this](const Ref<SceneObject>& staging) {
    staging->transform()->setLocalPosition(ToCenter());
    staging->transform()->setLocalScale(Vec3::one * scale);
    act(staging);
  };
  if (Hold(path, {this, shown})) return;
  Ref<SceneObject> holder = holders_.find(path)->object;
  if (!holder) return;
  holder->setActive(true);
  act(holder);
}

void RBuildingView::HideStaging(const std::string& path, bool isShowAnim, int skillIndex) {
  LUA_METHOD(HideStaging, path, isShowAnim, skillIndex);
  const Holder* found = holders_.find(path);
  Ref<SceneObject> holder = found ? found->object.lock() : none;
  if (!holder) return;
  auto actions = holder->inChildren<MotionActorSkillActonMgr>(true);
  if (!isShowAnim || !actions || !actions->HasAction(skillIndex)) return holder->setActive(false);
  auto hide = [holder = Weak<SceneObject>(holder)] {
    if (holder) holder->setActive(false);
    RefreshShadow();
  };
  PlaySkillAction(actions, skillIndex, {this, hide});
}

// Actions of the model

SkillManagerRef RBuildingView::SkillManager() {
  LUA_METHOD(SkillManager);
  if (!skillMgr_ && model_) skillMgr_ = model_->inChildren<MotionActorSkillActonMgr>(true);
  return skillMgr_;
}

void RBuildingView::PlayBuildSkillAction(int index, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayBuildSkillAction, index, finishCb);
  if (!model_) {
    return WhenLoaded("action", {this, [=, this] { PlayBuildSkillAction(index, finishCb); }});
  }
  if (SkillManagerRef actions = SkillManager()) PlaySkillAction(actions, index, finishCb);
}

void RBuildingView::PlaySkillAction(const SkillManagerRef& mgr, int index,
                                    const Delegate<void()>& finishCb) {
  LUA_METHOD(PlaySkillAction, mgr, index, finishCb);
  constexpr int idle = 0, otherIdle = 99;
  if (index == otherIdle) return mgr->PlayIdleA();
  if (index == idle) return mgr->PlayIdle(none);
  mgr->PlaySkillIndex(index, Awaited(*mgr, finishCb), true);
  if (!IsSeen()) EndActions();
}

void RBuildingView::GuidePlayBuildingSkillAction(int index, const Delegate<void()>& finishCb) {
  LUA_METHOD(GuidePlayBuildingSkillAction, index, finishCb);
  if (!model_) {
    return WhenLoaded("guide",
                      {this, [=, this] { GuidePlayBuildingSkillAction(index, finishCb); }});
  }
  if (SkillManagerRef actions = SkillManager()) {
    actions->PlayModelSkill(index, Awaited(*actions, finishCb), none, false, none);
    if (!IsSeen()) EndActions();
  }
}

// The end of an action, which comes at once when the model is hidden: it doesn't act then. The latest one of
// each model counts.
RBuildingView::Finish RBuildingView::Awaited(const MotionActorSkillActonMgr& model,
                                             const Finish& end) {
  LUA_METHOD(Awaited, model, end);
  awaited_[model.id()] = end;
  return {this, [this, id = model.id()] {
            const Delegate<void()>* found = awaited_.find(id);
            if (!found) return;
            Finish end = *found;
            awaited_.erase(id);
            end();
          }};
}

bool RBuildingView::IsSeen() const {
  LUA_METHOD(IsSeen);
  return modelRoot_ && modelRoot_->object()->activeInHierarchy();
}

void RBuildingView::EndActions() {
  LUA_METHOD(EndActions);
  for (const auto& [model, end] : std::exchange(awaited_, {})) engine::guarded("action", end);
}

}  // namespace client
