/*
 * Gives tests of things on the map a set of small models, named layers and a record of events. The
 * models are JSON texts that the camera fixture gets before anything else runs; the constructor
 * then names the layers and takes over the hook of the rules. A test lets models arrive with load
 * and then reads what was told with Heard, which empties the record of that event.
 */
#pragma once
#include "client/assets/res_manager.h"
#include "tests/scene/camera_fixture.h"

namespace client {

// The models of what lies on the map, below the world's camera. The rules note what they hear.
class OverlayTest : public CameraTest {
 protected:
  // The base class is built first, so the texts may use nothing but static members of this class.
  // The blank that begins " lineBeginRoot" is part of the name.
  OverlayTest()
      : CameraTest({
            {models_ + "prefabs/gfx_common_sign.asset", Model(R"("name": "sign", "children": [
              {"name": "gfx_root_01", "components": [{"class": "MeshRenderer"}, {"class": "Emitter",
                "startColor": {"r": 1, "g": 1, "b": 1, "a": 0.5}},
                {"class": "ParticleRenderer", "sharedMaterials": [null]}], "children": [
                {"name": "gfx_common_sign_01_04", "children": [
                  {"name": "guadian", "transform": {"position": {"y": 2}}}]}]}])")},
            {models_ + "prefabs/linepath.asset", Model(R"("name": "linepath", "children": [
              {"name": "line", "components": [{"class": "MeshRenderer"}]},
              {"name": " lineBeginRoot", "components": [{"class": "MeshRenderer"}]},
              {"name": "lineendRoot", "components": [{"class": "MeshRenderer"}]},
              {"name": "effect_ui_daoda"}])")},
            {models_ + "prefabs/endlessblock.asset", Model(R"("name": "block", "children": [
              {"name": "gfx_common_gz_01", "children": [
                {"name": "fx_common_gz_01", "components": [{"class": "MeshRenderer"}]}]},
              {"name": "gfx_common_gz_02"}, {"name": "gfx_common_gz_03"}])")},
            {models_ + "materials/GeneralMat_Marking.asset", R"({"class": "Material"})"},
        }) {
    engine.finishAll = true;
    int layer = 10;
    for (const char* name : {"InVisableLayer", "FogLayer", "marklayer", "EndlessLayer"}) {
      // The layers get the numbers 10 to 13 in this order. Tests ask for them through Layer, so
      // they don't depend on the numbers.
      engine::Layers::setName(layer++, name);
    }
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      events[id].push_back(values);
    };
  }

  void load() {
    // Half a second of game time in five steps.
    for (int i = 0; i < 5; ++i) engine.step(0.1);
  }
  // The values of all events of one kind since the last call.
  std::vector<Args> Heard(int event) { return std::exchange(events[event], {}); }
  static int Layer(const char* name) { return engine::Layers::number(name); }

  // Asking for an event that never came makes an empty entry, so Heard then returns an empty list.
  std::map<int, std::vector<Args>> events;

 private:
  static std::string Model(const std::string& content) {
    // Takes the inside of an object without its braces: "name": "a" becomes {"class": "Template",
    // "name": "a"}.
    return R"({"class": "Template", )" + content + "}";
  }
  static inline const std::string models_ = "Works/Resources/models/";
};

}  // namespace client
