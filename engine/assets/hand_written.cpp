#include "engine/assets/hand_written.h"

#include <filesystem>

namespace engine {

std::string handWritten(const Ref<Bundle>& home, const std::string& source) {
  return home && std::filesystem::is_directory(home->name()) ? source : "";
}

}  // namespace engine
