#pragma once
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "client/assets/asset_system.h"
#include "client/assets/patch_manifest.h"
#include "client/core/settings.h"
#include "client/core/singletons.h"
#include "engine/bundle.h"
#include "engine/device.h"
#include "engine/loop.h"
#include "tests/engine_fixture.h"

namespace client {

// A fresh client for each test, with the sample's settings, on a package and a persistent folder of its
// own.
class ClientTest : public EngineTest {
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
    std::filesystem::remove_all(folder);
    engine::device().packageFolder = engine::device().dataFolder = folder + "/package";
    engine::device().persistentFolder = folder + "/data";
  }
  ~ClientTest() override {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }

  // A file of the package; built-in resources lie below "resources/".
  void Write(const std::string& path, std::string_view content) {
    std::filesystem::path file = folder + "/package/" + path;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << content;
  }

  // One bundle of the package.
  void WriteBundle(const std::string& path, const std::vector<engine::Bundle::Source>& files) {
    Write(path, std::string(ResDefine::AssetOffsetCrypt, '#') +
                    engine::toText(engine::Bundle::pack(files)));
  }
  // The asset system with a package of bundles; it has those that every start opens.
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
    while (!Vorn::Res::AssetSystem::IsAllLoaderDone() || !Vorn::Res::AssetSystem::Initialized()) {
      engine.step(0.1);
      Vorn::Res::AssetSystem::UpdatePoll();
    }
  }

  const std::string folder = testing::TempDir() + "client_test_" + std::to_string(getpid());
};

}  // namespace client
