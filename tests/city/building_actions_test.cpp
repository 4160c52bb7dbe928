/*
 * Checks that buildings and their scaffolds perform the actions authored for them, and that
 * whoever waits for the end of an action is told once, even if the building is hidden, changed or
 * deleted meanwhile. The class writes a model that can strike for a second and gathers in heard
 * what the strike reports. A test asks for an action, lets steps of 0.1 seconds go by, and then
 * looks at heard, at a count of ends or at whether the scaffold is active.
 */
#include "tests/city/building_fixture.h"

namespace client {
namespace {

// A forge whose only action is to strike, for a second.
class BuildingActionsTest : public BuildingTest {
 protected:
  BuildingActionsTest() {
    // The base class had replaced both methods by ones that merely write to Played. Passing nil
    // takes these away, so that actions really run and end here.
    LuaManager::Instance()->LoadString(R"(
      Client.Replace(Client.MotionActorSkillActonMgr, "PlaySkillIndex", nil)
      Client.Replace(Client.BaseSkillActionMgr, "PlayModelSkill", nil)
    )");
    // Model 4 of the base class has the skin "missing", so this template turns it into the forge.
    // An action is a place in skillValueNames, counted from 0: 1 is the strike, while 3, 4 and 99
    // lie beyond the list.
    Template("missing", R"("components": [{"class": "MotionActorSkillActonMgr", "skillPlayers":
      [{"config": "models/forge", "skillValueNames": ["", "strike"]}]}])");
    Write("Works/Resources/models/forge.asset", R"({"class": "RoleSkillConfig", "actionDatas":
      [{"name": "strike", "duration": 1, "skillActions": [{"actionType": 4, "boneName": "strikes"}]}]})");
    // Lets the engine list the folders' files anew.
    for (const auto& files : engine::Builtin::folders()) files->unload(false);
    LuaManager::Instance()->FunHandleEvent = [this](int, const std::vector<std::string>& texts) {
      heard += texts.at(1) + ", ";
    };
  }

  std::string heard;
};

TEST_F(BuildingActionsTest, ABuildingPerformsWhatItsArtistHasAuthored) {
  Ref<LCityBuilding> forge = spawn(1, {.model = 4});
  auto strike = [&] { forge->PlayBuildSkillAction(1, [&] { heard += "has ended"; }); };
  strike();  // asked for while the building's model loads
  run(30);
  EXPECT_EQ(std::exchange(heard, ""), "strikes, has ended");
}

// Who waits is told even if the building does nothing any more.
TEST_F(BuildingActionsTest, WhoWaitsForTheEndOfAnActionHearsItOnce) {
  struct Case {
    const char* name;
    std::function<void(LCityBuilding&)> happen;
  };
  for (const Case& one : std::initializer_list<Case>{
           {"it is hidden", [](auto& forge) { forge.ShowBuilding(false, true); }},
           {"its castle is hidden and seen again",
            [this](auto&) {
              root->object()->setActive(false);
              root->object()->setActive(true);
            }},
           {"it rests", [](auto& forge) { forge.PlayBuildSkillAction(0, none); }},
           {"it does something else", [](auto& forge) { forge.PlayBuildSkillAction(1, none); }},
           {"it can't do what it is told then",
            [](auto& forge) { forge.PlayBuildSkillAction(3, none); }},
           {"it gets another model", [](auto& forge) { forge.BuildingLevelUP(2, 1); }},
           {"it is deleted", [this](auto&) { buildings->DeleteCityBuilding(1); }}}) {
    // The next action comes while the model loads, or while it strikes.
    for (int frames : {1, 15}) {
      SCOPED_TRACE(one.name + std::string(" after frames: ") + std::to_string(frames));
      Ref<LCityBuilding> forge = spawn(1, {.model = 4});
      int ends = 0;
      run(frames - 1);
      // With 1 frame this is asked right after spawning, with 15 after 14 steps. The single step
      // that follows is too short for a strike to end.
      forge->PlayBuildSkillAction(1, [&] { ++ends; });
      run(1);
      EXPECT_EQ(ends, 0);
      one.happen(*forge);
      run(40);
      EXPECT_EQ(ends, 1);
      // In the last case the building has been deleted already, so the manager has to bear a uid
      // that it no longer has.
      buildings->DeleteCityBuilding(1);
      run(1);
    }
  }
}

TEST_F(BuildingActionsTest, ABuildingWithoutAModelHasDoneAtOnceWhatItIsAsked) {
  engine.expectError("GetModelNatvInfo knows no 99");
  Ref<LCityBuilding> house = spawn(1, {.model = 99});
  int ends = 0;
  for (int asked = 1; asked < 3; ++asked) {
    run(5);
    house->PlayBuildSkillAction(1, [&] { ++ends; });
    run(5);
    EXPECT_EQ(ends, asked);
  }
}

// A smith who begins anew whenever he has ended.
TEST_F(BuildingActionsTest, AnActionMayBeginAnewWhileNobodySeesIt) {
  Ref<LCityBuilding> forge = spawn(1, {.model = 4});
  run(15);
  int ends = 0;
  // The callback asks for the next strike at once. If a hidden building called back from within
  // the request, the two would call each other without end.
  std::function<void()> strike = [&] {
    ++ends;
    forge->PlayBuildSkillAction(1, [&] { strike(); });
  };
  strike();
  forge->ShowBuilding(false, true);
  run(5);
  // The first call counts one, and the five steps may add one each: 1 + 5 = 6.
  EXPECT_LE(ends, 6);
  forge->ShowBuilding(true, true);
  heard.clear();
  run(20);
  EXPECT_TRUE(heard.starts_with("strikes, "));
  // The callbacks refer to locals of this test, so the building has to go before these do.
  buildings->DeleteCityBuilding(1);
}

// A scaffold may be put away in several ways.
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
  // In sight the closing strike is played to its end first, hence 20 steps; in the other cases the
  // scaffold has to be gone after a single one.
  for (const Case& one :
       std::initializer_list<Case>{{"in sight", 1, 20, stay, stay},
                                   {"out of sight", 1, 1, leave, stay},
                                   {"out of sight meanwhile", 1, 1, stay, leave},
                                   {"by resting", 0, 1, stay, stay},
                                   {"by resting otherwise", 99, 1, stay, stay},
                                   {"by what it can't do", 3, 1, stay, stay},
                                   {"by what nothing can do", 4, 1, stay, stay},
                                   {"while its castle is hidden", 1, 1, stay,
                                    [this] { root->object()->setActive(false); }}}) {
    SCOPED_TRACE(one.name);
    house->SetBuildStaging(true, scaffold, 1, true, 1);
    run(20);
    // The scaffold's holder is the last child beside the model and bears the path as its name.
    Ref<engine::SceneObject> holder = model(1)->parent()->children().back();
    ASSERT_EQ(holder->name(), scaffold);
    EXPECT_TRUE(holder->active());
    one.before();
    house->SetBuildStaging(false, scaffold, 1, true, one.closingAction);
    one.after();
    run(one.frames);
    EXPECT_FALSE(holder->active());
    house->ShowBuilding(true, true);
    root->object()->setActive(true);
  }
  house->SetBuildStaging(true, scaffold, 1, true, 1);
  run(20);
  house->SetBuildStaging(false, scaffold, 1, true, 1);
  run(1);
  // The scaffold is wanted again before it has gone.
  house->SetBuildStaging(true, scaffold, 1, true, 1);
  // Four seconds outlast the strike, so if the closing action that was called off still had its
  // effect, the scaffold would be hidden by now.
  run(40);
  EXPECT_TRUE(model(1)->parent()->children().back()->active());
}

TEST_F(BuildingActionsTest, AScaffoldThatLoadsPerformsWhatWasAskedForLast) {
  const std::string scaffold = "models/prefabs/missing";
  Ref<LCityBuilding> house = spawn(1, {});
  run(10);
  // No step passes between the two requests, so both come before the scaffold has loaded. Just one
  // strike may be heard, that of the second.
  for (int action : {0, 1}) house->SetBuildStaging(true, scaffold, 1, true, action);
  run(30);
  EXPECT_EQ(heard, "strikes, ");
}

TEST_F(BuildingActionsTest, AKeepHasOneScaffoldWhicheverModelShows) {
  const std::string scaffold = "models/prefabs/missing";
  Ref<LCityBuilding> keep = spawn(1, {.main = true});
  // Both models of the building come, that of the city and that of the world.
  for (bool inCity : {false, true}) {
    keep->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::ONCHANGEBUILDMODEL), {inCity});
    run(10);
  }
  keep->SetBuildStaging(true, scaffold, 1, true, 1);
  run(10);
  auto name = [](const Ref<engine::SceneObject>& part) { return part->name(); };
  // Both models hang under the same parent, so a scaffold for each of them would count 2.
  EXPECT_EQ(std::ranges::count(model(1)->parent()->children(), scaffold, name), 1);
}

}  // namespace
}  // namespace client
