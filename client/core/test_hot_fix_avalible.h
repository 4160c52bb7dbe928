#pragma once
#include "client/core/singleton.h"

namespace client {

// A probe for hot fixes: the rules replace `Test` to see that replacing works.
class TestHotFixAvalible : public Singleton<TestHotFixAvalible> {
 public:
  void Test();
  BOOST_DESCRIBE_CLASS(TestHotFixAvalible, (Singleton<TestHotFixAvalible>), (), (), ())
};

}  // namespace client
