// What the chat service answers, and what the rules hear of it.
#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/shell/sdk/yim_sdk_manager.h"

namespace client {
namespace {

// OnLogin treats this code as a success beside 0, so loggedIn_ becomes true for both. The rules
// still get the raw code.
constexpr int alreadyLoggedIn = 7;

}  // namespace

// The event carries true on a failure as well, because the first value tells a login answer from a
// logout, which shares the key. Whether the login worked is in the second value, the code.
void YIMSDKManager::OnLogin(int errorCode) {
  LUA_METHOD(OnLogin, errorCode);
  // Set before the rules are told, so that a handler that looks at loggedIn_ finds the new state.
  // Codes 0 and 7 give true, and any other code clears an earlier login.
  loggedIn_ = errorCode == 0 || errorCode == alreadyLoggedIn;
  TellRules(LuaEventKey::OnYIMSDKLogin, {true, errorCode});
}

void YIMSDKManager::OnLogout() {
  LUA_METHOD(OnLogout);
  loggedIn_ = false;
  // The same key as in OnLogin, with a lone false and no code after it. A handler must look at the
  // first value before it reads a second.
  TellRules(LuaEventKey::OnYIMSDKLogin, {false});
}

void YIMSDKManager::OnKickOff() { LUA_METHOD(OnKickOff); }

// A failed join is logged and still told, with the code in front, so the rules have to check the
// code before they count the room as joined.
void YIMSDKManager::OnJoinRoom(int errorCode, const std::string& roomId) {
  LUA_METHOD(OnJoinRoom, errorCode, roomId);
  if (errorCode != 0) Logger::LogWarning("YIM OnJoinRoom:{0}", {errorCode});
  TellRules(LuaEventKey::OnYIMSDKJoinRoom, {errorCode, GetGameRoomId(roomId, ChatType::Room)});
}

// Unlike a join, a failed leave stays out of the rules. The event therefore needs no code, and its
// arrival alone means success.
void YIMSDKManager::OnLeaveRoom(int errorCode, const std::string& roomId) {
  LUA_METHOD(OnLeaveRoom, errorCode, roomId);
  // Returning the void call logs and leaves in one statement.
  if (errorCode != 0) return Logger::LogWarning("YIM OnLeaveRoom:{0}", {errorCode});
  TellRules(LuaEventKey::OnYIMSDKLeaveRoom, {GetGameRoomId(roomId, ChatType::Room)});
}

// Sends no event for either result, so rules that leave all rooms at once get no word of it
// through TellRules.
void YIMSDKManager::OnLeaveAllRooms(int errorCode) {
  LUA_METHOD(OnLeaveAllRooms, errorCode);
  if (errorCode != 0) Logger::LogWarning("YIM OnLeaveAllRooms:{0}", {errorCode});
}

void YIMSDKManager::OnUserJoinChatRoom(const std::string& roomId, const std::string& userId) {
  LUA_METHOD(OnUserJoinChatRoom, roomId, userId);
}

void YIMSDKManager::OnUserLeaveChatRoom(const std::string& roomId, const std::string& userId) {
  LUA_METHOD(OnUserLeaveChatRoom, roomId, userId);
}

// Writes a log line for a failure and nothing for a success. The count is not passed on through
// TellRules.
void YIMSDKManager::OnGetRoomMemberCount(int errorCode, const std::string& roomId, uint32_t count) {
  LUA_METHOD(OnGetRoomMemberCount, errorCode, roomId, count);
  if (errorCode == 0) return;
  Logger::LogWarning("YIM OnGetRoomMemberCount:{0},roomid:{1},count:{2}",
                     {errorCode, roomId, count});
}

// The rules read these values by position, so a new one belongs at the end. A failed send is told
// too, and the code in second place is what shows it.
void YIMSDKManager::OnSendMessageStatus(const engine::ChatSendStatus& status) {
  LUA_METHOD(OnSendMessageStatus, status);
  TellRules(LuaEventKey::OnYIMSDKSendMesStatus,
            {status.requestID, status.errorCode, status.sendTime, status.banned, status.banReason,
             status.banEndTime});
}

void YIMSDKManager::OnRecvMessage(const engine::ChatMessage& message) {
  LUA_METHOD(OnRecvMessage, message);
  TellRules(LuaEventKey::OnYIMSDKRecMessage, {message});
}

void YIMSDKManager::OnStartSendAudioMessage(uint64_t requestId, int errorCode) {
  LUA_METHOD(OnStartSendAudioMessage, requestId, errorCode);
}

void YIMSDKManager::OnSendAudioMessageStatus(const engine::ChatSendStatus& status,
                                             const std::string& audioPath, int duration) {
  LUA_METHOD(OnSendAudioMessageStatus, status, audioPath, duration);
  // Path and duration stand between the code and the send time, so sendTime is the fifth value
  // here but the third in OnSendMessageStatus. The two events cannot share a handler that reads by
  // position.
  TellRules(LuaEventKey::OnYIMSDKSendAudioStatus,
            {status.requestID, status.errorCode, audioPath, duration, status.sendTime,
             status.banned, status.banReason, status.banEndTime});
}

void YIMSDKManager::OnQueryHistoryMessage(int errorCode, const std::string& targetId, int remain,
                                          const std::vector<engine::ChatMessage>& messages) {
  LUA_METHOD(OnQueryHistoryMessage, errorCode, targetId, remain, messages);
  // The event has no place for a code, so a failed query ends here without a word to the rules.
  if (errorCode != 0) return;
  // The answer does not say which kind of chat it is for, so the id decides: "12_34" counts as a
  // room and "1234" as a private chat. This rests on private ids having no underscore.
  ChatType type = targetId.find('_') == std::string::npos ? ChatType::Private : ChatType::Room;
  TellRules(LuaEventKey::OnYIMSDKQueryHistoryMes,
            {GetGameRoomId(targetId, type), remain, messages});
}

void YIMSDKManager::OnQueryRoomHistoryMessageFromServer(
    int errorCode, const std::string& roomId, int remain,
    const std::vector<engine::ChatMessage>& messages) {
  LUA_METHOD(OnQueryRoomHistoryMessageFromServer, errorCode, roomId, remain, messages);
  // Told for every code, unlike OnQueryHistoryMessage. The code comes first, and the rules must
  // check it before they use the messages.
  TellRules(LuaEventKey::OnYIMSDKQueryRoomHisMesFromSer,
            {errorCode, GetGameRoomId(roomId, ChatType::Room), remain, messages});
}

void YIMSDKManager::OnStopAudioSpeechStatus(int errorCode, uint64_t requestId) {
  LUA_METHOD(OnStopAudioSpeechStatus, errorCode, requestId);
}

void YIMSDKManager::OnRecvNewMessage(ChatType chatType, const std::string& targetId) {
  LUA_METHOD(OnRecvNewMessage, chatType, targetId);
}

void YIMSDKManager::OnAccusationResultNotify(int result, const std::string& userId, uint32_t time) {
  LUA_METHOD(OnAccusationResultNotify, result, userId, time);
  // The user comes before the result here, the other way round from the parameters.
  TellRules(LuaEventKey::OnYIMSDKAccusationResultNotify, {userId, result, time});
}

void YIMSDKManager::OnGetForbiddenSpeakInfo(int errorCode,
                                            const std::vector<engine::ChatBan>& bans) {
  LUA_METHOD(OnGetForbiddenSpeakInfo, errorCode, bans);
  TellRules(LuaEventKey::OnYIMSDKGetForbiddenSpeakInfo, {errorCode, bans});
}

void YIMSDKManager::OnGetRecognizeSpeechText(uint64_t requestId, int errorCode,
                                             const std::string& text) {
  LUA_METHOD(OnGetRecognizeSpeechText, requestId, errorCode, text);
}

void YIMSDKManager::OnBlockUser(int errorCode, const std::string& userId, bool block) {
  LUA_METHOD(OnBlockUser, errorCode, userId, block);
  // A refused request sends no event, so rules that wait for this one must not count on an answer.
  if (errorCode == 0) TellRules(LuaEventKey::OnYIMSDKBlockUser, {userId, block});
}

void YIMSDKManager::OnUnBlockAllUser(int errorCode) { LUA_METHOD(OnUnBlockAllUser, errorCode); }

void YIMSDKManager::OnGetBlockUsers(int errorCode, const std::vector<std::string>& userIds) {
  LUA_METHOD(OnGetBlockUsers, errorCode, userIds);
  if (errorCode == 0) TellRules(LuaEventKey::OnYIMSDKGetBlockUsers, {userIds});
}

void YIMSDKManager::OnRecordVolumeChange(float volume) { LUA_METHOD(OnRecordVolumeChange, volume); }

void YIMSDKManager::OnPlayCompletion(int errorCode, const std::string& path) {
  LUA_METHOD(OnPlayCompletion, errorCode, path);
  // Told for failures too, so that rules waiting for the end of a sound hear of it in either case.
  TellRules(LuaEventKey::OnYIMSDKPlayCompletion, {errorCode, path});
}

void YIMSDKManager::OnGetMicrophoneStatus(int status) { LUA_METHOD(OnGetMicrophoneStatus, status); }

void YIMSDKManager::OnGetContact(const std::vector<engine::ChatContact>& contacts) {
  LUA_METHOD(OnGetContact, contacts);
  // An empty list is not told. To the rules, having no contacts looks the same as having no answer
  // yet.
  if (!contacts.empty()) TellRules(LuaEventKey::OnYIMSDKGetContact, {contacts});
}

void YIMSDKManager::OnGetUserInfo(int errorCode, const std::string& userId,
                                  const engine::ChatUserInfo& info) {
  LUA_METHOD(OnGetUserInfo, errorCode, userId, info);
  if (errorCode != 0) return;
  // Of the whole info just the extra text goes on, next to the id, and by TellRulesInTexts instead
  // of TellRules.
  TellRulesInTexts(LuaEventKey::OnYIMSDKGetUserInfo, {userId, info.extra});
}

void YIMSDKManager::OnQueryUserStatus(int errorCode, const std::string& userId, int status) {
  LUA_METHOD(OnQueryUserStatus, errorCode, userId, status);
}

void YIMSDKManager::OnUpdateLocation(int errorCode) { LUA_METHOD(OnUpdateLocation, errorCode); }

void YIMSDKManager::OnGetNearbyObjects(int errorCode, const std::vector<std::string>& userIds) {
  LUA_METHOD(OnGetNearbyObjects, errorCode, userIds);
}

void YIMSDKManager::OnGetDistance(int errorCode, const std::string& userId, uint32_t distance) {
  LUA_METHOD(OnGetDistance, errorCode, userId, distance);
}

void YIMSDKManager::OnStartReconnect() { LUA_METHOD(OnStartReconnect); }

void YIMSDKManager::OnRecvReconnectResult(int result) { LUA_METHOD(OnRecvReconnectResult, result); }

void YIMSDKManager::OnDownload(int errorCode, const engine::ChatMessage& message,
                               const std::string& path) {
  LUA_METHOD(OnDownload, errorCode, message, path);
  // The whole message goes along with the path, so the rules can tell which download has ended.
  if (errorCode == 0) TellRules(LuaEventKey::OnYIMSDKDownLoad, {message, path});
}

// Has no event of its own, so the result of a download by address does not reach the rules through
// TellRules.
void YIMSDKManager::OnDownloadByUrl(int errorCode, const std::string& url,
                                    const std::string& path) {
  LUA_METHOD(OnDownloadByUrl, errorCode, url, path);
}

}  // namespace client
