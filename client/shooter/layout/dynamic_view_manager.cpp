/*
 * Loads the models of the level's views, places copies of them in the scene, shows or hides them
 * and plays their animations. A view is in the shared list before its model has loaded, so gameObj
 * may be empty and isCreate false for a while. Switches set only flags and a dirty mark, which
 * Refresh applies in DoUpdate or just before an animation.
 */
#include "client/shooter/layout/dynamic_view_manager.h"

#include "client/core/scene_singleton_bodies.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "client/shooter/characters/answers.h"
#include "client/shooter/characters/shoot_pre_ani_action_mgr.h"
#include "client/shooter/layout/dynamic_group_manager.h"
#include "client/shooter/layout/dynamic_objects.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "engine/assets/template.h"

namespace client::Vorn::ShootingGame {

using engine::SceneObject;
using engine::Vec3;

namespace {

// Shows or hides a model as its switches say. It is called before an animation, too, since scripts
// show a model and let it play in one moment.
void Refresh(MapDynamicView& view) {
  // Until the model is there the mark is kept, so a switch set during loading isn't lost.
  if (!view.isDirty || !view.isCreate) return;
  if (view.gameObj) view.gameObj->setActive(view.IsOn());
  view.isDirty = false;
}

}  // namespace

void DynamicViewManager::DoAwake() {
  LUA_METHOD(DoAwake);
  // New views are numbered from 2001, or from above the layout's highest id if that is larger:
  // with a view 2050 in the layout, the next is 2051.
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
  const std::string& path = view->path;
  // Such a view gets no model and isn't counted, so PreloadFinish doesn't wait for it.
  if (path.empty()) {
    return engine::Log::errorOnce("Nothing shows where view " + std::to_string(view->id) +
                                  " of the level stands, since it has no path");
  }
  // Counted before Load is called, since the answer may come at once and would otherwise take the
  // count below zero.
  ++_preloadCount;
  // Each model is counted once, even when it has to be downloaded first.
  auto answer = Answers().Await({this, [this] { --_preloadCount; }});
  models_.emplace_back().Load(path, this, [=, this](const Ref<engine::Template>& model) {
    // Answers before looking at the result, so a failed load also ends the waiting. PreloadFinish
    // therefore means that no load is pending, not that every model is there.
    answer();
    if (!model) {
      engine::Log::info("View Load Fail! - " + view->path);
      return false;
    }
    Ref<SceneObject> object = copy(model);
    view->gameObj = object;
    Ref<engine::Transform> place = object->transform();
    place->setPosition(view->position);
    // With this flag only the position comes from the view, and the copy keeps the scale and
    // rotation of its template.
    if (!view->notUpdateRotationAndRotation) {
      place->setLocalScale(view->scale);
      place->setRotation(view->rotation);
    }
    place->setParent(transform());
    // Reads the switches now rather than when loading began, as they may have changed meanwhile.
    object->setActive(view->IsOn());
    if (auto role = object->inChildren<BakeRoleController>(true)) {
      role->Init(0, 0);
      role->PlayAnim(AnimType::Idle, 0, AnimLayer::Layer0, true);
    }
    // Set before the callback, so that whoever is told finds a view that can already be refreshed
    // and animated.
    view->isCreate = true;
    view->loadCallBack();
    return true;
  });
}

bool DynamicViewManager::PreloadFinish() const { LUA_GET(PreloadFinish, _preloadCount == 0); }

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
  // Each added view gets a new group, which is on whatever isEnable says, since that switch
  // belongs to the view alone.
  auto group = DynamicGroupManager::Instance()->CreateNewObjGroup(true, position, rotation, scale);
  auto view = New<MapDynamicView>(group, isEnable, ++_viewId, path, keepsItsOwn);
  // Listed before loading starts, so that the view can be found by its id even if the model
  // arrives at once.
  dynamicViews->push_back(view);
  CreateView(view);
  return view;
}

void DynamicViewManager::SetViewEnable(int id, bool enable) {
  LUA_METHOD(SetViewEnable, id, enable);
  // The model itself changes at the next DoUpdate, or earlier if an animation is played on it.
  SwitchById(dynamicViews, id, &MapDynamicObject::isEnable, enable);
}
void DynamicViewManager::SetViewActive(int id, bool active) {
  LUA_METHOD(SetViewActive, id, active);
  SwitchById(dynamicViews, id, &MapDynamicObject::isActivie, active);
}

void DynamicViewManager::PlayViewAnim(int id, int aniType, const Delegate<void()>& finishCallBack) {
  LUA_METHOD(PlayViewAnim, id, aniType, finishCallBack);
  Delegate<void()> answer{this, [finishCallBack] {
                            auto level = ShootGameManager::InstanceIfAlive();
                            if (level && !level->IsOver())
                              finishCallBack();  // after the level nobody would hear of this end
                          }};
  // Several views may share the id. All of them play, but only the first that has a player carries
  // the answer, so with three such views finishCallBack is still called once.
  bool isAwaited = false;
  for (const auto& view : *dynamicViews) {
    if (view->id != id || !view->gameObj) continue;
    Refresh(*view);
    auto player = view->gameObj->get<ShootPreAniActionMgr>();
    if (!player) continue;
    player->PlaySkillIndex(aniType, isAwaited ? Delegate<void()>() : answer, false);
    isAwaited = true;
  }
  // With nothing to play the answer comes at once, so that a script waiting for the end can go on.
  if (!isAwaited) answer();
}

void DynamicViewManager::PlayBakeAnim(int id, int aniType, const Delegate<void()>& finishCallBack) {
  LUA_METHOD(PlayBakeAnim, id, aniType, finishCallBack);
  for (const auto& view : *dynamicViews) {
    if (view->id != id || !view->gameObj) continue;
    Refresh(*view);
    if (auto role = view->gameObj->inChildren<BakeRoleController>(true)) {
      role->PlayAnim(static_cast<AnimType>(aniType), 0, AnimLayer::Layer0, true);
    }
  }
  // Called as soon as the animations have been started, not when they end, and also when no view
  // has the id.
  finishCallBack();
}

Vec3 DynamicViewManager::GetWorldPosById(int id) const {
  LUA_METHOD(GetWorldPosById, id);
  Ref<MapDynamicView> view = FirstWithId(dynamicViews, id);
  if (!view) return {};
  // A loaded model may have moved, so its own position counts; before that the view's stored one
  // stands in. An unknown id gives the origin.
  return view->gameObj ? view->gameObj->transform()->position() : view->position;
}

void DynamicViewManager::DoUpdate() {
  LUA_METHOD(DoUpdate);
  for (const auto& view : *dynamicViews) Refresh(*view);
}

void DynamicViewManager::onDestroy() {
  LUA_METHOD(onDestroy);
  models_.clear();
  // The list belongs to the layout as well, so the views stay in it and only their models are
  // destroyed. A view whose model never loaded has nothing to lock.
  for (const auto& view : *dynamicViews) engine::destroy(view->gameObj.lock());
}

}  // namespace client::Vorn::ShootingGame

template class client::SceneSingleton<client::Vorn::ShootingGame::DynamicViewManager>;
