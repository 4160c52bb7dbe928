/*
 * Stores poses relative to the parent and works out world poses on demand. Setters write local
 * values and call changed(), which marks the subtree stale; readers of world values go through
 * refresh(), which brings the parents up to date first. World setters convert their input into the
 * parent's space and end in the local setters. For a rectangle, the local x and y come from its
 * anchors and the parent's rectangle, so a resized parent makes the poses below it stale, too.
 */
#include "engine/scene/transform.h"

#include <cstring>

#include "engine/base/log.h"
#include "engine/scene/rectangles.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

bool isZero(const Vec3& v) { return v.x == 0 && v.y == 0 && v.z == 0; }

// The matrix is stored column by column: columns 0 to 2 are the axes, and column 3, which starts
// at m[12], is the position.
Vec3 column(const Mat4& m, int i) { return {m.m[4 * i], m.m[4 * i + 1], m.m[4 * i + 2]}; }

// Takes a scale off a vector. An axis that was squeezed to nothing has no way back: it stays at 0.
Vec3 unscaled(const Vec3& v, const Vec3& scale) {
  return {divide(v.x, scale.x), divide(v.y, scale.y), divide(v.z, scale.z)};
}

// Whether a place below this parent is the same in the world. Most objects that only hold others
// together stand like this.
bool isWorld(const Transform* parent) {
  if (!parent) return true;
  Mat4 place = parent->localToWorld();
  // Compares bytes, so a -0 in the matrix counts as different. That only sends the caller the
  // longer way through the parent, which leads to the same place.
  return std::memcmp(&place, &Mat4::identity, sizeof place) == 0;
}

// Turns a missing rotation, which is all zeros, into one that turns nothing, so that the
// objects below stay.
const Quat& turnOf(const Quat& rotation) {
  return dot(rotation, rotation) == 0 ? Quat::identity : rotation;
}

bool same(const Vec2& a, const Vec2& b) { return a.x == b.x && a.y == b.y; }

// Makes a change after which a rectangle may have another size, and tells the user
// interface when it has.
template <class Change>
void resize(Transform& place, Change change) {
  // The size also depends on the parent's rectangle, so it is measured through rect() before and
  // after. That lets setParent use this too, though joining another parent alters none of the
  // rectangle's own numbers.
  Vec2 before = place.rect().size();
  change();
  if (!same(place.rect().size(), before)) detail::rectangleResized(place);
}

}  // namespace

Transform* Transform::above() const {
  // A null answer means that the object is a root, so its local pose is its world pose.
  SceneObject* object = object_ ? object_->parent_ : nullptr;
  return object ? object->transform_ : nullptr;
}

void Transform::changed() {
  // Below a stale transform all are stale already, so the walk can end here. Several setters in a
  // row thus walk the subtree only once.
  if (!fresh_) return;
  fresh_ = false;
  for (const Ref<SceneObject>& child : object_->children()) child->transform_->changed();
}

void Transform::refresh() const {
  if (fresh_) return;
  Mat4 own = moveTurnScale(localPosition(), localRotation_, localScale_);
  if (Transform* parent = above()) {
    // The parent must be fresh before this transform is. Otherwise a later changed() on the parent
    // would return at once and leave this pose outdated.
    parent->refresh();
    localToWorld_ = parent->localToWorld_ * own;
    worldRotation_ = parent->worldRotation_ * localRotation_;
  } else {
    localToWorld_ = own;
    worldRotation_ = localRotation_;
  }
  fresh_ = true;
}

// Poses in the world

Vec3 Transform::position() const {
  refresh();
  return column(localToWorld_, 3);
}

void Transform::setPosition(const Vec3& position) {
  Transform* parent = above();
  setLocalPosition(isWorld(parent) ? position : parent->toLocal(position));
}

Quat Transform::rotation() const {
  refresh();
  return worldRotation_;
}

void Transform::setRotation(const Quat& rotation) {
  Transform* parent = above();
  setLocalRotation(isWorld(parent) ? rotation : inverse(parent->rotation()) * turnOf(rotation));
}

Vec3 Transform::eulerAngles() const { return toEuler(rotation()); }

void Transform::setEulerAngles(const Vec3& degrees) { setRotation(fromEuler(degrees)); }

Vec3 Transform::lossyScale() const {
  if (!above()) return localScale_;
  refresh();
  // Turns the world axes back and keeps one number of each. Below a parent scaled by (2, 1, 1), a
  // child turned by 45 degrees about z gets x = 2 * 0.5 + 1 * 0.5 = 1.5; the skew is lost.
  Quat back = inverse(worldRotation_);
  return {(back * column(localToWorld_, 0)).x, (back * column(localToWorld_, 1)).y,
          (back * column(localToWorld_, 2)).z};
}

// Poses below the parent

Vec3 Transform::localPosition() const {
  if (!rect_) return localPosition_;
  Vec2 position = anchorPoint() + rect_->anchoredPosition;
  return {position.x, position.y, localPosition_.z};
}

void Transform::setLocalPosition(const Vec3& position) {
  // Of a rectangle only z is read from here. Its x and y are kept as the distance from the anchor
  // point, the reverse of localPosition().
  localPosition_ = position;
  if (rect_) rect_->anchoredPosition = Vec2{position.x, position.y} - anchorPoint();
  changed();
}

void Transform::setLocalRotation(const Quat& rotation) {
  localRotation_ = turnOf(rotation);
  changed();
}

Vec3 Transform::localEulerAngles() const { return toEuler(localRotation_); }

void Transform::setLocalEulerAngles(const Vec3& degrees) { setLocalRotation(fromEuler(degrees)); }

void Transform::setLocalScale(const Vec3& scale) {
  localScale_ = scale;
  changed();
}

// Directions of an object's axes

Vec3 Transform::forward() const { return rotation() * Vec3::forward; }
Vec3 Transform::right() const { return rotation() * Vec3::right; }
Vec3 Transform::up() const { return rotation() * Vec3::up; }

void Transform::setForward(const Vec3& direction) {
  if (!isZero(direction)) setRotation(lookRotation(direction));
}
void Transform::setUp(const Vec3& direction) {
  // Replaces the whole rotation, so a former turn about the up axis is lost.
  if (!isZero(direction)) setRotation(fromTo(Vec3::up, direction));
}

void Transform::lookAt(const Vec3& point, const Vec3& up) {
  Vec3 direction = point - position();
  if (!isZero(direction)) setRotation(lookRotation(direction, up));
}

// From local space to the world and back

Vec3 Transform::toWorld(const Vec3& point) const { return transformPoint(localToWorld(), point); }

Vec3 Transform::toLocal(const Vec3& point) const {
  Transform* parent = above();
  // Undoes the poses from the root downwards: position, then turn, then scale. With a local
  // position of x = 1 and a scale of 2, the point x = 5 becomes (5 - 1) / 2 = 2. No matrix is
  // inverted, so an axis scaled to 0 does no harm to the others.
  Vec3 local = (parent ? parent->toLocal(point) : point) - localPosition();
  return unscaled(inverse(localRotation_) * local, localScale_);
}

Vec3 Transform::vectorToLocal(const Vec3& vector) const {
  Transform* parent = above();
  // Goes the way of toLocal without the positions. Unlike directionToLocal it takes off the
  // scales, so the length may change.
  Vec3 local = parent ? parent->vectorToLocal(vector) : vector;
  return unscaled(inverse(localRotation_) * local, localScale_);
}

Vec3 Transform::directionToWorld(const Vec3& direction) const { return rotation() * direction; }

Vec3 Transform::directionToLocal(const Vec3& direction) const {
  return inverse(rotation()) * direction;
}

Mat4 Transform::localToWorld() const {
  refresh();
  return localToWorld_;
}

Mat4 Transform::worldToLocal() const { return inverse(localToWorld()); }

void Transform::copyPlace(const Transform& from) {
  localPosition_ = from.localPosition_;
  localRotation_ = from.localRotation_;
  localScale_ = from.localScale_;
  // Each transform owns its rectangle, so it gets a copy. A source without one takes this one's
  // away.
  rect_ = from.rect_ ? std::make_unique<RectPlace>(*from.rect_) : nullptr;
  changed();
}

void Transform::copyWorldPose(const Transform& from) {
  Mat4 world = from.localToWorld();
  setPosition(column(world, 3));
  setRotation(from.rotation());
  setWorldAxes(world);
}

// The tree of scene objects

Ref<Transform> Transform::parent() const { return Ref<Transform>(above()); }

void Transform::setParent(const Ref<Transform>& parent, bool keepWorld) {
  requireMainThread();
  // Nothing happens when the parent stays the same, and a dying object keeps its place.
  if (parent.get() == above() || object_->dying_) return;
  if (parent && parent->isChildOf(Ref<Transform>(this))) {
    Log::error("\"" + parent->name() + "\" stands below \"" + name() +
               "\" and can't be its parent");
    return;
  }
  // The world pose must be read before the object joins the new parent, since it can't be worked
  // out afterwards.
  Mat4 world = localToWorld();
  Quat turn = rotation();
  // Reading the pose has just made it fresh. Without this call the subtree would keep the poses it
  // had below the old parent.
  changed();
  // The scene is passed along so that an object without a new parent becomes a root of the scene
  // it was in.
  auto join = [&] { object_->join(parent ? parent->object_ : nullptr, object_->scene()); };
  rect_ ? resize(*this, join) : join();
  if (rect_) detail::parentChanged(*this);
  if (keepWorld) {
    setPosition(column(world, 3));
    setRotation(turn);
    setWorldAxes(world);
  }
  // Comes last, so that components which wake or sleep because of the new parent find the pose in
  // place.
  object_->refresh();
}

// Scales the object so that its axes get as near to those of the matrix as its turn allows.
void Transform::setWorldAxes(const Mat4& world) {
  // Reads the local rotation, so callers set the rotation first. The object's old scale plays no
  // part, as only the parents' scales are taken off.
  Transform* parent = above();
  Quat back = inverse(localRotation_);
  auto axis = [&](int i) {
    Vec3 vector = column(world, i);
    return back * (parent ? parent->vectorToLocal(vector) : vector);
  };
  setLocalScale({axis(0).x, axis(1).y, axis(2).z});
}

Ref<Transform> Transform::root() const {
  const Transform* top = this;
  while (const Transform* next = top->above()) top = next;
  return Ref<Transform>(const_cast<Transform*>(top));
}

bool Transform::isChildOf(const Ref<Transform>& other) const {
  for (const Transform* at = this; at; at = at->above()) {
    if (at == other.get()) return true;
  }
  return false;
}

int Transform::childCount() const { return static_cast<int>(object_->children().size()); }

Ref<Transform> Transform::child(int index) const {
  const int count = childCount();
  if (index < 0 || index >= count) {
    throw std::out_of_range(object_->name() + " has no child " + std::to_string(index) +
                            ": it has " + std::to_string(count) + ", and the first is 0");
  }
  return object_->children()[index]->transform();
}

Ref<Transform> Transform::find(const std::string& path) const {
  size_t end = path.find('/');
  std::string first = path.substr(0, end);
  for (const Ref<SceneObject>& child : object_->children()) {
    if (child->ownName() != first) continue;
    Ref<Transform> found = child->transform();
    // Children may share a name. When the rest of the path isn't found below this one, the loop
    // tries the next.
    if (end != std::string::npos) found = found->find(path.substr(end + 1));
    if (found) return found;
  }
  return none;
}

void Transform::detachChildren() {
  // Loops over a copy, because setParent takes the child out of the list.
  for (const Ref<SceneObject>& child : std::vector(object_->children())) {
    if (child) child->transform()->setParent(none);
  }
}

int Transform::siblingIndex() const { return object_->siblings().indexOf(*object_); }

void Transform::setSiblingIndex(int index) {
  requireMainThread();
  object_->siblings().move(*object_, index);
  // Only a rectangle's new place among its siblings is reported to the parent.
  if (rect_ && above()) detail::childrenChanged(*above());
}

void Transform::setAsLastSibling() { setSiblingIndex(std::numeric_limits<int>::max()); }

// Only logs and doesn't pass the call on: the tree walks use each object's transform_ without a
// check.
void Transform::die() { Log::error("The transform of \"" + name() + "\" can't be destroyed"); }

// Rectangles of the user interface

void Transform::makeRect() {
  if (rect_) return;
  // Read before the rectangle exists. Setting it again afterwards works out the anchored position
  // that keeps the object where it was.
  Vec3 position = localPosition_;
  rect_ = std::make_unique<RectPlace>();
  setLocalPosition(position);
  if (Transform* parent = above()) detail::childrenChanged(*parent);
}

Transform::RectPlace& Transform::place() {
  // The rectangle's getters and setters come through here first, so on a plain transform they
  // throw.
  if (!rect_) throw Error("\"" + name() + "\" has no rectangle");
  return *rect_;
}
const Transform::RectPlace& Transform::place() const {
  return const_cast<Transform*>(this)->place();
}

Rect Transform::parentRect() const {
  Transform* parent = above();
  return parent ? parent->rect() : Rect();
}

// The point of the parent's rectangle from which the place of the pivot is measured.
Vec2 Transform::anchorPoint() const {
  // With a parent's rectangle from x = -100 to 100, anchors at 0 and 1 and a pivot of 0.25, the
  // point lies at -100 + 200 * 0.25 = -50. Callers check rect_ beforehand.
  Rect parent = parentRect();
  Vec2 share = rect_->anchorMin + scaled(rect_->anchorMax - rect_->anchorMin, rect_->pivot);
  return Vec2{parent.x, parent.y} + scaled(parent.size(), share);
}

Vec2 Transform::anchoredSpace() const {
  // Equal anchors leave no space between them, which saves the walk up through the parents'
  // rectangles.
  if (same(place().anchorMin, place().anchorMax)) return {};
  return scaled(parentRect().size(), place().anchorMax - place().anchorMin);
}

Rect Transform::rect() const {
  if (!rect_) return {};
  // A parent 200 wide with anchors at 0.25 and 0.75 gives 100, and a sizeDelta of 20 makes it 120.
  // With a pivot of 0.25 the rectangle then reaches from x = -30 to 90.
  Vec2 size = anchoredSpace() + rect_->sizeDelta;
  return {-rect_->pivot.x * size.x, -rect_->pivot.y * size.y, size.x, size.y};
}

Vec2 Transform::anchorMin() const { return place().anchorMin; }
Vec2 Transform::anchorMax() const { return place().anchorMax; }
Vec2 Transform::pivot() const { return place().pivot; }
Vec2 Transform::anchoredPosition() const { return place().anchoredPosition; }
Vec2 Transform::sizeDelta() const { return place().sizeDelta; }

void Transform::setAnchorMin(const Vec2& anchor) {
  resize(*this, [&] { place().anchorMin = anchor; });
  changed();
}
void Transform::setAnchorMax(const Vec2& anchor) {
  resize(*this, [&] { place().anchorMax = anchor; });
  changed();
}
void Transform::setPivot(const Vec2& pivot) {
  if (same(place().pivot, pivot)) return;
  // The anchored position stays, so the rectangle shifts around its pivot. Its size doesn't
  // change, hence the separate notice.
  rect_->pivot = pivot;
  changed();
  detail::pivotMoved(*this);
}
void Transform::setAnchoredPosition(const Vec2& position) {
  place().anchoredPosition = position;
  changed();
}
void Transform::setSizeDelta(const Vec2& size) {
  if (same(place().sizeDelta, size)) return;
  rect_->sizeDelta = size;
  changed();
  detail::rectangleResized(*this);
}

Vec2 Transform::offsetMin() const {
  return place().anchoredPosition - scaled(place().sizeDelta, place().pivot);
}
Vec2 Transform::offsetMax() const { return offsetMin() + place().sizeDelta; }

void Transform::setOffsets(const Vec2& min, const Vec2& max) {
  // The reverse of offsetMin() and offsetMax(): offsets of -40 and 60 with a pivot of 0.5 give a
  // position of 10 and a sizeDelta of 100.
  place().anchoredPosition = min + scaled(max - min, place().pivot);
  // Needed here because setSizeDelta returns early when only the position is new.
  changed();
  setSizeDelta(max - min);
}
void Transform::setOffsetMin(const Vec2& offset) { setOffsets(offset, offsetMax()); }
void Transform::setOffsetMax(const Vec2& offset) { setOffsets(offsetMin(), offset); }

void Transform::setSize(Axis axis, float size) {
  float Vec2::*side = axis == Axis::Horizontal ? &Vec2::x : &Vec2::y;
  Vec2 delta = place().sizeDelta;
  // When the anchors already span 150, a size of 100 needs a delta of -50.
  delta.*side = size - anchoredSpace().*side;
  setSizeDelta(delta);
}

void Transform::setInset(Edge edge, float inset, float size) {
  float Vec2::*side = edge == Edge::Left || edge == Edge::Right ? &Vec2::x : &Vec2::y;
  bool far = edge == Edge::Right || edge == Edge::Top;
  float pivot = place().pivot.*side;
  RectPlace next = *rect_;
  // Both anchors go to the same edge, so sizeDelta is the full size on this axis. The other axis
  // stays as it is.
  next.anchorMin.*side = next.anchorMax.*side = far ? 1 : 0;
  next.sizeDelta.*side = size;
  // Measured from the edge to the pivot. With an inset of 10, a size of 100 and a pivot of 0.5,
  // the left edge gives 60 and the right edge -60.
  next.anchoredPosition.*side = far ? -inset - size * (1 - pivot) : inset + size * pivot;
  if (std::memcmp(&next, rect_.get(), sizeof next) == 0) return;
  resize(*this, [&] { *rect_ = next; });
  changed();
}

std::array<Vec3, 4> Transform::worldCorners() const {
  Rect own = rect();
  return {toWorld({own.x, own.y}), toWorld({own.x, own.top()}), toWorld({own.right(), own.top()}),
          toWorld({own.right(), own.y})};
}

}  // namespace engine
