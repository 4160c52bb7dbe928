#pragma once
#include <array>
#include <cmath>
#include <vector>

#include "client/core/object.h"
#include "engine/base/record.h"
#include "engine/frame/debug.h"

namespace client {

// A square of the ground, whose y is the world's z, in a quad tree: a leaf with bodies, or four
// smaller squares. `Node` is the tree's own class, which fills it and has a `GizmosColor`.
template <class Node, class Body>
class QuadNode : public Object {
 public:
  // The bodies that a view finds. Whole leaves count: their bodies may lie outside the shape. A
  // body that covers several leaves is found in each.
  std::vector<Body> GetBodies(engine::Vec2 point, float radius) const;
  std::vector<Body> GetBodies(engine::Rect rect) const;

  // The child in which a point lies, or none; on a middle line it is the left or lower one.
  Ref<Node> GetQuadrant(engine::Vec2 point) const;
  bool ContainsCircle(engine::Vec2 circleCenter, float radius) const;
  // Whether a rectangle overlaps; touching is not enough.
  bool ContainsRect(engine::Rect rect) const;
  // Takes a child into the first free place. False when there is none.
  bool Attach(const Ref<Node>& child);
  void Clear();
  void DrawGizmos() const;  // outlines of all nodes

  int ParentIdx = -1;        // the parent's place in the stored list; -1 names the first one, too
  std::vector<Body> Bodies;  // bodies of a leaf
  engine::Rect Bounds;
  int Idx = -1;

  // The four children: lower left, lower right, upper right, upper left; all or none.
  Ref<Node> ChildA, ChildB, ChildC, ChildD;
  Weak<Node> Parent;  // the node's parent, which is only known while the tree is built
  int MaxBodiesPerNode = 0, MaxLevel = 0, CurLevel = 0;
  static constexpr engine::OlderName olderNames[] = {{"_bounds", "Bounds"}};
  static constexpr std::string_view notStored[] = {
      "ChildA", "ChildB", "ChildC", "ChildD", "Parent", "MaxBodiesPerNode", "MaxLevel", "CurLevel"};
  BOOST_DESCRIBE_CLASS(QuadNode, (Object),
                       (ParentIdx, Bodies, Bounds, Idx, ChildA, ChildB, ChildC, ChildD, Parent,
                        MaxBodiesPerNode, MaxLevel, CurLevel),
                       (), ())

 protected:
  QuadNode() = default;
  QuadNode(engine::Rect bounds, int maxBodiesPerNode, int maxLevel)
      : Bounds(bounds), MaxBodiesPerNode(maxBodiesPerNode), MaxLevel(maxLevel) {
    LUA_CONSTRUCTOR(QuadNode, bounds, maxBodiesPerNode, maxLevel);
  }
  QuadNode(engine::Rect bounds, const Ref<Node>& parent)
      : QuadNode(bounds, parent->MaxBodiesPerNode, parent->MaxLevel) {
    LUA_CONSTRUCTOR_N(2, QuadNode, bounds, parent);
    Parent = parent;
    CurLevel = parent->CurLevel + 1;
  }

  auto Children() const { return std::array{&ChildA, &ChildB, &ChildC, &ChildD}; }
  // A full leaf splits, but not without end: many bodies may lie in one place.
  bool MustSplit() const {
    LUA_METHOD(MustSplit);
    bool isFull = Bodies.size() > static_cast<size_t>(MaxBodiesPerNode);
    return isFull && CurLevel < MaxLevel && Bounds.width > 0;
  }
  static auto On(engine::Rect rect) {
    return [rect](const Node& node) { return node.Bounds.overlaps(rect); };
  }
  // Visits the leaves below all squares that touch the shape, in the order of the slots.
  template <class Touches, class Visit>
  void EachLeaf(const Touches& touches, const Visit& visit) const {
    if (!ChildA) return visit(*this);
    for (const Ref<Node>* child : Children()) {
      if (*child && touches(**child)) (*child)->EachLeaf(touches, visit);
    }
  }
  template <class Touches>
  std::vector<Body> BodiesOn(const Touches& touches) const {
    std::vector<Body> found;
    EachLeaf(touches, [&](const QuadNode& leaf) {
      found.insert(found.end(), leaf.Bodies.begin(), leaf.Bodies.end());
    });
    return found;
  }
  template <class Child>
  void Quarter(const Child& child) {
    float width = Bounds.width / 2, height = Bounds.height / 2;
    ChildA = child(engine::Rect{Bounds.x, Bounds.y, width, height});
    ChildB = child(engine::Rect{Bounds.x + width, Bounds.y, width, height});
    ChildC = child(engine::Rect{Bounds.x + width, Bounds.y + height, width, height});
    ChildD = child(engine::Rect{Bounds.x, Bounds.y + height, width, height});
  }
};

template <class Node, class Body>
std::vector<Body> QuadNode<Node, Body>::GetBodies(engine::Vec2 point, float radius) const {
  LUA_METHOD(GetBodies, point, radius);
  return BodiesOn([&](const Node& node) { return node.ContainsCircle(point, radius); });
}

template <class Node, class Body>
std::vector<Body> QuadNode<Node, Body>::GetBodies(engine::Rect rect) const {
  LUA_METHOD_N(2, GetBodies, rect);
  return BodiesOn(On(rect));
}

template <class Node, class Body>
Ref<Node> QuadNode<Node, Body>::GetQuadrant(engine::Vec2 point) const {
  LUA_METHOD(GetQuadrant, point);
  engine::Vec2 middle = Bounds.center();
  if (point.x > middle.x) return point.y > middle.y ? ChildC : ChildB;
  return point.y > middle.y ? ChildD : ChildA;
}

template <class Node, class Body>
bool QuadNode<Node, Body>::ContainsCircle(engine::Vec2 circleCenter, float radius) const {
  LUA_METHOD(ContainsCircle, circleCenter, radius);
  engine::Vec2 half = Bounds.size() / 2, way = circleCenter - Bounds.center();
  double beyondX = std::abs(way.x) - half.x, beyondY = std::abs(way.y) - half.y;
  if (beyondX > radius || beyondY > radius) return false;
  if (beyondX <= 0 || beyondY <= 0) return true;
  return beyondX * beyondX + beyondY * beyondY <= static_cast<double>(radius) * radius;
}

template <class Node, class Body>
bool QuadNode<Node, Body>::ContainsRect(engine::Rect rect) const {
  LUA_METHOD(ContainsRect, rect);
  return Bounds.overlaps(rect);
}

template <class Node, class Body>
bool QuadNode<Node, Body>::Attach(const Ref<Node>& child) {
  LUA_METHOD(Attach, child);
  for (Ref<Node>* place : {&ChildA, &ChildB, &ChildC, &ChildD}) {
    if (*place && *place != child) continue;
    *place = child;
    return true;
  }
  return false;
}

template <class Node, class Body>
void QuadNode<Node, Body>::Clear() {
  LUA_METHOD(Clear);
  ChildA = ChildB = ChildC = ChildD = none;
  Bodies.clear();
}

template <class Node, class Body>
void QuadNode<Node, Body>::DrawGizmos() const {
  LUA_METHOD(DrawGizmos);
  for (const Ref<Node>* child : Children()) {
    if (*child) (*child)->DrawGizmos();
  }
  constexpr float height = 0.1f;
  const engine::Vec3 corners[] = {{Bounds.x, height, Bounds.y},
                                  {Bounds.right(), height, Bounds.y},
                                  {Bounds.right(), height, Bounds.top()},
                                  {Bounds.x, height, Bounds.top()}};
  for (int i = 0; i < 4; ++i) {
    engine::DebugDisplay::line({corners[i], corners[(i + 1) % 4], Node::GizmosColor});
  }
}

}  // namespace client
