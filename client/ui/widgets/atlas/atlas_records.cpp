/*
 * Computes the far edges of rectangles and exposes two of the atlas's records to Lua.
 */
#include "client/ui/widgets/atlas/atlas_records.h"

namespace client::DOvezu {

int IntegerRectangle::right() const { LUA_GET(right, x + width); }
int IntegerRectangle::top() const { LUA_GET(top, y + height); }

LUA_EXPOSE(SaveTextureData);
LUA_EXPOSE(GetTextureData);

}  // namespace client::DOvezu
