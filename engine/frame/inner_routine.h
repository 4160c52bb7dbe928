#pragma once

namespace engine {

class Routine;

// Lets a function that a routine calls start another routine on the same host. The calling routine
// waits for it at its own end, and stopping the calling one stops both. Outside of routines this
// does nothing and answers false.
bool startWithin(const Routine& routine);

}  // namespace engine
