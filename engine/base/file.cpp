#include "engine/base/file.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/base/error.h"

namespace engine {
namespace fs = std::filesystem;

std::optional<Bytes> readFile(const std::string& path) {
  std::error_code failure;
  std::ifstream file(path, std::ios::binary);
  if (!file || !fs::is_regular_file(path, failure)) return {};
  Bytes bytes(fs::file_size(path));
  file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  bytes.resize(static_cast<size_t>(file.gcount()));  // the file may have shrunk since
  return bytes;
}

void writeFile(const std::string& path, std::string_view content) {
  const std::string fresh = path + ".new";
  if (fs::path parent = fs::path(path).parent_path(); !parent.empty()) {
    fs::create_directories(parent);
  }
  std::FILE* file = std::fopen(fresh.c_str(), "wb");
  bool written =
      file && (content.empty() || std::fwrite(content.data(), content.size(), 1, file) == 1);
  if (file && std::fclose(file) != 0) written = false;
  std::error_code failure(errno ? errno : EIO, std::generic_category()), ignored;
  if (written) fs::rename(fresh, path, failure);
  if (!failure) return;
  fs::remove(fresh, ignored);
  throw fs::filesystem_error("Can't write the file", path, failure);
}

void flushFolder(const std::string& path) {
  int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY);
  if (folder < 0) return;
  syncfs(folder);
  close(folder);
}

std::string pathInside(const std::string& folder, const std::string& name) {
  const fs::path place = fs::path(name).lexically_normal();
  bool inside = !name.empty() && place.is_relative() && place != "." && *place.begin() != "..";
  if (!inside) throw Error("A name that leads out of its folder: " + name);
  return folder + "/" + place.string();
}

}  // namespace engine
