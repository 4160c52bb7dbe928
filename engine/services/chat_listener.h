/*
 * Declares what a user of the chat service must implement to hear from it. Each method but the
 * destructor is pure virtual, so a class that leaves one out can't be instantiated. ChatStandIn
 * keeps its listener weakly and calls it between two frames, so an answer arrives after the call
 * that asked for it has returned. An implementation therefore matches answers to requests by the
 * ids, rooms or users that the methods carry.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/services/chat_message.h"

namespace engine {

// Hears the chat service's answers and news, on the main thread. An error code of 0 is success. The
// methods are named as the game's rules know them.
class ChatListener {
 public:
  virtual ~ChatListener() = default;

  virtual void OnLogin(int errorCode) = 0;
  virtual void OnLogout() = 0;
  virtual void OnKickOff() = 0;

  virtual void OnJoinRoom(int errorCode, const std::string& roomId) = 0;
  virtual void OnLeaveRoom(int errorCode, const std::string& roomId) = 0;
  virtual void OnLeaveAllRooms(int errorCode) = 0;
  virtual void OnUserJoinChatRoom(const std::string& roomId, const std::string& userId) = 0;
  virtual void OnUserLeaveChatRoom(const std::string& roomId, const std::string& userId) = 0;
  virtual void OnGetRoomMemberCount(int errorCode, const std::string& roomId, uint32_t count) = 0;

  // The status holds the request id, which tells apart several messages that are under way.
  virtual void OnSendMessageStatus(const ChatSendStatus& status) = 0;
  virtual void OnRecvMessage(const ChatMessage& message) = 0;
  // The request id comes first here, but last in OnStopAudioSpeechStatus. Both are integers, so
  // swapped arguments would compile and be converted silently.
  virtual void OnStartSendAudioMessage(uint64_t requestId, int errorCode) = 0;
  virtual void OnSendAudioMessageStatus(const ChatSendStatus& status, const std::string& audioPath,
                                        int duration) = 0;
  virtual void OnQueryHistoryMessage(int errorCode, const std::string& targetId, int remain,
                                     const std::vector<ChatMessage>& messages) = 0;
  virtual void OnQueryRoomHistoryMessageFromServer(int errorCode, const std::string& roomId,
                                                   int remain,
                                                   const std::vector<ChatMessage>& messages) = 0;
  virtual void OnStopAudioSpeechStatus(int errorCode, uint64_t requestId) = 0;
  // Names only the chat, whereas OnRecvMessage hands over the message itself.
  virtual void OnRecvNewMessage(ChatType chatType, const std::string& targetId) = 0;
  // What came of the player's complaint about another one. `result`: 0 ignored, 1 warned, 2 banned
  // from speaking.
  virtual void OnAccusationResultNotify(int result, const std::string& userId, uint32_t time) = 0;
  // Each ban names its own room, so one answer can cover several rooms.
  virtual void OnGetForbiddenSpeakInfo(int errorCode, const std::vector<ChatBan>& bans) = 0;
  virtual void OnGetRecognizeSpeechText(uint64_t requestId, int errorCode,
                                        const std::string& text) = 0;
  // `block` tells whether the user was to be blocked or let through again, since one method
  // answers for both.
  virtual void OnBlockUser(int errorCode, const std::string& userId, bool block) = 0;
  virtual void OnUnBlockAllUser(int errorCode) = 0;
  virtual void OnGetBlockUsers(int errorCode, const std::vector<std::string>& userIds) = 0;
  virtual void OnRecordVolumeChange(float volume) = 0;

  virtual void OnPlayCompletion(int errorCode, const std::string& path) = 0;
  virtual void OnGetMicrophoneStatus(int status) = 0;

  virtual void OnGetContact(const std::vector<ChatContact>& contacts) = 0;
  virtual void OnGetUserInfo(int errorCode, const std::string& userId,
                             const ChatUserInfo& info) = 0;
  virtual void OnQueryUserStatus(int errorCode, const std::string& userId, int status) = 0;

  virtual void OnUpdateLocation(int errorCode) = 0;
  virtual void OnGetNearbyObjects(int errorCode, const std::vector<std::string>& userIds) = 0;
  virtual void OnGetDistance(int errorCode, const std::string& userId, uint32_t distance) = 0;

  virtual void OnStartReconnect() = 0;
  virtual void OnRecvReconnectResult(int result) = 0;

  // Hands back the whole message, so its request id tells which download this was; OnDownloadByUrl
  // has only the url for that.
  virtual void OnDownload(int errorCode, const ChatMessage& message, const std::string& path) = 0;
  virtual void OnDownloadByUrl(int errorCode, const std::string& url, const std::string& path) = 0;
};

}  // namespace engine
