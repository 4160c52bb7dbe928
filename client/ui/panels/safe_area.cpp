/*
 * Turns the screen area that is free of cut-outs into anchors for the panel rectangle, and works
 * out how many interface units a pixel has. Refresh does this at the start, a second later and
 * when the orientation changes, but goes on only if the area, the screen size or the orientation
 * differs from last time. Other code reads the results through the static Scale and Corner, which
 * go by the Instance set in start.
 */
#include "client/ui/panels/safe_area.h"

#include "client/core/lua_event_manager.h"
#include "client/core/text/text_format.h"
#include "client/shell/game_settings.h"
#include "client/shell/sdk/sdk_manager.h"
#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/frame/routine.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/ui/canvas.h"

namespace client {

void SafeArea::start() {
  LUA_METHOD(start);
  Instance = Ref(this);
  if (!transform()->isRect()) {
    engine::Log::error("Cannot apply safe area - no RectTransform found on " + name());
    return engine::destroy(object());
  }
  Panel = transform();
  canvasPanel = transform()->parent();
  EventManager::Instance()->AddListener(EEventType::OnOrientationChange,
                                        {this, &SafeArea::EventRefresh});
  Refresh();
  engine::start(*this, [this]() -> engine::Routine {
    co_await engine::seconds(1);  // some devices know their cut-outs late
    Refresh();
  });
}

void SafeArea::EventRefresh(const Ref<IMessage>& message) {
  LUA_METHOD(EventRefresh, message);
  Refresh();
  // Comes after Refresh, so that the rules read the new values. They are told even if Refresh
  // found nothing changed.
  TellRules(LuaEventKey::OnOrientationChange);
}

void SafeArea::Refresh() {
  LUA_METHOD(Refresh);
  engine::Rect now = Conforming(GetSafeArea());
  engine::Vec2i screen{GameSettings::GetScreenWidth(), GameSettings::GetScreenHeight()};
  engine::Orientation orientation = engine::device().orientation;
  // Both areas have been through Conforming, so like is compared with like. lastOrientation_ is
  // empty at first and equals no orientation, so the first call always goes on.
  if (now == LastSafeArea && screen == lastScreenSize_ && orientation == lastOrientation_) return;
  lastScreenSize_ = screen;
  lastOrientation_ = orientation;
  ApplySafeArea(now);
  if (Ref<engine::Transform> canvas = canvasPanel) {
    // The canvas fits itself now, since the screen may have changed in this very frame.
    if (auto scaler = canvas->object()->get<engine::CanvasScaler>()) scaler->fit();
    // A canvas 1920 units wide on a screen of 2400 pixels gives 0.8 units in a pixel.
    scale_factory_x = engine::divide(canvas->rect().width, screen.x);
    scale_factory_y = engine::divide(canvas->rect().height, screen.y);
  }
  // Once set, this stays set. Only the horizontal extent counts, and with ConformX off it is
  // always the full width.
  if (LastSafeArea.x > 0 || LastSafeArea.width < screen.x) bAlienScreen_ = true;
  // Runs the listeners last, when the area and the scale are both in place.
  Changed()();
}

engine::CallbackList<void()>& SafeArea::Changed() {
  static auto& listeners = engine::Loop::untilEnd<engine::CallbackList<void()>>();
  return listeners;
}

engine::Vec2 SafeArea::Scale() {
  LUA_STATIC(SafeArea, Scale);
  Ref<SafeArea> area = Instance;
  return area ? engine::Vec2{area->scale_factory_x, area->scale_factory_y} : engine::Vec2{1, 1};
}

engine::Vec2 SafeArea::Corner() {
  LUA_STATIC(SafeArea, Corner);
  Ref<SafeArea> area = Instance;
  return area ? engine::Vec2{area->LastSafeArea.x, area->LastSafeArea.y} : engine::Vec2();
}

engine::Rect SafeArea::GetSafeArea() const {
  LUA_METHOD(GetSafeArea);
  engine::Rect area = engine::device().safeArea;
  // An area narrower than the screen already leaves out the cut-out, so the notch must not be
  // taken off again.
  if (area.width < GameSettings::GetScreenWidth()) return area;
  // Some phones tell of their notch only through their own interface, and others don't have that.
  float notch = 0;
  // If the call fails, notch stays 0 and the area keeps its full width.
  engine::guarded("notch", [&] { notch = SDKManager::Instance()->GetDeviceSafeArea(); });
  area.width -= notch;
  // With 2400 pixels and a notch of 80 the width becomes 2320. The area then starts at 80, except
  // in LandscapeRight, where it keeps its start and the gap falls on the right.
  if (engine::device().orientation != engine::Orientation::LandscapeRight) area.x = notch;
  return area;
}

engine::Rect SafeArea::Conforming(engine::Rect r) const {
  LUA_METHOD(Conforming, r);
  if (!ConformX) r.x = 0, r.width = GameSettings::GetScreenWidth();
  if (!ConformY) r.y = 0, r.height = GameSettings::GetScreenHeight();
  return r;
}

void SafeArea::ApplySafeArea(engine::Rect r) {
  LUA_METHOD(ApplySafeArea, r);
  float width = GameSettings::GetScreenWidth(), height = GameSettings::GetScreenHeight();
  // Needed for callers other than Refresh; an area that conforms already comes out the same.
  r = Conforming(r);
  // Stored before the panel is looked for, so Corner and the next comparison work without one.
  LastSafeArea = r;
  Ref<engine::Transform> panel = Panel;
  if (!panel) return;
  // Anchors are shares of the screen: a left edge at 240 of 2400 pixels becomes 0.1.
  panel->setAnchorMin({engine::divide(r.x, width), engine::divide(r.y, height)});
  panel->setAnchorMax({engine::divide(r.right(), width), engine::divide(r.top(), height)});
  if (!Logging) return;
  engine::Log::info(FormatText(
      "New safe area applied to {0}: x={1}, y={2}, w={3}, h={4} on full extents w={5}, h={6}",
      {name(), r.x, r.y, r.width, r.height, width, height}));
}

bool SafeArea::CheckAlienScreen() const {
  LUA_METHOD(CheckAlienScreen);
  return bAlienScreen_;
}

int SafeArea::GetScreenOrientation() const {
  LUA_METHOD(GetScreenOrientation);
  switch (engine::device().orientation) {
    case engine::Orientation::LandscapeLeft: return 1;
    case engine::Orientation::LandscapeRight: return 0;
    default: return -1;
  }
}

REGISTER_TYPE(SafeArea);

}  // namespace client
