#pragma once
#include "client/city/layout/city_delegates.h"
#include "client/city/wall/static_city_building.h"
#include "client/world/environment/enviroment_time_manager.h"

namespace client {

// The wall around a city, with the ground inside it. Its models may come in any order. Only the player's
// own wall can be tapped.
class WallActor : public Actor, public EnviromentTimeManager::IEnvLightChanged {
 public:
  using Finish = Delegate<void(Ref<WallActor>)>;

  // For its next life, before it starts.
  void SetData(const Ref<engine::Transform>& cityRoot, int64_t castleUid, int citySpace,
               int64_t wallId, int wallConfid, int modelId, bool isplayer,
               const Finish& spwanWallFinish);
  void SetTowerData(int64_t towerId, int towerConfId);
  void Start() override;
  void Enable() override;
  void Disable() override;
  void Tick(float deltaTime) override;
  void Destroy() override;
  void OnEnvLightChanged() override;

  void SetCityWallActive(bool state);
  void ScaleCityWall(float scale);       // all of it
  void ScaleWallModelSize(float scale);  // its model
  void ChangeCityTowerConfid(int id);
  void OnShowBuildingLight(bool show);
  Ref<LBuilding> OnCheckStaticCast(const Ref<engine::SceneObject>& go) const;
  Ref<LBuilding> GetStaticBuilding(int index) const;

  // The ground
  Ref<engine::Renderer> landMeshRenderer() const;
  engine::Vec3 localSacle() const;
  void SetLandTexture(const Ref<engine::Texture>& texture, bool bakeRT);
  void EnableLandMaskTexture(bool enable, bool updateBake);

  // A building site, with a rim colour and effects
  void ChangeBuildingShader(const std::string& shaderName, float leftTime, float timeCd,
                            bool bShowBuildingProcess);
  void ResetBuildingUpState();
  void SetWallUptColorState(bool isShow, engine::Color color);
  void SetTurretUptColorState(bool isShow, engine::Color color);
  void SpreadCityWall(const std::string& insideEffect, float leftTime,
                      const Delegate<void()>& finishCb);
  void PlayEffectAtWall(const std::string& effectPath, engine::Vec3 scale, engine::Vec3 offset,
                        const std::string& rootName);
  void StopPlayWallEffect(const std::string& effectPath, const std::string& rootName);
  void PlayEffectAtTurret(const std::string& effectPath, engine::Vec3 scale, engine::Vec3 offset,
                          const std::string& rootName);
  void StopPlayTurretEffect(const std::string& effectPath, const std::string& rootName);

  Weak<CityBakeDelegate> cityBaker;
  std::string wallModelPath;
  bool bSelfPlayerCity = false;
  bool cityDeleted = false;  // what still loads comes too late
  int64_t cityUid = 0, wallUid = 0, towerUid = 0;
  int wallConfId = 0, wallModelId = 0, towerConfId = 0;
  int castleCitySpace = 0;  // cells along a side
  BOOST_DESCRIBE_CLASS(WallActor, (Actor),
                       (cityBaker, wallModelPath, bSelfPlayerCity, cityDeleted, cityUid, wallUid,
                        towerUid, wallConfId, wallModelId, towerConfId, castleCitySpace),
                       (), ())

 private:
  // Models, loads and the looks of a building site.
};

}  // namespace client
