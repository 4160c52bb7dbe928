#pragma once
#include <memory>
#include <unordered_map>

#include "client/core/event_type.h"
#include "client/core/manager_base.h"

namespace client {

// Base of the records that events carry. A poster may use one record again and again: listeners
// read it during the call and don't keep it.
class IMessage : public Object {
 public:
  BOOST_DESCRIBE_CLASS(IMessage, (Object), (), (), ())
};

class UpdateResMessage : public IMessage {
 public:
  float curProcess = 0;
  BOOST_DESCRIBE_CLASS(UpdateResMessage, (IMessage), (curProcess), (), ())
};

// Two listeners of the same owner and method are equal: so an owner can remove its own listeners.
using MessageListener = Delegate<void(const Ref<IMessage>& message)>;

struct EventListeners;

// The client's own events, from part to part. Listeners run at once, in the order in which they
// were added. A listener that fails stops no other one. When a manager, a component or another
// owner ends, its listeners go with it.
class EventManager : public ManagerBase<EventManager> {
 public:
  void AddListener(EEventType eventType, const MessageListener& listener);
  void RemoveListener(EEventType eventType, const MessageListener& listener);
  void PostMessage(EEventType eventType, const Ref<IMessage>& message = none);
  void ClearListeners();
  BOOST_DESCRIBE_CLASS(EventManager, (ManagerBase<EventManager>), (), (), ())

 private:
  friend void ForgetListeners(const Ref<Object>& owner);

  std::unordered_map<EEventType, std::shared_ptr<EventListeners>> handlers_;
};

}  // namespace client
