/*
 * Plays the chat service without a network: a call is written down as texts, and an answer set for
 * its name beforehand is passed to the listener. The requests go through asked, which records
 * first, then looks the name up and hands the answer to tell. Delivery waits for
 * Loop::betweenFrames, so the listener doesn't run inside the call that caused it. Messages and
 * voice recordings draw their ids from one counter.
 */
#include "engine/services/chat_stand_in.h"

#include "engine/frame/loop.h"

namespace engine {

// The name must be spelled as the methods below pass it to asked, such as "joinRoom"; another
// spelling is stored but not found. A second answer for a name replaces the first.
void ChatStandIn::answer(const std::string& name, Answer answer) {
  answers_[name] = std::move(answer);
}

// Takes the listener of this moment, so one that is set later doesn't hear news already under way.
// The weak reference is locked only at delivery, and the news is dropped if the listener has gone.
void ChatStandIn::tell(News news) {
  Loop::betweenFrames([listener = listener_, news = std::move(news)] {
    if (Ref<ChatListener> hears = listener.lock()) news(*hears);
  });
}

template <class... A>
void ChatStandIn::asked(const std::string& name, const A&... arguments) {
  const Call& call = record(name, arguments...);
  auto found = answers_.find(name);
  if (found == answers_.end()) return;
  // Copies both the answer and the recorded call, as either may be replaced or taken away before
  // delivery. After joinRoom("7") the answer gets {"joinRoom", "7"}, so the room id is call[1].
  tell([answer = found->second, call](ChatListener& listener) { answer(listener, call); });
}

int ChatStandIn::start(const std::string& appKey, const std::string& appSecret, Zone zone) {
  asked("start", appKey, appSecret, static_cast<int>(zone));
  return startResult;
}

void ChatStandIn::login(const std::string& userId, const std::string& password,
                        const std::string& token) {
  asked("login", userId, password, token);
}

void ChatStandIn::logout() { asked("logout"); }
void ChatStandIn::joinRoom(const std::string& roomId) { asked("joinRoom", roomId); }
void ChatStandIn::leaveRoom(const std::string& roomId) { asked("leaveRoom", roomId); }
void ChatStandIn::leaveAllRooms() { asked("leaveAllRooms"); }

uint64_t ChatStandIn::sendText(const std::string& receiverId, ChatType type,
                               const std::string& text, const std::string& param) {
  // The counter rises before the call is recorded, so the first id is 1 and the last recorded word
  // matches the returned number.
  asked("sendText", receiverId, type, text, param, ++lastRequestId_);
  return lastRequestId_;
}

uint64_t ChatStandIn::sendCustom(const std::string& receiverId, ChatType type,
                                 const Bytes& content) {
  asked("sendCustom", receiverId, type, content, ++lastRequestId_);
  return lastRequestId_;
}

uint64_t ChatStandIn::recordVoice(const std::string& receiverId, ChatType type) {
  asked("recordVoice", receiverId, type, ++lastRequestId_);
  return lastRequestId_;
}

void ChatStandIn::sendVoice(const std::string& param) { asked("sendVoice", param); }
void ChatStandIn::cancelVoice() { asked("cancelVoice"); }

void ChatStandIn::sendTextToAll(const std::vector<std::string>& userIds, const std::string& text) {
  std::string all;
  // A recorded word can't be a list, so the ids are joined: "a" and "b" become "a,b". No ids give
  // an empty word.
  for (const std::string& id : userIds) all += (all.empty() ? "" : ",") + id;
  asked("sendTextToAll", all, text);
}

void ChatStandIn::queryRoomHistory(const std::string& roomId, int count, int direction) {
  asked("queryRoomHistory", roomId, count, direction);
}

void ChatStandIn::queryHistory(const std::string& targetId, ChatType type, uint64_t startMessageId,
                               int count, int direction) {
  asked("queryHistory", targetId, type, startMessageId, count, direction);
}

void ChatStandIn::setRead(uint64_t messageId, bool read) { asked("setRead", messageId, read); }
void ChatStandIn::deleteHistory(ChatType type, uint64_t time) {
  asked("deleteHistory", type, time);
}
void ChatStandIn::deletePrivateHistory(const std::string& userId) {
  asked("deletePrivateHistory", userId);
}

std::string ChatStandIn::filter(const std::string& text) {
  // An answer set for "filter" reaches the listener only; it doesn't change the text returned
  // here.
  asked("filter", text);
  return text;
}

// The stand-in doesn't translate: it hands the text back as it is.
void ChatStandIn::translate(const std::string& text, const std::string& targetLanguage,
                            const std::string& sourceLanguage, const Translated& callback) {
  asked("translate", text, targetLanguage, sourceLanguage);
  // Copies the texts, because the caller's references may be gone when this runs. The callback
  // needs no listener.
  Loop::betweenFrames([=] { callback(0, text, targetLanguage, sourceLanguage); });
}

void ChatStandIn::setVoiceFolders(const std::string& downloads, const std::string& cache) {
  asked("setVoiceFolders", downloads, cache);
}

void ChatStandIn::clearVoiceCache() { asked("clearVoiceCache"); }
void ChatStandIn::setDownloadByItself(bool download) { asked("setDownloadByItself", download); }
void ChatStandIn::download(uint64_t requestId, const std::string& path) {
  asked("download", requestId, path);
}
void ChatStandIn::play(const std::string& path) { asked("play", path); }
void ChatStandIn::stopPlaying() { asked("stopPlaying"); }

void ChatStandIn::setUserInfo(const ChatUserInfo& info) { asked("setUserInfo", info.extra); }
void ChatStandIn::queryUserInfo(const std::string& userId) { asked("queryUserInfo", userId); }
void ChatStandIn::queryContacts() { asked("queryContacts"); }
void ChatStandIn::queryBans() { asked("queryBans"); }

void ChatStandIn::accuse(const std::string& userId, int source, int reason,
                         const std::string& description, const std::string& param) {
  asked("accuse", userId, source, reason, description, param);
}

void ChatStandIn::block(const std::string& userId, bool block) { asked("block", userId, block); }
void ChatStandIn::queryBlocked() { asked("queryBlocked"); }

}  // namespace engine
