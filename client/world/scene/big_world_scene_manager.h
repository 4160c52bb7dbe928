#pragma once
#include "client/world/scene/world_scene_manager_base.h"

namespace client {

// The scene of the world map. Entering it loads the map's configuration, then starts the world's
// modules and services in a fixed order. Once all that the first view needs has come, the rules get
// the event InitAllMapLoaded. The world can be left at any time, also while it is still opening.
class BigWorldSceneManager : public WorldSceneManagerBase {
 public:
  BigWorldSceneManager();

  void OnEnter() override;
  void OnExit() override;
  // Takes messages of the world's parts. Only the first one of an entry counts.
  void ReceiveMsg(int message, const Args& args) override;

  // How the world starts (big_world_scene_start.cpp).
  void OnConfigLoaded();
  void LeftFirstLoad();
  void CheckInitLoaded();

  // Forgets what was told to the world's modules without a world, and would stand in the
  // next player's.
  static void ForgetUnseen();
  BOOST_DESCRIBE_CLASS(BigWorldSceneManager, (WorldSceneManagerBase), (), (), ())

 private:
  void EndCameraModes();
  void StartMap();
  void StartServices();
  template <class Module>
  void Run();
  template <template <class...> class List, class... Modules>
  void Run(List<Modules...>);

  bool isEntered_ = false;
  // The world starts once: a configuration that is still there from before is told several times.
  bool isStarted_ = false;
  bool isFirstLoadWorld_ = true;  // the message about the first blocks is still to come
  // What must have come until the world is ready.
  bool isArmConfigLoaded_ = false;
  bool isMapConfigLoaded_ = false;  // the first objects of the map stand ready
  bool isInitalMapLoaded_ = false;  // the first blocks have their ground
};

}  // namespace client
