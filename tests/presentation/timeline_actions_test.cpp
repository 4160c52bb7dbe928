/*
 * Drives the tower of TimelineTest through what single actions do to materials, shader values,
 * nodes, particles, clips and voices. The tests author timelines as JSON, start one by its index
 * in the list of names, and let frames pass before they look at the engine's objects. Calls of
 * load step the engine without time, so that loading doesn't use up a timeline's seconds; frames
 * with a length move the timeline on. Most checks concern what comes after a change: whether it is
 * taken back, whether it disturbs a later one, and who still holds the loaded resources.
 */
#include "client/assets/asset_system.h"
#include "engine/assets/builtin.h"
#include "engine/motion/emitter.h"
#include "engine/ui/ui_particles.h"
#include "tests/presentation/timeline_test.h"

namespace client {
namespace {

using engine::Vec3;

// The wall's gold material is the state to return to. The list of names turns an index into a
// timeline: 1 is silver, 2 plain and 3 kept. The order of the plays matters, as each one
// interrupts or follows the one before.
TEST_F(TimelineTest, MaterialsAndShadersComeBack) {
  auto idle = engine::Builtin::load<engine::Material>("models/materials/gold");
  wall->setSharedMaterial(idle);
  auto actions = perform(R"([
    {"name": "idle", "duration": 9},
    {"name": "silver", "duration": 1, "skillActions": [{"actionType": 6, "actionResName": "silver"}]},
    {"name": "plain", "duration": 9, "skillActions": [
      {"actionType": 5, "actionResName": "Plain", "bindBone": true, "boneName": "Tower"}]},
    {"name": "kept", "duration": 1, "skillActions": [
      {"actionType": 6, "actionResName": "silver", "bSaveChange": true}]}])",
                         {"idle", "silver", "plain", "kept"});
  auto silver = engine::Builtin::load<engine::Material>("models/materials/silver");
  Ref<engine::Shader> gold = idle->shader();

  actions->PlaySkillIndex(1, none, false);
  load();
  EXPECT_EQ(wall->sharedMaterial(), silver);
  actions->PlaySkillIndex(2, none, false);  // the copy is made while the wall is silver
  load();
  EXPECT_NE(wall->sharedMaterial(), silver);
  EXPECT_EQ(wall->sharedMaterial()->shader()->name(), "Plain");
  // The shader is changed on a copy of the material, so the gold asset itself keeps its own.
  EXPECT_EQ(idle->shader(), gold);
  actions->PlaySkillIndex(1, none, false);
  // No load comes in between: silver was loaded by the first play, so it shows as soon as the call
  // returns.
  EXPECT_EQ(wall->sharedMaterial(), silver);
  frames(3, 1);
  EXPECT_EQ(wall->sharedMaterial()->shader(), gold);

  actions->PlaySkillIndex(3, none, true);
  load();
  // Nine seconds pass, of which the timeline takes one. With bSaveChange the material stays beyond
  // that, even though the tower idles again.
  frames(9, 1);
  EXPECT_EQ(wall->sharedMaterial(), silver);
}

// Three parts change the same wall at once: the first for 1 second, the two added by the loop for
// 2. Whichever ends last, gold must return, and not the silver that a neighbour had put there in
// the meantime. The second round shows that the first left nothing stale behind.
TEST_F(TimelineTest, WhatTwoPartsReplaceComesBackToo) {
  auto gold = engine::Builtin::load<engine::Material>("models/materials/gold");
  wall->setSharedMaterial(gold);
  auto actions = perform(R"([{"name": "a", "duration": 1, "skillActions": [
    {"actionType": 6, "actionResName": "silver"}]}])",
                         {"", "a"});
  for (const char* action : {R"("actionType": 6, "actionResName": "silver")",
                             R"("actionType": 5, "actionResName": "Plain")"}) {
    auto second =
        part(R"([{"name": "a", "duration": 2, "skillActions": [{)" + std::string(action) + "}]}]",
             {"", "a"});
    // The tower is already awake by now, so a part that joins later is given its manager by hand
    // before it enters the list.
    second->Initilize(actions);
    actions->skillPlayers.push_back(second);
  }
  for (int round = 0; round < 2; ++round) {
    actions->PlaySkillIndex(1, Noting("done"), false);
    load();
    EXPECT_NE(wall->sharedMaterial(), gold);
    // These 2.5 seconds outlast the longest part. The callback is told once for all three parts,
    // not once for each.
    frames(5, 0.5f);
    EXPECT_EQ(heard(), "done, ");
    EXPECT_EQ(wall->sharedMaterial(), gold);
  }
}

TEST_F(TimelineTest, ShaderValuesFollowTheirCourses) {
  auto skin = root->add<engine::SkinnedRenderer>();
  skin->setSharedMaterial(stone);
  engine::ShaderValues values;
  // The action doesn't name this value. It shows that the block is amended and later restored, not
  // replaced as a whole.
  values.set("_Other", 3.0f);
  skin->setBlock(values);
  auto actions = perform(R"([
    {"name": "idle", "duration": 9},
    {"name": "glow", "duration": 3, "skillActions": [{"actionType": 7, "beginDelayTime": 1,
      "curveParamKey": "_Glow", "cureParams": {"keys": [{"time": 0, "value": 0, "outTangent": 4},
        {"time": 1, "value": 4, "inTangent": 4}]},
      "colorParamKey": "_Tint", "colorParams": {"colors": [{"color": {"r": 1, "g": 0, "b": 0}, "time": 0}]}}]}])",
                         {"idle", "glow"});
  actions->PlaySkillIndex(1, none, false);
  frames(1);
  // The action begins after 1 of 3 seconds and names no lastTime, so it has 2 seconds, over which
  // the curve's span of 0 to 1 is stretched. The looks are at 0.5, 1, 1.5, 2 and 2.5 seconds. At
  // 1.5 the action is 0.5 / 2 = 0.25 through, and the straight curve with slope 4 gives 1.
  for (float glow : {0.0f, 0.0f, 1.0f, 2.0f, 3.0f}) {
    frames(1, 0.5f);
    skin->getBlock(values);
    EXPECT_FLOAT_EQ(values.get<float>("_Glow"), glow);
  }
  // This frame reaches 3 seconds, where the timeline ends.
  frames(1, 0.5f);
  skin->getBlock(values);
  // Both values are those of the material again.
  EXPECT_FALSE(values.isSet("_Glow") || values.isSet("_Tint"));
  EXPECT_EQ(values.get<float>("_Other"), 3);
}

TEST_F(TimelineTest, NodesTurnAndUiParticlesPlayUntilTheNextTimeline) {
  Ref<engine::SceneObject> sparks = engine::createAsleep("Sparks", root);
  sparks->transform()->makeRect();
  sparks->add<engine::UiParticles>();
  auto emitter = sparks->add<engine::Emitter>();
  // With this off, it is the action that starts the emitter, which is what isPlaying shows below.
  emitter->playsOnWake = false;
  auto actions = perform(R"([
    {"name": "idle", "duration": 9},
    {"name": "turn", "duration": 1, "skillActions": [
      {"actionType": 8, "boneName": "Flag", "lastTime": 2, "vec3Param1": {"y": 10}, "vec3Param2": {"y": 40},
       "bindBone": true},
      {"actionType": 8, "boneName": "Door", "lastTime": 0, "vec3Param2": {"y": 90}},
      {"actionType": 9, "boneName": "Sparks", "vec3Param1": {"x": 3, "y": 4}, "bindBone": true}]}])",
                         {"idle", "turn"});
  auto turned = [&](const char* name) { return node(name)->transform()->localEulerAngles().y; };
  actions->PlaySkillIndex(1, none, false);
  // Both nodes turn within the call, before any frame. Flag starts at the 10 degrees of vec3Param1
  // and turns by the 40 of vec3Param2, so it will end at 50. Door has a lastTime of 0 and stands
  // at its 90 degrees at once.
  EXPECT_NEAR(turned("Flag"), 10, 0.01);
  EXPECT_NEAR(turned("Door"), 90, 0.01);
  frames(3, 0.5f);  // by now the timeline has ended
  EXPECT_TRUE(emitter->isPlaying());
  EXPECT_EQ(sparks->transform()->anchoredPosition(), engine::Vec2(3, 4));
  // After 1.5 of its 2 seconds Flag is still on its way from 10 to 50, although the timeline
  // itself took only 1 second.
  EXPECT_GT(turned("Flag"), 11);
  EXPECT_LT(turned("Flag"), 49.9f);
  // Now the 2 seconds are up. Flag arrives and, because of bindBone, is hidden; Door has no
  // bindBone and is still shown at the end of the test.
  frames(1, 0.5f);
  EXPECT_NEAR(turned("Flag"), 50, 0.01);
  EXPECT_FALSE(node("Flag")->active());
  // The particles have outlived their timeline. It is the start of the next one that stops and
  // hides them.
  actions->PlayIdle(none);
  EXPECT_FALSE(emitter->isPlaying());
  EXPECT_FALSE(sparks->active());
  EXPECT_TRUE(node("Door")->active());
}

TEST_F(TimelineTest, AClipOfNoNamedPartMovesTheModelItself) {
  // The action names no part, and a search for an empty name could hit this object. The clip must
  // go to the tower's own player instead, and the stranger must not be given one.
  Ref<engine::SceneObject> stranger = engine::createObject("");
  auto actions = perform(R"([{"name": "a", "duration": 9, "skillActions": [
    {"actionType": 11, "actionResName": "wave"}]}])",
                         {"", "a"});
  actions->PlaySkillIndex(1, none, false);
  load();
  EXPECT_TRUE(clips->isPlaying());
  EXPECT_FALSE(stranger->get<engine::ClipPlayer>());
}

// The next action may begin before the former one ends, or stand before it in the list.
TEST_F(TimelineTest, WhatEndsLeavesTheNextOneAlone) {
  Asset("models/anim/nod", R"("class": "AnimationClip", "length": 9)");
  Asset("audio/herovoice/story", R"("class": "AudioClip", "length": 9)");
  // Lets the engine list the folders' files anew.
  for (const auto& files : engine::Builtin::folders()) files->unload(false);
  // In seconds: wave runs 0 to 2, nod 1 to 5, hello 1.5 to 2.5, story 2 to 5. Door is shown 0 to 2
  // by the last action and 2 to 5 by the one before it. An action without lastTime runs to the end
  // of its timeline. Each pair shares one clip player, voice or node, so the end of the former
  // could stop the latter.
  auto actions = perform(R"([
    {"name": "idle", "duration": 9},
    {"name": "act", "duration": 5, "skillActions": [
      {"actionType": 1, "actionResName": "wave", "lastTime": 2},
      {"actionType": 1, "actionResName": "nod", "beginDelayTime": 1},
      {"actionType": 3, "actionResName": "story", "beginDelayTime": 2},
      {"actionType": 3, "actionResName": "hello", "beginDelayTime": 1.5, "lastTime": 1},
      {"actionType": 10, "boneName": "Door", "beginDelayTime": 2},
      {"actionType": 10, "boneName": "Door", "lastTime": 2}]}])",
                         {"idle", "act"});
  actions->PlaySkillIndex(1, none, false);
  load();
  // At 3.5 seconds wave, hello and the first showing of Door are over, while nod, story and Door
  // must go on. The voice passed from hello to story without telling of any silence.
  frames(7, 0.5f);
  EXPECT_TRUE(clips->isPlaying());
  EXPECT_TRUE(voice->playing());
  EXPECT_TRUE(node("Door")->active());
  EXPECT_EQ(heard(), "speaks, speaks, ");
  // At 6 seconds the timeline has ended and with it the remaining actions. Silence is told once,
  // though two clips were spoken.
  frames(5, 0.5f);
  EXPECT_FALSE(clips->isPlaying());
  EXPECT_FALSE(voice->playing());
  EXPECT_FALSE(node("Door")->active());
  EXPECT_EQ(heard(), "is silent, ");
}

// The test looks at 0.5, 1.5 seconds and so on. The first action lasts from 0 to 2, the second one
// from 1 to 4 or 1 to 3.
TEST_F(TimelineTest, OfSeveralChangesTheLatestIsSeen) {
  wall->setSharedMaterial(engine::Builtin::load<engine::Material>("models/materials/gold"));
  // These are the insides of JSON objects, without braces and times, which record adds for each
  // case.
  const std::string silver = R"("actionType": 6, "actionResName": "silver")",
                    plain = R"("actionType": 5, "actionResName": "Plain")",
                    gold = R"("actionType": 6, "actionResName": "gold")",
                    door = R"("actionType": 10, "boneName": "Door")",
                    turn = R"("actionType": 8, "boneName": "Flag", "bindBone": true)";
  // Name and shader are looked at together because a copied material keeps its name: "silver
  // Plain" is a copy of silver that has got the other shader.
  auto look = [this] {
    Ref<engine::Material> material = wall->sharedMaterial();
    return material->name() + " " + material->shader()->name();
  };
  auto isShown = [this](const char* name) { return node(name)->active() ? "+" : "-"; };
  // Two actions that overlap, how many seconds each lasts, and what seen must return at the
  // successive looks.
  struct {
    std::string first, second;
    float firstLasts, secondLasts;
    std::function<std::string()> seen;
    std::vector<std::string> expected;
  } cases[]{
      {silver,
       plain,
       2,
       3,
       look,
       {"silver Gold", "silver Plain", "gold Plain", "gold Plain", "gold Gold"}},
      {plain,
       silver,
       2,
       3,
       look,
       {"gold Plain", "silver Gold", "silver Gold", "silver Gold", "gold Gold"}},
      {silver,
       gold,
       4,
       1,
       look,
       {"silver Gold", "gold Gold", "silver Gold", "silver Gold", "gold Gold"}},
      {door, door, 2, 3, [&] { return isShown("Door"); }, {"+", "+", "+", "+", "-"}},
      {turn, turn, 2, 3, [&] { return isShown("Flag"); }, {"+", "+", "+", "+", "-"}},
  };
  auto actions = perform("[]", {});
  // In the first case silver lasts 0 to 2 and Plain 1 to 4. At 1.5 the wall is silver with Plain;
  // at 2.5 silver has gone from beneath, which leaves gold with Plain; at 4.5 it is plain gold. In
  // the second case the later silver brings its own shader, so Plain is covered at 1.5 and over by
  // 2.5. In the third, gold covers silver from 1 to 2, and silver must then reappear.
  for (const auto& one : cases) {
    // For example, door with 0 and 2 becomes {"actionType": 10, "boneName": "Door",
    // "beginDelayTime": 0, "lastTime": 2.000000}.
    auto record = [](const std::string& action, int begins, float lasts) {
      return "{" + action + R"(, "beginDelayTime": )" + std::to_string(begins) +
             R"(, "lastTime": )" + std::to_string(lasts) + "}";
    };
    // The timeline lasts 9 seconds and the last look is at 4.5, so what ends in between are the
    // actions and not the timeline.
    auto player = part(R"([{"name": "act", "duration": 9, "skillActions": [)" +
                           record(one.first, 0, one.firstLasts) + "," +
                           record(one.second, 1, one.secondLasts) + "]}]",
                       {"", "act"});
    player->Initilize(actions);
    // Replaces the former case's part instead of adding to it, so that just this pair plays.
    actions->skillPlayers = {player};
    actions->PlaySkillIndex(1, none, false);
    load();
    // Actions begin and end on whole seconds. Half a second of offset keeps every look away from
    // such a moment.
    frames(1, 0.5f);
    std::vector<std::string> seen;
    for (size_t i = 0; i < one.expected.size(); ++i) {
      seen.push_back(one.seen());
      frames(2, 0.5f);
    }
    EXPECT_EQ(seen, one.expected) << one.first << one.second;
    player->Destory(true);
  }
}

TEST_F(TimelineTest, TheRulesHearThatASpeakerWhoVanishesIsSilent) {
  auto actions = perform(R"([
    {"name": "idle", "duration": 9},
    {"name": "talk", "duration": 3, "skillActions": [{"actionType": 3, "actionResName": "hello"}]}])",
                         {"idle", "talk"});
  actions->PlaySkillIndex(1, none, false);
  load();
  EXPECT_EQ(heard(), "speaks, ");
  root->setActive(false);
  // No time passes in these frames, so the clip of 1 second can't have run out. Silence is told
  // because the tower was switched off.
  frames(2);
  EXPECT_EQ(heard(), "is silent, ");
}

TEST_F(TimelineTest, AVoiceGivesBackExactlyWhatItTook) {
  auto actions = perform(R"([
    {"name": "idle", "duration": 9},
    {"name": "talk", "duration": 3, "skillActions": [{"actionType": 3, "actionResName": "hello"}]}])",
                         {"idle", "talk"});
  Ref<AudioManager> sounds = AudioManager::Instance();
  // Another owner holds the clip.
  Ref<AssetAudio> clip = sounds->Preload("audio/herovoice/hello", EAudioLayer::Sound, [](auto) {});
  auto talk = [&] { actions->PlaySkillIndex(1, none, false); };
  talk();
  talk();  // asks again while the voice loads
  load();
  // One count is the other owner's, one the tower keeps between plays, and one lasts only while
  // the voice plays. The second talk, asked for during the first one's loading, must not leave a
  // fourth.
  EXPECT_EQ(clip->RefCount(), 3);
  EXPECT_TRUE(voice->playing());
  EXPECT_EQ(voice->group.path, "Master/Voice");
  // The clip is 1 second long, so the voice falls silent before its timeline of 3 seconds ends.
  frames(2, 1);
  EXPECT_EQ(heard(), "speaks, is silent, ");
  frames(2, 1);
  EXPECT_EQ(clip->RefCount(), 2);

  talk();
  frames(2, 0.1f);
  actions->PlayIdle(none);  // the idle clip interrupts the talk
  EXPECT_FALSE(voice->playing());
  EXPECT_EQ(heard(), "speaks, is silent, ");
  EXPECT_EQ(clip->RefCount(), 2);

  // On a muted layer, too, a talk must leave the count as it found it.
  sounds->Mute(EAudioLayer::Voice, true);
  talk();
  frames(5, 1);
  EXPECT_EQ(clip->RefCount(), 2);
  // Letting go twice and then destroying the tower must return the tower's own count just once.
  // Anything more would take away the other owner's, and the clip would end below 1.
  actions->DestoryAllRes(false);
  actions->DestoryAllRes(false);
  engine::destroyNow(root);
  EXPECT_EQ(clip->RefCount(), 1);
}

TEST_F(TimelineTest, SparesWhatIsMissingOrOfAnotherKind) {
  engine.expectError("names its part nobody, which isn't there");
  // These files exist but hold another class than the action asks for: a Template among the clips,
  // and clips among the templates, materials and voices.
  Asset("models/anim/dust", R"("class": "Template", "name": "Dust")");
  Asset("models/prefabs/wave", R"("class": "AnimationClip")");
  Asset("models/materials/wave", R"("class": "AnimationClip")");
  Asset("audio/herovoice/wave", R"("class": "AnimationClip")");
  // Lets the engine list the folders' files anew.
  for (const auto& files : engine::Builtin::folders()) files->unload(false);
  // The type and name make up an action, and told is a piece of the error that it must cause.
  struct Wrong {
    int type;
    const char *name, *told;
  };
  const Wrong all[] = {{1, "none", "models/anim/none"},     {1, "", "models/anim/"},
                       {11, "dust", "not a AnimationClip"}, {2, "none", "models/prefabs/none"},
                       {2, "wave", "not a Template"},       {3, "none", "audio/herovoice/none"},
                       {3, "wave", "not a AudioClip"},      {6, "none", "models/materials/none"},
                       {6, "wave", "not a Material"},       {5, "Shaders/None", "Shaders/None"},
                       {5, "", " 资源加载失败： "}};
  // The unknown type 99 is passed over without an error: the count at the end is 11 wrong
  // resources plus the missing part nobody, 12 in all.
  std::string records = R"({"actionType": 99}, {"actionType": 8, "boneName": "nobody"})";
  for (const Wrong& wrong : all) {
    engine.expectError(wrong.told);
    records += R"(, {"actionType": )" + std::to_string(wrong.type) + R"(, "actionResName": ")" +
               wrong.name + "\"}";
  }
  // The mixer stays loaded in any case, so it isn't counted below.
  AudioManager::Instance()->SetAudioSourceMixerGroup(voice, "audio/mixer/master", "Voice");
  // The baseline is taken after 4 seconds of frames, and the same wait follows the tower's
  // destruction, so the two loader counts are comparable. Failed loads must not leave loaders
  // behind.
  frames(40, 0.1f);
  const int loaders = Vorn::Res::AssetSystem::GetLoaderCount();
  auto actions = perform(R"([{"name": "idle", "duration": 1}, {"name": "work", "duration": 1,
    "skillActions": [)" + records +
                             "]}]",
                         {"idle", "work"});
  // The second round asks for the same resources again. The timeline must still end with its
  // callback, but no error may be repeated.
  for (int round = 0; round < 2; ++round) {
    actions->PlaySkillIndex(1, Noting("done"), false);
    load();
    frames(2, 1);
    EXPECT_EQ(heard(), "done, ");
  }
  // Each was told once, and so was the missing part.
  EXPECT_EQ(std::ranges::count(engine.log(), engine::Log::Level::Error, &engine::Log::Line::level),
            std::ssize(all) + 1);
  engine::destroyNow(root);
  frames(40, 0.1f);
  EXPECT_EQ(Vorn::Res::AssetSystem::GetLoaderCount(), loaders);
}

TEST_F(TimelineTest, ALoadThatEndsTooLateBringsNothing) {
  auto actions = perform(R"([{"name": "work", "duration": 1, "skillActions": [
    {"actionType": 2, "actionResName": "dust"}]}])",
                         {"", "work"});
  actions->PlaySkillIndex(1, Noting("done"), false);
  // No frame has run since the play, so dust hasn't arrived yet. When it does, it must neither
  // create an object nor revive the timeline, whose callback stays untold.
  actions->DestoryAllRes(false);
  frames(40, 0.1f);
  EXPECT_EQ(heard(), "");
  EXPECT_EQ(engine::findObject("Dust(Clone)"), none);
  // The manager can still be used after that: a new play brings the effect.
  actions->PlaySkillIndex(1, none, false);
  load();
  EXPECT_EQ(seen(), " Door Dust");
  frames(2, 1);
  EXPECT_EQ(seen(), " Door");
  // The effect isn't destroyed with its timeline. It remains below the tower, inactive, on the
  // layer that the fixture names InVisableLayer.
  EXPECT_EQ(node("Dust")->layer(), 7);
}

}  // namespace
}  // namespace client
