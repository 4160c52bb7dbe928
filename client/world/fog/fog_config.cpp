/*
 * Asks the Lua rules for the fog's settings and gathers them in one FogConfig, which the grid, the
 * effects and the picture work from. Besides filling the result, Read sets the static offset of
 * the animation and mark containers.
 */
#include "client/world/fog/fog_config.h"

#include "client/core/lua_manager.h"
#include "client/core/slips.h"
#include "client/world/fog/fog_anim_container.h"
#include "client/world/fog/fog_sel_container.h"

namespace client {

FogConfig FogConfig::Read() {
  Ref<LuaManager> rules = LuaManager::Instance();
  auto number = [&](const char* name) {
    return rules->CallLuaFloatFunc(std::string("GlobalConfig.") + name);
  };
  auto text = [&](const char* name) {
    return rules->CallLuaStringFunc(std::string("GlobalConfig.") + name);
  };
  FogConfig config;
  // The grid divides by the scale, so zero or less leaves the default of 3.
  if (float scale = number("FogBaseLogicScale"); scale > 0) config.scale = scale;
  config.updateDelay = number("FogUpdateTexLength");
  config.height = number("FogHeight");
  config.material = text("GetFogMat");
  config.selectPath = text("GetFogSelectPrefabPath");
  config.uncoverPath = text("GetFogUncoverPrefabPath");
  config.coverPath = text("GetFogCoverPrefabPath");
  config.uncoverDelay = number("GetFogUncoverAnimDelay");
  config.coverDelay = number("GetFogCoverAnimDelay");
  config.uvOffset = rules->CallLuaVector2Func("GlobalConfig.GetFogUVOffset");
  config.changeDelay = number("GetFogDirtyAfterUncover");
  constexpr float longest = 10;  // seconds for which an author may want lifted fog to show
  // Only reports the value: a setting of 500 is still used as 500 seconds.
  if (config.changeDelay > longest) TellSetting("GetFogDirtyAfterUncover tells seconds");
  config.maskBand = rules->CallLuaIntFunc("GlobalConfig.MaskVisibleLod");
  // The offset is shared, so a new reading also moves what existing animation containers show from
  // then on.
  FogAnimContainer::PositionOffset = FogSelContainer::PositionOffset =
      rules->CallLuaVector3Func("GlobalConfig.GetFogAnimPositionOffset");
  return config;
}

}  // namespace client
