#include "client/world/map/data/map_stree.h"

#include "engine/base/record.h"
#include "engine/frame/debug.h"

namespace client {

using engine::Rect;
using engine::Vec2;

MapSTree::MapSTree() { LUA_CONSTRUCTOR(MapSTree); }

MapSTree::MapSTree(Rect bounds, int maxBodiesPerNode, int maxLevel)
    : Bounds(bounds), MaxBodiesPerNode(maxBodiesPerNode), MaxLevel(maxLevel) {
  LUA_CONSTRUCTOR_N(2, MapSTree, bounds, maxBodiesPerNode, maxLevel);
}

MapSTree::MapSTree(Rect bounds, const Ref<MapSTree>& parent)
    : Bounds(bounds),
      Parent(parent),
      MaxBodiesPerNode(parent->MaxBodiesPerNode),
      MaxLevel(parent->MaxLevel),
      CurLevel(parent->CurLevel + 1) {
  LUA_CONSTRUCTOR_N(3, MapSTree, bounds, parent);
}

std::vector<int> MapSTree::GetBodies(Vec2 point, float radius) const {
  LUA_METHOD(GetBodies, point, radius);
  std::vector<int> found;
  EachLeaf([&](const MapSTree& node) { return node.ContainsCircle(point, radius); },
           [&](const MapSTree& leaf) {
             found.insert(found.end(), leaf.Bodies.begin(), leaf.Bodies.end());
           });
  return found;
}

std::vector<int> MapSTree::GetBodies(Rect rect) const {
  LUA_METHOD_N(2, GetBodies, rect);
  return GetBodiesThreadSafe(rect);
}

std::vector<int> MapSTree::GetBodiesThreadSafe(Rect rect) const {
  LUA_METHOD(GetBodiesThreadSafe, rect);
  std::vector<int> found;
  EachLeaf(On(rect), [&](const MapSTree& leaf) {
    found.insert(found.end(), leaf.Bodies.begin(), leaf.Bodies.end());
  });
  return found;
}

void MapSTree::GetEmptyBodies(Rect rect, std::vector<std::string>& bodies,
                              const BodySource& GetBodyByIndex) const {
  LUA_METHOD(GetEmptyBodies, rect, bodies, GetBodyByIndex);
  EachLeaf(On(rect), [&](const MapSTree& leaf) {
    for (int index : leaf.Bodies) {
      Ref<MapSTreeBody> body = GetBodyByIndex(index);
      if (!body || !body->AData.IsEmpty || !body->AData.Ground().overlaps(rect)) continue;
      bodies.push_back(body->AData.UserData);
    }
  });
}

void MapSTree::AddBody(int bodyIdx, const BodySource& GetBodyByIndex, bool isPostProcess,
                       bool isWater) {
  LUA_METHOD(AddBody, bodyIdx, GetBodyByIndex, isPostProcess, isWater);
  if (!ChildA) {
    if (std::find(Bodies.begin(), Bodies.end(), bodyIdx) == Bodies.end()) Bodies.push_back(bodyIdx);
    bool isFull = Bodies.size() > static_cast<size_t>(MaxBodiesPerNode);
    bool canSplit = CurLevel < MaxLevel && Bounds.width > 0;  // many may lie in one place
    if (!isPostProcess && isFull && canSplit) Split(GetBodyByIndex);
    return;
  }
  const ActorData data = GetBodyByIndex(bodyIdx)->AData;
  if (isWater || !data.IsUseBounds) {
    GetQuadrant({data.Position.x, data.Position.z})
        ->AddBody(bodyIdx, GetBodyByIndex, isPostProcess, isWater);
    return;
  }
  for (const Ref<MapSTree>& leaf : GetQuadrantWithBounds(data.ActorBounds)) {
    leaf->AddBody(bodyIdx, GetBodyByIndex, isPostProcess, false);
  }
}

void MapSTree::Split(const BodySource& GetBodyByIndex) {
  LUA_METHOD(Split, GetBodyByIndex);
  float width = Bounds.width / 2, height = Bounds.height / 2;
  auto square = [&](float x, float y) {
    return MapSTreePool::GetQuadTree({x, y, width, height}, Ref<MapSTree>(this));
  };
  ChildA = square(Bounds.x, Bounds.y);
  ChildB = square(Bounds.x + width, Bounds.y);
  ChildC = square(Bounds.x + width, Bounds.y + height);
  ChildD = square(Bounds.x, Bounds.y + height);
  while (!Bodies.empty()) {
    int last = Bodies.back();
    engine::Vec3 place = GetBodyByIndex(last)->AData.Position;
    GetQuadrant({place.x, place.z})->AddBody(last, GetBodyByIndex, false, false);
    Bodies.pop_back();
  }
}

Ref<MapSTree> MapSTree::GetQuadrant(Vec2 point) const {
  LUA_METHOD(GetQuadrant, point);
  Vec2 center = Bounds.center();
  if (point.x > center.x) return point.y > center.y ? ChildC : ChildB;
  return point.y > center.y ? ChildD : ChildA;
}

std::vector<Ref<MapSTree>> MapSTree::GetQuadrantWithBounds(Rect bounds) {
  LUA_METHOD(GetQuadrantWithBounds, bounds);
  if (!ChildA) return {Ref<MapSTree>(this)};
  std::vector<Ref<MapSTree>> leaves;
  for (const Ref<MapSTree>& child : {ChildA, ChildB, ChildC, ChildD}) {
    if (!child->Bounds.overlaps(bounds)) continue;
    for (Ref<MapSTree>& leaf : child->GetQuadrantWithBounds(bounds)) leaves.push_back(leaf);
  }
  return leaves;
}

bool MapSTree::ContainsCircle(Vec2 circleCenter, float radius) const {
  LUA_METHOD(ContainsCircle, circleCenter, radius);
  float halfWidth = Bounds.width / 2, halfHeight = Bounds.height / 2;
  Vec2 center = Bounds.center();
  float x = std::abs(circleCenter.x - center.x), y = std::abs(circleCenter.y - center.y);
  if (x > halfWidth + radius || y > halfHeight + radius) return false;
  if (x <= halfWidth || y <= halfHeight) return true;
  double overX = x - halfWidth, overY = y - halfHeight;
  return overX * overX + overY * overY <= radius * radius;
}

bool MapSTree::ContainsRect(Rect rect) const {
  LUA_METHOD(ContainsRect, rect);
  return Bounds.overlaps(rect);
}

void MapSTree::Clear() {
  LUA_METHOD(Clear);
  ChildA = ChildB = ChildC = ChildD = none;
  Bodies.clear();
}

void MapSTree::DrawGizmos() const {
  LUA_METHOD(DrawGizmos);
  for (const Ref<MapSTree>* child : {&ChildA, &ChildB, &ChildC, &ChildD}) {
    if (*child) (*child)->DrawGizmos();
  }
  constexpr float height = 0.1f;
  constexpr engine::Color yellow{1, 0.92f, 0.016f, 1};
  const engine::Vec3 corners[] = {{Bounds.x, height, Bounds.y},
                                  {Bounds.right(), height, Bounds.y},
                                  {Bounds.right(), height, Bounds.top()},
                                  {Bounds.x, height, Bounds.top()}};
  for (int i = 0; i < 4; ++i) {
    engine::DebugDisplay::line({corners[i], corners[(i + 1) % 4], yellow});
  }
}

void MapSTreePool::Init() { LUA_STATIC(MapSTreePool, Init); }

Ref<MapSTree> MapSTreePool::GetQuadTree(Rect bounds, const Ref<MapSTree>& parent) {
  LUA_STATIC(MapSTreePool, GetQuadTree, bounds, parent);
  return New<MapSTree>(bounds, parent);
}

void MapSTreePool::PoolQuadTree(const Ref<MapSTree>& tree) {
  LUA_STATIC(MapSTreePool, PoolQuadTree, tree);
  if (tree) tree->Clear();
}

REGISTER_TYPE(MapSTree);

}  // namespace client
