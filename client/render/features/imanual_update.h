#pragma once
#include "client/core/object.h"
#include "engine/frame/loop.h"

namespace client::Vorn::Rendering {

// When a render feature draws its picture anew: in every frame, or when somebody asks for it.
enum class UpdateFeatureMode { PerFrame = 1, Manual = 2 };
BOOST_DESCRIBE_ENUM(UpdateFeatureMode, PerFrame, Manual)

// Base of the parameters by which the game and its rules steer a render feature. They exist during
// the whole run, even while no pipeline asset has the feature. A change of what the feature shows
// sets `immediately`.
class IManualUpdate : public Object {
 public:
  // The parameters of one render feature, which exist only once.
  template <class Params>
  static Ref<Params> Only() {
    static auto& only = engine::Loop::untilEnd<Ref<Params>>();
    if (!only) only = New<Params>();
    return only;
  }

  // Whether somebody has asked for a new picture. Each request counts for one call.
  bool Valid();
  // Releases what the feature keeps over frames. The feature then makes that anew.
  virtual void Clear();

  bool immediately = false;
  BOOST_DESCRIBE_CLASS(IManualUpdate, (Object), (immediately), (), ())
};

}  // namespace client::Vorn::Rendering
