/*
 * Checks how scenes are loaded, activated, replaced and unloaded when requests overlap. Loading
 * takes several frames, so the tests call the GameSceneManager, let a chosen number of frames pass
 * and then look whether the scene's object exists. The main scene takes its additional ones along
 * when it changes, and an additional scene can wait loaded but inactive until ActiveLoadedScene is
 * called. Many tests repeat a case with different numbers of frames, so that a request meets the
 * load at different stages. The callbacks write into one log, whose order is compared as well.
 */
#include "client/assets/game_scene_manager.h"

#include "client/assets/asset_system.h"
#include "client/assets/res_manager.h"
#include "client/core/event_manager.h"
#include "client/core/threads/task_manager.h"
#include "engine/frame/time.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

class GameSceneManagerTest : public ClientTest {
 protected:
  GameSceneManagerTest() {
    engine.finishAll = true;
    StartResourceMode();
    // A scene holds one object, called "In" and the scene's name, so InWorld exists exactly while
    // World is open.
    for (std::string name : {"World", "Fight", "Arena", "Start"}) {
      Write("resources/scenes/" + name + ".asset",
            R"({"class": "SceneFile", "objects": [{"name": "In)" + name + "\"}]}");
    }
    EventManager::Instance()->AddListener(EEventType::BEFOREUNLOADSCENE,
                                          [this](const auto&) { log += "unload "; });
    GameSceneManager::OnSceneLoadedCallBack = [this](std::string name) { log += name + " "; };
  }
  // The callback is static and uses this object, so it must not outlive the test.
  ~GameSceneManagerTest() override { GameSceneManager::OnSceneLoadedCallBack = none; }

  void Frames(int count) {
    for (int i = 0; i < count; ++i) engine.step(0.1);
  }
  static bool Exists(const std::string& name) { return engine::findObject(name) != none; }

  // Notes whether a scene is there when a picture has just been drawn.
  engine::Routine Watch(std::string name) {
    // Runs once a frame until its task ends. One frame in which the object exists is enough to set
    // seen for good.
    while (true) {
      co_await engine::endOfFrame();
      seen |= Exists(name);
    }
  }

  Ref<GameSceneManager> scenes = GameSceneManager::Instance();
  std::string log;
  bool seen = false;
};

}  // namespace

TEST_F(GameSceneManagerTest, ChangesTheMainSceneAndTakesItsAdditivesAlong) {
  scenes->LoadScene("maps/World.scene");
  Frames(6);
  EXPECT_TRUE(scenes->CheckSceneLoaded("maps/World.scene"));
  EXPECT_TRUE(scenes->LoadAdditiveScene("maps/Fight", true, [this] { log += "there "; }));
  Frames(6);
  // A scene that is open already tells its caller again, at once.
  EXPECT_FALSE(scenes->LoadAdditiveScene("maps/Fight", true, none));
  // The callback for all scenes gets the last part of the path, World.scene for maps/World.scene,
  // and is called before the one of the caller.
  EXPECT_EQ(log, "World.scene Fight there Fight ");
  EXPECT_EQ(scenes->GetSceneLoadProgress("maps/Fight"), 100);

  log.clear();
  scenes->ChangeMainScene("Start", true, [this] { log += "never"; });
  Frames(6);
  // Changing the main scene announces one unload, though World and Fight both go. Neither the
  // callback given here nor the one for all scenes is called.
  EXPECT_EQ(log, "unload ");
  EXPECT_TRUE(Exists("InStart"));
  EXPECT_FALSE(Exists("InWorld"));
  EXPECT_FALSE(Exists("InFight"));
  EXPECT_FALSE(scenes->CheckCurrentExistAddtiveScene());
}

TEST_F(GameSceneManagerTest, GivesTheActiveSceneBack) {
  scenes->LoadAdditionScene("Arena", true, none);
  scenes->ActiveLoadedScene("Arena", true, none);
  Frames(6);
  engine::Scenes::unload("");  // closes the scene in which the test began
  scenes->LoadAdditionScene("Fight", false, none);
  Frames(4);
  // A scene that may not activate itself stops at 90 and waits.
  EXPECT_EQ(scenes->GetSceneLoadProgress("Fight"), 90);
  scenes->ActiveLoadedScene("Fight", true, [this] { log += "active "; });
  Frames(6);
  EXPECT_EQ(engine::Scenes::name(engine::Scenes::active()), "Fight");
  scenes->UnLoadScene("Fight");
  // Arena is active again at once, while the objects of Fight need some frames to go.
  EXPECT_EQ(engine::Scenes::name(engine::Scenes::active()), "Arena");
  Frames(3);
  EXPECT_FALSE(Exists("InFight"));
  // LoadAdditionScene tells the callback for all scenes nothing, unlike LoadAdditiveScene, so no
  // names stand in the log.
  EXPECT_EQ(log, "active unload ");
  engine.expectError("没有加载此场景Fight");
  scenes->ActiveLoadedScene("Fight", true, none);
}

TEST_F(GameSceneManagerTest, UnloadsWhatIsStillLoadingOnceItIsThere) {
  TaskManager::CreateTask(Watch("InFight"), none);
  // The scene is given up directly after the request, whether it activates itself or not, and also
  // after four frames, when it waits for its activation.
  for (auto [activates, frames] : {std::pair(true, 0), {false, 0}, {false, 4}}) {
    scenes->LoadAdditionScene("Fight", activates, none);
    Frames(frames);
    scenes->UnLoadAdditionScene("Fight");
    // A scene that is still loading can't be closed yet, so it counts until its load has ended.
    EXPECT_EQ(scenes->GetAddtiveSceneCount(), 1);
    Frames(8);
    EXPECT_EQ(scenes->GetAddtiveSceneCount(), 0);
    EXPECT_FALSE(Exists("InFight"));
  }
  EXPECT_FALSE(seen);
  EXPECT_EQ(log, "unload unload unload ");
}

TEST_F(GameSceneManagerTest, WhoeverWantsALoadingSceneHearsWhenItIsThere) {
  auto there = [this] { log += Exists("InFight") ? "there " : "too early "; };
  EXPECT_TRUE(scenes->LoadAdditionScene("Fight", true, there));
  Vorn::Res::AssetSystem::ForceReleaseAll();  // a repair takes the loaders away
  // The load begins anew, so the answer is true again. The third call joins it and gets false.
  EXPECT_TRUE(scenes->LoadAdditionScene("Fight", true, there));
  EXPECT_FALSE(scenes->LoadAdditionScene("Fight", true, there));
  Frames(6);
  // Two of the three callbacks are called, and none before the object exists, which would have
  // noted "too early".
  EXPECT_EQ(log, "there there ");
}

TEST_F(GameSceneManagerTest, WhoeverWantsASceneHearsOfItThoughTheRuleForAllScenesFails) {
  GameSceneManager::OnSceneLoadedCallBack = [](const std::string&) {
    throw std::runtime_error("A faulty rule");
  };
  engine.expectError("A faulty rule");
  // Both calls wait for the same load. The exception from the common callback must keep neither of
  // them from hearing of it.
  for (int i = 0; i < 2; ++i) scenes->LoadAdditiveScene("Fight", true, [this] { log += "there "; });
  Frames(6);
  EXPECT_EQ(log, "there there ");
}

// The return to the login ends the tasks in the same way.
TEST_F(GameSceneManagerTest, WhatStillLoadsGoesWithTheMainScene) {
  engine.expectError("A task of nothing");
  for (auto [activates, frames] : {std::pair(true, 0), {true, 1}, {false, 1}, {false, 4}}) {
    TaskManager::CreateTask(none, none);
    scenes->LoadAdditionScene("Fight", activates, none);
    Frames(frames);
    // Ends the running routines in the middle of the load, so nobody is left who would close the
    // scene when it arrives. The change of the main scene has to see to that.
    engine::destroy(TaskManager::singleton()->object());
    scenes->ChangeMainScene("Start", true, none);
    Frames(8);
    EXPECT_FALSE(Exists("InFight"));
    // The broken load must leave nothing behind that keeps the same scene from being loaded and
    // unloaded in the usual way.
    scenes->LoadAdditionScene("Fight", true, none);
    Frames(8);
    EXPECT_TRUE(Exists("InFight"));
    scenes->UnLoadAdditionScene("Fight");
    Frames(8);
    EXPECT_FALSE(Exists("InFight"));
  }
}

TEST_F(GameSceneManagerTest, ASceneThatFailedCanBeUnloadedBeforeAndAfter) {
  engine.expectError("Failed to load scene : Nowhere");
  scenes->LoadAdditionScene("Nowhere", true, none);
  scenes->UnLoadAdditionScene("Nowhere");
  Frames(4);
  EXPECT_EQ(scenes->GetAddtiveSceneCount(), 0);
  scenes->LoadAdditionScene("Nowhere", true, none);
  Frames(4);
  // A failed scene isn't done, but it can be given up like others, and then it is off the count
  // without a further frame.
  EXPECT_FALSE(scenes->CheckSceneIsDone("Nowhere"));
  scenes->UnLoadAdditionScene("Nowhere");
  EXPECT_EQ(scenes->GetAddtiveSceneCount(), 0);
}

TEST_F(GameSceneManagerTest, TheActiveSceneIsTheOneActivatedLastOfThoseThatAreOpen) {
  auto activate = [this](const std::string& name) {
    scenes->ActiveLoadedScene(name, true, none);
    Frames(2);
  };
  auto active = [] { return engine::Scenes::name(engine::Scenes::active()); };
  // The scene in which the test began stays open and is the last one to fall back to.
  const std::string first = active();
  for (std::string name : {"World", "Arena", "Fight"}) {
    scenes->LoadAdditionScene(name, true, none);
    Frames(6);
    activate(name);
  }
  // The order of activation is now World, Fight, Arena. Unloading Fight, which isn't active,
  // changes nothing; unloading Arena leads back to World and not to the closed Fight.
  activate("Arena");
  EXPECT_EQ(active(), "Arena");
  scenes->UnLoadScene("Fight");
  EXPECT_EQ(active(), "Arena");
  scenes->UnLoadScene("Arena");
  EXPECT_EQ(active(), "World");
  scenes->UnLoadScene("World");
  EXPECT_EQ(active(), first);
}

TEST_F(GameSceneManagerTest, AnActivationEndsWithItsOwnSceneOnly) {
  engine.expectError("Failed to load scene : Nowhere");
  auto kept = New<Object>();
  Weak<Object> waiting(kept);  // lives as long as a routine holds the callback
  // The object moves into the callback, which becomes its one owner. So the weak reference empties
  // as soon as no routine holds the callback any more.
  Delegate<void()> never = [this, kept = std::exchange(kept, none)] { log += "never "; };
  scenes->ChangeMainScene("World", true, none);
  scenes->LoadAdditionScene("Nowhere", false, none);
  scenes->LoadAdditionScene("Fight", false, none);
  scenes->ActiveLoadedScene("Nowhere", true, never);
  Frames(4);
  // The callback is handed over for good here, which leaves no copy of it in the test itself.
  scenes->ActiveLoadedScene("Fight", true, std::exchange(never, none));
  scenes->ChangeMainScene("Start", true, none);
  Frames(8);
  // The first activation waited for a scene that failed, the second for one that went with its
  // main scene. Both have to end without calling back.
  EXPECT_FALSE(waiting);

  scenes->LoadAdditionScene("World", true, none);
  scenes->LoadAdditionScene("Fight", false, none);
  Frames(4);
  scenes->ActiveLoadedScene("Fight", true, [this] { log += "active "; });
  // Here another scene goes while Fight is being activated, and that must not end the activation.
  scenes->UnLoadAdditionScene("World");
  Frames(4);
  EXPECT_EQ(log, "unload active ");
}

TEST_F(GameSceneManagerTest, ASceneThatIsWantedAgainBeforeItsUnloadStays) {
  for (auto [name, mainSceneChanges] : {std::pair("Fight", false), {"Arena", true}}) {
    SCOPED_TRACE(name);
    scenes->ChangeMainScene("World", true, none);
    Frames(4);
    scenes->LoadAdditionScene(name, true, none);
    scenes->UnLoadAdditionScene(name);
    if (mainSceneChanges) scenes->ChangeMainScene("Start", true, none);
    // If the scene was merely given up, the new wish takes that back and no second load begins,
    // hence false. If the main scene changed in between, the old load is lost and a new one
    // begins, hence true.
    EXPECT_EQ(scenes->LoadAdditionScene(name, true, none), mainSceneChanges);
    Frames(10);
    EXPECT_TRUE(scenes->CheckSceneIsDone(name));
    EXPECT_TRUE(Exists(std::string("In") + name));
  }
}

TEST_F(GameSceneManagerTest, ASceneThatIsGivenUpStaysForWhoeverStillWaitsForIt) {
  // The paths differ in the case of one letter. They lead to one scene, but their wishes are kept
  // apart.
  const std::vector<std::string> paths = {"maps/Fight", "Maps/Fight"};  // one scene
  auto loadAll = [&] {
    for (const std::string& path : paths) scenes->LoadAdditionScene(path, true, none);
  };
  loadAll();
  scenes->UnLoadAllAdditionScenes();
  loadAll();
  // The second path still wants the scene, so giving up the first doesn't close it.
  scenes->UnLoadScene(paths[0]);
  Frames(6);
  EXPECT_TRUE(Exists("InFight"));
  scenes->UnLoadScene(paths[1]);
  // The scene has to be gone before the watch begins, or seen would be set by the old one.
  Frames(1);

  TaskManager::CreateTask(Watch("InFight"), none);
  loadAll();
  scenes->UnLoadAllAdditionScenes();
  Frames(6);
  EXPECT_FALSE(seen);
}

TEST_F(GameSceneManagerTest, ASceneCanBeUnloadedAsSoonAsItIsThere) {
  scenes->ChangeMainScene("World", true, none);
  Frames(4);
  // The scene is there already, so the callback is called at once.
  scenes->LoadAdditionScene("World", true, [&] { scenes->UnLoadScene("World"); });
  // The callback ran within the call that loaded the scene and has already given it up. What goes
  // is the addition, while World stays as the main scene.
  EXPECT_FALSE(scenes->CheckCurrentExistAddtiveScene());
  EXPECT_TRUE(Exists("InWorld"));
}

TEST_F(GameSceneManagerTest, ScenesCanBeGivenUpInAnyFrameOfTheirLoad) {
  for (int frames = 0; frames < 5; ++frames) {
    SCOPED_TRACE(frames);
    scenes->LoadAdditionScene("Fight", true, none);
    Frames(frames);
    engine.step(0.1);  // the engine may have the scene while the client hasn't heard of it
    scenes->ChangeMainScene("World", true, none);
    // The additions are forgotten in the same call, at whatever stage their load is.
    EXPECT_FALSE(scenes->CheckCurrentExistAddtiveScene());
    Frames(8);
    EXPECT_FALSE(Exists("InFight"));
    EXPECT_TRUE(Exists("InWorld"));
  }
}

TEST_F(GameSceneManagerTest, ASceneWhoseFileOthersHoldComesAndGoes) {
  // This reference keeps the scene's file loaded throughout, so opening and closing must not
  // depend on being its last user.
  auto held = New<Vorn::Res::AssetReference>("scenes/Fight.asset", none);
  held->LoadAssetAsync();
  for (int round = 0; round < 2; ++round) {
    scenes->LoadAdditionScene("scenes/Fight.asset", true, none);
    Frames(4);
    EXPECT_TRUE(Exists("InFight"));
    scenes->UnLoadScene("scenes/Fight.asset");
    Frames(4);
    EXPECT_FALSE(Exists("InFight"));
  }
  held->Release();
}

TEST_F(GameSceneManagerTest, AMainSceneThatComesTooLateReplacesNothing) {
  scenes->ChangeMainScene("World", true, none);
  // World is still loading when Start is wanted. It must not take the place of Start when it
  // arrives later.
  scenes->ChangeMainScene("Start", true, none);
  Frames(8);
  EXPECT_TRUE(Exists("InStart"));
  EXPECT_FALSE(Exists("InWorld"));
  // The load that was overtaken doesn't keep World from becoming the main scene afterwards.
  scenes->ChangeMainScene("World", true, none);
  Frames(8);
  EXPECT_TRUE(Exists("InWorld"));
  EXPECT_TRUE(scenes->CheckSceneIsDone("World"));
}

TEST_F(GameSceneManagerTest, AMainSceneThatIsWantedAgainInTheSameFrameComesBack) {
  for (int frames = 0; frames < 5; ++frames) {
    SCOPED_TRACE(frames);
    scenes->ChangeMainScene("World", true, none);
    Frames(frames);
    // World is left and wanted again within one frame, with its load at a different stage in each
    // round. Its old unload must not hit the new request.
    scenes->ChangeMainScene("Start", true, none);
    scenes->ChangeMainScene("World", true, none);
    Frames(8);
    EXPECT_TRUE(Exists("InWorld"));
    scenes->ChangeMainScene("Start", true, none);
    Frames(8);
  }
}

TEST_F(GameSceneManagerTest, ASceneGoesHoweverOftenItWasGivenUpWhileItLoaded) {
  // The numbers of frames before the first unload and after it give 16 cases. The second load is
  // given up directly, so it may meet an unload that is still under way, and the scene must
  // neither stay nor be counted.
  for (int first = 0; first < 4; ++first) {
    for (int second = 0; second < 4; ++second) {
      SCOPED_TRACE(std::to_string(first) + " and " + std::to_string(second) + " frames");
      scenes->LoadAdditionScene("Fight", true, none);
      Frames(first);
      scenes->UnLoadScene("Fight");
      Frames(second);
      scenes->LoadAdditionScene("Fight", true, none);
      scenes->UnLoadScene("Fight");
      Frames(8);
      EXPECT_FALSE(Exists("InFight"));
      EXPECT_FALSE(scenes->CheckCurrentExistAddtiveScene());
    }
  }
}

TEST_F(GameSceneManagerTest, ScenesOfOneNameStayApart) {
  // Both files are called Arena, and their objects are named after their folders, Inone and Intwo.
  // So it shows which of the two is open, and the unload has to go by the path instead of the bare
  // name.
  for (std::string chapter : {"one", "two"}) {
    Write("resources/" + chapter + "/Arena.asset",
          R"({"class": "SceneFile", "objects": [{"name": "In)" + chapter + "\"}]}");
  }
  for (std::string chapter : {"one", "two"}) {
    scenes->LoadAdditionScene(chapter + "/Arena", true, none);
    Frames(6);
    EXPECT_TRUE(Exists("In" + chapter));
  }
  scenes->UnLoadScene("one/Arena");
  Frames(6);
  EXPECT_FALSE(Exists("Inone"));
  EXPECT_TRUE(Exists("Intwo"));
}

}  // namespace client
