#include "host/watch/photographer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/device/device.h"
#include "engine/frame/passes.h"
#include "engine/graphics/camera_settings.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/emitter.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace host {

using namespace engine;

namespace {

constexpr float leastAlpha = 0.02f;
constexpr float underground = -0.3f;  // who has fallen sinks into the ground, where nobody sees him
constexpr std::string_view particlesLook = "particles";
constexpr const char* groundLook = "mesh Land";  // the ground of the sample's map

// Texts are kept for good, since each picture names the same ones.
std::string_view kept(const std::string& text) {
  static std::unordered_set<std::string> texts;
  return *texts.insert(text).first;
}

std::string withoutNumbers(const std::string& name) {
  std::string result;
  for (char c : name) {
    bool isDigit = c >= '0' && c <= '9';
    if (!isDigit) result += c;
    if (isDigit && !result.ends_with('#')) result += '#';
  }
  return result;
}

std::string_view pathOf(const SceneObject& object) {
  std::string path = withoutNumbers(object.name());
  for (Ref<SceneObject> above = object.parent(); above; above = above->parent()) {
    path = withoutNumbers(above->name()) + "/" + path;
  }
  return kept(path);
}

// What comes back from a pool counts as another thing.
int64_t idOf(const Component& component) {
  return int64_t{component.id()} << 16 | (Passes::livesOf(component) & 0xffff);
}

Vec2 screenSize() {
  Vec2i screen = device().screen;
  return {static_cast<float>(screen.x), static_cast<float>(screen.y)};
}

bool isOnScreen(const Vec2& from, const Vec2& to) {
  Vec2 screen = screenSize();
  return from.x < screen.x && to.x > 0 && from.y < screen.y && to.y > 0;
}

// How points of the world get onto the screen. Those of the user interface lie there without a camera.
struct View {
  Ref<Camera> camera;
  Camera::Lens lens;

  explicit View(const Ref<Camera>& by) : camera(by), lens(by ? by->lens() : Camera::Lens()) {}
  Vec3 toScreen(const Vec3& point) const { return camera ? lens.toScreen(point) : point; }
  bool shows(const SceneObject& object) const {
    return !camera || camera->layers & 1 << object.layer();
  }
};

// Where the corners are on the screen; answers whether all of them lie before the camera.
bool findSpot(Seen& seen, std::span<const Vec3> corners, const View& view) {
  Vec2 from(1e9f, 1e9f), to(-1e9f, -1e9f);
  bool isAhead = true;
  for (const Vec3& corner : corners) {
    Vec3 point = view.toScreen(corner);
    if (view.camera && point.z < 0) isAhead = false;
    from = {std::min(from.x, point.x), std::min(from.y, point.y)};
    to = {std::max(to.x, point.x), std::max(to.y, point.y)};
  }
  float unit = 1 / screenSize().y;
  seen.spot = (from + to) * (unit / 2);
  seen.size = distance(from, to) * unit;
  seen.isOnScreen = isOnScreen(from, to);
  return isAhead;
}

std::array<Vec3, 8> cornersOf(const Box& box) {
  Vec3 a = box.min(), b = box.max();
  std::array<Vec3, 8> corners;
  for (int i = 0; i < 8; ++i) {
    corners[i] = {i & 1 ? a.x : b.x, i & 2 ? a.y : b.y, i & 4 ? a.z : b.z};
  }
  return corners;
}

std::string_view lookOf(const Mesh& mesh, const Ref<Texture>& texture) {
  static std::unordered_map<int64_t, std::string_view> looks;  // by the ids of mesh and texture
  std::string_view& look = looks[int64_t{mesh.id()} << 32 | (texture ? texture->id() : 0)];
  if (look.empty()) look = kept("mesh " + mesh.name() + (texture ? ", " + texture->name() : ""));
  return look;
}

// Notes look and place of what a renderer draws, and answers its mesh if it has one. Meshes come first, since most
// renderers draw one.
const Mesh* findLook(Seen& seen, const Renderer& renderer) {
  const Transform& at = renderer.place();
  seen.place = at.position(), seen.forward = at.forward(), seen.up = at.up();
  const Mesh* mesh = nullptr;
  if (auto* still = dynamic_cast<const MeshRenderer*>(&renderer)) {
    mesh = still->mesh.get();
  } else if (auto* skinned = dynamic_cast<const SkinnedRenderer*>(&renderer)) {
    mesh = skinned->mesh.get();
  } else if (auto* line = dynamic_cast<const LineRenderer*>(&renderer)) {
    if (line->points.size() > 1) seen.look = "line";
    if (!line->points.empty()) seen.place = at.toWorld(line->points.front());
  } else if (auto* trail = dynamic_cast<const TrailRenderer*>(&renderer)) {
    if (trail->pointCount() > 1) seen.look = "trail";
  } else if (dynamic_cast<const ParticleRenderer*>(&renderer)) {
    auto emitter = renderer.holder().get<Emitter>();
    if (emitter && emitter->count() > 0) seen.look = particlesLook;
  }
  if (mesh) seen.look = lookOf(*mesh, renderer.sharedMaterial()->mainTexture());
  if (auto text = renderer.holder().get<WorldText>()) seen.look = kept(text->text);
  return mesh;
}

float alphaOf(const Renderer& renderer) {
  static const ShaderName names[] = {"_Alpha", "_AlphaScale"};
  ShaderValues own;
  renderer.getBlock(own);
  Ref<Material> material = renderer.sharedMaterial();
  float alpha = 1;
  for (const ShaderName& name : names) {
    if (own.isSet(name)) {
      alpha *= own.get<float>(name);
    } else if (material->isSet(name)) {
      alpha *= material->get<float>(name);
    }
  }
  return alpha;
}

float lengthOfUnit(const Camera& camera, float ahead) {
  if (camera.orthographic) return 0.5f / camera.orthographicSize;
  float half = std::tan(camera.fieldOfView / 2 * degreesToRadians) * std::max(ahead, 0.1f);
  return 0.5f / half;
}

Seen see(const Renderer& renderer, const View& view) {
  Seen seen;
  const Mesh* mesh = findLook(seen, renderer);
  seen.color.a = alphaOf(renderer);

  // Particles come and go all the time, but their emitter has one place.
  Box box = seen.look == particlesLook ? Box{seen.place, {}} : renderer.worldBox();
  const bool isBuried = box.max().y < underground;
  seen.isDrawn = !seen.look.empty() && seen.color.a > leastAlpha && !isBuried;
  Vec3 center = view.toScreen(box.center);
  seen.isInReach = center.z - engine::length(box.extents) < view.camera->farPlane;
  // The camera is inside the box, or the box lies behind it.
  if (!findSpot(seen, cornersOf(box), view)) {
    Vec2 middle(center.x, center.y);
    seen.spot = middle * (1 / screenSize().y);
    seen.isOnScreen = center.z > 0 && isOnScreen(middle, middle);
  }
  seen.scale = lengthOfUnit(*view.camera, center.z);
  Vec3 half = mesh ? mesh->bounds().extents : Vec3(), scale = renderer.place().lossyScale();
  // The size is the same whichever way the object is turned.
  seen.size = 2 * seen.scale * std::hypot(half.x * scale.x, half.y * scale.y, half.z * scale.z);
  return seen;
}

// Whether a part of the user interface lies outside its list's window.
bool isClipped(const std::array<Vec3, 4>& corners, const SceneObject& object, const View& view) {
  for (float x : {0.02f, 0.5f, 0.98f}) {
    for (float y : {0.02f, 0.5f, 0.98f}) {
      Vec3 point =
          view.toScreen(corners[0] + (corners[1] - corners[0]) * x + (corners[3] - corners[0]) * y);
      if (!ClipArea::hides({point.x, point.y}, object, view.camera)) return false;
    }
  }
  return true;
}

std::string_view lookOf(const Graphic& graphic) {
  if (auto* text = dynamic_cast<const TextView*>(&graphic)) return kept(text->text());
  auto* image = dynamic_cast<const Image*>(&graphic);
  if (image && image->shownSprite()) return kept("picture " + image->shownSprite()->name());
  Ref<Texture> texture = graphic.mainTexture();
  return texture ? kept("picture " + texture->name()) : "plain";
}

// Whether a graphic shows nothing yet, like a picture that still loads. The meshes of texts are
// built for readers alone.
bool hasEmptyMesh(Graphic& graphic) {
  return !dynamic_cast<TextView*>(&graphic) && graphic.mesh().vertexCount() == 0;
}

// The rectangle's diagonal, which is the same whichever way it is turned.
float diagonalOf(const std::array<Vec3, 4>& corners, const View& view) {
  Vec3 way = view.toScreen(corners[2]) - view.toScreen(corners[0]);
  return std::hypot(way.x, way.y) / screenSize().y;
}

Seen see(Graphic& graphic, const View& view) {
  Ref<SceneObject> object = graphic.object();
  Ref<Transform> at = object->transform();
  Seen seen;
  std::array<Vec3, 4> corners = at->worldCorners();
  bool isAhead = findSpot(seen, corners, view);
  seen.size = diagonalOf(corners, view);
  seen.place = {seen.spot.x, seen.spot.y, 0}, seen.forward = at->forward(), seen.up = at->up();
  seen.look = lookOf(graphic);
  Color color = graphic.color(), tint = graphic.tint();
  seen.color = {color.r * tint.r, color.g * tint.g, color.b * tint.b,
                color.a * tint.a * graphic.alpha() * CanvasGroup::alphaOver(*object)};
  seen.isDrawn = isAhead && !seen.look.empty() && !graphic.culled() && !hasEmptyMesh(graphic) &&
                 seen.color.a > leastAlpha && !isClipped(corners, *object, view);
  return seen;
}

// A camera that leaps shows up like anything else, if there is something in view.
Seen see(const Camera& camera) {
  Ref<Transform> at = camera.transform();
  Seen seen;
  seen.look = Seen::cameraLook;
  seen.isOnScreen = true;
  seen.place = at->position(), seen.forward = at->forward(), seen.up = at->up();
  seen.scale = 1 / std::max(5.f, std::abs(seen.place.y));
  seen.size = camera.fieldOfView / 60;
  return seen;
}

bool isGroundAhead(const Ray& ray, const Box& ground) {
  float ahead = (ground.center.y - ray.origin.y) / ray.direction.y;
  Vec3 from = ray.at(ahead) - ground.center;
  return ahead > 0 && std::abs(from.x) <= ground.extents.x && std::abs(from.z) <= ground.extents.z;
}

class Photographer {
 public:
  explicit Photographer(const Picture& former) : former_(former) {}

  Picture take() {
    Mesh::KeepBounds fast;
    auto cameras = Camera::all();
    std::erase_if(cameras, [](const Ref<Camera>& camera) {
      auto settings = camera->object()->get<CameraSettings>();
      return camera->target || (settings && settings->shadowProxy);
    });
    for (const Ref<Camera>& camera : cameras) add(*camera, see(*camera));
    std::vector<View> views(cameras.begin(), cameras.end());
    for (const Ref<Renderer>& renderer : Renderer::all()) addRenderer(*renderer, views);
    Ref<Camera> main = Camera::main();
    if (main && !main->target) addGround(*main);
    for (const Ref<Canvas>& canvas : canvasesFrontFirst()) addCanvas(*canvas);
    return std::move(picture_);
  }

 private:
  void add(const Component& component, Seen seen) {
    int64_t id = idOf(component);
    auto known = former_.find(id);
    seen.path = known == former_.end() ? pathOf(*component.object()) : known->second.path;
    picture_[id] = std::move(seen);
  }

  // Notes a renderer as the first camera shows it that has it in view.
  void addRenderer(const Renderer& renderer, const std::vector<View>& views) {
    if (!renderer.sharedMaterial()) return;
    for (const View& view : views) {
      if (!view.shows(renderer.holder())) continue;
      Seen seen = see(renderer, view);
      if (seen.look.starts_with(groundLook)) ground_.push_back(renderer.worldBox());
      if (seen.inView()) picture_[idOf(*view.camera)].isDrawn = true;
      bool isFound = seen.isOnScreen;
      add(renderer, std::move(seen));
      if (isFound) return;
    }
  }

  // Notes the ground, which is looked for behind some points of the screen.
  void addGround(const Camera& camera) {
    constexpr int rows = 5;
    Vec2 screen = screenSize();
    for (int i = 0; i < rows * rows; ++i) {
      Vec2 point(screen.x * (i % rows + 0.5f) / rows, screen.y * (i / rows + 0.5f) / rows);
      Ray ray = camera.screenRay(point);
      Seen& seen = picture_[-1 - i];
      seen.path = "(the ground)";
      seen.isDrawn = std::ranges::any_of(
          ground_, [&](const Box& ground) { return isGroundAhead(ray, ground); });
      seen.isOnScreen = true;
      seen.spot = point * (1 / screen.y);
      seen.place = {seen.spot.x, seen.spot.y, 0};
    }
  }

  void addCanvas(const Canvas& canvas) {
    View view(canvas.eventCamera());
    for (const Ref<Graphic>& graphic : canvas.object()->allInChildren<Graphic>()) {
      if (!graphic->running() || picture_.contains(idOf(*graphic))) continue;
      if (view.shows(*graphic->object())) add(*graphic, see(*graphic, view));
    }
  }

  const Picture& former_;
  Picture picture_;
  std::vector<Box> ground_;
};

}  // namespace

Picture photograph(const Picture& former) { return Photographer(former).take(); }

}  // namespace host
