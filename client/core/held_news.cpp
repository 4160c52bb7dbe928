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

// What an answer causes comes behind the news that waits already, and that before the answer ends.
// An answer that causes nothing hears nothing in its midst.
void TellAll() {
  Waiting& all = AllWaiting();
  while (!all.empty()) {
    std::function<void()> next = std::move(all.front());
    all.pop_front();
    engine::Turn::atEnd(nullptr);  // the rest is about to be told here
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
