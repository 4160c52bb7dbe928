/*
 * Answers chat requests from memory: an override hands tell a closure, which calls the listener
 * with the result. What the player sends is numbered and stamped by write, reported as sent, and
 * then goes through deliver, which stores it in messages_ and announces it as received. Histories,
 * contacts and downloads are read from that same list. Closures hold copies of what they report,
 * so they don't depend on later changes to the members.
 */
#include "host/sample_chat.h"

#include <algorithm>
#include <map>
#include <set>

#include "engine/frame/time.h"
#include "engine/services/chat_stand_in.h"
#include "engine/services/services.h"

namespace host {
namespace {

using engine::Bytes;
using engine::ChatBody;
using engine::ChatListener;
using engine::ChatMessage;
using engine::ChatType;

uint32_t now() { return static_cast<uint32_t>(engine::Time::calendarNow()); }

// A chat without a server. What it doesn't override stays with the stand-in.
class SampleChat final : public engine::ChatStandIn {
 public:
  void login(const std::string& userId, const std::string&, const std::string&) override {
    player_ = userId;
    tell([](ChatListener& to) { to.OnLogin(0); });
  }
  void logout() override {
    tell([](ChatListener& to) { to.OnLogout(); });
  }
  void joinRoom(const std::string& roomId) override {
    tell([=](ChatListener& to) { to.OnJoinRoom(0, roomId); });
  }
  void leaveRoom(const std::string& roomId) override {
    tell([=](ChatListener& to) { to.OnLeaveRoom(0, roomId); });
  }
  void leaveAllRooms() override {
    tell([](ChatListener& to) { to.OnLeaveAllRooms(0); });
  }

  uint64_t sendText(const std::string& receiverId, ChatType type, const std::string& text,
                    const std::string& param) override {
    ChatMessage message = write(ChatBody::Text, receiverId, type);
    message.text = text;
    message.param = param;
    return send(message);
  }
  uint64_t sendCustom(const std::string& receiverId, ChatType type, const Bytes& content) override {
    ChatMessage message = write(ChatBody::Custom, receiverId, type);
    message.content = content;
    return send(message);
  }
  // The id and the time are given out here, so a voice message bears the time its recording began.
  // Starting again before sending replaces the recording that was under way.
  uint64_t recordVoice(const std::string& receiverId, ChatType type) override {
    voice_ = write(ChatBody::Voice, receiverId, type);
    tell([id = voice_.requestID](ChatListener& to) { to.OnStartSendAudioMessage(id, 0); });
    return voice_.requestID;
  }
  void cancelVoice() override { voice_ = {}; }
  void sendVoice(const std::string& param) override {
    // Taking the message out empties voice_, so a second call without a new recording finds id 0
    // and does nothing. The same happens after cancelVoice.
    ChatMessage message = std::exchange(voice_, {});
    if (message.requestID == 0) return;
    message.param = param;
    message.duration = 1;
    // Voice has a status callback of its own, which is why this goes to deliver directly and not
    // through send.
    tell([=](ChatListener& to) {
      to.OnSendAudioMessageStatus({.requestID = message.requestID, .sendTime = message.sendTime},
                                  "voice.wav", message.duration);
    });
    deliver(message);
  }
  void play(const std::string& path) override {
    tell([=](ChatListener& to) { to.OnPlayCompletion(0, path); });
  }
  void download(uint64_t requestId, const std::string& path) override {
    auto found = std::ranges::find(messages_, requestId, &ChatMessage::requestID);
    // An id that isn't in the list gets no answer at all.
    if (found == messages_.end()) return;
    // The message is copied, since the iterator would become invalid once messages_ grows.
    tell([=, message = *found](ChatListener& to) { to.OnDownload(0, message, path); });
  }

  void queryRoomHistory(const std::string& roomId, int count, int) override {
    auto [messages, left] = with(roomId, count);
    tell([=, messages = messages, left = left](ChatListener& to) {
      to.OnQueryRoomHistoryMessageFromServer(0, roomId, left, messages);
    });
  }
  void queryHistory(const std::string& targetId, ChatType, uint64_t, int count, int) override {
    auto [messages, left] = with(targetId, count);
    tell([=, messages = messages, left = left](ChatListener& to) {
      to.OnQueryHistoryMessage(0, targetId, left, messages);
    });
  }
  void queryContacts() override {
    std::map<std::string, uint32_t> latest;
    for (const ChatMessage& message : messages_) {
      // A later entry overwrites the time of an earlier one, so a receiver with private messages
      // stamped 100 and then 160 becomes one contact with 160. Contacts come out sorted by id.
      if (message.chatType == ChatType::Private) latest[message.receiverID] = message.sendTime;
    }
    std::vector<engine::ChatContact> found;
    for (const auto& [id, time] : latest) found.push_back({id, time});
    tell([=](ChatListener& to) { to.OnGetContact(found); });
  }

  // Filed under the player from login, which therefore has to come first.
  void setUserInfo(const engine::ChatUserInfo& info) override { infos_[player_] = info; }
  void queryUserInfo(const std::string& userId) override {
    // Asking for an unknown player adds an empty entry to infos_ and answers with that.
    tell([=, info = infos_[userId]](ChatListener& to) { to.OnGetUserInfo(0, userId, info); });
  }
  void queryBans() override {
    tell([](ChatListener& to) { to.OnGetForbiddenSpeakInfo(0, {}); });
  }
  void accuse(const std::string& userId, int, int, const std::string&,
              const std::string&) override {
    tell([=](ChatListener& to) { to.OnAccusationResultNotify(0, userId, now()); });
  }
  void block(const std::string& userId, bool block) override {
    // Both branches are cast to void because insert and erase return different types. Blocking
    // twice, or unblocking someone who isn't blocked, changes nothing.
    block ? void(blocked_.insert(userId)) : void(blocked_.erase(userId));
    tell([=](ChatListener& to) { to.OnBlockUser(0, userId, block); });
  }
  void queryBlocked() override {
    std::vector<std::string> all(blocked_.begin(), blocked_.end());
    tell([=](ChatListener& to) { to.OnGetBlockUsers(0, all); });
  }

 private:
  ChatMessage write(ChatBody body, const std::string& receiverId, ChatType type) {
    ChatMessage message;
    message.requestID = ++lastId_;
    message.messageType = body;
    message.chatType = type;
    message.senderID = "7";
    message.receiverID = receiverId;
    message.sendTime = now();
    return message;
  }
  uint64_t send(const ChatMessage& message) {
    // The status is told before deliver, so that the sender's report precedes the arrival of the
    // same message.
    tell([=](ChatListener& to) {
      to.OnSendMessageStatus({.requestID = message.requestID, .sendTime = message.sendTime});
    });
    deliver(message);
    return message.requestID;
  }
  void deliver(const ChatMessage& message) {
    messages_.push_back(message);
    tell([=](ChatListener& to) { to.OnRecvMessage(message); });
  }
  // The latest messages with a receiver, and how many earlier ones are left.
  std::pair<std::vector<ChatMessage>, int> with(const std::string& receiver, int count) const {
    std::vector<ChatMessage> found;
    std::ranges::copy_if(messages_, std::back_inserter(found), [&](const ChatMessage& message) {
      return message.receiverID == receiver;
    });
    // With 5 messages found and a count of 2, left is 3 and the first three are erased; with a
    // count of 10 it is 0 and all stay. A negative count is taken as 0, which returns none and
    // counts all as left.
    int left = std::max(static_cast<int>(found.size()) - std::max(count, 0), 0);
    found.erase(found.begin(), found.begin() + left);
    return {std::move(found), left};
  }

  // In order of delivery, which the histories rely on to find the latest at the end. Nothing is
  // removed.
  std::vector<ChatMessage> messages_;
  ChatMessage voice_;  // the voice message that is being recorded
  std::string player_;
  // What players publish about themselves, by player.
  std::map<std::string, engine::ChatUserInfo> infos_;
  std::set<std::string> blocked_;
  // Raised before use, so ids begin at 1 and 0 can mean that nothing is being recorded. A
  // cancelled recording leaves a gap.
  uint64_t lastId_ = 0;
};

}  // namespace

void startSampleChat() { engine::services().chat = engine::New<SampleChat>(); }

}  // namespace host
