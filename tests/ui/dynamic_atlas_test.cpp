/*
 * Checks how pictures are packed into shared 256 by 256 pages at run time, and how image widgets
 * borrow places there. The first fixture talks to the atlas itself: it hands over bare textures
 * and turns each answer into text such as "0: 0 104". The second adds widgets that first show a
 * picture from its own file and some frames later from an atlas page, so its tests step the engine
 * between a request and its result. Places are shared by name and counted, so several tests give
 * back as many uses as they took and then look whether the name is gone.
 */
#include "client/ui/widgets/atlas/dynamic_atlas.h"

#include "client/ui/widgets/atlas/dynamic_atlas_mgr.h"
#include "client/ui/widgets/atlas/dynamic_image.h"
#include "client/ui/widgets/atlas/dynamic_update_mgr.h"
#include "engine/pipeline/rendering.h"
#include "tests/ui/control_screen.h"

namespace client {
namespace {

using namespace DOvezu;
using engine::Texture;

class RunTimeAtlas : public ControlScreen {
 protected:
  RunTimeAtlas() {
    // Written before the atlas is asked for, so that whoever looks for this material from then on
    // finds it.
    Write("resources/Material/DynamicImageCopy.asset", R"({"class": "Material"})");
    atlas = DynamicAtlasMgr::Instance()->GetDynamicAtlas(DynamicAtlasGroup::Size_256);
  }
  static Ref<Texture> texture(const std::string& name, int width, int height) {
    auto texture = New<Texture>();
    texture->setName(name);
    texture->width = width;
    texture->height = height;
    return texture;
  }
  // Puts a picture into the atlas. Answers the number of its page and its place there.
  std::string put(const std::string& name, int width, int height) {
    // Stays as it is when the atlas answers without a page or doesn't answer at all.
    std::string place = "nowhere";
    // The callback writes to a local variable that is returned right afterwards, so this works
    // only while the atlas answers before SetTexture returns.
    atlas->SetTexture(texture(name, width, height), [&](const Ref<Texture>& page, engine::Rect rect,
                                                        const std::string& of) {
      if (!page) return;
      EXPECT_EQ(of, name);
      // A page's name ends in its number: "DynamicAtlas-256*256-0" gives "0" from behind the last
      // hyphen.
      place = page->name().substr(page->name().rfind('-') + 1) + ": " +
              std::to_string(engine::toInt(rect.x)) + " " + std::to_string(engine::toInt(rect.y));
    });
    return place;
  }

  Ref<DynamicAtlas> atlas;
};

TEST_F(RunTimeAtlas, TexturesGetTheLeftmostPlaceAndShareItByName) {
  EXPECT_EQ(put("a", 100, 100), "0: 0 0");
  // Each picture takes 4 pixels more than its size, so the next place after 100 begins at 104. Of
  // the places that are left, the one with the smallest x wins: b goes above a, not beside it.
  EXPECT_EQ(put("b", 100, 100), "0: 0 104");
  EXPECT_EQ(put("c", 100, 100), "0: 104 0");
  // The name is known already, so the same place comes back and counts a second use.
  EXPECT_EQ(put("a", 100, 100), "0: 0 0");
  EXPECT_EQ(put("whole", 256, 256), "1: 0 0");  // a picture that fills the page needs no padding
  // Page 0 still has room at x = 0, beyond b: 104 + 104 = 208. The full page 1 doesn't keep later
  // pictures from going back to an earlier page.
  EXPECT_EQ(put("d", 10, 10), "0: 0 208");
  EXPECT_EQ(put("huge", 257, 1), "nowhere");
  EXPECT_EQ(atlas->GetAtlasCount(), 2);

  atlas->RemoveTexture("a", true);
  EXPECT_TRUE(atlas->IsUsingTexture("a"));  // another owner still shows the picture
  atlas->RemoveTexture("a", true);
  // One removal more than there were uses must do no harm.
  atlas->RemoveTexture("a", true);
  EXPECT_FALSE(atlas->IsUsingTexture("a"));
  // The place that a left takes the new picture, although 90 is smaller than 100.
  EXPECT_EQ(put("e", 90, 90), "0: 0 0");

  for (const char* name : {"b", "c", "d", "e"}) atlas->RemoveTexture(name, true);
  // This fits only if the areas of the four removed pictures have grown together into one whole
  // page again. Page 1 is still taken by "whole", and a third page would answer "2: 0 0".
  EXPECT_EQ(put("as large as a page", 256, 256), "0: 0 0");
}

TEST_F(RunTimeAtlas, PagesAreSplitIntoTheirLargestFreeAreas) {
  // The variables and put() are global in Lua, so the later calls go on with the same page, and
  // the test can read "free" after each of them.
  LuaManager::Instance()->LoadString(R"(
    atlas = Client.DOvezu.DynamicAtlas(256)
    page = atlas:CreateNewPage()
    records = Client.DOvezu.DynamicAtlasMgr.Instance
    function put(x, y)
      atlas:GenerateNewFreeAreas(records:AllocateIntegerRectangle(x, y, 100, 100), page)
      free = ""
      for _, area in ipairs(page.freeAreasList) do
        free = free .. string.format("%d %d %d %d; ", area.x, area.y, area.width, area.height)
      end
    end
    put(0, 0)
  )");
  // The free areas may overlap: one is all that lies beyond y = 104, the other all that lies
  // beyond x = 104, each 256 - 104 = 152 deep. The corner belongs to both.
  EXPECT_EQ(Global("free"), "0 104 256 152; 104 0 152 256; ");
  LuaManager::Instance()->LoadString("put(0, 104)");
  // The first area is cut down to what lies beyond 208. Its rest to the right, 104 104 152 152,
  // lies within the second area and is therefore left out.
  EXPECT_EQ(Global("free"), "0 208 256 48; 104 0 152 256; ");
  LuaManager::Instance()->LoadString("put(104, 0)");
  // Now the tall area is cut: 104 104 152 152 is no longer covered by another one and appears,
  // next to the strip of 256 - 208 = 48 at the edge.
  EXPECT_EQ(Global("free"), "0 208 256 48; 104 104 152 152; 208 0 48 256; ");
}

class DynamicImages : public RunTimeAtlas {
 protected:
  Ref<DynamicImage> image() {
    auto image = place<DynamicImage>({0, 0, 100, 50});
    image->atlasGroup = DynamicAtlasGroup::Size_256;
    return image;
  }
  void arrive() { engine.step(); }
  // The texture's name, or nothing while the image is hidden.
  static std::string shown(const Ref<DynamicImage>& image) {
    return image->texture() && image->color().a > 0 ? image->texture()->name() : "";
  }
};

TEST_F(DynamicImages, APictureComesFromItsFileFirstAndThenFromTheAtlas) {
  // The third image is destroyed while it waits. If it still took a use, "sea" would remain in the
  // atlas at the end.
  Ref<DynamicImage> one = image(), other = image(), gone = image();
  one->SetImage("pictures/land");
  one->SetImage("pictures/sea");  // the picture of the land comes too late
  // Names are compared without regard to case, so this shares the place of "sea".
  other->SetImage("pictures/Sea");
  gone->SetImage("pictures/sea");
  // The colour is set while the picture is awaited. The image stays hidden until then and must
  // come up in this colour, with its alpha of 0.5.
  one->setColor({1, 0, 0, 0.5f});
  EXPECT_EQ(shown(one), "");
  for (int i = 0; i < 20 && shown(one).empty(); ++i) arrive();
  EXPECT_EQ(shown(one), "sea");
  EXPECT_EQ(one->color(), engine::Color(1, 0, 0, 0.5f));
  engine::destroyNow(gone->object());
  for (int i = 0; i < 5; ++i) arrive();
  EXPECT_EQ(shown(one), "DynamicAtlas-256*256-0");
  EXPECT_EQ(one->texture(), other->texture());
  // The part that is shown begins one pixel inside the page's corner and measures 58 by 22 pixels,
  // as fractions of 256.
  EXPECT_EQ(one->uvRect(), Rect(1 / 256.f, 1 / 256.f, 58 / 256.f, 22 / 256.f));
  EXPECT_FALSE(atlas->IsUsingTexture("land"));
  one->RemoveImage(true);
  EXPECT_TRUE(atlas->IsUsingTexture("sea"));
  other->RemoveImage(true);
  EXPECT_FALSE(atlas->IsUsingTexture("sea"));
}

TEST_F(DynamicImages, WhatItAskedForTwiceHasOnePlace) {
  Ref<DynamicImage> one = image();
  one->SetImage("pictures/sea");
  one->RemoveImage(true);
  one->setColor(engine::Color::white);  // by now no picture is awaited
  EXPECT_EQ(one->color(), engine::Color::white);
  one->SetImage("pictures/sea");
  arrive();
  // The same request again, a frame after the first one. It must not count twice, or the single
  // RemoveImage below would leave the name in use.
  one->SetImage("pictures/sea");
  for (int i = 0; i < 20; ++i) arrive();
  EXPECT_EQ(shown(one), "DynamicAtlas-256*256-0");
  one->RemoveImage(true);
  EXPECT_FALSE(atlas->IsUsingTexture("sea"));
}

TEST_F(DynamicImages, FilesOfOneNameHaveTheirOwnPictures) {
  Ref<DynamicImage> near = image(), far = image();
  near->SetImage("pictures/sea");
  far->SetImage("pictures/far/sea");
  for (int i = 0; i < 20; ++i) arrive();
  EXPECT_EQ(near->texture(), far->texture());
  // Both lie on the same page, so only their places there tell them apart. Were they known by the
  // last part of the path alone, they would share one.
  EXPECT_FALSE(near->uvRect() == far->uvRect());
}

TEST_F(DynamicImages, TheDefaultPictureCountsUntilAnotherIsWanted) {
  auto frame = New<engine::Sprite>();
  frame->texture = texture("Frame", 60, 24);
  auto show = [&](const std::string& path = "") {
    Ref<engine::SceneObject> object = part({0, 0, 60, 24});
    // The object sleeps until group, default picture and path are set, so that the image finds all
    // of them when it wakes.
    object->setActive(false);
    auto image = object->add<DynamicImage>();
    image->atlasGroup = DynamicAtlasGroup::Size_256;
    image->defaultSprite(frame);
    image->SetImage(path);
    object->setActive(true);
    return image;
  };
  Ref<DynamicImage> one = show();
  engine.step();
  EXPECT_TRUE(atlas->IsUsingTexture("frame"));
  // A second image takes and returns its use; the first one still holds "frame", which is the
  // texture's name in lower case.
  show()->RemoveImage(true);
  EXPECT_TRUE(atlas->IsUsingTexture("frame"));
  one->RemoveImage(true);
  EXPECT_FALSE(atlas->IsUsingTexture("frame"));

  Ref<DynamicImage> other = show("pictures/sea");
  for (int i = 0; i < 20; ++i) arrive();
  EXPECT_EQ(other->texName, "sea");
  EXPECT_TRUE(atlas->IsUsingTexture("sea"));
}

TEST_F(DynamicImages, OneNameIsPlacedInAFrameAndAFailureCostsOnlyItself) {
  std::string order;
  // The name is captured by value because the delegate outlives this call; the text it adds to
  // lives as long as the test.
  auto note = [&](const char* name) { return Delegate<void()>([&, name] { order += name; }); };
  Ref<DynamicUpdateMgr> updates = DynamicUpdateMgr::Instance();
  Delegate<void()> a = note("a"), removed = note("x");
  engine.expectError("no screen");
  updates->AddAction("Sea", [] { throw std::runtime_error("no screen"); });
  // The three spellings are one entry. The action before this one throws, yet a must still run,
  // and only once although it was added twice.
  updates->AddAction("sea", a);
  updates->AddAction("SEA", a);
  updates->AddAction("sea", removed);
  updates->AddAction("land", note("b"));
  updates->RemoveAction("sea", removed);
  engine.step();
  EXPECT_EQ(order, "a");
  engine.step();
  // Another name waits for the next frame.
  EXPECT_EQ(order, "ab");
}

TEST_F(DynamicImages, AfterTheWorldItTakesANewAtlas) {
  Ref<DynamicImage> one = image();
  one->SetGroup(DynamicAtlasGroup::Size_256);
  put("a", 10, 10);
  EXPECT_THAT(engine::Rendering::record(), testing::Contains(testing::HasSubstr("DynamicAtlas")));
  Ref<DynamicAtlasMgr> atlases = DynamicAtlasMgr::Instance();
  // The fixture lets go of the old atlas first, so that it doesn't keep it alive.
  atlas = none;
  atlases->OnDestroy();
  // The image's group was set before the atlases went. Giving back a picture now must do no harm,
  // and the next request must find the new atlas.
  one->RemoveImage(true);
  one->SetImage("pictures/sea");
  atlas = atlases->GetDynamicAtlas(DynamicAtlasGroup::Size_256);
  EXPECT_EQ(atlas->GetAtlasCount(), 1);
  EXPECT_FALSE(atlas->IsUsingTexture("a"));
}

TEST_F(DynamicImages, ThoseThatAScreenShowsFromTheStartComeThoughTheWorldEnds) {
  std::vector<Ref<DynamicImage>> all;
  for (const char* name : {"coin", "gem"}) {
    auto sprite = New<engine::Sprite>();
    sprite->texture = texture(name, 10, 10);
    Ref<engine::SceneObject> object = part({0, 0, 10, 10});
    object->setActive(false);
    all.push_back(object->add<DynamicImage>());
    all.back()->defaultSprite(sprite);
    object->setActive(true);
  }
  // No frame has passed since the images woke, so their pictures must be there without waiting for
  // one.
  DynamicAtlasMgr::Instance()->OnDestroy();
  for (const Ref<DynamicImage>& one : all) EXPECT_TRUE(one->texture());
}

TEST_F(DynamicImages, ItsBorderKeepsItsSizeAndAPartOfItIsFilled) {
  Ref<DynamicImage> one = image();
  auto sprite = New<engine::Sprite>();
  sprite->texture = texture("frame", 100, 100);
  sprite->border = {30, 10, 10, 10};
  one->defaultSprite(sprite);
  one->setUvRect({0.5f, 0, 0.5f, 1});
  one->type(DynamicImage::Type::Sliced);
  engine.step();
  // Nine parts with four corners each.
  ASSERT_EQ(one->mesh().vertexCount(), 36);
  // Corner 2 is the inner corner of the lower left part: -50 + 30 = -20 across and -25 + 10 = -15
  // up. Its texture coordinate lies within the chosen half: 0.5 + 0.5 * 0.3 = 0.65.
  EXPECT_EQ(one->mesh().vertices()[2].position, Vec3(-20, -15, 0));
  EXPECT_EQ(one->mesh().vertices()[2].uv[0], Vec2(0.65f, 0.1f));
  one->transform()->setSizeDelta({20, 50});
  engine.step();
  // Borders of 30 and 10 don't fit into a width of 20, so both are halved: -10 + 15 = 5. The
  // height still has room for its borders.
  EXPECT_EQ(one->mesh().vertices()[2].position, Vec3(5, -15, 0));  // both edges shrink alike

  one->type(DynamicImage::Type::Filled);
  LuaManager::Instance()->LoadString(R"(
    local image = Client.engine.SceneObject.find("canvas/part"):component("DynamicImage")
    image.fillOrigin = Client.DOvezu.DynamicImage.OriginHorizontal.Right)");
  one->fillAmount(0.25f);
  engine.step();
  // The fill runs vertically here, where the same origin value, 1, means the top: a quarter of 50
  // is 12.5, so the filled part begins at 25 - 12.5.
  EXPECT_EQ(one->mesh().vertices()[0].position, Vec3(-10, 12.5f, 0));
  EXPECT_EQ(one->mesh().vertices()[0].uv[0], Vec2(0.5f, 0.75f));
  one->fillMethod(DynamicImage::FillMethod::Vertical);
  // Setting the method that is already in use keeps the origin; a real change below resets it to
  // 0.
  EXPECT_EQ(one->fillOrigin(), 1);
  one->fillMethod(DynamicImage::FillMethod::Horizontal);
  EXPECT_EQ(one->fillOrigin(), 0);
  one->fillAmount(0.0005f);
  engine.step();
  // So small a share draws nothing at all.
  EXPECT_EQ(one->mesh().vertexCount(), 0);
  one->fillAmount(1.5f);
  EXPECT_EQ(one->fillAmount(), 1);
  one->defaultSprite(none);  // without a default picture, the last one that was set shows
  engine.step();
  EXPECT_EQ(one->mesh().vertices()[2].uv[0], Vec2(1, 1));
}

}  // namespace
}  // namespace client
