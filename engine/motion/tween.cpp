/*
 * Moves values over time and strings such moves together. Once a frame stepTweens passes a time
 * delta to the tweens of one shared list; step uses up the delay, seek turns the time into a round
 * and a share of it, and showMoment eases the share for show. A sequence is a tween in that list,
 * too, but its showMoment seeks its own parts, which no longer play from the list. Callbacks run
 * in the midst of this and may end, send or add tweens, so state is set before them and read again
 * after them.
 */
#include "engine/motion/tween.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/log.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene_object.h"

namespace engine {

// All tweens that play by themselves, in order of creation.
struct Tweens {
  std::vector<Ref<Tween>> list;

  Tweens() = default;
  // At the end of the engine all tweens end, since their callbacks may keep the very objects
  // that keep them.
  Tweens& operator=(Tweens&& next) {
    for (const Ref<Tween>& tween : std::exchange(list, std::move(next.list))) tween->end();
    return *this;
  }

  static Tweens& all() {
    static Tweens& all = Loop::untilEnd<Tweens>();
    return all;
  }
  static bool playsAlone(const Ref<Tween>& tween) { return tween->active_ && !tween->inSequence_; }
  static void endAllOf(const Ref<Entity>& owner) {
    // Works on a copy, since ending a tween destroys its callbacks and what they hold, which may
    // change the list.
    std::vector<Ref<Tween>> present = all().list;
    for (const Ref<Tween>& tween : present) {
      if (tween->owner_ == owner) tween->end();
    }
  }
};

void stepTweens() {
  std::vector<Ref<Tween>>& list = Tweens::all().list;
  // Tweens that come meanwhile wait for the next step.
  for (size_t i = 0, count = list.size(); i < count; ++i) {
    // A reference of its own, since a callback may launch a tween and so move the list's storage.
    Ref<Tween> tween = list[i];
    if (!Tweens::playsAlone(tween)) continue;
    tween->step(tween->byRealTime_ ? Time::unscaledDelta() : deltaOf(tween->owner_.lock()));
  }
  std::erase_if(list, [](const Ref<Tween>& tween) { return !Tweens::playsAlone(tween); });
}

Ref<Tween> detail::launch(const Ref<Tween>& tween) {
  Tweens::all().list.push_back(tween);
  return tween;
}

void kill(const Ref<Tween>& tween, bool complete) {
  if (!tween) return;
  // Marked even when inactive: a part that has completed would otherwise play again in the
  // sequence's next round.
  tween->killed_ = true;
  if (!tween->active_) return;
  if (complete && !tween->abandoned()) {
    // An endless tween ends with its present round.
    int& rounds = tween->rounds_;
    // With rounds of 2 s and 4 s played this gives 4 / 2 + 1 = 3 rounds, so total() is 6 s and no
    // longer infinite.
    if (rounds < 0) rounds = toInt(divide(tween->time_, tween->duration()) + 1);
    return tween->send(tween->total());
  }
  tween->end();
}

void killAll(const Ref<Entity>& owner) {
  if (owner) Tweens::endAllOf(owner);
}

Ref<Tween> Tween::delay(float seconds) {
  delay_ = secondsOf(seconds);
  return Ref(this);
}
Ref<Tween> Tween::ease(Ease ease) {
  ease_ = ease;
  return Ref(this);
}
Ref<Tween> Tween::loops(int rounds, Repeat how) {
  rounds_ = rounds == 0 ? 1 : rounds;
  repeat_ = how;
  return Ref(this);
}
Ref<Tween> Tween::owner(const Ref<Entity>& owner) {
  // Tells a tween that lost its owner from one that never had any; owner_ is empty in both cases.
  owned_ = true;
  owner_ = owner;
  return Ref(this);
}
Ref<Tween> Tween::byRealTime() {
  byRealTime_ = true;
  return Ref(this);
}
Ref<Tween> Tween::onStart(Callback<void()> callback) {
  onStart_ = std::move(callback);
  return Ref(this);
}
Ref<Tween> Tween::onStep(Callback<void()> callback) {
  onStep_ = std::move(callback);
  return Ref(this);
}
Ref<Tween> Tween::onComplete(Callback<void()> callback) {
  onComplete_ = std::move(callback);
  return Ref(this);
}

void Tween::restart() {
  if (!active_) return;
  // begun_ stays set, so the tween replays from the start value it once read, and onStart_ doesn't
  // run again.
  waited_ = time_ = 0;
  paused_ = false;
}

void Tween::goTo(float seconds) {
  if (!active_ || abandoned()) return;
  // Paused before it is sent, so that a callback can still let it play on.
  paused_ = true;
  send(seconds);
}

float Tween::total() const {
  // Infinity leaves the time unclamped above and keeps seek from completing an endless tween.
  return rounds_ < 0 ? std::numeric_limits<float>::infinity() : duration() * rounds_;
}

void Tween::step(float seconds) {
  // Comes before the pause, so that a paused tween ends with its owner, too.
  if (abandoned()) return end();
  if (paused_) return;
  // Only time beyond the delay counts: with a delay of 0.5, 0.4 waited and a step of 0.2, left is
  // 0.1 and the tween plays 0.1.
  float left = delay_ - waited_;
  waited_ += seconds;
  if (waited_ < delay_) return;
  seek(time_ + seconds - std::max(left, 0.0f));
}

void Tween::send(float time) {
  sent_ = true;
  seek(time);
  sent_ = false;
}

void Tween::seek(float time) {
  Ref<Tween> keep(this);  // a callback of the tween may let go of it
  if (!begun_) {
    // Set first, so that a callback which calls goTo doesn't start the tween again.
    begun_ = true;
    if (sent_) time_ = std::clamp(time, 0.0f, total());
    guarded("start of a tween", [&] { begin(); });
    float start = time_;
    guarded("start of a tween", onStart_);
    if (!active_ || time_ != start) return;  // the callback has ended it, or sent it elsewhere
  }
  time_ = std::clamp(time, 0.0f, total());
  // The very end of the last round belongs to that round, and not to another one.
  float position = duration() > 0 ? time_ / duration() : static_cast<float>(rounds_);
  // At the end of two rounds of 1 s the position is 2; the round is cut to 1 and the share is 1,
  // not 0 of a third round.
  int round = toInt(position);
  if (rounds_ > 0) round = std::min(round, rounds_ - 1);
  guarded("tween", [&] { showMoment(round, std::min(position - round, 1.0f)); });
  guarded("step of a tween", onStep_);
  // Showing the moment or onStep_ may have ended the tween already, and then it must not complete.
  if (active_ && time_ >= total()) complete();
}

void Tween::showMoment(int round, float share) {
  // With Yoyo, a share of 0.25 in round 1 is eased as 0.75.
  bool back = repeat_ == Repeat::Yoyo && round % 2 == 1;
  float way = eased(ease_, back ? 1 - share : share);
  show(repeat_ == Repeat::Incremental ? way + round : way);
}

void Tween::complete() {
  // Copied, since end() clears it before it is called.
  Callback<void()> callback = onComplete_;
  if (inSequence_) {
    active_ = false;  // a later round of the sequence may play it again
  } else {
    end();
  }
  guarded("end of a tween", callback);
}

void Tween::end() {
  active_ = false;
  onStart_ = onStep_ = onComplete_ = none;
}

// Sequences of tweens

Ref<Sequence> sequence() {
  // While it has no parts its length is 0 and its first step completes it, so parts have to be
  // added before that.
  auto made = New<Sequence>();
  detail::launch(made);
  return made;
}

Ref<Sequence> Sequence::insert(float at, const Ref<Tween>& tween) {
  if (!std::isfinite(at)) at = 0;
  // From here on stepTweens passes the tween over and drops it from the list.
  tween->inSequence_ = true;
  tween->paused_ = false;
  if (tween->rounds_ < 0) tween->rounds_ = 1;
  // Parts are sought, not stepped, so their delay is added to their place: at 1 with a delay of
  // 0.5 and 2 s of play, the part starts at 1.5 and ends at 3.5.
  add({at + tween->delay_, tween, none});
  length_ = std::max(length_, at + tween->delay_ + tween->total());
  return Ref(this);
}
Ref<Sequence> Sequence::append(const Ref<Tween>& tween) { return insert(length_, tween); }
Ref<Sequence> Sequence::appendInterval(float seconds) {
  length_ += secondsOf(seconds);
  return Ref(this);
}
Ref<Sequence> Sequence::insertCallback(float at, Callback<void()> callback) {
  if (!std::isfinite(at)) at = 0;
  add({at, none, std::move(callback)});
  length_ = std::max(length_, at);
  return Ref(this);
}
Ref<Sequence> Sequence::appendCallback(Callback<void()> callback) {
  return insertCallback(length_, std::move(callback));
}

void Sequence::restart() {
  Tween::restart();
  round_ = 0;  // parts that have ended play again
  for (Item& item : items_) item.over = false;
}

void Sequence::add(Item item) {
  // Parts at the same time stay in the order in which they were added.
  auto later = std::ranges::upper_bound(items_, item.at, {}, &Item::at);
  items_.insert(later, std::move(item));
}

void Sequence::showMoment(int round, float share) {
  // Rounds that ended since the last step are shown to their end.
  for (; round_ < round; ++round_) {
    // A long step from round 0 into round 2 first shows rounds 0 and 1 in full.
    showRound(round_, 1);
    for (Item& item : items_) item.over = false;
  }
  showRound(round, share);
}

void Sequence::showRound(int round, float share) {
  if (repeat_ == Repeat::Yoyo && round % 2 == 1) {
    showBack((1 - share) * length_);
  } else {
    showForth(share * length_);
  }
}

void Sequence::showForth(float time) {
  for (size_t i = 0; i < items_.size(); ++i) {
    if (items_[i].over || items_[i].at > time) continue;
    Item item = items_[i];  // copied, since its callback may add parts
    // Marked before anything runs, since a callback may shift the parts or empty the list.
    items_[i].over = !item.tween || time >= item.at + item.tween->total();
    if (!item.tween) {
      guarded("callback of a sequence", item.callback);
    } else if (item.tween->mayPlay()) {
      play(*item.tween, time - item.at);
    }
  }
}

void Sequence::showBack(float time) {
  // Runs from last to first, so that of two parts on one value the earlier one is shown last.
  // Callbacks are left out on the way back.
  for (size_t i = items_.size(); i-- > 0;) {
    if (i >= items_.size()) continue;  // a callback has ended the sequence
    Item item = items_[i];
    if (item.over || !item.tween || !item.tween->mayPlay()) continue;
    if (time >= item.at + item.tween->total()) continue;
    // At or before its start the part is shown once more, as seek clamps the time to 0, and is
    // then over.
    items_[i].over = time <= item.at;
    play(*item.tween, time - item.at);
  }
}

void Sequence::play(Tween& tween, float time) {
  // Wakes a part that completed in an earlier round.
  tween.active_ = true;
  sent_ ? tween.send(time) : tween.seek(time);
}

void Sequence::end() {
  Tween::end();
  // The list is emptied first, which also stops a loop over the parts that is still running.
  for (Item& item : std::exchange(items_, {})) kill(item.tween);
}

}  // namespace engine
