#include "client/shell/sdk/nosdk.h"

namespace client {

void NOSDK::Init() {
  LUA_METHOD(Init);
  isInited = true;
}

std::string NOSDK::GetAppId() {
  LUA_METHOD(GetAppId);
  return "nosdk";
}

std::string NOSDK::GetAppUid() {
  LUA_METHOD(GetAppUid);
  return "";
}

}  // namespace client
