// The model that stands for a whole castle, and the effects around it.
#include "client/castles/lcastle.h"
#include "client/castles/rcastle.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Color;
using engine::Quat;
using engine::SceneObject;
using engine::ShaderValues;
using engine::Vec3;

// The model is kept by its path. The same path again changes just visibility and colour, another
// one replaces the model. The size of a model that already stands is changed through
// ScaleReplaceModel.
void RCastle::PlaceReplaceModel(const std::string& path, Color color, bool show, float scale,
                                float rotateY) {
  LUA_METHOD(PlaceReplaceModel, path, color, show, scale, rotateY);
  // Kept in the logic castle, where the load below and SetShowFilterEffect look it up.
  lCastle_->bShowReplaceModel = show;
  if (!show) bShowFilterEffect_ = false;
  if (replaceTrans_ && path == replaceModelPath_) return ShowReplaceModel(show, color);
  // Reached for another path, and also while the first load still runs, as replaceTrans_ is none
  // until then. That load is released, and a new one starts with the latest colour, scale and
  // turn.
  ForgetReplaceModel();
  if (!show) return;
  // Must follow ForgetReplaceModel, which clears the path.
  replaceModelPath_ = path;
  replaceAsset_.Load(path, this, [this, color, scale, rotateY](const Model& model) {
    // The model may have been hidden again while it loaded.
    if (!model || !lCastle_->bShowReplaceModel) return false;
    Ref<SceneObject> made = engine::copy(model, Target()->object());
    replaceTrans_ = made->transform();
    replaceTrans_->setLocalPosition(Vec3());
    replaceTrans_->setLocalEulerAngles({0, rotateY, 0});
    replaceTrans_->setLocalScale(Vec3::one * scale);
    if (auto renderer = made->inChildren<engine::Renderer>(true)) {
      modelRender_ = New<RenderEntity>(renderer, 0);
      modelRender_->ChangeRenderShadowPass(false);
    }
    // The city goes just when the model is there, so the place doesn't stand empty during the
    // load.
    SetBuildingVisible(false);
    ShowReplaceModel(true, color);
    return true;
  });
}

// Brings layer, colour, rim and collider in line with one wish. Both a fresh model and one that is
// used again pass through here.
void RCastle::ShowReplaceModel(bool show, Color color) {
  LUA_METHOD(ShowReplaceModel, show, color);
  constexpr Vec3 aboveGround{0, 2, 0};
  SetReplaceModelVisible(show);
  if (auto renderer = modelRender_ ? modelRender_->entityRender() : none) {
    ShaderValues values;
    renderer->getBlock(values);
    values.set("_BaseColor", color);
    renderer->setBlock(values);
  }
  // A rim wished for before the model came begins to glow now.
  ShowCityFilterEffect(show && bShowFilterEffect_);
  // Lifts the collider by 2 while the model stands, and puts it back on the root afterwards.
  if (castleBc_) castleBc_->center = show ? aboveGround : Vec3();
}

void RCastle::ForgetReplaceModel() {
  LUA_METHOD(ForgetReplaceModel);
  // The tween writes to the model's renderer, so it must end before the model is destroyed.
  engine::kill(std::exchange(filterTween_, none));
  if (auto model = std::exchange(replaceTrans_, none)) engine::destroy(model->object());
  modelRender_ = none;
  replaceAsset_.Release();
  replaceModelPath_.clear();
}

void RCastle::ScaleReplaceModel(float scale) {
  LUA_METHOD(ScaleReplaceModel, scale);
  if (replaceTrans_) replaceTrans_->setLocalScale(Vec3::one * scale);
}

// Hides by layer and not by switching the model off: it stays loaded and in place, and comes back
// without a new load.
void RCastle::SetReplaceModelVisible(bool visible) {
  LUA_METHOD(SetReplaceModelVisible, visible);
  if (!replaceTrans_) return;
  GameUtility::SetAllLayer(replaceTrans_->object(),
                           visible ? 0 : GameDefine::INT_INVISIBLE_LAYER());
}

void RCastle::SetShowFilterEffect(bool show, Color color) {
  LUA_METHOD(SetShowFilterEffect, show, color);
  // The same wish again would start the glow from its beginning, so it stops here.
  if (show == bShowFilterEffect_ && color == filterColor_) return;
  bShowFilterEffect_ = show;
  filterColor_ = color;
  // Without a model the wish just waits in the fields until ShowReplaceModel reads it.
  if (lCastle_->bShowReplaceModel) ShowCityFilterEffect(show);
}

// A rim of light that swells and fades.
void RCastle::ShowCityFilterEffect(bool show) {
  LUA_METHOD(ShowCityFilterEffect, show);
  static constexpr float swelling = 1, power = 6;
  // Ends the glow that runs, so that two tweens don't write to one renderer.
  engine::kill(std::exchange(filterTween_, none));
  Ref<engine::Renderer> renderer = modelRender_ ? modelRender_->entityRender() : none;
  if (!renderer) return;
  ShaderValues values;
  renderer->getBlock(values);
  values.set("_Fresnel", show ? 1 : 0);
  // White is left behind as the colour from which the next glow starts.
  if (!show) values.set("_FresnelColor", Color::white);
  renderer->setBlock(values);
  if (!show) return;
  // The tween holds the rim weakly and doesn't keep the model alive. It reads the block anew at
  // each step, so a _BaseColor set in the meantime isn't overwritten.
  auto shine = [rim = Weak<engine::Renderer>(renderer)](const Color& color) {
    ShaderValues now;
    rim->getBlock(now);
    now.set("_FresnelColor", engine::toGamma(color));
    now.set("_FresnelPower", power);
    rim->setBlock(now);
  };
  Color from = values.get<Color>("_FresnelColor");
  // Goes from the present colour to filterColor_ in 1 and back in 1, so a full swell takes 2.
  filterTween_ = engine::tweenTo<Color>([from] { return from; }, shine, filterColor_, swelling)
                     ->ease(engine::Ease::Linear)
                     ->loops(-1, engine::Repeat::Yoyo)
                     ->owner(renderer);
}

void RCastle::PlayCastleEffect(const std::string& path, float scale, Vec3 position, Quat rotation) {
  LUA_METHOD(PlayCastleEffect, path, scale, position, rotation);
  // Makes an empty entry for a new path. An entry then has an object, or a load under way, or
  // neither, and just the last of these starts a load.
  Effect& effect = effects_[path];
  if (effect.object) return PlaceEffect(effect.object, scale, position, rotation);
  if (effect.asset) return;
  effect.asset.Load(path, this, [this, path, scale, position, rotation](const Model& model) {
    if (!model || !cityRoot_) return false;
    Ref<SceneObject> made = engine::copy(model, cityRoot_->object());
    // Looked up by path again, so the callback needs no reference into the map that would have to
    // last through the load.
    effects_[path].object = made;
    PlaceEffect(made, scale, position, rotation);
    return true;
  });
}

void RCastle::PlaceEffect(const Ref<SceneObject>& effect, float scale, Vec3 position,
                          Quat rotation) {
  LUA_METHOD(PlaceEffect, effect, scale, position, rotation);
  // StopPlayEffect switches the object off, so it is switched on before its player starts from the
  // beginning.
  effect->setActive(true);
  effect->transform()->setLocalPosition(position);
  effect->transform()->setLocalRotation(rotation);
  effect->transform()->setLocalScale(Vec3::one * scale);
  auto player = effect->get<TelmToolkit::TelmGFXPlayer>();
  if (!player) return;
  player->Init();
  player->Play(EffectMngr::Instance()->TelmEffectQuality(), false);
}

void RCastle::StopPlayEffect(const std::string& path) {
  LUA_METHOD(StopPlayEffect, path);
  auto found = effects_.find(path);
  if (found == effects_.end()) return;
  Ref<SceneObject> object = found->second.object;
  // Still loading: releasing the asset gives up the effect before it has appeared.
  if (!object) return found->second.asset.Release();
  if (auto player = object->get<TelmToolkit::TelmGFXPlayer>()) player->Stop();
  // The copy stays in effects_, and the next PlayCastleEffect uses it without a load.
  object->setActive(false);
}

// Shares effects_ with the castle effects, but hangs its copies below the root and not below the
// city, without shift, turn or scale.
void RCastle::PlaySkillEffect(const std::string& path, ParticleSkillType type) {
  LUA_METHOD(PlaySkillEffect, path, type);
  // Used both for a copy that exists and for one that has just loaded. An object without skill
  // actions is merely switched on.
  auto play = [type](const Ref<SceneObject>& object) {
    object->setActive(true);
    auto actions = object->get<ParticleSkillActionMgr>();
    if (actions) actions->PlayModelSkill(static_cast<int>(type), none, none, false, none);
  };
  Effect& effect = effects_[path];
  if (effect.object) return play(effect.object);
  if (effect.asset) return;
  effect.asset.Load(path, this, [this, path, play](const Model& model) {
    if (!model || !Target()) return false;
    Ref<SceneObject> made = engine::copy(model, Target()->object());
    effects_[path].object = made;
    made->transform()->setLocalPosition(Vec3());
    made->transform()->setLocalRotation(Quat::identity);
    made->transform()->setLocalScale(Vec3::one);
    play(made);
    return true;
  });
}

// Switches the copy off and keeps it, so PlaySkillEffect can use it again. A path that was not
// played is passed over.
void RCastle::StopSkillEffect(const std::string& path) {
  LUA_METHOD(StopSkillEffect, path);
  auto found = effects_.find(path);
  if (found != effects_.end() && found->second.object) found->second.object->setActive(false);
}

}  // namespace client
