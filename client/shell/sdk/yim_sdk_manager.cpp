/*
 * Carries chat and voice calls to the engine's chat service, whose answers come back through the
 * listener that Init registers. Init also fetches the service, so it has to run before the methods
 * that go straight to it. Many operations on rooms and messages first ask IsYimFail, which tries
 * to start the service and log in, and they give up if it still reports failure. Game ids turn
 * into the service's ids in GetYIMRoomId and back in GetGameRoomId. The uid and server group from
 * SetUserUid are shared by login and room ids.
 */
#include "client/shell/sdk/yim_sdk_manager.h"

#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/core/player_leaves.h"
#include "client/core/settings.h"
#include "client/core/text/ustring_convert.h"
#include "engine/device/device.h"
#include "engine/services/services.h"

namespace client {

Ref<YIMSDKManager> YIMSDKManager::GetInstance() {
  LUA_STATIC(YIMSDKManager, GetInstance);
  return Instance();
}

// The path ends in a slash, so a file name can be appended directly. The same holds for
// AudioCachePath.
std::string YIMSDKManager::DownAudioPath() {
  LUA_STATIC_GET(YIMSDKManager, DownAudioPath);
  return engine::device().persistentFolder + "/audiofile/";
}

std::string YIMSDKManager::AudioCachePath() {
  LUA_STATIC_GET(YIMSDKManager, AudioCachePath);
  return engine::device().persistentFolder + "/audiocache/";
}

void YIMSDKManager::Init() {
  LUA_METHOD(Init);
  if (init_) return;
  imApi_ = engine::services().chat;
  // The listener is registered before the start, so an answer that comes early already finds it.
  // The reference is weak, so the service doesn't keep this object alive.
  imApi_->listen(Weak<engine::ChatListener>(this));
  int failure = imApi_->start(Settings::Text("chatAppKey"), Settings::Text("chatAppSecret"),
                              engine::Chat::Zone::America);
  // Leaving here keeps init_ false, so the next Init, for instance from IsYimFail, tries the whole
  // start again.
  if (failure != 0) return Logger::LogError("YIM 初始化失败");
  // The folders are set before automatic downloading is switched on, so the first voice message
  // already has its place.
  SetDownloadDir();
  SetDownloadAudioMessageSwitch(true);
  init_ = true;
}

void YIMSDKManager::SetUserUid(const std::string& uid, const std::string& serverGroup) {
  LUA_METHOD(SetUserUid, uid, serverGroup);
  uid_ = uid;
  serverGroup_ = serverGroup;
}

void YIMSDKManager::Login() {
  LUA_METHOD(Login);
  if (!init_) return Logger::LogError("YIM Login: YIMSDK NO INIT");
  // The uid is empty before SetUserUid and again after ForgetPlayer, so nobody can be logged in
  // between two players.
  if (uid_.empty()) return Logger::LogError("YIM Login: YIMSDK NO SetUserUid");
  imApi_->login(uid_, Settings::Text("chatPassword"), "");
}

void YIMSDKManager::LoginOut() {
  LUA_METHOD(LoginOut);
  if (init_) imApi_->logout();
}

// Voices end before the logout, while the player's login still stands. Clearing the uid keeps a
// later IsYimFail from logging the departed player in again. The service itself stays started, so
// the next player needs only SetUserUid and Login.
void YIMSDKManager::ForgetPlayer() {
  LUA_METHOD(ForgetPlayer);
  if (init_) {
    imApi_->cancelVoice();
    imApi_->stopPlaying();
  }
  LoginOut();
  SetUserUid("", "");
}

bool YIMSDKManager::IsLogin() {
  LUA_METHOD(IsLogin);
  return loggedIn_;
}

// More than a question: without a login, each call logs out and in again.
bool YIMSDKManager::IsYimFail() {
  LUA_METHOD(IsYimFail);
  if (!init_) {
    Init();
    Logger::LogError("YIM reInit");
  }
  if (!loggedIn_) {
    LoginOut();
    Login();
    Logger::LogError("YIM reLogin");
  }
  // Both flags are read afresh after the attempts, so the caller goes on only if the service is
  // started and the login is already in place by now.
  return !init_ || !loggedIn_;
}

void YIMSDKManager::JoinChatRoom(int64_t roomId) {
  LUA_METHOD(JoinChatRoom, roomId);
  if (IsYimFail()) return;
  imApi_->joinRoom(GetYIMRoomId(roomId, ChatType::Room));
}

void YIMSDKManager::LeaveChatRoom(int64_t roomId) {
  LUA_METHOD(LeaveChatRoom, roomId);
  if (IsYimFail()) return;
  imApi_->leaveRoom(GetYIMRoomId(roomId, ChatType::Room));
}

void YIMSDKManager::LeaveAllChatRooms() {
  LUA_METHOD(LeaveAllChatRooms);
  if (IsYimFail()) return;
  imApi_->leaveAllRooms();
}

// For a private chat recvId is a player's id, otherwise a room's number. In server group 3, 17
// goes out as "17" to a player and as "17_3" to a room.
uint64_t YIMSDKManager::SendTextMessage(int64_t recvId, ChatType chatType,
                                        const std::string& strContent,
                                        const std::string& strAttachParam) {
  LUA_METHOD(SendTextMessage, recvId, chatType, strContent, strAttachParam);
  if (IsYimFail()) return 0;
  return imApi_->sendText(GetYIMRoomId(recvId, chatType), chatType, strContent, strAttachParam);
}

uint64_t YIMSDKManager::SendCustomMessage(int64_t recvId, ChatType chatType,
                                          const std::string& customMsg) {
  LUA_METHOD(SendCustomMessage, recvId, chatType, customMsg);
  if (IsYimFail()) return 0;
  return imApi_->sendCustom(GetYIMRoomId(recvId, chatType), chatType, engine::toBytes(customMsg));
}

uint64_t YIMSDKManager::SendOnlyAudioMessage(int64_t recvId, ChatType chatType) {
  LUA_METHOD(SendOnlyAudioMessage, recvId, chatType);
  if (IsYimFail()) return 0;
  return imApi_->recordVoice(GetYIMRoomId(recvId, chatType), chatType);
}

// Completes what SendOnlyAudioMessage began. The receiver was given there, so only the extra
// parameter is added here.
void YIMSDKManager::StopAudioMessage(const std::string& strParam) {
  LUA_METHOD(StopAudioMessage, strParam);
  imApi_->sendVoice(strParam);
}

void YIMSDKManager::CancleAudioMessage() {
  LUA_METHOD(CancleAudioMessage);
  if (IsYimFail()) return;
  imApi_->cancelVoice();
}

// The receivers are passed on unchanged, without GetYIMRoomId, so the caller must give ids in the
// service's own form.
void YIMSDKManager::MultiSendTextMessage(const std::vector<std::string>& recvLists,
                                         const std::string& strText) {
  LUA_METHOD(MultiSendTextMessage, recvLists, strText);
  imApi_->sendTextToAll(recvLists, strText);
}

// Builds the id as a room's, so private chats can't be asked for here; QueryHistoryMessage takes
// the chat type.
void YIMSDKManager::QueryRoomHistoryMessageFromServer(int64_t roomID, int count, int direction) {
  LUA_METHOD(QueryRoomHistoryMessageFromServer, roomID, count, direction);
  if (IsYimFail()) return;
  imApi_->queryRoomHistory(GetYIMRoomId(roomID, ChatType::Room), count, direction);
}

void YIMSDKManager::QueryHistoryMessage(int64_t targetID, ChatType chatType,
                                        uint64_t startMessageID, int count, int direction) {
  LUA_METHOD(QueryHistoryMessage, targetID, chatType, startMessageID, count, direction);
  if (IsYimFail()) return;
  imApi_->queryHistory(GetYIMRoomId(targetID, chatType), chatType, startMessageID, count,
                       direction);
}

void YIMSDKManager::SetMessageRead(uint64_t messageID, bool read) {
  LUA_METHOD(SetMessageRead, messageID, read);
  if (IsYimFail()) return;
  imApi_->setRead(messageID, read);
}

void YIMSDKManager::DeleteHistoryMessage(ChatType chatType, uint64_t time) {
  LUA_METHOD(DeleteHistoryMessage, chatType, time);
  imApi_->deleteHistory(chatType, time);
}

void YIMSDKManager::DeleteSpecifiedHistoryMessage(const std::string& userUid) {
  LUA_METHOD(DeleteSpecifiedHistoryMessage, userUid);
  imApi_->deletePrivateHistory(userUid);
}

std::string YIMSDKManager::GetFilterText(const std::string& strSource) {
  LUA_METHOD(GetFilterText, strSource);
  return imApi_->filter(strSource);
}

void YIMSDKManager::TranslateText(const std::string& text, const std::string& destLangCode,
                                  const std::string& srcLangCode, const Translated& callback) {
  LUA_METHOD(TranslateText, text, destLangCode, srcLangCode, callback);
  imApi_->translate(text, destLangCode, srcLangCode, callback);
}

void YIMSDKManager::StartPlayAudio(const std::string& path) {
  LUA_METHOD(StartPlayAudio, path);
  if (path.empty()) return Logger::LogWarning("YIM StartPlayAudio path null");
  imApi_->play(path);
}

void YIMSDKManager::StopPlayAudio() {
  LUA_METHOD(StopPlayAudio);
  imApi_->stopPlaying();
}

void YIMSDKManager::DownloadAudioFile(uint64_t iRequestID, const std::string& strSavePath) {
  LUA_METHOD(DownloadAudioFile, iRequestID, strSavePath);
  imApi_->download(iRequestID, strSavePath);
}

void YIMSDKManager::SetDownloadAudioMessageSwitch(bool download) {
  LUA_METHOD(SetDownloadAudioMessageSwitch, download);
  imApi_->setDownloadByItself(download);
}

void YIMSDKManager::SetDownloadDir() {
  LUA_METHOD(SetDownloadDir);
  imApi_->setVoiceFolders(DownAudioPath(), AudioCachePath());
}

void YIMSDKManager::ClearAudioCachePath() {
  LUA_METHOD(ClearAudioCachePath);
  imApi_->clearVoiceCache();
}

// Builds a ChatUserInfo from the one text; the other overload takes a complete one.
void YIMSDKManager::SetUserInfo(const std::string& extra) {
  LUA_METHOD(SetUserInfo, extra);
  imApi_->setUserInfo({extra});
}

void YIMSDKManager::SetUserInfo(const engine::ChatUserInfo& userInfo) {
  LUA_METHOD_N(2, SetUserInfo, userInfo);
  imApi_->setUserInfo(userInfo);
}

void YIMSDKManager::GetUserInfo(const std::string& userID) {
  LUA_METHOD(GetUserInfo, userID);
  imApi_->queryUserInfo(userID);
}

void YIMSDKManager::GetHistoryContact() {
  LUA_METHOD(GetHistoryContact);
  imApi_->queryContacts();
}

void YIMSDKManager::GetForbiddenSpeakInfo() {
  LUA_METHOD(GetForbiddenSpeakInfo);
  imApi_->queryBans();
}

void YIMSDKManager::Accusation(const std::string& userID, int source, int reason,
                               const std::string& description, const std::string& extraParam) {
  LUA_METHOD(Accusation, userID, source, reason, description, extraParam);
  imApi_->accuse(userID, source, reason, description, extraParam);
}

void YIMSDKManager::BlockUser(const std::string& userID, bool block) {
  LUA_METHOD(BlockUser, userID, block);
  imApi_->block(userID, block);
}

void YIMSDKManager::GetBlockUsers() {
  LUA_METHOD(GetBlockUsers);
  imApi_->queryBlocked();
}

// Every type but Private gets the server group as a suffix, so equal room numbers in different
// groups stay apart. The group must not contain an underscore, because GetGameRoomId expects
// exactly one. SetUserUid must have set the group before.
std::string YIMSDKManager::GetYIMRoomId(int64_t roomId, ChatType type) {
  LUA_METHOD(GetYIMRoomId, roomId, type);
  std::string id = std::to_string(roomId);
  return type == ChatType::Private ? id : id + "_" + serverGroup_;
}

int64_t YIMSDKManager::GetGameRoomId(const std::string& yimRoomId, ChatType type) {
  LUA_METHOD(GetGameRoomId, yimRoomId, type);
  std::string id = yimRoomId;
  if (type == ChatType::Room) {
    // For "17_3" the one underscore is at index 2, so the text is cut to "17" and 17 is returned.
    // A room id with none or several is logged and goes on uncut, so "17" still gives 17.
    if (std::ranges::count(id, '_') == 1) {
      id.resize(id.find('_'));
    } else {
      Logger::LogError("Yim RoomId error " + yimRoomId);
    }
  }
  try {
    return UStringConvert::StringToValue<int64_t>(id);
  } catch (const std::invalid_argument&) {
    // Text that is refused as a number gives 0, so callers should take 0 as no valid id.
    Logger::LogError("Yim RoomId error " + yimRoomId);
    return 0;
  }
}

// Logs the player out of the chat when he leaves, or the next player would speak under his name.
const PlayerLeaves chat("chat", [] { YIMSDKManager::GetInstance()->ForgetPlayer(); });

}  // namespace client

// Instantiates the singleton's members for this class in this source file.
template class client::Singleton<client::YIMSDKManager>;
