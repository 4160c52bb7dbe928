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

// The wall around a city, with the ground inside it. Its models may come in any order. Only the
// player's own wall can be tapped.
class WallActor : public Actor, public EnviromentTimeManager::IEnvLightChanged {
 public:
  using Finish = Delegate<void(Ref<WallActor>)>;

  // Sets the wall up for its next city, before it starts.
  void SetData(const Ref<engine::Transform>& cityRoot, int64_t castleUid, int citySpace,
               int64_t wallId, int wallConfid, int modelId, bool isplayer,
               const Finish& spwanWallFinish);
  void SetTowerData(int64_t towerId, int towerConfId);
  void Enable() override;
  void Disable() override;
  void Tick(float deltaTime) override;
  void Destroy() override;
  void OnEnvLightChanged() override;
  bool IsLoading() const;  // whether nobody has heard yet that the wall has loaded

  void SetCityWallActive(bool state);
  void ScaleCityWall(float scale);       // scales the wall together with its ground
  void ScaleWallModelSize(float scale);  // scales only the wall's model
  void ChangeCityTowerConfid(int id);
  // Replaces the former wall: what was asked of that goes on here.
  void TakeOver(const Ref<WallActor>& former);
  void OnShowBuildingLight(bool show);
  Ref<LBuilding> OnCheckStaticCast(const Ref<engine::SceneObject>& go) const;
  Ref<LBuilding> GetStaticBuilding(int index) const;

  // Ground inside the wall
  Ref<engine::Renderer> landMeshRenderer() const;
  engine::Vec3 localSacle() const;
  void SetLandTexture(const Ref<engine::Texture>& texture, bool bakeRT);
  void EnableLandMaskTexture(bool enable, bool updateBake);

  // The wall as a building site, with a rim colour and effects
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
  bool cityDeleted = false;  // the city has gone, and what still loads comes too late
  int64_t cityUid = 0, wallUid = 0, towerUid = 0;
  int wallConfId = 0, wallModelId = 0, towerConfId = 0;
  int castleCitySpace = 0;  // cells of the city along a side
  BOOST_DESCRIBE_CLASS(WallActor, (Actor),
                       (cityBaker, wallModelPath, bSelfPlayerCity, cityDeleted, cityUid, wallUid,
                        towerUid, wallConfId, wallModelId, towerConfId, castleCitySpace),
                       (), (finished_))

 private:
  // What the wall's models were loaded for; they serve the next wall of the same kind.
  struct Kind {
    std::string path;
    bool isPlayer = false, hasLand = false;

    bool operator==(const Kind&) const = default;
  };

  // The gate, or the towers. While builders are at work there, it shows a coloured rim and
  // their effects.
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
    float time = 0, total = 0;  // seconds since the effect began, and in all
    Delegate<void()> finish;
  };

  // An effect that waits for the wall's model.
  struct EarlyEffect {
    std::string rootName, part, path;
    engine::Vec3 scale, offset;
  };

  // Models of the wall (wall_models.cpp)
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

  // Land inside the wall (wall_land.cpp)
  bool ShowLandMask();
  void GiveUpSpread();
  void Bake();
  void SpreadArrived(Ref<engine::Template> source);
  void BeginSpread();
  void ShowSpread(float progress);
  void TickSpread(float deltaTime);
  void TakeSpread(const Ref<WallActor>& former);

  // The wall as a building site (wall_site.cpp)
  void ChangeRenderShader();
  void BecomeSite(const Ref<engine::Shader>& shader);
  void ShowSite();
  void ShowProgress();
  void TickSite(float deltaTime);

  // Effects at named places of the wall (wall_effects.cpp)
  void PlayEffectAtRoot(const std::string& rootName, const std::string& part,
                        const std::string& effectPath, engine::Vec3 scale, engine::Vec3 offset);
  void StopPlayingEffect(const std::string& key);
  void PlayEarlyEffects();
  void TakeEffects(const Ref<WallActor>& former);

  Weak<engine::Transform> castleTrans_;  // the city's object, above the root
  Weak<engine::Transform> root_;         // parent of all that belongs to the wall
  bool isPlayer_ = false;                // whether the city is a player's
  bool visible_ = true;
  Finish finished_;

  Kind kind_;
  Ref<WallPiece> model_, collider_, land_;
  engine::Vec3 modelScale_;  // the model's scale in its template
  float modelSize_ = 1;      // how many times larger the wall's model is
  engine::Vec3 localSacle_;
  Lamps lamps_;
  Weak<TelmToolkit::TelmGFXPlayer> player_;     // player of the model's own effect
  std::vector<Ref<staticCityBuilding>> gates_;  // gates and towers

  Weak<engine::Renderer> landRenderer_;
  Ref<engine::Texture> landTexture_;  // texture that waits for the land
  Spread spread_;

  Section gate_, towers_;
  ModelParts stones_;               // renderers that turn into a building site
  std::string waitingShader_;       // the site's shader, until it has loaded
  Ref<engine::Shader> siteShader_;  // the site's shader, while the wall is a site
  SiteProgress site_;
  std::map<int, float> heights_;  // heights of the wall's renderers, by their ids

  Ref<HungAssets> effects_ = New<HungAssets>();  // effects by root and path
  OrderedMap<std::string, EarlyEffect> earlyEffects_;
};

}  // namespace client
