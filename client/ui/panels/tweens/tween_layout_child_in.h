#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/scene/transform.h"
#include "engine/ui/canvas.h"

namespace client {

// Lets the cells of a list come into view one after another.
class TweenLayoutChildIn : public engine::Component {
 public:
  // For a cell that the list makes while the others still come: it stays at the first alpha until they
  // are there.
  void InitNewChildTweenIn(const Ref<engine::Transform>& child);

  bool bFadeInFinish = false;  // nothing comes in just now
  float alphaFrom = 0;
  bool bLayoutContent = false;  // the content holds rows of cells, not the cells themselves
  BOOST_DESCRIBE_CLASS(TweenLayoutChildIn, (engine::Component),
                       (bFadeInFinish, alphaFrom, bLayoutContent), (), ())

 private:
  void CollectNewChild(const Ref<engine::SceneObject>& cell);

  std::vector<Weak<engine::CanvasGroup>> newCreateChildAlphas_;
};

}  // namespace client
