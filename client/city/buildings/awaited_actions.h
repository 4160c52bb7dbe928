#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Who waits for the end of what models do. A model that nobody sees doesn't act, so all is over as soon as it
// is hidden.
class AwaitedActions : public Object {
 public:
  using End = Delegate<void()>;

  // The callback for a model that begins to act; its latest action counts.
  End Begin(const Ref<engine::Component>& model, const End& end);
  void EndAll();
  void Forget();  // and tell nobody
  BOOST_DESCRIBE_CLASS(AwaitedActions, (Object), (), (), ())

 private:
  void EndOne(int model);

  OrderedMap<int, End> ends_;
};

}  // namespace client
