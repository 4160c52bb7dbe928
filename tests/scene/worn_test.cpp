/*
 * Checks a model that is worn on a transform and may arrive some frames after it was asked for.
 * Wearer notes each call that tells it of a model beginning to show, while Seen reads the head's
 * children from the scene, so the tests can compare what was announced with what really hangs
 * there.
 */
#include "client/scene/worn.h"

#include "client/assets/res_manager.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

class Wearer : public Object {
 public:
  void Wear(const std::string& path) { hat.Wear(path, head->transform(), this, &Wearer::Show); }
  // Instances are named like cap(Clone), so the first three letters tell which one it is.
  void Show() { shown += hat.Model()->name().substr(0, 3); }

  Ref<engine::SceneObject> head = engine::createObject("head");
  Worn hat;
  std::string shown;
};

class WornTest : public ClientTest {
 protected:
  WornTest() {
    StartResourceMode();
    for (const char* name : {"cap", "fez"}) {
      Write(std::string("resources/") + name + ".asset",
            R"({"class": "Template", "name": ")" + std::string(name) + R"("})");
    }
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) engine.step(0.1);
  }
  // The things that are seen on the head.
  std::string Seen() const {
    std::string names;
    for (const auto& one : engine::allComponents<engine::Transform>()) {
      if (one->parent() == wearer->head->transform()) names += one->name().substr(0, 3);
    }
    return names;
  }

  Ref<Wearer> wearer = New<Wearer>();
};

TEST_F(WornTest, OnlyTheLastWishShowsHoweverLateTheModelsCome) {
  // The pauses let the wish change before, during and after the loading of the first model.
  for (int pause : {0, 1, 2, 6}) {
    wearer->Wear("cap");
    Frames(pause);
    wearer->Wear("fez");
    // Seen joins the names of all children, so a second copy would give fezfez.
    wearer->Wear("fez");
    Frames(6);
    EXPECT_EQ(Seen(), "fez") << pause;
    wearer->Wear("cap");
    Frames(pause);
    wearer->hat.Hide();
    Frames(6);
    EXPECT_EQ(Seen(), "") << pause;
  }
}

TEST_F(WornTest, TheFormerModelStaysUntilTheNextHasCome) {
  wearer->Wear("cap");
  Frames(6);
  wearer->Wear("fez");
  for (int i = 0; i < 6; ++i) {
    // Model() is empty while the fez is on its way, though the cap is still seen.
    EXPECT_EQ(Seen(), wearer->hat.Model() ? "fez" : "cap") << i;
    Frames(1);
  }
  EXPECT_EQ(Seen(), "fez");
}

// Else what it stands for would flash up for a picture.
TEST_F(WornTest, AModelThatAnotherWearsAlreadyShowsAtOnce) {
  Ref<Wearer> other = New<Wearer>();
  other->Wear("cap");
  Frames(6);
  wearer->Wear("cap");
  // No frame passes after Wear: one cap comes from the scene, the other from the call to Show.
  EXPECT_EQ(Seen() + wearer->shown, "capcap");
}

TEST_F(WornTest, ItsWearerHearsEachTimeThatItBeginsToShow) {
  wearer->Wear("cap");
  Frames(6);
  // Wearing the same again while it shows is no new beginning, so Show isn't called.
  wearer->Wear("cap");
  EXPECT_EQ(wearer->shown, "cap");
  Ref<engine::SceneObject> cap = wearer->hat.Model();
  wearer->Wear("");
  wearer->Wear("cap");
  EXPECT_EQ(wearer->shown, "capcap");
  EXPECT_EQ(wearer->hat.Model(), cap);
  // The model is destroyed behind the wearer's back, so the next wish has to bring a new one and
  // announce it.
  engine::destroy(cap);
  Frames(1);
  wearer->Wear("cap");
  Frames(6);
  EXPECT_EQ(wearer->shown, "capcapcap");
  EXPECT_EQ(Seen(), "cap");
}

TEST_F(WornTest, AModelThatCantBeHadIsAskedForOnce) {
  // Three wishes may cause just one error.
  engine.expectError("Failed to load asset object : lost : lost");
  for (int i = 0; i < 3; ++i) {
    wearer->Wear("lost");
    Frames(6);
  }
  wearer->Wear("cap");
  Frames(6);
  wearer = none;
  Frames(1);
  EXPECT_FALSE(engine::findObject("head/cap(Clone)"));
}

}  // namespace
}  // namespace client
