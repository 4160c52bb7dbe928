/*
 * Checks the geometry of the chart widgets, a grid layout and two graphics that draw nothing. The
 * chart tests set data, let the engine step where a mesh or a slide needs it, and compare
 * vertices, points, scales or positions with numbers worked out by hand. Several of them set the
 * data before the widget wakes, or change its size, weights or pictures afterwards, since the
 * result must follow the latest state in either order.
 */
#include "client/ui/widgets/charts/uisector_graph_componet.h"
#include "client/ui/widgets/charts/uline_chat_graph.h"
#include "client/ui/widgets/charts/upie_chat_graph.h"
#include "client/ui/widgets/ubtn_area_graphic.h"
#include "client/ui/widgets/uempty_graph.h"
#include "client/ui/widgets/ugrid_layout_group.h"
#include "tests/ui/control_screen.h"

namespace client {
namespace {

class Charts : public ControlScreen {
 protected:
  template <class T>
  Ref<T> chart(const Rect& rect) {
    Ref<engine::SceneObject> object = part(rect);
    // The object sleeps while the component is added, so that it wakes with its material already
    // in place.
    object->setActive(false);
    Ref<T> chart = object->add<T>();
    chart->setMaterial(New<engine::Material>());
    object->setActive(true);
    return chart;
  }
};

TEST_F(Charts, ALineRunsThroughItsPointsWithRingsAtBothEnds) {
  auto line = chart<ULineChatGraph>({0, 0, 230, 130});
  // A single point gives no segment, so its length of zero must not get into the texture
  // coordinates as a division.
  line->SetPosData({{0, 0}});
  engine.step();
  EXPECT_EQ(line->mesh().vertexCount(), 4);  // the corners of the axis alone
  for (const auto& vertex : line->mesh().vertices()) EXPECT_TRUE(std::isfinite(vertex.uv[0].x));

  line->SetPosData({{0, 0}, {0.5f, 0}, {1, 1}});
  // A margin of 15 on each side leaves 200 by 100 of the 230 by 130. The middle point is at 15 +
  // 0.5 * 200 = 115, the last at 15 + 100 = 115 in height.
  EXPECT_THAT(line->drawLines, ElementsAre(Vec2(15, 15), Vec2(115, 15), Vec2(215, 115)));
  engine.step();
  const auto& vertices = line->mesh().vertices();
  // The circumference of 62.8 gives 31 steps of 2. One more column closes the circle, and each has
  // three vertices, 96 in all.
  const int ring = (31 + 1) * 3;  // a circle of radius 10 in steps of 2
  // After 4 axis vertices and two rings of 96, the first segment starts at index 196, half the
  // line's width of 10 above the point.
  EXPECT_EQ(vertices.at(4 + 2 * ring).position, Vec3(15, 20, 0));
  // The texture is half used up after the first of two segments. It doesn't go by length, as 100
  // of 241 would give 0.41.
  EXPECT_EQ(vertices.at(4 + 2 * ring + 1).uv[0], Vec2(0.5f, 1));
  EXPECT_EQ(vertices.at(4 + 2 * ring + 5).uv[0], Vec2(1, 1));
  EXPECT_EQ(vertices.back().color, engine::toColor32(engine::Color::white));
}

TEST_F(Charts, ALineFitsItsRectangleOfTheMoment) {
  Ref<engine::SceneObject> object = part({0, 0, 230, 130});
  object->setActive(false);
  auto line = object->add<ULineChatGraph>();
  line->setMaterial(New<engine::Material>());
  line->SetPosData({{0, 0}, {1, 1}});  // the points are set before the screen first shows
  EXPECT_THAT(line->drawLines, ElementsAre(Vec2(15, 15), Vec2(215, 115)));
  object->setActive(true);
  // The points were worked out for 230 by 130; they must be worked out again from the stored data,
  // so the far corner goes to 330 - 15 and 230 - 15.
  line->transform()->setSizeDelta({330, 230});
  engine.step();
  EXPECT_THAT(line->drawLines, ElementsAre(Vec2(15, 15), Vec2(315, 215)));
  line = engine::copy(object, canvas)->get<ULineChatGraph>();
  line->transform()->setSizeDelta({230, 130});
  engine.step();
  EXPECT_THAT(line->drawLines, ElementsAre(Vec2(15, 15), Vec2(215, 115)));
}

TEST_F(Charts, AQuarterIsPulledOutOfThePie) {
  auto pie = chart<UPieChatGraph>({0, 0, 0, 0});
  pie->transform()->setSizeDelta({260, 260});  // the layout gives the chart its size late
  pie->setRateAngle(0.25f, {0, 1, 0, 1}, {0, 0, 1, 1});
  engine.step();
  const auto& vertices = pie->mesh().vertices();
  const size_t sector = vertices.size() / 4;  // all four sectors are as fine as the whole circle
  EXPECT_EQ(vertices.at(2 * sector).color, engine::toColor32({0, 0, 1, 1}));
  EXPECT_EQ(vertices.at(3 * sector - 1).position, Vec3(0, -100, 0));
  // The sector moves 10 along its diagonal, about 7.07 right and 7.07 down, and its rim moves with
  // it.
  float out = 10 * std::sqrt(0.5f);
  EXPECT_EQ(vertices.at(3 * sector).position, Vec3(out, -out, 0));
  EXPECT_EQ(vertices.back().position, Vec3(out, -out - 100, 0));

  pie->object()->setName("pie");
  // Setting the colour from Lua must redraw the mesh by itself, without another setRateAngle.
  LuaManager::Instance()->LoadString(R"(
    local pie = Client.engine.SceneObject.find("canvas/pie"):component("UPieChatGraph")
    pie.sectorColor = Client.engine.Color(1, 1, 1, 1)
  )");
  engine.step();
  EXPECT_EQ(pie->mesh().vertices().back().color, engine::toColor32(engine::Color::white));
}

TEST_F(Charts, SectorsGrowWithTheirWeightsAndSlideApart) {
  Ref<engine::SceneObject> holder = engine::createAsleep("sectors", canvas);
  auto sectors = holder->add<Vorn::UI::UISectorGraphComponet>();
  for (auto* image : {&sectors->_image1, &sectors->_image2, &sectors->_image3}) {
    *image = chart<engine::Graphic>({10, 0, 0, 0});
  }
  Ref<engine::Graphic> first = sectors->_image1;
  first->transform()->setLocalPosition({10, 0, 0});
  Ref<engine::Material> shared = first->material();
  sectors->offset1 = {1, 0, 0};
  sectors->SetSectorGraphWeight(2, 1, 0);  // the weights are set before the screen first shows
  engine::wakeTree(holder);
  // The sector needs a material of its own, since writing _scale into the shared one would change
  // every graphic that uses it.
  EXPECT_NE(first->material(), shared);
  // The place of 10 grows with the weight and the offset is added: 10 * 2 + 1 = 21. The material
  // gets the inverse of the scale, 1 / 2.
  EXPECT_EQ(first->transform()->localPosition(), Vec3(21, 0, 0));
  EXPECT_EQ(first->transform()->localScale(), Vec3(2, 2, 0));
  EXPECT_EQ(first->material()->get<float>("_scale"), 0.5f);
  int ends = 0;
  sectors->StartOffsetAnimation([&] { ++ends; }, {5, 0, 0}, {}, {}, 1);
  engine.steps(12);
  EXPECT_EQ(first->transform()->localPosition(), Vec3(26, 0, 0));
  EXPECT_EQ(ends, 1);
  sectors->StartOffsetAnimation([&] { ++ends; }, {5, 0, 0}, {}, {}, 1);
  engine.step();
  sectors->SetSectorGraphWeight(3, 1, 0);  // the weights change amid the slide
  engine.steps(12);
  // The new weight counts from the first place, not from where the slide had got to: 10 * 3 + 5 =
  // 35. The interrupted slide still reports its end once.
  EXPECT_EQ(first->transform()->localPosition(), Vec3(35, 0, 0));
  EXPECT_EQ(ends, 2);
  auto copy = engine::copy(holder, canvas)->get<Vorn::UI::UISectorGraphComponet>();
  copy->_image1->transform()->setLocalPosition({});
  copy->SetSectorGraphWeight(2, 1, 0);
  // The copy keeps the first place of 10 and the offset of 5, though its image was moved to 0: 10
  // * 2 + 5 = 25.
  EXPECT_EQ(copy->_image1->transform()->localPosition(), Vec3(25, 0, 0));
}

TEST_F(Charts, SectorsMayGetTheirPicturesLate) {
  auto sectors = engine::createObject("sectors", canvas)->add<Vorn::UI::UISectorGraphComponet>();
  sectors->_image1 = chart<engine::Graphic>({10, 0, 0, 0});
  // Two of the three pictures are still missing here; the call must pass over them.
  sectors->SetSectorGraphWeight(2, 1, 1);
  sectors->_image2 = sectors->_image3 = chart<engine::Graphic>({10, 0, 0, 0});
  sectors->SetSectorGraphWeight(3, 1, 1);
  EXPECT_EQ(sectors->_image1->transform()->localScale(), Vec3(3, 3, 0));
}

TEST_F(Charts, ColumnsAreCentredAndInvisibleGraphicsCatchPointers) {
  auto grid = place<UGridLayoutGroup>({0, 0, 500, 300});
  grid->setCellSize({100, 100});
  grid->setSpacing({10, 10});
  grid->childCenter = true;
  Ref<engine::SceneObject> cell = part({0, 0, 10, 10}, grid->object());
  engine.steps(2);
  // Four columns take 4 * 100 + 3 * 10 = 430 of the 500, and half of the remaining 70 goes to the
  // left. The one cell present doesn't change the number of columns.
  EXPECT_EQ(grid->padding().left, 35);
  EXPECT_EQ(cell->transform()->localPosition().x, -250 + 35 + 50);
  grid->transform()->setSizeDelta({430, 300});  // as wide as four columns
  engine.steps(2);
  EXPECT_EQ(grid->padding().left, 0);
  grid->transform()->setSizeDelta({500, 300});
  engine.steps(2);
  grid->childCenter = false;
  engine.steps(2);
  // Without centring the padding must go back to 0, so the cell's middle is half a cell from the
  // left edge at -250.
  EXPECT_EQ(cell->transform()->localPosition().x, -250 + 50);

  auto empty = place<UEmptyGraph>({0, 0, 50, 50});
  auto area = place<UBtnAreaGraphic>({0, 0, 50, 50});
  engine.step();
  EXPECT_EQ(empty->mesh().vertexCount() + area->mesh().vertexCount(), 0);
  // Neither graphic has a vertex, yet both are found as targets for pointers.
  EXPECT_EQ(engine::pointerTargets(canvas->get<engine::Canvas>()).size(), 2u);
}

}  // namespace
}  // namespace client
