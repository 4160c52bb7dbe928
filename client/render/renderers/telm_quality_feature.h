#pragma once
#include <array>
#include <vector>

#include "client/core/event_manager.h"
#include "client/render/quality/game_quality.h"
#include "engine/graphics/renderer.h"

namespace client {

// What a model's renderers look like at each quality level. Stands on the model.
class TelmQualityFeature : public engine::Component {
 public:
  void OnQualityChange(const Ref<IMessage>& message);
  void UpdateCurQuality(bool isForce);
  void ForeUpdateCurQuality();
  // The model has other renderers now.
  void Refresh();
  // Force renews the look of a level that is applied already.
  void UpdateFeature(int qualityLevel, bool isForce);

  // By level, from Low on.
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

  std::vector<Weak<engine::Renderer>> renderers_;      // of the object and all below
  QualityLevel curQualityLevel_ = QualityLevel::None;  // that they show
};

}  // namespace client
