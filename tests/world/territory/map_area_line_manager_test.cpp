/*
 * Checks which border lines are drawn, and how, as the camera's band, the filter, the world and
 * the lines themselves change. Each test drives the manager through the fixture and compares the
 * text of its mesh. Building goes through workers, so new lines are expected only after settle(),
 * while changes of colour, visibility or filter are often checked at once, without waiting.
 */
#include "client/world/territory/territory_manager.h"
#include "tests/world/territory/area_lines_fixture.h"

namespace client {
namespace {

using enum MapAreaLineEnum;

// A line with rounded corners has 50 vertices here, a sharp one 16.
TEST_F(AreaLinesTest, CornersAndBrokenLinesFollowTheCamerasHeight) {
  spawn(1, 1);
  spawn(2, 1, Broken);
  spawn(3, 1, Broken_Solid);
  settle();
  EXPECT_EQ(shown(), "1: 50; 2 broken: 50; 3 broken: 50; ");
  // Above band 4 corners are sharp, Broken lines vanish and Broken_Solid ones turn solid.
  band(6);
  settle();
  EXPECT_EQ(shown(), "1: 16; 3: 16; ");
  // A line spawned while its kind is out of sight is kept, and appears once the camera is back in
  // band 4.
  spawn(4, 1, Broken);
  settle();
  EXPECT_EQ(shown(), "1: 16; 3: 16; ");
  band(4);
  settle();
  EXPECT_EQ(shown(), "1: 50; 2 broken: 50; 3 broken: 50; 4 broken: 50; ");
}

TEST_F(AreaLinesTest, TheMaterialHearsOfTheHeight) {
  Ref<engine::Material> material;
  for (const auto& one : engine::liveObjects<engine::Material>()) material = one;
  ASSERT_TRUE(material);
  struct {
    int band;
    float solid, broken;
  } cases[] = {{2, 7, 2}, {6, 30, 20}, {7, 40, 20}, {1, 40, 20}, {4, 7, 2}};
  // The values are read right after the event, without a tick. Band 7 has no factor for broken
  // lines, so their 20 stays, and band 1, where no lines are drawn, leaves both as they were.
  for (auto [id, solid, broken] : cases) {
    band(id);
    EXPECT_EQ(material->get<float>("_w1"), solid) << id;
    EXPECT_EQ(material->get<float>("_w2"), broken) << id;
  }
}

TEST_F(AreaLinesTest, TheFilterHidesAllLines) {
  spawn(1, 1);
  spawn(2, 1, Broken);
  settle();
  lines->SetAreaLineVisible(1, false);
  spawn(3, 1);  // the band of line 3 comes when the filter is off
  lines->SetFilterState(false);
  spawn(4, 1, Broken);
  settle();
  // The new colour is kept while the filter hides the line, but does not bring it into view.
  lines->UpdateAreaLine(3, {5, 0, 0, 1});
  EXPECT_EQ(shown(), "");
  EXPECT_EQ(lines->GetAllLines(false), std::vector<int>());
  lines->SetFilterState(true);
  EXPECT_EQ(shown(), "2 broken: 50; 4 broken: 50; 5: 50; ");  // line 1 is hidden by itself
  band(6);
  settle();
  lines->SetFilterState(false);
  // The filter is a state and not a count: one true undoes both calls.
  lines->SetFilterState(false);
  lines->SetFilterState(true);
  EXPECT_EQ(shown(), "5: 16; ");
}

TEST_F(AreaLinesTest, CellsMayBeSmall) {
  // Rounding uses up four spans of a side, so on a side of 4 the span has to be below 1 for the 50
  // vertices to come out.
  MapConfigManager::Instance()->TerritorySize = 4;
  spawn(1, 1);
  settle();
  EXPECT_EQ(shown(), "1: 50; ");
  band(6);
  settle();
  EXPECT_EQ(shown(), "1: 16; ");
}

TEST_F(AreaLinesTest, TransparentLinesAreFilteredToo) {
  for (MapAreaLineEnum kind : {Solid, Broken}) {
    spawn(1, 1, kind);
    lines->UpdateAreaLine(1, {1, 0, 0, 0.5f});
    settle();
    lines->SetFilterState(false);
    EXPECT_EQ(shown(), "");
    lines->SetFilterState(true);
    EXPECT_NE(shown(), "");
    for (const Ref<engine::Mesh>& mesh : engine::liveObjects<engine::Mesh>()) {
      if (mesh->name() != "area lines") continue;
      // Showing the line again has to bring back its own alpha, not full opacity.
      EXPECT_EQ(mesh->colors.front().a, 0.5f);
    }
  }
}

TEST_F(AreaLinesTest, WhoHidesTheBordersSeesNoneInTheNextWorldEither) {
  Ref<TerritoryManager> land = TerritoryManager::Instance();
  // The choice must outlast the line manager, which is replaced in each round. The last round
  // shows that borders can come back after a world without them.
  for (bool isOn : {true, false, true}) {
    land->SetFilterState(isOn);
    land->OnMapUnload();
    lines->End();
    lines = MapAreaLineManager::Instance();
    lines->Start();
    // A new manager draws nothing until it hears of a band, so without this the lines would be
    // missing whatever the filter says.
    band(2);
    land->OnMapLoad();
    spawn(1, 1);
    lines->Tick(1);
    settle();
    EXPECT_EQ(shown() != "", isOn);
  }
}

TEST_F(AreaLinesTest, AWorldThatBeginsNearTheGroundShowsNone) {
  lines->End();
  lines = MapAreaLineManager::Instance();
  lines->Start();
  spawn(1, 1);
  // No band has been told yet, so the line is built but stays out of sight.
  lines->Tick(1);
  settle();
  EXPECT_EQ(shown(), "");
  spawn(2, 1, Broken);
  settle();
  band(6);  // the camera enters the next band at once
  lines->Tick(1);
  settle();
  EXPECT_EQ(shown(), "1: 16; ");
}

TEST_F(AreaLinesTest, ALineStaysUntilTheNextOneHasCome) {
  spawn(1, 1);
  settle();
  lines->DeleteAreaLine(1);
  spawn(2, 1, Solid, true);
  // Without the wait for workers the new line cannot be in yet, so the deleted one is still drawn
  // and the border does not flicker.
  lines->Tick(1);
  EXPECT_EQ(shown(), "1: 50; ");
  settle();
  EXPECT_EQ(shown(), "2: 50; ");
  spawn(3, 1);
  lines->UpdateAreaLine(2, {7, 0, 0, 1});  // a colour that is told at once is seen at once
  lines->Tick(1);
  EXPECT_EQ(shown(), "2: 50; ");
  settle();
  EXPECT_EQ(shown(), "3: 50; 7: 50; ");
  lines->UpdateAreaLine(2, {2, 0, 0, 1});
  lines->DeleteAreaLine(3);
  lines->DeleteAreaLine(2);
  spawn(1, 1);
  lines->Tick(1);
  // The preview also keeps its deleted line until the next mesh is in, and in the colour it was
  // given last.
  EXPECT_EQ(shown("preview line"), "2: 50; ");
  settle();
  EXPECT_EQ(shown("preview line"), "");
}

TEST_F(AreaLinesTest, LinesChangeWhileTheyAreBuilt) {
  spawn(1, 1);
  lines->UpdateAreaLine(1, {7, 0, 0, 1});
  spawn(2, 1);
  lines->DeleteAreaLine(2);
  spawn(3, 1, Solid, true);
  settle();
  EXPECT_EQ(shown(), "3: 50; 7: 50; ");
  EXPECT_EQ(shown("preview line"), "3: 50; ");
  // A preview line is drawn in both meshes, and the new colour reaches both at once.
  lines->UpdateAreaLine(3, {8, 0, 0, 1});
  EXPECT_EQ(shown("preview line"), "8: 50; ");
  lines->SetAreaLineVisible(1, false);
  EXPECT_EQ(shown(), "8: 50; ");
  // Unlike under the filter, a new colour here undoes SetAreaLineVisible(1, false).
  lines->UpdateAreaLine(1, {7, 0, 0, 1});  // the hidden line shows in its new colour
  lines->SetBrokenSolidProperty(1, true);
  EXPECT_EQ(shown(), "7 broken: 50; 8: 50; ");
  for (int id : {2, 99}) {
    lines->UpdateAreaLine(id, {});
    lines->SetAreaLineVisible(id, true);
    lines->SetBrokenSolidProperty(id, true);
    lines->DeleteAreaLine(id);
  }
  lines->DeleteAreaLine(1);
  settle();
  EXPECT_EQ(shown(), "8: 50; ");
}

}  // namespace
}  // namespace client
