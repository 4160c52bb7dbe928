/*
 * Turns names into paths in the persistent load folder for the patch system's three kinds of file:
 * downloaded content, the record of it, and the stored manifest. The record and the manifest are
 * named by quality level, and the variants without a parameter read AssetSystem::ResQuality at
 * each call, so a change of level leads to other books at once. The checks only ask whether a file
 * exists, not whether its content is whole.
 */
#include "client/assets/patch/patch_helper.h"

#include "client/assets/asset_path_helper.h"
#include "client/assets/asset_system.h"
#include "client/core/ufile.h"
#include "engine/base/file.h"

namespace client::Vorn::Res::Patch {

std::string PatchHelper::MakeSandboxCacheFilePath(const std::string& fileName) {
  LUA_STATIC(PatchHelper, MakeSandboxCacheFilePath, fileName);
  return engine::pathInside(AssetPathHelper::MakePersistentLoadPath("versiondata"), fileName);
}

std::string PatchHelper::GetSandboxCacheFilePath() {
  LUA_STATIC(PatchHelper, GetSandboxCacheFilePath);
  return GetSandboxCacheFilePath(AssetSystem::ResQuality);
}

std::string PatchHelper::GetSandboxCacheFilePath(ResDefine::ResQuality quality) {
  LUA_STATIC_N(2, PatchHelper, GetSandboxCacheFilePath, quality);
  // Each level other than Default_HD shares the low record, so Low gives CacheL.bytes.
  bool high = quality == ResDefine::Default_HD;
  return AssetPathHelper::MakePersistentLoadPath(high ? StrCacheFileNameH : StrCacheFileNameL);
}

bool PatchHelper::CheckSandboxCacheFileExist() {
  LUA_STATIC(PatchHelper, CheckSandboxCacheFileExist);
  return UFile::Exist(GetSandboxCacheFilePath());
}

bool PatchHelper::CheckSandboxCacheFileExist(ResDefine::ResQuality quality) {
  LUA_STATIC_N(2, PatchHelper, CheckSandboxCacheFileExist, quality);
  return UFile::Exist(GetSandboxCacheFilePath(quality));
}

std::string PatchHelper::GetSandboxPatchManifestPath() {
  LUA_STATIC(PatchHelper, GetSandboxPatchManifestPath);
  return AssetPathHelper::MakePersistentLoadPath(
      ResDefine::GetPatchManifestFileName(AssetSystem::ResQuality, false));
}

bool PatchHelper::CheckSandboxPatchManifestFileExist() {
  LUA_STATIC(PatchHelper, CheckSandboxPatchManifestFileExist);
  return UFile::Exist(GetSandboxPatchManifestPath());
}

void PatchHelper::ClearSandbox() {
  LUA_STATIC(PatchHelper, ClearSandbox);
  // The manifest goes first: without it the package's version counts, which is whole even if this
  // is interrupted.
  UFile::DeleteFile(GetSandboxPatchManifestPath());
  // The records go before the folder, so that an interruption of the last step leaves no record
  // naming files that are gone.
  for (auto quality : {ResDefine::Default_HD, ResDefine::Low}) {
    UFile::DeleteFile(GetSandboxCacheFilePath(quality));
  }
  UFile::DeleteDirectory(AssetPathHelper::MakePersistentLoadPath(""));
}

}  // namespace client::Vorn::Res::Patch
