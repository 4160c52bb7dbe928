#include "tests/world/territory/area_lines_fixture.h"
#include "tests/world/territory/territory_fixture.h"

namespace client {
namespace {

// Alliances come, are recoloured, ask and leave while workers are at it.
TEST_F(TerritoryTest, TheWorldMayEndWhileWorkersCalculate) {
  auto frame = [&] {
    land->Update();
    engine.step();
  };
  for (int round = 0; round < 40; ++round) {
    land->SetPlayerData(1 + round % 2, 0);
    land->InitBlocks({block(1, 2, 2, 5, 10, true), block(2, 6, 2, 5, 11)}, {block(3, 9, 4, 3, 0)});
    for (int i = 0; i < round % 7; ++i) {
      create(block(1, i * 2, 5, 3, 20 + i));
      land->DelBlock(6, 2);
      frame();
      land->ChangeUnionFlagColor(1, static_cast<uint8_t>(i));
      land->IsWorldPosValid(false, {i * 20.f, 0, 25}, 2, true);
      land->CreateTempBlock(i * 20.f, 25, false, 3, 3, true, 0);
    }
    if (round % 3 == 0) land->OnMapUnload();
    land->ClearData();
  }
  land->SetPlayerData(1, 0);
  LuaManager::Instance()->LoadString("spawned = 0");
  inactive.clear();
  land->InitBlocks({block(1, 2, 2, 5, 10, true), block(2, 8, 2, 5, 11)}, {});
  settle();
  EXPECT_EQ(map()[3], "AAAAA.bbbbb.");
  EXPECT_EQ(shown(), "0 solid 25, 3 broken solid 25");
  EXPECT_EQ(Global<int>("spawned"), 2);
}

// Building the band of a long border takes so long that it comes after that of the short border
// which replaced it.
TEST_F(AreaLinesTest, AnOldBandNeverReplacesANewOne) {
  for (int i = 0; i < 5; ++i) {
    spawn(1, 3000, MapAreaLineEnum::Broken);
    spawn(1, 1);
    settle();
    EXPECT_EQ(shown(), "1: 50; ");
  }
}

}  // namespace
}  // namespace client
