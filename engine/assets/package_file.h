#pragma once
#include <optional>
#include <string>

#include "engine/base/bytes.h"

namespace engine {

// The bytes of a file that ships inside the application package, or nothing when it can't be read.
// Only the platform knows how a package is stored; here its files lie on disk.
std::optional<Bytes> readPackageFile(const std::string& path);

}  // namespace engine
