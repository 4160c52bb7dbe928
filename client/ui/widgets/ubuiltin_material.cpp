#include "client/ui/widgets/ubuiltin_material.h"

#include "client/assets/asset_reference.h"
#include "client/assets/res_manager.h"
#include "engine/frame/loop.h"
#include "engine/graphics/material.h"

namespace client::Vorn::UI {

using engine::Material;

namespace {

struct BuiltinAsset {
  const char* path;
  Ref<Res::AssetReference> reference;
  Ref<Material> material;
};

struct BuiltinAssets {
  BuiltinAsset plain{"UIV2/Material/BuiltIn/UIDefault", none, none};
  BuiltinAsset splitAlpha{"UIV2/Material/BuiltIn/UIDefaultETC1", none, none};
  BuiltinAsset sheet{"UIV2/Material/UIImageAnim", none, none};
};

BuiltinAssets& Assets() {
  static auto& assets = engine::Loop::untilEnd<BuiltinAssets>();
  return assets;
}

Ref<Material> Loaded(BuiltinAsset& asset) {
  if (asset.reference && asset.material) return asset.material;
  if (auto old = std::exchange(asset.reference, none)) old->Release();
  Ref<Res::AssetOperationHandle> handle;
  asset.reference = ResManager::Instance()->LoadSync(asset.path, handle, false, false);
  asset.material = handle ? refCast<Material>(handle->AssetObject()) : none;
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
    if (auto reference = std::exchange(asset->reference, none)) reference->Release();
  }
}

}  // namespace client::Vorn::UI
