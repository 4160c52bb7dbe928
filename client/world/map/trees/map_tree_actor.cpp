/*
 * Shows a map actor either with its own model, named by TargetName, or with a replacement, named
 * by LastReplacePrefabName. ProcessLodRet chooses between them and sets the scale, and both ways
 * end in Load, which changes the asset only when the name differs. While the actor is hidden, only
 * the names are noted, and LoadRes fetches the right model once it is seen again. Visibility joins
 * two conditions, the wish of the level of detail and the fog.
 */
#include "client/world/map/trees/map_tree_actor.h"

#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/lod/lod_manager.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::Transform;
using engine::Vec3;

MapTreeActor::MapTreeActor() { LUA_CONSTRUCTOR(MapTreeActor); }

// A replacement goes before the actor's own model. With both names empty nothing is loaded.
void MapTreeActor::LoadRes() {
  LUA_METHOD(LoadRes);
  if (!isVisible_) return;
  if (!LastReplacePrefabName.empty()) {
    LoadReplaceRes();
  } else if (!TargetName.empty()) {
    LoadNormalRes();
  }
}
void MapTreeActor::LoadReplaceRes() {
  LUA_METHOD(LoadReplaceRes);
  Load(LastReplacePrefabName, ReplaceMapActorId);
}
void MapTreeActor::LoadNormalRes() {
  LUA_METHOD(LoadNormalRes);
  Load(TargetName, MapActorId);
}
void MapTreeActor::Load(const std::string& name, int mapActorId) {
  LUA_METHOD(Load, name, mapActorId);
  bool isOther = !name.empty() && LodAssetName() != name;
  // The first load after Start drops the models left from before, unless the wanted one is already
  // in place and ready. The exchange stands first so that the flag falls in either case, and later
  // loads in this life can keep the former model.
  if (std::exchange(isNewHere_, false) && (isOther || !IsResReady())) DropModels();
  if (isOther) {
    ClearCurLodAsset();
    CurMapActorId(mapActorId);
    LodAssetName(name);
    LodAvailable(isVisible_);
  }
  UpdateLod();
}

void MapTreeActor::AdjustCurLod() {
  LUA_METHOD(AdjustCurLod);
  LodManager::Instance()->CalLodCurBehavious(Ref(this));
}

void MapTreeActor::ProcessLodRet(const Ref<ActionReslut>& result) {
  LUA_METHOD(ProcessLodRet, result);
  // The rules have taken the actor away, and MapTreeManager doesn't know.
  if (IsDestroyed()) return;
  if (result->ReplaceTargetName.empty()) {
    RecoveryTarget();
  } else {
    ReplaceTarget(result->ReplaceTargetName, result->ReplaceMapActorId);
  }
  // Comes after the change of model, because SetRootScale asks whether the former one still shows.
  SetRootScale(Vec3::one * result->Scale);
}

void MapTreeActor::ReplaceTarget(const std::string& path, int mapActorId) {
  LUA_METHOD(ReplaceTarget, path, mapActorId);
  // Only the path is compared: the same path with another id changes nothing.
  if (path == LastReplacePrefabName) return;
  LastReplacePrefabName = path;
  ReplaceMapActorId = mapActorId;
  if (isVisible_ && !path.empty()) LoadReplaceRes();
}
void MapTreeActor::RecoveryTarget() {
  LUA_METHOD(RecoveryTarget);
  LastReplacePrefabName.clear();
  ReplaceMapActorId = -1;
  if (isVisible_) LoadNormalRes();
}

// A single tree that only stands until the wood's model has come doesn't grow to a wood's size.
void MapTreeActor::SetRootScale(Vec3 scale) {
  LUA_METHOD(SetRootScale, scale);
  // Kept even if it can't be applied yet. When the root is at 1 and 3 is asked for while the
  // former model shows, the root stays at 1 and OnResLoaded asks again with 3. Shrinking is
  // applied at once.
  rootScale_ = scale;
  if (!root_) return;
  bool grows = scale.x > root_->localScale().x;
  if (!grows || !ShowsFormer()) root_->setLocalScale(scale);
  MoveShadow();
}
void MapTreeActor::OnResLoaded() {
  LUA_METHOD(OnResLoaded);
  SetRootScale(rootScale_);
  LodRActor::OnResLoaded();
}

void MapTreeActor::LodUpdateVisible(bool isVisible) {
  LUA_METHOD(LodUpdateVisible, isVisible);
  // The wish is stored without regard to the fog, so that CheckLodVisible can apply it again after
  // IsFogHide has changed.
  lodVisible_ = isVisible;
  SetVisible(isVisible);
  if (!isVisible_) return;  // the fog may hide the actor all the same
  LoadRes();
  LodAvailable(true);
}
void MapTreeActor::CheckLodVisible() {
  LUA_METHOD(CheckLodVisible);
  LodUpdateVisible(lodVisible_);
}

void MapTreeActor::SetVisible(bool isVisible) {
  LUA_METHOD(SetVisible, isVisible);
  isVisible = isVisible && !IsFogHide;
  // Must be worked out before the base call, which changes isVisible_.
  bool returns = isVisible && !isVisible_;
  LodRActor::SetVisible(isVisible);
  // An actor that has no asset yet gets its first load from LodUpdateVisible, not from here.
  if (!root_ || LodAssetName().empty()) return;
  LodAvailable(isVisible);
  if (returns) LoadRes();  // loads the model that the actor missed while hidden
}

void MapTreeActor::Start() {
  LUA_METHOD(Start);
  // Set before the base class starts, so that a load begun from there already counts as the first
  // of this life.
  isNewHere_ = true;
  rootScale_ = Vec3::one;
  LodRActor::Start();
}

// The model names outlast this call and are cleared only in Destroy, so an actor that is enabled
// again still knows what to load.
void MapTreeActor::Disable() {
  LUA_METHOD(Disable);
  LodRActor::Disable();
  LodAvailable(false);
  IsFogHide = false;
}

void MapTreeActor::Destroy() {
  LUA_METHOD(Destroy);
  LodRActor::Destroy();
  TargetName.clear();
  LastReplacePrefabName.clear();
  MapActorId = ReplaceMapActorId = -1;
  IsFogHide = false;
}

void MapTreeActor::SetPosition(Vec3 pos, bool isLocal) {
  LUA_METHOD(SetPosition, pos, isLocal);
  if (!root_) return;
  // Remembered first, since the next call changes isVisible_. The base version of SetVisible is
  // used on purpose: the override would apply the fog and might load a model.
  bool isHidden = !isVisible_;
  if (isHidden) LodRActor::SetVisible(true);  // brings the actor back from where hidden actors wait
  isLocal ? root_->setLocalPosition(pos) : root_->setPosition(pos);
  if (isHidden) LodRActor::SetVisible(false);
  MoveShadow();
}
void MapTreeActor::SetRotation(engine::Quat rot) {
  LUA_METHOD(SetRotation, rot);
  if (root_) root_->setRotation(rot);
  MoveShadow();
}
void MapTreeActor::SetLocalRotation(engine::Quat rot) {
  LUA_METHOD(SetLocalRotation, rot);
  if (root_) root_->setLocalRotation(rot);
  MoveShadow();
}
// Shadows of still things are kept, so a setter that moves, turns or scales the root has to call
// this, or the old shadow stays.
void MapTreeActor::MoveShadow() {
  LUA_METHOD(MoveShadow);
  ShadowMananger::StillSceneChanged();
}

void MapTreeActor::SetTargetRoot(const Ref<Transform>& parent) {
  LUA_METHOD(SetTargetRoot, parent);
  if (root_) root_->setParent(parent);
  // Remembered apart from the root, so that GetTargetRoot can answer while there is none.
  parent_ = parent;
}
Ref<Transform> MapTreeActor::GetTargetRoot() const {
  LUA_METHOD(GetTargetRoot);
  return root_ ? root_->parent() : parent_.lock();
}

// Names the scene object only. TargetName, which selects the model, is not touched.
void MapTreeActor::SetTargetName(const std::string& name) {
  LUA_METHOD(SetTargetName, name);
  if (root_) root_->object()->setName(name);
  transformName_ = name;
}
std::string MapTreeActor::GetTargetName() const {
  LUA_METHOD(GetTargetName);
  return root_ ? root_->name() : transformName_;
}

}  // namespace client
