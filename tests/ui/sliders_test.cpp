/*
 * Plays sliders, dropdowns and input fields through code, through fingers and typed text, and
 * through Lua scripts, and compares their values, looks and sounds. A slider usually glides to a
 * higher value over several engine steps and jumps to a lower one, so many checks turn on whether
 * a step lies between an order and the expectation. Callbacks append to told, or to the record
 * that heard returns, so both their order and their number are tested. Several listeners change or
 * destroy the very control that is calling them.
 */
#include "client/ui/widgets/ubutton.h"
#include "client/ui/widgets/udropdown.h"
#include "client/ui/widgets/uimain_power_slider.h"
#include "client/ui/widgets/uinput_field.h"
#include "client/ui/widgets/uslider.h"
#include "client/ui/widgets/utoggle.h"
#include "tests/ui/control_screen.h"

namespace client {
namespace {

using namespace Vorn::UI;
using engine::Input;

class SliderControls : public ControlScreen {
 protected:
  // The member below is initialised before this body runs, so the slider exists by now. Its first
  // value is set without a glide.
  SliderControls() { slider->setValue(0.2f); }

  // The slider is 100 wide and starts at x 0, so under the default limits a finger at x 70 means
  // the value 0.7.
  Ref<USlider> slider = place<engine::Graphic>({0, 0, 100, 20})->object()->add<USlider>();
};

TEST_F(SliderControls, ItGlidesUpAndJumpsDown) {
  EXPECT_FLOAT_EQ(slider->value(), 0.2f);  // the first value is there at once
  // Caps the goal: the order for 1 below ends at 0.8.
  slider->maxLimitValue = 0.8f;
  slider->setValue(1);
  EXPECT_FLOAT_EQ(slider->value(), 0.2f);
  engine.step();
  EXPECT_GT(slider->value(), 0.3f);
  EXPECT_LT(slider->value(), 0.8f);
  engine.steps(3);
  EXPECT_FLOAT_EQ(slider->value(), 0.8f);
  slider->setValue(0.4f);
  EXPECT_FLOAT_EQ(slider->value(), 0.4f);
  // Lets downward changes glide as well; before this, the change to 0.4 was there at once.
  slider->subTween = true;
  slider->setValue(0);
  engine.step();
  EXPECT_GT(slider->value(), 0);
  slider->setValue(slider->value());  // setting the same value moves nothing
  // Setting the current value also took the place of the running glide to 0, so nothing may move
  // in the four steps that follow.
  float stopped = slider->value();
  engine.steps(4);
  EXPECT_EQ(slider->value(), stopped);
}

TEST_F(SliderControls, MayBeginBelowNothing) {
  slider->setLimits(-50, 50);
  // The three values cover a start below 0, a glide that crosses 0 and a fall to the lower limit
  // itself.
  for (float value : {-20.0f, 30.0f, -50.0f}) {
    slider->setValue(value);
    engine.steps(5);
    EXPECT_FLOAT_EQ(slider->value(), value);
  }
}

TEST_F(SliderControls, OtherLimitsLeaveAGlideAlone) {
  slider->setLimits(0, 100);
  slider->setValue(80);
  // The goal is kept as a value and not as a share of the range: 80 of 100 would otherwise turn
  // into 160 of 200.
  slider->setLimits(0, 200);
  engine.steps(5);
  EXPECT_FLOAT_EQ(slider->value(), 80);
}

TEST_F(SliderControls, WhoHearsOfTheEndMayStartTheNextGlide) {
  std::string told;
  auto note = [&](const char* what) { return [&told, what] { told += what; }; };
  // Replaced before any step, so this callback is dropped and "lost" must not appear.
  slider->SetManualValue(0.5f, true, note("lost "));
  slider->SetManualValue(0.6f, true, [&] {
    told += "first ";
    // The next glide starts inside the callback of the one before. The slider must not clear its
    // state after calling, or "second" would never come.
    slider->SetManualValue(0.9f, true, note("second "));
  });
  engine.steps(10);
  EXPECT_EQ(told, "first second ");
  EXPECT_FLOAT_EQ(slider->value(), 0.9f);

  slider->object()->setActive(false);
  // A hidden slider has nobody to glide for: it takes the value and calls back inside the call.
  slider->SetManualValue(0.2f, true, note("hidden "));
  // exchange hands out the text for the check and sets it back, so each block is compared on its
  // own.
  EXPECT_EQ(std::exchange(told, "first second "), "first second hidden ");
  slider->object()->setActive(true);
  // No step follows these three orders, so each must call back at once: the first goes down, the
  // second sets the value it already has, and the third goes up with the glide turned off.
  slider->SetManualValue(0.1f, true, note("down "));
  slider->SetManualValue(0.1f, true, note("same "));
  slider->SetManualValue(0.3f, false, note("there "));
  EXPECT_EQ(std::exchange(told, "first second "), "first second down same there ");

  slider->setLimits(0, 10);
  float last = 0;
  slider->easeLine = engine::Ease::Linear;
  // The linear run to 3 gains about 0.1 in each step: some 1.5 after 15 steps, with a tolerance of
  // just over one step, and exactly 3 by the 32nd.
  slider->LerpDownTween(
      3, [&](float value) { last = value; }, note("full"));
  engine.steps(15);
  EXPECT_NEAR(last, 1.5f, 0.11f);
  engine.steps(17);
  EXPECT_EQ(last, 3);
  EXPECT_EQ(told, "first second full");

  // This callback has to run even though the one passed to LerpDownTween throws.
  slider->bSliderTweenCb = note(" after all");
  engine.expectError("no screen");
  slider->LerpDownTween(0.1f, none, [] { throw std::runtime_error("no screen"); });
  engine.steps(2);
  EXPECT_EQ(told, "first second full after all");
}

TEST_F(SliderControls, AFingerMovesItDirectlyWithASoundNowAndThen) {
  // The finger goes from 20 to 80 in ten moves, which gives 0.8. At a pace of 0 the pauses between
  // the sounds must still pass, so they cannot be measured in scaled time.
  for (float pace : {1.0f, 0.0f}) {  // also in a menu that pauses the game
    engine::Time::setScale(pace);
    int finger = Input::press({20, 10});
    engine.step();
    for (int i = 1; i <= 10; ++i) {
      Input::move(finger, {20 + i * 6.0f, 10});
      engine.step(0.05);
    }
    Input::lift(finger);
    engine.step();
    EXPECT_NEAR(slider->value(), 0.8f, 1e-3);
    std::string sounds = heard();
    // The lengths stand for counts: the ten moves may make two to four sounds, not one for each
    // move.
    EXPECT_GE(sounds.size(), 2 * std::string("audio/sliding_bar; ").size());
    EXPECT_LE(sounds.size(), 4 * std::string("audio/sliding_bar; ").size());
    EXPECT_TRUE(slider->bSliderByTween);
  }
}

TEST_F(SliderControls, ADragIsHeardAlsoWhereTheRulesTakeItsValueBack) {
  bool answers = true;
  slider->AddListener([&](float) {
    // exchange lets the listener answer once only. It puts the value back to 0.2, so the sound
    // cannot depend on the value that is left after the listeners.
    if (std::exchange(answers, false)) slider->setValue(0.2f);
  });
  int finger = Input::press({20, 10});
  engine.step();
  Input::move(finger, {60, 10});
  engine.step();
  EXPECT_EQ(heard(), "audio/sliding_bar; ");
}

TEST_F(SliderControls, WhereTheRulesPutItUnderAFingerItStandsAtOnce) {
  // The finger at 70 gives 0.7, which is rounded to 3 / 4 = 0.75. That is an upward change and
  // would normally glide; under a finger it must be reached within the same step.
  slider->AddListener([&](float value) { slider->setValue(std::round(value * 4) / 4); });
  int finger = Input::press({20, 10});
  engine.step();
  Input::move(finger, {70, 10});
  engine.step();
  EXPECT_EQ(slider->value(), 0.75f);
}

TEST_F(SliderControls, WhoHearsOfItsValueMayCloseTheScreen) {
  // The slider is destroyed while it is still telling its listeners, so it must not touch its own
  // members after such a call.
  slider->AddListener([&](float) { engine::destroyNow(canvas); });
  slider->setValue(1);
  engine.steps(3);
  EXPECT_FALSE(slider);
}

TEST_F(SliderControls, TheEnergyBarTellsItsMaterialWhereItsPictureLies) {
  Ref<engine::SpriteAtlas> atlas = New<engine::SpriteAtlas>();
  atlas->texture = New<engine::Texture>();
  atlas->texture->width = atlas->texture->height = 100;
  atlas->parts = {{"main_pic_physical_strength_bar", {10, 20, 50, 25}, {}, {}}};
  auto image = place<UImage>({0, 0, 100, 20});
  image->setMaterial(New<engine::Material>());
  // The bar is added and given its value while the object is inactive, so the value has to be kept
  // until the object wakes.
  image->object()->setActive(false);
  image->object()->add<UIMainPowerSlider>()->SetSlider(0.4f);
  image->object()->setActive(true);
  image->spriteAtlas(atlas);  // the atlas comes after the value
  engine.step();
  // The part's place and size are divided by the texture's 100: 10, 20, 50 and 25 become 0.1, 0.2,
  // 0.5 and 0.25.
  EXPECT_EQ(image->material()->get<engine::Vec4>("_UV"), engine::Vec4(0.1f, 0.2f, 0.5f, 0.25f));
  EXPECT_EQ(image->material()->get<float>("_Progress"), 0.4f);
}

TEST_F(ControlScreen, TheRulesFillADropdown) {
  auto dropdown = place<engine::Graphic>({0, 0, 100, 20})->object()->add<UDropdown>();
  auto caption = place<engine::TextView>({0, 0, 100, 20}, dropdown->object());
  dropdown->caption = caption;
  // The dropdown counts its options from 0 and Lua from 1, hence value + 1: the value 1 picks the
  // second option, "high".
  LuaManager::Instance()->LoadString(R"(
    local dropdown = Client.engine.SceneObject.find("canvas/part"):component("UDropdown")
    dropdown.options = { { text = "low" }, { text = "high" } }
    dropdown.onChanged:Add(function(value) note("quality", dropdown.options[value + 1].text) end)
    dropdown.value = 1
  )");
  EXPECT_EQ(heard(), "quality high; ");
  EXPECT_EQ(caption->text(), "high");
}

// Adds nothing of its own; it lets the same test run for each control type listed below.
template <class Control>
class DropdownItems : public ControlScreen {};
using ItemControls = testing::Types<engine::Button, engine::Toggle, UButton, UToggle>;
TYPED_TEST_SUITE(DropdownItems, ItemControls);

TYPED_TEST(DropdownItems, AFingerPicksOne) {
  // The base class depends on the template's parameter, so its members are found only through
  // this, and its templates need the word template.
  auto dropdown =
      this->template place<engine::Graphic>({0, 100, 100, 20})->object()->template add<UDropdown>();
  auto list = this->template place<engine::Graphic>({0, 0, 100, 100}, dropdown->object())->object();
  auto item = this->template place<engine::Graphic>({0, 0, 100, 20}, list)->object();
  item->template add<TypeParam>();
  list->setActive(false);
  dropdown->list = list;
  dropdown->item = item;
  dropdown->setOptions({{"low", none}, {"high", none}});
  // The list was hidden above; this tap, inside the dropdown's 100 to 120 in height, opens it.
  this->tap({50, 110});
  this->tap({50, 70});  // taps the second item, below the first one
  EXPECT_EQ(dropdown->value(), 1);
  EXPECT_FALSE(dropdown->isOpen());
}

TEST_F(ControlScreen, TheRulesTellHowFarASliderGoes) {
  auto slider = place<engine::Graphic>({0, 0, 100, 20})->object()->add<USlider>();
  LuaManager::Instance()->LoadString(R"(
    local slider = Client.engine.SceneObject.find("canvas/part"):component("USlider")
    slider:setLimits(1, 20)
    slider.whole = true
    slider.value = 15.3
  )");
  // The script asks for 15.3, but whole numbers are switched on, so the glide ends at 15.
  engine.steps(10);
  EXPECT_EQ(slider->value(), 15);
}

TEST_F(ControlScreen, WhatTheRulesWriteIntoAControlShowsAtOnce) {
  auto slider = place<engine::Graphic>({0, 0, 100, 20})->object()->add<USlider>();
  // The script finds the controls by their paths, so each needs a name of its own.
  slider->object()->setName("slider");
  slider->fill = part({0, 0, 10, 20}, slider->object())->transform();
  auto field = place<engine::Graphic>({0, 50, 100, 20})->object()->add<UInputField>();
  field->object()->setName("field");
  auto view = place<engine::TextView>({0, 50, 100, 20}, field->object());
  field->view = view;
  LuaManager::Instance()->LoadString(R"(
    local find = Client.engine.SceneObject.find
    local slider = find("canvas/slider"):component("USlider")
    slider.value = 0.25
    slider.growth = 1
    slider.colors = { normal = Client.engine.Color(0, 1, 0, 1) }
    local field = find("canvas/field"):component("UInputField")
    field.text = "secret"
    field.isPassword = true
    field.manyLines = true
  )");
  // No step runs after the script, so each setter must update the view itself. With growth 1 the
  // fill begins at 1 - 0.25 = 0.75. The six stars show that isPassword also hides a text that was
  // set before it.
  EXPECT_EQ(slider->fill->anchorMin().x, 0.75f) << "it grows to the left";
  EXPECT_EQ(slider->target()->tint(), engine::Color(0, 1, 0, 1));
  EXPECT_EQ(view->text(), "******");
  EXPECT_TRUE(view->wraps());
}

TEST_F(ControlScreen, AFieldTellsWhatIsWrittenAndWhenItIsTouched) {
  auto field = place<engine::Graphic>({0, 0, 100, 20})->object()->add<UInputField>();
  std::string told;
  field->AddListener([&](const std::string& text) { told = text; });
  int touched = 0;
  field->AddOnSelect([&](const engine::PointerEvent&) { ++touched; });
  // The tap gives the field the focus; typed text goes to the field only after that.
  tap({50, 10});
  Input::type("name");
  engine.step();
  EXPECT_EQ(told, "name");
  EXPECT_EQ(touched, 1);
}

TEST_F(ControlScreen, WhatIsSwitchedOffByItsGroupShowsItAndEndsItsWork) {
  auto group = canvas->add<engine::CanvasGroup>();
  auto field = place<engine::Graphic>({0, 0, 100, 20})->object()->add<UInputField>();
  auto dropdown = place<engine::Graphic>({0, 50, 100, 20})->object()->add<UDropdown>();
  dropdown->list = part({0, 100, 100, 20}, dropdown->object());
  dropdown->item = part({0, 100, 100, 20}, dropdown->list.lock());
  tap({50, 10});
  Input::type("a");
  engine.step();
  dropdown->open();
  // Switching the group off must end the typing and close the list, so the "b" is not taken. The
  // colour fades over time, hence the half second before the checks.
  group->active = false;
  Input::type("b");
  engine.steps(5, 0.1);
  EXPECT_EQ(field->text(), "a");
  EXPECT_FALSE(dropdown->isOpen());
  EXPECT_LT(field->target()->tint().a, 1);
  group->active = true;
  engine.steps(5, 0.1);
  EXPECT_EQ(field->target()->tint().a, 1);
}

}  // namespace
}  // namespace client
