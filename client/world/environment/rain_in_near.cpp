#include "client/world/environment/rain_in_near.h"

#include <algorithm>
#include <cmath>

#include "client/scene/camera_manager.h"
#include "engine/assets/template.h"
#include "engine/graphics/shader_values.h"
#include "engine/motion/emitter.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr Vec2 unitSize{15, 15};
constexpr float cloudH = 3;  // height of the rain above the ground
constexpr int cachedMaxCount = 100;
constexpr float largestView = 1000 * unitSize.x * unitSize.y;  // ordinary ones have 10 squares

// The squares of rain for a view: their lowest corner, and how many columns and rows there are. All
// views share one grid for the whole world, so that it rains on in a square which the next view
// sees, too.
struct Layout {
  Vec2 corner;
  int columns, rows;

  explicit Layout(const ViewPort& view)
      : columns(engine::toInt(std::floor(view.Size.x / unitSize.x)) + 2),
        rows(engine::toInt(std::floor(view.Size.y / unitSize.y)) + 2) {
    Vec2 low = view.Center - Size() * 0.5f;
    corner = {std::round(low.x / unitSize.x) * unitSize.x,
              std::round(low.y / unitSize.y) * unitSize.y};
  }
  Vec2 Size() const { return {columns * unitSize.x, rows * unitSize.y}; }
  bool operator==(const Layout&) const = default;
};

bool RainsFully() { return engine::shaderGlobals().get<float>("_Rainy") == 1; }

// Lets a new square look as if it had rained there for as long as the drops fall.
void RainOn(const engine::SceneObject& square) {
  for (const auto& drops : square.allInChildren<engine::Emitter>()) {
    if (!drops->isPlaying()) continue;
    drops->simulate(drops->lifetime, false);
    drops->play(false);
  }
}

}  // namespace

RainInNear::RainInNear() { LUA_CONSTRUCTOR(RainInNear); }

void RainInNear::Made() {
  LUA_METHOD(Made);
  root_ = engine::createKept("RainRoot");
  model_.Load("Models/Prefabs/gfx_common_rain", this, [this](const Ref<engine::Template>& source) {
    if (!source || !root_) return false;
    OnLoadFinished(engine::copy(source, root_.lock()));
    return true;
  });
}

void RainInNear::OnLoadFinished(const Ref<engine::SceneObject>& effect) {
  LUA_METHOD(OnLoadFinished, effect);
  effect->setActive(false);
  rainEffect_ = effect;
  CreateCachedPool();
  __AfterEnter();
}

void RainInNear::CreateCachedPool() {
  LUA_METHOD(CreateCachedPool);
  for (int i = 0; i < cachedMaxCount; ++i) rainUnitPool_.push_back(NewUnit());
}

void RainInNear::OnDistroy() {
  LUA_METHOD(OnDistroy);
  model_.Release();
  rainUnits_.clear();
  rainUnitPool_.clear();
  engine::destroy(root_.lock());  // all squares go, too
}

// Beginning and end of rain near the ground

void RainInNear::Enter(const Ref<RainManager>& rain) {
  LUA_METHOD(Enter, rain);
  isEntered_ = true;
  __AfterEnter();
}

void RainInNear::__AfterEnter() {
  LUA_METHOD(__AfterEnter);
  if (!rainEffect_ || !isEntered_) return;
  Calc_ViewPort();
  LastViewPort = curViewPort_;
  ReFill();
}

void RainInNear::Exit(const Ref<RainManager>& rain) {
  LUA_METHOD(Exit, rain);
  isEntered_ = false;  // a model that comes late won't show, either
  DeleteAll();
}

void RainInNear::Tick(const Ref<RainManager>& rain, float deltaTime) {
  LUA_METHOD(Tick, rain, deltaTime);
  if (rainEffect_ && isEntered_) UpdateVisibleBounds(deltaTime);
}

void RainInNear::UpdateVisibleBounds(float deltaTime) {
  LUA_METHOD(UpdateVisibleBounds, deltaTime);
  Calc_ViewPort();
  if (Layout(curViewPort_) == Layout(LastViewPort)) return;
  LastViewPort = curViewPort_;
  ReFill();
}

// Works out the view around all corners of the screen. If one looks toward the sky, or the horizon,
// or so near it that the squares would be countless, the view stays as it was.
void RainInNear::Calc_ViewPort() {
  LUA_METHOD(Calc_ViewPort);
  Ref<engine::Camera> camera = CameraManager::Instance()->GetCurCamera();
  if (!camera) return;
  constexpr engine::Plane layer{Vec3::up, -cloudH};
  std::vector<Vec3> seen;
  for (Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
    engine::Ray ray = camera->viewportRay(corner);
    std::optional<float> away = hit(ray, layer);
    if (!away || *away > camera->farPlane) return;
    seen.push_back(ray.at(*away));
  }
  auto [left, right] = std::ranges::minmax(seen, {}, &Vec3::x);
  auto [low, high] = std::ranges::minmax(seen, {}, &Vec3::z);
  Vec2 size{right.x - left.x, high.z - low.z};
  if (size.x * size.y > largestView) return;
  curViewPort_.Center = {(left.x + right.x) / 2, (low.z + high.z) / 2};
  curViewPort_.Size = size;
}

// Squares of rain

void RainInNear::ReFill() {
  LUA_METHOD(ReFill);
  Remove();
  Fill();
}

void RainInNear::Fill() {
  LUA_METHOD(Fill);
  Layout layout(LastViewPort);
  for (int i = 0; i < layout.rows; ++i) {
    for (int j = 0; j < layout.columns; ++j) {
      Vec3 place{layout.corner.x + (j + 0.5f) * unitSize.x, cloudH,
                 layout.corner.y + (i + 0.5f) * unitSize.y};
      auto lies = [&](const Ref<RainUnit>& unit) { return unit->center == place; };
      if (std::ranges::none_of(rainUnits_, lies)) Create(place);
    }
  }
}

Ref<RainInNear::RainUnit> RainInNear::NewUnit() {
  LUA_METHOD(NewUnit);
  auto unit = New<RainUnit>();
  unit->effect = engine::copy(rainEffect_.lock(), root_.lock());
  return unit;
}

void RainInNear::Create(Vec3 place) {
  LUA_METHOD(Create, place);
  if (rainUnitPool_.empty()) rainUnitPool_.push_back(NewUnit());
  Ref<RainUnit> unit = rainUnitPool_.front();
  rainUnitPool_.pop_front();
  unit->center = place;
  rainUnits_.push_back(unit);
  if (Ref<engine::SceneObject> effect = unit->effect) {
    effect->transform()->setPosition(place);
    effect->setActive(true);
    if (RainsFully()) RainOn(*effect);
  }
}

void RainInNear::DeleteRainUnit(const Ref<RainUnit>& unit) {
  LUA_METHOD(DeleteRainUnit, unit);
  if (unit->effect) unit->effect->setActive(false);
  rainUnitPool_.push_back(unit);
}

void RainInNear::DeleteAll() {
  LUA_METHOD(DeleteAll);
  for (; !rainUnits_.empty(); rainUnits_.pop_back()) DeleteRainUnit(rainUnits_.back());
}

void RainInNear::Remove() {
  LUA_METHOD(Remove);
  Layout layout(LastViewPort);
  Vec2 size = layout.Size();
  engine::Rect covered{layout.corner.x, layout.corner.y, size.x, size.y};
  std::erase_if(rainUnits_, [&](const Ref<RainUnit>& unit) {
    if (covered.contains({unit->center.x, unit->center.z})) return false;
    DeleteRainUnit(unit);
    return true;
  });
}

LUA_EXPOSE(RainInNear::RainUnit);

}  // namespace client
