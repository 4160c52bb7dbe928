#include "engine/ui/raw_image.h"

#include "engine/base/record.h"

namespace engine {

REGISTER_TYPE(RawImage);

}  // namespace engine
