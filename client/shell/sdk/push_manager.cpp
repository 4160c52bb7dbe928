/*
 * Passes the notifications that the rules plan to one platform object, made in the constructor.
 * Planned messages are cleared at Start and at each return from a pause.
 */
#include "client/shell/sdk/push_manager.h"

#include "client/core/manager_bodies.h"
#include "client/shell/sdk/push_android.h"

namespace client {

PushManager::PushManager() : pusher_(New<PushAndroid>()) { LUA_CONSTRUCTOR(PushManager); }

void PushManager::Start() {
  LUA_METHOD(Start);
  pusher_->Start();
  ClearAllPushMsg();
}

void PushManager::OnApplicationPause(bool pause) {
  LUA_METHOD(OnApplicationPause, pause);
  // Going into a pause clears nothing, or messages planned for that time would be lost.
  if (!pause) ClearAllPushMsg();
}

void PushManager::ClearAllPushMsg() {
  LUA_METHOD(ClearAllPushMsg);
  pusher_->ClearAllPushMsg();
}

void PushManager::PushMsg(const std::string& title, const std::string& content, int time,
                          bool repeat) {
  LUA_METHOD(PushMsg, title, content, time, repeat);
  pusher_->PushMsg(title, content, time, repeat);
}

}  // namespace client

template class client::Singleton<client::PushManager>;
