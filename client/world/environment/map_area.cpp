/*
 * Writes an area's name flat on the ground once its model has loaded. SetData must come before
 * Start, because Start and TakeModel use the root, name and place that it stores. Hiding moves the
 * label to another layer; the object stays active.
 */
#include "client/world/environment/map_area.h"

#include <algorithm>

#include "client/world/environment/map_area_manager.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/text.h"

namespace client {
namespace {

constexpr float width = 300, fontSize = 360;
constexpr float height = 12;  // height of the area's name above the ground
constexpr int queue = 4600;   // drawn over all that is transparent

}  // namespace

void MapArea::SetData(const Ref<engine::Transform>& labelRoot, const std::string& text,
                      engine::Vec2 place) {
  LUA_METHOD(SetData, labelRoot, text, place);
  root = labelRoot;
  name = text;
  position = place;
}

void MapArea::Start() {
  LUA_METHOD(Start);
  model_.Wear(MapAreaManager::mapTextPath, root, this, &MapArea::TakeModel);
}
void MapArea::Enable() { LUA_METHOD(Enable); }

void MapArea::TakeModel() {
  LUA_METHOD(TakeModel);
  Ref<engine::SceneObject> object = model_.Model();
  Ref<engine::Transform> label = object->transform();
  label_ = label;
  // Kept before SetVisible can change the layer, since showing the label again needs it.
  originLayer_ = object->layer();
  label->setSize(engine::Transform::Axis::Horizontal, width);
  if (auto text = object->get<engine::WorldText>()) {
    text->text = name;
    text->fontSize = fontSize;
    text->align = engine::TextAlign::Center;
  }
  // The place is flat, so its y is the world's z: (40, 70) becomes (40, 12, 70).
  label->setPosition({position.x, height, position.y});
  label->setRotation(engine::fromEuler(90, 0, 0));
  auto renderer = object->get<engine::MeshRenderer>();
  if (Ref<engine::Material> material = renderer ? renderer->material() : none) {
    material->setQueue(queue);
  }
  // The areas may have been shown or hidden while the model loaded, so the manager's present state
  // counts.
  SetVisible(MapAreaManager::Instance()->GetMapAreaShow());
}

void MapArea::SetVisible(bool show) {
  LUA_METHOD(SetVisible, show);
  int hidden = std::max(0, engine::Layers::number("InVisableLayer"));
  if (label_) label_->object()->setLayer(show ? originLayer_ : hidden);
}

void MapArea::Destroy() {
  LUA_METHOD(Destroy);
  model_.TakeOff();
}

}  // namespace client
