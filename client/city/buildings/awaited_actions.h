#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/scene/component.h"

namespace client {

// Callbacks that wait for the end of a model's action. Each is called once: when the model's latest
// action is over, or in the next frame when the model does nothing any more, since it rests, is
// hidden or has gone.
class AwaitedActions : public Object {
 public:
  using End = Delegate<void()>;

  // Waits for a model that begins to act, and answers what it must call when it is done. Without a
  // model the wait ends in the next frame.
  End Begin(const Ref<engine::Component>& model, const End& end);
  void Rest(const Ref<engine::Component>& model);
  void Tick();
  BOOST_DESCRIBE_CLASS(AwaitedActions, (Object), (), (), ())

 private:
  struct Waiting {
    int model;             // id of the model that acts
    engine::Routine acts;  // routine that runs as long as the model may act
    End end;
  };
  template <class Which>
  void Tell(Which which);

  std::vector<Waiting> waiting_;
};

}  // namespace client
