#include "client/city/ground/land_effect_manager.h"
#include "client/core/game_define.h"
#include "tests/city/wall_fixture.h"

namespace client {
namespace {

using engine::Color32;
using testing::ElementsAre;

constexpr Color32 red{200, 1, 2, 255};

TEST(LandMask, NothingShowsBeforeItIsApplied) {
  CheckedEngine engine;
  Ref<LandEffectManager> masks = LandEffectManager::Instance();
  Ref<LandMask> mask = masks->SpwanCityLandTexture(1, 2);
  EXPECT_EQ(masks->SpwanCityLandTexture(1, 9), mask);
  for (int i = -1; i <= 4; ++i) mask->SetPixelColor(i, red);
  EXPECT_THAT(mask->LandTexture->texels(), ElementsAre(0, 0, 0, 0));
  mask->ApplyLandTexture();
  EXPECT_THAT(mask->LandTexture->texels(), ElementsAre(0, 200, 200, 200));

  masks->DeleteCityTexture(1);
  EXPECT_EQ(masks->SpwanCityLandTexture(2, 2), mask);
  EXPECT_TRUE(mask->CheckColorSame(3, {0, 0, 0, 255}));
  EXPECT_THAT(mask->LandTexture->texels(), ElementsAre(0, 200, 200, 200));
  mask->cityDeleted = true;  // late changes
  mask->SetPixelsAllColor(red);
  mask->ApplyLandTexture();
  EXPECT_TRUE(mask->CheckColorSame(3, {0, 0, 0, 255}));

  masks->Destroy();  // a city may still have it
  mask->cityDeleted = false;
  mask->SetPixelColor(1, red);
  mask->ApplyLandTexture();
}

class LandTest : public WalledCityTest {
 protected:
  static int Cell(int column, int row) { return row * 55 + column; }
  Ref<LCityBuilding> Add(int column, int row, engine::Vec2i size) {
    auto building = New<LCityBuilding>();
    building->uniqueId = static_cast<int64_t>(city->GetBuildingData()->size()) + 1;
    building->buildingSize = size;
    Move(building, column, row);
    (*city->GetBuildingData())[building->uniqueId] = building;
    return building;
  }
  static void Move(const Ref<LCityBuilding>& building, int column, int row) {
    constexpr float half = GameDefine::CITY_PER_GRIDE_HALF_LENGTH;
    building->buildingIndex(Cell(column, row));
    auto width = static_cast<float>(building->buildingSize.x),
         depth = static_cast<float>(building->buildingSize.y);
    building->BuildingBounds = {{static_cast<float>(2 * column + 8) * half + width * half, 0,
                                 static_cast<float>(2 * row + 8) * half + depth * half},
                                {width * half, 0, depth * half}};
  }

  // The land from a cell on, with the rows downward: # below buildings, + at their rims.
  std::vector<std::string> Land(int column, int row, int width, int height) const {
    std::vector<std::string> picture;
    auto texture = refCast<engine::ByteTexture>(
        city->cityWall()->landMeshRenderer()->material()->get<Ref<engine::Texture>>(
            "_InsideLandMask"));
    for (int y = row; y < row + height; ++y) {
      picture.emplace_back();
      for (int x = column; x < column + width; ++x) {
        int value = texture->at(54 - y, x);
        picture.back() += value == 255 ? '#' : value == 128 ? '+' : '.';
      }
    }
    return picture;
  }
};

TEST_F(LandTest, PatchesHaveARimWithoutCorners) {
  Add(10, 10, {1, 1});
  Add(20, 10, {3, 3});
  Add(0, 0, {2, 2});
  city->ResetAllBuildingsInTexture();
  EXPECT_THAT(Land(9, 9, 3, 3), ElementsAre("...", ".#.", "..."));
  EXPECT_THAT(Land(19, 9, 5, 5), ElementsAre("..+..", ".###.", "+###+", ".###.", "..+.."));
  EXPECT_THAT(Land(0, 0, 3, 3), ElementsAre("##.", "##.", "..."));
  EXPECT_THAT(Land(52, 52, 3, 3), ElementsAre("...", "...", "..."));
}

TEST_F(LandTest, PatchesGrowTogether) {
  Ref<LCityBuilding> house = Add(10, 10, {2, 2}), other = Add(12, 10, {2, 2});
  city->ResetAllBuildingsInTexture();
  auto both = Land(9, 9, 6, 4);
  for (const std::string& line : both) std::puts(line.c_str());

  other->buildingState(BuildingState::Placing);
  city->OnChangeBuildingState(false, other);
  for (const std::string& line : Land(9, 9, 6, 4)) std::puts(line.c_str());
  Move(other, 11, 11);
  Move(other, 12, 10);
  other->buildingState(BuildingState::Normal);
  city->OnChangeBuildingState(true, other);
  EXPECT_EQ(Land(9, 9, 6, 4), both);
}

TEST_F(LandTest, FootprintsThatCannotBeAreIgnored) {
  city->ResetAllBuildingsInTexture();
  for (int index : {-1, 55 * 55}) city->AddBuildingColor(index, {3, 3}, true);
  for (engine::Vec2i size : {engine::Vec2i{0, 3}, {3, -2}}) {
    city->AddBuildingColor(Cell(10, 10), size, true);
    city->DeleteBuildingColor(Cell(10, 10), size);
  }
  city->UpdateMaskData();
  for (const std::string& line : Land(0, 0, 55, 55)) EXPECT_EQ(line, std::string(55, '.'));
}

TEST_F(LandTest, ADeletedCityIsPaintedNoMore) {
  Add(10, 10, {1, 1});
  city->SetCityDeletedFlag();
  city->ResetAllBuildingsInTexture();
  EXPECT_THAT(Land(10, 10, 1, 1), ElementsAre("."));
}

}  // namespace
}  // namespace client
