/*
 * Builds the paths under which asset files are read, and brings paths into the form that lookups
 * use. Package files lie directly in the package folder, downloaded ones in "Sandbox" below the
 * persistent folder. Manifest paths are lower-case, so a lookup doesn't depend on how the caller
 * wrote the name.
 */
#include "client/assets/asset_path_helper.h"

#include "client/core/text/ustring.h"
#include "client/core/ufile.h"
#include "engine/device/device.h"

namespace client::Vorn::Res {

std::string AssetPathHelper::GetRegularPath(const std::string& path) {
  LUA_STATIC(AssetPathHelper, GetRegularPath, path);
  return UFile::GetRegularPath(path);
}

std::string AssetPathHelper::GetDirectory(const std::string& filePath) {
  LUA_STATIC(AssetPathHelper, GetDirectory, filePath);
  std::string regular = GetRegularPath(filePath);
  size_t slash = regular.rfind('/');
  // "ui/icons/star" gives "ui/icons"; a path without a slash gives an empty string.
  return slash == std::string::npos ? "" : regular.substr(0, slash);
}

std::string AssetPathHelper::MakeStreamingLoadPath(const std::string& path) {
  LUA_STATIC(AssetPathHelper, MakeStreamingLoadPath, path);
  return engine::device().packageFolder + "/" + path;
}

std::string AssetPathHelper::MakePersistentLoadPath(const std::string& path) {
  LUA_STATIC(AssetPathHelper, MakePersistentLoadPath, path);
  return engine::device().persistentFolder + "/Sandbox/" + path;
}

// A local path already serves as the address of a web request, so nothing is added.
std::string AssetPathHelper::ConvertToWWWPath(const std::string& path) {
  LUA_STATIC(AssetPathHelper, ConvertToWWWPath, path);
  return path;
}

std::string AssetPathHelper::ConvertLocationToManifestPath(const std::string& location) {
  LUA_STATIC(AssetPathHelper, ConvertLocationToManifestPath, location);
  return UString::ToLowerFast(location);
}

// The ending stays; GetManifestPath takes it off, since that needs the manifests.
std::string AssetPathHelper::ConvertResourcePathToManifestPath(const std::string& location) {
  LUA_STATIC(AssetPathHelper, ConvertResourcePathToManifestPath, location);
  return UString::ToLowerFast(location);
}

std::string FileNameOf(const std::string& path) {
  size_t slash = path.rfind('/');
  return slash == std::string::npos ? path : path.substr(slash + 1);
}

std::string FileNameWithoutExtension(const std::string& path) {
  std::string name = FileNameOf(path);
  // Only the last ending goes: "a.tar.gz" gives "a.tar". Without a dot, rfind returns npos and the
  // whole name is kept. A dot in a folder does no harm, as the folders are cut off first.
  return name.substr(0, name.rfind('.'));
}

}  // namespace client::Vorn::Res
