#pragma once
#include <map>

#include "client/assets/held_asset.h"
#include "client/core/game_define.h"
#include "client/core/module_manager.h"
#include "client/scene/camera_messages.h"
#include "client/world/territory/area_line_tools.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

namespace client {

// The border lines of all territories, each with an id. Workers build their bands; all of them are
// drawn as one mesh, only that of the land which is being placed by itself.
class MapAreaLineManager : public ModuleManager<MapAreaLineManager> {
 public:
  void Start() override;
  void Destroy() override;
  void Tick(float deltaTime) override;

  // Draws a border line, in place of one with the same id. It shows unless its colour is
  // transparent or the player wants to see none; broken lines only near the ground.
  void SpawnAreaLine(int id, const std::vector<int>& tileId, engine::Color color,
                     MapAreaLineEnum mAlEnum, bool isPreivew);
  void DeleteAreaLine(int id);
  void UpdateAreaLine(int id, engine::Color color);
  void SetAreaLineVisible(int id, bool isVisible);  // makes the line's colour opaque or transparent
  void SetBrokenSolidProperty(int id, bool isBroken);
  std::vector<int> GetAllLines(bool includeInvisible) const;

  void SetFilterState(bool isOn);  // whether the player wants to see lines
  void SetVisible(bool isVisible);
  void SetLineTiling(float tilingScale);  // scales the pattern of lines built from now on
  // Takes another band of camera heights. High up corners are sharp and broken lines hidden.
  void SetLod(int lodId);
  AreaLineEnum GetCurAreaLineEnum() const;
  bool GetCurAreaBrokenLineVisible() const;
  BOOST_DESCRIBE_CLASS(MapAreaLineManager, (ModuleManager<MapAreaLineManager>), (), (), ())

 private:
  struct Line {
    engine::Color color;
    MapAreaLineEnum kind = MapAreaLineEnum::Solid;
    std::vector<int> cells;
    bool isPreview = false;
    int request = 0;         // number of the last request: older bands come too late
    bool isAwaited = false;  // the requested band has yet to come
    AreaLineEnum style = AreaLineEnum::Angle;  // style of the last request
    LineMesh mesh{};                           // the line's mesh; empty until its band has come
    // Place of the line's first vertex in the whole mesh, unless that is out of date.
    int beginIndex = 0;
  };

  bool OnMaterialLoaded(const Ref<engine::Material>& loaded);
  void OnLodChange(const Ref<IMessage>& message);
  // Asks for a line's band in the style of the camera's height.
  void MakeAllianceAreaLine(int id);
  void OnLineMade(int id, int request, const LineMesh& mesh);
  bool IsComplete() const;
  void RefreshMesh();
  void SetLineFactors();
  Line* Find(int id);
  bool IsVisible(const Line& line) const;
  void Paint(Line& line);

  static constexpr float CHECK_TIME = 1;  // seconds after the start in which nothing is merged

  std::map<int, Line> lines_;
  int requests_ = 0;
  HeldAsset materialAsset_;
  Ref<engine::Material> lineMat_;
  Ref<engine::Mesh> wholeMesh_, preivewMesh_;
  bool isMeshDirty_ = false;
  float lastDeltaTime_ = 0;  // seconds since the start
  bool isContainPreivewLine_ = false;

  // Bands of camera heights: up to the first one all lines are hidden, up to the second they are
  // drawn as from near.
  int areaLineHideLodId_ = 1, areaLineLodId_ = 5;
  int curLod_ = 0;
  AreaLineEnum lastAreaLineEnum_ = AreaLineEnum::Angle;
  // Values for the material, by band of camera heights.
  std::map<int, float> lodFactor_, solidLodFactor_;
  float lastLodFactor_ = GameDefine::DefaultLodFactor;  // the values that the material has
  float lastSolidLodFactor_ = GameDefine::DefaultSolideFactor;
  float tilingScale_ = 0.5f;

  bool isWanted_ = true;   // the rules want to see lines
  bool isVisible_ = true;  // lines can be seen from the camera's height
  bool isFilterOn_ = true;
};

}  // namespace client
