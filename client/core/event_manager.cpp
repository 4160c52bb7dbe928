#include "client/core/event_manager.h"

#include <algorithm>

#include "client/core/empty_event_param.h"
#include "client/core/manager_bodies.h"

namespace client {

LUA_EXPOSE(UpdateResMessage);
LUA_EXPOSE(EmptyEventParam);

void EventManager::AddListener(EEventType eventType, const MessageListener& listener) {
  LUA_METHOD(AddListener, eventType, listener);
  std::shared_ptr<Listeners>& listeners = handlers_[eventType];
  if (!listeners) listeners = std::make_shared<Listeners>();
  if (std::find(listeners->begin(), listeners->end(), listener) == listeners->end()) {
    listeners->push_back(listener);
  }
}

void EventManager::RemoveListener(EEventType eventType, const MessageListener& listener) {
  LUA_METHOD(RemoveListener, eventType, listener);
  auto found = handlers_.find(eventType);
  if (found == handlers_.end()) return;
  Listeners& listeners = *found->second;
  auto at = std::find(listeners.begin(), listeners.end(), listener);
  if (at != listeners.end()) listeners.erase(at);
}

void EventManager::PostMessage(EEventType eventType, const Ref<IMessage>& message) {
  LUA_METHOD(PostMessage, eventType, message);
  auto found = handlers_.find(eventType);
  if (found == handlers_.end()) return;
  // Listeners may come and go meanwhile. One that removes itself makes the next one miss this post.
  std::shared_ptr<Listeners> listeners = found->second;
  for (size_t i = 0; i < listeners->size(); ++i) {
    MessageListener listener = (*listeners)[i];
    listener(message);
  }
}

void EventManager::ClearListeners() {
  LUA_METHOD(ClearListeners);
  for (auto& [eventType, listeners] : handlers_) listeners->clear();  // ends posts that still run
  handlers_.clear();
}

}  // namespace client

template class client::ManagerBase<client::EventManager>;
