/*
 * Sets up a client that can show effects and helps tests to look at them. The constructor writes
 * the templates and the Lua rules first, then starts the resources, Lua and the modules that use
 * them. After that a test calls show(), lets frames() pass and asks copies() or burning() what the
 * scene holds.
 */
#pragma once
#include <gmock/gmock.h>

#include "client/assets/res_manager.h"
#include "client/core/actions/action_sequence_manager.h"
#include "client/core/threads/loom.h"
#include "client/presentation/effects/effect_actor.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/shell/game.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {

// A client with its effect module, and the template of a fire: flames, smoke and sparks, each in a
// level of its own. Two parts of an effect start in a frame.
class EffectTest : public ClientTest {
 protected:
  EffectTest() {
    // The children are inactive and their emitters do not play on waking, so a part that burns was
    // both switched on and started. Their order here is the order of the names from burning().
    Write("resources/fx/fire.asset", R"({"class": "Template", "name": "Fire",
      "components": [{"class": "TelmGFXPlayer", "maxDuration": -1,
        "LODHigh": {"res": ["Sparks"], "pss": ["Sparks"]},
        "LODMedium": {"res": ["Smoke"], "pss": ["Smoke"]},
        "LODLow": {"res": ["Flames"], "pss": ["Flames"]}}],
      "children": [
        {"name": "Sparks", "active": false,
         "components": [{"class": "Emitter", "playsOnWake": false},
                        {"class": "ParticleRenderer", "sharedMaterials": [null]}]},
        {"name": "Smoke", "active": false,
         "components": [{"class": "Emitter", "playsOnWake": false},
                        {"class": "ParticleRenderer", "sharedMaterials": [null]}]},
        {"name": "Flames", "active": false,
         "components": [{"class": "Emitter", "playsOnWake": false},
                        {"class": "ParticleRenderer", "sharedMaterials": [null]}]}]})");
    Write("resources/fx/bare.asset", R"({"class": "Template", "name": "Bare"})");
    Write("resources/framework/Release.lua", "");
    // Level 3 gets 7 effects and a wait of 2 from these rules. At level 0 the wait is -1, and many
    // effects can be shown in the same frame.
    Write("resources/main.lua", R"(
      QualityConfig = {
        GetActionMaxCount = function() return 2 end,
        GetEffectCountByLevel = function(level) return 10 - level end,
        GetWorldEffectTotalFreq = function(level) return level - 1 end,
      }
      return {}
    )");
    engine.finishAll = true;
    StartResourceMode();
    Loom::Initialize();
    LuaManager::Instance()->Start();
    Game::Instance()->RegisterModuleAndRun(ActionSequenceManager::Instance());
    Game::Instance()->RegisterModuleAndRun(effects);
  }

  void frames(int count, float seconds = 0) {
    for (int i = 0; i < count; ++i) engine.step(seconds);
  }
  // Returns none when the manager refuses the effect, as it does during the wait of a level. The
  // model may still be loading when the actor is returned.
  Ref<EffectActor> show(const std::string& path = "fx/fire") {
    Ref<EffectActor> actor = effects->SpawnEffectActor(path);
    if (actor) actor->Enable();
    return actor;
  }
  // Counts direct children only, so an effect that was moved below another object is left out.
  // Without a root the answer is 0.
  static int copies() {
    Ref<engine::SceneObject> root = engine::findObject("EffectRoot");
    return root ? static_cast<int>(root->children().size()) : 0;
  }
  // The parts of an effect that burn, in their order.
  static std::string burning(const Ref<engine::SceneObject>& fire) {
    std::string names;
    for (const Ref<engine::SceneObject>& part : fire->children()) {
      // An active part must have an emitter, as it is asked without a check. Each name is followed
      // by a space, also the last.
      if (part->active() && part->get<engine::Emitter>()->isPlaying()) names += part->name() + " ";
    }
    return names;
  }

  Ref<EffectMngr> effects = EffectMngr::Instance();
};

}  // namespace client
