/*
 * Plays fingers on button widgets and checks their clicks, sounds, hints, colours, sizes and
 * pictures. The fixture's button lies in a square of 100 by 100, so taps at its middle hit it.
 * Input takes effect in the frames that follow, which is why presses and lifts are followed by
 * steps. Several tests change a button while a finger is on it, since that is where a pressed look
 * or an open press could be left behind.
 */
#include "client/core/engine_object_extensions.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/uinput.h"
#include "client/ui/widgets/ubutton_click.h"
#include "client/ui/widgets/ubutton_up_down.h"
#include "client/ui/widgets/uinput_field.h"
#include "tests/ui/control_screen.h"

namespace client {
namespace {

using namespace Vorn::UI;
using engine::Input;

class ButtonControls : public ControlScreen {
 protected:
  template <class T>
  Ref<T> button() {
    // Each call places a new object, so a test can put several controls on the same spot.
    return place<UImage>({0, 0, 100, 100})->object()->add<T>();
  }
  // A locked feature's button without a listener only shows its hints.
  void countClicks(const Ref<UButton>& button) {
    button->AddListener([this] { ++clicks; });
  }

  int clicks = 0;
};

TEST_F(ButtonControls, ClicksAreCountedAndThrottled) {
  Ref<UButton> one = button<UButton>();
  tap({50, 50});
  EXPECT_EQ(heard(), "");
  // Without a listener the button stays silent until this flag lets it show hints.
  one->tipUnActiveFunc = true;
  one->unOpenFunStr = "";
  tap({50, 50});
  one->unOpenFunStr = "arena";
  tap({50, 50});
  EXPECT_EQ(heard(), "hint unOpenFunc; hint arena; ");

  countClicks(one);
  tap({50, 50});
  engine.step(0.05);
  tap({50, 50});  // the second tap comes too soon to count
  // The tap after 0.05 s is dropped together with its sound, as only one sound is heard.
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(heard(), "audio/btn_click; ");
  engine.step(0.2);
  UInput::Instance()->banTapScreen = true;
  // A banned tap makes no sound either: the next text heard starts with the button's own clip.
  tap({50, 50});
  UInput::Instance()->banTapScreen = false;
  EXPECT_EQ(clicks, 1);
  one->clickClipPath = "audio/own";
  tap({50, 50});
  EXPECT_EQ(clicks, 2);
  EXPECT_EQ(heard(), "audio/own; ");
}

TEST_F(ButtonControls, AGrayOneSoundsGrayAndDoesNothing) {
  Ref<UButton> one = button<UButton>();
  countClicks(one);
  one->SetGray(true, false);
  tap({50, 50});
  EXPECT_EQ(clicks, 0);
  EXPECT_EQ(heard(), "audio/gray_btn; ");
  one->SetGray(false, false);
  engine.step(0.2);
  tap({50, 50});
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(one->transition, engine::Selectable::Transition::None);
}

TEST_F(ButtonControls, OneThatTurnsGrayUnderTheFingerComesBackAsItWas) {
  Ref<UButton> one = button<UButton>();
  int finger = engine::Input::press({50, 50});
  engine.steps(4);
  EXPECT_LT(one->target()->tint().r, 0.9f);
  // The picture is still darkened by the press. That tint must not be taken for the normal colour
  // that comes back after the gray.
  one->SetGray(true, false);
  engine::Input::lift(finger);
  engine.steps(4);
  one->SetGray(false, false);
  engine.steps(4);
  EXPECT_EQ(one->target()->tint(), engine::Color::white);
}

TEST_F(ButtonControls, AFadedPictureStaysFadedWhateverItsButtonShows) {
  Ref<UButton> one = button<UButton>();
  one->target()->setAlpha(0.3f);
  one->target()->fadeAlpha(0, 0.2f);
  one->setInteractable(false);
  engine.steps(4);
  // The button's tint and the picture's own alpha are separate. Being disabled lowers the tint,
  // while the fade runs on and ends at 0.
  EXPECT_LT(one->target()->tint().a, 1);
  one->setInteractable(true);
  engine.steps(4);
  EXPECT_EQ(one->target()->alpha(), 0);
}

TEST_F(ButtonControls, ItShrinksUnderTheFingerAndGrowsBackWhateverHappens) {
  Ref<UButton> one = button<UButton>();
  auto scale = [&] { return one->transform()->localScale().x; };
  int finger = Input::press({50, 50});
  engine.steps(4);
  EXPECT_FLOAT_EQ(scale(), 0.95f);
  // The button is switched off under the finger, and a second finger comes down on it. Neither may
  // leave it at 0.95 or in the pressed state.
  one->setInteractable(false);
  int second = Input::press({40, 40});
  engine.step();
  Input::lift(finger);
  Input::lift(second);
  engine.steps(4);
  EXPECT_FLOAT_EQ(scale(), 1);
  EXPECT_EQ(one->state(), engine::Selectable::State::Disabled);
  one->setInteractable(true);
  EXPECT_NE(one->state(), engine::Selectable::State::Pressed);
}

TEST_F(ButtonControls, ItsImageChangesWithItsState) {
  Ref<engine::SceneObject> object = part({0, 0, 100, 100});
  // Asleep until its pictures are named, so that the button wakes up with all of them set.
  object->setActive(false);
  Ref<UImage> image = object->add<UImage>();
  image->spriteName("rest");
  Ref<UButton> one = object->add<UButton>();
  one->transition = engine::Selectable::Transition::Sprite;
  one->PressSpriteName = "down";
  one->DissSpriteName = "off";
  object->setActive(true);
  int finger = Input::press({50, 50});
  engine.step();
  EXPECT_EQ(image->spriteName(), "down");
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(image->spriteName(), "rest");
  one->setInteractable(false);
  EXPECT_EQ(image->spriteName(), "off");
  one->setInteractable(true);
  // A picture set while the button rests becomes the one that it returns to, in place of "rest".
  image->spriteName("chosen");  // the rules set this picture
  finger = Input::press({50, 50});
  engine.step();
  EXPECT_EQ(image->spriteName(), "down");
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(image->spriteName(), "chosen");

  // With no picture for the disabled state the button must show its resting one, not stay at
  // "down".
  one->DissSpriteName.clear();
  finger = Input::press({50, 50});
  engine.step();
  one->setInteractable(false);
  engine.step();
  EXPECT_EQ(image->spriteName(), "chosen") << "it was switched off under the finger";
}

TEST_F(ButtonControls, ALongPressRepeatsUntilTheFingerLiftsOrTheButtonGoes) {
  Ref<UButtonLong> one = button<UButtonLong>();
  countClicks(one);
  std::string told;
  one->AddLongPressListener([&](bool held) { told += held ? "+" : "-"; });
  one->SetLoopOptions(true, 0.25f);
  int finger = Input::press({50, 50});
  engine.steps(7);
  EXPECT_EQ(told, "+");
  // Six more frames bring two more calls at the interval of 0.25 s.
  engine.steps(6);
  EXPECT_EQ(told, "+++");
  one->setInteractable(false);
  Input::lift(finger);
  engine.steps(10);
  // The end is told once, though the button was both switched off and left by the finger. A long
  // press isn't a click as well.
  EXPECT_EQ(told, "+++-");
  EXPECT_EQ(clicks, 0);

  one->setInteractable(true);
  Input::press({50, 50});
  engine.steps(8);
  // Hiding the button ends the press. The finger is still down when it is shown again, but that
  // doesn't start a new one.
  one->object()->setActive(false);
  one->object()->setActive(true);
  engine.steps(10);
  EXPECT_EQ(told, "+++-+-");

  // The next user of the same button only wants clicks.
  one->RemoveAllListener();
  countClicks(one);
  tap({50, 50});
  EXPECT_EQ(clicks, 1);
}

TEST_F(ButtonControls, APanelThatGoesTakesItsFingersAndTheKeyboardAlong) {
  EngineObjectExtensions::InitUICustomSet();
  // The panel is hidden once without and once with a canvas of its own; the result must be the
  // same.
  for (bool hasCanvas : {false, true}) {
    auto panel = place<engine::Graphic>({0, 0, 400, 400})->object();
    if (hasCanvas) panel->add<engine::Canvas>();
    auto held = place<engine::Graphic>({0, 0, 100, 100}, panel)->object()->add<UButtonLong>();
    auto field = place<engine::Graphic>({0, 200, 100, 50}, panel)->object()->add<UInputField>();
    std::string told;
    held->AddLongPressListener([&](bool on) { told += on ? "+" : "-"; });
    held->SetLoopOptions(true, 0.25f);
    Input::press({50, 50});
    engine.steps(7);
    EngineObjectExtensions::SetUIActive(panel, false);
    engine.steps(10);
    EXPECT_EQ(told, "+-") << hasCanvas;

    EngineObjectExtensions::SetUIActive(panel, true);
    // Gives the field the keyboard, so that the letter typed after the panel has gone could still
    // reach it.
    tap({50, 225});
    EngineObjectExtensions::SetUIActive(panel, false);
    Input::type("a");
    engine.step();
    EXPECT_EQ(field->text(), "") << hasCanvas;
    engine::destroyNow(panel);
  }
}

TEST_F(ButtonControls, ALongPressIsOneOnEveryPhoneAndRepeatsAsOften) {
  Ref<UButtonLong> one = button<UButtonLong>();
  countClicks(one);
  int calls = 0;
  one->AddLongPressListener([&](bool held) { calls += held ? 1 : 0; });
  one->SetLoopOptions(true, 0.1f);
  for (int pictures : {15, 30, 60, 120}) {
    calls = 0;
    int finger = Input::press({50, 50});
    // 3.5 s of frames at each rate, a little less at 15, where 52.5 frames are cut to 52. With a
    // call every 0.1 s, about 30 calls leave half a second for the press to count as long.
    engine.steps(pictures * 7 / 2, 1.0 / pictures);
    Input::lift(finger);
    engine.step(0.01);
    EXPECT_NEAR(calls, 30, 1) << pictures;
  }
  calls = 0;
  int finger = Input::press({50, 50});
  engine.step(0.1);
  // The frames before the lift add up to 0.45 s, and the lift is seen only in the late frame of
  // 0.3 s. It must still count as a long press and not as a click.
  engine.step(0.35);
  Input::lift(finger, 0.05);
  engine.step(0.3);  // the phone took a break meanwhile
  EXPECT_GT(calls, 0);
  EXPECT_EQ(clicks, 0);
}

TEST_F(ButtonControls, ALongPressBelongsToTheFirstFinger) {
  Ref<UButtonLong> one = button<UButtonLong>();
  std::string told;
  one->AddLongPressListener([&](bool held) { told += held ? "+" : "-"; });
  int first = Input::press({50, 50});
  engine.step();
  // A tap of another finger neither ends the first one's press nor starts its time again.
  tap({60, 50});
  engine.steps(7);
  EXPECT_EQ(told, "+");
  int second = Input::press({60, 50});
  engine.step();
  // The second finger is still down but doesn't take the press over, so there is one end and no
  // new start.
  Input::lift(first);
  engine.steps(7);
  Input::lift(second);
  engine.steps(2);
  EXPECT_EQ(told, "+-");
}

TEST_F(ButtonControls, ItTellsOfEveryMoveOfTheFinger) {
  Ref<UButtonUpDown> one = button<UButtonUpDown>();
  std::string told;
  one->AddPressListener([&] { told += "press "; });
  one->AddEnterListener([&] { told += "enter "; });
  one->AddLeaveListener([&] { told += "leave "; });
  // The argument tells whether the finger was still over the button when it lifted.
  one->AddReleaseListener([&](bool over) { told += over ? "release " : "slip "; });
  tap({50, 50});
  EXPECT_EQ(told, "enter press release ");
  told.clear();
  int finger = Input::press({50, 50});
  engine.step();
  // Leaves the button while pressed, so leave comes before the release, which then counts as a
  // slip.
  Input::move(finger, {500, 50});
  engine.step();
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(told, "enter press leave slip ");
  told.clear();
  one->setInteractable(false);
  finger = Input::press({50, 50});
  engine.step();
  one->setInteractable(true);
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(told, "enter leave ");  // nobody is released who wasn't pressed
  one->RemoveAllListener();
  EXPECT_EQ(one->upDownEventCount, 0);
}

TEST_F(ButtonControls, ARuleThatFailsCostsItsOwnCallAlone) {
  engine.expectError("a fault in the rules");
  LuaManager::Instance()->LoadString(R"(
    first = function() note("first") end
    fails = function() error("a fault in the rules") end
    last = function() note("last") end
  )");
  auto rule = [](const char* name) {
    return LuaManager::Instance()->GetLuaGlobalTable<Delegate<void()>>(name);
  };
  Ref<UButton> one = button<UButton>();
  for (const char* name : {"first", "fails", "last"}) one->AddListener(rule(name));
  tap({50, 50});
  EXPECT_EQ(heard(), "audio/btn_click; first; last; ");
  // The function is fetched anew by its name, so removal has to recognise a listener by the Lua
  // function behind it, not by the delegate object.
  one->RemoveListener(rule("fails"));
  one->RemoveListener(rule("last"));
  engine.advanceReal(10);
  tap({50, 50});
  EXPECT_EQ(heard(), "audio/btn_click; first; ");
}

TEST_F(ButtonControls, ARuleThatFailsAtAPressCostsItsOwnCallAlone) {
  engine.expectError("a fault in the rules");
  LuaManager::Instance()->LoadString(R"(
    fails = function() error("a fault in the rules") end
    last = function() note("last") end
  )");
  Ref<UButtonUpDown> quick = button<UButtonUpDown>();
  auto slow = quick->object()->add<UButtonLong>();
  // The failing rule is added first in both lists, so "last" is heard only if its failure doesn't
  // stop the call.
  for (const char* name : {"fails", "last"}) {
    quick->AddPressListener(LuaManager::Instance()->GetLuaGlobalTable<Delegate<void()>>(name));
    slow->AddLongPressListener(
        LuaManager::Instance()->GetLuaGlobalTable<Delegate<void(bool)>>(name));
  }
  Input::press({50, 50});
  engine.step();
  EXPECT_EQ(heard(), "last; ");
  engine.steps(60);
  // This "last" comes from the long press. No repeat was set, so 60 frames bring it just once.
  EXPECT_EQ(heard(), "last; ");
}

TEST_F(ButtonControls, AClickMayCloseItsScreen) {
  Ref<UButton> one = button<UButton>();
  auto teller = place<UButtonClick>({0, 0, 1, 1});
  teller->mButton = one;
  teller->setName("shop");
  engine.step();
  // Destroys the button in the middle of its own click. The sound and the teller's event must
  // still be heard, and nothing may use the button afterwards.
  one->AddListener([&] { engine::destroyNow(canvas); });
  tap({50, 50});
  EXPECT_EQ(heard(), "audio/btn_click; 9560 shop; ");
  // A reference to a destroyed object tests as false, even though the variable still exists.
  EXPECT_FALSE(one);
}

}  // namespace
}  // namespace client
