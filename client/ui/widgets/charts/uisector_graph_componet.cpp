/*
 * Scales and moves three pictures that together form one chart. Both public calls first go through
 * the set-up, which notes the pictures' first places and gives them materials of their own. New
 * weights end the running slides and work out the positions afresh from those places and the
 * stored offsets, while a slide starts from where its picture is now.
 */
#include "client/ui/widgets/charts/uisector_graph_componet.h"

#include "engine/base/record.h"
#include "engine/motion/tween.h"

namespace client::Vorn::UI {

using engine::Vec3;

std::array<Ref<engine::Graphic>, 3> UISectorGraphComponet::Images() const {
  LUA_METHOD(Images);
  return {_image1, _image2, _image3};
}

// Sets the pictures up, when the chart wakes or is first used. One that still lacks a picture does
// so at its next use.
void UISectorGraphComponet::wake() {
  LUA_METHOD(wake);
  if (isAwake_) return;
  for (const Ref<engine::Graphic>& image : Images()) {
    if (!image) return;
  }
  isAwake_ = true;
  const Vec3 offsets[] = {offset1, offset2, offset3};
  const bool isCopy = !places_.empty();  // a copy of a chart whose pictures have moved already
  for (int i = 0; const Ref<engine::Graphic>& image : Images()) {
    if (!isCopy) {
      places_.push_back(image->transform()->localPosition());
      image->transform()->setLocalPosition(places_[i] + offsets[i]);
    }
    // Each picture needs its own copy, since `_scale` differs between them and a shared material
    // would hold just the last value.
    if (auto shared = image->material()) image->setMaterial(New<engine::Material>(shared));
    ++i;
  }
}

void UISectorGraphComponet::SetSectorGraphWeight(float scale1, float scale2, float scale3) {
  LUA_METHOD(SetSectorGraphWeight, scale1, scale2, scale3);
  wake();
  _scale1 = scale1;
  _scale2 = scale2;
  _scale3 = scale3;
  UpdateWeights();
}

void UISectorGraphComponet::UpdateWeights() {
  LUA_METHOD(UpdateWeights);
  // The list is emptied before the first kill, so code that an ending slide runs can't upset this
  // loop by adding to it.
  for (const Ref<engine::Tween>& slide : std::exchange(slides_, {})) engine::kill(slide, true);
  const Vec3 offsets[] = {offset1, offset2, offset3};
  const float scales[] = {_scale1, _scale2, _scale3};
  const auto images = Images();
  for (size_t i = 0; i < places_.size(); ++i) {
    const Ref<engine::Graphic>& image = images[i];
    float scale = scales[i];
    image->transform()->setLocalScale({scale, scale, 0});
    // The weight moves the place but not the offset: place (10, 20, 0), weight 1.5 and offset (2,
    // 0, 0) give (17, 30, 0).
    image->transform()->setLocalPosition(places_[i] * scale + offsets[i]);
    if (auto own = image->material()) own->set("_scale", engine::divide(1.0f, scale));
  }
}

void UISectorGraphComponet::StartOffsetAnimation(const Delegate<void()>& callBack,
                                                 const Vec3& offset1, const Vec3& offset2,
                                                 const Vec3& offset3, float duration) {
  LUA_METHOD(StartOffsetAnimation, callBack, offset1, offset2, offset3, duration);
  wake();
  this->offset1 = offset1;
  this->offset2 = offset2;
  this->offset3 = offset3;
  auto slide = [duration](const Ref<engine::Graphic>& image, const Vec3& offset) {
    Ref<engine::Transform> place = image->transform();
    return moveLocalTo(place, place->localPosition() + offset, duration);
  };
  slides_.push_back(slide(_image1, offset1));
  slides_.push_back(slide(_image2, offset2));
  slides_.push_back(slide(_image3, offset3));
  // The slides share one duration, so the last alone reports the end, and the callback isn't
  // called three times.
  slides_.back()->onComplete(callBack);
}

REGISTER_TYPE(UISectorGraphComponet);

}  // namespace client::Vorn::UI
