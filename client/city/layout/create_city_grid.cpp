/*
 * Builds a flat mesh with a quad for each cell of the largest city and fades it through the alpha
 * of its material. SetMeshWith stores the sizes before it builds, because the test for hidden
 * cells reads them. The two fade methods just set a direction and a speed; update then moves the
 * alpha frame by frame until it passes a limit. The alpha outlives a new mesh, so a change of size
 * doesn't restart the fading.
 */
#include "client/city/layout/create_city_grid.h"

#include <algorithm>
#include <array>
#include <utility>

#include "client/castles/guide_manager.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "engine/base/record.h"
#include "engine/frame/time.h"
#include "engine/scene/scene_object.h"

using engine::Mesh;

namespace client {
namespace {

constexpr float atOnce = 5000;  // speed of fading that shows or hides the grid at once

}  // namespace

CreateCityGrid::CreateCityGrid() {
  LUA_CONSTRUCTOR(CreateCityGrid);
  join(engine::Pass::Update);
}

void CreateCityGrid::wake() {
  LUA_METHOD(wake);
  // The grid was laid while its city was hidden.
  if (object()->get<engine::MeshRenderer>()->mesh) return;
  SetMeshWith(gridWidth_);
}

void CreateCityGrid::SetMeshWith(int width) {
  LUA_METHOD(SetMeshWith, width);
  // The mesh spans the same number of cells in any city; width merely limits which of them show.
  gridWidth_ = GameDefine::CITY_GRIDE_LENGTH;
  maxLimit_ = width;
  Ref<engine::MeshRenderer> renderer = object()->get<engine::MeshRenderer>();
  renderer->mesh = CreateCityBgGrid(gridWidth_);
  if (Ref<engine::Material> material = renderer->material()) {
    auto repeats = static_cast<float>(gridWidth_);  // the grid's picture shows one cell
    material->setMainTextureScale({repeats, repeats});
    material->setQueue(2780);
  }
  UpdateFadeValue(escapleAlpha_);
}

Ref<Mesh> CreateCityGrid::CreateCityBgGrid(int width) {
  LUA_METHOD(CreateCityBgGrid, width);
  // Must be set before the triangles are made, as checkShowQuad reads it for each cell. One cell
  // more in maxLimit_ makes it one less.
  totalIngoreWidth_ = gridWidth_ + GameDefine::CITY_BUILD_INGORE() - maxLimit_;
  auto mesh = New<Mesh>();
  if (width < 1) return mesh;
  auto side = static_cast<float>(width);
  // Cells need one line of corners more than their number: 63 cells take 64 by 64, or 4096
  // vertices. They run from -0.5 to 0.5, so the mesh is one unit wide around its middle.
  for (int row = 0; row <= width; ++row) {
    for (int column = 0; column <= width; ++column) {
      float x = static_cast<float>(column) / side, y = static_cast<float>(row) / side;
      mesh->vertices.push_back({x - 0.5f, y - 0.5f, 0});
      mesh->uv.push_back({x, y, 0, 0});
    }
  }
  Triangles triangles = New<LiveList<int>>();
  // CreateTriangle writes by position, so the list gets its full length first: 6 * 63 * 63 = 23814
  // entries for 63 cells.
  for (int i = 0; i < 6 * width * width; ++i) triangles->push_back(0);
  for (int y = 0; y < width; ++y) {
    for (int x = 0; x < width; ++x) {
      // For x = 2, y = 1 and width 63 the entries begin at (63 + 2) * 6 = 390, and the lower left
      // corner is vertex 64 + 2 = 66.
      CreateTriangle(x, y, triangles, (y * width + x) * 6, y * (width + 1) + x, width);
    }
  }
  for (int corner : *triangles) mesh->triangles.push_back(corner);
  return mesh;
}

// Adds both halves of a cell. Those of hidden cells turn their backs, so that nobody sees them.
void CreateCityGrid::CreateTriangle(int x, int y, Triangles& triangles, int ti, int vi,
                                    int width) const {
  LUA_METHOD(CreateTriangle, x, y, triangles, ti, vi, width);
  int right = vi + 1, above = vi + width + 1;
  std::array corners{vi, above, right, right, above, above + 1};
  // The test counts cells from 1, the loops from 0. Hidden cells keep their six entries, so the
  // positions of the others don't shift. For vertex 66 the first half is 66, 130, 67; swapped it
  // is 66, 67, 130 and faces away.
  if (!checkShowQuad(x + 1, y + 1)) {
    std::swap(corners[1], corners[2]);
    std::swap(corners[4], corners[5]);
  }
  for (int corner : corners) (*triangles)[ti++] = corner;
}

bool CreateCityGrid::checkShowQuad(int x, int y) const {
  LUA_METHOD(checkShowQuad, x, y);
  return GameUtility::checkShowQuad(gridWidth_, totalIngoreWidth_, maxLimit_, x, y) &&
         GuideManager::Instance()->CheckShowQuad(x, y);
}

void CreateCityGrid::UpdateFadeValue(float value) {
  LUA_METHOD(UpdateFadeValue, value);
  object()->get<engine::MeshRenderer>()->setValue("_Alpha", engine::clamp01(value));
}

// Both ways of fading go on from how the grid shows now: else it would flash.

void CreateCityGrid::MeshFadeIn(bool immediate) {
  LUA_METHOD(MeshFadeIn, immediate);
  fadeIn_ = true;
  fadeOut_ = false;
  fadeSpeed_ = immediate ? atOnce : FadeSpeed;
}

void CreateCityGrid::MeshFadeOUt(bool immediate) {
  LUA_METHOD(MeshFadeOUt, immediate);
  fadeIn_ = false;
  fadeOut_ = true;
  // A fade in at once can leave the value far above the limit: 0.016 s * 5000 = 80. Without this
  // cut a gradual fade out at 5 per second would take 16 seconds before anything was seen.
  escapleAlpha_ = std::min(escapleAlpha_, gridMaxAlpha);
  fadeSpeed_ = immediate ? atOnce : FadeSpeed;
}

void CreateCityGrid::update() {
  LUA_METHOD(update);
  if (!fadeIn_ && !fadeOut_) return;
  float step = engine::Time::delta() * fadeSpeed_;
  escapleAlpha_ += fadeIn_ ? step : -step;
  if (escapleAlpha_ > gridMaxAlpha) {
    fadeIn_ = false;
    bool isGradual = fadeSpeed_ < atOnce;  // a gradual fade ends alike at any frame rate
    // A fade at once keeps its overshoot instead, which UpdateFadeValue clamps to 1.
    if (isGradual) escapleAlpha_ = gridMaxAlpha;
  }
  if (escapleAlpha_ < 0) {
    fadeOut_ = false;
    escapleAlpha_ = 0;
  }
  UpdateFadeValue(escapleAlpha_);
}

REGISTER_TYPE(CreateCityGrid);

}  // namespace client
