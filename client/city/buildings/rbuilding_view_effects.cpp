#include "client/battle/soldiers/timelines/motion_actor_skill_acton_mgr.h"
#include "client/city/buildings/rbuilding_view.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Renderer;
using engine::SceneObject;
using engine::Vec3;
using SkillManagerRef = Ref<MotionActorSkillActonMgr>;

namespace {

void RefreshShadow() { ShadowMananger::Instance()->ForceUpdateShadowProxy(true); }

}  // namespace

// Effects

void RBuildingView::PlayBuildingEffect(const std::string& effectPath, Vec3 scale, Vec3 offset) {
  LUA_METHOD(PlayBuildingEffect, effectPath, scale, offset);
  if (!bInit) {  // the world still sees its other model
    auto play = [=, this] { PlayBuildingEffect(effectPath, scale, offset); };
    return WhenLoaded("effect " + effectPath, {this, play});
  }
  if (Ref<SceneObject> holder = hung_->ShowAgain(effectPath)) {
    return HungAssets::PlayEffect(holder);
  }
  auto shown = [=, this](const Ref<SceneObject>& effect) {
    HungAssets::BeginEffect(effect, ToCenter() + offset, scale);
    AddEffectRenderers(effect);
  };
  hung_->Hang(effectPath, effectPath, modelRoot_, {this, shown});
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
  wishes_.Forget("effect " + effectPath);
  hung_->StopEffect(effectPath);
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
  if (Ref<SceneObject> holder = hung_->ShowAgain(path)) return act(holder);
  hung_->Hang(path, path, modelRoot_, {this, shown});
}

void RBuildingView::HideStaging(const std::string& path, bool isShowAnim, int skillIndex) {
  LUA_METHOD(HideStaging, path, isShowAnim, skillIndex);
  Ref<SceneObject> holder = hung_->Find(path);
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
  mgr->PlaySkillIndex(index, actions_->Begin(mgr, finishCb), true);
  if (!IsSeen()) EndActions();
}

void RBuildingView::GuidePlayBuildingSkillAction(int index, const Delegate<void()>& finishCb) {
  LUA_METHOD(GuidePlayBuildingSkillAction, index, finishCb);
  if (!model_) {
    return WhenLoaded("guide",
                      {this, [=, this] { GuidePlayBuildingSkillAction(index, finishCb); }});
  }
  if (SkillManagerRef actions = SkillManager()) {
    actions->PlayModelSkill(index, actions_->Begin(actions, finishCb), none, false, none);
    if (!IsSeen()) EndActions();
  }
}

bool RBuildingView::IsSeen() const {
  LUA_METHOD(IsSeen);
  return modelRoot_ && modelRoot_->object()->activeInHierarchy();
}

void RBuildingView::EndActions() {
  LUA_METHOD(EndActions);
  actions_->EndAll();
}

}  // namespace client
