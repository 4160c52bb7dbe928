/*
 * Builds a tower with a clip player, a voice and a wall, along with the resource files, Lua
 * handlers and sound that timelines need. The constructor leaves the tower asleep, so a test can
 * add components before perform gives it a manager with a first part and wakes it. Lua events,
 * voices and the callbacks made by Noting all append to one log, which heard hands over and
 * empties. A test thus alternates between frames, which moves the engine on, and checks of heard,
 * seen or the nodes.
 */
#pragma once
#include <gmock/gmock.h>

#include "client/assets/res_manager.h"
#include "client/core/lua_event_key.h"
#include "client/core/threads/loom.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/presentation/timelines/motion_actor_skill_acton_mgr.h"
#include "client/shell/game.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {

// A tower that performs: a door, a flag that is moved by clips, and a voice. Artists have made a clip, an
// effect, a material and a spoken line for it.
class TimelineTest : public ClientTest {
 protected:
  TimelineTest() {
    // Lifts Flag from 5 to 6 within a second. The keys have no tangents, so the curve is flat at
    // both ends and eases: at 0.25 seconds it gives 5.15625 and not 5.25.
    Asset("models/anim/wave", R"("class": "AnimationClip", "length": 1, "tracks": [{"path": "Flag",
      "property": "position.y", "curve": {"keys": [{"time": 0, "value": 5}, {"time": 1, "value": 6}]}}])");
    Asset("models/prefabs/dust", R"("class": "Template", "name": "Dust", "components":
      [{"class": "Emitter", "playsOnWake": false},
       {"class": "ParticleRenderer", "sharedMaterials": [null]}])");
    Asset("models/materials/gold", R"("class": "Material", "shader": "Shaders/Gold")");
    Asset("models/materials/silver", R"("class": "Material", "shader": "Shaders/Gold")");
    Asset("Shaders/Gold", R"("class": "Shader", "shader": "Gold")");
    Asset("Shaders/Plain", R"("class": "Shader", "shader": "Plain")");
    Asset("audio/mixer/master", R"("class": "Mixer", "groups": ["Master", "Master/Voice"])");
    Asset("audio/herovoice/hello", R"("class": "AudioClip", "length": 1)");
    Write("resources/framework/Release.lua", "");
    Write("resources/main.lua", "return {}");
    engine.finishAll = true;
    engine::Layers::setName(7, "InVisableLayer");
    StartResourceMode();
    Loom::Initialize();
    LuaManager::Instance()->Start();
    Game::Instance()->RegisterModuleAndRun(AudioManager::Instance());
    // The note is written before onEvent runs, so the log keeps an event ahead of whatever the
    // answer to it sets off.
    LuaManager::Instance()->FunHandleEvent = [this](int, const std::vector<std::string>& texts) {
      Note(texts[0] + " " + texts[1]);
      if (onEvent) onEvent();
    };
    // Special events with another id are passed over. The value at index 1 tells a beginning from
    // an end.
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      if (id == LuaEventKey::OnPlayAudioLayer) Note(values.Get<bool>(1) ? "speaks" : "is silent");
    };

    root = engine::createAsleep("Tower");
    clips = root->add<engine::ClipPlayer>();
    voice = root->add<engine::AudioSource>();
    wall = root->add<engine::MeshRenderer>();
    wall->setSharedMaterial(stone);
    for (const char* name : {"Door", "Flag"}) engine::createAsleep(name, root);
  }

  void Asset(const std::string& path, const std::string& content) {
    Write("resources/" + path + ".asset", "{" + content + "}");
  }

  // Brings the tower to life with a part that plays these timelines: idle, then the first skill and so on.
  template <class Manager = MotionActorSkillActonMgr>
  Ref<Manager> perform(const std::string& timelines, const std::vector<std::string>& names) {
    // The part is in the list before the tree wakes, so the tower can begin to idle within this
    // call, and the log may already hold an event when it returns.
    auto manager = root->add<Manager>();
    manager->skillPlayers.push_back(part(timelines, names));
    engine::wakeTree(root);
    return manager;
  }
  // The place of a name is its skill index: with {"idle", "work"}, 1 plays work and 0 is for
  // idling. Tests that want no idling put an empty name first. All parts made here share the
  // tower's one clip player.
  Ref<ModelSkillPlayer> part(const std::string& timelines, const std::vector<std::string>& names) {
    auto player = New<ModelSkillPlayer>();
    player->animation = clips;
    player->config = engine::fromJson<RoleSkillConfig>(R"({"actionDatas": )" + timelines + "}");
    player->skillValueNames = names;
    return player;
  }

  // The length is that of each frame: frames(5, 0.5f) moves time on by 2.5 seconds, and without a
  // length time stands still.
  void frames(int count, float seconds = 0) {
    for (int i = 0; i < count; ++i) engine.step(seconds);
  }
  // Waits until what was asked for plays; no time passes.
  void load() { frames(8); }

  Ref<engine::SceneObject> node(const std::string& name) const {
    Ref<engine::Transform> found = UIHelper::FindChild(name, root->transform());
    return found ? found->object() : none;
  }
  // The parts that move, and the nodes that show.
  std::string seen() const {
    // Each node brings its own leading space, so a tower at rest with its door shown reads "
    // Door".
    std::string text = clips->isPlaying() ? "waves" : "";
    for (const char* name : {"Door", "Dust"}) {
      if (node(name) && node(name)->activeInHierarchy()) text += std::string(" ") + name;
    }
    return text;
  }

  void Note(const std::string& what) { heard_ += what + ", "; }
  // The delegate keeps its own copy of the text but points to the fixture, so it must not be
  // called after the test.
  Delegate<void()> Noting(const std::string& what) {
    return [=, this] { Note(what); };
  }
  // Reading empties the log, so a check covers just what came since the former one.
  std::string heard() { return std::exchange(heard_, ""); }

  Ref<engine::SceneObject> root;
  Ref<engine::ClipPlayer> clips;
  Ref<engine::AudioSource> voice;
  Ref<engine::MeshRenderer> wall;
  Ref<engine::Material> stone = New<engine::Material>();
  std::function<void()> onEvent;  // an answer of the rules to events

 private:
  std::string heard_;
};

}  // namespace client
