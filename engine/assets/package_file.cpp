/*
 * Reads a regular file from disk whole and in binary; whatever can't be opened or is no regular
 * file, such as a folder, gives nothing.
 */
#include "engine/assets/package_file.h"

#include <filesystem>
#include <fstream>

namespace engine {

std::optional<Bytes> readPackageFile(const std::string& path) {
  std::error_code failure;
  std::ifstream file(path, std::ios::binary);
  if (!file || !std::filesystem::is_regular_file(path, failure)) return {};
  Bytes bytes(std::filesystem::file_size(path));
  file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  bytes.resize(static_cast<size_t>(file.gcount()));  // it may have shrunk meanwhile
  return bytes;
}

}  // namespace engine
