#pragma once
#include "client/render/shadows/per_object_shadow_impl.h"
#include "engine/scene/component.h"

namespace client {

// Gives single objects a sharp shadow of their own. It outlives scenes, and serves whichever atlas the
// present pipeline asset draws. While there is none, nothing is registered.
class PerObjectShadowHelper : public engine::Component {
 public:
  PerObjectShadowHelper();

  static Ref<PerObjectShadowHelper> Instance();

  Ref<PerObjectShadowImpl> Impl() const;
  // The first atlas of another pipeline asset gets the objects of the last one.
  void Impl(const Ref<PerObjectShadowImpl>& impl);

  // A shadow around all of the renderers. The id is set when there is room for one, and takes it away
  // again.
  void RegisterSliceData(const std::vector<Ref<engine::Renderer>>& renderers, Out<int> id,
                         int scale);
  void UnRegisterSliceData(int id);
  void Clear();

  // Also for each atlas that comes later.
  void SetMainLightDirection(engine::Vec3 angles);
  void SetShadowColor(engine::Color color);

  bool onscreenStatistics = false;  // on the debug display
  engine::Vec3 mainLightDirection{33, 33, 0};
  BOOST_DESCRIBE_CLASS(PerObjectShadowHelper, (engine::Component),
                       (onscreenStatistics, mainLightDirection), (), ())

 protected:
  void wake() override;
  void lateUpdate() override;

 private:
  void GiveColor();

  Ref<PerObjectShadowImpl> impl_;
  std::optional<engine::Color> shadowColor_;  // none: that of the material
};

}  // namespace client
