#include "engine/assets/hand_written.h"

#include <filesystem>

#include "engine/base/log.h"

namespace engine {
namespace {

std::vector<FindFault>& authorChecks() {
  static std::vector<FindFault> checks;
  return checks;
}

}  // namespace

std::string handWritten(const Ref<Bundle>& home, const std::string& source) {
  return home && std::filesystem::is_directory(home->name()) ? source : "";
}

void addAuthorCheck(FindFault faultOf) { authorChecks().push_back(std::move(faultOf)); }

void tellAuthor(const Asset& asset, const std::string& source) {
  if (source.empty()) return;
  for (const FindFault& faultOf : authorChecks()) {
    if (std::string fault = faultOf(asset); !fault.empty()) Log::error(source + ": " + fault);
  }
}

}  // namespace engine
