/*
 * Tells loose files from packed ones, and runs a read so that malformed JSON ends in a log line
 * and the answer false.
 */
#include "engine/assets/hand_written.h"

#include <filesystem>

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/unread_members.h"

namespace engine {

std::string handWritten(const Ref<Bundle>& home, const std::string& source) {
  return home && std::filesystem::is_directory(home->name()) ? source : "";
}

bool readingStored(const std::string& place, const std::function<void()>& read) {
  bool isFine = true;
  const bool well = guarded(place, [&] {
    try {
      read();
    } catch (const BadJson& failure) {
      // The exception ends here, so guarded sees a normal return and the flag must carry the
      // failure out.
      isFine = false;
      Log::errorOnce(place + ": " + failure.what());
    }
  });
  if (!well || !isFine) detail::noteUnreadable();
  return well && isFine;
}

}  // namespace engine
