#pragma once
#include "client/core/collections/index_obj.h"

namespace client::Parallal {

// The base of emitters and effects. Its index is its slot in the effect manager's list.
class PObject : public com::VORN::FastGeneric::IndexObj {
 public:
  virtual void Start();
  virtual void Destroy();
  virtual void Enable();
  virtual void Disable();
  virtual void Tick(float deltaTime);

  bool isEnable() const;
  BOOST_DESCRIBE_CLASS(PObject, (com::VORN::FastGeneric::IndexObj), (), (), ())

 private:
  bool isEnable_ = false;
};

}  // namespace client::Parallal
