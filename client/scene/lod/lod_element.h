#pragma once
#include "client/assets/shown_asset.h"
#include "client/core/game_define.h"
#include "client/core/object.h"
#include "engine/assets/template.h"
#include "engine/scene/transform.h"

namespace client {

// One of an object's models, loaded when it is wanted.
class LodElement : public Object {
 public:
  LodElement();

  std::string LodAssetName() const;
  void LodAssetName(const std::string& name);
  std::string GetFullPath() const;

  // Loads the model. The callback runs once the model stands, or when it can't be had.
  // A load that is on its way isn't begun again.
  void LoadData(const Delegate<void()>& callback);
  // Whether the wanted model stands, and not a former one that stays until it has come.
  bool IsThere() const;
  bool IsLoading() const;
  bool OnAssetLoaded(const Ref<engine::Template>& source);
  void JustClearAssets();
  void Enable();
  void Disable();
  void Destroy();

  void SetLocalScale(engine::Vec3 scale);
  void HideEffect();

  Weak<engine::Transform> Root;    // the parent of the model
  Weak<engine::Transform> Target;  // the model itself
  QualityLod GlobalQLod = QualityLod::Default;
  bool IsExist = false;  // whether there is a file of the model
  BOOST_DESCRIBE_CLASS(LodElement, (Object), (Root, Target, GlobalQLod, IsExist), (), ())

 private:
  std::string assetName_;
  ShownAsset model_;
  std::string path_;  // path of the model that stands or loads
  engine::Vec3 scale_ = engine::Vec3::one;
  Weak<engine::Transform> effects_;
  Delegate<void()> loaded_;
};

}  // namespace client
