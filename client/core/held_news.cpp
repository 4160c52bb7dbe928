#include "client/core/held_news.h"

#include <deque>
#include <exception>
#include <utility>

#include "engine/base/log.h"
#include "engine/frame/loop.h"

namespace client {
namespace {

using Waiting = std::deque<std::function<void()>>;
Waiting& AllWaiting() {
  static Waiting& all = engine::Loop::untilEnd<Waiting>();
  return all;
}

}  // namespace

void HeldNews::Tell(std::function<void()> news) {
  AllWaiting().push_back(std::move(news));
  waits_ = true;
  if (holds_ == 0) TellAll();
}

// After a failure the news waits a little longer, for the next chance to tell it.
void HeldNews::TellUnlessFailing() {
  if (std::uncaught_exceptions() == 0) TellAll();
}

// What an answer causes comes behind the news that waits already, and that before the answer ends.
// An answer that causes nothing hears nothing in its midst.
void HeldNews::TellAll() {
  Waiting& all = AllWaiting();
  while (!all.empty()) {
    std::function<void()> next = std::move(all.front());
    all.pop_front();
    waits_ = false;
    engine::guarded("news for the rules", next);
  }
  waits_ = false;
}

HeldNews::Pause::Pause() : held_(std::exchange(holds_, 0)) {
  if (held_ > 0 && waits_) TellAll();
}

}  // namespace client
