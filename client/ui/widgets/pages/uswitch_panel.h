#pragma once
#include "client/core/object.h"
#include "engine/motion/tween.h"

namespace client {

// Shows any number of pages with three objects: one shows, its neighbours wait on both sides. The
// rules fill a page before it comes, and hear when it is there.
class USwitchPanel : public engine::Component {
 public:
  using Call_lua_int_trans = Delegate<void(int page, Ref<engine::Transform> object)>;

  // Sets the pages up. They count from 1.
  void Initialize(int count, int currentIndex, const Call_lua_int_trans& OnShowAction,
                  const Call_lua_int_trans& preLoadAction);
  void NavigateLeft();   // goes to the previous page
  void NavigateRight();  // goes to the next page

  Weak<engine::SceneObject> cellObj;  // the template of the pages, with a UDragPanel
  float navigateDuration = 0.1f;
  BOOST_DESCRIBE_CLASS(USwitchPanel, (engine::Component), (cellObj, navigateDuration), (),
                       (hasPages_))

 protected:
  void wake() override;

 private:
  void PutPages();
  void Slide(bool right);
  void OnTweenFinish();

  bool isAwake_ = false;
  bool hasPages_ = false;  // the panel is a copy of one that has its pages already
  float screenWidth_ = 0;
  int count_ = 0, currentIndex_ = 0;
  int fillings_ = 0;          // how often the rules have filled the panel
  bool switchRight_ = false;  // whether the slide goes to the next page
  Ref<engine::Tween> slide_;
  Call_lua_int_trans onShowAction_, preLoadAction_;
};

}  // namespace client
