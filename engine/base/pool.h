#pragma once
#include <functional>

namespace engine {

// Runs the action on a worker of the one pool that engine and client share, soon and in no certain
// order. A failure is logged. Any thread may call. An action may block: the pool grows as needed.
void runOnPool(std::function<void()> action);

// Blocks until no action runs or waits.
void waitForPool();

}  // namespace engine
