#pragma once
#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

namespace client {

// How a building of an attacked castle fires back. The rules make it.
struct BuildFightData {
  std::string hangName;   // the node from which the building fires; "" for the main building
  std::string turnName;   // the nodes below `hangName` that turn to the enemy
  std::string turnAxis;   // the axis round which nodes turn: "x", "y" or "z"
  int64_t targetUid = 0;  // uid at which the building fires; below 1 it is the fight's main enemy
};
BOOST_DESCRIBE_STRUCT(BuildFightData, (), (hangName, turnName, turnAxis, targetUid))

}  // namespace client
