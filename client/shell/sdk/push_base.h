#pragma once
#include <string>

#include "client/core/object.h"

namespace client {

// How a platform shows notifications that the game has planned.
class PushBase : public Object {
 public:
  virtual void Start() = 0;
  virtual void ClearAllPushMsg() = 0;  // takes back planned and shown messages
  // Plans a message. With `repeat`, `time` is an hour of the day, 0 to 23, and the
  // message comes daily; without, `time` is a delay in seconds.
  virtual void PushMsg(const std::string& title, const std::string& content, int time,
                       bool repeat) = 0;
  BOOST_DESCRIBE_CLASS(PushBase, (Object), (), (), ())
};

}  // namespace client
