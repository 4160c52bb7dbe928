#pragma once
#include <cstdint>

namespace client {

// Lets an army or castle that has just come join its fights, of which the server may
// have told before.
void JoinFights(int64_t uid);

}  // namespace client
