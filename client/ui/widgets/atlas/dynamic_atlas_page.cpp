/*
 * Keeps one texture of an atlas and the list of its free areas. The atlas asks for a fitting area,
 * splits the list itself as a friend, and then has the texture drawn at the chosen corner. Areas
 * are records borrowed from DynamicAtlasMgr, and FreeAll hands them back when the page starts
 * anew.
 */
#include "client/ui/widgets/atlas/dynamic_atlas_page.h"

#include "client/ui/widgets/atlas/dynamic_atlas_mgr.h"
#include "engine/assets/builtin.h"
#include "engine/base/log.h"
#include "engine/frame/loop.h"
#include "engine/graphics/material.h"
#include "engine/pipeline/rendering.h"

namespace client::DOvezu {

using engine::Material;
using engine::RenderTexture;

namespace {

// The material that draws a texture into one area of a page, and keeps the rest of the page.
const Ref<Material>& CopyMat() {
  static auto& material = engine::Loop::untilEnd<Ref<Material>>();
  // While the material is missing, each call tries to load it again.
  if (!material) material = engine::Builtin::load<Material>("Material/DynamicImageCopy");
  return material;
}

}  // namespace

// The index must be the page's position in its atlas, since places find their page by it.
DynamicAtlasPage::DynamicAtlasPage(int index, int width, int height)
    : index_(index), width_(width), height_(height) {
  LUA_CONSTRUCTOR(DynamicAtlasPage, index, width, height);
  texture_ = New<RenderTexture>(RenderTexture::Description{{width, height}});
  texture_->setName("DynamicAtlas-" + std::to_string(width) + "*" + std::to_string(height) + "-" +
                    std::to_string(index));
  FreeAll();
}

int DynamicAtlasPage::index() const { LUA_GET(index, index_); }
Ref<RenderTexture> DynamicAtlasPage::texture() const { LUA_GET(texture, texture_); }

std::vector<Ref<IntegerRectangle>> DynamicAtlasPage::freeAreasList() const {
  LUA_GET(freeAreasList);
  return freeAreasList_;
}

int DynamicAtlasPage::GetFreeAreaIndex(int width, int height, int padding) {
  LUA_METHOD(GetFreeAreaIndex, width, height, padding);
  if (width > width_ || height > height_) {
    engine::Log::error("To Large Texture for atlas");
    return -1;
  }
  // Starts beyond the right edge, so that the first area with room wins over it.
  int best = -1, bestX = width_ + 1;
  for (int i = static_cast<int>(freeAreasList_.size()) - 1; i >= 0; --i) {
    const IntegerRectangle& area = *freeAreasList_[i];
    if (area.x >= bestX) continue;
    // Padding is dropped in both directions if it doesn't fit in one. A 60 by 60 texture with
    // padding 4 needs 64 by 64. An area of 62 by 100 is too narrow for that, but is taken with 60
    // by 60.
    int wide = width + padding, high = height + padding;
    if (wide > area.width || high > area.height) {
      wide = width;
      high = height;
    }
    if (wide > area.width || high > area.height) continue;
    best = i;
    bestX = area.x;
    // An area that the texture fills from side to side is the best, since no splinters are left.
    bool fillsWidth = wide == area.width && area.width <= area.height && area.right() < width_;
    bool fillsHeight = high == area.height && area.height <= area.width;
    // This ends the search even if an area further left is still to come.
    if (fillsWidth || fillsHeight) break;
  }
  return best;
}

// The material is shared by the pages, so each copy sets its values anew and draws at once, before
// the next copy changes them.
void DynamicAtlasPage::AddTexture(int x, int y, const Ref<engine::Texture>& texture,
                                  const std::string& name) {
  LUA_METHOD(AddTexture, x, y, texture, name);
  const Ref<Material>& material = CopyMat();
  if (!material) return engine::Log::error("No material copies " + name + " into its atlas");
  // Both axes are divided by the width, which suits the square pages of an atlas. In a page of
  // 1024, a texture 128 wide at x 256 reaches from 0.25 to 0.375.
  auto share = [this](int pixels) { return static_cast<float>(pixels) / width_; };
  material->set("_AreaRect", engine::Vec4{share(x), share(x + texture->width), share(y),
                                          share(y + texture->height)});
  material->set("_CopyTexture", texture);
  material->set("_MainRTTex", Ref<engine::Texture>(texture_));
  auto buffer = New<engine::CommandBuffer>("DynamicAtlas");
  buffer->setTarget(texture_);
  buffer->drawScreen(material);
  engine::Rendering::drawNow(buffer);
}

// The page keeps the record from now on. The area isn't joined with its neighbours.
void DynamicAtlasPage::AddFreeArea(const Ref<IntegerRectangle>& area) {
  LUA_METHOD(AddFreeArea, area);
  freeAreasList_.push_back(area);
}

void DynamicAtlasPage::RemoveFreeArea(const Ref<IntegerRectangle>& area) {
  LUA_METHOD(RemoveFreeArea, area);
  std::erase(freeAreasList_, area);
}

// No texture may have its place on the page any more, since its pixels would be given out again.
// The old records go back first, so one of them can serve as the new area.
void DynamicAtlasPage::FreeAll() {
  LUA_METHOD(FreeAll);
  Ref<DynamicAtlasMgr> records = DynamicAtlasMgr::Instance();
  for (const auto& area : freeAreasList_) records->ReleaseIntegerRectangle(area);
  freeAreasList_ = {records->AllocateIntegerRectangle(0, 0, width_, height_)};
}

// Without free areas, GetFreeAreaIndex finds no room here any more.
void DynamicAtlasPage::Release() {
  LUA_METHOD(Release);
  engine::release(texture_);
  freeAreasList_.clear();
}

}  // namespace client::DOvezu
