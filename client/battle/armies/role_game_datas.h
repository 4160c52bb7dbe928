#pragma once
#include "client/battle/armies/formations.h"
#include "engine/assets/asset.h"

namespace client {

// The stored table of clips that may stand for each other.
class RoleGameDatas : public engine::Record {
 public:
  std::vector<AnimRat> roleAnimRat;
  BOOST_DESCRIBE_CLASS(RoleGameDatas, (engine::Record), (roleAnimRat), (), ())
};

// Names of animations, for authors alone.
class RoleData : public engine::Record {
 public:
  std::vector<std::string> _animDef;
  BOOST_DESCRIBE_CLASS(RoleData, (engine::Record), (_animDef), (), ())
};

}  // namespace client
