#pragma once
#include <array>
#include <vector>

#include "client/core/event_manager.h"
#include "client/render/quality/game_quality.h"
#include "engine/graphics/renderer.h"

namespace client {

// Stands on a model and tells what its renderers look like at each quality level.
class TelmQualityFeature : public engine::Component {
 public:
  void OnQualityChange(const Ref<IMessage>& message);
  void UpdateCurQuality(bool isForce);
  void ForeUpdateCurQuality();
  // Called when the model has got other renderers.
  void Refresh();
  // Applies the look of a quality level. With `isForce` also that of the present one, since it may
  // have been changed.
  void UpdateFeature(int qualityLevel, bool isForce);

  // One value for each quality level, from Low on.
  std::array<uint32_t, 4> RenderLayer{};
  std::array<bool, 4> CastShadow{}, ReceiveShadow{};
  static constexpr int DefaultQualityLevel = 2;
  BOOST_DESCRIBE_CLASS(TelmQualityFeature, (engine::Component),
                       (RenderLayer, CastShadow, ReceiveShadow, DefaultQualityLevel), (), ())

 protected:
  void onEnable() override;
  void onDisable() override;

 private:
  void FindRenderers();

  // The renderers of the object and of everything below it.
  std::vector<Weak<engine::Renderer>> renderers_;
  QualityLevel curQualityLevel_ = QualityLevel::None;  // quality level that the renderers show
};

}  // namespace client
