#include "client/shooter/layout/dynamic_view_manager.h"

#include "client/assets/held_asset.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "client/shooter/characters/shoot_pre_ani_action_mgr.h"
#include "client/shooter/layout/dynamic_group_manager.h"
#include "client/shooter/layout/dynamic_objects.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "engine/assets/template.h"

namespace client::Vorn::ShootingGame {

using engine::SceneObject;
using engine::Vec3;

// Loads the model of one view and keeps it until the level ends.
struct DynamicViewManager::ViewModel : Object {
  ViewModel(DynamicViewManager& manager, const Ref<MapDynamicView>& view)
      : manager_(&manager), view_(view) {}
  void Load() {
    const std::string& path = view_->path;  // nobody waits for a view that isn't there
    isAwaited_ = true;
    ++manager_->_preloadCount;
    asset_.Load(path, this, &ViewModel::Arrived);
  }
  BOOST_DESCRIBE_CLASS(ViewModel, (Object), (), (), ())

 private:
  bool Arrived(const Ref<engine::Template>& model) {
    if (std::exchange(isAwaited_, false)) --manager_->_preloadCount;
    if (!model) {
      engine::Log::info("View Load Fail! - " + view_->path);
      return false;
    }
    Ref<SceneObject> object = copy(model);
    view_->gameObj = object;
    Ref<engine::Transform> place = object->transform();
    place->setPosition(view_->position);
    if (!view_->notUpdateRotationAndRotation) {
      place->setLocalScale(view_->scale);
      place->setRotation(view_->rotation);
    }
    place->setParent(manager_->transform());
    object->setActive(view_->IsOn());
    if (auto role = object->inChildren<BakeRoleController>(true)) {
      role->Init(0, 0);
      role->PlayAnim(AnimType::Idle, 0, AnimLayer::Layer0, true);
    }
    view_->isCreate = true;
    view_->loadCallBack();
    return true;
  }

  DynamicViewManager* manager_;  // owns this
  Ref<MapDynamicView> view_;
  HeldAsset asset_;
  bool isAwaited_ = false;  // by the level's start, also if it has to be downloaded first
};

void DynamicViewManager::DoAwake() {
  LUA_METHOD(DoAwake);
  _viewId = 2000;
  dynamicViews = ShootGameManager::Instance()->mapInfo->viewList;
  Init();
}

void DynamicViewManager::Init() {
  LUA_METHOD(Init);
  for (const auto& view : *dynamicViews) {
    _viewId = std::max(_viewId, view->id);
    CreateView(view);
  }
}

void DynamicViewManager::CreateView(const Ref<MapDynamicView>& view) {
  LUA_METHOD(CreateView, view);
  models_.push_back(New<ViewModel>(*this, view));
  Ref<ViewModel>(models_.back())->Load();
}

bool DynamicViewManager::PreloadFinish() const {
  LUA_GET(PreloadFinish);
  return _preloadCount == 0;
}

Ref<MapDynamicView> DynamicViewManager::CreateNewView(bool isEnable, const std::string& path,
                                                      Vec3 position, engine::Quat rotation,
                                                      Vec3 scale) {
  LUA_METHOD(CreateNewView, isEnable, path, position, rotation, scale);
  return Add(isEnable, path, position, rotation, scale, false);
}
Ref<MapDynamicView> DynamicViewManager::CreateNewView(bool isEnable, Vec3 position,
                                                      const std::string& path) {
  LUA_METHOD_N(2, CreateNewView, isEnable, position, path);
  return Add(isEnable, path, position, engine::Quat::identity, Vec3::one, true);
}

Ref<MapDynamicView> DynamicViewManager::Add(bool isEnable, const std::string& path, Vec3 position,
                                            engine::Quat rotation, Vec3 scale, bool keepsItsOwn) {
  LUA_METHOD(Add, isEnable, path, position, rotation, scale, keepsItsOwn);
  auto group = DynamicGroupManager::Instance()->CreateNewObjGroup(true, position, rotation, scale);
  auto view = New<MapDynamicView>(group, isEnable, ++_viewId, path, keepsItsOwn);
  dynamicViews->push_back(view);
  CreateView(view);
  return view;
}

void DynamicViewManager::SetViewEnable(int id, bool enable) {
  LUA_METHOD(SetViewEnable, id, enable);
  SwitchById(dynamicViews, id, &MapDynamicObject::isEnable, enable);
}
void DynamicViewManager::SetViewActive(int id, bool active) {
  LUA_METHOD(SetViewActive, id, active);
  SwitchById(dynamicViews, id, &MapDynamicObject::isActivie, active);
}

// As its switches say. Whoever shows one and lets it play does both in one moment.
void DynamicViewManager::Refresh(const Ref<MapDynamicView>& view) {
  LUA_METHOD(Refresh, view);
  if (!view->isDirty || !view->isCreate) return;
  if (view->gameObj) view->gameObj->setActive(view->IsOn());
  view->isDirty = false;
}

void DynamicViewManager::PlayViewAnim(int id, int aniType, const Delegate<void()>& finishCallBack) {
  LUA_METHOD(PlayViewAnim, id, aniType, finishCallBack);
  Delegate<void()> answer{this, [finishCallBack] {
                            auto level = ShootGameManager::InstanceIfAlive();
                            if (level && !level->IsOver())
                              finishCallBack();  // nobody hears of its end
                          }};
  bool isAwaited = false;
  for (const auto& view : *dynamicViews) {
    if (view->id != id || !view->gameObj) continue;
    Refresh(view);
    auto player = view->gameObj->get<ShootPreAniActionMgr>();
    if (!player) continue;
    player->PlaySkillIndex(aniType, isAwaited ? Delegate<void()>() : answer, false);
    isAwaited = true;
  }
  if (!isAwaited) answer();
}

void DynamicViewManager::PlayBakeAnim(int id, int aniType, const Delegate<void()>& finishCallBack) {
  LUA_METHOD(PlayBakeAnim, id, aniType, finishCallBack);
  for (const auto& view : *dynamicViews) {
    if (view->id != id || !view->gameObj) continue;
    Refresh(view);
    if (auto role = view->gameObj->inChildren<BakeRoleController>(true)) {
      role->PlayAnim(static_cast<AnimType>(aniType), 0, AnimLayer::Layer0, true);
    }
  }
  finishCallBack();
}

Vec3 DynamicViewManager::GetWorldPosById(int id) const {
  LUA_METHOD(GetWorldPosById, id);
  for (const auto& view : *dynamicViews) {
    if (view->id == id && view->gameObj) return view->gameObj->transform()->position();
  }
  return {};
}

void DynamicViewManager::DoUpdate() {
  LUA_METHOD(DoUpdate);
  for (const auto& view : *dynamicViews) Refresh(view);
}

void DynamicViewManager::onDestroy() {
  LUA_METHOD(onDestroy);
  models_.clear();
  for (const auto& view : *dynamicViews) engine::destroy(view->gameObj.lock());
}

}  // namespace client::Vorn::ShootingGame

template class client::SceneSingleton<client::Vorn::ShootingGame::DynamicViewManager>;
