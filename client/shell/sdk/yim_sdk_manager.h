#pragma once
#include "client/core/singleton.h"
#include "engine/services/chat.h"

namespace client {

// Chat and voice. The rules drive it: they log the player in, join rooms, send and play
// messages by the game's own ids, and hear the answers as events
// (LuaEventKey.OnYIMSDK…). Most operations need a login: without one they log the
// player in again and do nothing else, and where they answer a request id it is 0.
class YIMSDKManager : public Singleton<YIMSDKManager>, public engine::ChatListener {
 public:
  using ChatType = engine::ChatType;
  using Translated =
      Delegate<void(int errorCode, const std::string& text, const std::string& destLangCode,
                    const std::string& srcLangCode)>;

  static Ref<YIMSDKManager> GetInstance();
  // Folders below the persistent one: for received voice messages, and for recorded ones.
  static std::string DownAudioPath();
  static std::string AudioCachePath();

  void Init();
  // Sets who logs in. Rooms belong to a server group.
  void SetUserUid(const std::string& uid, const std::string& serverGroup);
  void Login();
  void LoginOut();
  void ForgetPlayer();  // also ends the voices that the player records or hears
  bool IsLogin();
  // Starts the service and logs in, where that is still to be done. True while it isn't done.
  bool IsYimFail();

  void JoinChatRoom(int64_t roomId);
  void LeaveChatRoom(int64_t roomId);
  void LeaveAllChatRooms();

  // These methods answer a request id, which comes back with the outcome.
  uint64_t SendTextMessage(int64_t recvId, ChatType chatType, const std::string& strContent,
                           const std::string& strAttachParam);
  uint64_t SendCustomMessage(int64_t recvId, ChatType chatType, const std::string& customMsg);
  uint64_t SendOnlyAudioMessage(int64_t recvId, ChatType chatType);  // begins to record a voice

  void StopAudioMessage(const std::string& strParam);  // ends the recording and sends it
  void CancleAudioMessage();
  void MultiSendTextMessage(const std::vector<std::string>& recvLists, const std::string& strText);

  void QueryRoomHistoryMessageFromServer(int64_t roomID, int count, int direction);
  void QueryHistoryMessage(int64_t targetID, ChatType chatType, uint64_t startMessageID, int count,
                           int direction);
  void SetMessageRead(uint64_t messageID, bool read);
  void DeleteHistoryMessage(ChatType chatType, uint64_t time);
  void DeleteSpecifiedHistoryMessage(const std::string& userUid);

  std::string GetFilterText(const std::string& strSource);
  void TranslateText(const std::string& text, const std::string& destLangCode,
                     const std::string& srcLangCode, const Translated& callback);

  void StartPlayAudio(const std::string& path);
  void StopPlayAudio();
  void DownloadAudioFile(uint64_t iRequestID, const std::string& strSavePath);
  void SetDownloadAudioMessageSwitch(bool download);
  void SetDownloadDir();
  void ClearAudioCachePath();

  void SetUserInfo(const std::string& extra);
  void SetUserInfo(const engine::ChatUserInfo& userInfo);
  void GetUserInfo(const std::string& userID);
  void GetHistoryContact();
  void GetForbiddenSpeakInfo();
  void Accusation(const std::string& userID, int source, int reason, const std::string& description,
                  const std::string& extraParam);
  void BlockUser(const std::string& userID, bool block);
  void GetBlockUsers();

  // Ids of rooms and players. The service knows room 17 of server group 3 as "17_3",
  // and a player by his id.
  std::string GetYIMRoomId(int64_t roomId, ChatType type);
  int64_t GetGameRoomId(const std::string& yimRoomId, ChatType type);

  // Called with the service's answers. Empty ones are there for the rules to fill.
  void OnLogin(int errorCode) override;
  void OnLogout() override;
  void OnKickOff() override;
  void OnJoinRoom(int errorCode, const std::string& roomId) override;
  void OnLeaveRoom(int errorCode, const std::string& roomId) override;
  void OnLeaveAllRooms(int errorCode) override;
  void OnUserJoinChatRoom(const std::string& roomId, const std::string& userId) override;
  void OnUserLeaveChatRoom(const std::string& roomId, const std::string& userId) override;
  void OnGetRoomMemberCount(int errorCode, const std::string& roomId, uint32_t count) override;
  void OnSendMessageStatus(const engine::ChatSendStatus& status) override;
  void OnRecvMessage(const engine::ChatMessage& message) override;
  void OnStartSendAudioMessage(uint64_t requestId, int errorCode) override;
  void OnSendAudioMessageStatus(const engine::ChatSendStatus& status, const std::string& audioPath,
                                int duration) override;
  void OnQueryHistoryMessage(int errorCode, const std::string& targetId, int remain,
                             const std::vector<engine::ChatMessage>& messages) override;
  void OnQueryRoomHistoryMessageFromServer(
      int errorCode, const std::string& roomId, int remain,
      const std::vector<engine::ChatMessage>& messages) override;
  void OnStopAudioSpeechStatus(int errorCode, uint64_t requestId) override;
  void OnRecvNewMessage(ChatType chatType, const std::string& targetId) override;
  void OnAccusationResultNotify(int result, const std::string& userId, uint32_t time) override;
  void OnGetForbiddenSpeakInfo(int errorCode, const std::vector<engine::ChatBan>& bans) override;
  void OnGetRecognizeSpeechText(uint64_t requestId, int errorCode,
                                const std::string& text) override;
  void OnBlockUser(int errorCode, const std::string& userId, bool block) override;
  void OnUnBlockAllUser(int errorCode) override;
  void OnGetBlockUsers(int errorCode, const std::vector<std::string>& userIds) override;
  void OnRecordVolumeChange(float volume) override;
  void OnPlayCompletion(int errorCode, const std::string& path) override;
  void OnGetMicrophoneStatus(int status) override;
  void OnGetContact(const std::vector<engine::ChatContact>& contacts) override;
  void OnGetUserInfo(int errorCode, const std::string& userId,
                     const engine::ChatUserInfo& info) override;
  void OnQueryUserStatus(int errorCode, const std::string& userId, int status) override;
  void OnUpdateLocation(int errorCode) override;
  void OnGetNearbyObjects(int errorCode, const std::vector<std::string>& userIds) override;
  void OnGetDistance(int errorCode, const std::string& userId, uint32_t distance) override;
  void OnStartReconnect() override;
  void OnRecvReconnectResult(int result) override;
  void OnDownload(int errorCode, const engine::ChatMessage& message,
                  const std::string& path) override;
  void OnDownloadByUrl(int errorCode, const std::string& url, const std::string& path) override;
  BOOST_DESCRIBE_CLASS(YIMSDKManager, (Singleton<YIMSDKManager>), (), (), ())

 private:
  Ref<engine::Chat> imApi_;
  bool init_ = false;
  std::string uid_;
  std::string serverGroup_;
  bool loggedIn_ = false;
};

}  // namespace client
