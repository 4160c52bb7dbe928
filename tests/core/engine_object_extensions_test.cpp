#include "client/core/engine_object_extensions.h"

#include "client/core/lua/lua_state.h"
#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using Ui = EngineObjectExtensions;

class EngineObjectExtensionsTest : public ClientTest {
 protected:
  EngineObjectExtensionsTest() { Ui::InitUICustomSet(); }

  static Ref<engine::Transform> Rectangle(const std::string& name,
                                          const Ref<engine::Transform>& parent = none) {
    auto object = engine::createObject(name, parent ? parent->object() : none);
    object->transform()->makeRect();
    return object->transform();
  }

  Ref<engine::Transform> canvas = Rectangle("Canvas"), outer = Rectangle("Outer", canvas),
                         inner = Rectangle("Inner", outer), icon = Rectangle("Icon", inner);
  Ref<engine::Canvas> root = canvas->object()->add<engine::Canvas>();
  Ref<engine::Graphic> graphic = icon->object()->add<engine::Graphic>();
};

}  // namespace

TEST_F(EngineObjectExtensionsTest, AnElementShowsOnlyWhenNothingAboveIsHidden) {
  EXPECT_EQ(engine::pointerTargets(root).size(), 1u);
  Ui::SetUIActive(outer, false);
  Ui::SetUIActive(inner, false);
  Ui::SetUIActive(outer, true);
  EXPECT_TRUE(graphic->culled());
  EXPECT_TRUE(icon->object()->activeInHierarchy());
  EXPECT_FALSE(Ui::IsUIAcitive(icon));  // what is above it was pushed back
  Ui::SetUIActive(inner, true);
  EXPECT_FALSE(graphic->culled());
  EXPECT_EQ(inner->localPosition().z, 0);

  outer->object()->setActive(false);
  Ui::SetUIActive(outer, true);  // also switches the outer object on
  EXPECT_TRUE(icon->object()->activeInHierarchy());

  Ui::SetUIActive(canvas, false);  // a canvas takes no marks
  EXPECT_FALSE(graphic->culled());
  EXPECT_TRUE(engine::pointerTargets(root).empty());
}

TEST_F(EngineObjectExtensionsTest, APartIsShownAgainWhileItsPanelIsOff) {
  Ui::SetUIActive(inner, false);
  outer->object()->setActive(false);
  Ui::SetUIActive(inner, true);
  outer->object()->setActive(true);
  EXPECT_FALSE(graphic->culled());
}

TEST_F(EngineObjectExtensionsTest, MarksFollowTheNewParent) {
  auto hidden = Rectangle("Hidden", canvas);
  Ui::SetUIActive(hidden, false);
  Ui::ChangeParent(inner, hidden);
  EXPECT_TRUE(graphic->culled());
  Ui::SetUIActive(hidden, true);
  EXPECT_FALSE(graphic->culled());
  EXPECT_EQ(icon->position().z, 0);
  Ui::SetUIActive(hidden, false);
  Ui::ChangeParent(inner, outer);
  EXPECT_TRUE(Ui::IsUIAcitive(icon));
  EXPECT_FALSE(graphic->culled());
  Ui::SetUIActive(icon, false);
  Ui::ForceGraphicShow(inner);
  EXPECT_FALSE(graphic->culled());
  outer->setLocalScale({});  // a closing panel shrinks
  Ui::ChangeParent(icon, canvas);
  EXPECT_FALSE(Ui::IsUIAcitive(icon));
}

TEST_F(EngineObjectExtensionsTest, APartStaysHiddenOrSeenInPanelsThatGrowAndShrink) {
  auto popup = Rectangle("Popup", canvas);
  auto scale = [](const Ref<engine::Transform>& panel, float size) {
    panel->setLocalScale({size, size, size});
  };
  Ui::SetUIActive(icon, false);
  scale(outer, 0.65f);
  scale(popup, 0.66f);
  Ui::ChangeParent(icon, popup);
  scale(popup, 0);
  Ui::ChangeParent(icon, canvas);
  EXPECT_FALSE(Ui::IsUIAcitive(icon));

  popup->setLocalPosition({0, 0, -30});
  Ui::SetUIActive(icon, true);
  scale(popup, 0.001f);
  Ui::ChangeParent(icon, popup);
  scale(popup, 1);
  EXPECT_TRUE(Ui::IsUIAcitive(icon));
}

TEST_F(EngineObjectExtensionsTest, AThingInTheWorldKeepsItsPlaceBelowItsNewParent) {
  auto tower = engine::createObject("Tower"), flag = engine::createObject("Flag");
  for (const auto& one : {tower, flag}) one->transform()->setPosition({5, 1, 4000});
  for (const auto& parent : {tower->transform(), Ref<engine::Transform>()}) {
    Ui::ChangeParent(flag->transform(), parent);
    EXPECT_EQ(flag->transform()->position(), (engine::Vec3{5, 1, 4000}));
  }
}

TEST_F(EngineObjectExtensionsTest, AHiddenPartShowsAgainHoweverItCameBack) {
  const std::function<void()> ways[] = {
      [&] { Ui::SetUIActiveByDefault(inner, true); },
      [&] {
        inner->setLocalPosition({10, 20, 0});
        Ui::SetUIActive(inner, true);
      },
      [&] {
        Ui::SetUIActive(inner, true);
        Ui::SetUIActive(outer, false);
        inner->setParent(canvas);
        Ui::SetUIActive(inner, true);
      },
  };
  for (const auto& comeBack : ways) {
    Ui::SetUIActive(inner, false);
    EXPECT_TRUE(graphic->culled());
    comeBack();
    EXPECT_FALSE(graphic->culled());
  }
}

TEST_F(EngineObjectExtensionsTest, LayoutLeavesHiddenChildrenOut) {
  auto group = inner->object()->add<engine::LayoutGroup>();
  auto plain = Rectangle("Plain", inner);
  EXPECT_EQ(group->laidOut(), (std::vector{icon, plain}));
  Ui::SetUIActive(plain, false);
  Ui::SetUIActive(icon, false);
  EXPECT_TRUE(group->laidOut().empty());
  engine::takeLayoutMarks();
  Ui::SetUIActive(outer, false);
  Ui::SetUIActive(outer, true);
  EXPECT_EQ(engine::takeLayoutMarks(), (std::vector{outer, inner}));
}

TEST_F(EngineObjectExtensionsTest, SwitchingOnBringsBackWhatWasPushedAway) {
  auto plain = engine::createObject("Plain");
  for (auto [before, after] : {std::pair{30000.f, 0.f}, {-2001.f, 0.f}, {1500.f, 1500.f}}) {
    plain->transform()->setLocalPosition({1, 2, before});
    Ui::SetUIActive(plain, false);
    EXPECT_FALSE(plain->active());
    Ui::SetUIActive(plain, true);
    EXPECT_EQ(plain->transform()->localPosition(), (engine::Vec3{1, 2, after}));
  }
}

TEST_F(EngineObjectExtensionsTest, ANewPivotLeavesTheRectangleInPlace) {
  inner->setSizeDelta({100, 50});
  auto corners = inner->worldCorners();
  Ui::SetPivot(inner, {0, 0});
  EXPECT_EQ(inner->worldCorners(), corners);
  EXPECT_EQ(inner->localPosition(), (engine::Vec3{-50, -25, 0}));

  inner->setLocalScale({2, 0.5f, 1});
  inner->setEulerAngles({0, 0, 90});
  corners = inner->worldCorners();
  Ui::SetPivot(inner, {1, 0.5f});
  for (size_t i = 0; i < corners.size(); ++i) {
    EXPECT_LT(engine::distance(inner->worldCorners()[i], corners[i]), 0.001f) << i;
  }
}

TEST_F(EngineObjectExtensionsTest, AreMethodsOfTheObjectInLua) {
  canvas->object()->add<UI::StaticBindComponent::UIPrefabManifest>();
  LuaState lua;
  lua.SetGlobal("icon", icon);
  Args results = lua.Run(R"(
    icon:SetUIActive(false)
    local x, y, z = icon:GetTransformLocalPos()
    return icon:IsUIAcitive(), z, icon:GetArtPathRoute("/")
  )",
                         "test");
  EXPECT_EQ(results, (Args{false, 30000.0, "Outer/Inner/Icon"}));
}

}  // namespace client
