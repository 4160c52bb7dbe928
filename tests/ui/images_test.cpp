/*
 * Checks picture controls by the sprite or texture they hold, the size of their rectangle and the
 * vertices of their mesh. Names, atlases and textures can be set before their files are there, and
 * load() then brings the files in. The cases vary the order of these calls, because a late file
 * must not replace something set after it was asked for. Meshes are read after a step or a load(),
 * which rebuilds them. The last fixture adds UMirrorMesh to an image and reads its triangles.
 */
#include "client/ui/widgets/umirror_mesh.h"
#include "client/ui/widgets/uraw_image.h"
#include "client/ui/widgets/uskew_image.h"
#include "client/ui/widgets/utile_image.h"
#include "engine/graphics/picture.h"
#include "tests/ui/control_screen.h"

namespace client {
namespace {

using namespace Vorn::UI;
using engine::Color;
using engine::Image;
using engine::Texture;

// The numbers below rest on these parts. In a texture 100 wide, the sword spans 0 to 0.4 and the
// frame 0.5 to 0.8, with borders of 10. Each call makes a new atlas.
Ref<engine::SpriteAtlas> atlas() {
  Ref<engine::SpriteAtlas> atlas = New<engine::SpriteAtlas>();
  atlas->texture = New<Texture>();
  atlas->texture->width = atlas->texture->height = 100;
  atlas->parts = {{"sword", {0, 0, 40, 20}, {}, {}},
                  {"frame", {50, 0, 30, 30}, {10, 10, 10, 10}, {}}};
  return atlas;
}

class ImageControls : public ControlScreen {
 protected:
  // The second texture coordinates of the first vertex carry the gray mark. An empty mesh throws
  // here, so the image needs a sprite first.
  static Vec2 second(engine::Graphic& graphic) { return graphic.mesh().vertices().at(0).uv[1]; }
};

TEST_F(ImageControls, AnImageTakesItsSpritesFromTheAtlasAndOwnsThem) {
  engine.expectError("has no sprite missing");
  auto image = place<UImage>({0, 0, 100, 50});
  engine.step();
  EXPECT_EQ(image->mesh().vertexCount(), 0);  // no white rectangle shows before the picture comes
  Ref<engine::Sprite> given = New<engine::Sprite>();
  image->setSprite(given);
  image->spriteAtlas(atlas());
  image->spriteName("sword");
  EXPECT_TRUE(given);  // a picture that somebody else has set isn't destroyed
  Ref<engine::Sprite> sword = image->sprite();
  image->setNativeSize();
  EXPECT_EQ(image->transform()->rect().size(), Vec2(40, 20));
  image->spriteName("missing");
  // The image made this sprite from the atlas itself, so it destroys it when the name changes. A
  // reference to a destroyed object tests as false.
  EXPECT_FALSE(sword);
  EXPECT_FALSE(image->sprite());
  engine.step();  // it is told when the image would show
  image->spriteName("frame");
  Ref<engine::Sprite> frame = image->sprite();
  auto other = place<UImage>({0, 0, 100, 50});
  other->spriteAtlas(atlas());
  other->spriteName("sword");
  // The frame belongs to the first image. When the other one moves on to its own frame, it must
  // not destroy this borrowed sprite.
  other->setSprite(frame);
  other->spriteName("frame");
  EXPECT_EQ(image->sprite(), frame);
  engine::destroyNow(image->object());
  // The owner takes its sprite along when it is destroyed.
  EXPECT_FALSE(frame);
}

TEST_F(ImageControls, AnAtlasArrivesAndTheOldPictureStaysUntilThen) {
  auto image = place<UImage>({0, 0, 100, 50});
  image->spriteAtlas(New<engine::SpriteAtlas>());  // that of a former picture, which has no sword
  image->spriteName("sword");
  EXPECT_FALSE(image->sprite());
  image->SetAtlas("pictures/icons");
  // There is no sprite to measure yet, so the wish is remembered and fulfilled by the 8 x 8
  // picture that load() brings.
  image->setNativeSize();  // the image takes the size of the picture that comes
  load();
  ASSERT_TRUE(image->sprite());
  EXPECT_EQ(image->transform()->sizeDelta(), Vec2(8, 8));
  image->SetAtlas("pictures/icons");
  image->spriteAtlas(atlas());  // another atlas is set before the first one is there
  load();
  // Two parts identify the atlas made here, so the file that came later was dropped.
  EXPECT_EQ(image->spriteAtlas()->parts.size(), 2u);
  image->SetAtlas("pictures/icons");
  image->setNativeSize();
  image->spriteAtlas(atlas());  // this atlas has another size for the picture
  // The wish for the native size was already met by the atlas set above. It must not come back
  // with the next file and overwrite this size.
  image->transform()->setSizeDelta({30, 30});
  image->SetAtlas("pictures/icons");
  load();
  EXPECT_EQ(image->transform()->sizeDelta(), Vec2(30, 30));
  Ref<engine::SpriteAtlas> shown = image->spriteAtlas();
  image->SetAtlas("pictures/sea");  // this file is no atlas
  // A request alone changes nothing. Once the file turns out to be no atlas, both the atlas and
  // the sprite go.
  EXPECT_EQ(image->spriteAtlas(), shown);
  load();
  EXPECT_FALSE(image->spriteAtlas());
  EXPECT_FALSE(image->sprite());
}

TEST_F(ImageControls, APictureStaysUntilTheNextOneHasItsAtlas) {
  auto image = place<UImage>({0, 0, 100, 50});
  image->spriteAtlas(atlas());
  image->spriteName("frame");
  image->SetAtlas("pictures/icons");
  image->spriteName("sword");  // both atlases have a sword
  // The old atlas has a sword too, but the new name is meant for the atlas that is on its way.
  // Taking it from the old one would briefly show the wrong picture.
  EXPECT_EQ(image->sprite()->name(), "frame");
  load();
  EXPECT_EQ(image->sprite()->size(), Vec2(8, 8));
}

TEST_F(ImageControls, ASpriteThatTheRulesGiveStaysWhenAnAtlasComes) {
  auto image = place<UImage>({0, 0, 100, 50});
  image->spriteName("sword");
  image->SetAtlas("pictures/icons");
  Ref<engine::Sprite> given = New<engine::Sprite>();
  image->setSprite(given);
  load();
  EXPECT_EQ(image->sprite(), given);
  // The name is already "sword", so it is emptied first to make the next call a real change that
  // replaces the given sprite.
  image->spriteName("");
  image->spriteName("sword");  // the sword of the atlas
  EXPECT_EQ(image->sprite()->size(), Vec2(8, 8));
}

TEST_F(ImageControls, GrayMarksTheMeshAndIsTakenBackOnce) {
  auto image = place<UImage>({0, 0, 100, 50});
  image->setSprite(New<engine::Sprite>());
  image->SetGray(true);
  engine.step();
  EXPECT_EQ(second(*image), Vec2(2, 2));
  image->setColor({1, 0, 0, 1});
  engine.step();
  // A new color rebuilds the vertices, and the mark must be written again with them.
  EXPECT_EQ(second(*image), Vec2(2, 2));
  image->SetGray(false);
  engine.step();
  EXPECT_EQ(second(*image), Vec2(0, 0));

  auto raw = place<URawImage>({0, 0, 100, 50});
  raw->setColor({0.2f, 0.4f, 0.6f, 0.8f});
  raw->SetGray(true, 0.5f);
  EXPECT_EQ(raw->color(), Color(0.2f, 0.4f, 0.6f, 0.5f));
  raw->SetGray(true, 1);
  raw->SetGray(false, 1);
  // Gray was set twice in a row. The second call must not store the color changed by the first as
  // the original, or the opacity would come back as 0.5 instead of 0.8.
  EXPECT_EQ(raw->color(), Color(0.2f, 0.4f, 0.6f, 0.8f));
}

TEST_F(ImageControls, OnlyTheTextureAskedForLastIsShown) {
  auto raw = place<URawImage>({0, 0, 10, 10});
  raw->SetTexture("pictures/sea", true);
  load();
  ASSERT_TRUE(raw->texture());
  EXPECT_EQ(raw->texture()->name(), "sea");
  // The second argument asks for the native size, so the 10 x 10 rectangle grows to that of the
  // texture.
  EXPECT_EQ(raw->transform()->rect().size(), Vec2(60, 24));
  raw->SetTexture("pictures/land", false);
  // This file is no texture, so the former one stays.
  raw->SetTexture("UIV2/Material/UIImageAnim", false);
  load();
  engine.steps(50);  // long after everything unused has gone
  Vorn::Res::AssetSystem::Release();
  ASSERT_TRUE(raw->texture());
  // The request for the land was replaced by a later one that failed, so neither changes the
  // picture. The sea must also survive the release, because the control still uses it.
  EXPECT_EQ(raw->texture()->name(), "sea");
  Ref<engine::Texture> portrait = New<engine::Texture>();
  raw->SetTexture("pictures/land", false);
  raw->setTexture(portrait);  // another texture is set before the land is there
  load();
  // Setting a texture directly cancels the request that is still loading.
  EXPECT_EQ(raw->texture(), portrait);
  raw->SetTexture("pictures/land", false);
  load();
  EXPECT_EQ(raw->texture()->name(), "land");
  raw->ClearTexture(true);
  EXPECT_FALSE(raw->texture());
  EXPECT_EQ(raw->curResPath, "");
}

TEST_F(ImageControls, OfTwoDownloadsOnlyTheLatestIsShown) {
  for (int width : {1, 2}) {
    engine::Picture picture{{width, 1}, std::vector<engine::Color32>(width)};
    Write("net" + std::to_string(width), engine::toText(engine::writePng(picture)));
  }
  std::string address = "file://" + std::filesystem::absolute(folder + "/package/net").string();
  auto raw = place<URawImage>({0, 0, 10, 10});
  raw->SetTexture("pictures/sea", false);
  load();
  raw->SetNetTexture(address + "2", true);
  // Unlike SetTexture(), a download clears the former picture at once.
  EXPECT_FALSE(raw->texture());
  raw->SetNetTexture(address + "1", true);
  engine.finishAll = true;
  engine.steps(3);
  engine.finishAll = false;
  ASSERT_TRUE(raw->texture());
  // Both downloads finish within these steps. The picture asked for last is 1 wide, so a width of
  // 2 would mean that the earlier one won.
  EXPECT_EQ(raw->transform()->rect().size(), Vec2(1, 1));
}

// Lists copy their cells in whatever state the rules have left the first one.
TEST_F(ImageControls, ACopyIsLikeItsOriginalAndOutlivesIt) {
  auto image = place<UImage>({0, 0, 100, 50});
  image->spriteAtlas(atlas());
  image->spriteName("sword");
  image->SetGray(true);
  auto waiting = place<UImage>({0, 0, 100, 50});
  waiting->spriteName("sword");
  waiting->SetAtlas("pictures/icons");
  auto raw = place<URawImage>({0, 0, 10, 10});
  raw->SetTexture("pictures/sea", true);
  auto copyOf = [this](const Ref<engine::Component>& original) {
    Ref<engine::SceneObject> made = engine::copy(original->object(), canvas);
    // The original goes before anything has loaded. The copies therefore need their own sprites
    // and must carry on the pending requests themselves.
    engine::destroyNow(original->object());
    return made;
  };
  Ref<UImage> sword = copyOf(image)->get<UImage>(), late = copyOf(waiting)->get<UImage>();
  Ref<URawImage> sea = copyOf(raw)->get<URawImage>();
  load();
  ASSERT_TRUE(sword->sprite());
  EXPECT_EQ(second(*sword), Vec2(2, 2));
  EXPECT_TRUE(late->sprite());
  ASSERT_TRUE(sea->texture());
  EXPECT_EQ(sea->transform()->rect().size(), Vec2(60, 24));
}

TEST_F(ImageControls, APictureThatFailedComesWhenItIsAskedForAgain) {
  std::string address = "file://" + std::filesystem::absolute(folder + "/package/late").string();
  auto raw = place<URawImage>({0, 0, 10, 10});
  engine.finishAll = true;
  raw->SetNetTexture(address, false);
  engine.steps(200);  // long enough for all tries
  EXPECT_FALSE(raw->texture());
  Write("late", engine::toText(engine::writePng({{1, 1}, {engine::Color32()}})));
  // The same address is asked for again after all tries have failed, so the failure must not be
  // remembered as final.
  raw->SetNetTexture(address, false);
  engine.steps(100);  // the picture comes with the next try
  engine.finishAll = false;
  EXPECT_TRUE(raw->texture());
}

TEST_F(ImageControls, ASheetOfPicturesBorrowsItsMaterial) {
  auto raw = place<URawImage>({0, 0, 10, 10});
  raw->SetTextureWithAnim("pictures/sea", false, false, 1, 1);
  Ref<engine::Material> plain = raw->material();
  ASSERT_TRUE(plain);
  raw->SetTextureWithAnim("pictures/sea", false, true, 4, 2);
  // No file has loaded yet, and the material still changes at once.
  EXPECT_NE(raw->material(), plain);
  EXPECT_EQ(raw->material()->get<int>("_row"), 4);
  load();
  // While the next picture loads, the present one keeps its own way of showing.
  raw->SetTextureWithAnim("pictures/land", false, false, 1, 1);
  EXPECT_NE(raw->material(), plain);
  load();
  // The very same material returns, which shows that it is shared and not made anew for each
  // change.
  EXPECT_EQ(raw->material(), plain);
}

TEST_F(ImageControls, CornersMoveAndTexturesRepeatByScreenPixels) {
  auto skew = place<USkewImage>({0, 0, 100, 50});
  skew->setSprite(New<engine::Sprite>());
  skew->OffsetRightTop({10, 5, 0});
  skew->OffsetRightButtom({1, 0, 0});
  engine.step();
  // The image reaches from -50 to 50 and from -25 to 25. The right top corner (50, 25) moves by
  // (10, 5), and the right bottom one (50, -25) by (1, 0).
  EXPECT_EQ(skew->mesh().vertices()[2].position, Vec3(60, 30, 0));
  EXPECT_EQ(skew->mesh().vertices()[3].position, Vec3(51, -25, 0));

  canvas->get<engine::Canvas>()->scaleFactor = 2;
  auto tiles = place<UTileImage>({0, 0, 10, 10});
  tiles->setTexture(atlas()->texture);
  tiles->transform()->setSizeDelta({200, 50});
  // The width of 200 units is 400 pixels at a scale of 2, which holds the 100 pixel texture 4
  // times. The height of 50 units holds it once.
  EXPECT_EQ(tiles->uvRect(), Rect(0, 0, 4, 1));
  EXPECT_EQ(tiles->texture()->wrap, engine::Texture::Wrap::Repeat);
  auto late = place<UTileImage>({0, 0, 200, 50});
  late->setTexture(atlas()->texture);
  // Here the size was there before the texture. Either order must give the same tiles.
  EXPECT_EQ(late->uvRect(), tiles->uvRect());
  canvas->setActive(false);
  late->transform()->setSizeDelta({100, 50});
  canvas->setActive(true);
  engine.step();
  // The size changed while the canvas was inactive, so the tiles have to catch up when it wakes:
  // 100 * 2 / 100 = 2.
  EXPECT_EQ(late->uvRect(), Rect(0, 0, 2, 1));
  late->setUvRect({0.5f, 0, 2, 1});  // the rules let the tiles drift
  engine.step();
  // A step without a change of size must not reset what the rules have set.
  EXPECT_EQ(late->uvRect().x, 0.5f);
  late->transform()->setAnchorMin({0, 0});  // the image is as wide as its screen
  late->transform()->setAnchorMax({1, 0});
  late->transform()->setSizeDelta({0, 50});
  // With stretched anchors sizeDelta has a width of 0, so the tiles must be counted from the real
  // rectangle.
  EXPECT_EQ(late->uvRect().width, late->transform()->rect().width / 100 * 2);
}

// Mirrored pictures

using Effects::UMirrorMesh;

class MirroredImage : public ImageControls {
 protected:
  MirroredImage() {
    // The effect is added after the sprite is set, so it has to take hold of an image that already
    // shows something.
    image->spriteAtlas(atlas());
    image->spriteName("sword");
    effect = image->object()->add<UMirrorMesh>();
  }
  const std::vector<engine::UiVertex>& vertices() {
    engine.step();
    return image->mesh().vertices();
  }
  // How much of the picture's width is seen at a place, or -1 beside it.
  float seenAt(float x, float y) {
    // The mesh is read as a list of triangles, three vertices each. The weights v and w tell how
    // near the place is to b and c. It lies outside if either is negative or their sum exceeds 1;
    // otherwise the weights blend the three texture coordinates.
    const auto& all = vertices();
    for (size_t i = 0; i < all.size(); i += 3) {
      const Vec3 &a = all[i].position, &b = all[i + 1].position, &c = all[i + 2].position;
      float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
      float v = ((x - a.x) * (c.y - a.y) - (c.x - a.x) * (y - a.y)) / area;
      float w = ((b.x - a.x) * (y - a.y) - (x - a.x) * (b.y - a.y)) / area;
      if (v < 0 || w < 0 || v + w > 1) continue;
      return all[i].uv[0].x * (1 - v - w) + all[i + 1].uv[0].x * v + all[i + 2].uv[0].x * w;
    }
    return -1;
  }

  Ref<UImage> image = place<UImage>({0, 0, 100, 50});
  Ref<UMirrorMesh> effect;
};

TEST_F(MirroredImage, AHalfFillsTheWhole) {
  EXPECT_EQ(vertices().size(), 12u);
  // The left half, 50 wide, holds the whole sprite. At -40 that is 10 / 50 * 0.4 = 0.08, and the
  // right half mirrors it.
  EXPECT_NEAR(seenAt(-40, 3), 0.08f, 1e-4);  // the sprite takes 0.4 of its texture
  EXPECT_NEAR(seenAt(40, 3), 0.08f, 1e-4);
  image->setNativeSize();
  // The native width doubles from 40 to 80, because the sprite fills just one half.
  EXPECT_EQ(image->transform()->rect().size(), Vec2(80, 20));
  UMirrorMesh::ApplyGraphicMirrorStyle(3, image->object());
  // Style 3 mirrors both ways, which gives four quads of 6 vertices.
  EXPECT_EQ(vertices().size(), 24u);
  effect->mirrorType(UMirrorMesh::MirrorType::Vertical);
  effect->isReversed(true);
  // Mirrored vertically, the sprite takes the full width of 80. At -30 that is 10 / 80 * 0.4 =
  // 0.05, and turned across in the other half 0.4 - 0.05 = 0.35.
  EXPECT_NEAR(seenAt(-30, -3), 0.05f, 1e-4);
  EXPECT_NEAR(seenAt(-30, 3), 0.35f, 1e-4);  // the picture is mirrored across as well
  UMirrorMesh::ApplyGraphicMirrorStyle(0, image->object());
  // Style 0 takes the effect off again and leaves the plain quad of the image.
  EXPECT_EQ(vertices().size(), 4u);
}

TEST_F(MirroredImage, ASlicedOneKeepsItsBorderAndDropsWhatIsFlat) {
  image->spriteName("frame");
  image->setType(Image::Type::Sliced);
  // The right column shrinks to half its width; nothing is flat.
  EXPECT_EQ(vertices().size(), 2u * 54);
  // The border keeps its size of 10, so a place 5 from the edge shows 0.5 + 0.05. The same place
  // on the right mirrors it.
  EXPECT_NEAR(seenAt(-45, 0), 0.55f, 1e-4);
  EXPECT_NEAR(seenAt(45, 0), 0.55f, 1e-4);
  image->transform()->setSizeDelta({15, 50});  // borders of 7.5 leave no room between them
  for (const auto& vertex : vertices()) EXPECT_LE(std::abs(vertex.position.x), 7.5f);
  // The middle column has no width left, so its triangles are dropped and fewer than 108 vertices
  // remain.
  EXPECT_LT(image->mesh().vertexCount(), 2 * 54);
}

TEST_F(MirroredImage, EveryOtherTileIsMirroredAndFilledOnesStayAsTheyAre) {
  image->setType(Image::Type::Tiled);  // the tiles are 40 wide, and the last one is cut
  // The tiles start at -50, -10 and 30. At -40 the first shows 10 / 100 = 0.1. At 0 the second is
  // mirrored and shows 0.4 - 0.1 = 0.3. At 35 the third is the right way round again and shows
  // 0.05.
  EXPECT_NEAR(seenAt(-40, -10), 0.1f, 1e-4);
  EXPECT_NEAR(seenAt(0, -10), 0.3f, 1e-4);
  EXPECT_NEAR(seenAt(35, -10), 0.05f, 1e-4);
  engine.expectError("不支持Filled");
  image->setType(Image::Type::Filled);
  // The effect reports that it can't handle this type and leaves the four vertices of the image
  // untouched.
  EXPECT_EQ(vertices().size(), 4u);
}

}  // namespace
}  // namespace client
