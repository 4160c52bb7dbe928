// Makes the sample's world map from its plan, map.json.
#include <iostream>

#include "client/core/singletons.h"
#include "client/scene/lod/map_lod.h"
#include "engine/base/file.h"
#include "engine/base/log.h"
#include "engine/base/unread_members.h"
#include "tools/map_maker/world.h"

namespace {

std::string read(const std::string& file) {
  std::optional<engine::Bytes> content = engine::readFile(file);
  if (!content) throw engine::Error("Can't read " + file);
  return engine::toText(*content);
}

// Reads the plan, and tells its author of all slips.
map_maker::Plan readPlan(const std::string& file) {
  static bool hasSlips = false;
  // The teller only notes and logs a slip, so reading goes on and one run tells of them all. The
  // plan is refused afterwards.
  engine::Log::setTeller([](const std::string& slip) {
    hasSlips = true;
    engine::Log::error(slip);
  });
  map_maker::Plan plan;
  const engine::JsonDocument json = engine::parseJson(read(file));
  engine::namingUnread(json, file, [&] { engine::detail::readValue(json, plan, {}); });
  if (hasSlips) throw engine::Error("no new map, since the plan has slips");
  return plan;
}

// The plan is read first, so its slips stop the run before anything is written. The bands keep the
// order of LodDatas.
void make(const std::string& content) {
  std::string resources = content + "/Works/Resources";
  const map_maker::Plan plan = readPlan(content + "/map.json");
  auto kinds = engine::fromJson<client::MapActor>(read(resources + "/Asset/MapActor.asset"));
  auto heights = engine::fromJson<client::MapLod>(read(resources + "/Asset/MapLod.asset"));
  kinds->InitRunTimeData();
  std::vector<int> bands;
  for (const client::LodData& band : heights->LodDatas) bands.push_back(band.Id);
  auto roads =
      engine::fromJson<engine::Mesh>(read(content + "/package/resources/Meshes/Path.asset"));
  map_maker::World(plan, kinds, bands, *roads, resources).write();
}

}  // namespace

// Returns 2 for a wrong call, 1 for a failure and 0 when the map is made. The try spans the whole
// body, so errors thrown in make() end here as one line.
int main(int count, char** words) try {
  // The program's own name counts as a word, so 2 means exactly one argument.
  if (count != 2) {
    std::cerr << "map_maker CONTENT\nMakes the world map of a content folder from its map.json.\n";
    return 2;
  }
  make(words[1]);
  // Lets the singletons go while main still runs, not during the program's static cleanup.
  client::Singletons::ForgetAll();
  return 0;
} catch (const std::exception& failure) {
  std::cerr << "map_maker: " << failure.what() << std::endl;
  return 1;
}
