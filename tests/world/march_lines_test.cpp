/*
 * Draws march lines through the world's manager and reads the results back from the scene: the
 * mesh of the ribbon, the markers at its ends, the arrow and the shader values. A drawn line gets
 * its parts once load() has brought the model, and a deleted line leaves its model hidden for the
 * next one. Marches with a speed also have a clock, which pass() moves on together with the lines'
 * own tick. Previews live under a root of their own, so a march and its preview can share an id.
 */
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/lines/line_path_manager.h"
#include "tests/world/overlay_fixture.h"

namespace client {
namespace {

using engine::Color;
using Kind = MarchLineType;

class MarchLinesTest : public OverlayTest {
 protected:
  using Points = std::vector<Vec2>;

  struct Options {
    LineArrowType arrow = LineArrowType::None;
    float height = 0, scale = 1, speed = 0, elapsed = 0;
  };
  void draw(int64_t uid, const Points& points, Kind kind, const Options& options) {
    BigWorldManager::Instance()->DrawPath(uid, points, options.height, kind, options.arrow,
                                          options.scale, options.speed, false, options.elapsed);
  }
  void draw(int64_t uid, const Points& points, Kind kind) { draw(uid, points, kind, {}); }
  // A part of the first line of its kind.
  Ref<engine::SceneObject> part(const char* name, bool preview = false) const {
    Ref<engine::Transform> root = preview ? lines->PreLinePathRoot() : lines->LinePathRoot();
    // Takes child 0, so a test should keep to one line under each root. The model has to be there
    // already, through load() or from an earlier line.
    return root->child(0)->find(name)->object();
  }
  Ref<engine::MeshRenderer> ribbon(bool preview = false) const {
    return part("line", preview)->get<engine::MeshRenderer>();
  }
  float value(const char* of, const char* name) const {
    engine::ShaderValues values;
    part(of)->get<engine::MeshRenderer>()->getBlock(values);
    return values.get<float>(name);
  }

  // Lets time pass, also for the clocks of marches.
  void pass(float seconds) {
    engine.step(seconds);
    lines->Tick(seconds);
  }

  // These must match the names in the model letter for letter, including the blank that begins the
  // first one.
  static constexpr const char *begin = " lineBeginRoot", *end = "lineendRoot",
                              *arrow = "effect_ui_daoda";
  Ref<LinePathManager> lines = LinePathManager::Instance();
};

TEST_F(MarchLinesTest, ALineIsARibbonWithItsMarkers) {
  draw(7, {{10, 10}, {10, 20}}, Kind::OtherMarchLine, {.height = 2, .scale = 2});
  load();
  const engine::Mesh& mesh = *ribbon()->mesh;
  // The ribbon has two vertices at each point, here 0.27 to either side of x = 10. The height of 2
  // isn't in the mesh: it is on the root, which is why the end marker stands at 2.06.
  EXPECT_EQ(
      mesh.vertices,
      std::vector<Vec3>(
          {{9.73f, 0.06f, 10}, {10.27f, 0.06f, 10}, {9.73f, 0.06f, 20}, {10.27f, 0.06f, 20}}));
  EXPECT_EQ(mesh.triangles, std::vector<int>({0, 2, 1, 1, 2, 3}));
  EXPECT_EQ(mesh.uv[0], engine::Vec4(0, 0, 0, 0));
  EXPECT_EQ(mesh.uv[3], engine::Vec4(1, 1, 0, 0));
  EXPECT_EQ(mesh.colors[3], Color(0, 1, 2, 3.5f * 5));
  EXPECT_EQ(lines->LinePathRoot()->position().y, 2);
  EXPECT_EQ(part(end)->transform()->position(), Vec3(10, 2.06f, 20));
  EXPECT_EQ(part(end)->transform()->localScale().x, 2);

  // Round the corner: the begin, four points of the curve, the end.
  draw(7, {{0, 0}, {10, 0}, {10, 10}}, Kind::OtherMarchLine);
  // Six points with two vertices each make 12, and the five pieces between them take 6 indices
  // each, which makes 30.
  EXPECT_EQ(ribbon()->mesh->vertices.size(), 12);
  EXPECT_EQ(ribbon()->mesh->triangles.size(), 30);
  // A single point gives no line, so the mesh of the former drawing stays.
  draw(7, {{0, 0}}, Kind::OtherMarchLine);
  EXPECT_EQ(ribbon()->mesh->vertices.size(), 12);
  draw(7, {{1, 1}, {1, 1}}, Kind::OtherMarchLine);
  EXPECT_EQ(ribbon()->mesh->triangles.size(), 6);
  EXPECT_EQ(ribbon()->mesh->uv[2].x, 0);  // a line without any length
}

TEST_F(MarchLinesTest, ItsMarkersPointAlongIt) {
  // Each way is 5 long, so dividing by 5 gives its direction: {-3, 4} becomes -0.6 in x and 0.8 in
  // z. With the end given twice the last piece has no length, and the direction must come from the
  // piece before.
  for (Vec2 way : {Vec2{5, 0}, Vec2{0, 5}, Vec2{-3, 4}, Vec2{3, -4}}) {
    for (const Points& points : {Points{{0, 0}, way}, Points{{0, 0}, way, way}}) {
      draw(7, points, Kind::OtherMarchLine);
      load();
      Vec3 ahead = part(end)->transform()->rotation() * Vec3::right;
      EXPECT_NEAR(ahead.x, way.x / 5, 1e-4f);
      EXPECT_NEAR(ahead.z, way.y / 5, 1e-4f);
    }
  }
}

TEST_F(MarchLinesTest, EachKindHasItsMarkersAndColours) {
  struct Case {
    Kind kind;
    bool begins, ends;
    Color color;
  };
  // The last two kinds are numbers without a style of their own and must fall back to both markers
  // in white. Every case redraws march 7, so markers hidden for one kind must also come back for
  // another.
  for (const Case& one : {
           Case{Kind::SelfMarchLine, true, true, {0.15294f, 0.6549f, 0.4078f, 1}},
           Case{Kind::UnionMarchLine, true, true, {0.2f, 0.8f, 1, 1}},
           Case{Kind::DirectLeagueMarchLine, false, true, {0.2f, 0.4f, 1, 1}},
           Case{Kind::RedDirectMarchLine, false, true, {1, 0, 0, 1}},
           Case{static_cast<Kind>(42), true, true, Color::white},
           Case{static_cast<Kind>(-1), true, true, Color::white},
       }) {
    draw(7, {{0, 0}, {10, 0}}, one.kind);
    load();
    EXPECT_EQ(part(begin)->active(), one.begins);
    EXPECT_EQ(part(end)->active(), one.ends);
    engine::ShaderValues values;
    part(end)->get<engine::MeshRenderer>()->getBlock(values);
    EXPECT_EQ(values.get<Color>("_Color"), one.color);
  }
  EXPECT_EQ(ribbon()->mesh->colors[0], Color(0, 0, 0, 10));
}

TEST_F(MarchLinesTest, APreviewStandsBesideAMarchAndHasNoEndMarker) {
  Points points{{0, 0}, {10, 0}};
  draw(7, points, Kind::OtherMarchLine);
  // The second round shows that a cleared preview can be drawn again for the same id.
  for (int round = 0; round < 2; ++round) {
    draw(7, points, Kind::PreLookLine, {.arrow = LineArrowType::GreenArrow});
    load();
    EXPECT_TRUE(part("line", true)->active());
    EXPECT_FALSE(part(end, true)->active());
    // Drawing the same line again changes nothing.
    part(arrow, true)->setActive(false);
    // The arrow was hidden by hand as a probe: a real redraw would show it again.
    draw(7, points, Kind::PreLookLine, {.arrow = LineArrowType::GreenArrow});
    EXPECT_FALSE(part(arrow, true)->active());
    BigWorldManager::Instance()->ClearPath(7, Kind::PreLookLine);
    EXPECT_FALSE(part("line", true)->active());
    EXPECT_TRUE(part("line")->active());
  }
  // The parts can still be found afterwards because deleting hides them and leaves them in the
  // scene.
  LinePathManager::Instance()->DeleteAllPath();
  EXPECT_FALSE(part("line")->active());
}

TEST_F(MarchLinesTest, AnOwnMarchShowsHowFarItHasCome) {
  // The first round deletes a line that doesn't exist and then waits for the model. The second
  // deletes a real line and draws it again with the model at hand, so the march must start afresh.
  for (int i = 0; i < 2; ++i) {
    lines->DeletePath(7, 0);
    // A march of ten seconds.
    draw(7, {{0, 0}, {12, 0}, {12, 8}}, Kind::SelfMarchLine, {.speed = 2});
    if (i == 0) load();
  }
  struct Step {
    float seconds, progress, alpha;
  };
  // The way is 12 + 8 = 20 long, which takes 10 seconds at speed 2. After 0.3 seconds the line is
  // half faded in, after 5 it is fully visible, and at 9.7, with 0.3 left, it is half faded out.
  for (const Step& step : {Step{0.3f, 0.03f, 0.5f}, Step{4.7f, 0.5f, 1}, Step{4.7f, 0.97f, 0.5f}}) {
    pass(step.seconds);
    EXPECT_NEAR(value("line", "_Progress"), step.progress, 1e-4);
    EXPECT_NEAR(value("line", "_Alpha"), step.alpha, 1e-4);
    EXPECT_NEAR(value(end, "_Alpha"), step.alpha, 1e-4);
  }
  draw(7, {{0, 0}, {20, 0}}, Kind::SelfMarchLine, {.speed = 2});
  EXPECT_EQ(value("line", "_Alpha"), 1) << "another order doesn't hide it";
  // Six of the ten seconds are over at the start, so one more gives 0.7.
  draw(7, {{0, 0}, {20, 0}}, Kind::SelfMarchLine, {.speed = 2, .elapsed = 6});
  pass(1);
  EXPECT_NEAR(value("line", "_Progress"), 0.7f, 1e-4);
  lines->DeletePath(7, 0);
  // The values go back to their defaults, so that the next line with this model doesn't inherit
  // them.
  EXPECT_EQ(value("line", "_Progress"), 0);
  EXPECT_EQ(value("line", "_Alpha"), 1);
}

TEST_F(MarchLinesTest, AnArmyMarchesOnWhileItsLineLoadsAndBeyondItsTime) {
  double began = engine::Time::realNow();
  draw(7, {{0, 0}, {20, 0}}, Kind::SelfMarchLine, {.speed = 2});
  pass(4);
  load();
  engine.step(1);  // a frame in which the lines get no turn, as during a call
  lines->Tick(0.1f);
  // The ticks add up to only 4.1 seconds, while the clock has moved on by at least 5. Progress
  // must therefore come from the clock and not from a sum of ticks.
  EXPECT_NEAR(value("line", "_Progress"), (engine::Time::realNow() - began) / 10, 1e-4);
  pass(60);
  EXPECT_EQ(value("line", "_Alpha"), 0);
  draw(7, {{0, 0}, {20, 0}}, Kind::SelfMarchLine, {.speed = 2});
  pass(0.3f);
  EXPECT_NEAR(value("line", "_Alpha"), 0.5f, 1e-4) << "the next march fades in";

  // The army has halted, so its line ends.
  draw(7, {{0, 0}, {20, 0}}, Kind::SelfMarchLine);
  pass(60);
  EXPECT_EQ(value("line", "_Alpha"), 1);
  // The line stood still before, so this march begins with its fade. A march already under way
  // stays visible when it gets another order.
  draw(7, {{0, 0}, {20, 0}}, Kind::SelfMarchLine, {.speed = 2});
  EXPECT_EQ(value("line", "_Alpha"), 0) << "it fades in";

  // The march of an alliance has a line like any other.
  draw(7, {{0, 0}, {20, 0}}, Kind::UnionMarchLine);
  EXPECT_EQ(value("line", "_Alpha"), 1);
  EXPECT_EQ(value(end, "_Alpha"), 1);
}

TEST_F(MarchLinesTest, TheArrowGoesAfterAWhile) {
  draw(7, {{0, 0}, {10, 0}}, Kind::OtherMarchLine, {.arrow = LineArrowType::GreenArrow});
  load();
  EXPECT_EQ(part(arrow)->transform()->position(), part(end)->transform()->position());
  // After 2 seconds the arrow is still there, after 2.3 it is gone. Only the lines are ticked
  // here, so its time is counted from the ticks, unlike that of a march.
  for (int i = 0; i < 20; ++i) lines->Tick(0.1f);
  EXPECT_TRUE(part(arrow)->active());
  for (int i = 0; i < 3; ++i) lines->Tick(0.1f);
  EXPECT_FALSE(part(arrow)->active());
}

TEST_F(MarchLinesTest, ALineMayGoBeforeItsModelHasCome) {
  draw(7, {{0, 0}, {10, 0}}, Kind::OtherMarchLine);
  lines->DeletePath(7, 0);
  // The model arrives for a line that is already deleted and must stay hidden.
  load();
  EXPECT_FALSE(part("line")->active());
  EXPECT_FALSE(part(begin)->active());
  // This line shows at once, with the former one's model.
  draw(8, {{0, 0}, {10, 0}}, Kind::OtherMarchLine);
  EXPECT_TRUE(part("line")->active());
  // Still one child: the second line took over the model and made no new one.
  EXPECT_EQ(lines->LinePathRoot()->childCount(), 1);
}

}  // namespace
}  // namespace client
