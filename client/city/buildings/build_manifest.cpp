/*
 * Hands the calls to prepare, play and stop on to each effect player that a building's model
 * lists. The players are held weakly, so empty entries and players that have gone are passed over.
 */
#include "client/city/buildings/build_manifest.h"

#include "engine/base/record.h"

namespace client {

void BuildManifest::InitGfxPlayer() {
  LUA_METHOD(InitGfxPlayer);
  for (const auto& player : _GfxPlayers) {
    if (player) player->Init();
  }
}

void BuildManifest::PlayGfxPlayer(int Quality) {
  LUA_METHOD(PlayGfxPlayer, Quality);
  for (const auto& player : _GfxPlayers) {
    if (player) player->Play(Quality, false);
  }
}

void BuildManifest::StopGfxPlayer() {
  LUA_METHOD(StopGfxPlayer);
  for (const auto& player : _GfxPlayers) {
    if (player) player->Stop();
  }
}

REGISTER_TYPE(BuildManifest);

}  // namespace client
