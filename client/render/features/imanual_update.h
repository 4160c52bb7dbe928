#pragma once
#include "client/core/object.h"
#include "engine/frame/loop.h"

namespace client::Vorn::Rendering {

// When a render feature works its picture out anew.
enum class UpdateFeatureMode { PerFrame = 1, Manual = 2 };  // Manual: when it is asked for
BOOST_DESCRIBE_ENUM(UpdateFeatureMode, PerFrame, Manual)

// Base of the parameters by which the game and its rules steer a render feature. They stand for the whole
// run, also while no pipeline asset has the feature. A change of what the feature shows sets
// `immediately`.
class IManualUpdate : public Object {
 public:
  // The only ones of a class, for the feature's static method.
  template <class Params>
  static Ref<Params> Only() {
    static auto& only = engine::Loop::untilEnd<Ref<Params>>();
    if (!only) only = New<Params>();
    return only;
  }

  // Whether somebody has asked. Each request counts for one call.
  bool Valid();
  // Lets go of what the feature keeps over frames. It then makes that anew.
  virtual void Clear();

  bool immediately = false;
  BOOST_DESCRIBE_CLASS(IManualUpdate, (Object), (immediately), (), ())
};

}  // namespace client::Vorn::Rendering
