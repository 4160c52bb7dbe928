#pragma once
#include <functional>
#include <string>

#include "engine/assets/bundle.h"

namespace engine {

// Where an asset comes from, when it is a loose file and so written by hand; of a packed one
// nothing. Only people want to hear about misspelled names.
std::string handWritten(const Ref<Bundle>& home, const std::string& source);

// Reads what is stored at a place, and answers whether that went well. What is malformed is told
// once, however often it is read.
bool readingStored(const std::string& place, const std::function<void()>& read);

}  // namespace engine
