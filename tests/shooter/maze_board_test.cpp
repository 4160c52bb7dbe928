// The board of the maze under fingers, over tiles in the scene.
#include "client/core/lua_event_key.h"
#include "client/shooter/content/shoot_maze_board.h"
#include "engine/frame/input.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::Input;
using engine::Vec2;
using engine::Vec3;

// A tile of 2 by 2 at the origin, a roof over it, and a camera ten units above the ground.
class MazeBoardTest : public ClientTest {
 protected:
  // The body can use tile and camera because their member initialisers have already run. Its order
  // matters little except that the layer needs its name before a ray looks for it.
  MazeBoardTest() {
    engine::Layers::setName(9, "MazeLayer");
    // Events to the scripts end up here as text, so that a test compares plain lines: a click on
    // the tile reads "10201 7 tile", a drag by 30 pixels "10202 7 30". A click without a hit
    // carries a null transform, which becomes "nothing".
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      std::string line = std::to_string(id) + " " + std::to_string(values.Get<int>(0));
      if (id == LuaEventKey::ShootMazeDrag) line += " " + std::to_string(values.Get<int>(1));
      if (id == LuaEventKey::ShootMazeClickTile) {
        auto hit = values.Get<Ref<engine::Transform>>(1);
        line += " " + (hit ? hit->name() : "nothing");
      }
      heard.push_back(line);
    };
    Ref<engine::SceneObject> canvas = engine::createObject("canvas");
    canvas->add<engine::Canvas>();
    Ref<engine::SceneObject> board = engine::createObject("board", canvas);
    board->transform()->makeRect();
    // Far larger than the presses need, so that a finger beside the middle of the screen still
    // lands on the board.
    board->transform()->setSizeDelta({4000, 4000});
    board->add<engine::Graphic>();
    board->add<ShootMazeRaycastHelper>()->id = 7;

    tile->add<engine::BoxCollider>()->size = {2, 0.1f, 2};
    // The roof keeps its default layer. It lies at height 5, between the camera at 10 and the tile
    // at 0, so a ray that ignored layers would stop there and not reach the tile.
    tile->setLayer(9);
    Ref<engine::SceneObject> roof = engine::createObject("roof");
    roof->add<engine::BoxCollider>()->size = {9, 0.1f, 9};
    roof->transform()->setPosition({0, 5, 0});
    camera->transform()->setPosition({0, 10, 0});
    camera->isMain = true;
  }
  // Takes the lines out as it returns them, so each expectation sees just what came since the last
  // one.
  std::vector<std::string> Heard() { return std::exchange(heard, {}); }

  std::vector<std::string> heard;
  Ref<engine::SceneObject> tile = engine::createObject("tile");
  Ref<engine::Camera> camera = engine::createObject("camera")->add<engine::Camera>();
};

TEST_F(MazeBoardTest, AClickTellsTheTileBelowIt) {
  struct Click {
    float pitch;  // direction of the camera, in degrees downwards
    float farPlane;
    Vec2 beside;  // the middle of the screen, in pixels
    std::string hit;
  };
  // Looking straight down from height 10, the tile's upper side at 0.05 is 9.95 units away: a far
  // plane of 100 reaches it and one of 8 doesn't.
  const Click clicks[] = {
      {90, 100, {}, "tile"},   {90, 100, {400, 0}, "nothing"},
      {90, 8, {}, "nothing"},   // the tile is too far away
      {-90, 100, {}, "tile"},   // the finger's line meets the ground behind the camera
      {0, 100, {}, "nothing"},  // the finger's line never meets the ground
  };
  for (const Click& click : clicks) {
    camera->transform()->setRotation(engine::angleAxis(click.pitch, Vec3::right));
    camera->farPlane = click.farPlane;
    engine::Rect screen = camera->pixelRect();
    // Counted from the camera's own rectangle, so the cases hold for any size of screen.
    int finger = Input::press(Vec2{screen.width / 2, screen.height / 2} + click.beside);
    // The press and the lift need a step each, or the board wouldn't see the finger go down before
    // it goes up.
    engine.step();
    Input::lift(finger);
    engine.step();
    EXPECT_EQ(Heard(), std::vector{"10201 7 " + click.hit}) << click.pitch;
  }
  // Without a main camera there is no event at all, unlike a miss, which is told as "nothing".
  camera->isMain = false;
  int finger = Input::press({500, 500});
  engine.step();
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(Heard(), std::vector<std::string>{});
}

TEST_F(MazeBoardTest, ADragTellsEachStep) {
  int finger = Input::press({500, 500});
  // Staying at 500 begins no drag. The move to 530 tells the beginning and 30, the repeated place
  // tells nothing, and 525 tells -5. Only the horizontal way counts: the leap from 480 to 900
  // leaves no trace.
  for (Vec2 place : {Vec2{500, 500}, Vec2{530, 480}, Vec2{530, 480}, Vec2{525, 900}}) {
    Input::move(finger, place);
    engine.step();
  }
  EXPECT_EQ(Heard(), (std::vector<std::string>{"10203 7", "10202 7 30", "10202 7 -5"}));
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(Heard(), std::vector<std::string>{"10204 7"}) << "and clicks no tile";
}

TEST_F(MazeBoardTest, ADarkTileSharesItsMaterialWithTheOthers) {
  auto stone = New<engine::Material>();
  stone->set("_MainColor", engine::Color{0, 1, 0, 1});
  // The renderer is on a child while the helper gets the tile itself, so it has to look below the
  // transform it is given.
  auto renderer = engine::createObject("stone", tile)->add<engine::MeshRenderer>();
  renderer->setSharedMaterial(stone);
  engine::PropertyBlock block;
  block.set("_Progress", 0.5f);
  // This value stands for what others keep in the block. The helper must read the block and add
  // its colour, since setting a fresh one would lose the 0.5.
  renderer->setBlock(block);
  for (bool dark : {true, false}) {
    ShootMazeTileColorHelper::ChangeTileDark(tile->transform(), dark);
    renderer->getBlock(block);
    engine::Color expected = dark ? engine::Color{0.72f, 0.7f, 0.6f, 1} : engine::Color::white;
    EXPECT_EQ(block.get<engine::Color>("_MainColor"), expected);
    EXPECT_EQ(block.get<float>("_Progress"), 0.5f);
  }
  // Both the same object and its old green are checked: a copy of the material would fail the
  // first, a colour written into the shared one the second.
  EXPECT_EQ(renderer->sharedMaterial(), stone);
  EXPECT_EQ(stone->get<engine::Color>("_MainColor"), (engine::Color{0, 1, 0, 1}));

  ShootMazeTileColorHelper::ChangeTileDark(none, true);
  // A camera has nothing to colour.
  ShootMazeTileColorHelper::ChangeTileDark(camera->transform(), true);
}

}  // namespace
}  // namespace client
