/*
 * Waits, frame by frame, until the content outgrows the registered view, then moves it once and
 * forgets the view, so that later scrolling isn't overridden.
 */
#include "client/ui/widgets/lists/uset_content_pos.h"

#include "engine/base/record.h"

namespace client::Vorn::UI {

USetContentPos::USetContentPos() {
  LUA_CONSTRUCTOR(USetContentPos);
  join(engine::Pass::LateUpdate);
}

void USetContentPos::Register(const Ref<engine::Transform>& trans) {
  LUA_METHOD(Register, trans);
  view_ = trans;
}

void USetContentPos::lateUpdate() {
  LUA_METHOD(lateUpdate);
  Ref<engine::Transform> view = view_;
  if (!view) return;
  Ref<engine::Transform> own = transform();
  float beyond = own->rect().height - view->rect().height;
  if (beyond <= 0) return;
  // Content 900 high in a view of 600 goes to y 300.
  own->setAnchoredPosition({own->anchoredPosition().x, beyond});
  view_ = none;
}

REGISTER_TYPE(USetContentPos);

}  // namespace client::Vorn::UI
