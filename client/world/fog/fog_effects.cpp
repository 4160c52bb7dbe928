/*
 * Plays the animations of lifted and of laid fog and owns the marks on chosen and explored places.
 * Lifted tiles wait in a queue that Tick empties bit by bit, while laid tiles start at once. Each
 * point being covered is remembered with one of its tiles; when that tile's animation is gone,
 * TakeCovered hands the point out. Start makes the containers that the other methods work with.
 */
#include "client/world/fog/fog_effects.h"

#include <algorithm>
#include <optional>

#include "client/core/game_utility/game_utility.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/base/log.h"

namespace client {

using engine::Vec2i;

namespace {

bool IsSeen(Vec2i tile, const ViewPort& view) {
  engine::Vec3 center = GameUtility::ConvertLogicPosToWorldPosCenter(
      {static_cast<float>(tile.x), static_cast<float>(tile.y)});
  float side = MapConfigManager::Instance()->LogicSize;
  // The view is tested on the ground, x against z. A tile of side 10 with its center at (15, 5)
  // gives the square from (10, 0) to (20, 10).
  return view.IsOverlaps({center.x - side / 2, center.z - side / 2, side, side});
}

}  // namespace

void FogEffects::Start(const FogConfig& config, const Delegate<void()>& onCovered) {
  config_ = config;
  selected = NewMark();
  uncovers_ = NewAnimation("FogAnimActorRoot_Uncover", config.uncoverPath, config.uncoverDelay);
  covers_ = NewAnimation("FogAnimActorRoot_Cover", config.coverPath, config.coverDelay);
  covers_->OnAnimDone = onCovered;
}

Ref<FogAnimContainer> FogEffects::NewAnimation(const char* name, const std::string& path,
                                               float delay) const {
  auto container = New<FogAnimContainer>(name);
  container->PrefabPath = path;
  container->Height = config_.height;
  container->Delay = delay;
  return container;
}

Ref<FogSelContainer> FogEffects::NewMark() const {
  auto mark = New<FogSelContainer>("FogAnimActorRoot_Select");
  mark->PrefabPath = config_.selectPath;
  mark->Height = config_.height;
  return mark;
}

void FogEffects::Stop() {
  std::exchange(selected, none)->Destroy();
  std::exchange(uncovers_, none)->Destroy();
  std::exchange(covers_, none)->Destroy();
  for (const auto& [id, mark] : std::exchange(explored, {})) mark->Destroy();
  coverings_.clear();
  uncovered_.clear();
}

void FogEffects::Tick(float deltaTime) {
  constexpr int tilesInFrame = 50;
  // Spreads the cost of many tiles: 120 waiting tiles start as 50, 50 and 20 in three frames.
  for (int left = tilesInFrame; left > 0 && !uncovered_.empty(); --left) {
    Vec2i tile = uncovered_.front();
    // Taken out before it is shown, so a tile that fails isn't tried again in the next frame.
    uncovered_.pop_front();
    engine::guarded("lifted fog", [&] { uncovers_->Show(tile); });
  }
  if (uncovers_) uncovers_->Tick(deltaTime);
}

void FogEffects::TickCovers(float deltaTime) {
  // Covers that have played out call onCovered from inside this call.
  if (covers_) covers_->Tick(deltaTime);
}

void FogEffects::HideAll() {
  // Has to go along with the animations, or TakeCovered would take the hidden ones for covers that
  // have ended.
  coverings_.clear();
  uncovered_.clear();
  if (!selected) return;
  selected->Hide();
  uncovers_->HideAll();
  covers_->HideAll();
  for (const auto& [id, mark] : std::exchange(explored, {})) mark->Destroy();
}

void FogEffects::CloseAllUnused() {
  if (uncovers_) uncovers_->CloseAllUnused();
  if (covers_) covers_->CloseAllUnused();
}

void FogEffects::Uncover(const std::vector<Vec2i>& tiles, const ViewPort& view) {
  if (!uncovers_) return;
  for (Vec2i tile : tiles) {
    // The view is tested now, not when the tile's turn comes.
    if (IsSeen(tile, view)) uncovered_.push_back(tile);
  }
}

bool FogEffects::Cover(Vec2i point, const std::vector<Vec2i>& tiles, const ViewPort& view) {
  std::optional<Vec2i> last;
  for (Vec2i tile : tiles) {
    if (!IsSeen(tile, view)) continue;
    covers_->Show(tile);
    last = tile;
  }
  // All covers play equally long, so the tile started last stands for the whole point. Without a
  // tile in view nothing is remembered, and the caller learns by false that no end will be told.
  if (last) coverings_.push_back({point, *last});
  return last.has_value();
}

void FogEffects::ForgetCover(Vec2i point) {
  // The animations themselves play on; the point just isn't handed out any more.
  std::erase_if(coverings_, [=](const Covering& covering) { return covering.point == point; });
}

std::vector<Vec2i> FogEffects::TakeCovered() {
  std::vector<Vec2i> points;
  std::erase_if(coverings_, [&](const Covering& covering) {
    bool isOver = !covers_->IsShowing(covering.tile);
    if (isOver) points.push_back(covering.point);
    return isOver;
  });
  return points;
}

}  // namespace client
