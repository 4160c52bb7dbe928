/*
 * Merges all redraw requests since the last check into one, and supplies an empty default Clear.
 */
#include "client/render/features/imanual_update.h"

#include <utility>

namespace client::Vorn::Rendering {

bool IManualUpdate::Valid() {
  LUA_METHOD(Valid);
  return std::exchange(immediately, false);
}

void IManualUpdate::Clear() { LUA_METHOD(Clear); }

}  // namespace client::Vorn::Rendering
