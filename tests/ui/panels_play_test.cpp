// The sample's panels, opened, touched and closed by somebody without patience, on screens that change.
#include <iomanip>

#include "engine/graphics/camera.h"
#include "engine/ui/canvas.h"
#include "tests/play_fixture.h"
#include "tests/screens.h"

namespace client {
namespace {

// Gives the Lua side a canvas, a tagged camera and a stretched root to put panels in. Each call
// that opens or closes a panel adds one to `asked`, and its callback Tell adds one to `told`, so
// the two can be compared at the end.
class PanelsPlay : public PlayTest {
 protected:
  PanelsPlay() {
    take(screens[0]);
    auto canvas = engine::createObject("UICanvas(Clone)");
    canvas->add<engine::Canvas>();
    auto camera = engine::createObject("UICamera", canvas);
    camera->add<engine::Camera>();
    camera->setTag("UICamera");
    Run("UIManager.Start() asked, told = 0, 0 function Tell() told = told + 1 end");
    root = engine::createObject("UIRoot", canvas)->transform();
    root->makeRect();
    root->setAnchorMin({0, 0});
    root->setAnchorMax({1, 1});
  }

  static std::string panel(int number) {
    const char* panels[] = {"Main", "Shop", "Gifts"};
    return panels[number];
  }
  static void open(const std::string& name) {
    Run("asked = asked + 1 UIManager.Open('" + name + "', function() end, Tell)");
  }
  static void close(const std::string& name) {
    Run("asked = asked + 1 UIManager.Close('" + name + "', Tell)");
  }
  // Does one random thing: of eight cases three open a panel, one closes it, three call its root
  // directly and the last changes the screen. The Lua code tests the root first, because the panel
  // may not be open.
  void play() {
    std::string name = panel(number(3)), how = chance(2) ? "(true)" : "(false)";
    auto tell = [&](const std::string& what) {
      Run("local root = UIManager.Root('" + name + "') if root then root:" + what + how + " end");
    };
    switch (number(8)) {
      case 0:
      case 1:
      case 2: return open(name);
      case 3: return close(name);
      case 4: return tell("PlayEnterGroupSequence");
      case 5: return tell("PlayExitGroupSequence");
      case 6: return tell("object():setActive");
      default: return take(screens[number(std::size(screens))]);
    }
  }

  // Where all parts of a panel are when it has opened and rests.
  std::vector<std::string> look(const std::string& name) {
    open(name);
    frames(60);
    std::vector<std::string> seen;
    for (const auto& place : engine::allComponents<engine::Transform>()) {
      if (!place->isChildOf(root) || !place->object()->activeInHierarchy()) continue;
      engine::Rect there = onScreen(place);
      std::ostringstream line;
      // Whole numbers keep tiny differences out of the comparison, and the sorting below makes it
      // independent of the order in which the components are listed.
      line << place->name() << std::fixed << std::setprecision(0) << ' ' << there.x << ' '
           << there.y << ' ' << there.width << ' ' << there.height;
      seen.push_back(line.str());
    }
    std::ranges::sort(seen);
    closeAll();
    return seen;
  }
  void closeAll() {
    for (int i = 0; i < 3; ++i) close(panel(i));
    frames(60);
    EXPECT_EQ(root->childCount(), 0);
  }

  Ref<engine::Transform> root;
};

// For a longer play set PANELS_FRAMES=100000, for another one PANELS_SEED=2.
TEST_F(PanelsPlay, APanelLooksNewWhateverWasDoneToTheLastOne) {
  random.seed(setting("PANELS_SEED", 1));
  std::vector<std::vector<std::string>> fresh;
  for (int i = 0; i < 3; ++i) fresh.push_back(look(panel(i)));
  // The inner loop counts `left` down, so play runs in full rounds of 300 frames: 600 make two
  // rounds, 700 would make three.
  for (int left = setting("PANELS_FRAMES", 600); left > 0;) {
    for (int i = 0; i < 300; ++i, --left) {
      engine.finishAll = chance(2);  // panels come at once or late
      if (chance(4)) play();
      playFingers();
      frame();
    }
    // The fresh looks were taken on screens[0], so the same screen has to be back, with no finger
    // down and no panel open, before looks are compared.
    engine::Input::reset();
    engine.finishAll = true;
    take(screens[0]);
    closeAll();
    for (int i = 0; i < 3; ++i) ASSERT_EQ(look(panel(i)), fresh[i]) << panel(i);
  }
  // Calls overtaken by later ones owe their answer too, so the sums must match however wild the
  // play was.
  Run("answers = told == asked");
  EXPECT_TRUE(Global<bool>("answers"));
}

}  // namespace
}  // namespace client
