/*
 * Answers questions about a ground rectangle that is stored as centre and size, working from its
 * corners, and offers the answers to Lua. The y of a 2D value stands for world z.
 */
#include "client/scene/view_port.h"

#include <cstdio>

#include "client/core/lua/value_members.h"

namespace client {

using engine::Rect;
using engine::Vec2;

Rect ViewPort::RectInfo() const {
  // Centre (50, 40) and size (100, 80) give the corner (0, 0).
  Vec2 min = Min();
  return {min.x, min.y, Size.x, Size.y};
}

bool ViewPort::Contain(engine::Vec3 pos) const { return Contain(Vec2(pos.x, pos.z)); }

bool ViewPort::Contain(Vec2 pos) const {
  Vec2 min = Min(), max = Max();
  return min.x <= pos.x && pos.x <= max.x && min.y <= pos.y && pos.y <= max.y;
}

bool ViewPort::IsSurround(const ViewPort& other) const {
  // Two opposite corners are enough, as the sides run along the axes. Edges count, so a rectangle
  // surrounds itself.
  return Contain(other.Min()) && Contain(other.Max());
}

bool ViewPort::Equals(const ViewPort& other) const {
  // ViewPortCenter and FarPlaneDistance aren't compared.
  return engine::ExactEqual()(RectInfo(), other.RectInfo());
}

std::string ViewPort::ToString() const {
  char text[128];
  std::snprintf(text, sizeof text, "(%.1f, %.1f) (%.1f, %.1f)", Center.x, Center.y, Size.x, Size.y);
  return text;
}

LUA_VALUE(ViewPort);
LUA_VALUE_GET(ViewPort, Min);
LUA_VALUE_GET(ViewPort, Max);
LUA_VALUE_GET(ViewPort, RectInfo);
LUA_VALUE_METHOD(1, ViewPort, Contain, engine::Vec3);
LUA_VALUE_METHOD(2, ViewPort, Contain, Vec2);
LUA_VALUE_METHOD(1, ViewPort, IsOverlaps, const Rect&);
LUA_VALUE_METHOD(1, ViewPort, IsSurround, const ViewPort&);
LUA_VALUE_METHOD(1, ViewPort, Equals, const ViewPort&);
LUA_VALUE_METHOD(1, ViewPort, ToString);

}  // namespace client
