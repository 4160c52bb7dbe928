/*
 * Checks what the packer writes as a release, and that a client can load it. Save changes the
 * content, Release packs it as version 1.0.n, and Start and Update run a client on the result. A
 * release builds on those written before it, so the order of calls within a test matters. News
 * shows the effect of this: it lists the bundles whose version in the manifest is the number just
 * packed.
 */
#include <gmock/gmock.h>

#include "tests/assets/release_test.h"

namespace client {
namespace {

class PackerTest : public ReleaseTest {
 protected:
  // The bundles that a release brings anew.
  std::string News(int number) {
    std::string news;
    auto manifest = Release(number);
    for (const auto& element : manifest->ElementList) {
      // An unchanged bundle keeps the version of the release that packed it, so a release without
      // changes gives an empty string.
      if (element->ver == number) news += element->path + " ";
    }
    return news;
  }
  static std::string Require(const std::string& name) {
    return LuaManager::Instance()
        ->LoadString("return require('" + name + "')")
        ->Get<std::string>(0);
  }
};

}  // namespace

TEST_F(PackerTest, MarksWhatIsNewInARelease) {
  Save("Rules/Castle.lua", "return 'castle'");
  Save("Rules/Army.lua", "return 'army'");
  Save("UI/Icon.txt", "icon");
  News(1);
  EXPECT_EQ(News(2), "");
  Save("Rules/Army.lua", "return 'larger army'");
  Save("Rules/Sea.lua", "return 'sea'");
  Save("UI/Icon.txt", "other icon");
  EXPECT_EQ(News(3), "ui/icon luabyte/rules/army luabyte/rules/sea ");
  // Assets that a later application has on its own stay in a bundle of their own.
  Save("Rules/Army.lua", "return 'army'");
  // This text equals that of release 1 but differs from release 3, on which release 4 builds, so
  // the bundle is new once more.
  EXPECT_EQ(News(4), "luabyte/rules/army ");

  Start(3);
  EXPECT_EQ(Require("Rules/Army") + Require("Rules/Castle"), "larger armycastle");
  EXPECT_EQ(Update(4), "game");
  EXPECT_EQ(Require("Rules/Army") + Require("Rules/Castle"), "armycastle");
}

TEST_F(PackerTest, ChunksOfTheSameNameStayApart) {
  Save("City/Init.lua", "return 'city'");
  Save("World/Init.lua", "return 'world'");
  Release(1);
  Start(1);
  EXPECT_EQ(Require("City/Init") + Require("World/Init"), "cityworld");
}

TEST_F(PackerTest, AssetsBringWhatTheyReferTo) {
  // The list writes one path in lower case, one with its extension, and names the shop itself. The
  // manifest has the first two in one common form and leaves the reference to itself out.
  Save("UI/Shop.asset",
       R"({"class": "ShaderVariants", "shaders": ["ui/font", "UI/Frame.txt", "Shop"]})");
  Save("UI/Login.asset", R"({"class": "ShaderVariants", "shaders": ["UI/Shop"]})");
  Save("UI/Font.txt", "font");
  Save("UI/Frame.txt", "frame");
  auto manifest = Release(1);
  EXPECT_EQ(manifest->GetDirectDependencies("ui/shop"),
            (std::vector<std::string>{"ui/font", "ui/frame"}));
  // This bundle stays open while an update takes all others away.
  EXPECT_TRUE(manifest->GetDirectDependencies("ui/login").empty());
  Start(1);
  auto login = New<Vorn::Res::AssetReference>("UI/Login", none);
  auto bundle = refCast<engine::Bundle>(login->LoadAssetSync("Login", false, true)->AssetObject());
  // The four are Login, Shop, and the Font and Frame that Shop needs. They lie in this one bundle,
  // which is why it names no dependencies.
  EXPECT_EQ(bundle->names().size(), 4u);
  login->Release();
}

TEST_F(PackerTest, WhatLiesInTheBundleOfAFolderIsFoundByItsPath) {
  Save("Icons/Swords/First.txt", "sword");
  Save("Icons/Shields/First.txt", "shield");
  UFile::CreateFile(content + "/packing.json", R"({"oneBundle": ["Shader/Shader", "Icons"]})");
  Release(1);
  Start(1);
  // Both files are called First and share a bundle, so the name alone can't tell them apart.
  EXPECT_EQ(Load("Icons/Swords/First") + Load("icons/shields/first.txt"), "swordshield");
}

TEST_F(PackerTest, LeavesAReleaseAloneThatPlayersMayHave) {
  Release(1);
  auto pack = std::filesystem::last_write_time(Pack(1));
  Release(3);
  // Release 1 is refused although it is no longer the newest. The write time below shows that the
  // refusal left its pack untouched.
  for (int number : {1, 3}) EXPECT_THROW(Release(number), engine::Error);
  EXPECT_EQ(std::filesystem::last_write_time(Pack(1)), pack);
}

TEST_F(PackerTest, AVersionIsItsThreeNumbers) {
  packer::Release(content, releases, "1.0.03").write();
  EXPECT_EQ(News(4), "");  // release 4 builds on release 3, which was written as 1.0.03
  for (const char* version : {"1.0", "1.0.x", "1..5", "1.0.5.6", "1.0.-5"}) {
    EXPECT_THROW(packer::Release(content, releases, version), engine::Error) << version;
  }
}

TEST_F(PackerTest, NamesTheMistakesOfTheContent) {
  struct Case {
    const char *file, *text, *problem;
  };
  // Save writes below Works/Resources, so ../../packing.json is the one at the top of the content
  // folder.
  for (auto [file, text, problem] : std::initializer_list<Case>{
           {"Game/Shop.lua", "return {", "Game/Shop.lua:1: "},
           {"UI/Shop.asset", "{", "UI/Shop.asset: "},
           {"UI/Shop.asset", "{}", "names no class"},
           {"UI/Shop.asset", R"({"class": "ShaderVariants", "shaders": ["UI/Bag"]})",
            "ui/bag needs itself"},
           {"../../packing.json", R"({"downloadable": [["Maps/None"]]})", "there is no Maps/None"},
           {"../../packing.json", R"({"downloadable": [["UI"]]})", "UI is a folder"},
           {"../../packing.json", R"({"downloadable": [["UI/Bag.asset"]]})", "comes as ui/bag"},
           {"../../packing.json", R"({"oneBundle": ["UI/None"]})", "there is no folder UI/None"},
           {"../../packing.json", R"({"oneBundel": ["UI"]})", "packing.json: unknown oneBundel"},
           {"../../packing.json", R"({"downloadable": 1})",
            "packing.json: downloadable: not a list"},
       }) {
    SCOPED_TRACE(problem);
    Save("UI/Bag.asset", R"({"class": "ShaderVariants", "shaders": ["UI/Shop"]})");
    Save(file, text);
    try {
      // Every round packs number 1 again. A release can't be written twice, so this works only
      // because a failed try leaves none behind.
      Release(1);
      ADD_FAILURE() << "It was packed";
    } catch (const engine::Error& failure) {
      EXPECT_THAT(failure.what(), testing::HasSubstr(problem));
    }
    // Makes both files valid again, since a mistake left in them could be reported in place of the
    // next one. packing.json needs no such step: the cases that break it come last, and each
    // overwrites it.
    Save("UI/Shop.asset", R"({"class": "ShaderVariants"})");
    Save("Game/Shop.lua", "");
  }
}

}  // namespace client
