#pragma once
#include <boost/describe/enum.hpp>

namespace engine {

// The moments of a camera's drawing, in order. Passes that belong between two moments take a
// number in between.
enum class DrawEvent {
  BeforeShadows = 50,
  AfterShadows = 100,
  BeforeDepth = 150,
  AfterDepth = 200,
  BeforeOpaques = 250,
  AfterOpaques = 300,
  BeforeSky = 350,
  AfterSky = 400,
  BeforeTransparents = 450,
  AfterTransparents = 500,
  BeforeGrading = 550,
  AfterGrading = 600,
  AfterAll = 1000
};
BOOST_DESCRIBE_ENUM(DrawEvent, BeforeShadows, AfterShadows, BeforeDepth, AfterDepth, BeforeOpaques,
                    AfterOpaques, BeforeSky, AfterSky, BeforeTransparents, AfterTransparents,
                    BeforeGrading, AfterGrading, AfterAll)

}  // namespace engine
