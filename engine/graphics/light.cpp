#include "engine/graphics/light.h"

#include "engine/base/record.h"

namespace engine {

REGISTER_TYPE(Light);

}  // namespace engine
