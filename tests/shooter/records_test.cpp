// Sheets, hit points and hit areas, which need no level.
#include "client/shooter/bullets/weapon_obj.h"
#include "client/shooter/characters/cha_records.h"
#include "client/shooter/characters/property_info.h"
#include "client/shooter/level/utils.h"
#include "engine/graphics/mesh.h"
#include "tests/client_fixture.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::Vec2;
using engine::Vec3;
using ShooterRecordsTest = ClientTest;

// The bonus shares count in ten-thousandths, so 5000 adds a half: 1000 * 1.5 + 100 is 1600 before
// the ratio. The ratio multiplies that whole sum, and what is left behind the point falls away:
// 1600 * 0.333 is 532.8 and gives 532.
TEST_F(ShooterRecordsTest, TheHitPointsOfASheetFollowItsBonusesAndRatio) {
  auto sheet = New<PropertyInfo>();
  sheet->hp = 1000;
  sheet->hpPer = 5000;
  sheet->hpFixed = 100;
  sheet->SetRatio(1.5f);
  EXPECT_EQ(sheet->HPLimit(), 2400);
  sheet->SetRatio(0.333f);
  EXPECT_EQ(sheet->HPLimit(), 532);
  EXPECT_EQ(sheet->Clone()->HPLimit(), 1600);  // a copy has the ratio 1
}

TEST_F(ShooterRecordsTest, AddingASheetChangesTheLeftOneAlone) {
  auto own = New<PropertyInfo>(), other = New<PropertyInfo>();
  own->attackLower = 5;
  own->SetRatio(2);
  other->attackLower = 7;
  other->rifleScattering = true;
  // Add returns the left sheet itself, not a new one, so calls can be chained. Numbers are summed
  // and a flag set on either side stays set, but the ratio is no sum: it remains 2.
  EXPECT_EQ(own->Add(other), own);
  EXPECT_EQ(own->attackLower, 12);
  EXPECT_TRUE(own->rifleScattering);
  EXPECT_EQ(own->ratio, 2);
  EXPECT_EQ(other->attackLower, 7);
}

TEST_F(ShooterRecordsTest, NobodyWalksBackwardsByBeingSlow) {
  auto sheet = New<PropertyInfo>();
  sheet->moveSpeed = 5;
  sheet->moveSpeedPer = -20000;
  // A share of -20000 would turn 5 into -5, and the result is held at 0.
  EXPECT_EQ(sheet->GetMoveSpeed(0), 0);
  sheet->moveSpeedPer = 5000;
  // The argument is a further change of speed. Without it the result would be 5 * 1.5 = 7.5; with
  // -1 it comes down to 6, and with -8 it would be negative and is held at 0 again.
  EXPECT_EQ(sheet->GetMoveSpeed(-1), 6);
  EXPECT_EQ(sheet->GetMoveSpeed(-8), 0);
}

TEST_F(ShooterRecordsTest, AWeaponHitsHarderByItsBearersBonus) {
  struct Case {
    float fixed, per, rifleFixed;
    EGunType gun;
    int lower, upper;
  };
  // The share works on the weapon's own attack and the fixed bonus comes after it: 10 * 1.5 + 3 is
  // 18, where the other order would give 19.5. The rifle bonus of 9 is set in each case but counts
  // for the rifle alone.
  for (const Case& c : std::initializer_list<Case>{{0, 0, 9, EGunType::Pistol, 10, 20},
                                                   {0, 5000, 9, EGunType::Pistol, 15, 30},
                                                   {3, 5000, 9, EGunType::Pistol, 18, 33},
                                                   {0, 0, 9, EGunType::Rifles, 19, 29}}) {
    auto bearer = New<PropertyInfo>(), weapon = New<PropertyInfo>();
    bearer->weaponAttack = c.fixed;
    bearer->weaponAttackPer = c.per;
    bearer->rifleWeaponAttackFixed = c.rifleFixed;
    weapon->attackLower = 10;
    weapon->attackUpper = 20;
    // The bearer has no attack of his own here, so his sheet afterwards shows just what the weapon
    // brought. The weapon's sheet must stay as it was, or a second call would count the bonus
    // twice.
    bearer->AddWeaponProperty(static_cast<int>(c.gun), weapon);
    EXPECT_EQ(bearer->attackLower, c.lower);
    EXPECT_EQ(bearer->attackUpper, c.upper);
    EXPECT_EQ(weapon->attackLower, 10);
  }
}

TEST_F(ShooterRecordsTest, SharesOfHitPointsAreRoundedDown) {
  // Down means towards the smaller number, not towards zero: 1.5 becomes 1, but -1.5 becomes -2. A
  // plain cast to int would give -1 there.
  for (auto [hp, factor, result] :
       {std::tuple{50, 0.5f, 25}, {7, -1.0f, -7}, {3, 0.5f, 1}, {-3, 0.5f, -2}}) {
    EXPECT_EQ(New<ChaResource>(hp, 10, 3)->Times(factor)->hp, result);
  }
}

TEST_F(ShooterRecordsTest, APushMovesByItsWholeWay) {
  MovePreorder push({2, 0, 0}, 0.5f);
  Vec3 way;
  int frames = 0;
  // VeloInTime gives a speed and also uses up the duration, which ends the loop. A way of 2 in
  // half a second is a speed of 4, so about 30 frames of 1/60 second cover it.
  for (; push.duration > 0; ++frames) way += push.VeloInTime(1 / 60.0f) / 60;
  EXPECT_NEAR(way.x, 2, 0.1f);
  EXPECT_NEAR(frames, 30, 1);
  // With no duration there is nothing to divide by, and the whole way comes back as the speed.
  EXPECT_EQ(MovePreorder({2, 0, 0}, 0).VeloInTime(0.1f).x, 2);
}

// What hits what, on the ground. Only two circles have to overlap; all others hit when they touch.
TEST_F(ShooterRecordsTest, ShapesHitWhatTouchesThem) {
  struct Case {
    Shape shape;
    float yaw;
    Vec2 place;
    float radius;
    bool hits;
  };
  // A box is given by its full sides, so {2, 0, 6} reaches 1 sideways and 3 ahead, and a yaw of 90
  // swaps the two. A sector has a radius and its full angle: 60 opens 30 to each side, which puts
  // {1, 0} 0.87 from its edge and {3, 0} 2.6. At the box's corner {1, -3}, the two places are 1.13
  // and 0.85 away.
  const Case cases[] = {{Shape(2.0f), 0, {3, 0}, 1, false},
                        {Shape(2.0f), 0, {2.99f, 0}, 1, true},
                        {Shape({2, 0, 6}), 0, {0, 4}, 1, true},
                        {Shape({2, 0, 6}), 0, {4, 0}, 1, false},
                        {Shape({2, 0, 6}), 90, {4, 0}, 1, true},
                        {Shape({2, 0, 6}), 90, {0, 4}, 1, false},
                        {Shape({2, 0, 6}), 0, {0.5f, 1}, 0, true},
                        {Shape({2, 0, 6}), 0, {1.8f, -3.8f}, 1, false},  // passes beside the corner
                        {Shape({2, 0, 6}), 0, {1.6f, -3.6f}, 1, true},
                        {Shape(4, 60), 0, {0, 4.99f}, 1, true},
                        {Shape(4, 60), 0, {0, 5.01f}, 1, false},
                        {Shape(4, 60), 90, {4.99f, 0}, 1, true},
                        {Shape(4, 60), 0, {3, 0}, 1, false},
                        {Shape(4, 60), 0, {1, 0}, 1, true},
                        {Shape(4, 60), 0, {0, -2}, 1, false},
                        {Shape(4, 270), 0, {3, 0}, 0.5f, true},
                        {Shape(4, 270), 0, {0, -3}, 0.5f, false},
                        {Shape(4, 360), 0, {0, 3}, 0.5f, true}};
  for (const Case& c : cases) {
    // The circle lies 5 above the shape, which must make no difference. A failure prints the index
    // of its case.
    EXPECT_EQ(Utils::CircleHitOther({c.place.x, 5, c.place.y}, c.radius, {}, c.yaw, c.shape),
              c.hits)
        << testing::PrintToString(&c - cases);
  }
}

TEST_F(ShooterRecordsTest, MomentsAndIntervalsCountOnce) {
  // The arguments are the time now, the time before and the moment. A moment at the start of a
  // step belongs to it and one at the end to the next step, so neighbouring steps never both count
  // it.
  EXPECT_TRUE(Utils::CheckTime(1, 0.5f, 0.5f));
  EXPECT_FALSE(Utils::CheckTime(0.5f, 0.4f, 0.5f));
  int ticks = 0;
  // Ten steps of 0.2 cover 2 seconds, in which 0.5 fits four times, although the steps don't meet
  // its multiples evenly. An interval of 0 never ticks.
  for (int i = 1; i <= 10; ++i) ticks += Utils::CheckInterval(i * 0.2f, (i - 1) * 0.2f, 0.5f);
  EXPECT_EQ(ticks, 4);
  EXPECT_FALSE(Utils::CheckInterval(1, 0, 0));
}

TEST_F(ShooterRecordsTest, APathEndsAtItsEndAndAGridHasTwoTrianglesInEachCell) {
  // The last argument is the number of points. The start isn't among them, so a single point is
  // the end itself.
  EXPECT_TRUE(Utils::Bezier2Path({}, {1, 0, 0}, {2, 0, 0}, 0).empty());
  EXPECT_EQ(Utils::Bezier2Path({}, {1, 0, 0}, {2, 0, 0}, 1), std::vector{(Vec3{2, 0, 0})});
  EXPECT_EQ(Utils::CreateNormalGrid(1, 1)->triangles, (std::vector<int>{0, 2, 1, 1, 2, 3}));
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
