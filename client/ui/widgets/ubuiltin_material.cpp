/*
 * Hands out three shared materials, each loaded on the first call for it and kept for later calls.
 * The getters differ only in the entry that they pass on. Unloading releases the holders, and a
 * getter called after that loads its material again.
 */
#include "client/ui/widgets/ubuiltin_material.h"

#include "client/assets/held_asset.h"
#include "engine/frame/loop.h"
#include "engine/graphics/material.h"

namespace client::Vorn::UI {

using engine::Material;

namespace {

struct BuiltinAsset {
  const char* path;
  HeldAsset held;
  Ref<Material> material;
};

struct BuiltinAssets {
  BuiltinAsset plain{"UIV2/Material/BuiltIn/UIDefault", {}, none};
  BuiltinAsset splitAlpha{"UIV2/Material/BuiltIn/UIDefaultETC1", {}, none};
  BuiltinAsset sheet{"UIV2/Material/UIImageAnim", {}, none};
};

BuiltinAssets& Assets() {
  static auto& assets = engine::Loop::untilEnd<BuiltinAssets>();
  return assets;
}

Ref<Material> Loaded(BuiltinAsset& asset) {
  // Both must be there: after an unload the material is still set while its holder is empty, and
  // the holder decides that it is loaded anew. The load blocks, so the caller gets the material
  // from the same call.
  if (!asset.held || !asset.material) asset.material = asset.held.LoadNow<Material>(asset.path);
  return asset.material;
}

}  // namespace

Ref<Material> UBuiltinMaterial::defaultBuiltinGraphicMaterial() {
  LUA_STATIC_GET(UBuiltinMaterial, defaultBuiltinGraphicMaterial);
  return Loaded(Assets().plain);
}

Ref<Material> UBuiltinMaterial::defaultBuiltinETC1GraphicMaterial() {
  LUA_STATIC_GET(UBuiltinMaterial, defaultBuiltinETC1GraphicMaterial);
  return Loaded(Assets().splitAlpha);
}

Ref<Material> UBuiltinMaterial::animBuiltinGraphicMaterial() {
  LUA_STATIC_GET(UBuiltinMaterial, animBuiltinGraphicMaterial);
  return Loaded(Assets().sheet);
}

void UBuiltinMaterial::UnLoadBuiltinMaterials() {
  LUA_STATIC(UBuiltinMaterial, UnLoadBuiltinMaterials);
  for (BuiltinAsset* asset : {&Assets().plain, &Assets().splitAlpha, &Assets().sheet}) {
    asset->held.Release();
  }
}

}  // namespace client::Vorn::UI
