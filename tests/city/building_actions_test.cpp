#include "tests/city/building_fixture.h"

namespace client {
namespace {

// A forge that strikes, for a second. It has no other action.
class BuildingActionsTest : public BuildingTest {
 protected:
  BuildingActionsTest() {
    LuaManager::Instance()->LoadString(R"(
      Client.Replace(Client.MotionActorSkillActonMgr, "PlaySkillIndex", nil)
      Client.Replace(Client.BaseSkillActionMgr, "PlayModelSkill", nil)
    )");
    Template("missing", R"("components": [{"class": "MotionActorSkillActonMgr", "skillPlayers":
      [{"config": "models/forge", "skillValueNames": ["", "strike"]}]}])");
    Write("Works/Resources/models/forge.asset", R"({"class": "RoleSkillConfig", "actionDatas":
      [{"name": "strike", "duration": 1, "skillActions": [{"actionType": 4, "boneName": "strikes"}]}]})");
    for (const auto& files : engine::Builtin::folders()) files->unload(false);  // list them anew
    LuaManager::Instance()->FunHandleEvent = [this](int, const std::vector<std::string>& texts) {
      heard += texts.at(1) + ", ";
    };
  }

  std::string heard;
};

TEST_F(BuildingActionsTest, ABuildingPerformsWhatItsArtistHasAuthored) {
  Ref<LCityBuilding> forge = spawn(1, {.model = 4});
  auto strike = [&] { forge->PlayBuildSkillAction(1, [&] { heard += "has ended"; }); };
  strike();  // while its model loads
  run(30);
  EXPECT_EQ(std::exchange(heard, ""), "strikes, has ended");
  strike();
  run(3);
  forge->ShowBuilding(false, true);
  EXPECT_EQ(std::exchange(heard, ""), "strikes, has ended");
  strike();
  EXPECT_EQ(heard, "has ended");
}

// However it is put away.
TEST_F(BuildingActionsTest, AScaffoldGoes) {
  const std::string scaffold = "models/prefabs/missing";
  Ref<LCityBuilding> house = spawn(1, {});
  run(10);
  struct Case {
    const char* name;
    int closingAction, frames;
    std::function<void()> before, after;
  };
  auto leave = [&] { house->ShowBuilding(false, true); };
  auto stay = [] {};
  for (const Case& one :
       std::initializer_list<Case>{{"in sight", 1, 20, stay, stay},
                                   {"out of sight", 1, 1, leave, stay},
                                   {"out of sight meanwhile", 1, 1, stay, leave},
                                   {"by resting", 0, 1, stay, stay},
                                   {"by resting otherwise", 99, 1, stay, stay},
                                   {"by what it can't do", 3, 1, stay, stay},
                                   {"by what nothing can do", 4, 1, stay, stay}}) {
    SCOPED_TRACE(one.name);
    house->SetBuildStaging(true, scaffold, 1, true, 1);
    run(20);
    Ref<engine::SceneObject> holder = model(1)->parent()->children().back();
    ASSERT_EQ(holder->name(), scaffold);
    EXPECT_TRUE(holder->active());
    one.before();
    house->SetBuildStaging(false, scaffold, 1, true, one.closingAction);
    one.after();
    run(one.frames);
    EXPECT_FALSE(holder->active());
    house->ShowBuilding(true, true);
  }
}

}  // namespace
}  // namespace client
