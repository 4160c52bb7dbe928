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

// Shows one model of a building, in high detail or as the world sees it. The model stays when the
// building has gone, for the next one with the same. It may come late, or give way to another: what was asked
// of its looks holds for each, and what else was asked is done as soon as there is one.
class RBuildingView : public Object {
 public:
  RBuildingView(bool bHdModel, const Ref<engine::Transform>& root);

  // Its life (rbuilding_view.cpp). The callback comes after each load.
  void SetRootData(const Ref<LCityBuilding>& lCityBuilding);
  void OnEnable(const Delegate<void()>& loadModelCb);
  void OnDisable();
  void Destory();
  void OnModelIdChanged(int newmodelid);  // the new skin shows with ChangeModelSkin
  void ChangeModelSkin(const std::string& skin);
  void LoadRes();
  void CreateBuildingModel(const Ref<engine::Template>& prefab, const std::string& skin);
  void RefreshBuildState();
  void InitBuilding();
  void DestoryModel();
  Ref<engine::SceneObject> GetRoot() const;  // of the model

  // Its place, and what is seen of it (rbuilding_view_place.cpp)
  void UpdateBuildingSize();
  void SetScale(float scale);
  void SetRotate(float degrees);
  void UpdateModelPosition(float x, float z);
  void OnShowBuilding(bool show);
  void SetTransVisiable(const std::string& name, bool visiable);

  // How it is drawn (rbuilding_view_renderers.cpp)
  void ChangeRenderQueue(bool addFlag);  // over all others, or not
  void ChangeRenderesShadowPass(bool bDynamic);
  void OpBuildingShadow(bool hideCast);
  void HideBuildingShadow(bool hideCast);
  void ResetBuildingShadow();
  void SetRoadUvByType(int type);  // a BuildingAroundType
  void UpateBakeState(int type);
  void SetShaderValue(const std::string& name, int value);

  // As a building site (rbuilding_view_site.cpp)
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

  // Hits and nights (rbuilding_view_lights.cpp)
  void TickBuilding(float deltaTime);  // in each frame
  void OnHitEffect(float hitLeftTime, bool closeEmssion);
  void ResetFromHit(bool Immediate);  // or when the flash is at its weakest
  void TickHitEffect();
  void ControlBuildingLight(bool bShow, float delayTime);  // the latest wish counts
  engine::Routine OnShowBuildingLight(bool show, float delayTime);
  void OpenEmission(bool enable, float duration);
  engine::Routine PlayNight(float time, float startVal, float endVal);
  void UpDateBuildNightValue(float startVal, float endVal, float process);
  void LightLike(const Ref<RBuildingView>& other);  // whose place it takes

  // Effects and scaffolds on it, and its actions (rbuilding_view_effects.cpp)
  void PlayBuildingEffect(const std::string& effectPath, engine::Vec3 scale, engine::Vec3 offset);
  void StopPlayEffect(const std::string& effectPath);
  void SetBuildStaging(bool isShow, const std::string& path, float scale, bool isShowAnim,
                       int skillIndex);
  void PlayBuildSkillAction(int index, const Delegate<void()>& finishCb);
  void PlaySkillAction(const Ref<MotionActorSkillActonMgr>& mgr, int index,
                       const Delegate<void()>& finishCb);
  void GuidePlayBuildingSkillAction(int index, const Delegate<void()>& finishCb);

  bool bInit = false;     // it is enabled
  std::string buildSkin;  // the path of the model that it wants
  // The ground shows it, not its model.
  bool IsRoadBlock = false;
  engine::Vec4 roadBlockUV;
  BOOST_DESCRIBE_CLASS(RBuildingView, (Object), (bInit, buildSkin, IsRoadBlock, roadBlockUV), (),
                       ())

 private:
  static constexpr int overOthers = 1600;  // added to the render queue

  // The model that it wants, not one that stays until that has come.
  bool HasModel() const;
  void SetUpModel(const Ref<engine::SceneObject>& model);
  void WearLook();
  // Done when the model has come. A later wish for the same takes its place.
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

  // The model
  std::string modelSkin_;
  ShownAsset asset_;
  Weak<engine::SceneObject> model_;
  Weak<BuildManifest> manifest_;
  Weak<MotionActorSkillActonMgr> skillMgr_;
  ModelParts parts_;
  OrderedMap<std::string, Delegate<void()>> wishes_;  // for as soon as it has come
  std::map<int, std::pair<Weak<engine::SceneObject>, bool>> switched_;  // its parts, as they came
  bool shown_ = false;
  bool lacksModel_ = false;  // there is none for it

  // What happens to it
  BuildingLook look_;
  SiteProgress site_;
  bool shaderReplaced_ = false;
  int sitesEnded_ = 0;  // a shader that was asked for earlier comes too late
  HitFlash flash_;
  Lamps lamps_;
  Ref<Task> lightTask_, nightTask_;  // the latest wish, and the change that it has begun
  bool emissionEnable_ = false;

  // What hangs on it
  const Ref<HungAssets> hung_ = New<HungAssets>();  // by path
  std::map<int, Ref<RenderEntity>> gfxMeshRender_;  // by renderer
};

}  // namespace client
