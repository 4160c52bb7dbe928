/*
 * Holds what the shadow passes and the rest of the client share about the main light's shadow, and
 * runs the objects that want to draw after it.
 */
#include "client/render/shadows/kmix_direction_shadow_params.h"

#include <algorithm>

#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "engine/base/log.h"

namespace client::Vorn::Rendering {

// The lights are held weakly and may be gone, so the wish in `mix` isn't enough by itself.
bool KMixDirectionShadowParams::Mix() const {
  LUA_METHOD(Mix);
  return mix && MainLight && DynamicLight;
}

bool KMixDirectionShadowParams::VailidDynamicPass() const {
  LUA_METHOD(VailidDynamicPass);
  return DrawsMoving() && UseConfigDynamicPass;
}

// Releases the maps through the feature, if that still exists. The still scene then counts as
// lacking its map and is drawn again.
void KMixDirectionShadowParams::Clear() {
  LUA_METHOD(Clear);
  if (feature) feature->Cleanup();
}

int KMixDirectionShadowParams::NewID() {
  LUA_METHOD(NewID);
  return renderID++;
}

int KMixDirectionShadowParams::RegisterRender(const Ref<IAfterCasterShaodow>& render) {
  LUA_METHOD(RegisterRender, render);
  if (std::ranges::count(renders, render) == 0) renders.push_back(render);
  return NewID();
}

// Goes by the object, not by an id. One call is enough, however often the object was registered.
void KMixDirectionShadowParams::UnRegisterRender(const Ref<IAfterCasterShaodow>& render) {
  LUA_METHOD(UnRegisterRender, render);
  std::erase(renders, render);
}

void KMixDirectionShadowParams::Execute(const Ref<engine::DrawContext>& context,
                                        const Ref<engine::FrameData>& frame) const {
  LUA_METHOD(Execute, context, frame);
  // The list is copied, since an object may leave it while it draws.
  std::vector<Ref<IAfterCasterShaodow>> running = renders;
  // An object that leaves the list during this loop still gets its turn, and the copy keeps it
  // alive until then. One that joins has to wait for the next Execute.
  for (const Ref<IAfterCasterShaodow>& render : running) {
    engine::guarded("a render after the shadow", [&] { render->Execute(context, frame); });
  }
}

}  // namespace client::Vorn::Rendering
