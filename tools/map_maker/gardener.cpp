/*
 * Fills a stretch of ground with things by chance, in a way that can be repeated. grow() takes the
 * growths in order, cuts the ground into squares and lets growGroup() scatter each group around a
 * centre, keeping what stands clear of lakes, roads, home and earlier things. All chance comes
 * from the one generator dice_, so the order and number of draws are part of the result: one draw
 * more or less changes everything planted after it.
 */
#include "tools/map_maker/gardener.h"

#include <algorithm>
#include <cmath>

namespace map_maker {
namespace {

constexpr float roomAtHome = 75;

// Short numbers take less room in the file.
float rounded(float value) { return std::round(value * 10) / 10; }

// Distances to lakes count from the shore: with a radius of 10 and apart 3, a place needs 13 from
// the centre. Between things only the newcomer's apart counts, not that of its neighbour.
bool hasRoom(const Growth& growth, Vec2 place, const std::vector<Lake>& lakes,
             const std::vector<ActorData>& others) {
  auto isFar = [&](Vec2 from, float least) { return engine::distance(from, place) >= least; };
  return (!growth.home || isFar(*growth.home, roomAtHome)) &&
         std::ranges::all_of(
             lakes,
             [&](const Lake& lake) { return isFar(lake.center, lake.radius + growth.apart); }) &&
         std::ranges::all_of(others, [&](const ActorData& other) {
           return isFar({other.Position.x, other.Position.z}, growth.apart);
         });
}

// The whole ground, or its squares.
std::vector<engine::Rect> squaresOf(const Growth& growth, float low, float high) {
  // Only whole squares are used: from 0 to 100 with every 30 they start at 0, 30 and 60, and the
  // last 10 stay bare.
  const float side = growth.every > 0 ? growth.every : high - low;
  std::vector<engine::Rect> squares;
  for (float x = low; x + side <= high; x += side) {
    for (float y = low; y + side <= high; y += side) squares.push_back({x, y, side, side});
  }
  return squares;
}

}  // namespace

bool isIn(const std::vector<Lake>& lakes, Vec2 place) {
  return std::ranges::any_of(
      lakes, [&](const Lake& lake) { return engine::distance(lake.center, place) <= lake.radius; });
}

Ref<client::MapActorInfo> Gardener::kind(const std::string& name) const {
  if (Ref<client::MapActorInfo> found = kinds_->GetMapActorInfo(name)) return found;
  throw engine::Error("MapActor has no kind " + name);
}

// The generator's own numbers: the library's distributions differ between systems.
float Gardener::between(float low, float high) {
  // 24 bits fit a float exactly, so share stays below 1. Rounding can still yield high itself:
  // 1.196 becomes 1.2.
  float share = static_cast<float>(dice_() >> 8) / (1 << 24);
  return rounded(low + (high - low) * share);
}

Vec2 Gardener::near(Vec2 center, float radius) {
  float angle = between(0, 360) * engine::degreesToRadians, distance = between(0, radius);
  return {rounded(center.x + std::cos(angle) * distance),
          rounded(center.y + std::sin(angle) * distance)};
}

ActorData Gardener::plant(int kind, Vec2 place) {
  ActorData data;
  data.MapActorIdx = kind;
  data.Position = {place.x, 0, place.y};
  data.Scale = engine::Vec3::one * between(0.8f, 1.2f);
  data.Rotation = engine::fromEuler(0, between(0, 360), 0);
  return data;
}

std::vector<ActorData> Gardener::grow(const std::vector<Growth>& plants, float low, float high,
                                      const std::vector<Lake>& lakes,
                                      const std::vector<ActorData>& before) {
  // Earlier things go in front, so that hasRoom() sees them and the limit counts them; they are
  // cut off again before returning.
  std::vector<ActorData> grown = before;
  for (const Growth& growth : plants) {
    // A growth with its own seed borrows the generator and hands it back as it was, so changing it
    // doesn't shift the draws of later ones.
    std::mt19937 common = dice_;
    if (growth.seed) dice_.seed(growth.seed);
    for (const engine::Rect& square : squaresOf(growth, low, high)) {
      for (int group = 0; group < growth.groups; ++group) {
        growGroup(growth, square, lakes, grown);
        if (std::ssize(grown) > mostThings)
          throw engine::Error("no new map, since more than 10000 things grow in one block");
      }
    }
    if (growth.seed) dice_ = common;
  }
  grown.erase(grown.begin(), grown.begin() + std::ssize(before));
  return grown;
}

int Gardener::kindOf(const Growth& growth) {
  if (growth.oneOf.empty()) return kind(growth.kind)->Id;
  return kind(growth.oneOf[dice_() % growth.oneOf.size()])->Id;
}

bool Gardener::isOffRoad(const Growth& growth, Vec2 place) const {
  return growth.offRoad <= 0 || std::ranges::all_of(roads_, [&](Vec2 road) {
           return engine::distance(road, place) >= growth.offRoad;
         });
}

void Gardener::growGroup(const Growth& growth, const engine::Rect& square,
                         const std::vector<Lake>& lakes, std::vector<ActorData>& grown) {
  const float spread = growth.spread;
  Vec2 center{between(square.x + spread, square.right() - spread),
              between(square.y + spread, square.top() - spread)};
  // The centre is drawn even when it is replaced here, which keeps the later draws the same.
  if (growth.around) center = *growth.around;
  for (int i = 0; i < growth.each; ++i) {
    Vec2 place = near(center, spread);
    if (isIn(lakes, place)) continue;
    // Things that find no room have drawn their chance, too.
    ActorData one = plant(kindOf(growth), place);
    if (hasRoom(growth, place, lakes, grown) && isOffRoad(growth, place)) grown.push_back(one);
  }
}

}  // namespace map_maker
