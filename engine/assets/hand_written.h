#pragma once
#include <string>

#include "engine/assets/bundle.h"

namespace engine {

// Where an asset comes from, when it is a loose file and so written by hand; of a packed one
// nothing. Only people want to hear about misspelled names.
std::string handWritten(const Ref<Bundle>& home, const std::string& source);

}  // namespace engine
