#include "tests/city/building_fixture.h"

namespace client {
namespace {

TEST_F(BuildingTest, PerformsWhatItsArtistHasAuthored) {
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.MotionActorSkillActonMgr, "PlaySkillIndex", nil)
    Client.Replace(Client.BaseSkillActionMgr, "PlayModelSkill", nil)
  )");
  Template("missing", R"("components": [{"class": "MotionActorSkillActonMgr", "skillPlayers":
    [{"config": "models/forge", "skillValueNames": ["", "strike"]}]}])");
  Write("Works/Resources/models/forge.asset", R"({"class": "RoleSkillConfig", "actionDatas":
    [{"name": "strike", "duration": 1, "skillActions": [{"actionType": 4, "boneName": "strikes"}]}]})");
  for (const auto& files : engine::Builtin::folders()) files->unload(false);  // list them anew
  std::string heard;
  LuaManager::Instance()->FunHandleEvent = [&](int, const std::vector<std::string>& texts) {
    heard += texts.at(1) + ", ";
  };

  Ref<LCityBuilding> forge = spawn(1, {.model = 4});
  forge->PlayBuildSkillAction(1, [&] { heard += "has ended"; });  // while its model loads
  run(30);
  EXPECT_EQ(heard, "strikes, has ended");
}

}  // namespace
}  // namespace client
