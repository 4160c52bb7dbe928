// Texts that fit themselves, beside their measurements alone, and meshes of images, beside bare writes of
// the same vertices.
#include <benchmark/benchmark.h>

#include "client/ui/widgets/uimage.h"
#include "client/ui/widgets/umirror_mesh.h"
#include "client/ui/widgets/utext.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace {

using client::Vorn::UI::UImage;
using client::Vorn::UI::UText;
using client::Vorn::UI::Effects::UMirrorMesh;
using engine::Ref;

// Holds a test engine and one canvas object, on which parts of 200 by 100 are placed; the engine
// is declared first, so it exists when the canvas object is created. The benchmarks that use it
// add the Canvas component themselves, place their parts and step once before the timed loop. Then
// they change or mark the parts and have updateAllCanvases do the work. The bare variants measure
// texts directly or copy finished vertices.
struct Screen {
  template <class T>
  Ref<T> place() {
    Ref<engine::SceneObject> object = engine::createObject("part", canvas);
    Ref<T> component = object->add<T>();
    object->transform()->setSizeDelta({200, 100});
    return component;
  }
  engine::TestEngine engine;
  Ref<engine::SceneObject> canvas = engine::createObject("canvas");
};

// Texts

constexpr int texts = 1000;
const std::string sentences[] = {
    "The archers reach the northern gate before the night falls. Send them food, or they turn "
    "back.",
    "Your city has grown: the market sells wood and stone again, and four more houses have room."};

void ChangedTextsFitThemselves(benchmark::State& state) {
  Screen screen;
  screen.canvas->add<engine::Canvas>();
  std::vector<Ref<UText>> all;
  for (int i = 0; i < texts; ++i) {
    all.push_back(screen.place<UText>());
    all.back()->horizontalFit(UText::FitMode::PreferredSize);
    all.back()->verticalFit(UText::FitMode::PreferredSize);
  }
  screen.engine.step();
  int round = 0;
  for (auto _ : state) {
    // The rounds take the sentences in turn, the second one first, so no setText repeats the text
    // that is already there.
    const std::string& sentence = sentences[++round % 2];
    for (const auto& text : all) text->setText(sentence);
    engine::updateAllCanvases();
  }
}
BENCHMARK(ChangedTextsFitThemselves)->Unit(benchmark::kMicrosecond);

// Their width on one line, and their height at that width.
void ChangedTextsFitThemselvesBare(benchmark::State& state) {
  int round = 0;
  for (auto _ : state) {
    const std::string& sentence = sentences[++round % 2];
    for (int i = 0; i < texts; ++i) {
      // Two measurements for each text, so 2,000 a round; the height depends on the width found
      // first.
      float width = engine::measureText(sentence, 36).x;
      benchmark::DoNotOptimize(engine::measureText(sentence, 36, width));
    }
  }
}
BENCHMARK(ChangedTextsFitThemselvesBare)->Unit(benchmark::kMicrosecond);

// Images

constexpr int images = 500;

std::vector<Ref<UImage>> grayMirroredFrames(Screen& screen) {
  screen.canvas->add<engine::Canvas>();
  Ref<engine::Sprite> frame = engine::New<engine::Sprite>();
  frame->rect = {0, 0, 60, 60};
  // Borders of 20 leave a middle of 20 by 20, so the sliced sprite has all nine pieces.
  frame->border = {20, 20, 20, 20};
  std::vector<Ref<UImage>> all;
  for (int i = 0; i < images; ++i) {
    all.push_back(screen.place<UImage>());
    all.back()->setSprite(frame);
    all.back()->setType(engine::Image::Type::Sliced);
    all.back()->SetGray(true);
    all.back()->object()->add<UMirrorMesh>();
  }
  // This step builds the first meshes, whose vertices the bare variant reads.
  screen.engine.step();
  return all;
}

void MeshesOfGrayMirroredFrames(benchmark::State& state) {
  Screen screen;
  auto all = grayMirroredFrames(screen);
  for (auto _ : state) {
    // The images themselves don't change, so without the mark there would be nothing to rebuild.
    for (const auto& image : all) image->markVertices();
    engine::updateAllCanvases();
  }
}
BENCHMARK(MeshesOfGrayMirroredFrames)->Unit(benchmark::kMicrosecond);

void MeshesOfGrayMirroredFramesBare(benchmark::State& state) {
  Screen screen;
  auto all = grayMirroredFrames(screen);
  std::vector<engine::VertexHelper> written(images);
  for (auto _ : state) {
    for (int i = 0; i < images; ++i) {
      written[i].clear();
      for (const engine::UiVertex& vertex : all[i]->mesh().vertices()) written[i].add(vertex);
      // Takes the vertices by threes: 6 give (0, 1, 2) and (3, 4, 5), and one or two left over
      // give no triangle.
      for (int k = 0; k + 2 < written[i].vertexCount(); k += 3) {
        written[i].addTriangle(k, k + 1, k + 2);
      }
    }
    // Makes the compiler treat the written vertices as read, so that the writes are kept.
    benchmark::ClobberMemory();
  }
}
BENCHMARK(MeshesOfGrayMirroredFramesBare)->Unit(benchmark::kMicrosecond);

}  // namespace
