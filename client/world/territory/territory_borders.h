#pragma once
#include <map>
#include <set>
#include <vector>

#include "client/world/territory/area_line_tools.h"

namespace client {

// What a border line surrounds, and how it looks.
struct TerritoryBorder {
  static constexpr int inactiveColor = -1;  // any unknown one reads as that of inactive land

  std::vector<int> cells;  // keys
  int colorIndex = 0;
  MapAreaLineEnum type = MapAreaLineEnum::Solid;
};

// Lines to delete and to draw, by group.
struct TerritoryLines {
  std::set<int> gone;
  std::map<int, TerritoryBorder> drawn;
};

// The borders of all land, by the number of their group, and which of them have a line.
struct TerritoryBorders {
  void Set(int group, TerritoryBorder border);
  void Erase(int group);
  bool Recolor(int group, int colorIndex);  // unless it has that of inactive land, or none

  // From now on these are to have a line, as far as there is a border.
  void Show(std::set<int> groups);

  // What it takes to make the lines right. The caller does it.
  TerritoryLines TakeChanges();
  // Their colours, of the lines that there are.
  std::map<int, int> Colors() const;
  // All lines that there are, which the caller deletes.
  std::set<int> Forget();

 private:
  std::map<int, TerritoryBorder> borders_;
  std::set<int> changed_;  // whose line is out of date
  std::set<int> wanted_, lines_;
};

}  // namespace client
