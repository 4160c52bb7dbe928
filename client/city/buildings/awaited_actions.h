#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/scene/component.h"

namespace client {

// Who waits for the end of what models do. Each hears of it once: when the model's latest action is over, or
// in the next frame when the model does nothing any more, since it rests, is hidden or has gone.
class AwaitedActions : public Object {
 public:
  using End = Delegate<void()>;

  // The callback for a model that begins to act; none of them does nothing.
  End Begin(const Ref<engine::Component>& model, const End& end);
  void Rest(const Ref<engine::Component>& model);
  void Tick();
  BOOST_DESCRIBE_CLASS(AwaitedActions, (Object), (), (), ())

 private:
  struct Waiting {
    int model;             // its id
    engine::Routine acts;  // goes on as long as the model may act
    End end;
  };
  template <class Which>
  void Tell(Which which);

  std::vector<Waiting> waiting_;
};

}  // namespace client
