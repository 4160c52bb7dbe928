#pragma once
#include <vector>

#include "client/ui/panels/tweens/utween.h"
#include "engine/frame/routine.h"
#include "engine/ui/canvas.h"

namespace client {

// Lets the cells of a list come into view one after another. A drag shows them all at once, as does whatever
// else ends it.
class TweenLayoutChildIn : public UTween {
 public:
  void Play() override;
  void Stop() override;
  // Whatever they are given, all cells are there.
  void backPlay(bool bImmediate) override;
  void TryImmediateFinish(float process) override;
  bool IsPlaying() const override;

  void PlayTween();
  // For a cell that the list makes while the others still come: it stays at the first alpha until they
  // are there.
  void InitNewChildTweenIn(const Ref<engine::Transform>& child);

  bool bFadeInFinish = false;  // nothing comes in just now
  // Of a cell's first child, which shows it: its place, if it moves, and its size.
  engine::Vec2 ChildFrom, childTo;
  bool scaleTween = false;
  engine::Vec2 scaleFrom{1, 1}, scaleTo{1, 1};
  float alphaFrom = 0, alphaTo = 1;
  bool endCallbacks = false;    // each cell hears when it is there
  float duraction = 0.3f;       // seconds for each cell
  float intervalTime = 0.2f;    // seconds between two cells
  bool bLayoutContent = false;  // the content holds rows of cells, not the cells themselves
  BOOST_DESCRIBE_CLASS(TweenLayoutChildIn, (UTween),
                       (bFadeInFinish, ChildFrom, childTo, scaleTween, scaleFrom, scaleTo,
                        alphaFrom, alphaTo, endCallbacks, duraction, intervalTime, bLayoutContent),
                       (), ())

 protected:
  // Lasts as long as all cells take, for the sequence of a panel, and sets them going when it starts.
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

  // Each answers the last cell's fade.
  Ref<engine::Tween> CollectGridChild(const Ref<engine::SceneObject>& content);
  Ref<engine::Tween> CollectLayoutChild(const Ref<engine::SceneObject>& content);
  Ref<engine::Tween> CollectCell(const Ref<engine::SceneObject>& cell, int number);
  void CollectNewChild(const Ref<engine::SceneObject>& cell);
  engine::Routine InitCollectChild(Ref<engine::SceneObject> content);

  // However it ends, all cells are there.
  void EndPass(bool isThere);
  void StopTween();
  void ImmediateLayoutFinish();
  void RushTweenFinish();
  void ShowNewCells();
  void ClearTweens(bool bFinish);

  Weak<engine::Transform> rootContent_;
  Weak<engine::CanvasGroup> rootContentGroup_;
  bool bCancelPlay_ = false;  // a finger drags the list
  bool isPassing_ = false;    // cells come in
  bool isPaced_ = false;      // in a sequence, which tells of the end
  engine::Routine pass_;      // that waits for the last cell
  std::vector<Ref<engine::Tween>> tweens_;
  std::vector<Weak<engine::CanvasGroup>> newCreateChildAlphas_;
};

}  // namespace client
