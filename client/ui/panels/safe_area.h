#pragma once
#include <optional>

#include "client/core/event_manager.h"
#include "engine/device/device.h"
#include "engine/scene/component.h"

namespace client {

// Keeps the rectangle that holds the panels clear of the screen's cut-outs and round corners, and
// tells how large a pixel is for the panels. It follows the device when that turns.
class SafeArea : public engine::Component {
 public:
  void Refresh();
  void EventRefresh(const Ref<IMessage>& message);

  // Told when the room for panels or its scale has changed, to those that keep clear of cut-outs or
  // cover them.
  static engine::CallbackList<void()>& Changed();
  // The units of the panels in a pixel, and the lower left corner of the panels' room in pixels.
  // Without panels both are those of the screen.
  static engine::Vec2 Scale();
  static engine::Vec2 Corner();

  engine::Rect GetSafeArea() const;  // the screen without cut-outs, as the device tells it now
  void ApplySafeArea(engine::Rect r);
  bool CheckAlienScreen() const;  // whether the screen has had a cut-out
  // The side on which the device lies: 1 for the left one, 0 for the right one, else -1.
  int GetScreenOrientation() const;

  static inline Weak<SafeArea> Instance;           // the safe area that started last
  Weak<engine::Transform> Panel;                   // the rectangle that holds the panels
  Weak<engine::Transform> canvasPanel;             // the canvas above that rectangle
  float scale_factory_x = 0, scale_factory_y = 0;  // units of the user interface in a pixel
  engine::Rect LastSafeArea;                       // the area that was applied last, in pixels
  bool ConformX = true, ConformY = true;
  bool Logging = false;
  BOOST_DESCRIBE_CLASS(SafeArea, (engine::Component),
                       (Instance, Panel, canvasPanel, scale_factory_x, scale_factory_y,
                        LastSafeArea, ConformX, ConformY, Logging),
                       (), ())

 protected:
  void start() override;

 private:
  // Widens the area to the whole screen on the axes on which the panels don't keep clear of
  // cut-outs.
  engine::Rect Conforming(engine::Rect r) const;

  engine::Vec2i lastScreenSize_;
  std::optional<engine::Orientation> lastOrientation_;
  bool bAlienScreen_ = false;
};

}  // namespace client
