#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/graphics/renderer.h"

namespace client {

// A flat disc with an outline. A slightly smaller disc, drawn first, masks what lies inside
// it. All circles share both materials, so the colour of each is a value of its renderer.
class IndicatorCircle : public engine::Component {
 public:
  static constexpr const char* MASK_NAME = "Mask";
  static constexpr const char* MASK_SHADER_NAME =
      "TelmQarnShader/Special/TelmQarn_IndicatorCircleMask";
  static constexpr int MASK_QUEUE = 3499;
  static constexpr const char* CIRCLE_NAME = "Circle";
  static constexpr const char* CIRCLE_SHADER_NAME =
      "TelmQarnShader/Special/TelmQarn_IndicatorCircle";
  static constexpr int CIRCLE_QUEUE = 3500;
  static constexpr const char* SHADER_COLOR_NAME = "_TinitColor";

  DEFINE_NESTED_ENUM(MeshType, E_Circle, E_Mask)
  struct CircleNode {
    Weak<engine::SceneObject> Go;
    Weak<engine::MeshRenderer> MeshRenderer;  // shows the disc's mesh
    Ref<engine::Material> Material;
  };

  void SetColor(int color);  // the circle's colour, a FightManager::FightColor
  void Reset();              // builds the circle anew after a change of its fields
  void SetMaterialProperty();
  void SetMeshData(const Ref<engine::Mesh>& mesh, float radius, float height, int segments);
  CircleNode CreateCircleNode(const std::string& name, float radius, float height, MeshType type);
  void AddTrans();   // adds a second pair of discs, and gives this colour to all circles
  void TweenPlay();  // does nothing: circles don't open as rings do

  engine::Color MainColor{1, 0.2f, 0, 1};
  float Radius = 1, OutlineWith = 0.05f;
  int Segments = 60;
  float PosZ = 0.02f;  // height of the disc above its object; its mask lies twice as high
  CircleNode Mask, Circle;
  BOOST_DESCRIBE_CLASS(IndicatorCircle, (engine::Component),
                       (MASK_NAME, MASK_SHADER_NAME, MASK_QUEUE, CIRCLE_NAME, CIRCLE_SHADER_NAME,
                        CIRCLE_QUEUE, SHADER_COLOR_NAME, MainColor, Radius, OutlineWith, Segments,
                        PosZ, Mask, Circle),
                       (), ())
  static constexpr std::string_view notStored[] = {"Mask", "Circle"};

 protected:
  void wake() override;
  void start() override;

 private:
  Ref<engine::Mesh> circleMesh_, maskMesh_;
};
BOOST_DESCRIBE_STRUCT(IndicatorCircle::CircleNode, (), (Go, MeshRenderer, Material))

}  // namespace client
