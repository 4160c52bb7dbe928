#pragma once
#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

// Writes a file whole or not at all: whoever is killed on the way, or finds the disk full, leaves the
// old one. Missing folders are made. Failures throw std::filesystem::filesystem_error.
void writeFile(const std::string& path, std::string_view content);

// Waits until the disk has all that was written to this folder, so that it outlives a flat battery.
void flushFolder(const std::string& path);

// folder/name, for a name that comes from outside. Throws when it would lead out of the folder.
std::string pathInside(const std::string& folder, const std::string& name);

}  // namespace engine
