#pragma once
#include <deque>

#include "client/assets/held_asset.h"
#include "client/core/module_manager.h"
#include "client/shooter/content/base_skill_obj.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"

namespace engine {
class Template;
}

namespace client::Vorn::ShootingGame {

struct BoxRect;
class ProcessLine;
class UShootSkillDrag;

// Lets the player aim a skill, while the world stands nearly still and a preview shows what will
// happen.
class ShootSkillReleaseManager : public ModuleManager<ShootSkillReleaseManager> {
 public:
  // Aiming (shoot_skill_release_manager.cpp). The player aims with the finger that leaves the
  // button, or after a tap with the next finger.
  void Destroy() override;
  void Tick(float deltaTime) override;
  void LateUpdate(float deltaTime) override;
  void EnterLevel();
  void QuitLevel();
  void StartReleaseSkillById(const Ref<UShootSkillDrag>& skillDrag, int skillIndex, int touchId);
  void StartClickReleaseSkillById(const Ref<UShootSkillDrag>& skillDrag, int skillIndex);
  void ReleaseSkill();
  void CancelSkill();
  void ResetReleaseSkillValue();
  void ControlReleaseSkill(bool release);
  bool CheckCanRelease() const;
  bool CheckSkillIsDragingByIndex(int skillIndex) const;
  void EnterBulletTime();
  void ExitBulletTime();
  void ShowTips();
  bool IsTouchOverUI() const;  // a finger is on the controls

  // Previews of the aim (shoot_skill_release_previews.cpp). The map may be turned, and towers stand
  // on its grid.
  engine::Vec3 RotateAngle(float angle, engine::Vec3 rotaPos, engine::Vec3 originPos) const;
  engine::Vec3 AdjustPos(engine::Vec3 pos) const;
  bool CheckPointInArea(engine::Vec3 position) const;
  bool CheckAreaValid(engine::Vec3 pos, int width, int height) const;
  void PreLoadResByType();
  void SetBulletTimeEffect(const Ref<engine::Transform>& trans);
  void CreateSkillReleasePreview();
  void AllResLoaded();
  void SetSkillEffectVisible(int type, bool visible);
  void OnSkillDrag(engine::Vec3 worldPos);
  void SetTowerBottomData();
  void SkillPutTowerChangeColor(bool valid);
  void SkillAoeChangeColor(bool valid);
  void DrawSkillLine(float validLength, engine::Vec3 startPos, engine::Vec3 endPos);
  void SkillLineChangeColor(float length, float process);  // `process` is the share out of reach
  void SetSkillLineVisible(bool visible);
  void DestroySkill();

  // The grid over all visible ground, which shows where towers may stand.
  void SetGridMeshVisible(bool show);
  void RefreshMesh();
  void GenerateCreateMesh();
  void UpdateAlphaValue(float value);
  void DestroyMeshGrid();

  // Colours of the cells below an aimed tower that may stand there, and of one that may not.
  static inline engine::Color greenColor{0, 1, 0, 0.6f}, redColor{1, 0, 0, 0.6f};
  bool PreLoadFinish = false;
  bool banRelease = false;
  ChaLife pressActor;        // the enemy that is aimed at
  int xSize = 0, ySize = 0;  // columns and rows of the grid
  BOOST_DESCRIBE_CLASS(ShootSkillReleaseManager, (ModuleManager<ShootSkillReleaseManager>),
                       (greenColor, redColor, PreLoadFinish, banRelease, pressActor, xSize, ySize),
                       (), ())

 private:
  void Begin(const Ref<UShootSkillDrag>& button, int slot, int finger);
  void Follow(int finger);
  void Aim();  // aims where the finger is, or ahead before there is one

  struct Preview {
    HeldAsset asset;
    Weak<engine::SceneObject> object;
    std::string path;
    bool isAwaited = false;  // the level's start waits for the model
  };
  void Load(Preview& preview, const std::string& path,
            const Delegate<void(const Ref<engine::Template>&)>& take);
  void Answered(Preview& preview);
  // Take the loaded models that show where a skill will hit; none when there is no such model.
  void LoadedTowerRes(const Ref<engine::Template>& res, int index);
  void LoadedTowerGridRes(const Ref<engine::Template>& res);
  void LoadedSkillLineRes(const Ref<engine::Template>& res);
  void LoadedAoeRes(const Ref<engine::Template>& res);
  void LoadedDirectHeadRes(const Ref<engine::Template>& res);
  void LoadedDirectLineRes(const Ref<engine::Template>& res);
  void Make(Preview& preview, const Ref<engine::Template>& model);
  void Loaded();
  void ShowObject(const Preview& preview, bool visible) const;
  void AimTower(engine::Vec3 goal);
  void AimArea(engine::Vec3 goal);
  void AimDirection(engine::Vec3 goal);
  void AimAtEnemy(engine::Vec3 goal);
  void Pick(const Ref<ChaState>& enemy);
  Ref<engine::MeshRenderer> FootprintCells() const;
  void MakeGrid();
  void OnGridShader(const Ref<engine::Shader>& shader);
  bool IsInSight(engine::Vec3 goal) const;
  BoxRect Footprint(engine::Vec3 centre, int width, int height) const;  // the size is in cells
  std::vector<BoxRect> Towers() const;
  Ref<engine::Mesh> FreeCells(engine::Vec3 corner, int columns, int rows) const;

  // The skill that is being aimed, and how
  Ref<BaseSkillObj> skill_;  // the skill that the player aims; none while nobody aims
  Weak<UShootSkillDrag> button_;
  int slot_ = 0;
  int finger_ = -1;  // the finger that aims; -1: none yet after a tap
  engine::Vec2 fingerPlace_;
  bool isShown_ = false;  // the preview hides while the finger is on the button
  bool isValid_ = false;
  engine::Vec3 place_;
  bool bulletTime_ = false;
  engine::Color fogColor_;

  engine::Vec3 mapPlace_;
  float mapAngle_ = 0;

  int loading_ = 0;
  std::deque<Preview> towers_;  // previews of towers by slot; a deque, since loads refer to them
  Preview footprint_, area_, line_, arrowHead_, arrowLine_;
  engine::Vec3 areaSize_;  // size of the preview's model for an area
  HeldAsset gridTexture_;
  Weak<engine::MeshRenderer> grid_;
};

}  // namespace client::Vorn::ShootingGame
