#pragma once
#include <functional>

#include "engine/base/native_list.h"
#include "engine/scene/transform.h"

namespace engine {

using TransformList = NativeList<Ref<Transform>>;

// Calls body(index, transform) on workers for each entry that isn't none. The body may read and
// write the poses of this transform and of all below it, and read those above: one worker takes the
// entries of one tree, in the order of the list. So that nobody else sees half a pose, the job runs
// only while the main thread waits for it, which a frame does before clips write their poses. The
// list must stay till then.
Job parallelTransforms(const TransformList& list,
                       std::function<void(int index, Transform& transform)> body,
                       const Job& after = none);

}  // namespace engine
