/*
 * Checks the helpers that the panels share: searching the object tree, reading colours, graying
 * controls, handling strings, comparing rectangles, delaying calls and showing models in a
 * picture. Most tests build a tiny tree or a few controls, call one helper and compare its result.
 * The cases sit at the limits, such as edges that just meet or a text cut inside its last
 * characters. Only the delayed call and the model pictures need engine steps.
 */
#include "client/ui/panels/ui_helper.h"

#include "client/ui/panels/tweens/tween_layout_child_in.h"
#include "client/ui/panels/uengine_tools.h"
#include "client/ui/panels/urender_model.h"
#include "client/ui/widgets/lists/uscroll_rect.h"
#include "client/ui/widgets/ubutton.h"
#include "client/ui/widgets/uraw_image.h"
#include "client/ui/widgets/utext.h"
#include "tests/ui/control_screen.h"

namespace client {
namespace {

using engine::Color;
using engine::createObject;
using engine::SceneObject;

using UIHelperTest = ControlScreen;

TEST_F(UIHelperTest, FindsTheNearestByLevels) {
  Ref<SceneObject> panel = createObject("panel(Clone)");
  // The deeper "Icon(Clone)" comes earlier in the tree than the plain "Icon", so a search that
  // went down each branch first would find the wrong one.
  Ref<SceneObject> list = createObject("list", panel), deep = createObject("Icon(Clone)", list);
  Ref<SceneObject> icon = createObject("Icon", panel);
  auto camera = icon->add<engine::Camera>();
  Ref<engine::Transform> root = panel->transform();
  EXPECT_EQ(UIHelper::FindChild("Icon", root), icon->transform());
  // The search includes the object that it starts from and ignores the "(Clone)" at the end of a
  // name.
  EXPECT_EQ(UIHelper::FindChild("panel", root), root);
  EXPECT_EQ(UIHelper::FindComponent("Icon", root, ClassRef::Of<engine::Camera>()), camera);
  // The name is found here but has no camera, which gives an empty reference and no error.
  EXPECT_FALSE(UIHelper::FindComponent("list", root, ClassRef::Of<engine::Camera>()));
  icon->setActive(false);
  // With true, objects that are switched off are passed over, so `list` is the last one; with
  // false it is the icon.
  EXPECT_EQ(UIHelper::GetLastChild(root, true), list->transform());
  EXPECT_EQ(UIHelper::GetLastChild(root, false), icon->transform());
  EXPECT_EQ(UEngineTools::GetFullPathInHierarchy(deep->transform()),
            "panel(Clone)/list/Icon(Clone)");
  // The path includes the object given as its start, so a path from an object to itself is its own
  // name.
  EXPECT_EQ(UEngineTools::GetFullPath(deep->transform(), list->transform()), "list/Icon(Clone)");
  EXPECT_EQ(UEngineTools::GetFullPath(deep->transform(), deep->transform()), "Icon(Clone)");

  auto area = panel->add<Vorn::UI::UScrollRect>();
  // The tween sits on the panel, above both objects. What counts is the list's content: `deep`
  // stands in it and the icon does not.
  area->content = list->transform();
  auto tween = panel->add<TweenLayoutChildIn>();
  EXPECT_EQ(UIHelper::GetTweenChildInParent(deep->transform()), tween);
  EXPECT_FALSE(UIHelper::GetTweenChildInParent(icon->transform()));
}

TEST_F(UIHelperTest, ReadsColours) {
  auto color = [](const char* hex) {
    Color c = UIHelper::HexToColor(hex);
    return std::vector<float>{c.r, c.g, c.b, c.a};
  };
  EXPECT_THAT(color("00FF00"), ElementsAre(0, 1, 0, 1));
  // The optional last pair of digits is the alpha: 80 is 128 of 255. Without it a colour is
  // opaque.
  EXPECT_THAT(color("FF000080"), ElementsAre(1, 0, 0, 128 / 255.0f));
  // "-1FF00" has the right length, so checking the number of digits is not enough; a sign must be
  // refused as well.
  for (const char* wrong : {"#00FF00", "00F", "00FF0", "00FF00F", "-1FF00", ""}) {
    EXPECT_ANY_THROW(color(wrong)) << wrong;
  }
}

TEST_F(UIHelperTest, GraysEverythingBelow) {
  auto button = place<Vorn::UI::UButton>({0, 0, 10, 10});
  auto text = place<Vorn::UI::UText>({0, 0, 10, 10}, button->object());
  Color before = text->color();
  // The two calls differ in both of their last arguments. With false and true the button is gray
  // but still usable and the text keeps its colour; with true and false both change.
  UIHelper::SetChildGray(button->transform(), true, false, true);
  EXPECT_TRUE(button->isGray);
  EXPECT_TRUE(button->interactable());
  EXPECT_EQ(text->color(), before);
  UIHelper::SetChildGray(button->transform(), true, true, false);
  EXPECT_FALSE(button->interactable());
  EXPECT_FALSE(text->color() == before);
}

TEST_F(UIHelperTest, CountsTextsInUnitsOfSixteenBits) {
  // The face lies outside the basic plane and takes two units, so the length is 1 + 1 + 2. In
  // UTF-8 the same text has 10 bytes.
  EXPECT_EQ(UIHelper::CSStringLen("中文😀"), 4);
  // Skips one unit and takes three: one for the second character and two for the face.
  EXPECT_EQ(UIHelper::CSStringSub("中文😀", 1, 3), "文😀");
  // Only one unit is left after the first, and asking for two throws instead of returning less.
  EXPECT_ANY_THROW(UIHelper::CSStringSub("中文", 1, 2));
  EXPECT_EQ(UIHelper::CSStringFormat("{0} of {1}", {1, 2}), "1 of 2");
  engine.expectError("{0} of {1} 参数错误 传过来1");
  // With too few values the pattern comes back unchanged, and the mistake is only logged.
  EXPECT_EQ(UIHelper::CSStringFormat("{0} of {1}", {1}), "{0} of {1}");
}

TEST_F(UIHelperTest, TellsWhetherRectanglesTouch) {
  auto at = [this](const Rect& rect) { return part(rect)->transform(); };
  // Covers 10 to 20 in both directions. A rectangle that begins at 20 still touches it, one that
  // begins at 21 does not, and one that ends at 9 stays short of it.
  Ref<engine::Transform> target = at({10, 10, 10, 10});
  auto touches = [&](const Rect& rect) {
    return UIHelper::ContainsRect(canvas->transform(), target, at(rect));
  };
  EXPECT_TRUE(touches({20, 12, 5, 5}));
  EXPECT_TRUE(touches({0, 0, 50, 50}));
  EXPECT_FALSE(touches({21, 12, 5, 5}));
  EXPECT_FALSE(touches({12, 0, 5, 9}));
}

TEST_F(UIHelperTest, ADelayedCallCanBeCancelled) {
  int calls = 0;
  Ref<engine::Tween> killed = UIHelper::TweenToDelay(0.5f, [&] { ++calls; });
  UIHelper::TweenToDelay(0.5f, [&] { ++calls; });
  engine::kill(killed);
  // 0.7 seconds, so both calls would be due by now, and a count of 1 means that the killed one
  // stayed away.
  engine.steps(7);
  EXPECT_EQ(calls, 1);
}

TEST_F(UIHelperTest, ModelsShowInAPicture) {
  // The layer is looked up by name, so it needs its name before a model is shown.
  engine::Layers::setName(6, "UIModelLayer");
  Ref<SceneObject> studio = createObject("studio");
  studio->add<engine::Camera>();
  auto render = studio->add<URenderModel>();
  render->modelRoot = createObject("models", studio)->transform();
  auto image = place<Vorn::UI::URawImage>({0, 0, 10, 10});
  Ref<SceneObject> hero = createObject("hero");
  Ref<SceneObject> shown = render->Show3dModelWithRawImage(hero, image, {1, 2, 3}, {0, 90, 0}, 2);
  EXPECT_EQ(image->texture(), render->renderCamera->target);
  EXPECT_EQ(shown->transform()->localPosition(), (Vec3{1, 2, 3}));
  EXPECT_EQ(shown->layer(), 6);
  // The model on show is a copy: it was moved to layer 6, while the original keeps its own.
  EXPECT_EQ(hero->layer(), 0);
  shown = render->Show3dModelWithRawImage(New<engine::Template>(), image, {}, {}, 1);
  EXPECT_EQ(shown->transform()->parent(), render->modelRoot);

  // The object stands on a tab that was never seen.
  Ref<SceneObject> later = createObject("later");
  later->setActive(false);
  later->add<engine::Camera>();
  render = later->add<URenderModel>();
  render->modelRoot = later->transform();
  // The component has not woken yet, as its object has been off since before it was added. The
  // request must outlast that, so that the picture has its texture once the object is switched on.
  shown = render->Show3dModelWithRawImage(hero, image, {}, {}, 1);
  later->setActive(true);
  EXPECT_EQ(image->texture(), render->renderCamera->target);
  EXPECT_EQ(shown->layer(), 6);
  auto plain = place<engine::RawImage>({0, 0, 10, 10});
  render->Show3dModelWithRawImage(hero, plain, {}, {}, 1);
  // Takes the camera's picture away from both images, one of each class, and neither may go on
  // drawing.
  engine::destroyNow(later);
  engine.step();
  EXPECT_EQ(image->mesh().vertexCount(), 0);  // no white rectangle shows before the picture comes
  EXPECT_EQ(plain->mesh().vertexCount(), 0);
}

}  // namespace
}  // namespace client
