// The rim of selected models, and the darkness of models in bullet time.
#include "client/presentation/baked/sprite_baker_anim_controller.h"
#include "client/shooter/level/game_define.h"

namespace client {
namespace {

// Sets the rim and the darkness of a model through shader properties in a property block.
// WriteLooks fills any given block with the values that fit the present state. The two setters
// return early if there is no renderer or nothing changes; otherwise they load the renderer's
// block into block_, change their own values there and call Show. Selecting saves the rim found in
// the block, and deselecting writes it back.
const engine::ShaderName fresnelName = "_Fresnel", fresnelColorName = "_FresnelColor",
                         fresnelPowerName = "_FresnelPower",
                         darknessName = "_GlobalDarknessEnabled";

constexpr engine::Color selectColor{2, 0.2f, 0, 1};
constexpr float selectPower = 4;

void WriteRim(engine::PropertyBlock& block, int on, const engine::Color& color, float power) {
  block.set(fresnelName, on);
  block.set(fresnelColorName, color);
  block.set(fresnelPowerName, power);
}

float Brightness(bool isBulletTime) {
  return isBulletTime ? Vorn::ShootingGame::GameDefine::SINGLE_DARKNESS : 1;
}

}  // namespace

void SpriteBakerAnimController::WriteLooks(const Ref<engine::PropertyBlock>& block) const {
  LUA_METHOD(WriteLooks, block);
  if (select_) {
    WriteRim(*block, 1, selectColor, selectPower);
  } else {
    WriteRim(*block, 0, normalColor_, normalFresnelPower_);
  }
  block->set(darknessName, Brightness(timeEffect_));
}

void SpriteBakerAnimController::SetSelectEffect(bool isSelect) {
  LUA_METHOD(SetSelectEffect, isSelect);
  // The test for an unchanged state also guards the saved rim: a second selection in a row would
  // otherwise save the selection's own colour as the normal one.
  if (!meshRenderer_ || isSelect == select_) return;
  select_ = isSelect;
  // Must come before the reads below, which take the normal rim from this block.
  meshRenderer_->getBlock(*block_);
  if (isSelect) {
    normalColor_ = block_->get<engine::Color>(fresnelColorName);
    normalFresnelPower_ = block_->get<float>(fresnelPowerName);
    normalFresnel_ = block_->get<int>(fresnelName);
    WriteRim(*block_, 1, selectColor, selectPower);
  } else {
    WriteRim(*block_, normalFresnel_, normalColor_, normalFresnelPower_);
  }
  Show();
}

void SpriteBakerAnimController::SetBulletTimeEffect(bool isBulletTime) {
  LUA_METHOD(SetBulletTimeEffect, isBulletTime);
  if (!meshRenderer_ || isBulletTime == timeEffect_) return;
  timeEffect_ = isBulletTime;
  meshRenderer_->getBlock(*block_);
  block_->set(darknessName, Brightness(isBulletTime));
  Show();
}

}  // namespace client
