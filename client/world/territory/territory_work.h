#pragma once
#include <optional>

#include "client/core/threads/locked.h"
#include "client/world/territory/territory_land.h"

namespace client {

// What a worker's run has found.
struct TerritoryFound {
  TerritoryLines lines;
  // How many of the player's blocks reach no starter block; none if the land hasn't changed.
  std::optional<int> inactive;
  std::map<int, int> colors;  // colours of all lines, by group, once the rules have other ones
};

// The land as workers find it out, and what they need to know for it.
struct TerritoryWork {
  explicit TerritoryWork(engine::Vec2i mapSize = {}) : land(mapSize) {}

  void Run();
  std::optional<TerritoryFound> TakeFound();  // what a run has found; none before the next one
  // Changes an alliance's colour, and answers the groups whose line changes with it.
  std::vector<int> Recolor(int64_t ofUnion, uint8_t colorIndex);

  TerritoryNews news;
  bool isLandDue = false;  // the land has changed; else only the view has
  // Whether there are new colours, which show with all that was told with them.
  bool areColorsNew = false;
  // A new block, whose border with the land beside it is to be seen.
  std::optional<TerritoryBlock> newBlock;
  engine::RectInt view;  // cells that the camera sees
  int64_t unionUid = 0;  // the player's alliance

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
