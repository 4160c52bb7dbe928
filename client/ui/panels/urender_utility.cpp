/*
 * Hands out textures to draw into, either temporary ones, which take their smoothing from the
 * game's quality settings, or new ones built from a description. No record is kept of either, so
 * the caller must hold on to the texture.
 */
#include "client/ui/panels/urender_utility.h"

#include "client/render/quality/game_quality.h"

namespace client {

Ref<engine::RenderTexture> URenderUtility::GetTemporary(int width, int hight, int depth,
                                                        Format format) {
  LUA_STATIC(URenderUtility, GetTemporary, width, hight, depth, format);
  return engine::RenderTexture::temporary({width, hight}, depth, format,
                                          GameQuality::RenderTextureAA);
}

void URenderUtility::ReleaseTemporary(const Ref<engine::RenderTexture>& texture) {
  LUA_STATIC(URenderUtility, ReleaseTemporary, texture);
  engine::release(texture);
}

Ref<engine::RenderTexture> URenderUtility::GetRenderTexture(int width, int hight, int depth,
                                                            Format format) {
  LUA_STATIC(URenderUtility, GetRenderTexture, width, hight, depth, format);
  // Unlike GetTemporary, this passes on no smoothing setting and doesn't ask for a temporary
  // texture.
  return New<engine::RenderTexture>(
      engine::RenderTexture::Description{{width, hight}, depth, format});
}

}  // namespace client
