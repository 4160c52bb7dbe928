#include "engine/base/pool.h"
#include "tests/world/fog_fixture.h"

namespace client {
namespace {

// Workers look around scouts while the main thread changes what they read, and starts anew again and
// again. Afterwards nothing of the old world is left.
TEST_F(FogTest, ScoutsMarchWhileTheWorldChanges) {
  for (int world = 0; world < 8; ++world) {
    fog->RunWithFogBytes({static_cast<uint8_t>(world % 2 ? 0x55 : 0x5A)}, 0, {});
    for (int i = 0; i < 40; ++i) {
      int army = i % 5;
      Vec2 from{6.0f + static_cast<float>(army) * 30, 6}, to{from.x, 180};
      if (i % 10 < 5) fog->CreateScoutTask(army, {from, to}, 60, 30, 4000, 0, army % 2);
      if (i % 7 == 3) fog->DelScoutTask(army);
      frame(0.05f);
      fog->SetFogs({{i % 16, 15}}, i % 2, true);
      if (i == 20) fog->TestServerData();
    }
    if (world % 2) fog->Stop();
  }
  fog->RunWithAllFog();
  engine::waitForPool();
  frames(5);
  EXPECT_EQ(clear(), "");
}

}  // namespace
}  // namespace client
