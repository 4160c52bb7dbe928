#pragma once
#include <string>

#include "client/core/singleton.h"
#include "engine/base/describe.h"

namespace client {

// Writes to the studio's chat rooms for the developers' tools.
class DebugTools : public Singleton<DebugTools> {
 public:
  DEFINE_NESTED_ENUM(WechatRoom, NoticeRoom)

  // Sends a message in pieces, one after the other. What is too long for five pieces is cut off.
  void SendMsgToWechat(const std::string& msg, WechatRoom room);
  BOOST_DESCRIBE_CLASS(DebugTools, (Singleton<DebugTools>), (), (), ())
};

}  // namespace client
