#include "client/assets/analysize_define.h"

namespace client {

AnalysizeDefine::AnalysizeDefine() { LUA_CONSTRUCTOR(AnalysizeDefine); }

}  // namespace client
