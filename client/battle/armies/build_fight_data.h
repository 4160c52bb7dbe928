#pragma once
#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

namespace client {

// How a building of an attacked castle fires back. The rules make it.
struct BuildFightData {
  std::string hangName;   // the node from which it fires; "": the main building
  std::string turnName;   // the nodes below that turn to the enemy
  std::string turnAxis;   // "x", "y" or "z"
  int64_t targetUid = 0;  // below 1: the fight's main enemy
};
BOOST_DESCRIBE_STRUCT(BuildFightData, (), (hangName, turnName, turnAxis, targetUid))

}  // namespace client
