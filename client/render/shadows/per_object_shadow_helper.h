#pragma once
#include "client/render/shadows/per_object_shadow_impl.h"
#include "engine/scene/component.h"

namespace client {

// Gives single objects a sharp shadow of their own. The helper outlives scenes, and serves
// whichever shadow atlas the present pipeline asset draws. While there is no atlas, objects can't
// be registered.
class PerObjectShadowHelper : public engine::Component {
 public:
  PerObjectShadowHelper();

  static Ref<PerObjectShadowHelper> Instance();

  Ref<PerObjectShadowImpl> Impl() const;
  // Sets the atlas to serve. When it is a new one, it takes over the objects of the last one.
  void Impl(const Ref<PerObjectShadowImpl>& impl);

  // Gives an object, made of all these renderers, a shadow of its own. `id` is set if there is room
  // for one; with it the shadow is taken away again.
  void RegisterSliceData(const std::vector<Ref<engine::Renderer>>& renderers, int& id, int scale);
  void UnRegisterSliceData(int id);
  void Clear();

  // The light's direction and the shadow's colour hold for each atlas that comes later, too.
  void SetMainLightDirection(engine::Vec3 angles);
  void SetShadowColor(engine::Color color);

  bool onscreenStatistics = false;  // shows the shadow atlas on the debug display
  engine::Vec3 mainLightDirection{33, 33, 0};
  BOOST_DESCRIBE_CLASS(PerObjectShadowHelper, (engine::Component),
                       (onscreenStatistics, mainLightDirection), (), ())

 protected:
  void wake() override;
  void lateUpdate() override;

 private:
  void GiveColor();

  Ref<PerObjectShadowImpl> impl_;
  // Colour of the shadows; none leaves them that of their material.
  std::optional<engine::Color> shadowColor_;
};

}  // namespace client
