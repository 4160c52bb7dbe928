#pragma once
#include "client/assets/held_asset.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/characters/damage_manager.h"
#include "client/shooter/content/takings.h"
#include "client/shooter/layout/map_info.h"
#include "client/shooter/level/shoot_level_info.h"
#include "client/shooter/level/shoot_task_manager.h"
#include "engine/frame/routine.h"
#include "engine/graphics/camera.h"

namespace client::Vorn::ShootingGame {

class BaseSkillObj;

// A level of the shooting game, from the rules' wish to its end. It leads all other managers of the
// level through their frames. They end with it, and the next level has new ones. The rules reach
// the level through this class.
class ShootGameManager : public SceneSingleton<ShootGameManager> {
 public:
  ShootGameManager();

  // How the level begins (shoot_game_manager_start.cpp).
  void LoadMapInfo(const Ref<ShootLevelInfo>& shootSceneData);
  void LoadMapInfoFinish();
  void SetSceneInfo();
  void StartLevel();
  void TakeSettings();  // changes settings of the whole game until the level ends
  void CreateMainPlayer();
  engine::Routine CheckInitFinish();

  // The level's frames, pauses and end (shoot_game_manager.cpp).
  float StepTime() const;  // seconds of the present step; a long frame has several
  float GetTimeScale() const;
  float LevelTime() const;
  Ref<ChaState> MainPlayer() const;
  void Win();  // ends the level, which then can't be lost any more
  bool CheckLevelLose();
  void AddScore(int score);
  void AddKillCount();
  void UpdateKillCount();
  void PauseLevel();
  void ResumeLevel();
  bool IsPause() const;
  void PauseBattle();
  void ResumeBattle();
  bool IsPauseBattle() const;
  void PauseAllAnim();
  void ResumeAllAnim();
  void ResetAllAnim();  // does nothing until the rules replace it
  void ExitBulletTime();
  Ref<engine::Camera> GetShootMainCamera();
  void EndLevel();
  void QuitLevel();
  bool IsOver() const;  // the level ends with this frame
  bool Runs() const;    // neither paused, lost nor over

  // What the rules ask and order (shoot_game_manager_facade.cpp). They find some methods of other
  // managers in this class, too (shoot_game_manager_forwards.cpp).
  Ref<ChaState> GetPlayer() const;
  Ref<ChaState> GetChaStatusByID(int id) const;
  int GetConfigIDByChaID(int id) const;
  bool SwitchWeapon();
  float StartFillingBullets();
  void FinishFillingBullets();
  int GetWeaponidByIsCur(bool isCur) const;
  int GetBulletNumByIsCur(bool isCur) const;
  void KillMainPlayer(bool ignoreResurrection);
  void MainPlayerResurrection();
  void UpdateHPShow(int chaid, bool show);

  engine::Vec3 GetWorldPosById(int id) const;
  engine::Vec3 GetWorldPosByChaID(int id) const;
  engine::Vec3 GetCurMapPos() const;
  float GetCurMapRotaAngle() const;

  int GetActiveEvent() const;
  bool CheckGuideLevelStart() const;
  int GetShootWinTimes() const;

  Ref<LiveList<Ref<BaseSkillObj>>> GetActiveSkillList() const;
  void ControlReleaseSkill(bool ban);

  void ChangeAutoBattle();
  int GetAutoBattleType() const;
  int GetScore() const;
  Ref<LiveList<Ref<ShootMazeHeroStatus>>> GetHeroStatuses();
  void RecordHeroes();  // notes how the heroes of a maze are now

  Ref<MapInfo> mapInfo;
  int LevelId = 0;
  float DifficultyParam = 0;
  bool NeedRecord = false;   // the player's progress outlives the level
  bool ActiveWater = false;  // the scene shows water
  bool EnablePhysics = false;
  BOOST_DESCRIBE_CLASS(ShootGameManager, (SceneSingleton<ShootGameManager>),
                       (mapInfo, LevelId, DifficultyParam, NeedRecord, ActiveWater, EnablePhysics,
                        _mainCharacter, _levelTime, _isPauseBattle, _isPause, _isInit, _isEnd,
                        _boxColliderComplete, _boxCollider, _mapObj, _currShoot, _mapNavMeshData,
                        _loadController, _score, _killCount),
                       (), ())

 protected:
  void update() override;
  void lateUpdate() override;
  void onDestroy() override;

 private:
  void Step(float delta);
  void Hold(bool on);
  void Lose();
  void End();
  template <class T, class Take>
  void Need(const std::string& path, const std::string& fault, Take take);
  void TakeLayout(const Ref<MapDynamicScriptObj>& layout);
  engine::Vec3 FirstPlace() const;
  Ref<ChaState> MakePlayer(engine::Vec3 place);
  void MakeTeammates(engine::Vec3 playersPlace);
  void AddSkillButtons();
  void ContinueMaze();
  void AddLevelBuffs(const Ref<ChaState>& player);

  Ref<ShootLevelInfo> _currShoot;
  std::vector<HeldAsset> parts_;
  Weak<engine::SceneObject> _mapObj, _boxCollider;
  Ref<engine::Mesh> _mapNavMeshData;
  Takings taken_;
  bool _boxColliderComplete = false, _loadController = false, isStarted_ = false;
  // The place where the player was saved isn't on this level's ground: a script may have named it, an
  // update has changed the ground since, or it belongs to another level.
  bool isAstray_ = false;

  ChaLife _mainCharacter;
  std::vector<ChaLife> team_;  // the heroes in the order of the level's list, the player first
  Weak<engine::Camera> shootCamera_;
  float _levelTime = 0;  // seconds since the level began
  float stepTime_ = 0;
  bool _isPauseBattle = false, _isPause = false, _isInit = false, _isEnd = false;
  bool isWon_ = false, isOver_ = false;
  Ref<ShootLevelInfo> next_;  // the level that the rules want after this one
  int _score = 0;
  int _killCount = 0;  // kills that the head-up display hasn't heard of
};

}  // namespace client::Vorn::ShootingGame
