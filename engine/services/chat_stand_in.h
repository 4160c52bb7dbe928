#pragma once
#include <functional>
#include <map>

#include "engine/services/chat.h"
#include "engine/services/recorder.h"

namespace engine {

// A stand-in for the chat service, which carries no message. It gives the answers that it was told
// beforehand, between two frames. Calls that send something are recorded with their request id as
// the last word.
class ChatStandIn : public Chat, public Recorder {
 public:
  using News = std::function<void(ChatListener& listener)>;
  using Answer = std::function<void(ChatListener& listener, const Call& call)>;

  // Sets what to answer to every call of this name from now on.
  void answer(const std::string& name, Answer answer);
  void tell(News news);

  int startResult = 0;

  void listen(const Weak<ChatListener>& listener) override { listener_ = listener; }
  int start(const std::string& appKey, const std::string& appSecret, Zone zone) override;
  void login(const std::string& userId, const std::string& password,
             const std::string& token) override;
  void logout() override;
  void joinRoom(const std::string& roomId) override;
  void leaveRoom(const std::string& roomId) override;
  void leaveAllRooms() override;
  uint64_t sendText(const std::string& receiverId, ChatType type, const std::string& text,
                    const std::string& param) override;
  uint64_t sendCustom(const std::string& receiverId, ChatType type, const Bytes& content) override;
  uint64_t recordVoice(const std::string& receiverId, ChatType type) override;
  void sendVoice(const std::string& param) override;
  void cancelVoice() override;
  void sendTextToAll(const std::vector<std::string>& userIds, const std::string& text) override;
  void queryRoomHistory(const std::string& roomId, int count, int direction) override;
  void queryHistory(const std::string& targetId, ChatType type, uint64_t startMessageId, int count,
                    int direction) override;
  void setRead(uint64_t messageId, bool read) override;
  void deleteHistory(ChatType type, uint64_t time) override;
  void deletePrivateHistory(const std::string& userId) override;
  std::string filter(const std::string& text) override;
  void translate(const std::string& text, const std::string& targetLanguage,
                 const std::string& sourceLanguage, const Translated& callback) override;
  void setVoiceFolders(const std::string& downloads, const std::string& cache) override;
  void clearVoiceCache() override;
  void setDownloadByItself(bool download) override;
  void download(uint64_t requestId, const std::string& path) override;
  void play(const std::string& path) override;
  void stopPlaying() override;
  void setUserInfo(const ChatUserInfo& info) override;
  void queryUserInfo(const std::string& userId) override;
  void queryContacts() override;
  void queryBans() override;
  void accuse(const std::string& userId, int source, int reason, const std::string& description,
              const std::string& param) override;
  void block(const std::string& userId, bool block) override;
  void queryBlocked() override;

 private:
  // Records a call to the chat service, and answers it as it was told.
  template <class... A>
  void asked(const std::string& name, const A&... arguments);

  uint64_t lastRequestId_ = 0;
  Weak<ChatListener> listener_;
  std::map<std::string, Answer> answers_;
};

}  // namespace engine
