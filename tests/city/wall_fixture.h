#pragma once
#include "client/assets/res_manager.h"
#include "client/castles/castle_manager.h"
#include "client/city/wall/wall_actor.h"
#include "tests/scene/camera_fixture.h"

namespace client {

// Models for a wall: a gate, a tower and a decal, with the land inside and what can be tapped.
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
            {prefabs + "p1010_insideland.asset", Template("land", Drawn("ground"))},
            {prefabs + "spread.asset", Template("spread", Drawn("ground"))},
            {prefabs + "sparks.asset", Template("sparks", R"({"class": "TelmGFXPlayer"})")},
            {prefabs + "chengqiangbox.asset", Template("chengqiangbox", "", R"(
              {"name": "north", "components": [{"class": "BoxCollider"}]},
              {"name": "doorSouth", "components": [{"class": "BoxCollider"}]},
              {"name": "east", "components": [{"class": "BoxCollider"}]})")},
            {prefabs + "wall.asset", Template("wall", "", R"(
              {"name": "light", "components": [{"class": "Light"}]},
              {"name": "cityWall_levelup"},
              {"name": "cityWall", "children": [
                {"name": "stones", "components": [)" + Drawn("stone") + R"(]},
                {"name": "pd1011_building", "children": [
                  {"name": "gate", "components": [)" + Drawn("stone") + R"(]},
                  {"name": "fx_common_construct_02"}]}]},
              {"name": "turret", "children": [{"name": "pd1012_building_02", "children": [
                {"name": "tower", "components": [)" + Drawn("stone") + R"(]},
                {"name": "fx_common_construct_01"}]}]})")},
        }) {
    engine.finishAll = true;
    engine::Layers::setName(7, "InVisableLayer");
    CastleManager::Instance()->citylodStates = static_cast<int>(LodChangeStates::LeMinExpandCity);
  }
  ~WallModelTest() override {
    for (const Ref<WallActor>& wall : made) {
      if (!wall->IsDestroyed()) wall->Destroy();
    }
  }

  static std::string Template(const std::string& name, const std::string& components,
                              const std::string& children = "") {
    return R"({"class": "Template", "name": ")" + name + R"(", "components": [)" + components +
           R"(], "children": [)" + children + "]}";
  }
  static std::string Drawn(const std::string& material) {
    return R"({"class": "MeshRenderer", "mesh": "Asset/box", "sharedMaterials": ["Asset/)" +
           material + R"("]})";
  }

  void Load() {
    for (int i = 0; i < 5; ++i) {
      engine.step(0.01);
      ResManager::Instance()->LateUpdate(0.01f);
    }
  }
  // The wall of a player's city of that many cells along a side, before it begins to load.
  Ref<WallActor> NewWall(bool isOwn = true, int citySpace = 55,
                         const std::string& model = "models/prefabs/wall", bool isPlayer = true) {
    auto wall = New<WallActor>();
    Prepare(wall, isOwn, citySpace, model, isPlayer);
    made.push_back(wall);
    return wall;
  }
  void Prepare(const Ref<WallActor>& wall, bool isOwn = true, int citySpace = 55,
               const std::string& model = "models/prefabs/wall", bool isPlayer = true) {
    wall->SetData(castle->transform(), 12, citySpace, 500, 51, 0, isPlayer,
                  {castle, [this](const Ref<WallActor>&) { ++finished; }});
    if (isOwn) wall->SetTowerData(600, 61);
    wall->wallModelPath = model;
  }

  static inline const std::string assets = "Works/Resources/Asset/";
  static inline const std::string prefabs = "Works/Resources/models/prefabs/";
  Ref<engine::SceneObject> castle = engine::createObject("castle");
  std::vector<Ref<WallActor>> made;
  int finished = 0;  // walls that told so
};

}  // namespace client
