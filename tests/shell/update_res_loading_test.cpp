/*
 * Drives the update screen by its events: the tests send patch messages, then read back the texts,
 * the slider, the dialogs and the operations that the screen asks for in return. A small Lua
 * script takes the part of the game's rules and keeps the latest dialog and its buttons in
 * globals, where Dialog and Press find them. Real time is moved by hand where speeds are measured,
 * and frames are stepped where something has to glide or be clicked.
 */
#include "client/shell/update_res_loading.h"

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/patch/patch_events.h"
#include "client/assets/patch/patch_helper.h"
#include "client/assets/patch/patch_manager.h"
#include "client/core/ufile.h"
#include "engine/assets/assets.h"
#include "engine/frame/input.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "tests/shell/shell_test.h"

namespace client {
namespace {

using namespace Vorn::Res::Patch;

// The screen of the sample content, and rules whose dialogs keep their buttons.
class UpdateScreen : public ShellTest {
 protected:
  UpdateScreen() {
    std::filesystem::copy("content/Works/Resources/UIV2", folder + "/package/resources/UIV2",
                          std::filesystem::copy_options::recursive);
    // The dialog functions join their texts with commas and keep the callbacks as the globals ok
    // and cancel, so nothing is confirmed until a test calls Press. GetLanguage answers an unknown
    // key with the key itself, which is why most of the expected texts below are keys.
    Write("resources/main.lua", R"(
      Game, QualityConfig, texts = {}, {}, {downloading = "{0}|{1}|{2}|{3}|{4}", foundnewversionapp = "new {0}"}
      function _ShowOptionDialog(yes, no, ...) dialog, ok, cancel = table.concat({...}, ","), yes, no end
      function showConfirmDialog(click, text) dialog, ok = text, click end
      return { GetLanguage = function(key) return texts[key] or key end }
    )");
    Start();
    engine.steps(2);
    object = engine::copy(engine::Builtin::load<engine::Template>("UIV2/UIPanel/UILoading"));
    object->add<UpdateResLoading>();
    // Keeps the operations in the order in which they arrive, so that a test can compare the whole
    // list.
    EventManager::Instance()->AddListener(
        EEventType::PatchOperationEvent,
        Delegate<void(const Ref<IMessage>&)>([this](const auto& message) {
          asked.push_back(refCast<PatchEventMessageDefine::OperationEvent>(message)->operation);
        }));
  }

  std::string Text(const std::string& child) {
    return object->transform()
        ->find("loadingPanel/" + child)
        ->object()
        ->get<engine::TextView>()
        ->text();
  }
  static std::string Dialog() { return Global("dialog"); }
  static void Press(const std::string& button) {
    LuaManager::Instance()->LoadString(button + "()");
  }

  // A weak reference doesn't keep the screen alive, so a test can destroy it while the fixture
  // lives on.
  Weak<engine::SceneObject> object;
  std::vector<EPatchOperation> asked;
};

TEST_F(UpdateScreen, TellsStepSizesAndTheMeanOfThreeSpeeds) {
  auto slider = object->inChildren<Vorn::UI::USlider>(true);
  EXPECT_EQ(Text("loadtip"), "loading_tips_3");
  EXPECT_FLOAT_EQ(slider->value(), 0.15f);
  PatchEventDispatcher::SendPatchStepsChangeMsg(EPatchStates::GetDonwloadList);
  // A step that the screen doesn't know.
  PatchEventDispatcher::SendPatchStepsChangeMsg(EPatchStates{9});
  EXPECT_EQ(Text("loadtip"), "GetDonwloadList");

  constexpr int mega = 1 << 20;
  // Sets the real clock to exactly 1 s, so that 2 MB have come within one second. The mean is
  // taken over three speeds even though two are still missing: 2048 KB / 3 = 682.7 KB/s.
  engine.advanceReal(1 - engine::Time::realNow());  // the first speed counts from the start
  PatchEventDispatcher::SendDownloadFilesProgressMsg(0.2f, 2 * mega, 10 * mega, false, 1, 3);
  EXPECT_EQ(Text("loadtip"), "682.7KB/s|   2.0MB|  10.0MB|1|3");
  EXPECT_EQ(Text("percent"), "20%");
  // Another 8 MB in 2 s make 4 MB/s, and (2 + 4 + 0) / 3 gives 2.0 MB/s.
  engine.advanceReal(2);
  PatchEventDispatcher::SendDownloadFilesProgressMsg(0.999f, 10 * mega, 10 * mega, false, 3, 3);
  EXPECT_EQ(Text("loadtip"), "   2.0MB/s|  10.0MB|  10.0MB|3|3");
  // The percentage is cut off, not rounded: 99.9 becomes 99.
  EXPECT_EQ(Text("percent"), "99%");
  // It takes three speeds of zero to push both 2 and 4 MB/s out of the mean.
  for (int i = 0; i < 3; ++i) {  // the download stands still
    engine.advanceReal(1);
    PatchEventDispatcher::SendDownloadFilesProgressMsg(0.999f, 10 * mega, 10 * mega, false, 3, 3);
  }
  EXPECT_EQ(Text("loadtip"), "  0.0KB/s|  10.0MB|  10.0MB|3|3");
  PatchEventDispatcher::SendDownloadFilesProgressMsg(0.5f, 10 * mega, 10 * mega, true, 3, 3);
  EXPECT_EQ(Text("loadtip"), "Unzipping");
  engine.steps(4);
  EXPECT_FLOAT_EQ(slider->value(), 0.5f);  // by now the slider has glided to its value
}

TEST_F(UpdateScreen, AsksThePlayerAndGoesOn) {
  Ref<EventManager> bus = EventManager::Instance();
  // No button is pressed for this message, yet it accounts for the first operation in the list
  // below; the other three follow a press each.
  PatchEventDispatcher::SendFoundUpdateFilesMsg(3, 100);
  bus->PostMessage(EEventType::WebPatchManifestDownloadFailed);
  EXPECT_EQ(Dialog(), "downloadpatchmanifestfail");
  Press("ok");
  PatchEventDispatcher::SendWebFileDownloadFailedMsg("a", "no room");
  EXPECT_EQ(Dialog(), "faildownloadfail");
  Press("ok");
  PatchEventDispatcher::SendWebFileCheckFailedMsg("a");
  EXPECT_EQ(Dialog(), "filecheckinvaildfail");
  Press("ok");
  EXPECT_EQ(asked, (std::vector{EPatchOperation::BeginingDownloadWebFiles,
                                EPatchOperation::TryDownloadWebPatchManifest,
                                EPatchOperation::TryDownloadWebFiles,
                                EPatchOperation::TryDownloadWebFiles}));

  auto found = New<PatchEventMessageDefine::FoundForceInstallAPP>();
  found->NewVersion = "2.0.1";
  found->InstallURL = "market://details?id=game";
  bus->PostMessage(EEventType::FoundForceInstallAPP, found);
  // The new version has been put in place of {0} in the text of the app update.
  EXPECT_EQ(Dialog(), "hint,new 2.0.1,tip_goto_renew,tip_out_game");
  Press("ok");
  EXPECT_EQ(engine::device().openedAddresses, std::vector{found->InstallURL});
  EXPECT_FALSE(engine::Loop::quitting());
  Press("cancel");
  EXPECT_TRUE(engine::Loop::quitting());
}

TEST_F(UpdateScreen, TakesThePlaceOfTheOneBefore) {
  auto root = engine::createObject("UIRoot", engine::createObject("UICanvas(Clone)"));
  // Removes the fixture's own screen, so that the state has to bring its own.
  engine::destroyNow(object.lock());
  // The second round enters the state while the hidden screen of the first is still there. There
  // must again be one child, and a visible one.
  for (int i = 0; i < 2; ++i) {
    Vorn::Fsm::FsmManager::Instance()->ChangeState(State::CheckResUpdate);
    engine.steps(4);
    ASSERT_EQ(root->children().size(), 1u);
    EXPECT_TRUE(root->children()[0]->active());
    root->children()[0]->setActive(false);  // the rules hide this part in the game
  }
}

TEST_F(UpdateScreen, RepairsByForgettingWhatWasDownloaded) {
  bool fixed = false;
  EventManager::Instance()->AddListener(
      EEventType::OnFixApp, Delegate<void(const Ref<IMessage>&)>([&](auto&) { fixed = true; }));
  Vorn::Res::AssetBundleManager::Instance()->appPatchManifest = New<PatchManifest>();
  Ref<PatchManager> patches = PatchManager::Instance();
  patches->_cache = New<PatchCache>();
  patches->_cache->CacheDownloadPatchFile("damaged.ua", "1");
  const std::string record = PatchHelper::GetSandboxCacheFilePath();
  // Proves that the record names the damaged file beforehand; otherwise its absence at the end
  // would mean nothing.
  EXPECT_NE(UFile::ReadFileStr(record).find("damaged"), std::string::npos);
  // Clicks where the button really lies, with a step between press and lift so that the input sees
  // both.
  engine::Vec3 button = object->transform()->find("loadingPanel/repaire")->position();
  int finger = engine::Input::press({button.x, button.y});
  engine.step();
  engine::Input::lift(finger);
  engine.step();
  EXPECT_EQ(Dialog(), "hint,fixapptip,confirm,cancel");
  EXPECT_FALSE(fixed);
  Press("ok");
  EXPECT_TRUE(fixed);
  EXPECT_TRUE(engine::Loop::quitting());
  EXPECT_EQ(UFile::ReadFileStr(record).find("damaged"), std::string::npos);
}

}  // namespace
}  // namespace client
