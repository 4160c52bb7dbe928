/*
 * Sets up buildings in an engine that tests move step by step, with small models, materials,
 * shaders and Lua settings written for them. NotingCity takes the reports of the buildings and
 * turns them into words, which Heard hands over and forgets. The constructor of BuildingTest
 * writes the assets, loads the settings and places camera and city. A test then calls spawn, lets
 * time pass with run, and looks at node, model, city or events. A model may take some steps to
 * load, so tests let time pass before they ask for it.
 */
#pragma once
#include "client/assets/res_manager.h"
#include "client/castles/castle_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/buildings/rcity_building.h"
#include "client/city/ground/bake_city_road_render.h"
#include "client/core/lua_event_key.h"
#include "engine/assets/builtin.h"
#include "tests/scene/camera_fixture.h"

namespace client {

// A city that only notes what its buildings report.
class NotingCity : public Object, public CityBuildingDelegate, public CityBakeDelegate {
 public:
  void OnBuildingBeginDraging(int64_t) override { Note("begin"); }
  void OnBuildingDraging(int64_t, int curIndex, engine::Box curBounds) override {
    Note("drag " + std::to_string(curIndex));
    box = curBounds;
  }
  void OnBuildingEndDrag(int64_t) override { Note("end"); }
  void OnPlaceReChangeHandler(int64_t) override { Note("settled"); }
  void OnBuildingLoadFinish(bool bSucess) override { Note(bSucess ? "loaded" : "failed"); }
  void OnBuildingIndexChange(const Ref<LCityBuilding>& building) override {
    Note("at " + std::to_string(building->buildingIndex()));
  }
  void OnChangeBuildingState(bool add, const Ref<LCityBuilding>&) override {
    Note(add ? "paint" : "clear");
  }
  void ClearMultiSelectState() override { Note("unselect"); }
  void OnMultiBuildingDragStart() override { Note("begin all"); }
  void OnMultiBuildingDraging(engine::Vec3) override { Note("drag all"); }
  void OnMultiBuildingDragEnd(const Ref<LCityBuilding>&) override { Note("end all"); }
  void OnChangeBuildingModel(const Ref<LCityBuilding>&) override { Note("tile"); }
  void OnBuildingSelectState(const Ref<LCityBuilding>&) override {}
  void BakeRoad() override {}
  void AddRoad(const Ref<engine::Renderer>& road, engine::Vec4 uv) override {
    roads[road->id()] = uv;
  }
  void RemoveRoad(const Ref<engine::Renderer>& road) override { roads.erase(road->id()); }
  void ChangeBakeParams() override {}
  BOOST_DESCRIBE_CLASS(NotingCity, (Object), (), (), ())

  std::vector<std::string> Heard() { return std::exchange(heard_, {}); }

  engine::Box box;                    // where the building stood in the latest step of a drag
  std::map<int, engine::Vec4> roads;  // values of the roads' shaders, by renderer

 private:
  void Note(const std::string& what) { heard_.push_back(what); }

  // Reports in the order they came since the last call of Heard.
  std::vector<std::string> heard_;
};

// Buildings of 2 by 2 cells in a city whose corner lies below the middle of the screen. Model 1 is a house,
// 2 a larger one, 3 a road tile for every neighbourhood, 4 one that doesn't exist.
class BuildingTest : public CameraTest {
 protected:
  struct Kind {
    // Cell 1500 is column 15 of row 27 in a grid 55 cells wide: 27 * 55 + 15. Tests that want a
    // second building apart from the first take 1520, which is 20 columns further in the same row.
    int model = 1, type = 1, index = 1500;
    bool main = false, own = true, road = false;
  };

  BuildingTest() {
    engine.finishAll = true;
    engine::Layers::setName(7, "InVisableLayer");
    for (const char* name : {"City/House", "City/Site", "City/PBR"}) Shader(name);
    // Models, scaffolds and effects are hung under the child "model", and tests find it by this
    // name.
    Template("citybuild",
             R"("components": [{"class": "BoxCollider"}], "children": [{"name": "model"}])");
    Template("selected_build", R"("children": [{"name": "ruler", "components": [)" +
                                   Drawn("Ruler") +
                                   R"(]}, {"name": "leftArrow"}, {"name": "downArrow"},
                                   {"name": "rightArrow"}, {"name": "upArrow"}])");
    // One text serves for four templates, so house, tower and road differ by name alone. Each has
    // a single light and a single renderer on its root, from which tests can read how the whole
    // model looks.
    std::string house = R"("components": [)" + Drawn("House") + R"(, {"class": "Light"},
      {"class": "MotionActorSkillActonMgr"}, {"class": "BuildManifest", "PrefabSize": {"x": 1, "y": 2,
      "z": 1}, "_buldingsRenderes": ["."]}], "children": [{"name": "flag"}])";
    for (const char* name : {"house", "house_lod1", "tower", "road"}) Template(name, house);
    Template("smoke", R"("components": [)" + Drawn("Smoke") + "]");
    Write("Works/Resources/models/box.asset", R"({"class": "Mesh"})");
    Material("House", "City/House");
    Material("materials/citygridstencil", "City/House");
    Material("Ruler", "City/House");
    Material("Smoke", "City/PBR");
    // Lets the engine list the folders' files anew.
    for (const auto& files : engine::Builtin::folders()) files->unload(false);
    // Lua counts from 1, so model 1 has the skin "house" and 4 the skin "missing", for which no
    // template is written here. For other ids, such as 99, GetModelNatvInfo returns nothing.
    // Played gathers the actions asked for: index 1 followed by model action 2 gives "1 m2 ",
    // while model actions of 0 or less leave no trace.
    LuaManager::Instance()->LoadString(R"(
      local skins = { "house", "tower", "road", "missing" }
      function GetModelNatvInfo(id)
        if skins[id] then
          return { skin = "models/prefabs/" .. skins[id], rotate = 90, scale = 2, inCityScale = 0.5,
                   priority = id * 10, space = { 0, 2, 2 } }
        end
      end
      function GetRoadModelAroundTypeConfig() return { [52] = { [0] = 3, [6] = 3 } } end
      function CheckAutoChangeRoadByType() return { 52 } end
      GlobalConfig.GetDontShowLoadEffectBuildingList = function() return { 60 } end
      Config.GetBigWorldCameraMinHeight, Config.GetBigWorldCameraMaxHeight = 10, 110
      Config.GetBigWorldCityHeight, Config.GetBigWorldMaxExpandCityHeight = 20, 35
      Config.GetReplaceModelCameraHeight = 60
      Played = ""
      local actions = Client.MotionActorSkillActonMgr
      Client.Replace(actions, "PlaySkillIndex", function(_, index) Played = Played .. index .. " " end)
      Client.Replace(Client.BaseSkillActionMgr, "PlayModelSkill",
                     function(_, type) if type > 0 then Played = Played .. "m" .. type .. " " end end)
    )");
    // The city is seen from near; tests that want it seen from afar set LeMax.
    castles->citylodStates = static_cast<int>(LodChangeStates::LeMaxExpandCity);
    camera->transform()->setPosition({500, 5, 495});
    root->setPosition(ground(middle));
    buildings = BuildingManager::Instance();
    // This uses buildings, so it has to come after the line above. Events of these three steps
    // aren't gathered, because their handler is set afterwards.
    run(3);
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      events.emplace_back(id, values);
    };
  }

  static std::string Drawn(const std::string& material) {
    return R"({"class": "MeshRenderer", "mesh": "models/box", "sharedMaterials": ["models/)" +
           material + R"("]})";
  }
  // The content is put between the name and the closing brace, so it has to consist of JSON
  // members without braces around them.
  void Template(const std::string& name, const std::string& content) {
    Write("Works/Resources/models/prefabs/" + name + ".asset",
          R"({"class": "Template", "name": ")" + name + R"(", )" + content + "}");
  }
  void Material(const std::string& name, const std::string& shader) {
    // A material refers to its shader by the path of the asset, with "Shaders/" in front, while
    // the asset itself holds the bare name that tests compare.
    Write("Works/Resources/models/" + name + ".asset",
          R"({"class": "Material", "shader": "Shaders/)" + shader + R"("})");
  }
  void Shader(const std::string& name) {
    Write("Works/Resources/Shaders/" + name + ".asset",
          R"({"class": "Shader", "shader": ")" + name + R"("})");
  }

  // The uid is what node, model and DeleteCityBuilding later ask for. The size is 2 by 2 cells
  // whatever the kind.
  Ref<LCityBuilding> spawn(int64_t uid, Kind kind) {
    return buildings->SpwanCityBuilding(city, 7, uid, 1, kind.main, kind.model, {2, 2}, kind.own,
                                        root, city, kind.index, kind.type, true, true, kind.road,
                                        false);
  }
  // A step is a tenth of a second, so run(10) lasts one second. The engine moves first, then the
  // manager is given the same time.
  void run(int steps) {
    for (int i = 0; i < steps; ++i) {
      engine.step(0.1);
      buildings->Tick(0.1f);
      buildings->Update();
    }
  }
  Ref<engine::SceneObject> node(int64_t uid) const {
    return buildings->GetRBuilding(uid)->Target()->object();
  }
  Ref<engine::SceneObject> model(int64_t uid) const {
    // This is the model for the near view; the one for the far view is found in worldLodBuilding.
    return buildings->GetRBuilding(uid)->defaultHDBuilding->GetRoot();
  }

  static constexpr Vec2 middle{500, 500};
  Ref<CastleManager> castles = CastleManager::Instance();
  Ref<NotingCity> city = New<NotingCity>();
  Ref<engine::Transform> root = engine::createObject("city")->transform();
  Ref<BuildingManager> buildings;
  std::vector<std::pair<int, Args>> events;  // events that the rules got
};

}  // namespace client
