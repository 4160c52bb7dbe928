/*
 * Runs whole updates of a client against the content server and checks what it loads afterwards,
 * which requests it made and what lies in its sandbox. An update goes from the login through
 * CheckResUpdate and UpdateRes back to the login, and then into the game. Packs gather in
 * versiondata/downloadCache, the installed files lie in versiondata, and PatchManifest.bytes and
 * CacheH.bytes hold the stored list and the record of downloads. The tests disturb this path with
 * bad answers, full disks, kills, damaged files, pauses and failing rules. Many count requests
 * exactly, so a needless download fails them too.
 */
#include <sys/resource.h>
#include <sys/wait.h>

#include <csignal>
#include <future>

#include "client/assets/patch/file_packer.h"
#include "client/assets/patch/patch_manager.h"
#include "client/core/crypt.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/text/json_helper.h"
#include "client/core/uplayer_prefs.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/ui/widgets/atlas/dynamic_image.h"
#include "engine/base/pool.h"
#include "engine/pipeline/pipeline_asset.h"
#include "tests/assets/release_test.h"

namespace client {
namespace {

using UpdateTest = ReleaseTest;

// The texts of the dialog for the two stages at which an update can stop: while it fetches the
// list of files, and while it fetches or installs the files.
const std::string noManifest = "downloadpatchmanifestfail", noFiles = "faildownloadfail";

// While this object lives no file can become larger, as on a full disk.
class FullDisk {
 public:
  // The limit is in bytes and holds for each file by itself, not for their sum.
  explicit FullDisk(rlim_t limit) {
    // A write beyond the limit raises this signal, which would end the process. While it is
    // ignored the write fails with an error, as on a full disk. It stays ignored after the object
    // is gone.
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before_);
    // Only the soft limit is lowered. A process without special rights can't raise its hard limit
    // again, so the destructor couldn't restore it.
    rlimit full{limit, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before_); }

 private:
  rlimit before_;
};

// The phone shows something else for a while, such as the publisher's login page.
void LookAway() {
  engine::Loop::pause(true);
  engine::Time::advanceReal(20);
  engine::Loop::pause(false);
}

}  // namespace

TEST_F(UpdateTest, BringsWhatHasChangedAndNothingElse) {
  Save("Data/Same.txt", "same");
  Save("Data/Old.txt", "one");
  Release(1);
  Save("Data/Old.txt", "two");
  Release(2);
  const std::string fresh = Long(200000);
  Save("Data/New.txt", fresh);
  Release(3);
  Start(1);
  EXPECT_EQ(Load("Data/Old"), "one");
  EXPECT_EQ(Update(3), "game");
  EXPECT_TRUE(UPlayerPrefs::GetBool("hot update", false));  // the old rules were told of the update
  StepUntil([] { return static_cast<bool>(engine::PipelineAsset::graphics()); });
  EXPECT_EQ(ResManager::Instance()->GetApplicationVersion(), "1.0.3");
  // Compared inside EXPECT_TRUE so that a failure doesn't print 200000 characters.
  EXPECT_TRUE(Load("Data/Same") + Load("Data/Old") + Load("Data/New") == "sametwo" + fresh);
  // Version 3 needs the packs of 2 and 3, since Old last changed in 2 and New came in 3. Each is
  // asked for from byte 0 because nothing of it was there yet.
  EXPECT_EQ(server.requests(),
            (std::vector<std::string>{"GET /Android/1/0/3/PatchManifest.bytes",
                                      "GET /Android/1/0/2/Default_HD.zip bytes=0-",
                                      "GET /Android/1/0/3/Default_HD.zip bytes=0-"}));
  Restart(1);
  // The application is still that of version 1, but what it downloaded is in use from the start,
  // before any check for updates.
  EXPECT_EQ(Load("Data/Old"), "two");
  EXPECT_EQ(Update(3), "game");
  // The count is still that of the first update: neither the list nor a pack was fetched again.
  EXPECT_EQ(server.requests().size(), 3u);
}

TEST_F(UpdateTest, AVersionThatHasLostItsUpdateScreenIsUpdatedUnseen) {
  std::filesystem::remove(content + "/Works/Resources/UIV2/UIPanel/UILoading.asset");
  ReleaseOneAndTwo();
  // Neither release has the panel, since it was removed before both were packed. The update has to
  // go on after this error.
  engine.expectError("uiloading");
  Start(1);
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Load("Data/A"), "two");
}

TEST_F(UpdateTest, SoundsGoThroughTheNewMixers) {
  for (const char* volume : {"0.5", "0.25"}) {
    Save("Sound/Mixer.asset", std::string(R"({"class": "Mixer", "groups": ["Master"], "snapshots": [
        {"name": "Quiet", "levels": [{"group": "Master", "volume": )") +
                                  volume + "}]}]}");
    Release(volume == std::string("0.5") ? 1 : 2);
  }
  Start(1);
  auto mix = [] {
    AudioManager::Instance()->ChangeMixerSnapshot("Sound/Mixer", "Quiet", 0);
    return AudioManager::Instance()->GetMixerSnapshot("Sound/Mixer");
  };
  EXPECT_EQ(mix(), "Quiet");
  EXPECT_EQ(Update(2), "game");
  // Both mixers have the same path and the same snapshot name, so the name must be found again
  // after the update has replaced the mixer.
  EXPECT_EQ(mix(), "Quiet");
}

TEST_F(UpdateTest, PicturesOfTheLoginAreNewToo) {
  Save("Data/Coin.asset", R"({"class": "Texture", "width": 64, "height": 64})");
  Release(1);
  Save("Data/Coin.asset", R"({"class": "Texture", "width": 32, "height": 32})");
  Release(2);
  Start(1);
  // The width of the picture's part of the atlas. Nobody gives that part back.
  auto width = [&] {
    auto image = engine::createObject("Icon")->add<DOvezu::DynamicImage>();
    image->SetImage("Data/Coin");
    for (int frame = 0; frame < 20; ++frame) engine.step(0.1);
    // The visible part is two pixels narrower than the picture. For a width of 64 the atlas gives
    // 62 / 1024, and 62 + 2 is 64 again.
    float part = image->uvRect().width;
    engine::destroyNow(image->object());
    return part * 1024 + 2;
  };
  EXPECT_EQ(width(), 64);
  EXPECT_EQ(Update(2), "game");
  // The first picture was never given back to the atlas, so an atlas that outlived the update
  // would still answer 64.
  EXPECT_EQ(width(), 32);
}

TEST_F(UpdateTest, TellsThePlayerOfEveryBrokenDownloadAndTheNextTryWorks) {
  const char *manifest = "PatchManifest.bytes", *pack = "Default_HD.zip";
  struct Case {
    const char* file;
    // Each with its amount and how often it happens.
    std::vector<std::tuple<Fault, int, int>> faults;
    std::string seen;
    std::vector<const char*> errors;
  };
  Save("Data/Old.txt", "one");
  Release(1);
  // The long text makes the pack larger than 1000 bytes, so that a cut after 1000 falls inside it.
  Save("Data/Old.txt", "two" + Long(3000));
  Release(2);
  // The faults of a case follow one another. With {Cut, 1000, 1} and {IgnoreRange, 0, -1} the
  // first answer breaks off after 1000 bytes, and the later ones ignore which part was asked for.
  // A count of -1 lasts until the server is healed. The cases with counts that run out show that
  // several bad answers in a row are survived without a dialog.
  for (const Case& broken : std::initializer_list<Case>{
           {manifest, {{Fault::Status, 404, -1}}, noManifest, {}},
           {manifest, {{Fault::Cut, 100, -1}}, noManifest, {}},
           {manifest, {{Fault::TooLittle, 100, -1}}, noManifest, {"patch manifest: "}},
           {manifest, {{Fault::OtherBytes, 0, -1}}, noManifest, {"patch manifest: "}},
           {pack, {{Fault::Status, 500, -1}}, noFiles, {"Default_HD.zip HTTP status 500"}},
           {pack, {{Fault::Cut, 0, -1}}, noFiles, {"ResumeFileDownloader"}},
           {pack, {{Fault::Cut, 1000, 1}}, "game", {}},
           {pack, {{Fault::Cut, 1000, 1}, {Fault::IgnoreRange, 0, -1}}, "game", {}},
           {pack, {{Fault::Cut, 1000, 1}, {Fault::Cut, 0, 3}, {Fault::Page, 0, 1}}, "game", {}},
           {manifest, {{Fault::Status, 500, 2}, {Fault::Page, 0, 2}}, "game", {}},
           {pack, {{Fault::Page, 0, -1}}, noFiles, {"answers with a web page"}},
           {pack, {{Fault::Cut, 1000, 1}, {Fault::Status, 404, -1}}, noFiles, {"HTTP status 404"}},
           {pack, {{Fault::TooMuch, 10, -1}}, "game", {}},
           {pack,
            {{Fault::TooLittle, 10, -1}},
            noFiles,
            {"doesn't fit the list of files: data/old"}},
           {pack, {{Fault::OtherBytes, 0, -1}}, noFiles, {"The pack is damaged", "doesn't fit"}},
       }) {
    SCOPED_TRACE(broken.file + std::to_string(static_cast<int>(std::get<0>(broken.faults.back()))));
    Start(1);
    for (const char* error : broken.errors) engine.expectError(error);
    for (auto [fault, amount, times] : broken.faults)
      server.fault(broken.file, fault, amount, times);
    EXPECT_EQ(Update(2), broken.seen);
    // After a failed pack, loading reports the new file as not found and still answers with the
    // text of version 1. After a failed manifest the old list is in force, so no such error is
    // expected.
    if (broken.seen == noFiles) engine.expectError("没有找到资源 data/old");
    if (broken.seen != "game") {
      EXPECT_EQ(Load("Data/Old"), "one");
      server.heal();
      EXPECT_EQ(TryAgain(2), "game");
    }
    EXPECT_EQ(Load("Data/Old").substr(0, 3), "two");
    server.heal();
    Stop();
    // Each round needs a player who has downloaded nothing. Otherwise the next Start would already
    // show version 2.
    std::filesystem::remove_all(engine::device().persistentFolder);
  }
}

TEST_F(UpdateTest, GoesOnFromEveryByteOfABrokenPack) {
  Release(1);
  Save("Data/New.txt", "new");
  Release(2);
  Start(1);
  // Each answer breaks off after one byte, so each request brings the download one byte further.
  server.fault("Default_HD.zip", Fault::Cut, 1);
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Load("Data/New"), "new");
  auto size = std::filesystem::file_size(releases + "/network/Android/1/0/2/Default_HD.zip");
  // One request is for the manifest. A pack of 300 bytes would take 300 more, so 301 in all: no
  // byte is fetched twice, and however often the connection breaks, the update doesn't give up
  // while bytes arrive.
  EXPECT_EQ(server.requests().size(), 1 + size);
}

TEST_F(UpdateTest, RefusesManifestsThatCannotBeRead) {
  Release(1);
  Save("Data/New.txt", "new");
  Release(2);
  const std::string served = releases + "/network/Android/1/0/2/PatchManifest.bytes";
  const Bytes good = *UFile::ReadFile(served, FileShare::Read);
  struct Case {
    const char *password, *text;
  };
  // A wrong password, a list that breaks off, an empty file, and valid JSON that is a list where
  // an object is needed. The fixture's password is "password", so the last three can be unpacked
  // and fail only when they are read.
  for (auto [password, text] : std::initializer_list<Case>{{"other", "{}"},
                                                           {"password", "{\"ElementList\": ["},
                                                           {"password", ""},
                                                           {"password", "[]"}}) {
    SCOPED_TRACE(text);
    Start(1);
    UFile::CreateFile(folder + "/manifest", text);
    UFile::DeleteFile(served);
    // The option -j leaves the folders out of the archive, and -P sets the password. zip would add
    // to an archive that exists, so each round makes a new one under another name and moves it
    // into place.
    ASSERT_EQ(std::system(("zip -qj -P " + std::string(password) + " " + served + ".zip " + folder +
                           "/manifest && mv " + served + ".zip " + served)
                              .c_str()),
              0);
    engine.expectError("patch manifest: ");
    if (password == std::string("other")) engine.expectError("[Compression.UnzipFile]: ");
    EXPECT_EQ(Update(2), noManifest);
    // The same client must recover as soon as the server has the right file, without a restart.
    UFile::CreateFile(served, good);
    EXPECT_EQ(TryAgain(2), "game");
    EXPECT_EQ(Load("Data/New"), "new");
    Stop();
    std::filesystem::remove_all(engine::device().persistentFolder);
  }
}

TEST_F(UpdateTest, AFullDiskCostsNothingThatHasArrived) {
  Release(1);
  Save("Data/Large.txt", Long(200000));
  Release(2);
  Start(1);
  engine.expectError("Can't write");
  engine.expectError("patch cache: ");
  {
    // Random digits can't be packed below log2(10) / 8 = 0.415 of their length. The 200000 digits
    // therefore take about 83000 bytes, and the download stops at the limit of 50000.
    FullDisk disk(50000);
    EXPECT_EQ(Update(2), noFiles);
  }
  EXPECT_EQ(std::filesystem::file_size(Sandbox("versiondata/downloadCache/2")), 50000u);
  // The whole pack finds room, but not its files.
  UFile::CopyFile(Pack(2), Sandbox("versiondata/downloadCache/2"), true);
  {
    // The pack itself is complete now, but the file inside has 200000 bytes and meets the limit
    // while it is unpacked.
    FullDisk disk(50000);
    EXPECT_EQ(TryAgain(2), noFiles);
  }
  // The files find room, but not the manifest, or the record of them.
  for (const char* file : {"PatchManifest.bytes.new", "CacheH.bytes.new"}) {
    // A folder under the name of the temporary file makes the write of just this one file fail,
    // while there is room for all others.
    std::filesystem::create_directory(Sandbox(file));
    EXPECT_EQ(TryAgain(2), noFiles);
    std::filesystem::remove(Sandbox(file));
  }
  EXPECT_EQ(TryAgain(2), "game");
  EXPECT_TRUE(Load("Data/Large") == Long(200000));
  // Five tries needed no more than these, since each went on with what the ones before had stored.
  EXPECT_EQ(server.requests().size(),
            3u);  // the manifest, the pack, and a last question whether that was all
  Restart(1);
  EXPECT_TRUE(Load("Data/Large") == Long(200000));
}

TEST_F(UpdateTest, AClientThatCanRecordNothingStartsAllTheSame) {
  Release(1);
  // The folder has another one inside, so it can't be removed as an empty one could.
  std::filesystem::create_directories(Sandbox("CacheH.bytes.new/folder"));
  engine.expectError("patch cache: ");
  Start(1);
  StepUntil([] { return engine::PipelineAsset::graphics() != none; });
  EXPECT_EQ(Update(1), "game");
}

TEST_F(UpdateTest, ADamagedRecordOfDownloadsIsMadeAnewFromWhatIsThere) {
  Release(1);
  Save("Data/New.txt", "new");
  Release(2);
  Start(1);
  EXPECT_EQ(Update(2), "game");
  engine.expectError("BadJson");
  // JSON that breaks off, an empty file, a list in place of an object, and a valid object whose
  // inner text is broken JSON.
  for (const char* record : {"{", "", "[1]", "{\"dictionaryTempJson\": \"{\"}"}) {
    SCOPED_TRACE(record);
    UFile::CreateFile(Sandbox("CacheH.bytes"), record);
    const size_t before = server.requests().size();
    Restart(1);
    EXPECT_EQ(Load("Data/New"), "new");
    EXPECT_EQ(Update(2), "game");
    // The record was made from the files on the disk. A client that trusted only the record would
    // fetch the pack again here.
    EXPECT_EQ(server.requests().size(), before);
  }
}

TEST_F(UpdateTest, AfterAKillAtAnyMomentAllRecordedFilesAreWhole) {
  using namespace Vorn::Res::Patch;
  Release(1);
  std::vector<Ref<PatchManifest>> manifests;
  for (int number : {2, 3}) {
    // The sizes run from nearly nothing to about 38000 bytes, so a kill can fall into a write as
    // well as between two files. The number in front makes the same file differ between the
    // releases.
    for (int i = 0; i < 20; ++i) {
      Save("Data/" + std::to_string(i) + ".txt", std::to_string(number) + Long(i * 2000));
    }
    manifests.push_back(Release(number));
  }
  Start(1);
  std::filesystem::create_directories(Sandbox("versiondata"));
  // The child process runs this until it is killed. It installs versions 2 and 3 in turn, so files
  // are replaced all the time.
  auto saveForEver = [&] {
    // The child inherits the parent's memory, in which the record is older than what earlier
    // children have left on the disk.
    PatchManager::Instance()->_cache = PatchCache::LoadCache();
    while (true) {
      for (int i : {0, 1}) {
        Ref<PatchManager> patches = PatchManager::Instance();
        patches->SaveRemotePatchManifest(
            engine::toBytes(Vorn::Utility::JsonHelper::ObjectToJson(*manifests[i])));
        PatchManager::ElementList files = manifests[i]->ElementList;
        // Index 0 is release 2 and index 1 is release 3. Only the elements that are new in that
        // release stay, which are the ones in its pack.
        std::erase_if(files, [&](const auto& element) { return element->ver != i + 2; });
        // The files leave the record before they are overwritten and enter it again once they are
        // whole. A kill in between leaves files that the record doesn't name, but no record of a
        // broken file.
        patches->ForgetDownloadPatchFiles(files);
        FilePacker::UnPackFiles(Pack(i + 2), Sandbox("versiondata"), none, true, false);
        patches->CacheDownloadPatchFiles(files);
        patches->CacheLocalResourceVersion();
      }
    }
  };
  for (int i = 0; i < 30; ++i) {
    pid_t victim = fork();
    // The child never returns from this call. If it did, it would go on with the test as a second
    // copy.
    if (victim == 0) saveForEver();
    // The product is taken modulo 30 before the 1 is added. Since 7 and 30 share no factor, the 30
    // rounds wait 1 to 30 milliseconds, each a different time: round 1 waits 8, round 5 waits 6.
    std::this_thread::sleep_for(std::chrono::milliseconds(1 + i * 7 % 30));
    kill(victim, SIGKILL);
    waitpid(victim, nullptr, 0);
    auto record = PatchCache::LoadCache();  // a damaged one would write an error line
    for (const auto& [file, md5] : record->CachedFileHashList) {
      EXPECT_EQ(UFile::FileMD5(Sandbox("versiondata/" + file)), md5) << file;
    }
    if (auto manifest = UFile::ReadFile(Sandbox("PatchManifest.bytes"), FileShare::Read)) {
      // Both releases list the same number of files, so whichever manifest is stored must have
      // this size. One that was cut off couldn't be read or would have fewer.
      EXPECT_EQ(PatchManifest::Deserialize(*manifest, false)->ElementList.size(),
                manifests[0]->ElementList.size());
    }
  }
  Restart(1);
  EXPECT_EQ(Update(3), "game");
  for (int i = 0; i < 20; ++i) {
    EXPECT_TRUE(Load("Data/" + std::to_string(i)) == "3" + Long(i * 2000));
  }
}

TEST_F(UpdateTest, APackEndsWhereItsFilesDoThoughTheServerGoesOn) {
  ReleaseOneAndTwo();
  Start(1);
  // The server would go on for 100 MB. The limit of 1 MB below makes the update fail unless the
  // client stops reading at the end of the pack.
  server.fault("Default_HD.zip", Fault::Endless, 100 << 20);
  FullDisk disk(1 << 20);
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Load("Data/A"), "two");
}

TEST_F(UpdateTest, AnApplicationThatWasAwayGoesOnWhereItStopped) {
  Release(1);
  Save("Data/Large.txt", Long(300000));
  Release(2);
  Start(1);
  server.fault("Default_HD.zip", Fault::Slow, 100);
  Ref<Vorn::Fsm::FsmManager> states = Vorn::Fsm::FsmManager::Instance();
  states->ChangeState(State::CheckResUpdate);
  states->SendMesg("1.0.2");
  const std::string pack = Sandbox("versiondata/downloadCache/2");
  // Waits until part of the pack is on the disk, so that the pause falls into the middle of the
  // download.
  StepUntil([&] { return UFile::GetFileSize(pack) > 0; });
  engine::Loop::pause(true);
  engine::Loop::pause(false);
  server.heal();
  EXPECT_EQ(Update(2), "game");
  EXPECT_TRUE(Load("Data/Large") == Long(300000));
  // The last request asks for a later part of the pack, so the bytes from before the pause were
  // used.
  EXPECT_FALSE(server.requests().back().ends_with("bytes=0-"));
}

TEST_F(UpdateTest, APackWithOtherFilesThanTheManifestChangesNothingAndIsFetchedAfresh) {
  Save("Data/Text.txt", "one");
  Release(1);
  Save("Data/Text.txt", "two");
  const std::string text = Release(2)->Elements.at("data/text")->addr;
  const Bytes good = *UFile::ReadFile(Pack(2), FileShare::Read);
  UFile::CreateFile(folder + "/other/data/evil.ua", "evil");
  // The pack is a valid archive but lacks the file that the manifest names, and has one that the
  // manifest doesn't know.
  FilePacker::PackFiles(folder + "/other", Pack(2));
  Start(1);
  engine.expectError("versiondata/downloadCache/2 doesn't fit the list of files: data/text");
  EXPECT_EQ(Update(2), noFiles);
  engine.expectError("没有找到资源 data/text");
  EXPECT_EQ(Load("Data/Text"), "one");
  // A file that the manifest doesn't name must not reach the installed files.
  EXPECT_FALSE(UFile::Exist(Sandbox("versiondata/data/evil.ua")));
  // Now the name is right and the content is wrong, so only a check of the content itself can
  // refuse the pack.
  UFile::CreateFile(folder + "/other/" + text, "evil");
  FilePacker::PackFiles(folder + "/other", Pack(2));
  EXPECT_EQ(TryAgain(2), noFiles);
  // The client would never see this pack if it kept the refused one, as it keeps a download that
  // merely broke off.
  UFile::CreateFile(Pack(2), good);
  EXPECT_EQ(TryAgain(2), "game");
  EXPECT_EQ(Load("Data/Text"), "two");
}

TEST_F(UpdateTest, TheRulesCanLetThePlatformDownloadInTheBackground) {
  // The replacement goes in front of the other rules, so it is in force before they run.
  Save("main.lua",
       engine::toText(*UFile::ReadFile(content + "/Works/Resources/main.lua", FileShare::Read))
           .insert(0, R"(
    Client.Replace(Client.Vorn.Res.Patch.PatchDownloader, "CreateResumeDownloader", function(self, packs)
      return self:CreateBgDownloader(packs)
    end)
  )"));
  Release(1);
  Save("Data/New.txt", "new");
  Release(2);
  Save("Data/Newer.txt", Long(100000));
  Release(3);
  Start(1);
  // The folder in the name limits both faults to the pack of release 3. That of release 2 arrives
  // undisturbed.
  server.fault("3/Default_HD.zip", Fault::Cut, 1000, 1);
  server.fault("3/Default_HD.zip", Fault::Status, 404, 1);
  engine.expectError("HTTP status 404");
  engine.expectError("Default_HD.zip.3 下载失败");
  engine.expectError("bg download failed 3");
  EXPECT_EQ(Update(3), noFiles);
  // The pack was whole, but the application ended before the file got its final name.
  const std::string pack = folder + "/data/versiondata/downloadCache/Default_HD.zip.3";
  UFile::CopyFile(Pack(3), pack + ".part", true);
  EXPECT_EQ(TryAgain(3), "game");
  EXPECT_EQ(Load("Data/New"), "new");
  EXPECT_TRUE(Load("Data/Newer") == Long(100000));
  // The pack is deleted once its files are installed.
  EXPECT_FALSE(UFile::Exist(pack));
}

// The rules of two versions don't fit together: a player whose update stops must not get a mixture.
TEST_F(UpdateTest, UntilAllFilesAreThereTheInstalledVersionStaysAsItWas) {
  for (int number : {1, 2, 3}) {
    for (const char* name : {"A", "B"})
      Save(std::string("Data/") + name + ".txt", std::to_string(number));
    Release(number);
  }
  auto installed = [] { return Load("Data/A") + Load("Data/B"); };
  Start(1);
  EXPECT_EQ(Update(2), "game");
  Restart(1);
  // This lasts until the server is healed near the end. The steps up to there have to manage with
  // what is on the disk.
  server.fault("3/Default_HD.zip", Fault::Status, 500);
  engine.expectError("HTTP status 500");
  EXPECT_EQ(Update(3), noFiles);
  // The player looks at another application, and then starts this one again.
  engine::Loop::pause(true);
  engine::Loop::pause(false);
  Ref<Vorn::Fsm::FsmManager> states = Vorn::Fsm::FsmManager::Instance();
  StepUntil([&] { return states->RunStateType() == static_cast<int>(State::Login); });
  EXPECT_EQ(installed(), "22");
  Restart(1);
  // The restart must not finish an update whose files never came. A mixture would read 23 or 32.
  EXPECT_EQ(installed(), "22");
  // The pack finds room, but not its files.
  UFile::CopyFile(Pack(3), Sandbox("versiondata/downloadCache/3"), true);
  UFile::DeleteFile(Sandbox("versiondata/downloadCache/3.tmp"));
  engine.expectError("Can't write");
  {
    // The limit is far below the size of a bundle, so the files of the pack can't be written even
    // though the pack is complete.
    FullDisk disk(20);
    EXPECT_EQ(Update(3), noFiles);
  }
  Restart(1);
  EXPECT_EQ(installed(), "22");
  const size_t before = server.requests().size();
  // The server takes version 3 back. All files of version 2 are still installed, so the player
  // gets into the game without a request.
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(server.requests().size(), before);
  Restart(1);
  server.heal();
  EXPECT_EQ(Update(3), "game");
  EXPECT_EQ(installed(), "33");
}

TEST_F(UpdateTest, WhoeverLeavesWhileTheManifestComesStartsOver) {
  ReleaseOneAndTwo();
  Start(1);
  server.fault("PatchManifest.bytes", Fault::Slow, 200, 1);
  engine.finishAll = false;  // frames go on while the manifest comes
  Ref<Vorn::Fsm::FsmManager> states = Vorn::Fsm::FsmManager::Instance();
  states->ChangeState(State::CheckResUpdate);
  states->SendMesg("1.0.2");
  // The server has the request now, but its answer is slow, so the pause comes before the
  // manifest.
  StepUntil([&] { return !server.requests().empty(); });
  engine::Loop::pause(true);
  engine::Loop::pause(false);
  // Gives the late answer time to arrive. The client has left the check by then, and the answer
  // must change nothing, so Load still finds version 1.
  const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(400);
  StepUntil([&] { return std::chrono::steady_clock::now() > end; });
  EXPECT_EQ(Load("Data/A"), "one");
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Load("Data/A"), "two");
  // The abandoned manifest, the manifest of the second check, and the pack.
  EXPECT_EQ(server.requests().size(), 3u);
}

TEST_F(UpdateTest, WaitsForAServerVersionOfThreeParts) {
  Release(1);
  Start(1);
  Ref<Vorn::Fsm::FsmManager> states = Vorn::Fsm::FsmManager::Instance();
  states->ChangeState(State::CheckResUpdate);
  // The check starts before the rules have sent a version, so the first text it sees is empty. It
  // reports that and waits.
  engine.expectError("must have three parts, not \"\"");
  engine.steps(10);
  EXPECT_EQ(Global("events"), "login ends; ");
  engine.expectError("must have three parts, not \"1..1\"");
  states->SendMesg("1..1");
  engine.steps(2);
  // A version with an empty part is refused like a missing one, and the client stays in the check
  // for a better one.
  EXPECT_EQ(states->RunStateType(), static_cast<int>(State::CheckResUpdate));
  states->SendMesg("1.0.1");
  engine.steps(2);
  EXPECT_EQ(states->RunStateType(), static_cast<int>(State::Game));
  // The player returns to the login, which may find another version.
  states->ChangeState(State::CheckResUpdate);
  // The 1.0.1 of the first check must not be used again. The second check begins with an empty
  // version and waits for a new message.
  engine.expectError("must have three parts, not \"\"");
  engine.steps(10);
  EXPECT_EQ(states->RunStateType(), static_cast<int>(State::CheckResUpdate));
}

TEST_F(UpdateTest, ADamagedManifestIsFetchedAgain) {
  ReleaseOneAndTwo();
  Start(1);
  EXPECT_EQ(Update(2), "game");
  // Without a readable list the client can't tell which downloads belong to its version, so the
  // next start shows the application's own content until an update brings the list again.
  UFile::CreateFile(Sandbox("PatchManifest.bytes"), "?");
  engine.expectError("stored patch manifest: ");
  Restart(1);
  EXPECT_EQ(Load("Data/A"), "one");
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Load("Data/A"), "two");
}

TEST_F(UpdateTest, ANewApplicationBringsItsOwnContent) {
  for (int number : {1, 2, 3}) {
    Save("Data/A.txt", std::to_string(number));
    Release(number);
  }
  Start(1);
  EXPECT_EQ(Update(2), "game");
  Restart(3);
  // The download of version 2 is still on the disk, but it is older than this application and must
  // not cover its content.
  EXPECT_EQ(Load("Data/A"), "3");
  EXPECT_EQ(Update(3), "game");
}

// The pack of an older version has files of which the player has a later one.
TEST_F(UpdateTest, GoingBackAVersionReplacesOnlyWhatThatVersionHasOtherwise) {
  Save("Data/A.txt", "a1");
  Save("Data/B.txt", "b1");
  Release(1);
  Save("Data/A.txt", "a2");
  Save("Data/B.txt", "b2");
  Release(2);
  Save("Data/A.txt", "a3");
  Release(3);
  Save("Data/B.txt", "b4");
  Release(4);
  Start(1);
  EXPECT_EQ(Update(4), "game");
  Restart(1);
  // B must go from b4 back to b2, which lies in the pack of release 2. That pack also has a2,
  // which must not replace the a3 that is already there and belongs to version 3.
  EXPECT_EQ(Update(3), "game");
  EXPECT_EQ(Load("Data/A") + Load("Data/B"), "a3b2");
}

TEST_F(UpdateTest, TheRulesFetchZipArchives) {
  Release(1);
  Start(1);
  UFile::CreateFile(releases + "/network/part/a.txt", "a");
  ASSERT_EQ(std::system(("cd " + releases + "/network && zip -qr a.zip part").c_str()), 0);
  // The rules are told by event 9155 with the number of the call, after a failure just as after a
  // success, so this wait ends in all three cases.
  auto fetch = [&](int number, const std::string& path) {
    ResManager::Instance()->DownloadZipFileAsync(number, server.address() + path,
                                                 folder + "/fetched/a");
    StepUntil([&] { return Global("events").ends_with("9155 " + std::to_string(number) + "; "); });
  };
  fetch(1, "/none.zip");
  engine.expectError("Not a zip archive");
  fetch(2, "/part/a.txt");
  // Neither the missing file nor the one that is no archive may leave a folder behind.
  EXPECT_FALSE(std::filesystem::exists(folder + "/fetched"));
  fetch(3, "/a.zip");
  EXPECT_EQ(UFile::ReadFileStr(folder + "/fetched/part/a.txt"), "a");
}

// Players are in the middle of an update when the server takes it back.
TEST_F(UpdateTest, AnInterruptedUpdateCanBeTakenBack) {
  Save("Data/A.txt", "one");
  Save("Data/B.txt", "one");
  Release(1);
  Save("Data/A.txt", "two");
  Save("Data/B.txt", "two");
  Release(2);
  Save("Data/A.txt", "three");
  Save("Data/B.txt", "three");
  auto manifest = Release(3);
  Start(1);
  EXPECT_EQ(Update(2), "game");
  Restart(1);
  // One file can be replaced, the other one can't.
  std::vector<std::string> files{manifest->Elements.at("data/a")->addr,
                                 manifest->Elements.at("data/b")->addr};
  // Takes the address that sorts last, so an installation in that order has replaced the other
  // file before it meets the obstacle.
  const std::string obstacle = Sandbox("versiondata/" + std::ranges::max(files));
  auto obstruct = [&] {
    std::filesystem::remove(obstacle);
    // A file can't be moved over a folder, least of all one that has something in it.
    std::filesystem::create_directories(obstacle + "/folder");
  };
  obstruct();
  engine.expectError("Can't move the file");
  EXPECT_EQ(Update(3), noFiles);
  std::filesystem::remove_all(obstacle);
  Restart(1);  // the restart finishes the installation that was interrupted
  EXPECT_EQ(Load("Data/A") + Load("Data/B"), "threethree");
  // The files of version 3 are in place by now, so going back has to replace both of them.
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Load("Data/A") + Load("Data/B"), "twotwo");

  // The package's own version can be given up for, too.
  Restart(1);
  obstruct();
  EXPECT_EQ(Update(3), noFiles);
  std::filesystem::remove_all(obstacle);
  Restart(1);
  // The target is the version of the package itself, and what is left of the interrupted update to
  // version 3 must not cover it.
  EXPECT_EQ(Update(1), "game");
  EXPECT_EQ(Load("Data/A") + Load("Data/B"), "oneone");
}

// The application brings rules of its own version, which an older version of the content mustn't
// get.
TEST_F(UpdateTest, AReleaseThatIsTakenBackTakesItsRulesAlong) {
  for (const char* text : {"one", "two"}) {
    Save("Data/A.txt", text);
    Save("Rule.lua", "return '" + std::string(text) + "'");
    Release(text == std::string("one") ? 1 : 2);
  }
  Start(2);
  auto installed = [] {
    LuaManager::Instance()->LoadString("rule = require('Rule')");
    return Global("rule") + Load("Data/A");
  };
  EXPECT_EQ(installed(), "twotwo");
  // The package holds version 2 of both the rule and the asset. Version 1 has to cover both, or
  // old content would run with new rules.
  EXPECT_EQ(Update(1), "game");
  EXPECT_EQ(installed(), "oneone");
}

TEST_F(UpdateTest, ALostOrDamagedFileComesBack) {
  const std::string rules = content + "/Works/Resources/main.lua";
  const std::string first = UFile::ReadFileStr(rules);
  Save("Data/A.txt", "one");
  Release(1);
  Save("Data/A.txt", "two");
  Save("main.lua", "version = 'two' " + first);
  auto manifest = Release(2);
  Start(1);
  EXPECT_EQ(Update(2), "game");
  // For this version the package has no rules of its own, but the common ones.
  engine.expectError("not find assetbundle luabyte/main");
  engine.expectError("Load Lua failedmain");
  for (const char* path : {"data/a", "luabyte/main"}) {
    const std::string file = Sandbox("versiondata/" + manifest->Elements.at(path)->addr);
    for (bool lost : {true, false}) {
      SCOPED_TRACE(path + std::string(lost ? " is lost" : " is damaged"));
      // A lost file and one with wrong bytes must end alike, so the same errors are expected for
      // both.
      lost ? UFile::DeleteFile(file) : UFile::CreateFile(file, "?");
      engine.expectError("Can't open the bundle " + file);
      engine.expectError("没有找到资源 " + std::string(path));
      Restart(1);
      // Only what is broken falls back to the package. Without data/a the load gives "one", while
      // broken rules leave data/a at version 2.
      EXPECT_EQ(Load("Data/A"), path == std::string("data/a") ? "one" : "two");
      EXPECT_EQ(Update(2), "game");
      EXPECT_EQ(Load("Data/A") + Global("version"), "twotwo");
    }
  }
}

// The record is damaged by one flipped byte, which is enough.
TEST_F(UpdateTest, ARecordThatLacksAFileIsMendedFromWhatIsThere) {
  Release(1);
  Save("Data/New.txt", "new");
  const std::string md5 = Release(2)->Elements.at("data/new")->md5;
  Start(1);
  EXPECT_EQ(Update(2), "game");
  const size_t before = server.requests().size();
  std::string record = UFile::ReadFileStr(Sandbox("CacheH.bytes"));
  // Flips the lowest bit of the checksum's first character, so that a 3 becomes a 2. The record
  // stays readable JSON, but its checksum no longer fits the file.
  record[record.find(md5)] ^= 1;
  UFile::CreateFile(Sandbox("CacheH.bytes"), record);
  Restart(1);
  EXPECT_EQ(Load("Data/New"), "new");
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(server.requests().size(), before);
}

// A repair clears the downloads, and so does the first start of a new application.
TEST_F(UpdateTest, WhoeverIsKilledWhileDownloadsAreClearedHasAWholeVersion) {
  using namespace Vorn::Res::Patch;
  Release(1);
  for (int i = 0; i < 100; ++i) Save("Data/" + std::to_string(i) + ".txt", "two");
  auto manifest = Release(2);
  Start(1);
  EXPECT_EQ(Update(2), "game");
  const std::string sandbox = folder + "/data/Sandbox", kept = folder + "/kept";
  // Each round clears the sandbox, so the next one starts from this copy.
  std::filesystem::copy(sandbox, kept, std::filesystem::copy_options::recursive);
  for (int i = 0; i < 5; ++i) {
    std::error_code gone;
    auto changed = [&] {
      // The time of a folder changes when a file in it is deleted. The error code keeps this from
      // throwing once the folder itself is gone, and the value it then gives differs from the one
      // before too.
      return std::filesystem::last_write_time(Sandbox("versiondata/data"), gone);
    };
    const auto before = changed();
    pid_t victim = fork();
    if (victim == 0) {
      PatchManager::Instance()->ClearCache();
      // Ends the child at once, without the destructors and the remaining tests, which belong to
      // the parent.
      _exit(0);
    }
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (changed() == before && std::chrono::steady_clock::now() < end)
      continue;  // waits until the first files are deleted
    // The kills come 0 to 400 microseconds after the first deletion is seen, so they fall at
    // different points of the clearing.
    std::this_thread::sleep_for(std::chrono::microseconds(i * 100));
    kill(victim, SIGKILL);
    waitpid(victim, nullptr, 0);
    const bool stored = UFile::Exist(Sandbox("PatchManifest.bytes"));
    auto record = PatchCache::LoadCache();
    for (const auto& element : manifest->ElementList) {
      // Elements of version 1 are in the package and were never downloaded, so their absence from
      // the sandbox says nothing.
      if (element->ver == 1 || UFile::Exist(Sandbox("versiondata/" + element->addr))) continue;
      // Once a file is missing, the manifest must be gone and the record must not name the file.
      // Otherwise the next start would count on a file that isn't there.
      ASSERT_FALSE(stored || record->Contains(element->addr, element->md5)) << element->path;
    }
    std::filesystem::remove_all(sandbox);
    std::filesystem::copy(kept, sandbox, std::filesystem::copy_options::recursive);
  }
}

TEST_F(UpdateTest, AReturnWhileFilesChangePlacesWaitsForThem) {
  for (const char* number : {"1", "2"}) {
    for (const char* name : {"A", "B"}) Save(std::string("Data/") + name + ".txt", number);
    Release(*number - '0');
  }
  Start(1);
  engine.finishAll = false;
  server.fault("Default_HD.zip", Fault::Slow, 200);
  Ref<Vorn::Fsm::FsmManager> states = Vorn::Fsm::FsmManager::Instance();
  auto in = [&](State state) { return states->RunStateType() == static_cast<int>(state); };
  states->ChangeState(State::CheckResUpdate);
  states->SendMesg("1.0.2");
  // The second request is the one for the pack, so the list has arrived and the download has
  // begun.
  StepUntil([&] { return server.requests().size() == 2; });
  // Keeps all workers busy, so that none is free to move the files.
  std::promise<void> free;
  const auto until = free.get_future().share();
  // Each task waits for the same shared future, so 100 of them occupy the workers until free gets
  // its value.
  for (int i = 0; i < 100; ++i) engine::runOnPool([until] { until.wait(); });
  // The new list is stored before the files are moved. From here on the update can't be dropped,
  // while its files still wait for a worker.
  StepUntil([&] { return UFile::Exist(Sandbox("PatchManifest.bytes")); });
  engine::Loop::pause(true);
  engine::Loop::pause(false);
  engine.steps(10);
  // A pause during a download leads back to the login. Here that would leave a new list with old
  // files, so the client stays in this state until the files are in place.
  EXPECT_TRUE(in(State::UpdateRes));
  free.set_value();
  StepUntil([&] { return in(State::Login); });
  engine::waitForPool();
  EXPECT_EQ(Load("Data/A") + Load("Data/B"), "22");
}

TEST_F(UpdateTest, TheStartAfterAKillGoesOnWhileAWorkerFinishesTheUpdate) {
  using namespace Vorn::Res::Patch;
  auto manifest = ReleaseOneAndTwo();
  Start(1);
  Stop();
  // A file that takes a while.
  const Bytes large(20 << 20, '2');
  // Changes the list in memory to describe the large file in place of the real bundle, so that the
  // client accepts it.
  Ref<PatchElement> element = manifest->Elements.at("data/a");
  element->md5 = Crypt::BytesMD5(large);
  element->crc = 0;
  // Together with the stored list below, this is what a kill leaves behind after unpacking: the
  // file waits in the download folder and hasn't been moved to its final place.
  UFile::CreateFile(Sandbox("versiondata/downloadCache/unpacked/" + element->addr), large);
  PatchManifest::Serialize(Sandbox("PatchManifest.bytes"), manifest, false);
  engine.finishAll = false;
  int frames = 0;
  // Adds one for each frame in which the installation is still running.
  Start(1, [&] { frames += PatchManager::Instance()->Installing(); });
  // More than one such frame shows that the start didn't block until the worker was done.
  EXPECT_GT(frames, 1);
  EXPECT_EQ(PatchManager::Instance()->LocalResourceVersion(), 2);
  EXPECT_EQ(UFile::GetFileSize(Sandbox("versiondata/" + element->addr)), 20 << 20);
}

// Such a list is left behind by a folder that was copied by hand.
TEST_F(UpdateTest, AListOfAnotherVersionLeavesTheGameAsItIs) {
  ReleaseOneAndTwo();
  const std::string network = releases + "/network/Android/1/0/";
  // The list in folder 3 still names version 2, so the client must notice that it got another list
  // than it asked for.
  std::filesystem::copy(network + "2", network + "3", std::filesystem::copy_options::recursive);
  Start(1);
  engine.expectError("The list of files for version 3 names version 2");
  EXPECT_EQ(Update(3), "game");
  EXPECT_EQ(Load("Data/A"), "one");
  // Only the list was fetched. The client refuses it before it asks for a pack, and the player
  // enters the game with version 1.
  EXPECT_EQ(server.requests().size(), 1u);
}

TEST_F(UpdateTest, AWrongListOfFilesLocksNobodyOut) {
  using Vorn::Res::Patch::PatchManifest;
  const std::string rules = content + "/Works/Resources/main.lua";
  const std::string served = releases + "/network/Android/1/0/2/PatchManifest.bytes";
  Release(1);
  Save("main.lua", "version = 'two' " + UFile::ReadFileStr(rules));
  auto manifest = Release(2);
  const Bytes good = *UFile::ReadFile(served, FileShare::Read);
  // The pack stays right and the list becomes wrong, so the files can't pass the check against it.
  ++manifest->Elements.at("luabyte/main")->crc;
  PatchManifest::Serialize(folder + "/wrong", manifest, true);
  UFile::DeleteFile(served);
  ASSERT_EQ(std::system(("zip -qj -P password " + served + ".zip " + folder + "/wrong && mv " +
                         served + ".zip " + served)
                            .c_str()),
            0);
  Start(1);
  engine.expectError("doesn't fit the list of files: luabyte/main");
  EXPECT_EQ(Update(2), noFiles);
  Restart(1);
  // The rules of version 1 don't set this variable, so an empty text shows that they are still the
  // ones running.
  EXPECT_EQ(Global("version"), "");
  UFile::CreateFile(served, good);
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Global("version"), "two");

  // This client has stored the wrong manifest.
  Stop();
  // Puts the client into the state of having accepted the wrong list. Its rules are whole but fail
  // the checksum, and an update to the very same version has to repair that.
  PatchManifest::Serialize(Sandbox("PatchManifest.bytes"), manifest, false);
  engine.expectError("the checksum is another");
  engine.expectError("luabyte/main");
  engine.expectError("Load Lua failedmain");
  Start(1);
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Global("version"), "two");
}

TEST_F(UpdateTest, WhoIsOfflineForDaysFetchesNothingAgain) {
  ReleaseOneAndTwo();
  Start(1);
  EXPECT_EQ(Update(2), "game");
  engine.expectError("has led nowhere twice");
  // None of these starts reaches the game. Two of them use the downloaded version, the third gives
  // way to the application's own, and after that the download gets a single try before it gives
  // way again.
  for (const char* seen : {"two", "two", "one", "two", "one"}) {
    Restart(1);
    EXPECT_EQ(Load("Data/A"), seen);
  }
  // Back online, the player closes the application as soon as the new rules are there.
  Ref<Vorn::Fsm::FsmManager> states = Vorn::Fsm::FsmManager::Instance();
  states->ChangeState(State::CheckResUpdate);
  states->SendMesg("1.0.2");
  StepUntil([&] { return states->RunStateType() == static_cast<int>(State::UpdateRes); });
  // The login with a Lua environment means that the new rules are in place. The test ends the
  // client here, before it gets into the game.
  StepUntil([&] {
    return states->RunStateType() == static_cast<int>(State::Login) &&
           LuaManager::Instance()->LuaEnvExist();
  });
  Restart(1);
  EXPECT_EQ(Load("Data/A"), "two");
  EXPECT_EQ(server.requests().size(), 3u);  // two lists and one pack
}

// Whoever enters the game of version 2 crashes, or has to end it by force.
TEST_F(UpdateTest, AVersionThatCrashesKeepsNobodyFromTheNext) {
  for (const char* text : {"one", "two", "three"}) {
    Save("Data/A.txt", text);
    Release(text == std::string("one") ? 1 : text == std::string("two") ? 2 : 3);
  }
  const char* key = "DownloadedRulesTries";
  auto crash = [&] {
    // A crash would store nothing more, so the count from before the orderly end is put back after
    // it.
    const int tries = UPlayerPrefs::GetInt(key);
    Stop();  // an application that ends in good order counts as no failed try
    UPlayerPrefs::SetInt(key, tries);
  };
  engine.expectError("has led nowhere twice");
  auto packs = [&] {
    return std::ranges::count_if(server.requests(), [](const std::string& request) {
      return request.find("/2/Default_HD.zip") != std::string::npos;
    });
  };
  // The first start has no download yet. Afterwards version 2 is used and gives way in turn, but
  // each check leads back to it, so the player always enters the game with version 2.
  for (const char* atLogin : {"one", "two", "one", "two", "one"}) {
    Start(1);
    EXPECT_EQ(Load("Data/A"), atLogin);
    LookAway();
    EXPECT_EQ(Update(2), "game");
    EXPECT_EQ(Load("Data/A"), "two");
    crash();
  }
  // Giving way doesn't delete the files, or each return to version 2 would fetch the pack again.
  EXPECT_EQ(packs(), 1);
  // The first start still shows version 2, because version 3 comes only with the update after it.
  // From then on version 3 stays, since it ran long enough before each crash.
  for (const char* atLogin : {"two", "three", "three", "three"}) {
    Start(1);
    EXPECT_EQ(Load("Data/A"), atLogin);
    EXPECT_EQ(Update(3), "game");
    engine.step(11);  // the game runs for 11 seconds, so it hasn't crashed at its start
    crash();
  }
}

TEST_F(UpdateTest, WhileAVersionGivesWayTheGameCanBePlayed) {
  ReleaseOneAndTwo();
  Start(1);
  EXPECT_EQ(Update(2), "game");
  engine.expectError("has led nowhere twice");
  // Restarts without entering the game until the application's own content is back.
  auto giveWay = [&] {
    while (Load("Data/A") == "two") Restart(1);
  };
  giveWay();
  {
    std::filesystem::create_directory(Sandbox("CacheH.bytes.new"));  // nothing can be stored
    engine.expectError("patch manifest: ");
    // Version 2 can't be recorded as wanted again, but the player still gets into the game.
    EXPECT_EQ(Update(2), "game");
    std::filesystem::remove(Sandbox("CacheH.bytes.new"));
  }
  Restart(1);
  // The storage works again, and the version that gave way comes back at the next start.
  EXPECT_EQ(Load("Data/A"), "two");
  giveWay();
  EXPECT_EQ(Update(1), "game");  // version 2 was taken back
  Restart(1);
  // Version 1 is what the server wants now, so giving way was final and version 2 must not return.
  EXPECT_EQ(Load("Data/A"), "one");
}

// He looks into his game for a moment, and the phone ends it while he is away.
TEST_F(UpdateTest, WhoeverLeavesOrReturnsToTheLoginKeepsHisVersion) {
  ReleaseOneAndTwo();
  Start(1);
  EXPECT_EQ(Update(2), "game");
  for (int i = 0; i < 4; ++i) {
    engine::Loop::pause(true);
    // Read after the pause, unlike in the crash test. The pause itself must already have settled
    // the count, since a phone that ends a resting application gives it no further chance to store
    // anything.
    const int tries = UPlayerPrefs::GetInt("DownloadedRulesTries");
    Stop();
    UPlayerPrefs::SetInt("DownloadedRulesTries", tries);
    Start(1);
    EXPECT_EQ(Load("Data/A"), "two") << i;
    EXPECT_EQ(Update(2), "game");
  }
  engine.expectError("has led nowhere twice");
  // Each start goes through the login three more times. The version gives way with the third start
  // all the same, so only starts count as tries, not returns to the login.
  for (const char* seen : {"two", "two", "one"}) {  // he doesn't enter the game any more
    Restart(1);
    for (int i = 0; i < 3; ++i) {
      GameUtility::BackGameToLogin();
      StepUntil([] { return !LuaManager::Instance()->LuaEnvExist(); });
      StepUntil([] { return LuaManager::Instance()->RulesStarted(); });
      EXPECT_EQ(Load("Data/A"), seen) << i;
    }
  }
}

TEST_F(UpdateTest, RulesThatCannotBeStartedGiveWayUntilTheNextStart) {
  const std::string rules = content + "/Works/Resources/main.lua";
  Release(1);
  // The first run leaves a mark in the preferences and fails. Each later run finds the mark and
  // succeeds.
  Save("main.lua", R"(
    if not Client.UPlayerPrefs.HasKey("begun") then
      Client.UPlayerPrefs.SetInt("begun", 1)
      error("not now")
    end
    version = 'two' )" +
                       UFile::ReadFileStr(rules));
  Release(2);
  Start(1);
  engine.expectError("not now");
  // The new rules fail as soon as the update starts them. Those of the application take over in
  // the same session, so the player reaches the game and version stays empty.
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Global("version"), "");
  // One failure isn't held against the version for good: the next start tries the downloaded rules
  // again.
  Restart(1);
  EXPECT_EQ(Global("version"), "two");
  EXPECT_EQ(Update(2), "game");
}

TEST_F(UpdateTest, RulesThatNeverCheckForUpdatesGiveWayToThoseOfTheApplication) {
  // Rules lead to the check by themselves here. The server's version is in the preferences.
  const std::string checking = R"(
    Game.ChangeFsmState = function(state)
      if state == 2 then return end
      Client.TimerSystem.Instance:DelaySeconds(0, function()
        local states = Client.Vorn.Fsm.FsmManager.Instance
        states:ChangeState(3)
        states:SendMesg(Client.UPlayerPrefs.GetString("server"))
      end)
    end
    version = )";
  // Three ways to fail: the rules break while they load, they break when the state changes, or
  // they run but never lead to the check. The releases 2, 3 and 4 get one each.
  const char* broken[] = {"error('a slip')", "Game.ChangeFsmState = function() error('a slip') end",
                          "Game.ChangeFsmState = function() end"};
  // The text ends with "version = ", so each working release adds its own name. The broken ones
  // leave the variable empty.
  Save("framework/Release.lua", checking + "'one'");
  Release(1);
  for (int i : {0, 1, 2}) {
    Save("framework/Release.lua", broken[i]);
    Release(i + 2);
  }
  Save("framework/Release.lua", checking + "'five'");
  Release(5);
  engine.expectError("a slip");
  engine.expectError("has led nowhere twice");
  auto starts = [&](int server) {
    UPlayerPrefs::SetString("server", "1.0." + std::to_string(server));
    Start(1);
    // One hundred steps of half a second are 50 seconds of play, with the workers finished after
    // each. That leaves room for an update and the restart of the rules within one start.
    for (int i = 0; i < 100; ++i) {
      engine.step(0.5);
      engine::waitForPool();
    }
    const std::string version = Global("version");
    Stop();
    return version;
  };
  for (int version : {2, 3, 4}) {
    SCOPED_TRACE(version);
    const bool cannotStart = version == 2;  // version 2 fails at once
    EXPECT_EQ(starts(version), cannotStart ? "one" : "");
    // Version 2 fails at once and has already given way, so the application's rules find version 5
    // here. Versions 3 and 4 report no failure when they are started, so this start still runs
    // their rules and checks nothing.
    EXPECT_EQ(starts(5), cannotStart ? "five" : "");
    // By the third start at the latest the broken rules have given way, and those of the
    // application have fetched version 5.
    EXPECT_EQ(starts(5), "five");
    std::filesystem::remove_all(engine::device().persistentFolder);
    // The count of failed tries is kept in the preferences, not in the folder. Both have to go, or
    // the next version would begin with the tries of the last.
    UPlayerPrefs::ClearAll();
  }
}

}  // namespace client
