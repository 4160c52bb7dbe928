#pragma once
#include <functional>

namespace engine {

// Runs the action on a worker of the one pool that engine and client share, soon and in no certain
// order. A failure is logged. Any thread may call. An action may block: the pool grows as needed.
void runOnPool(std::function<void()> action);

// The same for what waits for servers, on workers of its own: however many of them stay silent, all
// other work goes on.
void runOnWebPool(std::function<void()> action);

// Blocks until no action of either kind runs or waits.
void waitForPool();

}  // namespace engine
