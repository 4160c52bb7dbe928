/*
 * Keeps the mesh and the colours of a graphic up to date. Setters compare first, then set marks
 * and register with CanvasUpdates, which later calls rebuild; classes that build when read wait
 * for mesh() instead. Both ways end in buildNow, where effects beside the graphic change the fresh
 * mesh. Fades run apart from this, in one shared list that moves colours without a new mesh.
 */
#include "engine/ui/graphic.h"

#include <cmath>

#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/scene/fast_cast.h"
#include "engine/scene/rectangles.h"
#include "engine/ui/fades.h"
#include "engine/ui/layout.h"

namespace engine {

REGISTER_TYPE(Graphic);

// Marks for depths from 32 on share the bits of the first ones.
void Graphic::EraseElement(int depth) { hiddenAt_ |= 1u << (depth & 31); }

void Graphic::ResetElement(int depth) {
  // With marks at depths 0 and 2 the bits are 101; resetting depth 0 leaves 100, so the graphic
  // stays culled.
  hiddenAt_ = depth < 0 ? 0 : hiddenAt_ & ~(1u << (depth & 31));
}

bool Graphic::ElementValid(bool render) const { return render || !culled(); }

// How a graphic looks

void Graphic::setColor(const Color& color) {
  if (color_ == color) return;
  color_ = color;
  markVertices();
}

void Graphic::setMaterial(const Ref<Material>& material) {
  if (material_ == material) return;
  material_ = material;
  markMaterial();
}

void Graphic::fadeTint(const Color& tint, float seconds) {
  Fades::start(*this, &Graphic::tint_, tint, seconds);
}

void Graphic::fadeAlpha(float alpha, float seconds) {
  Fades::start(*this, &Graphic::alpha_, {1, 1, 1, alpha}, seconds);
}

struct RunningFade {
  Weak<Graphic> graphic;
  Fading Graphic::*fading;
  int number;
  Color from, to;
  float seconds, time = 0;
};

std::vector<RunningFade>& Fades::running() {
  static auto& all = Loop::untilEnd<std::vector<RunningFade>>();
  return all;
}

void Fades::start(Graphic& graphic, Fading Graphic::*fading, const Color& to, float seconds) {
  Fading& one = graphic.*fading;
  // Counts up even for a change at once. Otherwise an earlier fade would still match its number
  // and overwrite the colour in the next step.
  ++one.latest;
  if (seconds <= 0) {
    one.now = to;
  } else {
    // Starts from the present colour, so a fade that replaces another one midway does not jump.
    running().push_back({Weak<Graphic>(&graphic), fading, one.latest, one.now, to, seconds});
  }
}

void Fades::step() {
  if (running().empty()) return;
  // Moves and removes in one pass. With frames of 0.2 seconds, a fade of 0.5 seconds moves at 0.2,
  // 0.4 and 0.6, and is dropped at the third.
  std::erase_if(running(), [](RunningFade& fade) {
    Ref<Graphic> graphic = fade.graphic;
    if (!graphic || (*graphic.*fade.fading).latest != fade.number) return true;
    fade.time += Time::unscaledDelta();
    (*graphic.*fade.fading).now = lerp(fade.from, fade.to, fade.time / fade.seconds);
    return fade.time >= fade.seconds;
  });
}

// Where a graphic stands

Transform& Graphic::place() const {
  if (!place_) place_ = &*transform();
  return *place_;
}

Canvas* Graphic::canvasAbove() const {
  // A search that found no canvas is remembered too, until the tree changes.
  if (canvasKnown_ != detail::treeVersion) {
    canvas_ = Canvas::above(object()).get();
    canvasKnown_ = detail::treeVersion;
  }
  return canvas_;
}

Vec2 Graphic::pixelPoint(const Vec2& point) const {
  Canvas* canvas = canvasAbove();
  if (!canvas || !canvas->wholePixels || canvas->mode == Canvas::Mode::World) return point;
  float scale = canvas->root()->scaleFactor;
  // Avoids a division by zero below. With a scale of 2, 10.3 becomes 20.6 pixels, rounds to 21 and
  // returns as 10.5.
  if (scale == 0) return point;
  return {std::round(point.x * scale) / scale, std::round(point.y * scale) / scale};
}

Rect Graphic::pixelRect() const {
  Rect rect = place().rect();
  Canvas* canvas = canvasAbove();
  if (!canvas || !canvas->wholePixels) return rect;
  // Rounds both corners, not the size: at scale 1, edges at 0.4 and 10.6 become 0 and 11.
  Vec2 from = pixelPoint({rect.x, rect.y}), to = pixelPoint({rect.right(), rect.top()});
  return {from.x, from.y, to.x - from.x, to.y - from.y};
}

void Graphic::onResize() {
  markVertices();
  // A new size during layout comes from the layout itself; marking it again would ask for another
  // one in the next frame.
  if (!CanvasUpdates::layoutRuns()) markLayout();
}

void Graphic::onDisable() { markForLayout(transform()); }

// Marks for what has to be rebuilt

void Graphic::markAll() {
  markLayout();
  markVertices();
  markMaterial();
}

void Graphic::markLayout() {
  if (running()) markForLayout(place());
}

void Graphic::markVertices() {
  // Set even while the graphic is not running, so the need for a new mesh is kept.
  verticesMarked_ = true;
  if (running()) CanvasUpdates::registerForDrawing(*this);
}

void Graphic::markMaterial() {
  if (running()) CanvasUpdates::registerForDrawing(*this);
}

// Building the mesh of a graphic

void Graphic::rebuild(CanvasStage stage) {
  if (stage == CanvasStage::BeforeDrawing && verticesMarked_ && !buildsWhenRead_) buildNow();
}

const VertexHelper& Graphic::mesh() {
  if (verticesMarked_ && buildsWhenRead_ && object()) buildNow();
  return mesh_;
}

void Graphic::buildNow() {
  // Cleared before building, so that a mark set meanwhile is not lost.
  verticesMarked_ = false;
  mesh_.clear();
  buildMesh(mesh_);
  const auto& components = place().object()->components();
  // Effects run in the order of the components, each on the result of the one before.
  for (size_t i = 1; i < components.size(); ++i) {
    Component& component = *components[i].evenIfGone();
    MeshEffect* effect = component.running() ? fastCast<MeshEffect>(component) : nullptr;
    if (effect) effect->modifyMesh(mesh_);
  }
}

void Graphic::buildMesh(VertexHelper& mesh) {
  Rect rect = pixelRect();
  mesh.addQuad({rect.x, rect.y}, {rect.right(), rect.top()}, toColor32(color()), {0, 0}, {1, 1});
}

Ref<Graphic> MeshEffect::graphic() const {
  Ref<SceneObject> own = object();
  return own ? own->get<Graphic>() : none;
}

void MeshEffect::markGraphic() const {
  if (Ref<Graphic> beside = graphic()) beside->markVertices();
}

}  // namespace engine
