#include "client/city/buildings/rbuilding_view.h"
#include "client/presentation/timelines/motion_actor_skill_acton_mgr.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Renderer;
using engine::SceneObject;
using engine::Vec3;
using SkillManagerRef = Ref<MotionActorSkillActonMgr>;

namespace {

// Answers what a model calls when the action that it begins now is over. An action that it lacks
// ends the one before, too.
Delegate<void()> Await(const SkillManagerRef& model, bool acts, const Delegate<void()>& finishCb) {
  AwaitedActions& actions = *BuildingManager::Instance()->actions;
  if (!acts) actions.Rest(model);
  return actions.Begin(acts ? model : none, finishCb);
}

}  // namespace

// Effects on the building

void RBuildingView::PlayBuildingEffect(const std::string& effectPath, Vec3 scale, Vec3 offset) {
  LUA_METHOD(PlayBuildingEffect, effectPath, scale, offset);
  if (!bInit) {  // the world still sees the building's other model, and not this one
    auto play = [=, this] { PlayBuildingEffect(effectPath, scale, offset); };
    return WhenLoaded("effect " + effectPath, {this, play});
  }
  auto begins = [this](const Ref<SceneObject>& effect) {
    HungAssets::PlayEffect(effect);
    AddEffectRenderers(effect);
  };
  hung_->Show(effectPath, effectPath, modelRoot_, {offset, scale}, {this, begins});
}

// Renderers of an effect that are drawn like the building follow it over all others.
void RBuildingView::AddEffectRenderers(const Ref<SceneObject>& effect) {
  LUA_METHOD(AddEffectRenderers, effect);
  for (const Ref<Renderer>& renderer : effect->allInChildren<Renderer>(true)) {
    Ref<engine::Material> material = renderer->sharedMaterial();
    if (!material) continue;
    CameraManager::Instance()->ChangeStaticShadowPass(renderer);
    std::string shader = material->shader() ? material->shader()->name() : "";
    if (shader.find("PBR") == std::string::npos && shader.find("GFX") == std::string::npos)
      continue;
    Ref<RenderEntity>& look = gfxMeshRender_[renderer->id()];
    if (look) continue;  // the effect shows again
    look = New<RenderEntity>(renderer, overOthers);
    if (look_.isRaised) look->ChangeRenderQueue(true);
  }
}

void RBuildingView::StopPlayEffect(const std::string& effectPath) {
  LUA_METHOD(StopPlayEffect, effectPath);
  wishes_.erase("effect " + effectPath);
  hung_->StopEffect(effectPath);
}

// Scaffolds and the like

void RBuildingView::SetBuildStaging(bool isShow, const std::string& path, float scale,
                                    bool isShowAnim, int skillIndex) {
  LUA_METHOD(SetBuildStaging, isShow, path, scale, isShowAnim, skillIndex);
  if (!building_) return;
  if (!isShow) return HideStaging(path, isShowAnim, skillIndex);
  auto act = [=, this](const Ref<SceneObject>& staging) {
    auto actions = staging->inChildren<MotionActorSkillActonMgr>(true);
    if (actions) PlaySkillAction(actions, skillIndex, ShadowMananger::StillSceneChanged);
  };
  hung_->Show(path, path, modelRoot_, {{}, Vec3::one * scale}, {this, act});
}

// Hides a scaffold, after its closing action if it has one.
void RBuildingView::HideStaging(const std::string& path, bool isShowAnim, int skillIndex) {
  LUA_METHOD(HideStaging, path, isShowAnim, skillIndex);
  Ref<SceneObject> holder = hung_->PutAway(path);
  if (!holder) return;
  auto actions = holder->inChildren<MotionActorSkillActonMgr>(true);
  if (!isShowAnim || !actions || !actions->HasAction(skillIndex)) return hung_->HidePutAway(path);
  auto hide = [=, this] { hung_->HidePutAway(path); };
  PlaySkillAction(actions, skillIndex, {this, hide});
}

// Actions of the model

SkillManagerRef RBuildingView::SkillManager() {
  LUA_METHOD(SkillManager);
  if (!skillMgr_ && model_) skillMgr_ = model_->inChildren<MotionActorSkillActonMgr>(true);
  return skillMgr_;
}

// Calls begin(manager, finishCb) as soon as there is a model. For one that can't act, or isn't on
// its way, the action counts as over.
template <class Begin>
void RBuildingView::LetAct(const std::string& what, const Delegate<void()>& finishCb, Begin begin) {
  AwaitedActions& actions = *BuildingManager::Instance()->actions;
  if (!HasModel()) {
    bool comes = bInit && !lacksModel_;
    Delegate<void()> told = actions.Begin(comes ? modelRoot_.lock() : none, finishCb);
    return WhenLoaded(what, {this, [=, this] { LetAct(what, told, begin); }});
  }
  if (SkillManagerRef manager = SkillManager()) return begin(manager, finishCb);
  actions.Begin(none, finishCb);
}

void RBuildingView::PlayBuildSkillAction(int index, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayBuildSkillAction, index, finishCb);
  LetAct("action", finishCb, [=, this](const SkillManagerRef& manager, const auto& told) {
    PlaySkillAction(manager, index, told);
  });
}

void RBuildingView::GuidePlayBuildingSkillAction(int index, const Delegate<void()>& finishCb) {
  LUA_METHOD(GuidePlayBuildingSkillAction, index, finishCb);
  LetAct("guide", finishCb, [index](const SkillManagerRef& manager, const auto& told) {
    auto over = Await(manager, manager->IsHaveSkill(index), told);
    manager->PlayModelSkill(index, over, none, false, none);
  });
}

void RBuildingView::PlaySkillAction(const SkillManagerRef& mgr, int index,
                                    const Delegate<void()>& finishCb) {
  LUA_METHOD(PlaySkillAction, mgr, index, finishCb);
  constexpr int idle = 0, otherIdle = 99;
  bool rests = index == idle || index == otherIdle;
  auto over = Await(mgr, mgr->HasAction(index), rests ? none : finishCb);
  if (index == otherIdle) return mgr->PlayIdleA();
  if (index == idle) return mgr->PlayIdle(none);
  mgr->PlaySkillIndex(index, over, true);
}

}  // namespace client
