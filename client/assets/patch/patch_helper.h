#pragma once
#include <string>

#include "client/core/res_define.h"

namespace client::Vorn::Res::Patch {

// Where the patch system keeps its files in the sandbox folder.
class PatchHelper {
 public:
  // A downloaded file, by its address. Throws for one that leaves the folder.
  static std::string MakeSandboxCacheFilePath(const std::string& fileName);
  // The record of downloaded files, for the present quality or a given one.
  static std::string GetSandboxCacheFilePath();
  static std::string GetSandboxCacheFilePath(ResDefine::ResQuality quality);
  static bool CheckSandboxCacheFileExist();
  static bool CheckSandboxCacheFileExist(ResDefine::ResQuality quality);
  static std::string GetSandboxPatchManifestPath();
  static bool CheckSandboxPatchManifestFileExist();
  static void ClearSandbox();

  static constexpr const char* StrCacheFileNameH = "CacheH.bytes";
  static constexpr const char* StrCacheFileNameL = "CacheL.bytes";
  // Below the download folder: here the files of an update wait until all are there.
  static constexpr const char* unpackedFolder = "downloadCache/unpacked";
  BOOST_DESCRIBE_CLASS(PatchHelper, (), (StrCacheFileNameH, StrCacheFileNameL), (), ())
};

}  // namespace client::Vorn::Res::Patch
