// Fog that is lifted and laid, with its animations and marks.
#include <algorithm>

#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_manager.h"
#include "client/core/threads/task_manager.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/scene/camera_manager.h"
#include "client/scene/worn.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/fog/fog_effects.h"
#include "client/world/fog/fog_simulate_manager.h"
#include "client/world/fog/world_fog_data.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/base/log.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::divide;
using engine::Rect;
using engine::toInt;
using engine::Vec2;
using engine::Vec2i;
using engine::Vec3;

namespace {

// The effect of digging through fog, for as long as that lasts.
class DigEffect {
 public:
  // The callback holds the address of this object, so a DigEffect must stay where it was made. The
  // y of place is depth on the ground and therefore becomes z.
  DigEffect(const std::string& path, Vec2 place, BigworldFogManager& fog) {
    model_.Wear(path, none, &fog, [this, place] {
      model_.Model()->transform()->setPosition({place.x, 0, place.y});
      if (auto player = model_.Model()->get<TelmToolkit::TelmGFXPlayer>()) {
        player->Init();
        player->Play();
      }
    });
  }

 private:
  Worn model_;
};

}  // namespace

// Side of one fog cell in world units. A scale of 3 with a LogicSize of 2 gives 6.
float BigworldFogManager::ExactCellSize() const {
  LUA_METHOD(ExactCellSize);
  return config_.scale * MapConfigManager::Instance()->LogicSize;
}

// Lays fog, or lifts it. Whoever hears of the change may call this again.
void BigworldFogManager::SetFogs(std::vector<Vec2i> fogPoses, bool isFog, bool permanents) {
  LUA_METHOD(SetFogs, fogPoses, isFog, permanents);
  // If a start of the fog is still waiting, the whole request is stored with copies of its
  // arguments, and nothing of it happens now.
  if (WaitsForFog({this, [=, this] { SetFogs(fogPoses, isFog, permanents); }})) return;
  float cell = ExactCellSize();
  bool changed = false, hadNewFog = hasNewFog_;
  // The bounds begin crossed, so the first point sets both. If no point is taken they stay
  // crossed, which the test of low.x against high.x finds below.
  Vec2i low{INT_MAX, INT_MAX}, high{INT_MIN, INT_MIN};
  for (Vec2i p : fogPoses) {
    if (!grid_.Contains(p)) continue;  // around the world all stays fog
    if (permanents && worldFogData_) worldFogData_->SetPoint(p.x, p.y, isFog);
    if (permanents && localFogSimualteService_) {
      localFogSimualteService_->FogDataUpdate(p.x, p.y, isFog, true);
    }
    // A cell that is held open stays clear in the mask. Its lasting data has already been written
    // above, so the fog is remembered all the same.
    if (isFog && IsInTempFogData(p.x, p.y)) continue;
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    Vec2i texel = p + grid_.margin;
    // A cover still playing over this texel could otherwise end later and lay the fog again
    // through OnCoverDone.
    if (!isFog) effects_->ForgetCover(texel);
    // The operator |= doesn't cut short, so SetFog runs for this point even if an earlier one has
    // changed.
    changed |= SetFog(texel.x, texel.y, isFog);
  }
  Rect area;
  if (low.x <= high.x) {
    // Both end points count, hence the + 1. Points 2 to 4 with a cell of 6 start at 12 and are 18
    // wide.
    area = {static_cast<float>(low.x) * cell, static_cast<float>(low.y) * cell,
            static_cast<float>(high.x - low.x + 1) * cell,
            static_cast<float>(high.y - low.y + 1) * cell};
  }
  LastUnCoverFogRect = area;
  if (!changed) return;
  // SetFog has raised the flag, which would make Tick tell the change for the whole world. The
  // former value is put back rather than false, so that an older change still waiting to be told
  // isn't lost.
  hasNewFog_ = hadNewFog;  // this change is told at once
  SetColorBufferDirty(config_.changeDelay);
  TellRules(LuaEventKey::WorldFogBlockChange, {area, !isFog});
  engine::guarded("OnFogChange", [&] { OnFogChange(area, !isFog); });
}

// Digging through fog

std::vector<Vec2i> BigworldFogManager::FindScoutSquare(Vec2i p, int side) const {
  LUA_METHOD(FindScoutSquare, p, side);
  // A side of 0 would divide by zero in the next step.
  if (side <= 0 || !CheckFuncRun()) return {};
  // Snaps p to a raster of squares. With a side of 3, point (7, 5) belongs to the square that
  // begins at (6, 3).
  Vec2i origin = Vec2i{p.x / side, p.y / side} * side;
  return worldFogData_->FogIn({origin.x, origin.y, side, side});
}

bool BigworldFogManager::UnCoverNotReachableFog(Vec2i fogVec, int fogscoutArena, int ServerCount) {
  LUA_METHOD(UnCoverNotReachableFog, fogVec, fogscoutArena, ServerCount);
  // While the request waits the answer is false, and what the later call finds reaches nobody.
  if (WaitsForFog(
          {this, [=, this] { UnCoverNotReachableFog(fogVec, fogscoutArena, ServerCount); }}))
    return false;
  std::vector<Vec2i> fog = FindScoutSquare(fogVec, fogscoutArena);
  SetFogs(fog, false, true);
  return !fog.empty();
}

void BigworldFogManager::DigFogByRect(Rect fogRect) {
  LUA_METHOD(DigFogByRect, fogRect);
  if (WaitsForFog({this, [=, this] { DigFogByRect(fogRect); }})) return;
  Vec2i start = ConverWorldPosToServerFogPos({fogRect.x, fogRect.y});
  // The square's side follows from the width alone: 12 units with a cell of 6 make 2 cells.
  int side = divide(toInt(fogRect.width), toInt(ExactCellSize()));
  if (CheckFuncRun()) SetFogs(worldFogData_->FogIn({start.x, start.y, side, side}), false, true);
}

void BigworldFogManager::DigFogRect(Vec2 worldPos, std::string gfxPath, int width, bool immediate) {
  LUA_METHOD(DigFogRect, worldPos, gfxPath, width, immediate);
  if (WaitsForFog({this, [=, this] { DigFogRect(worldPos, gfxPath, width, immediate); }})) return;
  // FindRings leaves out rings up to this number. The middle is ring 0, so -1 keeps it too.
  constexpr int notHollow = -1;
  CommitRings(gfxPath, worldPos, FindRings(worldPos, width, notHollow, true), false, immediate,
              true);
}

void BigworldFogManager::DigHollowFogRect(Vec2 worldPos, int width, int hollowOffset, bool isFog,
                                          bool immediate, bool isTemp) {
  LUA_METHOD(DigHollowFogRect, worldPos, width, hollowOffset, isFog, immediate, isTemp);
  auto later = [=, this] {
    DigHollowFogRect(worldPos, width, hollowOffset, isFog, immediate, isTemp);
  };
  if (WaitsForFog({this, later})) return;
  // Temporary digging goes on with permanents false, so SetFogs changes the mask but leaves the
  // lasting data as it was.
  CommitRings("", worldPos, FindRings(worldPos, width, hollowOffset, false), isFog, immediate,
              !isTemp);
}

BigworldFogManager::Rings BigworldFogManager::FindRings(Vec2 worldPos, int width, int hollowOffset,
                                                        bool onlyFog) const {
  LUA_METHOD(FindRings, worldPos, width, hollowOffset, onlyFog);
  // One unit wider than asked, so that a cell whose middle lies exactly half the width away is
  // still inside.
  auto side = static_cast<float>(width) + 1;
  Rect area{worldPos.x - side / 2, worldPos.y - side / 2, side, side};
  Vec2i center = ConverWorldPosToServerFogPos(worldPos);
  // Half the width in whole cells. A width of 24 with a cell of 6 gives 24 / 12 = 2, so rings 0 to
  // 2, a block of 5 by 5. The clamp keeps a huge width from looping far beyond the grid.
  int last = std::clamp(divide(width, 2 * toInt(ExactCellSize())), 0,
                        std::max({grid_.size.x, grid_.size.y, 0}));
  Rings rings(last + 1);
  for (int i = -last; i <= last; ++i) {
    for (int j = -last; j <= last; ++j) {
      // The larger distance makes the rings square, so an offset of (2, -1) belongs to ring 2.
      int ring = std::max(std::abs(i), std::abs(j));
      Vec2i p = center + Vec2i{j, i};
      if (ring <= hollowOffset || !GameUtility::IsPosInRect(area, grid_.MiddleOf(p))) continue;
      if (!onlyFog || CheckOccFogAtFogDataPos(p)) rings[ring].push_back(p);
    }
  }
  return rings;
}

void BigworldFogManager::CommitRings(const std::string& effect, Vec2 worldPos, const Rings& rings,
                                     bool isFog, bool immediate, bool permanents) {
  LUA_METHOD(CommitRings, effect, worldPos, rings, isFog, immediate, permanents);
  if (!immediate) {
    TaskManager::CreateTask(DelayCommitSetFogs(effect, worldPos, rings, isFog, permanents), none);
    return;
  }
  // The rings are joined so that SetFogs runs once and the rules hear of one change, not of one
  // for each ring.
  std::vector<Vec2i> all;
  for (const std::vector<Vec2i>& ring : rings) all.insert(all.end(), ring.begin(), ring.end());
  SetFogs(all, isFog, permanents);
}

// Digs ring by ring. This ends early when the fog has been started anew: it may belong to another
// world by then.
engine::Routine BigworldFogManager::DelayCommitSetFogs(std::string expandPath, Vec2 worldPos,
                                                       Rings fogs, bool isFog, bool permanents) {
  LUA_ROUTINE(DelayCommitSetFogs, expandPath, worldPos, fogs, isFog, permanents);
  int run = runs_;
  // A local, so the effect lasts as long as the routine. With a path and three rings that is about
  // 1 + 3 * 0.2 = 1.6 seconds.
  DigEffect effect(expandPath, worldPos, *this);
  if (!expandPath.empty()) co_await TaskManager::WaitOneSecond;
  // Rings left out by a hollow are still here as empty lists, and each takes its 0.2 seconds too.
  for (const std::vector<Vec2i>& ring : fogs) {
    if (run != runs_) break;
    SetFogs(ring, isFog, permanents);
    co_await engine::seconds(0.2f);
  }
}

// Animations of the fog

void BigworldFogManager::PlayFogsUncover() {
  LUA_METHOD(PlayFogsUncover);
  // The list is emptied first, so a point added during the loop waits for the next call and
  // doesn't disturb this one.
  for (Vec2i p : std::exchange(lastUncoverFog_, {})) PlayFogUncover(p);
}

void BigworldFogManager::PlayFogUncover(Vec2i clientFogPos) {
  LUA_METHOD(PlayFogUncover, clientFogPos);
  ViewPort view = CameraManager::Instance()->GetCurViewPort();
  // Texels count the margin around the world, world cells don't. With a margin of 4, texel 10 is
  // cell 6.
  Vec2 corner = ConvertFogLogicPosToWorldPos(clientFogPos - grid_.margin);
  float side = 2 * ExactCellSize();
  // Outside the view nothing plays, and no new bake of the land is asked for.
  if (!view.IsOverlaps({corner.x, corner.y, side, side})) return;
  isNeedToUpdateViewLandBake_ = true;
  effects_->Uncover(ConvertFogLogicToWorldAllLogicIndex(clientFogPos), view);
}

void BigworldFogManager::CoverFog(Vec2i clientFogLogicPos) {
  LUA_METHOD(CoverFog, clientFogLogicPos);
  if (!isRun_) return;
  std::vector<Vec2i> tiles = ConvertFogLogicToWorldAllLogicIndex(clientFogLogicPos);
  bool plays =
      effects_->Cover(clientFogLogicPos, tiles, CameraManager::Instance()->GetCurViewPort());
  // If the cover plays, the fog enters the mask at its end, through OnCoverDone. Otherwise no end
  // will be told, so the fog is laid now.
  if (!plays) LayFog(clientFogLogicPos);
}

void BigworldFogManager::OnCoverDone() {
  LUA_METHOD(OnCoverDone);
  for (Vec2i point : effects_->TakeCovered()) LayFog(point);
  // LayFog only asks for an upload; with this flag that upload bakes the land as well.
  isNeedToUpdateViewLandBake_ = true;
}

void BigworldFogManager::LayFog(Vec2i clientFogPos) {
  LUA_METHOD(LayFog, clientFogPos);
  // Only a texel that changes asks for an upload, and that one doesn't wait for updateDelay.
  if (SetRenderMaskColor(clientFogPos.x, clientFogPos.y, true)) {
    SetColorBufferDirty(none, false, true);
  }
}

// Marks on the fog

void BigworldFogManager::SelectFog(Vec2i fogLogicIndex) {
  LUA_METHOD(SelectFog, fogLogicIndex);
  if (WaitsForFog({this, [=, this] { SelectFog(fogLogicIndex); }})) return;
  if (!CheckFuncRun()) return;
  Vec2i tile = ConvertFogLogicToWorldLogicCenterIndex(fogLogicIndex);
  effects_->selected->Scale = Vec3::one;  // the last mark may have covered a whole area
  float size = MapConfigManager::Instance()->LogicSize;
  effects_->selected->Show(Vec2{static_cast<float>(tile.x), static_cast<float>(tile.y)} * size);
}

void BigworldFogManager::CancelSelectFog() {
  LUA_METHOD(CancelSelectFog);
  if (WaitsForFog({this, [=, this] { CancelSelectFog(); }})) return;
  if (CheckFuncRun()) effects_->selected->Hide();
}

void BigworldFogManager::SelectFogArea(Vec2 fogAreaCenter, Vec2 fogSize) {
  LUA_METHOD(SelectFogArea, fogAreaCenter, fogSize);
  if (WaitsForFog({this, [=, this] { SelectFogArea(fogAreaCenter, fogSize); }})) return;
  if (CheckFuncRun()) Mark(effects_->selected, fogAreaCenter, fogSize);
}

void BigworldFogManager::ExploreFog(int64_t id, Vec2 fogAreaCenter, Vec2 fogSize) {
  LUA_METHOD(ExploreFog, id, fogAreaCenter, fogSize);
  if (WaitsForFog({this, [=, this] { ExploreFog(id, fogAreaCenter, fogSize); }})) return;
  // A second call with a known id keeps the first mark, with its place and size, until
  // CancelExploreFog.
  if (!CheckFuncRun() || effects_->explored.contains(id)) return;
  Mark(effects_->explored[id] = SpwanExploreSelContainer(), fogAreaCenter, fogSize);
}

void BigworldFogManager::Mark(const Ref<FogSelContainer>& mark, Vec2 center, Vec2 size) {
  LUA_METHOD(Mark, mark, center, size);
  float cell = ExactCellSize();
  // Centre and size count in fog cells. A size of (3, 2) with a cell of 6 gives a scale of (18, 1,
  // 12).
  mark->Scale = {size.x * cell, 1, size.y * cell};
  mark->Show(center * cell);
}

void BigworldFogManager::CancelExploreFog(int64_t id) {
  LUA_METHOD(CancelExploreFog, id);
  if (WaitsForFog({this, [=, this] { CancelExploreFog(id); }})) return;
  auto found = effects_->explored.find(id);
  if (!CheckFuncRun() || found == effects_->explored.end()) return;
  // The mark is destroyed while found still points to it; erase makes the iterator invalid.
  found->second->Destroy();
  effects_->explored.erase(found);
}

Ref<FogSelContainer> BigworldFogManager::SpwanExploreSelContainer() {
  LUA_METHOD(SpwanExploreSelContainer);
  return effects_->NewMark();
}

// Scouts

void BigworldFogManager::CreateScoutTask(int64_t uid, std::vector<Vec2> legionPath, float speed,
                                         float radius, float totalTime, float passTime,
                                         bool bTemp) {
  LUA_METHOD(CreateScoutTask, uid, legionPath, speed, radius, totalTime, passTime, bTemp);
  auto later = [=, this, told = engine::Time::realNow()] {
    // The army marches on meanwhile.
    auto since = static_cast<float>((engine::Time::realNow() - told) * 1000);
    // passTime counts in milliseconds. Told at 10 seconds and begun at 12.5, the march is 2500
    // further on.
    CreateScoutTask(uid, legionPath, speed, radius, totalTime, passTime + since, bTemp);
  };
  if (WaitsForFog({this, later})) return;
  if (!CheckFuncRun() || !localFogSimualteService_) return;
  localFogSimualteService_->CreateScoutTask(uid, legionPath, speed, radius, totalTime, passTime,
                                            bTemp);
}

void BigworldFogManager::DelScoutTask(int64_t uid) {
  LUA_METHOD(DelScoutTask, uid);
  // Stored as the creation is, so a scout that is still waiting is made first and then removed.
  if (WaitsForFog({this, [=, this] { DelScoutTask(uid); }})) return;
  if (CheckFuncRun() && localFogSimualteService_) localFogSimualteService_->DelTask(uid);
}

}  // namespace client
