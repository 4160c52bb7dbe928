/*
 * Runs each mark as a pair, an LMark with its state and an RMark that shows it, both from pools
 * and found by one uid. SpawnMark fills and joins the two, and the casts lead from a touched
 * object back to the LMark. The camera's height comes by message and is also looked up at each
 * Tick; either way ScaleMarks stores it and passes it to the living views.
 */
#include "client/world/scene/marks/mark_manager.h"

#include "client/core/manager_bodies.h"
#include "client/scene/camera_messages.h"
#include "client/scene/lod/detail_camera.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;
using engine::Vec3;

void MarkManager::Made() {
  LUA_METHOD(Made);
  root_ = engine::createObject("RMarks")->transform();
  EventManager::Instance()->AddListener(EEventType::OnCameraLodChange,
                                        {this, &MarkManager::OnCameraLodChange});
}

Ref<LMark> MarkManager::SpawnMark(int64_t uid, int tabId, engine::Vec2 pos, int markType,
                                  bool isPlaceState) {
  LUA_METHOD(SpawnMark, uid, tabId, pos, markType, isPlaceState);
  if (Ref<LMark> known = marks_.Find(uid)) return known;
  Vec3 place{pos.x, 0, pos.y};
  Ref<LMark> mark;
  bool isNew = marks_.logicPool->Spwan(mark);
  // A mark from the pool may still carry the values of its last use, so they are set anew before
  // Start or Enable.
  mark->ID(tabId);
  mark->Uid = uid;
  mark->TabId = tabId;
  mark->bPlacing = isPlaceState;
  mark->MarkType = markType;
  mark->SetCurPosition(place, false);
  isNew ? mark->Start() : mark->Enable();

  Ref<RMark> view;
  isNew = marks_.renderPool->Spwan(0, view);
  view->LogicActor(mark);
  view->SetParent(root_);
  view->SetTargetName("rMark_" + std::to_string(uid));
  view->SetPosition(place);
  // ScaleMarks reaches only living views, and Tick calls it only on a change, so a new view must
  // get the present height here.
  view->SetMarkScale(curFov_);
  marks_.Add(uid, mark, view);  // the rules, which now hear of the mark, find it and may delete it
  isNew ? view->Start() : view->Enable();
  return mark;
}

// Builds a new map at each call; changing it doesn't add or remove marks.
OrderedMap<int64_t, Ref<RMark>> MarkManager::_aliveRMarks() const {
  LUA_GET(_aliveRMarks);
  OrderedMap<int64_t, Ref<RMark>> views;
  for (const auto& [uid, mark] : marks_.alive) views[uid] = mark.render;
  return views;
}

void MarkManager::DeleteMark(int64_t uid) {
  LUA_METHOD(DeleteMark, uid);
  marks_.Delete(uid);
}

Vec3 MarkManager::GetMarkWorldPos(int64_t uid) const {
  LUA_METHOD(GetMarkWorldPos, uid);
  Ref<RMark> view = marks_.FindView(uid);
  return view ? view->GetWorldPos() : Vec3();
}
Vec3 MarkManager::GetMarkBandPos(int64_t uid) const {
  LUA_METHOD(GetMarkBandPos, uid);
  Ref<RMark> view = marks_.FindView(uid);
  return view ? view->GetBandPos() : Vec3();
}

void MarkManager::OnCameraLodChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnCameraLodChange, msg);
  ScaleMarks(refCast<LodChangeMessage>(msg)->CurFovVal);
}
void MarkManager::ScaleMarks(float progress) {
  LUA_METHOD(ScaleMarks, progress);
  curFov_ = progress;
  for (const auto& [uid, mark] : marks_.alive) mark.render->SetMarkScale(curFov_);
}

bool MarkManager::OnCast(const Ref<SceneObject>& go, Out<Ref<LActor>> castLMark) {
  LUA_METHOD(OnCast, go, castLMark);
  auto mark = marks_.Hit(go);
  bool isHit = mark && mark->render->IsMarkCanCast();
  // A hit counts only if the view agrees to be touched. Otherwise the result is cleared, so that
  // the caller doesn't keep an older mark.
  castLMark = isHit ? mark->logic : none;
  return isHit;
}

// Adds the marks among `go` to the list, which should come empty, because the final answer looks
// at its whole content. Without `bRayCastAll` the search stops at the first hit.
bool MarkManager::OnCastArrar(const std::vector<Ref<SceneObject>>& go,
                              std::vector<Ref<LActor>>& outActorList, Out<int> index, Vec3 worldPos,
                              bool bRayCastAll) {
  LUA_METHOD(OnCastArrar, go, outActorList, index, worldPos, bRayCastAll);
  for (size_t i = 0; i < go.size(); ++i) {
    Ref<LActor> mark;
    if (!OnCast(go[i], mark)) continue;
    outActorList.push_back(mark);
    index = static_cast<int>(i);
    if (!bRayCastAll) return true;
  }
  // For a ground and two marks, a single cast gives index 1, the place of the first mark in `go`.
  // A cast for all gives both marks and index 0, and -1 stands for none.
  index = outActorList.empty() ? -1 : 0;
  return !outActorList.empty();
}

void MarkManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  std::optional<NearHeight> near = HeightFromNear();
  // Without a height the marks keep their scale, and an unchanged one spares the walk over all
  // views.
  if (near && near->share != curFov_) ScaleMarks(near->share);
  for (const auto& [uid, mark] : marks_.alive) mark.render->Tick(deltaTime);
}

void MarkManager::Update() {
  LUA_METHOD(Update);
  for (const auto& [uid, mark] : marks_.alive) mark.render->Update();
}

void MarkManager::Destroy() {
  LUA_METHOD(Destroy);
  if (root_) engine::destroy(root_->object());
  marks_.Destroy();
}

}  // namespace client

template class client::ManagerBase<client::MarkManager>;
template class client::ModuleManager<client::MarkManager>;
