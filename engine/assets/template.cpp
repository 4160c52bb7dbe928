#include "engine/assets/template.h"

#include <algorithm>
#include <unordered_set>

#include "engine/assets/builtin.h"
#include "engine/assets/hand_written.h"
#include "engine/assets/late_references.h"
#include "engine/base/unread_members.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"

namespace engine {
namespace {

// Why nobody can have meant a rectangle as it is stored; empty when all is well.
std::string faultOf(const StoredTransform& place) {
  const std::optional<StoredRect>& rect = place.rect;
  if (!rect) return "";
  if (place.position.x != 0 || place.position.y != 0)
    return "its position counts only within its rect";
  const Vec2 &from = rect->anchorMin, &to = rect->anchorMax, &size = rect->size;
  constexpr float farOut = 10;  // some panels wait outside the screen, but not that far
  if (std::max({from.x, from.y, to.x, to.y, rect->pivot.x, rect->pivot.y}) > farOut)
    return "anchors and the pivot are parts of a size, from 0 to 1";
  if (from.x > to.x || from.y > to.y) return "its anchorMin lies beyond its anchorMax";
  if ((from.x == to.x && size.x < 0) || (from.y == to.y && size.y < 0))
    return "its size is below 0";
  return "";
}

// Notes what is wrong with the rectangles of a tree that is being read.
void noteFaults(const StoredObject& object, const JsonPlace& place) {
  if (!detail::isByHand()) return;
  detail::noteFault(faultOf(object.transform), place.member("transform"));
  const JsonPlace children = place.member("children");
  for (size_t i = 0; i < object.children.size(); ++i)
    noteFaults(object.children[i], children.item(static_cast<int>(i)));
}

// Whether a rectangle is nothing but a point, as one that should fill its parent and lacks the
// anchors for it. A line may be a bar, which the rules widen.
bool isPoint(const StoredRect& rect) {
  return rect.anchorMin == rect.anchorMax && rect.size == Vec2();
}

// The files whose trees lack parts, because a list of them is misspelled.
std::unordered_set<std::string>& incomplete() {
  static auto& files = Loop::untilEnd<std::unordered_set<std::string>>();
  return files;
}

// Builds a stored tree: first all objects and components, then their fields, which may refer to any
// of them.
class Builder {
 public:
  Builder(const Weak<Bundle>& home, const std::string& source, const std::string& byHand)
      : home_(home), source_(source), byHand_(byHand), isBroken_(incomplete().contains(source)) {}

  Ref<SceneObject> build(const StoredObject& stored, const Ref<SceneObject>& parent) {
    root_ = add(stored, parent);
    MissingNames missing([this](const std::string& name, Fits fits) { return find(name, fits); });
    for (const auto& [component, fields] : components_) {
      readingStored(source_ + ": " + component->name(), [&, &fields = fields, &to = component] {
        namingUnread(
            *fields, byHand_.empty() ? "" : byHand_ + ": " + to->name(),
            [&] { Type::mustFind(typeid(*to)).read(*fields, *to, {}); }, isBroken_);
      });
      awaitAssets(component, *fields, missing.take());
    }
    for (const Ref<SceneObject>& object : points_) {
      if (!isNamed(*object)) tellAuthor(object->name(), "nobody sees it, since its size is 0");
    }
    return root_;
  }

  // A scene's user interface has all that it needs in its file, while others hang a panel in.
  void tellLackOfCanvas() const {
    Ref<SceneObject> place = firstDrawn_;
    while (place && !place->get<Canvas>()) place = place->parent();
    if (firstDrawn_ && !place)
      tellAuthor(firstDrawn_->name(), "nobody sees it, since no object above it has a Canvas");
  }

 private:
  Ref<SceneObject> add(const StoredObject& stored, const Ref<SceneObject>& parent) {
    Ref<SceneObject> object = createAsleep(stored.name, parent);
    object->setActive(stored.active);
    object->setStatic(stored.isStatic);
    object->setTag(stored.tag);
    if (!stored.layer.empty()) object->setLayer(layerNumber(stored));
    place(*object->transform(), stored.transform);
    for (const JsonValue* component : stored.components) addComponent(*object, *component);
    if (stored.transform.rect) noteDrawn(object, stored.transform);
    for (const StoredObject& child : stored.children) add(child, object);
    return object;
  }

  void noteDrawn(const Ref<SceneObject>& object, const StoredTransform& stored) {
    const Ref<Transform> parent = object->transform()->parent();
    const bool isSizedLater = parent && parent->object()->get<LayoutGroup>();
    const std::vector<Ref<Component>>& all = object->components();  // the first one is its place
    const bool isOnlyDrawn =
        all.size() > 1 &&
        std::all_of(all.begin() + 1, all.end(), [](auto& one) { return one->canvasElement(); });
    if (!isOnlyDrawn) return;
    if (!firstDrawn_) firstDrawn_ = object;
    if (isPoint(*stored.rect) && !isSizedLater && !object->get<TextView>())
      points_.push_back(object);
  }

  // Whether a component names the object or one above it, and so may change how it shows.
  bool isNamed(const SceneObject& object) const {
    Ref<Transform> place = object.transform();
    while (place != root_->transform() && !named_.contains(place->id())) place = place->parent();
    return place != root_->transform();
  }

  int layerNumber(const StoredObject& stored) const {
    int number = Layers::number(stored.layer);
    if (number < 0) tellAuthor(stored.name, "there is no layer " + stored.layer);
    return std::max(number, 0);
  }

  void tellAuthor(const std::string& object, const std::string& fault) const {
    if (!byHand_.empty()) Log::errorOnce(byHand_ + ": " + object + ": " + fault);
  }

  static void place(Transform& transform, const StoredTransform& stored) {
    transform.setLocalPosition(stored.position);
    transform.setLocalEulerAngles(stored.rotation);
    transform.setLocalScale(stored.scale);
    if (!stored.rect) return;
    transform.makeRect();
    transform.setAnchorMin(stored.rect->anchorMin);
    transform.setAnchorMax(stored.rect->anchorMax);
    transform.setPivot(stored.rect->pivot);
    transform.setSizeDelta(stored.rect->size);
    transform.setAnchoredPosition(stored.rect->position);
  }

  void addComponent(SceneObject& object, const JsonValue& stored) {
    isBroken_ |= !readingStored(source_ + ": " + object.name(), [&] {
      const Type* type = detail::namedClass(stored, typeid(Component), {});
      if (!type) throw BadJson("a component names no class");
      Ref<Component> component = refCast<Component>(type->make());
      auto enabled = stored.FindMember("enabled");
      if (enabled != stored.MemberEnd()) {
        if (enabled->value.IsFalse()) component->setEnabled(false);
        if (!enabled->value.IsBool()) tellAuthor(object.name(), "enabled: not true or false");
      }
      object.attach(component);
      components_.emplace_back(component, &stored);
    });
  }

  Ref<Object> find(const std::string& name, Fits fits) {
    Ref<Transform> place = name == "." ? root_->transform() : root_->transform()->find(name);
    if (place) named_.insert(place->id());
    return place ? findAt(*place, fits) : Bundle::findAnywhere(name, fits, home_);
  }

  Weak<Bundle> home_;
  const std::string &source_, &byHand_;
  Ref<SceneObject> root_;
  std::vector<std::pair<Ref<Component>, const JsonValue*>> components_;
  bool isBroken_;  // the author has heard of objects or components that are missing
  // Of what only shows something of the user interface: the first one, and those of no size.
  Ref<SceneObject> firstDrawn_;
  std::vector<Ref<SceneObject>> points_;
  std::unordered_set<int> named_;  // ids of the places that components name
};

// Components are read anew for each copy of a tree, but their misspelled names are logged only with
// the first copy. Later copies get no source to complain about.
std::string untold(const Ref<Bundle>& home, const std::string& source) {
  static auto& told = Loop::untilEnd<std::unordered_set<std::string>>();
  return told.insert(source).second ? handWritten(home, source) : "";
}

bool buildScene(const std::string& name) {
  Ref<SceneFile> scene = Builtin::load<SceneFile>("scenes/" + name);
  if (!scene) scene = refCast<SceneFile>(Bundle::findAnywhere(name, &fits<SceneFile>));
  if (!scene) return false;
  scene->build();
  return true;
}

[[maybe_unused]] const bool scenesFound = (Scenes::addSource(&buildScene), true);

}  // namespace

REGISTER_TYPE(Template);
REGISTER_TYPE(SceneFile);

Ref<SceneObject> Template::build(const Ref<SceneObject>& parent) const {
  const std::string byHand = untold(home_, source_);
  return Builder(home_, source_, byHand).build(root_, parent);
}

void Template::read(JsonDocument file) {
  file_ = std::move(file);
  const bool isWhole = namingUnread(file_, handWritten(home_, source_), [&] {
    detail::readValue(file_, root_, {});
    noteFaults(root_, {});
  });
  if (!isWhole) incomplete().insert(source_);
  if (root_.name.empty()) root_.name = name();
}

std::vector<Ref<SceneObject>> SceneFile::build() const {
  const std::string byHand = untold(home_, source_);
  std::vector<Ref<SceneObject>> roots;
  for (const StoredObject& object : objects_) {
    Builder builder(home_, source_, byHand);
    roots.push_back(builder.build(object, none));
    builder.tellLackOfCanvas();
  }
  return roots;
}

void SceneFile::read(JsonDocument file) {
  file_ = std::move(file);
  JsonPlace place;
  auto objects = file_.FindMember("objects");
  if (objects == file_.MemberEnd()) place.fail("a scene needs objects");
  const bool isWhole = namingUnread(objects->value, handWritten(home_, source_), [&] {
    detail::readValue(objects->value, objects_, place.member("objects"));
    for (size_t i = 0; i < objects_.size(); ++i) noteFaults(objects_[i], JsonPlace().item(i));
  });
  if (!isWhole) incomplete().insert(source_);
}

}  // namespace engine
