/*
 * Starts a picture server if the network is allowed and the folder exists, and publishes its
 * address.
 */
#include "host/sample_pictures.h"

#include <cstdlib>
#include <filesystem>

#include "engine/base/log.h"

namespace host {

std::unique_ptr<ContentServer> startSamplePictures(const Options& options) {
  std::unique_ptr<ContentServer> server;
  const std::string folder = options.content + "/pictures";
  if (!options.offline && std::filesystem::is_directory(folder)) {
    engine::guarded("picture server", [&] { server = std::make_unique<ContentServer>(folder); });
  }
  // Written even without a server, to replace any value the process inherited.
  setenv("PICTURE_SERVER", server ? server->address().c_str() : "", 1);
  return server;
}

}  // namespace host
