/*
 * Reads the plan that a person writes for the map maker and refuses what doesn't fit. readPlan
 * parses the file and fills a Plan from it, then hands that to Checker, which looks at what one
 * record can't know: the kinds in MapActor, the models in the bundle, the size of the ground and
 * numbers used twice. Faults go to noteFault together with the JsonPlace they belong to, so the
 * checks run on after a fault.
 */
#include "tools/map_maker/plan.h"

#include "client/core/game_define.h"
#include "client/core/twins.h"
#include "engine/assets/hand_written.h"
#include "engine/base/file.h"
#include "engine/base/unread_members.h"

namespace map_maker {
namespace {

using client::SlipOfTwins;
using engine::JsonPlace;
using engine::Limit;
using engine::detail::noteFault;

// Hands each element to check together with its own place in the JSON, so that a fault names the
// element and not just the list.
template <class List, class Check>
void each(const List& list, const JsonPlace& place, Check check) {
  for (size_t i = 0; i < list.size(); ++i) check(list[i], place.item(static_cast<int>(i)));
}

// Both axes may run from -beyond to side + beyond. With a side of 480 and 30 beyond, that is -30
// to 510.
void checkGround(const engine::Vec2& point, float side, const JsonPlace& place, float beyond = 0) {
  const Limit ground{"", 0 - beyond, side + beyond};
  noteFault(ground.faultOf(point.x), place.member("x"));
  noteFault(ground.faultOf(point.y), place.member("y"));
}

// Finds what the records of a plan can't tell by themselves.
struct Checker {
  const client::MapActor& kinds;
  const engine::Bundle& resources;

  void checkKind(const std::string& name, const JsonPlace& place) const {
    if (!kinds.RunTimeNameDic.contains(name)) noteFault("MapActor has no kind " + name, place);
  }

  // Empty kinds pass, since a growth may name its plants in oneOf instead. The side is a parameter
  // because a level is measured by another one than a block.
  void checkGrowth(const Growth& growth, float side, const JsonPlace& place) const {
    if (!growth.kind.empty()) checkKind(growth.kind, place.member("kind"));
    each(growth.oneOf, place.member("oneOf"),
         [&](const std::string& name, const JsonPlace& at) { checkKind(name, at); });
    // Zero means that it is not set. The limits of the record let values between 0 and 1 through,
    // and those are refused here.
    if (growth.every != 0)
      noteFault(Limit{"", 1, side}.faultOf(growth.every), place.member("every"));
  }

  void checkBlock(const std::vector<Growth>& grows, const JsonPlace& place) const {
    each(grows, place, [&](const Growth& growth, const JsonPlace& at) {
      checkGrowth(growth, side, at);
      // The middle of a group may lie outside the block by its spread at most, so that the group
      // can still reach the block.
      if (growth.around) checkGround(*growth.around, side, at.member("around"), growth.spread);
    });
  }

  // The rules may give a level more ground than the square on which chance plants.
  void checkLevel(const Level& level, const JsonPlace& place) const {
    // This calls checkGrowth and not checkBlock, so the middle of a group isn't held to the square
    // here.
    each(level.grows, place.member("grows"),
         [&](const Growth& growth, const JsonPlace& at) { checkGrowth(growth, levelSide, at); });
    if (!level.ground.empty() && !resources.has(client::GameDefine::PREFAB_PATH + level.ground))
      noteFault("there is no model " + level.ground, place.member("ground"));
    const JsonPlace places = place.member("places");
    // Numbers must differ within one level only. Another level, or the world, may use the same
    // ones.
    noteFault(SlipOfTwins(level.places, "places", &Place::id), places);
  }

  void check(const Plan& plan) const {
    const JsonPlace top, landscapes = top.member("landscapes"), blocks = top.member("blocks"),
                         places = top.member("places"), levels = top.member("levels");
    each(plan.landscapes, landscapes, [&](const Landscape& one, const JsonPlace& at) {
      checkBlock(one.grows, at.member("grows"));
      each(one.lakes, at.member("lakes"), [&](const Lake& lake, const JsonPlace& place) {
        if (!lake.kind.empty()) checkKind(lake.kind, place.member("kind"));
      });
    });
    checkBlock(plan.everywhere, top.member("everywhere"));
    each(plan.blocks, blocks, [&](const OwnScenery& one, const JsonPlace& at) {
      checkBlock(one.grows, at.member("grows"));
    });
    each(plan.places, places, [&](const Place& one, const JsonPlace& at) {
      checkGround(one.at, side * blocksInARow, at.member("at"));
      // Chance numbers its places upward from firstPlace, placesInBlock of them for each block.
      // The whole quotient is below placesInBlock just for offsets within that range, and if
      // placesInBlock is 0, no number is refused. Smaller ids must be kept out first, as their
      // negative quotients would pass for taken ones.
      if (one.id >= firstPlace && (one.id - firstPlace) / (lastBlock + 1) < plan.placesInBlock)
        noteFault("a place that chance chooses has this id", at.member("id"));
    });
    each(plan.levels, levels, [&](const Level& one, const JsonPlace& at) { checkLevel(one, at); });
    if (!engine::detail::isWhole(0)) return;  // what can't be read is missing here
    if (plan.landscapes.size() != 4) noteFault("the world has four of them", landscapes);
    noteFault(SlipOfTwins(plan.blocks, "blocks", &OwnScenery::block), blocks);
    noteFault(SlipOfTwins(plan.places, "places", &Place::id), places);
    noteFault(SlipOfTwins(plan.levels, "levels", &Level::id), levels);
  }
};

}  // namespace

Plan readPlan(const std::string& file, const client::MapActor& kinds,
              const engine::Bundle& resources) {
  const std::optional<engine::Bytes> content = engine::readFile(file);
  if (!content) throw engine::Error("there is no such file");
  engine::JsonDocument json = engine::parseJson(engine::toText(*content));
  Plan plan;
  engine::readingEach(json, file, [&](bool isWhole) {
    // Each run starts from an empty plan, so nothing that an earlier run has read stays in it.
    plan = {};
    engine::namingUnread(
        json, file,
        [&] {
          engine::detail::readValue(json, plan, {});
          Checker{kinds, resources}.check(plan);
        },
        !isWhole);
  });
  return plan;
}

}  // namespace map_maker
