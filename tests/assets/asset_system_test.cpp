/*
 * Steps the asset system frame by frame over small files that each test writes for itself, and
 * checks when results arrive, how long loaders live and what is logged. One fixture works on loose
 * files, the other on bundles that are also entered in the manifest. A test makes references, asks
 * them for assets, lets frames pass, and then compares the trace that callbacks leave with the
 * owners, states and number of the loaders. Many checks hang on time: a loader without owners is
 * kept for three seconds, so the number of frames between two checks decides whether it is still
 * there.
 */
#include "client/assets/asset_system.h"

#include "client/assets/asset_bundle_loader.h"
#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_reference.h"
#include "client/assets/asset_scene.h"
#include "client/assets/patch/dlc_downloader_manager.h"
#include "client/assets/patch/patch_manager.h"
#include "client/assets/res_manager.h"
#include "client/core/lua/lua_state.h"
#include "client/core/settings.h"
#include "client/core/threads/task_manager.h"
#include "engine/assets/template.h"
#include "engine/frame/time.h"
#include "engine/graphics/graphics.h"
#include "engine/pipeline/pipeline_asset.h"
#include "tests/client_fixture.h"

namespace client::Vorn::Res {
namespace {

// A frame is a tenth of a second.
class AssetSystemTest : public ClientTest {
 protected:
  AssetSystemTest() { engine.finishAll = true; }

  void StartResourceMode() {
    AssetSystem::Initialize("Assets/Works/Resources", EAssetLoadMode::ResourceMode,
                            ResDefine::Default_HD, New<AssetsDecrypter>());
    RunModules();
  }
  static Ref<ResManager> Resources() { return ResManager::Instance(); }

  // With 0 seconds the engine takes its step though no time passes. Tests use that to look at a
  // load that has only just begun.
  void Frames(int count, double seconds = 0.1) {
    for (int i = 0; i < count; ++i) engine.step(seconds);
  }

  // The names of assets as their loads complete.
  AssetReference::Callback Note() {
    // The callback captures the fixture, not the reference. Each entry ends in a space, so two
    // deliveries of Icon read "Icon Icon ", and a load without a result adds "none ".
    return [this](const Ref<AssetOperationHandle>& handle) {
      Ref<engine::Entity> asset = handle->AssetObject();
      done += (asset ? asset->name() : "none") + " ";
    };
  }

  std::string done;
};

// Bundles of one text each, known to the app manifest.
class BundleTest : public AssetSystemTest {
 protected:
  // Counted before a test adds anything, so a count that is back at this number shows that the
  // test's own loaders are gone.
  BundleTest() {
    StartBundleMode();
    atStart = AssetSystem::GetLoaderCount();
  }

  // The text in the bundle is the bundle's own path, so that Text() tells which bundle an asset
  // came from. The element is returned so that a test can still set its checksum or mark it as a
  // download before the first load.
  Ref<Patch::PatchElement> Add(const std::string& path, std::vector<std::string> depends = {},
                               const std::string& asset = "text.txt") {
    WriteBundle(path + ".ua", {{asset, engine::toBytes(path)}});
    auto element = New<Patch::PatchElement>();
    element->path = path;
    element->addr = path + ".ua";
    element->dep = std::move(depends);
    manager->appPatchManifest->ElementList.push_back(element);
    // Done after each addition, so that the lookups agree with the longer list.
    manager->appPatchManifest->BuildLookups();
    return element;
  }
  static Ref<AssetBundleLoader> Loader(const std::string& path) {
    return refCast<AssetBundleLoader>(AssetSystem::TryGetLoader(path));
  }
  // Gives an empty string both when there is no asset and when the asset isn't a text, so a failed
  // load can be compared like any other result.
  static std::string Text(const Ref<AssetOperationHandle>& handle) {
    auto text = refCast<engine::TextAsset>(handle->AssetObject());
    return text ? engine::toText(text->bytes()) : "";
  }
  // Leaves behind a loader that lost its last owner in the middle of its opening. The frame
  // without time begins the opening; then only the real clock moves, by more than the three
  // seconds of grace, so that Release() drops the loader before another frame could finish the
  // work.
  void LetGoWhileItOpens(const Ref<AssetReference>& bundle) {
    bundle->LoadAssetAsync("text");
    Frames(1, 0);
    bundle->Release();
    engine.advanceReal(4);
    AssetSystem::Release();
  }

  Ref<AssetBundleManager> manager = AssetBundleManager::Instance();
  int atStart = 0;  // loaders that the start leaves open
};

}  // namespace

TEST_F(AssetSystemTest, DeliversResultsTenAFrameAndOnlyToThoseWhoStillWait) {
  StartResourceMode();
  for (int i = 0; i < 13; ++i) Write("resources/t" + std::to_string(i) + ".txt", "x");
  std::vector<int> delivered;
  std::vector<Ref<AssetReference>> references;
  for (int i = 0; i < 13; ++i) {
    references.push_back(Resources()->AsyncLoad("t" + std::to_string(i),
                                                [&delivered, i](const Ref<engine::Entity>& asset) {
                                                  ASSERT_TRUE(asset);
                                                  delivered.push_back(i);
                                                  // The index is noted before this throws, so the
                                                  // failing delivery is counted as well.
                                                  if (i == 1)
                                                    throw std::runtime_error("second fails");
                                                }));
  }
  while (!references.back()->isLoadFinish()) Frames(1);
  // The frame in which the last load ends hands out nothing yet, so there is still time to release
  // a reference whose result is ready.
  EXPECT_TRUE(delivered.empty());
  references[0]->Release();
  engine.expectError("second fails");
  Frames(1);
  EXPECT_EQ(delivered, (std::vector{1}));  // the failure ends this frame's deliveries
  Frames(1);
  // Ten more in one frame make 11 with the one before. Of the 13 loads the first was released and
  // never reports, so one is left for the next frame, and 12 is the final number.
  EXPECT_EQ(delivered.size(), 11u);
  Frames(1);
  EXPECT_EQ(delivered.size(), 12u);
}

// The manifest can't be read with the key that was set. The system then stays uninitialized
// however many frames pass, and the error names both the file and the setting.
TEST_F(AssetSystemTest, ADamagedApplicationManifestIsNamedAndNothingStarts) {
  Settings::Set("luaKey", std::string(32, 'k'));
  Write("PatchManifest.bytes", std::string(64, 'x'));
  AssetSystem::Initialize("Assets/Works/Resources", EAssetLoadMode::BundleMode,
                          ResDefine::Default_HD, New<AssetsDecrypter>());
  engine.expectError("/PatchManifest.bytes: client::BadSetting: The setting \"luaKey\"");
  Frames(5);
  EXPECT_FALSE(AssetSystem::Initialized());
}

TEST_F(AssetSystemTest, CallsBackAlsoWhenNobodyKeepsTheReference) {
  StartResourceMode();
  Write("resources/note.txt", "x");
  int called = 0;
  // The returned reference is dropped at once, so the load itself has to last until its callback
  // has run.
  Resources()->AsyncLoad("note", [&](const auto& asset) { called += asset ? 1 : 10; });
  Resources()->AsyncLoadAsset("note", [&](const auto& asset) { called += asset ? 1 : 10; });
  engine.expectError("Failed to load asset object : missing : missing");
  // A missing asset is reported with an empty one. The weights tell the cases apart: 1 + 1 for the
  // two notes that are found and 100 for this one make 102, while a note that isn't found would
  // add 10.
  Resources()->AsyncLoad("missing", [&](const auto& asset) { called += asset ? 1 : 100; });
  Frames(5);
  EXPECT_EQ(called, 102);
}

TEST_F(AssetSystemTest, WhatIsMissingIsNamedWithTheLineOfTheRulesThatWantedIt) {
  StartResourceMode();
  LuaState rules;
  // The rules ask for Towers/Gaol, but the log has the path in lower case.
  engine.expectError("Failed to load asset object : towers/gaol");
  rules.Run("Client.ResManager.Instance:AsyncLoad('Towers/Gaol', function() end)", "Towers");
  Frames(5);
  // The chunk was given the name Towers, and the load stands in its first line.
  EXPECT_TRUE(engine.logged("Towers:1: in main chunk"));
}

TEST_F(AssetSystemTest, ALoadGoesThoughAFunctionOfTheRulesMentionsIt) {
  StartResourceMode();
  Write("resources/note.txt", "x");
  // The pointers are weak so that watching the loads doesn't keep them alive. The callback in Lua
  // mentions the very reference that holds it, a ring that has to come apart after a delivery as
  // well as after an early release.
  std::vector<Weak<AssetReference>> loads;
  LuaState lua;
  lua.SetGlobal("watch", Delegate<void(Ref<AssetReference>)>(
                             [&](const auto& reference) { loads.emplace_back(reference); }));
  lua.Run(R"(
    delivered = 0
    local function load(how)
      local reference
      reference = Client.ResManager.Instance[how](Client.ResManager.Instance, "note", function()
        delivered = delivered + 1
        reference:Release()
      end)
      watch(reference)
      return reference
    end
    load("AsyncLoad")
    load("AsyncLoadAsset")
    load("AsyncLoad"):Release()
  )",
          "test");
  Frames(40);
  // The first two loads deliver and then release themselves. The third is released before any
  // frame runs, so its function isn't called.
  EXPECT_EQ(lua.Global<int>("delivered"), 2);
  // In Lua, what a finalized object held may only be freed by a later cycle, so one collection
  // might not be enough to empty all three weak pointers.
  lua.Collect();
  lua.Collect();
  EXPECT_EQ(loads, std::vector<Weak<AssetReference>>(3));
}

// The rules load the pipeline's asset at each entry into the world.
TEST_F(AssetSystemTest, ANewPipelineTakesThePlaceOfTheOneBefore) {
  StartResourceMode();
  for (const char* name : {"low", "high"}) {
    Write(std::string("resources/") + name + ".asset", R"({"class": "PipelineAsset"})");
  }
  engine.expectError("missing");
  engine.expectError("rendx asset");
  // The missing asset has to leave low in use. The second high asks for the pipeline that is
  // already there, which must not leave a second owner behind: the count at the end is 1.
  for (const char* name : {"low", "missing", "high", "high"}) {
    Resources()->LoadPipelineAsset(name);
    Frames(5);
    ASSERT_TRUE(engine::PipelineAsset::graphics());
    bool isMissing = name == std::string("missing");
    EXPECT_EQ(engine::PipelineAsset::graphics()->name(), isMissing ? "low" : name);
  }
  // Seven seconds are more than the three for which the loader of low is kept after high has
  // replaced it.
  Frames(70);
  EXPECT_EQ(AssetSystem::GetLoaderCount(), 1);
  EXPECT_EQ(AssetSystem::TryGetLoader("high")->RefCount, 1);
}

TEST_F(AssetSystemTest, OneHandleServesAllWhoLoadTheSameAsset) {
  StartResourceMode();
  Write("resources/UI/Button.txt", "x");
  Write("resources/UI/Icon.txt", "x");
  auto first = New<AssetReference>("UI/Icon", Note());
  // The path differs from the others only in its capitals and leads to the same loader. The
  // exception comes between two other owners, to show that it doesn't keep the later one from its
  // result.
  auto second = New<AssetReference>("ui/icon", AssetReference::Callback([](const auto&) {
                                      throw std::runtime_error("an owner fails");
                                    }));
  auto third = New<AssetReference>("UI/Icon", Note());
  engine.expectError("an owner fails");
  for (const auto& reference : {first, second, third}) reference->LoadAssetAsync("Icon");
  auto gone = New<AssetReference>("UI/Icon", Note());
  gone->LoadAssetAsync("Icon");
  gone->Release();  // the released reference tells its owner nothing more
  EXPECT_EQ(AssetSystem::GetLoaderCount(), 1);
  Frames(4);
  // One entry each from first and third: the second owner threw, and the fourth was released
  // before the result came.
  EXPECT_EQ(done, "Icon Icon ");
  third->LoadAssetAsync("Icon");  // the callback comes inside this call
  EXPECT_EQ(done, "Icon Icon Icon ");
  // Three owners, although third has asked twice: a reference counts once, however often it loads.
  EXPECT_EQ(AssetSystem::GetAllLoaders()[0]->RefCount, 3);

  third->SetResourcesPath("UI/Button");
  third->LoadAssetAsync();
  Frames(4);
  EXPECT_EQ(done, "Icon Icon Icon Button ");
  // By turning to the button, third has given up the icon, which is left with two owners.
  EXPECT_EQ(AssetSystem::GetAllLoaders()[0]->RefCount, 2);

  for (const auto& reference : {first, second, third}) reference->Release();
  // At a tenth of a second each these are 3.1 seconds, just over the time for which a loader
  // without owners is kept.
  Frames(31);
  EXPECT_EQ(AssetSystem::GetLoaderCount(), 0);
  engine.expectError("AssetOperationHandle is invalid");
  first->SetResourcesPath("UI/Icon");
  auto handle = first->LoadAssetSync();
  EXPECT_EQ(first->LoadAssetSync(), handle);
  // Closes the loader although first still owns it. The handle that the test keeps outlives it,
  // and has to answer as invalid and log the error expected above when it is used.
  AssetSystem::ForceReleaseAll();
  EXPECT_FALSE(handle->IsValid());
  EXPECT_EQ(handle->States(), EAssetStates::None);
  EXPECT_FALSE(first->IsAcitive());
  handle->Completed()->Add(Note());
}

// The fixture's constructor has already gone through the start, so it is enough to look at what
// that has left alive.
TEST_F(BundleTest, TheStartWarmsTheShadersUp) {
  auto variants = engine::liveObjects<engine::ShaderVariants>();
  ASSERT_EQ(variants.size(), 1u);
  EXPECT_TRUE(variants[0]->warm());
}

TEST_F(BundleTest, HoldsItsDependenciesAndLetsGoThreeSecondsAfterTheLastOwner) {
  Add("base");
  Add("castle", {"base"});
  auto first = New<AssetReference>("Castle", none);
  auto second = New<AssetReference>("castle", Note());
  first->LoadAssetAsync("text");
  second->LoadAssetAsync("text");
  Ref<AssetBundleLoader> base = Loader("base"), castle = Loader("castle");
  // The castle has two owners, but its loader holds the base only once.
  EXPECT_EQ(base->RefCount, 1);
  Frames(1, 0);
  // The castle waits until its base is loaded.
  EXPECT_EQ(castle->States, ELoaderStates::CheckDepends);
  while (!second->isLoadFinish()) Frames(1);
  EXPECT_EQ(done, "text ");
  EXPECT_TRUE(base->CacheBundle);

  first->Release();
  second->Release();
  // The loss is passed on at once: the base is without owners as soon as the castle is, not only
  // when the castle closes.
  EXPECT_EQ(base->RefCount, 0);
  // Only two seconds, so the calls that follow find nothing old enough to close.
  Frames(20);
  AssetSystem::Release();
  AssetSystem::ReleaseScene();
  second->SetResourcesPath("castle");
  second->LoadAssetAsync("text");  // the bundle hasn't been closed yet, so it isn't opened again
  // Four seconds, longer than the grace, but the castle has an owner again and the time since the
  // earlier release no longer counts.
  Frames(40);
  EXPECT_EQ(Loader("castle"), castle);
  EXPECT_TRUE(castle->CacheBundle);
  second->Release();
  // The owner has left just now, so this call closes nothing. The three seconds start afresh with
  // each last release.
  AssetSystem::Release();
  EXPECT_TRUE(castle->CacheBundle);
  Frames(61);
  EXPECT_EQ(AssetSystem::GetLoaderCount(), atStart);
  EXPECT_FALSE(castle->CacheBundle);
  EXPECT_TRUE(base->IsDestroy);

  auto atOnce = New<AssetReference>("castle", none);
  // Both bundles were closed, so this one call has to open the base and the castle again and
  // return the text without a frame in between.
  EXPECT_EQ(Text(atOnce->LoadAssetSync("text", false, false)), "castle");
  EXPECT_TRUE(Loader("base")->CacheBundle);
}

// When a list of files is wrong, the log says so, and everybody still gets his asset.
TEST_F(BundleTest, BundlesThatNeedEachOtherOrTooManyOthersOpenAllTheSame) {
  Add("self", {"self"});
  // Hat needs coat, coat needs shoes and shoes need hat: a ring of three. The bundle before is a
  // ring of one, and coat leads into that as well.
  Add("hat", {"coat"});
  Add("coat", {"shoes", "self"});
  Add("shoes", {"hat"});
  // A chain of 1001 bundles, link0 to link1000, in which each needs the next. Depth alone mustn't
  // keep the first from opening.
  constexpr int links = 1000;
  for (int i = 0; i < links; ++i) {
    Add("link" + std::to_string(i), {"link" + std::to_string(i + 1)});
  }
  Add("link" + std::to_string(links));
  std::vector<std::string> later;
  // knot40 is added first and needs nothing; knot0 comes last and needs the other 40. Each knot
  // doubles the number of ways down, so a walk that followed each way separately would make 2^40
  // visits from knot0. The test only ends in reasonable time if a bundle that has been seen isn't
  // walked through again.
  for (int i = 40; i >= 0; --i) {  // each needs all that follow
    Add("knot" + std::to_string(i), later);
    later.push_back("knot" + std::to_string(i));
  }
  // The coat is asked for first, so the way goes from coat to shoes to hat and closes there. That
  // is why the hat is the one to do without.
  engine.expectError("hat does without coat");
  engine.expectError("self does without self");
  engine.expectError("does without link100");
  for (const char* path : {"coat", "hat", "self", "link0", "knot0"}) {
    SCOPED_TRACE(path);
    auto reference = New<AssetReference>(path, Note());
    EXPECT_EQ(Text(reference->LoadAssetSync("text", false, false)), path);
    auto later = New<AssetReference>(path, Note());
    later->LoadAssetAsync("text");
    Frames(10);
    EXPECT_EQ(std::exchange(done, ""), "text ");
    later->Release();
    reference->Release();
  }
  Frames(100);
  // Bundles in a ring mustn't count as each other's owners for good, or their loaders would stay
  // after the last reference has gone.
  EXPECT_EQ(AssetSystem::GetLoaderCount(), atStart);
}

TEST_F(BundleTest, BundlesThatNeedEachOtherOpenThoughOneIsDownloadedLater) {
  Add("hat", {"coat"});
  Add("coat", {"hat"})->isDlc = true;
  // With the file gone from the package and a new, empty cache, the coat is to be had from neither
  // place.
  std::filesystem::remove(engine::device().packageFolder + "/coat.ua");
  Patch::PatchManager::Instance()->_cache = New<Patch::PatchCache>();
  engine.expectError("没有找到资源 coat");
  engine.expectError("coat does without hat");
  engine.expectError("no such file");
  auto text = [](const std::string& path) {
    return Text(New<AssetReference>(path, none)->LoadAssetSync("text", false, false));
  };
  // The coat gives an empty text, so the sum is the hat's alone: the hat opens although the bundle
  // it needs is missing.
  EXPECT_EQ(text("hat") + text("coat"), "hat");
  // Plays the finished download: the file lies in the download folder, and the cache has an entry
  // for it. The failure before mustn't stick to the loader.
  WriteBundle("../data/Sandbox/versiondata/coat.ua", {{"text.txt", engine::toBytes("new coat")}});
  Patch::PatchManager::Instance()->_cache->CachedFileHashList["coat.ua"] = "";
  // Two results in one string: "new coat" from the download and "hat" from the package.
  EXPECT_EQ(text("coat") + text("hat"), "new coathat");
}

TEST_F(BundleTest, OpensAParkedBundleAgainWhenItIsWantedBack) {
  Add("slow");
  auto reference = New<AssetReference>("slow", Note());
  reference->LoadAssetAsync("text");
  Frames(1, 0);  // the bundle is being opened
  Ref<AssetBundleLoader> loader = Loader("slow");
  EXPECT_EQ(loader->States, ELoaderStates::CheckFile);
  reference->Release();
  // No frame runs here, so the opening is still under way when the grace is over. The loader
  // leaves the list but can't be closed yet.
  engine.advanceReal(4);
  AssetSystem::Release();
  EXPECT_EQ(AssetSystem::GetLoaderCount(), atStart);

  reference->SetResourcesPath("slow");
  reference->LoadAssetAsync("text");
  // The same loader returns to the list, instead of a second one for a file that is still being
  // opened.
  EXPECT_EQ(Loader("slow"), loader);
  // The mark is set while the old opening is still running, and is gone again once the asset has
  // been delivered.
  EXPECT_TRUE(loader->NeedReload);
  Frames(10);
  EXPECT_EQ(done, "text ");
  EXPECT_FALSE(loader->NeedReload);

  // A loader whose loads have ended meanwhile opens its bundle afresh, and keeps the assets loaded
  // from then on.
  Add("late");
  // Writes the bundle again with a second asset, so that one can be held while the other is
  // loaded.
  WriteBundle("late.ua", {{"text.txt", engine::toBytes("a")}, {"more.txt", engine::toBytes("b")}});
  auto late = New<AssetReference>("late", none);
  late->LoadAssetAsync("text");
  Frames(1, 0);
  late->Release();
  engine.advanceReal(4);
  AssetSystem::Release();
  // Unlike the case before, frames pass before anybody wants the bundle back, so the old loads end
  // without an owner.
  Frames(10);
  late->SetResourcesPath("late");
  Ref<AssetOperationHandle> text = late->LoadAssetSync("text", false, false);
  EXPECT_EQ(Text(text), "a");
  late->LoadAssetAsync("more");
  Frames(10);
  // Loading the second asset mustn't take away the first, which was handed out earlier.
  EXPECT_EQ(Text(text), "a");
  late->Release();

  // When a loader is wanted again, so are the bundles that it depends on.
  Add("base");
  Add("tower", {"base"});
  auto tower = New<AssetReference>("tower", none);
  tower->LoadAssetAsync("text");
  Frames(1, 0);
  tower->Release();
  engine.advanceReal(4);
  AssetSystem::Release();
  tower->SetResourcesPath("tower");
  tower->LoadAssetAsync("text");
  Frames(40);
  // These are slow, tower and base. The loader of "late" lost its owner four seconds ago and is
  // gone; without the base there would be only two.
  EXPECT_EQ(AssetSystem::GetLoaderCount(), atStart + 3);  // the loader of "slow" is still there
  tower->Release();

  // A bundle that nobody wants back is closed when its opening has ended.
  Add("lost");
  auto lost = New<AssetReference>("lost", Note());
  lost->LoadAssetAsync("text");
  Frames(1, 0);
  Ref<AssetBundleLoader> parked = Loader("lost");
  lost->Release();
  engine.advanceReal(4);
  AssetSystem::Release();
  Frames(40);
  EXPECT_TRUE(parked->IsDestroy);
  EXPECT_FALSE(parked->CacheBundle);
  // This is still the entry made by slow. The owner of "lost" was released and hears nothing.
  EXPECT_EQ(done, "text ");
}

TEST_F(BundleTest, WhatIsWantedBackAtOnceInAnyFrameStaysWhole) {
  Add("tower");
  WriteBundle("tower.ua", {{"text.txt", engine::toBytes("a")}, {"more.txt", engine::toBytes("b")}});
  // Waits 0 to 5 frames between letting go and asking again, so that the return meets the
  // abandoned opening at different points.
  for (int frames = 0; frames < 6; ++frames) {
    SCOPED_TRACE(frames);
    auto tower = New<AssetReference>("tower", none);
    LetGoWhileItOpens(tower);
    Frames(frames);
    tower->SetResourcesPath("tower");
    Ref<AssetOperationHandle> text = tower->LoadAssetSync("text", false, false);
    tower->LoadAssetAsync("more");
    Frames(10);
    EXPECT_EQ(Text(text), "a");
    tower->Release();
    // Seven seconds let the loader go altogether, so that the next round doesn't begin with what
    // this one has left.
    Frames(70);
  }
}

TEST_F(BundleTest, ABundleCanBeWantedBackInAnyFrameOfItsOpening) {
  Add("base");
  Add("tower", {"base"});
  // The same waits as in the test before, but now the return is a load over several frames, and
  // the base has to come back with the tower.
  for (int frames = 0; frames < 6; ++frames) {
    SCOPED_TRACE(frames);
    auto tower = New<AssetReference>("tower", Note());
    LetGoWhileItOpens(tower);
    Frames(frames);
    tower->SetResourcesPath("tower");
    tower->LoadAssetAsync("text");
    Frames(10);
    // Exactly one entry: the same reference made both loads, and the abandoned one mustn't report
    // as well.
    EXPECT_EQ(std::exchange(done, ""), "text ");
    tower->Release();
    Frames(70);
    EXPECT_EQ(AssetSystem::GetLoaderCount(), atStart);
  }
}

TEST_F(BundleTest, ALoadAtOnceWaitsForBundlesThatAreBeingOpened) {
  Add("base");
  Add("castle", {"base"});
  Add("tower", {"base"});
  auto base = New<AssetReference>("base", none), castle = New<AssetReference>("castle", Note());
  // The base is opened here without naming an asset, and the castle needs it too, so the tower
  // will find it half open.
  base->OnlyLoadAbASync();
  castle->LoadAssetAsync("text");
  Frames(1, 0);
  EXPECT_EQ(Loader("base")->States, ELoaderStates::CheckFile);
  auto tower = New<AssetReference>("tower", none);
  // The base has only reached CheckFile. This call has to bring that opening to its end before the
  // tower can give its text.
  EXPECT_EQ(Text(tower->LoadAssetSync("text", false, false)), "tower");
  EXPECT_TRUE(Loader("base")->CacheBundle);
  EXPECT_EQ(Text(base->LoadAssetSync("text", false, false)), "base");
  // The castle's owner asked for a load over frames, so he isn't called from inside somebody
  // else's load at once.
  EXPECT_EQ(done, "");
  Frames(10);
  EXPECT_EQ(done, "text ");
}

TEST_F(BundleTest, ReadsThePatchedFileFromTheDownloadFolder) {
  // The package's manifest has checksum 1 for all three. The local one keeps 1 for old, so the
  // package's file is read. It has 2 for fresh, and the cache lists the download with 2, so the
  // download is read. It has 2 for lost as well, but there is no download: that is logged, and the
  // package's file serves after all.
  Add("old")->md5 = "1";
  Add("fresh")->md5 = "1";
  Add("lost")->md5 = "1";
  manager->localPatchManifest = New<Patch::PatchManifest>();
  for (const char* path : {"old", "fresh", "lost"}) {
    auto element = New<Patch::PatchElement>();
    element->path = path;
    element->addr = std::string(path) + ".ua";
    element->md5 = path == std::string("old") ? "1" : "2";
    manager->localPatchManifest->ElementList.push_back(element);
  }
  manager->localPatchManifest->BuildLookups();
  Patch::PatchManager::Instance()->_cache = New<Patch::PatchCache>();
  Patch::PatchManager::Instance()->_cache->CachedFileHashList["fresh.ua"] = "2";
  WriteBundle("../data/Sandbox/versiondata/fresh.ua", {{"text.txt", engine::toBytes("patched")}});

  auto load = [](const std::string& path) {
    return Text(New<AssetReference>(path, none)->LoadAssetSync("text", false, false));
  };
  EXPECT_EQ(load("old"), "old");
  EXPECT_EQ(load("fresh"), "patched");
  engine.expectError("没有找到资源 lost");
  EXPECT_EQ(load("lost"), "lost");
  engine.expectError("not find assetbundle nowhere");
  EXPECT_EQ(load("nowhere"), "");
  Write("resources/note.txt", "built in");
  // With true as its second argument the load takes the loose file, although the system runs on
  // bundles.
  EXPECT_EQ(Text(New<AssetReference>("note", none)->LoadAssetSync("note", true, false)),
            "built in");
  engine.expectError("the checksum is another");
  Add("damaged")->crc = 1;
  // A file with a wrong checksum gives nothing at all, whereas a missing download falls back on
  // the package.
  EXPECT_EQ(load("damaged"), "");
}

TEST_F(BundleTest, AnAssetThatWasLetGoOfIsLoadedAgain) {
  Add("castle");
  auto reference = New<AssetReference>("castle", none);
  auto first = reference->LoadAssetSync("text", false, false);
  // The reference stays in use and only its asset is let go. The next load mustn't hand out the
  // emptied handle.
  reference->ReleaseStableAsset();
  EXPECT_FALSE(first->IsAssetVaild());
  EXPECT_EQ(Text(reference->LoadAssetSync("text", false, false)), "castle");
}

TEST_F(BundleTest, WhoOpensTheBundleAloneLeavesItsAssetsToOthers) {
  Add("castle");
  auto early = New<AssetReference>("castle", none), late = New<AssetReference>("castle", Note());
  // True as the last argument asks for the bundle itself, so the handle holds that and not the
  // text. The next owner asks with the same name and still has to get the text.
  Ref<AssetOperationHandle> bundle = early->LoadAssetSync("text", false, true);
  EXPECT_TRUE(refCast<engine::Bundle>(bundle->AssetObject()));
  late->LoadAssetAsync("text");
  Frames(10);
  EXPECT_EQ(done, "text ");
}

TEST_F(BundleTest, WhoIsReleasedInAnothersCallbackHearsNothing) {
  Add("castle");
  Ref<AssetReference> closed;
  // The capture is by reference because closed is only filled in the line after. Its release
  // happens while the results are being handed out.
  auto panel = New<AssetReference>("castle", [&](const auto&) { closed->Release(); });
  closed = New<AssetReference>("castle", Note());
  auto last = New<AssetReference>("castle", Note());
  for (const auto& reference : {panel, closed, last}) reference->LoadAssetAsync("text");
  Frames(10);
  // Panel is served first and releases closed before its turn, so of the two owners who note
  // something only the last does.
  EXPECT_EQ(done, "text ");
}

TEST_F(BundleTest, ABundleThatWasLetGoOfStaysOpenForOthers) {
  Add("castle");
  auto reference = New<AssetReference>("castle", none), other = New<AssetReference>("castle", none);
  auto text = other->LoadAssetSync("text", false, false);
  reference->LoadAssetSync("castle", false, true);
  // This owner held the bundle as its asset. Letting go of it mustn't close the file under the
  // other owner, who loads from it again.
  reference->ReleaseStableAsset();
  EXPECT_EQ(Text(other->LoadAssetSync("text", false, false)), "castle");
}

TEST_F(BundleTest, ShadersOfAFamilyComeFromItsOwnBundle) {
  // Also closes the loaders that the start has left open, which is why the count at the end is 0
  // and not atStart.
  AssetSystem::ForceReleaseAll();
  Add("shader/environment");
  for (const char* file : {"shader/environment.ua", "shader/shader.ua"}) {
    WriteBundle(file, {{"land.asset", engine::toBytes(R"({"class": "Shader"})")}});
  }
  Write("resources/Shaders/Unlit/Grid.asset", R"({"class": "Shader"})");
  int found = 0;
  for (const char* name : {"TelmURPShader/Environment/Land", "TelmURPShader/Land", "Other/Far/Land",
                           "Unlit/Grid"}) {  // the last shader only ships with the application
    Resources()->AsynLoadShader(
        name, [&](const Ref<engine::Shader>& shader) { found += shader != none; });
  }
  Frames(10);
  EXPECT_EQ(found, 4);
  engine.expectError("There is no shader Unlit/Gird");  // else nobody would say why nothing changes
  Resources()->AsynLoadShader("Unlit/Gird", none);
  Frames(71);
  EXPECT_EQ(AssetSystem::GetLoaderCount(), 0);  // the shaders are held by whoever got them
}

TEST_F(BundleTest, EveryStartClosesAllBundlesAndARepairForgetsTheDownloadsOnce) {
  Ref<Patch::PatchManager> patches = Patch::PatchManager::Instance();
  Add("open");
  auto open = New<AssetReference>("open", none);
  open->LoadAssetSync();
  // The mark holds for one start only: the first round finds the download forgotten, the second
  // finds its new entry kept.
  AssetSystem::SetClearAbAndDirty();
  for (bool kept : {false, true}) {
    patches->_cache->CacheDownloadPatchFile("a.ua", "1");
    StartBundleMode();
    EXPECT_EQ(patches->CacheContainFile("a.ua", "1"), kept);
    EXPECT_FALSE(open->IsAcitive());  // every start of the game finds the loader closed
  }
}

TEST_F(BundleTest, KeepsWhatTheUpdateShowsWhenPatchedBundlesComeIn) {
  Add("pictures");
  Add("ui/login", {"pictures"});
  Add("ui/shop");
  auto login = New<AssetReference>("ui/login", none);
  auto shop = New<AssetReference>("ui/shop", none);
  login->LoadAssetSync("text", false, false);
  auto handle = shop->LoadAssetSync("text", false, true);
  EXPECT_TRUE(refCast<engine::Bundle>(handle->AssetObject()));
  auto [names, texts] = handle->GetAllBundleAssets(ClassRef::Of<engine::TextAsset>());
  EXPECT_EQ(names, (std::vector<std::string>{"text.txt"}));
  EXPECT_EQ(texts.size(), 1u);
  // The type only filters the assets, not the names: the one text is still named, while the list
  // of shaders is empty.
  auto [sameNames, shaders] = handle->GetAllBundleAssets(ClassRef::Of<engine::Shader>());
  EXPECT_EQ(sameNames, names);
  EXPECT_TRUE(shaders.empty());
  // The login stays open, and so does the bundle it needs. The shop is closed although its
  // reference was never released, and has to load again afterwards.
  AssetSystem::ForceReleaseForHotUpdate();
  EXPECT_TRUE(login->IsAcitive());
  EXPECT_FALSE(shop->IsAcitive());
  EXPECT_TRUE(Resources()->isResUpdate());

  // Bundles that the login needs stay open for the next owners who ask.
  EXPECT_EQ(Text(login->LoadAssetSync("text", false, false)), "ui/login");
  EXPECT_TRUE(Loader("pictures")->CacheBundle);
  EXPECT_EQ(Text(shop->LoadAssetSync("text", false, false)), "ui/shop");
  for (const auto& reference : {login, shop}) reference->Release();
  Frames(70);
  // Zero rather than atStart, since the release for the update has closed the start's loaders too.
  EXPECT_EQ(AssetSystem::GetLoaderCount(), 0);
}

TEST_F(AssetSystemTest, WhoWantsAnAssetAtOnceGetsItThoughOthersAreLoadingIt) {
  StartResourceMode();
  Write("resources/note.txt", "x");
  auto patient = New<AssetReference>("note", Note());
  patient->LoadAssetAsync();
  auto hasty = New<AssetReference>("note", none);
  // Gets the asset inside this call while the other load is still under way. The patient owner
  // isn't served early by it; his callback waits for a frame.
  EXPECT_TRUE(hasty->LoadAssetSync("note", false, false)->AssetObject());
  EXPECT_EQ(done, "");
  Frames(2);
  EXPECT_EQ(done, "note ");
}

TEST_F(AssetSystemTest, WhatLoadsFromALooseFileAlsoExists) {
  StartResourceMode();
  Write("resources/models/Oak.asset", R"({"class": "Template"})");
  // Capitals don't matter and the extension may be left out, but a wrong extension, as below,
  // isn't forgiven.
  for (const char* path : {"models/Oak.asset", "Models/oak.asset", "models/oak"}) {
    EXPECT_TRUE(AssetSystem::CheckAssetExist(path)) << path;
  }
  EXPECT_FALSE(AssetSystem::CheckAssetExist("models/oak.txt"));
  EXPECT_EQ(Patch::DLCDownloaderManager::Instance()->GetDLCSize("models/oak"), 0);
}

TEST_F(AssetSystemTest, ASceneOpensThoughItsFileWasLoadedAhead) {
  StartResourceMode();
  Write("resources/scenes/arena.asset", R"({"class": "SceneFile", "objects": [{"name": "Gate"}]})");
  // This reference still holds the scene's file as an ordinary asset when the scene wants to open
  // it.
  auto ahead = New<AssetReference>("scenes/arena", none);
  ahead->LoadAssetAsync();
  Frames(3);
  auto scene = New<AssetScene>("scenes/arena");
  scene->Load(true, true, [&] { done += engine::findObject("Gate") ? "open" : "empty"; });
  Frames(5);
  EXPECT_EQ(done, "open");
}

TEST_F(AssetSystemTest, ScenesWaitForTheirActivationAndUnloadAfterIt) {
  engine.expectError("A task of nothing");
  StartResourceMode();
  TaskManager::CreateTask(none, none);  // a task without an owner lives through scene changes
  Write("resources/scenes/arena.asset", R"({"class": "SceneFile", "objects": [{"name": "Gate"}]})");
  int called = 0;
  // The file lies in another folder than this path says; the last part, arena, is what finds the
  // scene.
  auto scene = New<AssetScene>("levels/arena");
  // False as the second argument holds the activation back: the callback comes and the progress
  // stops at 90, but the objects of the scene aren't there yet.
  auto load = [&] { scene->Load(true, false, [&] { ++called; }); };
  load();
  Frames(5);
  EXPECT_EQ(called, 1);
  EXPECT_EQ(scene->Progress(), 90);
  EXPECT_FALSE(engine::findObject("Gate"));

  scene->UnLoad(true);  // the scene is only unloaded later, since it activates first
  Frames(5);
  EXPECT_EQ(engine::Scenes::find("arena"), 0);

  load();
  Frames(5);
  // Allows the activation that the load was held back from. Only in the frames after it do the
  // scene's objects appear.
  EXPECT_TRUE(scene->SetAllowActivate());
  Frames(3);
  EXPECT_TRUE(scene->IsDone());
  EXPECT_TRUE(engine::findObject("Gate"));
  scene->SetActiveScene();
  EXPECT_EQ(engine::Scenes::name(engine::Scenes::active()), "arena");
  scene->UnLoad(true);
  Frames(2);
  EXPECT_FALSE(engine::findObject("Gate"));
}

TEST_F(AssetSystemTest, ASceneThatFailedCanBeUnloadedAndLoadedAgain) {
  engine.expectError("Failed to load scene : later");
  StartResourceMode();
  Write("resources/scenes/other.asset", R"({"class": "SceneFile"})");
  int called = 0;
  auto scene = New<AssetScene>("later");
  scene->Load(true, true, [&] { ++called; });
  Frames(4);
  // The callback comes after a failure as well, so only IsDone() tells whether the scene is there.
  EXPECT_EQ(called, 1);
  EXPECT_FALSE(scene->IsDone());
  // Unloading what never opened has to bring the scene back to its beginning, so that the same
  // object can load again.
  scene->UnLoad(true);
  Write("resources/scenes/later.asset", R"({"class": "SceneFile", "objects": [{"name": "Gate"}]})");
  // Lets the engine list the folder's files anew.
  engine::Bundle::findOpen(folder + "/package/resources")->unload(true);
  scene->Load(true, true, [&] { ++called; });
  Frames(5);
  EXPECT_EQ(called, 2);
  EXPECT_TRUE(engine::findObject("Gate"));
}

}  // namespace client::Vorn::Res
