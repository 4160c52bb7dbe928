#pragma once
#include <vector>

#include "client/ui/panels/tweens/utween.h"
#include "engine/frame/routine.h"
#include "engine/ui/canvas.h"

namespace client {

// Lets the cells of a list come into view one after another. A drag, or anything else that ends
// this, shows them all at once.
class TweenLayoutChildIn : public UTween {
 public:
  void Play() override;
  void Stop() override;
  // Both methods show all cells at once, whatever they are given.
  void backPlay(bool bImmediate) override;
  void TryImmediateFinish(float process) override;
  bool IsPlaying() const override;

  void PlayTween();
  // Hides a cell that the list makes while others still come into view: it keeps the first alpha
  // until they are there.
  void InitNewChildTweenIn(const Ref<engine::Transform>& child);
  // Shows all cells at once if they are coming into view now. A list that is filled anew calls this:
  // the cell that shows its first item from then on might be the last to come.
  void EndComing();

  bool bFadeInFinish = false;  // whether no cell is coming into view now
  // The way of a cell's first child, which shows the cell, and the change of its size.
  engine::Vec2 ChildFrom, childTo;
  bool scaleTween = false;
  engine::Vec2 scaleFrom{1, 1}, scaleTo{1, 1};
  float alphaFrom = 0, alphaTo = 1;
  bool endCallbacks = false;    // each cell is told when it is in view
  float duraction = 0.3f;       // seconds that a cell takes
  float intervalTime = 0.2f;    // seconds between the starts of two cells
  bool bLayoutContent = false;  // the content holds rows of cells, not the cells themselves
  BOOST_DESCRIBE_CLASS(TweenLayoutChildIn, (UTween),
                       (bFadeInFinish, ChildFrom, childTo, scaleTween, scaleFrom, scaleTo,
                        alphaFrom, alphaTo, endCallbacks, duraction, intervalTime, bLayoutContent),
                       (), ())

 protected:
  // A tween for the sequence of a panel, as long as all cells take. It sets them going when it
  // starts.
  Ref<engine::Tween> InitializedTweener() override;
  Ref<engine::Tween> InitializedBackTweener() override;
  void setFromState() override;
  void SetToState() override;
  void onDisable() override;

 private:
  void InitRootChild();
  void OnDragBeginLayout();
  void OnDragEndLayout();
  void ShowContent();

  // Let cells come into view, and answer the last cell's fade.
  Ref<engine::Tween> CollectGridChild(const Ref<engine::SceneObject>& content);
  Ref<engine::Tween> CollectLayoutChild(const Ref<engine::SceneObject>& content);
  Ref<engine::Tween> CollectCell(const Ref<engine::SceneObject>& cell, int number);
  void CollectNewChild(const Ref<engine::SceneObject>& cell);
  engine::Routine InitCollectChild(Ref<engine::SceneObject> content);

  // Ends the coming into view, after which all cells are there.
  void EndPass(bool isThere);
  void StopTween();
  void ImmediateLayoutFinish();
  void RushTweenFinish();
  void ShowNewCells();
  void ClearTweens(bool bFinish);

  Weak<engine::Transform> rootContent_;
  Weak<engine::CanvasGroup> rootContentGroup_;
  bool bCancelPlay_ = false;  // a finger drags the list
  bool isPassing_ = false;    // cells are coming into view
  bool isPaced_ = false;      // a sequence plays this, and tells of its end
  engine::Routine pass_;      // waits for the last cell
  std::vector<Ref<engine::Tween>> tweens_;
  std::vector<Weak<engine::CanvasGroup>> newCreateChildAlphas_;
};

}  // namespace client
