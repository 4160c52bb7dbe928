#include "host/sample_chat.h"

#include <algorithm>
#include <map>
#include <set>

#include "engine/frame/time.h"
#include "engine/services/chat_stand_in.h"
#include "engine/services/services.h"

namespace host {
namespace {

using engine::ChatBody;
using engine::ChatListener;
using engine::ChatMessage;
using Call = engine::Recorder::Call;

// What the service knows while the game runs.
struct Talk {
  std::vector<ChatMessage> messages;
  ChatMessage voice;  // being recorded
  std::string player;
  std::map<std::string, std::string> infos;  // by player
  std::set<std::string> blocked;

  ChatMessage write(ChatBody body, const Call& call) const {
    ChatMessage message;
    message.requestID = std::stoull(call.back());
    message.messageType = body;
    message.chatType = engine::enumValue<engine::ChatType>(call[2]).value();
    message.senderID = "7";
    message.receiverID = call[1];
    message.sendTime = static_cast<uint32_t>(engine::Time::calendarNow());
    return message;
  }
  // The latest ones, and how many are left.
  std::pair<std::vector<ChatMessage>, int> with(const std::string& receiver, int count) const {
    std::vector<ChatMessage> found;
    std::ranges::copy_if(messages, std::back_inserter(found), [&](const ChatMessage& message) {
      return message.receiverID == receiver;
    });
    int left = std::max(static_cast<int>(found.size()) - std::max(count, 0), 0);
    found.erase(found.begin(), found.begin() + left);
    return {std::move(found), left};
  }
  std::vector<engine::ChatContact> contacts() const {
    std::map<std::string, uint32_t> latest;
    for (const ChatMessage& message : messages) {
      if (message.chatType == engine::ChatType::Private)
        latest[message.receiverID] = message.sendTime;
    }
    std::vector<engine::ChatContact> found;
    for (const auto& [id, time] : latest) found.push_back({id, time});
    return found;
  }
};

}  // namespace

void startSampleChat() {
  auto chat = engine::New<engine::ChatStandIn>();
  auto talk = std::make_shared<Talk>();
  auto deliver = [talk](ChatListener& to, const ChatMessage& message) {
    talk->messages.push_back(message);
    to.OnRecvMessage(message);
  };

  chat->answer("login", [talk](ChatListener& to, const Call& call) {
    talk->player = call[1];
    to.OnLogin(0);
  });
  chat->answer("logout", [](ChatListener& to, const Call&) { to.OnLogout(); });
  chat->answer("joinRoom", [](ChatListener& to, const Call& call) { to.OnJoinRoom(0, call[1]); });
  chat->answer("leaveRoom", [](ChatListener& to, const Call& call) { to.OnLeaveRoom(0, call[1]); });
  chat->answer("leaveAllRooms", [](ChatListener& to, const Call&) { to.OnLeaveAllRooms(0); });

  chat->answer("sendText", [talk, deliver](ChatListener& to, const Call& call) {
    ChatMessage message = talk->write(ChatBody::Text, call);
    message.text = call[3];
    message.param = call[4];
    to.OnSendMessageStatus({.requestID = message.requestID, .sendTime = message.sendTime});
    deliver(to, message);
  });
  chat->answer("sendCustom", [talk, deliver](ChatListener& to, const Call& call) {
    ChatMessage message = talk->write(ChatBody::Custom, call);
    message.content = engine::toBytes(call[3]);
    to.OnSendMessageStatus({.requestID = message.requestID, .sendTime = message.sendTime});
    deliver(to, message);
  });
  chat->answer("recordVoice", [talk](ChatListener& to, const Call& call) {
    talk->voice = talk->write(ChatBody::Voice, call);
    to.OnStartSendAudioMessage(talk->voice.requestID, 0);
  });
  chat->answer("cancelVoice", [talk](ChatListener&, const Call&) { talk->voice = {}; });
  chat->answer("sendVoice", [talk, deliver](ChatListener& to, const Call& call) {
    ChatMessage message = std::exchange(talk->voice, {});
    if (message.requestID == 0) return;
    message.param = call[1];
    message.duration = 1;
    to.OnSendAudioMessageStatus({.requestID = message.requestID, .sendTime = message.sendTime},
                                "voice.wav", message.duration);
    deliver(to, message);
  });
  chat->answer("play", [](ChatListener& to, const Call& call) { to.OnPlayCompletion(0, call[1]); });
  chat->answer("download", [talk](ChatListener& to, const Call& call) {
    for (const ChatMessage& message : talk->messages) {
      if (std::to_string(message.requestID) == call[1]) return to.OnDownload(0, message, call[2]);
    }
  });

  chat->answer("queryRoomHistory", [talk](ChatListener& to, const Call& call) {
    auto [messages, left] = talk->with(call[1], std::stoi(call[2]));
    to.OnQueryRoomHistoryMessageFromServer(0, call[1], left, messages);
  });
  chat->answer("queryHistory", [talk](ChatListener& to, const Call& call) {
    auto [messages, left] = talk->with(call[1], std::stoi(call[4]));
    to.OnQueryHistoryMessage(0, call[1], left, messages);
  });
  chat->answer("queryContacts",
               [talk](ChatListener& to, const Call&) { to.OnGetContact(talk->contacts()); });

  chat->answer("setUserInfo",
               [talk](ChatListener&, const Call& call) { talk->infos[talk->player] = call[1]; });
  chat->answer("queryUserInfo", [talk](ChatListener& to, const Call& call) {
    to.OnGetUserInfo(0, call[1], {talk->infos[call[1]]});
  });
  chat->answer("queryBans",
               [](ChatListener& to, const Call&) { to.OnGetForbiddenSpeakInfo(0, {}); });
  chat->answer("accuse", [](ChatListener& to, const Call& call) {
    to.OnAccusationResultNotify(0, call[1], static_cast<uint32_t>(engine::Time::calendarNow()));
  });
  chat->answer("block", [talk](ChatListener& to, const Call& call) {
    bool isBlocked = call[2] == "true";
    if (isBlocked)
      talk->blocked.insert(call[1]);
    else
      talk->blocked.erase(call[1]);
    to.OnBlockUser(0, call[1], isBlocked);
  });
  chat->answer("queryBlocked", [talk](ChatListener& to, const Call&) {
    to.OnGetBlockUsers(0, {talk->blocked.begin(), talk->blocked.end()});
  });
  engine::services().chat = chat;
}

}  // namespace host
