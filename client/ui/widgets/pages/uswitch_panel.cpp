#include "client/ui/widgets/pages/uswitch_panel.h"

#include "client/scene/drag/udrag_panel.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/safe_area.h"
#include "engine/base/record.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;

// Makes the three pages, when the panel wakes or gets its first data.
void USwitchPanel::wake() {
  LUA_METHOD(wake);
  if (isAwake_ || (!hasPages_ && !cellObj)) return;  // the rules may name the page later
  isAwake_ = true;
  if (!std::exchange(hasPages_, true)) {
    Ref<engine::SceneObject> page = cellObj;
    Ref<engine::SceneObject> next = engine::copy(page, object()),
                             before = engine::copy(page, object());
    for (const auto& one : {before, page, next}) {
      one->transform()->setParent(transform());
      one->transform()->setAsLastSibling();
      one->transform()->setLocalScale(engine::Vec3::one);
    }
  }
  for (const auto& one : object()->children()) {
    if (auto drag = one->get<UDragPanel>()) {
      drag->turnRight = {this, &USwitchPanel::NavigateRight};
      drag->turnLeft = {this, &USwitchPanel::NavigateLeft};
    }
  }
  PutPages();
}

// Places the three pages. The middle one shows.
void USwitchPanel::PutPages() {
  LUA_METHOD(PutPages);
  engine::kill(std::exchange(slide_, none));
  screenWidth_ = static_cast<float>(GameSettings::GetScreenWidth()) * SafeArea::Scale().x;
  transform()->setAnchoredPosition({});
  for (int i = 0; i < 3; ++i) {
    Ref<Transform> page = transform()->child(i);
    page->setAnchoredPosition({screenWidth_ * static_cast<float>(i - 1), 0});
    page->object()->setActive(i == 1);
  }
}

void USwitchPanel::Initialize(int count, int currentIndex, const Call_lua_int_trans& OnShowAction,
                              const Call_lua_int_trans& preLoadAction) {
  LUA_METHOD(Initialize, count, currentIndex, OnShowAction, preLoadAction);
  wake();
  count_ = count;
  currentIndex_ = currentIndex;
  onShowAction_ = OnShowAction;
  preLoadAction_ = preLoadAction;
  PutPages();  // the panel may have been turned to another page before
  Ref<Transform> before = transform()->child(0), shown = transform()->child(1),
                 next = transform()->child(2);
  // Whoever fills a page may fill the whole panel anew, which then counts.
  const int filling = ++fillings_;
  auto isLatest = [&] { return fillings_ == filling; };
  preLoadAction(currentIndex, shown);
  if (isLatest() && currentIndex < count) preLoadAction(currentIndex + 1, next);
  if (isLatest() && currentIndex > 1) preLoadAction(currentIndex - 1, before);
  if (isLatest()) OnShowAction(currentIndex, shown);
}

void USwitchPanel::NavigateRight() {
  LUA_METHOD(NavigateRight);
  if (currentIndex_ < count_) Slide(true);
}
void USwitchPanel::NavigateLeft() {
  LUA_METHOD(NavigateLeft);
  if (currentIndex_ > 1) Slide(false);
}

void USwitchPanel::Slide(bool right) {
  LUA_METHOD(Slide, right);
  if (slide_ && slide_->isActive()) return;
  PutPages();  // the screen may have another size by now
  switchRight_ = right;
  engine::Vec2 place = transform()->anchoredPosition();
  place.x += right ? -screenWidth_ : screenWidth_;
  slide_ = moveAnchoredTo(transform(), place, navigateDuration);
  slide_->onComplete({this, &USwitchPanel::OnTweenFinish});
  transform()->child(right ? 2 : 0)->object()->setActive(true);
}

// Ends a slide. The page that waited on the other side goes round and becomes the next one to come.
void USwitchPanel::OnTweenFinish() {
  LUA_METHOD(OnTweenFinish);
  slide_ = none;
  const int last = 2, way = switchRight_ ? 1 : -1;
  currentIndex_ += way;
  Ref<Transform> moved = transform()->child(switchRight_ ? 0 : last);
  moved->setSiblingIndex(switchRight_ ? last : 0);
  PutPages();
  const int page = currentIndex_, next = page + way, filling = fillings_;
  Ref<Transform> shown = transform()->child(1);
  if (next >= 1 && next <= count_) {
    engine::guarded("USwitchPanel", [&] { preLoadAction_(next, moved); });
  }
  if (fillings_ == filling) onShowAction_(page, shown);
}

REGISTER_TYPE(USwitchPanel);

}  // namespace client
