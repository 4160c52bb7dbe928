/*
 * Implements PushBase on the engine's notification service, with one Android channel for all that
 * the game plans.
 */
#pragma once
#include "client/shell/sdk/push_base.h"

namespace client {

class PushAndroid : public PushBase {
 public:
  void Start() override;
  void ClearAllPushMsg() override;
  void PushMsg(const std::string& title, const std::string& content, int time,
               bool repeat) override;
  BOOST_DESCRIBE_CLASS(PushAndroid, (PushBase), (), (), ())
};

}  // namespace client
