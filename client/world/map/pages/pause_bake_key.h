#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// Why no ground is baked for a while.
BOOST_DEFINE_ENUM_CLASS(PauseBakeKey, EnvChange, CameraShake, MainCityRelocation)

}  // namespace client
