/*
 * Collects requests for pictures and keeps the sheets on which a frame is painted. beginFrame()
 * makes the screen's sheet, sheetOf() hands out sheets while the frame is drawn, and endFrame()
 * lays the user interface on top and answers the requests. The calls have to come in this order,
 * as the screen's sheet exists just between beginFrame() and endFrame().
 */
#include "engine/painting/painting.h"

#include <algorithm>

#include "engine/base/file.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/render_texture.h"
#include "engine/painting/interface_painter.h"
#include "engine/painting/sheet.h"

namespace engine {
namespace {

struct Drawn {
  // Weak, so that a painting doesn't keep its texture alive; beginFrame() drops the entries whose
  // texture is gone.
  Weak<RenderTexture> texture;
  std::shared_ptr<Sheet> sheet;
};

struct State {
  bool isOn = false;
  std::vector<std::function<void(const Picture&)>> asked;
  std::shared_ptr<Sheet> screen;  // the screen's sheet, only while it is painted
  std::map<int, Drawn> textures;  // painted textures by their ids
};

State& state() {
  static State& state = Loop::untilEnd<State>();
  return state;
}

}  // namespace

void Painting::next(std::function<void(const Picture&)> then) {
  begin();
  state().asked.push_back(std::move(then));
}

void Painting::save(const std::string& file) {
  next([file](const Picture& picture) { writeFile(file, asText(writePng(picture, true))); });
}

void Painting::begin() { state().isOn = true; }
bool Painting::isOn() { return state().isOn; }

// The screen is also painted when the game may keep a camera's picture, and show it later.
void Painting::beginFrame() {
  if (!isOn()) return;
  std::erase_if(state().textures, [](const auto& one) { return !one.second.texture; });
  auto isKept = [](const Ref<Camera>& camera) { return !camera->onPicture.empty(); };
  if (state().asked.empty() && std::ranges::none_of(Camera::all(), isKept)) return;
  state().screen = std::make_shared<Sheet>(device().screen);
  state().screen->clear(Color::black);
}

std::shared_ptr<Sheet> Painting::sheetOf(const Ref<RenderTexture>& texture) {
  // While painting is off there is no screen sheet either, so the result is none.
  if (!isOn() || !texture) return state().screen;
  bool hasPixels = texture->width > 0 && texture->height > 0;
  if (!hasPixels || texture->format == RenderTexture::Format::Depth) return nullptr;
  auto& [owner, sheet] = state().textures[texture->id()];
  // The sheet is kept over frames, so a texture that is drawn once still shows later.
  if (!sheet) sheet = std::make_shared<Sheet>(Vec2i{texture->width, texture->height});
  owner = texture;
  return sheet;
}

std::shared_ptr<const Sheet> Painting::drawnInto(const Ref<RenderTexture>& texture) {
  // The texture must not be none.
  auto found = state().textures.find(texture->id());
  return found == state().textures.end() ? nullptr : found->second.sheet;
}

void Painting::endFrame() {
  std::shared_ptr<Sheet> screen = std::exchange(state().screen, nullptr);
  if (!screen) return;
  InterfacePainter(*screen, none).drawAll();
  // The list is emptied before the calls, so a callback can ask for another picture without
  // changing the list that is being walked.
  auto asked = std::exchange(state().asked, {});
  if (asked.empty()) return;
  const Picture picture = screen->picture();
  for (const auto& then : asked) guarded("a picture", [&] { then(picture); });
}

}  // namespace engine
