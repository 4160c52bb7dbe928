/*
 * Holds plain records that nest, with no logic beyond default values. MeshDetail entries gather in
 * a MeshInfo, which stands beside a TextureInfo in the record of one model; the quality record
 * extends that one, and the level-of-detail record stands apart. Each type names its members a
 * second time for Boost.Describe, which sees only what is listed there, so a field that is added,
 * renamed or removed must change in both places.
 */
#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/assets/template.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/renderer.h"

namespace client {

// The vocabulary of the build's model analysis, and what it notes about each model. The running client
// reads none of it; stored analyses load with these classes.
class AnalysizeDefine : public Object {
 public:
  AnalysizeDefine();

  enum ShowType : int { Models = 0, Textures = 1, DeviceConfig = 2, Preview = 3 };
  // A value missing from this list would still compile but be unknown to code that goes by the
  // description.
  BOOST_DESCRIBE_NESTED_ENUM(ShowType, Models, Textures, DeviceConfig, Preview)

  struct MeshDetail {
    Ref<engine::Mesh> ShareMesh;
    bool IsSkinMesh = false;
    std::vector<Ref<engine::Asset>> RenderMats;
    // Held weakly, unlike the mesh and materials above, so this record does not keep the renderer
    // alive.
    Weak<engine::Renderer> Renderer;
    BOOST_DESCRIBE_CLASS(MeshDetail, (), (ShareMesh, IsSkinMesh, RenderMats, Renderer), (), ())
  };
  struct MeshInfo {
    int32_t Tris = 0, verts = 0;
    bool IsColorProperty = false, IsOtherUVProperty = false, IsNormalProperty = false,
         IsTangentProperty = false;
    int64_t MemorySize = 0;  // memory of the meshes in bytes
    // Starts as false even though a new record has no meshes, so whoever fills the record has to
    // set it; it does not follow from Meshes.
    bool IsEmpty = false;
    std::vector<MeshDetail> Meshes;
    BOOST_DESCRIBE_CLASS(MeshInfo, (),
                         (Tris, verts, IsColorProperty, IsOtherUVProperty, IsNormalProperty,
                          IsTangentProperty, MemorySize, IsEmpty, Meshes),
                         (), ())
  };
  struct TextureInfo {
    std::vector<Ref<engine::Asset>> Textures;
    int64_t MemorySize = 0;  // memory of the textures in bytes
    bool IsEmpty = false;
    BOOST_DESCRIBE_CLASS(TextureInfo, (), (Textures, MemorySize, IsEmpty), (), ())
  };
  struct ResData {
    int32_t ID = 0;
    std::string path;
    BOOST_DESCRIBE_CLASS(ResData, (), (ID, path), (), ())
  };
  // Has the same fields as ResData but is a separate type, so neither converts to the other.
  struct ResStruct {
    int32_t ID = 0;
    std::string path;
    BOOST_DESCRIBE_CLASS(ResStruct, (), (ID, path), (), ())
  };
  struct ModelInfos {
    Ref<engine::Template> Prefab;
    // The field bears its type's name, so the type is written with the outer class in front.
    // Inside this struct the short name now means the field.
    AnalysizeDefine::MeshInfo MeshInfo;
    AnalysizeDefine::TextureInfo TextureInfo;
    BOOST_DESCRIBE_CLASS(ModelInfos, (), (Prefab, MeshInfo, TextureInfo), (), ())
  };
  // The description names ModelInfos as the base, through which the inherited fields are reached;
  // they are not listed again.
  struct QualityModelAssetInfos : ModelInfos {
    Ref<engine::Template> PrefabInstance, DefaultPrefab;
    AnalysizeDefine::MeshInfo DefaultMeshInfo;
    BOOST_DESCRIBE_CLASS(QualityModelAssetInfos, (ModelInfos),
                         (PrefabInstance, DefaultPrefab, DefaultMeshInfo), (), ())
  };
  struct LodAssetInfos {
    Ref<engine::Template> DefaultPrefab;
    std::vector<Ref<engine::Template>> LodPrefabs;
    BOOST_DESCRIBE_CLASS(LodAssetInfos, (), (DefaultPrefab, LodPrefabs), (), ())
  };

  static constexpr const char* AndroidPlatform = "Android";
  static constexpr const char* IphonePlatform = "iPhone";
  static constexpr const char* Standalone = "Standalone";
  // An ordinary member, so each object has its own list and can change it, while the names above
  // are shared constants. Standalone is not in it by default.
  std::vector<std::string> Platforms{AndroidPlatform, IphonePlatform};

  // clang-format off
  // Resources that the analysis of level-of-detail textures and meshes leaves out.
  static inline const std::vector<std::string> IgnoreLODTex{
      "water", "terrain", "hero", "matcap", "cubmap", "generaltex", "gfx", "decal", "road",
      "sim", "p5001_plant", "p0009_plant_01", "0001_plant", "p0010_outside", "p5002_plant",
      "p0001_parterre", "p1010_insideland", "p3001_outside", "p0000_baseadorn", "p8001_outside",
      "p2011_outside", "p0004_outside", "sf_tidaichengbao_lv", "sf_tidaichengbao_lan",
      "sf_tidaichengbao_hui", "sf_tidaiyaosai_hui", "sf_tidaiyaosai_lan", "sf_tidaiyaosai_lv",
      "sf_tidaibing_hui", "plianmengchengbao_bai", "ptubiaomoxing_guantou_hong",
      "ptubiaomoxing_guantou_huang", "ptubiaomoxing_guantou_lan", "p9001_building"};
  // A copy made at start-up, so it must stay below the list it is made from. An entry added above
  // counts for meshes too. The list for quality levels below is written out separately and lacks
  // matcap, cubmap, generaltex and road, so a change meant for both has to be made twice.
  static inline const std::vector<std::string> IgnoreLODMesh = IgnoreLODTex;
  // Resources that the analysis of textures for the quality levels leaves out.
  static inline const std::vector<std::string> IgnoreQTTex{
      "water", "terrain", "hero", "gfx", "decal", "sim", "p5001_plant", "p0009_plant_01",
      "0001_plant", "p0010_outside", "p5002_plant", "p0001_parterre", "p1010_insideland",
      "p3001_outside", "p0000_baseadorn", "p8001_outside", "p2011_outside", "p0004_outside",
      "sf_tidaichengbao_lv", "sf_tidaichengbao_lan", "sf_tidaichengbao_hui",
      "sf_tidaiyaosai_hui", "sf_tidaiyaosai_lan", "sf_tidaiyaosai_lv", "sf_tidaibing_hui",
      "plianmengchengbao_bai", "ptubiaomoxing_guantou_hong", "ptubiaomoxing_guantou_huang",
      "ptubiaomoxing_guantou_lan", "p9001_building"};
  // clang-format on
  BOOST_DESCRIBE_CLASS(AnalysizeDefine, (Object),
                       (AndroidPlatform, IphonePlatform, Standalone, Platforms, IgnoreLODTex,
                        IgnoreLODMesh, IgnoreQTTex),
                       (), ())
};

}  // namespace client
