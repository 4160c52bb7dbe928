#pragma once
#include "client/assets/res_manager.h"
#include "client/castles/castle_manager.h"
#include "client/city/wall/wall_actor.h"
#include "tests/scene/camera_fixture.h"

namespace client {

// Models for a wall: a gate, a tower and a decal, with the land inside and what can be tapped.
class WallTest : public CameraTest {
 protected:
  WallTest()
      : CameraTest({
            {prefabs + "citybuild.asset", R"({"class": "Template"})"},
            {prefabs + "selected_Build.asset", R"({"class": "Template"})"},
            {assets + "stone.asset", R"({"class": "Material", "shader": "City/PBR"})"},
            {assets + "paint.asset", R"({"class": "Material", "shader": "City/Paint"})"},
            {assets + "ground.asset", R"({"class": "Material", "shader": "City/Land"})"},
            {assets + "box.asset",
             R"({"class": "Mesh", "vertices": [{"x": -1}, {"x": 1, "y": 3, "z": 1}]})"},
            {"Works/Resources/Shader/Shader/PBR.asset",
             R"({"class": "Shader", "shader": "City/PBR"})"},
            {"Works/Resources/Shader/Shader/Paint.asset",
             R"({"class": "Shader", "shader": "City/Paint"})"},
            {"Works/Resources/Shader/Shader/Site.asset",
             R"({"class": "Shader", "shader": "City/Site"})"},
            {"Works/Resources/Shader/Shader/Land.asset", R"({"class": "Shader",
              "shader": "City/Land", "passes": ["Surface", "Bake", "ShadowCaster", "Final"]})"},
            {prefabs + "p1010_insideland.asset",
             R"({"class": "Template", "name": "land", "components": [)" + Drawn("ground") + "]}"},
            {prefabs + "spread.asset",
             R"({"class": "Template", "components": [)" + Drawn("ground") + "]}"},
            {prefabs + "chengqiangbox.asset", R"({"class": "Template", "children": [)" +
                                                  Collider("north") + Collider("doorSouth") +
                                                  Collider("east", "") + "]}"},
            {prefabs + "sparks.asset",
             R"({"class": "Template", "components": [{"class": "TelmGFXPlayer"}]})"},
            {prefabs + "wall.asset", R"({"class": "Template", "name": "wall", "children": [
              {"name": "light", "components": [{"class": "Light"}]},
              {"name": "cityWall_levelup"},
              {"name": "cityWall", "children": [
                {"name": "stones", "components": [)" +
                                         Drawn("stone") + R"(]},
                {"name": "pd1011_building", "children": [
                  {"name": "gate", "components": [)" +
                                         Drawn("stone") + R"(]},
                  {"name": "fx_common_construct_02"}]}]},
              {"name": "turret", "children": [{"name": "pd1012_building_02", "children": [
                {"name": "tower", "components": [)" +
                                         Drawn("stone") + R"(]},
                {"name": "fx_common_construct_01"}]}]}]})"},
        }) {
    engine.finishAll = true;
    engine::Layers::setName(7, "InVisableLayer");
    CastleManager::Instance()->citylodStates = static_cast<int>(LodChangeStates::LeMinExpandCity);
  }
  ~WallTest() override {
    for (const Ref<WallActor>& wall : made) {
      if (!wall->IsDestroyed()) wall->Destroy();
    }
  }

  static std::string Drawn(const std::string& material) {
    return R"({"class": "MeshRenderer", "mesh": "Asset/box", "sharedMaterials": ["Asset/)" +
           material + R"("]})";
  }
  static std::string Collider(const std::string& name, const std::string& end = ", ") {
    return R"({"name": ")" + name + R"(", "components": [{"class": "BoxCollider"}]})" + end;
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
