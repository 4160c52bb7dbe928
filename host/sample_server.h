#pragma once
#include <memory>

#include "host/options.h"
#include "tests/peers/game_server.h"

namespace host {

// Tells the rules, by the environment's GAME_SERVER, which game server they are to use. Without an
// address in the options it is one of our own, which lives as long as the answer is kept.
std::unique_ptr<GameServer> startSampleServer(const Options& options);

}  // namespace host
