#pragma once
#include <array>
#include <unordered_map>

#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/scene/lod/lod_ractor.h"

namespace client {

// Knows the map's objects by kind, and changes their models when the camera passes a height point.
class LodAdapterManager : public ModuleManager<LodAdapterManager> {
 public:
  static constexpr float CHECKTIME = 2;  // seconds between two checks of the height

  void Start() override;
  void Init();
  void Tick(float deltaTime) override;
  void Destroy() override;

  void Register(const Ref<LodRActor>& actor);
  void Unregister(const Ref<LodRActor>& actor);
  void NotifyLodChange(int mapActorId, int lodResId);
  void ShowDownloaded();    // shows models that have just been downloaded
  int CurResLodId() const;  // the height point passed last

  static constexpr int levelCount = 3;
  struct ModelFile {
    std::string name;
    bool exists = false;
  };
  using ModelFiles = std::array<ModelFile, levelCount>;
  // The model files for an object's name. Asking for files is slow, so each name asks
  // once in a visit to the world, but for models that are still to be downloaded.
  const ModelFiles& FilesOf(const std::string& name);

  float BoundScale = 1;
  float LodDistance = 1;   // range of heights for each level
  int GlobalLodCount = 3;  // number of models that each object has
  LodChangeMode Mode = LodChangeMode::LodChange;
  BOOST_DESCRIBE_CLASS(LodAdapterManager, (ModuleManager<LodAdapterManager>),
                       (CHECKTIME, BoundScale, LodDistance, GlobalLodCount, Mode), (), ())

 private:
  using Actors = OrderedMap<uint64_t, Ref<LodRActor>>;  // actors by GlobalId

  OrderedMap<int, Actors> actors_;  // actors by kind
  std::unordered_map<std::string, ModelFiles> files_;
  int curResLodId_ = 0;
  float lodStep_ = 1;  // height between two checks
  int lastStep_ = -1;
  float sinceCheck_ = 0;
};

}  // namespace client
