/*
 * Gives a test its own content folder, a packer that makes releases from it, a server for their
 * network part, and a client that can be started on one of them. The constructor prepares the
 * common content and small rules, so a test calls Save and Release first and Start afterwards.
 * Update then drives the client through the update as the rules would. What the player would see
 * comes back through the Lua globals seen, again and events. All waiting goes through StepUntil,
 * which steps frames until a condition holds.
 */
#pragma once
#include "client/assets/asset_path_helper.h"
#include "client/assets/asset_reference.h"
#include "client/assets/res_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/ufile.h"
#include "client/shell/fsm/fsm_manager.h"
#include "client/shell/game_starter.h"
#include "engine/base/file.h"
#include "engine/device/bridge.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"
#include "tests/peers/content_server.h"
#include "tools/packer/release.h"

namespace client {

// A whole client on released content, and the server that has the later releases.
class ReleaseTest : public ClientTest {
 protected:
  using State = Vorn::Fsm::EFsmStateType;
  using Fault = ContentServer::Fault;

  ReleaseTest() {
    // Tests in which frames must go on during a download or while files are moved set this to
    // false.
    engine.finishAll = true;
    // A client that begins anew opens the application's first scene.
    engine::Bridge::answerFrom(engine::toText(engine::readFile("content/phone.json").value()));
    Settings::Set("luaKey", "12345678901234567890123456789012");
    Settings::Set("zipPassword", "password");
    std::filesystem::create_directories(content);
    for (const char* part : {"package", "packing.json", "Works/Resources/Shader",
                             "Works/Resources/UIV2", "Works/Resources/Pipeline"}) {
      // The copy makes no missing parent folders, so they have to exist before it.
      std::filesystem::create_directories((std::filesystem::path(content) / part).parent_path());
      std::filesystem::copy(std::string("content/") + part, content + "/" + part,
                            std::filesystem::copy_options::recursive);
    }
    UFile::CreateFile(content + "/package/gameconfig.txt",
                      "{\"CDNUrl\": \"" + server.address() + "\"}");
    Save("UIV2/UIPanel/UILoading.asset", R"({"class": "Template"})");
    Save("framework/Release.lua", "");
    // showConfirmDialog keeps the dialog's text in seen and the action of its button in again.
    // HandleSpecialEvent adds the id and the first value to events, so event 9155 with the value 1
    // reads "9155 1; ".
    Save("main.lua", R"(
      seen, events = "", ""
      Game = {SetLanguageType = function() end, ChangeFsmState = function() end,
              ExitLoginState = function() events = events .. "login ends; " end}
      QualityConfig = {SetHighLevel = function() end}
      function showConfirmDialog(click, text) seen, again = text, click end
      return {
        End = function(hotUpdate) Client.UPlayerPrefs.SetBool("hot update", hotUpdate) end,
        HandleSpecialEvent = function(id, values)
          events = events .. id .. " " .. tostring(values[1]) .. "; "
        end
      }
    )");
  }

  void Save(const std::string& path, const std::string& text) {
    UFile::CreateFile(content + "/Works/Resources/" + path, text);
  }
  Ref<Vorn::Res::Patch::PatchManifest> Release(int number) {
    packer::Release release(content, releases, "1.0." + std::to_string(number));
    release.write();
    return release.manifest();
  }
  // Makes releases 1 and 2. The asset Data/A says "one" in the first, and "two" in the second.
  Ref<Vorn::Res::Patch::PatchManifest> ReleaseOneAndTwo() {
    Save("Data/A.txt", "one");
    Release(1);
    Save("Data/A.txt", "two");
    return Release(2);
  }

  // A player with an application of this release starts it.
  void Start(
      int number, const std::function<void()>& eachFrame = [] {}) {
    const std::string version = "1.0." + std::to_string(number);
    engine::device().version = version;
    engine::device().dataFolder = releases + "/application/" + version;
    engine::device().packageFolder = engine::device().dataFolder + "/package";
    // The object is made asleep so that the fields of its GameStarter are set before it starts to
    // run.
    Ref<engine::SceneObject> object = engine::createAsleep("Starter");
    starter = object->add<GameStarter>();
    starter->SkipCDN = false;
    starter->resMode = Vorn::Res::EAssetLoadMode::BundleMode;
    engine::wakeTree(object);
    // The start ends as soon as there is a Lua environment. The rules may still be starting then,
    // which is why Update asks for RulesStarted as well.
    StepUntil([&] {
      eachFrame();
      return LuaManager::Instance()->LuaEnvExist();
    });
  }
  void Restart(int number) {
    Stop();
    Start(number);
  }
  void Stop() {
    // A return to the login makes a new starter.
    engine::destroyNow(GameStarter::Instance->object());
    // The next Start must find nothing of this client in memory. What the client has stored on
    // disk stays, so a restart goes on with its downloads.
    Singletons::ForgetAll();
    Vorn::Res::AssetSystem::Reset();
  }

  template <class Condition>
  void StepUntil(Condition&& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!condition()) {
      // The limit is real time, since the server and the workers don't follow the engine's clock.
      // A failed assertion leaves only this method, and the caller goes on with its next line.
      ASSERT_LT(std::chrono::steady_clock::now(), end) << "It never happened";
      engine.step(0.5);
      std::this_thread::yield();  // leaves time to the workers
    }
  }

  // The rules hear of this release from the server. Answers what the player sees in the end: the
  // game, or a dialog.
  std::string Update(int number) {
    auto isIn = [](State state) {
      return Vorn::Fsm::FsmManager::Instance()->RunStateType() == static_cast<int>(state);
    };
    StepUntil([&] {
      // This can happen more than once in a call. An update ends at the login with new rules, and
      // the next check finds nothing more to fetch and leads into the game.
      if (isIn(State::Login) && LuaManager::Instance()->RulesStarted()) {
        Ref<Vorn::Fsm::FsmManager> states = Vorn::Fsm::FsmManager::Instance();
        states->ChangeState(State::CheckResUpdate);
        states->SendMesg("1.0." + std::to_string(number));
      }
      // Nothing empties seen here, so a second Update of the same client after a dialog would
      // return its old text at once. TryAgain empties it first.
      return isIn(State::Game) || !Global("seen").empty();
    });
    return isIn(State::Game) ? "game" : Global("seen");
  }
  // The player presses the dialog's button.
  std::string TryAgain(int number) {
    LuaManager::Instance()->LoadString("seen = '' again()");
    return Update(number);
  }

  // A file of the sandbox folder.
  std::string Sandbox(const std::string& path) const { return folder + "/data/Sandbox/" + path; }
  std::string Pack(int number) const {
    return releases + "/network/Android/1/0/" + std::to_string(number) + "/Default_HD.zip";
  }

  static std::string Load(const std::string& path) {
    auto reference = New<Vorn::Res::AssetReference>(path, none);
    auto handle = reference->LoadAssetSync(Vorn::Res::FileNameOf(path), false, false);
    auto text = refCast<engine::TextAsset>(handle->AssetObject());
    std::string found = text ? text->text() : "";
    // The text was copied before this, since the asset may go with its last reference.
    reference->Release();
    return found;
  }

  // Text that doesn't repeat, so that it can't be compressed.
  static std::string Long(size_t size) {
    std::string text;
    // The numbers wrap at 32 bits: 1 is followed by 1664525 + 1013904223 = 1015568748, so the text
    // begins with 11015568748. The same size gives the same text, a longer text begins with the
    // shorter one, and the end can pass size by up to nine digits. Size 0 gives an empty text.
    for (uint32_t x = 1; text.size() < size; x = x * 1664525 + 1013904223)
      text += std::to_string(x);
    return text;
  }

  // Members are made in the order of their declaration, and the server's initialiser needs
  // releases.
  const std::string content = folder + "/content", releases = folder + "/releases";
  ContentServer server{releases + "/network"};
  Weak<GameStarter> starter;
};

}  // namespace client
