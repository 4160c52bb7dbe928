#pragma once
#include "client/shell/device/memory_utils.h"

namespace client {

// Reports of the device for displays inside the game.
class GameSystemInfo {
 public:
  static std::string GetNormalSystemInfo();
  static std::string GetImportSystemInfo();  // always an empty text
  // The memory that textures, meshes, animations and sounds take, as rich text.
  static std::string GetSystemMemoryInfo();
  // The memory that one class of engine objects takes, as a plain line.
  static std::string GetSystemInfo(const ClassRef& type);
  BOOST_DESCRIBE_CLASS(GameSystemInfo, (), (), (), ())
};

}  // namespace client
