// What a picture of a busy frame costs, beside filling the same triangles in plain loops and encoding them.
#include <benchmark/benchmark.h>

#include "engine/device/device.h"
#include "engine/graphics/quad.h"
#include "engine/graphics/renderer.h"
#include "engine/painting/painting.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"
#include "engine/ui/text.h"

namespace engine {
namespace {

// Paints 2500 cones on a wide ground, once through the engine and once with a small rasteriser,
// and writes each picture as a PNG in both cases. Both benchmarks build the same Scene. The
// engine's version hands its picture to a callback, while the bare one takes the camera and the
// renderers that Scene has left in the engine and fills a BarePicture. There a triangle goes from
// the model to the world, on to the screen, and row by row into the pixels, where the greater
// nearness wins.
constexpr int side = 50;       // models in a row, and rows of them
constexpr int triangles = 60;  // of each model

Ref<Mesh> fan() {
  auto mesh = New<Mesh>();
  mesh->vertices.push_back({0, 1, 0});
  for (int i = 0; i < triangles; ++i) {
    float angle = static_cast<float>(i) * 360 / triangles * degreesToRadians;
    mesh->vertices.push_back({std::sin(angle) / 2, 0, std::cos(angle) / 2});
    // Index 0 is the tip, and the rim has 1 to 60. The remainder closes the ring: i = 59 gives 0,
    // 60, 1.
    mesh->triangles.insert(mesh->triangles.end(), {0, i + 1, (i + 1) % triangles + 1});
  }
  return mesh;
}

struct Scene {
  Scene() {
    auto shader = New<Shader>();
    shader->passes = {Shader::surface};
    auto stone = New<Material>(shader);
    Ref<Camera> camera = createObject("camera")->add<Camera>();
    camera->transform()->setPosition({side / 2.f, 15, -15});
    camera->transform()->setEulerAngles({35, 0, 0});
    Ref<SceneObject> ground = createQuad("ground");
    ground->transform()->setEulerAngles({90, 0, 0});
    ground->transform()->setLocalScale({1000, 1000, 1});
    ground->get<MeshRenderer>()->setSharedMaterial(stone);
    Ref<Mesh> mesh = fan();
    for (int i = 0; i < side * side; ++i) {
      auto model = createObject("model")->add<MeshRenderer>();
      model->transform()->setPosition(
          {static_cast<float>(i % side), 0, static_cast<float>(i / side)});
      model->mesh = mesh;
      model->setSharedMaterial(stone);
    }
    Ref<SceneObject> screen = createObject("screen");
    screen->add<Canvas>();
    auto text = createObject("text", screen)->add<TextView>();
    text->transform()->setSizeDelta({1900, 1000});
    text->setText(std::string(500, 'a'));
    engine.step();
  }

  TestEngine engine;
};

void PicturePainted(benchmark::State& state) {
  Scene scene;
  for (auto _ : state) {
    Painting::next(
        [](const Picture& picture) { benchmark::DoNotOptimize(writePng(picture, true)); });
    scene.engine.step(0.01);
  }
}
BENCHMARK(PicturePainted)->Unit(benchmark::kMillisecond);

// A picture as plain as can be: triangles of one colour, which hide what is farther away.
struct BarePicture {
  // The length of nearest is taken from pixels, so pixels must stay declared before it. Nearness
  // is 1 / w, so the zeros it starts with mean infinitely far.
  explicit BarePicture(const Vec2i& size)
      : pixels{size, std::vector<Color32>(static_cast<size_t>(size.x) * size.y)},
        nearest(pixels.pixels.size()) {}

  // Corners on the screen, with their nearness.
  void fill(const Vec3& a, const Vec3& b, const Vec3& c, const Color32& color) {
    // Rounds so that a pixel belongs to a span if its middle does: 2.3 to 4.6 becomes 2 up to but
    // not including 5, with middles from 2.5 to 4.5. The clamp cuts off what lies outside the
    // picture.
    auto within = [](float value, int most) { return std::clamp(toInt(value + 0.5f), 0, most); };
    const Vec2i size = pixels.size;
    const Vec3 across = cross(b - a, c - a);  // of the plane in which the nearness changes
    const int top = within(std::max({a.y, b.y, c.y}), size.y);
    for (int y = within(std::min({a.y, b.y, c.y}), size.y); y < top; ++y) {
      const float middle = static_cast<float>(y) + 0.5f;
      float left = 1e9f, right = -1e9f;
      for (auto [from, to] : {std::pair(&a, &b), std::pair(&b, &c), std::pair(&c, &a)}) {
        // Only an edge with its ends on different sides of the middle line is crossed. Level edges
        // drop out here, so the division below never has a zero under it.
        if ((from->y <= middle) == (to->y <= middle)) continue;
        const float x = from->x + (middle - from->y) / (to->y - from->y) * (to->x - from->x);
        left = std::min(left, x), right = std::max(right, x);
      }
      const int end = within(right, size.x), first = within(left, size.x);
      // The change of nearness from one pixel to the next; it is constant because 1 / w is linear
      // on the screen. Corners (0, 0, 1), (10, 0, 2) and (0, 10, 1) give across = (-10, 0, 100)
      // and a step of 0.1.
      const float step = -across.x / across.z;
      float near = a.z - ((middle - a.y) * across.y) / across.z +
                   (static_cast<float>(first) + 0.5f - a.x) * step;
      for (int x = first; x < end; ++x, near += step) {
        const size_t i = static_cast<size_t>(y) * size.x + x;
        if (near < nearest[i]) continue;
        nearest[i] = near;
        pixels.pixels[i] = color;
      }
    }
  }

  Picture pixels;
  std::vector<float> nearest;
};

// Each triangle of the models in the light that its side gets, over as much of the ground as is seen. Text and smooth
// edges are left out.
void PicturePaintedBare(benchmark::State& state) {
  Scene scene;
  const Vec2i size = device().screen;
  const Ref<Camera> camera = Camera::all().front();
  const Mat4 view = camera->projectionMatrix() * camera->viewMatrix();
  const Vec3 toSun = normalized(Vec3{1, 2, -1});
  std::vector<Vec3> places, corners;
  for (auto _ : state) {
    BarePicture picture(size);
    auto see = [&](const Vec3& place) {
      const Vec4 seen = view * Vec4{place.x, place.y, place.z, 1};
      return Vec3{(seen.x / seen.w + 1) / 2 * static_cast<float>(size.x),
                  (seen.y / seen.w + 1) / 2 * static_cast<float>(size.y), 1 / seen.w};
    };
    // Nothing in fill clips at the camera, so the ground has to begin in front of it: at z = -10,
    // with the camera at z = -15.
    constexpr float left = -475, right = 525, front = -10, back = 500;
    const Vec3 ground[] = {see({left, 0, front}), see({right, 0, front}), see({right, 0, back}),
                           see({left, 0, back})};
    picture.fill(ground[0], ground[1], ground[2], {255, 255, 255, 255});
    picture.fill(ground[0], ground[2], ground[3], {255, 255, 255, 255});
    for (const Ref<Renderer>& renderer : Renderer::all()) {
      const Mesh& mesh = *refCast<MeshRenderer>(renderer)->mesh;
      // The list holds three indices for each triangle, so a cone has 180 and passes. A quad of
      // two triangles has 6 and is left out, as the ground is filled above.
      if (mesh.triangles.size() < triangles) continue;
      const Mat4 place = renderer->transform()->localToWorld();
      places.clear(), corners.clear();
      for (const Vec3& vertex : mesh.vertices) {
        places.push_back(transformPoint(place, vertex));
        corners.push_back(see(places.back()));
      }
      for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
        const int a = mesh.triangles[i], b = mesh.triangles[i + 1], c = mesh.triangles[i + 2];
        const Vec3 side = normalized(cross(places[b] - places[a], places[c] - places[a]));
        // The absolute value makes the winding of a triangle irrelevant and keeps the result
        // within 155 to 255, which fits a byte; a product of 0.5 gives 205.
        const auto light = static_cast<uint8_t>(155 + 100 * std::abs(dot(side, toSun)));
        picture.fill(corners[a], corners[b], corners[c], {light, light, light, 255});
      }
    }
    benchmark::DoNotOptimize(writePng(picture.pixels, true));
  }
}
BENCHMARK(PicturePaintedBare)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
