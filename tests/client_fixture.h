#pragma once
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "client/assets/asset_system.h"
#include "client/core/settings.h"
#include "client/core/singletons.h"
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

  const std::string folder = testing::TempDir() + "client_test_" + std::to_string(getpid());
};

}  // namespace client
