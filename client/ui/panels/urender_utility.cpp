#include "client/ui/panels/urender_utility.h"

namespace client {

Ref<engine::RenderTexture> URenderUtility::GetRenderTexture(int width, int hight, int depth,
                                                            engine::RenderTexture::Format format) {
  LUA_STATIC(URenderUtility, GetRenderTexture, width, hight, depth, format);
  return New<engine::RenderTexture>(
      engine::RenderTexture::Description{{width, hight}, depth, format});
}

}  // namespace client
