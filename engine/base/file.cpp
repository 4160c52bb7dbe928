#include "engine/base/file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "engine/base/error.h"

namespace engine {
namespace fs = std::filesystem;

namespace {

bool isOneOf(int problem, std::initializer_list<int> problems) {
  return std::ranges::count(problems, problem) > 0;
}

// Reads a whole file. Answers 0, or the system's number of the error.
int readOnce(const std::string& path, int lock, Bytes& bytes) {
  struct File {
    ~File() {
      if (number >= 0) close(number);
    }
    const int number;
  } file{open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK)};
  struct stat state {};
  if (file.number < 0 || fstat(file.number, &state) != 0) return errno;
  if (!S_ISREG(state.st_mode)) return EISDIR;
  if (lock != 0 && flock(file.number, lock | LOCK_NB) != 0) return errno;
  bytes.resize(static_cast<size_t>(state.st_size));
  size_t done = 0;
  while (done < bytes.size()) {
    ssize_t count = read(file.number, bytes.data() + done, bytes.size() - done);
    if (count < 0) return errno;
    if (count == 0) break;  // the file has shrunk since its size was asked
    done += static_cast<size_t>(count);
  }
  bytes.resize(done);
  return 0;
}

}  // namespace

std::optional<Bytes> readFile(const std::string& path, int lock) {
  Bytes bytes;
  for (int tries = 1;; ++tries) {
    int problem = readOnce(path, lock, bytes);
    if (problem == 0) return bytes;
    if (isOneOf(problem, {ENOENT, ENOTDIR, EISDIR, ENAMETOOLONG})) return {};
    // Other errors may be over in a moment, so the file is tried again.
    if (tries == 5 || isOneOf(problem, {EACCES, EPERM})) {
      std::error_code reason(problem, std::generic_category());
      throw fs::filesystem_error("Can't read the file", path, reason);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
}

void writeFile(const std::string& path, std::string_view content, bool isLasting) {
  const std::string fresh = path + ".new";
  if (fs::path parent = fs::path(path).parent_path(); !parent.empty()) {
    fs::create_directories(parent);
  }
  std::FILE* file = std::fopen(fresh.c_str(), "wb");
  bool written =
      file && (content.empty() || std::fwrite(content.data(), content.size(), 1, file) == 1);
  if (written && isLasting) written = std::fflush(file) == 0 && fsync(fileno(file)) == 0;
  if (file && std::fclose(file) != 0) written = false;
  std::error_code failure(errno ? errno : EIO, std::generic_category()), ignored;
  if (written) fs::rename(fresh, path, failure);
  if (!failure) return;
  fs::remove(fresh, ignored);
  throw fs::filesystem_error("Can't write the file", path, failure);
}

bool hasRoom(const std::string& path, int64_t more) {
  constexpr uintmax_t kept = 1 << 20;
  std::error_code unknown;
  const fs::space_info disk = fs::space(fs::absolute(path).parent_path(), unknown);
  return unknown || disk.available > kept + static_cast<uintmax_t>(std::max<int64_t>(more, 0));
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
