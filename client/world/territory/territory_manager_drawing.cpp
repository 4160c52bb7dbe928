/*
 * Turns the camera's view and the groups of owned cells into border lines on the map.
 * UpdateViewMap notes which cells the camera sees; AsyncCalGroupsInView compares the groups in
 * threadView_ with those already shown, and queues the spawning and deleting of lines for the main
 * thread. What a line looks like is kept in drawGroup_. Spawning and recolouring are queued with
 * linesEra_, which ForgetLines raises when the shown lines are given up.
 */
#include <algorithm>
#include <cmath>

#include "client/core/threads/loom.h"
#include "client/scene/camera_manager.h"
#include "client/scene/view_port.h"
#include "client/world/territory/map_area_line_manager.h"
#include "client/world/territory/territory_manager.h"

namespace client {

using engine::Vec2;

// An unknown index gives the third colour from the end, so with 10 colours both -1 and 12 give
// entry 7. With fewer than three colours that index is negative, and the default colour comes
// back.
engine::Color TerritoryManager::ColorOf(int colorIndex) const {
  LUA_METHOD(ColorOf, colorIndex);
  int count = static_cast<int>(allColors_.size());
  bool isKnown = 0 <= colorIndex && colorIndex < count;
  if (!isKnown) colorIndex = count - 3;
  return colorIndex < 0 ? engine::Color() : allColors_[colorIndex];
}

// Follows the camera, cell by cell.
void TerritoryManager::UpdateViewMap(const Ref<IMessage>& msg) {
  LUA_METHOD(UpdateViewMap, msg);
  if (scale_ <= 0 || !allBlocksInit_) return;
  ViewPort port = CameraManager::Instance()->GetPreviewPort();
  if (port.Size.x <= 0) return;  // there is no camera yet
  Vec2 min = port.Min() / scale_, max = port.Max() / scale_;
  int left = std::max(0, engine::toInt(std::floor(min.x)));
  int bottom = std::max(0, engine::toInt(std::floor(min.y)));
  // Both ends count as seen, hence the + 1 below: on a map that is wide enough, 3.4 to 7.2 becomes
  // cells 3 to 8, a width of 6. A view beside the map ends with a width or height of 0.
  int right = std::min(mapSize_.x - 1, engine::toInt(std::ceil(max.x)));
  int top = std::min(mapSize_.y - 1, engine::toInt(std::ceil(max.y)));
  engine::RectInt view{left, bottom, std::max(0, right - left + 1), std::max(0, top - bottom + 1)};
  if (std::exchange(lastView_, view) != view) viewChange_ = true;
}

void TerritoryManager::UptDrawList(const Held& held, int groupId, const std::vector<int>& keys,
                                   int colorIndex, MapAreaLineEnum type) {
  LUA_METHOD(UptDrawList, held, groupId, keys, colorIndex, type);
  drawGroup_[groupId] = {keys, colorIndex, type};
  changedGroup_.insert(groupId);
}

// The line itself goes at the next AsyncCalGroupsInView: GroupsInView drops groups without an
// entry here, so the group ends up among those that left.
void TerritoryManager::ClearDrawList(const Held& held, int groupId) {
  LUA_METHOD(ClearDrawList, held, groupId);
  drawGroup_.erase(groupId);
}

void TerritoryManager::AsyncCalGroupsInView() {
  LUA_METHOD(AsyncCalGroupsInView);
  std::lock_guard held(locker_);
  std::set<int> inView = GroupsInView(held);
  std::set<int> left;
  std::ranges::set_difference(curShowGroups_, inView, std::inserter(left, left.end()));
  // Whatever comes meanwhile: nobody else knows of these lines any more.
  if (!left.empty()) Loom::QueueOnMainThread({this, [this, left] { DeleteLines(left); }});
  // With 1, 2 and 5 shown, 2, 5 and 7 in view and 5 changed, 1 is deleted, 5 and 7 are drawn, and
  // 2 stays untouched.
  for (int group : inView) {
    if (!curShowGroups_.contains(group) || changedGroup_.contains(group)) DrawGroup(held, group);
  }
  curShowGroups_ = std::move(inView);
  // Changes out of view can be forgotten, too: such a group isn't in curShowGroups_ and is drawn
  // from drawGroup_ once it comes into view.
  changedGroup_.clear();
}

std::set<int> TerritoryManager::GroupsInView(const Held& held) const {
  LUA_METHOD(GroupsInView, held);
  std::set<int> groups;
  if (threadView_.width <= 0 || threadView_.height <= 0) return groups;
  int last = 0;
  GetBlockRangeKeys(threadView_, [&](int x, int z) {
    int group = BlockAt(x, z).groupId;
    if (group != std::exchange(last, group)) groups.insert(group);
  });
  for (const auto& [key, block] : allBuildBlocks_) {
    bool isSeen = threadView_.contains({block.centerX, block.centerZ});
    if (isSeen && BlockAt(block.centerX, block.centerZ).groupId == 0) groups.insert(block.groupId);
  }
  for (int group : tempBlockGroup_) groups.erase(group);
  groups.insert(tempConnectGroup);
  std::erase_if(groups, [this](int group) { return !drawGroup_.contains(group); });
  return groups;
}

void TerritoryManager::DrawGroup(const Held& held, int group) {
  LUA_METHOD(DrawGroup, held, group);
  // The data is copied under the lock, since drawGroup_ may change before the main thread gets to
  // it.
  QueueOnMainThread(held, linesEra_, [this, group, data = drawGroup_.at(group)] {
    MapAreaLineManager::Instance()->SpawnAreaLine(group, data.keys, ColorOf(data.colorIndex),
                                                  data.type, group == tempConnectGroup);
  });
}

void TerritoryManager::ChangeUnionFlagColor(int64_t unionUid, uint8_t colorIndex) {
  LUA_METHOD(ChangeUnionFlagColor, unionUid, colorIndex);
  auto change = [=](TerritoryBlock& block) {
    if (block.unionUid == unionUid) block.colorIndex = colorIndex;
  };
  {
    std::lock_guard held(locker_);
    // Blocks that are still waiting would otherwise bring the old colour back.
    for (auto* waiting :
         {&waitThreadDoneList_, &waitThreadBuildList_, &waitDoneList_, &waitBuildList_}) {
      std::ranges::for_each(*waiting, change);
    }
    for (auto& [key, block] : allDoneBlocks_) change(block);
    for (auto& [key, block] : allBuildBlocks_) {
      change(block);
      if (block.unionUid == unionUid && block.isActive)
        ChangeLineColor(held, block.groupId, colorIndex);
    }
    for (size_t id = 0; id < groupedBlocks_.size(); ++id) {
      Group& group = groupedBlocks_[id];
      if (group.cells.empty() || CellAt(group.cells.front()).unionUid != unionUid) continue;
      for (int key : group.cells) change(CellAt(key));
      // Kept for inactive groups as well, whose line has inactiveColor until they reach a starter
      // block.
      group.colorIndex = colorIndex;
      if (group.isActive) ChangeLineColor(held, static_cast<int>(id), colorIndex);
    }
  }
  SetTempRenderColor(VerdictColor());
}

// After the lines that are on their way, which still have the old colour.
void TerritoryManager::ChangeLineColor(const Held& held, int group, int colorIndex) {
  LUA_METHOD(ChangeLineColor, held, group, colorIndex);
  if (auto found = drawGroup_.find(group); found != drawGroup_.end()) {
    // changedGroup_ is left alone, since a new colour doesn't need the line to be spawned again.
    found->second.colorIndex = colorIndex;
  }
  QueueOnMainThread(held, linesEra_, [this, group, colorIndex] {
    MapAreaLineManager::Instance()->UpdateAreaLine(group, ColorOf(colorIndex));
  });
}

void TerritoryManager::SetFilterState(bool isOn) {
  LUA_METHOD(SetFilterState, isOn);
  MapAreaLineManager::Instance()->SetFilterState(isOn);
}

// The next look of the camera draws them anew. Answers which there are.
std::set<int> TerritoryManager::ForgetLines(const Held& held) {
  LUA_METHOD(ForgetLines, held);
  ++linesEra_;
  viewChange_ = false;
  // An empty lastView_ lets UpdateViewMap see a change even if the camera hasn't moved.
  lastView_ = threadView_ = {};
  changedGroup_.clear();
  return std::exchange(curShowGroups_, {});
}

void TerritoryManager::DeleteLines(const std::set<int>& groups) {
  LUA_METHOD(DeleteLines, groups);
  Ref<MapAreaLineManager> lines = MapAreaLineManager::InstanceIfAlive();
  if (!lines) return;
  for (int group : groups) lines->DeleteAreaLine(group);
}

}  // namespace client
