// The sample's scenery: what fingers and shots meet stands where the player sees it.
#include "engine/assets/bundle.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/physics.h"
#include "tests/play_fixture.h"

namespace client {
namespace {

// Opens two scenes side by side and copies two prefabs, then compares the box of each collider
// with the box that a renderer draws, both in world space. The two may belong to different
// objects: the yard's wall is drawn by one prefab and met in the other.
class SceneryTest : public PlayTest {};

TEST_F(SceneryTest, FingersAndShotsMeetWhatIsSeen) {
  for (const char* scene : {"scenes/maze", "scenes/cards"})
    engine::openScene(scene, engine::Opening::Add);
  auto files = engine::Bundle::openFolder("content/Works/Resources/models/prefabs");
  auto yard = engine::copy(files->load<engine::Template>("shoot_yard"));
  auto walls = engine::copy(files->load<engine::Template>("shoot_yard_walls"));
  frames(5);

  auto of = [](const Ref<engine::SceneObject>& object, const std::string& part) {
    return object->transform()->find(part)->object();
  };
  auto board = engine::findObject("MazeBoard"), knight = engine::findObject("Knight");
  struct {
    Ref<engine::SceneObject> seen, met;
  } things[] = {{of(board, "yard"), of(board, "yard")},
                {of(board, "burrow"), of(board, "burrow")},
                {knight, knight},
                {of(yard, "wall"), of(walls, "wall")}};
  for (const auto& [seen, met] : things) {
    auto collider = met->get<engine::BoxCollider>();
    // A collider keeps its full size, while this box is built from a centre and half extents, so a
    // size of 2 gives 1 to each side before the matrix takes it to the world.
    engine::Box own = engine::transformed(met->transform()->localToWorld(),
                                          {collider->center, collider->size / 2});
    engine::Box drawn = seen->get<engine::Renderer>()->worldBox();
    EXPECT_LT(distance(own.min(), drawn.min()), 0.01f) << seen->name();
    EXPECT_LT(distance(own.max(), drawn.max()), 0.01f) << seen->name();
  }
  // Whatever stands on the ground counts from height 0, so its upper side has to lie there.
  EXPECT_NEAR(of(yard, "ground")->get<engine::Renderer>()->worldBox().max().y, 0, 0.01f);
}

}  // namespace
}  // namespace client
