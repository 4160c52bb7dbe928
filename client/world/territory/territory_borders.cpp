/*
 * Holds the borders and compares the groups that Show wants with the lines answered last, so that
 * TakeChanges tells a caller just what to delete or draw anew.
 */
#include "client/world/territory/territory_borders.h"

#include <algorithm>
#include <iterator>

namespace client {

void TerritoryBorders::Set(int group, TerritoryBorder border) {
  borders_[group] = std::move(border);
  changed_.insert(group);
}

void TerritoryBorders::Erase(int group) { borders_.erase(group); }

// Does not mark the line as out of date, so TakeChanges will not draw it again for this; Colors
// tells the new colour instead.
bool TerritoryBorders::Recolor(int group, int colorIndex) {
  auto found = borders_.find(group);
  bool hasColor =
      found != borders_.end() && found->second.colorIndex != TerritoryBorder::inactiveColor;
  if (hasColor) found->second.colorIndex = colorIndex;
  return hasColor;
}

void TerritoryBorders::Show(std::set<int> groups) {
  std::erase_if(groups, [this](int group) { return !borders_.contains(group); });
  wanted_ = std::move(groups);
}

TerritoryLines TerritoryBorders::TakeChanges() {
  TerritoryLines changes;
  std::ranges::set_difference(lines_, wanted_, std::inserter(changes.gone, changes.gone.end()));
  for (int group : wanted_) {
    bool isRight = lines_.contains(group) && !changed_.contains(group);
    // Throws if the group was erased after the last Show, so Show has to run between Erase and
    // this call.
    if (!isRight) changes.drawn[group] = borders_.at(group);
  }
  lines_ = wanted_;
  changed_.clear();
  return changes;
}

std::map<int, int> TerritoryBorders::Colors() const {
  std::map<int, int> colors;
  for (const auto& [group, border] : borders_) {
    if (lines_.contains(group)) colors[group] = border.colorIndex;
  }
  return colors;
}

std::set<int> TerritoryBorders::Forget() {
  wanted_.clear();
  changed_.clear();
  return std::exchange(lines_, {});
}

}  // namespace client
