/*
 * Builds the ground that sound tests stand on: it writes clips, a mixer and Lua rules into the
 * client's resources, starts the client on them and then runs the audio module. Tests move time
 * with frames() and read the results from heard and takeEvents().
 */
#pragma once
#include <gmock/gmock.h>

#include "client/assets/res_manager.h"
#include "client/core/threads/loom.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/shell/game.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"
#include "tests/heard_sounds.h"

namespace client {

// A client with its sound module, a few clips and a mixer. Its rules note when voices play.
class SoundTest : public ClientTest {
 protected:
  // The order matters: the files must exist before StartResourceMode, and Lua must run before the
  // audio module whose events its rules receive. HandleSpecialEvent keeps just event 9551 with 2
  // as its first value, and adds "voice on, " or "voice off, " depending on the second.
  SoundTest() {
    WriteClip("march", 10);
    WriteClip("battle", 10);
    WriteClip("hello", 1);
    WriteClip("arrow", 0.5f);
    Write("resources/audio/mixer.asset", R"({"class": "Mixer",
      "groups": ["Master", "Master/Music", "Master/War", "Master/War/arrow", "Master/March"],
      "snapshots": [{"name": "Quiet", "levels": [{"group": "Master/Music", "volume": 0.5}]}]})");
    Write("resources/audio/source.asset", R"({"class": "Template", "name": "Source",
      "components": [{"class": "AudioSource", "pitch": 1.5}]})");
    Write("resources/audio/late.asset", "no clip yet");
    Write("resources/framework/Release.lua", "");
    Write("resources/main.lua", R"(
      events, settings = "", {}
      return {
        HandleSpecialEvent = function(id, values)
          if id ~= 9551 or values[1] ~= 2 then return end
          events = events .. "voice " .. (values[2] and "on, " or "off, ")
        end,
        GetLuaValue = function(name) return settings[name] end,
      }
    )");
    engine.finishAll = true;
    StartResourceMode();
    Loom::Initialize();
    LuaManager::Instance()->Start();
    sounds = AudioManager::Instance();
    Game::Instance()->RegisterModuleAndRun(sounds);
  }

  void WriteClip(const std::string& name, float seconds) {
    Write("resources/audio/" + name + ".asset",
          R"({"class": "AudioClip", "length": )" + std::to_string(seconds) + "}");
  }
  void frames(int count, float seconds = 0.1f) {
    for (int i = 0; i < count; ++i) engine.step(seconds);
  }
  // Waits until the clips that were asked for are loaded; no time passes.
  void load() { frames(3, 0); }
  static Ref<engine::AudioSource> source(const std::string& layer) {
    return engine::findObject("[AudioManager]/" + layer)->get<engine::AudioSource>();
  }
  // Reads the Lua string and then empties it, so the next call returns just what came in between.
  // It must stay a string, as the rules append to it.
  static std::string takeEvents() {
    auto events = Global("events");
    LuaManager::Instance()->LoadString("events = ''");
    return events;
  }

  HeardSounds heard;
  Ref<AudioManager> sounds;
};

}  // namespace client
