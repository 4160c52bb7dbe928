/*
 * Keeps a line of buildings in order and works out where its members belong after quarter turns.
 * Select fills and sorts the line, Turn counts a quarter and flips the direction, and Sort must
 * follow once the buildings have moved, since the ruler and the road shapes rely on the first and
 * last member. Settle ends the counting when the line stays.
 */
#include "client/city/layout/selected_line.h"

#include <array>

#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"

namespace client {

using engine::Vec2i;
using engine::Vec3;

void SelectedLine::Select(const Buildings& row, const Buildings& column) {
  Clear();
  // Lines of equal length give the row.
  bool isColumn = row.size() < column.size();
  direction_ = isColumn ? BuildingDirection::Column : BuildingDirection::Row;
  all_ = isColumn ? column : row;
  std::ranges::stable_sort(all_, {}, [](const Building& one) { return one->buildingIndex(); });
}

void SelectedLine::Turn() {
  isTurned = true;
  isMoved = false;  // the line turns where it stands, also after a drag in vain
  ++quarters_;
  bool isRow = direction_ == BuildingDirection::Row;
  direction_ = isRow ? BuildingDirection::Column : BuildingDirection::Row;
}

void SelectedLine::Sort() {
  std::ranges::stable_sort(all_, {}, [this](const Building& member) {
    // Sorts by where the buildings lie, not by their index: PlaceOf still counts all quarters from
    // the place that the index names.
    const Vec3& place = member->buildingLocalPos;
    return direction_ == BuildingDirection::Column ? place.x : place.z;
  });
}

void SelectedLine::Settle() {
  isTurned = isMoved = false;
  quarters_ = 0;
}

void SelectedLine::Forget(const Building& building) {
  if (std::erase(all_, building) == 0) return;
  if (all_.empty()) return Clear();
  // If the first building was the one that went, its successor now has to carry the ruler.
  Building first = all_.front();
  if (!first->multiSelected) return;  // the selection is ending
  if (!isTurned && first->buildingState() == BuildingState::Selected) {
    return first->SetOrResetMultiCommonRuler(true, RulerSize());
  }
  first->PlaceVaild(isValid);
  first->SetRotateMultiCommonRuler(true, RulerSize());
}

void SelectedLine::Clear() { *this = {}; }

bool SelectedLine::Contains(const Building& building) const {
  return std::ranges::count(all_, building) > 0;
}

Vec2i SelectedLine::RulerSize() const {
  if (all_.empty()) return {};
  Vec2i size = all_.front()->buildingSize;
  Vec3 way = all_.back()->buildingLocalPos - all_.front()->buildingLocalPos;
  bool isColumn = direction_ == BuildingDirection::Column;
  // The way from the first to the last building plus the size of one: buildings two cells long
  // whose ends lie 6 cells apart give 8. Rounding removes the small errors of the positions.
  float cells = (isColumn ? way.x : way.z) / GameDefine::CITY_PER_GRIDE_LENGTH;
  (isColumn ? size.x : size.y) += engine::toInt(engine::roundEven(cells));
  return size;
}

Vec3 SelectedLine::PlaceOf(const LCityBuilding& member, int pivot) const {
  constexpr float cell = GameDefine::CITY_PER_GRIDE_LENGTH;
  Vec2i center = GameUtility::ConverBuildIndexToBuildPos(pivot);
  Vec2i place = GameUtility::ConverBuildIndexToBuildPos(member.buildingIndex());
  Vec2i way{place.x - center.x, place.y - center.y}, turned = way;
  if (way.x != 0 && way.y != 0) return {};
  // Each round is a quarter turn: (3, 0) becomes (0, -3), then (-3, 0). Four quarters lead back,
  // hence the remainder.
  for (int i = 0; i < quarters_ % 4; ++i) turned = {turned.y, -turned.x};
  // A quarter turn puts long buildings side by side that stood one behind the other.
  if (quarters_ % 2 == 1) {
    auto [width, depth] = member.buildingSize;
    // With width 2 and depth 4, neighbours lie (0, 4) apart. The turn makes it (4, 0), and 4 * 2 /
    // 4 leaves 2, so they stand wall to wall.
    turned = {engine::divide(turned.x * width, depth), engine::divide(turned.y * depth, width)};
  }
  // Just the difference to the present place is added, so the building at the pivot stays where it
  // is.
  Vec3 moved{static_cast<float>(turned.x - way.x), 0, static_cast<float>(turned.y - way.y)};
  return CellCorner(member.buildingIndex()) + moved * cell;
}

BuildingAroundType SelectedLine::ShapeOf(const Building& member) const {
  using enum BuildingAroundType;
  bool isColumn = direction_ == BuildingDirection::Column;
  // The line must not be empty here. A member that is alone is both last and first, and gets the
  // shape of the last.
  if (member == all_.back()) return isColumn ? Up : Left;
  if (member == all_.front()) return isColumn ? Down : Right;
  return isColumn ? UpDown : LeftRight;
}

}  // namespace client
