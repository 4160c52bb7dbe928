/*
 * Checks how named shader values are stored and read back, how a material finds its shader and
 * textures in a bundle, and when a renderer swaps a shared material for its own copy. Values and
 * blocks are copied, while materials are held by reference, so the tests tell copies apart by
 * comparing references.
 */
#include "engine/graphics/material.h"

#include <gtest/gtest.h>

#include "engine/assets/bundle.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

using MaterialTest = EngineTest;

TEST_F(MaterialTest, ValuesReadAsTheirKinOrAsNothing) {
  ShaderValues values;
  values.set("_Number", 3);
  values.set("_Color", Color{1, 0.5f, 0, 1});
  EXPECT_EQ(values.get<float>("_Number"), 3);
  EXPECT_EQ(values.get<Vec4>("_Color"), Vec4(1, 0.5f, 0, 1));
  // A value of another kin reads as zero and an unknown name as none; neither throws.
  EXPECT_EQ(values.get<int>("_Color"), 0);
  EXPECT_EQ(values.get<Ref<Texture>>("_Never"), none);
  values.set("_Number", 0.25f);
  EXPECT_EQ(values.get<float>("_Number"), 0.25f);
}

TEST_F(MaterialTest, IsStoredWithItsShaderAndValues) {
  // The files refer to each other by name without the ending: "sea" finds sea.asset.
  std::vector<Bundle::Source> files{
      {"sea.asset",
       toBytes(R"({"class": "Shader", "shader": "City/Sea", "properties": ["_Depth"]})")},
      {"map.asset", toBytes(R"({"class": "Texture", "width": 4})")},
      {"water.asset", toBytes(R"({"class": "Material", "shader": "sea", "keywords": ["_WAVES"],
        "values": [{"name": "_Depth", "number": 2}, {"name": "_MainTex", "texture": "map"}]})")}};
  Ref<Material> water = Bundle::open(Bundle::pack(files))->load<Material>("water");
  ASSERT_TRUE(water);
  EXPECT_EQ(water->shader()->name(), "City/Sea");
  EXPECT_EQ(water->queue(), 2000);
  EXPECT_TRUE(water->keyword("_WAVES"));
  EXPECT_EQ(water->get<float>("_Depth"), 2);
  EXPECT_EQ(water->mainTexture()->width, 4);
  EXPECT_TRUE(water->has("_Depth"));
  EXPECT_FALSE(water->has("_ReflectionMap"));
}

TEST_F(MaterialTest, ARendererCopiesItsMaterialAtTheFirstReadOnly) {
  auto shader = New<Shader>();
  shader->queue = 2450;
  auto shared = New<Material>(shader);
  shared->set("_Depth", 2);
  Ref<MeshRenderer> renderer = createObject("wall")->add<MeshRenderer>();
  EXPECT_EQ(renderer->material(), none);
  renderer->setSharedMaterial(shared);
  // The first read puts the copy in place of the shared material, so sharedMaterial() returns the
  // copy from here on.
  Ref<Material> own = renderer->material();
  EXPECT_NE(own, shared);
  EXPECT_EQ(own->get<int>("_Depth"), 2);
  EXPECT_EQ(renderer->material(), own);
  EXPECT_EQ(renderer->sharedMaterial(), own);
  own->setQueue(3000);
  // Setting a shader, even the same one, replaces the material's own queue 3000 with the shader's
  // 2450.
  own->setShader(shader);
  EXPECT_EQ(own->queue(), 2450);
  renderer->setSharedMaterial(shared);
  EXPECT_EQ(renderer->sharedMaterial(), shared);
  // The old copy is still held here, so a new one can't have its address and the comparison means
  // something.
  EXPECT_NE(renderer->material(), own);
}

TEST_F(MaterialTest, ABlockIsCopiedInAndOut) {
  Ref<MeshRenderer> renderer = createObject("wall")->add<MeshRenderer>();
  PropertyBlock block;
  block.set("_Progress", 0.5f);
  renderer->setBlock(block);
  block.set("_Progress", 1.f);
  PropertyBlock read;
  renderer->getBlock(read);
  EXPECT_EQ(read.get<float>("_Progress"), 0.5f);
}

}  // namespace
}  // namespace engine
