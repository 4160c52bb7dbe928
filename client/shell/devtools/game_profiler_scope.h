#pragma once
#include <string>

#include "client/core/object.h"

namespace client {

// Marks a part of the code by name, from the making of this object to Dispose. It does
// nothing until somebody replaces these two.
class GameProfilerScope : public Object {
 public:
  explicit GameProfilerScope(const std::string& tag);
  void Dispose();
  BOOST_DESCRIBE_CLASS(GameProfilerScope, (Object), (), (), ())

 private:
  std::string tag_;
};

}  // namespace client
