/*
 * Decides which files of the resources go into which bundle and what each bundle needs. The
 * constructor does all the planning: it reads packing.json, sorts the files into bundles, searches
 * the assets for paths of others, marks what can be downloaded and refuses circles. bundles then
 * describes the result, and the files themselves are packed only when a bundle's read is called.
 * Paths are compared in lower case throughout, while the names of files keep their case.
 */
#include "tools/packer/asset_plan.h"

#include <algorithm>
#include <filesystem>

#include "client/assets/asset_path_helper.h"
#include "client/core/res_define.h"
#include "client/core/text/ustring.h"
#include "client/core/ufile.h"
#include "engine/base/record.h"

namespace packer {
namespace {

std::string lower(const std::string& path) { return client::UString::ToLowerFast(path); }

// What stays open while an update replaces everything else must not need anything else.
bool staysOpen(const std::string& bundle) {
  return std::ranges::count(client::ResDefine::unloadResLists,
                            client::Vorn::Res::FileNameOf(bundle)) > 0;
}

// A mistake in a text written by hand shows here, not in the game.
template <class Read>
auto readText(const std::string& file, Read&& read) {
  try {
    return read(engine::toText(readFile(file)));
  } catch (const engine::BadJson& problem) {
    throw engine::Error(file + ": " + problem.what());
  }
}

engine::JsonDocument readAsset(const std::string& text) {
  engine::JsonDocument asset = engine::parseJson(text);
  bool named = asset.IsObject() && asset.HasMember("class") && asset["class"].IsString();
  if (!named) throw engine::BadJson("the text names no class");
  return asset;
}

PackingList readList(const std::string& text) {
  auto list = engine::fromJson<PackingList>(text).value_or(PackingList());
  const engine::JsonDocument settings = engine::parseJson(text);
  for (const auto& member : settings.GetObject()) {
    const std::string name = member.name.GetString();
    // A misspelt setting would otherwise be ignored without a word.
    if (name != "oneBundle" && name != "downloadable") throw engine::BadJson("unknown " + name);
  }
  return list;
}

// Goes down through lists and objects and visits each text value, but not the names of members.
void forEachText(const engine::JsonValue& value, const std::function<void(std::string)>& visit) {
  if (value.IsString()) visit(value.GetString());
  if (value.IsArray()) {
    for (const auto& item : value.GetArray()) forEachText(item, visit);
  }
  if (value.IsObject()) {
    for (const auto& member : value.GetObject()) forEachText(member.value, visit);
  }
}

}  // namespace

AssetPlan::AssetPlan(const std::string& content) : resources_(content + "/Works/Resources") {
  const std::string list = content + "/packing.json";
  if (std::filesystem::exists(list)) {
    // The list must be read before the first add, which looks up the folders of oneBundle in it.
    list_ = readText(list, &readList);
  }
  for (const std::string& file :
       client::UFile::GetAllSubFiles(resources_, std::vector<std::string>())) {
    if (!file.ends_with(".lua")) add(file.substr(resources_.size() + 1));
  }
  for (const std::string& folder : list_.oneBundle) {
    if (!files_.contains(lower(folder))) {
      throw engine::Error("packing.json: there is no folder " + folder + " with files");
    }
  }
  // References can be found only when all files are in bundleOf_, and circles only when all
  // references are known.
  findReferences();
  markDownloadable();
  refuseCircles();
}

std::vector<Bundle> AssetPlan::bundles() const {
  std::vector<Bundle> bundles;
  for (const auto& [path, files] : files_) {
    Bundle& bundle = bundles.emplace_back();
    bundle.path = path;
    // The function keeps a pointer to this plan, so the plan must live, and stay where it is,
    // until the last bundle is read.
    bundle.read = [this, path] { return packBundle(this->files(path)); };
    // A bundle that stays open names no others, because files packs their content into it.
    if (!staysOpen(path)) bundle.depends.assign(needs_.at(path).begin(), needs_.at(path).end());
    if (auto group = downloadable_.find(path); group != downloadable_.end()) {
      bundle.downloadable = true;
      bundle.group = group->second;
    }
  }
  return bundles;
}

void AssetPlan::add(const std::string& file) {
  const std::string path = lower(file);
  // Files that differ only in their extension share a bundle: ui/button.png and ui/button.asset
  // both go to ui/button.
  std::string bundle = withoutExtension(path);
  for (const std::string& folder : list_.oneBundle) {
    // The slash keeps a folder ui from taking in uikit/a.png. If folders in the list lie within
    // each other, the one listed last wins.
    if (path.starts_with(lower(folder) + "/")) bundle = lower(folder);
  }
  files_[bundle].push_back(file);
  // An asset may name a file with its extension or without.
  bundleOf_[path] = bundleOf_[withoutExtension(path)] = bundle;
}

// Assets name each other by their paths.
void AssetPlan::findReferences() {
  for (const auto& [bundle, files] : files_) {
    // This makes an entry even for a bundle that needs nothing, which the lookups with at rely on.
    std::set<std::string>& needs = needs_[bundle];
    for (const std::string& file : files) {
      if (!file.ends_with(".asset")) continue;
      forEachText(readText(resources_ + "/" + file, &readAsset), [&](const std::string& text) {
        auto found = bundleOf_.find(lower(text));
        // A text that is no path of a file is just a text. References within a bundle are left
        // out, so a bundle can need itself only through others.
        if (found != bundleOf_.end() && found->second != bundle) needs.insert(found->second);
      });
    }
  }
}

void AssetPlan::markDownloadable() {
  for (const auto& group : list_.downloadable) {
    std::vector<std::string> paths;
    for (const std::string& path : group) {
      if (!files_.contains(lower(path))) throw engine::Error("packing.json: " + whyMissing(path));
      paths.push_back(lower(path));
      // Marks the path as downloadable with an empty group. Below, the first path gets the others:
      // of a, b and c, a brings b and c, while b and c bring nothing.
      downloadable_[paths.back()];
    }
    if (!paths.empty()) downloadable_[paths[0]].assign(paths.begin() + 1, paths.end());
  }
}

std::string AssetPlan::whyMissing(const std::string& path) const {
  // The path names a file, but its bundle has another name, because of the extension or a folder
  // in oneBundle.
  if (bundleOf_.contains(lower(path))) {
    const std::string& bundle = bundleOf_.at(lower(path));
    return path + " comes as " + bundle + ", so name that in \"downloadable\"";
  }
  bool isFolder = std::ranges::any_of(
      files_, [&](const auto& bundle) { return bundle.first.starts_with(lower(path) + "/"); });
  return isFolder ? path + " is a folder: name its files, or list it in \"oneBundle\", too"
                  : "there is no " + path;
}

void AssetPlan::refuseCircles() const {
  for (const auto& [bundle, needs] : needs_) {
    // Bundles that stay open are let off, as they depend on nothing once packed. A circle that
    // runs through one is still refused if another bundle lies on it, since allNeeded follows it
    // there too.
    if (!staysOpen(bundle) && allNeeded(bundle).contains(bundle)) {
      throw engine::Error(bundle + " needs itself through others: let them lie in one bundle");
    }
  }
}

std::set<std::string> AssetPlan::allNeeded(const std::string& bundle) const {
  std::set<std::string> found;
  std::vector<std::string> open{bundle};
  while (!open.empty()) {
    std::string next = open.back();
    open.pop_back();
    for (const std::string& needed : needs_.at(next)) {
      // Only what is new is followed, so the search ends even in a circle. The bundle it starts
      // from isn't in the result unless something found needs it.
      if (found.insert(needed).second) open.push_back(needed);
    }
  }
  return found;
}

std::vector<File> AssetPlan::files(const std::string& bundle) const {
  std::vector<File> files;
  auto addAll = [&](const std::string& from) {
    for (const std::string& file : files_.at(from)) {
      // The full path is copied into the function, which may be called long after this loop.
      files.push_back({file, [whole = resources_ + "/" + file] { return readFile(whole); }});
    }
  };
  addAll(bundle);
  if (staysOpen(bundle)) {
    std::set<std::string> needed = allNeeded(bundle);
    // Its own files are already in the list, and a circle would add them a second time.
    needed.erase(bundle);
    std::ranges::for_each(needed, addAll);
  }
  return files;
}

}  // namespace packer
