// How characters are born, hurt, revived, buried and used again.
#include "client/shooter/bullets/bullet_launcher.h"
#include "client/shooter/characters/unit_anim.h"
#include "client/shooter/characters/unit_bind_manager.h"
#include "client/shooter/characters/unit_move.h"
#include "client/shooter/characters/unit_rotate.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/level/shoot_task_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/motion/animator.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

// Follows characters through their lives: birth from a pool, loading of the model, orders, damage,
// death, burial and the next birth in the same object. The fixture adds short ways to the
// character manager and to taking life without a weapon. A test begins a level, creates
// characters, lets frames of 0.05 seconds pass and then reads their state or the messages that the
// game has shown. Entries that a character needs are put into the tables before it is created.
// Models come some frames after their owners, so tests either wait for them or use that gap on
// purpose, and reading messages with Shown also empties them for the next look.
class CharactersTest : public LevelTest {
 protected:
  static Ref<CharacterManager> All() { return CharacterManager::Instance(); }
  // The points go straight to the resource as a negative change of life, past the damage manager,
  // so no attacker and no formula alters the number.
  static void Hurt(const Ref<ChaState>& one, int points) {
    one->ModResource(New<ChaResource>(-points, 0, 0), false);
  }
};

// Gives an enemy a weapon, a will, a group and a buff, lets it fall, and checks that the next
// enemy made from the same object has none of them.
TEST_F(CharactersTest, AFallenEnemyComesBackAsAnother) {
  Begin();
  Ref<ChaState> enemy = Enemy({0, 0, 9});
  // The handle stands for this one life and not for the object: it holds while the corpse lies
  // there and is empty once the object lives again, though enemy itself stays valid.
  ChaLife life = enemy;
  All()->AddWeapon(enemy, 1003);
  enemy->AIType(3);
  enemy->LockAttackGroupId = 4;
  enemy->AddBuff(Buff(enemy, 101));
  frame();
  enemy->Kill(true, false);
  frame();
  EXPECT_EQ(Shown(Show::UpdateKillCount), std::vector<std::string>{"1"});
  Play(1.9f);
  EXPECT_TRUE(life);
  EXPECT_TRUE(enemy->IsInUse);  // a second as a corpse, another one while it sinks
  // The body stays two seconds in all: 1.95 seconds after the kill it is still in use, 2.25
  // seconds after it is free.
  Play(0.3f);
  EXPECT_FALSE(enemy->IsInUse);

  // The pool must hand out the same object, or the checks below would look at a fresh one and
  // prove nothing.
  EXPECT_EQ(Enemy({0, 0, 5}), enemy);
  EXPECT_FALSE(enemy->IsDead);
  EXPECT_FALSE(enemy->GetCurrWeaponObj(false));
  EXPECT_EQ(enemy->AIType(), 0);
  EXPECT_EQ(enemy->LockAttackGroupId, 0);
  EXPECT_TRUE(enemy->buffs.empty());
  EXPECT_EQ(enemy->resource->hp, 100);
  EXPECT_FALSE(life);
}

// A companion's record keeps the life that it had before.
TEST_F(CharactersTest, WhoComesBackStrongerHasNoBarOfItsFormerLife) {
  Begin();
  Know("Attr", 201, "{ hp = 300 }");
  Ref<ChaState> enemy = Enemy({0, 0, 9});
  frames(5);
  // The first round takes all 100 points, the second only a part, so both an empty bar and a
  // half-full one could be left over for the next life.
  for (int hurt : {100, 40}) {
    Hurt(enemy, hurt);
    All()->PoolClose(enemy);
    frame();
    // Throws away the messages about the wound, so that whatever is found after the birth belongs
    // to the new life.
    Shown(Show::ShootHPChange);
    ASSERT_EQ(All()->CreateCharacter(3000, hurt == 100 ? 2 : 1, {0, 0, 9}, 180, 1, 0, 0, true, {}),
              enemy);
    EXPECT_THAT(Shown(Show::ShootHPChange), testing::IsEmpty());
  }
  for (int by : {1, -1}) {  // for a while nobody could aim at the enemy
    // The property is a count, so adding 1 and then taking 1 away leads back to the start.
    // AttrRecheck then carries the changed base over into the values in force.
    enemy->_baseProp->cannotBeSelected += by;
    enemy->AttrRecheck();
  }
  EXPECT_THAT(Shown(Show::ShootHPChange), testing::IsEmpty());
}

TEST_F(CharactersTest, WhatAScriptLetsSomebodyPerformEndsWithItsLife) {
  Begin();
  Know("RoleBaseEnemy", 3050,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_hero', attributeId = 200 }");
  Ref<ChaState> one = Enemy({0, 0, 9}, 3050);
  frames(5);
  // This model's animations know no Wave, which costs a line in the log, yet PlayEventAnim still
  // answers true and the wish is stored.
  engine.expectError("The animations of character 3050 have no Wave");
  ASSERT_TRUE(one->PlayEventAnim("Wave", true));
  All()->PoolClose(one);
  frame();
  ASSERT_EQ(Enemy({0, 0, 9}, 3050), one);
  // The object is the same in both lives and so is its animator, which would keep the flag if
  // closing didn't clear it.
  auto animator = one->transform->object()->inChildren<engine::Animator>(true);
  EXPECT_FALSE(animator->getBool(engine::Animator::hash("Wave")));
}

TEST_F(CharactersTest, WhatIsTakenBackWhileAModelLoadsNeverShows) {
  Begin();
  Know("RoleBaseEnemy", 3050,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_hero', attributeId = 200 }");
  Ref<ChaState> one = Enemy({0, 0, 9}, 3050), other = Enemy({3, 0, 9}, 3050);
  ASSERT_FALSE(one->IsSetViewed);
  // Both characters ask for other animations before their models are there, so the wish has to
  // wait. Only one of them takes it back.
  for (const auto& each : {one, other}) each->SwitchAnimControll("models/anim/shoot_blade", {});
  one->ResetAnimControll();
  frames(9);
  // The other character serves as a measure: if the withdrawn wish were still carried out on
  // loading, both would end with the same controller.
  EXPECT_NE(one->_animator->controller(), other->_animator->controller());
}

TEST_F(CharactersTest, WhatTheRulesSetOnAFighterEndsWithItsLife) {
  Begin();
  Ref<ChaState> one = Enemy({0, 0, 9});
  frames(5);
  ASSERT_TRUE(one->_unitMove && one->_unitRotate);
  engine::Quat heading = one->transform->rotation();
  // The turn would take five seconds, so it is still under way when the character is closed and
  // could go on in the next life.
  one->RotateToDir({90, 0, 9}, 5, {});
  one->_unitMove->DisableMove();
  one->_unitRotate->DisableRotate();
  one->aiFollowOuterDistance = 20;
  All()->PoolClose(one);
  frame();
  ASSERT_EQ(Enemy({0, 0, 9}), one);
  frames(5);
  // The new life starts with the heading of the old one's birth, and five frames later nothing has
  // turned it away.
  EXPECT_EQ(one->transform->rotation(), heading);
  EXPECT_TRUE(one->_unitMove->canMove);
  EXPECT_TRUE(one->_unitRotate->canRotate);
  EXPECT_EQ(one->aiFollowOuterDistance, 2);
}

// After a fade of half a second that doesn't end in death, the transparency must be taken back, or
// the character would live on unseen.
TEST_F(CharactersTest, WhoFadesAndLivesIsSeenAgain) {
  Begin();
  Ref<ChaState> one = Enemy({0, 0, 9});
  frames(5);
  one->FadeTo(0.5f, {});
  Play(1);
  auto look = New<engine::PropertyBlock>();
  one->transform->object()->inChildren<engine::Renderer>()->getBlock(*look);
  EXPECT_EQ(look->get<float>("_AlphaScale"), 1);
}

TEST_F(CharactersTest, NobodyIsBornTransparent) {
  Begin();
  Ref<ChaState> one = Enemy({0, 0, 9});
  frames(5);
  auto renderer = one->transform->object()->inChildren<engine::Renderer>();
  // Keeps the very material, not its look, as fading puts another one in its place.
  Ref<engine::Material> look = renderer->sharedMaterial();
  one->FadeTo(2, {});
  frames(5);
  // Makes sure that the fade has really exchanged the material before the character is closed;
  // otherwise the last check would hold in any case.
  ASSERT_NE(renderer->sharedMaterial(), look);
  All()->PoolClose(one);  // closes the character while it fades
  frame();
  ASSERT_EQ(Enemy({0, 0, 9}), one);
  frames(5);
  EXPECT_EQ(renderer->sharedMaterial(), look);
}

TEST_F(CharactersTest, TeammatesDontStandInEachOther) {
  Begin();
  std::vector<Ref<ChaState>> heroes{Player()};
  for (int i = 0; i < 3; ++i) {
    // Each teammate is born on the player's own spot and told to follow him, so all four start
    // inside each other and have to be pushed apart.
    heroes.push_back(All()->CreateTeammate(2002, 1, PlaceOf(Player()), 0));
    heroes.back()->SetFollowTarget(Player());
  }
  Play(3);
  for (const auto& one : heroes) {
    for (const auto& other : heroes) {
      if (one != other) EXPECT_GT(distance(PlaceOf(one), PlaceOf(other)), 0.7f);
    }
  }
}

// Puts a tower, a boss and the player in one place. The tower has to stay to the point, while the
// other two make room for it and for each other.
TEST_F(CharactersTest, NobodyStaysInATowerOrABoss) {
  Begin();
  Know("RoleBaseHero", 2067,
       "{ chaType = 3, camp = 1, modelPath = 'models/prefabs/shoot_turret', attributeId = 100, "
       "bodyRadius = 1 }");
  Know("RoleBaseEnemy", 3051,
       "{ chaType = 7, modelPath = 'models/prefabs/shoot_hero', attributeId = 200, bodyRadius = 1 "
       "}");
  Vec3 place = PlaceOf(Player());
  Ref<ChaState> tower = Enemy(place, 2067), boss = Enemy(place, 3051);
  Play(3);
  EXPECT_EQ(PlaceOf(tower), place);
  // Two radii of 1 ask for a distance of 2, less a tenth for rounding and for the last small step.
  EXPECT_GT(distance(PlaceOf(boss), place), 1.9f);
  EXPECT_GT(distance(PlaceOf(Player()), place), 0.9f);
  EXPECT_GT(distance(PlaceOf(Player()), PlaceOf(boss)), 0.9f);
}

TEST_F(CharactersTest, AnEnemyStandsStillAtTheTowerThatItHasReached) {
  Begin();
  Know("RoleBaseHero", 2067,
       "{ chaType = 3, camp = 1, modelPath = 'models/prefabs/shoot_turret', attributeId = 100, "
       "bodyRadius = 1 }");
  Know("RoleBaseEnemy", 3052,  // fights only with skills, and has none
       "{ chaType = 5, aiType = 4, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, "
       "bodyRadius = 0.4, searchRadius = 30 }");
  // With the player out of the choice, the tower is the only one left for the enemies to go for.
  Player()->characterInfo.cannotBeSelected = true;
  const Vec3 tower = PlaceOf(Enemy({0, 0, 9}, 2067));
  std::vector<Ref<ChaState>> enemies;
  for (Vec3 way : {Vec3{1, 0, 4}, {4, 0, -1}, {3, 0, -3}, {-2, 0, -4}, {-4, 0, 1}})
    enemies.push_back(Enemy(tower + way, 3052));
  Play(6);
  for (const auto& one : enemies) {
    const Vec3 place = PlaceOf(one);
    // The radii, 1 and 0.4, meet at 1.4, so 1.6 means that the enemy has come right up to the
    // tower.
    EXPECT_LT(distance(place, tower), 1.6f);
    frame();
    // Less than 0.01 in a frame means standing. Enemies that are pushed out and walk in again by
    // turns would tremble here.
    EXPECT_LT(distance(PlaceOf(one), place), 0.01f);
  }
}

// When the battle pauses or the level is lost, bodies stay longer.
TEST_F(CharactersTest, FallenHeroesWhoHaveFadedAreSeenNoMore) {
  Begin();
  Ref<ChaState> mate = All()->CreateTeammate(2002, 1, {3, 0, 0}, 0);
  frames(5);
  // The teammate goes first and also tests a second life; for the player the loop ends after the
  // first half.
  for (const auto& one : {mate, Player()}) {
    auto body = one->transform->object()->inChildren<engine::Renderer>();
    one->characterInfo.corpseTime = 1;  // the body fades from the start on
    one->Kill(true, true);
    frames(3);
    EXPECT_TRUE(body->running());
    // The pause keeps the body from being closed, so the renderer has to be switched off by the
    // end of the fade itself.
    Level()->PauseBattle();
    Play(3);
    EXPECT_FALSE(body->running());
    Level()->ResumeBattle();
    if (one != mate) continue;
    // After the pause the body is cleared away within two seconds, which frees the object for the
    // next teammate.
    Play(2);
    ASSERT_EQ(All()->CreateTeammate(2002, 1, {3, 0, 0}, 0), mate);
    mate->ChangeSelectEffect(true);
    engine::PropertyBlock look;
    body->getBlock(look);
    // The highlight has to reach a renderer that the fade had switched off in the life before.
    EXPECT_EQ(look.get<int>("_Fresnel"), 1);
  }
}

TEST_F(CharactersTest, WhoBurnsToDeathFadesInTheTimeThatHisBodyHas) {
  Begin();
  Ref<ChaState> mate = All()->CreateTeammate(2002, 1, {3, 0, 0}, 0);
  frames(5);
  auto body = mate->transform->object()->inChildren<engine::Renderer>();
  mate->ModResource(New<ChaResource>(-100000, 0, 0), true);
  float seen = 1;
  // Runs until the body vanishes and keeps the last transparency that was seen. A fade longer than
  // the life of the corpse would be cut off while the body is still clearly visible, and the value
  // would stay above 0.2.
  for (; body->running(); frame()) {
    engine::PropertyBlock look;
    body->getBlock(look);
    seen = look.get<float>("_AlphaScale");
  }
  EXPECT_LT(seen, 0.2f);
}

TEST_F(CharactersTest, TheFirstDeathIsSeenAtOnce) {
  // Wraps the function that the game asks for effects: it answers for 990 itself and passes other
  // ids on to the former one, so the rest of the level still finds its effects.
  Run("local ask = GetEffectNatvInfo function GetEffectNatvInfo(id) return id == 990 and "
      "{ id = 990, prefabPath = 'models/effects/beam', lifeTime = 1 } or ask(id) end");
  Know("RoleBaseEnemy", 3050,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, "
       "deathEffectId = 990 }");
  // The enemy stands in the data of the level itself, so the level can learn of its death effect
  // before the battle starts.
  Begin(R"("units": [{ "id": 5001, "configId": 3050, "unitScale": 1, "posList": [{ "x": 5 }] }])");
  EXPECT_EQ(Present().count("models/effects/beam"), 1u) << "it waits for that";
}

TEST_F(CharactersTest, WhoHasGoneNeitherFightsNorFalls) {
  Begin();
  Know(
      "RoleBaseEnemy", 3080,
      "{ chaType = 5, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, armsId = 1001, "
      "rankPoint = 5, aiType = 3 }");
  Ref<ChaState> one = Enemy({0, 0, 5}, 3080);
  frames(3);
  // From here on the object lies in the pool, but the test still holds it, just as a script or a
  // bullet might. What follows must have no effect on the player, the score or the screen.
  All()->PoolClose(one);
  int faded = 0;
  one->SetAttackTarget(Player());
  one->StartAttack();
  // The fade has nobody to act on, yet its callback must still come exactly once, or whoever waits
  // for it would wait for good.
  one->FadeTo(0.1f, [&] { ++faded; });
  DamageManager::Instance()->DoDamage(Player(), Player()->property(), one, 9999, 0,
                                      EDamageType::Attack, false);
  Play(1);
  one->Kill(true, true);
  EXPECT_EQ(Player()->resource->hp, Player()->property()->HPLimit());
  // The kind is worth 5 points, so a score of 0 shows that neither the damage nor the kill has
  // counted.
  EXPECT_EQ(Level()->GetScore(), 0);
  EXPECT_EQ(faded, 1);
  auto mark = New<EffectInfo>("models/effects/beam", "", -1, false);
  EXPECT_FALSE(
      ShootEffectManager::Instance()->CreateEffect(mark, one, engine::Quat::identity, false));
}
// The highlight is ordered while there is no renderer yet. It has to be remembered and put on the
// model once that has loaded.
TEST_F(CharactersTest, AModelThatComesLateIsHighlightedAsItsOwner) {
  Begin();
  Know("RoleBaseEnemy", 3050,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_hero', attributeId = 200 }");
  Ref<ChaState> one = Enemy({0, 0, 9}, 3050);
  ASSERT_FALSE(one->IsSetViewed);
  one->ChangeSelectEffect(true);
  frames(5);
  engine::PropertyBlock block;
  one->transform->object()->inChildren<engine::Renderer>()->getBlock(block);
  EXPECT_EQ(block.get<int>("_Fresnel"), 1);
}
// The battle pauses before the model is there, so its animator misses the moment of the pause. It
// must come with speed 0 and run at 1 as soon as the battle goes on.
TEST_F(CharactersTest, AModelThatComesInAPauseOfItsOwnerStandsStill) {
  Begin();
  Know("RoleBaseEnemy", 3050,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_hero', attributeId = 200 }");
  Ref<ChaState> one = Enemy({0, 0, 9}, 3050);
  ASSERT_FALSE(one->IsSetViewed);
  Level()->PauseBattle();
  frames(5);
  ASSERT_TRUE(one->_animator);
  EXPECT_EQ(one->_animator->speed(), 0);
  Level()->ResumeBattle();
  EXPECT_EQ(one->_animator->speed(), 1);
}
// Without a will, nothing orders a clip when the model arrives, so the idle one has to be started
// by the loading itself.
TEST_F(CharactersTest, WhoIsSwitchedOffBeforeItsModelComesBreathesToo) {
  Begin();
  Ref<ChaState> one = Enemy({0, 0, 9});
  ASSERT_FALSE(one->IsSetViewed);
  one->SetAIEnable(false);
  frames(5);
  EXPECT_EQ(one->_unitAnim->currBakeAnimType, AnimType::Idle);
}

// Both the clip and the effect are asked for before there is a model. PlayEventAnim answers true
// at once and keeps the order; the name "2" is a number here and comes out as the attack clip.
TEST_F(CharactersTest, WhatAScriptLetsSomebodyPerformWaitsForTheModel) {
  Begin();
  Ref<ChaState> one = Enemy({0, 0, 9});
  ASSERT_FALSE(one->IsSetViewed);
  one->SetAIEnable(false);
  EXPECT_TRUE(one->PlayEventAnim("2", true));
  one->PlayEffect(350, {}, "");
  frames(5);
  EXPECT_TRUE(ShootEffectManager::Instance()->effects.contains(one->chaId));
  EXPECT_EQ(one->_unitAnim->currBakeAnimType, AnimType::Attack);
}
// The kill finds no model that could fall. When the model comes, it has to show the death clip and
// not stand there idle.
TEST_F(CharactersTest, WhoFallsBeforeItsModelComesLiesThere) {
  Begin();
  Ref<ChaState> one = Enemy({0, 0, 9});
  ASSERT_FALSE(one->IsSetViewed);
  one->Kill(true, false);
  frames(5);
  EXPECT_EQ(one->_unitAnim->currBakeAnimType, AnimType::Death);
}

// A skill names its clip by number and could thus ask for one of the death clips. Those must be
// passed over, so that a living character is seen idle and not lying down.
TEST_F(CharactersTest, ASkillShowsItsClipToTheEndAndFellsNobody) {
  Begin();
  Ref<ChaState> one = Enemy({0, 0, 9});
  Play(2);
  for (auto [clip, shown] : {std::pair(AnimType::Attack, AnimType::Attack),
                             {AnimType::Death, AnimType::Idle},
                             {AnimType::DeathPose, AnimType::Idle}}) {
    one->PlaySkillAnim(static_cast<int>(clip));
    Play(0.2f);
    EXPECT_EQ(one->_unitAnim->currBakeAnimType, shown) << engine::enumName(clip);
  }
}

TEST_F(CharactersTest, AModelThatComesAfterItsOwnerHasGonePerformsForTheNext) {
  Begin();
  Know("RoleBaseEnemy", 3050,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_walker', attributeId = 200 }");
  Ref<ChaState> one = Enemy({0, 0, 9}, 3050);
  ASSERT_FALSE(one->IsSetViewed);
  // The model is still on its way when its owner goes back to the pool.
  All()->PoolClose(one);
  frames(5);
  // The late model must not switch the object on again, or somebody without a life would stand in
  // the level.
  EXPECT_FALSE(one->transform->object()->active());
  ASSERT_EQ(Enemy({0, 0, 9}, 3050), one);
  // The next life has to find the model set up in full, although it arrived when nobody owned it.
  EXPECT_TRUE(one->transform->object()->inChildren<UnitAnim>()->actionMgr);
}

TEST_F(CharactersTest, WhoPerformsGoesOnForAsLongAsItRestsOrFires) {
  Begin();
  Know("RoleBaseEnemy", 3050,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_walker', attributeId = 200 }");
  Ref<ChaState> one = Enemy({0, 0, 9}, 3050);
  frames(5);
  one->SetAIEnable(false);
  auto figure = one->transform->object()->inChildren<engine::MeshRenderer>()->transform();
  for (bool fires : {false, true}) {
    one->_unitAnim->SetFire(fires);
    // Five seconds give a clip that plays only once the time to run out and stand still.
    Play(5);
    float before = figure->localPosition().y, way = 0;
    for (int i = 0; i < 60; ++i) {
      frame();
      // Keeps the widest distance from the first height within three seconds. A single look could
      // fall on a moment when the figure happens to pass that height again.
      way = std::max(way, std::abs(figure->localPosition().y - before));
    }
    EXPECT_GT(way, 0.02f) << fires;
  }
}

TEST_F(CharactersTest, NobodyWaitsForAModelThatIsMissing) {
  Begin();
  Know("RoleBaseEnemy", 3051,
       "{ chaType = 5, modelPath = 'level0/nobody', attributeId = 200, bornDuration = 1 }");
  engine.expectError("模型加载失败");
  // The second life takes the object out of the pool after the loading has failed once, and it has
  // to be answered in the same way.
  for (int life : {1, 2}) {
    int answers = 0;
    Delegate<void(Ref<ChaState>)> answer = [&](const Ref<ChaState>&) { ++answers; };
    Ref<ChaState> one = All()->CreateCharacter(3051, 1, {}, 0, 1, 0, 0, true, answer);
    frames(5);
    EXPECT_EQ(answers, 1) << life;
    // Only a quarter of a second of the birth's one second has passed. A character without a model
    // thus doesn't stay out of reach for a birth that nobody can see.
    EXPECT_FALSE(one->IsCannotBeSelected()) << life;
    All()->PoolClose(one);
  }
}

TEST_F(CharactersTest, OnlyBossesHaveTheLayerOfBosses) {
  Begin();
  Know("RoleBaseEnemy", 3060,
       "{ chaType = 7, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200 }");
  // Kinds come by turns, so a layer that is only set for bosses and never taken back would show up
  // in a later round.
  for (int kind : {3000, 3060, 3000, 3060}) {
    Ref<ChaState> one = Enemy({0, 0, 9}, kind);
    frames(5);
    bool isBoss = one->_bindPoints->object()->layer() == engine::Layers::number("ShootBoss");
    EXPECT_EQ(isBoss, kind == 3060);
    All()->PoolClose(one);
    frame();
  }
}

TEST_F(CharactersTest, OneThatIsBuriedAndBornInTheSameFrameIsThereOnce) {
  Begin();
  Ref<ChaState> enemy = Enemy({0, 0, 9});
  frames(5);
  All()->PoolClose(enemy);
  // Someone who has been closed takes no buffs, even in the frame in which the object still stands
  // in the lists.
  EXPECT_FALSE(enemy->AddBuff(Buff(enemy, 101)));
  ASSERT_EQ(Enemy({0, 0, 5}), enemy);
  frames(2);
  // The old entry is still waiting to be removed when the object is born again. It must neither
  // stay beside the new one nor take the new one with it.
  EXPECT_EQ(std::ranges::count(All()->enemysChars, enemy), 1);
}

TEST_F(CharactersTest, CompanionsFallWithTheirMasterButNoStrangersInTheirPlace) {
  Begin();
  Enemy({9, 0, 9});
  Know("RoleBaseEnemy", 3010,
       "{ chaType = 6, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, subordinateId "
       "= 3000 }");
  for (bool survives : {false, true}) {
    Ref<ChaState> master = Enemy({0, 0, 9}, 3010);
    frames(5);
    ASSERT_EQ(master->subordinateList.size(), 1);
    Ref<ChaState> companion = master->subordinateList[0];
    if (survives) {
      // With false as the first argument there is no corpse to wait for: three frames later the
      // object is free and comes back as somebody else.
      companion->Kill(false, false);
      frames(3);
      ASSERT_EQ(Enemy({5, 0, 9}), companion);
    }
    master->Kill(true, false);
    // In the first round the companion falls with its master. In the second the same object is a
    // stranger by then, and the master's list must not reach it any more.
    EXPECT_NE(companion->IsDead, survives);
  }
}

TEST_F(CharactersTest, WhoIsTakenAwayLeavesNeitherACompanionNorABar) {
  Begin();
  Know("RoleBaseEnemy", 3010,
       "{ chaType = 6, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, subordinateId "
       "= 3000 }");
  Enemy({9, 0, 9});
  Ref<ChaState> master = Enemy({0, 0, 9}, 3010);
  frames(5);
  ASSERT_EQ(master->subordinateList.size(), 1);
  Ref<ChaState> companion = master->subordinateList[0];
  // The buff raises the limit of life by 2000 ten-thousandths. Losing it on closing changes the
  // life once more, which could call the bar back for someone who has gone.
  master->AddBuff(Buff(master, 101, 1, {4, 2000}));
  Hurt(master, 50);
  frame();
  EXPECT_FALSE(Shown(Show::ShootHPChange).empty());
  int id = master->chaId;
  master->AddBuff(Buff(master, 201, 1, {23, 1}));  // the buff hides its bearer
  // Looking empties the messages, so the size of 1 here and the one after PoolClose are two
  // separate messages: one for hiding, one for leaving.
  EXPECT_EQ(Shown(Show::ShootHPRecover, id).size(), 1);
  All()->PoolClose(master);
  EXPECT_EQ(Shown(Show::ShootHPRecover, id).size(), 1);
  frame();
  EXPECT_TRUE(Shown(Show::ShootHPChange).empty()) << "its life has changed with the buff";
  EXPECT_FALSE(companion->IsInUse);
}

TEST_F(CharactersTest, PoisonIsAsStrongWhenItsGiverHasGone) {
  Begin();
  // The first argument is a share of the giver's attack in ten-thousandths: 10000 of an attack of
  // 10 make 10 points for each half second.
  Know("Buff", 77701, "{ buffType = 6, tickTime = 0.5, args = { 10000, 0 } }");
  Ref<ChaState> giver = Enemy({0, 0, 9});
  giver->_baseProp->attackLower = 10;
  giver->AttrRecheck();
  auto poison = ShootBuffManager::Instance()->CreateBuffObj(Player(), 77701);
  poison->releaser = giver;
  Player()->AddBuff(poison);
  int full = Player()->resource->hp;
  Play(0.6f);
  EXPECT_EQ(Player()->resource->hp, full - 10);
  // The giver goes between two ticks. The second tick, at about one second, must take 10 points
  // again, so the strength can't be read from an object that has been reset.
  All()->PoolClose(giver);
  Play(0.5f);
  EXPECT_EQ(Player()->resource->hp, full - 20);
}

TEST_F(CharactersTest, ABlastIsAsStrongWhenItsCasterHasGone) {
  Begin();
  Ref<ChaState> user = Enemy({0, 0, 3});
  frames(5);
  user->_baseProp->attackLower = 77;
  user->AttrRecheck();
  // Replaces the formula for damage with one that notes the attack it is given and returns 1, so
  // the test sees the caster's strength and not its result.
  Run("function DamageValue(info) strength = info.attackProp.attackLower return 1 end");
  auto skills = ShootSkillManager::Instance();
  constexpr int vortex = 100901;  // the vortex bursts after three seconds and a half
  skills->AddActiveSkill(user, vortex);
  // The skill has just been added at the end of the list, and PlayActiveSkill wants its place
  // there and not its id.
  int slot = static_cast<int>(skills->activeSkillList->size()) - 1;
  skills->PlayActiveSkill(slot, none, {0, 0, 0.1f}, engine::Quat::identity);  // aims at the player
  Play(2);
  // Closes the caster at two seconds, well before the burst at three and a half, and the strength
  // noted afterwards must still be 77.
  All()->PoolClose(user);
  Play(2);
  EXPECT_EQ(Global<int>("strength"), 77);
}

TEST_F(CharactersTest, ARingOfCompanionsIsOpenedOnce) {
  Begin();
  // 3011 leads to 3012, that one to 3013, and 3013 back to 3012; 3014 names itself. Without a
  // stop, each birth would call for the next one without end.
  for (auto [id, companion] : {std::pair{3011, 3012}, {3012, 3013}, {3013, 3012}, {3014, 3014}}) {
    Know("RoleBaseEnemy", id,
         "{ chaType = 5, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, "
         "subordinateId = " +
             std::to_string(companion) + " }");
  }
  for (int i = 0; i < 2; ++i) {
    Enemy({0, 0, 9}, 3011);
    Enemy({0, 0, 9}, 3014);
  }
  std::vector<int> kinds;
  for (const auto& one : All()->enemysChars) kinds.push_back(one->characterInfo.id);
  // Each kind appears once for each call: the chain stops at the first one that has already come,
  // and 3014 arrives alone.
  EXPECT_EQ(kinds, (std::vector{3011, 3012, 3013, 3014, 3011, 3012, 3013, 3014}));
  for (const char* id : {"3013", "3014"}) {
    std::string line = "The companion of character " + std::string(id) + " leads back to it";
    engine.expectError(line);
    // The ring is met in both rounds, but the complaint about it is written only once.
    EXPECT_EQ(std::ranges::count(engine.log(), line, &engine::Log::Line::text), 1);
  }
}

// Rules may do anything when somebody falls.
TEST_F(CharactersTest, AStrikeOnEverybodyMeetsThoseWhoWereThere) {
  Begin();
  for (float x : {1, 2, 3}) Enemy({x, 0, 9});
  // Each fall now changes the very lists that the strike goes through: the fallen one moves to the
  // other camp and nine new enemies arrive on its spot.
  Run(R"(
    local game = Client.Vorn.ShootingGame
    met = {}
    Client.Replace(game.ChaState, "Kill", function(one)
      local all = game.CharacterManager.Instance
      met[#met + 1] = tostring(one.transform:position().x)
      all:ChangeChaCamp(one, game.ECamp.Our)
      for _ = 1, 9 do all:CreateCharacter(3000, 1, one.transform:position(), 0, 1, 0, 0, true, nil) end
    end)
  )");
  ShootBuffManager::Instance()->CreateBuffObj(Player(), 400401)->DoStart();
  // Exactly the three who stood there are met, in their order, and none of the newcomers.
  EXPECT_EQ(Global<std::vector<std::string>>("met"),
            (std::vector<std::string>{"1.0", "2.0", "3.0"}));
  // Three falls bring nine enemies each, which makes 27, as the three themselves have moved to the
  // other side.
  EXPECT_EQ(All()->enemysChars.size(), 27);
  Run("Client.Replace(Client.Vorn.ShootingGame.ChaState, 'Kill', nil)");
}

// Life already stands at 0 when the hit comes, so it doesn't drop from above 0 to 0. The hit must
// count as deadly all the same.
TEST_F(CharactersTest, AHeroWhoComesWithNothingLeftFalls) {
  Begin();
  Player()->ForceChangeHP(0);
  Hurt(Player(), 1);
  EXPECT_TRUE(Player()->IsDead);
}

TEST_F(CharactersTest, TheRulesMayReviveTheHero) {
  Begin();
  // The level asks this function when the player has lost his life. With true as its answer he
  // isn't dead but waits to be revived.
  Run("ShootMazeCheckPlayerResurrection = function() return true end");
  Hurt(Player(), 5000);
  EXPECT_FALSE(Player()->IsDead);
  Level()->MainPlayerResurrection();
  EXPECT_EQ(Player()->resource->hp, Player()->property()->HPLimit());
  // The revived hero can't be hurt for at least two seconds, so whoever felled him doesn't do it
  // again at once.
  EXPECT_GE(Player()->immuneTime(), 2);
  frames(3);
  EXPECT_TRUE(Shown(Show::GameFail).empty());

  // The player comes back once, though he drinks life between two deadly hits.
  Shown(Show::PlayerResurrection);
  // Ends the immunity that the revival has just brought.
  Player()->immuneTime(0);
  Hurt(Player(), 5000);
  Player()->ModResource(New<ChaResource>(50, 0, 0), false);
  Hurt(Player(), 5000);
  // He has drunk 50 points after the first deadly hit, and the second takes nothing away, because
  // his revival is already being asked for.
  EXPECT_EQ(Player()->resource->hp, 50);
  EXPECT_EQ(Shown(Show::PlayerResurrection).size(), 1);
  Level()->MainPlayerResurrection();
  frame();

  // The player gives up, while the level waits for his answer.
  Hurt(Player(), 5000);
  // The answer comes while the level stands still, so the defeat has to be kept until it runs on.
  Level()->PauseLevel();
  frame();
  Run("ShootMazeCheckPlayerResurrection = function() return false end");
  Level()->KillMainPlayer(false);
  Level()->ResumeLevel();
  frames(3);
  // The defeat is told once, although both the hit and KillMainPlayer lead to it.
  EXPECT_EQ(Shown(Show::GameFail), std::vector<std::string>{"1 2.0"});
}

TEST_F(CharactersTest, NobodyIsRevivedInALevelThatIsDecided) {
  Run("ShootMazeCheckPlayerResurrection = function() return true end");
  for (bool isWon : {true, false}) {
    SCOPED_TRACE(isWon ? "won" : "the time is over");
    Begin("", "", "maxTime = 1");
    // The level either is won at once or runs out of its single second.
    isWon ? Level()->Win() : Play(1);
    // The blow comes from nobody and would be deadly, but after the decision it must take no life
    // and ask for no revival.
    DamageManager::Instance()->DoDamage(none, PropertyInfo::Empty(), Player(), 5000, 0,
                                        EDamageType::Attack, false);
    frames(3);
    EXPECT_EQ(Shown(Show::GameFail).empty(), isWon);
    EXPECT_EQ(Player()->resource->hp, 1000);
    EXPECT_TRUE(Shown(Show::PlayerResurrection).empty());
    // The next round begins a level of its own, so this one has to be closed first.
    Level()->EndLevel();
    frame();
  }
}

// The blow of 5000 is far beyond the hero's 1000 points, yet in the level with id 1 his life stops
// at a tenth of its limit, which is 100.
TEST_F(CharactersTest, InTheFirstLevelATenthOfTheHerosLifeRemains) {
  Begin("", "", "id = 1");
  Hurt(Player(), 5000);
  EXPECT_EQ(Player()->resource->hp, 100);
}

TEST_F(CharactersTest, ShieldsTakeDamageInTheirOrder) {
  Begin();
  // The ids 3000 and 4000 belong to different families, so both shields stay and add up to 70.
  for (int points : {30, 40}) {
    Player()->AddBuff(Buff(Player(), points * 100, 2, {0, points * 1.0}));
  }
  frame();
  EXPECT_EQ(Player()->Shield(), 70);
  Hurt(Player(), 50);
  EXPECT_EQ(Player()->resource->hp, 1000);
  frame();
  EXPECT_EQ(Player()->Shield(), 20);
  // The first blow of 50 leaves 20 of the 70 points. The second uses those up and passes on the
  // remaining 30, so life goes from 1000 to 970.
  Hurt(Player(), 50);
  EXPECT_EQ(Player()->resource->hp, 970);
}

// Ids that differ only in their last two digits form a family, and those digits are the rank. 505
// keeps out a second 505 and the lower 501, gives way to 507, and 607 stands beside that one as a
// member of another family.
TEST_F(CharactersTest, OfAFamilyOfBuffsTheHighestStays) {
  Begin();
  auto add = [&](int id) { return Player()->AddBuff(Buff(Player(), id)); };
  EXPECT_TRUE(add(505));
  EXPECT_FALSE(add(505));  // the first of the two buffs hasn't begun yet
  frame();
  EXPECT_FALSE(add(501));
  EXPECT_TRUE(Player()->buffs.contains(505));
  EXPECT_TRUE(add(507));
  EXPECT_FALSE(Player()->buffs.contains(505));
  EXPECT_TRUE(add(607));
  EXPECT_EQ(Player()->buffs.size(), 2);
}

TEST_F(CharactersTest, ABuffLastsFromItsLatestGiving) {
  Begin();
  auto add = [&] { return Player()->AddBuff(Buff(Player(), 501, 0, {}, 1)); };
  add();
  Play(0.8f);
  add();
  Play(0.8f);
  EXPECT_TRUE(Player()->HasBuff(501));
  Play(0.3f);
  EXPECT_FALSE(Player()->HasBuff(501));
}

// A buff that kills its bearer in its first frame.
class Poison : public BaseBuffObj {
 public:
  // The caster is the bearer here, as the test gives the buff to the same character that it was
  // made for.
  void DoStart() override { caster->Kill(true, true); }
  BOOST_DESCRIBE_CLASS(Poison, (BaseBuffObj), (), (), ())
};

TEST_F(CharactersTest, WhoDiesByABuffDoesNothingMore) {
  Begin();
  // The button is held down, so the player would open fire in this very frame if his update went
  // on after his death.
  InputManager::Instance()->IsAttackBtnHold = true;
  Ref<ChaState> player = Player();
  // The first buff kills while the second still waits for its start. Death clears the list that is
  // being worked through, and nothing may touch it afterwards.
  for (int id : {101, 201}) player->AddBuff(Buff<Poison>(player, id));
  frame();
  EXPECT_TRUE(player->IsDead);
  EXPECT_TRUE(player->buffs.empty());
  EXPECT_FALSE(player->IsAttacking());
}

TEST_F(CharactersTest, ACharacterKeepsItsShareOfLifeWhenItsLimitChanges) {
  Begin();
  struct Case {
    int hurt;      // life that the character has lost, of 1000
    double limit;  // ten-thousandths by which its limit of life grows
    int left;      // life that the character has then
  };
  // Life keeps its share of the limit: with 200 lost, 800 of 1000 become 1200 of 1500 when the
  // limit grows by half, and 400 of 500 when it shrinks by half.
  for (auto [hurt, limit, left] :
       {Case{0, 5000, 1500}, {200, 5000, 1200}, {0, -5000, 500}, {200, -5000, 400}}) {
    Hurt(Player(), hurt);
    Player()->AddBuff(Buff(Player(), 501, 1, {4, limit}));
    EXPECT_EQ(Player()->resource->hp, left);
    Shown(Show::ShootHPChange);
    Player()->RemoveBuff(501, true);
    // Taking the buff away must lead back to the exact number, without losing a point to rounding.
    EXPECT_EQ(Player()->resource->hp, 1000 - hurt);
    EXPECT_FALSE(Shown(Show::ShootHPChange).empty());
    // Fills the life up again, so that each case starts from 1000.
    Player()->ForceChangeHP(1000);
  }
}

TEST_F(CharactersTest, WhoIsEquippedIsFullOfLifeAndThePlayerSeesIt) {
  Begin();
  auto strengthen = [] { Player()->AddBuff(Buff(Player(), 501, 1, {4, 5000})); };
  strengthen();
  Hurt(Player(), 300);
  Player()->RemoveBuff(501, true);
  // At this point the hero has 800 of 1000 points, because 1200 of 1500 were left when the buff
  // went. New equipment fills him up, and so the next buff gives 1500; without that it would give
  // 1200.
  Player()->SetAdditionalProp({});
  strengthen();
  EXPECT_EQ(Player()->resource->hp, 1500);

  Hurt(Player(), 300);
  Shown(Show::ShootHPChange);
  Player()->SetAdditionalProp({});
  // The message has to carry both the new life and its limit, 1500 each, as the bar shows what it
  // is told.
  EXPECT_THAT(Shown(Show::ShootHPChange), testing::Contains(testing::HasSubstr(" 1500 1500 ")));
}

TEST_F(CharactersTest, ThoseWhoChangeSidesFightTheirOldFriends) {
  Begin();
  Know("RoleBaseEnemy", 3011,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, aiType = 3, "
       "searchRadius = 20, "
       "bodyRadius = 0.5, armsId = 1003 }");
  Ref<ChaState> traitor = Enemy({0, 0, 9}, 3011), friendly = Enemy({3, 0, 9}, 3011);
  frames(10);
  EXPECT_EQ(traitor->GetAttackTarget(), Player());
  // The group belongs to the old side, so the change of camp has to clear it, or the traitor would
  // go on looking for targets there.
  traitor->LockAttackGroupId = 7;
  All()->ChangeChaCamp(traitor, ECamp::Our);
  EXPECT_EQ(traitor->LockAttackGroupId, 0);
  frames(2);
  EXPECT_EQ(traitor->GetAttackTarget(), friendly);
  // On the player's side the traitor also follows him, and this must end when he goes back to the
  // enemies.
  EXPECT_EQ(traitor->GetFollowTarget(), Player());
  All()->ChangeChaCamp(traitor, ECamp::Neutral);
  frames(2);
  // A neutral character is nobody's enemy, so the target that he had on the player's side must be
  // dropped.
  EXPECT_FALSE(traitor->GetAttackTarget());
  All()->ChangeChaCamp(traitor, ECamp::Enemy);
  EXPECT_FALSE(traitor->GetFollowTarget());
}

// The level's factor of 3 holds only for its enemies: the same character has 100 points on the
// player's side and 300 on the other. The change of camp therefore has to work out life and limit
// anew.
TEST_F(CharactersTest, OnlyEnemiesAreAsStrongAsTheLevelWants) {
  Begin("", "", "difficultyParam = 3");
  Ref<ChaState> one = Enemy({0, 0, 9});
  for (auto [side, life] : {std::pair{ECamp::Our, 100}, {ECamp::Enemy, 300}}) {
    All()->ChangeChaCamp(one, side);
    EXPECT_EQ(one->resource->hp, life);
  }
}

TEST_F(CharactersTest, WhoIsSwitchedOffAttacksNoMore) {
  Begin();
  Know("RoleBaseEnemy", 3011,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, aiType = 3, "
       "searchRadius = 20, bodyRadius = 0.5, armsId = 1003 }");
  for (int way = 0; way < 3; ++way) {
    SCOPED_TRACE(way);
    Ref<ChaState> enemy = Enemy({0, 0, 1}, 3011);
    // Waits up to two seconds for the first attack, so that each way interrupts a fight that is
    // really going on.
    for (int i = 0; i < 40 && !enemy->IsAttacking(); ++i) frame();
    ASSERT_TRUE(enemy->IsAttacking());
    if (way == 0) enemy->SetAIEnable(false);
    if (way == 1) enemy->AIType(0);
    if (way == 2) All()->RemoveCharacter(enemy);
    // A second passes before life is noted, so hits that were already under way don't count.
    Play(1);
    int life = Player()->resource->hp;
    Play(3);
    EXPECT_EQ(Player()->resource->hp, life);
  }

  // The hero doesn't act in the pause either, though he fights by himself.
  Level()->ChangeAutoBattle();
  Play(0.5f);
  ASSERT_TRUE(Player()->IsAttacking());
  Player()->SetAIEnable(false);
  Play(1);
  EXPECT_FALSE(Player()->IsAttacking());
}

TEST_F(CharactersTest, CompanionsChangeSidesWithTheirMaster) {
  Begin();
  Enemy({9, 0, 9});
  Know("RoleBaseEnemy", 3010,
       "{ chaType = 6, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, subordinateId "
       "= 3000 }");
  Ref<ChaState> master = Enemy({0, 0, 9}, 3010);
  All()->ChangeChaCamp(master, ECamp::Our);
  Ref<ChaState> companion = master->subordinateList.at(0);
  EXPECT_EQ(companion->characterInfo.camp, ECamp::Our);
  // The companion must stand in the list of its new side, and only once, even though it came there
  // through its master.
  EXPECT_EQ(std::ranges::count(All()->ourChars, companion), 1);
}

TEST_F(CharactersTest, ATargetIsKeptUntilAnotherOneIsNearer) {
  Begin();
  Ref<ChaState> far = Enemy({0, 0, 8});
  frames(3);
  EXPECT_EQ(Player()->GetAttackTarget(), far);
  // This enemy is just as far away as the first, 8 units, and an equal distance is no reason to
  // change.
  Ref<ChaState> asFar = Enemy({8, 0, 0});
  Play(1.5f);
  EXPECT_EQ(Player()->GetAttackTarget(), far);
  Ref<ChaState> near = Enemy({0, 0, -5});
  // One and a half seconds are longer than the second for which a target is held, so the player is
  // free to choose anew.
  Play(1.5f);
  EXPECT_EQ(Player()->GetAttackTarget(), near);
  near->Kill(false, false);
  far->Kill(false, false);
  frames(2);
  // When the target dies the player doesn't wait for that second; two frames are enough to find
  // the one who is left.
  EXPECT_EQ(Player()->GetAttackTarget(), asFar);
  asFar->transform->setPosition({30, 0, 0});
  Play(1.1f);  // after a change, the target stays the same for a second
  EXPECT_FALSE(Player()->GetAttackTarget());
}

TEST_F(CharactersTest, AnAreaFindsTheNearestFirst) {
  Begin();
  std::vector<int> found;
  for (float x : {5, 3, 4, 1}) Enemy({x, 0, 0});
  for (const auto& one : All()->SearchTargetByPos(Shape(9.0f), {}, 0, ECamp::Enemy, 0, true)) {
    found.push_back(static_cast<int>(one->transform->position().x));
  }
  // Only the first place is certain: 5 stands before 4. It is the order that arises if whoever is
  // nearer than the first goes to the front and anyone else to the back: 5, then 3 5, then 3 5 4,
  // then 1 3 5 4.
  EXPECT_EQ(found, (std::vector<int>{1, 3, 5, 4}));
}

// Asks several tables for ids that they don't have. Each costs one expected line in the log and
// gives an empty record, a refusal or nothing, and the battle runs on with a character whose id is
// 0.
TEST_F(CharactersTest, UnknownIdsCostALine) {
  Begin();
  for (const char* line : {"GetRoleBaseEnemyNatvInfo knows no 3999",
                           "GetWeaponNatvInfo knows no 1999", "GetSkillNatvInfo knows no 1999",
                           "GetTaskNatvInfo knows no 1999", "GetDropNatvInfo knows no 1999"})
    engine.expectError(line);
  Ref<ChaState> nobody = Enemy({0, 0, 9}, 3999);
  All()->AddWeapon(Player(), 1999);
  EXPECT_FALSE(ShootSkillManager::Instance()->PlaySkill(Player(), 1999));
  EXPECT_EQ(ShootTaskManager::Instance()->GetTaskConfigById(1999)->id, 0);
  EXPECT_TRUE(DynamicUnitManager::Instance()->GetDropConfig(1999).empty());
  Play(1);
  EXPECT_EQ(nobody->characterInfo.id, 0);
  EXPECT_TRUE(Level()->SwitchWeapon());
  EXPECT_FALSE(Player()->IsDead);
}

TEST_F(CharactersTest, ThePlayersHeroStopsAtTheEdgeOfTheGround) {
  Begin();
  Player()->transform->setPosition({0, 0, 39});
  for (int i = 0; i < 40; ++i) {
    // The wish leads 5 units ahead in each frame, far beyond the edge at 40, so walking has to be
    // cut off there.
    Player()->OrderMoveBy({0, 0, 5});
    frame();
  }
  EXPECT_NEAR(Player()->transform->position().z, 40, 0.3f);
  // A push takes another way than walking and must respect the same edge, although it would lead
  // to 49.
  Player()->AddForceMove(New<MovePreorder>(engine::Vec3{0, 0, 9}, 0.3f));
  Play(0.5f);
  EXPECT_NEAR(Player()->transform->position().z, 40, 0.3f);
}

TEST_F(CharactersTest, APushEndsWhereItShould) {
  Begin();
  Ref<ChaState> one = Enemy({0, 0, 9});
  frames(5);
  // 0.12 seconds aren't a whole number of frames: the third frame ends at 0.15. The last step has
  // to be shortened, or the push would end beyond 6.
  one->AddForceMove(New<MovePreorder>(engine::Vec3{6, 0, 0}, 0.12f));
  frames(5);
  EXPECT_NEAR(one->transform->position().x, 6, 0.01f);
  one->SetAIEnable(false);  // who stands firm isn't pushed, nor does he make up for it later
  one->AddForceMove(New<MovePreorder>(engine::Vec3{6, 0, 0}, 0.12f));
  frames(2);
  one->SetAIEnable(true);
  frames(5);
  EXPECT_NEAR(one->transform->position().x, 6, 0.01f);
}

TEST_F(CharactersTest, AScriptedWalkToAWallBehindAGateEndsAtTheGate) {
  Begin(
      R"("obstacle": [{ "id": 3001, "position": { "z": 10 }, "mapShape": { "shapeType": "Box", "size": { "x": 80, "z": 1 } } },
                        { "id": 3002, "position": { "z": 6 }, "mapShape": { "shapeType": "Box", "size": { "x": 7, "z": 2 } } }])");
  // The starts lie on both sides, so the way along the wall is tried from the left and from the
  // right.
  for (float x : {-7.2f, -9.2f, 5.0f, 9.6f}) {
    SCOPED_TRACE(x);
    bool isOver = false;
    Player()->transform->setPosition({x, 0, 13.8f});
    Player()->OrderEventMoveTo({3, 0, 6}, [&] { isOver = true; });
    Play(6);
    EXPECT_TRUE(isOver);
    // The first box fills the width of the ground and reaches from 9.5 to 10.5. The walk comes
    // from beyond it, so it ends at 10.5 and still tells that it is over.
    EXPECT_NEAR(PlaceOf(Player()).z, 10.5f, 0.1f);
  }
}

TEST_F(CharactersTest, AScriptedWalkKeepsItsPaceRoundCorners) {
  Begin(
      R"("obstacle": [{ "id": 3001, "position": { "z": 4 }, "mapShape": { "shapeType": "Box", "size": { "x": 7, "z": 1 } } }])");
  const Vec3 goal{3, 0, 12};
  for (float z : {0.0f, 0.1f, 0.2f, 0.3f}) {  // he comes to the corner at any moment of a step
    Player()->transform->setPosition({0, 0, z});
    Player()->OrderEventMoveTo(goal, {});
    frames(2);
    // The way that the hero covers in one frame at full speed, which serves as the measure below.
    const float step = Player()->property()->GetMoveSpeed(0) * 0.05f;
    float least = step;
    // The last two steps are left out, since the one that reaches the goal may be shorter.
    for (int i = 0; i < 100 && distance(PlaceOf(Player()), goal) > 2 * step; ++i) {
      Vec3 before = PlaceOf(Player());
      frame();
      least = std::min(least, distance(PlaceOf(Player()), before));
    }
    // If the rest of a step were lost at each corner, one frame would cover clearly less than the
    // others.
    EXPECT_GT(least, 0.9f * step) << z;
    Play(0.5f);
    EXPECT_LT(distance(PlaceOf(Player()), goal), 0.2f);
  }
}

TEST_F(CharactersTest, AScriptedWalkGoesOnPastWhoeverStandsInTheWay) {
  Begin();
  Level()->EnablePhysics = true;
  Know("RoleBaseEnemy", 3071,
       "{ chaType = 5, aiType = 1, bodyRadius = 0.5, modelPath = 'models/prefabs/shoot_beetle', "
       "attributeId = 200 }");
  Ref<ChaState> one = Enemy({0, 0, 9}, 3071);
  // The other stands almost exactly in the line, off by 0.005, so there is hardly a side to which
  // the walker would be pushed. He is switched off and doesn't step aside by himself.
  Enemy({0.005f, 0, 6}, 3071)->SetAIEnable(false);
  one->OrderEventMoveTo({0, 0, 2}, {});
  Play(6);
  EXPECT_NEAR(PlaceOf(one).z, 2, 0.5f);
}

TEST_F(CharactersTest, AScriptedWalkEndsWhereItShouldAndSaysSo) {
  Begin();
  // All three orders share this count, so it has to grow by exactly one each time: on arrival, for
  // an order without a way, and for somebody who is switched off.
  int arrivals = 0;
  Delegate<void()> arrived = [&] { ++arrivals; };
  Player()->OrderEventMoveTo({3, 0, 4}, arrived);
  Play(3);
  EXPECT_EQ(arrivals, 1);
  EXPECT_LT(distance(Player()->transform->position(), Vec3{3, 0, 4}), 0.2f);
  Player()->OrderEventMoveTo({}, arrived);  // an order without a way
  frame();
  EXPECT_EQ(arrivals, 2);
  Ref<ChaState> still = Enemy({0, 0, 9});
  still->SetAIEnable(false);
  still->OrderEventMoveTo({}, arrived);
  frame();
  EXPECT_EQ(arrivals, 3);
}

TEST_F(CharactersTest, AScriptedWalkToWhereNobodyCanStandEndsBeforeThatPlace) {
  Begin();
  int ends = 0;
  for (float x : {1, 2, 3}) {
    Player()->transform->setPosition({0, 0, 37});
    Player()->OrderEventMoveTo({x, 0, 40.4f}, [&] { ++ends; });  // the ground reaches to 40
    Play(4);
    // The goal lies 0.4 beyond the edge. The walk ends at the nearest ground, straight before it,
    // and must tell so rather than go on trying.
    EXPECT_LT(distance(Player()->transform->position(), Vec3{x, 0, 40}), 0.1f);
  }
  EXPECT_EQ(ends, 3);
}

TEST_F(CharactersTest, WhoseModelIsMissingComesWhereAScriptLeadsHimToo) {
  Begin();
  Know("RoleBaseEnemy", 3061,
       "{ chaType = 5, modelPath = 'models/prefabs/missing', attributeId = 200 }");
  engine.expectError("models/prefabs/missing");
  Ref<ChaState> one = Enemy({0, 0, 9}, 3061);
  int arrivals = 0;
  // The order comes before it is known that the model is missing, so it has to outlast the failed
  // loading.
  one->OrderEventMoveTo({3, 0, 4}, [&] { ++arrivals; });
  frames(5);
  // After five frames he is still on his way: the failure neither ends the walk early nor sets him
  // down at the goal.
  EXPECT_EQ(arrivals, 0);
  Play(4);
  EXPECT_EQ(arrivals, 1);
  EXPECT_LT(distance(one->transform->position(), Vec3{3, 0, 4}), 0.1f);
}

TEST_F(CharactersTest, ASkillLeadsTheHeroToItsGoalAndNotPastIt) {
  Begin();
  // At 30 a frame covers 1.5 units, so plain steps would go from 3 to 4.5, past the goal at 3.3.
  // The last step has to be cut to what is left.
  for (float speed : {4.0f, 8.0f, 20.0f, 30.0f}) {
    SCOPED_TRACE(speed);
    Player()->transform->setPosition({});
    Vec3 goal{0, 0, 3.3f};
    Player()->OrderSkillMoveTo(goal, speed);
    float farthest = 0;
    for (int i = 0; i < 60; ++i) {
      frame();
      // Keeps the farthest point, since a hero who runs past the goal and comes back would look
      // right at the end.
      farthest = std::max(farthest, Player()->transform->position().z);
    }
    EXPECT_NEAR(farthest, goal.z, 0.1f);
    // The hero has walked on without turning back.
    EXPECT_GT(Player()->transform->forward().z, 0.9f);
  }
}

TEST_F(CharactersTest, ASkillLeadsAnybodyAroundWalls) {
  Begin(
      R"("obstacle": [{ "id": 3001, "position": { "z": 5 }, "mapShape": { "shapeType": "Box", "size": { "x": 6, "z": 1 } } }])");
  frames(3);
  for (const auto& one : {Player(), Enemy({0, 0, 0})}) {
    const Vec3 goal{0, 0, 9};
    one->OrderSkillMoveTo(goal, 5);
    for (int i = 0; i < 80; ++i) {
      Vec3 before = PlaceOf(one);
      frame();
      // Checks the way of each single frame against the walls, so a short cut through the box is
      // noticed even if the goal is reached.
      ASSERT_FALSE(Level()->mapInfo->CheckPosByRay(before, PlaceOf(one)));
    }
    EXPECT_LT(distance(PlaceOf(one), goal), 0.2f);
  }
}

TEST_F(CharactersTest, WhoLooksAtAHighPlaceStandsUpright) {
  Begin();
  Know("RoleBaseEnemy", 3060,
       "{ chaType = 3, modelPath = 'models/prefabs/shoot_turret', attributeId = 200, rotateAxis = "
       "2 }");
  for (int kind : {3000, 3060}) {
    SCOPED_TRACE(kind);
    Ref<ChaState> one = Enemy({0, 0, 9}, kind);
    frames(5);
    // The place lies 3 units up. The height must be left out of the direction, or the character
    // would lean back; a look along x with no part upwards is expected.
    one->RotateToDir({5, 3, 9}, 0.2f, {});
    Play(0.5f);
    EXPECT_LT(distance(one->Forward(), Vec3{1, 0, 0}), 0.01f);

    int told = 0;  // how often the end of a turn was told
    one->RotateToDir({5, 0, 9}, 1, [&] { ++told; });
    frame();
    // The second turn breaks off the first before its second is over. Both callers must be told,
    // which makes two calls, and the later order decides where he looks.
    one->RotateToDir({-5, 0, 9}, 0.2f, [&] { ++told; });
    Play(1.5f);
    EXPECT_LT(distance(one->Forward(), Vec3{-1, 0, 0}), 0.01f);
    EXPECT_EQ(told, 2);
  }
}

// The root of a model may be a place for effects and have a collider for fingers, and it may name
// the animator that counts.
TEST_F(CharactersTest, AModelMayBeBuiltInAnotherWay) {
  // The root carries the bind point and the collider itself, and an animator that doesn't count
  // stands before the right one among the children.
  Write("level0/resources/level0/golem.asset",
        R"({ "class": "Template", "name": "golem", "components": [
    { "class": "UnitBindManager" }, { "class": "UnitBindPoint", "key": "Body" },
    { "class": "BoxCollider", "size": { "x": 2, "y": 4, "z": 2 } }, { "class": "UnitAnim", "animator": "figure" }],
    "children": [{ "name": "flag", "components": [{ "class": "Animator" }] },
      { "name": "figure", "components": [{ "class": "Animator" }], "children": [
        { "name": "Gun", "components": [{ "class": "UnitBindPoint", "key": "Gun" }] }] }] })");
  Know("RoleBaseEnemy", 3064,
       "{ chaType = 7, modelPath = 'level0/golem', attributeId = 200, armsId = 1001, bodyRadius = "
       "0.5 }");
  Begin();
  Ref<ChaState> golem = Enemy({0, 0, 4}, 3064);
  frames(5);
  // The root still has just the two children of the template, flag and figure.
  ASSERT_EQ(golem->_bindPoints->transform()->childCount(), 2);
  // A search through the children would come upon flag first, so the name given in the asset has
  // to win.
  EXPECT_EQ(golem->_unitAnim->animator->object()->name(), "figure");
  Ref<engine::Transform> gun = golem->GetCurrWeaponObj(false)->weaponTRS;
  ASSERT_TRUE(gun);
  // The kind is a boss, and its layer has to reach down to the parts below the root as well.
  EXPECT_EQ(gun->object()->layer(), engine::Layers::number("ShootBoss"));
  Player()->StartAttack();
  Play(1);
  EXPECT_LT(golem->resource->hp, golem->property()->HPLimit());
}

// A turret's model stands upright, or lies on its back or its side; it turns round the axis that
// points up.
TEST_F(CharactersTest, ATowerLooksWhereItsTurretPoints) {
  // Each entry gives a name, the rotateAxis and how the mount is turned. Turning by -90 round x
  // brings the model's z axis up, which goes with axis 2; the entry on its side brings up x, with
  // axis 1.
  const std::tuple<const char*, int, const char*> turrets[] = {
      {"upright", 0, "{}"},
      {"on its back", 2, R"({ "x": -90 })"},
      {"on its side", 1, R"({ "y": -90, "z": 90 })"},
      {"upright, built in backwards", 0, R"({ "y": 180 })"},
      {"on its back, built in aside", 2, R"({ "x": -90, "y": 90 })"},
  };
  for (size_t i = 0; i < std::size(turrets); ++i) {
    const auto& [how, axis, rotation] = turrets[i];
    std::string name = "turret" + std::to_string(i);
    Write("level0/resources/level0/" + name + ".asset",
          std::string(R"({ "class": "Template", "name": "turret",
      "components": [{ "class": "UnitBindManager" }],
      "children": [{ "name": "mount", "transform": { "rotation": )") +
              rotation + R"( }, "children": [
        { "name": "Separation", "components": [{ "class": "UnitBindPoint", "key": "Separation" }] }] }] })");
    // The ids count up with the index, so the loop below finds the kind that belongs to each
    // entry.
    Know("RoleBaseHero", 2003300 + static_cast<int>(i),
         "{ chaType = 3, modelPath = 'level0/" + name +
             "', attributeId = 200, rotateAxis = " + std::to_string(axis) + " }");
  }
  Begin();
  for (size_t i = 0; i < std::size(turrets); ++i) {
    SCOPED_TRACE(std::get<0>(turrets[i]));
    Ref<ChaState> tower = Enemy({0, 0, 9}, 2003300 + static_cast<int>(i));
    frames(5);
    // The tower looks there from its first moment on.
    EXPECT_LT(distance(tower->Forward(), -Vec3::forward), 0.01f);
    // Eight directions all round show an axis with a wrong sign or an offset, which a single one
    // could hide.
    for (float degree = 0; degree < 360; degree += 45) {
      tower->OrderRotateTo(degree);
      frames(30);
      // What is expected comes from the angle alone, free of how the model is built in.
      Vec3 way = engine::angleAxis(degree, Vec3::up) * Vec3::forward;
      EXPECT_LT(distance(tower->Forward(), way), 0.01f) << degree;
    }
  }
}

TEST_F(CharactersTest, ATowerThatPerformsTurnsAlsoInAPause) {
  Begin();
  Know("RoleBaseHero", 2003399,
       "{ chaType = 3, modelPath = 'models/prefabs/shoot_walker', attributeId = 200 }");
  Ref<ChaState> tower = Enemy({0, 0, 9}, 2003399);
  frames(5);
  Level()->PauseBattle();
  bool turned = false;
  // The turn takes 0.3 seconds and the battle stays paused all the while. It must still reach its
  // end and tell so, as a scene may be waiting for it.
  tower->RotateToDir({9, 0, 9}, 0.3f, [&] { turned = true; });
  Play(0.5f);
  EXPECT_TRUE(turned);
  EXPECT_LT(distance(tower->Forward(), Vec3::right), 0.01f);
}

// The tower's flames burn towards whom it hits, though only its turret turns.
TEST_F(CharactersTest, WhatATowerFiresLooksWhereItAims) {
  Begin();
  // Changes the shared record of the bullet before the tower is armed, so that firing has an
  // effect to show.
  Ref<EffectInfo> look = BulletManager::Instance()->GetBulletInfoById(4)->effectOnAnimStart;
  look->prefabPath = "models/effects/muzzle";
  look->lifeTime = 1;
  Know("RoleBaseHero", 2065,
       "{ chaType = 3, camp = 1, modelPath = 'models/prefabs/shoot_turret', attributeId = 100, "
       "armsId = 1003, "
       "aiType = 2, searchRadius = 9, rotateAxis = 2 }");
  Ref<ChaState> tower = Enemy({9, 0, 9}, 2065);
  Enemy({10, 0, 9});
  Play(3);
  ASSERT_TRUE(tower->IsAttacking());
  Ref<EffectEntity> shown = tower->_bulletLauncherList.front()->effectOnAnimStart;
  ASSERT_TRUE(shown);
  // The enemy stands one unit beside the tower along x, so the flame must point there, whichever
  // way the tower's root looks.
  EXPECT_LT(distance(shown->effectLogicTRS->forward(), Vec3{1, 0, 0}), 0.01f);
}

TEST_F(CharactersTest, AFallenDroneStaysWhereItFell) {
  Begin();
  Know("RoleBaseHero", 2066,
       "{ chaType = 2, camp = 1, modelPath = 'models/prefabs/shoot_beetle', attributeId = 100, "
       "aiType = 5, "
       "corpseTime = 5 }");
  Ref<ChaState> drone = Enemy({1, 0, 1}, 2066);
  frames(5);
  // The corpse time of 5 seconds keeps the body in the level during the rest of the test.
  drone->Kill(true, false);
  Vec3 place = drone->transform->position();
  // The player walks off. A drone that still kept to his side would leave its place now.
  Player()->transform->setPosition({9, 0, 9});
  frames(5);
  EXPECT_EQ(drone->transform->position(), place);
}

TEST_F(CharactersTest, TheModelTellsHowItsOwnerMovesAndTurns) {
  Write("level0/resources/level0/flyer.asset",
        R"({ "class": "Template", "name": "flyer", "components": [
    { "class": "UnitMove", "moveType": "fly", "bodyRadius": 2 }, { "class": "UnitRotate", "rotateSpeed": 1 }] })");
  Know("RoleBaseEnemy", 3062, "{ chaType = 5, modelPath = 'level0/flyer', attributeId = 200 }");
  Begin();
  Ref<ChaState> flyer = Enemy({0, 0, 9}, 3062);
  frames(5);
  EXPECT_EQ(flyer->_unitMove->moveType, MoveType::fly);
  EXPECT_EQ(flyer->_unitMove->bodyRadius, 2);
  flyer->OrderRotateTo(90);
  frames(30);  // 30 frames of 0.05 seconds
  // The flyer is born looking to 180 and has turned halfway to 90 after a second and a half, so
  // the rotateSpeed of its model counts and not a common one.
  EXPECT_NEAR(toEuler(flyer->transform->rotation()).y, 135, 2);
}

// The test looks at the hero after a fifth of a second.
TEST_F(CharactersTest, TheHeroTurnsAndSetsOffAsFastAtAnyFrameRate) {
  Begin();
  frames(5);
  Ref<ChaState> hero = Player();
  for (int rate : {5, 10, 30, 60, 120}) {
    SCOPED_TRACE(rate);
    // Sets heading and pace by hand before each rate, so that no round starts from the result of
    // the one before.
    hero->_unitRotate->FaceTo(0);
    hero->_unitRotate->RotateTo(170);
    hero->_unitMove->lastMoveDistance = 2;
    // A fifth of a second is a single frame at a rate of 5 and 24 frames at 120. Both have to lead
    // to the same angle and the same pace.
    for (int frame = 0; frame < rate / 5; ++frame) {
      // The parts are updated directly with a frame time of their own, as the frames of the test
      // last 0.05 seconds.
      hero->_unitRotate->DoUpdate(1.0f / rate);
      hero->_unitMove->MoveBy({0, 0, 5}, {});
      hero->_unitMove->DoUpdate(1.0f / rate, hero);
    }
    EXPECT_NEAR(hero->transform->eulerAngles().y, 90, 0.1f);
    EXPECT_NEAR(hero->_unitMove->lastMoveDistance, 4.2f, 0.05f);
  }
}

TEST_F(CharactersTest, WhoHasNoWeaponStopsBesideItsTarget) {
  Begin();
  Know("RoleBaseEnemy", 3063,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, aiType = 3, "
       "bodyRadius = 0.5, searchRadius = 30 }");
  Ref<ChaState> monster = Enemy({0, 0, 5}, 3063);
  Play(5);
  // Without a weapon there is no range to keep, so the monster comes close, but not into the
  // player: between 0.7 and 1.1 is right.
  EXPECT_NEAR(distance(monster->transform->position(), Player()->transform->position()), 0.9f,
              0.2f);
}

TEST_F(CharactersTest, AWeaponWithoutAnimationsLeavesThoseOfTheHero) {
  Know("Weapon", 1050, "{ gunType = 2, ballistic = { 2 } }");
  Know("Weapon", 1051, "{ gunType = 2, ballistic = { 2 }, aniControllerPath = 'nowhere' }");
  engine.expectError("Failed to load asset object");
  Begin("", "", "useWeaponsIdList = { 1050 }");
  Ref<engine::Animator> animator = Player()->_animator.lock();
  // The controller of the hero himself, as the level starts with a weapon that names none.
  auto own = animator->controller();
  All()->CollectWeapon(Player(), 1001);
  frames(5);
  auto rifle = animator->controller();
  EXPECT_NE(rifle, own);
  All()->CollectWeapon(Player(), 1051);  // this weapon's animator is missing
  frames(5);
  // The file for this weapon can't be loaded, so the animations last in use stay and the hero
  // isn't left without any.
  EXPECT_EQ(animator->controller(), rifle);
  All()->CollectWeapon(Player(), 1050);
  frames(5);
  // A weapon that names no animations at all is another case: here the hero goes back to his own.
  EXPECT_EQ(animator->controller(), own);
}

TEST_F(CharactersTest, ABirthEndsAlsoWithoutAWillOfItsOwn) {
  Begin();
  Know("RoleBaseEnemy", 3061,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, bornDuration "
       "= 0.5 }");
  Ref<ChaState> one = Enemy({0, 0, 9}, 3061);
  // Without a will the enemy makes no decisions, but the end of its birth must not depend on them.
  one->SetAIEnable(false);
  frames(5);
  // A quarter of a second of the half is over, so nobody can aim at the enemy yet; half a second
  // later the birth has ended.
  EXPECT_TRUE(one->IsCannotBeSelected());
  Play(0.5f);
  EXPECT_FALSE(one->IsCannotBeSelected());
}

TEST_F(CharactersTest, WhoWaitsForTheFallenAndFailsCostsNoKill) {
  Begin();
  Ref<ChaState> enemy = Enemy({0, 0, 9}), companion = Enemy({3, 0, 9});
  // Ties the two together by hand, so that the fall of the first takes the other along in the
  // middle of its walk.
  enemy->subordinateList = {companion};
  frames(2);
  // The walk's callback raises an error. It is called when the companion falls, which is while the
  // master's death is still being dealt with.
  Run("Client.Vorn.ShootingGame.CharacterManager.Instance:GetChaStateById(" +
      std::to_string(companion->chaId) +
      "):OrderEventMoveTo({ x = 0, y = 0, z = 20 }, function() error('lost') end)");
  frame();
  engine.expectError("end of a way");
  Hurt(enemy, 100);
  frame();
  // Both deaths count in spite of the error, which ends up in the log and doesn't break off what
  // comes after it.
  EXPECT_EQ(Shown(Show::UpdateKillCount), std::vector<std::string>{"2"});
  EXPECT_TRUE(enemy->IsInUse);  // the fallen enemy still lies there
}

// Whoever waits for a character goes on exactly once, whatever becomes of it.
TEST_F(CharactersTest, WhoWaitsForACharacterIsAnsweredOnce) {
  Begin();
  using Task = std::function<void(const Ref<ChaState>&, const Delegate<void()>&)>;
  const std::pair<const char*, Task> tasks[] = {
      {"walk",
       [](const auto& one, const auto& answer) {
         one->OrderEventMoveTo({0, 0, 7}, answer);
       }},
      {"turn",
       [](const auto& one, const auto& answer) {
         one->RotateToDir({9, 0, 9}, 0.5f, answer);
       }},
      {"fade", [](const auto& one, const auto& answer) { one->FadeTo(0.5f, answer); }},
  };
  using Fate = std::function<void(const Ref<ChaState>&)>;
  // The fates are crossed with the tasks, which gives twelve cases. Each of them ends, breaks off
  // or outlasts the task in another way.
  const std::pair<const char*, Fate> fates[] = {
      {"lives on", [](const auto&) {}},
      {"falls", [](const auto& one) { one->Kill(true, false); }},
      {"is taken away", [](const auto& one) { All()->PoolClose(one); }},
      {"is switched off", [](const auto& one) { one->SetAIEnable(false); }},
  };
  for (const auto& [task, ask] : tasks) {
    for (const auto& [fate, happen] : fates) {
      SCOPED_TRACE(std::string(task) + ", " + fate);
      Ref<ChaState> enemy = Enemy({0, 0, 9});
      // Switched off, the enemy doesn't walk or turn by its own will, so the answer can only come
      // from the task.
      enemy->SetAIEnable(false);
      frames(2);
      int answers = 0;
      ask(enemy, [&answers] { ++answers; });
      frames(2);
      // After two frames no task is done, so each fate strikes in the middle of it.
      EXPECT_EQ(answers, 0);
      happen(enemy);
      // Six seconds are enough for the longest task and also for a body to be cleared away, so a
      // second answer from either would be counted.
      Play(6);
      EXPECT_EQ(answers, 1);
      // Whoever has fallen or was taken away is back in the pool by now; the others are returned
      // here, so that they don't stand in the next case.
      if (enemy->IsInUse) All()->PoolClose(enemy);
    }
  }
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
