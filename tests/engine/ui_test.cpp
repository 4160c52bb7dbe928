/*
 * Drives the engine's user interface, picture readers and animators from the outside and compares
 * what they then hold with numbers worked out by hand. The screen tests share one pattern: they
 * place components under a common root canvas, queue input or change properties, let one or more
 * frames pass and then read meshes, rectangles, values or counters. The order matters, because
 * input and most layout take effect only when a frame is stepped, while some getters and forced
 * rebuilds answer at once. Rectangles and taps use the same coordinates with the origin at the
 * lower left, so a tap position can be checked against the rectangles placed before it. The text
 * measuring and picture tests need no screen and call their functions directly.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <zlib.h>

#include "engine/base/record.h"
#include "engine/device/device.h"
#include "engine/frame/input.h"
#include "engine/frame/time.h"
#include "engine/graphics/picture.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/event_trigger.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/text.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

// A screen with its lower left corner at 0, 0.
class UiTestScreen : public EngineTest {
 protected:
  // The canvas object already exists here, since its member initializer runs before this body.
  // Without the Canvas component the object would be a bare parent for what the tests place.
  UiTestScreen() { canvas->add<Canvas>(); }

  // Makes an object that covers the given rectangle and returns the new component on it. The
  // rectangle is in world coordinates even if a parent is given, because the position is set in
  // the world and not relative to the parent.
  template <class T>
  Ref<T> place(const Rect& rect, const Ref<SceneObject>& parent = none) {
    // Without a parent the object goes directly under the root canvas.
    Ref<SceneObject> object = createObject("part", parent ? parent : canvas);
    object->transform()->makeRect();
    // The size delta equals the size as long as both anchors lie on one point; a test that spreads
    // the anchors has to set its own delta.
    object->transform()->setSizeDelta(rect.size());
    Vec2 center = rect.center();
    // The position is that of the pivot, so the center is used: {0, 0, 100, 50} puts it at 50, 25.
    object->transform()->setPosition({center.x, center.y, 0});
    // The component comes last and so finds the rectangle at its final size; a counter of resizes
    // in it begins at 0.
    return object->add<T>();
  }
  // Press and lift are seen in two separate frames, as with a real finger. Whatever a tap causes
  // has happened by the time this returns.
  void tap(const Vec2& at) {
    int finger = Input::press(at);
    engine.step();
    Input::lift(finger);
    engine.step();
  }

  // Tests add scalers and groups to this object or switch it off, which then affects what was
  // placed under it.
  Ref<SceneObject> canvas = createObject("canvas");
};

// Graphics

class Counted : public Graphic {
 public:
  int built = 0, resized = 0;

 protected:
  // Counts the call and then leaves the work to the base class, so the mesh under test is the
  // ordinary one.
  void buildMesh(VertexHelper& mesh) override {
    ++built;
    Graphic::buildMesh(mesh);
  }
  void onResize() override {
    ++resized;
    Graphic::onResize();
  }
};
// Flips a finished mesh about the pivot, since vertex positions are relative to it. Taking the
// mesh as triangles gives up shared corners: a rectangle of 4 vertices comes back with 6.
class Mirror : public MeshEffect {
 public:
  void modifyMesh(VertexHelper& mesh) override {
    auto triangles = mesh.takeTriangles();
    for (UiVertex& vertex : triangles) vertex.position.x *= -1;
    mesh.setTriangles(std::move(triangles));
  }
};

// Checks that changes are gathered until the next frame, and that frames without a change build
// nothing.
TEST_F(UiTestScreen, AMeshIsBuiltOnceAFrameWhenSomethingChanged) {
  auto graphic = place<Counted>({0, 0, 100, 50});
  engine.step();
  EXPECT_EQ(graphic->built, 1);
  EXPECT_EQ(graphic->mesh().vertexCount(), 4);
  graphic->setColor({1, 0, 0, 1});
  graphic->transform()->setSizeDelta({200, 50});
  // The same size a second time is no resize, so the count below is 1. It is read before a frame
  // passes, which shows that the resize is told at once while the mesh waits.
  graphic->transform()->setSizeDelta({200, 50});
  EXPECT_EQ(graphic->resized, 1);
  engine.steps(3);
  // The color and the size changed together and three frames passed, yet only one build was added
  // to the first.
  EXPECT_EQ(graphic->built, 2);
  // Vertex 2 is the upper right corner: half of 200 and half of 50 away from the pivot in the
  // middle.
  EXPECT_EQ(graphic->mesh().vertices()[2].position, Vec3(100, 25, 0));
  EXPECT_EQ(graphic->mesh().vertices()[0].color, (Color32{255, 0, 0, 255}));
  // With the pivot in the lower left corner the same vertex lies the full 200 and 50 away.
  graphic->transform()->setPivot({0, 0});
  engine.step();
  EXPECT_EQ(graphic->mesh().vertices()[2].position, Vec3(200, 50, 0));
  // The pivot returns to the middle before the effect is added, so that the mirrored numbers are
  // measured from the center again.
  graphic->transform()->setPivot({0.5f, 0.5f});

  graphic->object()->add<Mirror>();
  engine.step();
  EXPECT_EQ(graphic->mesh().vertexCount(), 6);
  // The first corner was at -100, -25; only its x changes sign.
  EXPECT_EQ(graphic->mesh().vertices()[0].position, Vec3(100, -25, 0));
}

// A frame lasts a tenth of a second here unless a test passes another duration, so ten frames
// complete the fade of one second.
TEST_F(UiTestScreen, AFadeFollowsUnscaledTimeAndTheLatestWins) {
  auto graphic = createObject("plain", canvas)->add<Graphic>();
  // The object was created plain; adding a graphic is enough to give it a rectangle.
  EXPECT_TRUE(graphic->transform()->isRect());
  Time::setScale(0);
  graphic->fadeAlpha(0.5f, 10);
  // This replaces the fade begun just before it. After five frames the alpha is halfway from 1 to
  // 0; the slower fade to 0.5 would still be at 0.975.
  graphic->fadeAlpha(0, 1);
  engine.steps(5);
  EXPECT_NEAR(graphic->alpha(), 0.5f, 1e-3);
  // Eleven frames in all go past the end of the fade, where the value has to be exactly the
  // target.
  engine.steps(6);
  EXPECT_EQ(graphic->alpha(), 0);
}

TEST_F(UiTestScreen, SlicedAndFilledImages) {
  Ref<Sprite> sprite = New<Sprite>();
  sprite->rect = {0, 0, 30, 30};
  sprite->border = {10, 10, 10, 10};
  auto image = place<Image>({0, 0, 100, 100});
  image->setSprite(sprite);
  image->setType(Image::Type::Sliced);
  engine.step();
  // The borders cut the picture into 3 x 3 parts of 4 vertices each.
  EXPECT_EQ(image->mesh().vertexCount(), 36);
  // The upper right corner of the first part: the left and lower edges are at -50, and the border
  // adds 10.
  EXPECT_EQ(image->mesh().vertices()[2].position, Vec3(-40, -40, 0));
  image->setType(Image::Type::Tiled);
  engine.step();
  // The middle of the sprite is 10 x 10 and the space inside the borders 80 x 80, so 64 tiles fill
  // it. Four edges of 8 tiles and 4 corners bring the count to 100.
  EXPECT_EQ(image->mesh().vertexCount(), 4 * 10 * 10);
  image->setType(Image::Type::Filled);
  image->setFillMethod(Image::FillMethod::Radial90);
  image->setFillAmount(0.5f);
  engine.step();
  ASSERT_EQ(image->mesh().vertexCount(), 3);  // half of the square, above its diagonal
  EXPECT_LT(distance(image->mesh().vertices()[1].position, Vec3(50, 50, 0)), 1e-3f);
  EXPECT_LT(distance(image->mesh().vertices()[2].position, Vec3(-50, 50, 0)), 1e-3f);
  image->setNativeSize();
  // The native size is that of the sprite's rectangle, not of the image that was placed.
  EXPECT_EQ(image->transform()->rect().size(), Vec2(30, 30));
}

// A scaler on the root keeps the width at 1920 units whatever the screen's width, and the height
// follows: 1080 units on 960 x 540, 360 on 2880 x 540. The scaler on the inner canvas must add
// nothing, or the panel would be scaled twice.
TEST_F(UiTestScreen, TheTopmostCanvasFollowsTheScreen) {
  device().screen = {960, 540};
  Ref<SceneObject> panel = createObject("panel", canvas);
  panel->add<Canvas>();
  for (const auto& object : {canvas, panel}) object->add<CanvasScaler>();
  for (int width : {960, 2880}) {
    device().screen.x = width;
    engine.step();
    Rect rect = canvas->transform()->rect();
    EXPECT_EQ(rect.size(), Vec2(1920, 1920 * 540.0f / width));
    // The lower left corner stays at the world's origin at either width, so screen positions and
    // world positions keep agreeing.
    EXPECT_EQ(canvas->transform()->toWorld({rect.x, rect.y}), Vec3());
    EXPECT_EQ(panel->transform()->localScale(), Vec3::one);
  }
}

TEST_F(UiTestScreen, TheDesignFitsByItsWidthOrByItsHeight) {
  using Fit = CanvasScaler::Fit;
  auto scaler = canvas->add<CanvasScaler>();
  // With a match of 1 the first case goes by the height alone; with 0 it would go by the width.
  scaler->match = 1;
  struct Case {
    Fit fitting;
    Vec2i screen;
    Vec2 size;
  };
  // The sizes follow from a design of 1920 x 1080. On 960 x 1080 the ratios are 0.5 and 1: Smaller
  // scales by 0.5 and gets 1920 x 2160 units, Larger scales by 1 and gets 960 x 1080. On 3840 x
  // 1080 they are 2 and 1, so Smaller gets 3840 x 1080 and Larger 1920 x 540.
  for (const Case& one :
       {Case{Fit::Between, {960, 1080}, {960, 1080}}, Case{Fit::Smaller, {960, 1080}, {1920, 2160}},
        Case{Fit::Smaller, {3840, 1080}, {3840, 1080}}, Case{Fit::Larger, {960, 1080}, {960, 1080}},
        Case{Fit::Larger, {3840, 1080}, {1920, 540}}}) {
    scaler->fitting = one.fitting;
    device().screen = one.screen;
    engine.step();
    EXPECT_EQ(canvas->transform()->rect().size(), one.size);
  }
}

TEST_F(UiTestScreen, ACanvasWithoutAScalerHasAUnitForEachPixel) {
  device().screen = {960, 540};
  Ref<SceneObject> panel = createObject("panel");
  panel->transform()->makeRect();
  panel->transform()->setAnchorMin({0, 0});
  panel->transform()->setAnchorMax({1, 1});
  // A canvas at the top ignores this margin and takes the whole screen. It must not be lost,
  // though, since it counts again once the panel has a parent.
  panel->transform()->setSizeDelta({-100, 0});
  panel->add<Canvas>();
  engine.step();
  for (const auto& object : {canvas, panel}) {
    EXPECT_EQ(object->transform()->rect().size(), Vec2(960, 540));
    EXPECT_EQ(object->transform()->worldCorners()[0], Vec3());
  }
  // On another canvas the panel is as large as it was made.
  panel->transform()->setParent(canvas->transform(), false);
  // The panel spans its parent's 960 units less the 100 of its size delta. This holds at once
  // after the change of parent, and the next frame must not stretch it to the screen again.
  EXPECT_EQ(panel->transform()->rect().size(), Vec2(860, 540));
  engine.step();
  EXPECT_EQ(panel->transform()->rect().size(), Vec2(860, 540));
}

// Layout

TEST_F(UiTestScreen, AColumnFitsItselfToItsTexts) {
  auto column = place<VerticalGroup>({0, 0, 300, 10});
  column->setSpacing(5);
  column->setPadding({10, 10, 1, 2});
  column->setControls(true, true);
  column->object()->add<ContentFitter>()->setFit(ContentFitter::Fit::Preferred,
                                                 ContentFitter::Fit::Preferred);
  std::vector<Ref<TextView>> texts;
  for (int i = 0; i < 3; ++i) {
    texts.push_back(createObject("text", column->object())->add<TextView>());
    texts.back()->setFontSize(10);
    texts.back()->setText("four");
  }
  engine.step();
  EXPECT_EQ(column->transform()->rect().size(), Vec2(40, 3 * 12 + 2 * 5 + 3));
  EXPECT_EQ(texts[1]->transform()->rect().size(), Vec2(20, 12));
  texts[0]->setText("eight, now");
  // A longer text and a removed one change both directions: ten characters give 50 + 20 in width,
  // and two lines with one gap give 32 in height.
  destroy(texts[2]->object());
  engine.steps(2);
  EXPECT_EQ(column->transform()->rect().size(), Vec2(70, 2 * 12 + 5 + 3));
  // No layout may be left waiting, or the interface would be laid out again although nothing
  // changed.
  EXPECT_TRUE(takeLayoutMarks().empty());
}

TEST_F(UiTestScreen, AColumnMakesRoomForTextsThatFitThemselves) {
  auto column = place<VerticalGroup>({0, 0, 300, 300});
  // The column neither stretches its texts nor sets their sizes; it only places them, while each
  // text finds its own height.
  column->setExpands(false, false);
  std::vector<Ref<TextView>> texts;
  for (int i = 0; i < 2; ++i) {
    texts.push_back(place<TextView>({0, 0, 20, 10}, column->object()));
    texts[i]->setFontSize(10);
    texts[i]->setText("four");
    texts[i]->object()->add<ContentFitter>()->setFit(ContentFitter::Fit::Free,
                                                     ContentFitter::Fit::Preferred);
  }
  engine.step();
  // The first text takes one line of 12 and the second has its center 6 below that.
  EXPECT_EQ(texts[1]->transform()->anchoredPosition().y, -18);
  texts[0]->setText("four five six");
  rebuildNow(texts[0]->transform());  // alone: the column still has to follow
  engine.step();
  // At a width of 20 the three words need three lines, 36 in all, and 6 more lead to the second
  // center.
  EXPECT_EQ(texts[1]->transform()->anchoredPosition().y, -42);
  texts[0]->setText("four");
  // Rebuilding from the column also fits the text inside it, so the position is right without a
  // frame.
  rebuildNow(column->transform());
  EXPECT_EQ(texts[1]->transform()->anchoredPosition().y, -18);
  EXPECT_TRUE(takeLayoutMarks().empty());  // the frame need not do it again
}

TEST_F(UiTestScreen, ATextTakenOutOfAGridFitsItselfAgain) {
  auto grid = place<GridGroup>({0, 0, 300, 300});
  auto text = place<TextView>({0, 0, 20, 10}, grid->object());
  text->setFontSize(10);
  text->setText("four");
  text->object()->add<ContentFitter>()->setFit(ContentFitter::Fit::Preferred,
                                               ContentFitter::Fit::Free);
  engine.step();
  // While it is in the grid the cell's width of 100 wins over the fitter, which would ask for 20.
  EXPECT_EQ(text->transform()->rect().width, 100);
  // Nothing about the text itself changes here, so leaving the group has to be reason enough to
  // fit it again.
  text->transform()->setParent(canvas->transform());
  engine.step();
  EXPECT_EQ(text->transform()->rect().width, 20);
}

// Two cells and a gap take 210 of the 250 units, a third would need 320. Five cells therefore
// stand in three rows.
TEST_F(UiTestScreen, AGridTakesAsManyColumnsAsFit) {
  auto grid = place<GridGroup>({0, 0, 250, 400});
  grid->setCellSize({100, 50});
  grid->setSpacing({10, 10});
  std::vector<Ref<Transform>> cells;
  for (int i = 0; i < 5; ++i) cells.push_back(createObject("cell", grid->object())->transform());
  for (auto& cell : cells) cell->makeRect();
  engine.step();
  // The fourth cell is the second of the second row: x is 110 + 50 and y is 60 + 25 below the top.
  EXPECT_EQ(cells[3]->anchoredPosition(), Vec2(160, -85));
  // Three rows of 50 with two gaps of 10, whatever height the grid really has.
  EXPECT_EQ(grid->preferredHeight(), 170);
  grid->setAlign(Align::Left);
  grid->transform()->setSizeDelta({250, 100});  // high enough for one of the three rows
  engine.step();
  // Only the row that fits counts when the rows are centered: 50 in a height of 100 begins 25
  // below the top and has its center at 50. The third row is two steps of 60 further down and
  // hangs out of the grid.
  EXPECT_EQ(cells[0]->anchoredPosition(), Vec2(50, -50));
  EXPECT_EQ(cells[4]->anchoredPosition(), Vec2(50, -170));
  grid->setCellSize({0, 0});  // cells without a size make no endless row
  grid->setSpacing({0, 0});
  engine.step();
  EXPECT_EQ(cells[3]->rect().size(), Vec2(0, 0));
}

// Has the group around it laid out anew whenever it gets another size.
class Mover : public Component, public ResizeHandler {
 public:
  // The parent is rebuilt immediately, not marked for later, so a group that is just handing out
  // sizes is entered again before it has placed its remaining entries.
  void onResize() override { rebuildNow(transform()->parent()); }
};

// Both groups must survive being entered again and still finish with the right places: three
// entries of 100 in a height of 300 put the last center at 250 below the top.
TEST_F(UiTestScreen, AnEntryMayHaveItsPageLaidOutAnewAsItGetsItsSize) {
  auto column = place<VerticalGroup>({0, 0, 300, 300});
  column->setControls(true, true);
  for (Ref<LayoutGroup> page :
       {Ref<LayoutGroup>(column), Ref<LayoutGroup>(place<GridGroup>({0, 0, 100, 300}))}) {
    Ref<Transform> last;
    for (int i = 0; i < 3; ++i) last = place<Mover>({0, 0, 10, 10}, page->object())->transform();
    engine.step();
    EXPECT_EQ(last->rect().height, 100);
    EXPECT_EQ(last->anchoredPosition().y, -250);
  }
}

TEST_F(UiTestScreen, AGridStoredWithoutColumnsHasOne) {
  // The count comes straight from the stored data and bypasses any setter, so the grid itself has
  // to cope with the zero.
  auto grid = fromJson<GridGroup>(R"({"constraint": "FixedColumns", "constraintCount": 0})");
  Ref<SceneObject> holder = place<Graphic>({0, 0, 300, 300})->object();
  holder->attach(grid);
  for (int i = 0; i < 3; ++i) place<Graphic>({0, 0, 10, 10}, holder);
  engine.step();
  // One column makes three rows of the default height of 100. Taking the zero literally would mean
  // a division by zero or no columns at all.
  EXPECT_EQ(grid->preferredHeight(), 300);
}

// The axis may be stored as its name or as its number; both have to read as the same value.
TEST_F(UiTestScreen, AStoredGridNamesTheAxisThatItFillsFirst) {
  EXPECT_EQ(fromJson<GridGroup>(R"({"startAxis": "Vertical"})")->startAxis(), Axis::Vertical);
  EXPECT_EQ(fromJson<GridGroup>(R"({"startAxis": 1})")->startAxis(), Axis::Vertical);
}

// Sizes travel down here: the text fits itself, the frame and the row stretch with it, and the row
// then has to move its icon although nobody touched the row.
TEST_F(UiTestScreen, ARowFollowsAFrameThatStretchesWithAText) {
  auto text = place<TextView>({0, 0, 10, 10});
  text->setFontSize(10);
  text->object()->add<ContentFitter>()->setFit(ContentFitter::Fit::Preferred,
                                               ContentFitter::Fit::Free);
  Ref<SceneObject> inside = text->object();
  for (const char* name : {"frame", "row"}) {
    inside = createObject(name, inside);
    inside->transform()->makeRect();
    // Anchors in opposite corners and a size delta of 0 make each object exactly as large as the
    // one around it.
    inside->transform()->setAnchorMin({0, 0});
    inside->transform()->setAnchorMax({1, 1});
    inside->transform()->setSizeDelta({0, 0});
  }
  auto row = inside->add<HorizontalGroup>();
  row->setAlign(Align::Right);
  row->setExpands(false, false);
  auto icon = place<Graphic>({0, 0, 10, 10}, inside);
  text->setText("four");
  engine.steps(2);
  // The row is 20 wide, so its right edge is 10 from the center and the icon's center half its
  // width of 10 before that.
  EXPECT_EQ(icon->transform()->localPosition().x, 5);
  text->setText("eight, now");
  engine.steps(2);
  // With ten characters the row is 50 wide: 25 less 5.
  EXPECT_EQ(icon->transform()->localPosition().x, 20);
  EXPECT_TRUE(takeLayoutMarks().empty());
}

// Text

TEST(MeasureText, BreaksAtBlanksAndBesideWideCharacters) {
  struct Case {
    const char* text;
    float width;
    Vec2 size;  // size of the text at font size 10
  };
  // An endless width means that only line breaks in the text itself end a line.
  constexpr float endless = std::numeric_limits<float>::infinity();
  // A narrow character is half the font size wide, a wide one the full size, and a line is 12
  // high. Tags take no room, but a lone "<" counts as a character. "one two" measures 35 because
  // the blank at the break is dropped. A word of 11 letters in a width of 25 is cut into lines of
  // 5, 5 and 1. "ab" and a wide character would need 20, so with 15 the line breaks between them.
  for (const Case& one : {Case{"", endless, {0, 0}},
                          {"four", endless, {20, 12}},
                          {"<color=#ff0000>four</color>", endless, {20, 12}},
                          {"1 < 2", endless, {25, 12}},
                          {"two\nlines", endless, {25, 24}},
                          {"one two three", 40, {35, 24}},
                          {"unbreakable", 25, {25, 36}},
                          {"\u4e2d\u6587\u5b57", 25, {20, 24}},
                          {"ab\u4e2d", 15, {10, 24}}}) {
    EXPECT_EQ(measureText(one.text, 10, one.width), one.size) << one.text;
  }
}

TEST_F(UiTestScreen, ATextShrinksToItsRectangleAndKnowsItsLinks) {
  auto text = place<TextView>({0, 0, 100, 24});
  text->setText("go <link=\"home\">there</link> now");
  text->setAutoSize(true);
  text->setFontSizeLimits(5, 40);
  // At size 16 the 12 visible characters take 96 of the 100 units; at 17 they would take 102 and
  // wrap, and two such lines don't fit into a height of 24.
  EXPECT_EQ(text->drawnFontSize(), 16);  // 12 characters in 100, in one line
  text->setAutoSize(false);
  text->setFontSize(10);
  EXPECT_EQ(text->links().at(0).id, "home");
  EXPECT_EQ(text->links().at(0).text, "there");
  // At size 10 the link covers x from 15 to 40 in the upper line, which reaches from 12 to 24. The
  // point at x 2 lies on "go" before it.
  EXPECT_EQ(text->linkAt({17, 20}), 0);
  EXPECT_EQ(text->linkAt({2, 20}), -1);
  // Blanks get no vertices: 12 characters less 2 blanks leave 10 drawn ones.
  EXPECT_EQ(text->mesh().vertexCount(), 4 * 10);
}

TEST_F(UiTestScreen, ATextWithoutRoomEndsWithItsFirstCharacters) {
  auto text = place<TextView>({0, 0, 25, 24});  // five halves of the font size
  text->setFontSize(10);
  text->setWraps(false);
  text->setText("\u738b\u56fd\u76df2");  // three wide characters and a narrow one
  auto shown = [&](TextOverflow overflow) {
    text->setOverflow(overflow);
    std::u32string shown;
    for (const TextCharacter& character : text->characters()) shown += character.code;
    return shown;
  };
  // Two wide characters take 20 of the 25 units and the third would reach 30.
  EXPECT_EQ(shown(TextOverflow::Truncate), U"\u738b\u56fd");
  // The ellipsis needs room of its own, so one more character has to go than with plain
  // truncation.
  EXPECT_EQ(shown(TextOverflow::Ellipsis), U"\u738b\u2026");
  text->transform()->setSizeDelta({25, 12});  // room for one line
  // The text is exactly as wide as its rectangle, 5 + 10 + 10. Blanks and line breaks after it
  // show nothing and so must not count as cut off text, although they would wrap or begin a new
  // line.
  for (const char* end : {"", " ", "\n", " \n "}) {
    text->setText(std::string("2\u738b\u56fd") + end);
    EXPECT_EQ(shown(TextOverflow::Ellipsis), U"2\u738b\u56fd");
  }
}

// Controls

TEST_F(UiTestScreen, AButtonClicksWhileItAnswers) {
  auto button = place<Image>({0, 0, 100, 100})->object()->add<Button>();
  int clicks = 0;
  button->onClick.add([&] { ++clicks; });
  auto group = canvas->add<CanvasGroup>();
  tap({50, 50});
  EXPECT_EQ(clicks, 1);
  // A tap also selects the button, and the selection stays after the finger is gone.
  EXPECT_EQ(button->state(), Selectable::State::Selected);
  group->active = false;
  tap({50, 50});
  EXPECT_EQ(clicks, 1);
  group->active = true;
  // A group that blocks no pointers lets the tap pass by what it holds, so this is a second way to
  // keep the button silent.
  group->blocksPointers = false;
  tap({50, 50});
  EXPECT_EQ(clicks, 1);
  // A disabled group has no say any more. Its blocksPointers is still false at this point, and the
  // click gets through all the same.
  group->setEnabled(false);
  tap({50, 50});
  EXPECT_EQ(clicks, 2);
  button->setInteractable(false);
  tap({50, 50});
  EXPECT_EQ(clicks, 2);
}

TEST_F(UiTestScreen, WhatAListHasScrolledOutOfItsWindowTakesNoTaps) {
  auto window = place<Image>({0, 0, 100, 100})->object();
  window->add<ClipArea>();
  auto button = createObject("entry", window)->add<Button>();
  button->object()->add<Image>();
  // The entry is centered in its window and reaches from -100 to 200, so a tap at a height of 150
  // is on the button but outside the window.
  button->transform()->setSizeDelta({100, 300});
  int clicks = 0;
  button->onClick.add([&] { ++clicks; });
  tap({50, 50});
  EXPECT_EQ(clicks, 1);
  tap({50, 150});
  EXPECT_EQ(clicks, 1);
  auto over = button->object()->add<Canvas>();  // an open dropdown has a canvas like this one
  // A canvas that sorts itself is not cut by the window around its object, so the same tap now
  // arrives.
  over->ownSorting = true;
  tap({50, 150});
  EXPECT_EQ(clicks, 2);
}

TEST_F(UiTestScreen, ASliderFollowsTheFinger) {
  auto slider = place<Image>({0, 0, 100, 20})->object()->add<Slider>();
  slider->setLimits(0, 10);
  slider->setWhole(true);
  float told = -1;
  slider->onChanged.add([&](float value) { told = value; });
  int finger = Input::press({32, 10});
  engine.step();
  // Without a handle the value follows the finger's place: 32 of 100 is 3.2, rounded to 3.
  EXPECT_EQ(slider->value(), 3);
  Input::move(finger, {300, 10});
  engine.step();
  // Far beyond the right end the value stops at the upper limit.
  EXPECT_EQ(told, 10);

  auto ring = place<Image>({0, 0, 100, 20}, slider->object());
  ring->setType(Image::Type::Filled);
  slider->fill = ring->transform();
  slider->setValue(5);
  // A filled image shows the value by its fill amount, 5 of 10, and keeps its width.
  EXPECT_EQ(ring->fillAmount(), 0.5f);
  EXPECT_EQ(ring->transform()->rect().width, 100);

  slider->setLimits(1.5f, 4.6f);
  // The old value 5 is above the new limit, and rounding 4.6 would give 5 again. A whole slider
  // has to stop at the largest whole number inside its limits.
  EXPECT_EQ(slider->value(), 4);
  slider->setValue(0);
  // Likewise at the lower end: the smallest whole number not below 1.5.
  EXPECT_EQ(slider->value(), 2);
}

TEST_F(UiTestScreen, ASliderTakesEachStepAndLeavesTheRestToItsList) {
  auto area = place<Image>({0, 0, 100, 100})->object()->add<ScrollArea>();
  // The content reaches from -200 to 100, so 200 units are hidden below the window and the list
  // begins at its top, position 1.
  area->content = place<Graphic>({0, -200, 100, 300}, area->object())->transform();
  int clicks = 0, changes = 0;
  auto row = area->content->object()->add<Button>();
  row->onClick.add([&] { ++clicks; });
  auto slider = place<Image>({0, 40, 100, 20}, row->object())->object()->add<Slider>();
  slider->handle = place<Image>({0, 40, 10, 20}, slider->object())->transform();
  // The handle starts from its anchored origin, so that the value alone decides where it stands.
  slider->handle->setAnchoredPosition({});
  slider->setLimits(0, 10);
  slider->setValue(3);
  slider->onChanged.add([&](float) { ++changes; });
  auto drag = [&](Vec2 from, Vec2 to) {
    int finger = Input::press(from);
    engine.step();
    Input::move(finger, to);
    engine.step();
    Input::lift(finger);
    engine.step();
  };
  drag({32, 50}, {32, 57});  // a drag across the slider's direction
  EXPECT_EQ(changes, 0);
  drag({32, 50}, {35, 50});
  // The press at 32 is beside the exact place of value 3 but doesn't make the value jump. Only the
  // movement of 3 in 100 counts, which adds 0.3.
  EXPECT_NEAR(slider->value(), 3.3f, 1e-3);
  // Neither press nor lift told a change, only the movement did.
  EXPECT_EQ(changes, 1);
  // A drag that begins above the row's button is no click on it.
  EXPECT_EQ(clicks, 0);
  EXPECT_NEAR(area->position().y, 1, 1e-3);
  slider->setInteractable(false);  // the slider only shows how far something is
  drag({32, 30}, {32, 60});
  // The finger moves 30 units against the 200 hidden ones, so the position can fall by as much as
  // 0.15.
  EXPECT_LT(area->position().y, 0.95f);
  EXPECT_EQ(changes, 1);
}

// Covers listeners that change the very value they are told about.
TEST_F(UiTestScreen, AllListenersEndWithTheValueThatAControlHas) {
  auto slider = createObject("slider", canvas)->add<Slider>();
  slider->setLimits(0, 100);
  std::vector<float> told;
  slider->onChanged.add([&](float value) { slider->setValue(std::round(value / 10) * 10); });
  slider->onChanged.add([&](float value) { told.push_back(value); });
  slider->setValue(52);
  // The first listener sets 50 while 52 is still being told. That second round has to wait until
  // the first is through; otherwise the other listener would hear 50 before 52 and end with a
  // stale value.
  EXPECT_EQ(told, (std::vector<float>{52, 50}));

  auto toggle = createObject("toggle", canvas)->add<Toggle>();
  // Each answer flips the toggle again, so the values never settle as the slider's do.
  toggle->onChanged.add([&](bool on) { toggle->setOn(!on); });
  EXPECT_THROW(toggle->setOn(true), Error);  // an endless chain of answers is broken off
}

TEST_F(UiTestScreen, AnElasticListSpringsBackAndAClampedOneStays) {
  auto area = place<Image>({0, 0, 100, 100})->object()->add<ScrollArea>();
  auto list = place<Graphic>({0, 0, 100, 300}, area->object());
  area->content = list->transform();
  for (auto [movement, beyond] :
       {std::pair{ScrollArea::Movement::Elastic, true}, {ScrollArea::Movement::Clamped, false}}) {
    area->movement = movement;
    area->setPosition({0, 0});
    int finger = Input::press({50, 10});
    engine.step();
    Input::move(finger, {50, 90});
    engine.step();
    // Position 0 is the lower end. Pulling the list up by 80 from there gives a negative position,
    // which only the elastic list allows while the finger holds it.
    EXPECT_EQ(area->position().y < -0.01f, beyond);
    Input::lift(finger);
    // Three seconds are enough for the elastic list to spring back; the clamped one was never
    // away.
    engine.steps(30);
    EXPECT_NEAR(area->position().y, 0, 1e-3);
  }
  Input::turnWheel({50, 50}, {0, 1});
  // The step may still be set after the wheel was turned, because the turn is handled in the next
  // frame. One turn moves 20 of the 200 hidden units, a position of 0.1.
  area->wheelStep = 20;
  engine.step();
  EXPECT_NEAR(area->position().y, 0.1f, 1e-3);
  // A frame of no duration must neither apply the turn again nor disturb the position.
  engine.step(0);
  EXPECT_NEAR(area->position().y, 0.1f, 1e-3);

  list->transform()->setSizeDelta({50, 50});
  // Only its scale makes the list larger than its window.
  list->transform()->setLocalScale({4, 4, 1});
  area->setPosition({0, 0});
  engine.steps(10);
  // At four times its size the list is 200 high in a window of 100, so it has two ends. It has to
  // rest at both; measured without its scale it would seem to fit and have nowhere to scroll.
  EXPECT_NEAR(area->position().y, 0, 1e-3);
  area->setPosition({0, 1});
  engine.steps(10);
  EXPECT_NEAR(area->position().y, 1, 1e-3);
}

TEST_F(UiTestScreen, AListStandsStillWhileAFingerIsOnItsBar) {
  auto area = place<Image>({0, 0, 100, 100})->object()->add<ScrollArea>();
  area->content = place<Graphic>({0, 0, 100, 3000}, area->object())->transform();
  auto bar = place<Image>({200, 0, 20, 100})->object()->add<Scrollbar>();
  bar->handle = place<Image>({200, 0, 20, 100}, bar->object())->transform();
  bar->growth = Growth::Up;
  area->verticalBar = bar;
  area->setPosition({0, 0.5f});
  engine.step();
  area->setSpeed({0, 500});
  engine.step();
  // At a speed of 500 a frame moves the list by up to 50 of the 2900 hidden units, about 0.017,
  // clearly past the tolerance.
  EXPECT_LT(area->position().y, 0.499f);
  const Vec3 handle = bar->handle->position();
  // The press hits the middle of the handle, so what is tested is the holding and not a jump to
  // another place.
  int finger = Input::press({handle.x, handle.y});
  engine.step();
  // The position is taken after the frame that saw the press. From then on the speed left over
  // from before must not move the list.
  const float before = area->position().y;
  engine.steps(5);
  EXPECT_EQ(area->position().y, before);
  Input::lift(finger);
}

TEST_F(UiTestScreen, AFieldTakesWhatTheKeyboardWrites) {
  auto field = place<Image>({0, 0, 100, 20})->object()->add<InputField>();
  field->limit = 4;
  std::string submitted;
  field->onSubmitted.add([&](const std::string& text) { submitted = text; });
  // No field is focused yet, so these letters must be dropped and not kept for the field that is
  // tapped next.
  Input::type("lost");
  engine.step();
  tap({50, 10});
  // The limit of 4 counts characters, not bytes, as the first takes two bytes. "e" and "f" are
  // refused, the backspace removes "d", "!" takes its place, and the line break submits the text
  // and ends the writing.
  Input::type("\u00e4bcdef\b!\n");
  engine.step();
  EXPECT_EQ(submitted, "\u00e4bc!");
  EXPECT_FALSE(field->focused());
}

TEST_F(UiTestScreen, ASecondTapPutsTheCaretAndADragWritesNothing) {
  auto area = place<Image>({0, 0, 200, 100})->object()->add<ScrollArea>();
  area->content = place<Graphic>({0, -200, 200, 300}, area->object())->transform();
  auto field = place<Image>({0, 0, 200, 40}, area->content->object())->object()->add<InputField>();
  auto view = place<TextView>({0, 0, 200, 40}, field->object());
  view->setFontSize(20);  // each character is 10 wide
  field->view = view;
  field->limit = 7;
  int finger = Input::press({100, 20});
  engine.step();
  // The finger moves 40 units, so this is a drag of the list and must not focus the field that it
  // began on.
  Input::move(finger, {100, 60});
  engine.step();
  Input::lift(finger);
  engine.step();
  EXPECT_FALSE(field->focused());

  // The drag may have moved the list; back at its top the field is again where the taps below
  // expect it.
  area->setPosition({0, 1});
  engine.step();
  auto write = [&](const std::string& text) {
    Input::type(text);
    engine.step();
    return field->text();
  };
  // The caret's distance from the left edge of the text. It may be read only while there is a
  // caret, that is, while the field is being written.
  auto caret = [&] { return view->caret()->center().x - view->transform()->rect().x; };
  EXPECT_FALSE(view->caret());
  tap({12, 20});
  EXPECT_NEAR(caret(), 0, 0.01f);
  EXPECT_EQ(write("h\u00e4llo"), "h\u00e4llo");
  EXPECT_NEAR(caret(), 50, 0.01f);
  // The nearest gap between characters is at 20, after the second one.
  tap({22, 20});
  EXPECT_NEAR(caret(), 20, 0.01f);
  // The backspace removes the two-byte character before the caret as a whole and leaves the caret
  // after "h".
  EXPECT_EQ(write("\b"), "hllo");
  // Four characters are there and the limit is 7, so three of the five fit; they go in at the
  // caret, not at the end.
  EXPECT_EQ(write("abcde"), "habcllo");
  // The caret stood at the fourth place; in an empty text it has to come back to the start, or the
  // next letters would go in past the end.
  field->setText("");
  EXPECT_EQ(write("xy"), "xy");
  tap({12, 80});
  EXPECT_FALSE(view->caret());
}

TEST_F(UiTestScreen, ALongTextStaysInItsFieldWithThePlaceWhereThePlayerWrites) {
  auto field = place<Image>({0, 0, 50, 20})->object()->add<InputField>();
  auto view = place<TextView>({0, 0, 50, 20}, field->object());
  view->setFontSize(10);  // each character is 5 wide
  // The text itself takes no pointer, so the taps land on the field.
  view->pointerTarget = false;
  field->view = view;
  auto seen = [&] {
    std::string letters;
    for (const TextCharacter& one : view->characters()) letters += static_cast<char>(one.code);
    return letters;
  };
  tap({10, 10});
  Input::type("abcdefghijklmno");
  engine.step();
  // Ten letters fit into the width of 50, and the caret behind the last of the 15 has to be
  // visible.
  EXPECT_EQ(seen(), "fghijklmno");
  // The view begins at "f", so x 11 is nearest to the gap after two letters, the seventh place in
  // the whole text.
  tap({11, 10});  // taps before the h
  Input::type("!");
  engine.step();
  EXPECT_EQ(field->text(), "abcdefg!hijklmno");
  EXPECT_EQ(seen(), "fg!hijklmn") << "it doesn't move under the finger";
  // The four backspaces remove "!", "g", "f" and "e", which puts the caret before the old start of
  // the view. Beginning at the caret would show only 8 letters, so the view goes back further, to
  // the last 10 of the 12.
  Input::type("\b\b\b\b");
  engine.step();
  EXPECT_EQ(seen(), "cdhijklmno") << "the caret is in view, and no room is left";
  tap({500, 500});
  EXPECT_EQ(seen(), "abcdhijklm") << "at rest it shows its beginning";
}

// A height of 26 has room for two lines of 12. The view has to follow the line with the caret,
// also when that line is still empty.
TEST_F(UiTestScreen, OfALetterTheLinesShowThatFitWithTheOneThatIsWritten) {
  auto field = place<Image>({0, 0, 50, 26})->object()->add<InputField>();
  auto view = place<TextView>({0, 0, 50, 26}, field->object());
  view->setFontSize(10);
  view->pointerTarget = false;
  field->view = view;
  field->manyLines = true;
  auto seen = [&] {
    std::string letters;
    for (const TextCharacter& one : view->characters()) letters += static_cast<char>(one.code);
    return letters;
  };
  tap({10, 10});
  // The entries build on one another. After the third the last line is empty, so "three" stands
  // alone in view; the backspace removes that line and brings "two" back. Line breaks don't appear
  // among the shown characters.
  const std::pair<const char*, const char*> written[] = {
      {"one\ntwo", "onetwo"}, {"\nthree", "twothree"}, {"\n", "three"}, {"\b", "twothree"}};
  for (const auto& [typed, expected] : written) {
    Input::type(typed);
    engine.step();
    EXPECT_EQ(seen(), expected);
  }
  tap({500, 500});
  EXPECT_EQ(seen(), "onetwo") << "at rest it shows its beginning";
}

TEST_F(UiTestScreen, AFingerPutsTheCaretIntoAnyLineOfALetter) {
  auto field = place<Image>({0, 0, 50, 36})->object()->add<InputField>();
  auto view = place<TextView>({0, 0, 50, 36}, field->object());
  view->setFontSize(10);  // each character is 5 wide, each line 12 high
  view->pointerTarget = false;
  field->view = view;
  field->manyLines = true;
  tap({10, 10});
  Input::type("one\n\nthree");
  engine.step();
  // Line centers are at 30, 18 and 6 from the bottom. The four taps cover a place inside a line,
  // one past its end, an empty line and the start of the last line. Each expected text contains
  // the letters written before it, so the order matters.
  const std::tuple<Vec2, const char*, const char*> taps[] = {{{11, 30}, "a", "onae\n\nthree"},
                                                             {{45, 30}, "b", "onaeb\n\nthree"},
                                                             {{45, 18}, "c", "onaeb\nc\nthree"},
                                                             {{1, 6}, "d", "onaeb\nc\ndthree"}};
  for (const auto& [place, typed, expected] : taps) {
    tap(place);
    const Rect caret = *view->caret();
    // The caret is checked before the letter is written, and its height alone tells which line was
    // hit.
    EXPECT_NEAR(caret.center().y - view->transform()->rect().y, place.y, 0.1f) << typed;
    Input::type(typed);
    engine.step();
    EXPECT_EQ(field->text(), expected);
  }
}

TEST_F(UiTestScreen, OnlyTheFieldThatShowsAndAnswersIsWritten) {
  auto hidden = place<Image>({0, 0, 100, 20})->object()->add<InputField>();
  auto other = place<Image>({0, 50, 100, 20})->object()->add<InputField>();
  std::string ended;
  hidden->onEnded.add([&](const std::string& text) { ended = text; });
  tap({50, 10});
  Input::type("a");
  engine.step();
  // Switching the object off ends the writing and tells the text at once, without a frame.
  hidden->object()->setActive(false);
  EXPECT_EQ(ended, "a");
  other->readOnly = true;
  // A read-only field can be selected but not written. The next tap therefore finds it selected
  // already and still has to begin the writing.
  tap({50, 60});
  other->readOnly = false;  // the text is selected already
  tap({50, 60});
  // The first field comes back but must not take the keyboard back, so "b" goes to the other one.
  hidden->object()->setActive(true);
  Input::type("b");
  engine.step();
  EXPECT_EQ(hidden->text(), "a");
  EXPECT_EQ(other->text(), "b");

  other->limit = 3;
  other->setText(std::string(1 << 20, 'x'));  // a long text may take no time
  EXPECT_EQ(other->text(), "xxx");
}

TEST_F(UiTestScreen, AnOpenListCoversTheScreenAndAClickBesideItClosesIt) {
  auto dropdown = place<Image>({0, 100, 100, 20})->object()->add<Dropdown>();
  Ref<SceneObject> list = place<Image>({0, 0, 100, 100}, dropdown->object())->object();
  Ref<SceneObject> item = place<Image>({0, 0, 100, 20}, list)->object();
  item->add<Button>();
  // The list stays hidden and serves as the pattern; opening shows another one.
  list->setActive(false);
  dropdown->list = list;
  dropdown->item = item;
  auto picture = place<Image>({0, 100, 20, 20}, dropdown->object());
  picture->pointerTarget = false;
  dropdown->captionImage = picture;
  dropdown->setOptions({{"small", none}, {"large", none}});
  EXPECT_FALSE(picture->enabled()) << "the option has no picture";
  // This button is created after the dropdown and covers the area of the list, so the open list
  // has to come before it for taps.
  auto after = place<Image>({0, 0, 300, 100})->object()->add<Button>();
  int clicks = 0;
  after->onClick.add([&] { ++clicks; });
  tap({50, 110});
  // The list hangs down from 100 in items of 20, so the second covers 60 to 80.
  tap({50, 70});  // the second of the items, which nobody else lays out
  EXPECT_EQ(dropdown->value(), 1);
  tap({50, 110});
  EXPECT_TRUE(dropdown->isOpen());
  // This tap is used up by closing the list and must not reach the button below; the next tap at
  // the same place does.
  tap({200, 50});
  EXPECT_FALSE(dropdown->isOpen());
  EXPECT_EQ(clicks, 0);
  tap({200, 50});
  EXPECT_EQ(clicks, 1);

  canvas->setActive(false);
  // On a canvas that is switched off nothing could be seen or tapped, so the call has no effect.
  dropdown->open();
  EXPECT_FALSE(dropdown->isOpen());
}

TEST_F(UiTestScreen, AnOpenListFitsTheScreenAndWhatIsBehindItStays) {
  auto area = place<Image>({0, 0, 400, 300})->object()->add<ScrollArea>();
  area->content = place<Graphic>({0, -300, 400, 600}, area->object())->transform();
  auto dropdown =
      place<Image>({0, 20, 100, 20}, area->content->object())->object()->add<Dropdown>();
  Ref<SceneObject> list = place<Image>({0, -80, 100, 100}, dropdown->object())->object();
  // The pivot at the upper edge and the position at the button's lower edge describe a list that
  // hangs down from it.
  list->transform()->setPivot({0.5f, 1});
  list->transform()->setPosition({50, 20, 0});
  Ref<SceneObject> items = place<Graphic>({0, -80, 100, 100}, list)->object();
  Ref<SceneObject> item = place<Image>({0, 0, 100, 20}, items)->object();
  item->add<Button>();
  dropdown->list = list;
  dropdown->item = item;
  dropdown->setOptions({{"small", none}, {"large", none}});
  tap({50, 30});
  // Child 0 is the hidden pattern, and the open list comes after it.
  Ref<Transform> open = dropdown->transform()->child(1);
  EXPECT_EQ(open->rect().height, 40);  // the height of two items
  // The open list stands above its button, since there is no room below.
  EXPECT_EQ(open->position().y, 40);

  float before = area->position().y;
  // One place is on the open list and one beside it. Neither a drag nor the wheel may get through
  // to the list behind.
  for (Vec2 at : {Vec2{50, 50}, Vec2{300, 50}}) {
    int finger = Input::press(at);
    engine.step();
    Input::move(finger, at + Vec2{0, 30});
    engine.step();
    // The finger is canceled instead of lifted, so that no click chooses an item or closes the
    // list.
    Input::cancel(finger);
    Input::turnWheel(at, {0, 20});
    engine.step();
  }
  EXPECT_EQ(area->position().y, before);
  // The open list covers 40 to 80 and its second item the lower half.
  tap({50, 50});
  EXPECT_EQ(dropdown->value(), 1);
}

// Pictures and poses

TEST(Picture, PngComesBackAndBrokenFilesAreRefused) {
  // The pixels differ in each channel, and one is fully transparent; its color has to survive too.
  Picture picture{{2, 2}, {{1, 2, 3, 255}, {4, 5, 6, 255}, {7, 8, 9, 0}, {10, 11, 12, 128}}};
  Bytes file = writePng(picture);
  EXPECT_EQ(readPicture(file).pixels, picture.pixels);
  // A text part of a PNG file: four bytes of length, four of type, one of content and four for the
  // checksum. The length of 13 is given because the string begins with zero bytes.
  Bytes described = file, text = toBytes({"\0\0\0\1tEXta1234", 13});
  // The first 33 bytes are the signature of 8 and the header part of 25; a further part may only
  // begin after them.
  described.insert(described.begin() + 33, text.begin(), text.end());
  EXPECT_EQ(readPicture(described).pixels, picture.pixels);
  Bytes half(file.begin(), file.begin() + file.size() / 2), absurd = file;
  // These are the highest bytes of width and height, so both become more than two thousand
  // million.
  absurd[16] = absurd[20] = 0x7f;  // the picture claims an absurd width and height
  for (const Bytes& broken :
       {half, absurd, Bytes{}, toBytes("<html>"), toBytes("\xff\xd8\xff rest")}) {
    EXPECT_THROW(readPicture(broken), Error);
  }
}

constexpr char jpegHead[] =  // a picture of one gray pixel
    "\xff\xd8\xff\xdb\x00\x43\x00\x08\x06\x06\x07\x06\x05\x08\x07\x07\x07\x09\x09\x08\x0a\x0c"
    "\x14\x0d\x0c\x0b\x0b\x0c\x19\x12\x13\x0f\x14\x1d\x1a\x1f\x1e\x1d\x1a\x1c\x1c\x20\x24\x2e"
    "\x27\x20\x22\x2c\x23\x1c\x1c\x28\x37\x29\x2c\x30\x31\x34\x34\x34\x1f\x27\x39\x3d\x38\x32"
    "\x3c\x2e\x33\x34\x32\xff\xc2\x00\x0b\x08\x00\x01\x00\x01\x01\x01\x11\x00\xff\xc4\x00\x14"
    "\x00\x01\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00";
constexpr char jpegPass[] = "\xff\xda\x00\x08\x01\x01\x00\x00\x00\x00\x7f";

// Puts a file together from one head, any number of equal passes and the end marker. The lengths
// are given because the pieces contain zero bytes; the 1 taken off is the terminator of the
// literal.
std::string jpegOf(int passes) {
  std::string file(jpegHead, sizeof jpegHead - 1);
  while (passes-- > 0) file.append(jpegPass, sizeof jpegPass - 1);
  return file + "\xff\xd9";
}

// Cameras leave stray bytes between the parts of their files.
TEST(Picture, AJpegIsReadWithStrayBytesAndNotByHalf) {
  std::string file = jpegOf(10), stray = file;
  stray.insert(71, "\1\2");  // stray bytes after the picture's first part
  for (const std::string& whole : {file, stray}) {
    Picture picture = readPicture(toBytes(whole));
    EXPECT_EQ(picture.size, Vec2i(1, 1));
    EXPECT_EQ(picture.pixels.at(0), (Color32{128, 128, 128, 255}));
  }
  // Without its last four bytes the file lacks the end marker and part of its last pass. It must
  // be refused, not shown as far as it goes.
  EXPECT_THROW(readPicture(toBytes(file.substr(0, file.size() - 4))), Error);
}

// The largest amount of memory the process has held so far, in bytes; Linux reports it in units of
// 1024. It never falls, so a difference of two calls shows even memory that was freed in between.
size_t mostMemory() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return size_t(usage.ru_maxrss) * 1024;
}

TEST(Picture, NoFileTakesMoreTimeOrMemoryThanAScreenNeeds) {
  size_t before = mostMemory();
  Bytes text = writePng({{1, 1}, {Color32()}});
  text.resize(33);
  // After signature and header comes a part that claims 0x7fffffff bytes and then ends. Reserving
  // that much before looking at what is there would show in the peak.
  for (char byte : std::string_view("\x7f\xff\xff\xfftEXt")) text.push_back(byte);
  Bytes wide = writePng({{1, 1}, {Color32()}});
  // The second lowest bytes: 0x1101 is 4353.
  wide[18] = wide[22] = 0x11;  // the picture claims 4353 x 4353 pixels
  // The checksum covers the type and the 13 bytes of the header and is stored with its highest
  // byte first. It is renewed so that the claimed size is the reason for the refusal and not a
  // wrong checksum.
  uint32_t sum = crc32(0, &wide[12], 17);
  for (int i = 0; i < 4; ++i) wide[29 + i] = sum >> (24 - 8 * i);
  EXPECT_THROW(readPicture(text), Error);
  EXPECT_THROW(readPicture(wide), Error);
  // Both refusals together may raise the peak by less than 100 MiB.
  EXPECT_LT(mostMemory() - before, 100u << 20);

  // Ten passes are accepted elsewhere; thousands of them over one pixel would cost time without
  // end, so their number has to be bounded.
  EXPECT_THROW(readPicture(toBytes(jpegOf(12000))), Error);
  // The flag is set before the call, so even a good file must end in an error.
  std::atomic<bool> givenUp = true;
  EXPECT_THROW(readPicture(toBytes(jpegOf(10)), &givenUp), Error);
}

TEST_F(UiTestScreen, AnAnimatorHoldsAPose) {
  Ref<AnimationClip> clip = New<AnimationClip>();
  clip->length = 2;
  clip->tracks = {{"", "position.x", {}}};
  // Time, value and the slopes on both sides. Slopes of 5 between 0 at the start and 10 after two
  // seconds make a straight line, so x is 5 times the seconds.
  clip->tracks[0].curve.add({0, 0, 5, 5});
  clip->tracks[0].curve.add({2, 10, 5, 5});
  Ref<AnimatorController> controller = New<AnimatorController>();
  // The state to play is in the second layer, so it has to be found there by its name's hash; the
  // first layer has a state without a clip.
  controller->layers = {{"base", {{"idle", none, 1}}}, {"more", {{"scroll", clip, 1}}}};
  auto animator = createObject("animated")->add<Animator>();
  animator->setController(controller);
  // At speed 0 the pose must still be applied, but not move on.
  animator->setSpeed(0);
  EXPECT_TRUE(animator->play(Animator::hash("scroll"), 0.5f));
  EXPECT_FALSE(animator->play(Animator::hash("missing")));
  engine.steps(3);
  // The start of 0.5 is a share of the clip: one of its two seconds, which gives 5.
  EXPECT_NEAR(animator->transform()->localPosition().x, 5, 1e-3);
  EXPECT_TRUE(animator->play(Animator::hash("scroll"), -1));
  // A start before the beginning is taken as 0. The argument is the layer.
  EXPECT_EQ(animator->time(1), 0);
  animator->play(Animator::hash("scroll"), 0.5f);
  animator->setEnabled(false);
  animator->setEnabled(true);
  // Switching only the component off and on keeps the place in the clip, unlike switching the
  // object.
  EXPECT_EQ(animator->time(1), 0.5f);
  animator->object()->setActive(false);
  animator->object()->setActive(true);  // an animator that is switched on begins anew
  EXPECT_EQ(animator->time(1), 0);
  animator->setSpeed(1);
  animator->play(Animator::hash("scroll"), 0.5f);
  // The first frame after play shows the pose asked for, without advancing. The second adds 0.2
  // seconds, which is 1 in x, and a frame of no duration leaves it there.
  for (auto [seconds, place] : {std::pair{0.2, 5.0}, {0.2, 6.0}, {0.0, 6.0}}) {
    engine.step(seconds);
    EXPECT_NEAR(animator->transform()->localPosition().x, place, 1e-3);
  }
  // The number belongs to the controller's parameters, so it is gone once the controller is taken
  // away.
  animator->setInt(7, 3);
  animator->setController(none);
  EXPECT_EQ(animator->getInt(7), 0);
}

// A hero who stops for a picture doesn't jerk his legs.
TEST_F(UiTestScreen, AnAnimatorShowsAStateAsLongAsItsNameIsTrueAndGlidesIntoIt) {
  // A clip with a single key holds one angle for as long as it is shown.
  auto pose = [](float angle) {
    Ref<AnimationClip> clip = New<AnimationClip>();
    clip->tracks = {{"", "rotation.x", {}}};
    clip->tracks[0].curve.add({0, angle});
    return clip;
  };
  Ref<AnimatorController> controller = New<AnimatorController>();
  controller->layers = {{"base", {{"idle", pose(20), 1}, {"fallen", pose(-20), 1}}}};
  auto animator = createObject("hero")->add<Animator>();
  animator->setController(controller);
  // A value above 0 makes the state of that name true; 0 and -1 do not. A frame of 0.05 seconds is
  // half of the glide, so from 20 to -20 it shows 0 and then arrives. The fifth step turns back in
  // the middle of a glide: it starts from the 0 then shown, not from 20, and so reaches -10.
  struct {
    float value;
    const char* shown;
    float angle;
  } steps[] = {{0, "idle", 20}, {0.5f, "fallen", 0},   {0.5f, "fallen", -20},
               {-1, "idle", 0}, {0.5f, "fallen", -10}, {0.5f, "fallen", -20}};
  for (const auto& [value, shown, angle] : steps) {
    animator->setFloat(Animator::hash("fallen"), value);
    engine.step(0.05);
    EXPECT_EQ(animator->state(), Animator::hash(shown));
    // Angles may come back as 340 instead of -20; the remainder brings them into the range from
    // -180 to 180.
    EXPECT_NEAR(std::remainder(animator->transform()->localEulerAngles().x, 360), angle, 0.1);
  }
}

}  // namespace
}  // namespace engine
