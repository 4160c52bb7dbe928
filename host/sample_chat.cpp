#include "host/sample_chat.h"

#include "engine/frame/time.h"
#include "engine/services/chat_stand_in.h"
#include "engine/services/services.h"

namespace host {

using engine::ChatListener;
using Call = engine::Recorder::Call;

void startSampleChat() {
  auto chat = engine::New<engine::ChatStandIn>();
  chat->answer("login", [](ChatListener& to, const Call&) { to.OnLogin(0); });
  chat->answer("logout", [](ChatListener& to, const Call&) { to.OnLogout(); });
  chat->answer("joinRoom", [](ChatListener& to, const Call& call) { to.OnJoinRoom(0, call[1]); });
  chat->answer("leaveRoom", [](ChatListener& to, const Call& call) { to.OnLeaveRoom(0, call[1]); });
  chat->answer("sendText", [](ChatListener& to, const Call& call) {
    engine::ChatMessage message;
    message.requestID = std::stoull(call.back());
    message.chatType = engine::enumValue<engine::ChatType>(call[2]).value();
    message.senderID = "7";
    message.receiverID = call[1];
    message.sendTime = static_cast<uint32_t>(engine::Time::calendarNow());
    message.text = call[3];
    to.OnSendMessageStatus({.requestID = message.requestID, .sendTime = message.sendTime});
    to.OnRecvMessage(message);
  });
  engine::services().chat = chat;
}

}  // namespace host
