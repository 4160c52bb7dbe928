#include "client/ui/widgets/pages/uswitch_panel.h"

#include "client/scene/drag/udrag_panel.h"
#include "client/shell/game_settings.h"
#include "engine/base/record.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;

void USwitchPanel::wake() {
  LUA_METHOD(wake);
  screenWidth_ = static_cast<float>(GameSettings::GetScreenWidth());
  Ref<engine::SceneObject> page = cellObj;
  Ref<engine::SceneObject> next = engine::copy(page, object()),
                           before = engine::copy(page, object());
  for (const auto& one : {page, next, before}) {
    Ref<Transform> place = one->transform();
    place->setParent(transform());
    place->setLocalScale(engine::Vec3::one);
    place->setAnchoredPosition({screenWidth_ * static_cast<float>(cellObjs_.size()), 0});
    if (auto drag = one->get<UDragPanel>()) {
      drag->turnRight = {this, &USwitchPanel::NavigateRight};
      drag->turnLeft = {this, &USwitchPanel::NavigateLeft};
    }
    one->setActive(one == page);
    cellObjs_.emplace_back(place);
  }
  before->transform()->setAnchoredPosition({-screenWidth_, 0});
  before->transform()->setAsFirstSibling();
  transform()->setAnchoredPosition({});
}

void USwitchPanel::Initialize(int count, int currentIndex, const Call_lua_int_trans& OnShowAction,
                              const Call_lua_int_trans& preLoadAction) {
  LUA_METHOD(Initialize, count, currentIndex, OnShowAction, preLoadAction);
  count_ = count;
  currentIndex_ = currentIndex;
  onShowAction_ = OnShowAction;
  preLoadAction_ = preLoadAction;
  preLoadAction(currentIndex, cellObjs_.at(0));
  if (currentIndex < count) preLoadAction(currentIndex + 1, cellObjs_.at(1));
  if (currentIndex > 1) preLoadAction(currentIndex - 1, cellObjs_.at(2));
  OnShowAction(currentIndex, cellObjs_.at(0));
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
  switchRight_ = right;
  engine::Vec2 place = transform()->anchoredPosition();
  place.x += right ? -screenWidth_ : screenWidth_;
  slide_ = moveAnchoredTo(transform(), place, navigateDuration);
  slide_->onComplete({this, &USwitchPanel::OnTweenFinish});
  transform()->child(right ? 2 : 0)->object()->setActive(true);
}

// The page that waited on the other side goes round and becomes the next one to come.
void USwitchPanel::OnTweenFinish() {
  LUA_METHOD(OnTweenFinish);
  slide_ = none;
  const int last = 2, way = switchRight_ ? 1 : -1;
  currentIndex_ += way;
  Ref<Transform> moved = transform()->child(switchRight_ ? 0 : last);
  moved->setSiblingIndex(switchRight_ ? last : 0);
  engine::Vec2 panel = transform()->anchoredPosition();
  moved->setAnchoredPosition({screenWidth_ * static_cast<float>(way) - panel.x, -panel.y});
  transform()->child(switchRight_ ? 0 : last)->object()->setActive(false);
  const int page = currentIndex_, next = page + way;
  Ref<Transform> shown = transform()->child(1);
  if (next >= 1 && next <= count_) {
    engine::guarded("USwitchPanel", [&] { preLoadAction_(next, moved); });
  }
  onShowAction_(page, shown);
}

REGISTER_TYPE(USwitchPanel);

}  // namespace client
