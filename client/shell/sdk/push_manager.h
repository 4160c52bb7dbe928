#pragma once
#include "client/core/singleton.h"
#include "client/shell/sdk/push_base.h"

namespace client {

// Notifications that the rules plan for the time when nobody plays. All are taken back
// as soon as the game is in front again.
class PushManager : public Singleton<PushManager> {
 public:
  PushManager();

  void Start();
  void OnApplicationPause(bool pause);
  void ClearAllPushMsg();
  void PushMsg(const std::string& title, const std::string& content, int time, bool repeat);
  BOOST_DESCRIBE_CLASS(PushManager, (Singleton<PushManager>), (), (), ())

 private:
  Ref<PushBase> pusher_;
};

}  // namespace client
