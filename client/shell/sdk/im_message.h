/*
 * Describes chat messages as one base class with the common fields and a subclass for each kind.
 * The kind is set once through the protected constructor, and code that holds an IMMessage can
 * tell the kinds apart by MessageType. Only CustomMessage adds a field of its own.
 */
#pragma once
#include "client/core/object.h"
#include "engine/services/chat_message.h"

namespace client {

// A chat message as the rules make and keep it. The client itself makes none.
class IMMessage : public Object {
 public:
  engine::ChatBody MessageType;
  std::string SenderID;
  std::string ReciverID;
  engine::ChatType ChatType = engine::ChatType::Unspecified;
  bool IsReceiveFromServer = false;
  int SendStatus = 0;
  uint32_t SendTime = 0;
  uint64_t RequestID = 0;
  uint32_t Distance = 0;
  BOOST_DESCRIBE_CLASS(IMMessage, (Object),
                       (MessageType, SenderID, ReciverID, ChatType, IsReceiveFromServer, SendStatus,
                        SendTime, RequestID, Distance),
                       (), ())

 protected:
  // Protected, so that a message is made only through a subclass, which knows its type.
  explicit IMMessage(engine::ChatBody type);
};

class TextMessage : public IMMessage {
 public:
  TextMessage();
  BOOST_DESCRIBE_CLASS(TextMessage, (IMMessage), (), (), ())
};

class AudioMessage : public IMMessage {
 public:
  AudioMessage();
  BOOST_DESCRIBE_CLASS(AudioMessage, (IMMessage), (), (), ())
};

class FileMessage : public IMMessage {
 public:
  FileMessage();
  BOOST_DESCRIBE_CLASS(FileMessage, (IMMessage), (), (), ())
};

class GiftMessage : public IMMessage {
 public:
  GiftMessage();
  BOOST_DESCRIBE_CLASS(GiftMessage, (IMMessage), (), (), ())
};

class CustomMessage : public IMMessage {
 public:
  CustomMessage(const std::string& sender, const std::string& reciver, engine::ChatType chatType,
                const Bytes& content, bool isFromServer);

  // Const: the bytes are set in the constructor's initializer list and can't be replaced later,
  // which also rules out assigning one CustomMessage to another.
  const Bytes Content;
  BOOST_DESCRIBE_CLASS(CustomMessage, (IMMessage), (Content), (), ())
};

}  // namespace client
