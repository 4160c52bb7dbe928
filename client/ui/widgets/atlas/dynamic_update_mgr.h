#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/scene_singleton.h"

namespace client::DOvezu {

// Copies textures into the run-time atlases, one in each frame.
class DynamicUpdateMgr : public SceneSingleton<DynamicUpdateMgr> {
 public:
  using Action = Delegate<void()>;

  DynamicUpdateMgr();
  void AddAction(const std::string& texName, const Action& action);
  void RemoveAction(const std::string& texName, const Action& action);
  void Dispose() override;  // copies at once what still waits
  BOOST_DESCRIBE_CLASS(DynamicUpdateMgr, (SceneSingleton<DynamicUpdateMgr>), (), (), ())

 protected:
  void update() override;

 private:
  // Waiting copies, by the texture's name in lower case.
  OrderedMap<std::string, std::vector<Action>> renderTextureActions_;
};

}  // namespace client::DOvezu
