#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/assets/bundle.h"

namespace packer {

// A bundle that a release needs. Paths of bundles are in lower case.
struct Bundle {
  std::string path;
  std::function<engine::Bytes()> read = {};  // reads the whole file, when its turn comes
  std::vector<std::string> depends = {};     // bundles that have to be open for this one
  // Whether the bundle isn't shipped: the game fetches it when it needs it.
  bool downloadable = false;
  // Downloadable files that are fetched together with the bundle.
  std::vector<std::string> group = {};
};

struct File {
  std::string path;  // path by which the client finds the file in the bundle
  std::function<engine::Bytes()> read;
};

// The bytes of a bundle file, behind the header that the client skips.
engine::Bytes packBundle(const std::vector<File>& files);

engine::Bytes readFile(const std::string& path);
std::string withoutExtension(const std::string& path);

}  // namespace packer
