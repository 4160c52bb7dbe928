#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// The kinds of armies. Each has a view class of its own.
enum class ArmType {
  NONE,
  HUMEN,  // the army of a player
  NEWCITYHUMEN,
  NEWHUMEN,
  ENDLESSHUMEN,
  MONSTER,
  Gather,
  End
};
BOOST_DESCRIBE_ENUM(ArmType, NONE, HUMEN, NEWCITYHUMEN, NEWHUMEN, ENDLESSHUMEN, MONSTER, Gather,
                    End)

// How closely the soldiers of an army are shown. `Disable` shows none.
enum class Format { None = 0, Lodest = 1, Lod = 2, Normal = 3, Simple = 4, Disable = 100 };
BOOST_DESCRIBE_ENUM(Format, None, Lodest, Lod, Normal, Simple, Disable)

}  // namespace client
