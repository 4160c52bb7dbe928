#pragma once
#include "client/core/object.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/tween.h"

namespace client {

// The flat ring, or a part of one, that marks the ground which a skill strikes. Its
// mesh is made here; the look belongs to the material.
class Indicator : public engine::Component {
 public:
  // Sets the ring's shape. Its degrees run from the local x axis toward z. A ring that is opening
  // goes on to this shape.
  void SetShape(float radius, float innerRadius, float angleDegree);
  void SetColor(int color);  // the ring's colour, a FightManager::FightColor
  void TweenPlay();          // opens the ring until it is whole, or has the shape set meanwhile

  void Reset();  // builds the ring anew after a change of its fields
  void SetMeshData(float radius, float innerRadius, float angleDegree, int segments);
  void SetMaterialProperty();

  engine::Color MainColor{1, 0.2f, 0, 1};
  float Radius = 6, innerRadius = 3, angleDegree = 20;
  int Segments = 60;
  float PosZ = 0.01f;          // height of the ring above its object
  bool isEnableTween = false;  // the ring opens whenever it is switched on
  float tweenPlayTime = 1.2f, tweenDelay = 0.2f;
  Weak<engine::MeshRenderer> meshFilter;  // the renderer that shows the ring's mesh
  BOOST_DESCRIBE_CLASS(Indicator, (engine::Component),
                       (MainColor, Radius, innerRadius, angleDegree, Segments, PosZ, isEnableTween,
                        tweenPlayTime, tweenDelay, meshFilter),
                       (), ())

 protected:
  void wake() override;
  void onEnable() override;
  void start() override;

 private:
  Ref<engine::Mesh> mesh_;
  Ref<engine::Tween> opening_;
  float widest_ = 0;  // degrees to which the ring opens
};

}  // namespace client
