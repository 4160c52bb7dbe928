/*
 * Keeps one mesh for the ring, rebuilds it in place when the shape changes, and hands the same
 * figures to the renderer as shader values. While the ring opens, the tween drives angleDegree and
 * calls Reset at each step. wake makes the mesh that Reset writes to, so it has to run first.
 */
#include "client/battle/armies/indicator.h"

#include <algorithm>

#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/ring_mesh.h"
#include "engine/base/record.h"

namespace client {

void Indicator::wake() {
  LUA_METHOD(wake);
  mesh_ = New<engine::Mesh>();
  SetMeshData(Radius, innerRadius, angleDegree, Segments);
  if (meshFilter) meshFilter->mesh = mesh_;
}
void Indicator::onEnable() {
  LUA_METHOD(onEnable);
  if (!isEnableTween) return;
  angleDegree = 0;
  Reset();
  TweenPlay();
}
void Indicator::start() {
  LUA_METHOD(start);
  SetMaterialProperty();
}

void Indicator::SetShape(float radius, float innerRadius, float angleDegree) {
  LUA_METHOD(SetShape, radius, innerRadius, angleDegree);
  Radius = radius;
  this->innerRadius = innerRadius;
  widest_ = angleDegree;
  // During the opening the angle belongs to the tween, and only the limit changes here. With a
  // limit of 90, a tween value of 120 is cut to 90 and the ring stays there.
  if (!opening_ || opening_->done()) this->angleDegree = angleDegree;
  Reset();
}

void Indicator::Reset() {
  LUA_METHOD(Reset);
  if (!meshFilter) return;
  SetMeshData(Radius, innerRadius, angleDegree, Segments);
  SetMaterialProperty();
}

void Indicator::SetMeshData(float radius, float innerRadius, float angleDegree, int segments) {
  LUA_METHOD(SetMeshData, radius, innerRadius, angleDegree, segments);
  MakeRing(*mesh_, radius, innerRadius, angleDegree * engine::degreesToRadians, PosZ, segments);
}

void Indicator::SetMaterialProperty() {
  LUA_METHOD(SetMaterialProperty);
  auto renderer = object()->get<engine::MeshRenderer>();
  if (!renderer) return;
  renderer->setValue("_Color", MainColor);
  renderer->setValue("_Radius", Radius);
  renderer->setValue("_InnerRadius", innerRadius);
  renderer->setValue("_AngleDegree", angleDegree);
}

void Indicator::SetColor(int color) {
  LUA_METHOD(SetColor, color);
  MainColor = FightManager::Instance()->GetColor(color);
  SetMaterialProperty();
}

void Indicator::TweenPlay() {
  LUA_METHOD(TweenPlay);
  constexpr float whole = 360;
  // Two running tweens would both write angleDegree.
  engine::kill(opening_);
  // Replaces the limit of an earlier SetShape; a narrower shape must be set after this call.
  widest_ = whole;
  auto open = [this](float degrees) {
    angleDegree = std::min(degrees, widest_);
    Reset();
  };
  // The cubic ease starts slowly: halfway through the time the value is 360 * 0.125 = 45 degrees.
  opening_ = engine::tweenTo<float>([] { return 0.0f; }, open, whole, tweenPlayTime)
                 ->delay(tweenDelay)
                 ->ease(engine::Ease::InCubic)
                 ->owner(Ref<Indicator>(this));
}

REGISTER_TYPE(Indicator);

}  // namespace client
