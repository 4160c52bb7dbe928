#pragma once
#include <filesystem>
#include <set>

#include "client/assets/patch/patch_manifest.h"
#include "tools/packer/bundle.h"

namespace packer {

// One version of the content as players get it. `out` keeps all releases:
//   application/1.0.2/   the content of an application of that version: bundles, built-in resources
//   network/             what the network serves below the address "CDNUrl", for all versions, and
//                        "GameVersion.txt", which names the last one
// A release builds on the one before it of the same major and minor version: players download only
// what has changed since theirs. The same content gives the same files, except that the cipher of
// the zipped manifest begins with random bytes.
class Release {
 public:
  // Needs the settings "luaKey" and "zipPassword".
  Release(const std::string& content, const std::string& out, const std::string& version);
  void write();

  // What players have to download of this version. Once it is written.
  int changed() const { return changed_; }
  const client::Ref<client::Vorn::Res::Patch::PatchManifest>& manifest() const { return manifest_; }

 private:
  using Manifest = client::Vorn::Res::Patch::PatchManifest;

  std::string versionOf(int number) const;
  std::filesystem::path packageOf(int number) const;
  void findEarlier();
  void copyPackage();
  void writeHostFiles();
  void add(const Bundle& bundle);
  void writePack();
  void writeManifests();

  const std::filesystem::path content_, out_;
  std::string line_;  // "1.0" of "1.0.2"
  int number_ = 0;
  std::filesystem::path package_, served_;
  client::Ref<Manifest> manifest_ = client::New<Manifest>();
  client::Ref<Manifest> earlier_;  // the release before this one; none for the first
  std::filesystem::path earlierPackage_;
  std::set<std::string> addresses_;
  int changed_ = 0;
};

}  // namespace packer
