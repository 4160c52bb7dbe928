/*
 * Settles which game server is used: an address in the options wins, otherwise one is started
 * here, provided there is a network and the step is 0.
 */
#include "host/sample_server.h"

#include <cstdlib>

#include "client/core/crypt.h"
#include "client/core/settings.h"
#include "engine/base/log.h"

namespace host {

std::unique_ptr<GameServer> startSampleServer(const Options& options) {
  std::unique_ptr<GameServer> own;
  std::string address = options.server;
  if (address.empty() && !options.offline && options.step == 0) {
    engine::guarded("The sample's game server, which needs the setting \"serverSeed\"", [&] {
      std::string seed = client::Settings::Text("serverSeed");
      own = std::make_unique<GameServer>(engine::toText(client::Crypt::FromHex(seed)));
      // The port is asked of the server, so this must follow its making.
      address = "127.0.0.1:" + std::to_string(own->port());
    });
  }
  setenv("GAME_SERVER", address.c_str(), 1);
  return own;
}

}  // namespace host
