/*
 * Registers the type of the camera settings, which hold data only.
 */
#include "engine/graphics/camera_settings.h"

#include "engine/base/record.h"

namespace engine {

REGISTER_TYPE(CameraSettings);

}  // namespace engine
