#include "client/core/held_news.h"

#include <deque>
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

// Tells the rules all news that waits. When their answer to one causes more, they hear the rest,
// and then that, before the answer ends. An answer that causes nothing isn't interrupted.
void TellAll() {
  Waiting& all = AllWaiting();
  while (!all.empty()) {
    std::function<void()> next = std::move(all.front());
    all.pop_front();
    engine::Turn::atEnd(nullptr);  // this loop tells the rest
    engine::guarded("news for the rules", [&] {
      engine::Turn::Break answer;
      next();
    });
  }
}

}  // namespace

void HeldNews::Tell(std::function<void()> news) {
  AllWaiting().push_back(std::move(news));
  atEnd(TellAll);
}

}  // namespace client
