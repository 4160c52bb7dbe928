/*
 * Checks how text controls fit words to a rectangle or a rectangle to its words, and how colours,
 * links, face pictures and the letter meshes of numbers behave. The tests place controls on the
 * fixture's canvas, change words, size or visibility, and compare exact geometry. Some results are
 * expected straight after a call and others after engine.step(), so the place of a step is part of
 * what a test checks. Expected sizes come from fixed letters: 10 by 24 at full size, half of that
 * at font size 10.
 */
#include "client/ui/panels/tweens/transform_tweens.h"
#include "client/ui/panels/ui_helper.h"
#include "client/ui/widgets/art_num_text.h"
#include "client/ui/widgets/own_scale.h"
#include "client/ui/widgets/ubutton.h"
#include "client/ui/widgets/ufont_gradient.h"
#include "client/ui/widgets/urect_size_fitter.h"
#include "client/ui/widgets/utext_face.h"
#include "client/ui/widgets/utext_size_fitter.h"
#include "client/ui/widgets/utoggle.h"
#include "engine/device/device.h"
#include "tests/ui/control_screen.h"

namespace client {
namespace {

using namespace Vorn::UI;
using engine::Color;
using engine::HorizontalAlign;

class TextControls : public ControlScreen {
 protected:
  // A text that shrinks: at full size a character is 10 wide, a line 24 high.
  Ref<UText> shrinking(const Rect& rect, bool wraps) {
    // The object is inactive while it is set up, so the text wakes with its limits, wrapping and
    // left pivot already in place.
    Ref<engine::SceneObject> object = part(rect);
    object->setActive(false);
    Ref<UText> text = object->add<UText>();
    text->setAutoSize(true);
    text->setFontSizeLimits(10, 20);
    text->setWraps(wraps);
    object->transform()->setPivot({0, 0.5f});
    object->setActive(true);
    return text;
  }
};

// The fit, the pop-up tween, the press effect and a scale set by hand share one localScale, and
// they have to multiply instead of overwriting each other. Twenty letters need 200 where 100 is
// free, so the fit alone gives 0.5.
TEST_F(TextControls, AShrunkLineStaysSoWhenItPopsUpOrIsPressed) {
  Ref<UText> text = shrinking({0, 0, 100, 30}, false);
  text->setText("twenty letters long.");
  auto scale = [&] { return text->transform()->localScale().x; };
  auto pop = text->object()->add<TweenScale>();
  pop->from = 0;
  pop->to = 1;
  pop->duration = 0.2f;
  pop->Play();
  EXPECT_EQ(scale(), 0);
  // One step brings the tween halfway: 0.5 from the fit times 0.5 from the tween is 0.25.
  engine.step();
  EXPECT_NEAR(scale(), 0.25f, 0.01f);
  // Forty letters need 400, so the fit drops to 0.25 and, with the tween still halfway, the scale
  // to 0.125. No step lies between, so new words must refit at once.
  text->setText("forty letters that say twice as much now");
  EXPECT_NEAR(scale(), 0.125f, 0.01f);
  text->setText("twenty letters long.");
  engine.steps(2);
  EXPECT_FLOAT_EQ(scale(), 0.5f);
  text->object()->add<UButton>();
  // A held button shrinks to 0.95 of its size, here 0.5 * 0.95 = 0.475. On release it must return
  // to the fitted 0.5, not to 1.
  int finger = engine::Input::press({100, 15});
  engine.steps(4);
  EXPECT_NEAR(scale(), 0.475f, 0.001f);
  engine::Input::lift(finger);
  engine.steps(4);
  EXPECT_FLOAT_EQ(scale(), 0.5f);
  // Switching a toggle on gives its graphic the same 0.95 at once, and the effect is gone within
  // four steps.
  auto toggle = place<UToggle>({0, 50, 100, 30});
  toggle->graphic = text;
  toggle->isOn(true);
  EXPECT_NEAR(scale(), 0.475f, 0.001f);
  engine.steps(4);
  EXPECT_FLOAT_EQ(scale(), 0.5f);
  toggle->graphic = none;
  // The own scale of 1.2 times the fit of 0.5 gives 0.6. Fitting anew on reopening must neither
  // drop the 1.2 nor apply the fit twice, which would give 0.3.
  SetOwnScale(*text->transform(), Vec3::one * 1.2f);
  canvas->setActive(false);  // the screen closes and opens again
  canvas->setActive(true);
  EXPECT_FLOAT_EQ(scale(), 0.6f);
}

TEST_F(TextControls, ATextFindsItsWordsOnceAndKeepsLaterOnes) {
  Ref<engine::SceneObject> object = part({0, 0, 100, 20});
  object->setActive(false);
  Ref<UText> text = object->add<UText>();
  // The key is set before the object wakes, since the words are expected right after activation.
  text->LanguageKey = "greeting";
  object->setActive(true);
  EXPECT_EQ(text->text(), "Hello");
  // Words set by hand outlive OnLocalize() as long as the key is the same.
  text->setText("Bye");
  text->OnLocalize();
  EXPECT_EQ(text->text(), "Bye");
  // A changed key is looked up again, so "Bye" goes even though the new key yields no words.
  text->LanguageKey = "missing";
  text->OnLocalize();
  EXPECT_EQ(text->text(), "");
}

TEST_F(TextControls, ALineThatIsTooLongShrinksAboutItsMiddle) {
  Ref<UText> text = shrinking({0, 0, 100, 30}, false);
  // Shrinking moves the pivot from the left edge to the middle and centres the line. The position
  // is noted here to show later that going there and back doesn't shift the rectangle.
  const Vec3 place = text->transform()->position();
  text->setText("twenty letters long.");
  EXPECT_EQ(text->transform()->localScale(), Vec3(0.5f, 0.5f, 0.5f));
  EXPECT_EQ(text->transform()->pivot(), Vec2(0.5f, 0.5f));
  EXPECT_EQ(text->horizontalAlign(), HorizontalAlign::Center);
  text = engine::copy(text->object(), canvas)->get<UText>();  // lists copy their cells like this
  // The copy was taken while the line was shrunk, so it must bring the earlier pivot and alignment
  // along. Judged by its present state alone, it would take the centred ones for its own.
  text->setText("short");
  EXPECT_EQ(text->transform()->localScale(), Vec3::one);
  EXPECT_EQ(text->transform()->pivot(), Vec2(0, 0.5f));
  EXPECT_EQ(text->horizontalAlign(), HorizontalAlign::Left);
  EXPECT_EQ(text->transform()->position(), place);
  text->object()->setActive(false);
  EXPECT_TRUE(text->autoSize());
}

TEST_F(TextControls, ALineFitsTheRoomThatItGetsLater) {
  // The rectangle starts without width, so the words come before there is room for them. Widths of
  // 100, 50 and 200 for a 200 wide line then give 0.5, 0.25 and 1, without a step.
  Ref<UText> text = shrinking({0, 0, 0, 0}, false);
  text->setText("twenty letters long.");
  for (float share : {0.5f, 0.25f, 1.0f}) {
    text->transform()->setSizeDelta({200 * share, 30});
    EXPECT_EQ(text->transform()->localScale(), Vec3(share, share, share));
  }
  // At half the size a letter is 5 wide, so 28 letters take 140 of the 200. At the old size they
  // would take 280 and shrink, so the fit must reckon with the new size.
  text->SetFontSize(engine::toInt(text->fontSize()) / 2);
  text->setText("twenty letters, twice or not");
  EXPECT_EQ(text->transform()->localScale(), Vec3::one);
}

TEST_F(TextControls, AWrappingTextTakesItsLinesOrSmallerLetters) {
  Ref<UText> text = shrinking({0, 0, 100, 50}, true);
  // Fifteen letters are 150 wide and break into two lines, 48 of the 50 high. Wrapping is enough,
  // so auto size goes off and the letters keep their size.
  text->setText("two lines of it");
  EXPECT_TRUE(text->wraps());
  EXPECT_FALSE(text->autoSize());
  EXPECT_EQ(text->transform()->localScale(), Vec3::one);
  // These 57 letters need at least six lines at full size, 144 high, so wrapping alone won't do
  // and auto size comes on.
  text->setText("so much that even the smallest letters need several lines");
  EXPECT_TRUE(text->autoSize());
  text->setText("short");
  EXPECT_FALSE(text->autoSize());
  const int size = engine::toInt(text->fontSize());
  // Size 1 lies below the lower limit of 10. Passing through it must not leave a smaller limit
  // behind once the old size is back.
  for (int next : {1, size}) text->SetFontSize(next);
  text->setText("so much that even the smallest letters need several lines");
  EXPECT_TRUE(text->autoSize()) << "the smallest letters are those of before";
}

TEST_F(TextControls, AWrappingTextInAColumnLooksTheSameWhateverItSaidBefore) {
  Ref<engine::SceneObject> column = part({0, 0, 100, 200});
  auto group = column->add<engine::VerticalGroup>();
  // The column sets both sizes of the text without stretching it, so the 300 by 300 must become
  // 100 by two lines of 24.
  group->setControls(true, true);
  group->setExpands(false, false);
  Ref<UText> text = shrinking({0, 0, 300, 300}, true);
  text->transform()->setParent(column->transform(), false);
  const std::string lines = "two lines of it";  // 150 wide at this size
  for (const char* before : {"", "short", "so much that even the smallest letters need lines"}) {
    // The earlier words get a step of their own, so that their layout is done and could leave a
    // size or scale behind.
    text->setText(before);
    engine.step();
    text->setText(lines);
    engine.step();
    EXPECT_EQ(text->transform()->rect().size(), Vec2(100, 48)) << before;
    EXPECT_EQ(text->transform()->localScale(), Vec3::one) << before;
  }
}

TEST_F(TextControls, ARectangleTakesTheSizeOfItsText) {
  auto text = place<UText>({0, 0, 7, 7});
  text->setFontSize(10);
  text->setText("four");
  text->horizontalFit(UText::FitMode::PreferredSize);
  EXPECT_EQ(text->transform()->rect().size(), Vec2(20, 7));
  text->verticalFit(UText::FitMode::PreferredSize);
  auto bubble = place<UTextSizeFitter>({0, 0, 1, 1});
  bubble->FitterText = text;
  auto line = place<URectSizeFitter>({0, 0, 1, 1});
  line->FitterRect = text->transform();
  // The offset counts on both sides: 50 + 2 * 5 = 60, while the height of 1 is left alone. The
  // bubble adds 20 each way, which makes 70 by 32.
  line->HorizontalOffset = 5;
  text->setText("eight, now");
  engine.step();
  EXPECT_EQ(text->transform()->rect().size(), Vec2(50, 12));
  EXPECT_EQ(bubble->transform()->rect().size(), Vec2(70, 32));
  EXPECT_EQ(line->transform()->rect().size(), Vec2(60, 1));
  text->setText("four");
  bubble->FitterSize();  // the bubble gets its size without waiting for the frame
  EXPECT_EQ(bubble->transform()->rect().size(), Vec2(40, 32));
}

TEST_F(TextControls, WhatFollowsATextInItsRowMakesRoomForIt) {
  Ref<engine::SceneObject> row = part({0, 0, 400, 20});
  row->add<engine::HorizontalGroup>()->setExpands(false, false);
  auto text = place<UText>({0, 0, 7, 20}, row);
  Ref<engine::Transform> next = place<engine::Graphic>({0, 0, 10, 20}, row)->transform();
  text->setFontSize(10);
  // The row is laid out once with the text still 7 wide, so the later fit has to make the row
  // arrange itself anew.
  engine.step();
  // The text is told to fit itself long after it came.
  text->horizontalFit(UText::FitMode::PreferredSize);
  for (const char* words : {"four", "eight, now", "six, no"}) {
    text->setText(words);
    engine.step();
    // The position is that of the neighbour's middle, and the neighbour is 10 wide, hence the 5 at
    // the end. For "four" that is 20 + 5 = 25.
    EXPECT_EQ(next->anchoredPosition().x, 5 * std::strlen(words) + 5);
  }
}

TEST_F(TextControls, ARowInAColumnIsAsWideAsItsTextFromTheFirstFrameOn) {
  Ref<engine::SceneObject> column = part({0, 0, 400, 200}), row = part({0, 0, 7, 20}, column);
  auto group = column->add<engine::VerticalGroup>();
  // The column sets the row's width but not its height. That width has to come up from the text
  // through the row.
  group->setControls(true, false);
  group->setExpands(false, false);
  row->add<engine::HorizontalGroup>()->setExpands(false, false);
  auto text = place<UText>({0, 0, 300, 20}, row);
  text->setFontSize(10);
  text->horizontalFit(UText::FitMode::PreferredSize);
  for (const char* words : {"four", "eight, now", "six, no"}) {
    text->setText(words);
    // Each round has a single step, so a width that arrives one frame late fails. "four" must give
    // 20 at once.
    engine.step();
    EXPECT_EQ(row->transform()->rect().width, 5 * std::strlen(words)) << words;
  }
}

TEST_F(TextControls, AHeightFollowsTheWidthThatATextIsGiven) {
  auto text = place<UText>({0, 0, 100, 7});
  text->setFontSize(10);
  text->verticalFit(UText::FitMode::PreferredSize);
  text->setText("twenty letters long.");
  // A width of 100 holds all twenty letters, 80 holds 16 and breaks before "long.", and 40 holds
  // 8, which leaves a line for each word. The last width shows that the height goes down again.
  for (auto [width, lines] : {std::pair(100.0f, 1), {80, 2}, {40, 3}, {200, 1}}) {
    text->transform()->setSizeDelta({width, 12});
    engine.step();
    EXPECT_NEAR(text->transform()->rect().height, 12 * lines, 1e-3);
  }
}

TEST_F(TextControls, ARectangleTakesTheSizeOfAHiddenTextLater) {
  auto text = place<UText>({0, 0, 7, 7});
  text->setText("four");
  // Size and fit change while the canvas is inactive, so the text has to catch up after it is
  // shown.
  canvas->setActive(false);
  text->SetFontSize(10);
  text->horizontalFit(UText::FitMode::PreferredSize);
  canvas->setActive(true);
  engine.step();
  EXPECT_EQ(text->transform()->rect().size(), Vec2(20, 7));
  // Now the size changes on a visible text whose fit is already set, and the width doubles from 20
  // to 40.
  text->SetFontSize(20);
  engine.step();
  EXPECT_EQ(text->transform()->rect().size(), Vec2(40, 7));
}

TEST_F(TextControls, GrayHidesColoursAndBringsThemBack) {
  auto text = place<UText>({0, 0, 100, 20});
  text->setColor({1, 0.5f, 0, 0.8f});
  text->setHasGradient(true);
  // Ending a gray that never began must leave the gradient as it is.
  text->SetGray(false);
  EXPECT_TRUE(text->hasGradient());
  text->SetGray(true);
  // The second call must not take the gray itself for the colour to come back to. Alpha stays 0.8
  // throughout.
  text->SetGray(true);
  EXPECT_EQ(text->color(), Color(0.67f, 0.67f, 0.67f, 0.8f));
  EXPECT_TRUE(text->ignoresColorTags());
  EXPECT_FALSE(text->hasGradient());
  // The copy comes back to the same colours.
  text = engine::copy(text->object(), canvas)->get<UText>();
  text->SetGray(false);
  EXPECT_EQ(text->color(), Color(1, 0.5f, 0, 0.8f));
  EXPECT_FALSE(text->ignoresColorTags());
  EXPECT_TRUE(text->hasGradient());

  // A fade during gray has to survive it: red, green and blue come from before, alpha from the
  // latest setColor().
  text->SetGray(true);
  Color faded = text->color();
  faded.a = 0.5f;
  text->setColor(faded);
  text->SetGray(false);
  EXPECT_EQ(text->color(), Color(1, 0.5f, 0, 0.5f));
}

TEST_F(TextControls, AGradientShowsOnceTheTextIsNotGray) {
  auto text = place<UText>({0, 0, 100, 20});
  text->SetGray(true);
  // A gradient given during gray is kept back until gray ends. The first two values are red and
  // the last two blue, so a blue bottom left shows which pair lies below.
  UIHelper::SetTextGradientColor(text, "FF0000", "FF0000", "0000FF", "0000FF");
  EXPECT_FALSE(text->hasGradient());
  text->SetGray(false);
  EXPECT_TRUE(text->hasGradient());
  EXPECT_EQ(text->gradient().bottomLeft, Color(0, 0, 1, 1));
  // A text that was never gray shows its gradient at once.
  auto other = place<UText>({0, 0, 100, 20});
  UIHelper::SetTextGradientColor(other, "FF0000", "FF0000", "0000FF", "0000FF");
  EXPECT_TRUE(other->hasGradient());
}

TEST_F(TextControls, LinksAreToldAndPagesOpen) {
  auto text = place<UText>({0, 0, 100, 12});
  text->setFontSize(10);
  // Tags take no room: "hero" spans 0 to 20 and "page", after the space, 25 to 45. The taps at 10
  // and 35 hit a link each, the one at 90 hits neither.
  text->setText("<link=\"hero7\">hero</link> <link=\"https://example.org\">page</link>");
  std::vector<std::string> told;
  text->AddListener([&](const std::string& link) { told.push_back(link); });
  tap({10, 6});
  tap({35, 6});
  tap({90, 6});
  // The web address goes to the device, and the listener must not hear of it.
  EXPECT_THAT(told, ElementsAre("hero7"));
  EXPECT_THAT(engine::device().openedAddresses, ElementsAre("https://example.org"));
}

TEST_F(TextControls, BesideItsLinksALabelClicksItsButton) {
  auto button = place<engine::Graphic>({0, 0, 100, 12})->object()->add<UButton>();
  int clicks = 0;
  button->AddListener([&] { ++clicks; });
  // The label covers its button. A tap on the link, from 0 to 20, stays with the label, while one
  // beside it has to reach the button below.
  auto label = place<UText>({0, 0, 100, 12}, button->object());
  label->setFontSize(10);
  label->setText("<link=\"hero7\">hero</link>");
  tap({10, 6});
  EXPECT_EQ(clicks, 0);
  tap({90, 6});
  EXPECT_EQ(clicks, 1);
}

TEST_F(TextControls, LettersAreFilledWithAPicture) {
  auto text = place<UTextFace>({0, 0, 100, 12});
  text->setFontSize(10);
  text->setText("six on");
  text->SetFaceTexture("pictures/sea");
  load();
  // The horizontal scale follows the width of the words: 30 for six letters gives 0.5, and 60 for
  // twelve gives 1.
  EXPECT_EQ(text->material()->get<float>("_FaceScaleX"), 0.5f);
  EXPECT_EQ(text->material()->get<float>("_FaceScaleY"), 0.5f);
  text->setText("four, or ten");
  engine.step();
  EXPECT_EQ(text->material()->get<float>("_FaceScaleX"), 1);

  // The picture by name is still loading when this one is set directly. Its late arrival in load()
  // must not replace the newer choice.
  Ref<engine::Texture> sea = text->faceTexture;
  text->SetFaceTexture("pictures/land");
  text->SetFaceTexture(sea);  // another material is set before the texture is there
  load();
  EXPECT_EQ(text->faceTexture, sea);
}

TEST_F(TextControls, NumbersSpreadAndColoursRunFromBelow) {
  Ref<engine::Font> font = New<engine::Font>();
  font->glyphs = {{'1', {0, 0, 1, 1}, {10, 32}, {}, 10}};
  auto number = place<ArtNumText>({0, 0, 100, 40});
  // The script assigns a number, not a string. The eight vertices checked below show that it
  // became the two letters "11".
  LuaManager::Instance()->LoadString(
      "Client.engine.SceneObject.find('canvas/part'):component('ArtNumText').text = 11");
  number->setLineSpacing(3.7f);
  // Without a font the step must pass and leave the mesh empty.
  engine.step();
  EXPECT_EQ(number->mesh().vertexCount(), 0);
  number->setFont(font);
  auto gradient = number->object()->add<UFontGradient>();
  gradient->topColor = {200, 100, 0, 255};
  gradient->bottomColor = {0, 0, 0, 55};
  engine.step();
  const auto& vertices = number->mesh().vertices();
  // A letter has four vertices. The line spacing goes between letters with its fraction dropped,
  // so 3.7 counts as 3. From the left edge at -50 the first letter starts at -50 + 3, the second
  // at -50 + 10 + 2 * 3.
  ASSERT_EQ(vertices.size(), 8u);
  EXPECT_EQ(vertices[0].position.x, -50 + 3);
  EXPECT_EQ(vertices[4].position.x, -50 + 10 + 6);
  EXPECT_EQ(vertices[0].color, (engine::Color32{0, 0, 0, 55}));
  EXPECT_EQ(vertices[1].color, (engine::Color32{200, 100, 0, 255}));
  // The gradient's own alpha of 255 must not make a faded number visible again.
  number->setColor({1, 1, 1, 0});  // a fade has made the number invisible
  engine.step();
  EXPECT_EQ(number->mesh().vertices()[1].color.a, 0);
  // Spacing is counted from the start of a line, so the second 1 stands at the same x as the
  // first.
  number->setText("1\n1");
  engine.step();
  EXPECT_EQ(number->mesh().vertices()[4].position.x, -50 + 3);
  // The font has no glyph for the space, yet the space keeps its four vertices. Corners 4 and 6
  // coincide, so its quad is empty.
  number->setText("1 1");
  engine.step();
  EXPECT_EQ(number->mesh().vertices()[4].position, number->mesh().vertices()[6].position);
}

}  // namespace
}  // namespace client
