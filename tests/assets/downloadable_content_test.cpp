/*
 * Checks the groups of files that a player downloads during the game instead of with an update. A
 * test describes its groups in packing.json, publishes them with Release, starts the game and
 * brings it up to date, which also tells the client the server's address; then DownloadDLC fetches
 * a group and Heard waits for its end. The server can be made to answer slowly, wrongly or not at
 * all. Other tests ask for assets before their group is there and check that maps, models,
 * materials and music arrive afterwards without being asked for again.
 */
#include "client/assets/patch/dlc_downloader_manager.h"

#include <gmock/gmock.h>

#include "client/city/buildings/hung_assets.h"
#include "client/city/wall/wall_piece.h"
#include "client/core/lua_event_key.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/scene/worn.h"
#include "client/shell/game.h"
#include "engine/assets/template.h"
#include "engine/base/pool.h"
#include "engine/graphics/renderer.h"
#include "tests/assets/release_test.h"

namespace client {
namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using Vorn::Res::Patch::DLCDownloaderManager;
using Vorn::Res::Patch::EDownloaderStates;
using Vorn::Res::Patch::PatchDownloader;
using Vorn::Res::Patch::PatchElement;
using Vorn::Res::Patch::PatchManager;

// By default one group holds three maps of about 1 << 18 = 262144 bytes, together 0.75 MB. A map's
// text begins with its name, by which the tests recognise it. A test that wants other groups
// writes packing.json anew before it calls Release, since the release is made from that file.
class DownloadableContentTest : public ReleaseTest {
 protected:
  DownloadableContentTest() {
    UFile::CreateFile(
        content + "/packing.json",
        R"({"oneBundle": ["Shader/Shader"], "downloadable": [["Maps/Desert", "Maps/Sand", "Maps/Sun"]]})");
    for (const char* map : {"Desert", "Sand", "Sun"})
      Save(std::string("Maps/") + map + ".txt", map + Long(1 << 18));
  }
  void StartGame() { Start(1); }
  // Starts a game that lacks one asset, which will be asked for.
  void StartWithout(const std::string& path) {
    Release(1);
    StartGame();
    EXPECT_EQ(Update(1), "game");
    engine.expectError("没有找到资源 " + path);
    engine.expectError("no such file");
  }
  // Asks for the map of the sun, which is missing. Whoever takes no missing one hears of it later all the same.
  void AskTooEarly() {
    // The callback answers whether it takes what came. It refuses a missing map, so the wish stays
    // open and came changes to "there" once the group has been downloaded.
    early.LoadUnpaced("Maps/Sun", owner.get(), [this](const Ref<engine::TextAsset>& map) {
      came = map ? "there" : "missing";
      return static_cast<bool>(map);
    });
    StepUntil([this] { return !came.empty(); });
    EXPECT_EQ(came, "missing");
  }
  static Ref<DLCDownloaderManager> Groups() { return DLCDownloaderManager::Instance(); }
  // Waits for all groups and answers what the rules heard.
  std::string Heard() {
    // A group leaves this list when it ends, with success or without. The events are emptied after
    // reading, so the next call answers just what has been heard since.
    StepUntil([] { return Groups()->dlcLoaderLists.empty(); });
    std::string events = Global("events");
    LuaManager::Instance()->LoadString("events = ''");
    return events;
  }

  Ref<Object> owner = New<Object>();
  HeldAsset early;
  std::string came;
};

}  // namespace

TEST_F(DownloadableContentTest, ComesByGroupAndOnlyWhatIsMissing) {
  engine.expectError("nobody knows from where to download Maps/Desert");
  engine.expectError("No downloadable group begins with Maps/Sky");
  auto manifest = Release(1);
  StartGame();
  EXPECT_FALSE(Groups()->DownloadDLC("Maps/Desert"));  // nobody has told the address of the server
  EXPECT_EQ(Update(1), "game");
  // The case of the letters doesn't matter in the name of a group.
  EXPECT_NEAR(Groups()->GetDLCSize("MAPS/desert"), 0.75f, 0.001f);
  EXPECT_FALSE(Vorn::Res::AssetSystem::CheckAssetExist("maps/desert"));
  EXPECT_FALSE(Groups()->DownloadDLC("Maps/Sky"));
  EXPECT_FALSE(Groups()->DownloadDLC("UIV2/UIPanel/UILoading"));  // which every player has

  // The second file is damaged: the first stays, and the third waits for the next try.
  const std::string second = "DLC/" + manifest->Elements.at("maps/sand")->addr;
  // Just this file is spoiled, so the first one of the group arrives whole.
  server.fault(second, Fault::OtherBytes);
  engine.expectError("效验DLC 文件失败，MAPS/Desert 1");
  // One known name is enough for true, though Maps/Sky begins no group.
  EXPECT_TRUE(Groups()->DownLoadDLCS({"MAPS/Desert", "Maps/Sky"}));
  // A group that is being downloaded can't be started a second time.
  EXPECT_FALSE(Groups()->DownloadDLC("MAPS/Desert"));
  // The rules hear 9500 for a failure, 9502 for progress and 9501 for a finished group, with the
  // name as the caller wrote it.
  EXPECT_THAT(Heard(), EndsWith("9500 MAPS/Desert; "));
  // The first file and the damaged second one were requested, the third wasn't.
  EXPECT_EQ(server.requests().size(), 2u);
  server.heal();
  server.fault(second, Fault::Status, 404);
  engine.expectError("下载DLC 文件失败，Maps/Desert 1");
  EXPECT_TRUE(Groups()->DownloadDLC("Maps/Desert"));
  EXPECT_EQ(Heard(), "9500 Maps/Desert; ");
  server.heal();
  // One of the three files is there, so two times 0.25 MB are left.
  EXPECT_NEAR(Groups()->GetDLCesSize({"Maps/Desert"}), 0.5f, 0.001f);
  EXPECT_TRUE(Groups()->DownloadDLC("Maps/Desert"));
  // Two files were missing: each reports progress, the group does so once more, and then comes its
  // end.
  EXPECT_EQ(Heard(), "9502 Maps/Desert; 9502 Maps/Desert; 9502 Maps/Desert; 9501 Maps/Desert; ");
  // Two requests at the first try, one at the second, which ended with the 404, and two at the
  // last make five. The first map was never fetched again.
  EXPECT_EQ(server.requests().size(), 5u);
  EXPECT_EQ(Groups()->GetDLCSize("Maps/Desert"), 0);
  EXPECT_FALSE(Groups()->DownloadDLC("Maps/Desert"));
  EXPECT_EQ(Load("Maps/Sun").substr(0, 3), "Sun");

  // Files on disk count even without this record of them.
  UFile::DeleteFile(Sandbox("CacheH.bytes"));
  Restart(1);
  EXPECT_EQ(Groups()->GetDLCSize("Maps/Desert"), 0);
  EXPECT_EQ(Load("Maps/Sun").substr(0, 3), "Sun");
}

TEST_F(DownloadableContentTest, WhoWantedItTooEarlyGetsItLaterAndKeepsItFromNobody) {
  StartWithout("maps/sun");
  AskTooEarly();
  EXPECT_TRUE(Groups()->DownloadDLC("Maps/Desert"));
  Heard();
  StepUntil([&] { return came == "there"; });
  // The early wish has its map by now and still holds it, which must not keep others from loading
  // the same file.
  EXPECT_EQ(Load("Maps/Sun").substr(0, 3), "Sun");
  // The path of a loose file may have an extension.
  EXPECT_EQ(Load("Maps/Sun.txt").substr(0, 3), "Sun");
}

TEST_F(DownloadableContentTest, WhatWantsAMissingModelShowsItOnceItIsDownloaded) {
  UFile::CreateFile(content + "/packing.json",
                    R"({"oneBundle": ["Shader/Shader"], "downloadable": [["Hats/Cap"]]})");
  Save("Hats/Cap.asset", R"({"class": "Template", "name": "cap"})");
  StartWithout("hats/cap");
  Ref<engine::SceneObject> head = engine::createObject("head");
  Worn hat, former;
  auto wear = [&](Worn& cap) {
    cap.Wear("Hats/Cap", head->transform(), owner.get(), [] {});
    engine.steps(20);
    return static_cast<bool>(cap.Model());
  };
  EXPECT_FALSE(wear(hat));
  EXPECT_FALSE(wear(hat));  // a missing model isn't asked for twice
  EXPECT_FALSE(wear(former));
  // Whoever takes the hat off before the download gives up the wish, so no model may appear here
  // later.
  former.TakeOff();
  int shown = 0;
  auto scaffolds = New<HungAssets>();
  auto show = [&](const Ref<engine::SceneObject>&) { ++shown; };
  scaffolds->Show("cap", "Hats/Cap", head->transform(), {}, {owner, show});
  auto wall = New<WallPiece>("Hats/Cap");
  // The scaffold adds 1 and the wall 10, so the 11 below means that both came exactly once. A
  // missing piece adds nothing.
  wall->Load({owner, [&](const Ref<engine::Template>& piece) { shown += piece ? 10 : 0; }});
  engine.steps(20);
  EXPECT_EQ(shown, 0);
  // The wall doesn't count as loading while its model is missing, though it still gets the model
  // later.
  EXPECT_FALSE(wall->IsLoading());
  EXPECT_TRUE(Groups()->DownloadDLC("Hats/Cap"));
  Heard();
  engine.steps(20);
  EXPECT_EQ(shown, 11);
  EXPECT_TRUE(hat.Model());
  EXPECT_FALSE(former.Model());
}

TEST_F(DownloadableContentTest, WhatStandsHasItsLookOnceThatIsDownloaded) {
  UFile::CreateFile(
      content + "/packing.json",
      R"({"oneBundle": ["Shader/Shader"], "downloadable": [["Looks/Red", "Looks/Sky"]]})");
  Save("Looks/Red.asset", R"({"class": "Material"})");
  Save("Looks/Sky.asset", R"({"class": "Texture", "width": 4, "height": 4})");
  // Blue comes with the game but uses the texture Sky, which is in the group. So a material can be
  // there and still lack its picture.
  Save("Looks/Blue.asset",
       R"({"class": "Material", "values": [{"name": "_MainTex", "texture": "Looks/Sky"}]})");
  Save("Hats/Cap.asset", R"({"class": "Template", "components":
      [{"class": "MeshRenderer", "sharedMaterials": ["Looks/Red", "Looks/Blue"]}]})");
  StartWithout("looks/");
  HeldAsset held;
  Ref<engine::MeshRenderer> cap;
  held.Load("Hats/Cap", owner.get(), [&](const Ref<engine::Template>& model) {
    cap = engine::copy(model)->get<engine::MeshRenderer>();
    return true;
  });
  engine.steps(20);
  auto copied = [&] { return engine::copy(cap->object())->get<engine::MeshRenderer>(); };
  // Both copies are made before the download. The pooled one has to get the missing look like its
  // original, the painted one has its own material and must keep it.
  Ref<engine::MeshRenderer> pooled = copied(), painted = copied();
  auto paint = New<engine::Material>();
  painted->setSharedMaterial(paint);
  EXPECT_FALSE(cap->sharedMaterial());
  EXPECT_TRUE(Groups()->DownloadDLC("Looks/Red"));
  Heard();
  engine.steps(20);
  // The third one is copied after the download and has to be complete from the start.
  for (const auto& one : {cap, pooled, copied()}) {
    EXPECT_TRUE(one->sharedMaterial());
    EXPECT_TRUE(one->sharedMaterials.at(1)->mainTexture());
  }
  EXPECT_EQ(painted->sharedMaterial(), paint);
}

TEST_F(DownloadableContentTest, AGroupMayBeTheBundleOfAFolder) {
  // The folder Maps is both one bundle and one group, so its assets come in a single file and are
  // found by their own paths inside it.
  UFile::CreateFile(content + "/packing.json",
                    R"({"oneBundle": ["Shader/Shader", "Maps"], "downloadable": [["Maps"]]})");
  StartWithout("maps");
  AskTooEarly();
  EXPECT_FALSE(Vorn::Res::AssetSystem::CheckAssetExist("maps/sun"));
  EXPECT_TRUE(Groups()->DownloadDLC("Maps"));
  Heard();
  StepUntil([&] { return came == "there"; });
  EXPECT_TRUE(Vorn::Res::AssetSystem::CheckAssetExist("maps/sun"));
  // Having the bundle doesn't make each path below the folder exist.
  EXPECT_FALSE(Vorn::Res::AssetSystem::CheckAssetExist("maps/moon"));
}

TEST_F(DownloadableContentTest, MusicThatIsStillWantedBeginsOnceItIsDownloaded) {
  UFile::CreateFile(content + "/packing.json",
                    R"({"oneBundle": ["Shader/Shader"], "downloadable": [["Sound/Song"]]})");
  Save("Sound/Song.asset", R"({"class": "AudioClip", "length": 60})");
  StartWithout("sound/song");
  Ref<AudioManager> sounds = AudioManager::Instance();
  sounds->PlayMusic("Sound/Song", true, none);
  sounds->PlayAmbient("Sound/Song", true);
  auto mill = engine::createObject("mill")->add<engine::AudioSource>();
  auto finger = engine::createObject("finger")->add<engine::AudioSource>();
  sounds->PlayLoopSound(mill, "Sound/Song");
  sounds->PlaySound(finger, "Sound/Song", EAudioLayer::Sound);
  engine.steps(20);
  // This ends the wish for the ambient sound before the download begins, so it has to stay silent
  // although the clip arrives.
  sounds->Stop(EAudioLayer::Ambient, false);
  EXPECT_TRUE(Groups()->DownloadDLC("Sound/Song"));
  Heard();
  engine.steps(20);
  auto plays = [](const std::string& layer) {
    return engine::findObject("[AudioManager]/" + layer)->get<engine::AudioSource>()->playing();
  };
  EXPECT_TRUE(plays("Music"));
  EXPECT_FALSE(plays("Ambient"));
  EXPECT_TRUE(mill->playing());
  EXPECT_FALSE(finger->playing());  // the sound comes too late to be played
}

TEST_F(DownloadableContentTest, AGroupComesToItsEndOnceThoughItHasSeveralFiles) {
  Release(1);
  StartGame();
  EXPECT_EQ(Update(1), "game");
  std::vector<float> shares;
  // The handler refers to the local list of shares, so the former one has to be put back before
  // the test ends.
  auto hear =
      std::exchange(LuaManager::Instance()->FunHandleSpecialEvent, [&](int id, const Args& values) {
        if (id == LuaEventKey::DownloadDLCProcess) shares.push_back(values.Get<float>(1));
      });
  EXPECT_TRUE(Groups()->DownloadDLC("Maps/Desert"));
  Heard();
  LuaManager::Instance()->FunHandleSpecialEvent = hear;
  // The share may stay the same from one event to the next but never falls.
  EXPECT_TRUE(std::ranges::is_sorted(shares)) << testing::PrintToString(shares);
  EXPECT_EQ(std::ranges::count(shares, 1), 2) << "for the last file, and for the group";
}

TEST_F(DownloadableContentTest, RulesThatFailToHearOfAGroupGetItAllTheSame) {
  Release(1);
  StartGame();
  EXPECT_EQ(Update(1), "game");
  auto hear = std::exchange(LuaManager::Instance()->FunHandleSpecialEvent,
                            [](int, const auto&) { throw std::runtime_error("the rules fail"); });
  engine.expectError("the rules fail");
  server.fault(".ua", Fault::Status, 404);
  engine.expectError("下载DLC 文件失败，Maps/Desert 1");
  // The first round fails with the 404, then the server is healed and the second succeeds. In
  // both, the handler throws while it is told of the group, and this must not stop the group from
  // ending.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(Groups()->DownloadDLC("Maps/Desert"));
    Heard();
    server.heal();
  }
  LuaManager::Instance()->FunHandleSpecialEvent = hear;
  EXPECT_EQ(Load("Maps/Sun").substr(0, 3), "Sun");
}

TEST_F(DownloadableContentTest, TheRulesMayTryAgainAsSoonAsTheyHearOfAFailure) {
  Release(1);
  StartGame();
  EXPECT_EQ(Update(1), "game");
  // The handler starts the group again from within the event of its failure. As a running group is
  // refused, the failed one has to be off the list before the rules hear of it.
  LuaManager::Instance()->LoadString(R"(
    local groups = Client.Vorn.Res.Patch.DLCDownloaderManager.Instance
    Client.LuaManager.Instance.FunHandleSpecialEvent = function(id, values)
      if id == Client.LuaEventKey.DownloadDLCFail then groups:DownloadDLC(values[1]) end
    end
  )");
  // The fault applies to one request, so the second try goes through.
  server.fault(".ua", Fault::Status, 404, 1);
  engine.expectError("下载DLC 文件失败，Maps/Desert 1");
  EXPECT_TRUE(Groups()->DownloadDLC("Maps/Desert"));
  Heard();
  EXPECT_EQ(Load("Maps/Sun").substr(0, 3), "Sun");
}

TEST_F(DownloadableContentTest, GroupsMayShareFilesAndFoldersHaveAnyName) {
  // Unless it is escaped, # ends the path in an address, and the space and the letter beyond ASCII
  // need escaping as well.
  for (const char* map : {"North", "South"}) Save(std::string("Big #1 城/") + map + ".txt", map);
  UFile::CreateFile(content + "/packing.json", R"({"oneBundle": ["Shader/Shader"],
      "downloadable": [["Big #1 城/North", "Maps/Desert"], ["Big #1 城/South", "Maps/Desert"]]})");
  Release(1);
  StartGame();
  EXPECT_EQ(Update(1), "game");
  // Slow answers keep both groups busy at the same time, while both want Maps/Desert.
  server.fault(".ua", Fault::Slow, 50);
  Groups()->DownLoadDLCS({"Big #1 城/North", "Big #1 城/South"});
  EXPECT_THAT(Heard(), Not(HasSubstr("9500 ")));
  // After a new start the files have to be found on the disk under their unusual names.
  Restart(1);
  EXPECT_EQ(Load("Big #1 城/North") + Load("Big #1 城/South") + Load("Maps/Desert").substr(0, 6),
            "NorthSouthDesert");
}

// If a finished group ended the update, the player would enter the game without the other files.
TEST_F(DownloadableContentTest, AFinishedGroupDoesNotFinishAnUpdate) {
  Release(1);
  Save("Data/New.txt", "new");
  Release(2);
  StartGame();
  server.fault("Default_HD.zip", Fault::Status, 500);
  engine.expectError("HTTP status 500");
  EXPECT_EQ(Update(2), "faildownloadfail");
  EXPECT_TRUE(Groups()->DownloadDLC("Maps/Desert"));
  EXPECT_THAT(Heard(), EndsWith("9501 Maps/Desert; "));
  EXPECT_EQ(Groups()->GetDLCSize("Maps/Desert"), 0);
  // The group is complete, but the version stays behind until the archive of the failed update is
  // there too.
  EXPECT_NE(PatchManager::Instance()->LocalResourceVersion(), 2);
  server.heal();
  EXPECT_EQ(TryAgain(2), "game");
  EXPECT_EQ(PatchManager::Instance()->LocalResourceVersion(), 2);
  EXPECT_EQ(Load("Data/New"), "new");
}

TEST_F(DownloadableContentTest, WhatIsNoLongerOptionalComesWithTheUpdate) {
  Release(1);
  Save("Data/New.txt", "new");
  Release(2);
  // Without groups in release 3 the maps belong to what each player needs. They haven't changed
  // since release 1, so a mere comparison of contents would leave them out.
  UFile::CreateFile(content + "/packing.json", "{}");
  Release(3);
  Start(1);
  EXPECT_EQ(Update(2), "game");
  EXPECT_FALSE(Vorn::Res::AssetSystem::CheckAssetExist("maps/sun"));
  Restart(1);
  EXPECT_EQ(Update(3), "game");
  EXPECT_EQ(Load("Maps/Sun").substr(0, 3), "Sun");
}

TEST_F(DownloadableContentTest, WhatStillDownloadsAtTheLoginReplacesNothingNewer) {
  Release(1);
  Save("Maps/Desert.txt", "new");
  // Release 2 has a new Desert and no group for it, so the update brings the file that the old
  // download is also about to write.
  UFile::CreateFile(content + "/packing.json", "{}");
  Release(2);
  StartGame();
  EXPECT_EQ(Update(1), "game");
  server.fault(".ua", Fault::Slow, 500);  // slow enough for the group to end after the update
  EXPECT_TRUE(Groups()->DownloadDLC("Maps/Desert"));
  // The old download has to have reached the server before the restart, or there would be nothing
  // left to come late.
  StepUntil([&] { return !server.requests().empty(); });
  Restart(1);
  EXPECT_EQ(Update(2), "game");
  // Waits for the work in the pool, so that the late file had its chance to replace the new one.
  engine::waitForPool();
  EXPECT_EQ(Load("Maps/Desert"), "new");
}

TEST_F(DownloadableContentTest, NothingIsWrittenOutsideTheDownloadFolder) {
  Release(1);
  StartGame();
  UFile::CreateFile(releases + "/network/1/evil", "evil");
  for (const char* address : {"../../../evil", "/evil", "..", ""}) {
    SCOPED_TRACE(address);
    auto element = New<PatchElement>();
    element->addr = address;
    element->ver = 1;
    // The checksum is the right one, so the download can't fail because of it and the address
    // alone has to be the reason.
    element->md5 = UFile::FileMD5(releases + "/network/1/evil");
    auto downloader =
        New<PatchDownloader>(server.address(), PatchManager::ElementList{element}, true);
    std::string failed;
    downloader->OnPatchFileDownloadFailedCallback = [&](const std::string& version) {
      failed = version;
    };
    engine.expectError("leads out of its folder: " + element->addr);
    downloader->BeginDownload();
    // No manager knows this downloader, so the test has to call its Update itself.
    StepUntil([&] {
      downloader->Update();
      return downloader->IsDone();
    });
    EXPECT_EQ(failed, "1");
  }
  // The addresses are refused before anything is asked of the server.
  EXPECT_TRUE(server.requests().empty());
}

}  // namespace client
