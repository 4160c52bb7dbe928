/*
 * Sets up a small client for tests of UI controls: it writes Lua rules, materials and pictures as
 * resource files, starts the resource mode and the Lua environment on them, and gives the tests a
 * canvas. The files must be written before those two start. Tests add widgets with part or place,
 * touch them with tap, and read back through heard what the rules noted.
 */
#pragma once
#include <gmock/gmock.h>

#include "client/assets/res_manager.h"
#include "engine/frame/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/ui.h"
#include "tests/client_fixture.h"

namespace client {

using engine::Rect;
using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;

// A screen with its lower left corner at 0, 0, and rules that note which sounds and hints they get.
class ControlScreen : public ClientTest {
 protected:
  ControlScreen() {
    Write("Works/Resources/framework/Release.lua", "");
    Write("Works/Resources/main.lua", R"(
      heard = ""
      function note(...) heard = heard .. table.concat({...}, " ") .. "; " end
      function showHintTip(text) note("hint", text) end
      texts = { greeting = "Hello" }
      Client.Replace(Client.AudioManager, "PlayUISound", function(self, path) note(path) end)
      return {
        GetLanguage = function(key) return texts[key] end,
        HandleSpecialEvent = function(id, values) note(id, values[1]) end,
      }
    )");
    for (const char* name : {"UIDefault", "UIDefaultETC1"}) {
      Write("Works/Resources/UIV2/Material/BuiltIn/" + std::string(name) + ".asset",
            R"({"class": "Material"})");
    }
    Write("Works/Resources/UIV2/Material/UIImageAnim.asset", R"({"class": "Material"})");
    // Two pictures share the name sea in different folders, so a lookup must go by the whole path.
    for (const char* name : {"sea", "land", "far/sea"}) {
      Write("Works/Resources/pictures/" + std::string(name) + ".asset",
            R"({"class": "Texture", "width": 60, "height": 24})");
    }
    Write("Works/Resources/pictures/icons.asset",
          R"({"class": "SpriteAtlas", "texture": "pictures/sea",
              "parts": [{"name": "sword", "rect": {"width": 8, "height": 8}}]})");
    StartResourceMode();
    LuaManager::Instance()->InitLuaEnv();
    canvas->add<engine::Canvas>();
    engine.advanceReal(10);
  }

  // A new part of the screen, asleep until `wake` if it isn't whole yet.
  Ref<engine::SceneObject> part(const Rect& rect, const Ref<engine::SceneObject>& parent = none) {
    Ref<engine::SceneObject> object = engine::createObject("part", parent ? parent : canvas);
    object->transform()->makeRect();
    object->transform()->setSizeDelta(rect.size());
    Vec2 center = rect.center();
    // The rectangle is given by its corner but placed by its middle: {0, 0, 230, 130} puts the
    // object at (115, 65). The position is the world's, so a part inside another one is also given
    // in screen coordinates.
    object->transform()->setPosition({center.x, center.y, 0});
    return object;
  }
  template <class T>
  Ref<T> place(const Rect& rect, const Ref<engine::SceneObject>& parent = none) {
    return part(rect, parent)->add<T>();
  }

  // Taps at a place, in as little real time as possible.
  void tap(const Vec2& at) {
    int finger = engine::Input::press(at);
    // The press and the lift get a step each, so that the frame in between sees the finger down.
    engine.step(0.01);
    engine::Input::lift(finger);
    engine.step(0.01);
  }
  // What the rules noted since the last call.
  static std::string heard() {
    std::string noted = Global("heard");
    // Emptied after reading, so a second call in a row returns an empty string.
    LuaManager::Instance()->LoadString("heard = ''");
    return noted;
  }
  void load() {
    for (int i = 0; i < 5; ++i) engine.step(0.1);
  }

  // Made before the constructor's body runs, which adds the Canvas to it.
  Ref<engine::SceneObject> canvas = engine::createObject("canvas");
};

}  // namespace client
