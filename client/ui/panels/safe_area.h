#pragma once
#include <optional>

#include "client/core/event_manager.h"
#include "engine/device/device.h"
#include "engine/scene/component.h"

namespace client {

// Keeps its rectangle, which holds the panels, clear of cut-outs and round corners, and tells how large
// a pixel is for them. It follows the device when that turns.
class SafeArea : public engine::Component {
 public:
  void Refresh();
  void EventRefresh(const Ref<IMessage>& message);

  // For those that keep clear of cut-outs, or cover them: the room for panels or its scale has changed.
  static engine::CallbackList<void()>& Changed();
  // Of the panels: units in a pixel, and the lower left corner of their room, in pixels. Without panels the
  // screen itself.
  static engine::Vec2 Scale();
  static engine::Vec2 Corner();

  engine::Rect GetSafeArea() const;  // as the device has it now
  void ApplySafeArea(engine::Rect r);
  bool CheckAlienScreen() const;     // whether the screen has had a cut-out
  int GetScreenOrientation() const;  // 1 on its left side, 0 on its right one, else -1

  static inline Weak<SafeArea> Instance;           // that started last
  Weak<engine::Transform> Panel;                   // its own rectangle
  Weak<engine::Transform> canvasPanel;             // the one above
  float scale_factory_x = 0, scale_factory_y = 0;  // units of the user interface in a pixel
  engine::Rect LastSafeArea;                       // in pixels, as applied
  bool ConformX = true, ConformY = true;
  bool Logging = false;
  BOOST_DESCRIBE_CLASS(SafeArea, (engine::Component),
                       (Instance, Panel, canvasPanel, scale_factory_x, scale_factory_y,
                        LastSafeArea, ConformX, ConformY, Logging),
                       (), ())

 protected:
  void start() override;

 private:
  // As wide or high as the screen where the panel doesn't follow it.
  engine::Rect Conforming(engine::Rect r) const;

  engine::Vec2i lastScreenSize_;
  std::optional<engine::Orientation> lastOrientation_;
  bool bAlienScreen_ = false;
};

}  // namespace client
