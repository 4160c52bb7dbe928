#pragma once
#include <boost/describe/class.hpp>

namespace client {

// What all castles follow: the camera, the night, and the player who looks for a place. CastleManager works it out,
// and each castle shows it (RCastle::Show).
struct CastleLook {
  bool isCity = false;       // the camera is in the cities; from above each is one building
  float gathered = 100;      // how far a city's buildings are on their way into that one
  float modelSize = 0;       // of models that stand for whole castles
  bool isDark = false;       // nobody lights a lamp
  bool showsGround = false;  // that castles keep free
  int fog = 0;               // another number each time that it changes meanwhile
  bool isWatched = true;     // by the world's camera, not by that of a battle or the city's editor
  friend bool operator==(const CastleLook&, const CastleLook&) = default;
};
BOOST_DESCRIBE_STRUCT(CastleLook, (),
                      (isCity, gathered, modelSize, isDark, showsGround, fog, isWatched))

}  // namespace client
