/*
 * Brings the cells of a list into view one after another by giving each cell tweens with a growing
 * delay. PlayTween ends what still runs and starts the routine InitCollectChild, which launches
 * the cells' tweens, waits for the last fade and calls EndPass. A play begins either directly
 * through Play or from a panel's sequence, whose pace tween calls PlayTween when it starts. Drags,
 * stops and the way back lead to EndPass too, which finishes the tweens and also shows the cells
 * made meanwhile.
 */
#include "client/ui/panels/tweens/tween_layout_child_in.h"

#include "client/core/engine_object_extensions.h"
#include "client/core/logger.h"
#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"
#include "client/ui/widgets/lists/uscroll_rect.h"
#include "client/ui/widgets/own_scale.h"
#include "engine/base/record.h"

namespace client {

using engine::CanvasGroup;
using engine::SceneObject;
using engine::Transform;
using engine::Tween;

void TweenLayoutChildIn::Play() {
  LUA_METHOD(Play);
  bPlayForward = true;  // the panel may have left since, which plays backward
  setFromState();
  PlayTween();
}
void TweenLayoutChildIn::Stop() {
  LUA_METHOD(Stop);
  // Kills a pace tween first, which tells of its own end; StopTween then ends the cells' pass
  // without telling of it again.
  UTween::Stop();
  StopTween();
}
void TweenLayoutChildIn::backPlay(bool bImmediate) {
  LUA_METHOD(backPlay, bImmediate);
  UTween::Stop();  // the sequence of a panel, which this is a part of, now plays back
  ImmediateLayoutFinish();
}
void TweenLayoutChildIn::TryImmediateFinish(float process) {
  LUA_METHOD(TryImmediateFinish, process);
  ImmediateLayoutFinish();
}

bool TweenLayoutChildIn::IsPlaying() const {
  LUA_METHOD(IsPlaying);
  return isPassing_ || UTween::IsPlaying();
}

// Shows all cells when the list is switched off, since nobody would go on with them.
void TweenLayoutChildIn::onDisable() {
  LUA_METHOD(onDisable);
  EndComing();
}
void TweenLayoutChildIn::EndComing() {
  LUA_METHOD(EndComing);
  if (isPassing_) ImmediateLayoutFinish();
}

// The animated list and its content

void TweenLayoutChildIn::InitRootChild() {
  LUA_METHOD(InitRootChild);
  // Once the content is known this returns, so the drag handlers aren't added a second time.
  if (rootContent_) return;
  auto follow = [this](const auto& list) {
    rootContent_ = list->content;
    if (!rootContent_) return;
    list->OnScrollBeginDrag.add({this, &TweenLayoutChildIn::OnDragBeginLayout});
    list->OnScrollEndDrag.add({this, &TweenLayoutChildIn::OnDragEndLayout});
  };
  if (auto list = object()->get<Vorn::UI::UScrollRect>()) {
    follow(list);
  } else if (auto loop = object()->get<Vorn::UI::ULoopScrollRectBase>()) {
    follow(loop);
  }
  if (!rootContent_)
    Logger::LogError("列表动画没有viewport (the list needs its content for the tween)");
}

void TweenLayoutChildIn::OnDragBeginLayout() {
  LUA_METHOD(OnDragBeginLayout);
  // Set before the cells are finished, so a play begun by whoever hears of that end is refused
  // while the drag lasts.
  bCancelPlay_ = true;
  ImmediateLayoutFinish();
}
void TweenLayoutChildIn::OnDragEndLayout() {
  LUA_METHOD(OnDragEndLayout);
  bCancelPlay_ = false;
}

void TweenLayoutChildIn::setFromState() {
  LUA_METHOD(setFromState);
  InitRootChild();
  if (!rootContent_) return;
  rootContentGroup_ = rootContent_->object()->getOrAdd<CanvasGroup>();
  rootContentGroup_->alpha = 0;
}
void TweenLayoutChildIn::SetToState() { LUA_METHOD(SetToState); }

void TweenLayoutChildIn::ShowContent() {
  LUA_METHOD(ShowContent);
  if (rootContentGroup_) rootContentGroup_->alpha = 1;
}

// Letting the cells come into view

void TweenLayoutChildIn::PlayTween() {
  LUA_METHOD(PlayTween);
  InitRootChild();
  // Comes before the checks below: when they refuse the play, EndPass has already made the content
  // visible that setFromState hid.
  StopTween();
  if (bCancelPlay_ || !EngineObjectExtensions::IsUIAcitive(object())) return;
  bFadeInFinish = false;
  if (!rootContent_) return;
  isPassing_ = true;
  // A living tween here is the pace of a sequence, whose completion calls EndPlay, so EndPass must
  // not.
  isPaced_ = isTweenAlive();
  pass_ = engine::start(*this, InitCollectChild(rootContent_->object()));
}

engine::Routine TweenLayoutChildIn::InitCollectChild(Ref<SceneObject> content) {
  LUA_ROUTINE(InitCollectChild, content);
  Ref<Tween> last = bLayoutContent ? CollectLayoutChild(content) : CollectGridChild(content);
  // The collected cells have their first alpha by now, so showing the content doesn't flash them
  // at their former one. Without active cells `last` is none and the pass ends at once.
  ShowContent();
  if (last) co_await last;
  EndPass(true);
}

Ref<Tween> TweenLayoutChildIn::CollectGridChild(const Ref<SceneObject>& content) {
  LUA_METHOD(CollectGridChild, content);
  Ref<Tween> last;
  int number = 0;
  for (const Ref<SceneObject>& cell : std::vector(content->children())) {
    if (cell->active()) last = CollectCell(cell, number);
    ++number;  // cells that are off leave a gap in time
  }
  return last;
}

Ref<Tween> TweenLayoutChildIn::CollectLayoutChild(const Ref<SceneObject>& content) {
  LUA_METHOD(CollectLayoutChild, content);
  Ref<Tween> last;
  int number = 0;
  for (const Ref<SceneObject>& row : std::vector(content->children())) {
    if (!row->active()) continue;
    for (const Ref<SceneObject>& cell : std::vector(row->children())) {
      // Counts on across rows and skips cells that are off: with two full rows of three, the
      // second row starts with number 3.
      if (cell->active()) last = CollectCell(cell, number++);
    }
  }
  return last;
}

Ref<Tween> TweenLayoutChildIn::CollectCell(const Ref<SceneObject>& cell, int number) {
  LUA_METHOD(CollectCell, cell, number);
  auto launch = [&](const Ref<Tween>& tween) {
    // At the default interval of 0.2, cell 3 starts after 0.6 seconds; its fade, move and scaling
    // share this delay and so run together.
    tweens_.push_back(tween->delay(intervalTime * number)->ease(easeType));
  };
  Weak<CanvasGroup> group = cell->getOrAdd<CanvasGroup>();
  group->alpha = alphaFrom;
  Ref<Transform> shown = cell->children().empty() ? none : cell->children().front()->transform();
  bool isRect = shown && shown->isRect();
  if (isRect && ChildFrom != childTo) {
    shown->setAnchoredPosition(ChildFrom);
    launch(engine::moveAnchoredTo(shown, childTo, duraction));
  }
  Ref<Tween> fade = engine::fadeTo(group.lock(), alphaTo, duraction);
  launch(fade);
  if (isRect && scaleTween) {
    SetOwnScale(*shown, {scaleFrom.x, scaleFrom.y, 0});
    launch(OwnScaleTo(shown, {scaleTo.x, scaleTo.y, 1}, duraction));
  }
  auto loopCell = cell->get<Vorn::UI::ULoopCell>();
  if (endCallbacks && loopCell) fade->onComplete({loopCell, &Vorn::UI::ULoopCell::TweenEnd});
  return fade;
}

Ref<Tween> TweenLayoutChildIn::InitializedTweener() {
  LUA_METHOD(InitializedTweener);
  InitRootChild();
  if (!rootContent_) return none;
  // An empty list still gets one interval and a long one at most 99; five children at 0.2 make a
  // pace of 1 second.
  int cells = std::clamp(rootContent_->childCount(), 1, 99);
  Ref<engine::Sequence> pace = engine::sequence()->appendInterval(intervalTime * cells);
  pace->owner(object());
  return pace->onStart({this, [this, pace = pace.get()] {
                          // Whether the tween plays, and wasn't sent to its end.
                          bool isPlayed = pace->position() == 0;
                          // A pace sent straight ahead has a position above 0, so its cells are
                          // shown at once instead of launched.
                          isPlayed ? PlayTween() : StopTween();
                        }});
}

Ref<Tween> TweenLayoutChildIn::InitializedBackTweener() {
  LUA_METHOD(InitializedBackTweener);
  return none;
}

// Cells that the list makes meanwhile

void TweenLayoutChildIn::InitNewChildTweenIn(const Ref<Transform>& child) {
  LUA_METHOD(InitNewChildTweenIn, child);
  if (!bLayoutContent) return CollectNewChild(child->object());
  for (const Ref<SceneObject>& cell : std::vector(child->object()->children())) {
    if (cell->active()) CollectNewChild(cell);
  }
}

// Meant for the time of a pass: the cell stays at alphaFrom until EndPass reaches ShowNewCells.
// The weak hold lets a cell vanish before then.
void TweenLayoutChildIn::CollectNewChild(const Ref<SceneObject>& cell) {
  LUA_METHOD(CollectNewChild, cell);
  auto group = cell->getOrAdd<CanvasGroup>();
  group->alpha = alphaFrom;
  newCreateChildAlphas_.emplace_back(group);
}

void TweenLayoutChildIn::ShowNewCells() {
  LUA_METHOD(ShowNewCells);
  for (const Weak<CanvasGroup>& group : std::exchange(newCreateChildAlphas_, {})) {
    if (group) group->alpha = alphaTo;
  }
}

// Ending the tween with all cells in view

void TweenLayoutChildIn::EndPass(bool isThere) {
  LUA_METHOD(EndPass, isThere);
  // Stops the routine first, or it would go on after the last fade and end the pass a second time.
  engine::stop(pass_);
  // Clearing isPassing_ before the tweens finish keeps a callback that calls EndComing from ending
  // the pass again. `ends` is true only for a running pass without a pace.
  const bool ends = std::exchange(isPassing_, false) && !isPaced_;
  bFadeInFinish = true;
  ShowContent();
  RushTweenFinish();
  // The rules may begin the next pass when they hear of a cell that is there: who waits then hears
  // of that pass.
  if (ends && !isPassing_) EndPlay(true, isThere);
}

void TweenLayoutChildIn::StopTween() {
  LUA_METHOD(StopTween);
  // The rules hear of cells that have come, not of those whose way breaks off.
  for (const Ref<Tween>& tween : tweens_) tween->onComplete(none);
  EndPass(false);
}

void TweenLayoutChildIn::ImmediateLayoutFinish() {
  LUA_METHOD(ImmediateLayoutFinish);
  EndPass(true);
}

void TweenLayoutChildIn::RushTweenFinish() {
  LUA_METHOD(RushTweenFinish);
  ClearTweens(true);
  ShowNewCells();
}

void TweenLayoutChildIn::ClearTweens(bool bFinish) {
  LUA_METHOD(ClearTweens, bFinish);
  // Empties tweens_ before the kills, since a callback may begin a new pass and add its tweens to
  // the member meanwhile.
  for (const Ref<Tween>& tween : std::exchange(tweens_, {})) engine::kill(tween, bFinish);
}

REGISTER_TYPE(TweenLayoutChildIn);

}  // namespace client
