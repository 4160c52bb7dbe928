#pragma once
#include "client/core/engine_object_extensions.h"
#include "client/core/lua/lua_state.h"
#include "client/ui/widgets/lists/uloop_scroll_view.h"
#include "engine/frame/input.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {

// A screen of the user interface with a view of 400 by 400 in its lower left corner.
class ListTest : public ClientTest {
 protected:
  ListTest() {
    EngineObjectExtensions::InitUICustomSet();
    screen->add<engine::Canvas>();
    lua.Run(R"(
      heard, cells = "", 0
      function hear(what) heard = heard .. (heard == "" and "" or " ") .. what end
      function bind(place)
        cells = cells + 1
        return {
          ChangeCell = function(self, item)
            hear(item)
            if onChange then onChange(item) end
          end,
          OnCellReceive = function() hear("-") end,
          OnCellDestory = function() cells = cells - 1 end,
          OnCellTweenEnd = function() hear("there") end,
          SelectCell = function(self, item) selected = item end,
        }
      end
    )",
            "cells");
  }

  // What cells were told since the last time: the item, and "-" when one is put away.
  std::string Heard() {
    auto heard = lua.Global<std::string>("heard");
    lua.SetGlobal("heard", "");
    return heard;
  }
  Vorn::UI::CallLua_trans_obj Bind() { return lua.Global<Vorn::UI::CallLua_trans_obj>("bind"); }

  static Ref<engine::SceneObject> place(const std::string& name,
                                        const Ref<engine::SceneObject>& parent, engine::Rect rect) {
    Ref<engine::SceneObject> object = engine::createAsleep(name, parent);
    Ref<engine::Transform> place = object->transform();
    place->makeRect();
    place->setSizeDelta(rect.size());
    place->setPosition({rect.center().x, rect.center().y, 0});
    return object;
  }

  // Moves a finger from point to point, a frame each.
  void drag(const std::vector<engine::Vec2>& way, double seconds = 0.1) {
    int finger = engine::Input::press(way.front());
    engine.step(seconds);
    for (size_t i = 1; i < way.size(); ++i) {
      engine::Input::move(finger, way[i]);
      engine.step(seconds);
    }
    engine::Input::lift(finger);
    engine.step(seconds);
  }

  LuaState lua;
  Ref<engine::SceneObject> screen = engine::createObject("screen");
};

}  // namespace client
