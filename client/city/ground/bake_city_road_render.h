#pragma once
#include <vector>

#include "client/core/singleton.h"
#include "client/render/features/render_context.h"
#include "client/render/shadows/kmix_direction_shadow_params.h"
#include "client/world/map/pages/pause_bake_key.h"

namespace client {

class CityBuildingBuilder;

// Draws the roads of a city, and its buildings' shadows, into textures that its ground then
// shows. It works on request, for one city at a time: the one that last asked while its land
// view was open.
class BakeCityRoadRender : public Singleton<BakeCityRoadRender>,
                           public Vorn::Rendering::ICommandBufferRender,
                           public Vorn::Rendering::IAfterCasterShaodow {
 public:
  BakeCityRoadRender();

  // How the ground of cities is baked, as the quality level wants it: whether at all, whether with
  // the buildings' shadows, and how large the textures are.
  static void ChangeConfig(bool enable, bool bakeShadow, int mapSize);
  void RefreshAll();
  void init();  // lets the shadows be drawn, too
  // Bakes with the next camera; several requests make one bake.
  void Bake();
  // Bakes a city, which may have closed its land view.
  void Bake(const Ref<CityBuildingBuilder>& builder);
  void Release();
  // Does nothing until the rules replace it, since the next city draws into the same textures.
  void ReleaseTexture();
  void UpdateShadow(bool yes);  // draws shadows in each frame, as during a drag, or only once more
  // Keep the ground from being baked until the last key is removed.
  void AddPauseBakeKey(PauseBakeKey key);
  void RemovePauseBakeKey(PauseBakeKey key);

  // Matrices of the view from above, worked out of the fields below.
  void UpdateCenterPos();
  void UpdateCenterPos(engine::Vec3 center, engine::Vec3 angle);
  void UpdateFrustom();
  void UpdateFrustom(float left, float right, float bottom, float top, float zNear, float zFar);
  // Gathers the roads that are there now; their models give way to the picture.
  void UpdateObjectToWorldMatrix();
  void UpdateRoadVisible(bool visible);

  // Draws the roads when a camera begins, and the shadows once the world's shadow is there.
  void Render(const Ref<engine::DrawContext>& context, const Ref<engine::Camera>& camera) override;
  void Execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override;

  static inline bool Enable = true;
  static inline bool isBakeShadow = false;
  static inline int size = 1024;
  Weak<engine::Renderer> LandRenderer;
  engine::Vec4 frustumQuad;           // left, right, bottom and top of the baked view
  engine::Vec2 frustumDistanceRange;  // near and far end of the baked view
  engine::Vec3 viewPoint, viewAngle;
  engine::Mat4 view = engine::Mat4::identity, frustum = engine::Mat4::identity;
  Ref<engine::RenderTexture> renderTarget;
  BOOST_DESCRIBE_CLASS(BakeCityRoadRender,
                       (Singleton<BakeCityRoadRender>, Vorn::Rendering::ICommandBufferRender,
                        Vorn::Rendering::IAfterCasterShaodow),
                       (Enable, isBakeShadow, size, LandRenderer, frustumQuad, frustumDistanceRange,
                        viewPoint, viewAngle, view, frustum, renderTarget),
                       (), ())

 private:
  // All roads to bake: one tile's look, drawn at many places.
  struct Roads {
    Ref<engine::Mesh> mesh;
    Ref<engine::Material> material;
    std::vector<engine::Mat4> places;
    Ref<engine::PropertyBlock> values;  // shader values with the place of each tile's picture
  };

  void PrepareTextures();
  Ref<engine::Material> LandMaterial() const;
  void BakeRoads(const Ref<engine::DrawContext>& context);
  void ShowRoads(const Ref<engine::DrawContext>& context);
  void DrawShadow(const Ref<engine::DrawContext>& context);

  Weak<CityBuildingBuilder> city_;
  std::vector<PauseBakeKey> pauseKeys_;
  Roads roads_;
  bool roadVisible_ = false;
  Ref<engine::RenderTexture> finalTexture_;  // picture of the ground with its shadows
  int shadowRenderID_ = 0;                   // registration for the shadows; 0: none are drawn
  bool drawShadow_ = false, drawShadowOne_ = false;
  // Whether shaders may still show the pictures of the ground and of the shadows.
  bool bakedLand_ = true, bakedShadow_ = true;
};

}  // namespace client
