/*
 * Sizes and places a list's cell through its transform, which holds all the state, so each reading
 * follows the last change. An edge is the anchored position plus that side of the rect, which
 * counts from the pivot. Hence the anchors have to be set first, then the size, then an edge.
 */
#include "client/ui/widgets/lists/ureuse_cell.h"

#include "client/ui/widgets/own_scale.h"
#include "engine/base/record.h"

namespace client::Vorn::UI {

using engine::Vec2;

// Counts relative to the span of the anchors: where they lie apart, 0 means as wide as that span.
float UReuseCell::Width() const { LUA_GET(Width, transform()->sizeDelta().x); }
void UReuseCell::Width(float value) {
  LUA_SET(Width, value);
  transform()->setSizeDelta({value, Height()});
}
float UReuseCell::Height() const { LUA_GET(Height, transform()->sizeDelta().y); }
void UReuseCell::Height(float value) {
  LUA_SET(Height, value);
  transform()->setSizeDelta({Width(), value});
}

float UReuseCell::Left() const {
  LUA_GET(Left);
  return transform()->anchoredPosition().x + transform()->rect().x;
}
// With a rect from -50 to 50, a value of 20 gives the position 70, and reading gives 70 - 50 = 20
// again.
void UReuseCell::Left(float value) {
  LUA_SET(Left, value);
  transform()->setAnchoredPosition({value - transform()->rect().x, 0});
}
float UReuseCell::Right() const {
  LUA_GET(Right);
  return transform()->anchoredPosition().x + transform()->rect().right();
}
void UReuseCell::Right(float value) {
  LUA_SET(Right, value);
  transform()->setAnchoredPosition({value - transform()->rect().right(), 0});
}
float UReuseCell::Top() const {
  LUA_GET(Top);
  return transform()->anchoredPosition().y + transform()->rect().top();
}
void UReuseCell::Top(float value) {
  LUA_SET(Top, value);
  transform()->setAnchoredPosition({0, value - transform()->rect().top()});
}
float UReuseCell::Bottom() const {
  LUA_GET(Bottom);
  return transform()->anchoredPosition().y + transform()->rect().y;
}
void UReuseCell::Bottom(float value) {
  LUA_SET(Bottom, value);
  transform()->setAnchoredPosition({0, value - transform()->rect().y});
}

void UReuseCell::SetOffsetHorizontal(float left, float right) {
  LUA_METHOD(SetOffsetHorizontal, left, right);
  transform()->setOffsetMin({left, transform()->offsetMin().y});
  transform()->setOffsetMax({-right, transform()->offsetMax().y});
}
// Both distances count inwards, and y grows upwards: 10 and 5 give a maximum of -10 and a minimum
// of 5.
void UReuseCell::SetOffsetVertical(float top, float bottom) {
  LUA_METHOD(SetOffsetVertical, top, bottom);
  transform()->setOffsetMin({transform()->offsetMin().x, bottom});
  transform()->setOffsetMax({transform()->offsetMax().x, -top});
}

void UReuseCell::SetAnchors(Vec2 min, Vec2 max) {
  LUA_METHOD(SetAnchors, min, max);
  transform()->setAnchorMin(min);
  transform()->setAnchorMax(max);
}
// A scale beyond the range is clamped, so 1.5 gives 1.
void UReuseCell::SetScale(float scale) {
  LUA_METHOD(SetScale, scale);
  SetOwnScale(*transform(), engine::Vec3::one * engine::clamp01(scale));
}
void UReuseCell::setSibIndex(int index) {
  LUA_METHOD(setSibIndex, index);
  transform()->setSiblingIndex(index);
}

REGISTER_TYPE(UReuseCell);

}  // namespace client::Vorn::UI
