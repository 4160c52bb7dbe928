#pragma once
#include <array>

#include "client/core/module_manager.h"
#include "client/scene/camera_messages.h"

namespace client {

enum class ShaderDistanceEnum { None = -1, Near, Middle, Far, Max };
BOOST_DESCRIBE_ENUM(ShaderDistanceEnum, None, Near, Middle, Far, Max)

// Lowers the detail of shaders as the world's camera climbs: a highest level for each
// of three distances, by the quality that the player chose.
class LodShaderManager : public ModuleManager<LodShaderManager> {
 public:
  // The highest level of shaders for each distance. Where the rules leave 0, it is the
  // level that the quality has set.
  struct ShaderLodData {
    int Far = 0, Middle = 0, Near = 0;
  };
  // A distance holds from Min up to, but not at, Max.
  struct ShaderDistanceData {
    float Min = 0, Max = 0;
  };

  void Start() override;
  void Init();
  void LateUpdate(float deltaTime) override;
  void Destroy() override;
  void OnDiveLod(const Ref<IMessage>& message);
  void OnGameQualityChange(const Ref<IMessage>& message);

  void UpdateShaderLodByHeight(float height);
  void UpdateQualityShaderLodData();
  void SetShaderLod(ShaderDistanceEnum distance);
  void UpdateShaderLod(int value);
  BOOST_DESCRIBE_CLASS(LodShaderManager, (ModuleManager<LodShaderManager>), (), (), ())

 private:
  static constexpr int distanceCount = 3;

  bool isInit_ = false, isCameraDive_ = false;
  std::array<ShaderLodData, 4> byQuality_;
  ShaderLodData current_;
  std::array<ShaderDistanceData, distanceCount> distances_;
  ShaderDistanceEnum lastDistance_ = ShaderDistanceEnum::Near;
  ShaderDistanceData lastRange_;
  float lastHeight_ = 0;
};
BOOST_DESCRIBE_STRUCT(LodShaderManager::ShaderLodData, (), (Far, Middle, Near))
BOOST_DESCRIBE_STRUCT(LodShaderManager::ShaderDistanceData, (), (Min, Max))

}  // namespace client
