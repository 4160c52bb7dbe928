// Tests of who leads whom: fingers, buttons, and the routines of characters that nobody steers.
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/skill_canceller.h"
#include "client/shooter/layout/dynamic_obstacle_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "engine/scene/physics.h"
#include "engine/ui/canvas.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::Input;
using testing::ElementsAre;

// Puts sticks and buttons on a made-up screen, moves fingers over them, and places heroes, mates
// and enemies to see where they go and whom they attack. The input tests go through `Press`,
// `Drag` and `Lift`, which let a frame pass so that the controls notice the change. The other
// tests describe obstacles, walls and characters, let some seconds pass and look at positions,
// targets and deaths. In these layouts an obstacle of the level closes the way for walkers, while
// a box collider stops bullets, and several tests depend on having only one of the two at a place.
class SteeringTest : public LevelTest {
 protected:
  SteeringTest() { screen->add<engine::Canvas>(); }

  static Ref<InputManager> Controls() { return InputManager::Instance(); }
  static Ref<ShootAIManager> Mind() { return ShootAIManager::Instance(); }
  // A button or stick on the screen.
  template <class T>
  Ref<T> Control(Vec2 place, float width) {
    // Control, ring and knob are separate squares around the same point. The knob is a quarter as
    // wide, so a stick of 200 has one of 50.
    auto rect = [&](const char* name, float size) {
      auto object = engine::createObject(name, screen);
      object->transform()->makeRect();
      object->transform()->setSizeDelta({size, size});
      object->transform()->setPosition({place.x, place.y, 0});
      return object;
    };
    auto object = rect("control", width);
    object->template add<engine::Graphic>();
    auto control = object->template add<T>();
    control->aimer = rect("ring", width)->transform();
    control->pointer = rect("knob", width / 4)->transform();
    return control;
  }
  int Press(Vec2 place) {
    // The number of the finger is what `Drag` and `Lift` need later, and several fingers can be
    // down at once.
    int finger = Input::press(place);
    frame();
    return finger;
  }
  void Drag(int finger, Vec2 place) {
    Input::move(finger, place);
    frame();
  }
  void Lift(int finger) {
    Input::lift(finger);
    frame();
  }
  static Ref<ChaState> Soldier(Vec3 place, int kind, const std::string& more) {
    // The kind is made known before the character is created from it. What `more` holds is added
    // to the fields that these tests share, above all the `aiType` that chooses the routine.
    Know("RoleBaseEnemy", kind,
         "{ chaType = 5, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, "
         "searchRadius = 30, "
         "bodyRadius = 0.5, " +
             more + " }");
    return Enemy(place, kind);
  }
  static float Apart(const Ref<ChaState>& a, const Ref<ChaState>& b) {
    return distance(a->transform->position(), b->transform->position());
  }

  // It exists before the constructor's body runs, which puts the canvas on it. Controls become its
  // children and follow its scale.
  Ref<engine::SceneObject> screen = engine::createObject("screen");
};

TEST_F(SteeringTest, TheStickMovesTheHeroAsTheCameraLooks) {
  Begin();
  auto stick = Control<AnalogStick>({300, 300}, 200);
  Controls()->inputMove = stick;
  Controls()->attackButtons = Control<UniversalButton>({900, 300}, 100);
  int finger = Press({300, 300});
  // The finger goes 600 up on a stick that reaches only 100 from its middle, so the direction has
  // to be cut to 1.
  Drag(finger, {300, 900});
  EXPECT_EQ(stick->direction.y, 1);
  Play(0.5f);
  EXPECT_GT(Player()->transform->position().z, 1);
  EXPECT_NEAR(Player()->transform->position().x, 0, 0.01f);
  // A second finger on the same stick must not take it over. If it did, dragging it to the right
  // would change x.
  int other = Press({320, 320});
  Drag(other, {900, 300});
  EXPECT_EQ(stick->direction.x, 0);
  Lift(other);

  Player()->transform->setPosition({});
  // The stick is still held upwards. With the camera turned, the same position now leads to
  // negative x and no longer to positive z.
  ShootCameraManager::Instance()->SetCameraEulerY(90);
  Play(0.5f);
  EXPECT_LT(Player()->transform->position().x, -1);
  // Switching on a stick that is on already must not make it forget its finger, or the lift would
  // be missed and the hero would walk on.
  stick->SetActiveState(true);
  Lift(finger);
  frame();
  Vec3 place = Player()->transform->position();
  Play(0.5f);
  EXPECT_EQ(Player()->transform->position(), place);
}

TEST_F(SteeringTest, AThumbThatWaitsSteersAsSoonAsItsStickIsThere) {
  Begin();
  // Both fingers are down before any control exists, so neither control ever sees the beginning of
  // a touch.
  int thumb = Press({300, 300}), other = Press({900, 300});
  auto stick = Control<AnalogStick>({300, 300}, 200);
  auto skill = Control<UniversalButton>({900, 300}, 100);
  skill->onActivateSkill.add({[](int) {}});
  frame();
  for (bool isOn : {true, false, true}) {
    stick->SetActiveState(isOn);
    frame();
    // Switching the stick off lets the finger go. Switching it on takes the resting finger again,
    // without a new press.
    EXPECT_EQ(stick->isFingerDown(), isOn);
  }
  Drag(thumb, {400, 300});
  EXPECT_EQ(stick->direction.x, 1);
  EXPECT_FALSE(skill->isFingerDown());  // or the next lift would use the skill
  Lift(thumb);
  Lift(other);
}

TEST_F(SteeringTest, TheFirstStrokeIsOneWithTheBlade) {
  Begin();
  Controls()->lightSaberAttackButton = Control<UniversalButton>({900, 300}, 100);
  Controls()->DoStart();
  frames(5);
  // The blade has had five frames to load. One that was asked for only at the stroke would still
  // be missing at the checks below.
  engine.finishAll = false;  // models that are asked for now come later
  Controls()->OnActivateLightSaberAttack(0);
  Ref<WeaponObj> blade = Player()->GetCurrWeaponObj(false);
  ASSERT_TRUE(blade->weaponTRS);
  EXPECT_TRUE(blade->weaponTRS->object()->active());
}

TEST_F(SteeringTest, OnlyALiftUsesWhatAButtonHolds) {
  Begin();
  auto fire = Control<UniversalButton>({900, 300}, 100);
  fire->img = fire->object()->add<engine::Image>();
  const engine::Color held = fire->colorPressed = {1, 0, 0, 1};
  Controls()->attackButtons = fire;
  Controls()->DoStart();
  Controls()->DoStart();  // a screen that opens twice
  std::string told;
  fire->onActivateSkill.add({[&](int) { told += "use "; }});
  fire->onCancelSkill.add({[&](int) { told += "cancel "; }});
  using Change = std::function<void(int finger)>;
  // The four ways in which a hold can end: the object is hidden, the control is switched off, the
  // touch is cancelled, or the finger is lifted. Each must free the button and its colour, but
  // only the last may use the skill.
  for (const Change& change : {Change([&](int) { fire->object()->setActive(false); }),
                               Change([&](int) { fire->SetActiveState(false); }),
                               Change([](int finger) { Input::cancel(finger); }),
                               Change([](int finger) { Input::lift(finger); })}) {
    fire->object()->setActive(true);
    fire->SetActiveState(true);
    int finger = Press({900, 300});
    EXPECT_TRUE(Controls()->IsAttackBtnHold);
    EXPECT_EQ(fire->img->color(), held);
    change(finger);
    frame();
    EXPECT_FALSE(Controls()->IsAttackBtnHold);
    EXPECT_FALSE(fire->isFingerDown());
    EXPECT_NE(fire->img->color(), held);
    // In the first two rounds the finger is still on the screen here. Its late lift must add
    // nothing to what was told.
    Lift(finger);
  }
  EXPECT_EQ(told, "cancel cancel cancel use ");
  // A button that is switched off ignores a new press as well.
  fire->SetActiveState(false);
  Press({900, 300});
  EXPECT_FALSE(Controls()->IsAttackBtnHold);
}

TEST_F(SteeringTest, AButtonAimsAndIsCancelledOnEveryScreen) {
  for (float pixels : {1.0f, 1.5f}) {  // pixels for each unit of the screen
    screen->transform()->setLocalScale({pixels, pixels, 1});
    auto skill = Control<UniversalButton>({900, 300}, 100);
    skill->isAimable = true;
    auto area = engine::createObject("cancel", screen);
    area->transform()->makeRect();
    area->transform()->setSizeDelta({100, 100});
    area->transform()->setPosition({100, 900, 0});
    auto zone = area->add<SkillCanceller>();
    skill->skillCanceller = area->transform();
    skill->img = skill->object()->add<engine::Image>();
    skill->colorActive = engine::Color::white;  // only the active colour is set, and no others
    std::vector<std::string> told;
    skill->onActivateSkill.add({[&](int) { told.push_back("use"); }});
    skill->onCancelSkill.add({[&](int) { told.push_back("cancel"); }});
    for (Vec2 end : {Vec2{900, 325}, Vec2{110, 910}}) {
      int finger = Press({900, 300});
      Drag(finger, end);
      EXPECT_EQ(skill->img->color(), engine::Color::white);
      // The direction is measured against half the width in pixels. A drag of 25 gives 25 / 50 =
      // 0.5 at scale 1 and 25 / 75 = 0.33 at 1.5. The way to the cancel zone, 790 left and 610 up,
      // is about 998 long and is cut to 1, which leaves 0.61 at both scales.
      EXPECT_NEAR(skill->direction.y, end.x == 900 ? 0.5f / pixels : 0.61f, 0.01f);
      Lift(finger);
      // Only the second finger is lifted over the cancel zone, and that must turn the use into a
      // cancel.
      EXPECT_EQ(skill->isPointerUpOutOfBound, end.x < 500);
    }
    EXPECT_THAT(told, ElementsAre("use", "cancel"));
    EXPECT_EQ(zone->state, 0);  // no finger is on the zone any more
    // The next round puts its button at the same place, so this one mustn't be there to catch the
    // finger.
    destroyNow(skill->object());
  }
}

TEST_F(SteeringTest, MonstersHuntTheHeroAroundObstacles) {
  Begin(
      R"("obstacle": [{ "id": 3001, "position": { "z": 8 }, "mapShape": { "shapeType": "Box", "size": { "x": 8, "z": 1 } } }])");
  Ref<ChaState> hunter = Soldier({0, 0, 14}, 3021, "aiType = 3, armsId = 1003");
  Ref<ChaState> caster = Soldier({5, 0, 14}, 3022, "aiType = 4, armsId = 1003");
  Ref<ChaState> tower = Soldier({-8, 0, 0}, 3023, "aiType = 2, armsId = 1003");
  bool wentAround = false;
  for (int i = 0; i < 250; ++i) {
    frame();
    Vec3 place = hunter->transform->position();
    // The obstacle reaches from -4 to 4 in x and from 7.5 to 8.5 in z. The check is a tenth
    // narrower on each side, so that walking along its edge is allowed and only a way through it
    // fails.
    EXPECT_FALSE(std::abs(place.z - 8) < 0.4f && std::abs(place.x) < 3.9f) << place.x;
    wentAround |= std::abs(place.x) > 3.9f;
  }
  EXPECT_TRUE(wentAround);
  EXPECT_LT(Apart(hunter, Player()), 3);
  EXPECT_LT(Apart(caster, Player()), 3);
  EXPECT_GT(Apart(caster, Player()), 0.5f);  // two bodies never overlap
  EXPECT_EQ(tower->transform->position().x, -8);
  // Being near isn't enough; somebody must have hurt the hero too.
  EXPECT_LT(Player()->resource->hp, 1000);
}

TEST_F(SteeringTest, AMonsterFollowsWhoWalksAwayFromItsBites) {
  Begin();
  Ref<ChaState> monster = Soldier({0, 0, 2}, 3021, "aiType = 3, armsId = 1003");
  Play(2);
  EXPECT_TRUE(monster->IsAttacking());
  // The monster is in the middle of its attack when its target is suddenly 8 away. It has to give
  // up the attack and follow.
  Player()->transform->setPosition({8, 0, 0});
  Play(5);
  EXPECT_LT(Apart(monster, Player()), 3);
}

TEST_F(SteeringTest, NobodyShootsBeyondTheReachOfItsWeapon) {
  Begin();
  for (int type : {1, 2, 3}) {  // teammates, towers and monsters
    SCOPED_TRACE(type);
    Ref<ChaState> shooter = Soldier(
        {0, 0, 9}, 3040 + type,
        "aiType = " + std::to_string(type) + ", armsId = 1001, searchRadius = 60, pursuitMax = 60");
    // Near, far and near again shows that the attack stops out of reach and also begins anew.
    for (bool isNear : {true, false, true}) {
      for (int i = 0; i < 30; ++i) {  // the hero keeps this distance from the shooter
        // The hero is placed in relation to the shooter in each frame, so walking can't change the
        // distance of 5 or 20. The shooter searches up to 60 and still notices him at 20, which
        // leaves the reach of the weapon to decide.
        Player()->transform->setPosition(shooter->transform->position() -
                                         Vec3{0, 0, isNear ? 5.0f : 20.0f});
        frame();
      }
      EXPECT_EQ(shooter->IsAttacking(), isNear);
    }
    // Otherwise the shooter of this round would still stand there in the next.
    CharacterManager::Instance()->PoolClose(shooter);
  }
}

TEST_F(SteeringTest, NobodyShootsAtAWall) {
  // The yard has a wall, 6 wide, at z = 6.
  Begin("", "", "boxcolliderPath = 'models/prefabs/shoot_yard_walls'");
  Ref<ChaState> tower = Soldier({0, 0, 9}, 3050, "aiType = 2, armsId = 1001");
  // From the first place the line to the tower crosses the wall, which covers x from -3 to 3. From
  // the second it runs along z = 9, behind the wall, and is free.
  for (Vec3 place : {Vec3{0, 0, 3}, {8, 0, 9}}) {
    Player()->transform->setPosition(place);
    Play(1);
    EXPECT_EQ(tower->IsAttacking(), place.x > 0);
  }
}

// A wall of 6 by 1 at z = 6.
constexpr const char* yard =
    "boxcolliderPath = 'models/prefabs/shoot_yard_walls', "
    "navmeshDataPath = 'models/prefabs/shoot_yard_navmesh', heroIdList = { 2001, 2002 }";

TEST_F(SteeringTest, ATeammateGoesRoundTheCornerUntilItsBulletsPass) {
  Begin("", "", yard);
  Player()->transform->setPosition({0, 0, 2});
  CharacterManager::Instance()->GetAllTeamPlayer()->at(0)->transform->setPosition({0, 0, 3});
  // The straight line from the mate at {0, 0, 3} passes z = 6 at about x = -1.75, inside the wall,
  // so from there its bullets can't arrive.
  Ref<ChaState> enemy = Enemy({-3.5f, 0, 9});
  Play(8);
  EXPECT_TRUE(enemy->IsDead);
}

TEST_F(SteeringTest, NobodyWaitsForWhomAWallKeepsAway) {
  Begin(
      R"("obstacle": [{ "id": 3001, "position": { "z": 6 }, "mapShape": { "shapeType": "Box", "size": { "x": 80, "z": 1 } } }])",
      "", "heroIdList = { 2001, 2002 }");
  auto wall = engine::createObject("wall", Level()->object());
  wall->transform()->setPosition({0, 0, 6});
  // The obstacle closes the way over its whole 80 units, but the collider stops bullets only from
  // x = -5 to 5.
  wall->add<engine::BoxCollider>()->size = {10, 4, 1};
  Ref<ChaState> mate = CharacterManager::Instance()->GetAllTeamPlayer()->at(0);
  // The mate rests for now, or it might kill the open enemy before the targets are compared.
  mate->SetAIEnable(false);
  Player()->transform->setPosition({0, 0, 3});
  Ref<ChaState> tower = Soldier({0, 0, 3}, 3050, "camp = 1, aiType = 2, armsId = 1001");
  Ref<ChaState> kept = Enemy({0, 0, 8}), open = Enemy({9, 0, 3});
  Play(0.2f);
  // The enemy behind the wall is 5 away and the open one 9, so choosing merely the nearest would
  // give the wrong target.
  for (const auto& one : {Player(), tower}) EXPECT_EQ(one->GetAttackTarget(), open);
  CharacterManager::Instance()->PoolClose(tower);

  mate->transform->setPosition({0, 0, 3});
  mate->SetAIEnable(true);
  Play(3);
  EXPECT_TRUE(open->IsDead);
  // One enemy still lives behind the wall. A mate that waited for it would not come along with the
  // hero.
  Player()->transform->setPosition({0, 0, -9});
  Play(4);
  EXPECT_LT(Apart(mate, Player()), 10);
  EXPECT_FALSE(kept->IsDead);
}

TEST_F(SteeringTest, ATeammateThatIsFetchedStandsInNoWall) {
  Begin("", "", yard);
  Ref<ChaState> mate = CharacterManager::Instance()->GetAllTeamPlayer()->at(0);
  Player()->transform->setPosition({0, 0, 4.9f});
  for (int i = 0; i < 20; ++i) {
    // The mate is fetched from twenty different places far behind the wall, whose near side is at
    // z = 5.5. Below 5.01 it stands on the hero's side, with about half a unit to the wall.
    mate->transform->setPosition({static_cast<float>(i - 10), 0, 25});
    mate->AIPlayMoveToFollowTarget();
    EXPECT_LT(mate->transform->position().z, 5.01f);
  }
}

TEST_F(SteeringTest, TheAutomaticBattleReachesWhoeverStays) {
  struct Case {
    int weapon;
    Vec3 hero, enemy;
  };
  Begin("", "", yard);
  // The hero has to win alone, so that a mate can't hide a way on which he gets stuck.
  CharacterManager::Instance()->PoolClose(CharacterManager::Instance()->GetAllTeamPlayer()->at(0));
  Level()->ChangeAutoBattle();
  for (auto [weapon, place, other] :
       {Case{1001, {0, 0, 2}, {0, 0, 9}},             // the goal lies behind the wall
        Case{1001, {9, 0, 9}, {9, 0, 9}},             // the goal is the present place
        Case{1001, {-3.1f, 0, 6.5f}, {-3, 0, 6.5f}},  // the way begins at a corner of the wall
        Case{1001, {6, 0, 9}, {2.8f, 0, 4.9f}},       // the way leads around the wall
        Case{1001, {2.997f, 0, 5.497f}, {0, 0, 25}},  // the goal lies far from the wall
        Case{1001, {0, 0, 9}, {0, 0, 3.3f}},          // the goal lies 3 units from inside the wall
        Case{1003, {9, 0, 9}, {9, 0, 12}}}) {         // the enemy fights with claws
    SCOPED_TRACE(testing::PrintToString(place.x) + " " + std::to_string(weapon));
    auto configs = CharacterManager::Instance();
    // Each case sets its weapon, because the one from the case before would otherwise stay in use.
    Player()->CollectWeapon(configs->GetWeaponConfigById(weapon),
                            configs->GetPropertyConfigById(400));
    Player()->transform->setPosition(place);
    Ref<ChaState> enemy = Enemy(other);
    Play(10);
    EXPECT_TRUE(enemy->IsDead);
    configs->PoolClose(enemy);
    frame();
  }
}

// Whoever is hurt steps aside. Between two walls he would only go to and fro.
TEST_F(SteeringTest, TheAutomaticBattleDoesntTrembleInANarrowPlace) {
  Begin(R"("obstacle": [
    { "id": 3001, "position": { "x": -2 }, "mapShape": { "shapeType": "Box", "size": { "x": 1, "z": 20 } } },
    { "id": 3002, "position": { "x": 2 }, "mapShape": { "shapeType": "Box", "size": { "x": 1, "z": 20 } } }])");
  Level()->ChangeAutoBattle();
  Player()->transform->setPosition({});
  Ref<ChaState> enemy = Enemy({0, 0, 4});
  int turns = 0;
  float last = 0;
  for (int i = 0; i < 60; ++i) {
    // Set again in each frame, so that he counts as hurt during the whole second of the test. The
    // passage between the obstacles is 3 wide, from x = -1.5 to 1.5.
    Player()->beAttacked = 1;
    enemy->ForceChangeHP(100);
    float before = PlaceOf(Player()).x;
    frame();
    float step = PlaceOf(Player()).x - before;
    // The product is negative only when he changes between left and right. Steps of 0 neither
    // count nor replace the last one, so 0.1, 0, -0.1 is one turn.
    turns += step * last < 0;
    if (step != 0) last = step;
  }
  EXPECT_LE(turns, 2);
}

TEST_F(SteeringTest, TheAutomaticBattleLeavesWhoeverIsLockedInAlone) {
  Begin(
      R"("obstacle": [{ "id": 3001, "position": { "z": 20 }, "mapShape": { "shapeType": "Box", "size": { "x": 44, "z": 1 } } }])",
      "", yard);
  CharacterManager::Instance()->PoolClose(CharacterManager::Instance()->GetAllTeamPlayer()->at(0));
  Level()->ChangeAutoBattle();
  // The obstacle closes x from -22 to 22 at z = 20, so this enemy can't be reached, while the
  // other stands on the hero's side. Going for the locked one first would leave the other alive.
  Ref<ChaState> locked = Soldier({0, 0, 35}, 3021, "aiType = 3, armsId = 1003");
  Ref<ChaState> other = Enemy({15, 0, -15});
  Play(8);
  EXPECT_TRUE(other->IsDead);
  EXPECT_FALSE(locked->IsDead);

  // A locked enemy stays put even when the player is near and a way to him is open.
  auto wall = engine::createObject("wall", Level()->object());
  wall->transform()->setPosition({0, 0, 20});
  // The collider covers the same strip as the obstacle, so that bullets are kept out too. The
  // locked enemy is then only 6 away and still not to be hit.
  wall->add<engine::BoxCollider>()->size = {44, 4, 1};
  locked->transform->setPosition({0, 0, 22});
  Player()->transform->setPosition({0, 0, 16});
  other = Enemy({15, 0, 0});
  Play(8);
  EXPECT_TRUE(other->IsDead);
  EXPECT_FALSE(locked->IsDead);
}

TEST_F(SteeringTest, TheAutomaticBattleStandsStillBeforeAClosedGate) {
  Begin(
      R"("levelInfo": { "autoBattleMovePos": [{ "x": 0.1, "z": 25 }] },
         "obstacle": [{ "id": 3001, "position": { "z": 5 }, "mapShape": { "shapeType": "Box", "size": { "x": 80, "z": 1 } } }])");
  Player()->transform->setPosition({-2, 0, 4.5f});
  Level()->ChangeAutoBattle();
  Play(2);
  Vec3 place = Player()->transform->position();
  // The goal lies far behind the gate, whose near side is at z = 4.5. He goes to the point before
  // it that is closest to the goal, with the same x of 0.1.
  EXPECT_LT(distance(place, Vec3{0.1f, 0, 4.5f}), 0.3f);
  for (int i = 0; i < 5; ++i) {
    frame();
    // The places are compared exactly, because even a small step to and fro would be seen as
    // trembling.
    EXPECT_EQ(Player()->transform->position(), place);
  }
  // Standing still must not mean giving up: once the gate is open he goes on to his goal.
  DynamicObstacleManager::Instance()->SetObstacleEnable(3001, false);
  Play(3);
  EXPECT_GT(Player()->transform->position().z, 10);
}

TEST_F(SteeringTest, TheAutomaticBattleGoesByPlacesInWallsAndUnderGates) {
  Begin(
      R"("levelInfo": { "bornPosition": { "x": 36 }, "autoBattleMovePos": [{ "x": 42 }, { "x": 36, "z": 8 }] },
         "obstacle": [{ "id": 3001, "position": { "z": 8 }, "mapShape": { "shapeType": "Box", "size": { "x": 80, "z": 6 } } }])");
  Level()->ChangeAutoBattle();
  Play(2);
  // The gate covers z from 5 to 11, and with it the second place at z = 8. He can get there only
  // after this, and only if the first place at x = 42 hasn't held him up.
  DynamicObstacleManager::Instance()->SetObstacleEnable(3001, false);
  Play(4);
  EXPECT_LT(distance(Player()->transform->position(), Vec3{36, 0, 8}), 1);
}

TEST_F(SteeringTest, TheAutomaticBattleShootsPastAWallThroughAClosedGate) {
  Begin(
      R"("obstacle": [{ "id": 3001, "position": { "z": 20 }, "mapShape": { "shapeType": "Box", "size": { "x": 44, "z": 1 } } }])",
      "", yard);
  CharacterManager::Instance()->PoolClose(CharacterManager::Instance()->GetAllTeamPlayer()->at(0));
  Level()->ChangeAutoBattle();
  auto wall = engine::createObject("wall", Level()->object());
  wall->transform()->setPosition({-10, 0, 20});
  // The wall covers x from -20 to 0 and so the straight line at x = -3. He has to step to positive
  // x, where only the closed gate stands, which lets bullets through.
  wall->add<engine::BoxCollider>()->size = {20, 4, 1};
  Player()->transform->setPosition({-3, 0, 17});
  Ref<ChaState> enemy = Enemy({-3, 0, 24});
  Play(8);
  EXPECT_TRUE(enemy->IsDead);
}

TEST_F(SteeringTest, ATurretThatIsPutUpAgainAimsRight) {
  Begin();
  // The second round uses the same kind at the same place after the first turret was given back.
  // Nothing left from its first aim may turn its shots away from the enemy.
  for (int life = 0; life < 2; ++life) {
    Ref<ChaState> turret =
        CharacterManager::Instance()->CreateCharacter(2003, 1, {20, 0, 20}, 90, 1, 0, 0, true, {});
    Ref<ChaState> enemy = Enemy({25, 0, 20});
    Play(4);
    EXPECT_TRUE(enemy->IsDead);
    CharacterManager::Instance()->PoolClose(turret);
    Play(3);
  }
}

TEST_F(SteeringTest, ATeammateStaysNearTheHeroAndFights) {
  Begin("", "", "heroIdList = { 2001, 2002 }");
  Ref<ChaState> mate = CharacterManager::Instance()->GetAllTeamPlayer()->at(0);
  Play(1);
  Player()->transform->setPosition({25, 0, 0});
  Play(0.2f);
  EXPECT_LT(Apart(mate, Player()), 3);  // the player is too far away to walk there
  // This distance is short enough to walk, unlike the jump before, so the mate gets more time.
  Player()->transform->setPosition({25, 0, 9});
  Play(4);
  EXPECT_LT(Apart(mate, Player()), 4);
  Ref<ChaState> enemy = Enemy({25, 0, 18});
  Play(4);
  EXPECT_TRUE(enemy->IsDead);
}

TEST_F(SteeringTest, ATeammateWhomASkillHasSentFightsOnceHeIsThere) {
  Begin("", "", "heroIdList = { 2001, 2002 }");
  CharacterManager::Instance()->GetAllTeamPlayer()->at(0)->OrderSkillMoveTo({3, 0, 0}, 5);
  Play(3);
  // The enemy comes only after the skill's order has had time to end. A mate that was still bound
  // by it wouldn't attack.
  Ref<ChaState> enemy = Enemy({3, 0, 8});
  Play(4);
  EXPECT_TRUE(enemy->IsDead);
}

TEST_F(SteeringTest, DronesHoverBehindTheHero) {
  Begin();
  // The two types keep to opposite sides, half a unit to the left or right and half a unit behind.
  for (auto [type, x] : {std::pair{5, -0.5f}, {6, 0.5f}}) {
    Ref<ChaState> drone =
        Soldier({9, 0, 9}, 3030 + type, "camp = 1, aiType = " + std::to_string(type));
    Play(2);
    EXPECT_LT(distance(drone->transform->position(), Vec3{x, 0, -0.5f}), 0.2f);
  }
}

TEST_F(SteeringTest, AFallenDroneOfTheHeroComesBackAfterItsRest) {
  Begin();
  Player()->AddBuff(ShootBuffManager::Instance()->CreateBuffObj(Player(), 300401));
  Play(1);
  // The drone is looked up anew at each call, since a Ref kept from before the fall would say
  // nothing about whether one is there now.
  auto drone = [] { return CharacterManager::Instance()->GetChaStateByConfigId(299996); };
  ASSERT_TRUE(drone());
  drone()->Kill(true, true);
  Play(5);
  EXPECT_FALSE(drone());
  Play(3);
  ASSERT_TRUE(drone());
  // The drone that returns must be able to fight, with nothing left of the state in which it fell.
  EXPECT_TRUE(drone()->controlState().canAttack);
}

TEST_F(SteeringTest, TheHeroFightsOnItsOwnAndObeysAFinger) {
  // The first place lies 2 above the ground. Its height must not keep him from counting it as
  // reached, or he would never go on to the second.
  Begin(R"("levelInfo": { "autoBattleMovePos": [{ "x": 9, "y": 2 }, { "x": 9, "z": 9 }] })");
  Level()->ChangeAutoBattle();
  Play(5);
  EXPECT_LT(distance(Player()->transform->position(), Vec3{9, 0, 9}), 1.5f);

  Ref<ChaState> enemy = Enemy({-9, 0, 9});
  Play(7);
  EXPECT_TRUE(enemy->IsDead);
  enemy = Enemy(Player()->transform->position() + Vec3{0, 0, 2.5f});
  // Gives the enemy enough life to outlast the test. The base value is changed first, then the
  // attributes are worked out from it, and then its resources are filled from those.
  enemy->_baseProp->hp = 100000;
  enemy->AttrRecheck();
  enemy->InitResource();
  Play(2);
  EXPECT_GT(Apart(enemy, Player()), 4);  // the enemy keeps its distance
  EXPECT_TRUE(Player()->IsAttacking());

  Controls()->OnActivateAttack(0);
  Play(1);  // the finger steers while it is down, and half a second longer
  Controls()->OnCancelAttack(0);
  EXPECT_EQ(Mind()->gameAutoBattleType(), GameAutoBattleType::TemporaryManual);
  // Longer than the half second for which the finger's control lasts after the lift, so the
  // automatic battle is back.
  Play(0.7f);
  EXPECT_EQ(Mind()->gameAutoBattleType(), GameAutoBattleType::Automatic);
  Controls()->OnActivateAttack(0);
  // The automatic battle is switched off while a finger is down. The end of the hold must then not
  // bring it back.
  Level()->ChangeAutoBattle();
  Play(1);
  EXPECT_EQ(Mind()->gameAutoBattleType(), GameAutoBattleType::Manual);
  Controls()->OnCancelAttack(0);
  // The return to automatic that the first call sets going must be dropped by the second. One
  // second is enough for it to show if it weren't.
  Mind()->gameAutoBattleType(GameAutoBattleType::TemporaryManual);
  Mind()->gameAutoBattleType(GameAutoBattleType::Manual);
  Play(1);
  EXPECT_EQ(Mind()->gameAutoBattleType(), GameAutoBattleType::Manual);
}

TEST_F(SteeringTest, TheAutomaticBattleGoesOnWithDialogs) {
  Begin();
  // A dialog is always open from here on, and each step to the next one is counted instead of
  // shown.
  Run("Steps = 0 CheckIsShowDialog = function() return true end GotoNextDialog = function() Steps "
      "= Steps + 1 end");
  Play(3);
  // Without the automatic battle a dialog waits for the player, however long it takes.
  EXPECT_EQ(Global<int>("Steps"), 0);
  Level()->ChangeAutoBattle();
  Play(4.3f);
  EXPECT_EQ(Global<int>("Steps"), 2);

  // The question is kept under another name so that it can be put back. For half a second there is
  // no dialog, as between two talks.
  Run("Asks = CheckIsShowDialog CheckIsShowDialog = function() return false end");
  Play(0.5f);
  Run("CheckIsShowDialog = Asks");
  // Two steps in 4.3 seconds and none in 1.8 put the wait at roughly 2 seconds. If the time before
  // the gap still counted, about 0.3 seconds, the third step would fall within these 1.8.
  Play(1.8f);
  EXPECT_EQ(Global<int>("Steps"), 2);  // a new dialog stays as long as the first one
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
