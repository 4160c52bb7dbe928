#pragma once
#include "client/core/object.h"
#include "engine/graphics/material.h"
#include "engine/graphics/render_texture.h"
#include "engine/pipeline/draw_event.h"

namespace client::Vorn::RenderFeature {

// How the shadows of single objects come into the picture. Stored with the render feature.
struct PerObjectShadowResolveSettings {
  engine::DrawEvent renderPassEvent = engine::DrawEvent::BeforeTransparents;
  Ref<engine::Material> resolveMat;
  // Darkens the texture "_ScreenSpaceShadowMap" for later passes, instead of the camera's picture.
  bool resolveToRenderTexture = false;
  engine::RenderTexture::Format renderTextureFormat = engine::RenderTexture::Format::Red;
};
BOOST_DESCRIBE_STRUCT(PerObjectShadowResolveSettings, (),
                      (renderPassEvent, resolveMat, resolveToRenderTexture, renderTextureFormat))

}  // namespace client::Vorn::RenderFeature
