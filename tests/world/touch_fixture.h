#pragma once
#include "client/castles/castle_manager.h"
#include "client/core/lua_event_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/scene/physics.h"
#include "engine/ui/ui.h"
#include "tests/world/overlay_fixture.h"

namespace client {

// An actor that notes what fingers do to it.
template <class Base>
class Touched : public Base {
 public:
  bool OnTouchBegin() override {
    calls += "begin ";
    return true;
  }
  bool OnTouchDrag(float) override {
    calls += "drag ";
    return keepsDrag;
  }
  void OnTouchEnd(WorldRayTarget met, const Ref<LActor>& actor, Vec3) override {
    calls += "end" + std::to_string(static_cast<int>(met)) + (actor ? "+ " : " ");
    if (fails) throw engine::Error("the actor fails");
  }
  void ResetState() override { calls += "reset "; }

  std::string calls;
  bool keepsDrag = false, fails = false;
  BOOST_DESCRIBE_CLASS(Touched, (Base), (), (), ())
};

// A crowd finds actors by the objects that stand for them.
class Crowd : public Object, public IEventCastHandler {
 public:
  bool OnCast(const Ref<engine::SceneObject>& object, Out<Ref<LActor>> actor) override {
    auto found = object ? actors.find(object->id()) : actors.end();
    actor = found == actors.end() ? none : found->second;
    return found != actors.end();
  }
  bool OnCastArrar(const std::vector<Ref<engine::SceneObject>>& hits, std::vector<Ref<LActor>>& out,
                   Out<int> index, Vec3 ground, bool all) override {
    ++asked;
    lastGround = ground;
    index = claimed.value_or(-1);
    for (size_t i = 0; i < hits.size(); ++i) {
      Ref<LActor> actor;
      if (!OnCast(hits[i], actor)) continue;
      out.push_back(actor);
      if (!claimed) index = static_cast<int>(i);
      if (!all) return true;
    }
    return claimed || !out.empty();
  }

  std::map<int, Ref<LActor>> actors;  // actors by the ids of their objects
  int asked = 0;
  Vec3 lastGround;
  std::optional<int> claimed;  // the answer of the crowd, whatever was hit
  BOOST_DESCRIBE_CLASS(Crowd, (Object), (), (), ())
};

// The input of a world with one crowd.
class TouchTest : public OverlayTest {
 protected:
  TouchTest() {
    engine::Layers::setName(14, "CardLayer");
    Run(R"(
      function GetIntListGlobalOption(name) return name == "fast_select_lod" and { 20, 60 } end
      Client.Replace(Client.MapManager, "WillMoveTo", function(_, place, back) back() end)
    )");
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      last[id] = values;
      bool ofTheCamera = id == 9002 || id == 9014 || id == 9050 || id == 9102 || id == 9561;
      if (!ofTheCamera) order += std::to_string(id) + " ";
      if (onEvent) onEvent(id, values);
    };
    input->Start();
    CastleManager::Instance();  // makes the manager now, so that it takes its place in the order
    input->RegisterEventModule(crowd, 2, 0);
    cameras->MoveBigWorldCamera({500, 0, 500}, true);
    touchFrames(3);
    told();
  }

  void touchFrames(int count = 1) {
    for (int i = 0; i < count; ++i) engine.step(0.02);
  }
  // Events that the rules heard since the last call, but for the camera's own.
  std::string told() { return std::exchange(order, ""); }

  void tap(Vec2 at) {
    int finger = engine::Input::press(at);
    touchFrames();
    engine::Input::lift(finger);
    touchFrames();
  }
  int pressAndDrag(Vec2 from, int steps = 2) {
    int finger = engine::Input::press(from);
    touchFrames();
    for (int i = 1; i <= steps; ++i) {
      engine::Input::move(finger, from + Vec2(20.0f * i, 0));
      touchFrames();
    }
    return finger;
  }

  // An actor under the middle of the screen, or higher up there.
  template <class Base = LActor>
  Ref<Touched<Base>> actor(float height = 1) {
    auto made = New<Touched<Base>>();
    made->Start();
    crowd->actors[box(height)->id()] = made;
    return made;
  }
  Ref<engine::SceneObject> box(float height, int layer = 0) {
    Ref<engine::SceneObject> object = engine::createObject("box");
    Vec3 under = ground(middle), way = engine::normalized(place() - under);
    object->transform()->setPosition(under + way * (height / way.y));
    object->add<engine::BoxCollider>();
    object->setLayer(layer);
    return object;
  }
  Ref<engine::SceneObject> panel() {
    Ref<engine::SceneObject> canvas = engine::createObject("canvas");
    canvas->add<engine::Canvas>();
    Ref<engine::SceneObject> panel = engine::createObject("panel", canvas);
    panel->transform()->makeRect();
    panel->transform()->setSizeDelta({200, 200});
    panel->transform()->setPosition({300, 300, 0});
    panel->add<engine::Graphic>();
    engine.step(0.02);
    return canvas;
  }

  const Vec2 middle{960, 540};
  std::map<int, Args> last;  // values of the latest event of each kind
  std::string order;
  std::function<void(int id, const Args& values)> onEvent;
  Ref<BigWorldInputManager> input = BigWorldInputManager::Instance();
  Ref<Crowd> crowd = New<Crowd>();
};

}  // namespace client
