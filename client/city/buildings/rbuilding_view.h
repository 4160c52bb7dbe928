#pragma once
#include <string>
#include <vector>

#include "client/assets/shown_asset.h"
#include "client/city/buildings/building_look.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/buildings/hit_flash.h"
#include "client/city/buildings/hung_assets.h"
#include "client/city/buildings/site_progress.h"
#include "client/core/threads/task.h"

namespace client {

class BuildManifest;
class MotionActorSkillActonMgr;

// Shows one model of a building, in high detail or as the world sees it. When the building has
// gone, the model stays for the next one that needs it. A model may come late, or give way to
// another: what was asked of its looks holds for each, and what else was asked is done as soon as
// there is one.
class RBuildingView : public Object {
 public:
  RBuildingView(bool bHdModel, const Ref<engine::Transform>& root);

  // How the model comes and goes (rbuilding_view.cpp). The callback comes after each load.
  void SetRootData(const Ref<LCityBuilding>& lCityBuilding);
  void OnEnable(const Delegate<void()>& loadModelCb);
  void OnDisable();
  void Destory();
  void OnModelIdChanged(int newmodelid);  // notes the new model, which shows with ChangeModelSkin
  void ChangeModelSkin(const std::string& skin);
  void LoadRes();
  void CreateBuildingModel(const Ref<engine::Template>& prefab, const std::string& skin);
  void RefreshBuildState();
  void InitBuilding();
  void DestoryModel();
  Ref<engine::SceneObject> GetRoot() const;  // topmost object of the model

  // Place of the model, and what is seen of it (rbuilding_view_place.cpp)
  void UpdateBuildingSize();
  void SetScale(float scale);
  void SetRotate(float degrees);
  void UpdateModelPosition(float x, float z);
  void OnShowBuilding(bool show);
  void SetTransVisiable(const std::string& name, bool visiable);

  // How the model is drawn (rbuilding_view_renderers.cpp)
  void ChangeRenderQueue(bool addFlag);  // draws the model over all others, or not
  void ChangeRenderesShadowPass(bool bDynamic);
  void OpBuildingShadow(bool hideCast);
  void HideBuildingShadow(bool hideCast);
  void ResetBuildingShadow();
  void SetRoadUvByType(int type);  // the type is a BuildingAroundType
  void UpateBakeState(int type);
  void SetShaderValue(const std::string& name, int value);

  // The model as a building site (rbuilding_view_site.cpp)
  void ChangeRenderShader(const std::string& srcShaderName, const std::string& shaderName,
                          const Delegate<void()>& finishCb);
  void ResetDefaultShader();
  void ChangeBuildingUpAction(const std::string& srcShaderName, const std::string& shaderName,
                              float leftTime, float timeCd, bool bShowBuildingProcess,
                              bool forward);
  void UpdateBuildingProcess(float deltaTime);
  void ResetBuildingUpState();
  void BeginBuildUpColor(engine::Color color);
  void ResetBuildUpColor();

  // Flashes of hits, and lights at night (rbuilding_view_lights.cpp)
  void TickBuilding(float deltaTime);  // moves the site's progress and the flash on
  void OnHitEffect(float hitLeftTime, bool closeEmssion);
  void ResetFromHit(bool Immediate);  // ends the flash at once, or when it is at its weakest
  void TickHitEffect();
  // Switches the lights after a delay; the latest wish counts.
  void ControlBuildingLight(bool bShow, float delayTime);
  engine::Routine OnShowBuildingLight(bool show, float delayTime);
  void OpenEmission(bool enable, float duration);
  engine::Routine PlayNight(float time, float startVal, float endVal);
  void UpDateBuildNightValue(float startVal, float endVal, float process);
  void LightLike(const Ref<RBuildingView>& other);  // takes over the lights of the one it replaces

  // Effects and scaffolds on the building, and actions of its model (rbuilding_view_effects.cpp)
  void PlayBuildingEffect(const std::string& effectPath, engine::Vec3 scale, engine::Vec3 offset);
  void StopPlayEffect(const std::string& effectPath);
  void SetBuildStaging(bool isShow, const std::string& path, float scale, bool isShowAnim,
                       int skillIndex);
  void PlayBuildSkillAction(int index, const Delegate<void()>& finishCb);
  void PlaySkillAction(const Ref<MotionActorSkillActonMgr>& mgr, int index,
                       const Delegate<void()>& finishCb);
  void GuidePlayBuildingSkillAction(int index, const Delegate<void()>& finishCb);

  bool bInit = false;     // whether the view is enabled
  std::string buildSkin;  // path of the wanted model
  // Whether the ground shows the road tile instead of its model.
  bool IsRoadBlock = false;
  engine::Vec4 roadBlockUV;
  BOOST_DESCRIBE_CLASS(RBuildingView, (Object), (bInit, buildSkin, IsRoadBlock, roadBlockUV), (),
                       ())

 private:
  static constexpr int overOthers = 1600;  // added to the render queue of what is drawn over others

  // Whether the model that shows is the wanted one, and not the one before, which stays until that
  // has come.
  bool HasModel() const;
  void SetUpModel(const Ref<engine::SceneObject>& model);
  void WearLook();
  // Does something as soon as the model has come. A later wish for the same takes its place.
  void WhenLoaded(const std::string& what, const Delegate<void()>& act);
  void Park();
  void ShowScale();
  void ShowTurn();
  void BakeRoad(bool add);
  void ShowPart(const std::string& name, bool shows);
  void ShowRim();
  void ShowSite();
  void BeginProgress();
  void ShowProgress();
  bool IsSeen() const;
  void FadeNight();
  void ShowNight();
  void StopNight();
  void HideStaging(const std::string& path, bool isShowAnim, int skillIndex);
  void AddEffectRenderers(const Ref<engine::SceneObject>& effect);
  Ref<MotionActorSkillActonMgr> SkillManager();
  template <class Begin>
  void LetAct(const std::string& what, const Delegate<void()>& finishCb, Begin begin);

  const bool bHDModel_;
  Weak<engine::Transform> modelRoot_;
  Ref<LCityBuilding> building_;
  ModelConfInfo confInfo_;
  Delegate<void()> loadModelCb_;

  // The model that shows
  std::string modelSkin_;
  ShownAsset asset_;
  Weak<engine::SceneObject> model_;
  Weak<BuildManifest> manifest_;
  Weak<MotionActorSkillActonMgr> skillMgr_;
  ModelParts parts_;
  OrderedMap<std::string, Delegate<void()>> wishes_;  // what to do as soon as the model has come
  // Parts of the model that were switched, and whether they showed before.
  std::map<int, std::pair<Weak<engine::SceneObject>, bool>> switched_;
  bool shown_ = false;
  bool lacksModel_ = false;  // whether there is no model for the building

  // What happens to the building
  BuildingLook look_;
  SiteProgress site_;
  bool shaderReplaced_ = false;
  // How many sites have ended; a shader that was asked for before comes too late.
  int sitesEnded_ = 0;
  HitFlash flash_;
  Lamps lamps_;
  // Latest switch of the lights, and the fading that it has begun.
  Ref<Task> lightTask_, nightTask_;
  bool emissionEnable_ = false;

  // What hangs on the building
  const Ref<HungAssets> hung_ = New<HungAssets>();  // effects and scaffolds, by path
  std::map<int, Ref<RenderEntity>> gfxMeshRender_;  // looks of the effects, by renderer
};

}  // namespace client
