#include "client/ui/panels/uscreen_blur.h"

#include "engine/base/record.h"

namespace client::Vorn::UI {

void UScreenBlur::manualReset(const Delegate<void()>& finishCb) {
  LUA_METHOD(manualReset, finishCb);
  finishCb();
}

void UScreenBlur::ReleaseCapture() { LUA_METHOD(ReleaseCapture); }

REGISTER_TYPE(UScreenBlur);

}  // namespace client::Vorn::UI
