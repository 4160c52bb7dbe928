/*
 * Checks what skills show in the world, from the configuration tables down to the mesh of an
 * area's ring. A cast goes through SkillManager::UpdateSkill, which looks up the skill's entries,
 * decides whether they may be seen and places models under one root after their delay. Models that
 * have served are hidden and used again, so several tests look for traces of the last use. Time
 * passes through frames(), and the rules in Lua are replaced to steer view, fog and relations.
 * Further tests cover buffs, the pause of land baking during camera shakes, and the indicators by
 * themselves.
 */
#include <algorithm>

#include "client/battle/armies/indicator.h"
#include "client/battle/armies/indicator_circle.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/armies/skill_manager.h"
#include "client/castles/castle_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/assets/builtin.h"
#include "tests/battle/army_test.h"
#include "tests/scene/camera_fixture.h"

namespace client {
namespace {

using engine::Transform;
using engine::Vec3;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Army 1 at 10, 0, 20 fights army 2 at 30, 0, 20, silently: the world's sounds have ended already. Skills 1 to 5 show an area, a fire that goes with the
// releaser, one where the area aims, nothing that may be seen, and a fire that goes with the attacker.
class SkillsTest : public ArmyTest {
 protected:
  // The assets have to be written, and the folders' old listings dropped, before config->Init()
  // reads the tables. Both armies must have arrived before the fight is spawned, since skills find
  // the opposing unit through that fight.
  SkillsTest() {
    Write("resources/fx/area.asset", R"({"class": "Template", "components": [
      {"class": "MeshRenderer"}, {"class": "Indicator", "meshFilter": "."}]})");
    Write("resources/fx/fire.asset",
          R"({"class": "Template", "components": [{"class": "TelmGFXPlayer"}]})");
    Write("resources/Asset/skillConfig.asset", R"({"class": "SkillData", "skillDataMap": [
      {"Id": 1, "itemList": [{"eventId": 2, "objPath": "fx/area", "applyTime": 2}]},
      {"Id": 2, "itemList": [{"eventId": 1, "objPath": "fx/fire", "applyObj": 1, "applyTime": 2,
                              "delayTime": 1, "offect": {"y": 3}}]},
      {"Id": 3, "itemList": [{"eventId": 1, "objPath": "fx/fire", "applyObj": 2, "applyTime": 2}]},
      {"Id": 4, "itemList": [{}, {"eventId": 1, "objPath": "fx/fire", "applyTime": 0.1},
                             {"eventId": 1, "objPath": "fx/fire", "applyTime": 2, "showCheck": 1}]},
      {"Id": 5, "itemList": [{"eventId": 1, "objPath": "fx/fire", "applyTime": 2, "delayTime": 1}]}]})");
    Write("resources/Asset/roleSkillConfig.asset", R"({"class": "RoleAnimShow", "roleItem": [
      {"roleId": 7, "battleSound": "swords", "attackArea": 2,
       "roleAnim": [{"actionType": "Attack", "bulletItem": [{"objPath": "fx/fire"}]}]}]})");
    Write("resources/Asset/roleSkillAttachConfig.asset", R"({"class": "RoleAnimAttach",
      "attachItem": [{"id": 3, "targetType": "0|2"}]})");
    // Lets the engine list the folders' files anew.
    for (const auto& files : engine::Builtin::folders()) files->unload(false);
    // The view is cut at x = 0: a rectangle counts as visible if its right edge lies beyond it and
    // isShown holds. The relation is 3 for attacker 1 against releaser 2 and 1 otherwise, so a
    // colour for relation 3 proves that the two were passed in the right order.
    Run(R"(
      isShown = true
      Client.Replace(Client.CameraManager, "IsRectInViewRect", function(_, at) return isShown and at.x + at.width > 0 end)
      function GetSkillRelation(attacker, releaser) return attacker == 1 and releaser == 2 and 3 or 1 end
    )");
    Game::Instance()->RegisterModuleAndRun(skills);
    config->Init();
    muster(1, {10, 0, 20});
    muster(2, {30, 0, 20});
    arrive();
    fights->SpawnFight(1, true, 2, true);
  }

  // Passes unit 1 in each cast. The fight supplies the other side, army 2, which is where skill 2
  // shows its fire.
  void cast(int skill, int area = LSkill::NoArea, const std::vector<float>& values = {}) {
    SkillManager::Instance()->UpdateSkill(1, skill, area, values);
  }
  // The models of skills that show now; others wait for their next use.
  std::vector<Ref<Transform>> shown() const {
    std::vector<Ref<Transform>> all;
    for (const auto& anchor : skills->GetRoot()->object()->children()) {
      if (anchor->active()) all.push_back(anchor->transform());
    }
    return all;
  }
  // Counts hidden models along with visible ones, so a count that stays at 1 over several casts
  // means that one model was used again.
  int made() const { return skills->GetRoot()->childCount(); }

  Ref<SkillConfigManager> config = SkillConfigManager::Instance();
  Ref<SkillManager> skills = SkillManager::Instance();
};

TEST_F(SkillsTest, TheTablesTellHowARoleFights) {
  EXPECT_EQ(config->GetRoleAttackSound(7), "swords");
  // Role 8 isn't in the table. It has an empty sound and counts as random, whereas role 7 doesn't.
  EXPECT_EQ(config->GetRoleAttackSound(8), "");
  EXPECT_EQ(config->GetTargetType(7), 2);
  EXPECT_FALSE(config->IsRoleAnimRandom(7));
  EXPECT_TRUE(config->IsRoleAnimRandom(8));
  ASSERT_TRUE(config->GetRoleAnim(7, AnimType::Attack));
  EXPECT_EQ(config->GetRoleAnim(7, AnimType::Attack)->bulletItem[0]->objPath, "fx/fire");
  EXPECT_FALSE(config->GetRoleAnim(7, AnimType::Idle));
  // The list may name entries that don't exist: "x" is passed over, and 3 fits because its target
  // types "0|2" contain 2.
  EXPECT_EQ(config->GetAttachTargetAnim("x|3", 2)->id, 3);
}

TEST_F(SkillsTest, AnAreaTakesShapeAndColourFromItsSkill) {
  struct Case {
    int area;
    std::vector<float> values;
    Vec3 way;
    float radius, innerRadius, degrees;
  };
  const Vec3 ahead = Vec3::forward;
  // A sector's values are its centre, the point it aims at, its radius and half its angle: 10, 20
  // is the centre, 15, 20 the aim, 8 the radius, and 30 opens to 60 degrees. A circle needs a
  // centre and a radius. The third case lacks the radius, so the reused model keeps the 4 of the
  // case before.
  for (const Case& each :
       {Case{LSkill::Sector, {10, 20, 15, 20, 8, 30}, {1, 0, 0}, 8, 2, 60},
        Case{LSkill::Circle, {10, 20, 4}, ahead, 4, 0, 360},
        Case{LSkill::Circle, {10, 20}, ahead, 4, 0, 360}}) {  // too few values change nothing
    cast(1, each.area, each.values);
    frames(5);
    ASSERT_THAT(shown(), SizeIs(1));
    Ref<Transform> area = shown()[0];
    EXPECT_EQ(area->position(), Vec3(10, 0.2f, 20));
    auto indicator = area->object()->inChildren<Indicator>();
    EXPECT_EQ(indicator->Radius, each.radius);
    EXPECT_EQ(indicator->innerRadius, each.innerRadius);
    EXPECT_EQ(indicator->angleDegree, each.degrees);
    EXPECT_EQ(indicator->MainColor, fights->GetColor(3));
    // The middle of the ring's outer rim lies where the skill aims.
    auto renderer = indicator->object()->get<engine::MeshRenderer>();
    // Outer and inner vertices alternate, so with 60 segments index 60 is the outer vertex number
    // 30, halfway along the arc. The sector aims from x = 10 towards x = 15 with radius 8, which
    // puts this vertex at x = 18.
    Vec3 rim = renderer->transform()->toWorld(renderer->mesh->vertices[60]);
    if (each.area == LSkill::Sector) {
      EXPECT_NEAR(rim.x, 18, 0.1f);
      EXPECT_NEAR(rim.z, 20, 0.1f);
    }
    frames(20);
    EXPECT_THAT(shown(), IsEmpty());
  }
  // The three casts came one after another, so a single model served them all.
  EXPECT_EQ(made(), 1);
}

TEST_F(SkillsTest, WhatShowsAtAnArmyFollowsItUntilItFalls) {
  cast(2);
  // Skill 2 waits for its delay of 1. Nine frames are still within it, and the five that follow go
  // past it.
  frames(9);
  EXPECT_THAT(shown(), IsEmpty());
  frames(5);
  ASSERT_THAT(shown(), SizeIs(1));
  // The offset of 3 upwards belongs to the model below the anchor. The anchor itself stays on the
  // army's ground position, as the checks further down show.
  EXPECT_EQ(shown()[0]->child(0)->position(), Vec3(30, 3, 20));
  armies->GetArmy(2)->SetCurPosition({40, 0, 20}, false);
  frames(1);
  EXPECT_EQ(shown()[0]->position(), Vec3(40, 0, 20));
  EXPECT_EQ(shown()[0]->forward(), Vec3(-1, 0, 0));
  // With both armies gone there is nothing left to follow or to face. The effect must stay at its
  // last place, 40, 0, 20, and run out its time there.
  armies->DeleteArmAtOnce(2);
  armies->DeleteArmAtOnce(1);
  frames(1);
  EXPECT_EQ(shown()[0]->position(), Vec3(40, 0, 20));
  frames(20);
  EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(SkillsTest, AModelStandsStraightAgainForTheNextSkill) {
  cast(2);
  frames(12);
  ASSERT_THAT(shown(), SizeIs(1));
  EXPECT_EQ(shown()[0]->forward(), Vec3(-1, 0, 0));
  frames(20);
  // The fire that skill 2 turned to face army 1 is now taken for skill 3, which has no direction
  // of its own. Its old turn must not remain.
  cast(3, LSkill::Circle, {15, 20, 4});
  frames(3);
  EXPECT_EQ(made(), 1);
  ASSERT_THAT(shown(), SizeIs(1));
  EXPECT_EQ(shown()[0]->forward(), Vec3::forward);
}

TEST_F(SkillsTest, WithoutAnEnemyAnEffectLooksAhead) {
  armies->DeleteArmAtOnce(2);
  cast(5);
  // The place is read when the effect appears, after its delay of 1, so it shows at 15 and not at
  // the 10 where the army stood during the cast.
  armies->GetArmy(1)->SetCurPosition({15, 0, 20}, false);  // moves the army before the skill shows
  frames(12);
  ASSERT_THAT(shown(), SizeIs(1));
  EXPECT_EQ(shown()[0]->position(), Vec3(15, 0, 20));
  EXPECT_EQ(shown()[0]->forward(), Vec3(1, 0, 0));
}

TEST_F(SkillsTest, WhatCantBeSeenIsLeftOut) {
  struct Case {
    const char* name;
    std::function<void()> act;
    int shows = 0;
  };
  engine.expectError("dont have skill id9");
  // Each case acts, is counted after 12 frames, when skill 2's delay of 1 has passed, and gets 25
  // more frames so that its effects end before the next case begins. Conditions such as fog are
  // set back inside the act, before a frame has passed, so they have to be judged during the cast
  // and not when the delay ends.
  for (const auto& [name, act, shows] :
       std::vector<Case>{{"a fire on the area",
                          [&] {
                            cast(3, LSkill::Circle, {10, 20, 4});
                          },
                          1},
                         {"ground that reaches into view",
                          [&] {
                            // With a radius of 4 the first circle reaches from -7 to 1 and thus
                            // over the view's edge at 0. The second one reaches from -9 to -1 and
                            // stays out, which leaves one model.
                            cast(1, LSkill::Circle, {-3, 20, 4});
                            cast(1, LSkill::Circle, {-5, 20, 4});
                          },
                          1},
                         {"one without an area", [&] { cast(3); }},
                         {"too few values",
                          [&] {
                            // A sector needs six values. With two there is no place where the fire
                            // could stand.
                            cast(3, LSkill::Sector, {10, 20});
                          }},
                         {"an unknown skill", [&] { cast(9); }},
                         {"empty, short and foreign entries", [&] { cast(4); }},
                         {"a unit that doesn't fight", [&] { skills->UpdateSkill(2, 2, 0, {}); }},
                         {"outside the view",
                          [&] {
                            Run("isShown = false");
                            cast(2);
                            Run("isShown = true");
                          }},
                         {"in the fog",
                          [&] {
                            Run("isFoggy = true");
                            cast(2);
                            Run("isFoggy = false");
                          }},
                         {"while the player builds",
                          [&] {
                            armies->isWorldStage = false;
                            cast(2);
                            armies->isWorldStage = true;
                          }},
                         {"from afar",
                          [&] {
                            look(6);
                            cast(2);
                            look(4);
                          }},
                         {"many in simple mode",
                          [&] {
                            armies->isSimple = true;
                            // Simple mode limits how many effects show at once: of 20 casts, 11
                            // remain.
                            for (int i = 0; i < 20; ++i) cast(2);
                            armies->isSimple = false;
                          },
                          11}}) {
    act();
    frames(12);
    EXPECT_THAT(shown(), SizeIs(shows)) << name;
    frames(25);
    EXPECT_THAT(shown(), IsEmpty()) << name;
  }
}

TEST_F(SkillsTest, ACastleInTheFogShowsNoSkill) {
  // The castle's two models have no assets in this test, so an error is expected for each of them.
  for (const char* model : {"citybuild", "selected_build"}) engine.expectError(model);
  CastleManager::Instance()->SpawnCastle(9, 1, false, 101, none, 1, 1);
  fights->SpawnFight(9, false, 2, true);
  for (bool isFoggy : {true, false}) {
    Run(isFoggy ? "isFoggy = true" : "isFoggy = false");
    // Unit 9 is the castle, and skill 2 shows its fire at the other side of the fight. The fog is
    // on in the first round and off in the second, which then yields one model.
    SkillManager::Instance()->UpdateSkill(9, 2, LSkill::NoArea, {});
    frames(12);
    EXPECT_THAT(shown(), SizeIs(isFoggy ? 0 : 1));
    frames(25);
  }
}

// When an army hides amid its skill, what the skill shows hides, too.
TEST_F(SkillsTest, AnArmyMayHideAmidItsSkill) {
  enum { BeforeTheModelComes, WhileItShows, InTheFog, Never };
  for (int hides : {BeforeTheModelComes, WhileItShows, InTheFog, Never}) {
    SCOPED_TRACE(hides);
    cast(5);
    if (hides == BeforeTheModelComes) armies->GetRArmy(1)->SetStealth();
    frames(12);
    // A hidden army still gets its model, and the anchor stays active. Hiding works through the
    // model's layer, so counting active anchors can't reveal it.
    ASSERT_THAT(shown(), SizeIs(1));
    if (hides == WhileItShows) armies->GetRArmy(1)->SetStealth();
    if (hides == InTheFog) Run("isFoggy = true");
    frames(2);
    Ref<engine::SceneObject> model = shown()[0]->object()->children().at(0);
    EXPECT_EQ(model->layer() == GameDefine::INT_INVISIBLE_LAYER(), hides != Never);
    // Stealth and fog are undone before the effect runs out, so that the next round starts with a
    // visible army.
    armies->GetRArmy(1)->SetUnStealth();
    Run("isFoggy = false");
    frames(25);
  }
}

TEST_F(SkillsTest, TheRulesHearOfTheLatestBuffOnce) {
  // Both buffs reach army 1 before a frame has passed, so the later one, 6, replaces 5 and is told
  // once. Army 2's buff is kept apart.
  for (int buff : {5, 6}) SkillManager::Instance()->UpdateBuff(1, buff);
  SkillManager::Instance()->UpdateBuff(2, 7);
  frames(3);
  std::vector<std::pair<int64_t, int>> told;
  for (const Args& values : heard[LuaEventKey::PlayBuff]) {
    told.push_back({values.Get<int64_t>(0), values.Get<int>(1)});
  }
  EXPECT_THAT(told, ElementsAre(std::pair(1, 6), std::pair(2, 7)));
}

// The world may even end within the rule that is asked for a colour while the skills show.
TEST_F(SkillsTest, TheWorldMayEndWhileSkillsShow) {
  engine.finishAll = false;
  // The end comes at different points: before the first frame, after one or two, and, in the last
  // round, from within the Lua rule itself. That round has to be last because the replaced rule
  // stays in place.
  for (int after : {0, 1, 2, 5}) {
    if (after == 5) {
      Run(R"(function GetSkillRelation()
        Client.Game.Instance:UnRegisterModule(Client.SkillManager.Instance)
        return 0
      end)");
    }
    for (int skill : {1, 2, 3}) cast(skill, LSkill::Circle, {10, 20, 4});
    skills->UpdateBuff(1, 5);
    frames(after);
    // In the last round the rule may have ended the manager already. InstanceIfAlive() tells,
    // without making a new one, whether there is still something to unregister.
    if (SkillManager::InstanceIfAlive() == skills) Game::Instance()->UnRegisterModule(skills);
    frames(5);
    EXPECT_FALSE(engine::findObject("SkillRoot", engine::Finding::AlsoHidden));
    skills = SkillManager::Instance();
    Game::Instance()->RegisterModuleAndRun(skills);
  }
}

class SkillShakeTest : public CameraTest {};

// If the land were baked during a shake, it would be from a wrong place, or never again.
TEST_F(SkillShakeTest, TheLandWaitsForTheEndOfTheLastShake) {
  using LandBake = Vorn::Rendering::KBigWorldLandBakeRenderFeature;
  auto pauses = [] { return LandBake::m_Params()->externalPauseKeys.size(); };
  Ref<SkillManager> skills = SkillManager::Instance();
  controller->CanShakeCam(false);
  skills->ShakeCamera(1, 0.2f);
  // A shake that the controller refuses must not pause the baking, since no end of a shake would
  // follow to lift the pause.
  EXPECT_EQ(pauses(), 0);
  controller->CanShakeCam(true);
  skills->ShakeCamera(1, 0.2f);
  frames(25);
  // Both shakes last equally long and share one pause key. The pause still holds 45 frames after
  // the second began, and it is gone 10 frames later. The first therefore ends in between, 20 to
  // 30 frames after the second's start, and its end must not lift the pause.
  skills->ShakeCamera(1, 0.2f);
  frames(45);
  EXPECT_EQ(pauses(), 1);
  controller->ShakeCamera(1, 0.1f, 10, none);  // the shake of another skill
  frames(10);
  EXPECT_EQ(pauses(), 0);
}

using IndicatorTest = ClientTest;

TEST_F(IndicatorTest, ARingIsMadeOfItsSegments) {
  auto object = engine::createObject("ring");
  // The object stays inactive until the renderer and the tween flag are set, so that the ring
  // finds both when it is enabled.
  object->setActive(false);
  auto renderer = object->add<engine::MeshRenderer>();
  auto ring = object->add<Indicator>();
  ring->meshFilter = renderer;
  ring->isEnableTween = true;
  object->setActive(true);
  for (int i = 0; i < 10; ++i) engine.step(0.2);
  EXPECT_EQ(ring->angleDegree, 360);
  EXPECT_FLOAT_EQ(renderer->blockNumber("_AngleDegree"), 360);
  object->setActive(false);
  object->setActive(true);
  ring->SetShape(8, 2, 90);
  EXPECT_EQ(ring->angleDegree, 0);  // it opens again, this time to a quarter
  for (int i = 0; i < 10; ++i) engine.step(0.2);
  EXPECT_EQ(ring->angleDegree, 90);
  // 60 segments have 61 edges with an outer and an inner vertex each, which makes 122. Two
  // triangles per segment make 60 x 6 = 360 indices.
  EXPECT_THAT(renderer->mesh->vertices, SizeIs(122));
  EXPECT_THAT(renderer->mesh->triangles, SizeIs(360));
  // The arc runs from straight ahead to the right: the first vertex is on the outer rim at z = 8,
  // the last on the inner rim at x = 2, a quarter turn later.
  EXPECT_LT(engine::distance(renderer->mesh->vertices.front(), Vec3(0, 0.01f, 8)), 0.001f);
  EXPECT_LT(engine::distance(renderer->mesh->vertices.back(), Vec3(2, 0.01f, 0)), 0.001f);
  // Without segments there is no ring to build, and the mesh has to end up empty instead of
  // keeping its old vertices.
  ring->Segments = 0;
  ring->Reset();
  EXPECT_THAT(renderer->mesh->vertices, IsEmpty());
}

TEST_F(IndicatorTest, CirclesShareTheirMaterialsAndKeepTheirColours) {
  engine::device().packageFolder = "content/package";  // the sample's package has the shaders
  std::vector<Ref<IndicatorCircle>> circles;
  for (int colour : {0, 1}) {
    circles.push_back(engine::createObject("circle")->add<IndicatorCircle>());
    circles.back()->SetColor(colour);
    circles.back()->Reset();
  }
  engine.step(0.1);
  Ref<engine::MeshRenderer> first = circles[0]->Circle.MeshRenderer,
                            second = circles[1]->Circle.MeshRenderer;
  // The material is shared although the colours differ, so a colour must live in each renderer's
  // property block. Written to the material, it would change the other circle as well.
  EXPECT_EQ(first->sharedMaterial(), second->sharedMaterial());
  engine::ShaderValues values;
  first->getBlock(values);
  EXPECT_EQ(values.get<engine::Color>("_TinitColor"), circles[0]->MainColor);
  // A lower queue is drawn earlier, so the mask is there before the circle that depends on it.
  EXPECT_LT(circles[0]->Mask.MeshRenderer->sharedMaterial()->queue(),
            first->sharedMaterial()->queue());
}

}  // namespace
}  // namespace client
