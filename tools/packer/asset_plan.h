#pragma once
#include <map>
#include <set>

#include "tools/packer/bundle.h"

namespace packer {

// The file "packing.json" of a content folder, which may be missing. Paths are those by which the
// game asks, in any case.
struct PackingList {
  // Folders whose files make one bundle. Elsewhere each file makes its own.
  std::vector<std::string> oneBundle;
  // Groups of downloadable content. The game asks for a group by its first path.
  std::vector<std::vector<std::string>> downloadable;
};
BOOST_DESCRIBE_STRUCT(PackingList, (), (oneBundle, downloadable))

// Sorts all assets of a content folder into bundles, and finds out which needs which.
class AssetPlan {
 public:
  explicit AssetPlan(const std::string& content);
  std::vector<Bundle> bundles() const;

 private:
  void add(const std::string& file);
  void findReferences();
  void markDownloadable();
  // Among the groups of downloadable content.
  std::string whyMissing(const std::string& path) const;
  void refuseCircles() const;
  std::set<std::string> allNeeded(const std::string& bundle) const;
  std::vector<File> files(const std::string& bundle) const;

  const std::string resources_;
  PackingList list_;
  std::map<std::string, std::vector<std::string>> files_;  // files of each bundle
  // The bundle of each file, by its path with and without extension.
  std::map<std::string, std::string> bundleOf_;
  std::map<std::string, std::set<std::string>> needs_;  // for each bundle those that it needs
  // Downloadable paths, each with what is fetched with it.
  std::map<std::string, std::vector<std::string>> downloadable_;
};

}  // namespace packer
