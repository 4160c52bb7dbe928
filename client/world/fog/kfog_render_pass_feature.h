/*
 * Ties a shader from the settings to one reusable pass, which create builds and addPasses queues
 * according to the settings of the camera being drawn.
 */
#pragma once
#include "client/core/object.h"
#include "engine/graphics/shader.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

// Draws fog over the whole picture of cameras that ask for it.
class KFogRenderPassFeature final : public engine::RenderFeature {
 public:
  struct Settings {
    Ref<engine::Shader> screenSpaceShader;
    BOOST_DESCRIBE_CLASS(Settings, (), (screenSpaceShader), (), ())
  };

  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;

  class ScreenSpaceFogPass;

  Settings m_Settings;
  BOOST_DESCRIBE_CLASS(KFogRenderPassFeature, (engine::RenderFeature), (m_Settings), (), ())

 private:
  // Empty until create has run, so that has to come before addPasses.
  Ref<engine::RenderPass> pass_;
};

}  // namespace client::Vorn::Rendering
