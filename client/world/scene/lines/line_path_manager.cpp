/*
 * Keeps the lines that show by uid, in one set for marches and one for previews, each with its own
 * pool and root. DrawPath draws a living line anew or takes one from the pool, and DeletePath
 * gives it back. Tick passes the time on to the living lines of both sets.
 */
#include "client/world/scene/lines/line_path_manager.h"

#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;
using engine::Vec2;

namespace {

// Made at the first request, and again if the object has gone since.
Ref<Transform> Kept(Weak<Transform>& root, const std::string& name) {
  if (!root) root = engine::createKept(name)->transform();
  return root;
}

bool IsPreview(int lineType) { return lineType == static_cast<int>(MarchLineType::PreLookLine); }

}  // namespace

// Leaves `alive` as it is, so the caller must remove the line there. That lets Clear walk the map
// while giving back.
void LinePathManager::Lines::GiveBack(const Ref<LinePathActor>& line) const {
  line->Disable();
  pool->Close(line);
}

void LinePathManager::Lines::Clear() {
  for (const auto& [uid, line] : alive) GiveBack(line);
  alive.clear();
}

LinePathManager::Lines& LinePathManager::Of(int lineType) {
  return IsPreview(lineType) ? previews_ : marches_;
}

void LinePathManager::DrawPath(int64_t uid, int tid, const std::vector<Vec2>& pos, float yOffect,
                               int lineType, int arrowType, float scale, float moveSpeed,
                               float escapleTime) {
  LUA_METHOD(DrawPath, uid, tid, pos, yOffect, lineType, arrowType, scale, moveSpeed, escapleTime);
  if (pos.size() == 1) TellDoubt("A way of one point leads nowhere, and isn't drawn");
  if (pos.size() < 2) return;
  Lines& lines = Of(lineType);
  const Ref<LinePathActor>* known = lines.alive.find(uid);
  Ref<LinePathActor> line = known ? *known : none;
  // Spwan tells whether the line is new. Only then does it need a parent, which must be set before
  // Start loads the model below it.
  if (!line && lines.pool->Spwan(line)) {
    line->SetParentTrans(IsPreview(lineType) ? PreLinePathRoot() : LinePathRoot());
    line->Start();
  } else if (!known) {
    // A line from the pool keeps its parent and model.
    line->Enable();
  }
  // Entered before drawing, so that DeletePath finds the line if DrawLine refuses.
  lines.alive[uid] = line;
  if (!line->DrawLine(lineType, uid, pos, yOffect, arrowType, scale, moveSpeed, escapleTime)) {
    DeletePath(uid, lineType);
  }
}

// The kind only chooses between marches and previews: a line drawn as SelfMarchLine also goes with
// UnionMarchLine.
void LinePathManager::DeletePath(int64_t uid, int matchType) {
  LUA_METHOD(DeletePath, uid, matchType);
  Lines& lines = Of(matchType);
  const Ref<LinePathActor>* known = lines.alive.find(uid);
  if (!known) return;
  // Holds the line itself, since `known` points into the map and is no good after the erase.
  Ref<LinePathActor> line = *known;
  lines.alive.erase(uid);
  lines.GiveBack(line);
}

void LinePathManager::DeleteAllPath() {
  LUA_METHOD(DeleteAllPath);
  marches_.Clear();
  previews_.Clear();
}

Ref<Transform> LinePathManager::LinePathRoot() const {
  LUA_GET(LinePathRoot);
  return Kept(linePathRoot_, "LinePaths");
}
Ref<Transform> LinePathManager::PreLinePathRoot() const {
  LUA_GET(PreLinePathRoot);
  return Kept(preLinePathRoot_, "PreLinePaths");
}

void LinePathManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  for (const auto& [uid, line] : marches_.alive) line->Tick(deltaTime);
  for (const auto& [uid, line] : previews_.alive) line->Tick(deltaTime);
}

void LinePathManager::Destroy() {
  LUA_METHOD(Destroy);
  // Living lines go back first, so that the pools have them when they are destroyed.
  DeleteAllPath();
  marches_.pool->Destroy();
  previews_.pool->Destroy();
  // Reads the members, because the getters would create a root that was never needed.
  for (const Weak<Transform>& root : {linePathRoot_, preLinePathRoot_}) {
    if (root) engine::destroy(root->object());
  }
}

}  // namespace client

template class client::ManagerBase<client::LinePathManager>;
template class client::ModuleManager<client::LinePathManager>;
