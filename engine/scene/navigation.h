#pragma once
#include <boost/describe/enum.hpp>
#include <optional>
#include <vector>

#include "engine/base/describe.h"
#include "engine/math/math.h"
#include "engine/scene/component.h"

namespace engine {

class Mesh;

// The shortest way along the ground, around what nobody can walk on.
struct NavigationPath {
  // Partial: the way ends at the nearest point that can be reached. Invalid: one end lies
  // beside the ground.
  DEFINE_NESTED_ENUM(State, Complete, Partial, Invalid)
  State state = State::Invalid;
  std::vector<Vec3> corners;  // corners of the way, from the start on
};

// The wall that stops somebody who walks straight on.
struct NavigationWall {
  Vec3 point;   // the place on the ground where the walker stops
  Vec3 normal;  // level, from the wall back onto the ground; the same all along a wall
};

// The ground that can be walked on, as triangles. Meshes whose corners meet are one ground.
// Obstacles are looked at once a frame, when somebody first asks for a way.
class Navigation {
 public:
  static void add(const Ref<Mesh>& ground);
  static void remove(const Ref<Mesh>& ground);
  static void removeAll();
  // From now on only this ground counts, whatever else lies there, until none is named. A level
  // above the world's has such ground.
  static void isolate(const Ref<Mesh>& ground);
  // Looks at the obstacles again in this frame, since one has come that matters at once.
  static void lookAgain();
  // The corners of the ground that is left between the obstacles, and three of them for
  // each triangle.
  static const std::vector<Vec3>& vertices();
  static const std::vector<int>& triangles();

  // Finds the shortest way. Fills a result that the caller can use again.
  static void path(const Vec3& from, const Vec3& to, NavigationPath& result);
  // Whether one can walk all the way from one place to another.
  static bool connects(const Vec3& from, const Vec3& to);
  // The wall that stops somebody who walks straight to a place. None when the way is free, and for
  // those who aren't on the ground or stand deep in an obstacle.
  static std::optional<NavigationWall> ray(const Vec3& from, const Vec3& to);
  // The nearest point of the ground, none when it is further away than this.
  static std::optional<Vec3> nearest(const Vec3& place, float radius);
};

// Ground that can be walked on while its object is active.
class NavigationGround final : public Component {
 public:
  Ref<Mesh> mesh;  // the ground's shape, in world space
  BOOST_DESCRIBE_CLASS(NavigationGround, (Component), (mesh), (), ())

 protected:
  void onEnable() override;
  void onDisable() override;

 private:
  Ref<Mesh> shown_;
};

// An obstacle: what it covers is no ground while it runs, whatever the height. It moves, turns and
// grows with its object.
class NavigationObstacle final : public Component {
 public:
  DEFINE_NESTED_ENUM(Shape, Cylinder, Box)
  Shape shape = Shape::Cylinder;  // a cylinder always stands upright
  float radius = 0.5f;            // radius of a cylinder that is an obstacle
  Vec3 size = Vec3::one;          // size of a box that is an obstacle
  static constexpr Limit limits[] = {{"radius", 0}};
  BOOST_DESCRIBE_CLASS(NavigationObstacle, (Component), (shape, radius, size), (), ())

  // The corners of the area that the obstacle covers.
  std::vector<Vec3> corners() const;

 protected:
  void onEnable() override;
  void onDisable() override;
};

// Somebody who walks on the ground among others, and doesn't stand inside them.
class NavigationAgent final : public Component {
 public:
  float radius = 0.5f;
  static constexpr Limit limits[] = {{"radius", 0}};
  BOOST_DESCRIBE_CLASS(NavigationAgent, (Component), (radius), (), ())

  // Makes the agent step out of all others that it stands in, as far as the ground goes. They do
  // the same when it is their turn.
  void keepApart(float seconds);

 protected:
  void onEnable() override;
  void onDisable() override;
};

}  // namespace engine
