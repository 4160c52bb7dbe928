// What shows of a castle. Each step works out one thing from what the castle is now, and may be
// taken at any time.
#include "client/battle/armies/arena_rows.h"
#include "client/castles/castle_kinds.h"
#include "client/castles/castle_manager.h"
#include "client/castles/lcastle.h"
#include "client/castles/rcastle.h"
#include "client/city/layout/city_building_builder.h"
#include "client/core/game_define.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/ui/panels/ui_helper.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "engine/graphics/renderer.h"

namespace client {

using engine::Vec3;

void RCastle::Show() {
  LUA_METHOD(Show);
  if (!IsEnable() || !Target()) return;
  bool stoodAlone = standIn_.Stands();
  standIn_.Show(lCastle_->bShowReplaceModel, Target(), *this);
  if (standIn_.Stands() && !stoodAlone) showsCity_ = false;  // the rules show the city again
  ShowCity();
  effects_.Show(showsCity_ || standIn_.Stands(), Target(), *this);
  ShowGround();
  ShowReach();
  ShadowMananger::StillSceneChanged();
}

bool RCastle::Follow(const CastleLook& look) {
  LUA_METHOD(Follow, look);
  CastleLook before = std::exchange(look_, look);
  if (!look.isWatched && !lCastle_->IsCastleInViewPort()) {  // castles out of sight change later
    look_ = before;
    look_.isWatched = false;
  }
  standIn_.Scale(lCastle_->ReplaceModelScale());
  before.modelSize = look_.modelSize;
  bool hasMore = before != look_;
  if (hasMore) Show();
  return hasMore;
}

// The city hears only of what has changed: meanwhile the rules may show it differently. After it
// was hidden it hears all, since they may have built there.
void RCastle::ShowCity() {
  LUA_METHOD(ShowCity);
  cityRoot_->object()->setActive(showsCity_);
  CastleLook before = std::exchange(cityLook_, look_);
  bool wasHidden = std::exchange(wasHidden_, false) || (look_.isWatched && !before.isWatched);
  Ref<CityBuildingBuilder> city = lCastle_->GetCityBuilder();
  if (!city) return;
  if (wasHidden || look_.isCity != before.isCity) city->ChangeCityInOutWorld(!look_.isCity);
  if (wasHidden || look_.gathered != before.gathered) city->ExpandCity(look_.gathered);
  if (look_.isDark != before.isDark) city->BanBuildingLight(look_.isDark);
}

void RCastle::ShowGround() {
  LUA_METHOD(ShowGround);
  Ground wanted = WhichGround();
  if (std::exchange(ground_, wanted) != wanted) {
    keptGround_.Change(ShapeOf(wanted));
    lCastle_->collisionSize = 0;  // the castle keeps no ground free until its new ground shows
    lCastle_->castleCirclePlaceArena = true;
  }
  keptGround_.Show(Target(), this, &RCastle::OnGround);
}

RCastle::Ground RCastle::WhichGround() const {
  LUA_METHOD(WhichGround);
  if (isPlaced_) return Ground::Needed;
  if (!look_.showsGround || !CastleKinds::KeepsGround(CastleType())) return Ground::None;
  Vec3 place = lCastle_->WorldPlace();
  bool isFog = BigworldFogManager::Instance()->CheckOccFogAtWorldPos(place.x, place.z);
  return isFog ? Ground::None : Ground::Kept;
}

KeptGround::Shape RCastle::ShapeOf(Ground ground) const {
  LUA_METHOD(ShapeOf, ground);
  Ref<CastleManager> castles = CastleManager::Instance();
  if (ground == Ground::Needed) {
    int size = castles->GetPlacingCastleArena(CastleType()) * arenaStep;
    return {GameDefine::CASTLEARENAPLACE_PATH, static_cast<float>(size), true,
            UIHelper::HexToColor("00ffff")};
  }
  if (ground == Ground::None) return {};
  auto [isRound, size, path] = castles->GetPlaceCastleArena(CastleType(), lCastle_->ID());
  if (size == 0) return {};
  return {path, static_cast<float>(size), isRound};
}

void RCastle::OnGround() {
  LUA_METHOD(OnGround);
  constexpr int overGround = 3501;  // place in the order of drawing
  lCastle_->collisionSize = keptGround_.shape().size;
  lCastle_->castleCirclePlaceArena = keptGround_.shape().isRound;
  if (ground_ != Ground::Needed) return;
  if (auto renderer = keptGround_.Model()->get<engine::Renderer>()) {
    renderer->material()->setQueue(overGround);
  }
  lCastle_->RefreshPlaceCastle();
}

// While the player looks for a place, fingers meet only the castle that he carries.
void RCastle::ShowReach() {
  LUA_METHOD(ShowReach);
  constexpr Vec3 aboveGround{0, 2, 0};
  if (!castleBc_) return;
  castleBc_->setEnabled(isTouchable_ && (isPlaced_ || !look_.showsGround));
  float scale = Target()->lossyScale().x;
  castleBc_->radius = isPlaced_ ? engine::divide(keptGround_.shape().size / 2, scale) : reach_;
  castleBc_->center = standIn_.Stands() ? aboveGround : Vec3();
}

}  // namespace client
