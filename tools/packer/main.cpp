// Makes a release of a content folder.
#include <iostream>
#include <vector>

#include "client/core/settings.h"
#include "tools/packer/release.h"

namespace {

constexpr const char* usage =
    "packer CONTENT OUT VERSION [--settings FILE]\n"
    "Packs a content folder into the release folder OUT as version 1.0.2, say:\n"
    "  OUT/application/1.0.2/  is the content of an application of this version\n"
    "  OUT/network/            is what the network serves, for all versions\n"
    "Keep OUT: the next release brings only what has changed since the last one.\n"
    "The keys come from the settings file, which is settings.json of the content.\n";

}  // namespace

int main(int count, char** words) try {
  // Leaves out the program's own name, so that CONTENT, OUT and VERSION are arguments 0 to 2.
  const std::vector<std::string> arguments(words + 1, words + count);
  bool settings = arguments.size() == 5 && arguments[3] == "--settings";
  if (arguments.size() != 3 && !settings) {
    std::cerr << usage;
    return 2;
  }
  // Has to come before the release is made: its constructor already looks at the zip password, and
  // enciphering the chunks needs the Lua key.
  client::Settings::Load(settings ? arguments[4] : arguments[0] + "/settings.json");
  packer::Release release(arguments[0], arguments[1], arguments[2]);
  release.write();
  // The first number counts all bundles in the manifest, also those carried over unchanged and the
  // downloadable ones.
  std::cout << release.manifest()->ElementList.size() << " bundles, " << release.changed()
            << " new or changed" << std::endl;
  return 0;
} catch (const std::exception& failure) {
  // Failures while loading settings, planning or writing end here with 1, whereas wrong arguments
  // give 2.
  std::cerr << "packer: " << failure.what() << std::endl;
  return 1;
}
