#include "client/shell/devtools/debug_tools.h"

#include <deque>
#include <mutex>

#include "client/core/manager_bodies.h"
#include "client/core/settings.h"
#include "client/core/text/utf16.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/pool.h"
#include "engine/web/http.h"

namespace client {
namespace {

// Cuts a message into consecutive pieces, none of which ends inside a character.
std::vector<std::string> Pieces(const std::string& message) {
  constexpr size_t length = 3800;
  constexpr size_t most = 5;
  std::u16string left = ToUtf16(message);
  std::vector<std::string> pieces;
  while (!left.empty() && pieces.size() < most) {
    size_t end = std::min(length, left.size());
    bool inside = end < left.size() && left[end] >= 0xDC00 && left[end] <= 0xDFFF;
    if (inside) --end;
    pieces.push_back(FromUtf16(left.substr(0, end)));
    left.erase(0, end);
  }
  return pieces;
}

std::string MessageJson(const std::string& text) {
  rapidjson::StringBuffer quoted;
  engine::JsonWriter(quoted).String(text.data(), static_cast<rapidjson::SizeType>(text.size()));
  return R"({"msgtype": "text","text": {"content": )" + std::string(quoted.GetString()) + "}}";
}

void Post(const std::string& address, const std::string& json) {
  engine::HttpTransfer transfer;
  transfer.url = address;
  transfer.body = engine::toBytes(json);
  transfer.contentType = "application/json";
  transfer.receive = [](std::string_view) { return true; };
  if (auto failure = transfer.run()) throw std::runtime_error("The chat robot: " + *failure);
}

struct Message {
  std::string address;
  std::vector<std::string> pieces;

  void Send() const {
    for (const std::string& piece : pieces) Post(address, MessageJson(piece));
  }
};

// Sends messages one after the other, in the order in which they were written.
class Outbox {
 public:
  // The only outbox. It is never torn down, since a worker may be busy while the process ends.
  static Outbox& Get() {
    static auto* one = new Outbox;
    return *one;
  }

  void Add(Message message) {
    std::lock_guard held(lock_);
    waiting_.push_back(std::move(message));
    if (waiting_.size() == 1) engine::runOnWebPool([this] { SendAll(); });
  }

 private:
  void SendAll() {
    std::unique_lock held(lock_);
    while (!waiting_.empty()) {
      Message first = waiting_.front();  // the message stays in the queue while it is on its way
      held.unlock();
      engine::guarded("SendMsgToWechat", [&] { first.Send(); });
      held.lock();
      waiting_.pop_front();
    }
  }

  std::mutex lock_;
  std::deque<Message> waiting_;
};

}  // namespace

void DebugTools::SendMsgToWechat(const std::string& msg, WechatRoom room) {
  LUA_METHOD(SendMsgToWechat, msg, room);
  if (msg.empty()) return;
  engine::guarded("SendMsgToWechat", [&] {
    if (room != WechatRoom::NoticeRoom) throw std::invalid_argument("This room has no address");
    Outbox::Get().Add({Settings::Text("chatRobotAddress"), Pieces(msg)});
  });
}

}  // namespace client

template class client::Singleton<client::DebugTools>;
