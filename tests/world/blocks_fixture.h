/*
 * Sets up a small map world from files written on the fly and gives tests the means to move
 * through it. Block writes the records of one block, look or climb changes what is in view, and
 * run lets the engine and the managers load and update. The results can be read as loaded block
 * ids, names of visible things, counts of models or the messages sent to the rules. Changes of
 * view have no full effect until time has passed, so tests call run, or the variants that include
 * it, before they read.
 */
#pragma once
#include "client/assets/asset_reference.h"
#include "client/assets/res_manager.h"
#include "client/core/lua_event_key.h"
#include "client/core/threads/loom.h"
#include "client/scene/lod/lod_adapter_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "engine/assets/builtin.h"
#include "tests/scene/camera_fixture.h"

namespace client {

// A world of ten by ten blocks, 480 wide, of which each test fills its own. Bands are 10 high; from band 3
// on whole blocks are shown. Names stand in the things' user data.
class BlocksTest : public CameraTest {
 protected:
  // `more` are further fields of the stored record.
  struct Thing {
    std::string name;
    float x, z;
    // Placed inside the stored record as it stands, so it must be valid JSON fields without a
    // comma at the end. The default makes the thing an oak, kind 5 below.
    std::string more = R"("MapActorIdx": 5)";
  };
  static constexpr float side = 480;
  // Column 3 of row 0, since 1680 / 480 is 3.5 and 240 lies within the first 480.
  static constexpr Vec2 elsewhere{1680, 240};  // block 3, which is empty
  using Names = std::vector<std::string>;

  BlocksTest() {
    engine.finishAll = true;
    engine::Layers::setName(7, "InVisableLayer");
    engine::Layers::setName(14, "BlockEffectLayer");
    // Replaces the rules' own priorities: a test can set Priorities[id], and places without an
    // entry get 3.
    LuaManager::Instance()->LoadString(R"(
      Priorities = {}
      Client.Replace(Client.MapConfigManager, "GetEmptyActorLoadPriority",
                     function(_, id) return Priorities[id] or 3 end)
    )");
    for (const char* model : {"oak", "rock", "deer", "hut", "MapTerrain", "blocked", "tower"}) {
      Model(model);
    }
    for (const char* tree : {"0", "1", "10", "11"}) {
      Asset(std::string("BaseMapQuadTree") + tree, R"("MapQuadTree")");
    }
    Asset("MapQuadTreeIndexConfigs", R"("MapQuadTreeIndexConfig")");
    Asset("MapVTConfig", R"("MapVTConfig")");
    Asset("FormationNewConfig", R"("FormationNewConfig")");
    Asset("RoleGameData", R"("RoleGameDatas")");
    // Marks tile 1 alone.
    Write("Works/Resources/Asset/MapGlobal.bytes", "\x02" + std::string(1500, '\0'));
    // The bands follow the camera's height: 5 lies in band 0 and 25 in band 2.
    Asset("MapLod", R"("MapLod", "LodDatas": [{"Id": 0, "Max": 10}, {"Id": 1, "Min": 10, "Max": 20},
      {"Id": 2, "Min": 20, "Max": 30}, {"Id": 3, "Min": 30, "Max": 40}],
      "LodResChangeHeight": [{"Id": 0}])");
    // `more` is followed directly by another field, so unless it is empty it has to end with a
    // comma.
    auto kind = [](const std::string& id, const std::string& name, const std::string& more) {
      return R"({"Id": )" + id + R"(, "ATypeName": ")" + name + R"(", "PrefabName": ")" + name +
             R"(", )" + more + R"("LodResChangeHPDatas": [{"Id": 0}]})";
    };
    Asset("MapActor", R"("MapActor", "MapActorInfos": [)" + kind("5", "oak", "") + "," +
                          kind("6", "rock", R"("IsBlockActor": true, )") + "," +
                          kind("7", "deer", R"("IsAnimActor": true, )") + "," +
                          kind("8", "hut", R"("IsFogHide": true, )") + "]");
    // These blocks get empty records, so that views reaching into them find files to load. A test
    // writes a block again to fill it.
    for (int id : {0, 1, 2, 3, 5, 10, 11, 12, 13}) Block(id);
    Ref<MapConfigManager> map = MapConfigManager::Instance();
    map->LogicSize = 4;
    map->WorldSize = {1200, 1200};
    map->MapSize = {side, side};
    map->MapCellCount = {10, 10};
    map->MaxLodIdAllLoad = 3;
    map->PriorityLvCount = 5;
    Loom::Initialize();
    // Reads the files written above with the sizes just set. The managers are started only after
    // five steps, when the configuration has had time to arrive.
    map->LoadWorldBaseConfig(WorldEnum::BigWorld, none);
    camera->transform()->setPosition({500, 5, 450});
    run(5);
    LodAdapterManager::Instance()->Start();
    lods->Start();
    MapTreeManager::Instance()->Start();
    maps->Start();
    run(2);
    world->IsIgnoreCheckUpdate = true;  // each test says what is in view
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      Hear(id, values);
    };
  }

  // `content` starts with the quoted class name, to which further fields can be added after a
  // comma.
  void Asset(const std::string& name, const std::string& content) {
    Write("Works/Resources/Asset/" + name + ".asset", R"({"class": )" + content + "}");
    // Lets the engine list the folders' files anew.
    for (const auto& files : engine::Builtin::folders()) files->unload(false);
  }
  // The renderer is what Count looks for, so a model without one would not be counted.
  void Model(const std::string& name) {
    Write("Works/Resources/models/prefabs/" + name + ".asset",
          R"({"class": "Template", "components": [{"class": "MeshRenderer"}], "name": ")" + name +
              R"("})");
  }
  // Things are there in all bands but those that name another one.
  void Block(int id, const std::vector<Thing>& things = {}, const std::vector<Thing>& places = {}) {
    std::string number = std::to_string(id);
    Asset("MapData" + number, R"("MapData", "BlockMeshName": "blocked")");
    Asset("MapActorBlock" + number, R"("MapActorBlock")");
    std::vector<std::string> bands(4);
    std::string empties;
    for (size_t i = 0; i < things.size(); ++i) {
      for (size_t band = 0; band < bands.size(); ++band) {
        size_t only = things[i].name.find('@');  // "oak@2" stands in band 2 alone
        if (only == std::string::npos || things[i].name[only + 1] - '0' == static_cast<int>(band)) {
          // A thing is stored once and listed by its index in the bands where it stands. Without a
          // band in its name it is listed in all four.
          bands[band] += (bands[band].empty() ? "" : ",") + std::to_string(i);
        }
      }
    }
    for (size_t i = 0; i < places.size(); ++i) {
      // Places are numbered from FirstEmptyBody on, while the things count from 0, so the two
      // kinds of index stay apart.
      empties += (i ? "," : "") + std::to_string(MapQuadTree::FirstEmptyBody + i);
    }
    // One node spans the whole block and holds all its bodies, so where a thing stands never
    // decides which node it is in.
    auto node = [](const std::string& bodies) {
      return R"({"MapSTreeNodes": [{"Bounds": {"width": 480, "height": 480}, "Bodies": [)" +
             bodies + "]}]}";
    };
    std::string trees;
    for (const std::string& band : bands) trees += (trees.empty() ? "" : ",") + node(band);
    Asset("MapQuadTree" + number, R"("MapQuadTree", "MapNum": )" + number + R"(, "MSTBodies": [)" +
                                      Bodies(id, 0, things) + R"(], "MSTEmptyBodies": [)" +
                                      Bodies(id, 1000, places) + R"(], "MapSTreeNodeLod": [)" +
                                      trees + R"(], "EMapSTreeNodeLod": )" + node(empties));
  }

  // Lets time pass, in steps of 0.1 seconds.
  void run(int steps) {
    // The order is that of a frame: first the engine, then the trees, then the blocks, and
    // LateUpdate at the end.
    for (int i = 0; i < steps; ++i) {
      engine.step(0.1);
      MapTreeManager::Instance()->Tick(0.1f);
      maps->Tick(0.1f);
      maps->LateUpdate(0.1f);
    }
  }
  // Moves the view and announces it, but lets no time pass. This allows a test to change the view
  // again while blocks are still loading.
  void look(Vec2 center, float size = 100) {
    world->PreviewPort = world->CurViewPort = {center, {size, size}};
    EventManager::Instance()->PostMessage(EEventType::CameraPreviewChange);
  }
  void lookFor(Vec2 center, float size = 100) {
    look(center, size);
    run(20);
  }
  // Changes the height alone, and with it the band. The view set by look stays as it was.
  void climb(float height) {
    Vec3 place = camera->transform()->position();
    camera->transform()->setPosition({place.x, height, place.z});
    run(20);
  }

  // The messages to the scene, in the rules' "Ready".
  void CountReady() {
    // The replacement does not call the original, so the messages are counted but go no further.
    LuaManager::Instance()->LoadString(R"(
      Ready = 0
      Client.Replace(Client.BigWorldManager, "SendMsgToSceneMgr", function(_, message, values)
        if message == 1 and values[1] then Ready = Ready + 1 end
      end)
    )");
  }

  std::vector<int> Loaded() const {
    std::vector<int> ids;
    for (const auto& [id, map] : maps->GetAllRenderMaps()) ids.push_back(id);
    return ids;
  }
  // All things that stand on the blocks and are visible.
  Names Shown() const {
    // The callback shares ownership of the list, so a tree that answers after this function has
    // returned still writes to valid memory. Only the answers given during the call are in the
    // result.
    auto names = std::make_shared<Names>();
    for (int id : Loaded()) {
      MapConfigManager::Instance()->GetMapQuadTree(id, [names](const Ref<MapQuadTree>& tree) {
        if (!tree) return;
        for (const auto& body : tree->MSTBodies) {
          if (IsVisible(body->MTActor)) names->push_back(body->AData.UserData);
        }
      });
    }
    return *names;
  }
  static bool IsVisible(const Ref<MapTreeActor>& actor) {
    return actor && actor->LodAvailable() && !actor->IsFogHide;
  }
  // Counts the models of a kind that stand on the map. Unused ones are kept far away.
  static size_t Count(const std::string& model) {
    size_t count = 0;
    for (const auto& renderer : engine::allComponents<engine::MeshRenderer>()) {
      bool isHere = renderer->transform()->position() != GameDefine::InvalidatePosition;
      // Compares the beginning of the name, so copies with something added to it count too.
      count += isHere && renderer->object()->name().starts_with(model);
    }
    return count;
  }

  Ref<MapManager> maps = MapManager::Instance();
  Ref<LodManager> lods = LodManager::Instance();
  Names told;  // "+7" for a place that comes, "-7" for one that goes; those of one message together
  std::function<void(const std::string&)> onTold;  // a rule that answers what it is told

 private:
  // Numbers bodies from first + 1, which gives each its own hash: the first thing of block 2 is
  // 20001 and its first place 21001. Numbers above 1000 mark places, so a block can hold at most
  // 1000 things. A place ignores `more` and is only marked as empty.
  static std::string Bodies(int block, int first, const std::vector<Thing>& things) {
    std::string bodies;
    for (const Thing& thing : things) {
      ++first;
      bodies += (bodies.empty() ? "" : ",") + std::string(R"({"GUIDHash": )") +
                std::to_string(block * 10000 + first) + R"(, "AData": {"UserData": ")" +
                thing.name + R"(", "Position": {"x": )" + std::to_string(thing.x) + R"(, "z": )" +
                std::to_string(thing.z) + R"(}, "Scale": {"x": 1, "y": 1, "z": 1}, )" +
                (first > 1000 ? R"("IsEmpty": true)" : thing.more) + "}}";
    }
    return bodies;
  }

  // Turns an event into one short text. Events carrying several places become a single entry such
  // as "+7+8", which shows that they came together, while "!" marks those sent for a single place.
  // Other events are dropped.
  void Hear(int id, const Args& values) {
    std::string text;
    switch (id) {
      case LuaEventKey::EmptyActorSpwans:
      case LuaEventKey::EmptyActorDeletes:
        for (const Value& value : values) {
          auto place = value.As<Ref<EmptyEventParam>>();
          text += (id == LuaEventKey::EmptyActorSpwans ? "+" : "-") + place->UserData;
        }
        break;
      case LuaEventKey::EmptyActorSpwan: text = "!+" + values.Get<std::string>(0); break;
      case LuaEventKey::EmptyActorDelete: text = "!-" + values.Get<std::string>(0); break;
      case LuaEventKey::SpwanAnimActorAi: text = "animal comes"; break;
      case LuaEventKey::DeleteAnimActorAi: text = "animal goes"; break;
      default: return;
    }
    told.push_back(text);
    // Called after the text is stored, so a rule that sets off further events finds them listed
    // behind this one.
    if (onTold) onTold(text);
  }
};

}  // namespace client
