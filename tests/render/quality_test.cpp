/*
 * Tests GameQuality together with the Lua rules that it calls and the effects, shadows and device
 * settings that it controls. The rules and the change event both append to one Lua string, heard,
 * so a test can compare what ran and in which order; Take reads the string and empties it. Locks
 * recur throughout: a locked value hides what is set meanwhile, and cancelling brings the latest
 * wish back. Several tests replace a rule by one that fails, to see that the failure is reported
 * and the rest goes on.
 */
#include <gmock/gmock.h>

#include "client/core/event_manager.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/uplayer_prefs.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/render/features/fur_render_feature.h"
#include "client/render/quality/change_render_pipline.h"
#include "client/render/quality/game_quality.h"
#include "client/render/shadows/per_object_shadow_helper.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/shell/game.h"
#include "engine/device/device.h"
#include "engine/graphics/graphics.h"
#include "engine/pipeline/pipeline_asset.h"
#include "tests/shell/shell_test.h"

namespace client {
namespace {

using Kind = GameQuality::GameCustomEnum;
using Switch = GameQuality::SwitchEnum;

// The rules run, and note which level they are to apply.
struct QualityTest : ShellTest {
  QualityTest() {
    Start();
    engine.steps(3);
    // Emptied only after the start, so that notes made while the game came up don't count.
    Run("heard = ''");
    // Writes into the same string as the rules, which shows that a level's rule runs before the
    // event goes out.
    EventManager::Instance()->AddListener(
        EEventType::GameQualityChangeEvent,
        [](const Ref<IMessage>&) { Run("heard = heard .. 'event; '"); });
  }

  // Empties the string after reading, so each check sees only what has happened since the last
  // one.
  std::string Take() {
    std::string heard = Heard();
    Run("heard = ''");
    return heard;
  }

  Ref<GameQuality> quality = GameQuality::Instance();
};

TEST_F(QualityTest, AnotherLevelForgetsWhatThePlayerChose) {
  quality->SetCustomSettingsInt(Kind::GameQuality, 2);
  quality->SetCustomSettingsInt(Kind::Bloom, 2);
  EXPECT_FALSE(quality->IsBloomEnable());
  EXPECT_EQ(Take(), "");  // the caller switches the feature, not the quality
  // Level 2 is the one the player chose above, and his bloom choice survives it. Normal, further
  // down, is a different level: the stored name falls back to None and the bloom is no longer
  // custom.
  quality->SwitchLevelInt(2);
  EXPECT_EQ(Take(), "high; event; ");
  EXPECT_EQ(UPlayerPrefs::GetString(GameQuality::CUSTOM_GAME_QUALITY), "High");
  EXPECT_TRUE(quality->IsBloomCustom());

  quality->SwitchLevel(QualityLevel::Normal);
  EXPECT_EQ(Take(), "normal; event; ");
  EXPECT_EQ(UPlayerPrefs::GetString(GameQuality::CUSTOM_GAME_QUALITY), "None");
  EXPECT_FALSE(quality->IsBloomCustom());

  quality->SwitchLevelInt(7);  // there is no such level
  // No rule runs and the level stays at Normal, yet listeners still get their event.
  EXPECT_EQ(Take(), "event; ");
  EXPECT_EQ(quality->CurQualityLv(), QualityLevel::Normal);
}

TEST_F(QualityTest, ALevelCountsThoughItsRuleFailsOrIsMissing) {
  engine.expectError("no such shadow");
  // The replacement fails before it notes anything, so the event alone is heard, and the level is
  // High nevertheless.
  Run("QualityConfig.SetHighLevel = function() error('no such shadow') end");
  quality->SwitchLevel(QualityLevel::High);
  EXPECT_EQ(quality->CurQualityLv(), QualityLevel::High);
  EXPECT_EQ(Take(), "event; ");

  quality->SwitchLevel(QualityLevel::Ultimate);  // the rules of this test lack this level
  EXPECT_EQ(quality->CurQualityLv(), QualityLevel::Ultimate);
  engine.expectError("QualityConfig");
  // Now the whole table is gone, not just one rule. The error is reported, but Low is still taken
  // over.
  Run("QualityConfig = nil");
  quality->SwitchLevel(QualityLevel::Low);
  EXPECT_EQ(quality->CurQualityLv(), QualityLevel::Low);
  // One event for Ultimate and one for Low, as nothing was taken in between.
  EXPECT_EQ(Take(), "event; event; ");
}

TEST_F(QualityTest, ALockOnTheShadowMapHoldsForAPipelineThatComesLater) {
  // Neither the wish nor the lock has a pipeline to act on yet, so both must be kept until one is
  // installed.
  quality->SetShadowMapResolution(1024);
  quality->LockShadowMapResolution(256);
  auto pipeline = New<engine::PipelineAsset>();
  engine::PipelineAsset::setGraphics(pipeline);
  quality->SetShadow(true);
  quality->DefualtShadowMapResolution();  // the world does this when it opens
  // The lock wins over the 1024 asked for, which comes into force only when the lock is cancelled.
  EXPECT_EQ(pipeline->shadowMapSize, 256);
  quality->CancelLockShadowMapResolution();
  EXPECT_EQ(pipeline->shadowMapSize, 1024);
}

// Each setting with a value for its setter, one for a lock, and one that is set during the lock.
TEST_F(QualityTest, ALockedSettingRemembersWhatItIsAskedFor) {
  auto pipeline = New<engine::PipelineAsset>();
  engine::PipelineAsset::setGraphics(pipeline);
  quality->SetShadow(true);
  quality->LockShadowMapResolution(256);
  quality->CancelLockShadowMapResolution();
  // The pipeline's own size, since nobody has asked for another one.
  EXPECT_EQ(pipeline->shadowMapSize, 2048);
  // The first four fields name Lua methods and the expression that reads the setting. The values
  // serve both as arguments and as expected output, so they must be written as tostring prints
  // them: 1.0 and not 1. An argument in more goes to the lock and to its cancelling, not to the
  // setter.
  struct Case {
    const char *set, *lock, *cancel, *read;
    const char *first, *locked, *last;
    const char* more = "";
  };
  for (const Case& one : std::initializer_list<Case>{
           {"SetShadowMapResolution", "LockShadowMapResolution", "CancelLockShadowMapResolution",
            "q:GetCurMainLightShadowmapResolution()", "1024", "256", "2048"},
           {"SetBloomEnable", "LockSetBloom", "CancelLockSetBloom", "q.IsBloomEnable", "true",
            "false", "true"},
           {"SetSceneCameraResolution", "LockSceneCameraResolution",
            "CancelLockSceneCameraResolution", "q:GetCurGlobalCameraResolution()", "0.75", "0.5",
            "1.0", "true"},
           {"SetShaderLod", "LockShaderLod", "CancelLockShaderLod", "q:GetCurShaderLod()", "300",
            "100", "200"},
           {"SetSoftShadowMap", "LockSoftShadowMap", "CancelLockSoftShadowMap",
            "q.IsSoftShadowEnable", "false", "true", "false"},
           {"SetTrackAvailable", "LockTrackAvailable", "CancelLockTrackAvailable",
            "q.IsTrackAvailable", "true", "true", "false"}}) {
    // The separator is needed only with a further argument: the camera's row gives
    // LockSceneCameraResolution(0.5, true) but CancelLockSceneCameraResolution(true), and the
    // other rows have no stray comma.
    std::string more = one.more, separator = more.empty() ? "" : ", ";
    auto call = [](const std::string& method, const std::string& arguments) {
      return "q:" + method + "(" + arguments + ") ";
    };
    // Appended after each of the four calls, so the setting is read once per stage.
    std::string note = std::string("heard = heard .. tostring(") + one.read + ") .. ' ' ";
    Run("local q = Client.GameQuality.Instance " + call(one.set, one.first) + note +
        call(one.lock, one.locked + separator + more) + note + call(one.set, one.last) + note +
        call(one.cancel, more) + note);
    std::string first = one.first, locked = one.locked;
    // For the shadow map this is 1024 256 256 2048: the 2048 set during the lock stays hidden
    // until the lock is cancelled, and then replaces the older 1024.
    EXPECT_EQ(Take(), first + " " + locked + " " + locked + " " + one.last + " ") << one.set;
  }
}

TEST_F(QualityTest, ABloomLockIsToldToTheRules) {
  std::vector<int> told;
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args&) { told.push_back(id); };
  quality->LockSetBloom(false);
  EXPECT_TRUE(quality->IsLockBloomDisable());
  quality->CancelLockSetBloom();
  // The handler refers to a local vector, so it has to be taken off before the test ends.
  LuaManager::Instance()->FunHandleSpecialEvent = none;
  EXPECT_FALSE(quality->IsLockBloomDisable());
  // The lock and its cancelling each send the same number once, so the number alone doesn't tell
  // which of them happened.
  EXPECT_EQ(told, (std::vector{9051, 9051}));
}

TEST_F(QualityTest, TheScreenIsDimmedOnceAndNotForTheNextPlayer) {
  GameUtility::SetScreenBrightness(0.8f);
  quality->LockScreenBrightness(0.5f);
  quality->LockScreenBrightness(0.5f);
  // The lock is a factor: 0.8 times 0.5 is 0.4. Had the second lock worked on the dimmed value,
  // the result would be 0.2.
  EXPECT_EQ(GameUtility::GetScreenBrightness(), 0.4f);
  quality->CancelLocks();  // the login cancels all locks
  // The device ends at -1, not at the 0.8 that was set before the lock.
  EXPECT_EQ(engine::device().brightness, -1);
}

TEST_F(QualityTest, TexturesStreamAsTheRulesSay) {
  engine::Device::Quality& device = engine::device().quality;
  // In order, the four values are the switch, the most levels left out, the texture limit and the
  // memory.
  Run("QualityConfig.GetTextureStreamingSetting = function() return { 1, 3, 2, 256 } end");
  quality->SetTextureStreamingSetting();
  EXPECT_TRUE(device.textureStreaming.on);
  EXPECT_EQ(device.textureStreaming.mostLeftOut, 3);
  EXPECT_EQ(device.textureLimit, 2);
  EXPECT_EQ(device.textureStreaming.memory, 256);

  Run("QualityConfig.GetTextureStreamingSetting = function() return { 0, 1 } end");
  // The list ends after two values. Streaming has already been switched off by the first when the
  // call fails, while the limit keeps the 2 from before.
  EXPECT_THROW(quality->SetTextureStreamingSetting(), engine::Error);
  EXPECT_FALSE(device.textureStreaming.on);
  EXPECT_EQ(device.textureLimit, 2);
}

TEST_F(QualityTest, AFailingRuleCostsOnlyItself) {
  Run("QualityConfig.DisableReceiveShadow = function(_, band) error('no band ' .. band) end");
  engine.expectError("no band 3");
  // The band's Id reaches the rule as its second argument. The error is expected in the log, and
  // the call itself must return normally.
  ShadowMananger::Instance()->DisablePipelineReceiveShadows({.Id = 3});

  Run("Client.GameQuality.Instance.OnBakeAnimCrossFadeChange = function() error('no fade') end");
  engine.expectError("no fade");
  quality->SetAnimCrossFade(true);
}

TEST_F(QualityTest, TheRulesReadWhatThePipelineDraws) {
  auto asset = New<engine::PipelineAsset>();
  asset->features = {New<FurRenderFeature>()};
  engine::createObject("arena")->add<ChangeRenderPipline>()->targetAsset = asset;
  // Asked for before the script runs, because the script looks up the helper's object by name and
  // needs it to exist.
  Ref<PerObjectShadowHelper> shadows = PerObjectShadowHelper::Instance();
  // Goes through the scene as a rule would: object, component, asset, feature, settings. Lua
  // counts from 1, so features[1] is the single feature put in above.
  Run("local find = Client.engine.SceneObject.find\n"
      "local arena = find('arena'):component('ChangeRenderPipline')\n"
      "heard = arena.targetAsset.features[1].settings.PassLayerNum .. ' shells'\n"
      "local shadows = find('PerObjectShadowHelper'):component('PerObjectShadowHelper')\n"
      "shadows.onscreenStatistics = true\n"
      "heard = heard .. ', shadow ' .. shadows:RegisterSliceData({}, 5, 2)");
  EXPECT_EQ(Heard(), "20 shells, shadow 5");  // there is no room, so the number stays
  EXPECT_TRUE(shadows->onscreenStatistics);
}

TEST_F(QualityTest, EffectsAreCutByTheCamerasHeight) {
  // The list is indexed by the band's Id, and the first argument switches the cut on. Band 2 gives
  // 2, while 3 and -1 lie outside the three entries and give 0. With the switch at 0, band 2 gives
  // 0 as well.
  quality->SetCutEffectLOD(1, {0, 1, 2});
  EXPECT_EQ(quality->GetCutEffectLv(), 0);  // no band of camera heights is known yet
  // Replaces the Lua side's answer for the current band, so no camera has to be moved to a height.
  auto cutIn = [&](int band) {
    Run("Client.Replace(Client.LodManager, 'GetCurLod', function() return { Id = " +
        std::to_string(band) + " } end)");
    return quality->GetCutEffectLv();
  };
  EXPECT_EQ(cutIn(2), 2);
  EXPECT_EQ(cutIn(3), 0);
  EXPECT_EQ(cutIn(-1), 0);
  quality->SetCutEffectLOD(0, {0, 1, 2});
  EXPECT_EQ(cutIn(2), 0);
}

TEST_F(QualityTest, EffectsAreLimitedWhileTheyAreShown) {
  quality->LockWorldEffectLv(5, 0.5f);
  // While the effects module isn't running, the getters answer -1 and the lock just made leaves no
  // trace: the count is 10 after the start, not 5.
  EXPECT_EQ(quality->GetCurEffectLv(), -1);
  EXPECT_EQ(quality->GetCurEffectLvCount(), -1);
  Game::Instance()->RegisterModuleAndRun(EffectMngr::Instance());
  EXPECT_EQ(quality->GetCurEffectLv(), 0);
  EXPECT_EQ(quality->GetCurEffectLvCount(), 10);
  quality->LockWorldEffectLv(5, 0.5f);
  EXPECT_EQ(quality->GetCurEffectLvCount(), 5);
  EXPECT_EQ(quality->GetCurEffectLvFreq(), 0.5f);
  Game::Instance()->UnRegisterModule(EffectMngr::Instance());
  // Cancelled while the module is away; when it runs again, the 0.5 must not come back with it.
  quality->CancelLockWorldEffectLv();
  Game::Instance()->RegisterModuleAndRun(EffectMngr::Instance());
  EXPECT_EQ(quality->GetCurEffectLvFreq(), -1);
}

}  // namespace
}  // namespace client
