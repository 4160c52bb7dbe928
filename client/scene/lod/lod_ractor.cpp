/*
 * Turns a height into a level of detail and swaps an object's models to match. UpdateLod finds the
 * level, UpdateLodLv remembers that level's element in lastElement_ and starts its load, and
 * ShowElement clears the other models once the load reports back. Because loads end later and in
 * no fixed order, lastElement_ decides whether a finished one still counts. All models hang under
 * root_, which Start makes once and later lives reuse until Destroy. Start has to come before a
 * name is set, since it fills elements_.
 */
#include "client/scene/lod/lod_ractor.h"

#include <cmath>

#include "client/assets/asset_system.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/pools/node_object_manager.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/lod/detail_camera.h"
#include "client/scene/lod/lod_adapter_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::Transform;
using engine::Vec3;

namespace {

constexpr int levelCount = LodAdapterManager::levelCount;

// The level that holds at a height point. Each entry holds up to the next one.
int LevelFrom(const std::map<int, LodResChangeLODLV>& levels, int point) {
  // With entries at 0, 5 and 9, point 7 finds 9 as the first key above it, so the entry at 5
  // holds. A point below the first key, or an empty map, gives level 0, and std::prev never steps
  // before the beginning.
  auto above = levels.upper_bound(point);
  return above == levels.begin() ? 0 : static_cast<int>(std::prev(above)->second);
}

}  // namespace

LodRActor::LodRActor() { LUA_CONSTRUCTOR(LodRActor); }

int LodRActor::CurMapActorId() const { LUA_GET(CurMapActorId, mapActorId_); }
void LodRActor::CurMapActorId(int id) {
  LUA_SET(CurMapActorId, id);
  if (id == mapActorId_) return;
  // The flag is remembered so that the actor is taken off under its old kind and put back under
  // the new one, but only if it was registered before.
  bool available = available_;
  LodAvailable(false);  // LodAdapterManager knows the actor by its kind
  mapActorId_ = id;
  LodAvailable(available);
  if (id == -1) return;
  Ref<MapActor> kinds = MapConfigManager::Instance()->GetMapActor();
  levels_.clear();
  if (kinds) levels_ = kinds->GetMapActorLodResLv(id);
  // A known kind without height points is no error: its empty map means level 0. Only an unknown
  // kind is logged.
  if (!kinds || !kinds->IsExist(id, false)) {
    Logger::LogError("LodRActor:" + std::to_string(id) + " GetMapActorLodResLv failed");
  }
}

std::string LodRActor::LodAssetName() const { LUA_GET(LodAssetName, assetName_); }
void LodRActor::LodAssetName(const std::string& name) {
  LUA_SET(LodAssetName, name);
  if (name == assetName_) return;
  assetName_ = name;
  if (name.empty()) return Logger::LogError("SetLodAdapter assetName is null");
  ConfigLodElement();
}

void LodRActor::ConfigLodElement() {
  LUA_METHOD(ConfigLodElement);
  // The loop below indexes elements_ and files by the same level, so both must have levelCount
  // entries. Before Start and after Destroy elements_ is empty and this fails.
  if (LodCount != levelCount || std::ssize(elements_) != levelCount) {
    return Logger::LogError("CurRActor lod is not 3");
  }
  const auto& files = LodAdapterManager::Instance()->FilesOf(assetName_);
  // The loop climbs, so the last file found wins. Files for levels 0 and 2 alone give maxLevel_ 2,
  // and the gap at level 1 is marked by IsExist.
  maxLevel_ = 0;
  for (int level = 0; level < levelCount; ++level) {
    elements_[level]->LodAssetName(files[level].name);
    elements_[level]->GlobalQLod = static_cast<QualityLod>(level);
    elements_[level]->IsExist = files[level].exists;
    if (files[level].exists) maxLevel_ = level;
  }
}

bool LodRActor::LodAvailable() const { LUA_GET(LodAvailable, available_); }
void LodRActor::LodAvailable(bool available) {
  LUA_SET(LodAvailable, available);
  // The exchange stores the new flag in any case, so a repeated value does nothing. Without
  // elements the flag changes but the manager isn't told.
  if (available == std::exchange(available_, available) || elements_.empty()) return;
  if (!available) {
    // The manager may have gone before, at the world's end.
    Ref<LodAdapterManager> manager = LodAdapterManager::InstanceIfAlive();
    return manager ? manager->Unregister(Ref(this)) : void();
  }
  if (assetName_.empty() && target()) {
    return Logger::LogError(target()->name() +
                            " Available set failed, because _lodAssetName is null");
  }
  LodAdapterManager::Instance()->Register(Ref(this));
}

void LodRActor::ClearCurLodAsset() {
  LUA_METHOD(ClearCurLodAsset);
  LodCheckHeight = 0;
  // Must come before the id changes, or CurMapActorId would see a true flag and register the actor
  // again under -1.
  LodAvailable(false);
  // The -1 also makes the next CurMapActorId read its levels anew, even for the same kind as
  // before, since an equal id is ignored.
  CurMapActorId(-1);
  // Lets the next UpdateLodLv ask for a model even at the former level. Models that stand are left
  // alone here, and ShowElement clears them when the next one comes.
  lastElement_ = none;
}

// Levels of detail.

void LodRActor::UpdateLod() {
  LUA_METHOD(UpdateLod);
  // In the other mode the level from CalLodLv serves as the point that is looked up in levels_.
  bool byPoint = LodChangeMode == client::LodChangeMode::LodChange;
  int point = byPoint ? LodAdapterManager::Instance()->CurResLodId() : CalLodLv();
  // If levels_ says 2 but files exist for levels 0 and 1 alone, level 1 is asked for.
  UpdateLodLv(std::min(LevelFrom(levels_, point), maxLevel_));
}
void LodRActor::UpdateLod(int lodResId) {
  LUA_METHOD_N(2, UpdateLod, lodResId);
  // Without entries the actor keeps the model it has, whereas UpdateLod() would take level 0.
  if (!levels_.empty()) UpdateLodLv(LevelFrom(levels_, lodResId));
}

int LodRActor::CalLodLv() const {
  LUA_METHOD(CalLodLv);
  Ref<engine::Camera> camera = DetailCamera();
  // A camera at 50 with BoundHeight 5 and LodCheckHeight 5 counts as 40 high, which at a
  // LodDistance of 15 is 2.67 and so level 2, if maxLevel_ allows it. Without a camera the height
  // is 0, and a camera below the object is raised to 0, so the level can't be negative.
  float height = camera ? camera->transform()->position().y - BoundHeight - LodCheckHeight : 0;
  float level = engine::divide(std::max(0.0f, height), LodAdapterManager::Instance()->LodDistance);
  return std::min(engine::toInt(std::floor(level)), maxLevel_);
}

void LodRActor::UpdateLodLv(int level) {
  LUA_METHOD(UpdateLodLv, level);
  if (level < 0 || level >= std::ssize(elements_)) {
    return Logger::LogError(GetTargetName() + ".UpdateLodLv lodLv:" + std::to_string(level));
  }
  Ref<LodElement> element = elements_[level];
  // Asking again for the wanted level is cheap, whether its model stands or is still loading.
  if (lastElement_ == element) return;
  if (GameUtility::IsLoadAbModel() && !element->IsExist) {
    ConfigLodElement();  // the file may have been downloaded meanwhile
    // Returning before lastElement_ changes keeps the present model as the wanted one, and a later
    // call can try this level again.
    if (!element->IsExist) return;
  }
  // Set before LoadData, because ShowElement throws away a model whose element isn't lastElement_.
  lastElement_ = element;
  element->Root = root_;
  element->SetLocalScale(transAgent->localScale());  // also scales a model that still stands
  element->LoadData({this, [this, level] { ShowElement(level); }});
}

bool LodRActor::IsResReady() const {
  LUA_METHOD(IsResReady);
  return lastElement_ && lastElement_->IsThere();
}
bool LodRActor::ShowsFormer() const {
  LUA_METHOD(ShowsFormer);
  // While the wanted model loads, whatever hangs under root_ is taken for the former one.
  return lastElement_ && lastElement_->IsLoading() && root_ && root_->childCount() > 0;
}
void LodRActor::DropModels() {
  LUA_METHOD(DropModels);
  lastElement_ = none;
  // The loop runs over a copy, so it stays valid even if elements_ changes while the assets are
  // cleared.
  for (const Ref<LodElement>& element : std::vector(elements_)) element->JustClearAssets();
}

void LodRActor::StopLoading() {
  LUA_METHOD(StopLoading);
  // A model that already stands stays the wanted one. Forgetting a loading one lets ShowDownloaded
  // or the next UpdateLodLv ask for it again.
  if (lastElement_ && lastElement_->IsLoading()) lastElement_ = none;
  // Those of other heights may still be on their way, too.
  for (const Ref<LodElement>& element : elements_) {
    if (element->IsLoading()) element->JustClearAssets();
  }
}

void LodRActor::ShowDownloaded() {
  LUA_METHOD(ShowDownloaded);
  if (!lastElement_) UpdateLod();
}

void LodRActor::ShowElement(int level) {
  LUA_METHOD(ShowElement, level);
  if (elements_.empty()) return;  // whoever heard of the model has taken the actor away
  Ref<LodElement> element = elements_.at(level);
  // If level 1 was asked for and then level 2, the model of level 1 ends here when it arrives
  // late.
  if (element != lastElement_) return element->JustClearAssets();  // another model is wanted by now
  if (!element->Target) return OnResLoaded();  // the model can't be had, so the old one stays
  // The others go only now that the new model is there, so the object isn't blank during a load.
  for (const Ref<LodElement>& other : std::vector(elements_)) {
    if (other != element) other->JustClearAssets();
  }
  bool simple =
      GameUtility::GetGameResQuality() == static_cast<int>(ResDefine::ResQuality::Default_HD);
  if (simple && element->GlobalQLod == QualityLod::LOD1) element->HideEffect();
  OnResLoaded();
  // SetLayer reached just the children present at the time, so a model that came later needs the
  // layer again.
  if (layer_ != originLayer_) SetLayer(layer_);
  ShadowMananger::StillSceneChanged();
}

// The life of an object.

void LodRActor::Start() {
  LUA_METHOD(Start);
  // Disable keeps root_ and elements_, so a reused object skips this block. Its original layer is
  // therefore noted just once per root.
  if (!root_) {
    Ref<Transform> root = NodeObjectManager::Instance()->Spawn()->transform();
    root->setLocalPosition({});
    root_ = root;
    originLayer_ = layer_ = root->object()->layer();
    LodCount = LodAdapterManager::Instance()->GlobalLodCount;
    for (int i = 0; i < LodCount; ++i) elements_.push_back(New<LodElement>());
  }
  // Rotation and scales are reset, as the object's former life may have changed them.
  root_->setLocalRotation(engine::Quat::identity);
  // The models' scale and the root's scale multiply: models at 2 under a root at 0.5 look their
  // normal size. Both have to be reset.
  SetLocalScale(Vec3::one);
  root_->setLocalScale(Vec3::one);
  OnlyRActor::Start();
}

void LodRActor::Disable() {
  LUA_METHOD(Disable);
  // Start doesn't reset the layer of a root it reuses, so the layer is put back here.
  RecoveryLayer();
  OnlyRActor::Disable();
}

void LodRActor::Destroy() {
  LUA_METHOD(Destroy);
  // Has to run while elements_ is still filled, since LodAvailable returns early without elements
  // and the manager would keep the actor.
  ClearCurLodAsset();
  // The list is emptied before the first element is destroyed, so a ShowElement call from then on
  // finds no elements and returns.
  for (const Ref<LodElement>& element : std::exchange(elements_, {})) element->Destroy();
  if (root_) {
    // The root is given back without children, apart from the models.
    root_->detachChildren();
    NodeObjectManager::Instance()->Close(root_->object());
  }
  root_ = none;
  levels_.clear();
  assetName_.clear();
  OnlyRActor::Destroy();
}

void LodRActor::SetVisible(bool isVisible) {
  LUA_METHOD(SetVisible, isVisible);
  if (isVisible == std::exchange(isVisible_, isVisible) || !root_) return;
  // Hiding moves the root away rather than unloading the models, so its place must be saved before
  // the move overwrites it. GetPosition answers with the saved place meanwhile.
  if (!isVisible) lastPosition_ = root_->position();
  root_->setPosition(isVisible ? lastPosition_ : GameDefine::InvalidatePosition);
  ShadowMananger::StillSceneChanged();
}

Vec3 LodRActor::GetPosition() const {
  LUA_METHOD(GetPosition);
  if (!root_) return OnlyRActor::GetPosition();
  return isVisible_ ? root_->position() : lastPosition_;
}
engine::Quat LodRActor::GetRotation() const {
  LUA_METHOD(GetRotation);
  return root_ ? root_->rotation() : OnlyRActor::GetRotation();
}
engine::Quat LodRActor::GetLocalRotation() const {
  LUA_METHOD(GetLocalRotation);
  return root_ ? root_->localRotation() : OnlyRActor::GetLocalRotation();
}
Vec3 LodRActor::GetForward() const {
  LUA_METHOD(GetForward);
  return root_ ? root_->forward() : OnlyRActor::GetForward();
}

// Sizes the models alone, since the band of heights sizes their root.
void LodRActor::SetLocalScale(Vec3 scale) {
  LUA_METHOD(SetLocalScale, scale);
  // Kept in transAgent as well, from where UpdateLodLv passes it to the next element.
  transAgent->localScale(scale);
  if (lastElement_) lastElement_->SetLocalScale(scale);
  ShadowMananger::StillSceneChanged();
}

void LodRActor::SetLayer(int layer) {
  LUA_METHOD(SetLayer, layer);
  layer_ = layer;
  if (root_) GameUtility::SetAllLayer(root_->object(), layer);
}
void LodRActor::RecoveryLayer() {
  LUA_METHOD(RecoveryLayer);
  if (layer_ != originLayer_) SetLayer(originLayer_);
}

}  // namespace client
