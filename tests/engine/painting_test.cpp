/*
 * Paints small scenes and checks the colour of single pixels. A test places models before the
 * camera of the fixture or elements on a canvas, then calls look(), which asks for the next
 * picture, runs one step of the engine and keeps the result. After that at() names the colour at a
 * pixel, and it tells of the latest look() until another one replaces the picture. The camera
 * shows 20 x 10 units on 200 x 100 pixels, so a unit is 10 pixels, the origin is at pixel (100,
 * 50) and rows count upwards.
 */
#include "engine/painting/painting.h"

#include <gtest/gtest.h>

#include "engine/device/device.h"
#include "engine/graphics/byte_texture.h"
#include "engine/graphics/light.h"
#include "engine/graphics/pose_texture.h"
#include "engine/graphics/quad.h"
#include "engine/motion/emitter.h"
#include "engine/pipeline/command_buffer.h"
#include "engine/pipeline/frame_draws.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "engine/ui/raw_image.h"
#include "engine/ui/text.h"
#include "engine/ui/ui_particles.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

constexpr Color red{1, 0, 0, 1}, blue{0, 0, 1, 1};

// Each call makes a shader of its own as well as a material, so a test can change the properties
// or the queue of one model without touching another.
Ref<Material> material(const Color& color, int queue = 2000) {
  auto shader = New<Shader>();
  shader->properties = {"_MainTex", "_Color"};
  auto made = New<Material>(shader);
  made->set("_Color", color);
  made->setQueue(queue);
  return made;
}

class PaintingTest : public EngineTest {
 protected:
  PaintingTest() {
    // The size of the screen and that of the camera belong together: 100 pixels for 10 units of
    // height. The pixels that the tests read follow from this, for example x = -5 lies at pixel
    // 50.
    device().screen = {200, 100};
    camera->clear = Camera::Clear::Color;
    camera->background = Color::white;
    camera->orthographic = true;
    camera->orthographicSize = 5;  // the camera sees 20 x 10 units
  }

  // A rectangle before the camera, turned to it.
  static Ref<MeshRenderer> quad(const Vec3& place, const Vec2& size, const Color& color) {
    Ref<SceneObject> made = createQuad("quad");
    made->transform()->setPosition(place);
    made->transform()->setLocalScale({size.x, size.y, 1});
    auto renderer = made->get<MeshRenderer>();
    renderer->setSharedMaterial(material(color));
    return renderer;
  }
  static Ref<Canvas> screen() { return createObject("screen")->add<Canvas>(); }
  // The area is given in pixels from the lower left corner of the screen. The element is placed by
  // its centre: {100, 0, 100, 50} puts it at (150, 25).
  template <class T>
  static Ref<T> element(const Ref<Canvas>& canvas, const Rect& area) {
    auto made = createObject("element", canvas->object())->add<T>();
    made->transform()->setSizeDelta(area.size());
    made->transform()->setPosition({area.center().x, area.center().y, 0});
    return made;
  }

  void look() {
    // The request has to come before the step, since it is the step that paints. It holds for one
    // picture, so each look() asks anew.
    Painting::next([this](const Picture& painted) { picture = painted; });
    engine.step();
  }
  // "red", "blue", "white" or "black", whichever is nearest.
  std::string at(int x, int y) const {
    Color32 pixel = picture.pixels.at(static_cast<size_t>(y) * picture.size.x + x);
    // Green is not looked at. Yellow therefore counts as red, and anything with much red and much
    // blue as white.
    if (pixel.r > 120 && pixel.b > 120) return "white";
    if (pixel.r > 120) return "red";
    return pixel.b > 120 ? "blue" : "black";
  }

  Ref<Camera> camera = createObject("camera")->add<Camera>();
  Picture picture;
};

TEST_F(PaintingTest, TheNearestModelShowsWhereverItStands) {
  quad({-5, 0, 5}, {4, 4}, red);
  // The red quad covers pixels 30 to 70 in both directions and this one 10 to 90. At (50, 50) they
  // compete, while at (50, 80) there is just the blue one.
  auto behind = quad({-5, 0, 9}, {8, 8}, blue);  // hidden by the first one, though drawn later
  // The quad that lends its mesh stands at a height of 100, far outside the picture, so what shows
  // at pixel 150 comes from this call.
  drawMesh(quad({0, 100, 0}, {1, 1}, red)->mesh, moveTurnScale({5, 0, 5}, {}, Vec3::one * 4),
           material(blue));
  look();
  EXPECT_EQ(picture.size, (Vec2i{200, 100}));
  EXPECT_EQ(at(50, 50), "red");
  EXPECT_EQ(at(50, 80), "blue");
  EXPECT_EQ(at(150, 50), "blue") << "drawn without a renderer";
  EXPECT_EQ(at(100, 50), "white") << "the background";

  // Shows a grid, like the ruler of a building in hand.
  behind->sharedMaterial()->set("_gridTest", 8);
  look();
  EXPECT_EQ(at(50, 50), "blue");
}

TEST_F(PaintingTest, WhatStandsOnTheGroundThrowsItsShadowAwayFromTheSun) {
  camera->transform()->setPosition({0, 10, 0});
  camera->transform()->setEulerAngles({90, 0, 0});
  quad({}, {20, 10}, Color::white)->transform()->setEulerAngles({90, 0, 0});
  // A wall that is seen from its edge.
  auto wall = quad({0, 1, 0}, {4, 2}, red);
  wall->transform()->setEulerAngles({0, 90, 0});
  auto sun = createObject("sun")->add<Light>();
  sun->kind = Light::Kind::Directional;
  sun->shadows = Light::Shadows::Soft;
  sun->transform()->setEulerAngles({45, 90, 0});  // the sun shines to the right
  look();
  auto brightness = [&](int x, int y) {
    return picture.pixels.at(static_cast<size_t>(y) * picture.size.x + x).r;
  };
  EXPECT_LT(brightness(110, 50), brightness(90, 50) - 30) << "behind the wall";
  EXPECT_EQ(brightness(130, 50), brightness(90, 50)) << "beyond its shadow";
  // A wall in a late queue must still throw its shadow.
  wall->sharedMaterial()->setQueue(3600);
  look();
  EXPECT_LT(brightness(110, 50), brightness(90, 50) - 30) << "behind a wall that lies over others";

  // The light has an alpha of 0 and the background is now blue. If that alpha reached the ground,
  // blue would show through it.
  sun->color = {1, 0, 0, 0};
  camera->background = blue;
  look();
  EXPECT_EQ(at(20, 50), "red") << "no light makes the ground transparent";
}

TEST_F(PaintingTest, SmokeIsSeenWhileItsChimneyStandsBelowThePicture) {
  for (Emitter::Space space : {Emitter::Space::Local, Emitter::Space::World}) {
    Ref<SceneObject> chimney = createObject("chimney");
    // The lower edge of the picture is at -5, so the chimney itself is out of sight. A renderer
    // that is judged by the place of its object alone would be left out.
    const Vec3 below{0, -7, 5};
    chimney->transform()->setPosition(below);
    auto smoke = chimney->add<Emitter>();
    smoke->rate = 0;
    smoke->space = space;
    Particle puff;
    // Both ways put the puff at {0, 0, 5}, the middle of the picture: in local space 7 units above
    // the chimney, in world space directly.
    puff.position = space == Emitter::Space::Local ? Vec3{0, 7, 0} : Vec3{0, 0, 5};
    puff.size = 4;
    puff.color = blue;
    puff.lifetime = 9;
    smoke->write({puff}, 1);
    chimney->add<ParticleRenderer>()->setSharedMaterial(material(Color::white, 3000));
    look();
    EXPECT_EQ(at(100, 50), "blue");
    // Otherwise the puff of the first round could still show in the second.
    destroyNow(chimney);
  }
}

TEST_F(PaintingTest, BrightLightLeavesATranslucentColourItsHue) {
  // Red goes beyond 1 here. If the excess spilled into the other channels, or too much of the
  // white background came through, blue would pass 120 and the pixel would read as white.
  quad({}, {20, 10}, {1.3f, 0, 0, 0.8f})->transform()->setPosition({0, 0, 5});
  look();
  EXPECT_EQ(at(100, 50), "red");
}

TEST_F(PaintingTest, WhoFadesInAPoolIsSeenBeforeIt) {
  // The camera looks down at 45 degrees towards the origin. The ray through pixel (100, 60) meets
  // the body at a height of about 1.4 and the pool about 1.4 units behind it. Both share a queue,
  // so the order must come from the distance and not from which was made first: with 0.9 of blue
  // laid over it, the body would read as blue.
  camera->transform()->setPosition({0, 9, -9});
  camera->transform()->setEulerAngles({45, 0, 0});
  constexpr float nearlyWhole = 0.9f;
  auto body = quad({0, 2, 0}, {4, 4}, {1, 0, 0, nearlyWhole});
  auto pool = quad({0, 0, 0}, {20, 20}, {0, 0, 1, nearlyWhole});  // it came later than the body
  pool->transform()->setEulerAngles({90, 0, 0});
  for (const auto& one : {body, pool}) one->sharedMaterial()->setQueue(3000);
  look();
  EXPECT_EQ(at(20, 60), "blue");
  EXPECT_EQ(at(100, 60), "red");
}

TEST_F(PaintingTest, AModelTakesItsColourByAnyNameThatShadersHaveForIt) {
  for (const char* name : {"_BaseColor", "_MainColor", "_TintColor", "_TinitColor"}) {
    auto model = quad({0, 0, 5}, {20, 10}, Color::white);
    model->setValue(name, blue);
    look();
    EXPECT_EQ(at(100, 50), "blue") << name;
    // The models stand in the same place, so one that stays would show its blue for the next name
    // as well.
    model->object()->setActive(false);
  }
}

TEST_F(PaintingTest, AMarkedModelGlows) {
  auto plain = quad({-5, 0, 5}, {9, 9}, Color::white),
       marked = quad({5, 0, 5}, {9, 9}, Color::white);
  marked->setValue("_Fresnel", 1);
  marked->setValue("_FresnelColor", blue);
  look();
  EXPECT_EQ(at(50, 50), "white");
  auto pixel = [&](int x) { return picture.pixels.at(50 * 200 + x); };
  // The channels are compared directly, because at() calls a pixel white as long as it has enough
  // red, even if blue is clearly stronger.
  EXPECT_GT(pixel(150).b, pixel(150).r + 40);
}

TEST_F(PaintingTest, ABuildingSiteIsAsHighAsItHasRisen) {
  auto walls = quad({0, 0, 5}, {20, 10}, red), chimney = quad({0, 4, 4}, {2, 2}, blue);
  for (const auto& part : {walls, chimney}) {
    part->sharedMaterial()->shader()->properties.push_back("_Progress");
    // Half of a height of 5 leaves 2.5 units. The walls still show at pixel row 40, which is y =
    // -1, but the chimney, whose centre is at y = 4, must vanish entirely. The limit is thus one
    // height for both parts and does not start anew at the centre of each.
    part->setValue("_ModelHeight", 5);
    part->setValue("_Progress", 0.5f);
  }
  look();
  EXPECT_EQ(at(100, 40), "red");
  EXPECT_EQ(at(100, 90), "white");
}

TEST_F(PaintingTest, VerticesTintAModelUnlessTheyHoldNumbersForItsShader) {
  auto model = quad({0, 0, 5}, {20, 10}, Color::white);
  model->mesh->colors.assign(4, blue);
  look();
  EXPECT_EQ(at(100, 50), "blue");
  model->setSharedMaterial(material(red));
  // The last two numbers are beyond 1, so they are data and not a colour. The model has to keep
  // the red of its material.
  model->mesh->colors.assign(4, {0, 0, 2, 7});
  look();
  EXPECT_EQ(at(100, 50), "red");
}

TEST_F(PaintingTest, AMaskHidesPartsOfASurface) {
  auto mask = New<ByteTexture>(Vec2i{2, 1});
  mask->fill({0, 255});
  auto fog = quad({0, 0, 5}, {20, 10}, blue)->sharedMaterial();
  // This replaces the whole list, so the mask is the one property left. The material has no value
  // for it, and the mask comes from the globals below.
  fog->shader()->properties = {"_Mask"};
  fog->setQueue(3000);
  shaderGlobals().set("_Mask", Ref<Texture>(mask));
  look();
  EXPECT_EQ(at(10, 50), "white");
  EXPECT_EQ(at(190, 50), "blue");
}

TEST_F(PaintingTest, AMaskColoursPartsOfAnOpaqueSurface) {
  auto mask = New<ByteTexture>(Vec2i{2, 1});
  // The left texel is 0 and the right one 255, so the halves of the surface meet at pixel 100. The
  // checks at 10 and 190 stay far from that seam.
  mask->fill({0, 255});
  // The blue of 0.65 is about 166, which at() still calls white. Where the mask is full, blue must
  // fall to 120 or less while red stays, and the pixel then reads as red.
  auto land = quad({0, 0, 5}, {20, 10}, {1, 1, 0.65f, 1})->sharedMaterial();
  land->shader()->properties = {"_Mask"};
  land->set("_Mask", Ref<Texture>(mask));
  look();
  EXPECT_EQ(at(10, 50), "white");
  EXPECT_EQ(at(190, 50), "red");
}

TEST_F(PaintingTest, ASurfaceWithoutColoursHidesWhatLiesBehind) {
  quad({0, 0, 5}, {20, 10}, blue);
  auto mask = quad({-5, 0, 3}, {10, 10}, Color::white)->sharedMaterial();
  mask->shader()->properties = {"_ColorMask"};
  // It comes just before the red quad, at 3499 against 3500. It paints nothing itself, but it is
  // nearer, so on the left half the red quad is hidden and the blue one painted earlier remains.
  // On the right half red covers blue as usual.
  mask->setQueue(3499);
  quad({0, 0, 4}, {20, 10}, red)->sharedMaterial()->setQueue(3500);
  look();
  EXPECT_EQ(at(50, 50), "blue");
  EXPECT_EQ(at(150, 50), "red");
}

TEST_F(PaintingTest, AGridShowsItsPictureInEachCellButNotInThoseThatTurnTheirBacks) {
  auto cell = New<PixelTexture>(Vec2i{2, 1});
  cell->fill({toColor32(red), toColor32(blue)});
  cell->apply();
  cell->wrap = Texture::Wrap::Repeat;
  auto grid = quad({0, 0, 5}, {20, 10}, Color::white);
  grid->sharedMaterial()->setMainTexture(cell);
  // Two cells side by side are 100 pixels wide each, half red and half blue. The right cell is red
  // from 100 to 150 and blue from there to 200.
  grid->sharedMaterial()->setMainTextureScale({2, 1});
  // With this value the back of the quad is not painted, so after the half turn below the
  // background shows.
  grid->sharedMaterial()->set("_Cull", 2.0f);
  look();
  EXPECT_EQ(at(115, 50), "red");
  EXPECT_EQ(at(185, 50), "blue");
  grid->transform()->setEulerAngles({0, 180, 0});
  look();
  EXPECT_EQ(at(115, 50), "white");
}

TEST_F(PaintingTest, ABakedAnimationMovesItsModel) {
  auto poses = New<PoseTexture>();
  // The model is scaled by 4, so 2.5 show as 10.
  poses->poses = {{30, {}, {}}, {60, {2.5f, 0, 0}, {}}};
  auto soldier = quad({-5, 0, 5}, {4, 4}, red);
  soldier->sharedMaterial()->set("_Poses", Ref<Texture>(poses));
  PropertyBlock clip;
  // Halfway through a round the model has moved by about half of the 10 units, from x = -5 to near
  // 0, where it covers pixel 100. If the clip stopped at its last pose instead of starting again,
  // the model would stand at x = 5 and cover pixels 130 to 170.
  clip.set("_BeginTime", Time::now() - 1.5f);  // the clip is in its second round
  clip.set("_StartFrame", 30);
  clip.set("_FrameCount", 30);
  clip.set("_Speed", 1);
  soldier->setBlock(clip);
  look();
  EXPECT_EQ(at(100, 50), "red");
  EXPECT_EQ(at(45, 50), "white") << "where it was built";
}

TEST_F(PaintingTest, WhatWasDrawnIntoATextureShowsInImagesAndWhereItWasSeen) {
  // The texture is drawn in a step before the first look(), so painting is started by hand.
  Painting::begin();
  auto texture = New<RenderTexture>(RenderTexture::Description{{40, 20}});
  Ref<Camera> other = createObject("other")->add<Camera>();
  other->copyFrom(*camera);
  other->depth = -1;
  other->target = texture;
  // Layers are bits: layer 1 is bit 1, with the value 2. The quad on layer 1 is therefore seen by
  // this camera and not by the main one, whose value of 1 stands for layer 0.
  other->layers = 2;
  auto seen = quad({-5, 0, 5}, {10, 10}, red);
  seen->object()->setLayer(1);
  camera->layers = 1;
  engine.step();
  other->setEnabled(false);  // the texture keeps its picture

  auto ground = quad({0, 2.5f, 8}, {20, 5}, blue)->sharedMaterial();
  // The material is blue, yet red and white are expected. Its colour must not tint what the other
  // camera has drawn.
  ground->setMainTexture(texture);
  // The image shows the whole texture on 100 pixels. The red quad filled the left half of the
  // view, so red reaches from 100 to 150 and the rest is white.
  element<RawImage>(screen(), {100, 0, 100, 50})->setTexture(texture);
  // The next one waits for a picture, as that of a video does.
  element<RawImage>(screen(), {0, 0, 50, 50})
      ->setTexture(New<RenderTexture>(RenderTexture::Description{{40, 20}}));
  look();
  EXPECT_EQ(at(50, 75), "red") << "the ground, where the other camera saw something";
  EXPECT_EQ(at(150, 75), "white") << "the ground elsewhere";
  EXPECT_EQ(at(110, 25), "red") << "the image";
  EXPECT_EQ(at(190, 25), "white") << "the image";
  EXPECT_EQ(at(25, 25), "black") << "the image that waits";
}

TEST_F(PaintingTest, ACopyKeepsWhatACameraHasDrawn) {
  Painting::begin();
  auto copy = New<RenderTexture>(RenderTexture::Description{{20, 10}});
  // The callback is kept in a variable because remove() needs one that equals the one added, and a
  // second lambda would not.
  Callback<void(const Ref<CommandBuffer>&, const DrawTarget&)> keep =
      [copy](const Ref<CommandBuffer>& buffer, const DrawTarget& drawn) {
        buffer->copy(drawn, copy);
      };
  camera->onPicture.add(keep);
  auto wall = quad({0, 0, 5}, {20, 10}, red);
  engine.step();
  // Without this, the next picture, which no longer has the wall, would be copied over the one to
  // keep.
  camera->onPicture.remove(keep);
  destroyNow(wall->object());
  element<RawImage>(screen(), {0, 0, 100, 100})->setTexture(copy);
  look();
  EXPECT_EQ(at(50, 50), "red");
  EXPECT_EQ(at(150, 50), "white");
}

TEST_F(PaintingTest, AnAtlasShowsThePictureThatWasCopiedIntoIt) {
  Painting::begin();
  // This hides the picture of the fixture within the test. The checks with at() still read the
  // painted one.
  auto picture = New<PixelTexture>(Vec2i{1, 1});
  picture->fill({toColor32(red)});
  picture->apply();
  auto copy = material(Color::white);
  copy->set("_CopyTexture", Ref<Texture>(picture));
  // The numbers are the left, right, lower and upper edge as parts of the atlas, so 0.5 to 1
  // across and 0 to 1 in height. The left half gets nothing and reads as white.
  copy->set("_AreaRect", Vec4{0.5f, 1, 0, 1});  // the right half
  auto atlas = New<RenderTexture>(RenderTexture::Description{{20, 10}});
  auto buffer = New<CommandBuffer>("copy");
  buffer->setTarget(atlas);
  // The target has to be set before the drawing that goes into it, and nothing is drawn until the
  // buffer is handed over below.
  buffer->drawScreen(copy);
  Rendering::drawNow(buffer);
  element<RawImage>(screen(), {0, 0, 200, 100})->setTexture(atlas);
  look();
  EXPECT_EQ(at(50, 50), "white");
  EXPECT_EQ(at(150, 50), "red");
}

// A chart of two red parts and a blue one, with room between them.
class Chart : public Graphic {
 protected:
  // Positions count from the centre of the element, so on the full screen -100 is pixel 0 and 100
  // is pixel 200. The middle part begins 20 above the centre, at row 70.
  void buildMesh(VertexHelper& mesh) override {
    mesh.addQuad({-100, -50}, {-60, 50}, toColor32(red), {0, 0}, {1, 1});
    mesh.addQuad({-20, 20}, {20, 50}, toColor32(red), {0, 0}, {1, 1});
    mesh.addQuad({60, -50}, {100, 50}, toColor32(blue), {0, 0}, {1, 1});
  }
};

TEST_F(PaintingTest, EachPartOfAChartHasItsColourAndNothingLiesBetweenThem) {
  element<Chart>(screen(), {0, 0, 200, 100});
  look();
  EXPECT_EQ(at(20, 50), "red");
  EXPECT_EQ(at(180, 50), "blue");
  // Three of these lie in the gaps between the parts. Pixel 100 lies below the middle part, which
  // starts higher than row 50.
  for (int x : {50, 70, 100, 150}) EXPECT_EQ(at(x, 50), "white") << x;
}

TEST_F(PaintingTest, AShapeIsWholeWhereItsPartsOverlap) {
  struct Knot : Graphic {
    void buildMesh(VertexHelper& mesh) override {
      mesh.addQuad({-50, -25}, {50, 25}, toColor32(red), {0, 0}, {1, 1});
      // Its left and right are swapped, so its corners run in the opposite direction. If
      // directions were added up where the two quads overlap, they would cancel out and leave a
      // hole in the middle.
      mesh.addQuad({25, -50}, {-25, 50}, toColor32(red), {0, 0}, {1, 1});  // the other way round
    }
  };
  element<Knot>(screen(), {0, 0, 200, 100});
  look();
  EXPECT_EQ(at(100, 50), "red");
}

TEST_F(PaintingTest, ParticlesOfAPanelLieAmongItsGraphics) {
  Ref<Canvas> canvas = screen();
  element<Graphic>(canvas, {0, 0, 200, 100})->setColor(blue);
  auto sparks = element<UiParticles>(canvas, {0, 0, 100, 100});
  sparks->transform()->setEulerAngles({-90, 0, 0});  // they fly upwards
  auto emitter = sparks->object()->add<Emitter>();
  emitter->rate = 0;
  Particle spark;
  // Sizes on a canvas are in pixels. The spark covers 20 to 80 around the centre of its area at
  // 50, so pixel 90 shows the panel.
  spark.size = 60;
  spark.color = red;
  spark.lifetime = 9;
  emitter->write({spark}, 1);
  look();
  EXPECT_EQ(at(50, 50), "red");
  EXPECT_EQ(at(90, 50), "blue");
}

TEST_F(PaintingTest, WhatWasPushedFarBackIsHidden) {
  Ref<Canvas> canvas = screen();
  element<Graphic>(canvas, {0, 0, 200, 100})->setColor(blue);
  auto part = createObject("part", canvas->object())->add<Canvas>();
  element<Graphic>(part, {0, 0, 200, 100})->setColor(red);
  // The part comes after the blue element and lies over it at 0. Far back it must vanish instead
  // of being painted in its usual order.
  for (float z : {30000, 0}) {
    part->transform()->setLocalPosition({0, 0, z});
    look();
    EXPECT_EQ(at(100, 50), z > 0 ? "blue" : "red");
  }
}

// The colours of a shape, a picture and a letter go from red on the left to blue on the right.
class Sunset : public MeshEffect {
 public:
  // Replaces the colour of each corner by its side of the centre, and the colours in between come
  // from blending across the shape. A tint set on the graphic is lost by this.
  void modifyMesh(VertexHelper& mesh) override {
    for (UiVertex& corner : mesh.vertices()) {
      corner.color = toColor32(corner.position.x < 0 ? red : blue);
      if (isGray) corner.uv[1] = UiVertex::gray;
    }
  }
  bool isGray = false;
};

Ref<Texture> whitePicture() {
  auto texture = New<PixelTexture>(Vec2i{40, 10});
  // The number of colours has to fit the size: 40 x 10 pixels are 400.
  texture->fill(std::vector(400, toColor32(Color::white)));
  texture->apply();
  return texture;
}

TEST_F(PaintingTest, TheCornersOfAShapeAPictureAndALetterHaveColoursOfTheirOwn) {
  Ref<Canvas> canvas = screen();
  // The shape takes rows 0 to 25, the image 25 to 50 and the letter 50 to 100, hence the checks in
  // rows 12, 37 and 75.
  auto shape = element<Graphic>(canvas, {0, 0, 200, 25});
  auto image = element<RawImage>(canvas, {0, 25, 200, 25});
  image->setTexture(whitePicture());
  auto letter = element<TextView>(canvas, {50, 50, 100, 50});
  letter->setText("\u2588");  // a full block
  letter->setFontSize(40);
  letter->setAlign(Align::Center);
  for (const Ref<Graphic>& one : {Ref<Graphic>(shape), Ref<Graphic>(image), Ref<Graphic>(letter)})
    one->object()->add<Sunset>();
  look();
  for (int y : {12, 37}) {
    EXPECT_EQ(at(10, y), "red");
    EXPECT_EQ(at(190, y), "blue");
  }
  // The letter is centred at pixel 100 and narrower than its area, so it is checked 16 pixels to
  // either side instead of near the edges of the screen.
  EXPECT_EQ(at(84, 75), "red");
  EXPECT_EQ(at(116, 75), "blue");
}

TEST_F(PaintingTest, APictureHasItsTintOrIsGray) {
  auto image = element<RawImage>(screen(), {0, 0, 200, 100});
  image->setTexture(whitePicture());
  image->setColor(blue);
  look();
  EXPECT_EQ(at(100, 50), "blue");
  image->object()->add<Sunset>()->isGray = true;
  look();
  const Color32 pixel = picture.pixels.at(50 * 200 + 100);
  // Red and blue are equal in a gray, which at() has no name for.
  EXPECT_EQ(pixel.r, pixel.b);
}

TEST_F(PaintingTest, APictureGoesOnBeyondItsEdgesAsItsTextureSays) {
  auto texture = New<PixelTexture>(Vec2i{2, 1});
  texture->fill({toColor32(red), toColor32(blue)});
  texture->apply();
  auto image = element<RawImage>(screen(), {0, 0, 200, 100});
  image->setTexture(texture);
  // The picture is asked for twice its width, so each texel takes 50 pixels. The first two
  // quarters are the texture itself and the last two lie beyond its edge: repeated they are red
  // and blue, clamped they stay blue, mirrored they are blue and red.
  image->setUvRect({0, 0, 2, 1});
  const struct {
    Texture::Wrap wrap;
    std::string third, fourth;
  } cases[] = {{Texture::Wrap::Repeat, "red", "blue"},
               {Texture::Wrap::Clamp, "blue", "blue"},
               {Texture::Wrap::Mirror, "blue", "red"}};
  for (const auto& one : cases) {
    // The texture was handed to the image before, so a change to it has to take effect in the next
    // picture.
    texture->wrap = one.wrap;
    look();
    EXPECT_EQ(at(10, 50), "red");
    EXPECT_EQ(at(125, 50), one.third);
    EXPECT_EQ(at(190, 50), one.fourth);
  }
}

TEST_F(PaintingTest, NumbersInAPictureFontStandWhereTheirAlignPutsThem) {
  auto number = element<PictureText>(screen(), {0, 0, 200, 100});
  number->setFont(New<Font>());
  number->setFontSize(40);
  number->setColor(red);
  // No align is set, and both lines are expected at the left edge, one in each half of the height.
  // The middle of the screen stays empty.
  number->setText("\u2588\n\u2588");  // a full block in each of two lines
  look();
  EXPECT_EQ(at(10, 75), "red");
  EXPECT_EQ(at(10, 27), "red");
  EXPECT_EQ(at(100, 50), "white") << "the middle";
}

TEST_F(PaintingTest, ATextInTheWorldHasAsManyLinesAsItSays) {
  auto sign = quad({0, 0, 5}, {1, 1}, red)->object()->add<WorldText>();
  // With the background as red as the quad, white can come from the letters alone.
  camera->background = red;
  sign->text = "\u2588<br>\u2588";
  sign->fontSize = 3;
  look();
  EXPECT_EQ(at(100, 68), "white");
  EXPECT_EQ(at(100, 32), "white");
  EXPECT_EQ(at(80, 50), "red") << "beside the lines";
}

TEST_F(PaintingTest, ShapesAndLettersLieOverAllElse) {
  Ref<Canvas> canvas = screen();
  // The quad is made after the canvas and must still lie below it.
  quad({0, 0, 5}, {20, 10}, red);
  auto button = element<Graphic>(canvas, {0, 0, 100, 100});
  button->setColor(Color::black);
  auto text = element<TextView>(canvas, {0, 0, 100, 100});
  text->setText("\u2588");  // a full block, which fills the whole letter
  text->setFontSize(80);
  text->setAlign(Align::Center);
  look();
  EXPECT_EQ(at(50, 50), "white") << "the letter";
  // The letter is centred at 50, so reaching pixel 85 means that it is at least 70 wide at a size
  // of 80. Pixel (3, 3) is outside it and shows the button.
  EXPECT_EQ(at(85, 50), "white") << "the letter fills the room that it takes";
  EXPECT_EQ(at(3, 3), "black") << "the button";
  EXPECT_EQ(at(150, 50), "red");
  // Without the button the quad appears in the corner, which shows that it was there all along and
  // merely covered.
  button->object()->setActive(false);
  look();
  EXPECT_EQ(at(3, 3), "red");
}

}  // namespace
}  // namespace engine
