#pragma once
#include <string>

#include "client/core/object.h"

namespace client::Vorn::Res {

// How the asset system names files: the application package's folder, the sandbox folder of
// downloads, and the lower-case manifest paths that are the keys of bundles.
class AssetPathHelper {
 public:
  static std::string GetRegularPath(const std::string& path);
  static std::string GetDirectory(const std::string& filePath);
  static std::string MakeStreamingLoadPath(const std::string& path);
  static std::string MakePersistentLoadPath(const std::string& path);
  static std::string ConvertToWWWPath(const std::string& path);
  static std::string ConvertLocationToManifestPath(const std::string& location);
  static std::string ConvertResourcePathToManifestPath(const std::string& location);
};

// The text of a path after its last "/", and the same without its extension.
std::string FileNameOf(const std::string& path);
std::string FileNameWithoutExtension(const std::string& path);

}  // namespace client::Vorn::Res
