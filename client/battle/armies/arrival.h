#pragma once
#include <cstdint>

namespace client {

// Notes that an army or castle has just come, and lets it join its fights, of which the server may
// have told before.
void Arrive(int64_t uid, bool isArm);

// Notes that an army couldn't be made, of which the rules were told. They hear no more of it.
void Refuse(int64_t uid);

// Whether such an army or castle was ever there, or refused. What the rules want of one that has gone
// is done by nobody; of one that never was they are told.
bool HasBeenThere(int64_t uid, bool isArm);

}  // namespace client
