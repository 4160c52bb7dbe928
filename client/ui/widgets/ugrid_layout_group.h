#pragma once
#include "client/core/object.h"
#include "engine/ui/layout.h"

namespace client {

// A grid that can centre its columns.
class UGridLayoutGroup : public engine::GridGroup {
 public:
  void layOutHorizontally() override;

  bool childCenter = false;
  BOOST_DESCRIBE_CLASS(UGridLayoutGroup, (engine::GridGroup), (childCenter), (), ())
};

}  // namespace client
