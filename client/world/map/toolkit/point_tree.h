#pragma once
#include <array>
#include <cmath>
#include <vector>

#include "client/core/object.h"
#include "engine/base/log.h"
#include "engine/frame/debug.h"

namespace client {

template <class Body>
class PointTreePool;

// A quad tree of points on the ground, whose y is the world's z. A leaf that holds more bodies than it may
// is split into four, down to the deepest level. A `Body` has a `Position`, as a field or as a method.
template <class Body>
class PointTree : public Object {
 public:
  using Node = Ref<PointTree>;
  using BodyList = std::vector<Ref<Body>>;

  PointTree() { LUA_CONSTRUCTOR(PointTree); }
  // A root.
  PointTree(engine::Rect bounds, int maxBodiesPerNode, int maxLevel)
      : Bounds(bounds), MaxBodiesPerNode(maxBodiesPerNode), MaxLevel(maxLevel) {
    LUA_CONSTRUCTOR_N(2, PointTree, bounds, maxBodiesPerNode, maxLevel);
  }

  // A body outside the bounds goes to the leaf at the border.
  void AddBody(const Ref<Body>& body);
  void Split();
  void Clear();

  // The child in which a point lies, or none; on a middle line it is the left or lower one.
  Node GetQuadrant(engine::Vec2 point) const;
  Node GetLowestChild(engine::Vec2 point);

  // All bodies of the leaves that the area meets, whether or not they lie in it themselves.
  BodyList GetBodies(engine::Vec2 point, float radius) const;
  BodyList GetBodies(engine::Vec3 point, float radius) const;
  BodyList GetBodies(engine::Rect rect) const;
  // Without those that are to be ignored.
  BodyList GetBodiesAndGuids(engine::Vec2 point, float radius) const;
  bool ContainsCircle(engine::Vec2 circleCenter, float radius) const;
  bool ContainsRect(engine::Rect rect) const;  // touching is not enough

  // Takes a child into the first free place. False when there is none.
  bool Attach(const Node& child);
  void DrawGizmos() const;  // outlines of all nodes

  int ParentIdx = -1;  // in the stored list; -1: the root
  BodyList Bodies;     // of a leaf
  engine::Rect Bounds;
  int Idx = -1;
  BOOST_DESCRIBE_CLASS(PointTree, (Object), (ParentIdx, Bodies, Bounds, Idx), (), ())

  Node ChildA, ChildB, ChildC, ChildD;  // lower left, lower right, upper right, upper left
  Weak<PointTree> Parent;
  int MaxBodiesPerNode = 0, MaxLevel = 0, CurLevel = 0;

 private:
  auto Children() const { return std::array{&ChildA, &ChildB, &ChildC, &ChildD}; }
  template <class Meets>
  void Collect(const Meets& meets, BodyList& found) const {
    found.insert(found.end(), Bodies.begin(), Bodies.end());
    for (const Node* child : Children()) {
      if (*child && meets(**child)) (*child)->Collect(meets, found);
    }
  }
};

// Makes nodes. They are cheap, so that none are kept for the next tree.
template <class Body>
class PointTreePool {
 public:
  using Node = Ref<PointTree<Body>>;
  static constexpr int _maxPoolCount = 1024;
  static constexpr int _defaultMaxBodiesPerNode = 6;
  static constexpr int _defaultMaxLevel = 6;

  static void Init() { LUA_STATIC(PointTreePool, Init); }
  static Node GetQuadTree(engine::Rect bounds, const Node& parent) {
    LUA_STATIC(PointTreePool, GetQuadTree, bounds, parent);
    auto node = New<PointTree<Body>>(bounds, parent->MaxBodiesPerNode, parent->MaxLevel);
    node->Parent = parent;
    node->CurLevel = parent->CurLevel + 1;
    return node;
  }
  // With all that is below it. None is allowed.
  static void PoolQuadTree(const Node& tree) {
    LUA_STATIC(PointTreePool, PoolQuadTree, tree);
    if (tree) tree->Clear();
  }
  BOOST_DESCRIBE_CLASS(PointTreePool, (),
                       (_maxPoolCount, _defaultMaxBodiesPerNode, _defaultMaxLevel), (), ())
};

template <class Body>
engine::Vec2 PointOf(const Ref<Body>& body) {
  if constexpr (requires { body->Position(); }) {
    return body->Position();
  } else {
    return body->Position;
  }
}

template <class Body>
void PointTree<Body>::AddBody(const Ref<Body>& body) {
  LUA_METHOD(AddBody, body);
  Node leaf = GetLowestChild(PointOf(body));
  leaf->Bodies.push_back(body);
  bool isFull = static_cast<int>(leaf->Bodies.size()) > leaf->MaxBodiesPerNode;
  bool canSplit =
      leaf->CurLevel < leaf->MaxLevel && leaf->Bounds.width > 0;  // many may lie in one place
  if (isFull && canSplit) leaf->Split();
}

template <class Body>
void PointTree<Body>::Split() {
  LUA_METHOD(Split);
  float width = Bounds.width / 2, height = Bounds.height / 2;
  auto child = [&](float x, float y) {
    return PointTreePool<Body>::GetQuadTree({x, y, width, height}, Node(this));
  };
  ChildA = child(Bounds.x, Bounds.y);
  ChildB = child(Bounds.x + width, Bounds.y);
  ChildC = child(Bounds.x + width, Bounds.y + height);
  ChildD = child(Bounds.x, Bounds.y + height);
  BodyList bodies = std::exchange(Bodies, {});
  for (size_t i = bodies.size(); i-- > 0;) GetQuadrant(PointOf(bodies[i]))->AddBody(bodies[i]);
}

template <class Body>
void PointTree<Body>::Clear() {
  LUA_METHOD(Clear);
  for (Node* child : {&ChildA, &ChildB, &ChildC, &ChildD}) {
    PointTreePool<Body>::PoolQuadTree(std::exchange(*child, none));
  }
  Bodies.clear();
}

template <class Body>
PointTree<Body>::Node PointTree<Body>::GetQuadrant(engine::Vec2 point) const {
  LUA_METHOD(GetQuadrant, point);
  engine::Vec2 middle = Bounds.center();
  if (point.x > middle.x) return point.y > middle.y ? ChildC : ChildB;
  return point.y > middle.y ? ChildD : ChildA;
}

template <class Body>
PointTree<Body>::Node PointTree<Body>::GetLowestChild(engine::Vec2 point) {
  LUA_METHOD(GetLowestChild, point);
  Node node(this);
  while (Node child = node->GetQuadrant(point)) node = child;
  return node;
}

template <class Body>
PointTree<Body>::BodyList PointTree<Body>::GetBodies(engine::Vec2 point, float radius) const {
  LUA_METHOD(GetBodies, point, radius);
  BodyList found;
  Collect([&](const PointTree& node) { return node.ContainsCircle(point, radius); }, found);
  return found;
}

template <class Body>
PointTree<Body>::BodyList PointTree<Body>::GetBodies(engine::Vec3 point, float radius) const {
  LUA_METHOD_N(2, GetBodies, point, radius);
  return GetBodies(engine::Vec2{point.x, point.z}, radius);
}

template <class Body>
PointTree<Body>::BodyList PointTree<Body>::GetBodies(engine::Rect rect) const {
  LUA_METHOD_N(3, GetBodies, rect);
  BodyList found;
  Collect([&](const PointTree& node) { return node.ContainsRect(rect); }, found);
  return found;
}

template <class Body>
PointTree<Body>::BodyList PointTree<Body>::GetBodiesAndGuids(engine::Vec2 point,
                                                             float radius) const {
  LUA_METHOD(GetBodiesAndGuids, point, radius);
  BodyList found = GetBodies(point, radius);
  std::erase_if(found, [](const Ref<Body>& body) { return body->QuadTreeIgnore(); });
  return found;
}

template <class Body>
bool PointTree<Body>::ContainsCircle(engine::Vec2 circleCenter, float radius) const {
  LUA_METHOD(ContainsCircle, circleCenter, radius);
  engine::Vec2 half = Bounds.size() / 2, way = circleCenter - Bounds.center();
  double beyondX = std::abs(way.x) - half.x, beyondY = std::abs(way.y) - half.y;
  if (beyondX > radius || beyondY > radius) return false;
  if (beyondX <= 0 || beyondY <= 0) return true;
  return beyondX * beyondX + beyondY * beyondY <= static_cast<double>(radius) * radius;
}

template <class Body>
bool PointTree<Body>::ContainsRect(engine::Rect rect) const {
  LUA_METHOD(ContainsRect, rect);
  return Bounds.overlaps(rect);
}

template <class Body>
bool PointTree<Body>::Attach(const Node& child) {
  LUA_METHOD(Attach, child);
  for (Node* place : {&ChildA, &ChildB, &ChildC, &ChildD}) {
    if (*place && *place != child) continue;
    *place = child;
    return true;
  }
  return false;
}

template <class Body>
void PointTree<Body>::DrawGizmos() const {
  LUA_METHOD(DrawGizmos);
  for (const Node* child : Children()) {
    if (*child) (*child)->DrawGizmos();
  }
  constexpr float height = 0.1f;
  engine::Vec3 a{Bounds.x, height, Bounds.y}, b{Bounds.right(), height, Bounds.y};
  engine::Vec3 c{Bounds.right(), height, Bounds.top()}, d{Bounds.x, height, Bounds.top()};
  for (auto [from, to] : {std::pair(a, b), std::pair(b, c), std::pair(c, d), std::pair(d, a)}) {
    engine::DebugDisplay::line({from, to, Body::GizmosColor});
  }
}

// Makes a tree of nodes that were stored as a list, the root first, and answers the root. A node that finds
// no place below its parent is left out.
template <class Body>
Ref<PointTree<Body>> LinkPointTree(const std::vector<Ref<PointTree<Body>>>& nodes) {
  const Ref<PointTree<Body>>& root = nodes.front();
  for (size_t i = 1; i < nodes.size(); ++i) {
    const Ref<PointTree<Body>>& node = nodes[i];
    size_t above = node->ParentIdx == -1 ? 0 : static_cast<size_t>(node->ParentIdx);
    if (above >= nodes.size() || !nodes[above]->Attach(node)) {
      engine::Log::error("Deserialize failed");
    }
  }
  return root;
}

}  // namespace client
