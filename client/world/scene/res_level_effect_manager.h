#pragma once
#include "client/assets/held_asset.h"
#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "engine/graphics/renderer.h"

namespace client {

// Marks on the fog where the map is rich: a sheet over the whole map, white above that area and
// black elsewhere. From a band of camera heights on it is drawn, if the rules want it.
class ResLevelEffectManager : public ModuleManager<ResLevelEffectManager> {
 public:
  void Made() override;  // asks the rules where the area lies
  void Destroy() override;

  // The first call makes the sheet.
  void SetMaskVisible(bool show);
  void InitData();
  void InitMesh();
  void GenerateCreateMesh();
  void CheckShow();  // shows the sheet, once both materials are there
  void OnLodChange(const Ref<IMessage>& msg);
  BOOST_DESCRIBE_CLASS(ResLevelEffectManager, (ModuleManager<ResLevelEffectManager>), (), (), ())

 private:
  // One colour of the sheet.
  struct Part {
    Weak<engine::MeshRenderer> renderer;
    Ref<engine::Texture> color;
    HeldAsset material;
    bool isLoaded = false;

    void Colour(const Ref<engine::Material>& shared);
  };

  void ShowLayer();

  Weak<engine::SceneObject> root_;
  Part lower_, high_;
  bool init_ = false, show_ = false;
  float scale_ = 1;           // length of the map's sides
  engine::Rect highResRect_;  // the rich area, in x and z
  int changeLod_ = 0;         // lowest band of camera heights that shows the sheet
  int band_ = 0;              // present band of camera heights
};

}  // namespace client
