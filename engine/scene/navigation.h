#pragma once
#include <boost/describe/enum.hpp>
#include <vector>

#include "engine/math/math.h"
#include "engine/scene/component.h"

namespace engine {

class Mesh;

// A way along the ground, around what nobody can walk on.
struct NavigationPath {
  // Partial: it ends at the nearest point that can be reached. Invalid: one end lies beside the ground.
  enum class State { Complete, Partial, Invalid };
  BOOST_DESCRIBE_NESTED_ENUM(State, Complete, Partial, Invalid)
  State state = State::Invalid;
  std::vector<Vec3> corners;  // from the start on
};

// The ground that can be walked on, as triangles. Meshes whose corners meet are one ground.
class Navigation {
 public:
  static void add(const Ref<Mesh>& ground);
  static void remove(const Ref<Mesh>& ground);
  // All of it: corners, and three of them for each triangle.
  static const std::vector<Vec3>& vertices();
  static const std::vector<int>& triangles();

  // Fills a result that the caller uses again.
  static void path(const Vec3& from, const Vec3& to, NavigationPath& result);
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

}  // namespace engine
