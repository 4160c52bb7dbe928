// Packs a folder of assets into one bundle.
#include <zlib.h>

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "engine/bundle.h"
#include "engine/package_file.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

constexpr const char* usage =
    "packer FOLDER BUNDLE [--header SIZE]\n"
    "Packs all files below the folder. The client skips a header of 27 bytes, which are zeros "
    "here;\n"
    "another SIZE is for other readers. Prints the bundle's checksum, counted behind the header.\n";

struct Job {
  std::string folder, bundle;
  size_t header = 27;
};

std::optional<Job> readArguments(const std::vector<std::string>& arguments) {
  if (arguments.size() != 2 && arguments.size() != 4) return {};
  Job job{.folder = arguments[0], .bundle = arguments[1]};
  if (arguments.size() == 2) return job;
  const std::string& size = arguments[3];
  auto read = std::from_chars(size.data(), size.data() + size.size(), job.header);
  bool well = arguments[2] == "--header" && read.ec == std::errc() && *read.ptr == 0;
  return well && job.header <= 1 << 20 ? std::optional(job) : std::nullopt;
}

// A mistake in a text written by hand shows here, not in the game.
void check(const Bundle::Source& file) {
  if (!file.path.ends_with(".asset")) return;
  try {
    JsonDocument text = parseJson(toText(file.content));
    bool named = text.IsObject() && text.HasMember("class") && text["class"].IsString();
    if (!named) throw BadJson("the text names no class");
  } catch (const BadJson& problem) {
    throw Error(file.path + ": " + problem.what());
  }
}

std::vector<Bundle::Source> readFolder(const std::string& folder) {
  std::vector<Bundle::Source> files;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
    if (!entry.is_regular_file()) continue;
    std::optional<Bytes> content = readPackageFile(entry.path().string());
    if (!content) throw Error("Can't read " + entry.path().string());
    files.push_back(
        {entry.path().lexically_relative(folder).generic_string(), std::move(*content)});
    check(files.back());
  }
  // The same folder gives the same bundle everywhere.
  std::sort(files.begin(), files.end(), [](auto& a, auto& b) { return a.path < b.path; });
  return files;
}

void pack(const Job& job) {
  std::vector<Bundle::Source> files = readFolder(job.folder);
  Bytes content = Bundle::pack(files);
  std::ofstream out(job.bundle, std::ios::binary);
  out << std::string(job.header, '\0');
  out.write(reinterpret_cast<const char*>(content.data()),
            static_cast<std::streamsize>(content.size()));
  out.close();
  if (!out) throw Error("Can't write " + job.bundle);
  std::cout << files.size() << " files, checksum " << crc32_z(0, content.data(), content.size())
            << std::endl;
}

}  // namespace

int main(int count, char** arguments) try {
  std::optional<Job> job = readArguments({arguments + 1, arguments + count});
  if (!job) {
    std::cerr << usage;
    return 2;
  }
  pack(*job);
  return 0;
} catch (const std::exception& failure) {
  std::cerr << failure.what() << std::endl;
  return 1;
}
