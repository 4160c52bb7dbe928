#pragma once
#include "client/world/map/toolkit/quad_node.h"
#include "engine/base/log.h"

namespace client {

template <class Body>
class PointTreePool;

// A quad tree of points on the ground. A leaf that holds more bodies than it may is split into
// four, down to the deepest level. A `Body` has a `Position` and a `QuadTreeIgnore`, as fields
// or as methods.
template <class Body>
class PointTree : public QuadNode<PointTree<Body>, Ref<Body>> {
 public:
  using Quad = QuadNode<PointTree<Body>, Ref<Body>>;
  using Node = Ref<PointTree>;
  using BodyList = std::vector<Ref<Body>>;
  static constexpr engine::Color GizmosColor = Body::GizmosColor;

  PointTree() { LUA_CONSTRUCTOR(PointTree); }
  // Makes the root of a tree.
  PointTree(engine::Rect bounds, int maxBodiesPerNode, int maxLevel)
      : Quad(bounds, maxBodiesPerNode, maxLevel) {
    LUA_CONSTRUCTOR_N(2, PointTree, bounds, maxBodiesPerNode, maxLevel);
  }
  PointTree(engine::Rect bounds, const Node& parent) : Quad(bounds, parent) {
    LUA_CONSTRUCTOR_N(3, PointTree, bounds, parent);
  }

  // A body outside the bounds goes to the leaf at the border.
  void AddBody(const Ref<Body>& body);
  void Split();
  Node GetLowestChild(engine::Vec2 point);

  using Quad::GetBodies;
  BodyList GetBodies(engine::Vec3 point, float radius) const;
  // The bodies around a point, without those that are to be ignored.
  BodyList GetBodiesAndGuids(engine::Vec2 point, float radius) const;
  BOOST_DESCRIBE_CLASS(PointTree, (Quad), (), (), ())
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
    return New<PointTree<Body>>(bounds, parent);
  }
  // Clears a node with all that is below it. None is allowed.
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
bool IsIgnored(const Ref<Body>& body) {
  if constexpr (requires { body->QuadTreeIgnore(); }) {
    return body->QuadTreeIgnore();
  } else {
    return body->QuadTreeIgnore;
  }
}

template <class Body>
void PointTree<Body>::AddBody(const Ref<Body>& body) {
  LUA_METHOD(AddBody, body);
  Node leaf = GetLowestChild(PointOf(body));
  leaf->Bodies.push_back(body);
  if (leaf->MustSplit()) leaf->Split();
}

template <class Body>
void PointTree<Body>::Split() {
  LUA_METHOD(Split);
  this->Quarter(
      [this](engine::Rect square) { return PointTreePool<Body>::GetQuadTree(square, Node(this)); });
  BodyList bodies = std::exchange(this->Bodies, {});
  for (size_t i = bodies.size(); i-- > 0;) {
    this->GetQuadrant(PointOf(bodies[i]))->AddBody(bodies[i]);
  }
}

template <class Body>
PointTree<Body>::Node PointTree<Body>::GetLowestChild(engine::Vec2 point) {
  LUA_METHOD(GetLowestChild, point);
  Node node(this);
  while (Node child = node->GetQuadrant(point)) node = child;
  return node;
}

template <class Body>
PointTree<Body>::BodyList PointTree<Body>::GetBodies(engine::Vec3 point, float radius) const {
  LUA_METHOD_N(3, GetBodies, point, radius);
  return this->GetBodies(engine::Vec2{point.x, point.z}, radius);
}

template <class Body>
PointTree<Body>::BodyList PointTree<Body>::GetBodiesAndGuids(engine::Vec2 point,
                                                             float radius) const {
  LUA_METHOD(GetBodiesAndGuids, point, radius);
  BodyList found = this->GetBodies(point, radius);
  std::erase_if(found, &IsIgnored<Body>);
  return found;
}

// Makes a tree of nodes that were stored as a list, the root first, and answers the root. A node
// that finds no place below its parent is left out.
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
