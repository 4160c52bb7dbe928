/*
 * Writes one version twice: as a complete application package, and as the network's share, which
 * holds only what differs from the newest earlier release of the same major and minor version.
 * Bundles from the asset plan and the chunk plan go through the same step, which compares each
 * with the earlier manifest, enters it in the new one and stores its bytes. The order matters: the
 * earlier release is looked up before anything is deleted or added, and the manifests come after
 * all bundles, since they list them.
 */
#include "tools/packer/release.h"

#include <zip.h>
#include <zlib.h>

#include <algorithm>
#include <boost/algorithm/string.hpp>
#include <charconv>

#include "client/assets/asset_system.h"
#include "client/assets/patch/file_packer.h"
#include "client/core/crypt.h"
#include "client/core/res_define.h"
#include "client/core/text/json_helper.h"
#include "client/core/ufile.h"
#include "tools/packer/asset_plan.h"
#include "tools/packer/chunk_plan.h"

namespace packer {

namespace fs = std::filesystem;
using client::ResDefine;
using client::UFile;
using client::Vorn::Res::Patch::PatchElement;
using client::Vorn::Res::Patch::PatchManifest;

namespace {

constexpr const char* variant = "ua";

// Gives -1 unless the whole text is a number that fits an int: "12" gives 12, but "", "1a" and
// "99999999999" give -1. A text such as "-3" comes out negative as well, so callers need only test
// the sign.
int toNumber(const std::string& text) {
  int number = -1;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  bool whole = error == std::errc() && end == text.data() + text.size();
  return whole ? number : -1;
}

// An application that players get starts from its bundles.
void useBundles(engine::JsonValue& scene) {
  // Walks through arrays and objects at any depth, since a starter may sit anywhere in the scene.
  // Only a resMode that is already there is changed.
  if (scene.IsArray()) std::ranges::for_each(scene.GetArray(), useBundles);
  if (!scene.IsObject()) return;
  auto starter = scene.FindMember("class");
  bool found = starter != scene.MemberEnd() && starter->value == "GameStarter";
  if (found && scene.HasMember("resMode")) {
    scene["resMode"].SetInt(static_cast<int>(client::Vorn::Res::EAssetLoadMode::BundleMode));
  }
  for (auto& member : scene.GetObject()) useBundles(member.value);
}

void writeZip(const std::string& file, const std::string& name, const std::string& text,
              const std::string& password) {
  zip_t* zip = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  if (!zip) throw engine::Error("Can't write " + file);
  // The 0 at the end leaves the text with the caller: libzip doesn't copy it and reads it only in
  // zip_close, so text has to live until then.
  zip_source_t* source = zip_source_buffer(zip, text.data(), text.size(), 0);
  zip_int64_t entry = zip_file_add(zip, name.c_str(), source, 0);
  bool well =
      entry >= 0 && zip_file_set_encryption(zip, entry, ZIP_EM_TRAD_PKWARE, password.c_str()) == 0;
  // A successful zip_close frees the archive. A failed one leaves it open, which is why the
  // message can still be read from it below and zip_discard has to free it.
  if (well && zip_close(zip) == 0) return;
  std::string problem = zip_strerror(zip);
  zip_discard(zip);
  throw engine::Error("Can't write " + file + ": " + problem);
}

}  // namespace

Release::Release(const std::string& content, const std::string& out, const std::string& version)
    : content_(content), out_(out) {
  std::vector<std::string> parts;
  boost::split(parts, version, boost::is_any_of("."));
  std::vector<int> numbers;
  for (const std::string& part : parts) numbers.push_back(toNumber(part));
  if (numbers.size() != 3 || std::ranges::min(numbers) < 0) {
    throw engine::Error("A version has three numbers, as 1.0.2, not " + version);
  }
  // Built from the parsed numbers and not from the text, so "1.0.02" makes the same release as
  // "1.0.2".
  line_ = std::to_string(numbers[0]) + "." + std::to_string(numbers[1]);
  number_ = numbers[2];
  if (!fs::is_directory(content_ / "Works/Resources")) {
    throw engine::Error("There is no folder Works/Resources in " + content);
  }
  if (ResDefine::ZipPwd().empty()) throw engine::Error("The setting \"zipPassword\" is empty");
  package_ = packageOf(number_);
  served_ = out_ / "network/Android" / std::to_string(numbers[0]) / std::to_string(numbers[1]) /
            std::to_string(number_);
  manifest_->ResourceVersion = number_;
}

std::string Release::versionOf(int number) const { return line_ + "." + std::to_string(number); }

fs::path Release::packageOf(int number) const {
  return out_ / "application" / versionOf(number) / "package";
}

void Release::write() {
  // The plan is made first, so that a mistake in the content leaves the last release alone.
  const AssetPlan assets(content_);
  // Has to come before the folders are deleted, for it throws if this number or a higher one is
  // whole already. What is deleted next can thus only be the remains of a run that broke off.
  findEarlier();
  fs::remove_all(package_.parent_path());
  fs::remove_all(served_);
  copyPackage();
  writeHostFiles();
  for (const Bundle& bundle : assets.bundles()) add(bundle);
  std::string common;
  // Taken from the earlier package and not from the network's folder, which holds a bundle only if
  // that release changed it.
  if (earlier_) common = earlierPackage_ / earlier_->Elements.at(ResDefine::LoadLogicLuaAb)->addr;
  auto alone = [this](const std::string& path) {
    return earlier_ && earlier_->Elements.contains(path);
  };
  for (const Bundle& bundle : planChunks(content_, common, alone)) add(bundle);
  writePack();
  writeManifests();
}

void Release::copyPackage() {
  if (!fs::exists(content_ / "package")) return;
  UFile::CopyDirectory(content_ / "package", package_);
  const fs::path start = package_ / "resources/scenes/start.asset";
  if (!fs::exists(start)) return;
  engine::JsonDocument scene = engine::parseJson(engine::toText(readFile(start)));
  useBundles(scene);
  UFile::CreateFile(start, engine::toJson<const engine::JsonValue*>(&scene));
}

// Copies what the host needs to run the application's folder as it is.
void Release::writeHostFiles() {
  UFile::CreateFile(package_.parent_path() / "version.txt", engine::toBytes(versionOf(number_)));
  for (const char* file : {"settings.json", "phone.json"}) {
    if (fs::exists(content_ / file)) fs::copy_file(content_ / file, package_.parent_path() / file);
  }
}

void Release::findEarlier() {
  int newest = -1;
  if (!fs::exists(served_.parent_path())) return;
  for (const auto& entry : fs::directory_iterator(served_.parent_path())) {
    // Entries that aren't numbers give -1, which neither blocks this release nor counts as the
    // newest.
    int number = toNumber(entry.path().filename());
    // A release without its manifest isn't whole.
    if (!fs::exists(entry.path() / ResDefine::PatchManifestFileName)) continue;
    if (number >= number_) {
      throw engine::Error(
          versionOf(number) +
          " is released already. Its players would never get another one, and may "
          "need files of the versions before it as they were: take a higher number");
    }
    newest = std::max(newest, number);
  }
  if (newest < 0) return;
  earlierPackage_ = packageOf(newest);
  // The package's copy is plain, while the network's is zipped with a password.
  earlier_ = PatchManifest::Deserialize(
      readFile(earlierPackage_ / ResDefine::PatchManifestFileName), false);
}

void Release::add(const Bundle& bundle) {
  const engine::Bytes bytes = bundle.read();
  constexpr int header = ResDefine::AssetOffsetCrypt;
  // The checksum leaves out the header, whereas the MD5 and the size cover the whole file.
  auto sum = static_cast<uint32_t>(crc32_z(0, bytes.data() + header, bytes.size() - header));
  auto element =
      client::New<PatchElement>(bundle.path, client::Crypt::BytesMD5(bytes), bytes.size(), number_,
                                bundle.depends, variant, sum, bundle.downloadable, bundle.group);
  // Files are stored by address, so a second bundle with the same one would overwrite the first.
  if (!addresses_.insert(element->addr).second) {
    throw engine::Error("Two files get the same address. Rename " + bundle.path);
  }
  client::Ref<PatchElement> before;
  // Moving a bundle between shipped and downloadable counts as a change even if its bytes are
  // equal, because the network serves the two kinds from different folders.
  bool same = earlier_ && earlier_->TryGetValue(bundle.path, variant, before) &&
              before->md5 == element->md5 && before->isDlc == element->isDlc;
  // The entry keeps the number of the release that last brought the bundle: one unchanged since
  // 1.0.1 still has 1 in the manifest of 1.0.3.
  if (same) element->ver = before->ver;
  manifest_->ElementList.push_back(element);

  // The package gets unchanged bundles too, since an application has to be complete without
  // earlier versions.
  if (!bundle.downloadable) UFile::CreateFile(package_ / element->addr, bytes);
  if (same) return;
  ++changed_;
  const fs::path folder = bundle.downloadable ? "DLC" : engine::enumName(ResDefine::Default_HD);
  UFile::CreateFile(served_ / folder / element->addr, bytes);
}

// The files that players need of this version travel as one.
void Release::writePack() {
  const fs::path folder = served_ / engine::enumName(ResDefine::Default_HD);
  // If no shipped bundle has changed, the folder doesn't exist yet, and packing still needs one.
  fs::create_directories(folder);
  client::FilePacker::PackFiles(folder, folder.string() + ".zip");
  fs::remove_all(folder);
}

// Last, and the network's at the very end: it tells that the release is whole.
void Release::writeManifests() {
  manifest_->BuildLookups();
  PatchManifest::Serialize(package_ / ResDefine::PatchManifestFileName, manifest_, false);
  // From here on findEarlier takes this release for whole and refuses its number; a run that fails
  // before can be repeated with the same version.
  writeZip(served_ / ResDefine::PatchManifestFileName, ResDefine::PatchManifestFilePlanName,
           client::Vorn::Utility::JsonHelper::ObjectToJson(*manifest_), ResDefine::ZipPwd());
  UFile::CreateFile(out_ / "network" / ResDefine::webResGameVersionFileName,
                    engine::toBytes(versionOf(number_)));
}

}  // namespace packer
