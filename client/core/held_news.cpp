#include "client/core/held_news.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/base/log.h"
#include "engine/base/meanwhile.h"
#include "engine/frame/loop.h"

namespace client {
namespace {

HeldNews::List& Waiting() {
  static HeldNews::List& all = engine::Loop::untilEnd<HeldNews::List>();
  return all;
}

// Tells the rules what waits, in order. What an answer causes joins a new list, which they hear
// before the answer ends. Answers that cause each other without end are heard no more.
void TellAll() {
  constexpr int most = 10000;  // news within the answers to other news
  static int depth = 0, answersToOwn = 0;
  if (depth == 0) answersToOwn = 0;
  const engine::Meanwhile deeper(depth, depth + 1);
  for (const auto& tell : std::exchange(Waiting(), {})) {
    if (depth > 1 && ++answersToOwn > most)
      return engine::Log::errorOnce("The rules answer their own answers without end");
    engine::guarded("news for the rules", tell);
  }
}

}  // namespace

void HeldNews::Tell(std::function<void()> news) {
  Waiting().push_back(std::move(news));
  atEnd(TellAll);
}

HeldNews::Answer::Earlier::Earlier() : news(std::exchange(Waiting(), {})) {}
HeldNews::Answer::Earlier::~Earlier() {
  std::ranges::move(Waiting(), std::back_inserter(news));  // what a failed answer has left
  Waiting() = std::move(news);
  if (!Waiting().empty()) atEnd(TellAll);
}

}  // namespace client
