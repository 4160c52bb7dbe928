/*
 * Turns lists of things into the quad trees of a block, one for each band of height. make gives
 * each thing a body and an identity, lets seenFrom choose for each band which bodies show, and
 * adds those to the root of the band's tree by index. seenFrom relies on partOf, which reads the
 * behaviours of a kind. Empty places come afterwards through addPlaces, which keeps them in a list
 * and a tree of their own.
 */
#include "tools/map_maker/trees.h"

#include <algorithm>

namespace map_maker {

using client::MapQuadTree;
using client::MapSTree;
using client::MapSTreeBody;

namespace {

constexpr int bodiesInLeaf = 6, splits = 6;
constexpr int woodFor = 8;  // neighbours that one wood stands for

// The identity is cut to 32 bits, of which the lower 24 hold the index and the rest the number of
// the block.
Ref<MapSTreeBody> bodyOf(const ActorData& data, size_t identity) {
  auto body = New<MapSTreeBody>();
  body->GUIDHash = static_cast<uint32_t>(identity);
  body->AData = data;
  return body;
}

Vec2 onGround(const Ref<MapSTreeBody>& body) {
  return {body->AData.Position.x, body->AData.Position.z};
}

}  // namespace

// The first behaviour for this band that sets visibility or replaces the thing decides. A kind
// without such a behaviour shows in full.
TreeMaker::Part TreeMaker::partOf(int kind, int band) const {
  for (const auto& behaviour : kinds_->GetMapActorInfoById(kind)->LCBehaviour) {
    if (behaviour->LodId != band) continue;
    if (auto visible = client::refCast<client::LodChangeVisible>(behaviour)) {
      return visible->IsVisible ? Part::All : Part::None;
    }
    if (client::refCast<client::LodChangeReplace>(behaviour)) return Part::OneInAWood;
  }
  return Part::All;
}

// From high up, a kind is left out or thinned. The tree that is left stands in the middle of its wood.
std::vector<int> TreeMaker::seenFrom(int band, const std::vector<Ref<MapSTreeBody>>& bodies) const {
  std::vector<int> seen;
  // A wood is eight bodies in a row in the list, wherever they stand. Twenty bodies give the runs
  // 0 to 7, 8 to 15 and 16 to 19, and each leaves at most one thinned body, even if the kinds in
  // it differ.
  for (int first = 0; first < std::ssize(bodies); first += woodFor) {
    std::vector<int> wood;
    Vec2 middle;
    for (int i = first; i < std::min<int>(first + woodFor, std::ssize(bodies)); ++i) {
      Part part = partOf(bodies[i]->AData.MapActorIdx, band);
      if (part == Part::All) seen.push_back(i);
      if (part != Part::OneInAWood) continue;
      wood.push_back(i);
      middle += onGround(bodies[i]);
    }
    // Without thinned bodies there is nothing to divide by and no nearest one to find.
    if (wood.empty()) continue;
    middle = middle / static_cast<float>(wood.size());
    seen.push_back(std::ranges::min(
        wood, {}, [&](int i) { return engine::distance(onGround(bodies[i]), middle); }));
  }
  return seen;
}

Ref<MapQuadTree> TreeMaker::make(int number, float side, const std::vector<ActorData>& own,
                                 const Ref<MapQuadTree>& base) const {
  auto block = New<MapQuadTree>();
  block->MapNum = number;
  block->CreateLodTrees(static_cast<int>(bands_.size()), {}, {side, side}, bodiesInLeaf, splits);
  std::vector<Ref<MapSTreeBody>> bodies;
  // The base's bodies come first, so the block's own are indexed after them. They take part in the
  // trees, but only the own ones are stored in the block.
  if (base) bodies = base->MSTBodies;
  for (const ActorData& data : own) {
    // Copies of base bodies carry the block's number in the same way.
    size_t identity = (base ? static_cast<size_t>(number) << 24 : 0) | (bodies.size() + 1);
    // Identities count from 1. In block 3, over a base of 40 bodies, the first own one gets 3 *
    // 2^24 + 41 = 50331689. Without a base it is the plain count.
    bodies.push_back(bodyOf(data, identity));
    block->MSTBodies.push_back(bodies.back());
  }
  // This refers to the local list, so it can't be used after make returns.
  MapSTree::BodySource source = [&](int index) { return bodies[static_cast<size_t>(index)]; };
  for (size_t band = 0; band < bands_.size(); ++band) {
    const Ref<client::MapSTreeLod>& tree = block->MapSTreeNodeLod[band];
    Ref<MapSTree> root = tree->MapSTreeNodes[0];
    for (int i : seenFrom(bands_[band], bodies)) root->AddBody(i, source, false, false);
    tree->ListNodes();
  }
  return block;
}

void TreeMaker::addPlaces(const Ref<MapQuadTree>& block, const std::vector<Place>& places) const {
  for (const Place& place : places) {
    ActorData data;
    data.IsEmpty = true;
    data.UserData = std::to_string(place.id);
    data.Position = {place.at.x, 0, place.at.y};
    // Indices of places start at FirstEmptyBody, which keeps them apart from those of things as
    // long as a block has fewer things than that.
    int index = MapQuadTree::FirstEmptyBody + static_cast<int>(block->MSTEmptyBodies.size());
    // Levels have the number -1, which would fill the upper bits of the identity, so they count as
    // block 0 here.
    size_t identity = static_cast<size_t>(std::max(block->MapNum, 0)) << 24 | index;
    block->MSTEmptyBodies.push_back(bodyOf(data, identity));
    block->EMapSTreeNodeLod->MapSTreeNodes[0]->Bodies.push_back(index);
  }
  block->EmptyBodyCount = static_cast<int>(block->MSTEmptyBodies.size());
}

}  // namespace map_maker
