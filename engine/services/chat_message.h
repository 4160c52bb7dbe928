#pragma once
#include <string>

#include "engine/base/bytes.h"
#include "engine/base/describe.h"

// Records that the chat service hands over. Times are seconds since 1970.
namespace engine {

BOOST_DEFINE_ENUM_CLASS(ChatType, Unspecified, Private, Room)

enum class ChatBody { Text = 1, Custom, Emoji, Image, Voice, Video, File, Gift };
BOOST_DESCRIBE_ENUM(ChatBody, Text, Custom, Emoji, Image, Voice, Video, File, Gift)

// A chat message. The kind of its body decides which of the last fields are filled.
struct ChatMessage {
  uint64_t requestID = 0;
  ChatBody messageType = ChatBody::Text;
  ChatType chatType = ChatType::Unspecified;
  std::string senderID;
  std::string receiverID;
  uint32_t sendTime = 0;
  std::string text;
  std::string param;     // what the sender attached to a text or a voice message
  Bytes content;         // the bytes of a custom message
  int32_t duration = 0;  // length of a voice message in seconds
};
BOOST_DESCRIBE_STRUCT(ChatMessage, (),
                      (requestID, messageType, chatType, senderID, receiverID, sendTime, text,
                       param, content, duration))

// How the sending of a chat message went. A ban concerns the sender in the message's room.
struct ChatSendStatus {
  uint64_t requestID = 0;
  int32_t errorCode = 0;
  uint32_t sendTime = 0;
  bool banned = false;
  int32_t banReason = 0;
  uint64_t banEndTime = 0;
};
BOOST_DESCRIBE_STRUCT(ChatSendStatus, (),
                      (requestID, errorCode, sendTime, banned, banReason, banEndTime))

// Says that the player may not speak in a chat room.
struct ChatBan {
  std::string roomID;
  int32_t reason = 0;
  uint64_t endTime = 0;
};
BOOST_DESCRIBE_STRUCT(ChatBan, (), (roomID, reason, endTime))

// Somebody with whom the player has talked lately.
struct ChatContact {
  std::string userID;
  uint32_t lastTime = 0;
};
BOOST_DESCRIBE_STRUCT(ChatContact, (), (userID, lastTime))

// What a player publishes about himself.
struct ChatUserInfo {
  std::string extra;
};
BOOST_DESCRIBE_STRUCT(ChatUserInfo, (), (extra))

}  // namespace engine
