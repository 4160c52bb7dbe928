#pragma once
#include <optional>

#include "client/core/object.h"
#include "engine/ui/layout.h"

namespace client {

// A grid that can centre its columns.
class UGridLayoutGroup : public engine::GridGroup {
 public:
  UGridLayoutGroup();
  void layOutHorizontally() override;

  bool childCenter = false;
  BOOST_DESCRIBE_CLASS(UGridLayoutGroup, (engine::GridGroup), (childCenter), (),
                       (ownLeft_, centeredLeft_))

 protected:
  void lateUpdate() override;

 private:
  bool Centers() const;
  void PadLeft(int left);

  // The padding on the left that comes back when the grid is no longer centred, and the one that
  // centres it.
  std::optional<int> ownLeft_;
  int centeredLeft_ = 0;
};

}  // namespace client
