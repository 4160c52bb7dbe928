#pragma once
#include <boost/describe/class.hpp>

namespace client {

// What all castles follow: the camera, the night, and the player who looks for a place.
// CastleManager works it out, and each castle shows it (RCastle::Show).
struct CastleLook {
  bool isCity = false;       // the camera is in the cities; from above each is one building
  float gathered = 100;      // how far the buildings of a city have gathered in its main one
  float modelSize = 0;       // size of models that stand for whole castles
  bool isDark = false;       // nobody lights a lamp in the cities
  bool showsGround = false;  // castles show the ground that they keep free
  int fog = 0;               // changes with the fog while the player looks for a place
  // The world's camera sees the castles, not that of a battle or the city's editor.
  bool isWatched = true;
  friend bool operator==(const CastleLook&, const CastleLook&) = default;
};
BOOST_DESCRIBE_STRUCT(CastleLook, (),
                      (isCity, gathered, modelSize, isDark, showsGround, fog, isWatched))

}  // namespace client
