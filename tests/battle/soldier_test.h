/*
 * Builds a small world from written files, Lua rules and registered modules, and gives the soldier
 * tests short helpers over it. The files are written before the resource mode and Lua start, and
 * the modules are registered last. spawn() asks for a soldier, arrive() steps the frames his model
 * needs, and ready() joins the two. used() and models() then tell how many models are held and how
 * many exist.
 */
#pragma once
#include <gmock/gmock.h>

#include "client/assets/res_manager.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/actors/soldier_counter.h"
#include "client/battle/soldiers/anim/anim_queue_manager.h"
#include "client/core/timers/timer_system.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/shell/game.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {

// A world with soldiers of the roles 7, 12 and 13. Their clips last a second, but they have no FollowAttack and their attack
// lasts two. Of role 8 the rules know no path, 9 has no model, 10 plays no clips, 11 is a text.
class SoldierTest : public ClientTest {
 protected:
  SoldierTest() {
    for (int role : {7, 12, 13}) writeRole(role);
    Write("resources/roles/skin.asset", R"({"class": "Material", "shader": "roles/look"})");
    Write("resources/roles/look.asset", R"({"class": "Shader"})");
    Write("resources/roles/10.asset", R"({"class": "Template", "name": "Stone"})");
    Write("resources/roles/11.txt", "nothing");
    Write("resources/models/prefabs/gfx_common_dust.asset",
          R"({"class": "Template", "name": "Dust"})");
    Write("resources/framework/Release.lua", "");
    // The function reads the global limit at each call, so a test changes the answer with one line
    // of Lua. GetLuaValue gives true for IsOpenSoldierReceive and nil for other names.
    Write("resources/main.lua", R"(
      limit = 200
      GlobalConfig = {GetRoleResPath = function(id)
        return id ~= 8 and {path = "roles/" .. id} or nil
      end}
      QualityConfig = {
        GetSordierMaxCount = function() return limit end,
        GetSoldierRecoverMaxCount = function() return {5, 2, 5} end,
      }
      return {GetLuaValue = function(name) return name == "IsOpenSoldierReceive" or nil end}
    )");
    engine::Layers::setName(9, GameDefine::INVISIBLE_LAYER);
    engine.finishAll = true;
    StartResourceMode();
    LuaManager::Instance()->Start();
    Game::Instance()->RegisterModuleAndRun(soldiers);
    Game::Instance()->RegisterModuleAndRun(EffectMngr::Instance());
    Game::Instance()->RegisterModuleAndRun(queue);
  }

  void writeRole(int role) {
    Write("resources/roles/" + std::to_string(role) + ".asset",
          R"({"class": "Template", "name": "Footman",
      "components": [{"class": "BakeRoleController"}],
      "children": [{"name": "body", "components": [{"class": "MeshRenderer", "sharedMaterials": ["roles/skin"]},
        {"class": "SpriteBakerAnimController", "AnimFrameInfo": [)" +
              clips() + "]}]}]}");
  }
  // Makes an entry for each type from 0 to IdleC. At speed 1, 30 frames are one second, so the
  // attack's 60 are two, and FollowAttack gets 0.
  static std::string clips() {
    std::string list;
    for (int type = 0; type <= static_cast<int>(AnimType::IdleC); ++type) {
      int frames = type == static_cast<int>(AnimType::Attack) ? 60 : 30;
      if (type == static_cast<int>(AnimType::FollowAttack)) frames = 0;
      list += (type ? "," : "") + std::string(R"({"CurAnimType": )") + std::to_string(type) +
              R"(, "FrameCount": )" + std::to_string(frames) + R"(, "Speed": 1})";
    }
    return list;
  }

  // With the default step ten frames make one second, which is how the tests wait for fades.
  void frames(int count, float seconds = 0.1f) {
    for (int i = 0; i < count; ++i) engine.step(seconds);
  }

  // Waits until the models of all soldiers have come.
  void arrive() { frames(8, 0.01f); }

  Ref<Soldier> spawn(SoldierType type = SoldierType::Infantry, bool isMine = false, int role = 7) {
    Ref<Soldier> soldier;
    // The soldier comes back through the reference argument, and the lines below set him up alike
    // whether he is new or reused.
    soldiers->SpwanSoldier(role, static_cast<int>(type), 1, isMine, soldier, true);
    soldier->initScale = 1;
    soldier->Type = static_cast<int>(type);
    soldier->SetRootPos({});
    return soldier;
  }
  // A soldier who has his model.
  Ref<Soldier> ready(SoldierType type = SoldierType::Infantry, bool isMine = false) {
    Ref<Soldier> soldier = spawn(type, isMine);
    // This wait is only 0.08 seconds in all, so fades and clips of other soldiers hardly move on.
    arrive();
    EXPECT_TRUE(soldier->CheckReady());
    return soldier;
  }
  int used(int role = 7) { return soldiers->CounterOf(role)->useCount; }
  // The number of models in use or waiting.
  static int models() {
    // Ends pending destructions first, or objects about to vanish would still count as children.
    // The root is used without a check, so it has to exist by now.
    engine::finishDestroying();
    return engine::findObject("SoldierBodyCachedRoot")->transform()->childCount();
  }

  // Both are fetched before the constructor's body, which registers them. A test that restarts the
  // manager has to assign soldiers anew.
  Ref<SoldierManager> soldiers = SoldierManager::Instance();
  Ref<Vorn::Anim::AnimQueueManager> queue = Vorn::Anim::AnimQueueManager::Instance();
};

}  // namespace client
