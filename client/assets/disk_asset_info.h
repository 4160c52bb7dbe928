#pragma once
#include <optional>
#include <string>
#include <vector>

#include "client/assets/patch/patch_element.h"
#include "client/core/object.h"

namespace client::Vorn::Res {

// What a loader knows about its bundle or resource: where it lies and what it depends on.
class DiskAssetInfo : public Object {
 public:
  DiskAssetInfo();
  explicit DiskAssetInfo(const std::string& manifestPath);
  DiskAssetInfo(const std::string& manifestPath, const std::string& localPath, int version,
                uint32_t crc);

  // Always true: the engine tests a bundle's checksum when it opens it.
  virtual bool CheckContentIntegrity(const std::string& manifestPath) = 0;
  // Manifest paths of the bundles that must be opened first.
  virtual std::vector<std::string> GetDirectDependencies(const std::string& manifestPath) = 0;
  virtual float GetResSize() = 0;

  std::string Name;  // the manifest path's file name without extension
  std::string ManifestPath;
  std::string LocalPath;  // the file to open; empty when no manifest knows the path
  int32_t Version = 0;
  uint32_t Crc = 0;  // checksum that the engine expects of the bundle; 0 = no test
  BOOST_DESCRIBE_CLASS(DiskAssetInfo, (Object), (Name, ManifestPath, LocalPath, Version, Crc), (),
                       ())
};

// A bundle shipped in the application package.
class AppAssetBundleInfo : public DiskAssetInfo {
 public:
  explicit AppAssetBundleInfo(const std::string& manifestPath);
  AppAssetBundleInfo(const std::string& manifestPath, const std::string& localPath, int version,
                     uint32_t crc);
  void Made() override;

  bool CheckContentIntegrity(const std::string& manifestPath) override;
  std::vector<std::string> GetDirectDependencies(const std::string& manifestPath) override;
  float GetResSize() override;
  virtual std::string ConvertAbAddress(const std::string& name);
  virtual Ref<Patch::PatchElement> GetAppPatchElement(const std::string& manifestPath);
  BOOST_DESCRIBE_CLASS(AppAssetBundleInfo, (DiskAssetInfo), (), (), ())

 private:
  bool lookUp_ = false;  // made by path alone: `Made` asks the manifest for the rest
  Ref<Patch::PatchElement> patchElement_;
};

// A bundle in the download folder.
class DiskAssetBundlerInfo : public AppAssetBundleInfo {
 public:
  explicit DiskAssetBundlerInfo(const std::string& manifestPath);

  std::string ConvertAbAddress(const std::string& name) override;
  Ref<Patch::PatchElement> GetAppPatchElement(const std::string& manifestPath) override;
  BOOST_DESCRIBE_CLASS(DiskAssetBundlerInfo, (AppAssetBundleInfo), (), (), ())
};

// A resource built into the application.
class DiskResourceAssetInfo : public DiskAssetInfo {
 public:
  DiskResourceAssetInfo(const std::string& manifestPath, const std::string& localPath, int version,
                        uint32_t crc);

  bool CheckContentIntegrity(const std::string& manifestPath) override;
  std::vector<std::string> GetDirectDependencies(const std::string& manifestPath) override;
  float GetResSize() override;
  BOOST_DESCRIBE_CLASS(DiskResourceAssetInfo, (DiskAssetInfo), (), (), ())
};

}  // namespace client::Vorn::Res
