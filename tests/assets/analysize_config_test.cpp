/*
 * Loads two config assets from files and checks that a list of named entries holds each name once
 * while entries are added and removed.
 */
#include "client/assets/analysize_config.h"

#include "client/assets/devices_config.h"
#include "engine/assets/builtin.h"
#include "tests/client_fixture.h"

namespace client {

using AnalysizeConfigTest = ClientTest;

TEST_F(AnalysizeConfigTest, LoadsFromItsFileAndKeepsNamesUnique) {
  Write("resources/lod.asset",
        R"({"class": "AnalysizeConfig", "ResMakerList": [{"Name": "gate", "Tag": "x"}]})");
  Write("resources/devices.asset",
        R"({"class": "DevicesConfig", "DeviceConfigs": [{"DeviceName": "a", "QLod": 2}]})");
  auto config = engine::copy(engine::Builtin::load<AnalysizeConfig>("lod"));
  config->Append("wall", "");
  // The file already brings a gate, so no fourth entry appears, but its tag changes from x to y.
  config->Append("gate", "y");
  config->Append("road", "y");
  EXPECT_EQ(config->ResMakerList.size(), 3u);
  EXPECT_TRUE(config->GetResMaker("gate")->IsMaker);
  EXPECT_FALSE(config->GetResMaker("wall")->IsMaker);
  EXPECT_EQ(config->GetAllTags(), (std::vector<std::string>{"y", "y"}));
  config->Remove("gate");
  // Removing a name that is gone has no effect.
  config->Remove("gate");
  EXPECT_FALSE(config->IsExist("gate"));
  EXPECT_EQ(engine::Builtin::load<DevicesConfig>("devices")->DeviceConfigs[0].QLod,
            QualityLod::LOD2);
}

}  // namespace client
