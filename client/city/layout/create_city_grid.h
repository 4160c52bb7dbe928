#pragma once
#include "client/core/collections/live_list.h"
#include "client/core/object.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/component.h"

namespace client {

// The grid over a city's ground while the player edits it. It shows the cells that
// buildings may cover.
class CreateCityGrid : public engine::Component {
 public:
  CreateCityGrid();

  // Lays the grid for a city of that many cells along a side. It is hidden until it first fades in;
  // one that shows already goes on in the new size.
  void SetMeshWith(int width);
  Ref<engine::Mesh> CreateCityBgGrid(int width);
  bool checkShowQuad(int x, int y) const;
  void UpdateFadeValue(float value);
  void MeshFadeIn(bool immediate);
  void MeshFadeOUt(bool immediate);

  static constexpr float FadeSpeed = 5, gridMaxAlpha = 0.5f;
  BOOST_DESCRIBE_CLASS(CreateCityGrid, (engine::Component), (FadeSpeed, gridMaxAlpha), (), ())

 protected:
  void wake() override;
  void update() override;

 private:
  // The list of triangles is shared with the rules: a copy for each cell would take minutes.
  using Triangles = Ref<LiveList<int>>;
  void CreateTriangle(int x, int y, Triangles& triangles, int ti, int vi, int width) const;

  bool fadeIn_ = false, fadeOut_ = false;
  float escapleAlpha_ = 0, fadeSpeed_ = 0;
  int gridWidth_ = 63;
  int maxLimit_ = 55;  // cells of the city along a side
  int totalIngoreWidth_ = 0;
};

}  // namespace client
