#pragma once
#include <map>
#include <set>
#include <vector>

#include "client/world/territory/area_line_tools.h"

namespace client {

// What a border line surrounds, and how it looks.
struct TerritoryBorder {
  static constexpr int inactiveColor = -1;  // any unknown colour reads as that of inactive land

  std::vector<int> cells;  // keys of the cells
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
  // Changes a border's colour, unless that is of inactive land. False then, and without a border.
  bool Recolor(int group, int colorIndex);

  // Gives these groups a line from now on, as far as they have a border.
  void Show(std::set<int> groups);

  // Answers which lines the caller must delete and draw, so that all are right.
  TerritoryLines TakeChanges();
  // The colours of the present lines, by group.
  std::map<int, int> Colors() const;
  // Forgets all present lines, and answers them for the caller to delete.
  std::set<int> Forget();

 private:
  std::map<int, TerritoryBorder> borders_;
  std::set<int> changed_;  // groups whose line is out of date
  std::set<int> wanted_, lines_;
};

}  // namespace client
