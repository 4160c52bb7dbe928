// The wall of a city, its size, and the grid that shows while the player edits it.
#include <utility>

#include "client/castles/castle_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "client/core/held_news.h"
#include "engine/scene/scene.h"

using engine::Color;
using engine::SceneObject;
using engine::Transform;
using engine::Vec3;

namespace client {

Ref<WallActor> CityBuildingBuilder::cityWall() const { LUA_GET(cityWall, cityWall_); }

// Stores the wall before it passes the open or closed state of the land view on again, so that a
// wall that came later follows the view as it is now. A null wall just empties the field.
void CityBuildingBuilder::cityWall(const Ref<WallActor>& wall) {
  LUA_SET(cityWall, wall);
  cityWall_ = wall;
  if (wall) SetLandVisible(land_.isOpen, true);
}

// Asks for a new wall while the standing one stays in cityWall_. The new one waits in nextWall_
// until its models are there, then TakeWall swaps them. A second call before that gives up the
// wall still waiting, so one at most is on its way. Without a city root nothing changes.
void CityBuildingBuilder::CreateCityWall(bool isplayerCity, int wallModelId, int64_t wallUid,
                                         int wallConfId, int64_t towerUid, int towerConfId,
                                         const Delegate<void()>& changeWallFinish) {
  LUA_METHOD(CreateCityWall, isplayerCity, wallModelId, wallUid, wallConfId, towerUid, towerConfId,
             changeWallFinish);
  Ref<Transform> root = cityRoot_;
  if (!root) return;
  // This has to come before the new callback is stored: GiveUpNextWall takes wallFinish_ and
  // reports it as over, which must hit the former caller and not this one.
  GiveUpNextWall();
  // Makes the next SetCityWallActive(true) count as an appearance, which hands the wall its land
  // mask again.
  wallVisible_ = false;
  wallFinish_ = changeWallFinish;
  Ref<CityBuildingBuilder> self(this);
  // The wall comes when it has loaded. By then the city may be gone.
  auto arrived = [city = Weak<CityBuildingBuilder>(self)](Ref<WallActor> wall) {
    // The callback holds the city weakly, so a wall that loads doesn't keep a removed city alive.
    Ref<CityBuildingBuilder> builder = city;
    // Taken out of the field before anything else runs, so it is told once at most, and a wall
    // asked for from inside it can store a callback of its own.
    Delegate<void()> finish = builder ? std::exchange(builder->wallFinish_, none) : none;
    // The wall is no longer the next one from here on. If it stayed noted, a later GiveUpNextWall
    // would delete the wall that is in use.
    if (builder) builder->nextWall_ = none;
    if (!builder || builder->cityDeleted_) {
      BuildingManager::Instance()->DelCityWall(wall);
    } else {
      // The swap comes before the news, so that whoever hears it already finds the new wall in
      // cityWall_.
      builder->TakeWall(wall);
      HeldNews::Tell(finish);
    }
  };
  Ref<WallActor> wall = BuildingManager::Instance()->SpawnCityWall(
      self, root->parent(), castleId_, citySpace_, wallUid, wallConfId, wallModelId,
      isplayerCity && isMySelfCity_, towerUid, towerConfId, isplayerCity, arrived);
  // The wall may already have arrived inside SpawnCityWall; then the callback has done the whole
  // swap. Noting it as the next wall now would hide it and leave it to be deleted by the next
  // GiveUpNextWall.
  if (!wall->IsLoading()) return;
  nextWall_ = wall;
  wall->SetCityWallActive(false);  // hidden until it takes the last wall's place
}

// Drops the next wall, as another is wanted, or none. Who waits for it hears in the next frame
// that it is over.
void CityBuildingBuilder::GiveUpNextWall() {
  LUA_METHOD(GiveUpNextWall);
  // The field is emptied first, so that nothing the deletion sets off finds this wall as the next
  // one.
  Ref<WallActor> wall = std::exchange(nextWall_, none);
  Ref<BuildingManager> buildings = BuildingManager::InstanceIfAlive();
  if (!wall || !buildings) return;
  buildings->DelCityWall(wall);
  // Reached when a wall was really waiting. Without one the function has returned above, and
  // wallFinish_ stays as it was.
  Delegate<void()> finish = std::exchange(wallFinish_, none);
  // An empty action carries the callback, so it doesn't run inside this call, where CreateCityWall
  // may be halfway through. In a deleted city the callback is dropped untold.
  if (!cityDeleted_) buildings->actions->Begin(none, finish);
}

// Puts a loaded wall in the place of the standing one. The order matters: the new wall enters the
// field, is shown or hidden as last wished, takes over what went on at the former wall, and then
// the former goes.
void CityBuildingBuilder::TakeWall(const Ref<WallActor>& wall) {
  LUA_METHOD(TakeWall, wall);
  // Kept here because the setter in the next line overwrites the field.
  Ref<WallActor> former = cityWall_;
  cityWall(wall);
  wall->cityBaker = Ref<CityBuildingBuilder>(this);
  wallVisible_ = land_.isWhole = false;  // the new wall knows nothing of the land yet
  // showsWall holds the last wish, even one made while no wall stood. With both flags cleared
  // above, a wall that shows gets its land mask and has the land painted anew.
  SetCityWallActive(growth_.showsWall);
  // The former wall must still hold its state here: WallActor::Disable drops effects, building
  // site and spread, and then there would be nothing to take over.
  if (former) wall->TakeOver(former);
  BuildingManager::Instance()->DelCityWall(former);
  ChangeBakeParams();
  BakeRoad();
}

// Goes the same way as a first wall. CreateCityWall leaves the standing wall up until the new one
// has arrived, so no gap shows between them.
void CityBuildingBuilder::ChangeCityWall(bool isplayerCity, int wallModelId, int64_t wallUid,
                                         int wallConfId, int64_t towerUid, int towerConfId,
                                         const Delegate<void()>& changeWallFinish) {
  LUA_METHOD(ChangeCityWall, isplayerCity, wallModelId, wallUid, wallConfId, towerUid, towerConfId,
             changeWallFinish);
  CreateCityWall(isplayerCity, wallModelId, wallUid, wallConfId, towerUid, towerConfId,
                 changeWallFinish);
}

// Removes both the waiting and the standing wall. Whoever waits for the next wall is told by
// GiveUpNextWall.
void CityBuildingBuilder::DeleteCityWall() {
  LUA_METHOD(DeleteCityWall);
  GiveUpNextWall();
  wallVisible_ = false;
  // Forgets the last wish to show or hide: a later wall starts out visible if the city hasn't
  // gathered yet, and hidden otherwise.
  growth_.showsWall = growth_.process < CityGrowth::gathered;
  Ref<WallActor> wall = std::exchange(cityWall_, none);
  Ref<BuildingManager> buildings = BuildingManager::InstanceIfAlive();
  if (buildings) buildings->DelCityWall(wall);
}

// The wish is stored even without a wall, as TakeWall reads it when one arrives.
void CityBuildingBuilder::SetCityWallActive(bool state) {
  LUA_METHOD(SetCityWallActive, state);
  growth_.showsWall = state;
  if (!cityWall_) return;
  cityWall_->SetCityWallActive(state);
  // Compared before wallVisible_ is overwritten, so it is true just for the change from hidden to
  // shown.
  bool appears = state && !wallVisible_;
  wallVisible_ = state;
  // The land view may have opened or closed while the wall was hidden.
  if (appears) cityWall_->EnableLandMaskTexture(land_.isOpen, false);
  // A hidden wall puts off the painting of its land; it is caught up on here, once the wall shows
  // and its land isn't whole.
  if (state && !land_.isWhole) ResetAllBuildingsInTexture();
}

void CityBuildingBuilder::ScaleCityWall(float scale) {
  LUA_METHOD(ScaleCityWall, scale);
  ForWalls([=](WallActor& wall) { wall.ScaleCityWall(scale); });
}

void CityBuildingBuilder::ScaleWallModel(float scale) {
  LUA_METHOD(ScaleWallModel, scale);
  ForWalls([=](WallActor& wall) { wall.ScaleWallModelSize(scale); });
}

void CityBuildingBuilder::ChangeCityTowerConfid(int id) {
  LUA_METHOD(ChangeCityTowerConfid, id);
  ForWalls([=](WallActor& wall) { wall.ChangeCityTowerConfid(id); });
}

void CityBuildingBuilder::SpreadWallLand(const std::string& effectPrefab, float leftTime,
                                         const Delegate<void()>& finishCb) {
  LUA_METHOD(SpreadWallLand, effectPrefab, leftTime, finishCb);
  // One wall alone plays the spread, the standing one before the one that still loads, so finishCb
  // isn't handed to two walls.
  if (Ref<WallActor> wall = cityWall_ ? cityWall_ : nextWall_) {
    wall->SpreadCityWall(effectPrefab, leftTime, finishCb);
  } else {
    // With no wall at all an empty action still reports finishCb, so that a caller who waits for
    // it goes on.
    BuildingManager::Instance()->actions->Begin(none, finishCb);
  }
}

void CityBuildingBuilder::BeginWallUpdate(const std::string& shaderName, float lefttime, float cd,
                                          bool bTickProcess) {
  LUA_METHOD(BeginWallUpdate, shaderName, lefttime, cd, bTickProcess);
  ForWalls(
      [&](WallActor& wall) { wall.ChangeBuildingShader(shaderName, lefttime, cd, bTickProcess); });
}

void CityBuildingBuilder::ResetWallUpdate() {
  LUA_METHOD(ResetWallUpdate);
  ForWalls([](WallActor& wall) { wall.ResetBuildingUpState(); });
}

void CityBuildingBuilder::SetWallUptColorState(bool isShow, Color color) {
  LUA_METHOD(SetWallUptColorState, isShow, color);
  ForWalls([&](WallActor& wall) { wall.SetWallUptColorState(isShow, color); });
}

void CityBuildingBuilder::SetTurretUptState(bool isShow, Color color) {
  LUA_METHOD(SetTurretUptState, isShow, color);
  ForWalls([&](WallActor& wall) { wall.SetTurretUptColorState(isShow, color); });
}

void CityBuildingBuilder::PlayEffectAtCityWall(const std::string& effectPath, Vec3 scale,
                                               Vec3 offset, const std::string& rootName) {
  LUA_METHOD(PlayEffectAtCityWall, effectPath, scale, offset, rootName);
  ForWalls([&](WallActor& wall) { wall.PlayEffectAtWall(effectPath, scale, offset, rootName); });
}

void CityBuildingBuilder::StopEffectAtCityWall(const std::string& effectPath,
                                               const std::string& rootName) {
  LUA_METHOD(StopEffectAtCityWall, effectPath, rootName);
  ForWalls([&](WallActor& wall) { wall.StopPlayWallEffect(effectPath, rootName); });
}

void CityBuildingBuilder::PlayEffectAtCityTurret(const std::string& effectPath, Vec3 scale,
                                                 Vec3 offset, const std::string& rootName) {
  LUA_METHOD(PlayEffectAtCityTurret, effectPath, scale, offset, rootName);
  ForWalls([&](WallActor& wall) { wall.PlayEffectAtTurret(effectPath, scale, offset, rootName); });
}

void CityBuildingBuilder::StopEffectAtCityTurret(const std::string& effectPath,
                                                 const std::string& rootName) {
  LUA_METHOD(StopEffectAtCityTurret, effectPath, rootName);
  ForWalls([&](WallActor& wall) { wall.StopPlayTurretEffect(effectPath, rootName); });
}

// Tests the standing wall, not the one that loads. castActor is written in either case and holds
// none when nothing was hit, so no former value is left in it.
bool CityBuildingBuilder::OnCheckStaticCast(const Ref<SceneObject>& go,
                                            Out<Ref<LBuilding>> castActor) const {
  LUA_METHOD(OnCheckStaticCast, go, castActor);
  castActor = cityWall_ ? cityWall_->OnCheckStaticCast(go) : none;
  return static_cast<bool>(*castActor);
}

// Index 0 is the gate and higher ones are the towers, the order that
// WallActor::ChangeCityTowerConfid relies on. An index out of range, or no wall, gives none.
Ref<LBuilding> CityBuildingBuilder::GetStaticBuilding(int index) const {
  LUA_METHOD(GetStaticBuilding, index);
  return cityWall_ ? cityWall_->GetStaticBuilding(index) : none;
}

// Stores the new side first, then brings what depends on it into line: land, growth, wall, grid,
// baked road and the check of what is being placed.
void CityBuildingBuilder::ChangeCitySize(int space) {
  LUA_METHOD(ChangeCitySize, space);
  citySpace_ = CitySide(space);
  InitLandTexture();
  Ref<LCastle> castle = CastleManager::Instance()->GetLCastle(castleId_);
  // A castle that isn't found counts as a city, not as an outpost.
  bool isOutpost = castle && castle->CastleType != CastleManager::PlayersCity;
  if (isMySelfCity_ && !isOutpost) SetSelfMainBuildSpace(space);
  growth_.moving.reset();
  GatherAgain();
  constexpr float side = GameDefine::CITY_BUILD_MAX_LENGTH;
  // The wall is scaled by the share of the largest side: a city of full length gives 1, one of
  // half that length 0.5.
  ScaleCityWall(static_cast<float>(space) / side);
  ChangeCityGridSize(space);
  ChangeBakeParams();
  BakeRoad();
  ResetAllBuildingsInTexture();
  CheckPlacing();
}

// Grid of the city

void CityBuildingBuilder::ChangeCityGridSize(int citySpace) {
  // Without a ruler there is nothing to resize; CityGridFadeIn lays one with citySpace_ when it is
  // next needed.
  LUA_METHOD(ChangeCityGridSize, citySpace);
  if (ruler_) ruler_->Resize(citySpace);
}

void CityBuildingBuilder::SpawnCityRuler(int showWidth, bool bFadeIn) {
  LUA_METHOD(SpawnCityRuler, showWidth, bFadeIn);
  Ref<Transform> root = cityRoot_;
  if (!root) return;
  // The former ruler goes first, else two grids would lie on top of each other.
  ForgetRuler();
  ruler_ = New<CityRuler>();
  ruler_->Lay(root->parent(), showWidth, bFadeIn);
  // Once the city has gathered, a new ruler is laid but stays hidden.
  ruler_->SetVisible(growth_.process < CityGrowth::gathered);
}

void CityBuildingBuilder::ForgetRuler() {
  LUA_METHOD(ForgetRuler);
  // The field is empty before TakeAway runs, so that code it calls finds no ruler that is half
  // gone.
  if (ruler_) std::exchange(ruler_, none)->TakeAway();
}

void CityBuildingBuilder::CityGridFadeIn(bool immediate) {
  LUA_METHOD(CityGridFadeIn, immediate);
  // A ruler that is missing or has lost its grid is laid anew in the current size and begins to
  // fade in.
  if (!ruler_ || !ruler_->IsThere()) return SpawnCityRuler(citySpace_, true);
  ruler_->FadeIn(immediate);
}

void CityBuildingBuilder::CityGridFadeOut(bool immediate) {
  LUA_METHOD(CityGridFadeOut, immediate);
  // Fading out keeps the ruler, so the next fade in can go on with it instead of laying a new one.
  if (ruler_) ruler_->FadeOut(immediate);
}

}  // namespace client
