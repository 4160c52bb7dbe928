/*
 * Links the stored nodes of a block's trees, chooses the tree for one level of detail and answers
 * which bodies a rectangle touches. Deserialize has to come first: it takes over what the base
 * tree shares, gathers the ground and identity of bodies as sights, and links the tree.
 * GetBodiesAndGuids reads these sights instead of the bodies, and skips those marked in the shared
 * list of ignored ones. BodyAt turns an index into a body and copies a shared one only when it is
 * asked for; Destroy hands these copies back to the pool.
 */
#include "client/world/map/data/map_quad_tree.h"

#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/trees/map_tree_actor.h"
#include "engine/base/log.h"

namespace client {

using engine::Rect;
using engine::Vec2;

namespace {

// Adds all nodes below one to the list, in which that one is the last.
void ListBelow(const MapSTree& parent, std::vector<Ref<MapSTree>>& nodes) {
  // Has to be read before the loop, because the list grows with each child and its last entry is
  // then another node.
  int place = static_cast<int>(nodes.size()) - 1;
  for (const Ref<MapSTree>& child : {parent.ChildA, parent.ChildB, parent.ChildC, parent.ChildD}) {
    if (!child) continue;
    child->ParentIdx = place;
    nodes.push_back(child);
    ListBelow(*child, nodes);
  }
}

// Bodies that were stored without a size are as large as made, and those without an identity get
// one by their place.
void Complete(ActorData& data) {
  if (data.Scale == engine::Vec3()) data.Scale = engine::Vec3::one;
}
void Complete(const std::vector<Ref<MapSTreeBody>>& bodies, uint32_t identity) {
  for (const Ref<MapSTreeBody>& body : bodies) {
    if (body) Complete(body->AData);
    if (body && body->GUIDHash == 0) body->GUIDHash = identity;
    // Counts on for empty slots and for bodies that have an identity, so the third body gets the
    // first number plus 2 whatever stands before it.
    ++identity;
  }
}

}  // namespace

// Damaged data may have linked nodes in a circle, which would keep itself in memory.
MapSTreeLod::~MapSTreeLod() {
  if (!IsDeserialized) return;
  for (const Ref<MapSTree>& node : MapSTreeNodes) {
    if (node) node->ChildA = node->ChildB = node->ChildC = node->ChildD = none;
  }
}

void MapSTreeLod::Link(const std::string& owner, int mapNum) {
  LUA_METHOD(Link, owner, mapNum);
  // Blocks that copy a base tree share this object, so a later call must not attach the nodes a
  // second time.
  if (IsDeserialized || MapSTreeNodes.empty()) return;
  IsDeserialized = true;
  TreeRoot = MapSTreeNodes[0];
  for (size_t i = 1; i < MapSTreeNodes.size(); ++i) {
    const Ref<MapSTree>& node = MapSTreeNodes[i];
    // A parent of 0 or less means the root, which is node 0. A missing node ends up here as well
    // and is turned down by the next test.
    size_t parent = node && node->ParentIdx > 0 ? static_cast<size_t>(node->ParentIdx) : 0;
    bool fits = node && parent < MapSTreeNodes.size() && parent != i && MapSTreeNodes[parent];
    if (fits && MapSTreeNodes[parent]->Attach(node)) continue;
    engine::Log::error("Deserialize failed:" + std::to_string(mapNum) + " (" + owner + ", node " +
                       std::to_string(i) + ")");
  }
  // Only now are all children in place; the flat lists are made once and don't follow later
  // changes to the nodes.
  if (TreeRoot) Flatten(TreeRoot);
}

void MapSTreeLod::ListNodes() {
  LUA_METHOD(ListNodes);
  if (IsDeserialized || MapSTreeNodes.empty()) return;
  // Keeps only the root, so that a list made earlier isn't doubled and ListBelow finds its parent
  // at the end.
  MapSTreeNodes.resize(1);
  Ref<MapSTree> root = MapSTreeNodes[0];
  ListBelow(*root, MapSTreeNodes);
}

void MapSTreeLod::Flatten(const Ref<MapSTree>& node) {
  LUA_METHOD(Flatten, node);
  // An index rather than a reference, since the calls for the children add squares and may move
  // the whole list in memory.
  size_t place = squares_.size();
  squares_.push_back({node->Bounds, 0, bodies_.size(), 0, 0});
  // Only leaves give bodies; a node with children has handed its own down.
  if (!node->ChildA) bodies_.insert(bodies_.end(), node->Bodies.begin(), node->Bodies.end());
  squares_[place].endOfBodies = bodies_.size();
  for (const Ref<MapSTree>& child : {node->ChildA, node->ChildB, node->ChildC, node->ChildD}) {
    if (child) Flatten(child);
  }
  // What was added since belongs to the squares below. For a root with four leaves, the root at 0
  // gets 5 as its next and the first leaf at 1 gets 2, so a search can jump over a whole branch.
  squares_[place].next = squares_.size();
  squares_[place].endBelow = bodies_.size();
}

void MapQuadTree::Deserialize(int lodId) {
  LUA_METHOD(Deserialize, lodId);
  // Comes before the sights are collected, because a base tree found here adds its bodies to them
  // and resets ignored_.
  TakeBaseTree();
  if (!ignored_) CollectSights();
  // If the level doesn't exist, no tree is chosen and the questions about bodies of the tree find
  // nothing.
  tree_ = none;
  if (lodId < 0 || static_cast<size_t>(lodId) >= MapSTreeNodeLod.size()) return;
  Ref<MapSTreeLod> tree = MapSTreeNodeLod[static_cast<size_t>(lodId)];
  if (!tree) {
    Logger::LogError("MapQuadTree.Deserialize failed lodId:" + std::to_string(lodId) + " (" +
                     name() + ")");
    return;
  }
  if (!tree->IsDeserialized) {
    tree->Link(name(), MapNum);
    CheckBodies(tree);
  }
  tree_ = tree;
}

void MapQuadTree::TakeBaseTree() {
  LUA_METHOD(TakeBaseTree);
  if (hasBase_) return;
  Ref<MapQuadTree> base;
  bool isCopy = MapConfigManager::Instance()->CheckIsDependentBaseQuadTree(MapNum, base);
  // hasBase_ stays false here, so the next Deserialize asks for a base tree again.
  if (!base || base.get() == this) return;
  hasBase_ = true;
  // The trees themselves are shared, not their contents copied, so linking one serves all blocks
  // that use it.
  if (isCopy) MapSTreeNodeLod = base->MapSTreeNodeLod;
  WaterActors = base->WaterActors;
  BaseMSTBodies = base->MSTBodies;
  // Holds an empty slot for each body of the base tree. Its size is also the index at which the
  // block's own bodies begin.
  copies_.resize(BaseMSTBodies.size());
  // Makes Deserialize collect the sights anew, now with the bodies of the base tree.
  ignored_ = nullptr;
}

void MapQuadTree::CollectSights() {
  LUA_METHOD(CollectSights);
  // Bodies of the base tree are numbered without a block, since several blocks share them; each
  // block adds its number when it shows them. Own bodies count on behind them: after 50 shared
  // ones, the first own body of block 3 that has no identity gets 51 + 3 * 16777216 = 50331699.
  Complete(BaseMSTBodies, 1);
  Complete(MSTBodies, GuidOfCopy(static_cast<uint32_t>(BaseMSTBodies.size()) + 1));
  Complete(MSTEmptyBodies, GuidOfCopy(FirstEmptyBody));
  for (ActorData& water : WaterActors) Complete(water);
  ignored_ = std::make_shared<IgnoredBodies>();
  std::vector<uint8_t>& marks = ignored_->marks;
  sights_.clear();
  // The sorted list holds copies of the old sights, so it has to be made again even for the same
  // tree.
  sortedFor_ = none;
  for (const Ref<MapSTreeBody>& body : BaseMSTBodies) {
    // A missing body still takes a place, so that indexes from the tree fit both lists. The
    // identity is the one CopyOfBase would give, which saves making the copy here.
    sights_.push_back(body ? Sight{body->AData.Ground(), GuidOfCopy(body->GUIDHash)} : Sight{});
    marks.push_back(!body || body->quadTreeIgnore_);
  }
  for (const Ref<MapSTreeBody>& body : MSTBodies) {
    if (body) {
      body->ignored_ = ignored_;
      body->place_ = marks.size();
    }
    sights_.push_back(body ? Sight{body->AData.Ground(), body->GUIDHash} : Sight{});
    marks.push_back(!body || body->quadTreeIgnore_);
  }
  // While this is 0, GetBodiesAndGuids can do without looking at single marks.
  ignored_->count = static_cast<int>(std::ranges::count(marks, 1));
}

void MapQuadTree::SortSights() {
  LUA_METHOD(SortSights);
  sortedFor_ = tree_;
  sorted_.clear();
  isWhole_ = true;
  // Lists the sights in the order of InOrder, so that a position in a run fits both. A body in
  // several leaves is listed several times, and an index without a body gets an empty sight and
  // clears isWhole_.
  for (int index : tree_->InOrder()) {
    auto place = static_cast<size_t>(index);
    bool isThere = place < sights_.size();
    sorted_.push_back(isThere ? sights_[place] : Sight{});
    isWhole_ &= isThere;
  }
}

void MapQuadTree::CheckBodies(const Ref<MapSTreeLod>& tree) {
  LUA_METHOD(CheckBodies, tree);
  size_t own = BaseMSTBodies.size() + MSTBodies.size();
  int missing = 0;
  for (const Ref<MapSTree>& node : tree->MapSTreeNodes) {
    if (!node) continue;
    for (int index : node->Bodies) {
      bool isEmpty = index >= FirstEmptyBody;
      // Index 10003 means the empty actor at place 3; lower ones count through the shared bodies
      // and then the block's own.
      size_t place = static_cast<size_t>(isEmpty ? index - FirstEmptyBody : index);
      missing += place >= (isEmpty ? MSTEmptyBodies.size() : own);
    }
  }
  if (missing == 0) return;
  Logger::LogError(name() + " names " + std::to_string(missing) + " bodies that it doesn't have");
}

void MapQuadTree::DeserializeEmptyNode() {
  LUA_METHOD(DeserializeEmptyNode);
  if (!EMapSTreeNodeLod || EMapSTreeNodeLod->MapSTreeNodes.empty()) return;
  // The first node is used as the whole tree, without linking any others to it.
  EMapSTreeNodeLod->TreeRoot = EMapSTreeNodeLod->MapSTreeNodes[0];
  EMapSTreeNodeLod->IsDeserialized = true;
}

Ref<MapSTree> MapQuadTree::Root() const {
  LUA_METHOD(Root);
  return tree_ ? tree_->TreeRoot : none;
}

bool MapQuadTree::IsMapTreeRootNull() const {
  LUA_METHOD(IsMapTreeRootNull);
  return !Root();
}

bool MapQuadTree::IsAvaible(int lodId) const {
  LUA_METHOD(IsAvaible, lodId);
  if (lodId < 0 || static_cast<size_t>(lodId) >= MapSTreeNodeLod.size()) return false;
  const Ref<MapSTreeLod>& tree = MapSTreeNodeLod[static_cast<size_t>(lodId)];
  return tree && tree->TreeRoot;
}

std::vector<int> MapQuadTree::GetBodies(int lodId, Vec2 point, float radius) const {
  LUA_METHOD(GetBodies, lodId, point, radius);
  if (!IsAvaible(lodId)) return {};
  return MapSTreeNodeLod[static_cast<size_t>(lodId)]->TreeRoot->GetBodies(point, radius);
}
std::vector<int> MapQuadTree::GetBodies(Vec2 point, float radius) const {
  LUA_METHOD_N(2, GetBodies, point, radius);
  return Root() ? Root()->GetBodies(point, radius) : std::vector<int>();
}
std::vector<int> MapQuadTree::GetBodies(Rect rect) const {
  LUA_METHOD_N(3, GetBodies, rect);
  return Root() ? Root()->GetBodies(rect) : std::vector<int>();
}

void MapQuadTree::GetEmptyBodies(Rect rect, std::vector<std::string>& bodies) {
  LUA_METHOD(GetEmptyBodies, rect, bodies);
  if (!Root()) return;
  Root()->GetEmptyBodies(rect, bodies, [this](int index) { return Ref(BodyAt(index)); });
}

void MapQuadTree::GetAllEmptyBodies(Rect rect, std::vector<std::string>& bodies) {
  LUA_METHOD(GetAllEmptyBodies, rect, bodies);
  // Deserialize and the line for the empty actors both change the chosen tree, so it is kept here
  // and put back at the end.
  Ref<MapSTreeLod> chosen = tree_;
  Deserialize(0);
  GetEmptyBodies(rect, bodies);
  DeserializeEmptyNode();
  tree_ = EMapSTreeNodeLod;
  GetEmptyBodies(rect, bodies);
  tree_ = chosen;
}

const MapQuadTree::Guids& MapQuadTree::GetBodiesAndGuids(const Rect& rect, std::vector<int>& bodies,
                                                         bool isExact) {
  found_.clear();
  bodies.clear();
  if (tree_ && ignored_) {
    // Sorting is put off until a tree is asked, and done again only when another one is chosen or
    // the sights have changed.
    if (sortedFor_ != tree_) SortSights();
    const std::vector<int>& indexes = tree_->InOrder();
    // If no body is missing or ignored, the loop can skip the test for each of them.
    bool areAllSeen = isWhole_ && ignored_->count == 0;
    auto isSeen = [&](int index) {
      auto place = static_cast<size_t>(index);
      // The size is compared first, because a tree may name indexes that have no mark.
      return place < sights_.size() && !ignored_->marks[place];
    };
    tree_->EachRunOn(rect, [&](size_t first, size_t end, bool isInside) {
      for (size_t i = first; i < end; ++i) {
        // In a square that lies wholly inside the view, bodies count without a test of their own,
        // even when the answer is to be exact.
        if (isExact && !isInside && !sorted_[i].ground.overlaps(rect)) continue;
        if (!areAllSeen && !isSeen(indexes[i])) continue;
        // A body that stands in several leaves comes by more than once: the set keeps its identity
        // once, while the list takes its index each time.
        found_.insert(sorted_[i].guid);
        bodies.push_back(indexes[i]);
      }
    });
  }
  DeserializeEmptyNode();
  if (!EMapSTreeNodeLod || !EMapSTreeNodeLod->TreeRoot) return found_;
  // Empty actors have no sights, so ground and mark are read from the bodies themselves, and
  // without an exact question the whole root counts.
  for (int index : EMapSTreeNodeLod->TreeRoot->Bodies) {
    const MapSTreeBody* body = BodyAt(index);
    if (!body || body->quadTreeIgnore_) continue;
    if (isExact && !body->AData.Ground().overlaps(rect)) continue;
    found_.insert(body->GUIDHash);
    bodies.push_back(index);
  }
  return found_;
}

Ref<MapSTreeBody> MapQuadTree::GetBodyByIndex(int index) {
  LUA_METHOD(GetBodyByIndex, index);
  Ref<MapSTreeBody> body(BodyAt(index));
  // Empty actors are answered as they are, without a new place in the world or tile.
  if (index >= FirstEmptyBody) return body;
  if (!body) {
    if (BaseMSTBodies.empty() && MSTBodies.empty()) {
      Logger::LogError("BaseMSTBodies is null or count is zero");
    }
    return none;
  }
  const ActorData& data = body->AData;
  bool isCopy = static_cast<size_t>(index) < copies_.size();
  if (isCopy && body->MTActor && body->MTActor->MapActorId != data.MapActorIdx) {
    Logger::LogError("-->UpdateViewMap should not come here: orgin:" +
                     std::to_string(body->MTActor->MapActorId) +
                     ", but now:" + std::to_string(data.MapActorIdx));
  }
  // Stored positions count from the block's corner, so the block's origin is added; the height is
  // left out. ClearQuadTreeIgnore for a single tile compares the TileId set here.
  body->Position = GameUtility::GetMapOrigin2D(MapNum) + Vec2{data.Position.x, data.Position.z};
  body->TileId = GetTileId(body->Position);
  return body;
}

MapSTreeBody* MapQuadTree::BodyAt(int index) {
  auto in = [](const std::vector<Ref<MapSTreeBody>>& bodies, size_t place) {
    return place < bodies.size() ? bodies[place].get() : nullptr;
  };
  if (index < 0) return nullptr;
  size_t place = static_cast<size_t>(index);
  if (index >= FirstEmptyBody) return in(MSTEmptyBodies, place - FirstEmptyBody);
  // With 50 shared bodies, index 49 is the last of them and index 50 the first of the block's own.
  if (place >= copies_.size()) return in(MSTBodies, place - copies_.size());
  return copies_[place] ? copies_[place].get() : CopyOfBase(place);
}

// Several blocks show the same body of a base tree, each at a place and with an actor of its own.
MapSTreeBody* MapQuadTree::CopyOfBase(size_t index) {
  const Ref<MapSTreeBody>& base = BaseMSTBodies[index];
  if (!base) return nullptr;
  Ref<MapSTreeBody> copy = MapSTreeBodyPool::GetMapSTreeBody();
  copy->AData = base->AData;
  // Must be the same identity that CollectSights noted for this body, or the views would take the
  // two for different ones.
  copy->GUIDHash = GuidOfCopy(base->GUIDHash);
  copy->ignored_ = ignored_;
  copy->place_ = index;
  copy->QuadTreeIgnore(base->QuadTreeIgnore());
  copies_[index] = copy;
  return copies_[index].get();
}

uint32_t MapQuadTree::GuidOfCopy(uint32_t guid) const {
  LUA_METHOD(GuidOfCopy, guid);
  // Puts the block's number into the upper 8 bits: identity 5 in block 2 becomes 33554437. Doing
  // it again for the same block changes nothing.
  return guid | static_cast<uint32_t>(MapNum) << 24;
}

int MapQuadTree::GetTileId(Vec2 worldPos) {
  LUA_STATIC(MapQuadTree, GetTileId, worldPos);
  return GameUtility::GetTileId(worldPos);
}

template <class Visit>
void MapQuadTree::EachBody(const Visit& visit) {
  // Bodies of the base tree itself are left out, since other blocks use them too. A shared body
  // that nobody has asked for has no copy yet, hence the test for empty slots.
  for (const auto* bodies : {&MSTBodies, &copies_}) {
    for (const Ref<MapSTreeBody>& body : *bodies) {
      if (body) visit(*body);
    }
  }
}

void MapQuadTree::ClearQuadTreeIgnore(int tileId) {
  LUA_METHOD(ClearQuadTreeIgnore, tileId);
  EachBody([&](MapSTreeBody& body) {
    if (body.TileId == tileId) body.QuadTreeIgnore(false);
  });
}
void MapQuadTree::ClearQuadTreeIgnore() {
  LUA_METHOD_N(2, ClearQuadTreeIgnore);
  EachBody([](MapSTreeBody& body) { body.QuadTreeIgnore(false); });
}

void MapQuadTree::CreateLodTrees(int lodCount, Vec2 origin, Vec2 size, int BodiesPerNode,
                                 int MaxSplits) {
  LUA_METHOD(CreateLodTrees, lodCount, origin, size, BodiesPerNode, MaxSplits);
  WaterActors.clear();
  MSTBodies.clear();
  MSTEmptyBodies.clear();
  MapSTreeNodeLod.clear();
  tree_ = none;
  // Each level gets a tree of its own with a single node, whose square begins at 0 because bodies
  // are placed relative to the block.
  auto tree = [&] {
    auto fresh = New<MapSTreeLod>();
    fresh->MapSTreeNodes = {New<MapSTree>(Rect{0, 0, size.x, size.y}, BodiesPerNode, MaxSplits)};
    return fresh;
  };
  for (int i = 0; i < lodCount; ++i) MapSTreeNodeLod.push_back(tree());
  EMapSTreeNodeLod = tree();
}
void MapQuadTree::PostProcess(int lodId) { LUA_METHOD(PostProcess, lodId); }
void MapQuadTree::ClearEmptyBody() { LUA_METHOD(ClearEmptyBody); }

void MapQuadTree::Destroy() {
  LUA_METHOD(Destroy);
  // The list is emptied before the first copy goes back, so BodyAt can't hand out one that is
  // already in the pool.
  for (const Ref<MapSTreeBody>& copy : std::exchange(copies_, {})) {
    // A body in the pool must not keep hold of the marks of a block that has gone.
    if (copy) copy->ignored_ = nullptr;
    MapSTreeBodyPool::PoolQuadTreeBody(copy);
  }
  ignored_ = nullptr;
  sights_.clear();
  BaseMSTBodies.clear();
  // Together with the cleared ignored_, this lets a later Deserialize fetch the base tree and
  // collect the sights again.
  hasBase_ = false;
  tree_ = none;  // the tree's bodies have gone
}

REGISTER_TYPE(MapSTreeLod);
REGISTER_TYPE(MapQuadTree);

}  // namespace client
