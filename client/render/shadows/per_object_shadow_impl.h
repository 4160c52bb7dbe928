#pragma once
#include <vector>

#include "client/render/shadows/per_object_shadow_settings.h"
#include "client/render/shadows/slice_data.h"
#include "client/render/shadows/slice_packing.h"
#include "engine/pipeline/frame_data.h"

namespace client {

// Sharp shadows of a few objects, which share one texture, the atlas. Each object has a slice
// there, drawn as the light sees it. For every camera the slices are fitted anew, and packed anew
// when other objects than before come into view.
class PerObjectShadowImpl : public Object {
 public:
  static constexpr const char* s_PerObjectShadowAtlas = "_PerObjectShadowAtlas";

  explicit PerObjectShadowImpl(const PerObjectShadowSettings& settings);

  // Gives an object a slice of the atlas. `id` is set when one is free, and stays as it is
  // otherwise.
  void RegisterSliceData(const std::vector<Ref<engine::Renderer>>& renderers, int& id, int scale);
  void RemoveSliceData(int id);
  void Clear();
  // Takes over the objects of another atlas, with their ids.
  void TakeOver(const Ref<PerObjectShadowImpl>& other);

  void SetupAtlasProperty();      // sets the atlas's size, before it is drawn
  bool ShouldEvenRender() const;  // the atlas has a size
  engine::Vec2 TexelSize() const;
  void SetupRenderingData(const Ref<engine::FrameData>& frame);
  int ValidSliceCount() const;  // number of objects that the camera sees

  // What the shader needs to darken the picture by single shadows, with an entry for each object
  // that has one.
  const std::vector<engine::Mat4>& WorldToAtlasUVMatrixArray() const { return worldToAtlasUV_; }
  const std::vector<engine::Mat4>& FrustumLocalToWorldMatrixArray() const { return frustums_; }
  const std::vector<engine::Vec4>& SliceUVOffsetExtendArray() const { return sliceUVs_; }
  // The room that a slice may darken, as a mesh: x and y from -0.5 to 0.5, z from 0 to 1.
  static Ref<engine::Mesh> FrustumCube();

  const PerObjectShadowSettings Settings;
  engine::Vec2i AtlasResolution;
  std::vector<Ref<SliceData>> SliceDataList;  // all slices, free ones too
  std::vector<Ref<SliceData>> ValidList;      // slices with a place, the largest first
  engine::Vec3 mainlightDirection;            // angles of the main light
  std::optional<engine::Color> ShadowColor;   // replaces the material's colour
  bool ShadowColorChanged = false;            // the material doesn't have the colour yet
  BOOST_DESCRIBE_CLASS(PerObjectShadowImpl, (Object),
                       (Settings, AtlasResolution, SliceDataList, ValidList, mainlightDirection,
                        ShadowColor, ShadowColorChanged),
                       (), ())

 private:
  static engine::Box GetObjectBoundsInWorldSpace(
      const std::vector<Ref<engine::Renderer>>& renderers);
  static engine::Mat4 GetWorldToShadowViewMatrix(const engine::Quat& light, engine::Vec3 center);
  Ref<SliceData> Find(int id) const;  // the slice of an object; a free one for id 0
  void UpdateSliceData_BeforeCulling(const Ref<SliceData>& slice, const engine::Quat& light) const;
  void Update_AllSliceOffset();  // packs the slices into the atlas
  void UpdateSliceData_PrepareResolveData();

  bool hadNewRegister_ = false;
  SlicePacking packing_;
  std::vector<engine::Mat4> worldToAtlasUV_, frustums_;
  std::vector<engine::Vec4> sliceUVs_;
};

}  // namespace client
