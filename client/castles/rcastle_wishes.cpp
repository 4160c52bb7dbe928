// What the rules want to see of a castle. It is only noted here, and shows by RCastle::Show.
#include "client/castles/lcastle.h"
#include "client/castles/rcastle.h"

namespace client {

using engine::Color;
using engine::Quat;
using engine::Vec3;

// A city shown this way is hidden again once a replacement model begins to stand, since Show
// clears showsCity_ at that moment.
void RCastle::SetBuildingVisible(bool visible) {
  LUA_METHOD(SetBuildingVisible, visible);
  showsCity_ = visible;
  Show();
}

// The ground that the castle keeps free

void RCastle::ShowCastleCollisionArena(bool visible) {
  LUA_METHOD(ShowCastleCollisionArena, visible);
  // Kept in look_, so the next look that Follow takes over replaces it. While isPlaced_ is set,
  // WhichGround doesn't ask for it.
  look_.showsGround = visible;
  Show();
}

void RCastle::ShowCastlePlaceArena(bool visible) {
  LUA_METHOD(ShowCastlePlaceArena, visible);
  // Worked out before isPlaced_ changes. On a repeated call the wanted ground stays Needed and
  // keeps its shape, so the refresh that OnGround makes for new ground is asked for below.
  bool showsAlready = visible && isPlaced_ && keptGround_.Model();
  isPlaced_ = visible;
  Show();
  if (showsAlready) lCastle_->RefreshPlaceCastle();
}

void RCastle::ShowCollisionState(bool vaild) {
  LUA_METHOD(ShowCollisionState, vaild);
  keptGround_.ShowState(vaild);
}

// The model in place of the city

void RCastle::PlaceReplaceModel(const std::string& path, Color color, bool show, float scale,
                                float rotateY) {
  LUA_METHOD(PlaceReplaceModel, path, color, show, scale, rotateY);
  lCastle_->bShowReplaceModel = show;
  standIn_.path = path;
  standIn_.color = color;
  standIn_.isSeen = true;
  // Turn and size are taken only for a model that shows. With show false and another path,
  // StandInModel::Show takes the worn model off instead of keeping it hidden.
  if (show) {
    standIn_.angle = rotateY;
    standIn_.size = scale;
  } else {
    standIn_.glows = false;
  }
  Show();
}

void RCastle::ScaleReplaceModel(float scale) {
  LUA_METHOD(ScaleReplaceModel, scale);
  // Lasts until the next Follow, which sets the size from lCastle_ again.
  standIn_.Scale(scale);
}

void RCastle::SetReplaceModelVisible(bool visible) {
  LUA_METHOD(SetReplaceModelVisible, visible);
  // An unseen model still stands: its layer changes, but the city doesn't come back.
  standIn_.isSeen = visible;
  Show();
}

void RCastle::SetShowFilterEffect(bool show, Color color) {
  LUA_METHOD(SetShowFilterEffect, show, color);
  standIn_.glows = show;
  standIn_.rimColor = color;
  Show();
}
void RCastle::ShowCityFilterEffect(bool show) {
  LUA_METHOD(ShowCityFilterEffect, show);
  SetShowFilterEffect(show, standIn_.rimColor);
}

// Effects on the castle

void RCastle::PlayCastleEffect(const std::string& path, float scale, Vec3 position, Quat rotation) {
  LUA_METHOD(PlayCastleEffect, path, scale, position, rotation);
  effects_.Play(path, {scale, position, rotation, std::nullopt});
  Show();
}
void RCastle::StopPlayEffect(const std::string& path) {
  LUA_METHOD(StopPlayEffect, path);
  effects_.Stop(path);
  Show();
}

void RCastle::PlaySkillEffect(const std::string& path, ParticleSkillType type) {
  LUA_METHOD(PlaySkillEffect, path, type);
  // Differs from a castle effect by its type, but is stopped by path in the same way.
  effects_.Play(path, {1, Vec3(), Quat::identity, type});
  Show();
}
void RCastle::StopSkillEffect(const std::string& path) {
  LUA_METHOD(StopSkillEffect, path);
  effects_.Stop(path);
  Show();
}

}  // namespace client
