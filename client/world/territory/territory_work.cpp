/*
 * Runs one round of work on the land and hands over what it found. Run updates the land only if
 * isLandDue is set, but picks the borders in view each time; TakeFound then gives the results
 * once.
 */
#include "client/world/territory/territory_work.h"

namespace client {

void TerritoryWork::Run() {
  if (std::exchange(isLandDue, false)) UpdateLand();
  borders.Show(GroupsInView());
  isNew_ = true;
}

std::optional<TerritoryFound> TerritoryWork::TakeFound() {
  if (!std::exchange(isNew_, false)) return std::nullopt;
  TerritoryFound found{borders.TakeChanges(), std::exchange(inactive_, std::nullopt), {}};
  if (std::exchange(areColorsNew, false)) found.colors = borders.Colors();
  return found;
}

std::vector<int> TerritoryWork::Recolor(int64_t ofUnion, uint8_t colorIndex) {
  // Blocks that are still to be worked in need the new colour, too.
  news.Recolor(ofUnion, colorIndex);
  std::vector<int> lines = land.Recolor(ofUnion, colorIndex);
  if (newBlock && newBlock->unionUid == ofUnion) lines.push_back(TerritoryLand::newBlockGroup);
  // The filter does the recolouring as well, and leaves the groups for which the borders answered
  // true.
  std::erase_if(lines, [&](int group) { return !borders.Recolor(group, colorIndex); });
  return lines;
}

void TerritoryWork::UpdateLand() {
  land.Update(std::exchange(news, {}), borders);
  inactive_ = land.CountInactive(unionUid);
  borders.Erase(TerritoryLand::newBlockGroup);
  joined_.clear();
  if (!newBlock) return;
  TerritoryLand::Extension extension = land.Extend(*newBlock);
  joined_ = std::move(extension.groups);
  if (!joined_.empty()) borders.Set(TerritoryLand::newBlockGroup, std::move(extension.border));
}

std::set<int> TerritoryWork::GroupsInView() const {
  if (view.width <= 0 || view.height <= 0) return {};
  std::set<int> groups = land.GroupsIn(view);
  // The new block's border goes around these groups as well, so theirs would be drawn twice.
  for (int group : joined_) groups.erase(group);
  groups.insert(TerritoryLand::newBlockGroup);
  return groups;
}

}  // namespace client
