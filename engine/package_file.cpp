/*
 * Reads a whole file as bytes, or answers none when it isn't a regular file that opens.
 */
#include "engine/package_file.h"

#include <filesystem>
#include <fstream>

namespace engine {

std::optional<Bytes> readPackageFile(const std::string& path) {
  std::error_code failure;
  std::ifstream file(path, std::ios::binary);
  // On Linux a directory opens as a stream, too.
  if (!file || !std::filesystem::is_regular_file(path, failure)) return {};
  return Bytes(std::istreambuf_iterator<char>(file), {});
}

}  // namespace engine
