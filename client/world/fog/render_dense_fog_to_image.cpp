/*
 * Points the material of a UI image at a square of the fog mask. wake finds the image and its
 * material, and RefershFogArena hands the square over, calling wake itself when that hasn't
 * happened.
 */
#include "client/world/fog/render_dense_fog_to_image.h"

#include "client/world/fog/bigworld_fog_manager.h"
#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client {

void RenderDenseFogToImage::wake() {
  LUA_METHOD(wake);
  image = object()->get<engine::RawImage>();
  UIDenseFogMat = image ? image->material() : none;
}

void RenderDenseFogToImage::RefershFogArena(int startPosX, int startPosY, int fogSize) {
  LUA_METHOD(RefershFogArena, startPosX, startPosY, fogSize);
  if (!image) wake();  // the image's screen may never have shown
  if (!UIDenseFogMat) return;
  Ref<BigworldFogManager> fog = BigworldFogManager::Instance();
  // The caller counts in the server's grid, which begins at an offset within the mask.
  engine::Vec2i first = engine::Vec2i{startPosX, startPosY} + fog->ServerFogOffset();
  UIDenseFogMat->set(
      "_MaskPos", engine::Vec4{static_cast<float>(first.x), static_cast<float>(first.y),
                               static_cast<float>(fogSize), static_cast<float>(fog->FogSize().x)});
}

REGISTER_TYPE(RenderDenseFogToImage);

}  // namespace client
