/*
 * Draws models through the camera on its own object into one texture of 512 by 512, which several
 * images can show. An image may be named before or after waking: it is noted in images_, and
 * waking hands the texture to those noted so far. On destruction the images let go of the texture
 * before it is released.
 */
#include "client/ui/panels/urender_model.h"

#include <algorithm>

#include "engine/base/record.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;

namespace {

// Puts an object and its active children on a layer.
void PutOnLayer(const Ref<SceneObject>& object, int layer) {
  object->setLayer(layer);
  for (const Ref<SceneObject>& child : object->children()) {
    // An inactive child is skipped with everything below it, and keeps its layer until a later
    // walk finds it active.
    if (child->active()) PutOnLayer(child, layer);
  }
}

}  // namespace

void URenderModel::wake() {
  LUA_METHOD(wake);
  renderCamera = object()->get<engine::Camera>();
  renderTexture_ = engine::RenderTexture::temporary({512, 512});
  if (renderCamera) renderCamera->target = renderTexture_;
  for (const Ref<engine::RawImage> image : images_) {
    if (image) image->setTexture(renderTexture_);
  }
}

// Takes the picture out of its images: their panel may still be on its way out, and a lost picture
// would be white there.
void URenderModel::onDestroy() {
  LUA_METHOD(onDestroy);
  for (const Ref<engine::RawImage> image : images_) {
    // An image that has been given another texture since then keeps it.
    if (image && image->texture() == renderTexture_) image->setTexture(none);
  }
  engine::release(renderTexture_);
}

Ref<SceneObject> URenderModel::Show3dModelWithRawImage(const Ref<SceneObject>& obj,
                                                       const Ref<engine::RawImage>& image,
                                                       engine::Vec3 pos, engine::Vec3 rotation,
                                                       float scale) {
  LUA_METHOD(Show3dModelWithRawImage, obj, image, pos, rotation, scale);
  return Show(obj, image, pos, rotation, scale);
}
Ref<SceneObject> URenderModel::Show3dModelWithRawImage(const Ref<engine::Template>& obj,
                                                       const Ref<engine::RawImage>& image,
                                                       engine::Vec3 pos, engine::Vec3 rotation,
                                                       float scale) {
  LUA_METHOD_N(2, Show3dModelWithRawImage, obj, image, pos, rotation, scale);
  return Show(obj, image, pos, rotation, scale);
}

template <class Source>
Ref<SceneObject> URenderModel::Show(const Ref<Source>& source, const Ref<engine::RawImage>& image,
                                    engine::Vec3 pos, engine::Vec3 rotation, float scale) {
  // Before wake the texture is still empty; the entry in images_ lets wake supply it later.
  if (image) image->setTexture(renderTexture_);
  // Three models shown in one image still leave a single entry.
  if (std::count(images_.begin(), images_.end(), image) == 0) images_.push_back(image);
  Ref<SceneObject> model = engine::copy(source, modelRoot ? modelRoot->object() : none);
  if (!model) return none;
  Ref<engine::Transform> place = model->transform();
  place->setLocalPosition(pos);
  place->setLocalEulerAngles(rotation);
  place->setLocalScale({scale, scale, scale});
  int layer = engine::Layers::number("UIModelLayer");
  // The walk starts at the component's own object, not at the copy, so modelRoot has to lie below
  // it for the copy to be reached. A negative number leaves the layers alone.
  if (layer >= 0) PutOnLayer(object(), layer);
  return model;
}

REGISTER_TYPE(URenderModel);

}  // namespace client
