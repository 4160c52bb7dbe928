#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// Whose march a line on the world map shows, and how. `PreLookLine` is a preview.
BOOST_DEFINE_ENUM_CLASS(MarchLineType, None, PreLookLine, SelfMarchLine, OtherMarchLine,
                        UnionMarchLine, OtherAttackMarchLine, LeagueMarchLine, WhiteDirectMarchLine,
                        DirectUnionMarchLine, DirectLeagueMarchLine, RedDirectMarchLine)

// What shows at the end of a line for a while.
BOOST_DEFINE_ENUM_CLASS(LineArrowType, None, GreenArrow)

}  // namespace client
