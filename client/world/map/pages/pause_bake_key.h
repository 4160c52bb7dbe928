#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// Why no ground is baked for a while.
enum class PauseBakeKey { EnvChange, CameraShake, MainCityRelocation };
BOOST_DESCRIBE_ENUM(PauseBakeKey, EnvChange, CameraShake, MainCityRelocation)

}  // namespace client
