#pragma once
#include "client/shell/device/memory_utils.h"

namespace client {

// Reports of the device for displays inside the game.
class GameSystemInfo {
 public:
  static std::string GetNormalSystemInfo();
  static std::string GetImportSystemInfo();  // empty
  // What textures, meshes, animations and sounds take, as rich text.
  static std::string GetSystemMemoryInfo();
  // The same for one class of engine objects, as a plain line.
  static std::string GetSystemInfo(const ClassRef& type);
  BOOST_DESCRIBE_CLASS(GameSystemInfo, (), (), (), ())
};

}  // namespace client
