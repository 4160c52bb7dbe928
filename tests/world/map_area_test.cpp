/*
 * Checks the spiral order in which territories are mapped to cells, and the labels that lie on the
 * map with the names of areas. The Lua script written by the fixture supplies the area lists and
 * the grid size, and its own print collects messages in Told. For the labels, the first
 * SetVisible(true) starts the loading, Load() gives it frames to finish, later calls switch the
 * layer, and End() removes the labels.
 */
#include "client/assets/res_manager.h"
#include "client/world/environment/map_area_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/text.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

// The third area has no name and the fourth no place.
class MapAreaTest : public ClientTest {
 protected:
  MapAreaTest() {
    Write("Works/Resources/framework/Release.lua", "");
    Write("Works/Resources/main.lua", R"(
      function GetMapAreaIdList() return { 1, 7, 8, 9 } end
      function GetMapAreaNameList() return { [1] = "Green Valley", [7] = "High Rocks", [9] = "Nowhere" } end
      function GetMapAreaPosList()
        return { [1] = Client.engine.Vec2(100, 200), [7] = Client.engine.Vec2(5, 6),
                 [8] = Client.engine.Vec2(1, 1) }
      end
      Told = ""
      function print(line) Told = Told .. line .. "; " end
      Size = 4
      return { GetLuaValue = function() return Size end }
    )");
    Write("Works/Resources/models/prefabs/map_text.asset",
          R"({"class": "Template", "layer": "Names",
      "transform": {"rect": {}}, "components": [{"class": "WorldText"}, {"class": "MeshRenderer"}]})");
    // The label's prefab names its layer by text, so the number has to be given that name first.
    // The tests then tell shown labels (3) from hidden ones (7).
    engine::Layers::setName(3, "Names");
    engine::Layers::setName(7, "InVisableLayer");
    engine.finishAll = true;
    StartResourceMode();
    LuaManager::Instance()->InitLuaEnv();
  }

  void Load() {
    for (int i = 0; i < 5; ++i) engine.step();
  }
  static std::vector<int> Cells(int size) {
    // GetLuaValue in the script returns Size at the moment of the call, so the size is set before
    // a new manager can ask for it.
    LuaManager::Instance()->LoadString("Size = " + std::to_string(size));
    auto areas = New<MapAreaManager>();
    std::vector<int> cells;
    for (int id = 0; id < size * size; ++id) cells.push_back(areas->GetIndexByTerrtoryId(id));
    // Valid ids run from 0 to size * size - 1; either neighbour of that range gives -1.
    EXPECT_EQ(areas->GetIndexByTerrtoryId(size * size), -1);
    EXPECT_EQ(areas->GetIndexByTerrtoryId(-1), -1);
    return cells;
  }
};

TEST_F(MapAreaTest, TerritoriesAreNumberedInASpiralFromTheMiddle) {
  // A cell is row * 4 + column. The spiral starts at 10 (row 2, column 2), goes on to 6, 5 and 9
  // to close the inner square, and then runs round the border from 13 to 12.
  EXPECT_EQ(Cells(4), (std::vector{10, 6, 5, 9, 13, 14, 15, 11, 7, 3, 2, 1, 0, 4, 8, 12}));
  std::vector<int> odd = Cells(5);
  // Nine ids are enough here: they are the middle cell 12 and the complete ring around it. Unlike
  // the even grid, the first step goes up by a row, from 12 to 17.
  odd.resize(9);
  EXPECT_EQ(odd, (std::vector{12, 17, 18, 13, 8, 7, 6, 11, 16}));
  EXPECT_TRUE(Cells(0).empty());
}

TEST_F(MapAreaTest, TheWorldHandsTheRulesOnToAnotherManagerUnlessTheyAnswerThemselves) {
  // Replace returns the former function, which the new one calls through own, so 10 becomes 110.
  // The area manager asked directly still says 10, and nil takes the replacement away.
  LuaManager::Instance()->LoadString(R"(
    local world, own = Client.BigWorldManager.Instance
    local answers = { world:GetIndexByTerrId(0) }
    own = Client.Replace(Client.BigWorldManager, "GetIndexByTerrId", function(self, id) return own(self, id) + 100 end)
    answers[2] = world:GetIndexByTerrId(0)
    answers[3] = Client.MapAreaManager.Instance:GetIndexByTerrtoryId(0)
    Client.Replace(Client.BigWorldManager, "GetIndexByTerrId", nil)
    answers[4] = world:GetIndexByTerrId(0)
    told = table.concat(answers, " ")
  )");
  EXPECT_EQ(Global("told"), "10 110 10 10");
}

TEST_F(MapAreaTest, WithoutAListOfThemAreasHaveNoNames) {
  LuaManager::Instance()->LoadString(R"(
    GetMapAreaIdList = nil
    function GetMapAreaNameList() return "Green Valley" end
  )");
  engine.expectError("GetMapAreaNameList");
  EXPECT_EQ(Cells(2).size(), 4);
}

TEST_F(MapAreaTest, NamesLieOnTheGroundWhileTheyAreToBeSeen) {
  Ref<BigWorldManager> world = BigWorldManager::Instance();
  MapAreaManager::Instance()->SetVisible(false);
  // Hiding labels that were never shown must not create their root.
  EXPECT_FALSE(engine::findObject("MapAreaNameRoot"));
  MapAreaManager::Instance()->SetVisible(true);
  Load();
  Ref<engine::Transform> root = engine::findObject("MapAreaNameRoot")->transform();
  // Only areas 1 and 7 have both a name and a place, so four ids make two labels.
  ASSERT_EQ(root->childCount(), 2);
  EXPECT_EQ(Global("Told"), "Area 8 of the map has no name; ");
  Ref<engine::SceneObject> label = root->child(0)->object();
  Ref<engine::WorldText> text = label->get<engine::WorldText>();
  EXPECT_EQ(text->text, "Green Valley");
  EXPECT_EQ(text->fontSize, 360);
  // The Lua pair (100, 200) becomes x and z; y is the height above the ground.
  EXPECT_EQ(label->transform()->position(), (engine::Vec3{100, 12, 200}));
  EXPECT_EQ(label->transform()->rect().width, 300);
  EXPECT_EQ(label->layer(), 3);

  MapAreaManager::Instance()->SetVisible(false);
  // Hiding keeps the object and only moves it to another layer, so showing it again needs no
  // loading.
  EXPECT_EQ(label->layer(), 7);
  MapAreaManager::Instance()->SetVisible(true);
  EXPECT_EQ(label->layer(), 3);
  MapAreaManager::Instance()->End();
  Load();
  EXPECT_FALSE(label);
  EXPECT_FALSE(engine::findObject("MapAreaNameRoot"));  // the scene stays for the next world
}

TEST_F(MapAreaTest, ALabelThatComesLateTakesTheStateOfThatMoment) {
  Ref<MapAreaManager> areas = MapAreaManager::Instance();
  // Both calls come before the prefab has arrived, so the label is made after the hiding and has
  // to start in the hidden layer.
  areas->SetVisible(true);
  areas->SetVisible(false);
  Load();
  EXPECT_EQ(engine::findObject("MapAreaNameRoot")->transform()->child(1)->object()->layer(), 7);
}

}  // namespace
}  // namespace client
