#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// The kinds of footprints. The rules tell which one a soldier leaves.
enum class TrackType { None = 0, Human = 1, CityGuide = 7 };
BOOST_DESCRIBE_ENUM(TrackType, None, Human, CityGuide)

}  // namespace client
