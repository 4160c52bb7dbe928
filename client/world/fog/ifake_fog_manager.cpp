/*
 * Keeps the delegate for fog changes and passes lists on to it unfiltered, so a derived manager
 * has to sort out its points beforehand.
 */
#include "client/world/fog/ifake_fog_manager.h"

namespace client {

IFakeFogManager::IFakeFogManager(UpdateFogHandler hander) : updateHander(hander) {
  LUA_CONSTRUCTOR(IFakeFogManager, hander);
}

void IFakeFogManager::CommitFogListToRender(std::vector<engine::Vec2i> fogDta, bool isFog,
                                            bool permanents) {
  LUA_METHOD(CommitFogListToRender, fogDta, isFog, permanents);
  updateHander(std::move(fogDta), isFog, permanents);
}

}  // namespace client
