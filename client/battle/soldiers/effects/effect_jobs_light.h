#pragma once
#include "client/battle/soldiers/effects/hub_data_ptr.h"
#include "client/battle/soldiers/effects/p_effect.h"
#include "client/core/collections/fast_list.h"

namespace client {

// Moves all effects at once on the worker threads, each by its record and that of its
// emitter, and hands them their places.
class EffectJobsLight : public Object {
 public:
  using EffectList = com::VORN::FastGeneric::FastList<Parallal::PEffect>;

  // Moves all effects, and returns when that is done. Meanwhile the records stay as they are.
  void StartJob(const Ref<HubDataPtrArray>& hubs, const Ref<EffectDataPtrArray>& effects,
                float deltaTime);
  // Tells every effect that shows where it is now.
  void AfterJob(const Ref<EffectList>& effects);
  void Destroy();
  BOOST_DESCRIBE_CLASS(EffectJobsLight, (Object), (), (), ())

 private:
  std::vector<AffectRetData> results_;  // the new places, by the effects' slots
};

}  // namespace client
