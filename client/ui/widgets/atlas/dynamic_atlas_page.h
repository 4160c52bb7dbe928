#pragma once
#include <vector>

#include "client/ui/widgets/atlas/atlas_records.h"
#include "engine/graphics/render_texture.h"

namespace client::DOvezu {

// One texture of an atlas, with its free areas, which may overlap each other.
class DynamicAtlasPage : public Object {
 public:
  DynamicAtlasPage(int index, int width, int height);

  int index() const;
  Ref<engine::RenderTexture> texture() const;
  std::vector<Ref<IntegerRectangle>> freeAreasList() const;

  // The leftmost free area that has room for a texture, or -1. At the edge of the page a texture
  // needs no padding.
  int GetFreeAreaIndex(int width, int height, int padding);
  void AddTexture(int x, int y, const Ref<engine::Texture>& texture, const std::string& name);
  void AddFreeArea(const Ref<IntegerRectangle>& area);
  void RemoveFreeArea(const Ref<IntegerRectangle>& area);
  // Makes the whole page one free area again, since areas that were split never grow together by
  // themselves.
  void FreeAll();
  void Release();
  BOOST_DESCRIBE_CLASS(DynamicAtlasPage, (Object), (), (), ())

 private:
  friend class DynamicAtlas;

  int index_, width_, height_;
  Ref<engine::RenderTexture> texture_;
  std::vector<Ref<IntegerRectangle>> freeAreasList_;
};

}  // namespace client::DOvezu
