#pragma once
#include <map>
#include <string>
#include <vector>

namespace client {

// The ground that castles and armies keep free of others, as the rules name it: by kind a row with
// its number, the size of that ground, and for castles the size of the one on which they are put.
using ArenaRows = std::map<int, std::vector<int>>;

constexpr int arenaStep = 4;  // the rules count the ground of an arena in steps of so many units

// Asks a function of the rules for the rows. Of two rows for one kind the first counts.
void AskArenas(const std::string& function, ArenaRows& rows);

}  // namespace client
