#pragma once
#include "client/core/manager_base.h"
#include "client/world/scene/world_scene_manager_base.h"

namespace client {

enum class ESceneType { None, BigWorld, SmallWorld, Shoot, CardGame };
BOOST_DESCRIBE_ENUM(ESceneType, None, BigWorld, SmallWorld, Shoot, CardGame)

enum class MapMode { None, Bigworld, Level, SmallWorld };
BOOST_DESCRIBE_ENUM(MapMode, None, Bigworld, Level, SmallWorld)

// The world scene as the rules and other subsystems see it.
class BigWorldManager : public ManagerBase<BigWorldManager> {
 public:
  // So far only the world scene has a manager.
  void ChangeSceneManager(ESceneType sceneType);
  // None before a scene was chosen.
  Ref<WorldSceneManagerBase> GetCurSceneManager();
  void SendMsgToSceneMgr(int message, const Args& args);
  MapMode CurWorldMode() const;  // None outside the world scene
  bool IsInShootModel() const;   // it is that of the shooting mini-game
  // The world takes over an army that the player drags out of a list. There are no armies yet.
  void UIDragLegionToTerrian(int64_t uid);
  // Switches the lights in the castles off, or on again.
  void BanGameBuildingLight(bool bBan);

  // The names of the areas on the ground, and the cell of the resource map behind a territory's id.
  void SetMapAreaNameVisible(bool show);
  int GetIndexByTerrId(int id);
  void Destroy() override;

  bool BigWorldShakeCam = true;  // for the rules: the quality level lets the camera shake
  BOOST_DESCRIBE_CLASS(BigWorldManager, (ManagerBase<BigWorldManager>), (BigWorldShakeCam), (), ())

 private:
  ESceneType curSceneType_ = ESceneType::None;
  Ref<WorldSceneManagerBase> curSceneMgr_;
};

}  // namespace client
