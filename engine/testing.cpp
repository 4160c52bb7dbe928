/*
 * Runs the engine for one test: the constructor restarts the loop, puts time under the test's
 * control and collects the log, and finish shuts the engine down and lists what went wrong. The
 * order of the steps in finish matters.
 */
#include "engine/testing.h"

#include <algorithm>
#include <mutex>

#include "engine/base/entity.h"
#include "engine/base/pool.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"

namespace engine {

// The id of a fresh entity marks the start of this test; finish looks for entities left in memory
// from there on.
TestEngine::TestEngine() : firstId_(New<Entity>()->id()) {
  Loop::restart();
  Time::setByHand(true);
  finishAll = false;
  Log::setFilter(Log::Level::Info);
  Log::setSink([this](const Log::Line& line) { log_.push_back(line); });
}

TestEngine::~TestEngine() { finish(); }

void TestEngine::step(double seconds) { Loop::step(seconds); }

void TestEngine::steps(int count, double seconds) {
  for (int i = 0; i < count; ++i) Loop::step(seconds);
}

void TestEngine::advanceReal(double seconds) { Time::advanceReal(seconds); }

void TestEngine::expectError(const std::string& text) { expected_.push_back(text); }

bool TestEngine::logged(const std::string& text) const {
  return std::any_of(log_.begin(), log_.end(), [&](const Log::Line& line) {
    return line.text.find(text) != std::string::npos;
  });
}

std::vector<std::string> TestEngine::finish() {
  // The destructor calls this too, so a second call does nothing and answers an empty list.
  if (std::exchange(finished_, true)) return {};
  Loop::quit();
  // Only now, so that lines logged while quitting are still collected. The sink holds `this` and
  // mustn't outlive it.
  Log::setSink(nullptr);

  std::vector<std::string> problems;
  for (const std::string& text : expected_) {
    if (!logged(text)) problems.push_back("This error never came: " + text);
  }
  for (const Log::Line& line : log_) {
    bool announced = std::any_of(expected_.begin(), expected_.end(), [&](const std::string& text) {
      return line.text.find(text) != std::string::npos;
    });
    if (line.level >= Log::Level::Error && !announced) problems.push_back(line.text);
  }
  waitForPool();  // workers may still hold objects until they are done
  dropKeptForFrame();
  sweepWorkerLeftovers();
  for (const std::string& left : entitiesInMemory(firstId_)) {
    problems.push_back("Outlived the engine: " + left);
  }
  return problems;
}

}  // namespace engine
