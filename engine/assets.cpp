#include "engine/assets.h"

#include <malloc.h>

namespace engine {

size_t heapBytes() { return mallinfo2().uordblks; }

}  // namespace engine
