#pragma once
#include <string>

#include "engine/assets/bundle.h"

namespace engine {

// The source of an asset when it is a loose file, and so written by hand; of a packed one nothing.
std::string handWritten(const Ref<Bundle>& home, const std::string& source);

}  // namespace engine
