#include "client/ui/widgets/lists/uscroll_view_nevigation.h"

#include "engine/base/record.h"
#include "engine/motion/tween.h"
#include "engine/ui/places.h"

namespace client::Vorn::UI {

using engine::clamp01;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;

// Finds the scroll area's parts, when the component starts or is first used.
void UScrollViewNevigation::start() {
  LUA_METHOD(start);
  if (!scrollRect) scrollRect = object()->get<UScrollRect>();
  if (!viewport) viewport = transform()->find("UViewport");
  if (!content) content = transform()->find("UViewport/UContent");
}

void UScrollViewNevigation::Nevigate(const Ref<Transform>& item) {
  LUA_METHOD(Nevigate, item);
  start();
  engine::updateAllCanvases();  // the item may be new, and not laid out yet
  Ref<UScrollRect> area = scrollRect;
  auto center = [&](const Ref<Transform>& place) {
    Vec2 middle = place->rect().center();
    return pointIn(*area->transform(), *place, {middle.x, middle.y, 0});
  };
  Vec3 way = center(item) - center(viewport);
  Vec2 spare = content->rect().size() - viewport->rect().size();
  Vec2 from = area->position();
  // On an axis on which everything fits, the area stays where it is.
  Vec2 goal{spare.x > 0 ? clamp01(from.x + way.x / spare.x) : from.x,
            spare.y > 0 ? clamp01(from.y + way.y / spare.y) : from.y};
  const Weak<UScrollRect> moved = area;
  auto put = [moved](const Vec2& at) { moved->ScrollArea::setPosition(at); };
  const int glide = area->BeginWay({area, [put, goal] { put(goal); }});
  engine::tweenTo<Vec2>([moved] { return moved->position(); },
                        [moved, put, glide](const Vec2& at) {
                          if (moved->IsOn(glide)) put(at);
                        },
                        goal, 0.8f)
      ->owner(area)
      ->onComplete({area, [moved, glide] { moved->EndWay(glide); }});
}

REGISTER_TYPE(UScrollViewNevigation);

}  // namespace client::Vorn::UI
