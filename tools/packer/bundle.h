#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/assets/bundle.h"

namespace packer {

// A bundle that a release needs. Paths of bundles are in lower case.
struct Bundle {
  std::string path;
  std::function<engine::Bytes()> read = {};  // the whole file, when its turn comes
  std::vector<std::string> depends = {};     // bundles that have to be open for this one
  bool downloadable = false;                 // not shipped: the game fetches it when it needs it
  std::vector<std::string> group = {};       // what is fetched with it
};

struct File {
  std::string path;  // by which the client finds it in the bundle
  std::function<engine::Bytes()> read;
};

// The bytes of a bundle file, behind the header that the client skips.
engine::Bytes packBundle(const std::vector<File>& files);

engine::Bytes readFile(const std::string& path);
std::string withoutExtension(const std::string& path);

}  // namespace packer
