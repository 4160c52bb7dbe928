/*
 * Defines a method that logs one warning, and instantiates the singleton base for its class.
 */
#include "client/core/test_hot_fix_avalible.h"

#include "client/core/logger.h"
#include "client/core/manager_bodies.h"

namespace client {

void TestHotFixAvalible::Test() {
  LUA_METHOD(Test);
  Logger::LogWarning("HotFix is inValiable");
}

}  // namespace client

template class client::Singleton<client::TestHotFixAvalible>;
