#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"

namespace client {

// Names that more than one screen uses.
class ConstDefine {
 public:
  DEFINE_NESTED_ENUM(TweenScaleTarget, None, All, Target)

  static constexpr const char* LOG_UP_URL = "";
  BOOST_DESCRIBE_CLASS(ConstDefine, (), (LOG_UP_URL), (), ())
};

}  // namespace client
