/*
 * Puts a logic mark on the map as a target object with a loaded sign beneath it. Enable takes the
 * mark from LogicActor and asks sign_ for the model; TakeSign then finds the parts to colour and
 * to scale. Because the sign may come late, markColor_ and progress_ keep what was asked for:
 * SetMarkColor and ShowHeight change nothing while their part is absent, and TakeSign calls both
 * again. Tell reports to the rules when the mark is enabled, disabled, hidden or shown again.
 */
#include "client/world/scene/marks/rmark.h"

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_manager.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/emitter.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Color;
using engine::SceneObject;
using engine::Transform;
using engine::Vec3;

namespace {

// Zero stands for a place that is gone, so callers can't tell it from a real point at the origin.
Vec3 PlaceOf(const Weak<Transform>& place) { return place ? place->position() : Vec3(); }

}  // namespace

void RMark::Made() {
  LUA_METHOD(Made);
  RActor::Made();
  Target(engine::createObject("mark")->transform());
}

void RMark::Start() {
  LUA_METHOD(Start);
  if (Ref<LActor> mark = LogicActor()) {
    Vec3 place = mark->GetCurPosition();
    SetParent(Parent);
    Target()->setLocalScale(Vec3::one);
    Target()->setEulerAngles({0, MapConfigManager::Instance()->YRotation, 0});
    // The height of the logic position is dropped. The world position is set after the parent, so
    // the mark lands there wherever the parent lies.
    Target()->setPosition({place.x, 0, place.z});
  }
  RActor::Start();
}

// A view that is used again begins white and shown, whatever the last mark was.
void RMark::Enable() {
  LUA_METHOD(Enable);
  if (IsEnable()) return;
  if (auto mark = refCast<LMark>(LogicActor())) lMark_ = mark;
  RActor::Enable();
  // isHide_ has to be false before ShowHeight runs below, which reports only a change: under a low
  // camera it hides the sign once more and tells the rules so.
  if (std::exchange(isHide_, false)) SetLayer(GameDefine::MarkLayer);
  SetCollider();
  SetMarkColor();
  if (lMark_) Tell({true, lMark_->TabId, lMark_->bPlacing});
  if (Target()) sign_.Wear(GameDefine::UnionMarkPathResStr, Target(), this, &RMark::TakeSign);
  ShowHeight();
}

void RMark::Disable() {
  LUA_METHOD(Disable);
  if (!IsEnable()) return;
  RActor::Disable();
  // SetMarkColor in the next Enable puts this white on the sign.
  markColor_ = Color::white;
  Tell({false});
}

void RMark::Destroy() {
  LUA_METHOD(Destroy);
  RActor::Destroy();
  sign_.TakeOff();
  lMark_ = none;
}

void RMark::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  RActor::Tick(deltaTime);
  // A collider that was never made counts as disabled, so SetCollider runs only while the collider
  // and bPlacing disagree.
  bool isReached = boxCollider_ && boxCollider_->enabled();
  if (isReached != IsMarkCanCast()) SetCollider();
}

void RMark::Tell(const Args& more) const {
  LUA_METHOD(Tell, more);
  if (!lMark_) return;
  // Uid and MarkType come ahead of the caller's values, so Disable sends Uid, MarkType, false.
  Args values{lMark_->Uid, lMark_->MarkType};
  for (const Value& value : more) values.push_back(value);
  TellRules(LuaEventKey::CastleStateChange, values);
}

void RMark::TakeSign() {
  LUA_METHOD(TakeSign);
  Ref<SceneObject> made = sign_.Model();
  made->setName("gfx_common_sign");
  made->transform()->setLocalPosition({0, 0.1f, 0});
  markTrs_ = made->transform();
  SetLayer(GameDefine::MarkLayer);
  trsHeight_ = markTrs_->find("gfx_root_01");
  // The bind point is sought below the part that grows, so GetBandPos follows the sign's scale.
  if (trsHeight_) trsBandPoint_ = trsHeight_->find("gfx_common_sign_01_04/guadian");
  if (!trsBandPoint_)
    engine::Log::error("gfx_common_sign 特效丢失绑点 (the mark's model lacks its bind point)");
  if (auto player = made->get<TelmToolkit::TelmGFXPlayer>()) {
    player->Init();
    player->Play(EffectMngr::Instance()->TelmEffectQuality(), false);
  }
  SetMarkColor();
  ShowHeight();
}

void RMark::SetCollider() {
  LUA_METHOD(SetCollider);
  Ref<SceneObject> object = Target() ? Target()->object() : none;
  if (!object) return;
  if (IsMarkCanCast()) {
    // The collider is made when first needed and afterwards only switched. With a height of 20 and
    // its centre at 10, it reaches from the target's own level up to 20.
    if (!boxCollider_) boxCollider_ = object->add<engine::BoxCollider>();
    boxCollider_->trigger = true;
    boxCollider_->size = colliderSize_;
    boxCollider_->center = colliderCenter_;
  }
  if (boxCollider_) boxCollider_->setEnabled(IsMarkCanCast());
}

void RMark::SetLayer(const std::string& layer) {
  LUA_METHOD(SetLayer, layer);
  if (Target()) GameUtility::SetAllLayer(Target()->object(), engine::Layers::number(layer));
}

void RMark::SetMarkColor(Color color) {
  LUA_METHOD_N(2, SetMarkColor, color);
  markColor_ = color;
  SetMarkColor();
}
void RMark::SetMarkColor() {
  LUA_METHOD(SetMarkColor);
  if (!markTrs_) return;
  Ref<SceneObject> sign = markTrs_->object();
  for (const auto& renderer : sign->allInChildren<engine::MeshRenderer>(true)) {
    renderer->setValue("_Color", markColor_);
  }
  for (const auto& particles : sign->allInChildren<engine::Emitter>(true)) {
    // Particles keep their own alpha and take only red, green and blue from markColor_, while the
    // renderers above get all four.
    const float alpha = particles->startColor.a;
    particles->startColor = markColor_;
    particles->startColor.a = alpha;
    particles->setTime(0);
  }
  sign->setActive(false);  // the sign's effects begin anew
  sign->setActive(true);
}

void RMark::SetMarkScale(float progress) {
  LUA_METHOD(SetMarkScale, progress);
  progress_ = progress;
  ShowHeight();
}

void RMark::ShowHeight() {
  LUA_METHOD(ShowHeight);
  if (!trsHeight_ || progress_ < 0) return;
  float percent = progress_ * 100;
  bool hides = percent < hideBelow_;
  if (!hides) trsHeight_->setLocalScale(Vec3::one * ScaleAt(percent));
  // Only a change goes further, so the layers aren't set and the rules aren't told at each step of
  // the camera.
  if (std::exchange(isHide_, hides) == hides) return;
  SetLayer(hides ? GameDefine::INVISIBLE_LAYER : GameDefine::MarkLayer);
  if (!IsEnable() || !lMark_) return;
  hides ? Tell({false, lMark_->TabId, lMark_->bPlacing}) : Tell({true, lMark_->TabId});
}

// Three straight pieces that meet at 14 and 36 hundredths. 7 gives 0.875, halfway from 0.75 to 1;
// 25 gives 1.5 and 68 gives 4.75. ShowHeight asks only from 5 on, so a sign in view is never quite
// as small as 0.75.
float RMark::ScaleAt(float percent) const {
  LUA_METHOD(ScaleAt, percent);
  if (percent >= high_) {
    return engine::lerp(highScale_, highestScale_, (percent - high_) / (100 - high_));
  }
  if (percent >= middle_) {
    return engine::lerp(middleScale_, highScale_, (percent - middle_) / (high_ - middle_));
  }
  return engine::lerp(lowestScale_, middleScale_, percent / middle_);
}

void RMark::LogicTransformPositionChange(Vec3 postion) {
  LUA_METHOD(LogicTransformPositionChange, postion);
  Target()->setLocalPosition(postion);
}
void RMark::WorldTransformPositionChange(Vec3 postion) {
  LUA_METHOD(WorldTransformPositionChange, postion);
  Target()->setPosition(postion);
}

void RMark::OnReceiveMsg(int message, const Args& ps) {
  LUA_METHOD(OnReceiveMsg, message, ps);
  if (message == static_cast<int>(GameDefine::MapMsg::MARK_COLOR)) SetMarkColor(ps.Get<Color>(0));
}

void RMark::SetParent(const Ref<Transform>& parent) {
  LUA_METHOD(SetParent, parent);
  Parent = parent;
  if (Target()) Target()->setParent(parent);
}
void RMark::SetPosition(Vec3 pos) {
  LUA_METHOD(SetPosition, pos);
  if (Target()) Target()->setPosition(pos);
}
void RMark::SetTargetName(const std::string& name) {
  LUA_METHOD(SetTargetName, name);
  if (Target()) Target()->object()->setName(name);
}

Vec3 RMark::GetWorldPos() const {
  LUA_METHOD(GetWorldPos);
  return PlaceOf(markTrs_);
}
Vec3 RMark::GetBandPos() const {
  LUA_METHOD(GetBandPos);
  return PlaceOf(trsBandPoint_);
}
bool RMark::IsMarkCanCast() const {
  LUA_METHOD(IsMarkCanCast);
  return lMark_ && lMark_->bPlacing;
}

}  // namespace client
