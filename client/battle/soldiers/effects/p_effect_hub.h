#pragma once
#include "client/battle/soldiers/effects/hub_data_ptr.h"
#include "client/battle/soldiers/effects/p_object.h"

namespace client::Parallal {

// An emitter's view on its record.
class PHubData : public PObject {
 public:
  explicit PHubData(const Ref<HubDataPtr>& dataptr);

  void Destroy() override;  // lets go of the record

  Ref<HubDataPtr> dataptr;
  BOOST_DESCRIBE_CLASS(PHubData, (PObject), (dataptr), (), ())

 protected:
  void InitData();
};

// Fires the attack effects of one soldier model. So far it only lives: there are no soldiers.
class PEffectHub : public PHubData {
 public:
  explicit PEffectHub(const Ref<HubDataPtr>& dataptr);
  BOOST_DESCRIBE_CLASS(PEffectHub, (PHubData), (), (), ())
};

// Fires those of a building, when its castle is attacked.
class PCityEffectHub : public PEffectHub {
 public:
  explicit PCityEffectHub(const Ref<HubDataPtr>& dataptr);
  BOOST_DESCRIBE_CLASS(PCityEffectHub, (PEffectHub), (), (), ())
};

}  // namespace client::Parallal
