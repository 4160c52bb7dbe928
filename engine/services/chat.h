#pragma once
#include "engine/base/callback.h"
#include "engine/services/chat_listener.h"

namespace engine {

// The service that carries text and voice messages between players. Rooms and players have texts as
// ids. A call returns at once; what comes of it reaches the listener later, on the main thread.
class Chat : public Object {
 public:
  enum class Zone { America = 2 };
  using Translated =
      Callback<void(int errorCode, const std::string& text, const std::string& targetLanguage,
                    const std::string& sourceLanguage)>;

  virtual void listen(const Weak<ChatListener>& listener) = 0;
  // Starts the chat service. Answers an error code, 0 for success.
  virtual int start(const std::string& appKey, const std::string& appSecret, Zone zone) = 0;
  virtual void login(const std::string& userId, const std::string& password,
                     const std::string& token) = 0;
  virtual void logout() = 0;

  virtual void joinRoom(const std::string& roomId) = 0;
  virtual void leaveRoom(const std::string& roomId) = 0;
  virtual void leaveAllRooms() = 0;

  // Each way to send a message answers the message's request id.
  virtual uint64_t sendText(const std::string& receiverId, ChatType type, const std::string& text,
                            const std::string& param) = 0;
  virtual uint64_t sendCustom(const std::string& receiverId, ChatType type,
                              const Bytes& content) = 0;
  virtual uint64_t recordVoice(const std::string& receiverId, ChatType type) = 0;

  // Sends what was recorded, which ends the recording.
  virtual void sendVoice(const std::string& param) = 0;
  virtual void cancelVoice() = 0;
  virtual void sendTextToAll(const std::vector<std::string>& userIds, const std::string& text) = 0;

  virtual void queryRoomHistory(const std::string& roomId, int count, int direction) = 0;
  // Asks for messages that this device has kept.
  virtual void queryHistory(const std::string& targetId, ChatType type, uint64_t startMessageId,
                            int count, int direction) = 0;
  virtual void setRead(uint64_t messageId, bool read) = 0;
  virtual void deleteHistory(ChatType type, uint64_t time) = 0;
  virtual void deletePrivateHistory(const std::string& userId) = 0;

  virtual std::string filter(const std::string& text) = 0;
  virtual void translate(const std::string& text, const std::string& targetLanguage,
                         const std::string& sourceLanguage, const Translated& callback) = 0;

  virtual void setVoiceFolders(const std::string& downloads, const std::string& cache) = 0;
  virtual void clearVoiceCache() = 0;
  virtual void setDownloadByItself(bool download) = 0;
  virtual void download(uint64_t requestId, const std::string& path) = 0;
  virtual void play(const std::string& path) = 0;
  virtual void stopPlaying() = 0;

  virtual void setUserInfo(const ChatUserInfo& info) = 0;
  virtual void queryUserInfo(const std::string& userId) = 0;
  virtual void queryContacts() = 0;
  virtual void queryBans() = 0;
  virtual void accuse(const std::string& userId, int source, int reason,
                      const std::string& description, const std::string& param) = 0;
  virtual void block(const std::string& userId, bool block) = 0;
  virtual void queryBlocked() = 0;
};

}  // namespace engine
