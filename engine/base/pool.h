#pragma once
#include <functional>

namespace engine {

// Runs the action on a worker of the one pool that engine and client share, soon and in no certain
// order. A failure is logged. Any thread may call. An action may block: the pool grows as needed.
void runOnPool(std::function<void()> action);

// Runs an action that waits for servers, on workers of its own: however many servers stay silent,
// all other work goes on.
void runOnWebPool(std::function<void()> action);

// Blocks until no action of the pool, waiting for servers or not, runs or waits.
void waitForPool();

}  // namespace engine
