#include "client/render/shadows/kmix_direction_shadow_params.h"

#include <algorithm>

#include "engine/base/log.h"

namespace client::Vorn::Rendering {

int KMixDirectionShadowParams::RegisterRender(const Ref<IAfterCasterShaodow>& render) {
  if (std::ranges::count(renders, render) == 0) renders.push_back(render);
  return NewID();
}

void KMixDirectionShadowParams::UnRegisterRender(const Ref<IAfterCasterShaodow>& render) {
  std::erase(renders, render);
}

void KMixDirectionShadowParams::Execute(const Ref<engine::DrawContext>& context,
                                        const Ref<engine::FrameData>& frame) const {
  std::vector<Ref<IAfterCasterShaodow>> running = renders;  // one may leave the list
  for (const Ref<IAfterCasterShaodow>& render : running) {
    engine::guarded("a render after the shadow", [&] { render->Execute(context, frame); });
  }
}

}  // namespace client::Vorn::Rendering
