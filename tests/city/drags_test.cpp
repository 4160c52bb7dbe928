/*
 * Checks how single buildings and selected lines are dragged, turned, settled and deleted on the
 * city's grid. A test places buildings, selects them through buildingState or SelectBuildingsLine,
 * points at a cell and sends OnTouchBegin, OnTouchDrag and OnTouchEnd in that order. The outcome
 * is read from the reports that heard() hands out, from cells and road shapes, and from objects in
 * the scene. A move is settled by the state going back to Normal or by ClearMultiSelectState.
 * Several tests delete a building or end a selection in the middle of an operation and check that
 * nothing of it stays behind.
 */
#include <cmath>

#include "client/city/buildings/rcity_building.h"
#include "client/city/ground/land_effect_manager.h"
#include "client/city/layout/city_cells.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/scene/uinput.h"
#include "client/ui/panels/ui_helper.h"
#include "tests/city/city_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class DragsTest : public CityTest {
 protected:
  DragsTest() {
    Found();
    frames();
  }
  // The cells of the buildings, as "column,row" counted from the cell 20, 20 on.
  std::string places(const std::vector<int64_t>& uids) const {
    // An index counts along rows of 55 cells: 1176 gives 1176 % 55 = 21 and 1176 / 55 = 21, which
    // reads "1,1 ". Each entry ends with a space, so the expected strings do too. find() gives
    // null for a uid that the city does not have, so pass uids of buildings that still stand.
    std::string all;
    for (int64_t uid : uids) {
      int index = (*city->GetBuildingData()->find(uid))->GetCurPlaceIndexByPos();
      all += std::to_string(index % 55 - 20) + "," + std::to_string(index / 55 - 20) + " ";
    }
    return all;
  }
  // The expectations below show the bits: 2 for a joined neighbour one column lower, 4 for one
  // column higher, 8 for one row lower and 16 for one row higher. The middle of a line along a row
  // has 2 + 4 = 6, along a column 8 + 16 = 24.
  int shape(int64_t uid) const { return (*city->GetBuildingData()->find(uid))->roadAroundType; }
};

TEST_F(DragsTest, ADraggedBuildingTellsWhetherItMayStandThere) {
  Building house = Build(2, 30, 30);
  house->buildingState(BuildingState::Selected);
  point(30, 30);
  house->OnTouchBegin();
  // Drops what was reported up to here, so that the first dragTo returns the reports of its own
  // drag.
  heard();
  auto dragTo = [&](int column, int row) {
    point(column, row);
    house->OnTouchDrag(0.1f);
    return heard();
  };
  EXPECT_THAT(dragTo(31, 30), ElementsAre("9101 7 2", "audio/mobile_building"));
  // 9103 comes when the answer changes, not with each drag: staying on 28, 28 reports nothing, and
  // 27, 28, which is refused as well, gives just the sound. One column beside the refused cell, at
  // 29, 28, the answer turns to true.
  EXPECT_THAT(dragTo(28, 28), ElementsAre("9103 2 false", "audio/mobile_failure"));
  EXPECT_THAT(dragTo(28, 28), IsEmpty());
  EXPECT_THAT(dragTo(27, 28), ElementsAre("audio/mobile_failure"));
  EXPECT_THAT(dragTo(29, 28), ElementsAre("9103 2 true", "audio/mobile_building"));
  // The flag belongs to the shared render parameters, not to the house, so a drag that ended
  // without resetting it would go on affecting the whole picture.
  auto& shadows = *Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params();
  EXPECT_TRUE(shadows.ConfigDynamicPassIsOff);
  house->OnTouchEnd(WorldRayTarget::None, none, {});
  EXPECT_FALSE(shadows.ConfigDynamicPassIsOff);
  EXPECT_THAT(heard(), ElementsAre("9107 7 2 " + std::to_string(cell(29, 28))));
  // Going back to Normal must keep the cell of the drop, 28 * 55 + 29 = 1569, and not return the
  // house to 30, 30.
  house->buildingState(BuildingState::Normal);
  EXPECT_EQ(house->buildingIndex(), cell(29, 28));
  city->OnBuildingDraging(77, cell(1, 1), {});  // the city has no building 77
  EXPECT_THAT(heard(), IsEmpty());
}

TEST_F(DragsTest, PeopleHearOfANewBuildingAlsoWhereItFirstStood) {
  int told = 0;
  city->OnBuildingRePlaceHandler = [&] { ++told; };
  constexpr Vec2i first{30, 30}, taken{26, 26};
  for (const Vec2i& finger : {first, taken}) {  // the building is only touched, or goes back
    Building next =
        city->SpawnBuilding(2, 1, 2, {2, 2}, cell(first.x, first.y), house, true, true, false);
    next->buildingState(BuildingState::Selected);
    point(first.x, first.y);
    next->OnTouchBegin();
    point(finger.x, finger.y);
    next->OnTouchDrag(0.1f);
    next->OnTouchEnd(WorldRayTarget::None, none, {});
    // Forgets calls made during the touch. The one call expected below has to come from the step
    // to Normal, although the building still has its first cell.
    told = 0;
    next->isPlaceFinish = true;
    next->buildingState(BuildingState::Normal);
    EXPECT_EQ(next->buildingIndex(), cell(first.x, first.y));
    EXPECT_EQ(told, 1);
    // Frees the uid and the cell for the second round.
    city->DelBuilding(2);
  }
}

TEST_F(DragsTest, ALineTurnsAroundTheTappedTile) {
  Building first = Pave(100, 20, 20), middle = Pave(101, 21, 20), last = Pave(102, 22, 20);
  // 103 touches the middle tile but lies outside the straight line, so the selection does not name
  // it. It is there to block the first turn.
  Pave(103, 21, 21);
  city->SelectBuildingsLine(middle);
  EXPECT_THAT(heard(), ElementsAre("9115 false {100,101,102}"));
  EXPECT_EQ(first->buildingState(), BuildingState::Selected);
  // Selected tiles of a road join only each other.
  EXPECT_EQ(shape(100), 4);
  EXPECT_EQ(shape(101), 6);
  EXPECT_EQ(shape(102), 2);
  EXPECT_EQ(shape(103), 0);

  // A turn takes an offset (column, row) from the tapped tile to (row, -column). 100 goes from
  // (-1, 0) to (0, 1), which is cell 21, 21 of tile 103, and 102 goes from (1, 0) to (0, -1).
  city->RotateBuildingsLine(middle);  // the turned line would lie on the branch
  EXPECT_EQ(places({100, 101, 102}), "1,1 1,0 1,-1 ");
  EXPECT_EQ(shape(100), 8);
  EXPECT_EQ(shape(101), 24);
  EXPECT_EQ(shape(102), 16);
  EXPECT_THAT(heard(), ElementsAre("9103 102 false"));
  city->RotateBuildingsLine(middle);
  EXPECT_EQ(places({100, 101, 102}), "2,0 1,0 0,0 ");
  EXPECT_THAT(heard(), ElementsAre("9103 102 true"));
  // The third turn puts 102 on the branch and the fourth brings the tiles back to where they
  // began. A blocked turn is carried out all the same, so a line can be turned past an obstacle.
  city->RotateBuildingsLine(middle);
  city->RotateBuildingsLine(middle);
  EXPECT_EQ(places({100, 101, 102}), "0,0 1,0 2,0 ");

  // Without the branch the line may settle as the next turn leaves it, along column 21. The report
  // then names the tiles from row 19 up to row 21, hence 102 first, and the handler is called once
  // for the line, not once for each tile.
  city->DelBuilding(103);
  city->RotateBuildingsLine(middle);
  heard();
  int settled = 0;
  city->OnBuildingRePlaceHandler = [&] { ++settled; };
  city->ClearMultiSelectState();
  EXPECT_THAT(heard(), ElementsAre("9114 {102,101,100}"));
  EXPECT_EQ(settled, 1);
  EXPECT_EQ(first->buildingIndex(), cell(21, 21));
  EXPECT_FALSE(first->multiSelected);  // a building that stays part of the line would get no tap
}

TEST_F(DragsTest, ALineIsDraggedAsOne) {
  Building first = Pave(100, 20, 20), last = Pave(101, 20, 21);
  Build(5, 23, 21);
  city->SelectBuildingsLine(last);
  // The finger is on the cell of 100 although 101 takes the touch. What counts is the way from
  // this first point: dragTo(22, 19) moves both tiles by (2, -1).
  point(20, 20);
  last->OnTouchBegin();
  heard();
  auto dragTo = [&](int column, int row) {
    point(column, row);
    last->OnTouchDrag(0.1f);
    return heard();
  };
  EXPECT_THAT(dragTo(21, 20), ElementsAre("9101 7 100", "9101 7 101"));
  // The line's second tile meets the house.
  EXPECT_THAT(dragTo(23, 20), ElementsAre("9103 100 false"));
  EXPECT_THAT(dragTo(23, 20), IsEmpty());
  EXPECT_FALSE(first->PlaceVaild());
  EXPECT_THAT(dragTo(22, 19), ElementsAre("9103 100 true"));
  last->OnTouchEnd(WorldRayTarget::None, none, {});
  EXPECT_THAT(heard(), ElementsAre("9114 {100,101} building 101"));
  EXPECT_EQ(first->buildingIndex(), cell(22, 19));
  city->ClearMultiSelectState();
  EXPECT_EQ(places({100, 101}), "2,-1 2,0 ");
  EXPECT_EQ(first->buildingState(), BuildingState::Normal);
  EXPECT_EQ(shape(100), 16);
  EXPECT_EQ(shape(101), 8);

  // A line that is dropped on the house goes back, and so does one that a second finger has given
  // up.
  for (int column : {23, 30}) {
    // In the first round 101 would land on 23, 21, the cell of the house. In the second the line
    // meets no building, and the touch count of 2 is what ends the drag. dragTo swallows the
    // reports so far, so the check for silence covers the end of the touch.
    city->SelectBuildingsLine(last);
    point(22, 19);
    last->OnTouchBegin();
    dragTo(column, 20);
    UInput::Instance()->curTouchCount = column == 30 ? 2 : 1;
    // The drag is repeated on the same cell so that the building sees the new touch count.
    dragTo(column, 20);
    UInput::Instance()->curTouchCount = 0;
    last->OnTouchEnd(WorldRayTarget::None, none, {});
    EXPECT_THAT(heard(), IsEmpty());
    city->ClearMultiSelectState();
    EXPECT_EQ(places({100, 101}), "2,-1 2,0 ");
  }
}

// The buildings keep their 3 by 2 cells when the line turns. A plain turn would take 3 from three
// columns beside 2 to three rows below it, covering rows 17 and 18 and leaving row 19 empty. It
// goes two rows instead, the depth of the buildings, and with the next turn three columns again.
TEST_F(DragsTest, ALineOfLongBuildingsTurnsWithoutGaps) {
  Building first = Build(2, 20, 20, {3, 2});
  Build(3, 23, 20, {3, 2});
  city->SelectBuildingsLine(first);
  city->RotateBuildingsLine(first);
  EXPECT_EQ(places({2, 3}), "0,0 0,-2 ");
  city->RotateBuildingsLine(first);
  EXPECT_EQ(places({2, 3}), "0,0 -3,0 ");
}

TEST_F(DragsTest, ALineTurnsOnFromWhereItWasDragged) {
  Building first = Pave(100, 20, 20), last = Pave(101, 21, 20);
  // A whole touch in one call. The line moves by the difference between the two points and stays
  // selected, so a turn may follow directly.
  auto drag = [&](int fromColumn, int fromRow, int column, int row) {
    point(fromColumn, fromRow);
    first->OnTouchBegin();
    point(column, row);
    first->OnTouchDrag(0.1f);
    first->OnTouchEnd(WorldRayTarget::None, none, {});
  };
  city->SelectBuildingsLine(first);
  city->RotateBuildingsLine(first);
  EXPECT_EQ(places({100, 101}), "0,0 0,-1 ");
  drag(20, 20, 20, 24);
  EXPECT_EQ(places({100, 101}), "0,4 0,3 ");
  // The centre is now 20, 24, where 100 was dropped, so 101 goes from 20, 23 to 19, 24. Clearing
  // the selection must not bring back the cells from before the drag.
  city->RotateBuildingsLine(first);
  EXPECT_EQ(places({100, 101}), "0,4 -1,4 ");
  city->ClearMultiSelectState();
  EXPECT_EQ(places({100, 101}), "0,4 -1,4 ");

  // The line would turn onto the keep, so it stays.
  city->SelectBuildingsLine(first);
  drag(20, 24, 25, 25);
  // The expected places are those of a turn around 20, 24, not around 25, 25: 101 goes from 19, 24
  // to 20, 25. The refused drop must not become the new centre.
  city->RotateBuildingsLine(first);
  city->ClearMultiSelectState();
  EXPECT_EQ(places({100, 101}), "0,4 0,5 ");
}

// With formatGrid off for both tiles a drag of two columns must still shift them by the same
// amount, 100 to 22, 20 and 101 to 22, 21.
TEST_F(DragsTest, ALineStaysOneAlsoBesideTheCells) {
  Building first = Pave(100, 20, 20), last = Pave(101, 20, 21);
  for (const Building& tile : {first, last}) tile->formatGrid = false;
  city->SelectBuildingsLine(last);
  point(20, 20);
  last->OnTouchBegin();
  point(22, 20);
  last->OnTouchDrag(0.1f);
  last->OnTouchEnd(WorldRayTarget::None, none, {});
  city->ClearMultiSelectState();
  EXPECT_EQ(places({100, 101}), "2,0 2,1 ");
}

TEST_F(DragsTest, TheColoursOfTheLandMoveWithALine) {
  city->CreateCityWall(true, 9, 500, 1, 501, 1, none);
  Building tile = Pave(100, 10, 10);
  frames();
  city->SetLandVisible(true, true);
  Ref<LandMask> land = LandEffectManager::Instance()->SpwanCityLandTexture(castle, 55);
  // The mask is indexed column by column with the rows reversed: 10, 10 becomes 54 - 10 + 55 * 10
  // = 594.
  auto isLand = [&](int column, int row) {
    return land->CheckColorSame(54 - row + 55 * column, GameDefine::Color32White);
  };
  EXPECT_TRUE(isLand(10, 10));
  city->SelectBuildingsLine(tile);
  point(10, 10);
  tile->OnTouchBegin();
  point(15, 10);
  tile->OnTouchDrag(0.1f);
  tile->OnTouchEnd(WorldRayTarget::Terrian, none, {});
  // Checked while the line is still selected, so the end of the touch must already have moved the
  // colour.
  EXPECT_TRUE(isLand(15, 10));
  EXPECT_FALSE(isLand(10, 10));
}

// The colours are shown once and hidden again before the house moves, so showing them must work
// out the land anew instead of reusing the earlier state. The 44 below is 54 - 10, the same index
// as in the test above for row 10.
TEST_F(DragsTest, ColoursThatShowAgainFollowAHouseThatHasMovedMeanwhile) {
  city->CreateCityWall(true, 9, 500, 1, 501, 1, none);
  Building house = Build(2, 10, 10);
  frames();
  Ref<LandMask> land = LandEffectManager::Instance()->SpwanCityLandTexture(castle, 55);
  auto isLand = [&](int column) {
    return land->CheckColorSame(44 + 55 * column, GameDefine::Color32White);
  };
  city->SetLandVisible(true, true);
  city->SetLandVisible(false, true);
  house->buildingState(BuildingState::Selected);
  point(10, 10);
  house->OnTouchBegin();
  point(15, 10);
  house->OnTouchDrag(0.1f);
  house->OnTouchEnd(WorldRayTarget::Terrian, none, {});
  house->buildingState(BuildingState::Normal);
  city->SetLandVisible(true, true);
  EXPECT_TRUE(isLand(15));
  EXPECT_FALSE(isLand(10));
}

// Column 50 lies beyond a city of 35 cells. Selecting and releasing the house without a drag must
// not pull it to another cell.
TEST_F(DragsTest, AHouseBesideACityThatHasBecomeSmallerKeepsItsCell) {
  Building house = Build(2, 50, 30);
  city->ChangeCitySize(35);
  house->buildingState(BuildingState::Selected);
  house->buildingState(BuildingState::Normal);
  EXPECT_EQ(house->buildingIndex(), cell(50, 30));
}

// The player's main city sets the length of the shared ground.
TEST_F(DragsTest, AnOutpostIsEditedAsFarAsItReaches) {
  // The shared length becomes shorter than the 55 cells of this city's rows, and the house must
  // still get to column 6.
  GameDefine::CITY_BUILD_SET_LENGTH = 35;
  Building house = Build(2, 12, 30);
  house->buildingState(BuildingState::Selected);
  point(12, 30);
  house->OnTouchBegin();
  point(6, 30);
  house->OnTouchDrag(0.1f);
  house->OnTouchEnd(WorldRayTarget::Terrian, none, {});
  house->buildingState(BuildingState::Normal);
  EXPECT_EQ(house->buildingIndex(), cell(6, 30));
}

// Without a selected line, turning, dragging and ending must pass in silence. After a deletion the
// selection must not hold the object either, since the pool may hand it out for another building.
TEST_F(DragsTest, ADeletedBuildingLeavesTheSelection) {
  Building tile = Pave(100, 20, 20);
  city->RotateBuildingsLine(tile);  // no line is selected
  city->OnMultiBuildingDraging({1, 0, 1});
  city->OnMultiBuildingDragEnd(tile);
  EXPECT_THAT(heard(), IsEmpty());
  city->SelectBuildingsLine(tile);
  city->DelBuilding(100);
  heard();
  Building other = Pave(200, 30, 10);  // the pool gives the same object again
  EXPECT_EQ(other, tile);
  // If the line still held the object, this would move building 200 by (1, 1) away from 30, 10.
  city->OnMultiBuildingDraging({1, 0, 1});
  city->ClearMultiSelectState();
  EXPECT_THAT(heard(), IsEmpty());
  EXPECT_EQ(places({200}), "10,-10 ");
}

// A drag keeps the dynamic shadow pass off. Hiding or deleting the dragged building must not leave
// it off, also when a new level became ready during the drag.
TEST_F(DragsTest, ADragEndsWithItsBuilding) {
  struct Case {
    const char* name;
    std::function<void()> happen;
  };
  auto& shadows = *Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params();
  auto settle = [&] { city->ResetBuildingUpdate(2); };  // a tile's new level is ready
  for (const Case& one :
       std::initializer_list<Case>{{"hidden", [&] { city->ExpandCity(100); }},
                                   {"settled and hidden", [&] { settle(), city->ExpandCity(100); }},
                                   {"deleted", [&] { city->DelBuilding(2); }},
                                   {"settled and deleted", [&] { settle(), city->DelBuilding(2); }},
                                   {"all", [&] { city->ClearAllBuilding(); }}}) {
    SCOPED_TRACE(one.name);
    // The hidden cases leave the city gathered at 100, so the next round has to spread it first.
    city->ExpandCity(0);
    Building house = Build(2, 30, 30);
    house->buildingState(BuildingState::Selected);
    point(30, 30);
    house->OnTouchBegin();
    point(32, 30);
    house->OnTouchDrag(0.1f);
    EXPECT_TRUE(shadows.ConfigDynamicPassIsOff);
    one.happen();
    // The touch ends normally just for a building that is still isMySelf. For one that is not, the
    // flag must have been reset by one.happen() itself.
    if (house->isMySelf) house->OnTouchEnd(WorldRayTarget::None, none, {});
    EXPECT_FALSE(shadows.ConfigDynamicPassIsOff);
  }
}

TEST_F(DragsTest, TheRulesMayDeleteABuildingAsItsDragBegins) {
  Building house = Build(2, 30, 30);
  house->buildingState(BuildingState::Selected);
  point(30, 30);
  house->OnTouchBegin();
  // The first report of the drag deletes the building from inside OnTouchDrag. The rest of that
  // call runs on a building that has left the city and must not leave the pass off, because no
  // OnTouchEnd follows.
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int, const Args&) { city->DelBuilding(2); };
  point(32, 30);
  house->OnTouchDrag(0.1f);
  EXPECT_FALSE(
      Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params()->ConfigDynamicPassIsOff);
}

TEST_F(DragsTest, TheRulesMayDeleteATileWhileItsLineChanges) {
  struct Case {
    const char* name;
    std::function<void(const Building& tile)> change;
  };
  for (const Case& one : std::initializer_list<Case>{
           {"selected", [&](auto& tile) { city->SelectBuildingsLine(tile); }},
           {"turned", [&](auto& tile) { city->RotateBuildingsLine(tile); }},
           {"ended", [&](auto&) { city->ClearMultiSelectState(); }}}) {
    SCOPED_TRACE(one.name);
    Building tile = Pave(100, 20, 20), last = Pave(102, 22, 20);
    Pave(101, 21, 20);
    frames();
    // Turning and ending need a selected line; in the first case the selection is itself the
    // change under test.
    if (one.name != std::string("selected")) city->SelectBuildingsLine(tile);
    bool isOver = false;
    city->AddModelListener([&](float) {
      // std::exchange returns the old value, so the first call passes and the second one deletes
      // 102. The deletion thus falls between two model changes of the same operation.
      if (std::exchange(isOver, true)) city->DelBuilding(102);
    });
    one.change(tile);
    city->AddModelListener(none);
    EXPECT_EQ(city->GetBuildingData()->find(102), nullptr);
    // last still refers to the object of 102. The operation that went on after the deletion must
    // not have marked it as selected or given it a road shape.
    EXPECT_FALSE(last->multiSelected);
    EXPECT_EQ(last->roadAroundType, 0);
    city->ClearMultiSelectState();
    city->DelBuilding(100);
    city->DelBuilding(101);
  }
}

TEST_F(DragsTest, TheRulesMayGiveUpALineWhileItTurns) {
  Building tile = Pave(100, 20, 20);
  Pave(101, 21, 20);
  city->SelectBuildingsLine(tile);
  // The replaced check ends the selection while RotateBuildingsLine is still asking about the
  // line, then answers true. The turn has to notice that its line is gone and must not select the
  // tile again.
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.CityBuildingBuilder, "CheckBuildingValid", function(city)
      city:ClearMultiSelectState()
      return true
    end))");
  city->RotateBuildingsLine(tile);
  EXPECT_FALSE(tile->multiSelected);
}

// By then the turned line's tiles have got other models.
TEST_F(DragsTest, TheRulerTellsWhetherATurnedLineMayStand) {
  Building tile = Pave(100, 20, 20);
  Pave(101, 21, 20);
  Build(2, 20, 18);
  frames();
  city->SelectBuildingsLine(tile);
  // Looks up both places anew on each call, since the ruler may hang on either tile and models are
  // exchanged meanwhile.
  auto isRed = [] {
    engine::ShaderValues values;
    for (int64_t uid : {100, 101}) {
      auto place = BuildingManager::Instance()->GetRBuilding(uid)->Target();
      Ref<engine::Transform> ruler = UIHelper::FindChild("ruler", place);
      if (ruler) ruler->object()->get<engine::Renderer>()->getBlock(values);
    }
    return values.get<engine::Color>("_Color") == RCityBuilding::redRulerColor;
  };
  // 101 goes around 100: first to 20, 19 on the house, then to the free cells 19, 20 and 20, 21
  // and 21, 20, then to 20, 19 again.
  for (bool isFree : {false, true, true, true, false}) {
    city->RotateBuildingsLine(tile);
    EXPECT_EQ(isRed(), !isFree);
  }
}

// The new level comes while the tile is selected, so its model is exchanged in the lifted state.
// Ending the selection must remove the ruler and bring the current model down to the origin of its
// place.
TEST_F(DragsTest, ATileRestsWhereALineWasSelected) {
  Building tile = Pave(100, 20, 20);
  frames();
  city->SelectBuildingsLine(tile);
  city->ResetBuildingUpdate(100);  // the tile's new level is ready
  city->RotateBuildingsLine(tile);
  city->OnMultiBuildingDraging({});
  auto ruler = [&] {
    return UIHelper::FindChild("ruler", BuildingManager::Instance()->GetRBuilding(100)->Target());
  };
  EXPECT_TRUE(ruler());
  frames();
  city->ClearMultiSelectState();
  EXPECT_FALSE(ruler());
  frames();
  auto place = BuildingManager::Instance()->GetRBuilding(100)->Target();
  EXPECT_EQ(UIHelper::FindChild("model", place)->localPosition(), Vec3());  // it floats no more
}

TEST_F(DragsTest, TheRulerStaysAroundWhatIsLeftOfALine) {
  Building tile = Pave(100, 20, 20);
  for (int i = 1; i < 5; ++i) Pave(100 + i, 20 + i, 20);
  frames();
  city->SelectBuildingsLine(tile);
  // The ruler hangs on the first tile of the line, so the caller names the tile that leads now.
  // The local x of the right arrow divided by the length of a cell gives the covered cells.
  auto length = [&](int64_t first) {  // cells that the ruler covers; 0 without a ruler
    auto leader = BuildingManager::Instance()->GetRBuilding(first)->Target();
    Ref<engine::Transform> arrow = UIHelper::FindChild("rightArrow", leader);
    return arrow ? std::round(arrow->localPosition().x / GameDefine::CITY_PER_GRIDE_LENGTH) : 0;
  };
  EXPECT_EQ(length(100), 5);
  city->DelBuilding(100);
  EXPECT_EQ(length(101), 4);
  city->DelBuilding(102);  // takes a tile from the middle of the line
  // The ruler spans from the first to the last tile, so the gap counts: columns 21 to 24 are still
  // 4 cells. Without 104 the span ends at column 23, which makes 3.
  EXPECT_EQ(length(101), 4);
  city->DelBuilding(104);
  EXPECT_EQ(length(101), 3);
  city->ClearMultiSelectState();
  EXPECT_EQ(length(101), 0);
}

// Nothing clears the first selection here. The second SelectBuildingsLine has to do it, or the
// first tile would stay Selected outside the current line.
TEST_F(DragsTest, ASecondSelectionEndsTheFirst) {
  Building tile = Pave(100, 20, 20), other = Pave(200, 20, 30);
  Pave(101, 21, 20);
  city->SelectBuildingsLine(tile);
  city->SelectBuildingsLine(other);
  EXPECT_FALSE(tile->multiSelected);
  EXPECT_EQ(tile->buildingState(), BuildingState::Normal);
  EXPECT_TRUE(other->multiSelected);
}

// A held building or line must be checked again when something is built or deleted on its cells,
// without a finger moving.
TEST_F(DragsTest, APlaceMayBeTakenOrGetFreeMeanwhile) {
  Building placed = city->SpawnBuilding(3, 1, 2, {2, 2}, cell(15, 20), house, true, true, false);
  placed->buildingState(BuildingState::Placing);
  heard();
  Build(4, 16, 20);
  EXPECT_FALSE(placed->PlaceVaild());
  city->DelBuilding(4);
  EXPECT_TRUE(placed->PlaceVaild());
  EXPECT_THAT(heard(), ElementsAre("9103 3 false", "9103 3 true"));
  city->DelBuilding(3);

  // The rows are 13, 15 and 17. The turn around 6 takes 5 to 8, 15 and 7 to 12, 15, the cell where
  // building 8 then appears.
  for (int64_t uid : {5, 6, 7}) Build(uid, 10, 3 + static_cast<int>(uid) * 2);
  Building middle = *city->GetBuildingData()->find(6);
  city->SelectBuildingsLine(middle);
  city->RotateBuildingsLine(middle);
  heard();
  Build(8, 12, 15);
  EXPECT_THAT(heard(), ElementsAre(testing::HasSubstr("false")));
  city->DelBuilding(8);
  EXPECT_THAT(heard(), ElementsAre(testing::HasSubstr("true")));
}

}  // namespace
}  // namespace client
