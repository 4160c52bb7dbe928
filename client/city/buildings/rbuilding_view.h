#pragma once
#include <string>
#include <vector>

#include "client/assets/asset_reference.h"
#include "client/city/buildings/building_manager.h"
#include "client/core/threads/task.h"
#include "client/render/renderers/render_entity.h"
#include "engine/graphics/light.h"
#include "engine/graphics/shader_values.h"

namespace client {

class BuildManifest;
class MotionActorSkillActonMgr;

// Shows one model of a building, in high detail or as the world sees it. The model stays when the
// building has gone, for the next one with the same. What is asked for before the model has come is done
// as soon as it has.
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

  // Effects and scaffolds on it, and its actions (rbuilding_view_effects.cpp)
  void PlayBuildingEffect(const std::string& effectPath, engine::Vec3 scale, engine::Vec3 offset);
  void StopPlayEffect(const std::string& effectPath);
  void SetBuildStaging(bool isShow, const std::string& path, float scale, bool isShowAnim,
                       int skillIndex);
  void PlayBuildSkillAction(int index, const Delegate<void()>& finishCb);
  void PlaySkillAction(const Ref<MotionActorSkillActonMgr>& mgr, int index,
                       const Delegate<void()>& finishCb);
  void GuidePlayBuildingSkillAction(int index, const Delegate<void()>& finishCb);
  void EndActions();  // nobody sees them any more

  bool bInit = false;     // it is enabled
  std::string buildSkin;  // the path of the model that it wants
  // The ground shows it, not its model.
  bool IsRoadBlock = false;
  engine::Vec4 roadBlockUV;
  BOOST_DESCRIBE_CLASS(RBuildingView, (Object), (bInit, buildSkin, IsRoadBlock, roadBlockUV), (),
                       ())

 private:
  static constexpr int overOthers = 1600;  // added to the render queue

  // A renderer of the model, and its shader values as they came.
  struct Part {
    Ref<RenderEntity> look;
    engine::ShaderValues values;
  };
  struct Wish {
    std::string what;
    Delegate<void()> act;
  };
  // An object that an asset hangs on, below the model's root.
  struct Holder {
    Weak<engine::SceneObject> object;
    Ref<Vorn::Res::AssetReference> load;
    bool failed = false;
  };
  using Finish = Delegate<void()>;
  using Shown = Delegate<void(Ref<engine::SceneObject> copy)>;

  void SetUpModel(const Ref<engine::SceneObject>& model);
  void ReleaseModelAsset();
  // Done when the model has come. A later wish for the same takes its place.
  void WhenLoaded(const std::string& what, const Delegate<void()>& act);
  void ForgetWish(const std::string& what);
  void Park();
  engine::Vec3 ToCenter() const;

  Ref<engine::Renderer> FirstRenderer() const;
  void BakeRoad(bool add);
  void ShowSite(bool finished, bool forward);
  void ShowProgress(float share);
  void ShowHit();
  void StopNight();
  void SwitchLights(bool on);
  template <class Change>
  void ChangeValues(Change change);  // of each renderer

  bool Hold(const std::string& path, const Shown& shown);
  void HangUp(const std::string& path, const Ref<engine::Template>& prefab, const Shown& shown);
  void DropHolders();
  void HideStaging(const std::string& path, bool isShowAnim, int skillIndex);
  void AddEffectRenderers(const Ref<engine::SceneObject>& effect);
  void PlayEffect(const Ref<engine::SceneObject>& holder);
  Finish Awaited(const MotionActorSkillActonMgr& model, const Finish& end);
  bool IsSeen() const;
  Ref<MotionActorSkillActonMgr> SkillManager();

  const bool bHDModel_;
  Weak<engine::Transform> modelRoot_;
  Ref<LCityBuilding> building_;
  ModelConfInfo confInfo_;
  Delegate<void()> loadModelCb_;

  // The model
  std::string lastBuildSkin_;
  Ref<Vorn::Res::AssetReference> modelAssetRef_;
  bool loadFailed_ = false;
  Weak<engine::SceneObject> model_;
  Weak<BuildManifest> manifest_;
  std::vector<Part> parts_;
  std::vector<Weak<engine::Light>> lights_;
  Weak<MotionActorSkillActonMgr> skillMgr_;
  std::vector<Wish> wishes_;
  std::map<int, std::pair<Weak<engine::SceneObject>, bool>> switched_;  // its parts, as they came

  bool shown_ = false;
  bool queueRaised_ = false;

  // The building site
  bool shaderReplaced_ = false;
  int sitesEnded_ = 0;  // a shader that was asked for earlier comes too late
  bool progressRuns_ = false;
  float buildTime_ = 0, builtTime_ = 0;  // seconds: in all, and so far

  struct {
    bool on = false, ending = false, darkens = false;
    double since = 0;   // real time
    float seconds = 0;  // 0: until it is ended
    engine::Vec4 emission;
  } hit_;

  Ref<Task> nightTask_;
  bool emissionEnable_ = false;
  int lightWishes_ = 0;

  OrderedMap<std::string, Holder> holders_;  // by path
  OrderedMap<int, Finish> awaited_;          // the ends of actions, by the model's manager
  std::vector<Ref<RenderEntity>> gfxMeshRender_;
};

template <class Change>
void RBuildingView::ChangeValues(Change change) {
  for (const Part& part : parts_) {
    Ref<engine::Renderer> renderer = part.look->entityRender();
    if (!renderer) continue;
    engine::ShaderValues values;
    renderer->getBlock(values);
    change(*renderer, values);
    renderer->setBlock(values);
  }
}

}  // namespace client
