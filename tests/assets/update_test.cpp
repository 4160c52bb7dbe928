#include <sys/resource.h>
#include <sys/wait.h>

#include <csignal>

#include "client/assets/patch/file_packer.h"
#include "client/assets/patch/patch_manager.h"
#include "client/core/text/json_helper.h"
#include "client/core/uplayer_prefs.h"
#include "engine/graphics/pipeline.h"
#include "tests/assets/release_test.h"

namespace client {
namespace {

using UpdateTest = ReleaseTest;

const std::string noManifest = "downloadpatchmanifestfail", noFiles = "faildownloadfail";

// No file can become larger, as on a full disk.
class FullDisk {
 public:
  explicit FullDisk(rlim_t limit) {
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before_);
    rlimit full{limit, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before_); }

 private:
  rlimit before_;
};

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
  EXPECT_TRUE(UPlayerPrefs::GetBool("hot update", false));  // as the old rules were told
  EXPECT_TRUE(engine::PipelineAsset::graphics());
  EXPECT_EQ(ResManager::Instance()->GetApplicationVersion(), "1.0.3");
  EXPECT_TRUE(Load("Data/Same") + Load("Data/Old") + Load("Data/New") == "sametwo" + fresh);
  EXPECT_EQ(server.requests(),
            (std::vector<std::string>{"GET /Android/1/0/3/PatchManifest.bytes",
                                      "GET /Android/1/0/2/Default_HD.zip bytes=0-",
                                      "GET /Android/1/0/3/Default_HD.zip bytes=0-"}));
  Restart(1);
  EXPECT_EQ(Load("Data/Old"), "two");
  EXPECT_EQ(Update(3), "game");
  EXPECT_EQ(server.requests().size(), 3u);
}

TEST_F(UpdateTest, TellsThePlayerOfEveryBrokenDownloadAndTheNextTryWorks) {
  const char *manifest = "PatchManifest.bytes", *pack = "Default_HD.zip";
  struct Case {
    const char* file;
    std::vector<std::tuple<Fault, int, int>> faults;  // with amount and times
    std::string seen;
    std::vector<const char*> errors;
  };
  Save("Data/Old.txt", "one");
  Release(1);
  Save("Data/Old.txt", "two" + Long(3000));
  Release(2);
  for (const Case& broken : std::initializer_list<Case>{
           {manifest, {{Fault::Status, 404, -1}}, noManifest, {}},
           {manifest, {{Fault::Cut, 100, -1}}, noManifest, {}},
           {manifest, {{Fault::TooLittle, 100, -1}}, noManifest, {"patch manifest: "}},
           {manifest, {{Fault::OtherBytes, 0, -1}}, noManifest, {"patch manifest: "}},
           {pack, {{Fault::Status, 500, -1}}, noFiles, {"Default_HD.zip HTTP status 500"}},
           {pack, {{Fault::Cut, 0, -1}}, noFiles, {"ResumeFileDownloader"}},
           {pack, {{Fault::Cut, 1000, 1}}, "game", {}},
           {pack, {{Fault::Cut, 1000, 1}, {Fault::IgnoreRange, 0, -1}}, "game", {}},
           {pack, {{Fault::Cut, 1000, 1}, {Fault::Status, 404, -1}}, noFiles, {"HTTP status 404"}},
           {pack, {{Fault::TooMuch, 10, -1}}, "game", {}},
           {pack, {{Fault::TooLittle, 10, -1}}, noFiles, {"md5"}},
           {pack, {{Fault::OtherBytes, 0, -1}}, noFiles, {"The pack is damaged"}},
       }) {
    SCOPED_TRACE(broken.file + std::to_string(static_cast<int>(std::get<0>(broken.faults.back()))));
    Start(1);
    for (const char* error : broken.errors) engine.expectError(error);
    for (auto [fault, amount, times] : broken.faults)
      server.fault(broken.file, fault, amount, times);
    EXPECT_EQ(Update(2), broken.seen);
    if (broken.seen == noFiles) engine.expectError("没有找到资源 data/old");
    if (broken.seen != "game") {
      EXPECT_EQ(Load("Data/Old"), "one");
      server.heal();
      EXPECT_EQ(TryAgain(2), "game");
    }
    EXPECT_EQ(Load("Data/Old").substr(0, 3), "two");
    server.heal();
    Stop();
    std::filesystem::remove_all(engine::device().persistentFolder);
  }
}

TEST_F(UpdateTest, GoesOnFromEveryByteOfABrokenPack) {
  Release(1);
  Save("Data/New.txt", "new");
  Release(2);
  Start(1);
  server.fault("Default_HD.zip", Fault::Cut, 1);
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Load("Data/New"), "new");
  auto size = std::filesystem::file_size(releases + "/network/Android/1/0/2/Default_HD.zip");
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
  for (auto [password, text] : std::initializer_list<Case>{{"other", "{}"},
                                                           {"password", "{\"ElementList\": ["},
                                                           {"password", ""},
                                                           {"password", "[]"}}) {
    SCOPED_TRACE(text);
    Start(1);
    UFile::CreateFile(folder + "/manifest", text);
    UFile::DeleteFile(served);
    ASSERT_EQ(std::system(("zip -qj -P " + std::string(password) + " " + served + ".zip " + folder +
                           "/manifest && mv " + served + ".zip " + served)
                              .c_str()),
              0);
    engine.expectError("patch manifest: ");
    if (password == std::string("other")) engine.expectError("[Compression.UnzipFile]: ");
    EXPECT_EQ(Update(2), noManifest);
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
    FullDisk disk(50000);
    EXPECT_EQ(Update(2), noFiles);
  }
  EXPECT_EQ(std::filesystem::file_size(Sandbox("versiondata/downloadCache/2")), 50000u);
  // The whole pack finds room, but not its files.
  UFile::CopyFile(Pack(2), Sandbox("versiondata/downloadCache/2"), true);
  {
    FullDisk disk(50000);
    EXPECT_EQ(TryAgain(2), noFiles);
  }
  // The files find room, but not the manifest, or the record of them.
  for (const char* file : {"PatchManifest.bytes.new", "CacheH.bytes.new"}) {
    std::filesystem::create_directory(Sandbox(file));
    EXPECT_EQ(TryAgain(2), noFiles);
    std::filesystem::remove(Sandbox(file));
  }
  EXPECT_EQ(TryAgain(2), "game");
  EXPECT_TRUE(Load("Data/Large") == Long(200000));
  EXPECT_EQ(server.requests().size(),
            3u);  // the manifest, the pack, and whether that was all
  Restart(1);
  EXPECT_TRUE(Load("Data/Large") == Long(200000));
}

TEST_F(UpdateTest, AClientThatCanRecordNothingStartsAllTheSame) {
  Release(1);
  const std::string obstacle = Sandbox("CacheH.bytes.new");
  std::filesystem::create_directories(obstacle + "/folder");
  engine.expectError("patch cache: ");
  engine.expectError("patch manifest: ");
  Start(1);
  StepUntil([] { return engine::PipelineAsset::graphics() != none; });
  EXPECT_EQ(Update(1), noFiles);
  std::filesystem::remove_all(obstacle);
  EXPECT_EQ(TryAgain(1), "game");
}

TEST_F(UpdateTest, ADamagedRecordOfDownloadsIsMadeAnewFromWhatIsThere) {
  Release(1);
  Save("Data/New.txt", "new");
  Release(2);
  Start(1);
  EXPECT_EQ(Update(2), "game");
  engine.expectError("BadJson");
  for (const char* record : {"{", "", "[1]", "{\"dictionaryTempJson\": \"{\"}"}) {
    SCOPED_TRACE(record);
    UFile::CreateFile(Sandbox("CacheH.bytes"), record);
    const size_t before = server.requests().size();
    Restart(1);
    EXPECT_EQ(Load("Data/New"), "new");
    EXPECT_EQ(Update(2), "game");
    EXPECT_EQ(server.requests().size(), before);
  }
}

TEST_F(UpdateTest, AfterAKillAtAnyMomentAllRecordedFilesAreWhole) {
  using namespace Vorn::Res::Patch;
  Release(1);
  std::vector<Ref<PatchManifest>> manifests;
  for (int number : {2, 3}) {
    for (int i = 0; i < 20; ++i) {
      Save("Data/" + std::to_string(i) + ".txt", std::to_string(number) + Long(i * 2000));
    }
    manifests.push_back(Release(number));
  }
  Start(1);
  std::filesystem::create_directories(Sandbox("versiondata"));
  auto saveForEver = [&] {
    PatchManager::Instance()->_cache = PatchCache::LoadCache();
    while (true) {
      for (int i : {0, 1}) {
        Ref<PatchManager> patches = PatchManager::Instance();
        patches->SaveRemotePatchManifest(
            engine::toBytes(Vorn::Utility::JsonHelper::ObjectToJson(*manifests[i])));
        PatchManager::ElementList files = manifests[i]->ElementList;
        std::erase_if(files, [&](const auto& element) { return element->ver != i + 2; });
        patches->ForgetDownloadPatchFiles(files);
        FilePacker::UnPackFiles(Pack(i + 2), Sandbox("versiondata"), none, true, false);
        patches->CacheDownloadPatchFiles(files);
        patches->CacheLocalResourceVersion();
      }
    }
  };
  for (int i = 0; i < 30; ++i) {
    pid_t victim = fork();
    if (victim == 0) saveForEver();
    std::this_thread::sleep_for(std::chrono::milliseconds(1 + i * 7 % 30));
    kill(victim, SIGKILL);
    waitpid(victim, nullptr, 0);
    auto record = PatchCache::LoadCache();  // a damaged one would write an error line
    for (const auto& [file, md5] : record->CachedFileHashList) {
      EXPECT_EQ(UFile::FileMD5(Sandbox("versiondata/" + file)), md5) << file;
    }
    if (auto manifest = UFile::ReadFile(Sandbox("PatchManifest.bytes"), FileShare::Read)) {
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
  StepUntil([&] { return UFile::GetFileSize(pack) > 0; });
  engine::Loop::pause(true);
  engine::Loop::pause(false);
  server.heal();
  EXPECT_EQ(Update(2), "game");
  EXPECT_TRUE(Load("Data/Large") == Long(300000));
  EXPECT_FALSE(server.requests().back().ends_with("bytes=0-"));
}

TEST_F(UpdateTest, APackWithOtherFilesThanTheManifestChangesNothingAndIsFetchedAfresh) {
  Save("Data/Text.txt", "one");
  Release(1);
  Save("Data/Text.txt", "two");
  const std::string text = Release(2)->Elements.at("data/text")->addr;
  const Bytes good = *UFile::ReadFile(Pack(2), FileShare::Read);
  UFile::CreateFile(folder + "/other/data/evil.ua", "evil");
  FilePacker::PackFiles(folder + "/other", Pack(2));
  Start(1);
  EXPECT_EQ(Update(2), noFiles);
  engine.expectError("没有找到资源 data/text");
  EXPECT_EQ(Load("Data/Text"), "one");
  EXPECT_FALSE(UFile::Exist(Sandbox("versiondata/data/evil.ua")));
  UFile::CreateFile(folder + "/other/" + text, "evil");
  FilePacker::PackFiles(folder + "/other", Pack(2));
  EXPECT_EQ(TryAgain(2), noFiles);
  UFile::CreateFile(Pack(2), good);
  EXPECT_EQ(TryAgain(2), "game");
  EXPECT_EQ(Load("Data/Text"), "two");
}

TEST_F(UpdateTest, TheRulesCanLetThePlatformDownloadInTheBackground) {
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
  server.fault("3/Default_HD.zip", Fault::Cut, 1000, 1);
  server.fault("3/Default_HD.zip", Fault::Status, 500, 1);
  engine.expectError("HTTP status 500");
  engine.expectError("Default_HD.zip.3 下载失败");
  engine.expectError("bg download failed 3");
  EXPECT_EQ(Update(3), noFiles);
  // It was whole, but the application ended before it took its name.
  const std::string pack = folder + "/data/versiondata/downloadCache/Default_HD.zip.3";
  UFile::CopyFile(Pack(3), pack + ".part", true);
  EXPECT_EQ(TryAgain(3), "game");
  EXPECT_EQ(Load("Data/New"), "new");
  EXPECT_TRUE(Load("Data/Newer") == Long(100000));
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
  EXPECT_EQ(installed(), "22");
  // The pack finds room, but not its files.
  UFile::CopyFile(Pack(3), Sandbox("versiondata/downloadCache/3"), true);
  UFile::DeleteFile(Sandbox("versiondata/downloadCache/3.tmp"));
  engine.expectError("Can't write");
  {
    FullDisk disk(20);
    EXPECT_EQ(Update(3), noFiles);
  }
  Restart(1);
  EXPECT_EQ(installed(), "22");
  const size_t before = server.requests().size();
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(server.requests().size(), before);
  Restart(1);
  server.heal();
  EXPECT_EQ(Update(3), "game");
  EXPECT_EQ(installed(), "33");
}

TEST_F(UpdateTest, WhoeverLeavesWhileTheManifestComesStartsOver) {
  Save("Data/A.txt", "one");
  Release(1);
  Save("Data/A.txt", "two");
  Release(2);
  Start(1);
  server.fault("PatchManifest.bytes", Fault::Slow, 200, 1);
  engine.finishAll = false;  // frames go on while it comes
  Ref<Vorn::Fsm::FsmManager> states = Vorn::Fsm::FsmManager::Instance();
  states->ChangeState(State::CheckResUpdate);
  states->SendMesg("1.0.2");
  StepUntil([&] { return !server.requests().empty(); });
  engine::Loop::pause(true);
  engine::Loop::pause(false);
  const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(400);
  StepUntil([&] { return std::chrono::steady_clock::now() > end; });
  EXPECT_EQ(Load("Data/A"), "one");
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Load("Data/A"), "two");
  EXPECT_EQ(server.requests().size(), 3u);
}

TEST_F(UpdateTest, WaitsForAServerVersionOfThreeParts) {
  Release(1);
  Start(1);
  Ref<Vorn::Fsm::FsmManager> states = Vorn::Fsm::FsmManager::Instance();
  states->ChangeState(State::CheckResUpdate);
  engine.expectError("must have three parts, not \"\"");
  engine.steps(10);
  EXPECT_EQ(Global("events"), "login ends; ");
  engine.expectError("must have three parts, not \"1..1\"");
  states->SendMesg("1..1");
  engine.steps(2);
  EXPECT_EQ(states->RunStateType(), static_cast<int>(State::CheckResUpdate));
  states->SendMesg("1.0.1");
  engine.steps(2);
  EXPECT_EQ(states->RunStateType(), static_cast<int>(State::Game));
}

TEST_F(UpdateTest, ADamagedManifestIsFetchedAgain) {
  Save("Data/A.txt", "one");
  Release(1);
  Save("Data/A.txt", "two");
  Release(2);
  Start(1);
  EXPECT_EQ(Update(2), "game");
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
  EXPECT_EQ(Update(3), "game");
  EXPECT_EQ(Load("Data/A") + Load("Data/B"), "a3b2");
}

TEST_F(UpdateTest, TheRulesFetchZipArchives) {
  Release(1);
  Start(1);
  UFile::CreateFile(releases + "/network/part/a.txt", "a");
  ASSERT_EQ(std::system(("cd " + releases + "/network && zip -qr a.zip part").c_str()), 0);
  auto fetch = [&](int number, const std::string& path) {
    ResManager::Instance()->DownloadZipFileAsync(number, server.address() + path,
                                                 folder + "/fetched/a");
    StepUntil([&] { return Global("events").ends_with("9155 " + std::to_string(number) + "; "); });
  };
  fetch(1, "/none.zip");
  engine.expectError("Not a zip archive");
  fetch(2, "/part/a.txt");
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
  // One file is replaced, the other can't be.
  std::vector<std::string> files{manifest->Elements.at("data/a")->addr,
                                 manifest->Elements.at("data/b")->addr};
  const std::string obstacle = Sandbox("versiondata/" + std::ranges::max(files));
  auto obstruct = [&] {
    std::filesystem::remove(obstacle);
    std::filesystem::create_directories(obstacle + "/folder");
  };
  obstruct();
  engine.expectError("Can't move the file");
  EXPECT_EQ(Update(3), noFiles);
  std::filesystem::remove_all(obstacle);
  Restart(1);  // which finishes what has begun
  EXPECT_EQ(Load("Data/A") + Load("Data/B"), "threethree");
  EXPECT_EQ(Update(2), "game");
  EXPECT_EQ(Load("Data/A") + Load("Data/B"), "twotwo");

  // To the version that was shipped, too.
  Restart(1);
  obstruct();
  EXPECT_EQ(Update(3), noFiles);
  std::filesystem::remove_all(obstacle);
  Restart(1);
  EXPECT_EQ(Update(1), "game");
  EXPECT_EQ(Load("Data/A") + Load("Data/B"), "oneone");
}

}  // namespace client
