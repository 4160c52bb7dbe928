#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/world/scene/lines/line_path_actor.h"

namespace client {

// Draws the marches on the world map. A uid may have two lines: one of a march, and a preview.
class LinePathManager : public ModuleManager<LinePathManager> {
 public:
  void Tick(float deltaTime) override;
  void Destroy() override;

  // Draws a line through points of the ground, two at least; `tid` isn't used. See
  // LinePathActor::DrawLine.
  void DrawPath(int64_t uid, int tid, const std::vector<engine::Vec2>& pos, float yOffect,
                int lineType, int arrowType, float scale, float moveSpeed, float escapleTime);
  void DeletePath(int64_t uid, int matchType);
  void DeleteAllPath();

  // The parents of the lines, and of the previews. They survive a change of scenes.
  Ref<engine::Transform> LinePathRoot() const;
  Ref<engine::Transform> PreLinePathRoot() const;
  BOOST_DESCRIBE_CLASS(LinePathManager, (ModuleManager<LinePathManager>), (), (), ())

 private:
  struct Lines {
    Ref<ObjectPoolManager<LinePathActor>> pool = New<ObjectPoolManager<LinePathActor>>(20);
    OrderedMap<int64_t, Ref<LinePathActor>> alive;  // lines that show, by uid

    void GiveBack(const Ref<LinePathActor>& line) const;
    void Clear();
  };

  Lines& Of(int lineType);

  Lines marches_, previews_;
  mutable Weak<engine::Transform> linePathRoot_, preLinePathRoot_;
};

}  // namespace client
