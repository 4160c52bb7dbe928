/*
 * Checks how whole timelines run: when they begin, end, loop, give way to idling or are cut off,
 * and which callbacks and events are told in which order. The tests start skills through the plain
 * manager or HeroModelSkillActionMgr, step time in known amounts and compare the fixture's log
 * with the expected text. Several of them call back into the manager from an event or a voice,
 * while it is still starting or stopping a timeline. The last test needs no tower and looks at the
 * authored data alone.
 */
#include "client/presentation/springs/dynamic_bone_job.h"
#include "client/presentation/timelines/hero_model_skill_action_mgr.h"
#include "tests/presentation/timeline_test.h"

namespace client {
namespace {

using testing::ElementsAre;

// In seconds, work plays wave from 0 to 1 and dust from 0.5 to 1.5, hides Door from 2 and tells
// ready at 2.5. The event never is due at 4, after the 3 seconds of the timeline, so it must not
// be heard.
constexpr const char* tower = R"([
  {"name": "idle", "duration": 1, "skillActions": [
    {"actionType": 4, "boneName": "idles"}]},
  {"name": "work", "duration": 3, "skillActions": [
    {"actionType": 1, "actionResName": "wave", "lastTime": 1},
    {"actionType": 2, "actionResName": "dust", "beginDelayTime": 0.5, "lastTime": 1, "bindBone": true,
     "boneName": "Flag"},
    {"actionType": 10, "boneName": "Door", "bindBone": true, "beginDelayTime": 2, "bSaveChange": true},
    {"actionType": 4, "boneName": "ready", "beginDelayTime": 2.5},
    {"actionType": 4, "boneName": "never", "beginDelayTime": 4}]}])";

TEST_F(TimelineTest, AModelPerformsAsAuthoredAndIdlesAgain) {
  auto actions = perform(tower, {"idle", "work"});
  EXPECT_EQ(heard(), "Tower idles, ");
  actions->PlaySkillIndex(1, Noting("done"), true);
  load();
  struct Moment {
    float time;
    std::string seen, heard;
  };
  // At 3 seconds work gives way to idling: Door is back, and the idle event comes before the
  // callback of the ended skill.
  for (const Moment& moment : std::initializer_list<Moment>{{0, "waves Door", ""},
                                                            {0.5f, "waves Door Dust", ""},
                                                            {1, " Door Dust", ""},
                                                            {1.5f, " Door", ""},
                                                            {2, "", ""},
                                                            {2.5f, "", "Tower ready, "},
                                                            {3, " Door", "Tower idles, done, "}}) {
    SCOPED_TRACE(moment.time);
    // The first moment is the one that load has reached without time. The others lie 0.5 seconds
    // apart, as each takes a single frame.
    if (moment.time > 0) frames(1, 0.5f);
    EXPECT_EQ(seen(), moment.seen);
    EXPECT_EQ(heard(), moment.heard);
  }
  EXPECT_EQ(node("Dust")->parent(), node("Flag"));
  // Idling lasts 1 second and starts over by itself, which happens once in these 2 seconds.
  frames(4, 0.5f);
  EXPECT_EQ(heard(), "Tower idles, ");
}

TEST_F(TimelineTest, AModelGoesOnAfterABreakWhereItWas) {
  auto actions = perform(tower, {"idle", "work"});
  // Drops the idling that began when the tower woke.
  heard();
  actions->PlaySkillIndex(1, Noting("done"), true);
  load();
  frames(1, 0.5f);
  // A minute of real time goes by without a frame. The timeline must count frames only and stand
  // at 0.5 + 0.25 = 0.75 seconds, where wave and dust both play; with the minute added it would be
  // over.
  engine.advanceReal(60);
  frames(1, 0.25f);
  EXPECT_EQ(seen(), "waves Door Dust");
  EXPECT_EQ(heard(), "");
}

TEST_F(TimelineTest, TellsWhenItHasBegunHowFarItIsAndWhenItEnds) {
  auto actions = perform<HeroModelSkillActionMgr>(
      R"([{"name": "short"}, {"name": "long", "duration": 2}])", {"", "short", "long"});
  // The timeline short has no duration, yet it ends on the second frame and not within the call.
  // With a begin callback, as in the next play, begin is told within two frames and the end
  // follows on the third.
  actions->PlayModelSkill(1, Noting("end"), none, false, none);
  frames(1);
  EXPECT_EQ(heard(), "");
  frames(1);
  EXPECT_EQ(heard(), "end, ");
  actions->PlayModelSkill(1, Noting("end"), Noting("begin"), false, none);
  frames(2);
  EXPECT_EQ(heard(), "begin, ");
  frames(1);
  EXPECT_EQ(heard(), "end, ");

  std::vector<float> times;
  // At double speed a frame of 0.25 seconds counts as 0.5, so the 2 seconds are over after four
  // frames. The progress callback gets 0.5, 1 and 1.5, but neither the start nor the end.
  actions->SetRunSpeed(2);
  actions->PlayModelSkill(2, Noting("end"), none, false,
                          [&](float time) { times.push_back(time); });
  frames(5, 0.25f);
  EXPECT_THAT(times, ElementsAre(0.5f, 1.0f, 1.5f));
  EXPECT_EQ(heard(), "end, ");
}

TEST_F(TimelineTest, TwoTimelinesPlayAClipEachAtItsOwnSpeed) {
  auto actions = perform<HeroModelSkillActionMgr>(R"([
    {"name": "walk", "duration": 9, "skillActions": [{"actionType": 1, "actionResName": "wave"}]},
    {"name": "run", "duration": 9, "skillActions": [
      {"actionType": 1, "actionResName": "wave", "speed": 3}]}])",
                                                  {"walk", "run"});
  // The eased curve gives 5 + 3tt - 2ttt at time t. After 0.25 seconds walk is at t = 0.25, which
  // is 5 + 0.1875 - 0.03125 = 5.15625; run, at speed 3, is at t = 0.75, which is 5.84375. Walk
  // comes again at the end to show that run's speed hasn't stuck to the clip they share.
  for (auto [skill, height] : {std::pair{0, 5.15625f}, {1, 5.84375f}, {0, 5.15625f}}) {
    actions->PlayModelSkill(skill, none, none, false, none);
    load();
    frames(1, 0.25f);
    EXPECT_FLOAT_EQ(node("Flag")->transform()->localPosition().y, height);
  }
}

TEST_F(TimelineTest, AModelThatShowsAgainRepeatsOrHasEnded) {
  auto actions = perform<HeroModelSkillActionMgr>(
      R"([{"name": "beat", "duration": 1, "bLoop": true, "skillActions": [
            {"actionType": 4, "boneName": "beats"}]},
          {"name": "blow", "duration": 1, "skillActions": [
            {"actionType": 4, "boneName": "strikes"}]}])",
      {"beat", "blow"});
  struct Case {
    int skill;
    std::string atOnce, later;
  };
  // While the tower is off, 2.5 seconds pass and nothing is told. Once it shows again, the looping
  // timeline starts over and repeats its event, whereas the other one counts as ended and calls
  // back. Both happen within setActive, without a frame.
  for (const auto& [skill, atOnce, later] :
       {Case{0, "Tower beats, ", "Tower beats, "}, Case{1, "Tower strikes, ", "done, "}}) {
    actions->PlayModelSkill(skill, Noting("done"), none, false, none);
    frames(3);
    EXPECT_EQ(heard(), atOnce);
    root->setActive(false);
    frames(5, 0.5f);
    EXPECT_EQ(heard(), "");
    root->setActive(true);
    EXPECT_EQ(heard(), later);
  }
}

TEST_F(TimelineTest, AllPartsOfAModelEndTogether) {
  auto actions = perform<HeroModelSkillActionMgr>(R"([{"name": "a", "duration": 1}])", {"a", "a"});
  // A second part idles meanwhile.
  Ref<ModelSkillPlayer> slow = part(R"([{"name": "a", "duration": 2}])", {"a"});
  slow->Initilize(actions);
  actions->skillPlayers.push_back(slow);
  // The second part knows no index 1, so it plays its idle timeline of 2 seconds. Begin is told
  // once for each part, but the end only once, after the slowest: nothing at 1.5 seconds, then
  // "end" at 2.
  actions->PlayModelSkill(1, Noting("end"), Noting("begin"), false, none);
  frames(2);
  EXPECT_EQ(heard(), "begin, begin, ");
  frames(3, 0.5f);
  EXPECT_EQ(heard(), "");
  frames(1, 0.5f);
  EXPECT_EQ(heard(), "end, ");
  // No part has a skill 13. The end is told at once, so a caller who waits for it isn't left
  // hanging.
  actions->PlayModelSkill(13, Noting("unknown"), none, false, none);
  EXPECT_EQ(heard(), "unknown, ");
  // A skill asked for while the tower is off tells neither its beginning nor its end, however long
  // the wait.
  root->setActive(false);
  actions->PlayModelSkill(1, Noting("end"), Noting("begin"), false, none);
  frames(9, 1);
  EXPECT_EQ(heard(), "");
}

// Idling begins when a model appears, and is mostly cut off at once.
TEST_F(TimelineTest, WhatIsCutOffAtItsStartLeavesNothingBehind) {
  auto actions = perform(R"([
    {"name": "idle", "duration": 1, "skillActions": [
      {"actionType": 10, "boneName": "Door", "bindBone": true, "bSaveChange": true}]},
    {"name": "work", "duration": 1}])",
                         {"idle", "work"});
  EXPECT_EQ(seen(), "");
  // Idling has hidden Door with bSaveChange. The next timeline must show it again within the call,
  // although no frame has run since.
  actions->PlaySkillIndex(1, none, false);
  EXPECT_EQ(seen(), " Door");
}

TEST_F(TimelineTest, AnEventMayLetTheModelDoSomethingElse) {
  auto actions = perform(R"([
    {"name": "idle", "duration": 9},
    {"name": "work", "duration": 1, "skillActions": [
      {"actionType": 4, "boneName": "now"},
      {"actionType": 4, "boneName": "too late"}]},
    {"name": "rest", "duration": 1}])",
                         {"idle", "work", "rest"});
  // The answer starts rest while work is still going through its actions. From then on work is
  // void: its second event and its callback must not be heard, and the tower doesn't go back to
  // idling on its behalf.
  onEvent = [&] { actions->PlaySkillIndex(2, Noting("rested"), false); };
  actions->PlaySkillIndex(1, Noting("worked"), true);
  frames(4, 0.5f);
  EXPECT_EQ(heard(), "Tower now, rested, ");
}

// Parts that come after the one with the event play the new timeline, too.
TEST_F(TimelineTest, WhatAnEventBeginsIsPlayedByAllParts) {
  const char* timelines = R"([
    {"name": "work", "duration": 1, "skillActions": [{"actionType": 4, "boneName": "works"}]},
    {"name": "rest", "duration": 1, "skillActions": [{"actionType": 4, "boneName": "rests"}]}])";
  // Two parts play the same timelines. The first one's event starts rest before the second has
  // told works, so the expected log has works once, rests from both parts, and a single callback.
  auto actions = perform(timelines, {"", "work", "rest"});
  Ref<ModelSkillPlayer> second = part(timelines, {"", "work", "rest"});
  second->Initilize(actions);
  actions->skillPlayers.push_back(second);
  onEvent = [&] {
    onEvent = nullptr;
    actions->PlaySkillIndex(2, Noting("rested"), false);
  };
  actions->PlaySkillIndex(1, Noting("worked"), false);
  frames(8, 0.5f);
  EXPECT_EQ(heard(), "Tower works, Tower rests, Tower rests, rested, ");
}

TEST_F(TimelineTest, AVoiceMayLetTheModelDoSomethingElseOrVanish) {
  auto actions = perform(R"([
    {"name": "talk", "duration": 3, "skillActions": [{"actionType": 3, "actionResName": "hello"}]},
    {"name": "work", "duration": 1, "skillActions": [{"actionType": 4, "boneName": "works"}]},
    {"name": "rest", "duration": 1}])",
                         {"", "talk", "work", "rest"});
  bool when = true;  // the clip begins, or is cut off
  std::function<void()> change = [&] { actions->PlaySkillIndex(3, Noting("rested"), false); };
  // Takes the place of the fixture's handler. It refers to when and change, so assigning to them
  // below alters its answer for the later rounds.
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int, const Args& values) {
    Note(values.Get<bool>(1) ? "speaks" : "is silent");
    if (values.Get<bool>(1) == when) change();
  };
  // Starting skill 2 cuts the voice off, and the handler can answer to that silence in the middle
  // of the call.
  auto talk = [&] {
    actions->PlaySkillIndex(1, none, false);
    load();
    actions->PlaySkillIndex(2, Noting("worked"), false);
    frames(8, 0.5f);
    return heard();
  };
  // In the first round the answer comes as the voice begins: rest replaces the talk, which
  // silences the voice and never reaches an end of its own.
  actions->PlaySkillIndex(1, none, false);
  load();
  frames(4, 0.5f);
  EXPECT_EQ(heard(), "speaks, is silent, rested, ");
  when = false;
  // Here skill 3 is started from within the start of skill 2, and the later request wins: neither
  // the event nor the callback of skill 2 is heard.
  EXPECT_EQ(talk(), "speaks, is silent, rested, ");
  // Now the tower is destroyed while its manager is still starting skill 2. The call must return,
  // and nothing may be told afterwards.
  change = [&] { engine::destroyNow(root); };
  EXPECT_EQ(talk(), "speaks, is silent, ");
}

TEST_F(TimelineTest, AHeroMovesAboutNowAndThen) {
  Ref<DynamicBoneJob> hair = root->add<DynamicBoneJob>();
  auto hero = perform<HeroModelSkillActionMgr>(R"([
    {"name": "stands", "duration": 1, "skillActions": [{"actionType": 4, "boneName": "."}]},
    {"name": "stretches", "duration": 1, "skillActions": [{"actionType": 4, "boneName": "!"}]}])",
                                               {"stands", "stretches"});
  EXPECT_FALSE(hair->enabled());  // clips move the hair, so its springs are off
  hero->playRandomSkillMaxLimit = 3;
  // The log isn't read between waking and this call, so the first two entries below are the idling
  // from each of them.
  hero->PlayIdle(none);
  frames(14, 1);
  EXPECT_EQ(heard(), "Tower ., Tower ., Tower ., Tower ., Tower !, Tower ., Tower ., Tower !, ");
}

TEST_F(TimelineTest, AHeroWhoIsOffRests) {
  auto hero = perform<HeroModelSkillActionMgr>(R"([{"name": "stretches", "duration": 1}])",
                                               {"", "stretches"});
  // Without this the hero would do nothing but idle.
  hero->playRandomSkillMinLimit = hero->randomRunTime = 0;
  hero->playRandomSkillMaxLimit = 1;
  hero->setEnabled(false);
  // There is no frame before the check, so the callback has to come from within this call while
  // the manager is off.
  hero->PlayIdle(Noting("begun"));
  EXPECT_EQ(heard(), "begun, ");
}

TEST(SkillActionData, NamesItsResourceAndDescribesItselfToAuthors) {
  auto config = engine::fromJson<RoleSkillConfig>(R"({"actionDatas": [
    {"name": "a", "skillActions": [
      {"actionType": 1, "actionResName": "wave", "beginDelayTime": 2, "lastTime": 3},
      {"actionType": 2, "actionResName": "dust", "bindBone": true, "boneName": "Flag"},
      {"actionType": 3, "actionResName": "hello"}]},
    {"name": "a"},
    {"name": "b", "skillActions": [
      {"actionType": 4, "boneName": "ready"},
      {"actionType": 5, "actionResName": "City/Gold"},
      {"actionType": 6, "actionResName": "gold"},
      {"actionType": 7, "colorParamKey": "_Color", "curveParamKey": "_Glow"},
      {"actionType": 12, "actionResName": "x"}]}]})");
  // The list follows the order of the actions across all timelines. The type decides the folder:
  // 1, 2, 3 and 6 get one, the shader of type 5 and the type 12 keep the bare name, and types 4
  // and 7, which load nothing, still yield an empty entry.
  EXPECT_THAT(config->GetDependces(),
              ElementsAre("models/anim/wave", "models/prefabs/dust", "audio/herovoice/hello", "",
                          "City/Gold", "models/materials/gold", "", "x"));
  // Two timelines are called a. The first one is found, with its three actions, and not the empty
  // second.
  EXPECT_EQ(config->GetSkillData("a")->skillActions.size(), 3u);
  EXPECT_FALSE(config->CheckContainName("c"));
  auto described = [&](const char* timeline, int index) {
    return config->GetSkillData(timeline)->skillActions.at(index)->ToDesc();
  };
  // A description consists of the delay, the kind and name of the action and, where they are
  // given, its length or its bone. Type 12 has no word for its kind, so only the bare name
  // follows.
  EXPECT_EQ(described("a", 0), "开始2秒之后，播放动画 wave持续3秒");
  EXPECT_EQ(described("a", 1), "开始0秒之后，播放特效 dust并绑定在Flag上");
  EXPECT_EQ(described("b", 0), "开始0秒之后，播放事件 ready");
  EXPECT_EQ(described("b", 3), "开始0秒之后，播放修改参数 修改_Glow参数修改_Color参数");
  EXPECT_EQ(described("b", 4), "开始0秒之后，播放 x");
}

}  // namespace
}  // namespace client
