#include "client/core/event_manager.h"

#include "client/core/collections/ordered_map.h"
#include "client/core/empty_event_param.h"
#include "client/core/manager_bodies.h"

namespace client {
namespace {

// A listener to be found by. A Lua function has its identity only as long as Lua runs.
struct ListenerKey {
  explicit ListenerKey(const MessageListener& listener)
      : listener(listener), identity(listener.body() ? listener.body()->identity() : nullptr) {}
  bool operator==(const ListenerKey& other) const {
    return identity == other.identity && listener == other.listener;
  }

  MessageListener listener;
  const void* identity;
};

}  // namespace
}  // namespace client

template <>
struct std::hash<client::ListenerKey> {
  size_t operator()(const client::ListenerKey& key) const {
    return hash<const void*>()(key.identity);
  }
};

namespace client {

LUA_EXPOSE(UpdateResMessage);
LUA_EXPOSE(EmptyEventParam);

// Those of one event, with numbers in the order in which they came.
struct EventListeners {
  void Add(const MessageListener& listener) {
    DropOwnerless();
    ListenerKey key(listener);
    if (!numbers_.contains(key)) numbers_[key] = ++last_;
  }
  void Remove(const MessageListener& listener) {
    ListenerKey key(listener);
    const int64_t* number = numbers_.find(key);
    if (!number) return;
    for (Post* post = posts_; post; post = post->outer) post->missing += *number <= post->at;
    numbers_.erase(key);
  }
  void Clear() { numbers_.clear(); }  // ends posts that still run

  void Call(const Ref<IMessage>& message) {
    DropOwnerless();
    Post post(posts_);
    for (const auto& [key, number] : numbers_) {
      if (post.missing > 0) {
        --post.missing;
        continue;
      }
      post.at = number;
      key.listener(message);
    }
  }

 private:
  // Listeners may come and go meanwhile. For each one removed that had its turn, another one misses
  // this post.
  struct Post {
    explicit Post(Post*& innermost) : innermost(innermost), outer(innermost) { innermost = this; }
    ~Post() { innermost = outer; }
    Post*& innermost;
    Post* const outer;
    int64_t at = 0;
    int missing = 0;
  };

  // Looks through the list only when it has doubled since the last time.
  void DropOwnerless() {
    if (posts_ || numbers_.size() < enough_) return;
    for (const auto& [key, number] : numbers_) {
      if (!key.listener) numbers_.erase(key);
    }
    enough_ = 2 * numbers_.size() + 8;
  }

  OrderedMap<ListenerKey, int64_t> numbers_;
  int64_t last_ = 0;
  size_t enough_ = 8;
  Post* posts_ = nullptr;  // the innermost that runs
};

void EventManager::AddListener(EEventType eventType, const MessageListener& listener) {
  LUA_METHOD(AddListener, eventType, listener);
  std::shared_ptr<EventListeners>& listeners = handlers_[eventType];
  if (!listeners) listeners = std::make_shared<EventListeners>();
  listeners->Add(listener);
}

void EventManager::RemoveListener(EEventType eventType, const MessageListener& listener) {
  LUA_METHOD(RemoveListener, eventType, listener);
  auto found = handlers_.find(eventType);
  if (found != handlers_.end()) found->second->Remove(listener);
}

void EventManager::PostMessage(EEventType eventType, const Ref<IMessage>& message) {
  LUA_METHOD(PostMessage, eventType, message);
  auto found = handlers_.find(eventType);
  if (found == handlers_.end()) return;
  std::shared_ptr<EventListeners> listeners = found->second;  // a listener may clear them all
  listeners->Call(message);
}

void EventManager::ClearListeners() {
  LUA_METHOD(ClearListeners);
  for (auto& [eventType, listeners] : handlers_) listeners->Clear();
  handlers_.clear();
}

}  // namespace client

template class client::ManagerBase<client::EventManager>;
