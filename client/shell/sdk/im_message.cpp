/*
 * Fills in new chat messages. Each subclass passes its fixed ChatBody to the IMMessage
 * constructor, so the type always matches the class, and only CustomMessage also sets sender,
 * receiver and origin.
 */
#include "client/shell/sdk/im_message.h"

namespace client {

using engine::ChatBody;

IMMessage::IMMessage(ChatBody type) : MessageType(type) { LUA_CONSTRUCTOR(IMMessage, type); }
TextMessage::TextMessage() : IMMessage(ChatBody::Text) { LUA_CONSTRUCTOR(TextMessage); }
AudioMessage::AudioMessage() : IMMessage(ChatBody::Voice) { LUA_CONSTRUCTOR(AudioMessage); }
FileMessage::FileMessage() : IMMessage(ChatBody::File) { LUA_CONSTRUCTOR(FileMessage); }
GiftMessage::GiftMessage() : IMMessage(ChatBody::Gift) { LUA_CONSTRUCTOR(GiftMessage); }

CustomMessage::CustomMessage(const std::string& sender, const std::string& reciver,
                             engine::ChatType chatType, const Bytes& content, bool isFromServer)
    : IMMessage(ChatBody::Custom), Content(content) {
  LUA_CONSTRUCTOR(CustomMessage, sender, reciver, chatType, content, isFromServer);
  SenderID = sender;
  ReciverID = reciver;
  ChatType = chatType;
  IsReceiveFromServer = isFromServer;
  // Derived from the origin: 2 for a message from the server, 0 for any other.
  SendStatus = isFromServer ? 2 : 0;
}

}  // namespace client
