#pragma once
#include <optional>

#include "client/core/threads/locked.h"
#include "client/world/territory/territory_land.h"

namespace client {

// What has come of a run.
struct TerritoryFound {
  TerritoryLines lines;
  // The player's blocks that reach no starter block; none for the old land.
  std::optional<int> inactive;
  std::map<int, int> colors;  // of all lines, by group, once the rules have other ones
};

// The land as workers find it out, and what they need to know for it.
struct TerritoryWork {
  explicit TerritoryWork(engine::Vec2i mapSize = {}) : land(mapSize) {}

  void Run();
  std::optional<TerritoryFound> TakeFound();  // none before the next run
  // Answers the groups whose line changes its colour.
  std::vector<int> Recolor(int64_t ofUnion, uint8_t colorIndex);

  TerritoryNews news;
  bool isLandDue = false;                  // else only the view has changed
  bool areColorsNew = false;               // which show with all that was told with them
  std::optional<TerritoryBlock> newBlock;  // whose border with the land beside it is to be seen
  engine::RectInt view;                    // in cells
  int64_t unionUid = 0;                    // the player's alliance

  TerritoryLand land;
  TerritoryBorders borders;

 private:
  void UpdateLand();
  std::set<int> GroupsInView() const;

  std::set<int> joined_;  // groups whose border goes around the new block, too
  bool isNew_ = false;
  std::optional<int> inactive_;
};

}  // namespace client
