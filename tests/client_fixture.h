#pragma once
#include <filesystem>
#include <fstream>

#include "client/assets/asset_system.h"
#include "client/assets/patch/patch_manifest.h"
#include "client/assets/res_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/settings.h"
#include "client/core/singletons.h"
#include "client/shell/game.h"
#include "client/shell/game_frames.h"
#include "engine/assets/bundle.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"
#include "tests/test_folder.h"

namespace client {

// A fresh client for each test, with the sample's settings, on a package and a persistent folder of its
// own.
class ClientTest : protected TestFolder, public EngineTest {
 protected:
  ClientTest() {
    [[maybe_unused]] static const bool once = [] {
      engine::Loop::atEnd([] {
        Singletons::ForgetAll();
        Vorn::Res::AssetSystem::Reset();
      });
      return true;
    }();
    Settings::Load("content/settings.json");
    engine::device().packageFolder = engine::device().dataFolder = folder + "/package";
    engine::device().persistentFolder = folder + "/data";
  }

  // A file of the package; built-in resources lie below "resources/".
  void Write(const std::string& path, std::string_view content) {
    std::filesystem::path file = folder + "/package/" + path;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << content;
  }

  static void Run(const std::string& lua) { LuaManager::Instance()->LoadString(lua); }
  // Reads a variable of the rules.
  template <class T = std::string>
  static T Global(const std::string& name) {
    return LuaManager::Instance()->GetLuaGlobalTable<T>(name);
  }

  // The asset system on the package's loose files. From here on each frame of the engine runs the modules, too.
  void StartResourceMode() {
    Vorn::Res::AssetSystem::Initialize("", Vorn::Res::EAssetLoadMode::ResourceMode,
                                       ResDefine::Default_HD, New<AssetsDecrypter>());
    RunModules();
  }
  // Runs the modules, as the client's start does.
  static void RunModules() {
    engine::createKept("Frames")->add<GameFrames>();
    Game::Instance()->RegisterModuleAndRun(ResManager::Instance());
  }

  // Writes one bundle of the package.
  void WriteBundle(const std::string& path, const std::vector<engine::Bundle::Source>& files) {
    Write(path, std::string(ResDefine::AssetOffsetCrypt, '#') +
                    engine::toText(engine::Bundle::pack(files)));
  }
  // Starts the asset system with a package of bundles, among them those that every start opens.
  void StartBundleMode() {
    Settings::Set("luaKey", "12345678901234567890123456789012");
    auto manifest = New<Vorn::Res::Patch::PatchManifest>();
    auto add = [&](const std::string& path, const std::string& asset, const std::string& type) {
      auto element = New<Vorn::Res::Patch::PatchElement>();
      element->path = path;
      element->addr = path + ".ua";
      manifest->ElementList.push_back(element);
      WriteBundle(element->addr,
                  {{asset + ".asset", engine::toBytes("{\"class\": \"" + type + "\"}")}});
    };
    add("shader/shader", "__ab_svc", "ShaderVariants");
    add("uiv2/font/textsetting/text settings", "Text Settings", "TextSettings");
    add("pipeline/standard", "standard", "PipelineAsset");
    Vorn::Res::Patch::PatchManifest::Serialize(folder + "/package/PatchManifest.bytes", manifest,
                                               false);
    Vorn::Res::AssetSystem::Initialize("", Vorn::Res::EAssetLoadMode::BundleMode,
                                       ResDefine::Default_HD, New<AssetsDecrypter>());
    RunModules();
    while (!Vorn::Res::AssetSystem::IsAllLoaderDone() || !Vorn::Res::AssetSystem::Initialized()) {
      engine.step(0.1);
    }
  }
};

}  // namespace client
