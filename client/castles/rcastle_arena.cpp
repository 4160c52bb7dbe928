// The ground that a castle keeps free.
#include "client/castles/castle_manager.h"
#include "client/castles/lcastle.h"
#include "client/castles/rcastle.h"
#include "client/core/game_define.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/ui/panels/ui_helper.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;
using engine::Vec3;

namespace {

constexpr int withoutArena = 150;  // a kind of castle
constexpr float units = 4;         // the rules count ground in steps of so many

}  // namespace

// The wish is kept before anything else, because a model that is still loading asks for it when it
// comes. Fog stops showing but not hiding.
void RCastle::ShowCastleCollisionArena(bool visible) {
  LUA_METHOD(ShowCastleCollisionArena, visible);
  bShowCollisionArena_ = visible;
  if (!lCastle_) return;
  Vec3 place = lCastle_->GetCurPosition();
  if (visible && BigworldFogManager::Instance()->CheckOccFogAtWorldPos(place.x, place.z)) return;
  // While the ground shows, the castle's own collider is off and fingers don't hit it.
  if (castleBc_) castleBc_->setEnabled(!visible);
  if (CastleType() == withoutArena) return;
  if (!visible) return ShowArena(0, 0, true);
  auto [isCircle, size, path] =
      CastleManager::Instance()->GetPlaceCastleArena(CastleType(), lCastle_->ID());
  if (size == 0) return;
  vaildArenaColor_ = engine::Color::white;
  // A circle of size 12 is scaled by 12, a square of size 12 by 1. Both leave 12 in collisionSize.
  float scale = isCircle ? size : 1;  // a square comes in its size
  if (castleArena_) return ShowArena(size, scale, isCircle);
  // A model is on its way already; a second load isn't started.
  if (arenaAsset_) return;
  arenaAsset_.Load(path, this, [this, size, scale, isCircle](const Model& model) {
    // The wish may have been withdrawn during the load; then nothing is made.
    if (!model || !bShowCollisionArena_) return false;
    MakeArena(model);
    ShowArena(size, scale, isCircle);
    ShowCollisionState(true);
    return true;
  });
}

void RCastle::ShowCastlePlaceArena(bool visible) {
  LUA_METHOD(ShowCastlePlaceArena, visible);
  constexpr int overGround = 3501;  // in the order of drawing
  bShowPlaceArena_ = visible;
  if (!lCastle_) return;
  if (!visible) return ShowArena(0, 0, lCastle_->castleCirclePlaceArena);
  int steps = CastleManager::Instance()->GetPlacingCastleArena(CastleType());
  vaildArenaColor_ = UIHelper::HexToColor("00ffff");
  // Three steps make a ground 12 wide, so the radius is 6.
  if (castleBc_) castleBc_->radius = steps * units / 2;
  // Runs once the arena exists. ShowArena first leaves size and shape in the castle, then
  // RefreshPlaceCastle checks the place and sends the state back, which ShowCollisionState paints
  // on the arena.
  auto show = [this, size = steps * units] {
    ShowArena(size, size, lCastle_->castleCirclePlaceArena);
    lCastle_->RefreshPlaceCastle();
  };
  if (castleArena_) return show();
  arenaAsset_.Load(GameDefine::CASTLEARENAPLACE_PATH, this, [this, show](const Model& model) {
    if (!model || !bShowPlaceArena_) return false;
    MakeArena(model);
    if (auto renderer = castleArena_->object()->get<engine::Renderer>()) {
      renderer->material()->setQueue(overGround);
    }
    show();
    return true;
  });
}

void RCastle::MakeArena(const Model& model) {
  LUA_METHOD(MakeArena, model);
  constexpr Vec3 aboveGround{0, 0.01f, 0};
  castleArena_ = engine::copy(model, cityRoot_->object())->transform();
  // The small lift keeps the arena from flickering against the ground at the same height.
  castleArena_->setLocalPosition(GameDefine::CITY_OFFSET_View + aboveGround);
}

// Size 0 hides it.
void RCastle::ShowArena(float size, float scale, bool isCircle) {
  // Also writes size and shape to the logic side, where DragToPlace uses collisionSize to look for
  // fog. Until an arena is made, nothing is written.
  LUA_METHOD(ShowArena, size, scale, isCircle);
  if (!castleArena_) return;
  castleArena_->setLocalScale(Vec3::one * scale);
  lCastle_->collisionSize = size;
  lCastle_->castleCirclePlaceArena = isCircle;
  auto player = castleArena_->object()->inChildren<TelmToolkit::TelmGFXPlayer>();
  // A model without a player is hidden by its scale of 0 alone.
  if (!player) return;
  if (size == 0) return player->Stop();
  player->Init();
  player->Play(EffectMngr::Instance()->TelmEffectQuality(), false);
}

// A good place gets the colour that was set when the ground was shown: white for ground that is
// kept, 00ffff for a castle being placed. A bad one is red.
void RCastle::ShowCollisionState(bool vaild) {
  LUA_METHOD(ShowCollisionState, vaild);
  if (!castleArena_) return;
  constexpr engine::Color red{1, 0, 0, 1};
  engine::Color color = vaild ? vaildArenaColor_ : red;
  if (auto renderer = castleArena_->object()->inChildren<engine::MeshRenderer>(true)) {
    engine::ShaderValues values;
    // The block is read first and written back with one value changed, so the renderer's other
    // values stay.
    renderer->getBlock(values);
    values.set("_Color", color);
    renderer->setBlock(values);
  }
  // The effects in the model take their colour apart from the mesh.
  UIHelper::ChangeGfxStartColor(castleArena_, color);
}

}  // namespace client
