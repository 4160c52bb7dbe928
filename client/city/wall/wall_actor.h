#pragma once
#include <map>
#include <optional>

#include "client/city/buildings/hung_assets.h"
#include "client/city/buildings/site_progress.h"
#include "client/city/layout/city_delegates.h"
#include "client/city/wall/static_city_building.h"
#include "client/city/wall/wall_piece.h"
#include "client/core/collections/ordered_map.h"
#include "client/world/environment/enviroment_time_manager.h"

namespace client {

namespace TelmToolkit {
class TelmGFXPlayer;
}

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
  void Enable() override;
  void Disable() override;
  void Tick(float deltaTime) override;
  void Destroy() override;
  void OnEnvLightChanged() override;
  bool IsLoading() const;  // nobody has heard of its end yet

  void SetCityWallActive(bool state);
  void ScaleCityWall(float scale);       // all of it
  void ScaleWallModelSize(float scale);  // its model
  void ChangeCityTowerConfid(int id);
  // It stands where the former one stood: what was asked of that goes on here.
  void TakeOver(const Ref<WallActor>& former);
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
                       (), (finished_))

 private:
  // What its models were loaded for; they serve the next wall of the same kind.
  struct Kind {
    std::string path;
    bool isPlayer = false, hasLand = false;

    bool operator==(const Kind&) const = default;
  };

  // The gate, or the towers. While builders are at work there, it shows a coloured rim and their effects.
  struct Section {
    void Show() const;

    ModelParts parts;
    std::vector<Weak<engine::SceneObject>> builders;
    std::optional<engine::Color> rim;
  };

  // An effect that spreads over the land inside.
  struct Spread {
    Ref<WallPiece> model;
    Weak<engine::Renderer> renderer;
    bool goesOn = false;
    float time = 0, total = 0;  // seconds
    Delegate<void()> finish;
  };

  // An effect for which its model isn't there yet.
  struct EarlyEffect {
    std::string rootName, part, path;
    engine::Vec3 scale, offset;
  };

  // Models (wall_models.cpp)
  void LoadModels();
  void DropModels();
  void ModelArrived(Ref<engine::Template> source);
  void LoadCollider();
  void ColliderArrived(Ref<engine::Template> source);
  void LandArrived(Ref<engine::Template> source);
  void SortRenderers();
  void InitWallState();
  void InitWallCollider();
  void LoadFinish();
  void TellFinish();

  // Land (wall_land.cpp)
  bool ShowLandMask();
  void GiveUpSpread();
  void Bake();
  void SpreadArrived(Ref<engine::Template> source);
  void BeginSpread();
  void ShowSpread(float progress);
  void TickSpread(float deltaTime);
  void TakeSpread(const Ref<WallActor>& former);

  // Building site (wall_site.cpp)
  void ChangeRenderShader();
  void BecomeSite(const Ref<engine::Shader>& shader);
  void ShowSite();
  void ShowProgress();
  void TickSite(float deltaTime);

  // Effects by name (wall_effects.cpp)
  void PlayEffectAtRoot(const std::string& rootName, const std::string& part,
                        const std::string& effectPath, engine::Vec3 scale, engine::Vec3 offset);
  void StopPlayingEffect(const std::string& key);
  void PlayEarlyEffects();
  void TakeEffects(const Ref<WallActor>& former);

  Weak<engine::Transform> castleTrans_;  // above the root
  Weak<engine::Transform> root_;         // above all that belongs to the wall
  bool isPlayer_ = false;                // the city is a player's
  bool visible_ = true;
  Finish finished_;

  Kind kind_;
  Ref<WallPiece> model_, collider_, land_;
  engine::Vec3 modelScale_;  // as the template has it
  float modelSize_ = 1;      // times as large
  engine::Vec3 localSacle_;
  Lamps lamps_;
  Weak<TelmToolkit::TelmGFXPlayer> player_;     // the model's own effect
  std::vector<Ref<staticCityBuilding>> gates_;  // and towers

  Weak<engine::Renderer> landRenderer_;
  Ref<engine::Texture> landTexture_;  // waits for the land
  Spread spread_;

  Section gate_, towers_;
  ModelParts stones_;               // turn into a building site
  std::string waitingShader_;       // until it has loaded
  Ref<engine::Shader> siteShader_;  // while they are one
  SiteProgress site_;
  std::map<int, float> heights_;  // of the stones, by renderer

  Ref<HungAssets> effects_ = New<HungAssets>();  // by root and path
  OrderedMap<std::string, EarlyEffect> earlyEffects_;
};

}  // namespace client
