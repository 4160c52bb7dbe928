/*
 * Sends each kind of message to a building at different moments of its life and compares, as text,
 * what the scene then shows. Cases() is the table of messages; After() spawns a building, lets
 * some frames pass, has one case act on it and returns the lines that a Picture reads from its
 * node. The tests hold such lists against each other: the same message before, during and after
 * the load, in another order with a new model or a move, and after a trip through the pool. The
 * last ones let scripts delete or change the building while its waiting requests are carried out.
 */
#include <sstream>

#include "tests/city/building_fixture.h"

namespace client {
namespace {

using engine::SceneObject;
using engine::Vec2i;
using engine::Vec4;
using Msg = GameDefine::CityBuildingMsg;

// Writes down all that a building shows.
class Picture {
 public:
  explicit Picture(const Ref<SceneObject>& node) { Add(node, ""); }

  std::vector<std::string> lines;  // the scene's objects, one a line, sorted

 private:
  // Walks the object and its children depth first. Children get a path that ends in a slash, so
  // only the root's call has an empty one, and the sort below runs once, when all lines are in. It
  // makes the order of children irrelevant.
  void Add(const Ref<SceneObject>& object, const std::string& path) {
    std::ostringstream line;
    std::string name = object->name();
    // The root counts as "node" unless its name starts with a digit, as it does once ChangeUid has
    // named it after its uid. So two houses that differ just in their pooled name give equal
    // lines, while the "uid" case still shows.
    if (path.empty() && !std::isdigit(name.front())) name = "node";
    // A pooled building keeps its hidden ruler.
    if (name == "GridStencil" && !object->active()) return;
    line << path << name << (object->active() ? "" : " off") << " layer " << object->layer();
    Ref<engine::Transform> place = object->transform();
    // The position of an object that a tween moves depends on the moment of the picture, so the
    // line tells only that it bobs. Once the tween has ended, the position is compared again.
    bool bobs =
        object->get<TweenLocalPosition>() && object->get<TweenLocalPosition>()->isTweenAlive();
    line << (bobs ? " bobs" : " at" + Text(place->localPosition()));
    line << " turned" << Text(place->localEulerAngles()) << " scaled" << Text(place->localScale());
    if (auto collider = object->get<engine::BoxCollider>()) {
      line << (collider->enabled() ? " hit" : " not hit") << Text(collider->size);
    }
    if (auto light = object->get<engine::Light>()) line << " lights " << light->layers;
    if (auto renderer = object->get<engine::Renderer>()) line << Look(*renderer);
    lines.push_back(line.str());
    for (const auto& child : object->children()) Add(child, path + name + "/");
    if (path.empty()) std::sort(lines.begin(), lines.end());
  }
  static std::string Look(const engine::Renderer& renderer) {
    std::ostringstream line;
    if (auto material = renderer.sharedMaterial()) {
      line << " " << (material->shader() ? material->shader()->name() : "none") << " queue "
           << material->queue();
    }
    line << (renderer.castsShadows ? " casts" : "") << (renderer.receivesShadows ? " receives" : "")
         << " shadow layers " << renderer.renderingLayers;
    // These values are set on the renderer itself, so they may differ between buildings that share
    // one material.
    engine::ShaderValues values;
    renderer.getBlock(values);
    for (const char* name : {"_ModelHeight", "_Progress", "_VertexMotion", "_Night", "_Wetness"}) {
      line << " " << Rounded(values.get<float>(name));
    }
    for (const char* name : {"_EmissionColor", "_RoadUVOffset", "_Color"})
      line << Four(values, name);
    // The rim's power and colour count only while _Fresnel is on; what they hold after it is
    // switched off makes no difference to the picture.
    if (values.get<int>("_Fresnel") != 0) {
      line << " rim " << values.get<float>("_FresnelPower") << Four(values, "_FresnelColor");
    }
    return line.str();
  }
  // Puts w right behind the bracket: the colour {1, 0.5, 0, 1} becomes " (1 0.5 0)1".
  static std::string Four(const engine::ShaderValues& values, const char* name) {
    Vec4 value = values.get<Vec4>(name);
    std::ostringstream text;
    text << Text({value.x, value.y, value.z}) << Rounded(value.w);
    return text.str();
  }
  static std::string Text(Vec3 v) {
    std::ostringstream text;
    text << " (" << Rounded(v.x) << " " << Rounded(v.y) << " " << Rounded(v.z) << ")";
    return text.str();
  }
  // Three decimals hide the noise of float arithmetic. Adding 0 turns a negative zero into a plain
  // one: -0.0004 rounds to -0, which would otherwise be written as "-0" and differ from "0".
  static float Rounded(float x) { return std::round(x * 1000) / 1000 + 0.f; }
};

// One row of the table. Rows fill the fields by position and leave the last ones at their
// defaults, so a field put in between would shift the rows.
struct Case {
  const char* name;
  std::function<void(LCityBuilding&)> act;
  // How After() prepares the building: Main and Road decide what is spawned, Selected and Dragged
  // put a house into that state, and House leaves it as spawned.
  enum Sort { House, Main, Road, Selected, Dragged } sort = House;
  bool changes = true;  // whether the message changes anything that shows
  // Whether the message concerns this model alone, since the next one comes with its own look.
  bool isOfModel = false;
};

const Delegate<void()> nobody;

std::vector<Case> Cases() {
  // The returned function keeps copies of the message and its values, since it runs long after
  // Cases() has returned.
  auto send = [](Msg message, Args values) {
    return [=](LCityBuilding& b) { b.SendMessage(static_cast<int>(message), values); };
  };
  return {
      {"overlap",
       [=](auto& b) {
         b.PlaceVaild(false);
         send(Msg::OVERLARP, {false})(b);
       },
       Case::Dragged},
      {"uid", [](auto& b) { b.ChangeUid(99); }},
      {"collider", [](auto& b) { b.SetBoxColliderVisible(false); }},
      {"stencil", send(Msg::GRIDSTENCILVISIBLE, {true})},
      {"level up", [](auto& b) { b.BuildingLevelUP(2, 2); }, Case::House, true, true},
      {"place", [](auto& b) { b.ChangeBuildingIndex(1600, true); }},
      {"effect", [](auto& b) { b.PlayBuildingEffectInRD("models/prefabs/smoke", Vec3::one * 3); }},
      {"action", [](auto& b) { b.PlayBuildSkillAction(2, nobody); }},
      {"site", [](auto& b) { b.BeginBuildingUpDate("City/House", "City/Site", 0.1f, 9, true); }},
      {"shown site",
       [](auto& b) { b.BeginBuildingDowngrade("City/House", "City/Site", 5, 9, false); }},
      {"end of a site",
       [](auto& b) {
         // Begun and ended within one act, so nothing of the site may remain; the row therefore
         // says that the picture doesn't change.
         b.BeginBuildingUpDate("City/House", "City/Site", 5, 9, true);
         b.ResetBuildingUpdate();
       },
       Case::House, false},
      {"colour",
       [](auto& b) {
         b.BeginBuildingUptColor({1, 0.5f, 0, 1});
       }},
      {"end of a colour",
       [](auto& b) {
         b.BeginBuildingUptColor({1, 0.5f, 0, 1});
         b.ResetBuildingUptColor();
       },
       Case::House, false},
      {"scaffold", [](auto& b) { b.SetBuildStaging(true, "models/prefabs/tower", 2, true, 1); }},
      {"light",
       [](auto& b) {
         // This flag belongs to the manager and outlives the building, so whoever runs the case
         // has to put it back before the next one.
         CastleManager::Instance()->bBanBuildingLight = true;
         b.SetBuildingLight(false, 0.1f);
       }},
      {"shadow", [](auto& b) { b.SetBuildingHideShadow(true); }},
      {"scale", [](auto& b) { b.SetBuildingScale(3); }, Case::House, true, true},
      {"turn", [](auto& b) { b.SetBuildingRotate(45); }, Case::House, true, true},
      {"space",
       [](auto& b) {
         b.SetBuildSpace({3, 4});
       }},
      {"road", [](auto& b) { b.ChangeRoadModelPlace(6); }, Case::Road},
      {"line",
       [](auto& b) {
         b.SetOrResetMultiCommonRuler(true, {4, 2});
       },
       Case::Selected},
      {"turned line",
       [](auto& b) {
         b.SetRotateMultiCommonRuler(true, {2, 4});
       },
       Case::Selected},
      {"turn of a line", [](auto& b) { b.SetMultiRotate(); }, Case::Dragged, false},
      {"world", send(Msg::ONCHANGEBUILDMODEL, {false}), Case::Main},
      {"hit", [](auto& b) { b.OnBuildingHit(true, 0, true); }},
      {"hit castle", [](auto& b) { b.OnBuildingHit(true, 0, true); }, Case::Main},
      {"guide", [](auto& b) { b.GuidePlayBuildSkillAction(false, 3, nobody); }},
      {"preload", [](auto& b) { b.preLoadHDMainBuilding(); }, Case::Main, false},
      {"part",
       [](auto& b) {
         // Asked twice, so that a repeated request that waits for the load has to end like two
         // calls on a loaded model.
         b.SetBuildingTransVisiable("flag", false);
         b.SetBuildingTransVisiable("flag", false);
       }},
      {"value", [](auto& b) { b.SetBuildingShaderValue("_Wetness", 4); }},
      {"queue", [](auto& b) { b.ChangeBuildingRenderQueue(true); }},
  };
}

class BuildingMessageTest : public BuildingTest {
 protected:
  // Thousands of frames go faster without a camera.
  BuildingMessageTest() { camera->setEnabled(false); }

  // The scene two seconds after a message that comes so many frames after the building's spawn.
  std::vector<std::string> After(int frames, const Case& one) {
    Kind kind;
    kind.main = one.sort == Case::Main;
    kind.road = one.sort == Case::Road;
    if (kind.road) kind.type = 52, kind.model = 3;
    Ref<LCityBuilding> building = spawn(1, kind);
    // The state is set before any frame runs, so the model loads for a building that is already
    // selected or lifted.
    building->multiSelected = one.sort == Case::Selected;
    if (one.sort == Case::Selected) building->buildingState(BuildingState::Selected);
    if (one.sort == Case::Dragged) building->buildingState(BuildingState::Placing);
    // Scripts keep this global between runs; without the reset a run would also show what an
    // earlier one played.
    LuaManager::Instance()->LoadString("Played = ''");
    run(frames);
    one.act(*building);
    // Twenty frames of 0.1 s are the two seconds. They also give a building that was asked at
    // frame 0 the time to load.
    run(20);
    Picture picture(node(1));
    // Comes after the sort, so it stays the last line, and the list is never empty.
    picture.lines.push_back(Global("Played"));
    buildings->DeleteCityBuilding(1);
    buildings->End();  // the deleted building's model goes, too
    // The manager has been ended, so the fixture takes the instance anew before it spawns again.
    buildings = BuildingManager::Instance();
    castles->bBanBuildingLight = false;
    run(3);
    return picture.lines;
  }
};

TEST_F(BuildingMessageTest, EachMessageShowsTheSameBeforeDuringAndAfterTheLoad) {
  std::map<Case::Sort, std::vector<std::string>> untouched;
  for (const Case& one : Cases()) {
    // The untouched picture is taken once for each sort and then reused. An empty list means that
    // it isn't there yet, as After() returns at least the "Played" line.
    auto& before = untouched[one.sort];
    if (before.empty()) before = After(20, {"", [](auto&) {}, one.sort});
    std::vector<std::string> loaded = After(20, one);
    // Compares two truths: a row with changes set must differ from the untouched picture, and one
    // without it must equal it. This keeps a message that does nothing from passing the two checks
    // below.
    EXPECT_EQ(loaded != before, one.changes) << one.name;
    EXPECT_EQ(After(0, one), loaded) << one.name << ", before the load";
    EXPECT_EQ(After(1, one), loaded) << one.name << ", during the load";
  }
}

TEST_F(BuildingMessageTest, WhatWasAskedOfABuildingHoldsForItsNextModel) {
  for (const Case& one : Cases()) {
    if (one.sort != Case::House || one.isOfModel) continue;
    auto rise = [](LCityBuilding& b) { b.BuildingLevelUP(2, 2); };
    // The same two calls in both orders. If the wish were kept only on the old model, it would be
    // missing when the level rises after it.
    auto before = [&](LCityBuilding& b) { one.act(b), rise(b); };
    auto after = [&](LCityBuilding& b) { rise(b), one.act(b); };
    EXPECT_EQ(After(20, {"", before}), After(20, {"", after})) << one.name;
  }
}

TEST_F(BuildingMessageTest, WhatWasAskedOfABuildingHoldsWhenItMoves) {
  for (const Case& one : Cases()) {
    // The "place" row sets an index of its own: 1600 then 1700 ends elsewhere than 1700 then 1600.
    // The name is made a string because comparing two char pointers would compare addresses.
    if (one.sort != Case::House || one.name == std::string("place")) continue;
    auto move = [](LCityBuilding& b) { b.ChangeBuildingIndex(1700, true); };
    auto before = [&](LCityBuilding& b) { one.act(b), move(b); };
    auto after = [&](LCityBuilding& b) { move(b), one.act(b); };
    EXPECT_EQ(After(20, {"", before}), After(20, {"", after})) << one.name;
  }
}

// Whatever still waited for a building, it shows nothing of its last life when it comes back from
// the pool.
TEST_F(BuildingMessageTest, APooledModelIsAsNew) {
  for (int frames : {0, 1, 20}) {
    spawn(1, {});
    run(20);
    // House 1 was never sent a message and serves as the measure for all cases of this round.
    std::vector<std::string> fresh = Picture(node(1)).lines;
    for (const Case& one : Cases()) {
      // The building below is a plain house. Rows for selected and dragged ones run too, but
      // without that state.
      if (one.sort == Case::Main || one.sort == Case::Road) continue;
      SCOPED_TRACE(one.name + std::string(" after frames: ") + std::to_string(frames));
      Ref<LCityBuilding> building = buildings->SpwanCityBuilding(
          city, 7, 2, 1, false, 1, {2, 2}, true, root, city, 1500, 1, true, true, false, false);
      run(frames);
      one.act(*building);
      // No frame runs between the message and the deletion, so whatever the message has started is
      // still under way when the building goes back to the pool.
      buildings->DeleteCityBuilding(2);
      castles->bBanBuildingLight = false;
      spawn(2, {});
      run(20);
      EXPECT_EQ(Picture(node(2)).lines, fresh);
      buildings->DeleteCityBuilding(2);
    }
    buildings->DeleteCityBuilding(1);
  }
}

TEST_F(BuildingMessageTest, AMessageThatLacksItsValuesCostsOneLine) {
  Ref<LCityBuilding> building = spawn(1, {});
  run(20);
  std::vector<std::string> before = Picture(node(1)).lines;
  for (Msg message :
       {Msg::OVERLARP, Msg::BUILDLEVELUP, Msg::CONTROLBUILDEFFECT, Msg::BEGINBUILDUPDATE,
        Msg::MULTISETCOMMONRULER, Msg::ONBUILDINGHIT, Msg::SETSHADERVALUE}) {
    // The error has to be announced before the message is sent, one for each of the seven.
    engine.expectError("RCityBuilding");
    building->SendMessage(static_cast<int>(message), {});
  }
  // No error is announced for these two numbers; the picture just has to stay as it was.
  building->SendMessage(30, {});
  building->SendMessage(-1, {});
  EXPECT_EQ(Picture(node(1)).lines, before);
}

// While a building loads, it is asked for several things. The first one ends the building, and with
// it all others.
TEST_F(BuildingMessageTest, ABuildingMayEndWhileItsWishesComeTrue) {
  spawn(1, {});
  run(20);
  std::vector<std::string> fresh = Picture(node(1)).lines;
  // Stands in for the playing of a skill and deletes building 2 from within it, while the building
  // is still working through its list of requests.
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.MotionActorSkillActonMgr, "PlaySkillIndex",
                   function() Client.BuildingManager.Instance:DeleteCityBuilding(2) end))");
  Ref<LCityBuilding> building = spawn(2, {});
  // This request has to come first, so that the deletion finds the three below still waiting.
  building->PlayBuildSkillAction(2, nobody);
  building->SetBuildingHideShadow(true);
  building->SetBuildingShaderValue("_Wetness", 4);
  building->BeginBuildingUpDate("City/House", "City/Site", 5, 9, true);
  run(20);
  EXPECT_FALSE(buildings->GetRBuilding(2));
  spawn(2, {});
  run(20);
  // The uid is used again: none of the dropped requests may reach the new building.
  EXPECT_EQ(Picture(node(2)).lines, fresh);
}

TEST_F(BuildingMessageTest, ItMayGetAnotherModelAsItBeginsToWork) {
  Ref<LCityBuilding> building = spawn(1, {});
  building->PlayBuildSkillAction(2, nobody);
  // Skill 2 swaps the model and asks for skill 3, which calls this function once more. The check
  // of the index ends that second call at once; without it the two would go on calling each other.
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.MotionActorSkillActonMgr, "PlaySkillIndex", function(_, index)
      if index ~= 2 then return end
      local house = Client.BuildingManager.Instance:GetRBuilding(1).LogicActor
      house:ChangeBuildingModel(2)
      house:PlayBuildSkillAction(3)
    end))");
  run(20);
  EXPECT_TRUE(model(1));
}

}  // namespace
}  // namespace client
