#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// The kinds of attack effects. There is no class for paraBullet.
BOOST_DEFINE_FIXED_ENUM_CLASS(BulletType, int, showEffect, levelBullet, paraBullet, missileBullet,
                              laserBullet, tailBullet, lastingEffect, COUNT)

}  // namespace client
