#pragma once

namespace engine {

class Routine;

// For what runs inside a routine: starts another one on the same host. The outer one awaits it at its end, and it ends
// with the outer one. False, and nothing happens, where no routine runs.
bool startWithin(const Routine& routine);

}  // namespace engine
