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
  // Partial: it ends at the nearest point that can be reached. Invalid: one end lies beside the ground.
  DEFINE_NESTED_ENUM(State, Complete, Partial, Invalid)
  State state = State::Invalid;
  std::vector<Vec3> corners;  // from the start on
};

// What stops those who walk straight on.
struct NavigationWall {
  Vec3 point;   // on the ground, at the wall
  Vec3 normal;  // level, back onto the ground; the same all along one wall
};

// The ground that can be walked on, as triangles. Meshes whose corners meet are one ground. Obstacles are
// looked at once a frame, at its first question.
class Navigation {
 public:
  static void add(const Ref<Mesh>& ground);
  static void remove(const Ref<Mesh>& ground);
  static void removeAll();
  // This ground alone counts until none is named, whatever else lies there: that of a level above the world's.
  static void isolate(const Ref<Mesh>& ground);
  // What is left of it between the obstacles: corners, and three of them for each triangle.
  static const std::vector<Vec3>& vertices();
  static const std::vector<int>& triangles();

  // Fills a result that the caller uses again.
  static void path(const Vec3& from, const Vec3& to, NavigationPath& result);
  // Whether one can walk all the way.
  static bool connects(const Vec3& from, const Vec3& to);
  // None when the straight way is free. Who isn't on the ground, or stands deep in an obstacle, is stopped
  // by nothing.
  static std::optional<NavigationWall> ray(const Vec3& from, const Vec3& to);
  // The nearest point of the ground within that distance.
  static std::optional<Vec3> nearest(const Vec3& place, float radius);
};

// Ground that is there while its object is active.
class NavigationGround final : public Component {
 public:
  Ref<Mesh> mesh;  // in world space
  BOOST_DESCRIBE_CLASS(NavigationGround, (Component), (mesh), (), ())

 protected:
  void onEnable() override;
  void onDisable() override;

 private:
  Ref<Mesh> shown_;
};

// What it covers is no ground while it runs, whatever the height. It moves, turns and grows with its
// object.
class NavigationObstacle final : public Component {
 public:
  DEFINE_NESTED_ENUM(Shape, Cylinder, Box)
  Shape shape = Shape::Cylinder;  // upright
  float radius = 0.5f;            // of a cylinder
  Vec3 size = Vec3::one;          // of a box
  BOOST_DESCRIBE_CLASS(NavigationObstacle, (Component), (shape, radius, size), (), ())

  // Around what it covers.
  std::vector<Vec3> corners() const;

 protected:
  void onEnable() override;
  void onDisable() override;
};

// Who walks on the ground beside others, and doesn't stand inside them.
class NavigationAgent final : public Component {
 public:
  float radius = 0.5f;
  BOOST_DESCRIBE_CLASS(NavigationAgent, (Component), (radius), (), ())

  // Steps out of all others that run, as far as the ground goes. They do the same when it is their turn.
  void keepApart(float seconds);

 protected:
  void onEnable() override;
  void onDisable() override;
};

}  // namespace engine
