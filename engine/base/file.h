#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/bytes.h"

namespace engine {

// All bytes of a file, or nothing when it can't be read.
std::optional<Bytes> readFile(const std::string& path);

// Writes a file whole or not at all: a kill on the way, or a full disk, leaves the old one. Missing
// folders are made. Failures throw std::filesystem::filesystem_error.
void writeFile(const std::string& path, std::string_view content);

// Waits until the disk has all that was written to this folder, so that it outlives a flat battery.
void flushFolder(const std::string& path);

// Joins a folder and a file name that comes from outside. Throws when the name would lead out
// of the folder.
std::string pathInside(const std::string& folder, const std::string& name);

}  // namespace engine
