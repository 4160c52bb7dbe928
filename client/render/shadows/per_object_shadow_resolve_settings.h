#pragma once
#include "client/core/object.h"
#include "engine/graphics/material.h"
#include "engine/graphics/render_texture.h"
#include "engine/pipeline/draw_event.h"

namespace client::Vorn::RenderFeature {

// How the shadows of single objects come into the picture. Stored with the feature.
struct PerObjectShadowResolveSettings {
  engine::DrawEvent renderPassEvent = engine::DrawEvent::BeforeTransparents;
  Ref<engine::Material> resolveMat;
  // Instead of the camera's picture a texture is darkened, "_ScreenSpaceShadowMap", for later passes.
  bool resolveToRenderTexture = false;
  engine::RenderTexture::Format renderTextureFormat = engine::RenderTexture::Format::Red;
};
BOOST_DESCRIBE_STRUCT(PerObjectShadowResolveSettings, (),
                      (renderPassEvent, resolveMat, resolveToRenderTexture, renderTextureFormat))

}  // namespace client::Vorn::RenderFeature
