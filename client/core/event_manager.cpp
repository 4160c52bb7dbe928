#include "client/core/event_manager.h"

#include "client/core/collections/ordered_map.h"
#include "client/core/empty_event_param.h"
#include "client/core/lua/guarded_listener.h"
#include "client/core/manager_bodies.h"
#include "engine/base/describe.h"
#include "engine/base/log.h"

namespace client {
namespace {

// The key by which a listener is found again. A Lua function has its identity only as long as Lua
// runs.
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

// The listeners of one event, in the order in which they came.
struct EventListeners {
  void Add(const MessageListener& listener) {
    DropOwnerless();
    all_[ListenerKey(listener)] = true;
  }
  // A listener that is removed while an event is posted keeps its place until the post ends: so it
  // isn't called twice when it is added again meanwhile.
  void Remove(const MessageListener& listener) {
    const ListenerKey key(listener);
    if (posts_ == 0) {
      all_.erase(key);
    } else if (bool* listens = all_.find(key)) {
      *listens = false;
      someLeft_ = true;
    }
  }
  void RemoveAllOf(const void* owner) {
    for (const auto& [key, listens] : all_) {
      if (key.identity == owner) Remove(key.listener);
    }
  }
  void Clear() { all_.clear(); }

  void Call(EEventType eventType, const Ref<IMessage>& message) {
    DropOwnerless();
    ++posts_;
    for (const auto& [key, listens] : all_) {
      if (!listens) continue;
      try {
        key.listener(message);
      } catch (const std::exception& failure) {
        engine::Log::exception("listener of " + engine::enumName(eventType), failure);
      }
    }
    if (--posts_ == 0 && std::exchange(someLeft_, false)) Tidy();
  }

 private:
  // Drops listeners whose owner is gone, but looks for them only when the list has doubled since
  // the last time.
  void DropOwnerless() {
    if (posts_ == 0 && all_.size() >= enough_) Tidy();
  }
  void Tidy() {
    for (const auto& [key, listens] : all_) {
      if (!listens || !key.listener) all_.erase(key);
    }
    enough_ = 2 * all_.size() + 8;
  }

  OrderedMap<ListenerKey, bool> all_;  // each listener, and whether it still listens
  size_t enough_ = 8;
  int posts_ = 0;  // posts of this event that are under way
  bool someLeft_ = false;
};

void EventManager::AddListener(EEventType eventType, const MessageListener& listener) {
  LUA_METHOD(AddListener, eventType, listener);
  if (!listener) return lua::guard(nullptr);  // tells the rules that nil is no listener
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
  // A listener may clear the whole table.
  std::shared_ptr<EventListeners> listeners = found->second;
  listeners->Call(eventType, message);
}

void EventManager::ClearListeners() {
  LUA_METHOD(ClearListeners);
  for (auto& [eventType, listeners] : handlers_) listeners->Clear();
  handlers_.clear();
}

void ForgetListeners(const Ref<Object>& owner) {
  const void* identity = Weak<Object>(owner).identity();
  Ref<EventManager> events = EventManager::InstanceIfAlive();
  if (!events) return;
  for (auto& [eventType, listeners] : events->handlers_) listeners->RemoveAllOf(identity);
}

}  // namespace client

template class client::ManagerBase<client::EventManager>;
