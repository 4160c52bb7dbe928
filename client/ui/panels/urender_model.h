#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/assets/template.h"
#include "engine/graphics/camera.h"
#include "engine/ui/raw_image.h"

namespace client {

// Shows models in a picture of the user interface, such as a hero's portrait. The component stands
// on the camera that looks at the models.
class URenderModel : public engine::Component {
 public:
  // Shows a copy of the object or loaded template, and answers the copy, which belongs to the
  // caller. Earlier models stay in the picture.
  Ref<engine::SceneObject> Show3dModelWithRawImage(const Ref<engine::SceneObject>& obj,
                                                   const Ref<engine::RawImage>& image,
                                                   engine::Vec3 pos, engine::Vec3 rotation,
                                                   float scale);
  Ref<engine::SceneObject> Show3dModelWithRawImage(const Ref<engine::Template>& obj,
                                                   const Ref<engine::RawImage>& image,
                                                   engine::Vec3 pos, engine::Vec3 rotation,
                                                   float scale);

  Weak<engine::Camera> renderCamera;
  Weak<engine::Transform> modelRoot;  // the models stand below this object
  BOOST_DESCRIBE_CLASS(URenderModel, (engine::Component), (renderCamera, modelRoot), (), ())

 protected:
  void wake() override;
  void onDestroy() override;

 private:
  template <class Source>
  Ref<engine::SceneObject> Show(const Ref<Source>& source, const Ref<engine::RawImage>& image,
                                engine::Vec3 pos, engine::Vec3 rotation, float scale);

  Ref<engine::RenderTexture> renderTexture_;
  // Images that show the picture, or will from its first frame on.
  std::vector<Weak<engine::RawImage>> images_;
};

}  // namespace client
