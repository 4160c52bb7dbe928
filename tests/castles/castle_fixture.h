/*
 * Sets up a world in which castles can be placed, touched and looked at, with short Lua functions
 * answering for the map, the fog and the rules. Tests create castles with Spawn(), let fingers and
 * castles move on with frames() and lift the camera with Rise(). Events arrive through onEvent,
 * are turned into text by Note() and gather until Heard() takes them. Shown() finds a model that
 * hangs under a given castle.
 */
#pragma once
#include <set>

#include "client/city/buildings/building_manager.h"
#include "client/core/actions/action_sequence_manager.h"
#include "client/scene/camera_messages.h"
#include "engine/assets/builtin.h"
#include "engine/graphics/renderer.h"
#include "tests/world/touch_fixture.h"

namespace client {

// Castles around 500, 500, over which the world's camera stands. Of their kinds 102 keeps free a circle of 8
// units, and 12 while it is placed; 103 a square of 4. From x = 520 on lies fog, and ground that is blocked
// from z = 520 on. The rules' events of castles are noted with their values.
class CastleTest : public TouchTest {
 protected:
  static constexpr int city = CastleManager::PlayersCity, tower = 102, barn = 103;
  using Told = std::vector<std::string>;

  CastleTest() {
    // The templates differ only in their names, by which Shown() tells them apart.
    for (const char* name :
         {"selected_Build", "castleArena", "castlearena_place", "square", "keep", "mill", "fire"}) {
      Write(std::string("Works/Resources/models/prefabs/") + name + ".asset",
            R"({"class": "Template", "components": [{"class": "MeshRenderer",
                "mesh": "models/box", "sharedMaterials": ["models/paint"]}], "name": ")" +
                std::string(name) + R"("})");
    }
    Write("Works/Resources/models/box.asset", R"({"class": "Mesh"})");
    Write("Works/Resources/models/paint.asset", R"({"class": "Material"})");
    // Lets the engine list the folders' files anew.
    for (const auto& files : engine::Builtin::folders()) files->unload(false);
    // A value of 1 stands for 4 units here: the 2 and 3 of kind 102 are its 8 and 12, and the 1 of
    // kind 103 is its 4. The second row of 102 doesn't count. The limits are strict: a circle of 8
    // around z = 512 ends at 520 and is free, around 513 it is blocked. The fog looks at the
    // centre alone, whatever the size.
    Run(R"(
      tips, canDrag = "", true
      function GetPlaceCastleArenaConfig() return { { 102, 2, 3 }, { 102, 9, 9 }, { 104, 3 }, { 155, 5 } } end
      function GetCityLocationCollision(kind)
        return kind == 103 and { 1, "models/prefabs/square" } or nil
      end
      function showHintTip(text) tips = tips .. text end
      Client.Replace(Client.ArmManager, "GetIsCanDrag", function() return canDrag end)
      Client.Replace(Client.CastleManager, "GetCastleViewHalfSize", function() return 2 end)
      Client.Replace(Client.MapManager, "IsInBlock", function(_, center, radius)
        return center.y + radius > 520
      end)
      local fog = Client.BigworldFogManager
      Client.Replace(fog, "CheckOccFogAtWorldPos", function(_, place) return place.x > 520 end)
      Client.Replace(fog, "CheckOccFogAtWorldPos#2", function(_, x) return x > 520 end)
      Client.Replace(fog, "CheckOccOquareFogAtWorldPos", function(_, place) return place.x > 520 end)
    )");
    ActionSequenceManager::Instance()->Start();
    input->RegisterEventModule(castles, -1, 0);  // fingers meet castles instead of the crowd
    onEvent = [this](int id, const Args& values) { Note(id, values); };
  }

  // Tests choose the uid, the place, the kind and whether the castle is the player's own; the
  // other values are the same for each castle.
  Ref<LCastle> Spawn(int64_t uid, Vec3 place, int kind = tower, bool isOwn = false) {
    return castles->SpawnCastle(uid, 1, place, isOwn, kind, none, 1, 1, 0);
  }
  // Touches go first, so that the castles' Tick and Update follow them within the same frame. A
  // frame is 0.02 seconds for the castles, so 50 make one second.
  void frames(int count = 1) {
    for (int i = 0; i < count; ++i) {
      touchFrames();
      castles->Tick(0.02f);
      castles->Update();
    }
  }
  // The camera rises to this share of its way.
  static void Rise(float height) {
    auto message = New<LodChangeMessage>();
    message->CurFovVal = height;
    EventManager::Instance()->PostMessage(EEventType::OnCameraLodChange, message);
  }
  // What the rules heard since the last call: each event's number and values.
  Told Heard() { return std::exchange(story_, {}); }
  Vec2 onScreen(Vec3 place) const { return GameUtility::ConvertWorldPosToScreenPos(camera, place); }
  // Climbs from each instance of the model towards the top, so it may hang at any depth below the
  // castle. The first match is returned, or none. If the castle's root is gone nothing matches,
  // because above is not null inside the loop.
  static Ref<engine::Transform> Shown(const Ref<LCastle>& castle, const std::string& model) {
    for (const auto& place : engine::allComponents<engine::Transform>()) {
      if (place->name() != model + "(Clone)") continue;
      for (auto above = place; above; above = above->parent()) {
        if (above == castle->rootTrans.lock()) return place;
      }
    }
    return none;
  }

  Ref<CastleManager> castles = CastleManager::Instance();

 private:
  // Other events are left out, so a test can compare the whole story. Event 9005 with the values
  // 3, true and the place 499.6, 500.2 becomes "9005 3 yes 500,500".
  void Note(int id, const Args& values) {
    static const std::set<int> ofCastles{9005, 9007, 9008, 9012, 9013, 9019, 9028, 9032, 9035,
                                         9036, 9045, 9104, 9105, 9109, 9110, 9111, 9112, 9116};
    if (!ofCastles.contains(id)) return;
    std::string text = std::to_string(id);
    for (const Value& value : values) text += " " + Text(value);
    story_.push_back(text);
  }
  static std::string Text(const Value& value) {
    if (value.Is<bool>()) return value.As<bool>() ? "yes" : "no";
    if (value.Is<Vec2>()) {
      Vec2 place = value.As<Vec2>();
      return std::to_string(std::lround(place.x)) + "," + std::to_string(std::lround(place.y));
    }
    // What is no bool, place or table is read as a whole number, so an event with another kind of
    // value needs its own case before this.
    if (!value.Is<LuaTable>()) return std::to_string(value.As<int64_t>());
    std::string uids;
    // The uids 4 and 9 become "4,9". An empty list gives an empty text, which leaves a space at
    // the end of the event's line.
    for (int64_t uid : value.As<LuaTable>().Get<std::vector<int64_t>>("states")) {
      uids += (uids.empty() ? "" : ",") + std::to_string(uid);
    }
    return uids;
  }

  // Grows until Heard() empties it, so a test that wants only later events calls Heard() once
  // beforehand.
  Told story_;
};

}  // namespace client
