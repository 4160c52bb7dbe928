/*
 * Builds a quad tree over a piece of ground and finds the bodies in it. Nodes hold only indexes,
 * so whoever adds or searches passes a function that turns an index into its body. AddBody fills a
 * leaf until it must split; Split then hands the bodies to four children, and later ones are
 * passed down to them. New children come from MapSTreePool.
 */
#include "client/world/map/data/map_stree.h"

namespace client {

using engine::Rect;

MapSTree::MapSTree() { LUA_CONSTRUCTOR(MapSTree); }

MapSTree::MapSTree(Rect bounds, int maxBodiesPerNode, int maxLevel)
    : QuadNode(bounds, maxBodiesPerNode, maxLevel) {
  LUA_CONSTRUCTOR_N(2, MapSTree, bounds, maxBodiesPerNode, maxLevel);
}

MapSTree::MapSTree(Rect bounds, const Ref<MapSTree>& parent) : QuadNode(bounds, parent) {
  LUA_CONSTRUCTOR_N(3, MapSTree, bounds, parent);
}

std::vector<int> MapSTree::GetBodiesThreadSafe(Rect rect) const {
  LUA_METHOD(GetBodiesThreadSafe, rect);
  return BodiesOn(On(rect));
}

void MapSTree::GetEmptyBodies(Rect rect, std::vector<std::string>& bodies,
                              const BodySource& GetBodyByIndex) const {
  LUA_METHOD(GetEmptyBodies, rect, bodies, GetBodyByIndex);
  EachLeaf(On(rect), [&](const QuadNode& leaf) {
    for (int index : leaf.Bodies) {
      Ref<MapSTreeBody> body = GetBodyByIndex(index);
      // On answers whole leaves, so each body's own ground has to be compared with the rectangle
      // as well.
      if (!body || !body->AData.IsEmpty || !body->AData.Ground().overlaps(rect)) continue;
      bodies.push_back(body->AData.UserData);
    }
  });
}

void MapSTree::AddBody(int bodyIdx, const BodySource& GetBodyByIndex, bool isPostProcess,
                       bool isWater) {
  LUA_METHOD(AddBody, bodyIdx, GetBodyByIndex, isPostProcess, isWater);
  if (!ChildA) {
    // Keeps an index from standing twice in the same leaf, though several leaves may hold it.
    if (std::find(Bodies.begin(), Bodies.end(), bodyIdx) == Bodies.end()) Bodies.push_back(bodyIdx);
    // Bodies added in post-processing never split a leaf, however many it holds.
    if (!isPostProcess && MustSplit()) Split(GetBodyByIndex);
    return;
  }
  // From here on the body itself is needed, so the source must know the index; a leaf that doesn't
  // split takes it unseen.
  const ActorData data = GetBodyByIndex(bodyIdx)->AData;
  // Water and bodies without bounds go by their position into a single quadrant. The others go
  // into every leaf that their bounds touch, so that a search finds them from each side.
  if (isWater || !data.IsUseBounds) {
    GetQuadrant({data.Position.x, data.Position.z})
        ->AddBody(bodyIdx, GetBodyByIndex, isPostProcess, isWater);
    return;
  }
  // The leaves are listed before the first body is added, so a leaf that splits meanwhile doesn't
  // disturb the loop.
  for (const Ref<MapSTree>& leaf : GetQuadrantWithBounds(data.ActorBounds)) {
    leaf->AddBody(bodyIdx, GetBodyByIndex, isPostProcess, false);
  }
}

void MapSTree::Split(const BodySource& GetBodyByIndex) {
  LUA_METHOD(Split, GetBodyByIndex);
  // The children have to exist before GetQuadrant can choose among them, and from then on this
  // node no longer counts as a leaf.
  Quarter([this](Rect square) { return MapSTreePool::GetQuadTree(square, Ref(this)); });
  while (!Bodies.empty()) {
    int last = Bodies.back();
    engine::Vec3 place = GetBodyByIndex(last)->AData.Position;
    // A child may split in turn if too many bodies fall into it.
    GetQuadrant({place.x, place.z})->AddBody(last, GetBodyByIndex, false, false);
    Bodies.pop_back();
  }
}

std::vector<Ref<MapSTree>> MapSTree::GetQuadrantWithBounds(Rect bounds) {
  LUA_METHOD(GetQuadrantWithBounds, bounds);
  // A leaf answers itself without comparing the bounds; that was done by its parent, and a root
  // without children takes everything.
  if (!ChildA) return {Ref<MapSTree>(this)};
  std::vector<Ref<MapSTree>> leaves;
  for (const Ref<MapSTree>* child : Children()) {
    if (!(*child)->Bounds.overlaps(bounds)) continue;
    for (Ref<MapSTree>& leaf : (*child)->GetQuadrantWithBounds(bounds)) leaves.push_back(leaf);
  }
  return leaves;
}

void MapSTreePool::Init() { LUA_STATIC(MapSTreePool, Init); }

Ref<MapSTree> MapSTreePool::GetQuadTree(Rect bounds, const Ref<MapSTree>& parent) {
  LUA_STATIC(MapSTreePool, GetQuadTree, bounds, parent);
  return New<MapSTree>(bounds, parent);
}

void MapSTreePool::PoolQuadTree(const Ref<MapSTree>& tree) {
  LUA_STATIC(MapSTreePool, PoolQuadTree, tree);
  // The node is only emptied, not kept for later: GetQuadTree makes a new one each time.
  if (tree) tree->Clear();
}

REGISTER_TYPE(MapSTree);

}  // namespace client

// Creates the code of the QuadNode members for MapSTree here, where that class is fully known.
template class client::QuadNode<client::MapSTree, int>;
