// What a frame's drawing costs beside writing the same record by hand.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "client/render/features/enum_feature_mask.h"
#include "client/render/features/fur_render_feature.h"
#include "client/render/features/kcolor_grading_lut_feature.h"
#include "client/render/features/kwrite_depth_render_feature.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/render/shadows/per_object_shadow_helper.h"
#include "client/render/shadows/per_object_shadow_renderer_feature.h"
#include "client/render/shadows/per_object_shadow_resolve_renderer_feature.h"
#include "engine/graphics/camera_settings.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {
namespace {

using namespace Vorn::Rendering;

// Builds a scene of 1000 renderers, cameras, suns and a pipeline, and measures a whole engine step
// over it. Beside that, ByHand rebuilds the record of passes from flat lists. Both benchmarks set
// up the same Scene, whose constructor also runs the first frames, so these stay out of the
// timing. The bare one takes the passes left by those frames as its model and compares its own
// result with them before it measures.
constexpr int renderers = 1000, kinds = 10;  // one kind of them is furry, another one moves
// addKind gives this pass to one shader, and ByHand looks for it both in materials and in the text
// of steps, so all three have to use the same name.
const std::string fur = "FurRendererBase";

// Two cameras that see everything, the one that draws the first one's shadow map, and all features. The
// still scene's shadow stands already.
struct Scene {
  Scene() {
    auto shadow = KMixDirectionShadowFeatureRender::K_Params();
    shadow->shadowCamera = addCamera("shadow");
    shadow->shadowCamera->object()->get<engine::CameraSettings>()->shadowProxy = true;
    shadow->mainCamera = addCamera("first");
    // Takes back the mask that addCamera has just set, so only the other two cameras ask for the
    // mixed shadow.
    addCamera("second")->object()->get<engine::CameraSettings>()->features = 0;
    shadow->MainLight = addSun();
    shadow->DynamicLight = addSun();
    shadow->ConfigDynamicPass = shadow->UseConfigDynamicPass = true;
    for (int kind = 0; kind < kinds; ++kind) addKind(kind);
    usePipeline();
    engine.step();
    // Names repeat in each kind, so ten objects are called "house 1", and the search by name
    // returns one of them.
    for (const auto& hero : {engine::findObject("house 1"), engine::findObject("house 2")}) {
      int id = 0;
      PerObjectShadowHelper::Instance()->RegisterSliceData({hero->get<engine::Renderer>()}, id, 1);
    }
    // FrameDrawnBare reads the passes right after these steps, so they have to come after all the
    // registering above.
    engine.steps(3);
  }

  static Ref<engine::Camera> addCamera(const char* name) {
    Ref<engine::Camera> camera = engine::createObject(name)->add<engine::Camera>();
    // The houses stand at x from -20 to 16 and z from 0 to 99, so from z = -60 all of them lie on
    // the same side of the camera.
    camera->transform()->setPosition({0, 5, -60});
    Ref<engine::CameraSettings> settings = camera->object()->add<engine::CameraSettings>();
    settings->colorGrading = settings->externalShadow = true;
    settings->features = EnumFeatureMask::KMixDirectionShadow;
    return camera;
  }
  static Ref<engine::Light> addSun() {
    Ref<engine::Light> sun = engine::createObject("sun")->add<engine::Light>();
    sun->kind = engine::Light::Kind::Directional;
    sun->shadows = engine::Light::Shadows::Soft;
    sun->transform()->setEulerAngles({50, 30, 0});
    return sun;
  }

  static void usePipeline() {
    auto shadow = New<KMixDirectionShadowFeatureRender>();
    shadow->m_Settings.mix = true;
    // These layers match the renderingLayers that addKind hands out: 1 for the kind that moves, 2
    // for the other nine.
    shadow->m_Settings.StaticShadowLayer = 2;
    shadow->m_Settings.DynamicShadowLayer = 1;
    shadow->m_Settings.CopyDepthShader = shader("CopyDepth");
    auto single = New<Vorn::RenderFeature::PerObjectShadowRendererFeature>();
    single->perObjectShadowSettings.depthMaterial = New<engine::Material>(shader("Depth"));
    auto resolve = New<Vorn::RenderFeature::PerObjectShadowResolveRendererFeature>();
    resolve->perObjectShadowResolveSettings.resolveMat = New<engine::Material>(shader("Resolve"));
    auto grading = New<KColorGradingLutFeature>();
    grading->m_Settings.lutBuilderHdrPS = grading->m_Settings.lutBuilderLdrPS = shader("Builder");
    auto asset = New<engine::PipelineAsset>();
    asset->features = {
        shadow, single, resolve, grading, New<FurRenderFeature>(), New<KWriteDepthRenderFeature>()};
    asset->shadowDistance = 200;
    // The asset is put to use only when its features and shadow distance are complete.
    engine::PipelineAsset::setGraphics(asset);
  }

  // Each call makes a new shader, even for a name used before, so a pass added to one doesn't show
  // up in another.
  static Ref<engine::Shader> shader(const std::string& name) {
    auto made = New<engine::Shader>();
    made->shader = name;
    return made;
  }

  // The 100 renderers of a kind share one mesh and one material, while each kind has a material
  // and shader of its own.
  static void addKind(int kind) {
    auto material = New<engine::Material>(shader("kind " + std::to_string(kind)));
    if (kind == 0) material->shader()->passes.push_back(fur);
    auto mesh = New<engine::Mesh>();
    // Two opposite corners are enough to span a unit cube, and ByHand uses nothing of the mesh but
    // its bounds.
    mesh->vertices = {{-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}};
    for (int i = 0; i < renderers / kinds; ++i) {
      Ref<engine::SceneObject> object = engine::createObject("house " + std::to_string(i));
      // Each kind forms a column along z: kind 0 stands at x = -20, kind 9 at 9 * 4 - 20 = 16,
      // with its houses at z = 0 to 99.
      auto x = static_cast<float>(kind * 4 - 20), z = static_cast<float>(i % 100);
      object->transform()->setPosition({x, 0, z});
      auto renderer = object->add<engine::MeshRenderer>();
      renderer->mesh = mesh;
      renderer->setSharedMaterial(material);
      renderer->renderingLayers = kind == 1 ? 1 : 2;
      // Only the first house of each kind is added, ten in all.
      if (i == 0) KWriteDepthRenderFeature::K_Params()->Add(renderer);
    }
  }

  // As a member it is made before the constructor's body runs, which already creates objects.
  engine::TestEngine engine;
};

void FrameDrawn(benchmark::State& state) {
  Scene scene;
  for (auto _ : state) scene.engine.step(0.01);
}
BENCHMARK(FrameDrawn);

// The same record from plain lists. Things may have moved and cameras turned, so what each of them sees is worked
// out. The rest is copied.
class ByHand {
 public:
  // Flattens the scene once, before timing. The order of Renderer::all() becomes the order of
  // names within a step, and the order of Camera::all() has to be that of the cameras in the
  // model.
  explicit ByHand(const std::vector<engine::DrawnPass>& model) : model_(model) {
    for (const Ref<engine::Renderer>& renderer : engine::Renderer::all()) {
      // The cast relies on Scene adding no renderers but mesh renderers.
      auto mesh = refCast<engine::MeshRenderer>(renderer)->mesh;
      bool furry = renderer->sharedMaterial()->findPass(fur) >= 0;
      bool moves = renderer->renderingLayers == 1;
      things_.push_back(
          {renderer->transform().get(), mesh->bounds(), renderer->name(), furry, moves});
    }
    for (const Ref<engine::Camera>& camera : engine::Camera::all()) {
      views_.push_back(camera->projectionMatrix() * camera->viewMatrix());
    }
  }

  // Walks the model pass by pass. An unnamed pass begins the next camera and replaces the list of
  // seen things, which the named passes after it share. So the model must start with an unnamed
  // pass and have no more of them than there are views.
  std::vector<engine::DrawnPass> write() const {
    std::vector<engine::DrawnPass> passes;
    size_t camera = 0;
    std::vector<const Thing*> seen;
    for (const engine::DrawnPass& like : model_) {
      if (like.name.empty()) seen = see(views_[camera++]);
      passes.push_back({like.camera, like.name, like.targets, 0, {}});
      for (const std::string& step : like.steps) {
        // Only a step that starts with "draw " and has a colon lists things and is put together
        // anew; any other is copied as it stands.
        passes.back().steps.push_back(
            step.starts_with("draw ") && step.find(':') != step.npos ? list(step, seen) : step);
      }
      passes.back().draws = like.draws;
    }
    return passes;
  }

 private:
  // The transform is only pointed to, so its matrix is read afresh in each write and the scene has
  // to outlive this list. The other fields are copies taken once.
  struct Thing {
    const engine::Transform* place;
    engine::Box box;
    std::string name;
    bool furry, moves;
  };

  // Boxes are moved into the world before the test against the frustum. The result keeps the order
  // of things_ and points into it, which works because that list no longer changes after the
  // constructor.
  std::vector<const Thing*> see(const engine::Mat4& view) const {
    std::vector<const Thing*> seen;
    engine::Frustum planes = engine::frustum(view);
    for (const Thing& thing : things_) {
      if (overlaps(planes, transformed(thing.place->localToWorld(), thing.box)))
        seen.push_back(&thing);
    }
    return seen;
  }
  // Keeps the model's text up to the colon and appends the names anew: "draw x: old" with houses 0
  // and 1 becomes "draw x: house 0, house 1". The last comma is dropped at the end; if nothing
  // fits, the colon is dropped instead.
  static std::string list(const std::string& like, const std::vector<const Thing*>& seen) {
    std::string step = like.substr(0, like.find(':') + 1);
    // Both searches see only the text before the colon, so the name of a thing can't switch a
    // filter on.
    bool onlyFur = step.find(fur) != step.npos;
    bool onlyMoving = step.find(engine::Shader::shadowCaster) != step.npos;
    for (const Thing* thing : seen) {
      if ((onlyFur && !thing->furry) || (onlyMoving && !thing->moves)) continue;
      step += ' ';
      step += thing->name;
      step += ',';
    }
    step.pop_back();
    return step;
  }

  std::vector<engine::DrawnPass> model_;
  std::vector<Thing> things_;
  std::vector<engine::Mat4> views_;
};

void FrameDrawnBare(benchmark::State& state) {
  Scene scene;
  std::vector<engine::DrawnPass> record = engine::Rendering::passes();
  ByHand hand(record);
  auto steps = [](const engine::DrawnPass& pass) { return pass.steps; };
  // Only the steps are compared, since write() copies the other fields it fills from the model.
  // After SkipWithError the timed loop makes no rounds, so no return is needed.
  if (!std::ranges::equal(hand.write(), record, {}, steps, steps)) {
    state.SkipWithError("The record by hand isn't the same");
  }
  for (auto _ : state) benchmark::DoNotOptimize(hand.write());
}
BENCHMARK(FrameDrawnBare);

}  // namespace
}  // namespace client
