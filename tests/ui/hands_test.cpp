// The same hand comes to the same on every phone.
#include "tests/hand.h"

#include "client/ui/widgets/carousel/scroller.h"
#include "client/ui/widgets/lists/uscroll_rect.h"
#include "client/ui/widgets/pages/uscrollview_slide.h"
#include "client/ui/widgets/ubutton.h"
#include "tests/ui/list_fixture.h"

namespace client {
namespace {

using engine::Vec2;
using Vorn::UI::Scroller;
using Vorn::UI::ULoopScrollView;

// Each measuring function builds a window of its own, plays one stroke on it, turns the control's
// own measure into pixels and destroys the window, so that the next run starts from rest. A stroke
// is given as its start, its end and the times at which the finger goes down and up.
class HandsTest : public ListTest {
 public:
  Ref<engine::SceneObject> window() {
    Ref<engine::SceneObject> object = place("window", screen, {0, 0, 400, 400});
    object->add<engine::Graphic>();
    return object;
  }

  // How far each control has gone in the end, in pixels.
  float area(const Phone& phone, const Stroke& stroke) {
    Ref<engine::SceneObject> object = window();
    auto list = object->add<Vorn::UI::UScrollRect>();
    // The content is far longer than a stroke can carry it, and the window starts near its middle,
    // so no end stops the glide.
    list->content = place("content", object, {0, -30000, 400, 60000})->transform();
    engine::wakeTree(object);
    // Read only after waking, so that whatever the control does to the position at its start isn't
    // counted as way.
    const float before = list->content->anchoredPosition().y;
    play(engine, phone, {stroke});
    const float way = list->content->anchoredPosition().y - before;
    engine::destroyNow(object);
    return way;
  }
  float loop(const Phone& phone, const Stroke& stroke) {
    Ref<engine::SceneObject> object = window();
    auto list = object->add<ULoopScrollView>();
    Ref<engine::SceneObject> content = place("content", object, {0, 0, 400, 400});
    // Anchors and pivot lie in the upper left corner, so the content grows downwards as the fitter
    // changes its height.
    content->transform()->setAnchorMin({0, 1});
    content->transform()->setAnchorMax({0, 1});
    content->transform()->setPivot({0, 1});
    content->add<engine::VerticalGroup>()->setExpands(false, false);
    content->add<engine::ContentFitter>()->setFit(engine::ContentFitter::Fit::Free,
                                                  engine::ContentFitter::Fit::Preferred);
    Ref<engine::SceneObject> cell = place("cell", object, {0, 0, 400, 100});
    cell->add<Vorn::UI::ULoopCell>();
    list->content = content->transform();
    list->LoopHorizontal = list->horizontal = false;
    list->vertical = true;
    engine::wakeTree(object);
    list->InitWithData(1000, Bind(), cell);
    // One frame for the list to set up its cells before the finger comes.
    engine.step(0.1);
    play(engine, phone, {stroke});
    // The position is a share of the way that can be scrolled: 1000 cells of 100 pixels, less the
    // 400 that the window shows. A value of 0.01 is therefore 996 pixels.
    const float way = list->verticalNormalizedPosition() * (1000 * 100 - 400);
    engine::destroyNow(object);
    return way;
  }
  float carousel(const Phone& phone, const Stroke& stroke) {
    Ref<engine::SceneObject> object = window();
    auto scroller = object->add<Scroller>();
    scroller->viewport = object->transform();
    // Snapping would pull the end to a whole entry and hide differences between the phones.
    scroller->snap.Enable = false;
    scroller->OnValueChanged([](float) {});
    scroller->SetTotalCount(1000);
    engine::wakeTree(object);
    play(engine, phone, {stroke});
    // The position counts entries, and one entry is as large as the window, 400 pixels.
    const float way = scroller->Position() * 400;
    engine::destroyNow(object);
    return way;
  }
};

TEST_F(HandsTest, ListsAndCarouselsGoEquallyFar) {
  using Way = float (HandsTest::*)(const Phone&, const Stroke&);
  const std::tuple<const char*, Way> kinds[] = {
      {"area", &HandsTest::area}, {"loop", &HandsTest::loop}, {"carousel", &HandsTest::carousel}};
  // The fling covers 300 pixels at 1500 a second, the flick 120 at 2000, the slow pull 200 at
  // about 333.
  const std::tuple<const char*, Stroke> hands[] = {
      {"a fling", {{200, 50}, {200, 350}, 0.03, 0.23}},
      {"a flick", {{200, 100}, {200, 220}, 0.02, 0.08}},
      {"a slow pull", {{200, 50}, {200, 250}, 0.05, 0.65}}};
  for (const auto& [kind, way] : kinds) {
    for (const auto& [name, hand] : hands) {
      SCOPED_TRACE(std::string(kind) + ", " + name);
      // The first phone sets the measure. It is also played again in the loop below, so one phone
      // must agree with itself as well.
      const float expected = (this->*way)(phones[0], hand);
      // Without this, controls that don't move at all would agree perfectly.
      EXPECT_GT(expected, 100);
      for (const Phone& phone : phones) {
        EXPECT_NEAR((this->*way)(phone, hand), expected, expected * 0.1f) << phone.name();
      }
    }
  }
}

// A touch stops what glides also when it lands on a button, which isn't pressed then.
TEST_F(HandsTest, ATouchStopsWhatGlides) {
  // The touch comes 0.27 seconds after the fling ends, while the lists still glide, and moves by
  // only one pixel, so by itself it would be a tap.
  const Stroke fling{{200, 50}, {200, 350}, 0.03, 0.23}, touch{{200, 200}, {201, 200}, 0.5, 0.6};
  engine.advanceReal(1);
  for (const Phone& phone : phones) {
    SCOPED_TRACE(phone.name());
    Ref<engine::SceneObject> object = window();
    auto list = object->add<Vorn::UI::UScrollRect>();
    list->content = place("content", object, {0, -30000, 400, 60000})->transform();
    // List and carousel share one window, so a single hand moves both.
    auto carousel = object->add<Scroller>();
    carousel->viewport = object->transform();
    carousel->OnValueChanged([](float) {});
    carousel->SetTotalCount(1000);
    // The button covers the whole window: both the fling and the touch begin on it.
    Ref<engine::SceneObject> entry = place("entry", object, {0, 0, 400, 400});
    entry->add<engine::Graphic>();
    int taps = 0;
    entry->add<Vorn::UI::UButton>()->AddListener([&] { ++taps; });
    engine::wakeTree(object);
    // The position runs from 0 to 1 over 60000 - 400 = 59600 pixels and falls as the content is
    // pulled up, hence the start less the present value.
    auto way = [&, before = list->position().y] { return (before - list->position().y) * 59600; };
    play(engine, phone, {fling, touch});
    EXPECT_EQ(taps, 0);
    EXPECT_LT(way(), 900);
    EXPECT_LE(carousel->Position(), 2);
    // The carousel snaps here, so even after it was stopped it must come to rest on a whole entry.
    EXPECT_EQ(carousel->Position(), std::round(carousel->Position()));
    play(engine, phone, {touch});
    // The same touch counts as a tap now that nothing glides.
    EXPECT_EQ(taps, 1);
    engine::destroyNow(object);
  }
}

TEST_F(HandsTest, APageScrollsUnderTheRowsThatItHolds) {
  // Neither stroke is quite straight: each strays 5 pixels to the side on its way of 100, as
  // fingers do.
  const Stroke up{{200, 150}, {205, 250}, 0.05, 0.4}, aside{{250, 200}, {150, 205}, 0.05, 0.4};
  Ref<engine::SceneObject> object = window();
  auto list = [](const Ref<engine::SceneObject>& view, const Ref<engine::SceneObject>& content) {
    auto area = view->add<Vorn::UI::UScrollRect>();
    area->content = content->transform();
    // Without a glide the content goes just as far as the finger.
    area->inertia = false;
    return area;
  };
  Ref<engine::SceneObject> content = place("content", object, {0, -800, 400, 2000});
  auto page = list(object, content);
  Ref<engine::SceneObject> row = place("row", content, {0, 0, 400, 2000});
  row->add<engine::Graphic>();
  auto goods = list(row, place("goods", row, {-800, 0, 2000, 2000}));
  // Each list keeps one direction. The upward stroke begins on the inner list, which can't use it,
  // so it has to reach the page.
  page->horizontal = goods->vertical = false;
  engine::wakeTree(object);
  for (const Phone& phone : phones) {
    SCOPED_TRACE(phone.name());
    // The phones share these lists, so both go back to the middle before each run.
    page->setPosition({0, 0.5f});
    goods->setPosition({0.5f, 0});
    // The second stroke is moved a second back so that it begins after the first one has ended.
    play(engine, phone, {up, {aside.from, aside.to, 1.05, 1.4}});
    // 2000 pixels of content in a window of 400 leave a way of 1600, so 100 pixels are 0.0625. The
    // tolerance of 0.005 is 8 pixels.
    EXPECT_NEAR(page->position().y, 0.5f - 100 / 1600.0f, 0.005f);
    EXPECT_NEAR(goods->position().x, 0.5f + 100 / 1600.0f, 0.005f);
  }
}

TEST_F(HandsTest, TapsCountAndFlicksTurnOnePage) {
  engine.advanceReal(1);
  for (const Phone& phone : phones) {
    SCOPED_TRACE(phone.name());
    Ref<engine::SceneObject> object = window();
    int taps = 0, page = 1;
    auto button = object->add<Vorn::UI::UButton>();
    button->AddListener([&] { ++taps; });
    engine::wakeTree(object);
    const Vec2 at{200, 200}, rolled{202, 201};
    // Both taps roll by two pixels across and one up, and the second follows 0.17 seconds after
    // the first. Neither fact may cost a tap.
    play(engine, phone, {{at, rolled, 0.02, 0.08}, {rolled, at, 0.25, 0.3}});
    EXPECT_EQ(taps, 2);
    // The button goes first, so that it has no part in the strokes that follow on the same window.
    destroyNow(button);

    Ref<engine::SceneObject> row = place("row", object, {0, 0, 400, 400});
    for (int i = 0; i < 3; ++i) place("page", row, {400.0f * i, 0, 400, 400});
    auto slide = object->add<UScrollviewSlide>();
    slide->RootTrans = row->transform();
    slide->ItemSide = 400;
    slide->OnPageChange = [&](int shown) { page = shown; };
    engine::wakeTree(row);
    slide->SetRootBounds(3);
    // 40 pixels aside but 130 up: the larger part decides, and the page stays.
    play(engine, phone, {{at, {160, 330}, 0.01, 0.1}});  // the finger drags the list up
    EXPECT_EQ(page, 1);
    // 60 pixels are just 15 percent of a page, but they take only 0.06 seconds. The speed turns
    // the page, and by one, not more.
    play(engine, phone, {{at, {140, 200}, 0.01, 0.07}});
    EXPECT_EQ(page, 2);
    engine::destroyNow(object);
  }
}

}  // namespace
}  // namespace client
