/*
 * Sets up what a wall needs to load in a test: shaders, materials, and templates for the wall, its
 * land, its effects and its colliders. A test gets a wall from NewWall, starts it, and calls Load
 * to let the loading finish. Prepare hands over the data again when a wall that was given back is
 * to serve another city. The walls stand beneath the shared castle object, and finished counts
 * their reports.
 */
#pragma once
#include "client/assets/res_manager.h"
#include "client/castles/castle_manager.h"
#include "client/city/wall/wall_actor.h"
#include "tests/scene/camera_fixture.h"

namespace client {

// Models for a wall with a gate and a tower, for the land inside, and for what can be tapped.
class WallModelTest : public CameraTest {
 protected:
  WallModelTest()
      : CameraTest({
            {"resources/Shaders/City/PBR.asset", R"({"class": "Shader", "shader": "City/PBR"})"},
            {"resources/Shaders/City/Site.asset", R"({"class": "Shader", "shader": "City/Site"})"},
            {"resources/Shaders/City/Land.asset", R"({"class": "Shader", "shader": "City/Land",
              "passes": ["Surface", "Bake", "ShadowCaster", "Final"]})"},
            {assets + "stone.asset", R"({"class": "Material", "shader": "Shaders/City/PBR"})"},
            {assets + "ground.asset", R"({"class": "Material", "shader": "Shaders/City/Land"})"},
            {assets + "box.asset",
             R"({"class": "Mesh", "vertices": [{"x": -1}, {"x": 1, "y": 3, "z": 1}]})"},
            {prefabs + "citybuild.asset", R"({"class": "Template"})"},
            {prefabs + "selected_Build.asset", R"({"class": "Template"})"},
            {prefabs + "p1010_insideland.asset", land},
            {prefabs + "spread.asset", land},
            {prefabs + "sparks.asset",
             R"({"class": "Template", "components": [{"class": "TelmGFXPlayer"}]})"},
            {prefabs + "chengqiangbox.asset", colliders},
            {prefabs + "wall.asset", model},
        }) {
    engine.finishAll = true;
    engine::Layers::setName(7, "InVisableLayer");
    // Taps count in this state; the tap test switches to LeMaxExpandCity to see them ignored.
    CastleManager::Instance()->citylodStates = static_cast<int>(LodChangeStates::LeMinExpandCity);
  }
  // Runs before the base class takes the engine down, so the walls left over are destroyed while
  // it still works. Tests destroy some walls themselves, hence the check.
  ~WallModelTest() override {
    for (const Ref<WallActor>& wall : made) {
      if (!wall->IsDestroyed()) wall->Destroy();
    }
  }

  // Tests find parts by these names, as in wall(Clone)/cityWall/stones, so a renamed node breaks
  // them. The tower's construction effect lies one level deeper than the gate's.
  static constexpr const char* model = R"({"class": "Template", "name": "wall", "children": [
    {"name": "light", "components": [{"class": "Light"}]},
    {"name": "cityWall_levelup"},
    {"name": "cityWall", "children": [
      {"name": "stones", "components":
        [{"class": "MeshRenderer", "mesh": "Asset/box", "sharedMaterials": ["Asset/stone"]}]},
      {"name": "pd1011_building", "children": [
        {"name": "gate", "components":
          [{"class": "MeshRenderer", "mesh": "Asset/box", "sharedMaterials": ["Asset/stone"]}]},
        {"name": "fx_common_construct_02"}]}]},
    {"name": "turret", "children": [{"name": "pd1012_building_02", "children": [
      {"name": "tower", "components":
        [{"class": "MeshRenderer", "mesh": "Asset/box", "sharedMaterials": ["Asset/stone"]}]},
      {"name": "works", "children": [{"name": "fx_common_construct_01"}]}]}]}]})";
  // Templates of the ground inside the wall, and of the effect that spreads over it.
  static constexpr const char* land = R"({"class": "Template", "components":
    [{"class": "MeshRenderer", "mesh": "Asset/box", "sharedMaterials": ["Asset/ground"]}]})";
  // The name decides what a tap reports: doorSouth gives the wall's 500, east the tower's 600
  // together with a 2.
  static constexpr const char* colliders = R"({"class": "Template", "children": [
    {"name": "north", "components": [{"class": "BoxCollider"}]},
    {"name": "doorSouth", "components": [{"class": "BoxCollider"}]},
    {"name": "east", "components": [{"class": "BoxCollider"}]}]})";

  // Loading takes several frames. The five steps add up to 0.05 seconds, little beside the seconds
  // that building sites and spreading effects last.
  void Load() {
    for (int i = 0; i < 5; ++i) engine.step(0.01);
  }
  // The wall of a player's city of that many cells along a side, before it begins to load.
  Ref<WallActor> NewWall(bool isOwn = true, int citySpace = 55,
                         const std::string& model = "models/prefabs/wall", bool isPlayer = true) {
    // The wall is not started here, so a test can still change its data or make requests before
    // loading begins.
    auto wall = New<WallActor>();
    Prepare(wall, isOwn, citySpace, model, isPlayer);
    made.push_back(wall);
    return wall;
  }
  void Prepare(const Ref<WallActor>& wall, bool isOwn = true, int citySpace = 55,
               const std::string& model = "models/prefabs/wall", bool isPlayer = true) {
    // The report is bound to the castle: once that object is destroyed, finished no longer counts.
    wall->SetData(castle->transform(), 12, citySpace, 500, 51, 0, isPlayer,
                  {castle, [this](const Ref<WallActor>&) { ++finished; }});
    if (isOwn) wall->SetTowerData(600, 61);
    wall->wallModelPath = model;
  }

  // Static, because the constructor passes these paths to the base class before ordinary members
  // exist.
  static inline const std::string assets = "Works/Resources/Asset/";
  static inline const std::string prefabs = "Works/Resources/models/prefabs/";
  Ref<engine::SceneObject> castle = engine::createObject("castle");
  std::vector<Ref<WallActor>> made;
  int finished = 0;  // how many walls have told that they are finished
};

}  // namespace client
