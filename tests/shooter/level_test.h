#pragma once
#include <sstream>

#include "client/core/lua_event_key.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/damage_manager.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/controls/input_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "engine/math/random.h"
#include "tests/play_fixture.h"

namespace client::Vorn::ShootingGame {

// A level of the shooting game that holds only what its test lays out: bare ground of 80 by 80 and, at its
// centre, the sample's scout with a rifle. The rules are the sample's, and a test tells them more.
class LevelTest : public PlayTest {
 protected:
  LevelTest() {
    engine.finishAll = true;
    engine::Random::restart(1);
    Game::Instance()->RegisterModuleAndRun(AudioManager::Instance());
    engine::openSceneNow("scenes/shooter");
    frame();
    facade->ChangeSceneManager(ESceneType::Shoot);
    Run(R"(
      Known, news, Sample = {}, {}, {}
      for _, name in ipairs { "RoleBaseHero", "RoleBaseEnemy", "Attr", "Weapon", "Task", "Drop", "Skill", "Buff" } do
        local known, sample = {}, _G["Get" .. name .. "NatvInfo"]
        Known[name] = known
        _G["Get" .. name .. "NatvInfo"] = function(id) return known[id] or sample(id) end
      end
      for _, event in ipairs { "ShootingGameEvent", "ShootInitEvent", "ShootExitEvent", "ShootingShowEvent" } do
        local id = Client.LuaEventKey[event]
        Sample[id] = World.events[id]
        World.events[id] = function(...)
          local line = tostring(id)
          for _, value in ipairs { ... } do line = line .. " " .. tostring(value) end
          news[#news + 1] = line
          if OnNews then OnNews(id, ...) end
        end
      end
    )");
  }

  // What the rules answer for an id, as in Know("Weapon", 1010, "{ ammunitionNumber = 6 }").
  static void Know(const std::string& kind, int id, const std::string& record) {
    Run("local r = " + record + " r.id = " + std::to_string(id) + " Known." + kind + "[r.id] = r");
  }

  // `layout` holds fields of MapDynamicScriptObj, `script` those of MapEventTriggerScirptObj, both as stored, and
  // `more` fields of ShootLevelInfo as the rules write them.
  void Ask(const std::string& layout = "", const std::string& script = "",
           const std::string& more = "") {
    auto [known, isNew] =
        levels_.try_emplace(layout + script, "level" + std::to_string(levels_.size()));
    const std::string& own = known->second;
    auto write = [&](const std::string& name, const std::string& type, const std::string& fields) {
      Write(own + "/resources/" + own + "/" + name + ".asset",
            R"({ "class": ")" + type + (fields.empty() ? "\" }" : "\", " + fields + " }"));
    };
    if (isNew) {
      write("place", "Template", R"("name": "place")");
      write("layout", "MapDynamicScriptObj", layout);
      write("script", "MapEventTriggerScirptObj", script);
      write("ground", "Mesh", R"(
        "vertices": [{ "x": -40, "z": -40 }, { "x": 40, "z": -40 }, { "x": 40, "z": 40 }, { "x": -40, "z": 40 }],
        "triangles": [0, 3, 1, 1, 3, 2])");
      Write(own + "/resources/Shaders/Unlit/GPU_Transparent_color.asset",
            R"({ "class": "Shader" })");
    }
    engine::device().packageFolder = folder + "/package/" + own;
    Run("local level = { id = 2, scenePath = '" + own + "/place', mapInfoConfigPath = '" + own +
        "/layout', mapEventConfigPath = '" + own + "/script', navmeshDataPath = '" + own +
        "/ground', heroIdList = { 2001 }, "
        "useWeaponsIdList = { 1001 } } for key, value in pairs { " +
        more +
        " } do level[key] = value end "
        "Client.Vorn.ShootingGame.ShootGameManager.Instance:LoadMapInfo(level)");
  }
  // Begins a level, and waits until it can be played.
  void Begin(const std::string& layout = "", const std::string& script = "",
             const std::string& more = "") {
    News(ready);
    Ask(layout, script, more);
    for (int i = 0; i < 100 && News(ready).empty(); ++i) frame();
    ASSERT_TRUE(Player());
  }
  void Play(float seconds) { frames(static_cast<int>(seconds / 0.05f + 0.5f)); }

  static Ref<ShootGameManager> Level() { return ShootGameManager::Instance(); }
  static Ref<ChaState> Player() { return Level()->MainPlayer(); }
  // A beetle without life of its own, unless the kind is another one. It looks at the scout.
  static Ref<ChaState> Enemy(Vec3 place, int kind = 3000) {
    Run("Known.RoleBaseEnemy[3000] = Known.RoleBaseEnemy[3000] or { id = 3000, chaType = 5, "
        "bodyRadius = 0.5, "
        "modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, corpseTime = 1 }");
    return CharacterManager::Instance()->CreateCharacter(kind, 1, place, 180, 1, 0, 0, true, {});
  }

  // A buff with the numbers that the rules would tell of it.
  template <class T = BaseBuffObj>
  static Ref<T> Buff(const Ref<ChaState>& bearer, int id, int type = 0,
                     const std::vector<double>& args = {}, float duration = 0) {
    BuffInfo info;
    info.id = id;
    info.buffType = type;
    info.args = args;
    info.duration = duration;
    auto buff = New<T>();
    buff->Init(bearer, info);
    return buff;
  }

  // The objects in the scenes, and the assets that somebody holds.
  std::map<std::string, int> Present() {
    frames(20);
    std::map<std::string, int> present;
    for (const auto& place : engine::allComponents<engine::Transform>()) ++present[place->name()];
    for (const auto& loader : Res::AssetSystem::GetAllLoaders()) {
      if (loader->RefCount >= 1) ++present[loader->diskAssetInfo->LocalPath];
    }
    return present;
  }

  // What the rules have heard since the last question and begins with these values: an event, and perhaps its key and
  // more. Each line has the values that follow.
  template <class... Values>
  static std::vector<std::string> News(const Values&... values) {
    std::ostringstream text;
    ((text << values << ' '), ...);
    const std::string beginning = text.str();
    std::vector<std::string> heard;
    for (std::string line : Global<std::vector<std::string>>("news")) {
      line += ' ';
      if (!line.starts_with(beginning)) continue;
      line.pop_back();
      heard.push_back(line.substr(std::min(beginning.size(), line.size())));
    }
    Run("for i = #news, 1, -1 do if (news[i] .. ' '):sub(1, " + std::to_string(beginning.size()) +
        ") == '" + beginning + "' then table.remove(news, i) end end");
    return heard;
  }
  static constexpr int ready = LuaEventKey::ShootInitEvent, left = LuaEventKey::ShootExitEvent;
  // News that the head-up display shows, since the last question.
  using Show = ShootingShowEventKey;
  template <class... Values>
  static std::vector<std::string> Shown(int key, const Values&... values) {
    return News(LuaEventKey::ShootingShowEvent, key, values...);
  }

 private:
  std::map<std::string, std::string> levels_;  // folders by what was laid out
};

}  // namespace client::Vorn::ShootingGame
