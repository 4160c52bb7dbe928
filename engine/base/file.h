#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/bytes.h"

namespace engine {

// All bytes of a file, or nothing when there is none. One that can't be read now is no missing one:
// after some more tries that throws std::filesystem::filesystem_error. `lock` is LOCK_SH or
// LOCK_EX, heeded by those who lock, too.
std::optional<Bytes> readFile(const std::string& path, int lock = 0);

// Writes a file whole or not at all: a kill on the way, or a full disk, leaves the old one. Missing
// folders are made. Failures throw std::filesystem::filesystem_error. A lasting one also outlives a
// phone that dies at once, but the game waits until the disk has it.
void writeFile(const std::string& path, std::string_view content, bool isLasting = false);

// Whether what comes from outside may add so many bytes to this file. The disk keeps some for what
// the player stores.
bool hasRoom(const std::string& path, int64_t more = 0);

// Waits until the disk has all that was written to this folder, so that it outlives a flat battery.
void flushFolder(const std::string& path);

// Joins a folder and a file name that comes from outside. Throws when the name would lead out
// of the folder.
std::string pathInside(const std::string& folder, const std::string& name);

}  // namespace engine
