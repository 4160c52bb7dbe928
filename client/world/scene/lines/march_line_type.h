#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// Whose march a line on the world map shows, and how. `PreLookLine` is a preview.
enum class MarchLineType {
  None,
  PreLookLine,
  SelfMarchLine,
  OtherMarchLine,
  UnionMarchLine,
  OtherAttackMarchLine,
  LeagueMarchLine,
  WhiteDirectMarchLine,
  DirectUnionMarchLine,
  DirectLeagueMarchLine,
  RedDirectMarchLine
};
BOOST_DESCRIBE_ENUM(MarchLineType, None, PreLookLine, SelfMarchLine, OtherMarchLine, UnionMarchLine,
                    OtherAttackMarchLine, LeagueMarchLine, WhiteDirectMarchLine,
                    DirectUnionMarchLine, DirectLeagueMarchLine, RedDirectMarchLine)

// What shows at the end of a line for a while.
enum class LineArrowType { None, GreenArrow };
BOOST_DESCRIBE_ENUM(LineArrowType, None, GreenArrow)

}  // namespace client
