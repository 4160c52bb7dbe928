// The part of DynamicAtlas that finds room for textures.
#include "client/core/logger.h"
#include "client/ui/widgets/atlas/dynamic_atlas.h"
#include "client/ui/widgets/atlas/dynamic_atlas_mgr.h"

namespace client::DOvezu {
namespace {

// Removes an area from a list. The last one takes its place.
void TakeOut(std::vector<Ref<IntegerRectangle>>& areas, int index) {
  // The order of the list is lost. Callers walk from the end to the start, so the area that moves
  // to this index is one they have already looked at.
  areas[index] = areas.back();
  areas.pop_back();
}

}  // namespace

// Takes the first page with room, in the order in which the pages were made, and adds a page when
// none has any. The result has the texture's size without padding, and the caller gives the record
// back.
Ref<IntegerRectangle> DynamicAtlas::InsertArea(int width, int height, Out<int> index) {
  LUA_METHOD(InsertArea, width, height, index);
  if (width > width_ || height > height_) return none;
  Ref<DynamicAtlasPage> page;
  int area = -1;
  for (size_t i = 0; i < pageList_.size() && area < 0; ++i) {
    page = pageList_[i];
    area = page->GetFreeAreaIndex(width, height, padding);
  }
  if (area < 0) {
    Logger::LogWarning("No Free Area----Create New Page");
    page = CreateNewPage();
    // A new page has a single free area, the whole page.
    area = 0;
  }
  // This refers to a record that GenerateNewFreeAreas may give back for reuse, so its corner is
  // copied into placed first.
  const IntegerRectangle& chosen = *page->freeAreasList_.at(area);
  Ref<IntegerRectangle> placed =
      DynamicAtlasMgr::Instance()->AllocateIntegerRectangle(chosen.x, chosen.y, width, height);
  GenerateNewFreeAreas(placed, page);
  index = page->index();
  return placed;
}

// Free areas may overlap, so each one that the texture reaches into must be cut, not just the
// chosen one. Otherwise the same pixels could be given out twice. The padding is added on the
// right and above only.
void DynamicAtlas::GenerateNewFreeAreas(const Ref<IntegerRectangle>& target,
                                        const Ref<DynamicAtlasPage>& page) {
  LUA_METHOD(GenerateNewFreeAreas, target, page);
  Ref<DynamicAtlasMgr> records = DynamicAtlasMgr::Instance();
  Ref<IntegerRectangle> divider = records->AllocateIntegerRectangle(
      target->x, target->y, target->width + padding, target->height + padding);
  Areas& areas = page->freeAreasList_;
  Areas pieces;
  for (int i = static_cast<int>(areas.size()) - 1; i >= 0; --i) {
    Ref<IntegerRectangle> area = areas[i];
    // Areas that only touch the divider count, too.
    bool overlaps = target->x < area->right() && area->x <= divider->right() &&
                    target->y < area->top() && area->y <= divider->top();
    if (!overlaps) continue;
    // An area that only touches the divider comes back whole as one of its own pieces. That way it
    // takes part in the filter below, which compares nothing but pieces.
    GenerateDividedAreas(divider, area, pieces);
    TakeOut(areas, i);
  }
  records->ReleaseIntegerRectangle(divider);
  FilterSelfSubAreas(pieces);
  // GetFreeAreaIndex searches from the end and keeps the first of several areas with the same x,
  // so this order decides between them.
  areas.insert(areas.end(), pieces.rbegin(), pieces.rend());
}

// The pieces are as large as possible and overlap at the corners. A 100 by 50 texture at the
// origin of an empty 256 page has a divider of 104 by 54. That leaves 152 by 256 at (104, 0) and
// 256 by 202 at (0, 54), while the left and lower pieces have no size and are dropped.
void DynamicAtlas::GenerateDividedAreas(const Ref<IntegerRectangle>& divider,
                                        const Ref<IntegerRectangle>& area, Areas& results) {
  LUA_METHOD(GenerateDividedAreas, divider, area, results);
  Ref<DynamicAtlasMgr> records = DynamicAtlasMgr::Instance();
  auto add = [&](int x, int y, int width, int height) {
    if (width <= 0 || height <= 0) return;
    results.push_back(records->AllocateIntegerRectangle(x, y, width, height));
  };
  add(divider->right(), area->y, area->right() - divider->right(), area->height);
  add(area->x, area->y, divider->x - area->x, area->height);
  add(area->x, divider->top(), area->width, area->top() - divider->top());
  add(area->x, area->y, area->width, divider->y - area->y);
  records->ReleaseIntegerRectangle(area);
}

// Of two equal areas one stays: the later one is removed at once, so it no longer covers the
// earlier one.
void DynamicAtlas::FilterSelfSubAreas(Areas& areas) {
  LUA_METHOD(FilterSelfSubAreas, areas);
  for (int i = static_cast<int>(areas.size()) - 1; i >= 0; --i) {
    const Ref<IntegerRectangle> inner = areas[i];
    bool covered = std::ranges::any_of(areas, [&](const Ref<IntegerRectangle>& outer) {
      return outer != inner && inner->x >= outer->x && inner->y >= outer->y &&
             inner->right() <= outer->right() && inner->top() <= outer->top();
    });
    if (!covered) continue;
    DynamicAtlasMgr::Instance()->ReleaseIntegerRectangle(inner);
    TakeOut(areas, i);
  }
}

}  // namespace client::DOvezu
